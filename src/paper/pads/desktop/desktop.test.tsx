// The planner window's end of the pads on the desktop.
import { expect, onTestFinished, test, vi } from 'vitest'
import { getBridge, useBridge as installBridge } from '../../../bridge/current.ts'
import type { DeskPadsService } from '../../../bridge/members/deskpads.ts'
import type { NewPadAsk, PadSnapshot } from '../../../core/pads/desk/records.ts'
import { deskLoc } from '../../../core/pads/desk/squares.ts'
import { normalizePad } from '../../../core/pads/records.ts'
import { dayLabel } from '../../../core/texts/dates.ts'
import { navStore } from '../../../store/nav/nav-store.ts'
import { plannerStore } from '../../../store/planner-store.ts'
import { sharedStore } from '../../../store/shared/view-state.ts'
import { sampleDay, sampleEmptyDay } from '../../sample-planner.ts'
import {
  deskSpreadMemoOpen,
  type DeskSpreadHost,
  deskSpreadView,
  type OpenBookView,
  setDeskSpreadHost,
} from '../desk/spread-state.ts'
import { allPads, noticeTexts, openPaper, padAt, stored, undoAll, withPaper } from '../testing.tsx'
import { taskToPad } from './from-task.ts'
import { type DeskLink, deskLink, setDeskLink } from '../desk-link.ts'
import { runDeskRequest } from './handlers.ts'
import { startDeskPadsLink } from './link.ts'
import { buildPadSnapshot } from './publish.ts'
import { writtenBeside } from '../desk/text-order.ts'

// Sets the paper up and clears it away around the tests of this file, so it is called once out
// here and not inside a test.
withPaper()

/**
 * A pad record that lies on the desk, at the pin or beside a day. The tests below count on its
 * offsets: a move to 30 and 500 at the same place is no move.
 */
const onDesk = (at: string, text = '') => ({ loc: deskLoc(at, 'l', 30, 500), sz: 'm', look: 'base/sky', text })
/**
 * The book comes from the planner as it is at the call, and the request is spread after it, so a
 * test can name another book by bringing its own bookId.
 */
const ask = (name: string, request: object) =>
  runDeskRequest(name, { bookId: plannerStore.getState().dataOf, ...request })
/**
 * Stands for one letter's message from a pad's window. Unless `more` says otherwise, the text goes
 * on from nothing, belongs to step 0 and is not the last one.
 */
const type = (id: string, text: string, seq: number, more: object = {}) =>
  ask('text', { id, text, was: '', since: 0, seq, done: false, ...more })
const texts = () => allPads().map(({ item }) => item.text)

test('an older text is passed over, but not a draft that comes back', async () => {
  await openPaper({ pads: { a: onDesk('pin') } })
  // Number 5 is taken. Number 4 comes after it, is lower and so is answered with false, and the
  // pad keeps 'text 5'.
  expect([5, 4].map((seq) => type('a', `text ${seq}`, seq))).toEqual([true, false])
  // Its number 6 would be new enough, so the refusal can only come from the book that it names.
  expect(type('a', 'astray', 6, { bookId: 'another' })).toBe(false)
  expect(texts()).toEqual(['text 5'])
  // A draft without a number is not held against the last one, which was 5. It replaces the text,
  // and a notice says so.
  ask('restore', { id: 'a', text: 'draft' })
  expect([texts(), noticeTexts()]).toEqual([['draft'], ['쓰던 글을 되살렸어요']])
})

test('words that two windows write in one pad all stay, and what one typed is one step', async () => {
  await openPaper({ pads: { b: onDesk('pin', 'milk') } })
  type('b', 'milk, t', 1, { was: 'milk', since: 1 })
  type('b', 'milk, tea', 2, { was: 'milk, t', since: 1 })
  // Both letters carry since 1, so one undo takes them back together. The pad holds 'milk' again,
  // which the next lines go on from.
  expect(undoAll()).toBe(1)
  type('b', 'milk, tea', 3, { was: 'milk', since: 3 })
  // Both windows started from 'milk'. One has added ', tea', this one adds ' now', and the next
  // letter puts 'oat ' in front. Only the difference between was and text goes into the pad, so
  // nothing of the other window is lost.
  type('b', 'milk now', 4, { was: 'milk', since: 4 })
  type('b', 'oat milk now', 5, { was: 'milk now', since: 4 })
  expect(texts()).toEqual(['oat milk, tea now'])
})

