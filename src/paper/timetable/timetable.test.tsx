/*
 * Draws planner pages in a real browser and checks what presses, drags, keys and menus over the
 * timetable leave in the planner. Before a test a sample planner is loaded into the shared store
 * and a daily page is drawn from it. Made-up pointer events go in through `point` and `drag`, or
 * real clicks and typing through `userEvent`; the outcome is then read from the store by `painted`
 * and `texts`, or from the DOM. Slots count ten minutes from six o'clock, six to a row, so row 2,
 * column 1 is slot 13, or 8:10. Stores and settings outlive a test, so what a test changes there
 * beyond the planner it mostly puts back itself.
 */
import { flushSync } from 'react-dom'
import { createRoot, type Root } from 'react-dom/client'
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { getBridge } from '../../bridge/current.ts'
import { TimetableClock } from '../../core/timetable/clock.ts'
import { slotOfClockText } from '../../core/timetable/slots.ts'
import { applyPosition } from '../../store/nav/nav-store.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { setSharedStore } from '../../store/shared/view-state.ts'
import { noteEditKey } from '../../store/edit-keys.ts'
import { bringPages, DOUBLE_PRESS } from '../../ui/input/gate.ts'
import { LONG_PRESS_FLAG, penModeStore } from '../../ui/input/pen-mode.ts'
import { compose } from '../../ui/input/testing.ts'
import { PopupMenu } from '../../ui/overlays/menus.tsx'
import { beginEdit, editStore, endEdit, onEditKeyChange } from '../../ui/state/editing.ts'
import { clearNoteSelection, selectedNote, selectNote } from '../../ui/state/selected-note.ts'
import { getTimetableClock, setTimetableStartHour } from '../../ui/state/timetable-clock.ts'
import { letGoWithPlanner } from '../gestures/let-go.ts'
import { PageFace } from '../page-face.tsx'
import { cleanPageCopy } from '../picture/page-markup.ts'
import { sampleDay, sampleEmptyDay, samplePlanner } from '../sample-planner.ts'
import { componentsDrawnBy } from '../../../tests/drawn-components.ts'
import { bringBackCutNotes } from './cut-notes.ts'
import { copyTimetableNote, pasteNoteAtSlot, timetableClipStore } from './note-clipboard.ts'
import { handleNoteKey, handleTimetableClipboardKeys } from './note-keys.ts'
import { setTimetableNoteSize, setTimetableNoteWrap } from './note-settings.ts'
import { cancelStroke } from './stroke-draft.ts'

/**
 * An empty day, so that the expected lists hold nothing but what the test itself has put there.
 */
const day = sampleEmptyDay
let root: Root
/**
 * `flushSync` has the page in the DOM when this returns, so a test may query and measure it on the
 * next line.
 */
const show = (key: string) =>
  flushSync(() => root.render(<PageFace kind="daily" day={key} week={key} front={null} scale={0.5} />))
/**
 * Looked up anew at each call, because a test may draw another page, and the first timetable in
 * the document is the one meant.
 */
const timetable = () => document.querySelector<HTMLElement>('[data-timetable]')!
const record = () => plannerStore.getState().day(day)
/**
 * A slot that holds -1 is unpainted and drops out. The others come as pairs of slot and category,
 * in the order of time: cells 0 to 2 in category 2 give [0, 2], [1, 2], [2, 2]. The doubled
 * brackets keep a pair whole, as `flatMap` takes one level away.
 */
const painted = () => record().slots.flatMap((pen, slot) => (pen === -1 ? [] : [[slot, pen]]))

beforeEach(() => {
  // A new book for each test also begins a new undo history, on which the checks of `canUndo`
  // rely.
  const { entry, data } = samplePlanner('ko')
  plannerStore.useMemoryBook(entry, data)
  root = createRoot(document.body.appendChild(document.createElement('div')))
  show(day)
  // A made-up pointer cannot be captured.
  timetable().setPointerCapture = () => {}
})
afterEach(() => {
  // An unfinished stroke and an open field are held outside of the React tree, so unmounting alone
  // would hand them on to the next test.
  cancelStroke()
  endEdit()
  root.unmount()
})

/** The pointer over the cell of an hour row and a column. */
function point(type: string, row: number, column: number, under: Element = timetable(), pointerType = 'mouse'): void {
  // An element outside of the timetable, such as the body or the layer behind a menu, has no
  // timetable around it. The place is then still reckoned from the page's own timetable, while the
  // event goes to that element.
  const hours = under.closest('[data-timetable]') ?? timetable()
  const { left, top, width, height } = hours.getBoundingClientRect()
  // Half a cell is added to reach its middle: with a width of 600, column 1 lies 150 from the left
  // edge. Nothing is clamped, so a negative column or one above 5 lies beside the hours, which the
  // drop tests use.
  const clientX = left + ((column + 0.5) * width) / 6
  const clientY = top + ((row + 0.5) * height) / 24
  const event = new PointerEvent(type, { pointerId: 7, pointerType, button: 0, bubbles: true, clientX, clientY })
  // A context menu carries the flag of a long press together with its pointer type. For other
  // events this is `false`, from which `Object.assign` copies nothing.
  const held = type === 'contextmenu' && { [LONG_PRESS_FLAG]: pointerType }
  // The store's change is drawn before this returns, so the next event of a stroke meets the page
  // as the last one left it.
  flushSync(() => void under.dispatchEvent(Object.assign(event, held)))
}

function drag(...cells: [row: number, column: number][]): void {
  // With a single cell there is no move: the press and the release fall on the same place, which
  // makes it a tap.
  point('pointerdown', ...cells[0]!)
  for (const cell of cells.slice(1)) point('pointermove', ...cell)
  point('pointerup', ...cells.at(-1)!)
}

