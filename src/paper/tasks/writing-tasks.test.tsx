/*
 * Writes on an empty daily page through real key and composition input and checks rows and texts
 * in the store, the caret and the focus. Ordinary keys go through userEvent; unfinished syllables,
 * and keys with a chosen time, go through the browser's debugging protocol. Each test gets a fresh
 * book in memory, the listeners for the edit key and for Tab, and a page rendered at once. The
 * open line is reached as the focused element, and where the page follows later than the key, the
 * test polls for it before it types on.
 */
import { flushSync } from 'react-dom'
import { createRoot, type Root } from 'react-dom/client'
import { afterEach, beforeEach, expect, onTestFinished, test } from 'vitest'
import { cdp, userEvent } from 'vitest/browser'
import { currentHandFontId, setCurrentHandFont } from '../../core/lettering/current-font.ts'
import { DEFAULT_HAND_FONT, handFontOf } from '../../core/lettering/fonts.ts'
import { HAND_FONT_IDS } from '../../core/lettering/hand-fonts.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { answerOthersWords } from '../../ui/state/edit-marks.ts'
import { editStore, endEdit, onEditKeyChange } from '../../ui/state/editing.ts'
import { followTab } from '../fields/reading-order.ts'
import { PageFace } from '../page-face.tsx'
import { sampleDay, sampleEmptyDay, samplePlanner } from '../sample-planner.ts'
import { loadHandFontOnce } from '../text/hand-font-loader.ts'
import '../text/fonts.css'

// A press is measured against the letters of the real handwriting.
await document.fonts.load(`16px '${handFontOf(DEFAULT_HAND_FONT).family}'`, '가')

let root: Root
let stop: () => void
/**
 * Renders into the same root, so calling it again with another day turns the page while a line may
 * still be open.
 */
const show = (day: string) =>
  flushSync(() => root.render(<PageFace kind="daily" day={day} week={day} front={null} interactive />))
/**
 * Row and text are joined, as in "3 빵", so a task in the wrong row fails just as one with wrong
 * letters does.
 */
const written = (day = sampleEmptyDay) =>
  plannerStore
    .getState()
    .day(day)
    .tasks.map(({ row, text }) => `${row} ${text}`)
/**
 * With no line open this is not a textarea at all and its value is undefined, so polling the value
 * also waits for a field to open.
 */
const field = () => document.activeElement as HTMLTextAreaElement
const freeRow = (row: number) => document.querySelector<HTMLElement>(`[data-free-row="${row}"]`)!

/**
 * Describes just the protocol commands that are sent here; the session is cast to it below.
 */
interface Input {
  send(
    method: 'Input.imeSetComposition',
    text: { text: string; selectionStart: number; selectionEnd: number },
  ): Promise<void>
  send(method: 'Input.insertText', text: { text: string }): Promise<void>
  send(method: 'Input.dispatchKeyEvent', key: object): Promise<void>
}
const input = () => cdp() as unknown as Input
/**
 * Replaces the whole unfinished text each time and puts the caret behind it: ㅇ, 우, 운 are three
 * states of one syllable, not three letters.
 */
const compose = (text: string) =>
  input().send('Input.imeSetComposition', { text, selectionStart: text.length, selectionEnd: text.length })
/**
 * Commits text without a key press. A composition that is under way is replaced by it, so
 * composing 우 and finishing 우 leaves one 우.
 */
const finish = (text: string) => input().send('Input.insertText', { text })

beforeEach(() => {
  const { entry, data } = samplePlanner('ko')
  plannerStore.useMemoryBook(entry, data)
  // Both listeners live outside the React tree; without the clean-up in afterEach they would pile
  // up from test to test.
  const stops = [onEditKeyChange((_, key) => plannerStore.setTypingScope(key), { first: true }), followTab()]
  stop = () => stops.forEach((each) => each())
  root = createRoot(document.body.appendChild(document.createElement('div')))
  show(sampleEmptyDay)
})
afterEach(() => {
  // Comes before stop, so that the listener can still tell the store that the edit is over.
  endEdit()
  stop()
  root.unmount()
})

