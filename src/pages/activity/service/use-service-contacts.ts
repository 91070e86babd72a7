/*
 * Loads the operator's contact settings and the path of the online service as two separate loads,
 * so one can fail without the other. The settings become three contacts with their own copy,
 * preview and save actions, and a missing account or picture is answered by a toast. Until the
 * settings are there, the contacts exist with empty accounts and pictures.
 */
import { computed, reactive } from 'vue'
import { buildMyPageEntryQuery, normalizeMyPageEntries } from '@/biz/storefront/my-page-entries'
import { previewImage } from '@/kit/preview'
import { getList } from '@/tamsel/api/app/entry'
import { getConfig, type MemberConfig } from '@/tamsel/api/member/config'
import { useLoad } from '@/tamsel/composables/use-load'
import { copyText } from '@/tamsel/helper/copy'
import { onlyText } from '@/tamsel/helper/text'
import { toast } from '@/tamsel/helper/toast'
import { saveImageToAlbum } from '@/tamsel/platform/album'
import { unwrap } from '@/tamsel/request'
import { go } from '@/tamsel/router'
import { absoluteMediaUrl, cdn } from '@/tamsel/router/url'

type CustomerServiceConfig = Record<'wechat' | 'qq' | 'wechatQrUrl' | 'qqQrUrl' | 'businessQrUrl', string>

/** One way to reach the operator: an account, a QR picture, or both. The label leads every toast about it. */
function serviceContact(label: string, qrUrl = '', account = '') {
  // Looks at the configured address, not at `qrSrc`: after `dropQr` has hidden a picture, preview
  // and save still try it.
  const withQr = (use: () => unknown) => () => (qrUrl ? use() : toast(`${label}二维码暂未配置`))
  const contact = reactive({
    label,
    account,
    /** Empty when there is no picture to show. */
    qrSrc: cdn(qrUrl),
    // Writes through the reactive `contact`, not `this`, so it also works when passed on as a bare
    // handler.
    dropQr() {
      contact.qrSrc = ''
    },
    previewQr: withQr(() => previewImage({ urls: [cdn(qrUrl)] })),
    saveQr: withQr(() => saveImageToAlbum(absoluteMediaUrl(qrUrl), { successText: `${label}二维码已保存` })),
    copyAccount: () => (account ? copyText(account, `${label}已复制`) : toast(`${label}暂未配置`)),
  })
  return contact
}

export type ServiceContact = ReturnType<typeof serviceContact>

async function loadCustomerServiceConfig(): Promise<CustomerServiceConfig> {
  // An answer without data counts as an empty configuration, which turns every field into the
  // empty text.
  const config: MemberConfig = (await unwrap(getConfig())) ?? {}
  return {
    wechat: onlyText(config.wechatCustomerService),
    qq: onlyText(config.qqCustomerService),
    wechatQrUrl: onlyText(config.wechatCustomerServiceQrUrl),
    qqQrUrl: onlyText(config.qqCustomerServiceQrUrl),
    businessQrUrl: onlyText(config.businessCooperationQrUrl),
  }
}

async function loadOnlineServicePath() {
  // Without a query no request is sent. That, like a list without the entry, ends in the empty
  // path.
  const query = buildMyPageEntryQuery()
  const entries = normalizeMyPageEntries(query && (await unwrap(getList(query))))
  return entries.find(({ entryCode }) => entryCode === 'CUSTOMER_SERVICE')?.path ?? ''
}

export function useServiceContacts() {
  const config = useLoad(loadCustomerServiceConfig, { on: 'show', refusal: 'failed' })
  const onlineServicePath = useLoad(loadOnlineServicePath, { on: 'show', refusal: 'failed' })

  // Made anew by every load, which gives a picture that has failed another chance.
  const contacts = computed(() => ({
    wechat: serviceContact('算力交流', config.data?.wechatQrUrl, config.data?.wechat),
    qq: serviceContact('官方通知', config.data?.qqQrUrl, config.data?.qq),
    business: serviceContact('商务合作', config.data?.businessQrUrl),
  }))

  function openOnlineService() {
    // A load that is unfinished or has failed gives the same toast as an empty path.
    if (onlineServicePath.data) go(onlineServicePath.data)
    else toast('微信在线客服暂未配置')
  }

  return { config, contacts, openOnlineService }
}
