import { computed, reactive, ref } from 'vue'
import { type NormalAccount, normalizeRechargeAccount, validateRechargeAccount } from '@/biz/recharge/account'
import { readRows } from '@/biz/recharge/answer'
import { showModal } from '@/kit/messages'
import type { RechargeOrderType } from '@/tamsel/api/recharge'
import { deleteRechargeAccount, listRechargeAccounts, saveRechargeAccount } from '@/tamsel/api/recharge/account'
import { useAction } from '@/tamsel/composables/use-action'
import { useLoad } from '@/tamsel/composables/use-load'
import { toast, toastSuccess } from '@/tamsel/helper/toast'
import { answerOf, isSuccess, messageOf } from '@/tamsel/request'

/** The district is not searched. */
const matches = ({ account, remark, province, city, carrier }: NormalAccount, keyword: string) =>
  [account, remark, province, city, carrier].some(text => text.toLowerCase().includes(keyword.trim().toLowerCase()))

/** A member's saved accounts of one kind. A new entry starts from `snapshot`, what the top-up form holds. */
export function useAccountBook(type: RechargeOrderType, snapshot: () => object | undefined) {
  const newEntry = () => normalizeRechargeAccount({ ...snapshot(), type, remark: '' })
  const form = ref(newEntry())
  const keyword = ref('')

  const saved = useLoad(async () => (await readRows(listRechargeAccounts(type))).map(normalizeRechargeAccount), {
    on: 'demand',
  })
  const reload = () => saved.reload({ clear: true })

  const entries = computed(() => (saved.data ?? []).filter(entry => matches(entry, keyword.value)))
  const isEditing = computed(() => form.value.id !== undefined)
  const loadError = computed(() => {
    if (saved.status === 'ready' || saved.status === 'loading') return ''
    return saved.message || (saved.status === 'missing' ? '常用账户读取失败' : '常用账户读取失败，请重试')
  })

  // Saving and deleting exclude each other.
  const { run: write, busy } = useAction((work: () => Promise<unknown>) => work())

  function resetForm() {
    form.value = newEntry()
  }

  function begin() {
    keyword.value = ''
    resetForm()
    void reload()
  }

  function edit(entry: NormalAccount) {
    form.value = { ...entry }
  }

  async function send() {
    const sent = normalizeRechargeAccount({ ...form.value, type })
    const fault = validateRechargeAccount(sent)
    if (fault) return toast(fault)
    const answer = await answerOf(saveRechargeAccount(sent))
    if (!isSuccess(answer)) return toast(messageOf(answer, answer ? '保存失败' : '保存失败，请重试'))

    await reload()
    const isListed = saved.data?.some(({ account, remark }) => account === sent.account && remark === sent.remark)
    if (isListed) resetForm()
    if (isListed) toastSuccess('已保存')
    else toast('保存请求成功，列表回读失败，请重试确认')
  }

  async function remove({ id = '' }: NormalAccount) {
    const content = '删除后不影响已有充值订单，是否继续？'
    const { confirm } = await showModal({ title: '删除常用账户', content, destructive: true })
    if (!confirm) return
    await write(async () => {
      const answer = await answerOf(deleteRechargeAccount(id))
      if (!isSuccess(answer)) return toast(messageOf(answer, '删除失败'))
      if (form.value.id === id) resetForm()
      await reload()
    })
  }

  const actions = { begin, reload, edit, resetForm, remove, save: () => write(send) }
  return reactive({ form, keyword, saved, entries, isEditing, loadError, busy, ...actions })
}