test('what others write in a pad waits until the last letter of whoever writes it beside the paper is there', async () => {
  await openPaper({ pads: { c: onDesk('pin', 'milk') } })
  const seen: unknown[] = []
  // Notes the texts at the very moment the key changes, which proves the order: the key is set
  // while the pad still says 'milk', and it is cleared only when 'milk, tea' is in the planner.
  onTestFinished(writtenBeside.subscribe(({ key }) => seen.push([key?.endsWith('/c'), ...texts()])))
  type('c', 'milk, t', 1, { was: 'milk' })
  type('c', 'milk, tea', 2, { was: 'milk, t', done: true })
  expect(seen).toEqual([
    [true, 'milk'],
    [undefined, 'milk, tea'],
  ])
})

test('a draft that comes back leaves what others have written meanwhile', async () => {
  await openPaper({ pads: { b: onDesk('pin', 'milk\neggs') } })
  // The draft knows nothing of the line 'eggs', since it went on from 'milk' alone. Coming back,
  // it may change its own words but must not wipe out that line.
  const draft = { id: 'b', text: 'milk, tea', was: 'milk', seq: 7 }
  expect([ask('restore', draft), texts()]).toEqual([true, ['milk, tea\neggs']])
  // Only the window in which it was written has crashed: the planner has it.
  type('b', 'milk\neggs', 8, { was: 'milk, tea\neggs' })
  // This draft has number 8, the same as the last text, and says what the pad says already. It is
  // answered with true and the line 'eggs' must not appear twice.
  expect([ask('restore', { ...draft, text: 'milk\neggs', seq: 8 }), texts()]).toEqual([true, ['milk\neggs']])
})

test('the texts of a deleted pad all go to one new pad', async () => {
  await openPaper()
  // The numbers are 0, 1 and 2, and each text goes on from the one before. Every message carries
  // the last known record of the pad, for the planner no longer has one to write in.
  for (const [seq, text] of [' ', 'still', 'still here'].entries())
    expect(type('gone', text, seq, { was: ['', ' ', 'still'][seq], last: onDesk('pin') })).toBe(true)
  // Three messages leave one pad and not three, with the look and the place that `last` brought
  // along.
  expect(allPads().map(({ item }) => item)).toMatchObject([
    { text: 'still here', look: 'base/sky', loc: { at: 'pin' } },
  ])
})

// Each row is a name, a request and its payload. The last one, 'toString', is found on any object
// by inheritance, so it gets through if the request names are looked up without asking for own
// keys.
test.each([
  ['a quiet deletion of a pad with words', 'menu', { id: 'a', act: { a: 'delete' }, quiet: true }],
  ['a move to where it lies', 'move', { id: 'a', at: 'pin', dx: 30, dy: 500 }],
  ['a move to no day', 'move', { id: 'a', at: 'd:3-1', dx: 0, dy: 0 }],
  ['a move of a pad that has gone onto the paper', 'move', { id: 'b', at: 'pin', dx: 0, dy: 0 }],
  ['an unknown size', 'menu', { id: 'a', act: { a: 'size', sz: 'huge' } }],
  ['an unknown request', 'toString', {}],
])('%s changes nothing', async (_, name, request) => {
  // Pad a lies just where the second row moves it, and b is on the paper, where requests for the
  // desk must not reach it.
  await openPaper({ pads: { a: onDesk('pin', 'milk'), b: padAt(100, 100) } })
  ask(name, request)
  // Counting the steps also finds an edit that left the same content behind, which a look at the
  // pads would miss.
  expect(undoAll()).toBe(0)
})

