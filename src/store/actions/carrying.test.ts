/*
 * Checks what becomes of the copy that a marked task leaves on the next day when the mark is
 * undone or changed. The first case runs without a late pull, where an untouched copy goes at once
 * and one that was worked on stays. The others install a pull whose promise the test settles
 * itself, so the state before and after the arrival can be compared. For the withdrawal to wait, a
 * live change has to come in first, as a copy known to this window alone would be taken back
 * immediately.
 */
import { expect, test } from 'vitest'
import { mergeTexts } from '../../core/joint-text/merge-texts.ts'
import { mergeWords } from '../../core/joint-text/merge-words.ts'
import { joinTextsBy } from '../../core/merge/planner.ts'
import { emptyDay } from '../../core/records/day.ts'
import { undoLabel } from '../history/labels.ts'
import { loadedStore, plannerWith, settle } from '../testing.ts'

// As on a device in a group.
joinTextsBy({ long: mergeTexts, line: mergeWords })

const MONDAY = '2026-03-02'
const TUESDAY = '2026-03-03'
const TASK = 'B0000000-0000-4000-8000-000000000001'

async function storeWithTask() {
  const planner = plannerWith('하나', (data) => {
    data.days[MONDAY] = { ...emptyDay(), tasks: [{ id: TASK, text: '우표', mark: 0, row: 0 }] }
  })
  return loadedStore([planner])
}
const texts = (store: Awaited<ReturnType<typeof storeWithTask>>['store'], day: string) =>
  store
    .getState()
    .day(day)
    .tasks.map((task) => task.text)

type Work = (store: Awaited<ReturnType<typeof storeWithTask>>['store'], copy: string) => unknown
/**
 * The second row leaves the text as it was, which shows that a change other than to the words also
 * keeps the copy.
 */
const work: [what: string, work: Work, text: string][] = [
  ['changed', (store, copy) => store.setTaskText(TUESDAY, copy, '우표 두 장'), '우표 두 장'],
  ['given a time', (store, copy) => store.setTaskTime(TUESDAY, copy, { s: 540, e: 600 }), '우표'],
]
test.each(work)('undoing a mark takes the carried copy back, unless that was %s', async (_, workOn, text) => {
  const { store } = await storeWithTask()
  expect(store.setMark(MONDAY, TASK, 4)).toMatchObject({ carried: true, pending: [] })
  // The untouched copy goes with the mark, and redo brings it back for the work that follows.
  store.undo()
  expect(texts(store, TUESDAY)).toEqual([])
  store.redo()
  const copy = store.getState().day(TUESDAY).tasks[0]!
  // An unrelated step on top of the mark, so that the undo by label has to reach beneath it. The
  // theme must still be 2 at the end.
  store.stepEdit(undoLabel('edit'), (data) => void (data.prefs.defaultTheme = 2))
  workOn(store, copy.id)
  expect(store.undo([undoLabel('mark')])).toBe(true)
  expect(store.getState().day(MONDAY).tasks[0]!.mark).toBe(0)
  expect(texts(store, TUESDAY)).toEqual([text])
  expect(store.getState().data.prefs.defaultTheme).toBe(2)
})

test('a copy that other devices know is withdrawn after their changes have arrived, inside the step that asked', async () => {
  const { store } = await storeWithTask()
  store.setMark(MONDAY, TASK, 4)
  const data = store.getState().data
  // Gives Tuesday a new object with the same tasks, as arriving data would. The copy then no
  // longer counts as this window's own; otherwise the pending list below would be empty.
  store.syncApplyLive((planner) => ({ ...planner, days: { ...planner.days, [TUESDAY]: { ...data.days[TUESDAY]! } } }))
  let arrive = (_worked: boolean) => {}
  store.setLatePull(() => new Promise((resolve) => (arrive = resolve)))
  expect(store.setMark(MONDAY, TASK, 1).pending).toHaveLength(1)
  expect([texts(store, TUESDAY), store.pendingWithdrawals()]).toEqual([['우표'], 1])
  arrive(true)
  await settle()
  expect([texts(store, TUESDAY), store.pendingWithdrawals()]).toEqual([[], 0])
  // One undo brings the copy back, and the label left is that of the first mark. The late
  // withdrawal has thus joined the second mark's step and added none of its own.
  store.undo()
  expect([texts(store, TUESDAY), store.getState().undoLabel]).toEqual([['우표'], '체크 표시'])
})

test('a copy stays when nothing arrived, or when it was edited meanwhile', async () => {
  // In the first run the pull never answers and its time runs out. In the second it succeeds, but
  // the edit has already cancelled the withdrawal.
  for (const [worked, edit] of [
    [false, false],
    [true, true],
  ]) {
    const { clock, store } = await storeWithTask()
    store.setMark(MONDAY, TASK, 4)
    const copy = store.getState().day(TUESDAY).tasks[0]!
    store.syncApplyLive((planner) => ({
      ...planner,
      days: { ...planner.days, [TUESDAY]: { ...planner.days[TUESDAY]! } },
    }))
    let arrive = () => {}
    store.setLatePull(() => new Promise((resolve) => (arrive = () => resolve(true))))
    store.setMark(MONDAY, TASK, 1)
    if (edit) store.setTaskText(TUESDAY, copy.id, '우표!')
    if (worked) arrive()
    // Exactly the 10,000 ms that a pull is given, after which it counts as failed.
    await clock.pass(10_000)
    expect(texts(store, TUESDAY)).toEqual([edit ? '우표!' : '우표'])
  }
})