test('tasks are written line by line', async () => {
  await userEvent.click(freeRow(0))
  // The rows go 0, 1, 2, then down to 3 for 빵 and up twice to 1, where the sign is added. Row 2 is
  // passed twice without letters and yields no task.
  await userEvent.keyboard('장보기{Enter}우유{Enter}{ArrowDown}빵{ArrowUp}{ArrowUp}!')
  expect(written()).toEqual(['0 장보기', '1 우유!', '3 빵'])
  await userEvent.keyboard('{Escape}')
  expect(document.querySelector('textarea')).toBeNull()
  // A line that was left blank stays free.
  await userEvent.click(freeRow(2))
  // From the blank row 2 Enter passes over row 3, which is taken, to 4, and the second Enter leads
  // to 5. Neither blank row is kept as a task.
  await userEvent.keyboard('{Enter}{Enter}달걀{Enter}{Escape}')
  expect(written()).toEqual(['0 장보기', '1 우유!', '3 빵', '5 달걀'])
})

test('a press that is held over a word selects it, also in a line that was not open: what is typed takes its place', async () => {
  await userEvent.click(freeRow(0))
  await userEvent.keyboard('Dear Yujin{Escape}')
  const letters = document.evaluate('//text()[.="Dear Yujin"]', document, null, 9).singleNodeValue!
  // The range over the first four letters gives the place of "Dear" on the screen, whatever the
  // width of the handwriting.
  const word = document.createRange()
  word.setStart(letters, 0)
  word.setEnd(letters, 4)
  const { left, right, top, height } = word.getBoundingClientRect()
  const hand = (clientX: number) => ({ clientX, clientY: top + height / 2, buttons: 1, bubbles: true })
  // Pressed on the closed line. The field opens under the held button, so the moves and the
  // release that follow go to the field instead.
  document.elementFromPoint(left + 1, top + height / 2)!.dispatchEvent(new MouseEvent('mousedown', hand(left + 1)))
  await expect.poll(() => field().value).toBe('Dear Yujin')
  for (const x of [left + 3, right]) field().dispatchEvent(new PointerEvent('pointermove', hand(x)))
  field().dispatchEvent(new PointerEvent('pointerup', hand(right)))
  await userEvent.keyboard('Hallo')
  expect(written()).toEqual(['0 Hallo Yujin'])
})

test.each([
  ['goes on with it once it was seen', true, ['0 세탁소milk']],
  ['gets one of their own before', false, ['0 세탁소', '1 milk']],
])('who presses the task that somebody else is just writing %s', async (_, isSeen, tasks) => {
  // The answer is set for the whole module and outlasts the render, so it has to be taken back
  // even if the test fails.
  onTestFinished(() => answerOthersWords(null))
  await userEvent.click(freeRow(0))
  await userEvent.keyboard('세탁소{Escape}')
  // Says that from its first character on the text is somebody else's. Once that was seen, milk
  // joins it; otherwise a new task is begun in row 1.
  answerOthersWords((_, line) => (line === '세탁소' ? { from: 0, isSeen } : null))
  await userEvent.click(document.querySelector('[data-task-line]')!)
  await userEvent.keyboard('{End}milk')
  expect(written()).toEqual(tasks)
})

test.each(['We ', 'We'])('who begins where somebody else has got as far as "%s" writes below that', async (theirs) => {
  onTestFinished(() => answerOthersWords(null))
  const comment = () => plannerStore.getState().day(sampleEmptyDay).comment
  const press = () => userEvent.click(document.querySelector('[data-writing-place^="c|"]')!)
  // The order matters: the place is opened while empty, and the foreign words arrive before the
  // first own letter.
  const begin = async () => {
    await press()
    plannerStore.setComment(sampleEmptyDay, theirs)
    answerOthersWords((_, text) => (text === theirs ? { from: 0, isSeen: false } : null))
    await expect.poll(() => field().value).toBe(theirs)
  }
  await begin()
  await userEvent.keyboard('milk')
  // The break goes in whether or not their text ends in a blank; both cases of the table expect
  // it.
  expect(comment()).toBe(`${theirs}\nmilk`)
  await userEvent.keyboard('{Escape}')
  plannerStore.setComment(sampleEmptyDay, '')
  await begin()
  // The same with a syllable in the making: the break has to come in before it without cutting the
  // composition off.
  for (const part of ['ㄴ', '누', '눈']) await compose(part)
  await finish('눈')
  expect(comment()).toBe(`${theirs}\n눈`)
})

