/*
 * Drives a store through long runs of pseudo-random edits and checks that nothing written gets
 * lost. A single number source picks the steps and their arguments, so the seed named in a failed
 * check can be given back as SEED to repeat the draws. The tests compare the store's own state,
 * turned into text, with what the test folder holds after switches, failed saves or a sudden
 * leave, or with what undo and redo give back.
 */
import { expect, test } from 'vitest'
import { libraryToText } from '../core/records/library.ts'
import { bookToText, parseBookText } from '../core/records/planner.ts'
import type { Mark, PlannerData } from '../core/records/types.ts'
import { standardClock } from '../core/timetable/clock.ts'
import { startStroke } from '../core/timetable/strokes.ts'
import { bookId, loadedStore, plannerWith, settle } from './testing.ts'

const DAYS = ['2026-03-02', '2026-03-03', '2026-03-04', '2026-03-05']

/** Whole numbers below a limit; the same for the same seed. */
function numbers(seed: number): (limit: number) => number {
  // A seed of 0 would keep the state at 0 and make every pick 0. Seed 1 gives 48271 first, so a
  // limit of 4 picks 3, the last of `DAYS`.
  let state = seed
  return (limit) => {
    // The product of a state below the modulus stays under 2^53, so the remainder is exact.
    state = (state * 48_271) % 2_147_483_647
    return state % limit
  }
}

type Store = Awaited<ReturnType<typeof loadedStore>>['store']

/** One thing that a person does with the open planner. */
function edit(store: Store, pick: (limit: number) => number, text: string): void {
  const day = DAYS[pick(DAYS.length)]!
  const { tasks, ddays } = store.getState().day(day)
  // The limit is at least 1 because a remainder by 0 is NaN. A day without tasks still uses up one
  // number and gives an empty id.
  const task = tasks[pick(Math.max(1, tasks.length))]?.id ?? ''
  // Closures, so that only the chosen edit runs and draws its own numbers, after those for day,
  // task and edit. Adding or moving an entry changes what a known seed does.
  const edits = [
    () => store.setTaskText(day, store.addTask(day, pick(8), pick(7)), text),
    () => store.setTaskText(day, task, text),
    () => store.setMark(day, task, pick(5) as Mark),
    () => store.postpone(day, task),
    () => store.setStrike(day, task, pick(2) === 0),
    () => store.setProgress(day, task, pick(11) * 10),
    () => store.clearProgress(day, task),
    () => store.setDetail(day, task, text),
    () => store.setCategory(day, task, pick(7)),
    () => store.deleteTask(day, task),
    () => store.cleanupTasks(day),
    () => store.addTask(day, pick(8)),
    () => store.setTaskTime(day, task, '9-10:30'),
    () => store.setComment(day, text),
    () => store.setMemo(day, pick(4), text),
    () => store.setDayOff(day, pick(2) === 0),
    () => store.pasteNote(day, [pick(144), pick(144)], text),
    () => store.addDDay(day, { title: text, date: '2026-05-01' }),
    () => store.removeDDay(ddays[0]?.id ?? '', day),
    () => store.editPen(pick(7), { hex: 'ABCDEF' }, 'forward'),
    () => store.addCategory(text),
    () => store.removeCategory(pick(7)),
    () => store.setMottoText(text),
    () => store.createRepeat(day, task, { freq: 'weekly', on: [1, 3], start: day }, DAYS, DAYS[0]!),
    () => store.deleteOccurrence(day, task, pick(2) === 0, DAYS[0]!),
    () => store.strikeOccurrence(day, task, pick(2) ? 'all' : 'day', DAYS[0]!),
    () => store.answerOccurrenceEdit(day, task, pick(2) ? 'all' : 'day', DAYS[0]!, DAYS),
    () => store.stepTask(day, task, pick(2) === 0, 'wrap', pick(2) === 0),
    () => store.removeEmptyTaskRow(day, pick(8), 'wrap'),
    () => store.carryTo(day, task, DAYS[pick(DAYS.length)]!),
    () => store.duplicateTask(day, task),
    () => store.redate(day, DAYS[pick(DAYS.length)]!),
    () => store.skipDay(day),
    () => store.restoreDay(day),
    () => store.swapPage(day, ['daily', 'tasks', 'tlog', 'diary'][pick(4)]!),
    () => store.placeMarker(day, startStroke({ word: 'meal', pen: 0, marker: 'sleep' }, standardClock, [], pick(144))),
    () => store.setSlots(day, Array<number>(144).fill(pick(6))),
    () => store.copyPreviousDDays(day),
    () => store.editPrefs((prefs) => void (prefs.lastKind = pick(2) ? 'daily' : 'weekly')),
  ]
  edits[pick(edits.length)]!()
}

/**
 * The 1 is added only to the clock's part, which gives 1 to 1000000; SEED is taken as it stands.
 */
const seedOf = () => Number(process.env.SEED ?? (Date.now() % 1_000_000) + 1)

