/*
 * Plays out single scenes in the store to pin down in which order things are taken back. Most
 * scenes start from `openPlanner`, do something older such as a tick, then something newer, and
 * check that undo meets the newer one first and redo restores both. Typing between two calls of
 * `setTypingScope` counts as one step. Notices work out of that order: `newestStep` gives a handle
 * right after an action, and `undoStep` takes back that action alone, whatever was written since,
 * or refuses and changes nothing.
 */
import { expect, test } from 'vitest'
import { stampOfDay } from '../../core/calendar/local-dates.ts'
import { listInsertPages } from '../../core/inserts/pages.ts'
import { storedDayLinks } from '../../core/links/day-links.ts'
import { bookId, loadedStore, plannerWith } from '../testing.ts'
import { bookToText } from '../../core/records/planner.ts'
import { weekDiaryDays } from '../../core/weekly/diary.ts'
import { taskEditKey } from '../edit-keys.ts'
import { undoLabel } from './labels.ts'
import type { PlannerStore } from '../planner-store.ts'

const book = bookId(1)
const day = '2026-03-02'

async function openPlanner() {
  const { store, clock } = await loadedStore([plannerWith('')])
  const ticked = store.addTask(day, 0)
  store.setTaskText(day, ticked, '장보기')
  // Left without words, so that a test can write its first ones. It also holds row 1, which later
  // makes row 2 the next free one.
  const written = store.addTask(day, 1)
  store.addNote(day, [6, 8])
  // Ends the run of typing from the set-up, so that what a test writes does not join it.
  store.setTypingScope(null)
  // Looks the task up anew at each call, as an edit replaces the records, and throws if the task
  // is gone.
  const mark = () =>
    store
      .getState()
      .day(day)
      .tasks.find(({ id }) => id === ticked)!.mark
  return { store, clock, ticked, written, mark }
}

/**
 * The third value is the task to write in; writers of other fields leave it out.
 */
type Write = (store: PlannerStore, text: string, task: string) => void
const insertOf = (store: PlannerStore) => listInsertPages(store.getState().data)[0]
const fields: [name: string, write: Write, read: (store: PlannerStore, task: string) => unknown][] = [
  [
    'task',
    (store, text, task) => store.setTaskText(day, task, text),
    (store, task) =>
      store
        .getState()
        .day(day)
        .tasks.find(({ id }) => id === task)?.text ?? '',
  ],
  ['comment', (store, text) => store.setComment(day, text), (store) => store.getState().day(day).comment],
  ['motto', (store, text) => store.setMottoText(text), (store) => store.getState().data.prefs.mottoText],
  [
    'weekly goal',
    (store, text) => store.editWeek(day, (week) => void (week.goal = text)),
    (store) => store.getState().week(day).goal,
  ],
  [
    'timetable note',
    (store, text) => store.updateNoteText(day, store.getState().day(day).notes[0]!.id, text),
    (store) => store.getState().day(day).notes[0]?.text,
  ],
  [
    'field of an inserted page',
    (store, text) => {
      // On the first letter there is no inserted page, so `page` is undefined and the write makes
      // one. Later letters name that page.
      store.inserts.writeField(
        book,
        { k: 'diary', at: `d:${day}`, pos: 'after', page: insertOf(store)?.id },
        'text',
        text,
      )
    },
    (store) => insertOf(store)?.item.text,
  ],
]

const textOf = (store: PlannerStore) => bookToText(store.getState().data)

test.each(fields)(
  'words of a %s go before the tick that was made earlier, and all comes back as it was',
  async (_, write, read) => {
    const { store, ticked, written, mark } = await openPlanner()
    // Ends up with four texts: opened, ticked, 'buy bread' and 'x'. Three undos and three redos
    // have to meet each of them exactly.
    const stages = [textOf(store)]
    const type = (text: string) => {
      store.setTypingScope('field')
      // Writes 'b', 'bu', 'buy' and so on, nine writes for 'buy bread', which must come to a
      // single step. The closed scope keeps the next word apart, although it uses the same scope
      // name.
      for (let end = 1; end <= text.length; end++) write(store, text.slice(0, end), written)
      store.setTypingScope(null)
      stages.push(textOf(store))
    }
    store.setMark(day, ticked, 1)
    stages.push(textOf(store))
    type('buy bread')
    type('x')
    expect([read(store, written), mark()]).toEqual(['x', 1])
    // The slice skips the newest text, which is the present state. The undo runs before the text
    // is read, as array members are evaluated in order.
    for (const stage of stages.toReversed().slice(1)) expect([store.undo(), textOf(store)]).toEqual([true, stage])
    for (const stage of stages.slice(1)) expect([store.redo(), textOf(store)]).toEqual([true, stage])
  },
)

