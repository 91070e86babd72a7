import { authorize, getAuthorizedUser } from '@/kit/host/login'
import { apple } from '@/tamsel/api/migration/third'
import { FAILED_LOGIN } from '@/tamsel/request/session'
import { confirmSignIn, orFalse, shareInfo } from './exchange'

export const appleProvider = {
  login: orFalse(async () => {
    await authorize({ provider: 'apple' })
    return confirmSignIn(await apple.login({ payload: await getAuthorizedUser('apple'), shareInfo: shareInfo() }))
  }, FAILED_LOGIN.msg),
}
