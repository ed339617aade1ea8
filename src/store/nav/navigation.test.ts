/*
 * Drives the window's own planner store and position through opening, flipping, editing and
 * undoing, and compares the page shown as a short key. A fake bridge puts the asked kind into the
 * shared store, so a change of kind completes after `settle`. The stores outlive a test, so each
 * one starts from a fresh planner on 10 March 2026, and what was installed is taken away at its
 * end. The last group follows pages that exist only through their writing: they stay while open
 * and go once the user turns away.
 */
import { afterEach, beforeEach, describe, expect, onTestFinished, test, vi } from 'vitest'
import type { Bridge } from '../../bridge/contract.ts'
import { useBridge } from '../../bridge/current.ts'
import { dayFaceOf } from '../../core/page-plan/faces.ts'
import { emptyDay } from '../../core/records/day.ts'
import type { PageKind, PlannerDraft } from '../../core/records/types.ts'
import { weekDayState } from '../../core/weekly/days.ts'
import { setWeekStart } from '../device/week-start.ts'
import { undoLabel } from '../history/labels.ts'
import { plannerStore } from '../planner-store.ts'
import { sharedStore } from '../shared/view-state.ts'
import { bookEntry, plannerWith, settle } from '../testing.ts'
import { flip, onBump } from './flip.ts'
import { rememberPage } from './left-page.ts'
import { todayKey } from './moves.ts'
import { applyPosition, currentPos, setFitGate } from './nav-store.ts'
import { goToPage, openDay, openInsert, openOwnPage, showFront, switchKind } from './open.ts'
import { hasSlot, isHidden, positionKey } from './position.ts'
import { startNavSync, startWeeklyLookGuard } from './sync.ts'

/**
 * The sync of the position comes first; the test of coming back stops and replaces that one.
 */
let stops: (() => void)[] = []
/**
 * The kind, then a day, the first day of a week or a front page, then the slot unless it is 0:
 * 'daily:2026-03-12:1'.
 */
const at = () => positionKey(currentPos())

beforeEach(() => {
  const window = { setKind: async (kind: PageKind) => sharedStore.setState({ kind }) }
  useBridge({ window } as unknown as Bridge)
  plannerStore.useMemoryBook(bookEntry(1, { end: '2026-03-20' }), plannerWith('하나'))
  stops = [startNavSync(), startWeeklyLookGuard()]
  openDay('2026-03-10')
})
afterEach(async () => {
  // A change of kind may still be on its way and needs the bridge, so it ends before anything is
  // taken down.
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
  // At the last day the target is held at the index it came from, so the very same position comes
  // back and the listeners get the 1.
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
  // The kept call runs the whole flip again. With the gate gone it gets through, from the 10th to
  // the 11th.
  retry()
  expect(at()).toBe('daily:2026-03-11')
})

test('a planner without weekly pages shows days instead', async () => {
  goToPage('weekly', '2026-03-10')
  await settle()
  plannerStore.stepEdit(undoLabel('edit'), (data) => void (data.ext.looks = { pages: { w: 'none', m: 'todo' } }))
  await settle()
  // The position holds the 10th beside its week, so that day is shown and not Monday the 9th.
  expect(at()).toBe('daily:2026-03-10')
  goToPage('weekly', '2026-03-12')
  expect(at()).toBe('daily:2026-03-12')
})

test('a bookmarked day opens its own page behind another one, and a page that is deleted leaves the one before it', async () => {
  const day = '2026-03-12'
  plannerStore.setComment(day, '비')
  // The note takes slot 0, and the day's own page, kept by its comment, moves to slot 1.
  plannerStore.swapPage(day, 'note')
  openOwnPage(day)
  expect(at()).toBe(`daily:${day}:1`)
  const book = plannerStore.getState().dataOf!
  const ids = [1, 2, 3].map((second) => {
    const made = plannerStore.inserts.addOne(book, day, 'note', { now: new Date(2026, 2, 1, 0, 0, second) })
    return made?.ok ? made.id : ''
  })
  // The three new pages lie behind slot 1, so the third is at 1 + 3 = 4, and deleting it leads
  // back to 3.
  openInsert(ids[2]!)
  expect(at()).toBe(`daily:${day}:4`)
  plannerStore.inserts.deletePage(book, ids[2]!)
  expect(at()).toBe(`daily:${day}:3`)
})

