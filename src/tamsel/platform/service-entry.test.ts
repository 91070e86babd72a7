/*
 * Follows operator-typed entries from raw configuration to the target that the router gets, and
 * checks the query that asks for them. Small builders supply a valid entry, and a test replaces
 * the fields it is about. A malformed entry is dropped while the list is normalised; entryTarget
 * checks the path again when the entry is opened.
 */
import { describe, expect, it } from 'vitest'
import type { EntryAction, EntryConfig } from '@/tamsel/api/app/entry'
import {
  buildEntryConfigQuery,
  entryNeedsSession,
  entryTarget,
  normalizeEntryConfigs,
  resolveVersionCode,
} from './service-entry'

const internal = (internalPath: string): EntryAction => ({ type: 'INTERNAL', internalPath })
const web = (h5Url: string, bridgeEnabled = false): EntryAction => ({ type: 'h5', h5Url, bridgeEnabled })
const config = (fields: EntryConfig = {}): EntryConfig => ({
  entryCode: 'RECHARGE',
  title: '充值',
  action: internal('/pages/recharge/index'),
  ...fields,
})
/**
 * Undefined when the entry was dropped, which is what the tests of refusals look for.
 */
const entryOf = (fields: EntryConfig) => normalizeEntryConfigs([config(fields)])[0]

describe('the query', () => {
  // Any system but iOS is asked for as Android, hence 2 for harmony. Version 0 still makes a
  // query, because resolveVersionCode gives 0 when no source knows better; -1 and 3.5 make none.
  it.each([
    ['iOS', '509', { appKey: 'ksv-elec', sceneCode: 'FUN_GAME_PAGE', platform: 1, versionCode: 509 }],
    ['harmony', 0, { appKey: 'ksv-elec', sceneCode: 'FUN_GAME_PAGE', platform: 2, versionCode: 0 }],
    ['android', -1, undefined],
    ['android', '3.5', undefined],
  ])('of %s with the version code %s', (os, versionCode, query) => {
    expect(buildEntryConfigQuery({ kind: 'app', os, versionCode })).toEqual(query)
  })

  // The system counts only for the kind app; here the kind alone decides.
  it.each([
    ['mini', 3],
    ['h5', 4],
  ] as const)('of an iPhone on a platform of the kind %s names %i', (kind, platform) => {
    expect(buildEntryConfigQuery({ kind, os: 'ios', versionCode: 509 })).toMatchObject({ platform })
  })

  it('takes the first version code above 0', () => {
    // The runtime's "0" is passed over, so 512 wins although the compiled 509 would do as well.
    const sources = { runtimeVersionCode: '0', appBaseInfo: { appVersionCode: 512 }, compiledVersionCode: '509' }
    expect(resolveVersionCode(sources)).toBe(512)
    expect(resolveVersionCode({ ...sources, runtimeVersionCode: '513' })).toBe(513)
    expect(resolveVersionCode({ runtimeVersionCode: 'beta' })).toBe(0)
  })
})