test('a pad that is moved beside the paper keeps whether it was put on the memo page', async () => {
  await openPaper({ pads: { a: onDesk(`d:${sampleDay}`) } })
  const placeAfter = (place: object) => {
    ask('move', { id: 'a', at: `d:${sampleDay}`, dx: 90, dy: 600, ...place })
    return normalizePad(stored('a')!).onMemo
  }
  // Both moves go to the same offsets. The second differs only in leaving out onMemo, and that
  // alone must count as a change, or the mark would stay.
  expect([placeAfter({ onMemo: true }), placeAfter({})]).toEqual([true, undefined])
})

test('of two pads that are asked for at once, the second finds its room beside the first', async () => {
  await openPaper({})
  // How many pads the host has heard of in the last snapshot. The fake host places by it: 0 known
  // pads give dx 0, one gives 100.
  let known = 0
  // Answers to whatever name the link asks for: members that begin with 'on' return a function to
  // stop them, and the others a promise of null, which the link takes as no settings.
  const deskpads = new Proxy({} as DeskPadsService, {
    get: (_, name) => {
      if (name === 'publish') return ({ pads }: PadSnapshot) => void (known = pads.length)
      if (name === 'placeNew')
        return async ({ at }: NewPadAsk) => {
          const loc = deskLoc(at as 'pin', 'l', 100 * known, 500)
          // The place is fixed before this wait, so a second request made meanwhile would still
          // count 0 pads.
          await new Promise((done) => setTimeout(done))
          return { loc }
        }
      return String(name).startsWith('on') ? () => () => {} : async () => null
    },
  })
  const before = getBridge()
  installBridge({ ...before, deskpads })
  const stop = startDeskPadsLink()
  onTestFinished(() => (stop(), installBridge(before)))
  // Nothing waits between the presses. Unless the link makes one pad after the other and publishes
  // in between, both land at 0.
  for (let press = 0; press < 2; press++) deskLink()!.newPad({})
  await expect
    .poll(() =>
      allPads()
        .map(({ item }) => (item.loc as { dx: number }).dx)
        .sort(),
    )
    .toEqual([0, 100])
})

test('beside a page stand the pinned pads and those of its day', async () => {
  const pads = { day: onDesk(`d:${sampleDay}`), other: onDesk('d:2026-03-01'), pin: onDesk('pin'), on: padAt(9, 9) }
  await openPaper({ pads })
  // The pad of another day and the one on the paper are left out, and the pinned pad comes first
  // though it was given later.
  expect(buildPadSnapshot().pads.map(({ id }) => id)).toEqual(['pin', 'day'])
  ask('pin', { id: 'pin' })
  expect(stored('pin')).toMatchObject({ loc: { at: `d:${sampleDay}` } })
})

test('beside two days a pinned pad and its lines go to today, also after a press on the other page', async () => {
  // Only the date is faked, so timers go on running. Today becomes sampleDay.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(`${sampleDay}T12:00`) })
  const view: Partial<OpenBookView> = { kind: 'daily', dated: [sampleDay, sampleEmptyDay] }
  onTestFinished(() => {
    vi.useRealTimers()
    deskSpreadView.setState({ view: null })
  })
  // The page in front is the other day on purpose: a pad that followed the page and not the
  // calendar would end up there.
  await openPaper({ pads: { a: onDesk('pin'), b: onDesk('pin', 'milk') } }, { day: sampleEmptyDay })
  deskSpreadView.setState({ view: view as OpenBookView })
  ask('pin', { id: 'a' })
  ask('toTasks', { id: 'b', from: 'desk', choice: 'each' })
  expect(stored('a')).toMatchObject({ loc: { at: `d:${sampleDay}` } })
  expect(plannerStore.getState().data.days[sampleDay]!.tasks.at(-1)).toMatchObject({ text: 'milk' })
  // Only the other day's page is in sight here.
  expect(noticeTexts().join()).toContain(`${dayLabel(sampleDay)} 할 일 1개`)
})