test('who begins with Enter at the end of a text that somebody else has gone on with since writes below their words', async () => {
  onTestFinished(() => answerOthersWords(null))
  const comment = () => plannerStore.getState().day(sampleEmptyDay).comment
  plannerStore.setComment(sampleEmptyDay, 'Milk\nTwo')
  await userEvent.click(document.querySelector('[data-writing-place^="c|"]')!)
  await expect.poll(() => field().value).toBe('Milk\nTwo')
  // 8 is the end of the text: four letters, the line break and three more.
  field().setSelectionRange(8, 8)
  plannerStore.setComment(sampleEmptyDay, 'Milk\nTwo big')
  // Their words run from 4, the break behind Milk, to the end, so the caret at 8 now stands inside
  // them.
  answerOthersWords((_, text) => (text === 'Milk\nTwo big' ? { from: 4, isSeen: false } : null))
  await expect.poll(() => field().value).toBe('Milk\nTwo big')
  expect(field().selectionEnd).toBe(8)
  // A plain break at 8 would part "Two" from " big". The new line goes below the whole text
  // instead.
  await userEvent.keyboard('{Enter}eggs')
  expect(comment()).toBe('Milk\nTwo big\neggs')
})

test('Tab in the middle of a syllable leads nowhere once another line is pressed', async () => {
  const comment = document.querySelector<HTMLElement>('[data-writing-place^="c|"]')!
  await userEvent.click(comment)
  await compose('하')
  // The jump has to wait for the syllable to end. The press on row 5 ends it as well, and the
  // waiting jump must then be dropped.
  await userEvent.keyboard('{Shift>}{Tab}{/Shift}')
  await userEvent.click(freeRow(5))
  await userEvent.keyboard('빵')
  // Gives a late jump time to happen; the sign typed afterwards shows that the caret is still in
  // row 5.
  await new Promise((done) => setTimeout(done, 100))
  await userEvent.keyboard('!')
  expect([plannerStore.getState().day(sampleEmptyDay).comment, written()]).toEqual(['하', ['5 빵!']])
})

test.each(['Enter', 'Tab'])(
  '%s goes through written lines one by one, and from a new one to a free one',
  async (key) => {
    await userEvent.click(freeRow(1))
    // Rows 1 and 2 are written first, then 빵 in row 0. From that new line the key skips both
    // written rows, so 달걀 lands in row 3.
    await userEvent.keyboard(`장보기{${key}}우유{ArrowUp}{ArrowUp}빵{${key}}달걀{ArrowUp}{ArrowUp}{ArrowUp}`)
    expect(written()).toEqual(['0 빵', '1 장보기', '2 우유', '3 달걀'])
    // Now the lines are old ones, so the key visits 0, 1, 2 and 3 in turn, and only behind the
    // last one reaches the free row 4.
    await userEvent.keyboard(`!{${key}}!{${key}}!{${key}}!{${key}}콩`)
    expect(written()).toEqual(['0 빵!', '1 장보기!', '2 우유!', '3 달걀!', '4 콩'])
  },
)

test('a word that is typed after a line has ended begins a line of its own; behind a blank or End the next one goes on', async () => {
  await userEvent.click(freeRow(0))
  await userEvent.keyboard('우유{Enter}빵{ArrowUp}{Enter}{Escape}')
  expect(written()).toEqual(['0 우유', '1 빵'])
  await userEvent.click(document.querySelector('[data-task-line]')!)
  await userEvent.keyboard('{End}들{Enter}')
  // Enter has led to 빵, but a word typed straight away is not added to it: 셋 gets row 2. It is
  // composed here, so the choice has to be made at the first part of the syllable.
  for (const part of ['ㅅ', '세']) await compose(part)
  await finish('셋')
  expect(written()).toEqual(['0 우유들', '1 빵', '2 셋'])
  // Three ways to go on in a written line: End before 도, a blank before 넷, and a comma, which does
  // not begin a word.
  await userEvent.keyboard('{ArrowUp}{ArrowUp}{End}도{Enter} 넷{ArrowUp}{Tab}, 끝')
  expect(written()).toEqual(['0 우유들도', '1 빵 넷, 끝', '2 셋'])
  // Home, too, stays in the line that Enter has led to and opens no new one.
  await userEvent.keyboard('{ArrowUp}{Enter}{Home}')
  await expect.poll(() => field().value).toBe('빵 넷, 끝')
})