test('a stroke is one step, and dragged back it leaves what was there', () => {
  setSharedStore({ tool: 'pen', category: 2 })
  // The stroke goes from slot 0 to slot 11 and back to slot 2. Slots 3 to 11 were covered on the
  // way and have to come out unpainted again.
  drag([0, 0], [1, 5], [0, 2])
  expect(painted()).toEqual([
    [0, 2],
    [1, 2],
    [2, 2],
  ])
  setSharedStore({ tool: 'eraser' })
  // Slots 1 to 5 are rubbed out, of which 1 and 2 were painted, so slot 0 is the one that remains.
  drag([0, 1], [0, 5])
  expect([painted().length, plannerStore.getState().undoLabel]).toEqual([1, '지우기'])
  // Two strokes, two steps: the first undo brings back the erased cells, the second takes the
  // painting away and leaves the history empty.
  plannerStore.undo()
  plannerStore.undo()
  expect([painted(), plannerStore.getState().canUndo]).toEqual([[], false])
})

test('a stroke over nothing new, or one that was given up, leaves no step', () => {
  setSharedStore({ tool: 'eraser' })
  // These cells are empty already, so the eraser changes nothing and must not leave a step that
  // undoes nothing.
  drag([3, 0], [4, 0])
  setSharedStore({ tool: 'pen', category: 2 })
  point('pointerdown', 3, 0)
  point('pointermove', 4, 0)
  // The release comes after the stroke was given up, at a cell further on. It must neither finish
  // the old stroke nor start one.
  cancelStroke()
  point('pointerup', 5, 0)
  expect([painted(), plannerStore.getState().canUndo]).toEqual([[], false])
})

test('a highlighter that rubs out words with its own colour says so, and the eraser goes without a word', () => {
  const erase = (tool: 'pen' | 'eraser') => {
    setSharedStore({ tool: 'pen', category: 2 })
    // Slot 9 gets the colour first. A pen stroke that begins on its own colour rubs out, so the
    // later drag from slot 9 back to slot 6 erases with either tool, and takes the note at slot 7
    // with it.
    drag([1, 3], [1, 3])
    plannerStore.pasteNote(day, [7, 7], '회의')
    setSharedStore({ tool })
    drag([1, 3], [1, 0])
    const notices = plannerStore.getState().notices.map(({ message }) => message)
    return [record().notes, notices]
  }
  // The eraser goes first because both runs share one planner and its list of notices: a notice
  // that the pen had raised could still stand there when the eraser is checked.
  expect(erase('eraser')).toEqual([[], []])
  // Slots 6 to 9 are the forty minutes from 7:00 to 7:40; the end is that of the last cell, not
  // its start.
  expect(erase('pen')).toEqual([[], [expect.stringContaining('7:00–7:40 칸을 글씨까지 지웠어요.')]])
})

test.each([
  ['a page turned', () => show(sampleDay)],
  ['a window closed', () => plannerStore.leave()],
])('%s in the middle of a stroke keeps it, as one step of its own', (_, leave) => {
  // Puts in place what lets go of a stroke when the planner changes under it; what it returns
  // takes it away again after the test.
  onTestFinished(letGoWithPlanner())
  setSharedStore({ tool: 'pen', category: 2 })
  point('pointerdown', 0, 0)
  point('pointermove', 0, 3)
  leave()
  // `record` still reads the day on which the stroke began, even after the page was turned to
  // another one.
  expect(painted()).toHaveLength(4)
  // The comment is a later step. If the stroke were still open or had merged with it, the undo
  // would take the four cells away too.
  plannerStore.setComment(day, '하나')
  plannerStore.undo()
  expect([painted().length, record().comment]).toEqual([4, ''])
})

const texts = () => record().notes.map(({ start, text }) => [start, text])

/**
 * Pastes the text into a single slot and cuts it at once. The paste is a step of its own, so an
 * undo after this brings the text back to its slot rather than undoing the paste.
 */
function cutNote(text: string, start: number): void {
  const id = plannerStore.pasteNote(day, [start, start], text)
  copyTimetableNote(plannerStore, day, id, { cut: true })
}

/**
 * A timer runs after the promise callbacks that are already queued, so what a step has set going
 * that way is done before the next one.
 */
const handled = () => new Promise((done) => setTimeout(done))
const paste = (at: number) => pasteNoteAtSlot(plannerStore, { page: 'daily', day, at })

// What is done with 염소 at 8:00, and where it stands once the program has started again.
const cuts: [name: string, steps: readonly (() => unknown)[], stands: readonly number[]][] = [
  ['cut', [], [12]],
  ['cut as the window closes', [() => plannerStore.leave()], [12]],
  ['cut, taken back and cut again', [() => plannerStore.undo(), () => cutAgain()], [12]],
  ['cut, taken back and deleted', [() => plannerStore.undo(), () => plannerStore.removeNote(day, ids()[0]!)], []],
  ['cut, taken back and cut by redo', [() => plannerStore.undo(), () => plannerStore.redo()], [12]],
  ['pasted', [() => paste(30)], [30]],
  ['pasted, and that taken back', [() => paste(30), () => plannerStore.undo()], [12]],
  ['pasted, taken back and done again', [() => paste(30), () => plannerStore.undo(), () => plannerStore.redo()], [30]],
  ['pasted into the comment', [() => pasteIntoComment()], []],
  ['pasted into the comment, and that taken back', [() => pasteIntoComment(), () => plannerStore.undo()], [12]],
  ['refused by another text', [() => plannerStore.pasteNote(day, [30, 30], '닭'), () => paste(30)], [12]],
]
/**
 * Read at the time of the step, not when the table is built: the notes come into being only while
 * a test runs.
 */
const ids = () => record().notes.map(({ id }) => id)

async function pasteIntoComment(): Promise<void> {
  await userEvent.click(document.querySelector('[data-writing-place^="c|"]')!)
  const clipboardData = new DataTransfer()
  clipboardData.setData('text/plain', '염소')
  // A made-up paste event runs the page's handlers but inserts nothing, as the browser does that
  // for real ones only. The command behind it puts the text into the field, so both halves of a
  // paste take place.
  document.activeElement!.dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true }))
  document.execCommand('insertText', false, '염소')
  expect(record().comment).toContain('염소')
}
/**
 * Works only after an undo has brought the text back, as it takes the first note of the day.
 */
const cutAgain = () => copyTimetableNote(plannerStore, day, ids()[0]!, { cut: true })

