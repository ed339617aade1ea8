/*
 * Checks that a task shared between planners behaves as one task through edits, moves, deletion,
 * undo and redo. Most tests build an open planner and others in a folder, share the task through
 * the engine, change something, and compare the texts and marks in all of them. The engine works
 * asynchronously, so results are read after it has come to rest. The edit state is shared by the
 * whole module and the engine sits in one variable, so both are cleared after each test.
 */
import { afterEach, expect, test } from 'vitest'
import { layoutFromPlan } from '../../../core/page-plan/page-plan.ts'
import { templatePlan } from '../../../core/page-plan/templates.ts'
import type { DayKey, PlannerDraft } from '../../../core/records/types.ts'
import { listPads } from '../../../core/pads/records.ts'
import { emptyDay } from '../../../core/records/day.ts'
import type { PlannerStore } from '../../../store/planner-store.ts'
import { bookId, loadedStore, plannerWith, settle } from '../../../store/testing.ts'
import { beginEdit, editStore } from '../../../ui/state/editing.ts'
import { createSharedTaskEngine } from './engine.ts'
import { type SharedTaskEngine, sharedOthersStore } from './running.ts'

const DAY: DayKey = '2026-03-02'
const ID = 'B0000000-0000-4000-8000-000000000001'
/**
 * Set anew by `start`. The helpers and tables below read it when they are called, not when they
 * are defined, so they find the engine of the running test.
 */
let engine: SharedTaskEngine

/**
 * Returns an edit for a planner's draft. The same id is used wherever it is applied, which lets a
 * test place a different task under the id of the shared one.
 */
const withTask = (text: string) => (data: PlannerDraft) => {
  data.days[DAY] = { ...emptyDay(), tasks: [{ id: ID, text, mark: 0, row: 0 }] } as PlannerDraft['days'][string]
}

/** Three planners; the first is open and holds the task. */
async function start(others: readonly ((data: PlannerDraft) => void)[] = [() => {}, () => {}]) {
  // Planners are counted from 1: the open one is 1, the first of `others` is 2.
  const { store, folder } = await loadedStore([
    plannerWith('하나', withTask('장보기')),
    ...others.map((edit, n) => plannerWith(`다른 ${n}`, edit)),
  ])
  engine = createSharedTaskEngine(store)
  await engine.idle()
  // Texts and marks of planners 1 to 3, as in "장보기 0". A fourth planner is not included.
  const tasksOf = async () => {
    // What an undo does elsewhere starts a moment later.
    await settle()
    // The order matters: asked before the delayed work has begun, the engine could already call
    // itself idle.
    await engine.idle()
    // The open planner is read from its store and the others from the folder. A missing planner or
    // day gives an empty list, so this cannot tell a removed day from an empty one.
    return [store.getState().data, folder.planner(2), folder.planner(3)].map(
      (data) => data?.days[DAY]?.tasks.map(({ text, mark }) => `${text} ${mark}`) ?? [],
    )
  }
  return { store, folder, tasksOf }
}

// An edit left open would hold back the sharing in the next test.
afterEach(() => {
  editStore.setState({ key: null })
  engine.dispose()
})

test('a task written into other planners stays one task, and leaves them as it came', async () => {
  const { store, tasksOf } = await start()
  // The first list names planners that get the task, the second those that lose it.
  expect(await engine.applyShare(DAY, ID, [bookId(2), bookId(3)], [])).toBe(true)
  expect(await tasksOf()).toEqual([['장보기 0'], ['장보기 0'], ['장보기 0']])
  expect(sharedOthersStore.getState().names[`${DAY}|${ID}`]).toEqual(['플래너 2', '플래너 3'])

  // While it is being written, the others wait.
  beginEdit(`t|${DAY}|${ID}`)
  // The edit key names this very task, so the new text stays in the open planner until the key is
  // cleared.
  store.setTaskText(DAY, ID, '장보기, 우유')
  expect(await tasksOf()).toEqual([['장보기, 우유 0'], ['장보기 0'], ['장보기 0']])
  editStore.setState({ key: null })
  expect(await tasksOf()).toEqual([['장보기, 우유 0'], ['장보기, 우유 0'], ['장보기, 우유 0']])

  store.setMark(DAY, ID, 1)
  expect(await tasksOf()).toEqual([['장보기, 우유 1'], ['장보기, 우유 1'], ['장보기, 우유 1']])

  // Planner 3 alone is taken out; the copy in planner 2 stays as it is.
  await engine.applyShare(DAY, ID, [], [bookId(3)])
  expect(await tasksOf()).toEqual([['장보기, 우유 1'], ['장보기, 우유 1'], []])
  store.undo()
  // The copy returns with the present text and mark, not with those it had when it was first
  // shared.
  expect((await tasksOf())[2]).toEqual(['장보기, 우유 1'])
})

