import { defineStore } from 'pinia'
import { computed, ref } from 'vue'
import {
  addCart,
  type CartItem,
  deleteCart,
  getCartList,
  updateCartCount,
  updateCartSelected,
} from '@/tamsel/api/trade/cart'
import { sameId } from '@/tamsel/helper/id'
import { itemsOf } from '@/tamsel/helper/list'
import { fieldsOf, isRecord } from '@/tamsel/helper/record'
import { type Answer, dataOf, type Id, succeeds } from '@/tamsel/request'
import { persisted } from './persisted'

/** The cart is counted on every tab page. A row whose goods are gone stays: it reads as off sale, and can be deleted. */
const cartRows = (rows: unknown) =>
  itemsOf(rows)
    .filter(isRecord)
    .map(row => ({ ...row, spu: fieldsOf(row.spu), sku: fieldsOf(row.sku) }) as CartItem)

const idsOf = (rows: CartItem[]) => rows.map(({ id }) => id)

/** What a member changes of a row that is in the cart. */
type Choice = Partial<Pick<CartItem, 'count' | 'selected'>>

/** The cart as the backend last reported it, and over it what the member has chosen since. Every change is read back. */
export const useCartStore = defineStore(
  'cart',
  () => {
    /** The valid rows, then the invalid ones. */
    const list = ref<CartItem[]>([])
    /** The valid rows. */
    const newList = ref<CartItem[]>([])
    const editMode = ref(false)
    /** Reads are numbered. Those up to `outdatedRead` say less than what is known, and their answers are dropped. */
    let lastRead = 0
    let outdatedRead = 0
    /** A choice is on its way to the backend, under the mask of its call. What is read meanwhile may not know it. */
    let isChoosing = false

    /** Invalid rows can be selected only to delete them. */
    const scope = computed(() => (editMode.value ? list.value : newList.value))
    const selected = computed(() => scope.value.filter(item => item.selected))
    const selectedIds = computed(() => idsOf(selected.value))
    const isAllSelected = computed(() => selected.value.length === scope.value.length)
    const totalPriceSelected = computed(() =>
      selected.value.reduce((sum, { count, sku }) => sum + (count * sku.price || 0), 0),
    )
    const pieceCount = computed(() => list.value.reduce((sum, { count }) => sum + (Number(count) || 0), 0))

    /** Resolves false when the cart could not be read; what was known then stays. */
    async function getList() {
      const read = ++lastRead
      const cart = await dataOf(getCartList())
      if (cart && read > outdatedRead && !isChoosing) {
        outdatedRead = read
        newList.value = cartRows(cart.validList)
        list.value = [...newList.value, ...cartRows(cart.invalidList)]
      }
      return !!cart
    }

    async function change(call: Promise<Answer>) {
      const isDone = await succeeds(call)
      if (isDone) await getList()
      return isDone
    }

    /** After a restart the two lists hold copies of a row. */
    function show(ids: Id[], choice: Choice) {
      for (const row of [...list.value, ...newList.value])
        if (ids.some(id => sameId(id, row.id))) Object.assign(row, choice)
    }

    /** It shows and counts at once, and is undone if it has not been taken. */
    async function choose(ids: Id[], choice: Choice, call: Promise<Answer>) {
      const before = list.value.map(({ id, count, selected }) => ({ id, count, selected }))
      isChoosing = true
      show(ids, choice)

      const isTaken = await succeeds(call)
      if (!isTaken) for (const { id, ...former } of before) show([id], former)
      isChoosing = false
      outdatedRead = lastRead
      // Also after a failure: only the answer may have been lost.
      await getList()
      return isTaken
    }

    const select = (ids: Id[], selected: boolean) => choose(ids, { selected }, updateCartSelected({ ids, selected }))

    function onChangeEditMode(flag: boolean) {
      editMode.value = flag
      void getList()
    }

    function emptyList() {
      outdatedRead = lastRead
      isChoosing = false
      list.value = []
      newList.value = []
    }

    return {
      list,
      newList,
      editMode,
      selectedIds,
      isAllSelected,
      totalPriceSelected,
      pieceCount,
      getList,
      onChangeEditMode,
      emptyList,
      /** `id` is the SKU's. */
      add: (choice: { id: Id; goods_num: number }) => change(addCart({ skuId: choice.id, count: choice.goods_num })),
      delete: (ids: Id | Id[]) => change(deleteCart(Array.isArray(ids) ? ids.join(',') : ids)),
      /** `goods_id` is the cart row's. */
      update: ({ goods_id: id, goods_num: count }: { goods_id: Id; goods_num: number }) =>
        choose([id], { count }, updateCartCount({ id, count })),
      selectSingle: (id: Id) => select([id], !selectedIds.value.some(other => sameId(other, id))),
      selectAll: (flag: boolean) => select(idsOf(list.value), flag),
    }
  },
  {
    persist: persisted('cart-store', ({ list, newList, editMode }) => ({
      list: cartRows(list),
      newList: cartRows(newList),
      editMode: editMode === true,
    })),
  },
)