test.each(cuts)(
  'a text that was %s stands in one place after a start, with a word if it came back',
  async (_, steps, stands) => {
    onTestFinished(letGoWithPlanner())
    cutNote('염소', 12)
    for (const step of steps) {
      await step()
      await handled()
    }
    // Notices from the steps themselves, such as a refused paste, are cleared, so that what is
    // left afterwards comes from `bringBackCutNotes`.
    for (const { id } of plannerStore.getState().notices) plannerStore.dismissNotice(id)
    // Slot 12 is 8:00, where the text was cut. Standing there means that it was brought back,
    // which calls for a notice; at slot 30 it was pasted, and with an empty list it is gone on
    // purpose.
    const isBack = stands[0] === 12
    onTestFinished(bringBackCutNotes())
    // Filtered by the text, because the refused paste leaves 닭 at slot 30 as well. Comparing the
    // whole list also catches a text that stands twice.
    expect(texts().filter(([, text]) => text === '염소')).toEqual(stands.map((start) => [start, '염소']))
    expect(plannerStore.getState().notices.map(({ message }) => message)).toEqual(
      isBack ? [expect.stringContaining('8:00 ‘염소’')] : [],
    )
  },
)

test('a text that a finger has held follows it, and a cell that is held then offers to paste', async () => {
  const id = flushSync(() => plannerStore.pasteNote(day, [12, 12], '염소'))
  const hold = (row: number, column: number, under?: Element) => {
    point('pointerdown', row, column, under, 'touch')
    point('contextmenu', row, column, under, 'touch')
  }
  // The press goes to the note's own element, since the hold has to take the text and not the cell
  // below it. From row 2 to row 4 is twelve slots, so it goes from 12 to 24.
  hold(2, 0, document.querySelector(`[data-note="${id}"]`)!)
  point('pointermove', 4, 0, timetable(), 'touch')
  point('pointerup', 4, 0, timetable(), 'touch')
  expect(texts()).toEqual([[24, '염소']])
  // The moved text would otherwise stay picked, and the second hold would begin from another state
  // than the first.
  clearNoteSelection()
  hold(4, 0, document.querySelector(`[data-note="${id}"]`)!)
  point('pointerup', 4, 0, timetable(), 'touch')
  copyTimetableNote(plannerStore, day, id, { cut: true })
  hold(8, 0)
  await expect.element(page.getByRole('menuitem', { name: '여기에 붙이기' })).toBeVisible()
})

test('a held cell offers what another program copied, and is painted by a finger that goes on; the focus asks for nothing', async () => {
  setSharedStore({ tool: 'note' })
  // Nothing copied here and nothing known yet about the system's clipboard, so the paste entry can
  // come from the bridge's answer alone.
  timetableClipStore.setState({ clip: null, clipOnly: false, systemText: null })
  const asked = vi.spyOn(getBridge().clipboard!, 'hasText').mockResolvedValue(true)
  onTestFinished(() => asked.mockRestore())
  dispatchEvent(new Event('focus'))
  // Asking is left until a finger comes down, so coming back to the window must not reach the
  // clipboard.
  expect(asked).not.toHaveBeenCalled()
  point('pointerdown', 8, 0, timetable(), 'touch')
  // The answer comes asynchronously. The hold is sent after it has arrived, so that the menu knows
  // of the text when it opens.
  await vi.waitFor(() => expect(timetableClipStore.getState().systemText).toBe(true))
  point('contextmenu', 8, 0, timetable(), 'touch')
  await expect.element(page.getByRole('menuitem', { name: '여기에 붙이기' }), { timeout: 5000 }).toBeVisible()
  // A slow finger was still on its way.
  setSharedStore({ tool: 'pen', category: 2 })
  // The menu is open, yet the finger is still down. Going on closes the menu and paints from where
  // the finger came down: row 8 from column 0 to 2, slots 48 to 50.
  point('pointermove', 8, 2, timetable(), 'touch')
  expect(document.querySelector('[role="menu"]')).toBeNull()
  point('pointerup', 8, 2, timetable(), 'touch')
  expect(painted().map(([slot]) => slot)).toEqual([48, 49, 50])
})

test('a text that a menu has pasted leaves the keys to the page, and one that keys have pasted takes them', async () => {
  cutNote('닭', 30)
  // Another note is picked beforehand, so that the `null` below shows the paste to have cleared
  // the selection, and not that there was none.
  selectNote({ day, id: flushSync(() => plannerStore.pasteNote(day, [60, 60], '염소')) })
  await paste(12)
  expect([texts(), selectedNote()]).toEqual([expect.arrayContaining([[12, '닭']]), null])
  applyPosition({ kind: 'daily', day, week: day, front: null })
  // The key pastes at the time from which the text was cut, slot 30, and leaves the new note
  // picked. It finishes later, hence the polling.
  handleTimetableClipboardKeys('KeyV')
  await expect.poll(() => record().notes.find(({ id }) => id === selectedNote()?.id)?.start).toBe(30)
})

test('what is pasted while a page is on its way goes there', async () => {
  applyPosition({ kind: 'daily', day: '2026-03-20', week: day, front: null })
  let comes = true
  // The callback reads `comes` whenever it is asked, so the test can end the wait by changing the
  // variable.
  onTestFinished(bringPages({ isComing: () => comes }))
  cutNote('닭', 30)
  // Pressed while the old day still stands in the navigation. The paste has to wait for the coming
  // page and go by the day that holds then, or 닭 would land on the wrong date.
  handleTimetableClipboardKeys('KeyV')
  applyPosition({ kind: 'daily', day, week: day, front: null })
  comes = false
  await expect.poll(texts).toEqual([[30, '닭']])
})

test('a pen that another planner had gives way to one of this planner', () => {
  // The sample planner has no such category, yet the tool may hold one, as it is kept apart from
  // the planner. The stroke falls back to category 0 and does not write a number that the planner
  // cannot resolve.
  setSharedStore({ tool: 'pen', category: 4711 })
  drag([0, 0], [0, 0])
  expect(painted()).toEqual([[0, 0]])
})

