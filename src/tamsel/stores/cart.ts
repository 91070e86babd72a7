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

/** The cart as the backend last reported it. Every change, selection included, goes there first and is read back. */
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
    /** What the backend holds for the rows whose count has been changed on screen. */
    const ownCounts = new WeakMap<CartItem, number>()

    /** Invalid rows can be selected only to delete them. */
    const scope = computed(() => (editMode.value ? list.value : newList.value))
    const selected = computed(() => scope.value.filter(item => item.selected))
    const selectedIds = computed(() => selected.value.map(item => item.id))
    const isAllSelected = computed(() => selected.value.length === scope.value.length)
    const totalPriceSelected = computed(() =>
      selected.value.reduce((sum, { count, sku }) => sum + (count * sku.price || 0), 0),
    )
    const pieceCount = computed(() => list.value.reduce((sum, { count }) => sum + (Number(count) || 0), 0))

    /** Resolves false when the cart could not be read; what was known then stays. */
    async function getList() {
      const read = ++lastRead
      const cart = await dataOf(getCartList())
      if (cart && read > outdatedRead) {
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

    /** `goods_id` is the cart row's. The count shows at once, and goes back to the cart's own if it is not taken. */
    async function update({ goods_id: id, goods_num: count }: { goods_id: Id; goods_num: number }) {
      const row = list.value.find(item => sameId(item.id, id))
      if (row && !ownCounts.has(row)) ownCounts.set(row, row.count)
      setCount(id, count)
      // A read that is under way would put the old count back under the member's finger.
      outdatedRead = lastRead
      const isTaken = await succeeds(updateCartCount({ id, count }))
      if (row && isTaken) ownCounts.set(row, count)
      else if (row?.count === count) setCount(id, ownCounts.get(row) ?? count)
      // Also after a failure: only the answer may have been lost.
      await getList()
      return isTaken
    }

    /** After a restart the two lists hold copies of a row. */
    function setCount(id: Id, count: number) {
      for (const row of [...list.value, ...newList.value]) if (sameId(row.id, id)) row.count = count
    }

    function onChangeEditMode(flag: boolean) {
      editMode.value = flag
      void getList()
    }

    function emptyList() {
      outdatedRead = lastRead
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
      update,
      /** `id` is the SKU's. */
      add: (choice: { id: Id; goods_num: number }) => change(addCart({ skuId: choice.id, count: choice.goods_num })),
      delete: (ids: Id | Id[]) => change(deleteCart(Array.isArray(ids) ? ids.join(',') : ids)),
      selectSingle: (id: Id) =>
        change(updateCartSelected({ ids: [id], selected: !selectedIds.value.some(other => sameId(other, id)) })),
      selectAll: (flag: boolean) =>
        change(updateCartSelected({ ids: list.value.map(item => item.id), selected: flag })),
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