test('the position follows the planner: to today in another one, inside it when its days change, off a skipped day', () => {
  // A skipped day gives way to the next one shown.
  plannerStore.stepEdit(undoLabel('edit'), (data) => void (data.ext.skip = { '2026-03-10': {} }))
  expect(at()).toBe('daily:2026-03-11')
  plannerStore.updateBook(bookEntry(1).id, (book) => void (book.end = '2026-03-05'))
  expect(at()).toBe('daily:2026-03-05')
  // It begins in 2020 so that today lies inside it; otherwise the position would be held at its
  // edge.
  plannerStore.useMemoryBook(bookEntry(2, { start: '2020-01-01' }), plannerWith('둘'))
  expect(at()).toBe(`daily:${todayKey()}`)
})

// oxfmt-ignore
const returns: [who: string, left: string, back: string, page: string][] = [
  ['soon goes on there',                   '2026-03-10T12:00', '2026-03-10T12:20', 'weekly:2026-03-16'],
  ['much later begins at today',           '2026-03-10T12:00', '2026-03-10T14:00', 'daily:2026-03-10'],
  ['on the next day begins at today, too', '2026-03-10T23:55', '2026-03-11T00:05', 'daily:2026-03-11'],
]
// 12:00 to 12:20 is within the hour and keeps the week of 18 March, which begins on the 16th. Two
// hours are too long, and the ten minutes over midnight fail because the date has changed.
for (const [who, left, back, page] of returns)
  test(`who comes back to a program that the device has ended ${who}`, async () => {
    const stored = new Map<string, string>()
    const storage = { getItem: (key: string) => stored.get(key) ?? null, setItem: stored.set.bind(stored) }
    vi.stubGlobal('localStorage', storage)
    // Only the date is faked; timers go on running, so waiting still works.
    vi.useFakeTimers({ toFake: ['Date'], now: new Date(left) })
    onTestFinished(() => void [vi.useRealTimers(), vi.unstubAllGlobals()])
    goToPage('weekly', '2026-03-18')
    await settle()
    rememberPage()
    // Stopping the sync and starting it again stands for the program ending and coming back. The
    // kind goes back to daily in between, so a weekly page can only come from what was remembered.
    stops.shift()!()
    sharedStore.setState({ kind: 'daily' })
    vi.setSystemTime(new Date(back))
    // Back at the front of the list, so that the clean-up stops it too.
    stops.unshift(startNavSync())
    await settle()
    expect(at()).toBe(page)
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
  // The week start is not part of the planner, so a fresh one would not reset it.
  onTestFinished(() => setWeekStart('monday'))
  const shownAfter = (id: string, change: () => void) => {
    openInsert(id)
    change()
    return at()
  }
  // The steps build on each other, as each leaves its week start to the next. The page before the
  // week moves between Monday the 9th and Sunday the 8th, while the one behind Monday stays with
  // its day.
  expect(shownAfter('day', () => setWeekStart('sunday'))).toBe(`daily:${monday}:1`)
  expect(shownAfter('week', () => setWeekStart('monday'))).toBe(`daily:${monday}:-1`)
  expect(shownAfter('week', () => setWeekStart('sunday'))).toBe(`daily:${sunday}:-1`)
  plannerStore.setComment(monday, '비')
  // The commented page goes behind the diary into slot 1 and pushes the inserted one from 1 to 2.
  expect(shownAfter('day', () => plannerStore.swapPage(monday, 'diary'))).toBe(`daily:${monday}:2`)
})

