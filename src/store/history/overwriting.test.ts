/*
 * Pins down which steps a press of the undo keys takes back and which it passes over, by driving a
 * loaded store and reading its state afterwards. openPlanner gives each test a fresh store with
 * two tasks, one to be ticked and one to be written in. The mark of the first often serves as the
 * probe: still 1 means the press has spared that earlier step, 0 means it has been taken back. Two
 * tables run one scenario over many kinds of data. Typing is imitated by opening a typing scope,
 * writing and closing it again, so the order of those calls matters.
 */
import { expect, test } from 'vitest'
import { listInsertPages } from '../../core/inserts/pages.ts'
import { bookId, loadedStore, plannerWith } from '../testing.ts'
import type { PlannerStore } from '../planner-store.ts'
import { takenBackByKey } from './step-label.ts'

const book = bookId(1)
const day = '2026-03-02'

async function openPlanner() {
  const { store } = await loadedStore([plannerWith('')])
  const ticked = store.addTask(day, 0)
  store.setTaskText(day, ticked, '장보기')
  const written = store.addTask(day, 1)
  store.setTypingScope(null)
  const mark = () =>
    store
      .getState()
      .day(day)
      .tasks.find(({ id }) => id === ticked)!.mark
  // A press is two calls: keepNewerSteps gets the rule for what the keys may take back, and undo
  // runs only if it returns something truthy. Tests that call store.undo() directly go round that
  // rule.
  const undoByKey = () => store.keepNewerSteps(takenBackByKey) && store.undo()
  return { store, ticked, written, mark, undoByKey }
}