test('a note and its first words are one step', async () => {
  // Ties the store's typing scope to the open field. Through it the new note and its first words
  // join into one step, so a single undo leaves neither an empty note nor a history.
  const stop = onEditKeyChange((_, key) => plannerStore.setTypingScope(key), { first: true })
  setSharedStore({ tool: 'note' })
  drag([2, 1], [2, 1])
  await userEvent.keyboard('회의')
  endEdit()
  stop()
  expect(record().notes.map((note) => [note.start, note.text])).toEqual([[13, '회의']])
  plannerStore.undo()
  expect([record().notes, plannerStore.getState().canUndo]).toEqual([[], false])
})

// What is pressed and typed, and what stands there then: the same unless it is said.
// oxfmt-ignore
const written: [name: string, steps: string, texts?: string][] = [
  ['names that are longer than their twenty minutes', '16:00 Mary Whitfield, 16:20 Jonathan Price, 16:40 Alexandra Lee'],
  ['with Enter behind each', '16:00 Mary Whitfield{Enter}, 16:20 Jonathan Price{Enter}', '16:00 Mary Whitfield, 16:20 Jonathan Price'],
  ['in Korean', '16:00 남궁민수 어머니, 16:20 황보지영 선생님, 16:40 김서연'],
  ['from the last to the first', '16:40 Alexandra Lee, 16:20 Jonathan Price, 16:00 Mary Whitfield'],
  ['below a long one that goes on there', '9:50 Mary Whitfield Thorne, 10:50 Li'],
  ['every ten minutes', '9:00 Mary, 9:10 Jonathan, 9:20 Li, 9:30 Alexandra, 9:40 Bo, 9:50 Margaret'],
  ['at the ends of the page and of the date', '6:00 Mary Whitfield, 5:50 Jonathan Price, 23:50 Alexandra Lee, 0:00 Margaret Thorne'],
  ['on with a text that is pressed again', '16:00 Mary{Enter}, 16:00 Whitfield', '16:00 Mary Whitfield'],
  ['on with a number that is pressed again', '16:00 10:{Enter}, 16:00 30', '16:00 10:30'],
  ['elsewhere while one is picked', '16:00 Mary{Enter}, 16:00, 17:20 Li', '16:00 Mary, 17:20 Li'],
  ['beside a text that was gone on with', '16:00 Mary{Enter}, 16:00 Whitfield, 16:20 Li', '16:00 Mary Whitfield, 16:20 Li'],
  ['into a text that was opened again', '16:00 Mary Whitfield{Enter}, 16:00, 16:00, 16:10 {Home}Ms ', '16:00 Ms Mary Whitfield'],
  ['in place of one that is deleted', '16:00 Mary Whitfield, 16:20 Li{Enter}, 16:00, {Delete}Ann', '16:00 Ann, 16:20 Li'],
  ['in place of a last letter that was wrong', '16:00 Reg Huma{Enter}, 16:00, {Backspace}e', '16:00 Reg Hume'],
  ['at any letter of an earlier text', '16:00 Noooooooooo!, 17:00 Li, 16:20, 16:10 o, 16:20 o', '16:00 Noooooooooooo!, 17:00 Li'],
  ['at a letter of the text that one writes', '16:00 Noooooooooo!, 16:20, 16:10 o', '16:00 Nooooooooooo!'],
  ['behind an earlier text whose later letters are pressed', '16:00 Halloran, 17:00 Li, 16:10 jr', '16:00 Halloran jr, 17:00 Li'],
  ['on with a text that was moved first', '16:00 Halloran, 16:10, {ArrowDown}jr', '17:00 Halloran jr'],
  ['at the letter that is pressed once a text is picked', '16:00 Noooooo!{Enter}, 16:00, 16:10 o', '16:00 Nooooooo!'],
  ['down the hours', '16:20 Mary{ArrowDown}Li{ArrowDown}{ArrowDown}Ann{ArrowUp}{ArrowUp}Bo', '16:20 Mary, 17:20 Li Bo, 19:20 Ann'],
  ['nothing in its place', '16:00 Mary Whitfield, 16:20 Li{Enter}, 16:00, {Delete}{Escape}', '16:20 Li'],
]
// Both kinds run the same table. Only the hour at the top differs, which shows that words go by
// their time and not by their row.
for (const kind of ['daily', 'weekly'] as const)
  test.each(written)(`words stay with the time that was pressed, ${kind}: %s`, async (_, steps, texts = steps) => {
    // The day from midnight, as the week begins at six.
    const clock = new TimetableClock(kind === 'daily' ? 0 : 6)
    // Taken before the window is resized, as the teardown has to give later tests the size they
    // had.
    const before = [innerWidth, innerHeight] as const
    await page.viewport(1300, 850)
    setTimetableStartHour(clock.startHour)
    setSharedStore({ tool: 'note' })
    flushSync(() => root.render(<PageFace kind={kind} day={day} week={day} front={null} scale={0.4} />))
    // A weekly page has a timetable for more than one day, so this one is found by its date.
    const cells = document.querySelector<HTMLElement>(`[data-timetable="${day}"]`)!
    // As the window's keys do.
    const onKey = (event: KeyboardEvent) => void (handleNoteKey(event.key) && event.preventDefault())
    // Only a key that the handler has taken is kept from the browser. Otherwise an arrow or Delete
    // would act twice, or a letter would not reach its field.
    addEventListener('keydown', onKey)
    onTestFinished(() => {
      removeEventListener('keydown', onKey)
      setTimetableStartHour(6)
      return page.viewport(...before)
    })
    for (const step of steps.split(', ')) {
      // A step that begins with a digit is a time to press and perhaps words to type; without one
      // it is keys alone. `16:10 {Home}Ms ` keeps its last space, since splitting and joining on
      // spaces loses none.
      const [time, words] = /^\d/.test(step) ? [step.split(' ')[0]!, step.split(' ').slice(1).join(' ')] : ['', step]
      // 16:00 is slot 60 of the day. With the timetable from midnight it is shown at place 96, row
      // 16, and with one from six at place 60, row 10.
      const shown = clock.displaySlot(slotOfClockText(time))
      const { width, height } = cells.getBoundingClientRect()
      const position = { x: (((shown % 6) + 0.5) * width) / 6, y: ((Math.trunc(shown / 6) + 0.5) * height) / 24 }
      if (time) await userEvent.click(cells, { position, force: true })
      if (words) await userEvent.keyboard(words)
    }
    endEdit()
    // Goes back from slots to clock times by the same clock, so the expected words need not know
    // the hour at which the page begins. Both lists are sorted, as the order of writing is not
    // what counts here.
    const stand = record().notes.map(({ start, text }) => `${clock.displayClock(clock.displaySlot(start))} ${text}`)
    expect(stand.toSorted()).toEqual(texts.split(', ').toSorted())
  })

