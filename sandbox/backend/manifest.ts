/*
 * Answers the app's update checks on the picture host, with one manifest for each platform. The
 * Android manifest carries the runtime configuration and takes its packages from the world, while
 * the iOS one lists fixed versions and needs neither.
 */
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

/**
 * The version code also names the install file, so 509 leads to voltara-509.plist; a new version
 * needs a plist under that name.
 */
const iosVersion = (versionCode: number, versionName: string) => ({
  versionCode,
  versionName,
  bundleId: 'example.voltara.app',
  packageSize: 61_800_000,
  installManifestUrl: `https://${PICTURE_HOST}/app-updates/ksv-elec/ios/voltara-${versionCode}.plist`,
})

export default defineArea({
  files: {
    [`GET ${PICTURE_HOST}/app-updates/ksv-elec/android/manifest-v2.json`]: ({ world }) => ({
      schemaVersion: 1,
      appKey: 'ksv-elec',
      platform: 'android',
      runtimeConfig,
      packages: manifestPackages(world),
    }),

    [`GET ${PICTURE_HOST}/app-updates/ksv-elec/ios/manifest.json`]: () => ({
      appKey: 'ksv-elec',
      platform: 'ios',
      packages: [
        { packageType: 'APP', packageKey: 'main', versions: [iosVersion(498, '3.0.2'), iosVersion(509, '3.0.5')] },
      ],
    }),
  },
})
