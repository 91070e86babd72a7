import { handleEvents } from '../host'
import { presentSheet } from '../sheet'
import { phoneOs } from './runtime'

/** An Android host does these through its bridge only. */
const directOnAndroid = (work: () => Promise<object>) => (_payload: unknown, channel: string) =>
  phoneOs() === 'android' && channel === 'event' ? { success: false, code: 'DIRECT_REQUIRED' } : work()

handleEvents({
  'realname.metaInfo': directOnAndroid(async () => ({
    success: true,
    metaInfo: JSON.stringify({ deviceType: phoneOs() }),
  })),
  'realname.verify': directOnAndroid(async () => ({
    success: true,
    sdkCode: await presentSheet({ title: '人脸核验', choices: { 完成核验: 1000, 取消: 1003 } }),
    sdkSubCode: '',
  })),
})
