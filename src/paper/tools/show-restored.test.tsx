/*
 * Takes steps back and forth on a planner held in memory and checks which page is open afterwards,
 * or what the notices say. A test loads a sample book, starts `showWhatIsRestored`, opens a page,
 * writes something and then lets `shownAfter` make the step. Pages are compared by their position
 * keys. Navigation, the kind of view and the bridge are shared by the whole module, so what a test
 * starts or replaces there is put back by `onTestFinished`.
 */
import { expect, onTestFinished, test } from 'vitest'
import type { Bridge } from '../../bridge/contract.ts'
import { useBridge } from '../../bridge/current.ts'
import { addDaysToKey } from '../../core/calendar/day-key.ts'
import { encodeStrokes } from '../../core/ink/codec.ts'
import { requestInsertPage } from '../../core/inserts/pages.ts'
import { INSERT_ROWS } from '../../core/inserts/table.ts'
import { pagePositions } from '../../core/page-plan/sequence.ts'
import type { PageKind } from '../../core/records/types.ts'
import { currentPos, navStore } from '../../store/nav/nav-store.ts'
import { positionOfInsert } from '../../store/nav/open.ts'
import { type PagePosition, positionKey } from '../../store/nav/position.ts'
import { startNavSync } from '../../store/nav/sync.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { sharedStore } from '../../store/shared/view-state.ts'
import { deskPadsHidden, setDeskPadsHidden } from '../pads/desk-prefs.ts'
import { bookId, plannerData, showPage, withPlannerPage } from '../inserts/testing.tsx'
import { sampleDay, samplePlanner } from '../sample-planner.ts'
import { showWhatIsRestored } from './show-restored.ts'

withPlannerPage()

/** Each kind of page that a rule can promise, at its first place, and one of them at every place. */
const promised = INSERT_ROWS.filter(({ retired }) => !retired).flatMap(({ id, k, look, slots }) =>
  slots
    .filter((slot) => slot.includes('.'))
    .slice(0, id === 'quote' ? undefined : 1)
    .map((slot) => ({ name: `${id} ${slot}`, k, look, slot })),
)
/**
 * Adding 10 keeps the number at two digits, so the last group has its twelve: rule 0 ends in 10,
 * rule 7 in 17. That holds for up to 90 rules.
 */
const ruleAt = (at: number) => `5A3B1E00-0000-4000-8000-0000000000${at + 10}`

/**
 * Moves the navigation first and then draws the page, so that both agree on where the person is. A
 * position without a slot stands for slot 0.
 */
async function open(to: PagePosition): Promise<void> {
  navStore.getState().set({ day: to.day, front: null, slot: to.slot ?? 0 })
  await showPage(to, `[data-page-pos="${positionKey(to)}"]`)
}

/**
 * Listens before the step is made, since an answer that came during the step would otherwise be
 * missed and the wait would not end.
 */
async function shownAfter(step: 'undo' | 'redo'): Promise<string> {
  const shown = new Promise<void>((done) => onTestFinished(plannerStore.onRestored(() => done())))
  plannerStore[step]()
  await shown
  return positionKey(currentPos())
}

test('undo stays on the inserted page that it empties, and goes there from another', async () => {
  const { entry, data } = samplePlanner('ko')
  const end = addDaysToKey(sampleDay, 20)
  // A slot is two words with a dot between, the rhythm before it and the place after it.
  // `promised` keeps only slots with a dot, so both halves are there.
  const rules = promised.map(({ k, look, slot }, at) => {
    const [every, pos] = slot.split('.')
    return [ruleAt(at), { k, place: { every, at: pos }, n: 1, o: at, t: '', ...(look && { look }) }]
  })
  const book = { ...entry, start: sampleDay, end }
  plannerStore.useMemoryBook(book, { ...data, ext: { layout: Object.fromEntries(rules) } })
  onTestFinished(showWhatIsRestored())

  const { front, positions, back } = pagePositions(plannerData(), book, { from: sampleDay, to: end, weekStart: 1 })
  // A later entry of a Map replaces an earlier one with the same key. Turning the list round
  // therefore leaves the first page of each rule.
  const pages = new Map([...front, ...positions, ...back].toReversed().map((page) => [page.rule, page]))
  const seen: [string, ...boolean[]][] = []
  for (const [at, { name }] of promised.entries()) {
    const { kind, at: anchor, pos, ...page } = pages.get(ruleAt(at))!
    const entry = { ...page, kind: kind!, at: anchor!, pos: pos! }
    const place = positionOfInsert(entry)!
    await open(place)
    plannerStore.inserts.writeField(bookId(), requestInsertPage(plannerData(), entry), 'text', 'x')
    // The first undo is made on the page itself, which must stay open.
    const shown = [await shownAfter('undo')]
    // These two start ten days after the sample day, so the step has to lead back to the page.
    for (const step of ['redo', 'undo'] as const) {
      await open({ ...place, day: addDaysToKey(sampleDay, 10), slot: 0 })
      shown.push(await shownAfter(step))
    }
    // Kept with the name, so that a failure tells which page and which of the three steps went
    // astray.
    seen.push([name, ...shown.map((key) => key === positionKey(place))])
  }
  expect(seen).toEqual(promised.map(({ name }) => [name, true, true, true]))
})

const diary = { k: 'diary', at: `d:${sampleDay}`, pos: 'after', page: 'D1A2B300-0000-4000-8000-000000000001' } as const
/**
 * Twenty-five lines run on to the second page of the diary: a letter before them belongs to the
 * first page, one after them to the second.
 */
