// QQ, as the owner of the links to its groups.
import { presentSheet } from '../sheet'
import { claimAddresses, isAppInstalled, visitOtherApp } from './runtime'

claimAddresses(/^mqqapi:/i, link => {
  const ok = isAppInstalled('qq')
  const text = `群号 ${new URL(link).searchParams.get('uin')}`
  if (ok) void visitOtherApp(() => presentSheet({ title: 'QQ 群资料', text, choices: { '返回 Voltara': true } }))
  return { ok }
})