test('Tab goes on to the next line and back, and Backspace leaves an empty one upwards', async () => {
  await userEvent.click(freeRow(0))
  await userEvent.keyboard('장보기{Tab}')
  for (const part of ['ㅇ', '우']) await compose(part)
  // The key arrives in the middle of the syllable, which is finished first.
  await userEvent.keyboard('{Tab}')
  await finish('우')
  // An empty field tells that the held-back Tab has been carried out; typing earlier could still
  // land in row 1.
  await expect.poll(() => field().value).toBe('')
  await userEvent.keyboard('빵{Shift>}{Tab}{/Shift}{End}유')
  expect(written()).toEqual(['0 장보기', '1 우유', '2 빵'])
  // Two strokes remove 유 and 우, the third leaves the empty line for the end of row 0. Row 1
  // becomes free and 빵 keeps row 2.
  await userEvent.keyboard('{Backspace}{Backspace}{Backspace}!')
  expect(written()).toEqual(['0 장보기!', '2 빵'])
})

test('a run of Backspaces from a keyboard on the screen stops at its line, as a held key does', async () => {
  await userEvent.click(freeRow(0))
  await userEvent.keyboard('장보기{Enter}우유')
  // Such a key has no code, and does not say that it repeats.
  const rubOut = (sinceMs: number) =>
    input().send('Input.dispatchKeyEvent', {
      type: 'keyDown',
      key: 'Backspace',
      windowsVirtualKeyCode: 8,
      timestamp: (Date.now() - sinceMs) / 1000,
    })
  // Two of the six strokes empty the line. The other four bear nearly the same time, so they count
  // as one run and must not go on into row 0.
  for (let step = 0; step < 6; step++) await rubOut(1000)
  await expect.poll(() => field().value).toBe('')
  // About a second later by its own time, so it is a new stroke and may leave the empty line
  // upwards.
  await rubOut(0)
  await userEvent.keyboard('!')
  expect(written()).toEqual(['0 장보기!'])
})

/** A busy input method lets the letters typed after a key overtake it. */
const pressLate = (key: string, code: number, text = key) =>
  input().send('Input.dispatchKeyEvent', {
    type: 'keyDown',
    key,
    windowsVirtualKeyCode: code,
    text,
    timestamp: Date.now() / 1000 - 1,
  })

/**
 * Empties the composition and then puts the finished syllable in, so for a moment the field holds
 * nothing of it.
 */
const whole = () => compose('').then(() => finish('밥'))
/**
 * Ends the syllable by a press on another row, with no commit from the input method.
 */
const leave = () => userEvent.click(freeRow(9))
/**
 * Tab puts in no text, hence the empty string; Enter and 7 bring theirs along. The last two
 * entries are the way the syllable ends and the tasks expected then.
 */
const overtaken: [key: string, code: number, text: string, then: () => Promise<void>, all: string[]][] = [
  ['Enter', 13, '\r', whole, ['0 사과', '1 밥']],
  ['Enter', 13, '\r', leave, ['0 사과', '1 밥']],
  ['Tab', 9, '', whole, ['0 사과', '1 밥']],
  ['7', 55, '7', leave, ['0 사과7밥']],
]
test.each(overtaken)('%s stays before the syllable that has overtaken it', async (key, code, text, then, all) => {
  await userEvent.click(freeRow(0))
  await userEvent.keyboard('사과')
  await compose('ㅂ')
  // Sent when ㅂ already stands in the field but dated a second back. So it belongs between 사과 and
  // 밥: Enter and Tab part them into two rows, and 7 comes out as 사과7밥.
  await pressLate(key, code, text)
  await compose('밥')
  await then()
  await userEvent.keyboard('{Escape}')
  expect(written()).toEqual(all)
})

test('a syllable that Escape takes out and then puts in whole stays in its line', async () => {
  await userEvent.click(freeRow(0))
  await compose('밥')
  await userEvent.keyboard('{Escape}')
  // Escape has already been pressed, yet the syllable that arrives now still has to be stored in
  // its line before the edit ends.
  await whole()
  await expect.poll(() => editStore.getState().key).toBe(null)
  expect(written()).toEqual(['0 밥'])
})

test('a command that comes in mid-syllable is heard once that is whole', async () => {
  await userEvent.click(freeRow(0))
  await compose('밥')
  const heard: string[] = []
  // Notes the text of the field at the moment of the command, which tells whether the syllable was
  // in by then.
  const hear = (event: KeyboardEvent) => event.ctrlKey && heard.push(`${event.key} ${field().value}`)
  addEventListener('keydown', hear)
  onTestFinished(() => removeEventListener('keydown', hear))
  const command = { key: 'm', code: 'KeyM', windowsVirtualKeyCode: 77, modifiers: 2 }
  await input().send('Input.dispatchKeyEvent', { type: 'keyDown', ...command })
  // Mid-syllable the key must not reach a listener on the window; it is heard once, after the
  // syllable is whole.
  expect(heard).toEqual([])
  await whole()
  expect(heard).toEqual(['m 밥'])
})

