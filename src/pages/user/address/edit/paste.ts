import { getClipboardText } from '@/kit/clipboard'
import { showModal } from '@/kit/messages'
import { toast } from '@/tamsel/helper/toast'
import { loadRegionTree } from '@/tamsel/mall/region-tree'
import type { AddressForm } from './form'
import { recognizeAddress } from './recognize'

/** Many web views keep the clipboard to themselves; the user then pastes into a dialog. */
async function readPastedText() {
  const copied = (await getClipboardText().catch(() => '')).trim()
  if (copied) return copied
  const { content } = await showModal({
    title: '粘贴识别',
    editable: true,
    placeholderText: '粘贴「姓名 手机号 地址」',
  })
  return content.trim()
}

function fillIn(form: AddressForm, recognized: ReturnType<typeof recognizeAddress>) {
  if (!recognized) return toast('没识别出省市区，请核对粘贴内容')

  const { name, mobile, detail, areaId, areaName, regionMatched } = recognized
  if (name) form.name = name
  if (mobile) form.mobile = mobile
  if (detail) form.detailAddress = detail
  // The new street does not lie in the old district, even when its own is unknown.
  if (detail || regionMatched) Object.assign(form, { areaId, areaName })
  if (!regionMatched) return toast('已填入，请手动选择省市区')
  toast(detail ? '已识别，请核对详细地址' : '已识别省市区，请补充详细地址')
}

/** Fills in what the pasted text tells, leaves the other fields alone, and says what is left to do. */
export async function applyRecognizedAddress(form: AddressForm) {
  const text = await readPastedText()
  if (!text) return toast('没有读到内容，请先复制收货信息')
  try {
    fillIn(form, recognizeAddress(text, await loadRegionTree()))
  } catch (error) {
    console.warn('[地址簿] 地址识别失败', error)
    toast('地址识别失败')
  }
}
