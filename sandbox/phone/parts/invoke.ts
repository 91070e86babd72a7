// Every event of `handleEvents` can come through the bridge too. One whose handler takes its time is polled for.
import { pollJob, provideBridgeMethods, startJob } from '../bridge'
import { usualAnswer } from '../host'

provideBridgeMethods({
  invoke(event, json) {
    const payload = JSON.parse(json)
    const answer = usualAnswer(event, payload, 'bridge')
    return answer instanceof Promise ? { ...startJob(payload.requestId, answer), code: 'ACCEPTED' } : answer
  },
  poll: pollJob,
  pollRealname: (_event, requestId) => pollJob(requestId),
})
