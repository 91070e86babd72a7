export const frameArt = (name: string) => `/static/mall-assets-v20260908/compute-account-design/20260908/${name}.png`

export const iconArt = (name: string) => `/static/compute-account/${name}.png`