test('a notice names the key that takes its step back until something else is done', async () => {
  const { store, ticked, mark } = await openPlanner()
  const told = () => store.getState().notices.map(({ message }) => message)
  // `said` is what the notice is cut down to once its key would take back something newer. Without
  // it the notice goes instead.
  const tick = (said?: string) => {
    store.setMark(day, ticked, 1)
    store.tellOfNewest(store.pushNotice({ level: 'info', message: 'Ticked. Press Ctrl+Z.' }), said)
  }
  tick('Ticked.')
  // A line that is only begun is no step to take back yet.
  const line = store.addTask(day, 3)
  // Scope and empty line alone leave the notice as it is; it is the first word that makes a newer
  // step.
  store.setTypingScope(taskEditKey(day, line))
  expect(told()).toEqual(['Ticked. Press Ctrl+Z.'])
  store.setTaskText(day, line, '우유')
  expect(told()).toEqual(['Ticked.'])
  store.undo()
  // The words are gone but the tick still stands, so the shortened notice stays. The next undo
  // takes the tick, and the notice with it.
  expect([mark(), told()]).toEqual([1, ['Ticked.']])
  store.undo()
  expect([mark(), told()]).toEqual([0, []])

  tick()
  store.setComment(day, '맑음')
  expect(told()).toEqual([])
  // Back to 0 first, as otherwise the tick that follows would change nothing and make no step.
  store.setMark(day, ticked, 0)
  tick('Ticked.')
  store.setDayOff(day, true)
  // Unlike written words, a day off on top of the tick removes even a notice that has short words.
  expect(told()).toEqual([])
})

test('a notice brings a task back with what was written in it since, and beside what was written on its line', async () => {
  const { store, ticked } = await openPlanner()
  const texts = (at = day) =>
    store
      .getState()
      .day(at)
      .tasks.filter(({ text }) => text)
      .map(({ row, text }) => `${row} ${text}`)
  store.deleteTask(day, ticked)
  const told = store.newestStep()
  store.setTaskText(day, store.addTask(day, 0), '우유')
  // The new task keeps row 0, and row 1 is held by the blank task that `texts` filters out, so the
  // old one lands in row 2.
  expect([store.undoStep(told), texts()]).toEqual([true, ['0 우유', '2 장보기']])
  store.redo()
  expect(texts()).toEqual(['0 우유'])

  const [milk, other] = [store.getState().day(day).tasks[0]!.id, '2026-03-03']
  store.moveTasksToDay(day, [milk], other)
  const moved = store.newestStep()
  store.setTaskText(other, milk, '우유와 빵')
  store.setTaskText(day, store.addTask(day, 0), '꽃')
  // The other way round than after a deletion: the task that moves back gets row 0 again with its
  // newer words, and the one written there meanwhile goes to row 2.
  expect([store.undoStep(moved), texts(), texts(other)]).toEqual([true, ['0 우유와 빵', '2 꽃'], []])
})

/**
 * Fills four rows in these cases: written in row 6 it covers 6 to 9, so the next free row is 10.
 */
const long = '아주 긴 할 일이라서 한 줄에 다 들어가지 않고 아랫줄로 넘어가고 또 그 아랫줄로도 넘어가는 할 일이에요'
type Line = [row: number, text: string]
/**
 * `gone` is the row of the task to delete, `since` is what is written afterwards, and `want` is
 * the day once the notice has been used. In the third case the long task needs four free rows
 * together; 7 and 10 are taken, so it goes to 11.
 */