test('the hour at which timetables begin is taken back before the words that came first', async () => {
  onTestFinished(() => setTimetableStartHour(6))
  const state = () => [getTimetableClock().startHour, plannerStore.getState().day(day).comment]
  // Makes an earlier step of another kind, so that the order in which the two are undone can be
  // seen.
  plannerStore.setComment(day, '비')
  await userEvent.click(page.getByRole('button', { name: '타임테이블 시작 시각' }), { force: true })
  await userEvent.click(page.getByText('밤 12시 (0시)'))
  expect([state(), plannerStore.getState().undoLabel]).toEqual([[0, '비'], '타임테이블 시작 시각'])
  const seen = []
  for (const way of ['undo', 'redo', 'undo', 'undo'] as const) {
    plannerStore[way]()
    // The change may show up a little later, so this waits until the state differs from the one
    // before. For the first way that is the state checked above.
    await expect.poll(state).not.toEqual(seen.at(-1) ?? [0, '비'])
    seen.push(state())
  }
  expect(seen).toEqual([
    [6, '비'],
    [0, '비'],
    [6, '비'],
    [6, ''],
  ])
})

test('a text of an hour’s last ten minutes is written as large as any other', () => {
  // Slot 6 begins the row of seven o'clock, slot 17 is the last cell of eight o'clock, where a
  // text has a sixth of the row's width.
  for (const slot of [6, 17]) flushSync(() => plannerStore.pasteNote(day, [slot, slot], 'Dentist'))
  const sizes = [...document.querySelectorAll<HTMLElement>('[data-note]')].map(({ style }) => style.fontSize)
  expect(sizes).toEqual([sizes[0], sizes[0]])
})

test('words that are too many for an hour’s last ten minutes stand below one another, down to the next hour where it is free', () => {
  flushSync(() => plannerStore.pasteNote(day, [17, 17], 'Check valve V-118'))
  const words = () => document.querySelector<HTMLElement>('[data-note]')!
  const size = () => Number.parseFloat(words().style.fontSize)
  // The size while the next hour is empty is the measure for both checks below.
  const [free, rowH] = [size(), timetable().clientHeight / 24]
  expect(words().textContent).toBe('Check\nvalve\nV-118')
  // Slot 17 lies in row 2, so the words start at the top of their own hour. The precision of -1
  // allows for a difference of just under five pixels.
  expect(words().offsetTop).toBeCloseTo(2 * rowH, -1)
  // An earlier text of that hour leaves them their room, one in its last ten minutes does not.
  flushSync(() => plannerStore.pasteNote(day, [18, 18], 'Li'))
  expect(size()).toBe(free)
  // Slot 23 is the last cell of the next hour, straight below slot 17. Now the three lines have to
  // fit into one row and shrink by more than fifteen percent.
  flushSync(() => plannerStore.pasteNote(day, [23, 23], 'Bo'))
  expect(size()).toBeLessThan(0.85 * free)
})

test('a text that goes on in the next hour breaks between its words, also in an hour’s last ten minutes', () => {
  // Larger letters and wrapping together push the words out of the single cell. Both settings are
  // shared, so the teardown puts them back.
  setTimetableNoteSize('larger')
  setTimetableNoteWrap(true)
  onTestFinished(() => {
    setTimetableNoteSize('normal')
    setTimetableNoteWrap(false)
  })
  flushSync(() => plannerStore.pasteNote(day, [17, 17], 'Groceries, dry cleaner'))
  const first = document.querySelector('[data-note]')!
  // The rest of the text stands in the element right after the note's first one. A word broken
  // between the two would come out as two pieces here and spoil the list.
  const words = [first, first.nextElementSibling!].flatMap(({ textContent }) => textContent.split(/\s/))
  expect(words).toEqual(['Groceries,', 'dry', 'cleaner'])
})

test('whoever presses the letters of an earlier time once more, and has typed nothing, corrects them there', async () => {
  // The clock stands still during a click and moves on by the given step between two, so a slow
  // machine cannot turn a double press into two single ones.
  const now = vi.spyOn(performance, 'now')
  onTestFinished(() => now.mockRestore())
  let ms = performance.now()
  const press = async (row: number, afterMs: number) => {
    now.mockReturnValue((ms += afterMs))
    const { width, height } = timetable().getBoundingClientRect()
    // At 0.3 of the width the press falls into column 1, ten minutes after the note's start, where
    // its later letters lie.
    const position = { x: 0.3 * width, y: ((row + 0.5) * height) / 24 }
    await userEvent.click(timetable(), { position, force: true })
  }
  setSharedStore({ tool: 'note' })
  for (const row of [1, 2]) plannerStore.pasteNote(day, [6 * row, 6 * row], 'llllllllllllllllllll')
  await press(1, 9000)
  // Twice the limit is too late for a double press, so the caret goes between the letters and X
  // lands inside, with at least three letters on either side.
  await press(1, 2 * DOUBLE_PRESS.ms)
  await userEvent.keyboard('X')
  // As on its first letters, a double press chooses the word.
  await press(2, 9000)
  // Half the limit counts as a double press: the whole word is chosen and typing replaces it.
  await press(2, DOUBLE_PRESS.ms / 2)
  await userEvent.keyboard('Li')
  endEdit()
  expect(texts()).toEqual([
    [6, expect.stringMatching(/^l{3,}Xl{3,}$/)],
    [12, 'Li'],
  ])
})

