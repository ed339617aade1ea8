/*
 * Puts the table `steps` through the store: a fresh planner is opened for an entry, its step is
 * run, and the planner's text is compared before it, after undo and after redo. The tests differ
 * in what happens between the step and its undo: later words, a notice that takes back the step
 * alone, tasks on the free rows, or a look into another planner. A step changes the store that it
 * gets, so two of them must not share an opened planner. The last cases leave the store's history
 * aside and send the change through a journal file, as after a restart.
 */
import { expect, test } from 'vitest'
import { produce } from '../../core/base/produce.ts'
import { sameJson } from '../../core/base/same.ts'
import { editedKeys } from '../../core/base/tables.ts'
import { setCommentIn } from '../../core/edits/day.ts'
import { applyEntry } from '../../core/journal/apply.ts'
import { diffBookData, makeEntry, type PageWork } from '../../core/journal/entry.ts'
import { addEntry, emptyJournal, readJournal } from '../../core/journal/journal.ts'
import { changedPages } from '../../core/page-plan/changed-pages.ts'
import { holdsWriting } from '../../core/page-plan/written-planner.ts'
import { extSet } from '../../core/records/ext-bag.ts'
import { bookToText, emptyPlannerData, parseBookText } from '../../core/records/planner.ts'
import type { PlannerData } from '../../core/records/types.ts'
import type { PlannerStore } from '../planner-store.ts'
import { taskEditKey } from '../edit-keys.ts'
import { bookEntry, loadedStore, plannerWith } from '../testing.ts'
import { everyKind, openedIn, others, steps } from './testing.ts'

const [monday, friday, saturday, later] = ['2026-03-02', '2026-03-06', '2026-03-07', '2026-03-12']

const other = bookEntry(2)

async function open() {
  const { store } = await loadedStore([everyKind.data, plannerWith('other')], [everyKind.entry, other])
  return openedIn(store)
}

test('the table knows every action that a person can take back', async () => {
  const { store } = await open()
  // A function counts under its own name, while a group such as `inserts` gives one name per key,
  // like `inserts.setShown`.
  const actions = Object.entries(store).flatMap(([name, member]) =>
    typeof member === 'function' ? [name] : Object.keys(member).map((own) => `${name}.${own}`),
  )
  // Comparing with an empty list, not a count, makes a failure print the names that neither
  // `steps` nor `others` knows.
  expect(actions.filter((name) => !Object.hasOwn(steps, name) && !others.test(name))).toEqual([])
})

/** A planner that holds nothing but what has changed. */
function changesOnly(before: PlannerData, after: PlannerData): PlannerData {
  const { days, ext } = diffBookData(before, after)
  const data = emptyPlannerData()
  // A day that is gone from `after` adds nothing here, which is why a mere removal ends up without
  // writing.
  for (const day of days) if (after.days[day]) data.days[day] = structuredClone(after.days[day]) as never
  for (const week of editedKeys(before.weeks, after.weeks)) data.weeks[week] = { ...after.weeks[week]! }
  for (const [ns, id] of ext) if (after.ext[ns]?.[id]) extSet(data, ns, id, after.ext[ns][id])
  const { ddays, mottoText } = after.prefs
  // One changed D-day brings the whole list along, as the lists are compared as a whole.
  if (!sameJson(ddays, before.prefs.ddays)) data.prefs.ddays = structuredClone(ddays) as never
  // A motto that was emptied is left out, since there are no words in it to count.
  if (mottoText && mottoText !== before.prefs.mottoText) data.prefs.mottoText = mottoText
  return data
}

/**
 * Names are parted by any white space, so the line breaks do no harm, and both sides are sorted
 * before they are compared, so their order here is free. A new step that leaves no writing has to
 * be entered in one of these lists.
 */
const choices = `editPrefs setCarry setGroupPens setSleepNight setStatsHeadline addCategory updateCategory editPen removeCategory
  moveCategories setDefaultTheme swapPage setDayShown setHabitRowShown inserts.saveLedgerOrder inserts.saveLedgerCfg inserts.addOne
  inserts.setShown diary.setBookMods`
const removals = `skipDay restoreDay inserts.deleteLedgerSub inserts.deletePage diary.removePhoto bookmarks.remove
  boxesAndInk.removeBox pads.remove pads.removeDeco`