const comesBack: [name: string, tasks: Line[], gone: number, since: Line, want: string[]][] = [
  [
    'on a line of its own below a long one',
    [
      [5, '예약'],
      [6, long],
    ],
    5,
    [5, '소금'],
    ['5 소금', `6 ${long}`, '10 예약'],
  ],
  ['below a long one that runs over its line', [[7, '예약']], 7, [6, long], [`6 ${long}`, '10 예약']],
  [
    'with all its lines',
    [
      [6, long],
      [10, '빵'],
    ],
    6,
    [7, '소금'],
    ['7 소금', '10 빵', `11 ${long}`],
  ],
  [
    'where it stood beside others',
    [
      [7, '예약'],
      [6, long],
    ],
    7,
    [12, '소금'],
    [`6 ${long}`, '7 예약', '12 소금'],
  ],
]
test.each(comesBack)('a notice brings a task back %s', async (_, tasks, gone, [row, text], want) => {
  const { store } = await loadedStore([plannerWith('')])
  const add = (at: number, words: string) => {
    const id = store.addTask(day, at)
    store.setTaskText(day, id, words)
    store.setTypingScope(null)
    return id
  }
  const ids = new Map(tasks.map(([at, words]) => [at, add(at, words)]))
  store.deleteTask(day, ids.get(gone)!)
  const told = store.newestStep()
  add(row, text)
  expect(store.undoStep(told)).toBe(true)
  const there = store.getState().day(day).tasks
  // Not sorted before the comparison, so the day itself has to hold its tasks by row, even where
  // they were added in another order.
  expect(there.map((task) => `${task.row} ${task.text}`)).toEqual(want)
})

test('a notice takes nothing back where that would cost words, or change nothing', async () => {
  const { store, written } = await openPlanner()
  store.setTaskText(day, written, '우유')
  const refused = (step: () => unknown, since: () => unknown) => {
    step()
    const told = store.newestStep()
    since()
    const { data } = store.getState()
    // Identity is checked, not equal content: a refused step must hand back the very same data.
    expect([store.undoStep(told), store.getState().data === data]).toEqual([false, true])
  }
  store.redate(day, '2026-03-05')
  // A function, because the copy does not exist until `carryTo` has run.
  const copy = () => store.getState().day('2026-03-06').tasks[0]!.id
  // Taking back the carry would remove the copy together with the words written in it since. As it
  // is refused, the copy is still there for the next case.
  refused(
    () => store.carryTo('2026-03-05', written, '2026-03-06'),
    () => store.setTaskText('2026-03-06', copy(), '우유와 빵'),
  )
  // The marked task is deleted, so there is no mark left to take back.
  refused(
    () => store.setMark('2026-03-06', copy(), 1),
    () => store.deleteTask('2026-03-06', copy()),
  )
})

test('a page that goes back by a notice joins what was written in its place since', async () => {
  const { store } = await openPlanner()
  const links = () =>
    [day, '2026-03-05'].map((each) => storedDayLinks(store.getState().data, each)?.map(({ u }) => u) ?? [])
  store.setDayLink(book, day, 'daily', 0, 'old')
  store.redate(day, '2026-03-05')
  const told = store.newestStep()
  store.setDayLink(book, day, 'daily', 0, 'new')
  // Both links end up on the old day, the newer one first, and the day that the page leaves is
  // empty. Redo parts them again.
  expect([store.undoStep(told), links()]).toEqual([true, [['new', 'old'], []]])
  store.redo()
  expect(links()).toEqual([['new'], ['old']])
})

test('whoever has gone on to a new line takes back the words before it, and the line stays', async () => {
  const { store, ticked, written, mark } = await openPlanner()
  store.setTaskText(day, written, '장보기')
  // The mark between the two texts keeps them apart as steps, so undo can stop at the first.
  store.setMark(day, ticked, 1)
  store.setTaskText(day, written, 'x')
  const next = store.addTask(day, 2)
  store.setTypingScope(taskEditKey(day, next))
  // One press passes over the blank line and takes back 'x', while the older mark is not touched.
  store.undo()
  const { tasks } = store.getState().day(day)
  const text = tasks.find(({ id }) => id === written)?.text
  expect([text, tasks.some(({ id }) => id === next), mark()]).toEqual(['장보기', true, 1])
})