const longText = 'x\n'.repeat(25)
const onDiary = { at: `i:${diary.page}`, on: 'page', pg: 'i2', x: 300, y: 900 } as const
const onMonth = { at: `i:m:${sampleDay.slice(0, 7)}`, on: 'page', pg: 'i', pk: 1, x: 300, y: 900 } as const
const onWeek = { at: `d:${sampleDay}`, on: 'page', pg: 'w', pk: 1, x: 300, y: 900 } as const
const strokes = encodeStrokes([{ tool: 'pen', color: '34333A', w: 16, points: [[0, 0]] }])
const { inserts, boxesAndInk, pads } = plannerStore
/**
 * A number becomes that slot of the sample day, and a text is a finished key already.
 */
const [first, second, week, month] = [1, 2, 'weekly:2026-03-09:1', 'monthly:2026-03:1'].map((page) =>
  typeof page === 'number' ? `daily:${sampleDay}:${page}` : page,
)

// A row holds what is written, the page that undo must open, the writing itself and the view it
// starts from, daily if left out. From the weekly view a task is shown in its week, while a
// comment leads to the page of its day.
test.each<[what: string, page: string | undefined, write: (book: string) => unknown, from?: PageKind]>([
  ['the title of a diary', first, (book) => inserts.writeField(book, diary, 'title', 'x')],
  ['its first words', first, (book) => inserts.writeField(book, diary, 'text', `y${longText}`)],
  ['its last words', second, (book) => inserts.writeField(book, diary, 'text', `${longText}y`)],
  ['its one line', second, (book) => inserts.writeField(book, diary, 'line', 'x')],
  ['ink', second, (book) => boxesAndInk.writeInk(book, { page: diary, part: 2 }, { id: 'G', x: 9, y: 9, strokes })],
  ['a pad', second, (book) => pads.create(book, { loc: onDiary, text: 'x' })],
  [
    'the diary of a week',
    week,
    (book) => plannerStore.diary.weekDiary(book, { day: sampleDay, field: 'text', value: 'x' }),
  ],
  ['a sticker on it', week, (book) => pads.createDeco(book, { loc: onWeek, k: 'base/star' })],
  ['the note of a budget month', month, (book) => inserts.saveLedgerRec(book, 'm-2026-03', { k: 'lm', next: 'x' })],
  ['a sticker beside it', month, (book) => pads.createDeco(book, { loc: onMonth, k: 'base/star' })],
  ['a task', 'weekly:2026-03-09', () => plannerStore.addTask(sampleDay, 0), 'weekly'],
  ['a comment', `daily:${sampleDay}`, () => plannerStore.setComment(sampleDay, 'x'), 'weekly'],
])('of two pages undo opens the one that has lost %s', async (_, page, write, kind = 'daily') => {
  const { entry, data } = samplePlanner('ko')
  // The id is the key of the record, so it is taken out of what the record holds.
  const { page: id, ...place } = diary
  const ext = {
    looks: { pages: { w: 'todo', w2: 'diary', m: 'ledger', mv: 'two' } },
    'ins-2026-03': { [id]: { ...place, pp: 2, t: '2026-03-11T09:00:00Z', text: longText } },
  }
  plannerStore.useMemoryBook({ ...entry, start: sampleDay }, { ...data, ext })
  // Stands in for the window: a view that is asked for goes straight into the shared store.
  const setKind = async (kind: PageKind) => sharedStore.setState({ kind })
  useBridge({ window: { setKind } } as unknown as Bridge)
  const stops = [showWhatIsRestored(), startNavSync()]
  // Without this the next row would begin in the view and with the bridge of this one.
  onTestFinished(() => {
    for (const stop of stops) stop()
    sharedStore.setState({ kind: 'daily' })
    useBridge(null)
  })
  sharedStore.setState({ kind })
  const day = addDaysToKey(sampleDay, 10)
  // Ten days on, so the page that is about to change is not in sight.
  await open({ kind, day, week: kind === 'daily' ? sampleDay : day, front: null })
  write(bookId())
  await shownAfter('undo')
  // Polled, as the way to the page may still be under way when the step is reported.
  await expect.poll(() => positionKey(currentPos())).toBe(page)
})

test.each([
  ['a pad that was put out of sight with all others is shown again', { hidden: true }, '숨겼던 메모지를 다시 보여요'],
  ['words of a folded pad are named', { fold: true }, '되돌리기 — 메모지 바꾸기'],
])(
  'as undo changes something on it, %s',
  async (_, { hidden = false, fold = false }: Record<string, boolean>, told) => {
    const { entry, data } = samplePlanner('ko')
    const loc = { at: `d:${sampleDay}`, on: 'page', pg: 'd', x: 300, y: 900 }
    const ext = { 'pad-2026-03': { P: { loc, sz: 'm', look: 'base/sky', text: 'x', fold } } }
    plannerStore.useMemoryBook(entry, { ...data, ext })
    onTestFinished(showWhatIsRestored())
    await open({ kind: 'daily', day: sampleDay, week: sampleDay, front: null })
    pads.change(bookId(), 'pad-2026-03', 'P', { text: 'y' })
    // Set after the writing and before the undo, so it is the undo that has to bring the pads
    // back. In the second row it makes sure that they are in sight.
    setDeskPadsHidden(hidden)
    await shownAfter('undo')
    await expect.poll(() => plannerStore.getState().notices.map(({ message }) => message)).toContain(told)
    expect(deskPadsHidden()).toBe(false)
  },
)
