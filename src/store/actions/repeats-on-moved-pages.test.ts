// A page that is moved takes along what was done on it. What repeats on the days around it stands there once all the same.
import { expect, test } from 'vitest'
import { applyEntry, writeChanges } from '../../core/journal/apply.ts'
import { makeEntry } from '../../core/journal/entry.ts'
import type { DayKey } from '../../core/records/types.ts'
import { createPlannerStore } from '../planner-store.ts'
import { bookEntry, handClock, plannerWith } from '../testing.ts'

const today = '2026-03-02'
/**
 * Five days in a row, Monday to Friday, a week after `today`. `X` holds the page that is moved and
 * `there` is where it goes first.
 */
const [before, X, next, there, after] = ['2026-03-09', '2026-03-10', '2026-03-11', '2026-03-12', '2026-03-13'] as const
const days = [before, X, next, there, after]

function openStore() {
  const store = createPlannerStore(handClock().surroundings)
  store.useMemoryBook(bookEntry(1), plannerWith(''))
  const line = store.addTask(today, 0)
  store.setTaskText(today, line, 'log')
  // The rule is due on all seven weekdays, so each of the five days should hold one `log`.
  store.createRepeat(today, line, { freq: 'weekly', on: [1, 2, 3, 4, 5, 6, 7], start: today }, [], today)
  // The repeated task has to stand on the days before anything is done with it. The comment that
  // follows gives the page on `X` something written of its own.
  look(store)
  store.setComment(X, 'page')
  return store
}
type Store = ReturnType<typeof openStore>
/**
 * Acts as if all five days were opened, which is when a second copy of a repeated task could slip
 * in.
 */
const look = (store: Store) => store.materialize(days, today)
/**
 * A skipped day is left out of the comparison, as its page is not shown.
 */
const isShown = (store: Store, day: DayKey) => !store.getState().data.ext.skip?.[day]
const tasksOn = (store: Store, day: DayKey) => store.getState().day(day).tasks
/**
 * A mark follows its text, so a ticked `log` reads `log1`, and a mark of 0 adds nothing. Sorting
 * keeps the order of rows out of the comparison.
 */
const linesOn = (store: Store, day: DayKey) =>
  tasksOn(store, day)
    .map(({ text, mark }) => `${text}${mark || ''}`)
    .sort()
    .join(' ')

/** What was done with the repeated task on the page, and how that stands there. */
const done: Record<string, [line: string, deed: (store: Store, task: string) => unknown]> = {
  untouched: ['log', () => {}],
  ticked: ['log1', (store, task) => store.setMark(X, task, 1)],
  reworded: [
    'probe',
    (store, task) => {
      // The new wording alone does not say how far it reaches. The answer `day` keeps it to this
      // one occurrence.
      store.setTaskText(X, task, 'probe')
      store.answerOccurrenceEdit(X, task, 'day', today, days)
    },
  ],
  deleted: ['', (store, task) => store.deleteOccurrence(X, task, false, today)],
  carried: ['log4', (store, task) => store.setMark(X, task, 4)],
}

/** Pages Calendar lists what was done with pages, and takes it back also after a start. */
function moveAndUndoInList(store: Store) {
  // The entry is made from the states before and after the move, so the first has to be kept
  // before `redate` runs.
  const { data: before } = store.getState()
  store.redate(X, there)
  const made = makeEntry(
    { op: 'redate', from: X, to: there },
    before,
    store.getState().data,
    'E',
    '2026-03-02T09:00:00Z',
  )
  // The days are opened between the move and its undoing, so the entry is taken back from a state
  // that has been filled again since.
  look(store)
  const { data } = store.getState()
  // The last argument asks for the entry to be taken back. Any outcome but `changed` throws, as
  // the case would otherwise test nothing.
  const undone = applyEntry(data, made!, true)
  if (undone.outcome !== 'changed') throw new Error(undone.outcome)
  store.applyLinked((draft) => writeChanges(draft, data, undone.data))
}

