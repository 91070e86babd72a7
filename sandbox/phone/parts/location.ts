// Steered by "position" (any fields of a fix), "locationEnabled" and the location entry of "permissions".

import type { HostLocation, LocationAnswer } from '@/kit/host/location'
import { provideHostObject } from '../host'
import { recall } from '../memory'
import { HOSTED } from '../platform'
import { answerLater } from '../script'
import { askPermission } from './permissions'

const USUAL_POSITION = {
  latitude: 30.276421,
  longitude: 120.150387,
  accuracy: 30,
  address: { province: '浙江省', city: '杭州市' },
}

async function locate(): Promise<LocationAnswer> {
  const choice = await askPermission('locationAuthorized')
  if (choice === 'no' || choice === 'never') return { ok: false, message: 'auth denied' }
  return { ok: true, location: { ...USUAL_POSITION, ...recall('position', {}) } }
}

provideHostObject<HostLocation>(
  'VoltaraLocation',
  {
    isEnabled: () => recall('locationEnabled', true),
    getLocation: (request, reply) => answerLater('getLocation', request, reply, locate),
  },
  HOSTED,
)