describe('a page that only its writing kept in the planner', () => {
  const saturday = '2026-03-14'
  const page = { k: 'note', t: '2026-03-01T00:00:00Z', r: 'gone', pos: 'after' }
  const insert = (at: string, more: object = {}) => ({ 'ins-2026-03': { old: { ...page, at, ...more } } })
  // The pad lies on the inserted page `old`, which has no title or text in that case, so the pad
  // alone is its writing.
  const pad = { old: { loc: { at: 'i:old', on: 'page', x: 9, y: 9 }, t: page.t } }
  // Days 6 and 7 are Saturday and Sunday, so 14 and 15 March are hidden.
  const offWeekends = { layout: { weekend: { hide: [6, 7] } } }
  const comment = (day: string, text: string) => ({ days: { [day]: { ...emptyDay(), comment: text } } })

  type Writing = Partial<Pick<PlannerDraft, 'days' | 'ext'>>
  const cases: [name: string, day: string, slot: number, written: Writing, emptied: Writing][] = [
    [
      'behind its day',
      '2026-03-10',
      1,
      { ext: insert('d:2026-03-10', { title: '차' }) },
      { ext: insert('d:2026-03-10') },
    ],
    [
      'behind its week, with a pad',
      '2026-03-15',
      1,
      { ext: { ...insert('w:2026-03-09'), 'pad-2026-03': pad } },
      { ext: { ...insert('w:2026-03-09'), 'pad-2026-03': {} } },
    ],
    ['at the back', '2026-03-20', 1, { ext: insert('b:3', { text: '빌린 책' }) }, { ext: insert('b:3') }],
    ['the daily page behind another one', '2026-03-10', 1, comment('2026-03-10', '비'), comment('2026-03-10', '')],
    ['a day off', saturday, 0, comment(saturday, '비'), comment(saturday, '')],
    [
      'an inserted page of a day off',
      saturday,
      1,
      { ext: insert(`d:${saturday}`, { title: '차' }) },
      { ext: insert(`d:${saturday}`) },
    ],
  ]
  for (const [name, day, slot, written, emptied] of cases)
    test(`stays while it lies open, and goes once it was turned: ${name}`, () => {
      // The name of a case also chooses its set-up, here and at the swap below: renaming one can
      // change what it tests.
      const plan = name.includes('day off') ? offWeekends : {}
      const write =
        ({ days = {}, ext = {} }: Writing) =>
        (data: PlannerDraft) => {
          // Whole entries are replaced and the others stay, so emptying a page does not bring the
          // weekends back.
          Object.assign(data.days, days)
          Object.assign(data.ext, ext)
        }
      plannerStore.useMemoryBook(
        bookEntry(1, { end: '2026-03-20' }),
        plannerWith('하나', (data) => write({ ...written, ext: { ...plan, ...written.ext } })(data)),
      )
      if (name.includes('another one')) plannerStore.swapPage(day, 'note')
      const place = slot ? `daily:${day}:${slot}` : `daily:${day}`
      // A page can be missing in two ways: its slot is gone, or its whole day is hidden.
      const isThere = () => hasSlot('daily', day, slot) && !isHidden(day)
      const open = () => applyPosition({ kind: 'daily', day, week: day, front: null, slot })
      open()
      expect(isThere()).toBe(true)

      plannerStore.stepEdit(undoLabel('edit'), write(emptied))
      expect([at(), isThere()]).toEqual([place, true])
      // Undo brings the writing back and redo takes it away again; neither that nor a synced
      // change elsewhere in the planner may close the open page.
      plannerStore.undo()
      plannerStore.redo()
      plannerStore.syncApplyLive((data) => ({ ...data, prefs: { ...data.prefs, mottoText: '둘' } }))
      expect([at(), isThere()]).toEqual([place, true])

      openDay('2026-03-04')
      expect(isThere()).toBe(false)
      // Turning away adds no step of its own, so the first undo takes back the emptying, and the
      // page returns with its writing.
      expect(plannerStore.undo()).toBe(true)
      expect(isThere()).toBe(true)
      // Another device rubs it out.
      open()
      plannerStore.applyLinked(write(emptied))
      expect([at(), isThere()]).toEqual([place, true])
    })

  test('so does the form that only its writing has given to a day', () => {
    const day = '2026-03-10'
    const face = () => dayFaceOf(plannerStore.getState().data, day)
    plannerStore.setTlogMemo(day, '비')
    plannerStore.setTlogMemo(day, '')
    expect(face()).toBe('tlog')
    // A link on the daily form is real writing and outweighs the form held only by an emptied
    // memo.
    plannerStore.setDayLink(plannerStore.getState().dataOf!, day, 'daily', 0, 'example.com')
    expect(face()).toBe('daily')
    plannerStore.undo()
    // With the link undone nothing is written on the day, and turning away lets go of the held
    // form as well.
    openDay('2026-03-02')
    expect(face()).toBe('daily')
  })

  test('so does the column that a day off has in its week', async () => {
    plannerStore.stepEdit(undoLabel('edit'), (data) => void Object.assign(data.ext, offWeekends))
    const state = () => weekDayState(plannerStore.getState().data, saturday, bookEntry(1))
    goToPage('weekly', saturday)
    await settle()
    expect(state()).toBe('off')
    plannerStore.setComment(saturday, '비')
    // The emptied comment still holds the column open until the week is left.
    plannerStore.setComment(saturday, '')
    expect(state()).toBe('open')
    switchKind('daily')
    await settle()
    expect(state()).toBe('off')
  })

  test('goes at once when it is deleted', () => {
    plannerStore.stepEdit(undoLabel('edit'), (data) => {
      Object.assign(data.ext, insert(`d:${saturday}`, { title: '차' }), offWeekends)
    })
    openInsert('old')
    plannerStore.inserts.deletePage(plannerStore.getState().dataOf!, 'old')
    // A deleted page is not held open. Its Saturday and the Sunday after it are hidden, so Monday
    // the 16th is shown.
    expect(at()).toBe('daily:2026-03-16')
  })
})
