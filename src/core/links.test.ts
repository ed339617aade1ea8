import { expect, test } from 'vitest'
import { produce } from './base/produce.ts'
import { dayLinks, editDayLink, LINK_LIMITS, setLinkMeta, storedDayLinks } from './day-links.ts'
import { decodeEntities, parseLinkMeta } from './link-meta.ts'
import { hostOf, normaliseDayLink, siteBadge } from './links.ts'
import { emptyDay } from './records/day.ts'
import { emptyPlannerData } from './records/planner.ts'
import type { PlannerData } from './records/types.ts'

const addresses: [typed: string, address: string | null][] = [
  [' example.com/a?b=1 ', 'https://example.com/a?b=1'],
  ['example.com', 'https://example.com/'],
  ['HTTP://localhost:8080/x', 'http://localhost:8080/x'],
  ['localhost', null],
  ['word/path', null],
  ['ftp://example.com', null],
  ['mailto:a@example.com', null],
  ['https://user:secret@example.com', null],
  ['see example.com', null],
  ['https://intranet/', null],
]
for (const [typed, address] of addresses)
  test(`"${typed}" is ${address ?? 'no address'}`, () => expect(normaliseDayLink(typed)).toBe(address))

test('a site keeps its letter and colour on its mobile address', () => {
  expect(siteBadge('m.example.com')).toEqual(siteBadge('example.com'))
  expect([
    siteBadge('123.org').letter,
    siteBadge('-').letter,
    hostOf('https://WWW.Example.com/x'),
    hostOf('memo'),
  ]).toEqual(['1', '·', 'example.com', 'memo'])
})

const base = 'https://example.com/dir/page'
const pages: [name: string, page: string, meta: object][] = [
  [
    'its own description before its title',
    '<title>x</title><META content="Home > News &amp; more" property="og:title"><meta property=og:image content=/a.png>',
    { title: 'Home > News & more', image: 'https://example.com/a.png', icon: 'https://example.com/favicon.ico' },
  ],
  [
    'a title, and a picture icon before a drawn one',
    `<title> A &#38;
      B </title><link rel="icon" href="i.svg?v=1"><link rel='shortcut icon' href='i.png'><meta name="og:image" content="data:x">`,
    { title: 'A & B', icon: 'https://example.com/dir/i.png' },
  ],
  [
    'the large icon',
    '<link rel="icon" href="i.png"><link rel="apple-touch-icon" href="big.png"><link rel="mask-icon" href="m.png">',
    { icon: 'https://example.com/dir/big.png' },
  ],
  [
    'nothing after its first part',
    `${' '.repeat(1_048_576)}<title>late</title>`,
    { icon: 'https://example.com/favicon.ico' },
  ],
]
for (const [name, page, meta] of pages)
  test(`a page shows ${name}`, () => expect(parseLinkMeta(page, base)).toEqual(meta))

test('a hostile page costs little', () => {
  const start = performance.now()
  for (const piece of ['<meta "', '<title ', '<meta a="b', "<link '"]) parseLinkMeta(piece.repeat(150_000), base)
  expect(performance.now() - start).toBeLessThan(3000)
})

test('a long title is not cut inside a character', () => {
  const { title } = parseLinkMeta(`<title>${'a'.repeat(299)}👩‍👩‍👧</title>`, base)
  expect(title).toBe('a'.repeat(299))
  expect(decodeEntities('&#0;&#xD83D;&#1114112;&AMP;&unknown;')).toBe('&#0;&#xD83D;&#1114112;&&unknown;')
})

const DAY = '2026-03-02'
const memoDay = { ...emptyDay(), memoTags: ['책', '', ''], memos: ['서점', 'a\n\n b ', 'c'] }
const planner: PlannerData = { ...emptyPlannerData(), days: { [DAY]: memoDay } }
const urls = (data: PlannerData) => dayLinks(data, DAY, memoDay, 'daily').map((link) => link.u)

test('memo lines show as links until the links are edited', () => {
  expect(urls(planner)).toEqual(['책 서점', 'a', 'b\nc'])
  const edited = produce(planner, (data) => editDayLink(data, DAY, memoDay, 'daily', 0, '', 5))
  expect(urls(edited)).toEqual(['a', 'b\nc'])
  const emptied = produce(edited, (data) => {
    editDayLink(data, DAY, memoDay, 'daily', 1, '', 5)
    editDayLink(data, DAY, memoDay, 'daily', 0, '', 5)
  })
  expect(storedDayLinks(emptied, DAY)).toEqual([])
})

test('a page takes as many links as it shows, and a preview is noted once', () => {
  const full = produce(emptyPlannerData() as PlannerData, (data) => {
    for (let at = 0; at < 5; at++) editDayLink(data, DAY, emptyDay(), 'daily', 9, `site${at}.com`, at)
  })
  expect(storedDayLinks(full, DAY)).toHaveLength(LINK_LIMITS.daily)
  const known = produce(full, (data) => void setLinkMeta(data, DAY, 'site1.com', { t: 'Site' }))
  expect(storedDayLinks(known, DAY)![1]).toEqual({ u: 'site1.com', at: 1, t: 'Site' })
  expect(produce(known, (data) => void setLinkMeta(data, DAY, 'site1.com', { t: 'Site' }))).toBe(known)
})
