export const panelPicture = (name: string) => `/static/compute-transfer/${name}.png`

export const signPicture = (name: string) => `/static/mall-assets-v20260908/compute-transfer-local/20260908/${name}.png`
