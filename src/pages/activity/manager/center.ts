import * as StoreManagerApi from '@/tamsel/api/energy/store-manager'
import type { ListOrPage } from '@/tamsel/api/values'
import { rowsOf } from '@/tamsel/helper/list'
import { whole } from '@/tamsel/helper/number'
import { type Answer, currentTone, failureOf, type Id, isSuccess } from '@/tamsel/request'
import { WHOLE_LIST } from '../power-card/lists'
import { grantableLevelIdOf, isAcceptedOn, levelOf, type SubLevel, subLevelsOf } from './levels'
import { availableStock, firstSpecOf, type PowerCardSpec } from './stock'

export interface Subordinates {
  level: SubLevel
  members?: StoreManagerApi.ManagerAuthorization[]
  total?: number
}

/** A list that is absent could not be loaded, which is not the same as empty. */
export interface ManagerCenter {
  account: Partial<StoreManagerApi.StoreManagerAccount>
  spec: PowerCardSpec
  stock: number
  restocks?: StoreManagerApi.InboundOrder[]
  transfers?: StoreManagerApi.StoreManagerTransfer[]
  grantable: StoreManagerApi.GrantableLevel[]
  subordinates: Subordinates[]
}

export const answeredRows = <Row>(answer: Answer<ListOrPage<Row>>) =>
  isSuccess(answer) ? rowsOf(answer.data) : undefined

export const getCompletedTransfers = (keyword = '') =>
  StoreManagerApi.getTransferPage({ ...WHOLE_LIST, status: 'COMPLETED', ...(keyword && { keyword }) })

export const getAcceptedManagers = (filter: { targetLevelId?: Id; userId?: Id } = {}) =>
  StoreManagerApi.getAuthorizationPage({ ...WHOLE_LIST, status: 'ACCEPTED', ...filter })

/** A level that cannot be asked for by itself is picked from the accepted managers of all levels. */
async function loadSubordinates(
  level: SubLevel,
  targetLevelId: Id | undefined,
  accepted: Subordinates['members'],
  before: Subordinates | undefined,
): Promise<Subordinates> {
  const answer = targetLevelId !== undefined && (await getAcceptedManagers({ targetLevelId }))
  const members = answeredRows(answer) ?? accepted?.filter(entry => isAcceptedOn(level, entry))
  if (!members && before) return before
  return { level, members, total: isSuccess(answer) ? whole(answer.data?.total ?? members?.length) : members?.length }
}

/** What fails to load stays as it was `before`. Only without the manager's own record is there nothing to show. */
export async function loadManagerCenter(before?: ManagerCenter): Promise<ManagerCenter> {
  const alike = currentTone()
  const [mine, stockPage, restockPage, transferPage, acceptedPage, levels] = await Promise.all([
    StoreManagerApi.getMy(),
    StoreManagerApi.getStockPage(WHOLE_LIST),
    StoreManagerApi.getInboundOrderPage(WHOLE_LIST),
    getCompletedTransfers(),
    getAcceptedManagers(),
    StoreManagerApi.getGrantableLevels(),
  ])
  if (!isSuccess(mine) && !before) throw failureOf(mine)

  const account = { ...before?.account, ...(isSuccess(mine) && mine.data) }
  const entries = answeredRows(stockPage)
  const restocks = answeredRows(restockPage) ?? before?.restocks
  const grantable = answeredRows(levels) ?? before?.grantable ?? []
  const accepted = answeredRows(acceptedPage)
  return {
    account,
    spec: { ...before?.spec, ...firstSpecOf([account, ...(entries ?? []), ...(restocks ?? [])]) },
    stock: availableStock(account, entries) ?? before?.stock ?? 0,
    restocks,
    transfers: answeredRows(transferPage) ?? before?.transfers,
    grantable,
    subordinates: await alike(() =>
      Promise.all(
        subLevelsOf(levelOf(account)).map(level =>
          loadSubordinates(
            level,
            grantableLevelIdOf(level, grantable),
            accepted,
            before?.subordinates.find(known => known.level === level),
          ),
        ),
      ),
    ),
  }
}
