import { describe, expect, it, vi } from 'vitest'
import { inPage } from '#sandbox/in-page'
import { useStandIn } from '#sandbox/testing'
import { toHelpItems } from './help-items'
import { buildQqGroupCardLink, joinOfficialQqGroup } from './qq-group'
import { validateSocialInfo } from './social-info'
import { useServiceContacts } from './use-service-contacts'

const backend = useStandIn()

// Only the first fault is told, QQ before WeChat and length before characters: 21 times "x" is too
// long before it is not a number. Twenty digits between spaces pass, as the text is trimmed before
// it is measured.
it.each([
  [{ qq: '', wechat: '' }, ''],
  [{ qq: ` ${'1'.repeat(20)} `, wechat: 'Lin9@._+-' }, ''],
  [{ qq: 'x'.repeat(21), wechat: '林' }, 'QQ号不能超过20位'],
  [{ qq: '１２３４５', wechat: '林' }, 'QQ号只能填写数字'],
  [{ wechat: '林'.repeat(19) }, '微信号不能超过18个字符'],
  [{ wechat: 'lin xia' }, '微信号只能填写字母、数字或邮箱字符'],
  [{ wechat: 'lin夏' }, '微信号只能填写字母、数字或邮箱字符'],
])('checks the contacts %j', (info, message) => {
  expect(validateSocialInfo(info)).toBe(message)
})

it('shows every contact with its own account and picture', async () => {
  const data = {
    wechatCustomerService: 'voltara-talk',
    wechatCustomerServiceQrUrl: 'https://img.voltara.example/wechat.png',
    qqCustomerService: '100000086',
    qqCustomerServiceQrUrl: 'https://img.voltara.example/qq.png',
    businessCooperationQrUrl: 'https://img.voltara.example/business.png',
  }
  await backend.fail('/member/config/get', { answer: { code: 0, data } })
  const { contacts } = inPage(useServiceContacts).result
  await backend.settled()
  expect(contacts.value).toMatchObject({
    wechat: { account: data.wechatCustomerService, qrSrc: expect.stringContaining('/wechat.png') },
    qq: { account: data.qqCustomerService, qrSrc: expect.stringContaining('/qq.png') },
    business: { account: '', qrSrc: expect.stringContaining('/business.png') },
  })
})

describe('help articles', () => {
  // "&amp;lt;" ends as "<" because "&amp;" is decoded before "&lt;". Content that is blank or no
  // text leaves no lines, and the introduction becomes the only step.
  it.each([
    ['<p>1. 打开</p><P>2、核验</P>', ['打开', '核验']],
    ['<ul><li>- 一</li><li> • 二</li></ul><h3>三</h3>四<BR />五\r\n六', ['一', '二', '三', '四', '五', '六']],
    ['<SCRIPT type="a">\nalert(1)</script><style>p{}</style><b>留</b>下', ['留下']],
    ['&lt;img src=x&gt;&NBSP;&amp;lt; &quot;&#39;', ['<img src=x> < "\'']],
    ['24 小时内<br>3.5 元', ['24 小时内', '5 元']],
    ['<p> </p>', ['提示']],
    [7, ['提示']],
  ])('reads the steps of %j', (content, steps) => {
    const child = [{ id: 1, title: ' 问 ', content, introduction: ' 提示 ' }]
    expect(toHelpItems([{ name: '类', child }])).toEqual([
      { id: 1, categoryName: '类', title: '问', steps, tip: '提示' },
    ])
  })

  // Article 1 has a blank title, article 2 has neither lines nor an introduction to stand in for
  // them, and a `child` that is no array adds nothing. Article 3 stays although its category has
  // no name.
  it('lists only what has a question and an answer', () => {
    const categories = [
      {
        child: [
          { id: 1, title: ' ', content: '答' },
          { id: 2, title: '问', content: '<br>' },
        ],
      },
      { child: 'none' },
      { child: [{ id: 3, title: '问', content: '答' }] },
    ]
    expect(toHelpItems(categories).map(({ id }) => id)).toEqual([3])
    expect(toHelpItems({ list: categories })).toEqual([])
  })
})

describe('the official group', () => {
  it('has a card link only for a sound number', () => {
    expect(buildQqGroupCardLink(' 12345 ')).toMatch(
      /\?src_type=internal&version=1&uin=12345&card_type=group&source=qrcode$/,
    )
    // Four and thirteen digits lie just outside the accepted five to twelve; the last has
    // characters that are not digits.
    for (const number of ['1234', '1'.repeat(13), '12345&a=b'])
      expect(() => buildQqGroupCardLink(number)).toThrow('QQ群号格式不正确')
  })

  it.each(['', 'to come'])('is none, and not offered, while its number is "%s"', async number => {
    // The group is worked out once, when its module is first evaluated, so the modules must be
    // forgotten before the number is changed. The stub is lifted even if the import fails.
    vi.resetModules()
    vi.stubEnv('VITE_QQ_GROUP_NUMBER', number)
    const { servicesOf } = await import('../account/services').finally(() => vi.unstubAllEnvs())
    const { OFFICIAL_QQ_GROUP } = await import('./qq-group')
    expect([OFFICIAL_QQ_GROUP, servicesOf().map(({ title }) => title)]).toEqual([
      undefined,
      expect.not.arrayContaining(['官方群']),
    ])
  })

  it.each([
    [{}, ['app']],
    [{ app: 'fails' }, ['app', 'invite']],
    [{ app: 'missing' }, ['invite']],
    [{ app: 'throws', invite: 'fails' }, ['app', 'invite', 'copy', '未能拉起QQ，群号100000086已复制']],
    [{ app: 'missing', invite: 'missing', copy: 'fails' }, ['copy', '未能拉起QQ，请搜索群号100000086']],
  ])('is joined by the first way that works: %j', async (faults: Record<string, string>, expected) => {
    const done: string[] = []
    // A missing action leaves no trace in `done`, since it is never called. "throws" fails before
    // there is a promise, and any other fault rejects; both must lead on to the next way.
    function action(name: string) {
      if (faults[name] === 'missing') return undefined
      return () => {
        done.push(name)
        if (faults[name] === 'throws') throw new Error(name)
        return faults[name] ? Promise.reject() : Promise.resolve()
      }
    }
    await joinOfficialQqGroup({
      openAppScheme: action('app'),
      openHttpsInvite: action('invite'),
      copyGroupNumber: action('copy'),
      notify: text => done.push(text),
    })
    // The notice lands in the same list as the calls, so this also proves that it comes last, and
    // not at all once a way has worked.
    expect(done).toEqual(expected)
  })
})