test('whoever comes back from a line that was left blank takes back only the new words', async () => {
  const { store } = await openPlanner()
  const write = (text: string) => store.editWeek(day, (week) => void (week.goal = text))
  store.setTypingScope('goal')
  write('전시')
  const line = store.addTask(day, 2)
  store.setTypingScope(taskEditKey(day, line))
  // The same scope name as before, yet the words that follow are a new run: the visit to the blank
  // line has closed the first one. Otherwise undo would empty the goal.
  store.setTypingScope('goal')
  store.cleanupTasks(day)
  write('전시 열기')
  store.undo()
  expect(store.getState().week(day).goal).toBe('전시')
})

test('a stamp or star that is picked while a task is written is taken back alone', async () => {
  const { store, written } = await openPlanner()
  const stands = () => {
    const { tasks } = store.getState().day(day)
    return [tasks.find(({ id }) => id === written)?.text, store.getState().week(day).stars, insertOf(store)?.item.mood]
  }
  // Stays open for the whole scene, so the star and the mood are picked in the middle of a run of
  // typing.
  store.setTypingScope('field')
  store.setTaskText(day, written, '우유')
  store.rateWeek(day, 3)
  // Goes through the same call as typed fields; `typing: false` keeps it from joining the open
  // run.
  store.inserts.writeField(book, { k: 'diary', at: `d:${day}`, pos: 'after' }, 'mood', 'calm', { typing: false })
  expect(stands()).toEqual(['우유', 3, 'calm'])
  store.undo()
  expect(stands()).toEqual(['우유', 3, undefined])
  store.undo()
  expect(stands()).toEqual(['우유', 0, undefined])
})

const picks: [name: string, pick: (store: PlannerStore) => unknown][] = [
  ["week's star", (store) => store.rateWeek(day, 3)],
  ['mood', (store) => store.diary.weekDiary(book, { day, field: 'mood', value: 'calm' })],
  ["habit's tick", (store) => store.runMonthPlanOp('2026-03', { k: 'habitDay', i: 1, d: 2, on: true })],
  ["month's goal that is done", (store) => store.runMonthPlanOp('2026-03', { k: 'goalDone', i: 1, on: true })],
  ['D-day', (store) => store.addDDay(day, { title: '시험', date: '2026-03-20' })],
  ['link', (store) => store.setDayLink(book, day, 'daily', 0, 'https://example.com')],
  [
    'color of ledger rows',
    (store) => store.inserts.paintLedgerRows(book, { k: 'ledger', at: `d:${day}`, pos: 'after' }, [1], 'pen', '2'),
  ],
]

test.each(picks)('a %s goes before what was done earlier', async (_, pick) => {
  const { store, ticked, mark } = await openPlanner()
  store.setMark(day, ticked, 1)
  const { data } = store.getState()
  pick(store)
  // Makes sure that the pick has changed something, or the first undo would take the older tick.
  expect(store.getState().data).not.toEqual(data)
  store.undo()
  expect([store.getState().data, mark()]).toEqual([data, 1])
  store.undo()
  expect(mark()).toBe(0)
})

test('a new name of a pen is taken back before an older mark, and afterwards the mark', async () => {
  const { store, ticked, mark } = await openPlanner()
  // Read anew at each call, while `name` below keeps the name from before the change.
  const pen = () => store.getState().data.prefs.categories[0]!
  const { id, name } = pen()
  store.setMark(day, ticked, 1)
  store.updateCategory(id, { name: `${name} 2` })
  store.undo()
  expect([pen().name, mark()]).toEqual([name, 1])
  store.undo()
  expect(mark()).toBe(0)
})

test('a mark that somebody else has taken back meanwhile uses up no press', async () => {
  const { store, ticked, written, mark } = await openPlanner()
  store.setTaskText(day, written, '우유')
  store.setMark(day, written, 1)
  store.setMark(day, ticked, 1)
  // Comes from outside and is no step here. The newest step, the mark on `ticked`, then has
  // nothing left to undo, so the same press goes on to the mark on `written`.
  store.applyLinked((data) => void (data.days[day]!.tasks.find(({ id }) => id === ticked)!.mark = 0))
  store.undo()
  expect([
    mark(),
    store
      .getState()
      .day(day)
      .tasks.find(({ id }) => id === written)!.mark,
  ]).toEqual([0, 0])
})

