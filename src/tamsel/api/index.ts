import * as activePhonenum from './active/phonenum'
import * as appAdPlacement from './app/ad-placement'
import * as appDevice from './app/device'
import * as appEntry from './app/entry'
import * as appRewardedAd from './app/rewarded-ad'
import * as appVersion from './app/version'
import * as baseLogin from './base/login'
import * as benefit from './benefit'
import * as coupon from './coupon'
import * as energyAsset from './energy/asset'
import * as energyCollector from './energy/collector'
import * as energyEcosystem from './energy/ecosystem'
import * as energyFacility from './energy/facility'
import * as energyHelpers from './energy/helpers'
import * as energyMerchantOnboarding from './energy/merchant-onboarding'
import * as energyPowerCard from './energy/power-card'
import * as energyQuantum from './energy/quantum'
import * as energyStoreManager from './energy/store-manager'
import * as express from './express'
import * as infraCaptcha from './infra/captcha'
import * as infraFile from './infra/file'
import * as infraTenant from './infra/tenant'
import * as memberAddress from './member/address'
import * as memberAuth from './member/auth'
import * as memberConfig from './member/config'
import * as memberFans from './member/fans'
import * as memberIdentity from './member/identity'
import * as memberInvite from './member/invite'
import * as memberPoint from './member/point'
import * as memberProfile from './member/profile'
import * as memberSignin from './member/signin'
import * as memberSocial from './member/social'
import * as memberUser from './member/user'
import * as migrationApp from './migration/app'
import * as migrationThird from './migration/third'
import * as movie from './movie'
import * as payChannel from './pay/channel'
import * as payOrder from './pay/order'
import * as payTransfer from './pay/transfer'
import * as payWallet from './pay/wallet'
import * as productCategory from './product/category'
import * as productComment from './product/comment'
import * as productFavorite from './product/favorite'
import * as productHistory from './product/history'
import * as productSpu from './product/spu'
import * as productStore from './product/store'
import * as promotionActivity from './promotion/activity'
import * as promotionArticle from './promotion/article'
import * as promotionCombination from './promotion/combination'
import * as promotionCoupon from './promotion/coupon'
import * as promotionDiy from './promotion/diy'
import * as promotionKefu from './promotion/kefu'
import * as promotionPoint from './promotion/point'
import * as promotionRewardActivity from './promotion/reward-activity'
import * as promotionSeckill from './promotion/seckill'
import * as recharge from './recharge'
import * as rechargeAccount from './recharge/account'
import * as rechargeMock from './recharge/mock'
import * as rights from './rights'
import * as systemArea from './system/area'
import * as systemDict from './system/dict'
import * as systemNotice from './system/notice'
import * as tradeAfterSale from './trade/after-sale'
import * as tradeBrokerage from './trade/brokerage'
import * as tradeCart from './trade/cart'
import * as tradeConfig from './trade/config'
import * as tradeDelivery from './trade/delivery'
import * as tradeOrder from './trade/order'
import * as user from './user'
import * as userTransfer from './user/transfer'

/** Every API module by its path. Importing this loads them all; pages import the one module they need. */
export const API_MODULES = {
  'active/phonenum': activePhonenum,
  'app/ad-placement': appAdPlacement,
  'app/device': appDevice,
  'app/entry': appEntry,
  'app/rewarded-ad': appRewardedAd,
  'app/version': appVersion,
  'base/login': baseLogin,
  'benefit/index': benefit,
  'coupon/index': coupon,
  'energy/asset': energyAsset,
  'energy/collector': energyCollector,
  'energy/ecosystem': energyEcosystem,
  'energy/facility': energyFacility,
  'energy/helpers': energyHelpers,
  'energy/merchant-onboarding': energyMerchantOnboarding,
  'energy/powerCard': energyPowerCard,
  'energy/quantum': energyQuantum,
  'energy/storeManager': energyStoreManager,
  'express/index': express,
  'infra/captcha': infraCaptcha,
  'infra/file': infraFile,
  'infra/tenant': infraTenant,
  'member/address': memberAddress,
  'member/auth': memberAuth,
  'member/config': memberConfig,
  'member/fans': memberFans,
  'member/identity': memberIdentity,
  'member/invite': memberInvite,
  'member/point': memberPoint,
  'member/profile': memberProfile,
  'member/signin': memberSignin,
  'member/social': memberSocial,
  'member/user': memberUser,
  'migration/app': migrationApp,
  'migration/third': migrationThird,
  'movie/index': movie,
  'pay/channel': payChannel,
  'pay/order': payOrder,
  'pay/transfer': payTransfer,
  'pay/wallet': payWallet,
  'product/category': productCategory,
  'product/comment': productComment,
  'product/favorite': productFavorite,
  'product/history': productHistory,
  'product/spu': productSpu,
  'product/store': productStore,
  'promotion/activity': promotionActivity,
  'promotion/article': promotionArticle,
  'promotion/combination': promotionCombination,
  'promotion/coupon': promotionCoupon,
  'promotion/diy': promotionDiy,
  'promotion/kefu': promotionKefu,
  'promotion/point': promotionPoint,
  'promotion/rewardActivity': promotionRewardActivity,
  'promotion/seckill': promotionSeckill,
  'recharge/account': rechargeAccount,
  'recharge/index': recharge,
  'recharge/mock': rechargeMock,
  'rights/index': rights,
  'system/area': systemArea,
  'system/dict': systemDict,
  'system/notice': systemNotice,
  'trade/afterSale': tradeAfterSale,
  'trade/brokerage': tradeBrokerage,
  'trade/cart': tradeCart,
  'trade/config': tradeConfig,
  'trade/delivery': tradeDelivery,
  'trade/order': tradeOrder,
  'user/index': user,
  'user/transfer': userTransfer,
}

type ModulePath = keyof typeof API_MODULES
type LastStep<Path> = Path extends `${string}/${infer Step}` ? Step : never
type ModulesByName = { [Path in ModulePath as LastStep<Path>]: (typeof API_MODULES)[Path] }

/**
 * The modules by the last step of their path: `$api.app` is `migration/app`. Where several share a name ("index",
 * "config", "order", "point", "transfer") the last one wins, so reach those through `API_MODULES`.
 */
export const $api = Object.fromEntries(
  Object.entries(API_MODULES).map(([path, module]) => [path.split('/').at(-1), module]),
) as ModulesByName