/** The first sticker is the cover's, which counts as its look. */
const onCover = 'pads.changeDeco'

test('a planner holds writing after all that a person does, but for choices and removals', async () => {
  const without: string[] = []
  for (const name in steps) {
    const opened = await open()
    // Has to be read before the step runs, as it is the side that the changes are measured
    // against.
    const before = opened.data()
    steps[name]!(opened)
    if (!holdsWriting(changesOnly(before, opened.data()))) without.push(name)
  }
  expect(without.sort()).toEqual([choices, removals, onCover].join(' ').split(/\s+/).sort())
})

/** What undo switches off is written as off: other devices would bring back what is missing. The kind of the open page is no step. */
const textOf = (data: PlannerData) =>
  bookToText(data).replace(
    /"(?:fit":"auto"|pr":-1|cx":false|att":false|rep":null|carry(?:Partial|Missed)":false|lastKind":"\w+"),?/g,
    '',
  )
const written = (store: PlannerStore) => textOf(store.getState().data)

/** To a page of another kind, as undo itself does when it shows what comes back. */
const turn = (store: PlannerStore) =>
  store.editPrefs((prefs) => void (prefs.lastKind = prefs.lastKind === 'daily' ? 'weekly' : 'daily'))

test.each(Object.keys(steps))(
  '%s goes behind the words that came after it, while a notice still tells of it',
  async (name) => {
    const opened = await open()
    const { store } = opened
    const told = () => store.getState().notices.map(({ message }) => message)
    // Three texts in the end: before the step, after it, and after the later comment. Undo has to
    // pass them backwards, and redo has to end at the third.
    const stages = [written(store)]
    steps[name]!(opened)
    stages.push(written(store))
    // Without this, a step that did nothing would pass the comparisons of text below.
    expect(stages[1], 'it does something').not.toBe(stages[0])
    store.tellOfNewest(store.pushNotice({ level: 'info', message: 'Done. Press Ctrl+Z.' }), 'Done.')
    // Opening and closing the scope around the comment makes it a run of typing of its own, so
    // that the first undo takes back the comment and leaves the step.
    store.setTypingScope('c')
    store.setComment(later, '그 뒤에 쓴 것')
    store.setTypingScope(null)
    stages.push(written(store))
    const { data } = store.getState()
    // Turning the page is no step and `textOf` strips it, yet the notice has to outlast it,
    // already cut down to its short words by the comment.
    turn(store)
    expect(told()).toEqual(['Done.'])
    store.undo()
    expect(written(store)).toBe(stages[1])
    // Turns before each try, so undo also has to work when a page of another kind is open. The
    // loop ends at the first undo that returns false.
    do turn(store)
    while (store.undo())
    expect([written(store), told()]).toEqual([stages[0], []])
    expect(changedPages(data, store.getState().data).length).toBeGreaterThan(0)
    do turn(store)
    while (store.redo())
    expect(written(store)).toBe(stages[2])
  },
)

test.each(Object.keys(steps))(
  '%s is taken back alone by its notice, and what was written since stays',
  async (name) => {
    const opened = await open()
    const { store } = opened
    steps[name]!(opened)
    store.undo()
    // What should be left when the step alone is taken back: the planner without it, plus the
    // comment. It is built by hand from the undone state, so it does not depend on `undoStep`.
    const since = produce(store.getState().data, (data) => setCommentIn(data, later, '그 뒤에 쓴 것'))
    store.redo()
    // Asked for after the redo, when the step is the newest again, and before the comment becomes
    // a newer one.
    const told = store.newestStep()
    store.setComment(later, '그 뒤에 쓴 것')
    turn(store)
    const now = written(store)
    expect([store.undoStep(told), written(store)]).toEqual([true, textOf(since)])
    // A second try is refused, because the step has left the history.
    expect([store.undoStep(told), store.hasStep(told)]).toEqual([false, false])
    store.redo()
    expect(written(store)).toBe(now)
  },
)