test.each([false, true])(
  'deleting everywhere is one step, which undo takes back everywhere (as a pad: %s)',
  async (pad) => {
    const { store, tasksOf } = await start()
    const pads = () => listPads(store.getState().data).length
    await engine.applyShare(DAY, ID, [bookId(2)], [])
    const { names } = sharedOthersStore.getState()
    // The pad is made by a callback inside the deletion, so that both belong to one undo step.
    await engine.deleteEverywhere(DAY, ID, pad ? () => store.pads.fromTask(bookId(1), DAY, ID) : undefined)
    expect([await tasksOf(), pads()]).toEqual([[[], [], []], pad ? 1 : 0])
    store.undo()
    // A single undo brings back both tasks and removes the pad again. Planner 3 never held the
    // task and stays empty.
    expect([await tasksOf(), pads()]).toEqual([[['장보기 0'], ['장보기 0'], []], 0])
    expect(sharedOthersStore.getState().names).toEqual(names)
    store.redo()
    expect(await tasksOf()).toEqual([[], [], []])
  },
)

test('a task that is moved on stays one task on the next day, and leaves both days when sharing it is undone', async () => {
  const { store, folder } = await start()
  const next = async () => {
    await settle()
    await engine.idle()
    return [store.getState().data, folder.planner(2)].map((data) => data?.days['2026-03-03']?.tasks)
  }
  // Marked before it is shared, so the task already has its continuation on the next day when
  // planner 2 joins.
  store.setMark(DAY, ID, 4)
  await engine.applyShare(DAY, ID, [bookId(2)], [])
  const [here, there] = await next()
  // The continuation starts with mark 0 and keeps the first text in `st`.
  expect(here).toMatchObject([{ text: '장보기', mark: 0, st: '장보기', sv: 1 }])
  // The copy on the next day has the id of the one in the open planner, which makes them one task
  // there too.
  expect(there).toMatchObject([{ id: here![0]!.id, st: '장보기', sv: 1 }])

  store.undo()
  // Undefined and not an empty list: undoing the sharing leaves no record of that day behind in
  // planner 2.
  expect((await next())[1]).toBeUndefined()
  store.redo()
  expect((await next())[1]).toMatchObject([{ text: '장보기' }])
})

/** What takes a shared task off its day in the open planner. Only who says so takes it out of the others. */
const waysOut: Record<string, (store: PlannerStore) => unknown> = {
  'is rubbed out': (store) => {
    beginEdit(`t|${DAY}|${ID}`)
    // Emptying the text and tidying the day are two calls, yet the test below undoes them with a
    // single step.
    store.setTaskText(DAY, ID, '')
    editStore.setState({ key: null })
    store.cleanupTasks(DAY)
  },
  'is rubbed out before another line is begun': (store) => {
    beginEdit(`t|${DAY}|${ID}`)
    store.setTaskText(DAY, ID, '')
    // The new line exists before the emptied one is tidied away, so for a moment both are on the
    // day.
    const next = store.addTask(DAY, 3)
    beginEdit(`t|${DAY}|${next}`)
    store.cleanupTasks(DAY, next)
    editStore.setState({ key: null })
    store.cleanupTasks(DAY)
  },
  'is deleted with others': (store) => store.deleteTasks(DAY, [ID]),
  'is taken out of this planner only': () => engine.removeHere(DAY, ID),
  'goes to another day': (store) => store.moveTasksToDay(DAY, [ID], '2026-03-05'),
  'goes to another day with its page': (store) => store.redate(DAY, '2026-03-05'),
  'goes on as its day is skipped': (store) => store.skipDay(DAY),
  'becomes a pad': (store) => store.pads.fromTask(bookId(1), DAY, ID),
  'begins to repeat': (store) => store.createRepeat(DAY, ID, { freq: 'weekly', on: [1], start: DAY }, [DAY], DAY),
}
test.each(Object.entries(waysOut))(
  'a task that %s stays in other planners, and comes back as one task',
  async (_, goOut) => {
    const { store, tasksOf } = await start()
    await engine.applyShare(DAY, ID, [bookId(2)], [])
    goOut(store)
    // Only planner 2 is looked at, since what remains in the open one differs from way to way.
    const [, there] = await tasksOf()
    expect(there).toEqual(['장보기 0'])
    store.undo()
    expect(await tasksOf()).toEqual([['장보기 0'], ['장보기 0'], []])
    expect(engine.isShared(DAY, ID)).toBe(true)
    store.redo()
    expect((await tasksOf())[1]).toEqual(['장보기 0'])
    // Back once more, to show that the link itself has returned and not just the words: the new
    // text has to reach planner 2.
    store.undo()
    store.setTaskText(DAY, ID, '우유')
    expect(await tasksOf()).toEqual([['우유 0'], ['우유 0'], []])
  },
)