test('a task becomes a pad of its day in one step', async () => {
  onTestFinished(() => localStorage.clear())
  await openPaper()
  const tasks = () => plannerStore.getState().data.days[sampleDay]!.tasks
  const before = tasks()
  expect(await taskToPad(sampleDay, before[0]!.id)).toBe(true)
  expect([texts(), tasks().length]).toEqual([[before[0]!.text], before.length - 1])
  // One undo must do both: take the pad away and bring the task back in its old place.
  expect([undoAll(), texts(), tasks()]).toEqual([1, [], before])
})

test('a task that was turned into a pad comes back together with the page in whose place the pad has come', async () => {
  const view: Partial<OpenBookView> = { kind: 'daily', dated: [sampleDay, null] }
  onTestFinished(() => {
    localStorage.clear()
    setDeskLink(null)
    setDeskSpreadHost(null)
    deskSpreadView.setState({ view: null })
    sharedStore.setState({ spread: false })
  })
  await openPaper()
  setDeskLink({ placeFor: async () => null, unfold() {} } as Partial<DeskLink> as DeskLink)
  // With this host, a spread and a view whose second page has no day, the memo page can open where
  // that page was.
  setDeskSpreadHost({ memoFocus: () => true } as Partial<DeskSpreadHost> as DeskSpreadHost)
  deskSpreadView.setState({ view: view as OpenBookView })
  sharedStore.setState({ spread: true })
  await taskToPad(sampleDay, plannerStore.getState().day(sampleDay).tasks[0]!.id)
  // The first row does nothing and looks at the state right after the task has become a pad. Undo
  // must close the memo page again and redo open it.
  for (const [step, isOpen] of [
    [() => {}, true],
    [plannerStore.undo, false],
    [plannerStore.redo, true],
    [plannerStore.undo, false],
  ] as const) {
    step()
    await expect.poll(deskSpreadMemoOpen).toBe(isOpen)
  }
})

test('whoever makes a pad larger than the column hears where it has gone', async () => {
  onTestFinished(() => setDeskLink(null))
  await openPaper({ pads: { a: onDesk('pin') } })
  // Only the size 'l' finds no room, so the change to 's' has to stay without a notice.
  const placeFor: DeskLink['placeFor'] = async ({ sz, at }) => {
    const loc = deskLoc(at, 'l', 30, 0)
    return sz === 'l' ? { loc, unseen: 'noRoom' } : { loc }
  }
  setDeskLink({ placeFor } as Partial<DeskLink> as DeskLink)
  for (const sz of ['s', 'l']) ask('menu', { id: 'a', act: { a: 'size', sz } })
  // The place is asked for after the request has been answered, so the notice comes a little
  // later. The list must hold just this one.
  await expect.poll(noticeTexts).toEqual(['왼쪽에 자리가 없어요 · 메모지 판에서 보여요'])
})

test('where the column has no room, a notice leads to the page beside which the new pad is seen', async () => {
  onTestFinished(() => {
    localStorage.clear()
    setDeskLink(null)
    for (const { id } of plannerStore.getState().notices) plannerStore.dismissNotice(id)
  })
  await openPaper({}, { kind: 'weekly', day: sampleEmptyDay })
  const loc = deskLoc(`d:${sampleDay}`, 'l', 30, 500)
  setDeskLink({ placeFor: async () => ({ loc, unseen: 'noRoom' }), unfold() {} } as Partial<DeskLink> as DeskLink)
  const { ext } = sharedStore.getState()
  onTestFinished(() => sharedStore.setState({ ext }))
  // The other entries of ext are kept, and the old bag is put back at the end, since the store
  // outlives the test.
  sharedStore.setState({ ext: { ...ext, deskSide: { collapsed: false, shown: 0, noRoom: 1 } } })
  await taskToPad(sampleDay, plannerStore.getState().day(sampleDay).tasks[0]!.id)
  // Notices whose action is an object are the ones that lead somewhere.
  const ways = () =>
    plannerStore.getState().notices.flatMap(({ action }) => (typeof action === 'object' ? [action] : []))
  const [way] = ways()
  if (way && 'run' in way) way.run()
  // Running it opens the day of the pad and leaves no such notice behind.
  expect([way !== undefined, navStore.getState().day, ways()]).toEqual([true, sampleDay, []])
})