test('a double press chooses the word under it, and anywhere else in a cell takes the words that follow', async () => {
  setSharedStore({ tool: 'note' })
  plannerStore.pasteNote(day, [6, 6], 'Van B: Ana, Sam, Bea')
  plannerStore.pasteNote(day, [30, 30], 'Go')
  const { width, height } = timetable().getBoundingClientRect()
  // At the edges of a cell and of its row, too, which its field does not fill.
  for (const [row, across, down] of [
    ...[0.1, 0.51, 0.64].map((part) => [1, part, 0.5] as const),
    [2, 0.51, 0.5],
    [3, 0.6, 0.04],
    [4, 0.6, 0.96],
    [5, 0.15, 0.5],
  ] as const) {
    const position = { x: across * width, y: ((row + down) * height) / 24 }
    // In rows 2 to 4 the press finds no word and starts a note: 0.51 and 0.6 of the width both lie
    // in column 3, giving slots 15, 21 and 27. In row 5 it meets Go, or the cell around it, and
    // the words are added behind.
    await userEvent.dblClick(timetable(), { position, force: true })
    await userEvent.keyboard('Li')
    flushSync(() => endEdit())
  }
  expect(texts()).toEqual([
    [6, 'Li B: Ana, Li, Li'],
    [30, 'Go Li'],
    [15, 'Li'],
    [21, 'Li'],
    [27, 'Li'],
  ])
})

test('beside a pen that paints a finger still writes with a tap; its swipe means the page', () => {
  const before = penModeStore.getState()
  // `true` replaces the whole state instead of merging, so nothing that the touches have left in
  // it stays behind.
  onTestFinished(() => penModeStore.setState(before, true))
  penModeStore.setState({ penActive: true })
  const touch = (from: [row: number, column: number], to = from) => {
    point('pointerdown', ...from, timetable(), 'touch')
    point('pointerup', ...to, timetable(), 'touch')
    return record().notes.map(({ start }) => start)
  }
  setSharedStore({ tool: 'note' })
  // The swipe from column 5 to column 1 leaves no note; the tap in row 2, column 3 makes one at
  // slot 15.
  expect([touch([1, 5], [1, 1]), touch([2, 3])]).toEqual([[], [15]])
  endEdit()
  setSharedStore({ tool: 'pen' })
  // The same finger that could write may not paint while a pen is in use.
  touch([4, 0])
  expect(painted()).toEqual([])
})

test.each(['mouse', 'touch', 'pen'])('a highlighter that is taken over an empty text paints there (%s)', (pointer) => {
  setSharedStore({ tool: 'note' })
  // Opens an empty text at slot 13 and leaves its field focused. The next press lands on that
  // field, which lies over the cell, and still has to reach the cell as paint.
  drag([2, 1])
  setSharedStore({ tool: 'pen', category: 2 })
  point('pointerdown', 2, 1, document.activeElement!, pointer)
  point('pointerup', 2, 1, timetable(), pointer)
  expect(painted()).toEqual([[13, 2]])
})

test('a press behind the words of a note begins one of its own at that time, and one on them goes on with it', async () => {
  const write = async (row: number, column: number, text: string) => {
    drag([row, column])
    await userEvent.keyboard(text)
  }
  setSharedStore({ tool: 'note' })
  await write(1, 0, 'Kim')
  // The field of the first one reaches to the end of the hour, also over the words of a second one.
  const pressInField = (row: number, column: number) => {
    // The press goes to the open field although another time lies under it, so the place of the
    // pointer has to decide, not the element that was hit.
    point('pointerdown', row, column, document.activeElement!)
    point('pointerup', row, column)
  }
  pressInField(1, 3)
  await userEvent.keyboard('Lee')
  // Kim is opened again while its field covers Lee. The press at column 3 belongs to the words
  // that stand there, so jr is added to Lee.
  flushSync(() => beginEdit(noteEditKey(day, record().notes[0]!.id)))
  pressInField(1, 3)
  await userEvent.keyboard('jr')
  await write(2, 0, 'a')
  await write(2, 1, 'b')
  // Its last letter reaches into the third cell.
  await write(3, 0, 'Halloran')
  // Column 2 lies behind what Halloran fills, apart from the end of its last letter, so Marchetti
  // becomes a note of its own at slot 20.
  pressInField(3, 2)
  await userEvent.keyboard('Marchetti')
  await write(4, 0, 'Halloran')
  endEdit()
  await write(4, 2, 'Ali')
  // Its later letters are its own, too, once something else was written.
  await write(4, 1, 'jr')
  await write(4, 0, 'sen')
  endEdit()
  await write(5, 0, 'Halloran')
  // So they are once something else was pressed, such as the mark of a task.
  point('pointerdown', 0, 0, document.body)
  await write(5, 1, 'jr')
  endEdit()
  expect(texts()).toEqual([
    [6, 'Kim'],
    [9, 'Lee jr'],
    [12, 'a'],
    [13, 'b'],
    [18, 'Halloran'],
    [20, 'Marchetti'],
    [24, 'Halloran jr sen'],
    [26, 'Ali'],
    [30, 'Halloran jr'],
  ])
})

test('a picked or open note leaves the words beside it to their own note', async () => {
  const [first, second] = ['Mrs Featherstone', 'Li'].map((text, index) => {
    // The notes begin at slots 12 and 16, both in row 2, so the long first name runs towards the
    // column 4 in which Li stands.
    return plannerStore.pasteNote(day, [12 + 4 * index, 12 + 4 * index], text)
  })
  setSharedStore({ tool: 'note' })
  // `elementFromPoint` finds nothing outside of the window, so the end of the timetable has to be
  // scrolled into it first.
  timetable().scrollIntoView({ inline: 'end' })
  const pressSecond = () => {
    const { left, top, width, height } = timetable().getBoundingClientRect()
    // Asks the browser what really lies on top in the middle of that cell, so a first note that
    // covers its neighbour would be the one hit.
    const under = document.elementFromPoint(left + (4.5 * width) / 6, top + (2.5 * height) / 24)!
    point('pointerdown', 2, 4, under)
    point('pointerup', 2, 4)
  }
  flushSync(() => selectNote({ day, id: first! }))
  pressSecond()
  expect(selectedNote()?.id).toBe(second)
  clearNoteSelection()
  flushSync(() => beginEdit(noteEditKey(day, first!)))
  pressSecond()
  expect(selectedNote()?.id).toBe(second)
})