test.each([
  ['Backspace', 'Backspace', 8, '0 사과 !'],
  ['a', 'KeyA', 65, '0 !'],
])('Ctrl+%s in mid-syllable finds it whole', async (key, code, windowsVirtualKeyCode, left) => {
  await userEvent.click(freeRow(0))
  await userEvent.keyboard('사과 ')
  await compose('밥')
  // Ctrl+Backspace then takes the whole word 밥 and leaves "사과 ", and Ctrl+A covers all, so the
  // sign replaces everything.
  await input().send('Input.dispatchKeyEvent', { type: 'keyDown', key, code, windowsVirtualKeyCode, modifiers: 2 })
  await whole()
  await userEvent.keyboard('!')
  expect(written()).toEqual([left])
})

test.each([
  ['comes in mid-syllable', () => userEvent.keyboard('{Enter}')],
  ['is a line break, without a key', () => finish('밥').then(() => finish('\n'))],
])('Enter leads on where it %s', async (_, enter) => {
  await userEvent.click(freeRow(0))
  await compose('밥')
  await enter()
  await expect.poll(() => field().value).toBe('')
  await userEvent.keyboard('콩')
  expect(written()).toEqual(['0 밥', '1 콩'])
})

test('the field keeps the focus from line to line: a syllable that has begun by then would be dropped', async () => {
  await userEvent.click(freeRow(0))
  await userEvent.keyboard('장보기')
  const first = field()
  const moves: Event[] = []
  const listening = new AbortController()
  onTestFinished(() => listening.abort())
  // Both events bubble up to the window, so even a short loss of focus between two lines would be
  // noted.
  for (const type of ['focusin', 'focusout'])
    addEventListener(type, (event) => moves.push(event), { signal: listening.signal })
  // From row 2 the way back goes over rows 1 and 0 and then out of the tasks into the comment.
  await userEvent.keyboard('{Enter}우유{Tab}빵{ArrowUp}{Shift>}{Tab}{/Shift}{Shift>}{Tab}{/Shift}')
  expect(field().getAttribute('aria-label')).toBe('COMMENT')
  await userEvent.keyboard('천천히')
  // The same element has served all the way, with no focus event: it was moved and not replaced.
  expect([field() === first, moves]).toEqual([true, []])
  expect(written()).toEqual(['0 장보기', '1 우유', '2 빵'])
  expect(plannerStore.getState().day(sampleEmptyDay).comment).toBe('천천히')
})

test('a syllable that is being composed is kept whole, whatever ends it', async () => {
  await userEvent.click(freeRow(0))
  for (const part of ['ㅇ', '우', '운']) await compose(part)
  // The store already holds the unfinished syllable, so what is typed does not depend on its end.
  expect(written()).toEqual(['0 운'])
  await finish('운')
  for (const part of ['ㄷ', '도', '동']) await compose(part)
  // Another page in the middle of the syllable.
  show(sampleDay)
  // 동 is not committed by any call here; turning the page is what ends it, and it has to be stored
  // with the day it was written on.
  await expect.poll(() => written()).toEqual(['0 운동'])
  expect(document.querySelector('textarea')).toBeNull()
})

test('what comes from elsewhere leaves the syllable alone that is being composed', async () => {
  await userEvent.click(freeRow(1))
  await finish('운')
  for (const part of ['ㄷ', '도']) await compose(part)
  const writing = field()
  flushSync(() =>
    plannerStore.applyLinked((data) => {
      const day = data.days[sampleEmptyDay]!
      // The new task is put in front, so the one being written slips from index 0 to 1 and is then
      // moved to row 3.
      day.tasks = [{ id: 'B0000000-0000-4000-8000-000000000001', text: '빵', mark: 0, row: 0 }, ...day.tasks]
      day.tasks[1]!.row = 3
    }),
  )
  // Has to replace 도 and not follow it, which works only if the composition survived the change.
  await compose('동')
  expect(written()).toEqual(['0 빵', '3 운동'])
  expect(field()).toBe(writing)
})

test('a task that moves elsewhere while a syllable is composed in it keeps the syllable', async () => {
  await userEvent.click(freeRow(1))
  await userEvent.keyboard('빵{ArrowUp}')
  for (const part of ['ㅇ', '우']) await compose(part)
  flushSync(() =>
    plannerStore.applyLinked((data) => {
      const day = data.days[sampleEmptyDay]!
      // The first in the list is the task being written in row 0, though 빵 was typed earlier. It
      // gets another row, and the reversal another index too.
      day.tasks[0]!.row = 3
      day.tasks.reverse()
    }),
  )
  await compose('운')
  await finish('운')
  expect(written()).toEqual(['1 빵', '3 운'])
})

