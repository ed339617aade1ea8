/*
 * Runs edits of pads through a loaded store and checks the stored records, the tasks of the day
 * and the undo history. The tests start from one planner with a single pad, which `withPad`
 * builds, and some add tasks, ink or a page layout first. Refusals are told by their return
 * values, and the stored data is then read again to see that nothing was lost. The two directions
 * between pads and tasks take up the larger part, with the cases where a month, a day or a page
 * has no room.
 */
import { expect, test } from 'vitest'
import { layoutFromPlan } from '../../core/page-plan/page-plan.ts'
import { templatePlan } from '../../core/page-plan/templates.ts'
import { taskPadId } from '../../core/base/ids.ts'
import { stripTaskBullet } from '../../core/pads/to-tasks.ts'
import { inkNamespaceOf } from '../../core/inserts/attachments.ts'
import { listPads, type PadLoc } from '../../core/pads/records.ts'
import { extRecord, extSet, NAMESPACE_BYTES } from '../../core/records/ext-bag.ts'
import type { PlannerDraft } from '../../core/records/types.ts'
import { undoLabel } from '../history/labels.ts'
import { bookId, loadedStore, plannerWith } from '../testing.ts'

const book = bookId(1)
const day = '2026-03-04'
const ns = 'pad-2026-03'
const id = bookId(77)
const loc: PadLoc = { at: `d:${day}`, on: 'page', pg: 'd', x: 10, y: 20 }

/**
 * `more` runs on the same draft after the pad is written, so a test can fill the planner further
 * before the store loads it. None of this is an undo step.
 */
async function withPad(text = '', more: (data: PlannerDraft) => void = () => {}) {
  const { store } = await loadedStore([
    plannerWith('', (data) => {
      // `later` stands for members that this code does not know, one inside `loc` and one beside
      // it, with different values so that they can't be mistaken for each other.
      extSet(data, ns, id, { loc: { ...loc, later: 1 }, sz: 's', look: 'base/cat', text, t: 'then', later: 2 })
      more(data)
    }),
  ])
  // Functions and not values, because the state is replaced by an edit and a test has to read it
  // afresh afterwards.
  const pad = () => extRecord(store.getState().data, ns, id)
  const tasks = () => store.getState().day(day).tasks
  return { store, pads: store.pads, pad, tasks }
}

test('members of a later version survive every edit', async () => {
  const { pads, pad } = await withPad()
  // The location passed here has no `later`, so the 1 that is expected below survives only if the
  // move merges into the stored location instead of replacing it.
  pads.move(book, ns, id, { ...loc, x: 50 }, 3)
  pads.change(book, ns, id, { fold: true })
  pads.align(book, ns, id, 'c')
  pads.textSize(book, ns, id, 'xl')
  pads.endWriting(book, { ns, id, last: {}, text: 'a' })
  expect(pad()).toMatchObject({ loc: { x: 50, later: 1 }, z: 3, fold: true, al: 'c', tsz: 'xl', text: 'a', later: 2 })
})

test('what is refused, or changes nothing, leaves no step', async () => {
  const { store, pads } = await withPad()
  // Writes a record and then answers true. Had a refused call kept that write, there would be a
  // step to undo at the end.
  const writesFirst = (data: PlannerDraft) => (extSet(data, 'ins-2026-03', 'page', {}), true)
  // The calls run in this order on one store. The pad has neither `al` nor `tsz`, so 'l' and 'm'
  // are answered as no change, which shows that they count as the defaults.
  expect([
    pads.create(bookId(2), { loc }),
    pads.create(book, { loc, id, before: writesFirst }),
    pads.create(book, { loc, before: () => false }),
    pads.move(book, ns, 'gone', loc, 1, writesFirst),
    pads.pin(book, ns, id, 'pin'),
    pads.align(book, ns, id, 'l'),
    pads.textSize(book, ns, id, 'm'),
    pads.endWriting(book, { ns, id, last: {}, text: '' }),
  ]).toEqual([
    ...['notOpen', 'exists', 'notOpen'].map((refused) => ({ ok: false, refused })),
    false,
    false,
    false,
    false,
    'unchanged',
  ])
  expect(store.getState().canUndo).toBe(false)
})

// The text of the pad 'big' alone has as many characters as a namespace may have bytes, so the
// month is over its limit from the start.
test('a full month takes no new pad and keeps the task, but words of a deleted pad are kept even there', async () => {
  const { store, pads, tasks } = await withPad('', (data) =>
    extSet(data, ns, 'big', { text: 'x'.repeat(NAMESPACE_BYTES) }),
  )
  store.addTaskToDay(day, 'milk')
  expect(pads.create(book, { loc })).toEqual({ ok: false, refused: 'monthFull' })
  expect(pads.fromTask(book, day, tasks()[0]!.id)).toEqual({ refused: 'monthFull' })
  expect(tasks()).toHaveLength(1)

  // Removing the small pad does not make room, as 'big' is still there. The words are written all
  // the same, as a new pad under `newId` with the place and look from `last`.
  pads.remove(book, ns, id)
  expect(pads.endWriting(book, { ns, id, last: { loc, look: 'base/cat' }, text: 'words' }, { newId: 'N' })).toBe('kept')
  expect(extRecord(store.getState().data, ns, 'N')).toMatchObject({ loc, look: 'base/cat', text: 'words' })
})

