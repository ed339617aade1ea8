/*
 * Drives the journalled page operations against a live planner store and checks three things that
 * must agree: what the planner then holds, the state of the journal entry and the notice shown.
 * The tests make a change, mostly write something more, then take the change back through the
 * journal, the undo stack or the button in the date menu. The newest journal entry is read as
 * `entries[0]`, so an entry's id has to be taken before another journalled step is made. Data is
 * read from the store anew at each check, because earlier results don't follow later edits.
 */
import { flushSync } from 'react-dom'
import { createRoot } from 'react-dom/client'
import { expect, onTestFinished, test } from 'vitest'
import { addDaysToKey } from '../../core/calendar/day-key.ts'
import { dateStyleOf } from '../../core/calendar/date-style.ts'
import type { DateMenuPlace } from '../../core/edits/date-menu.ts'
import { insertPagesAt, insertPageWritten } from '../../core/inserts/pages.ts'
import { shownChoice } from '../../core/page-plan/faces.ts'
import { redateCells, redateCellStatus } from '../../core/page-work/calendar.ts'
import { moveConfirmLines } from '../../core/page-work/sentences.ts'
import { dayLabel } from '../../core/texts/dates.ts'
import { currentJournal } from '../../store/journal/keeper.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { questionStore } from '../../ui/overlays/question.tsx'
import { bookId, plannerData, withPlannerPage } from '../inserts/testing.tsx'
import { sampleDay } from '../sample-planner.ts'
import { chooseDateStyle } from './date-actions.ts'
import { PageDateMenu } from './date-menu.tsx'
import {
  deletePageWithJournal,
  redatePage,
  runRecentEntry,
  skipDayWithJournal,
  swapPageWithJournal,
} from './page-work.ts'

withPlannerPage()

/**
 * Nine days after the sample day. `next` below is the tenth, and a task carried on from there
 * lands on the eleventh.
 */
const day = addDaysToKey(sampleDay, 9)
const shown = () => shownChoice(plannerData(), day)
/**
 * Needs a task on the day already, since it takes the first one; the test adds it before `write`
 * is called.
 */
const setTime = () => plannerStore.setTaskTime(day, plannerData().days[day]!.tasks[0]!.id, '9:00-10:00')
const addLink = () => plannerStore.setDayLink(bookId(), day, 'daily', 0, 'https://example.org')

// `asks` is a part of the question's body, or null where the step must run without asking. `then`
// is the page type at the end. With the memo the undo leaves the page at `tlog`, yet the entry
// still counts as undone and the notice says that the type stays; the link does the same for a
// redo, at `daily`.
test.each<[since: string, write: () => unknown, way: 'undo' | 'redo', asks: string | null, then: string, says: string]>(
  [
    ['nothing', () => {}, 'undo', null, 'daily', '속지를 되돌렸어요'],
    ['times', setTime, 'undo', '할 일에 적은 시간', 'daily', '속지를 되돌렸어요'],
    ['a memo', () => plannerStore.setTlogMemo(day, '우유'), 'undo', null, 'tlog', '타임로그 플래너로 두었어요'],
    ['nothing', () => {}, 'redo', null, 'tlog', '타임로그 플래너로 바꿨어요'],
    ['a link', addLink, 'redo', null, 'daily', '기본 플래너로 두었어요'],
  ],
)(
  'after %s, a page type taken back or given again later hides no writing unasked',
  (_, write, way, asks, then, says) => {
    plannerStore.addTaskToDay(day, '장보기')
    swapPageWithJournal(day, 'tlog')
    const entry = currentJournal()!.entries[0]!.id
    // The redo rows need an entry that is already undone, and `write` must come after that, so
    // that it is writing the redo didn't know of.
    if (way === 'redo') runRecentEntry(entry, 'undo')
    write()
    // Taken after `write`, so that a difference found while the question is open can only come
    // from the step itself.
    const before = shown()
    runRecentEntry(entry, way)

    const { question } = questionStore.getState()
    // While a question stands the page must still look as it did before; without one the step has
    // already run and `then` must show.
    expect([question?.body ?? null, shown()]).toEqual([asks && expect.stringContaining(asks), asks ? before : then])
    // Answering runs the same entry again with `asked` set. Where no question came up this does
    // nothing, and the checks below look at the first run.
    question?.onOk()
    expect([shown(), currentJournal()!.entries[0]!.state]).toEqual([then, `${way === 'undo' ? 'un' : ''}done`])
    expect(plannerStore.getState().notices.at(-1)?.message).toContain(says)
  },
)

