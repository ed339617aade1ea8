/*
 * Fills a limited field in a real browser by keys, composed syllables, pastes and drops, then
 * compares its text, its caret and the notes on the page. A new field for five characters gets the
 * focus before each test, and a test that needs other limits changes the field or the page first.
 * editing.ts is imported for what it does on loading, since no name is taken from it.
 */
import { beforeEach, expect, test } from 'vitest'
import { cdp, userEvent } from 'vitest/browser'
import '../state/editing.ts'

const told = () => document.querySelectorAll('[role=status]').length
const field = () => document.querySelector('textarea')!
/** What the page hears. */
const heard: string[] = []

beforeEach(() => {
  document.body.innerHTML = '<textarea data-limit="5"></textarea>'
  field().addEventListener('input', () => heard.push(field().value))
  field().focus()
  heard.length = 0
})

const send = (method: string, params: object) =>
  (cdp() as unknown as { send(method: string, params: object): Promise<void> }).send(method, params)
const show = (text: string) =>
  send('Input.imeSetComposition', { text, selectionStart: text.length, selectionEnd: text.length })

/**
 * Each step replaces the syllable shown before it. The insertText at the end makes the last one
 * final, which is when fitSyllable can judge it.
 */
async function compose(...steps: string[]): Promise<void> {
  for (const text of steps) await show(text)
  await send('Input.insertText', { text: steps.at(-1)! })
}

const seven = { type: 'keyDown', key: '7', text: '7', windowsVirtualKeyCode: 55 }

/** The browser itself inserts what nobody has stopped. */
function paste(text: string): void {
  const init = { inputType: 'insertFromPaste', data: text, bubbles: true, cancelable: true }
  // A scripted event puts nothing in by itself. Where takeWhatFits has prevented it, the part that
  // fits stands there already, and inserting again would go past the limit.
  if (field().dispatchEvent(new InputEvent('beforeinput', init))) document.execCommand('insertText', false, text)
}

/**
 * Each starts from abcd with the caret after b and room for one more. Of two balloons one stays,
 * and the caret is at 4, since a balloon is one character for the limit but two units for a
 * selection. Of 가나다, 4 + 3 − 5 = 2 characters go and 가 stays.
 */
const cases: [name: string, type: () => Promise<void> | void, text: string, caret: number, tells: number][] = [
  ['letters', () => userEvent.keyboard('xy'), 'abxcd', 3, 1],
  ['a paste', () => paste('🎈🎈'), 'ab🎈cd', 4, 1],
  ['a syllable', () => compose('ㄴ', '나'), 'ab나cd', 3, 0],
  ['a syllable too many', async () => (await compose('ㄴ', '나'), await compose('ㄷ', '다')), 'ab나cd', 3, 1],
  ['a long word that is composed', () => compose('가나다'), 'ab가cd', 3, 1],
]
for (const [name, type, text, caret, tells] of cases)
  test(`a full field keeps of ${name} what fits, tells of the rest, and one undo takes it back`, async () => {
    await userEvent.keyboard('abcd')
    // Moving the caret also parts abcd from what comes next in the undo history, so one undo ends
    // at abcd and not at an empty field.
    field().setSelectionRange(2, 2)
    await type()
    expect([field().value, field().selectionStart, field().selectionEnd]).toEqual([text, caret, caret])
    expect([heard.at(-1), heard.filter((words) => [...words].length > 5), told()]).toEqual([text, [], tells])
    await userEvent.keyboard('{Control>}z{/Control}')
    expect([field().value, field().selectionStart]).toEqual(['abcd', 2])
  })

const full: [after: string, press: () => Promise<void>][] = [
  ['a paste', async () => {}],
  // On a busy computer.
  ['a key that it has overtaken', () => send('Input.dispatchKeyEvent', { ...seven, timestamp: Date.now() / 1000 - 1 })],
]
for (const [after, press] of full)
  test(`a syllable that finds no room after ${after} takes nothing with it`, async () => {
    // Cut to abcde, the field is full. With the syllable 6 − 5 = 1 character is too much, and just
    // that one may go.
    paste('abcdefgh')
    await show('ㄷ')
    await press()
    await compose('다')
    expect([field().value, heard.at(-1)]).toEqual(['abcde', 'abcde'])
  })

test('Ctrl+Z in a syllable that finds no room is heard before the next letter', async () => {
  await userEvent.keyboard('abcde')
  await show('나')
  const undo = { type: 'rawKeyDown', key: 'z', code: 'KeyZ', windowsVirtualKeyCode: 90, modifiers: 2 }
  // Ctrl has ended it: the input method takes it out, and puts it in whole.
  await Promise.all([
    send('Input.dispatchKeyEvent', undo),
    show(''),
    send('Input.insertText', { text: '나' }),
    userEvent.keyboard('x'),
  ])
  // The four were sent without waiting for one another, so x was under way before undo was
  // answered. Undo has to empty the full field first, or x would find no room.
  expect(field().value).toBe('x')
})