test('a drag that begins on the words of a note moves it where one writes, and paints with a pen', () => {
  const id = flushSync(() => plannerStore.pasteNote(day, [12, 12], 'Mia'))
  const dragNote = (row: number, column: number, to: [row: number, column: number]) => {
    point('pointerdown', row, column, document.querySelector(`[data-note="${id}"]`)!)
    point('pointermove', ...to)
    point('pointerup', ...to)
    // A moved note may stay picked, which would change what the next drag does.
    clearNoteSelection()
  }
  setSharedStore({ tool: 'note' })
  // The note goes by the way the pointer went, from slot 12 to row 4, column 3, which is slot 27.
  dragNote(2, 0, [4, 3])
  expect(texts()).toEqual([[27, 'Mia']])
  setSharedStore({ tool: 'pen', category: 2 })
  // The press is on the words again, but with a pen it paints slots 27 and 28 and leaves the note
  // where it is.
  dragNote(4, 3, [4, 4])
  expect([texts(), painted()]).toEqual([
    [[27, 'Mia']],
    [
      [27, 2],
      [28, 2],
    ],
  ])
})

type Cell = [row: number, column: number]
/**
 * The note covers slots 48 to 50 and is held at 48, row 8, column 0. Let go at row 9, column 2,
 * which is slot 56, it has moved by eight and covers 56 to 58.
 */
const [own, moved] = [
  [48, 50],
  [56, 58],
]
/**
 * The last cell of a way is also where the pointer is let go. Without a span the note has to stay
 * at its own time. Column 5.8 lies a twentieth of the width beyond the right edge and still
 * counts; there the note ends with the row's last slot, 59.
 */
const drops: [where: string, over: readonly Cell[], span?: readonly number[]][] = [
  ['on another time', [[9, 2]], moved],
  ['a little beside the hours', [[9, 5.8]], [57, 59]],
  ['on what lies beside them', [[9, -3]]],
  ['on another day', [[9, 12]]],
  ['above them', [[-4, 2]]],
  ['outside of the window', [[99, 2]]],
  [
    'on another time, after it was beside them',
    [
      [9, 12],
      [9, 2],
    ],
    moved,
  ],
]
for (const kind of ['daily', 'weekly'] as const)
  for (const pointer of ['mouse', 'touch', 'pen'])
    test(`a note changes its time only where it is dropped on one (${kind}, ${pointer})`, () => {
      // The pen's state is shared between tests, and the runs with a pen pointer may change it. A
      // finger or mouse would then be treated as one beside a pen.
      penModeStore.setState({ penActive: false, penDown: false, penUpAt: 0 })
      flushSync(() => root.render(<PageFace kind={kind} day={day} week={day} front={null} scale={0.4} />))
      const hours = document.querySelector<HTMLElement>(`[data-timetable="${day}"]`)!
      hours.setPointerCapture = () => {}
      const id = flushSync(() => plannerStore.pasteNote(day, [own[0]!, own[1]!], 'Mia'))
      const span = () => record().notes.flatMap(({ start, end }) => [start, end])
      const carry = (over: readonly Cell[]) => {
        // Picked anew for each way, as a drag carries along the note that is picked.
        flushSync(() => selectNote({ day, id }))
        point('pointerdown', 8, 0, hours, pointer)
        for (const cell of over) point('pointermove', ...cell, hours, pointer)
      }
      for (const [where, over, to = own] of drops) {
        carry(over)
        point('pointerup', ...over.at(-1)!, hours, pointer)
        expect(span(), where).toEqual(to)
        // Back to its own time, so that the spans in the table count from the same start for each
        // drop.
        plannerStore.moveNote(day, id, [own[0]!, own[1]!])
      }
      carry([[9, 2]])
      // Lets go while the pointer is still down over another time. The release that follows must
      // neither move the note nor open it for writing.
      handleNoteKey('Escape')
      point('pointerup', 9, 2, hours, pointer)
      expect([span(), editStore.getState().key], 'once Escape has let go of it').toEqual([own, null])
    })

/**
 * The marker starts at row 17, column 3, slot 105, and ends at row 20, column 2, slot 122. Drawing
 * from its start to slot 93 moves the start and keeps the end; coming back restores both. Drawing
 * down to slot 111 is the one way here that shortens it.
 */
const redrawn: [how: string, over: readonly Cell[], span: readonly number[]][] = [
  ['pressed', [[17, 3]], [105, 122]],
  [
    'drawn from there to an earlier time',
    [
      [17, 3],
      [15, 3],
    ],
    [93, 122],
  ],
  [
    'taken there and back',
    [
      [17, 3],
      [15, 3],
      [17, 3],
    ],
    [105, 122],
  ],
  [
    'drawn from there to where it ends',
    [
      [17, 3],
      [18, 3],
    ],
    [105, 111],
  ],
]
test.each(redrawn)('a marker that is %s loses no time that nobody took off it', (_, over, span) => {
  setSharedStore({ tool: 'meal', marker: 'exercise' })
  drag([17, 3], [20, 2])
  drag(...over)
  // A list with one span also shows that the second drag changed the marker and did not add
  // another.
  expect(record().notes.map(({ start, end }) => [start, end])).toEqual([span])
})

test('whoever adds words to a note that is cut is told that they are out of sight', async () => {
  setSharedStore({ tool: 'note' })
  drag([1, 0])
  await userEvent.keyboard('a very long note about the whole lesson of this morning, '.repeat(3))
  // Nothing is said at the first writing, though the text is far too long for its place. The word
  // comes when somebody opens it again and adds to it.
  expect(document.querySelector('.qm-note')).toBeNull()
  endEdit()
  drag([1, 0])
  await userEvent.keyboard('dew')
  expect(document.querySelector('.qm-note')?.textContent).toBe('글이 길어서 여기에 다 보이지 않아요.')
  // Both presses at slot 6 led to the same note.
  expect(texts()).toHaveLength(1)
})