test('a way to write dates that was chosen on a page is taken back before the words that came first', () => {
  plannerStore.setComment(day, '비')
  // The same style is chosen twice on purpose. The single undo below must get back to `compact`,
  // so the second choice may not leave a step that changes nothing.
  for (const style of ['dots', 'dots'] as const) chooseDateStyle(style)
  const state = () => [dateStyleOf(plannerData()), plannerData().days[day]!.comment]
  // Read before the undo, because `state` looks at the store at the moment it is called.
  const chosen = state()
  plannerStore.undo()
  expect([chosen, state()]).toEqual([
    ['dots', '비'],
    ['compact', '비'],
  ])
})

const next = addDaysToKey(day, 1)
const writeNext = () => plannerStore.addTaskToDay(next, '꽃')
/**
 * Leaves a carried task on `next`, so that day has something on it before any page is moved there.
 */
const postpone = () => {
  plannerStore.addTaskToDay(day, '장보기')
  plannerStore.postpone(day, plannerData().days[day]!.tasks[0]!.id)
}
// Only the second row writes after the move, so only there may the notice come. What stood on the
// target day before the move, as in the other two rows, must not set it off.
test.each<[page: string, make: () => void, write: () => void, isTold: boolean]>([
  ['with a task that was postponed to that day', postpone, () => {}, false],
  ['that was written on there', postpone, writeNext, true],
  ['that is empty, on a written day', writeNext, () => {}, false],
])('taking back the move of a page %s tells what was written there since', async (_, make, write, isTold) => {
  make()
  redatePage(day, next, false)
  // The step has to be kept before `write` adds a newer one; `undoStep` then aims at the move
  // itself and not at whatever is on top.
  const moved = plannerStore.newestStep()
  write()
  expect(plannerStore.undoStep(moved)).toBe(true)
  // The notice comes once the step is taken back.
  await new Promise((done) => setTimeout(done))
  // Looks through all notices and not just the last, so that the rows with `false` prove it is
  // nowhere among them.
  const { notices } = plannerStore.getState()
  expect(notices.some(({ message }) => message.startsWith('옮긴 뒤에 적은 것은'))).toBe(isTold)
})

test('a page takes the tasks along that were carried over from it, and says so before and after', () => {
  postpone()
  // Cell and confirm lines are worked out from the planner as it is before the move, which is why
  // both come ahead of `redatePage`.
  const cell = redateCells(plannerData(), null, day, day)(next)
  expect(redateCellStatus(cell)).toContain('넘어온 할 일만')
  // The task was carried from `day` to `next`. When the page itself goes to `next`, the task goes
  // one day on as well, to the eleventh day after the sample day. The same sentence is looked for
  // in the question and in the notice afterwards.
  const goesOn = `넘긴 할 일 1개는 ${dayLabel(addDaysToKey(next, 1))}로 가요.`
  expect(moveConfirmLines(plannerData(), null, day, next, null, { others: {}, names: {} })).toContain(goesOn)
  redatePage(day, next, false)
  expect(plannerData().days[addDaysToKey(next, 1)]!.tasks).toMatchObject([{ text: '장보기' }])
  expect(plannerStore.getState().notices.at(-1)?.message).toContain(goesOn)
})

test.each<DateMenuPlace>(['page', 'kept', 'insertDay', 'insertSpan', 'weekHead'])(
  'the date menu of each page (%s) brings a deleted one back, also when its day was skipped since',
  (where) => {
    const place = { k: 'note', at: `d:${day}`, pos: 'after' } as const
    const page = plannerStore.inserts.writeField(bookId(), place, 'text', '우유')!
    const id = (page as { id: string }).id
    deletePageWithJournal(bookId(), id)
    // Makes a newer entry than the deletion, which puts the deletion in the second row. It must
    // still offer its button there, although the skip has not been undone.
    skipDayWithJournal(day)
    const root = createRoot(document.body.appendChild(document.createElement('div')))
    onTestFinished(() => root.unmount())
    // Renders at once, so that the rows are in the document when they are queried on the next
    // line.
    flushSync(() => root.render(<PageDateMenu target={{ day: sampleDay, where }} onClose={() => {}} />))
    const rows = [...document.querySelectorAll('.pt-recent > div')]
    rows[1]!.querySelector('button')!.click()
    expect(insertPageWritten(plannerData(), id)).toBe(true)
    expect(plannerStore.getState().notices.at(-1)?.message).toBe('지운 속지를 되살렸어요.')
  },
)