test('each full field tells it once, where it is', async () => {
  // Adding to innerHTML builds the first field anew as well, without its focus and listener, so
  // each field is focused in the loop.
  document.body.innerHTML += '<textarea data-limit="2" style="display: block; margin-top: 60px"></textarea>'
  const places: string[] = []
  for (const each of document.querySelectorAll('textarea')) {
    each.focus()
    await userEvent.keyboard('abcdefgh')
    expect(told()).toBe(1)
    places.push(document.querySelector<HTMLElement>('[role=status]')!.style.top)
  }
  // On paper one field goes along from line to line.
  field().style.marginTop = '120px'
  field().focus()
  await userEvent.keyboard('x')
  places.push(document.querySelector<HTMLElement>('[role=status]')!.style.top)
  expect([told(), new Set(places).size]).toEqual([1, 3])
})

test('what is told about a text that was cut ends once another takes its place, and covers nothing below it', async () => {
  field().style.marginTop = '120px'
  await userEvent.keyboard('abcdefgh')
  const note = document.querySelector<HTMLElement>('[role=status]')!
  expect(parseFloat(note.style.top) + note.offsetHeight).toBeLessThan(field().getBoundingClientRect().top)
  await userEvent.keyboard('{Control>}a{/Control}xy')
  expect([field().value, told()]).toEqual(['xy', 0])
  // Only abc fits behind xy. takeWhatFits moves the caret away and back before it inserts, so undo
  // takes the paste alone.
  paste('abcdefgh')
  expect(told()).toBe(1)
  await userEvent.keyboard('{Control>}z{/Control}')
  expect([field().value, told()]).toEqual(['xy', 0])
})

test('lines that find no room stay away, and the writer is told', async () => {
  Object.assign(field().dataset, { limit: 50, lines: 3 })
  await userEvent.keyboard('a{Enter}')
  expect(told()).toBe(0)
  // The caret is in the second line, so 3 − 2 + 1 = 2 lines may come: b goes on in that line, c
  // takes the third, and d is left out.
  paste('b\nc\nd')
  expect([field().value, told()]).toEqual(['a\nb\nc', 1])
  await userEvent.keyboard('{Enter}!')
  expect(field().value).toBe('a\nb\nc!')
})

const drop = async (text: string, x: number, y: number) => {
  const data = { items: [{ mimeType: 'text/plain', data: text }], dragOperationsMask: 1 }
  for (const type of ['dragEnter', 'dragOver', 'drop']) await send('Input.dispatchDragEvent', { type, x, y, data })
}

test('text that comes with line signs of other programs has its lines in any field, also where it is dropped', async () => {
  const signs = 'a\u2028b\u2029c\vd\fe\u0085f\ng'
  const lines = 'a\nb\nc\nd\ne\nf\ng'
  // Without a limit takeWhatFits still steps in, because the line signs have to change. With 50
  // there is room for all 14 characters.
  for (const limit of ['', 'data-limit="50"']) {
    document.body.innerHTML = `<textarea ${limit} style="position: fixed; inset: 0"></textarea>`
    field().focus()
    await userEvent.keyboard('1')
    paste(signs)
    expect(field().value).toBe(`1${lines}`)
    await userEvent.keyboard('{Control>}z{/Control}')
    expect(field().value).toBe('1')
    await drop(signs, 3, 8)
    await expect.poll(() => field().value).toBe(`${lines}1`)
  }
})

test('blank lines between pasted paragraphs give way to words, and breaks that keep words apart stay', async () => {
  Object.assign(field().dataset, { limit: 50, lines: 3 })
  paste('\na\n\nb\n\nc\n')
  expect([field().value, told()]).toEqual(['a\nb\nc', 0])
  field().value = 'a'
  field().setSelectionRange(1, 1)
  // Four lines come where three may. The blank one goes, but the first break stays, or b would run
  // into a.
  paste('\nb\n\nc')
  expect([field().value, told()]).toEqual(['a\nb\nc', 0])
})

test('a paste over a selection takes its place, and a longer text from earlier days stays', async () => {
  field().value = 'abcde'
  field().setSelectionRange(1, 3)
  paste('12345')
  expect(field().value).toBe('a12de')
  field().value = 'abcdefgh'
  await userEvent.keyboard('{End}x')
  expect(field().value).toBe('abcdefgh')
})

const replacements: [name: string, type: () => Promise<void> | void, text: string][] = [
  ['letters', () => userEvent.keyboard('123'), 'a123efgh'],
  ['a paste', () => paste('123'), 'a123efgh'],
  ['syllables', async () => (await compose('ㄴ', '나'), await compose('ㄷ', '다')), 'a나다efgh'],
]
for (const [name, type, text] of replacements)
  test(`in a text that is longer since earlier days ${name} may take the place of as many others`, async () => {
    field().value = 'abcdefgh'
    field().setSelectionRange(1, 4)
    await type()
    expect([field().value, told()]).toEqual([text, 0])
    await userEvent.keyboard('ijk')
    expect([[...field().value].length, told()]).toEqual([8, 1])
    // The old length of 8 counts only while the text is over its limit. Once 1 has replaced it
    // all, the limit is 5 again and the 6 is left out.
    await userEvent.keyboard('{Control>}a{/Control}123456')
    expect(field().value).toBe('12345')
  })
