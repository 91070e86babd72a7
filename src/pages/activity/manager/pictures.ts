export const applyPicture = (name: string) => `/static/apply-manager/${name}.png`
export const centerPicture = (name: string) => `/static/manager-center/${name}.png`
export const verifyPicture = (name: string) => `/static/manager-verify/${name}.png`
export const nearbyPicture = (name: string) =>
  `/static/mall-assets-v20260908/nearby-manager-design/20260908/${name}.png`