const rule = '11111111-D9CB-469F-A165-70867728950E'
// `refused` tells whether the undo must fail while `3000` stands on the sheet. For the other rows
// that moment is left unchecked, and only the undo after clearing is tested.
test.each<[kind: string, at: string, field: string, refused: boolean]>([
  ['ledger', `d:${day}`, 'la0', true],
  ['diary', `d:${day}`, 'text', false],
  ['note', `d:${day}`, 'cue', false],
  ['weekPlan', `w:${day}`, 'd1', false],
])('a deleted %s comes back to a sheet on which later writing was cleared', (k, at, field, refused) => {
  const place = { k, at, pos: 'after', rule } as const
  const write = (text: string) => {
    // With a sheet at that place its id is passed along, so the text goes onto that sheet. For the
    // first writing there is none, and the spread adds nothing.
    const page = insertPagesAt(plannerData(), at)[0]?.id
    return plannerStore.inserts.writeField(bookId(), { ...place, ...(page && { page }) }, field, text)
  }
  const page = () => insertPagesAt(plannerData(), at)[0]!
  write('9000')
  // Kept as the measure for the end: the restored page must equal this item, not merely hold the
  // same text.
  const { id, item } = page()
  deletePageWithJournal(bookId(), id)
  const entry = currentJournal()!.entries[0]!.id
  // Finds the entry by id, so the answer doesn't depend on its position in the list.
  const state = () => currentJournal()!.entries.find((each) => each.id === entry)?.state
  write('3000')
  if (refused) expect([runRecentEntry(entry, 'undo'), state()]).toEqual([false, 'done'])
  write('')
  // The cleared sheet has the id of the deleted page, and the emptied field is gone from it
  // instead of holding an empty text.
  expect([page().id, page().item[field]]).toEqual([id, undefined])
  expect([runRecentEntry(entry, 'undo'), state(), page().item]).toEqual([true, 'undone', item])
  // Its words go again, and so do those that come in their place: the first ones stay in the list.
  write('')
  write('3000')
  deletePageWithJournal(bookId(), id)
  // Both deletions concern the same page id. The words are searched for in the whole `before`
  // part, so it doesn't matter where in it they are kept.
  const [newest, older] = currentJournal()!.entries.map(({ before }) => JSON.stringify(before))
  expect([newest, older]).toEqual([expect.stringContaining('3000'), expect.stringContaining('9000')])
})

test('a deletion that cannot be done again is not said to be done, and a move of which nothing is left lets older steps go', () => {
  const place = { k: 'note', at: `d:${day}`, pos: 'after' } as const
  const { id } = plannerStore.inserts.writeField(bookId(), place, 'text', '우유') as { id: string }
  deletePageWithJournal(bookId(), id)
  // Reads whichever entry is newest when it is called: the deletion at first, the move after
  // `redatePage`.
  const state = () => currentJournal()!.entries[0]!.state
  const { id: entry } = currentJournal()!.entries[0]!
  runRecentEntry(entry, 'undo')
  // The page differs now from the one the entry deleted. The redo must therefore leave both the
  // page and the state `undone` alone.
  plannerStore.inserts.writeField(bookId(), { ...place, page: id }, 'text', '우유와 빵')
  runRecentEntry(entry, 'redo')
  expect([state(), insertPageWritten(plannerData(), id)]).toEqual(['undone', true])
  plannerStore.addTaskToDay(day, '장보기')
  redatePage(day, next, false)
  const moved = currentJournal()!.entries[0]!.id
  // Removes the only thing the move had brought along. The undo finds nothing to take back, but
  // must still mark the entry, or it would hold up the older ones.
  plannerStore.deleteTask(next, plannerData().days[next]!.tasks[0]!.id)
  runRecentEntry(moved, 'undo')
  expect(state()).toBe('undone')
})
