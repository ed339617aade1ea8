/*
 * Tests the news from raw feed bytes to the card and list that an install shows. One valid item
 * and one environment serve as the base, and each case overrides the fields it is about. Feeds
 * pass through parseNewsFeed, single items through validateNewsItem, and the results go on to the
 * visibility, card and list rules. The card cases hand the saved state from one call to the next,
 * as the rules expect.
 */
import { expect, test } from 'vitest'
import { utf8Bytes } from '../base/digest.ts'
import { version } from '../program/version.ts'
import { type NewsItem, parseNewsFeed, PRODUCT_SITE, validateNewsItem } from './feed.ts'
import { parseReleaseNotes, RELEASE_NOTES } from './release-notes.ts'
import { isNewsVisible, type NewsEnv, newsListState, type NewsState, pickLaunchCard } from './rules.ts'
import { formatNewsDate } from './texts.ts'

const plain = {
  id: 'a',
  date: '2026-11-01',
  kind: 'notice',
  importance: 'normal',
  title: { ko: '가' },
  body: { ko: '나' },
}
/**
 * The cast hides the string that validateNewsItem returns for a bad item, so the overrides must be
 * valid.
 */
const itemOf = (more: object) => (validateNewsItem({ ...plain, ...more }) as { item: NewsItem }).item
const env: NewsEnv = {
  platform: 'win',
  appVersion: '1.4.0',
  today: '2026-11-05',
  lang: 'en',
  syncOn: false,
  firstRun: false,
}
/**
 * The outer brace is one level, hence depth - 1 brackets. The second x overwrites the nested
 * value, so the parsed object would no longer show the depth.
 */
const nested = (depth: number) => `{"x":${'['.repeat(depth - 1)}${']'.repeat(depth - 1)},"x":1,"version":1,"items":[]}`

test.each([
  ['a byte-order mark', '\ufeff{"version":1,"items":[]}', true],
  ['sixteen levels', nested(16), true],
  ['seventeen levels under a key that is overwritten', nested(17), false],
  [
    'brackets and a pair of escapes in a text',
    `{"x":"\\"${'['.repeat(40)}\\ud83d\\ude00","version":1,"items":[]}`,
    true,
  ],
  ['half of a pair', '{"x":"\\ud83dx","version":1,"items":[]}', false],
  ['a version in words', '{"version":"1","items":[]}', false],
  ['one byte too many', '{"version":1,"items":[]}'.padEnd(65_537), false],
])('a feed with %s', (_, text, ok) => expect(parseNewsFeed(utf8Bytes(text)).ok).toBe(ok))

// The empty override repeats id a, already taken by the item with the foreign link, and is the one
// duplicate; earlier items with that id had failed. Eighty emoji are 160 UTF-16 units but fit a
// title of 80.
test('items are dropped one by one, and a foreign link alone', () => {
  const items = [
    { id: 'app-1' },
    { date: '2026-02-29' },
    { title: { ko: '가\n나' } },
    { body: { ko: '가\u202e' } },
    { platforms: [] },
    { minVersion: { win: '1.x' } },
    { link: `${PRODUCT_SITE}a?b`, title: { ko: '😀'.repeat(80), en: '' }, platforms: null },
    {},
    { id: 'b', link: `${PRODUCT_SITE}a#b` },
  ].map((more) => ({ ...plain, ...more }))
  expect(parseNewsFeed(utf8Bytes(JSON.stringify({ version: 1, items })))).toMatchObject({
    items: [{ link: null }, { link: `${PRODUCT_SITE}a#b` }],
    dropped: ['id app- is reserved', 'date', 'title', 'body', 'platforms', 'minVersion', 'duplicate id'].map(
      (reason) => ({ reason }),
    ),
    linkRemoved: ['a'],
  })
})

// Both ends count: an item still shows on its expiry day, and 1.4 equals 1.4.0 at either bound.
// iPadOS falls back to the ios bound, and a version that can't be parsed fails any bound set for
// its platform.
test.each([
  [{ date: '2026-11-06' }, {}, false],
  [{ expires: '2026-11-05' }, {}, true],
  [{ expires: '2026-11-04' }, {}, false],
  [{ minVersion: { win: '1.4' }, maxVersion: { win: '1.4', mac: '1' } }, {}, true],
  [{ maxVersion: { win: '1.3.9' } }, {}, false],
  [{ minVersion: { ios: '2' } }, { platform: 'ipados' }, false],
  [{ minVersion: { win: '1' } }, { appVersion: 'dev' }, false],
  [{ syncOnly: true }, {}, false],
])('an item with %j on %j shows: %s', (more, here, shows) => {
  expect(isNewsVisible(itemOf(more), { ...env, ...here })).toBe(shows)
})

const notes = [{ app: '1.4', date: '2026-11-01', body: { ko: '새것' } }]

test('after an update the notices come first, newest first, then what is new; each once', () => {
  const items = [itemOf({ importance: 'important' }), itemOf({ id: 'b', importance: 'important', date: '2026-11-02' })]
  // While notices win, the save keeps 1.3.0 as the last version told, so the third call still sees
  // an upgrade and brings the release note. The fourth finds nothing left.
  let state: NewsState = { lastSeenAppVersion: '1.3.0', since: null, seen: [] }
  const cards = Array.from({ length: 4 }, () => {
    const { card, save } = pickLaunchCard(env, state, { items, notes })
    state = save
    return card && `${card.id} ${card.title}`
  })
  expect(cards).toEqual(['b 가', 'a 가', 'app-1.4 Quillmoor 1.4.0', null])
})

test('a first run shows no card, and of the older items only the important ones are new to it', () => {
  const sources = { items: [itemOf({}), itemOf({ id: 'b', importance: 'important' })], notes }
  const { card, save } = pickLaunchCard(
    { ...env, firstRun: true },
    { lastSeenAppVersion: null, since: null, seen: [] },
    sources,
  )
  // The note is marked seen at once and since becomes today, 5 November. Item a, from the 1st, is
  // therefore not new, while b is, because importance overrides the date.
  expect([card, save]).toEqual([null, { lastSeenAppVersion: '1.4.0', since: env.today, seen: ['app-1.4'] }])
  expect(newsListState(env, save, sources).rows.map(({ id, unseen }) => [id, unseen])).toEqual([
    ['app-1.4', false],
    ['a', false],
    ['b', true],
  ])
})

// Compares spelling, not version order: the note's app must equal the program's version string
// exactly, and a note that breaks a rule is filtered out before the check.
test('this version has a note that passes the rules', () => {
  expect(parseReleaseNotes(RELEASE_NOTES).map(({ app }) => app)).toContain(version)
})

// The calendar year decides, not the distance: 31 December 2025 is eleven months before the given
// day and gets its year.
test('a date names its year only when it is another', () => {
  const labels = ['2026-11-30', '2025-12-31'].flatMap((date) =>
    (['ko', 'en'] as const).map((lang) => formatNewsDate(date, '2026-12-01', lang)),
  )
  expect(labels).toEqual(['11월 30일', 'Nov 30', '2025년 12월 31일', 'Dec 31, 2025'])
})