test('lines become tasks in one step that takes the pad and its ink along, and never twice', async () => {
  const ink = inkNamespaceOf(`p:${id}`)
  // Four lines, of which the empty one is dropped. '-x' keeps its dash because no space follows
  // it.
  const text = '- milk\n\n2) eggs\n-x'
  const { store, pads, pad, tasks } = await withPad(text, (data) =>
    extSet(data, ink, 'stroke', { loc: { at: `p:${id}`, x: 0, y: 0 }, st: 'AA', z: 0 }),
  )
  const before = pad()!
  expect(pads.toTasks(book, ns, id, '2026-02-01')).toEqual({ disabled: 'outside' })
  expect(pads.toTasks(book, ns, id, day)).toMatchObject({ ask: true, notice: { key: 'toTasksDone', n: 3 } })
  expect(tasks().map((task) => task.text)).toEqual(['milk', 'eggs', '-x'])
  expect([pad(), extRecord(store.getState().data, ink, 'stroke')]).toEqual([null, null])

  // Puts the pad back while its tasks are still on the day. The second run then adds no task but
  // still reports 3 lines, and the pad goes again.
  store.stepEdit(undoLabel('edit'), (data) => extSet(data, ns, id, before))
  expect(pads.toTasks(book, ns, id, day)).toMatchObject({ tasks: [], notice: { n: 3 } })
  // Three steps to take back: the second run, the pad put back, and the first run.
  for (let step = 0; step < 3; step++) store.undo()
  expect([pad(), tasks()]).toEqual([before, []])

  // With the tasks undone, the same pad can be turned again, this time with its lines joined into
  // one task.
  pads.toTasks(book, ns, id, day, { choice: 'one' })
  expect(tasks().map((task) => task.text)).toEqual(['milk · eggs · -x'])
})

test('the number of a list goes, and a date stays', () => {
  // What follows the number of the list may itself start with a number, such as an amount or a
  // time, and that one must stay.
  const numbered = ['1. milk', '2) 6 eggs', '3. 10:30 dentist', '4. 9시 회의', '5. 200 g flour']
  expect(numbered.map(stripTaskBullet)).toEqual(['milk', '6 eggs', '10:30 dentist', '9시 회의', '200 g flour'])
  // Here '1.' and the number behind it can be read together as a month and a day, so the line is
  // left whole.
  const dated = ['1. 14 Mina', '1. 20. Jun', '1. 20일 준']
  expect(dated.map(stripTaskBullet)).toEqual(dated)
})

test('lines become tasks that stand together, below a gap that is too small for them', async () => {
  const { store, pads, tasks } = await withPad('milk\neggs')
  // Fills rows 0 to 3. Deleting the second task then frees row 1 only, and two lines need two rows
  // in succession, so they go to 4 and 5.
  for (let row = 0; row < 4; row++) store.addTaskToDay(day, `task ${row}`)
  store.deleteTasks(day, [tasks()[1]!.id])
  pads.toTasks(book, ns, id, day)
  expect(tasks().map(({ text, row }) => `${text} ${row}`)).toEqual([
    'task 0 0',
    'task 2 2',
    'task 3 3',
    'milk 4',
    'eggs 5',
  ])
})

test('lines that find no row stay in the pad', async () => {
  const { store, pads, pad } = await withPad('- milk\n\n2) eggs\n-x')
  // Fourteen tasks leave room for one more, which 'milk' takes. The lines left over keep their
  // list marks in the pad.
  for (let row = 0; row < 14; row++) store.addTaskToDay(day, `task ${row}`)
  expect(pads.toTasks(book, ns, id, day)).toMatchObject({ notice: { key: 'toTasksPartial', n: 1 } })
  expect(pad()?.text).toBe('2) eggs\n-x')
})

test('lines stay in the pad where no page would show them as tasks', async () => {
  // The layout's namespaces are laid beside that of the pad, which has to be there still when the
  // lines are refused.
  const { ext } = layoutFromPlan(templatePlan('ledger'), { ids: ['A'], now: '2026-03-01T00:00:00Z' })
  const { pads, pad, tasks } = await withPad('milk', (data) => Object.assign(data.ext, ext))
  expect(pads.toTasks(book, ns, id, day)).toEqual({ disabled: 'noPage' })
  expect([pad()?.text, tasks()]).toEqual(['milk', []])
})

test('a task becomes a pad beside its day, with its details', async () => {
  const { store, pads, tasks } = await withPad()
  store.addTaskToDay(day, 'milk')
  const task = tasks()[0]!.id
  store.setDetail(day, task, 'two')
  pads.fromTask(book, day, task, { last: { look: 'base/sky' } })
  expect(tasks()).toEqual([])
  // The pad's id is derived from that of the task, so it can be found without an id being
  // returned. The details follow the task's text on a line of their own.
  expect(listPads(store.getState().data).find((pad) => pad.id === taskPadId(task))?.item).toMatchObject({
    loc: { at: `d:${day}`, on: 'desk', side: 'l', dx: 30, dy: 500 },
    look: 'base/sky',
    text: 'milk\ntwo',
  })
})

test('a drag that ends where it began leaves undo and redo as they were', async () => {
  const { store, pads, pad } = await withPad()
  pads.change(book, ns, id, { sz: 'l' })
  pads.change(book, ns, id, { fold: true })
  // Leaves one step to undo and one to redo, so a change to either side of the history would show.
  store.undo()
  // Two moves in one group, away to x 300 and back again. Together they change nothing, so the
  // group must neither add a step nor drop the one that can be redone.
  store.inHistoryGroup(null, () => [{ ...loc, x: 300 }, loc].map((place) => pads.move(book, ns, id, place)))
  expect(store.redo()).toBe(true)
  // The elements are evaluated from left to right: two undos succeed, the third finds nothing, and
  // only then is the size read.
  expect([store.undo(), store.undo(), store.undo(), pad()?.sz]).toEqual([true, true, false, 's'])
})