// `typed` holds the successive texts of the line, `there` what planner 2 shows afterwards.
// Emptying the line and writing something unlike the old text cuts the link. "장보고" after "장보기"
// still counts as the same task, and so does a text replaced without being emptied first.
test.each<[what: string, typed: string[], there: string]>([
  ['another task on the emptied line', ['', '우', '우유'], '장보기'],
  ['the same without its slip', ['', '장보', '장보고'], '장보고'],
  ['the same and more', ['', '장보기, 우유'], '장보기, 우유'],
  ['other words over the old ones', ['우유'], '우유'],
])('whoever writes %s in one planner finds what they expect in the other', async (_, typed, there) => {
  const { store, tasksOf } = await start()
  await engine.applyShare(DAY, ID, [bookId(2)], [])
  beginEdit(`t|${DAY}|${ID}`)
  for (const text of typed) store.setTaskText(DAY, ID, text)
  editStore.setState({ key: null })
  expect(await tasksOf()).toEqual([[`${typed.at(-1)} 0`], [`${there} 0`], []])
  // Still shared exactly where the copy followed. In the first row "우유" stands here and "장보기"
  // there, so the answer must be false.
  expect(engine.isShared(DAY, ID)).toBe(there === typed.at(-1))
  // Every text typed is an undo step of its own: three for "", "우", "우유".
  for (let step = 0; step < typed.length; step++) store.undo()
  expect(await tasksOf()).toEqual([['장보기 0'], ['장보기 0'], []])
  expect(engine.isShared(DAY, ID)).toBe(true)
})

test('a task that took the line of a shared one is shared beside that', async () => {
  const { store, tasksOf } = await start()
  await engine.applyShare(DAY, ID, [bookId(2)], [])
  // Emptied and rewritten with another word, the line keeps its id but is no longer the shared
  // task.
  for (const text of ['', '우유']) store.setTaskText(DAY, ID, text)
  // False stands for a planner that is neither blocked nor a member. Planner 2 counts as such
  // although it still holds the old copy.
  expect((await engine.targets(DAY, ID)).map(({ member, blocked }) => blocked ?? member)).toEqual([false, false])
  await engine.applyShare(DAY, ID, [bookId(2), bookId(3)], [])
  // In planner 2 the new task is added below the old copy and does not overwrite it.
  expect(await tasksOf()).toEqual([['우유 0'], ['장보기 0', '우유 0'], ['우유 0']])
  store.undo()
  expect(await tasksOf()).toEqual([['우유 0'], ['장보기 0'], []])
  store.redo()
  expect(await tasksOf()).toEqual([['우유 0'], ['장보기 0', '우유 0'], ['우유 0']])
})

test('a copy with details of its own stays when sharing is undone', async () => {
  const { store, tasksOf } = await start()
  await engine.applyShare(DAY, ID, [bookId(2), bookId(3)], [])
  // Written straight into planner 2, so this copy now holds something that the open planner does
  // not have.
  await store.editBook(bookId(2), (data) => void (data.days[DAY]!.tasks[0]!.dt = '두 팩'))
  store.undo()
  // The untouched copy in planner 3 goes, the one with details stays.
  expect(await tasksOf()).toEqual([['장보기 0'], ['장보기 0'], []])
  store.redo()
  // Redo finds the kept copy in planner 2 and adds no second one.
  expect(await tasksOf()).toEqual([['장보기 0'], ['장보기 0'], ['장보기 0']])
})

type Tasks = PlannerDraft['days'][string]['tasks']
/**
 * Empties the list in place, as a draft has to be changed and not replaced.
 */