/** Where the page stands afterwards; null when it was erased. */
const moves: Record<string, [page: DayKey | null, move: ((store: Store) => unknown)[]]> = {
  'moved away': [there, [(store) => store.redate(X, there)]],
  'moved away, and another one onto its day': [
    there,
    [(store) => store.redate(X, there), (store) => store.redate(before, X)],
  ],
  'moved away and back': [X, [(store) => store.redate(X, there), (store) => store.redate(there, X)]],
  'moved away twice, with others behind it': [
    after,
    [
      (store) => store.redate(X, there),
      (store) => store.redate(before, X),
      (store) => store.redate(there, after),
      (store) => store.redate(X, there),
      (store) => store.restoreDay(X),
    ],
  ],
  'moved away and undone': [X, [(store) => store.redate(X, there), (store) => store.undo()]],
  'moved away, another one onto its day, and both undone': [
    X,
    [
      (store) => store.redate(X, there),
      (store) => store.redate(before, X),
      (store) => store.undo(),
      (store) => store.undo(),
    ],
  ],
  'moved, undone and redone': [
    there,
    [(store) => store.redate(X, there), (store) => store.undo(), (store) => store.redo()],
  ],
  'moved away and undone in the list': [X, [moveAndUndoInList]],
  'skipped and undone': [X, [(store) => store.skipDay(X), (store) => store.undo()]],
  'skipped and brought back': [null, [(store) => store.skipDay(X), (store) => store.restoreDay(X)]],
  'given another form and back': [
    X,
    [(store) => store.swapPage(X, 'note/grid'), (store) => store.swapPage(X, 'daily')],
  ],
}

/**
 * Five deeds times eleven moves make 55 cases.
 */
const cases = Object.keys(done).flatMap((what) => Object.keys(moves).map((how) => [what, how] as const))
test.each(cases)('a repeated task that is %s, its page %s, stands once on each day', (what, how) => {
  const [line, deed] = done[what]!
  const [page, steps] = moves[how]!
  const store = openStore()
  deed(store, tasksOn(store, X)[0]!.id)
  // The days are opened after each single step, so that an undo or a second move also meets tasks
  // written in between.
  for (const step of steps) {
    step(store)
    look(store)
  }
  const shown = days.filter((day) => isShown(store, day))
  // With a ticked task and the page moved away, `there` should read `log1` and the other shown
  // days `log`.
  const expected = shown.map((day) => {
    // What was deleted belongs to the day, and all else to the page.
    if (what === 'deleted') return day === X ? '' : 'log'
    return day === page ? line : 'log'
  })
  // A carried task has its copy on the next day, beside that day's own.
  const copy = what === 'carried' ? shown.findIndex((day) => day > (page ?? X)) : -1
  if (copy >= 0) expected[copy] = 'log log'
  expect(shown.map((day) => linesOn(store, day))).toEqual(expected)
  // Ids are compared over all days of the planner, not just the five: a page that takes its tasks
  // along must not leave one with the same id behind.
  const ids = Object.values(store.getState().data.days).flatMap(({ tasks }) => tasks.map(({ id }) => id))
  expect(new Set(ids).size).toBe(ids.length)
})

const exam = { title: 'exam', date: '2026-04-01' }
const ddaysOn = (store: Store, day: DayKey) =>
  store
    .getState()
    .day(day)
    .ddays.map(({ title }) => title)

const openings = { 'on the page alone': [X], 'on all days around it': days }
/**
 * Each move runs twice, with the D-day written on `X` alone and on all five days, which makes 22
 * cases.
 */
const ddayCases = Object.keys(moves).flatMap((how) => Object.entries(openings).map((where) => [how, ...where] as const))
test.each(ddayCases)('with its page %s, a D-day that stood %s stands once on each day', (how, _, opened) => {
  const store = openStore()
  store.addDDay(today, exam)
  // Just the days in `opened` get the D-day before the page moves. The `look` after each step then
  // opens all five.
  store.materialize(opened, today)
  for (const step of moves[how]![1]) {
    step(store)
    look(store)
  }
  const shown = days.filter((day) => isShown(store, day))
  expect(shown.map((day) => ddaysOn(store, day))).toEqual(shown.map(() => ['exam']))
})

test.each([false, true])('a D-day that was put on both days by hand stands there once (by itself since: %s)', (att) => {
  const store = openStore()
  // With `att` false the D-day does not come by itself, so it is put on both days by hand. The
  // second run turns `att` on afterwards.
  store.addDDay(today, { ...exam, att: false })
  const { id } = store.getState().data.prefs.ddays[0]!
  for (const day of [X, there]) store.applyDDay(id, day)
  if (att) store.editLibraryDDay(id, { att })
  const seen = [() => store.redate(X, there), () => store.undo(), () => store.redo(), () => store.undo()].map(
    (step) => {
      step()
      look(store)
      return [X, there].map((day) => ddaysOn(store, day).length)
    },
  )
  // The counts are for `X` and `there`. The moved page brings its D-day to a day that has the same
  // one, and there must be one, not two. Undo gives each day its own back.
  const moved = [0, 1]
  const back = [1, 1]
  expect(seen).toEqual([moved, back, moved, back])
})