test('whatever is written while planners are switched and saves fail ends up in the file of its own planner', async () => {
  const seed = seedOf()
  const pick = numbers(seed)
  const { folder, clock, store } = await loadedStore([1, 2, 3].map((n) => plannerWith(`planner ${n}`)))
  const last = new Map<string, PlannerData>()
  // Keeps the newest data of each planner under its id. An entry stops changing once another
  // planner is open, and is then what that planner's file must hold.
  const note = () => {
    const { dataOf, data } = store.getState()
    if (dataOf !== null) last.set(dataOf, data)
  }
  note()
  store.subscribe(note)
  const running: Promise<unknown>[] = []
  for (let step = 0; step < 600; step++) {
    // 0 to 7 are switches, faults, time and history; the other 12 of 20 are edits, about 360 in
    // 600 steps. Switches are not awaited, so edits also land while one is under way.
    const what = pick(20)
    if (what === 0) running.push(store.activate(bookId(1 + pick(3))))
    else if (what === 1)
      running.push(
        store.editBook(bookId(1 + pick(3)), (data) => void (data.prefs.defaultTheme = pick(9))).catch(() => null),
      )
    else if (what === 2) folder.broken[pick(2) ? 'add' : 'delete'](bookId(1 + pick(3)))
    else if (what === 3) folder.close()
    else if (what === 4) folder.open()
    else if (what === 5) await clock.pass(pick(900))
    else if (what === 6) store.undo()
    else if (what === 7) store.redo()
    else edit(store, pick, `text ${step}`)
  }
  // The faults end before the last save, which has to succeed for the files to be compared. A
  // switch that was rejected earlier does not fail the test.
  folder.open()
  folder.broken.clear()
  await Promise.allSettled(running)
  expect(await store.saveNow(), `seed ${seed}`).toBe(true)
  await settle()
  for (const [id, data] of last) {
    // Edits of other planners change them while they are closed.
    const theme =
      store.getState().dataOf === id
        ? data.prefs.defaultTheme
        : folder.planner(Number(id.slice(-1)))!.prefs.defaultTheme
    // Only the theme of a closed planner is taken from its file; everything else must match the
    // last data seen.
    const expected = bookToText({ ...data, prefs: { ...data.prefs, defaultTheme: theme } })
    expect(folder.files.get(id), `seed ${seed}, planner ${id}`).toBe(expected)
  }
})

test('at whatever moment the window goes away, the next one shows the last word', async () => {
  const seed = seedOf()
  const pick = numbers(seed)
  for (let round = 0; round < 60; round++) {
    const { folder, clock, store } = await loadedStore([plannerWith('one'), plannerWith('two')])
    // Counts down from 0 to 29, so a round has 1 to 30 steps.
    for (let step = pick(30); step >= 0; step--) {
      const what = pick(8)
      if (what === 0) await clock.pass(pick(900))
      else if (what === 1) folder[pick(2) ? 'close' : 'open']()
      else if (what === 2) void store.saveNow()
      else if (what === 3) void store.activate(bookId(1 + pick(2)))
      else edit(store, pick, `text ${step}`)
      // Half of the steps let started saves and switches move on; the others follow in the same
      // turn.
      if (pick(2)) await new Promise((resolve) => setTimeout(resolve))
    }
    // Read right before leaving with no await between, so nothing can change in the meantime. The
    // folder may still be closed here, and a save or switch may be unfinished.
    const { data, dataOf, library } = store.getState()
    store.saveWithoutWaiting()
    await folder.leave()
    expect(folder.files.get(dataOf!), `seed ${seed}, round ${round}`).toBe(bookToText(data))
    expect(folder.files.get('library'), `seed ${seed}, round ${round}`).toBe(libraryToText(library))
  }
})

test('undo takes every edit back and redo brings it again, while other devices go on writing', async () => {
  const seed = seedOf()
  const pick = numbers(seed)
  for (let round = 0; round < 20; round++) {
    const { store } = await loadedStore([plannerWith('one')])
    const remote: string[] = []
    const outside = () => {
      const text = `remote ${remote.length}`
      remote.push(text)
      const day = DAYS[pick(DAYS.length)]!
      store.applyLinked((data) => {
        const record = data.days[day]
        // Only what nobody edits here, so that both sides can be told apart.
        if (record) record.memoTags[0] = text
        else data.weeks[day] = { goal: text, review: '', stars: 0 }
      })
    }
    // About four of five steps are edits, the rest writes from outside.
    for (let step = 0; step < 30; step++)
      if (pick(5)) edit(store, pick, `text ${step}`)
      else outside()
    const written = bookToText(store.getState().data)
    // Text that is read and written again must stay the same, letter for letter.
    expect(bookToText(parseBookText(written)), `seed ${seed}, round ${round}`).toBe(written)
    let undone = 0
    while (store.undo()) undone++
    const left = store.getState().data
    expect(
      Object.values(left.days).flatMap((day) => day.tasks),
      `seed ${seed}, round ${round}`,
    ).toEqual([])
    expect(left.prefs.mottoText, `seed ${seed}, round ${round}`).toBe('one')
    // Redoes exactly as many steps as were undone. `written` also holds the outside texts, so they
    // have to outlast both directions.
    while (undone--) expect(store.redo(), `seed ${seed}, round ${round}`).toBe(true)
    expect(tidy(bookToText(store.getState().data)), `seed ${seed}, round ${round}`).toEqual(tidy(written))
  }
})

/** Settings that undo wrote as switched off say the same as none. */
function tidy(text: string): unknown {
  // A reviver that returns undefined drops the key: `{"pr":-1,"cx":true}` becomes `{"cx":true}`.
  return JSON.parse(text, (key, value: unknown) =>
    (key === 'pr' && value === -1) || (key === 'cx' && value === false) || (key === 'fit' && value === 'auto')
      ? undefined
      : value,
  )
}