const away = (tasks: Tasks) => void tasks.splice(0)
const says = (text: string) => (tasks: Tasks) => void (tasks[0]!.text = text)
const share = () => engine.applyShare(DAY, ID, [bookId(2)], [])
const moveOn = (store: PlannerStore) => store.moveTasksToDay(DAY, [ID], '2026-03-05')
/**
 * Leaves the empty line on the day, as no tidying follows.
 */
const rubOut = (store: PlannerStore) => store.setTaskText(DAY, ID, '')

// `here` is the text in the open planner after undo, `there` the texts in planner 2 after undo. In
// the fourth row, undoing the move also takes in what was added to the copy meanwhile.
test.each<
  [
    what: string,
    step: (store: PlannerStore) => unknown,
    elsewhere: (tasks: Tasks) => void,
    here: string,
    there: string[],
  ]
>([
  ['it was shared, and left the other planner', share, away, '장보기', []],
  ['it was shared, and its line is empty there', share, says(''), '장보기', ['']],
  ['it was moved, and its line there has another task', moveOn, says('밧줄 사기'), '장보기', ['밧줄 사기']],
  ['it was moved, and more was written there', moveOn, says('장보기, 우유'), '장보기, 우유', ['장보기, 우유']],
  ['it was rubbed out, and its line there has another task', rubOut, says('밧줄 사기'), '장보기', ['밧줄 사기']],
])('undo and redo of a task whose copy changed since cost no words: %s', async (_, step, elsewhere, here, there) => {
  const { store, folder } = await start()
  // Where sharing is itself the step under test, it must not have happened before.
  if (step !== share) await share()
  await step(store)
  // The step has to reach planner 2 before its copy is changed; otherwise the change could come
  // first.
  await engine.idle()
  await store.editBook(bookId(2), (data) => elsewhere(data.days[DAY]!.tasks))
  const textsOf = async () => {
    await settle()
    await engine.idle()
    return [store.getState().data, folder.planner(2)!].map(
      (data) => data.days[DAY]?.tasks.map(({ text }) => text) ?? [],
    )
  }
  const before = await textsOf()
  // The second round shows that undo and redo leave nothing behind that alters the next pass.
  for (let round = 0; round < 2; round++) {
    store.undo()
    expect(await textsOf()).toEqual([[here], there])
    store.redo()
    expect(await textsOf()).toEqual(before)
  }
})

test('a copy that was edited in its own planner reaches the open one', async () => {
  const { store, tasksOf } = await start()
  await engine.applyShare(DAY, ID, [bookId(2), bookId(3)], [])
  await store.editBook(bookId(3), (data) => void (data.days[DAY]!.tasks[0]!.text = '우유'))
  // The change goes from planner 3 to the open one and on to planner 2.
  expect(await tasksOf()).toEqual([['우유 0'], ['우유 0'], ['우유 0']])
  // Both were edited: the open planner counts.
  store.setTaskText(DAY, ID, '빵')
  // No wait for the engine between the two edits, so it finds both sides changed. "빵" wins and "파"
  // is given up.
  await store.editBook(bookId(2), (data) => void (data.days[DAY]!.tasks[0]!.text = '파'))
  expect(await tasksOf()).toEqual([['빵 0'], ['빵 0'], ['빵 0']])
})

test('what cannot be done is said, and costs nothing', async () => {
  const { ext } = layoutFromPlan(templatePlan('ledger'), { ids: ['A'], now: '2026-03-01T00:00:00Z' })
  const budget = (data: PlannerDraft) => void Object.assign(data.ext, ext)
  // Planner 2 has a different task under the same id, planner 3 is empty, and planner 4 gets the
  // page plan of the ledger template.
  const { folder, tasksOf } = await start([withTask('다른 일'), () => {}, budget])
  const blocked = (await engine.targets(DAY, ID)).map((target) => target.blocked)
  expect(blocked).toEqual(['unlinked', undefined, 'noPage'])
  expect(await engine.applyShare(DAY, ID, [bookId(4)], [])).toBe(false)
  // The refusal comes before anything is written: not even an empty day is left in planner 4.
  expect(folder.planner(4)!.days[DAY]).toBeUndefined()
  // Makes planner 3 fail, which must be answered with false and not with an exception.
  folder.broken.add(bookId(3))
  expect(await engine.applyShare(DAY, ID, [bookId(3)], [])).toBe(false)
  folder.broken.clear()
  // Read after the fault is lifted, so a write that was merely put off would show up here.
  expect(await tasksOf()).toEqual([['장보기 0'], ['다른 일 0'], []])
})