type Write = (store: PlannerStore, text: string, task: string) => void
const insertOf = (store: PlannerStore) => listInsertPages(store.getState().data)[0]
/**
 * One signature fits all rows, so writers whose text belongs to the day, the week or the
 * preferences leave the task id unused. Readers may give undefined where the note or page does not
 * exist.
 */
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
    (store, text) => {
      // The first write has to create the note; later ones must find it again, or each typed
      // letter would add another note.
      const [note] = store.getState().day(day).notes
      store.updateNoteText(day, note?.id ?? store.addNote(day, [6, 8]), text)
    },
    (store) => store.getState().day(day).notes[0]?.text,
  ],
  [
    'field of an inserted page',
    (store, text) => {
      // The page id is undefined until a first write has made the page, and is looked up again on
      // each call so that later writes reach the same page.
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

test.each(fields)(
  'words of a %s that were written over come back; what was only added stays',
  async (_, write, read) => {
    const { store, ticked, written, mark, undoByKey } = await openPlanner()
    const type = (text: string) => {
      store.setTypingScope('field')
      // Grows the text a letter at a time, 'b', 'bu' and so on up to 'buy bread', with the scope
      // left open throughout.
      for (let end = 1; end <= text.length; end++) write(store, text.slice(0, end), written)
      store.setTypingScope(null)
    }
    type('buy bread')
    store.setMark(day, ticked, 1)
    // Both ways of losing words count: replacing them with 'x' and emptying the field. Each time
    // the press brings 'buy bread' back and leaves the mark, which is older than the overwriting,
    // at 1.
    for (const over of ['x', '']) {
      store.setTypingScope('field')
      write(store, over, written)
      store.setTypingScope(null)
      undoByKey()
      expect([read(store, written), mark()]).toEqual(['buy bread', 1])
    }
    // Redo repeats the latest overwriting, the one with ''. An emptied field may read as
    // undefined, hence the fallback.
    store.redo()
    expect(read(store, written) ?? '').toBe('')
    store.undo()
    store.setTypingScope('field')
    // All the old words are still in 'buy some bread today', so nothing was written over. The
    // press passes over this newer text and takes back the mark, which falls to 0.
    write(store, 'buy some bread today', written)
    store.setTypingScope(null)
    undoByKey()
    expect([read(store, written), mark()]).toEqual(['buy some bread today', 0])
  },
)

test('words that were written over come back also when Enter has led to the next line, which stays', async () => {
  const { store, ticked, written, mark, undoByKey } = await openPlanner()
  store.setTaskText(day, written, '장보기')
  store.setMark(day, ticked, 1)
  store.setTaskText(day, written, 'x')
  // The added line is now the newest step and lies on top of the overwriting. The press must reach
  // past it, restoring the text without removing the new task or touching the mark.
  const next = store.addTask(day, 2)
  undoByKey()
  const { tasks } = store.getState().day(day)
  expect([tasks.find(({ id }) => id === written)?.text, tasks.some(({ id }) => id === next), mark()]).toEqual([
    '장보기',
    true,
    1,
  ])
})

test('a stamp or star that is picked while a task is written is taken back alone', async () => {
  const { store, written } = await openPlanner()
  const stands = () => {
    const { tasks } = store.getState().day(day)
    return [tasks.find(({ id }) => id === written)?.text, store.getState().week(day).stars, insertOf(store)?.item.mood]
  }
  // The scope stays open from here on, so the star and the mood are picked in the middle of
  // typing. Two plain undos must still part them: first the mood goes, then the star falls from 3
  // to 0, while the text remains.
  store.setTypingScope('field')
  store.setTaskText(day, written, '우유')
  store.rateWeek(day, 3)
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

test.each(picks)(
  'the undo keys take a %s back while it is the newest step, and not what was done before it',
  async (_, pick) => {
    const { store, ticked, mark, undoByKey } = await openPlanner()
    store.setMark(day, ticked, 1)
    // Keeps the state between mark and pick, so that the first press can be checked against the
    // whole planner and not just the picked value. The second press then has to find the mark.
    const { data } = store.getState()
    pick(store)
    expect(store.getState().data).not.toEqual(data)
    undoByKey()
    expect([store.getState().data, mark()]).toEqual([data, 1])
    undoByKey()
    expect(mark()).toBe(0)
  },
)

test('a new name of a pen is taken back before an older mark, and afterwards the mark', async () => {
  const { store, ticked, mark, undoByKey } = await openPlanner()
  const pen = () => store.getState().data.prefs.categories[0]!
  const { id, name } = pen()
  store.setMark(day, ticked, 1)
  store.updateCategory(id, { name: `${name} 2` })
  undoByKey()
  expect([pen().name, mark()]).toEqual([name, 1])
  undoByKey()
  expect(mark()).toBe(0)
})

test('a mark that somebody else has taken back meanwhile uses up no press', async () => {
  const { store, ticked, written, mark, undoByKey } = await openPlanner()
  store.setTaskText(day, written, '우유')
  store.setMark(day, written, 1)
  store.setMark(day, ticked, 1)
  // Clears the mark from outside the history. Undoing that step would now change nothing visible,
  // so a single press must go on to the mark of the other task; both end at 0.
  store.applyLinked((data) => void (data.days[day]!.tasks.find(({ id }) => id === ticked)!.mark = 0))
  undoByKey()
  expect([
    mark(),
    store
      .getState()
      .day(day)
      .tasks.find(({ id }) => id === written)!.mark,
  ]).toEqual([0, 0])
})

test('who writes on in a ledger takes back neither what an earlier amount counts as nor the place of its row', async () => {
  const { store, undoByKey } = await openPlanner()
  const sheet = () => insertOf(store)
  // Built anew for each call, because the page may not exist yet and gets its id only once
  // something has made it.
  const target = () => ({ k: 'ledger', at: `d:${day}`, pos: 'after', page: sheet()?.id }) as const
  const write = (field: string, text: string) => {
    store.setTypingScope(field)
    store.inserts.writeField(book, target(), field, text)
    store.setTypingScope(null)
  }
  store.inserts.quickLedgerRow(book, target(), { lk0: 'i' })
  undoByKey()
  expect(sheet()?.item.lk0).toBeUndefined()
  store.inserts.quickLedgerRow(book, target(), { lk0: 'i' })
  write('la0', '777000')
  write('la1', '99000')
  // Swaps the two amounts and moves 'i' along from lk0 to lk1, so it still belongs to 777000, now
  // in la1. Overwriting that with 755000 and going on in la2 must not make a press undo the swap
  // or drop the 'i'.
  store.inserts.moveLedgerRow(book, sheet()!.id, { la0: '99000', la1: '777000', lk0: null, lk1: 'i' })
  write('la1', '755000')
  write('la2', '1000')
  undoByKey()
  expect(sheet()!.item).toMatchObject({ la0: '99000', la1: '755000', lk1: 'i', la2: '1000' })

  // A cleared row comes back whole, or not at all where another amount stands in it by now.
  for (const row of [1, 2]) store.inserts.clearLedgerRow(book, sheet()!.id, row)
  write('la1', '1200')
  // Two presses for two cleared rows. Row 2 returns with 1000, but row 1 already holds 1200, so
  // its old 'i' must stay away, or it would be attached to an amount it was never chosen for.
  for (let press = 0; press < 2; press++) undoByKey()
  expect(sheet()!.item).toMatchObject({ la1: '1200', la2: '1000' })
  expect(sheet()!.item.lk1).toBeUndefined()
})
