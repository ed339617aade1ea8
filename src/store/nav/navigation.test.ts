import { afterEach, beforeEach, expect, onTestFinished, test } from 'vitest'
import type { Bridge } from '../../bridge/contract.ts'
import { useBridge } from '../../bridge/current.ts'
import type { PageKind } from '../../core/records/types.ts'
import { setWeekStart } from '../device/week-start.ts'
import { undoLabel } from '../history/labels.ts'
import { plannerStore } from '../planner-store.ts'
import { sharedStore } from '../shared/view-state.ts'
import { bookEntry, plannerWith, settle } from '../testing.ts'
import { flip, onBump } from './flip.ts'
import { todayKey } from './moves.ts'
import { currentPos, setFitGate } from './nav-store.ts'
import { goToPage, openDay, openInsert, openOwnPage, showFront, switchKind } from './open.ts'
import { positionKey } from './position.ts'
import { startNavSync, startWeeklyLookGuard } from './sync.ts'

let stops: (() => void)[] = []
const at = () => positionKey(currentPos())

beforeEach(() => {
  const window = { setKind: async (kind: PageKind) => sharedStore.setState({ kind }) }
  useBridge({ window } as unknown as Bridge)
  plannerStore.useMemoryBook(bookEntry(1, { end: '2026-03-20' }), plannerWith('하나'))
  stops = [startNavSync(), startWeeklyLookGuard()]
  openDay('2026-03-10')
})
afterEach(async () => {
  await settle()
  for (const stop of stops) stop()
  sharedStore.setState({ kind: 'daily' })
  useBridge(null)
})

test('another kind of page reshapes the window and is remembered, without an undo step of its own', async () => {
  switchKind('weekly')
  await settle()
  expect([at(), plannerStore.getState().data.prefs.lastKind]).toEqual(['weekly:2026-03-09', 'weekly'])
  switchKind('home')
  await settle()
  showFront('motto')
  await settle()
  expect(at()).toBe('weekly:motto')
  expect(plannerStore.getState().canUndo).toBe(false)
  switchKind('nonsense')
  expect(at()).toBe('weekly:motto')
})

test('a flip at the end of the planner only bumps', () => {
  const bumps: number[] = []
  stops.push(onBump((n) => bumps.push(n)))
  goToPage('daily', '2026-03-20')
  flip(1)
  expect([at(), bumps]).toEqual(['daily:2026-03-20', [1]])
})

test('a flip waits until the whole page is in view', () => {
  let retry = () => {}
  const remove = setFitGate((again) => {
    retry = again
    return true
  })
  flip(1)
  expect(at()).toBe('daily:2026-03-10')
  remove()
  retry()
  expect(at()).toBe('daily:2026-03-11')
})

test('a planner without weekly pages shows days instead', async () => {
  goToPage('weekly', '2026-03-10')
  await settle()
  plannerStore.stepEdit(undoLabel('edit'), (data) => void (data.ext.looks = { pages: { w: 'none', m: 'todo' } }))
  await settle()
  expect(at()).toBe('daily:2026-03-10')
  goToPage('weekly', '2026-03-12')
  expect(at()).toBe('daily:2026-03-12')
})

test('a bookmarked day opens its own page behind another one, and a page that is deleted leaves the one before it', async () => {
  const day = '2026-03-12'
  plannerStore.setComment(day, '비')
  plannerStore.swapPage(day, 'note')
  openOwnPage(day)
  expect(at()).toBe(`daily:${day}:1`)
  const book = plannerStore.getState().dataOf!
  const ids = [1, 2, 3].map((second) => {
    const made = plannerStore.inserts.addOne(book, day, 'note', { now: new Date(2026, 2, 1, 0, 0, second) })
    return made?.ok ? made.id : ''
  })
  openInsert(ids[2]!)
  expect(at()).toBe(`daily:${day}:4`)
  plannerStore.inserts.deletePage(book, ids[2]!)
  expect(at()).toBe(`daily:${day}:3`)
})

test('the position follows the planner: to today in another one, inside it when its days change, off a skipped day', () => {
  plannerStore.stepEdit(undoLabel('edit'), (data) => void (data.ext.skip = { '2026-03-10': {} }))
  expect(at()).toBe('daily:2026-03-11')
  plannerStore.updateBook(bookEntry(1).id, (book) => void (book.end = '2026-03-05'))
  expect(at()).toBe('daily:2026-03-05')
  plannerStore.useMemoryBook(bookEntry(2, { start: '2020-01-01' }), plannerWith('둘'))
  expect(at()).toBe(`daily:${todayKey()}`)
})

test('an inserted page stays in front when weeks begin on another day, or another page comes before it', () => {
  const [monday, sunday] = ['2026-03-09', '2026-03-08']
  const page = { k: 'note', t: '2026-03-01T00:00:00Z' }
  plannerStore.stepEdit(undoLabel('edit'), (data) => {
    data.ext['ins-2026-03'] = {
      day: { ...page, at: `d:${monday}`, pos: 'after' },
      week: { ...page, at: `w:${monday}`, pos: 'before' },
    }
  })
  onTestFinished(() => setWeekStart('monday'))
  const shownAfter = (id: string, change: () => void) => {
    openInsert(id)
    change()
    return at()
  }
  expect(shownAfter('day', () => setWeekStart('sunday'))).toBe(`daily:${monday}:1`)
  expect(shownAfter('week', () => setWeekStart('monday'))).toBe(`daily:${monday}:-1`)
  expect(shownAfter('week', () => setWeekStart('sunday'))).toBe(`daily:${sunday}:-1`)
  plannerStore.setComment(monday, '비')
  expect(shownAfter('day', () => plannerStore.swapPage(monday, 'diary'))).toBe(`daily:${monday}:2`)
})