test('words typed while a note is picked go on in it, and run no command; its other keys stay', async () => {
  const id = plannerStore.pasteNote(day, [13, 13], '김서연')
  const pick = () => flushSync(() => selectNote({ day, id }))
  pick()
  // The first letter opens the field behind the words that are there, so the space and the rest
  // are appended, and the edit key is set afterwards.
  await userEvent.keyboard(' e3')
  expect([record().notes[0]!.text, editStore.getState().key !== null]).toEqual(['김서연 e3', true])
  endEdit()
  pick()
  const free: string[] = []
  const hear = (event: KeyboardEvent) => {
    // Collects the keys that nobody has claimed when they reach the window, then stops the browser
    // from acting on them, as Control with A would mark the page.
    if (!event.defaultPrevented) free.push(event.key)
    event.preventDefault()
  }
  addEventListener('keydown', hear)
  await userEvent.keyboard('{Shift}{ArrowDown}{Enter}{Control>}za{/Control}')
  removeEventListener('keydown', hear)
  expect([record().notes[0]!.text, editStore.getState().key]).toEqual(['김서연 e3', null])
  expect(free).toEqual(['Shift', 'ArrowDown', 'Enter', 'Control', 'z', 'a'])
  // Ctrl+A marks its text, as in a field.
  flushSync(() => handleTimetableClipboardKeys('KeyA'))
  await userEvent.keyboard('박지우')
  expect(record().notes[0]!.text).toBe('박지우')
})

test('a picked note takes a syllable whose press the input method has kept from the page', async () => {
  const id = plannerStore.pasteNote(day, [13, 13], '병원')
  flushSync(() => selectNote({ day, id }))
  await compose('ㅇ 예 - 예 ㅇ 야 약')
  // The syllables join the text that stands there; the picked state must not let them replace it
  // or lose the first one.
  expect(record().notes[0]!.text).toBe('병원 예약')
})

test('a picture of the page shows a picked note without its frame', async () => {
  show(sampleDay)
  const { notes } = plannerStore.getState().day(sampleDay)
  const { id, text } = notes.find(({ kind }) => kind === 'text')!
  flushSync(() => selectNote({ day: sampleDay, id }))
  // Copied while the note is still picked. Clearing the selection first would leave no frame to
  // hide and the check would prove nothing.
  const copy = await cleanPageCopy(document.querySelector<HTMLElement>('[data-page-kind]')!)
  clearNoteSelection()
  const { textContent, style } = copy.querySelector<HTMLElement>('[data-note-picked]')!
  expect([textContent, style.borderColor]).toEqual([text, 'transparent'])
})

test('what is pressed in a menu over the timetable paints nothing', async () => {
  setSharedStore({ tool: 'meal' })
  // A tap with this tool puts a marker at slot 36, whose badge then opens the menu.
  drag([6, 0], [6, 0])
  setSharedStore({ tool: 'pen', category: 2 })
  const badge = document.querySelector('[data-marker]')!
  flushSync(() => void badge.dispatchEvent(new MouseEvent('contextmenu', { bubbles: true, clientX: 90, clientY: 90 })))
  await userEvent.click(document.querySelector('[role="menuitem"]')!)
  // The chosen entry has removed the marker, so the click did reach the menu, and with a pen in
  // hand it left no paint below.
  expect([record().notes, painted()]).toEqual([[], []])
})

test('a press beside a menu begins a note where one writes, and paints nothing with a pen', () => {
  timetable().scrollIntoView({ inline: 'end' })
  const menu = createRoot(document.body.appendChild(document.createElement('div')))
  const pressBesideMenu = () => {
    flushSync(() => menu.render(<PopupMenu x={0} y={0} items={[]} onClose={() => menu.render(null)} />))
    // The press lands on the layer that catches presses beside the menu, at the place of row 9,
    // column 2. With a pen it is spent on closing the menu, when writing it goes on to the cell.
    point('pointerdown', 9, 2, document.querySelector('.qm-catch')!)
    point('pointerup', 9, 2)
  }
  setSharedStore({ tool: 'pen', category: 2 })
  pressBesideMenu()
  expect([painted(), editStore.getState().key]).toEqual([[], null])
  setSharedStore({ tool: 'note' })
  pressBesideMenu()
  expect(editStore.getState().key).not.toBeNull()
  menu.unmount()
})

test('where the page moves under a finger that has painted, its tap ticks and writes nothing there', () => {
  show(sampleDay)
  setSharedStore({ tool: 'pen', category: 2 })
  const tasks = () => plannerStore.getState().day(sampleDay).tasks
  const before = tasks()
  const [mark, line] = ['[data-task-mark]', '[data-task-line]'].map((part) => document.querySelector(part)!)
  // The mouse events that a browser sends after a touch, aimed at whatever has moved under the
  // finger by then. No pointer event comes before them here.
  const tapEndsOn = (part: Element) => {
    for (const type of ['mousedown', 'mouseup', 'click'])
      flushSync(() => void part.dispatchEvent(new MouseEvent(type, { bubbles: true, cancelable: true, detail: 1 })))
  }
  for (const part of [mark!, line!]) {
    // Each part needs a stroke of its own before it, as the tap that is swallowed is the one that
    // belongs to that stroke.
    drag([23, 5], [23, 5])
    tapEndsOn(part)
  }
  expect([tasks(), editStore.getState().key]).toEqual([before, null])
  // A new press ends the swallowing. Without this last part the test would also pass if the mark
  // had stopped answering altogether.
  mark!.dispatchEvent(new PointerEvent('pointerdown', { bubbles: true }))
  tapEndsOn(mark!)
  expect(tasks()[0]!.mark).not.toBe(before[0]!.mark)
})

test('a stroke draws only the hours that it changes', async () => {
  setSharedStore({ tool: 'pen', category: 2 })
  // The press is left out of the count, as the first cell of a stroke may draw more than the steps
  // that follow.
  point('pointerdown', 0, 0)
  const drawn = await componentsDrawnBy(() => point('pointermove', 0, 1))
  // Slots 0 and 1 share a row, so one `CellRow` is enough. The bound on the whole list catches
  // other parts of the page that begin to redraw with each move.
  expect(drawn.filter((name) => name === 'CellRow')).toHaveLength(1)
  expect(drawn).not.toContain('DailyTaskRow')
  expect(drawn.length).toBeLessThan(8)
})
