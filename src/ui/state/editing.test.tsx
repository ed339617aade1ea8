// What the undo keys lead back and forth to in a field that keeps its own steps, such as a memo pad beside the paper.
import { beforeEach, expect, test, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import { compose } from '../input/testing.ts'
import { beginBelow, writing } from './editing.ts'

/**
 * Looked up anew at each call, because each test may put other markup into the body.
 */
const field = () => document.querySelector('textarea')!
beforeEach(() => {
  document.body.innerHTML = '<textarea>물병</textarea>'
  field().focus()
  field().setSelectionRange(2, 2)
})

/**
 * Holds Control for one key at a time and notes the text after each, so a step that takes back too
 * much shows where it happened.
 */
async function step(...keys: string[]): Promise<string[]> {
  const texts: string[] = []
  for (const key of keys) {
    await userEvent.keyboard(`{Control>}${key}{/Control}`)
    texts.push(field().value)
  }
  return texts
}

test('words of their own below a text are taken back and done again as they were, whatever their length', async () => {
  // Nothing is inserted yet: the line break comes with the first letter, so a single undo takes
  // both away.
  beginBelow(field())
  await compose('ㄴ 나 남 - 나 무 - 무')
  expect([field().value, ...(await step('z', 'y', 'z'))]).toEqual(['물병\n나무', '물병', '물병\n나무', '물병'])
  // After the last undo the text is 물병 again, the one that beginBelow remembered, so 바 gets a line
  // of its own too.
  await compose('ㅂ 바 - 바')
  expect([field().value, ...(await step('z', 'y', 'z'))]).toEqual(['물병\n바', '물병', '물병\n바', '물병'])
})

test('what is written after a step was taken back is taken back without what stands before it', async () => {
  // Enter begins a run, and "two" goes on with it, so one undo removes the break and the word
  // together.
  await userEvent.keyboard('one{Enter}two')
  expect(await step('z')).toEqual(['물병one'])
  await userEvent.keyboard(' six')
  expect(await step('z', 'z')).toEqual(['물병one', '물병'])
})

test('syllables that follow minutes later are taken back without those from before, though the last one stayed open', async () => {
  // 무 has no closing dash and stays open, so a pause has to part the runs even in mid-syllable.
  await compose('ㄴ 나 남 - 나 무')
  const later = Date.now() + 2 * 60_000
  const clock = vi.spyOn(Date, 'now').mockImplementation(() => later)
  await compose('- 무 ㅂ 바 받 - 바 다 - 다')
  clock.mockRestore()
  expect([field().value, ...(await step('z', 'z'))]).toEqual(['물병나무바다', '물병나무', '물병'])
})

test('a syllable goes with its field', async () => {
  await compose('ㅎ 하')
  expect(writing.composing).toBe(true)
  // The focusout listener has to clear the state here.
  field().remove()
  expect(writing.composing).toBe(false)
})

test('Up and Down lead along fields that stand in a column, and stay in the last one', async () => {
  // The empty second inputs have another left edge and must be skipped; a word that landed in one
  // would show up in names().
  document.body.innerHTML = ['식비', '교통', '책'].map((name) => `<div><input value="${name}"><input></div>`).join('')
  const names = () => [...document.querySelectorAll('input')].map(({ value }) => value).filter((text) => text !== '')
  document.querySelector('input')!.focus()
  // Arriving by arrow selects the whole text, so 차비 replaces 교통. The second ArrowDown finds no
  // further field and stays in 책.
  await userEvent.keyboard('{End}비{ArrowDown}차비{ArrowDown}{ArrowDown}{End}방{ArrowUp}{End}!')
  expect(names()).toEqual(['식비비', '차비!', '책방'])
})

const ROWS = 'aaaa bbbb cccc dddd'
/**
 * Lands in the first row, to the right of bbbb.
 */
const press = () => userEvent.click(field(), { position: { x: 136, y: 12 } })

// The first row ends at offset 9, before the blank, and the next begins at 10. Typing " x" at 9
// gives "bbbb x cccc"; at 10 it would give "bbbb  xcccc". Enter is the exception: its break goes
// behind the blank.
test.each<[does: string, act: () => Promise<unknown>, becomes: string]>([
  ['a word more behind End', () => userEvent.keyboard('{End} x'), 'aaaa bbbb x cccc dddd'],
  [
    'one with an open syllable',
    () => userEvent.keyboard('{End}').then(() => compose('ㄷ 도')),
    'aaaa bbbb도 cccc dddd',
  ],
  ['one behind a press', () => press().then(() => userEvent.keyboard(' x')), 'aaaa bbbb x cccc dddd'],
  ['a letter rubbed out', () => userEvent.keyboard('{End}{Backspace}x'), 'aaaa bbbx cccc dddd'],
  ['the next row joined', () => userEvent.keyboard('{End}{Delete}'), 'aaaa bbbbcccc dddd'],
  ['another end', () => userEvent.keyboard('{Shift>}{End}{/Shift}x'), 'aax cccc dddd'],
  ['no end', () => userEvent.keyboard('{Shift>}{End}{/Shift}{Delete}'), 'aa cccc dddd'],
  ['another row', () => userEvent.keyboard('{End}{Shift>}{Home}{/Shift}x'), 'x cccc dddd'],
  ['a new line', () => userEvent.keyboard('{End}{Enter}x'), 'aaaa bbbb \nxcccc dddd'],
  [
    'a word in front of the next row',
    () => userEvent.keyboard('{End}{ArrowRight}{ArrowLeft}x'),
    'aaaa bbbb xcccc dddd',
  ],
  ['a word parted in two', () => userEvent.keyboard('{End}{ArrowRight}{ArrowRight} x'), 'aaaa bbbb cc xcc dddd'],
])('the words of a row that wraps stay apart from those of the next: %s', async (_, act, becomes) => {
  // Twelve signs hold "aaaa bbbb" but not "cccc" as well, so the wrap falls between them without a
  // line break in the value.
  document.body.innerHTML = `<textarea style="font: 20px monospace; width: 12ch; padding: 0">${ROWS}</textarea>`
  field().focus()
  field().setSelectionRange(2, 2)
  await act()
  expect(field().value).toBe(becomes)
})