test('a press opens a task at the pressed character', async () => {
  await userEvent.click(freeRow(0))
  await userEvent.keyboard('가나다라마바사')
  await userEvent.keyboard('{Escape}')
  const line = document.querySelector<HTMLElement>('[data-task-line]')!
  const text = [...document.querySelectorAll('div')].find(
    (div) => !div.children.length && div.textContent === '가나다라마바사',
  )!
  const [area, ink] = [line.getBoundingClientRect(), text.getBoundingClientRect()]
  // The position counts from the corner of the line, so the offset of the writing is added. One
  // pixel past three sevenths of seven equally wide letters is the gap behind 다.
  await userEvent.click(line, { position: { x: ink.x - area.x + (ink.width * 3) / 7 + 1, y: area.height / 2 } })
  expect(field().selectionStart).toBe(3)
  // The field lies exactly over the writing.
  await userEvent.keyboard('!')
  expect(written()).toEqual(['0 가나다!라마바사'])
})

test.each(HAND_FONT_IDS)('in the %s hand a long task is written on the lines that it stands on', async (hand) => {
  const before = currentHandFontId()
  // The hand is set for the whole module, so the one found before is put back for the tests that
  // follow.
  onTestFinished(() => setCurrentHandFont(before))
  // The font has to be there before the text is drawn, as the places of the breaks depend on the
  // widths of its letters.
  expect(await loadHandFontOnce(hand, 30_000)).toBe(true)
  flushSync(() => setCurrentHandFont(hand))
  const text = '도서관에 빌린 책을 돌려주고 오는 길에 우체국에 들러 소포를 부친 다음 빵집에서 식빵 사 오기'
  const id = plannerStore.addTask(sampleEmptyDay, 0)
  flushSync(() => plannerStore.setTaskText(sampleEmptyDay, id, text))
  // Each stands in an element of its own.
  const words = [...document.querySelectorAll('div')]
    .filter((div) => !div.children.length)
    .map((div) => div.textContent!)
  // The blank check is needed because every text includes the empty string.
  const lines = words.filter((line) => line && text.includes(line))
  // Joined without anything between them the drawn lines give the whole text, so the blanks at the
  // breaks are part of the lines and count in the sums below.
  expect([lines.join(''), lines.length > 2]).toEqual([text, true])

  await userEvent.click(document.querySelector('[data-task-line]')!, { position: { x: 1, y: 4 } })
  const starts = [field().selectionStart]
  for (const _ of lines.slice(1)) {
    await userEvent.keyboard('{ArrowDown}')
    starts.push(field().selectionStart)
  }
  // Each step down has to land on the first character of a drawn line, at the summed length of the
  // lines above it. So the field breaks the text where the page does.
  expect(starts).toEqual(lines.map((_, line) => lines.slice(0, line).join('').length))
  await userEvent.keyboard('{ArrowDown}아래')
  // One more step leaves the task. If it stands on three lines it covers rows 0 to 2, and the new
  // one goes to row 3.
  expect(written()).toEqual([`0 ${text}`, `${lines.length} 아래`])
})

test('all of a long task is seen while it is written, and the one right below it as well: a press there is for that one', async () => {
  // The task is added before its text is set, because setting needs the id that adding returns.
  const write = (row: number, text: string) =>
    flushSync(() => plannerStore.setTaskText(sampleEmptyDay, plannerStore.addTask(sampleEmptyDay, row), text))
  write(14, '장화')
  write(13, '두둑마다 짚을 고르게 덮고 물을 충분히 준 다음 이웃집에 들러 트럭을 돌려주고')
  await userEvent.click(document.querySelector('[data-task-line]')!)
  const { clientHeight, scrollHeight, scrollTop } = field()
  // Nothing is scrolled away and the content fits into the field, with one pixel allowed for
  // rounding.
  expect([scrollTop, scrollHeight <= clientHeight + 1]).toEqual([0, true])
  await userEvent.click(document.querySelector('[data-task-line]')!)
  await userEvent.keyboard(' 씻기')
  // The letters have gone to the task in row 14, so the open field of the long one above did not
  // catch the press.
  expect(written().at(-1)).toBe('14 장화 씻기')
})