test.each(Object.keys(steps))(
  '%s leaves each task in its row when all free ones have been written on since',
  async (name) => {
    const opened = await open()
    const { store } = opened
    const rows = () =>
      Object.entries(store.getState().data.days)
        .flatMap(([day, { tasks }]) => tasks.map(({ row, text }) => text && `${day} ${row} ${text}`))
        .filter(Boolean)
        .toSorted()
    const before = rows()
    steps[name]!(opened)
    for (const day of [friday, monday]) {
      const taken = new Set(
        store
          .getState()
          .day(day)
          .tasks.map(({ row }) => row),
      )
      // Rows 14 down to 0 without the taken ones; with rows 0 and 1 taken that is 14 to 2. The
      // list is fixed before the loop adds tasks, so the last one written is the topmost free row.
      const free = Array.from({ length: 15 }, (_, at) => 14 - at).filter((row) => !taken.has(row))
      for (const row of free) {
        const id = store.addTask(day, row)
        store.setTypingScope(taskEditKey(day, id))
        // Enter has led to the last one, and whoever writes is still there.
        if (day === friday || row !== free.at(-1)) store.setTaskText(day, id, `${row}`)
      }
    }
    const after = rows()
    // The scope still stands on Monday's blank line here, so undo runs while somebody is typing.
    // Blank tasks are not in `rows`, and so it cannot upset the comparison.
    while (store.undo());
    expect(rows()).toEqual(before)
    while (store.redo());
    expect(rows()).toEqual(after)
  },
)

test.each(Object.keys(steps))('%s can be taken back after a look into another planner', async (name) => {
  const opened = await open()
  const { store } = opened
  const before = written(store)
  steps[name]!(opened)
  const after = written(store)
  // Leaves the planner for the other one and comes back, so its history has to be kept meanwhile
  // and fit the records that are read again.
  for (const id of [other.id, everyKind.entry.id]) await store.activate(id)
  expect(written(store)).toBe(after)
  while (store.undo());
  expect(written(store)).toBe(before)
  while (store.redo());
  expect(written(store)).toBe(after)
})

test('what was done is taken back alone when the planner was written in while another one was open', async () => {
  const { store } = await open()
  const { id } = store.getState().day(monday).tasks[0]!
  store.deleteTasks(monday, [id])
  await store.activate(other.id)
  // The deletion belongs to the first planner, so the other one has nothing to take back.
  expect(store.undo()).toBe(false)
  store.setComment(later, 'in the other planner')
  // Written while this planner is not open, so it is no step of its history. The undo below must
  // bring back the task and keep this comment.
  await store.editBook(everyKind.entry.id, (data) => setCommentIn(data, later, 'from outside'))
  await store.activate(everyKind.entry.id)
  store.undo()
  const { day } = store.getState()
  expect([day(monday).tasks[0]!.id, day(later).comment]).toEqual([id, 'from outside'])
  await store.activate(other.id)
  store.undo()
  expect(store.getState().day(later).comment).toBe('')
})

test.each<[name: string, work: PageWork]>([
  ['redate', { op: 'redate', from: monday, to: '2026-03-01' }],
  ['skipDay', { op: 'skip', from: monday, to: '2026-03-03' }],
  ['restoreDay', { op: 'restore', from: saturday, to: saturday }],
  ['swapPage', { op: 'swap', from: monday, to: monday }],
  ['inserts.deletePage', { op: 'delete', from: monday, to: monday }],
])('%s goes and comes again after a restart, and what was written since stays', async (name, work) => {
  const opened = await open()
  const { store } = opened
  const before = store.getState().data
  steps[name]!(opened)
  const after = store.getState().data
  // The work is spelled out in the table above and has to name the same pages that the step moves.
  const entry = makeEntry(work, before, after, 'E', '2026-03-02T09:00:00Z')!
  const file = JSON.stringify(addEntry(emptyJournal(everyKind.entry.id), entry, Date.parse(entry.at)))

  const [stored] = readJournal(file, everyKind.entry.id).entries
  const since = (data: PlannerData) => produce(data, (draft) => setCommentIn(draft, later, '그 뒤에 쓴 것'))
  // Goes through text and back, so that it shares no objects with `after`, as when a file is read
  // anew.
  let data = since(parseBookText(bookToText(after)))
  for (const [undo, then] of [
    [true, before],
    [false, after],
  ] as const) {
    const applied = applyEntry(data, stored!, undo)
    // The result is carried into the next round: redo starts from what undo has left, and the
    // comment has to outlast both.
    data = (applied as { data: PlannerData }).data
    expect([applied.outcome, textOf(data)]).toEqual(['changed', textOf(since(then))])
  }
})
