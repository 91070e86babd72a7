/*
 * Holds the pay apps and tells which payment channels each one offers. An app is found by its id
 * or by an order type it serves, and both requests answer in the same shape. The apps are state of
 * the world: the control changes them in place, and later lookups see the change.
 */
import type { EnabledChannel, PayChannelCode } from '@/tamsel/api/pay/channel'
import paymentSeeds from '../../data/payment-channels.json' with { type: 'json' }
import { defineArea, refuse } from '../core/area'
import { seeded } from '../core/seed'
import { type World, worldState } from '../core/world'

export interface BeanSettings {
  comboPayEnabled: boolean
  comboPayMaxRate: number
  comboPayPlimbitPerYuan: number
  maxPlimbitDeductPrice: number | null
}

export interface PayApp extends BeanSettings {
  appId: number
  name: string
  orderTypes: string[]
  channelList: EnabledChannel[]
}

const payApps = worldState(world => seeded<PayApp[]>(world, paymentSeeds.apps))

/**
 * The id may be query text, hence the conversion; a missing one becomes NaN and finds nothing.
 */
const findApp = (world: World, id: unknown) => payApps(world).find(({ appId }) => appId === Number(id))

export const appOfOrderType = (world: World, orderType: unknown) =>
  payApps(world).find(({ orderTypes }) => orderTypes.includes(String(orderType)))

/**
 * A channel is listed either as a bare code or as an object that carries one.
 */
export const offers = ({ channelList }: PayApp, code: PayChannelCode) =>
  channelList.some(channel => (typeof channel === 'string' ? channel : channel.channelCode) === code)

const CHANNEL_NAMES: Partial<Record<PayChannelCode, string>> = {
  wallet: '余额支付',
  compute: '算力支付',
  plimbit: 'Plimbit支付',
  mock: '模拟支付',
  personal_qr: '支付宝个人',
}

/**
 * Unlisted codes fall into two groups: those containing "alipay", and all others, which are named
 * as WeChat.
 */
export const channelName = (code: PayChannelCode) =>
  CHANNEL_NAMES[code] ?? (code.includes('alipay') ? '支付宝支付' : '微信支付')

function enabledChannels(app: PayApp | undefined) {
  // Name and order types are kept back; everything else, bean settings included, goes to the
  // caller.
  const { name, orderTypes, ...channels } = app ?? refuse(1007000000, '支付应用不存在')
  return channels
}

export default defineArea({
  operations: {
    'GET /pay/channel/get-enable-code-list': ({ world, query }) => enabledChannels(findApp(world, query.appId)),

    'GET /mpay/app/get-enable-list': ({ world, query }) => enabledChannels(appOfOrderType(world, query.type)),
  },

  controls: {
    /** Changes the channels or the bean settings of a pay app; the mall's unless `appId` says otherwise. */
    setPayApp(world, { appId = 1, ...changes }: Partial<PayApp>) {
      // The id only selects the app and is never changed. A given channel list replaces the old
      // one whole.
      const app = findApp(world, appId)
      if (!app) throw new Error(`There is no pay app ${appId}`)
      return Object.assign(app, changes)
    },
  },
})