test('letters of a week’s diary that found no room use up no press', async () => {
  const { store, clock, ticked, mark } = await openPlanner()
  const write = (...texts: string[]) => {
    store.setTypingScope('diary')
    // The values share one scope, so '눈이가' followed by '눈이' ends where it began and must leave no
    // step behind.
    for (const value of texts) store.diary.weekDiary(book, { day, field: 'text', value }, { typing: true })
    store.setTypingScope(null)
    return clock.pass(5000)
  }
  const text = () => weekDiaryDays(store.getState().data, day).days[0]!.text
  await write('눈')
  store.setMark(day, ticked, 1)
  await write('눈이')
  await write('눈이가', '눈이')
  // A press that found nothing to undo would put false in the list. The three presses take back
  // the second letter, the mark and the first letter.
  const seen = Array.from({ length: 3 }, () => store.undo() && [text(), mark()])
  expect(seen).toEqual([
    ['눈', 1],
    ['눈', 0],
    ['', 0],
  ])
  for (let step = 0; step < 3; step++) store.redo()
  expect([text(), mark()]).toEqual(['눈이', 1])
})

test('thousands of tasks that were deleted in one step come back and go again without a wait', async () => {
  const { store } = await openPlanner()
  const tasks = () => store.getState().day(day).tasks
  const [one] = tasks()
  // Copies of a real task with ids and texts of their own, as the deletion goes by id.
  const many = Array.from({ length: 30_000 }, (_, at) => ({ ...one!, id: bookId(at + 100), text: `할 일 ${at}` }))
  store.edit(
    (data) => {
      data.days[day]!.tasks = many
    },
    { label: undoLabel('task') },
  )
  // Deletes 29,900 and keeps 100. Searching the whole list for each of them would come to some 900
  // million comparisons, which is the kind of wait meant here.
  const gone = many.slice(100).map(({ id }) => id)
  store.deleteTasks(day, gone)
  store.undo()
  expect(tasks()).toHaveLength(many.length)
  store.redo()
  expect(tasks()).toHaveLength(100)
})

test('a D-day that is undone goes from the days on which it wrote itself since, and redo brings it back to them', async () => {
  const { store } = await loadedStore([plannerWith('')])
  const [today, next, later] = [day, '2026-03-03', '2026-03-12']
  const titles = (at: string) =>
    store
      .getState()
      .day(at)
      .ddays.map(({ title }) => title)
  // Writes the library's D-days into both days without making a step, so the undo below still
  // meets `addDDay`. It is run again after each change, before the titles are read.
  const look = () => store.materialize([today, next], today)
  store.addDDay(later, { title: '결혼식', date: later })
  look()
  expect([later, today, next].map(titles)).toEqual([['결혼식'], ['결혼식'], ['결혼식']])
  store.undo()
  look()
  expect([later, today, next].map(titles)).toEqual([[], [], []])
  store.redo()
  look()
  expect([later, today, next].map(titles)).toEqual([['결혼식'], ['결혼식'], ['결혼식']])
})

test('a D-day that comes back to a full day takes its place there again from the one that filled it since', async () => {
  const { store } = await loadedStore([
    plannerWith('', ({ prefs }) => {
      for (const [at, title] of ['시험', '여행', '결혼식'].entries())
        prefs.ddays.push({ id: bookId(70 + at), title, date: stampOfDay('2026-03-20'), att: true })
    }),
  ])
  // Materializes the day before reading, so the titles are those that the day has after the latest
  // change.
  const titles = () => {
    store.materialize([day], day)
    return store
      .getState()
      .day(day)
      .ddays.map(({ title }) => title)
  }
  // Three D-days are in the library but the day takes two, so the third waits until one of them is
  // removed.
  expect(titles()).toEqual(['시험', '여행'])
  store.removeLibraryDDay(bookId(70))
  expect(titles()).toEqual(['여행', '결혼식'])
  store.undo()
  // The one that moved up has to give way again, although it was written into the day after the
  // removal.
  expect(titles()).toEqual(['시험', '여행'])
  store.redo()
  expect(titles()).toEqual(['여행', '결혼식'])
})
