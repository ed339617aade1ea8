import { expect, test } from 'vitest'
import { produce } from '../base/produce.ts'
import { dayLinks, editDayLink, LINK_LIMITS, setLinkMeta, storedDayLinks } from './day-links.ts'
import { hostOf, siteBadge } from './links.ts'
import { emptyDay } from '../records/day.ts'
import { emptyPlannerData } from '../records/planner.ts'
import type { PlannerData } from '../records/types.ts'

test('a site keeps its letter and colour on its mobile address', () => {
  expect(siteBadge('m.example.com')).toEqual(siteBadge('example.com'))
  expect([
    siteBadge('123.org').letter,
    siteBadge('-').letter,
    hostOf('https://WWW.Example.com/x'),
    hostOf('memo'),
  ]).toEqual(['1', '·', 'example.com', 'memo'])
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

test('whoever writes on a link goes on with their own, wherever another device has put one meanwhile', () => {
  const write = (data: PlannerData, index: number, text: string, was?: string) =>
    produce(data, (draft) => editDayLink(draft, DAY, emptyDay(), 'daily', index, text, 5, was))
  const three = ['가', '나', '다'].reduce((data, text, at) => write(data, at, text), emptyPlannerData() as PlannerData)
  const texts = (data: PlannerData) => storedDayLinks(data, DAY)?.map(({ u }) => u)
  const begun = write(three, 2, '우유', '')
  expect(texts(begun)).toEqual(['가', '나', '다', '우유'])
  expect(texts(write(begun, 2, '우유 사기', '우유'))).toEqual(['가', '나', '다', '우유 사기'])
  expect(texts(write(begun, 2, '', '우유'))).toEqual(['가', '나', '다'])
  expect(texts(write(begun, 2, '', '빵'))).toEqual(texts(begun))
})
