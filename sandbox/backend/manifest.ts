import { defineArea } from './core/area'
import { API_HOSTS, API_PATH, PICTURE_HOST } from './core/hosts'
import { manifestPackages } from './update-packages'

const runtimeConfig = {
  revision: 1,
  apiBaseUrls: API_HOSTS.map(host => `https://${host}${API_PATH}`),
  websocketUrls: [`wss://${API_HOSTS[0]}/infra/ws`],
  h5BaseUrl: 'https://h5.voltara.example',
  connectTimeoutMs: 2500,
}

export default defineArea({
  files: {
    [`GET ${PICTURE_HOST}/app-updates/ksv-elec/android/manifest-v2.json`]: ({ world }) => ({
      schemaVersion: 1,
      appKey: 'ksv-elec',
      platform: 'android',
      runtimeConfig,
      packages: manifestPackages(world),
    }),
  },
})
