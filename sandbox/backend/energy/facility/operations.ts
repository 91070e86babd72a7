import type {
  FacilityActivationAction,
  FacilityCounts,
  FacilityHome,
  FacilityRule,
  FacilityRunningList,
  HomeFacility,
} from '@/tamsel/api/energy/facility'
import seeds from '../../../data/facilities.json' with { type: 'json' }
import { confirmedVideos } from '../../app/rewarded-ad'
import { debit, shortageOf } from '../../assets/book'
import { type Member, memberNamed, memberState } from '../../core/accounts'
import { type Call, defineArea, pageOf, refuse } from '../../core/area'
import type { World } from '../../core/world'
import { isRealNameVerified } from '../../member/user'
import { activeOf, build, outputOver, RULES, type Rule, ruleOf, stageOf, summaryOf } from './plant'

const HOST = ruleOf('COMPUTE_HOST')

const recordOf = memberState((_, { id }) => ({
  /** Those that the ad service knows nothing of. */
  earlierVideos: Number(Reflect.get(seeds.videos, id) ?? 0),
  answers: new Map<string, FacilityCounts>(),
}))

const videosOf = (world: World, member: Member, { code, videos = 0 }: Rule) =>
  Math.min(videos, recordOf(world, member).earlierVideos + confirmedVideos(world, member, code))

/** The videos pay for one host at a time. */
const isFull = (world: World, member: Member, rule: Rule) =>
  activeOf(world, member, rule).length >= (rule.input ? rule.most : 1)

function actionOf(world: World, member: Member, rule: Rule): FacilityActivationAction {
  if (isFull(world, member, rule)) return 'UNAVAILABLE'
  if (rule.input) return shortageOf(world, member, rule.input) ? 'ACQUIRE_INPUT_ASSET' : 'ACTIVATE'
  if (videosOf(world, member, rule) !== rule.videos) return 'COMPLETE_CONDITIONS'
  return isRealNameVerified(member) ? 'WAIT_AUTO_ACTIVATION' : 'REALNAME_REQUIRED'
}

const typeOf = ({ code, name }: Rule) => ({ facilityTypeCode: code, facilityTypeName: name })

function inputOf({ input = {} }: Rule) {
  const [asset, amount] = Object.entries(input)[0] ?? []
  return asset ? { inputAssetType: asset.toUpperCase(), inputAmount: String(amount) } : {}
}

function homeFacility(world: World, member: Member, rule: Rule): HomeFacility {
  const currentValue = videosOf(world, member, rule)
  const watching = { conditionType: 'INCENTIVE_VIDEO_WATCH', currentValue, requiredValue: rule.videos }
  return {
    ...typeOf(rule),
    activeCount: activeOf(world, member, rule).length,
    maxActiveCount: rule.most,
    activationAction: actionOf(world, member, rule),
    unavailableReasonMessage: isFull(world, member, rule) ? '已达到激活数量上限' : '',
    activationConditions: rule.videos ? [{ items: [watching] }] : [],
  }
}

function runningList({ world, member, query }: Call): FacilityRunningList {
  const rule = ruleOf(query.facilityTypeCode)
  const output = { totalOutput: outputOver(rule, rule.days).toFixed(), dailyEstimatedOutput: rule.daily }
  const own = activeOf(world, member, rule).map(facility => ({ ...facility, stage: stageOf(world, facility) }) as const)
  const activationAction = actionOf(world, member, rule)
  const canActivate = activationAction === 'ACTIVATE'
  const candidate = { ...output, ...inputOf(rule), ruleVersionId: rule.id, activationAction, canActivate }
  return {
    facilityTypeName: rule.name,
    runningFacilities: own
      .filter(({ stage }) => stage === 'RUNNING')
      .map(({ id, daysPaid }) => ({
        ...output,
        facilityId: id,
        receivedOutput: outputOver(rule, daysPaid).toFixed(),
        remainingOutput: outputOver(rule, rule.days - daysPaid).toFixed(),
      })),
    activatingOrders: own.flatMap(({ id, stage }) =>
      stage === 'RUNNING' ? [] : { ...output, activationOrderId: id, activationStatus: stage },
    ),
    activationCandidates: isFull(world, member, rule) ? [] : [candidate],
  }
}

function activate({ world, member, body }: Call<{ facilityTypeCode: string; requestNo: string }>) {
  const { answers } = recordOf(world, member)
  const earlier = answers.get(body.requestNo)
  if (earlier) return earlier

  const rule = ruleOf(body.facilityTypeCode)
  if (!body.requestNo) refuse(400, '请求编号不能为空')
  if (!rule.input) refuse(1_020_001_002, '该设施需完成激活条件')
  if (isFull(world, member, rule)) refuse(1_020_001_003, '已达到激活数量上限')
  if (shortageOf(world, member, rule.input) === 'compute') refuse(1_015_000_000, '可用算力不足')
  debit(world, member, rule.input, { bizType: 'FACILITY_ACTIVATION', name: `激活${rule.name}`, bizId: body.requestNo })
  build(world, member, rule)

  const answer = { activeCount: activeOf(world, member, rule).length }
  answers.set(body.requestNo, answer)
  return answer
}

function checkConditions({ world, member, body }: Call<{ facilityTypeCode: string }>) {
  const rule = ruleOf(body.facilityTypeCode)
  const action = actionOf(world, member, rule)
  if (action === 'REALNAME_REQUIRED') refuse(1_020_001_018, '请先完成实名认证')
  if (action === 'WAIT_AUTO_ACTIVATION') {
    build(world, member, rule)
    return { status: 'ACTIVATED' }
  }
  const isBeingBooked = activeOf(world, member, rule).some(facility => stageOf(world, facility) !== 'RUNNING')
  return isBeingBooked ? { status: 'PROCESSING' } : { status: 'NO_PENDING', message: '暂无待激活的设施' }
}

export default defineArea({
  operations: {
    'GET /energy/facility/home': ({ world, member }): FacilityHome => ({
      summary: summaryOf(world, member),
      facilities: RULES.map(rule => homeFacility(world, member, rule)),
    }),

    'GET /energy/facility/rule/list': ({ world, member }) =>
      RULES.map(
        (rule): FacilityRule => ({
          id: rule.id,
          ...typeOf(rule),
          ...inputOf(rule),
          activationMode: rule.input ? 'ASSET_INPUT' : 'CONDITION',
          activatedCount: activeOf(world, member, rule).length,
          maxActiveCount: rule.most,
          perSettlementOutput: rule.daily,
          totalComputingCapacity: outputOver(rule, rule.days).toFixed(),
        }),
      ),

    'GET /energy/facility/my/page': ({ world, member, query }) =>
      pageOf(
        RULES.flatMap(rule => activeOf(world, member, rule)).map(({ id, rule }) => ({
          id,
          ...typeOf(rule),
          status: 'ACTIVE',
          perSettlementOutput: rule.daily,
        })),
        query,
      ),

    'GET /energy/facility/my/running/list': runningList,
    'POST /energy/facility/activate': activate,
    'POST /energy/facility/condition-activation/check': checkConditions,
  },

  controls: {
    /** How many videos a member has watched for the host. */
    setHostVideos(world, { memberId, count }: { memberId?: Member['id']; count: number }) {
      const member = memberNamed(world, memberId)
      recordOf(world, member).earlierVideos = count - confirmedVideos(world, member, HOST.code)
    },
  },
})
