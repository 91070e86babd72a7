import { memberNamed, openSession, sessions } from './accounts'
import { defineArea } from './area'
import { type Fault, network } from './faults'

export default defineArea({
  controls: {
    fail: (world, fault: Fault) => network(world).faults.push(fault),

    /** Takes back every fault that is still waiting. */
    mend: world => network(world).faults.splice(0),

    setHostOnline(world, { host, online }: { host: string; online: boolean }) {
      const { brokenHosts } = network(world)
      if (online) brokenHosts.delete(host)
      else brokenHosts.set(host, 'offline')
    },

    /** Until `setHostOnline`. A browser test holds the calls back itself: six open ones block all that it sends. */
    silenceHost: (world, { host }: { host: string }) => void network(world).brokenHosts.set(host, 'silent'),

    stepTime: (world, { ms }: { ms: number }) => world.stepTime(ms),

    /** What the app has sent so far, in order of arrival. */
    calls: (world, { path }: { path?: string }) => network(world).calls.filter(call => !path || call.path === path),

    openSession: (world, { memberId }: { memberId?: number | string }) =>
      openSession(world, memberNamed(world, memberId)),

    expireTokens(world, { refreshTokensToo = false }: { refreshTokensToo?: boolean }) {
      const { open } = sessions(world)
      for (const session of open) session.expiresTime = 0
      if (refreshTokensToo) open.clear()
    },

    setAccessTokenLife(world, { ms }: { ms: number }) {
      sessions(world).accessTokenLifeMs = ms
    },
  },
})