describe('normalizeEntryConfigs', () => {
  // Undefined means that the whole entry is dropped, an empty path that it is kept but disabled.
  // The pattern for internal paths admits dots, so ".." needs its own check. In the address with
  // "@" the host must end at a port, a slash or the end of the text, which refuses it.
  it.each<[EntryAction, string | undefined]>([
    [internal(' /pages/goods/index?id=643 '), '/pages/goods/index?id=643'],
    [internal('/pages/../secret'), undefined],
    [internal('/pages/goods/a b'), undefined],
    [internal('/static/index'), undefined],
    [web('https://game.example:8443/a?b=1'), 'https://game.example:8443/a?b=1'],
    [web('http://game.example/'), undefined],
    [web('https://game.example@evil.example/'), undefined],
    [web('javascript:alert(1)'), undefined],
    [{ type: 'MODULE', moduleCode: 'aigc' }, 'module:aigc'],
    [{ type: 'MODULE', moduleCode: 'AIGC' }, undefined],
    [{ type: 'none' }, ''],
    [{ type: 'SCRIPT', internalPath: '/pages/index/index' }, undefined],
  ])('reads the action %j as %s', (action, path) => {
    expect(entryOf({ action })?.path).toBe(path)
  })

  // One bad field is enough to lose the entry. That holds for a picture that isn't https too,
  // while an empty one would pass.
  it.each<EntryConfig>([
    { entryCode: '9_LIVES' },
    { title: '  ' },
    { action: undefined },
    { imageUrl: 'http://img.example/a.png' },
  ])('drops an entry with %j', fields => {
    expect(entryOf(fields)).toBeUndefined()
  })

  it('cuts texts before it checks them, and keeps an entry whose colour is bad', () => {
    // The code pattern allows one letter and 99 more characters. The 101 letters pass only because
    // they are cut to 100 first.
    expect(entryOf({ entryCode: 'A'.repeat(101), badgeText: '新'.repeat(51), backgroundColor: '#fff' })).toMatchObject({
      entryCode: 'A'.repeat(100),
      badgeText: '新'.repeat(50),
      backgroundColor: '',
    })
  })

  it('keeps the first usable entry of a code', () => {
    // Entries that are refused don't claim their code, so the third one gets it and the fourth is
    // the duplicate. Its sort of 2 is its position in the list, used where no sort key is given.
    const entries = normalizeEntryConfigs([
      null,
      config({ title: '' }),
      config({ title: '话费' }),
      config({ title: '电费' }),
    ])
    expect(entries).toMatchObject([{ title: '话费', sort: 2 }])
  })

  it('orders by sort key, and puts entries without one last', () => {
    // Read as numbers the keys are 20, 10, 15 and 10. Equal keys keep their order, so E2 precedes
    // E6. An empty string counts as no key and not as 0, which would have put E5 first.
    const sorts = [20, undefined, 10, '15', 'first', '', 10]
    // Each entry needs a code of its own, or all but the first would go as duplicates.
    const entries = normalizeEntryConfigs(sorts.map((sort, position) => config({ entryCode: `E${position}`, sort })))
    expect(entries.map(({ entryCode }) => entryCode)).toEqual(['E2', 'E6', 'E3', 'E0', 'E1', 'E4', 'E5'])
  })

  it('takes anything but a list for no entries', () => {
    expect(normalizeEntryConfigs({ list: [config()] })).toEqual([])
  })
})

describe('opening an entry', () => {
  it('opens a talking web page in the communicating web view, with a session', () => {
    const game = { ...entryOf({ entryCode: 'MECHA', action: web('https://game.example/', true) }) }
    // The page's address is not part of the target; the web view is given only the entry code and
    // the scene.
    expect(entryTarget(game)).toBe('/pages/public/webview?communication=1&entryCode=MECHA&sceneCode=FUN_GAME_PAGE')
    expect(entryTarget({ ...game, sceneCode: 'HOME_GRID' })).toMatch(/&sceneCode=HOME_GRID$/)
    // loginRequired is false here: the bridge alone asks for the session.
    expect(entryNeedsSession(game)).toBe(true)
  })

  it('opens a plain web page by its address, without one', () => {
    const page = { ...entryOf({ action: web('https://game.example/') }) }
    expect(entryTarget(page)).toBe('https://game.example/')
    expect(entryNeedsSession(page)).toBe(false)
  })

  // Being disabled outweighs a good path. The other two never went through normalising, so
  // entryTarget has to refuse them itself.
  it.each([{ path: '/pages/index/index', disabled: true }, { path: 'javascript:alert(1)' }, { path: '/pages/../x' }])(
    'has no target for %j',
    entry => {
      expect(entryTarget(entry)).toBe('')
    },
  )
})

it('refuses to write a malformed code into the address of the web view', () => {
  // The address is a good one, so the check of the path lets it by and the codes are what fails.
  // Written as it stands, "A&url=x" would add a parameter of its own to the query.
  const entry = { path: 'https://game.example/', bridgeEnabled: true, entryCode: 'A&url=x', sceneCode: 'HOME_GRID' }
  expect(() => entryTarget(entry)).toThrow('网页通信入口配置无效')
})
