/*
 * Drives the ruled field and the short handwritten field in a real browser, with presses, keys,
 * pastes and input method events, and checks what they store and show. A test usually renders
 * through `show`, begins an edit by a press or by `beginEdit`, types, and then compares `written`,
 * the text last handed to `onChange`, with the value of the textarea. `Ruled` keeps the text as a
 * caller would, and `othersWrite` changes it from outside while an edit is open. Both variables
 * belong to the module and outlive a test, so a test that may read `written` before anything is
 * typed sets it first.
 */
import { useEffect, useState } from 'react'
import { flushSync } from 'react-dom'
import { createRoot, type Root } from 'react-dom/client'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { cdp, userEvent } from 'vitest/browser'
import { padTextLineCount } from '../../core/lettering/ruled-text.ts'
import { TextFit } from '../../core/lettering/text-fit.ts'
import { followTypedAhead, typeAhead } from '../../ui/input/type-ahead.ts'
import { beginEdit, endEdit } from '../../ui/state/editing.ts'
import { flashSearchHit } from '../../ui/state/search-flash.ts'
import { endNote } from '../../ui/overlays/note.ts'
import { HandTextField } from './hand-field.tsx'
import { RuledTextField } from './ruled-field.tsx'
import type { RuledTextFieldProps } from './ruled-slots.ts'

followTypedAhead()

let root: Root
// Each test renders into a div of its own, appended to the body so that presses, focus and layout
// are real.
beforeEach(() => {
  root = createRoot(document.body.appendChild(document.createElement('div')))
})
// The edit is kept in a store outside React, so unmounting alone would not be sure to end it. It
// is ended first, while the component that may still hand over its text is mounted.
afterEach(() => {
  endEdit()
  root.unmount()
})

/**
 * Three rows of 40 from the top, so a press at y 20 falls in the first row, 60 in the second and
 * 100 in the third. The position of a press and the value of `scrollTop` in the tests below follow
 * from these numbers.
 */
const slots = { top: 0, pitch: 40, count: 3, left: 0, width: 300, fs: 24 }
let written = ''
/**
 * Set when `Ruled` mounts, so it can be called only after `show`. It goes past `onChange`:
 * `written` keeps its old text until the field itself reports a change.
 */
let othersWrite: (text: string) => void
/**
 * Records the text before it is handed back as the new value, so `written` is current even before
 * React has rendered.
 */
const writing = (show: (text: string) => void) => (text: string) => {
  written = text
  show(text)
}

/**
 * `start` counts only on mount; another text needs a new `key`. The remaining props are spread
 * last, so a test can replace any default, even `onChange`, and then neither `written` nor the
 * value follows the typing.
 */
function Ruled({ start = '', ...more }: Partial<RuledTextFieldProps> & { start?: string }) {
  const [value, setValue] = useState(start)
  useEffect(() => {
    // Rendered at once, so the next key meets a field that has already been given the other text.
    othersWrite = (text) => flushSync(() => setValue(text))
  }, [])
  return (
    <RuledTextField
      value={value}
      onChange={writing(setValue)}
      fieldKey="ruled"
      slots={slots}
      max={200}
      interactive
      label="Note"
      {...more}
    />
  )
}
/**
 * The elements are in the document when this returns, so a test can query them on its next line.
 */
const show = (element: React.ReactNode) => flushSync(() => root.render(element))
/**
 * Looked up anew on each call, because a textarea exists only while something is edited and may be
 * another element the next time.
 */
const area = () => document.querySelector('textarea')!

// A press at y 100 is in the third row. '첫 줄' takes the first, so two line breaks come in front of
// the caret, at offset 3 + 2 = 5. They must not stay in the text when the edit ends without a
// word, but do stay once '셋째' stands behind them.
test('writing starts on the pressed row, and rows that were not written on are dropped', async () => {
  written = '첫 줄'
  show(<Ruled start={written} />)
  const press = () => document.querySelector<HTMLElement>('[data-ruled-field]')!
  await userEvent.click(press(), { position: { x: 20, y: 100 } })
  expect(area().selectionStart).toBe('첫 줄\n\n'.length)
  flushSync(endEdit)
  expect(written).toBe('첫 줄')
  await userEvent.click(press(), { position: { x: 20, y: 100 } })
  await userEvent.keyboard('셋째')
  expect(written).toBe('첫 줄\n\n셋째')
})

// The press at y 60 starts in the second row of an empty text. If 'sun' arrives in the first row,
// 'rain' stays in the second; if 'sun' takes the second, 'rain' moves below it; if 'sun' is in the
// third, it stays there and 'rain' comes above.
test.each([
  ['first row', 'sun', 'sun\nrain'],
  ['same row', '\nsun', '\nsun\nrain'],
  ['row below', '\n\nsun', '\nrain\nsun'],
])('writing has a row to itself when somebody else begins in the %s meanwhile', async (_, theirs, both) => {
  show(<Ruled />)
  await userEvent.click(document.querySelector<HTMLElement>('[data-ruled-field]')!, { position: { x: 20, y: 60 } })
  othersWrite(theirs)
  await userEvent.keyboard('rain')
  expect([written, area().value]).toEqual([both, both])
})

// Enter after 'sun' opens an empty line that nobody else knows of, and the text from outside comes
// without it. The line has to be found again by its neighbour: it stays behind 'sun', whether
// 'moon' was put above that or below.
test.each([
  ['below what others change, though they leave no empty lines', 'moon\nsun', 'moon\nsun\nrain'],
  ['apart from what somebody else writes in the same one', 'sun\nmoon', 'sun\nrain\nmoon'],
])('a line that was just begun stays %s', async (_, theirs, both) => {
  show(<Ruled start="sun" />)
  flushSync(() => beginEdit('ruled'))
  await userEvent.keyboard('{Enter}')
  othersWrite(theirs)
  await userEvent.keyboard('rain')
  expect([written, area().value]).toEqual([both, both])
})

// The edit begins with the whole of '10500' marked, so the first key replaces it. With '' nothing
// is typed before '11000' arrives, and the mark must cover the new text too. With '90' typed
// already, the later '00' must join that and not '11000'.
test.each([
  ['an amount', { isValue: true, oneLine: true }, ['', '9000'], '9000'],
  ['an amount that is being typed', { isValue: true, oneLine: true }, ['90', '00'], '9000'],
  ['a line', { oneLine: true }, ['', 'Tea'], 'Tea'],
] as const)('what somebody else sets in %s is never joined with what takes its place', async (_, kind, typed, left) => {
  show(<Ruled start="10500" {...kind} />)
  flushSync(() => beginEdit('ruled', 'press', 'all'))
  if (typed[0]) await userEvent.keyboard(typed[0])
  // Lets timers that are already due run, so the change from outside meets a field that has
  // settled.
  await new Promise((done) => setTimeout(done))
  othersWrite('11000')
  await userEvent.keyboard(typed[1])
  expect([written, area().value]).toEqual([left, left])
})

// All three rows are taken, so neither Enter finds a fourth. Instead of running into '셋째', the
// next word is set off by a single blank, however often Enter was pressed. The rule holds with a
// `fits` that counts drawn rows and without one.
test.each([
  ['a note', undefined],
  ['a box', (text: string) => padTextLineCount(text, slots.fs, slots.width, 'classic') <= slots.count],
])('words typed after the last row of %s is ended stay apart from it', async (_, fits) => {
  show(<Ruled start={'첫 줄\n둘째\n셋째'} fits={fits} />)
  flushSync(() => beginEdit('ruled'))
  await userEvent.keyboard('{Enter}{Enter}넷째')
  expect([written, area().value]).toEqual(['첫 줄\n둘째\n셋째 넷째', '첫 줄\n둘째\n셋째 넷째'])
})

// Offset 3 is the end of 'sun'. One more letter still leaves three rows, so no note appears; the
// long words then wrap and push 'rain' out of sight.
test('whoever writes words that are out of sight afterwards, or pushes others there, is told', async () => {
  const told = () => document.querySelector('.qm-note')?.textContent ?? null
  show(<Ruled start={'sun\nmoon\nrain'} ellipsis />)
  flushSync(() => beginEdit('ruled', 'key', 3))
  await userEvent.keyboard('s')
  expect(told()).toBeNull()
  await userEvent.keyboard(' that are high above the clouds today')
  expect(told()).toBe('글이 길어서 여기에 다 보이지 않아요.')
  flushSync(endEdit)
  expect(rows().at(-1)).toBe('moon…')
  // The first note is taken away, so the one expected below can only come from the second edit,
  // whose 'y' is itself written out of sight.
  endNote()
  flushSync(() => beginEdit('ruled'))
  await userEvent.keyboard('{End}y')
  expect([written.slice(-5), told()]).toEqual(['rainy', '글이 길어서 여기에 다 보이지 않아요.'])
})

// Six rows are in the text and three fit the field. Scrolled by 0, 40 and 120, the field shows the
// rows from index 0, 1 and 3, and the marked part has to be exactly those three.
test('Ctrl+A marks the rows that can be seen, and what is written in their place keeps apart from the others', async () => {
  const rows = ['one', 'two words', 'three', 'four', 'five', 'six']
  const marked = async (key: string, top: number) => {
    // A new `key` mounts a fresh component for each round, so the scroll position and the
    // selection of the round before are gone.
    show(<Ruled key={key} start={rows.join('\n')} />)
    flushSync(() => beginEdit('ruled', 'press', 0))
    await Promise.resolve()
    area().scrollTop = top
    await userEvent.keyboard('{Control>}a{/Control}')
    const { value, selectionStart, selectionEnd } = area()
    endEdit()
    return value.slice(selectionStart, selectionEnd)
  }
  const parts = [await marked('top', 0), await marked('middle', 40), await marked('end', 120)]
  expect(parts).toEqual([rows.slice(0, 3), rows.slice(1, 4), rows.slice(3)].map((part) => part.join('\n')))
})

// The nine words wrap to more rows than the field has, so it must scroll by at least one pitch. A
// remainder of 0 means that the writing still stands on the ruled lines, not between them.
test('a text that goes on below its last row stays on the lines while it is written', async () => {
  show(<Ruled start={'가나다라마바사 '.repeat(9)} />)
  flushSync(() => beginEdit('ruled'))
  await userEvent.keyboard('{End}아')
  await expect.poll(() => area().scrollTop).toBeGreaterThanOrEqual(slots.pitch)
  await expect.poll(() => area().scrollTop % slots.pitch).toBe(0)
})

/**
 * The drawn rows are siblings of the press area and may stand before or after it. The two halves
 * of the selector take both sides and leave out the area itself; the result is in document order.
 */
const rows = () =>
  [...document.querySelectorAll('[data-ruled-field] ~ *, :has(~ [data-ruled-field])')].map((row) => row.textContent)

// Four lines for three rows: one empty line in front is left out, which brings 'one' to the second
// row. A press there must count the hidden line, hence offset 2, and the textarea, which holds the
// whole text, is scrolled by one row to match.
test('empty rows in front give way to words that were begun low and need the room, also while these are written', async () => {
  show(<Ruled start={'\n\none\ntwo'} ellipsis />)
  expect(rows()).toEqual(['', 'one', 'two'])
  await userEvent.click(document.querySelector<HTMLElement>('[data-ruled-field]')!, { position: { x: 1, y: 60 } })
  expect([area().selectionStart, area().scrollTop]).toEqual([2, slots.pitch])
})

// The text fills three rows, two of them empty. Each new line lets one empty row give way on
// paper, but the stored text keeps both breaks, so only the drawn rows lose them.
test.each(['Enter', 'ArrowDown'])(
  '%s also leads to a new row where an empty one in front can give way',
  async (key) => {
    show(<Ruled start={'\n\none'} ellipsis />)
    flushSync(() => beginEdit('ruled'))
    await userEvent.keyboard(`{${key}}two{${key}}three`)
    expect(written).toBe('\n\none\ntwo\nthree')
    flushSync(endEdit)
    expect(rows()).toEqual(['one', 'two', 'three'])
  },
)

test('words that a search finds below the last row are seen, and a press on them writes there', async () => {
  const start = Array.from({ length: 9 }, (_, at) => `${at} line`).join('\n')
  show(<Ruled start={start} />)
  flushSync(() => flashSearchHit({ kind: 'daily' }, null, { key: 'ruled', offset: start.indexOf('5') }))
  expect(rows()).toEqual(['… line', '5 line', '6 line'])
  await userEvent.click(document.querySelector<HTMLElement>('[data-ruled-field]')!, { position: { x: 290, y: 60 } })
  expect(area().selectionStart).toBe(start.indexOf('\n6'))
  flushSync(endEdit)
  expect(rows()).toEqual(['0 line', '1 line', '2 line'])
})

// `full` is the longest run of '가' that still fits three rows. The open syllable is shown although
// it has no room, but the field must not scroll for it; only when it is put in whole does the
// limit take it back.
test('a composed syllable that finds no room scrolls no words away, and is taken back', async () => {
  const fits = (text: string) => padTextLineCount(text, slots.fs, slots.width, 'classic') <= slots.count
  let full = '가'
  while (fits(`${full}가`)) full += '가'
  show(<Ruled start={full} fits={fits} />)
  flushSync(() => beginEdit('ruled'))
  // Compositions are sent through the browser's debugging protocol, which opens, changes and
  // closes them as an input method does. The cast gives the session the one method that is used
  // here.
  const input = cdp() as unknown as { send(method: string, params: object): Promise<void> }
  for (const text of ['ㄴ', '나'])
    await input.send('Input.imeSetComposition', { text, selectionStart: 1, selectionEnd: 1 })
  await expect.poll(() => [area().value, area().scrollTop]).toEqual([`${full}나`, 0])
  await input.send('Input.insertText', { text: '나' })
  await expect.poll(() => [written, area().value]).toEqual([full, full])
})

test('a full field takes no narrow letters of the words that it refuses, but others once the caret was elsewhere', async () => {
  const fits = (text: string) => padTextLineCount(text, slots.fs, slots.width, 'classic') < 2
  let full = 'W'
  while (fits(`${full}W`)) full += 'W'
  // Exchanges wide letters for narrow ones, one at a time, until there is room for another 'i' but
  // not for a 'W'. The next line proves that this state was reached.
  while (!fits(`${full}i`)) full = full.replace('W', 'i')
  expect([fits(`${full}i`), fits(`${full}W`)]).toEqual([true, false])
  written = full
  show(<Ruled start={full} fits={fits} />)
  flushSync(() => beginEdit('ruled'))
  // 'W' finds no room, so the rest of its word is refused as well, though each 'i' alone would
  // fit; otherwise a torn word such as 'iil' would be left. Enter does not lift this, but moving
  // the caret away and back does.
  await userEvent.keyboard('Wiil{Enter}i')
  expect([written, area().value]).toEqual([full, full])
  await userEvent.keyboard('{ArrowLeft}{ArrowRight}i')
  expect([written, area().value]).toEqual([`${full}i`, `${full}i`])
})

// The press at y 60 opens an empty second row, and the one at y 20 goes back behind 'sun'. Three
// lines fill the field exactly, so 'rain' has room only if the row that was merely pressed no
// longer counts.
test('a row that was only pressed takes no room from a text that is written above it', async () => {
  const fits = (text: string) => padTextLineCount(text, slots.fs, slots.width, 'classic') <= slots.count
  show(<Ruled start="sun" fits={fits} />)
  // The first press meets the press area, the second may meet the textarea of the open edit, so
  // either is accepted.
  const press = (y: number) =>
    userEvent.click(document.querySelector<HTMLElement>('[data-ruled-field], textarea')!, { position: { x: 290, y } })
  await press(60)
  await press(20)
  await userEvent.keyboard('{Enter}moon{Enter}rain{Escape}')
  expect(written).toBe('sun\nmoon\nrain')
})

// The paste lands between '가' and '나' and is cut until one row holds it all. The text that was
// behind the caret stays: '나' is still last, and the caret is just before it, at length - 1. That
// one more '가' no longer fits shows that not too much was cut.
test('a paste keeps as much as fits, and a full field takes no blanks', async () => {
  const fits = (text: string) => TextFit.lineRanges(text, slots.fs, slots.width, 'classic').length < 2
  written = ''
  show(<Ruled start="가나" fits={fits} />)
  flushSync(() => beginEdit('ruled'))
  area().setSelectionRange(1, 1)
  // As a paste: it comes in one piece, and the caret was put there by no key.
  area().dispatchEvent(new ClipboardEvent('paste', { bubbles: true }))
  document.execCommand('insertText', false, '라마바사'.repeat(20))
  await expect.poll(() => written.length).toBeGreaterThan(10)
  expect([written.slice(0, 4), written.at(-1), fits(written), fits(`${written}가`)]).toEqual([
    '가라마바',
    '나',
    true,
    false,
  ])
  await expect.poll(() => [area().value, area().selectionStart]).toEqual([written, written.length - 1])
  const full = written
  // Blanks at the end of a row may not change its measured width, so they need a rule of their
  // own: of five, at most one may stay.
  await userEvent.keyboard('{End}     ')
  expect([written.trimEnd(), written.length - full.length < 2]).toEqual([full, true])
})

// 'one\ntwo\n' is 8 long, so the caret stands in the empty third row. Breaks in the paste find no
// further row and become blanks: one between words, even for three breaks in a row, and two
// between the numbers.
test.each([
  ['fourth\nfifth', 'fourth fifth'],
  ['500\n700\n', '500  700 '],
  ['fourth\n\n\nfifth', 'fourth fifth'],
])('lines that are pasted on the last row and find none of their own go on in it: %j', async (pasted, last) => {
  const fits = (text: string) => padTextLineCount(text, slots.fs, slots.width, 'classic') <= slots.count
  show(<Ruled start={'one\ntwo\n'} fits={fits} />)
  flushSync(() => beginEdit('ruled'))
  area().setSelectionRange(8, 8)
  document.execCommand('insertText', false, pasted)
  await expect.poll(() => [written, area().value]).toEqual(Array(2).fill(`one\ntwo\n${last}`))
})

// The marked text is longer than the paste, so a comparison of lengths would let all four lines
// in. The limit has to hold for the result: three rows, with 'd' going on in the last.
test('a paste in place of a longer text keeps no more lines than there are rows', async () => {
  const fits = (text: string) => text.split('\n').length <= 3
  show(<Ruled start={'a longer line\nand another\none'} fits={fits} />)
  flushSync(() => beginEdit('ruled'))
  await userEvent.keyboard('{Control>}a{/Control}')
  area().dispatchEvent(new ClipboardEvent('paste', { bubbles: true }))
  document.execCommand('insertText', false, 'a\nb\nc\nd')
  await expect.poll(() => [written, area().value]).toEqual(Array(2).fill('a\nb\nc d'))
})

// Four lines fail `fits` before anything is typed, so a plain check would refuse each key. Offsets
// 8 to 13 are 'three'; 'third' in its place makes the text no longer and is taken, while '!' would
// add to it and is refused.
test('in a text that has too many rows since earlier days other words may take the place of some', async () => {
  const fits = (text: string) => text.split('\n').length <= 3
  show(<Ruled start={'one\ntwo\nthree\nfour'} fits={fits} />)
  flushSync(() => beginEdit('ruled'))
  area().setSelectionRange(8, 13)
  await userEvent.keyboard('third')
  await expect.poll(() => written).toBe('one\ntwo\nthird\nfour')
  await userEvent.keyboard('{End}!')
  await expect.poll(() => [written, area().value]).toEqual(Array(2).fill('one\ntwo\nthird\nfour'))
})

// 'ab' and the open 'ㅅ' are typed while no edit has begun, and the composition goes on into the
// field. In '가나' the press was at offset 1, so the result is '가ab시c나' with the caret at 5, behind
// 'c'.
test.each(['가나', ''])('words typed before their field is there go where it was pressed, in %j', async (start) => {
  written = ''
  show(<Ruled start={start} />)
  typeAhead()
  const input = cdp() as unknown as { send(method: string, params: object): Promise<void> }
  const compose = (text: string) => input.send('Input.imeSetComposition', { text, selectionStart: 1, selectionEnd: 1 })
  await userEvent.keyboard('ab')
  await compose('ㅅ')
  flushSync(() => beginEdit('ruled', 'press', Math.min(1, start.length)))
  await compose('시')
  await input.send('Input.insertText', { text: '시' })
  await userEvent.keyboard('c')
  const words = start ? '가ab시c나' : 'ab시c'
  expect([written, area().value, area().selectionStart]).toEqual([words, words, words.indexOf('c') + 1])
})

// An emptied composition may mean two things, and only what follows tells them apart. At first '나'
// leaves the textarea, but `written` keeps it, and putting it in whole must not double it. With
// 'ㄷ' nothing follows, so after a while it counts as deleted. With '다' the Enter that follows
// settles it at once.
test('a syllable that an input method takes out to put it in whole was never deleted; one that is taken back was', async () => {
  show(<Ruled start="가" />)
  flushSync(() => beginEdit('ruled'))
  const input = cdp() as unknown as { send(method: string, params: object): Promise<void> }
  const compose = (text: string) => input.send('Input.imeSetComposition', { text, selectionStart: 1, selectionEnd: 1 })
  for (const text of ['ㄴ', '나', '']) {
    await compose(text)
    if (text) expect(written).toBe(`가${text}`)
  }
  expect([written, area().value]).toEqual(['가나', '가'])
  othersWrite(written)
  await input.send('Input.insertText', { text: '나' })
  expect([written, area().value]).toEqual(['가나', '가나'])
  for (const text of ['ㄷ', '']) await compose(text)
  await expect.poll(() => [written, area().value]).toEqual(['가나', '가나'])
  await compose('다')
  await compose('')
  await userEvent.keyboard('{Enter}')
  expect([written, area().value]).toEqual(['가나\n', '가나\n'])
})

// The text is full at four characters and the caret stands at 1. '마' is refused when it is put in
// whole, while the open '바' is still shown, as '가바나다라'. In the end the old text and the caret are
// as before, so '라' was not pushed out by either syllable.
test.each([
  ['characters', { max: 4 }],
  ['room', { fits: (text: string) => text.length <= 4 }],
])('a syllable in the middle of a text that is full by its %s pushes nothing out of it', async (_, limit) => {
  const full = '가나다라'
  written = full
  show(<Ruled start={full} {...limit} />)
  flushSync(() => beginEdit('ruled', 'press', 1))
  const input = cdp() as unknown as { send(method: string, params: object): Promise<void> }
  const compose = (text: string) =>
    input.send('Input.imeSetComposition', { text, selectionStart: text.length, selectionEnd: text.length })
  // An input method takes each out to put it in whole, and begins the next one at once. Its person looks at the last one.
  await compose('마')
  await compose('')
  await input.send('Input.insertText', { text: '마' })
  await compose('바')
  await new Promise((done) => setTimeout(done, 300))
  expect(area().value).toBe('가바나다라')
  await compose('')
  await input.send('Input.insertText', { text: '바' })
  expect([written, area().value, area().selectionStart]).toEqual([full, full, 1])
})

// Ctrl+Shift+] on an empty field changes only how it looks. `onAlign` is never called; the single
// call of `onChange` carries 'a' together with 'r', so the text and its alignment are stored in
// one step.
test('an alignment chosen on an empty field comes with its first character', async () => {
  const onChange = vi.fn()
  const onAlign = vi.fn()
  show(<Ruled onChange={onChange} onAlign={onAlign} />)
  flushSync(() => beginEdit('ruled'))
  const keys = { key: '}', code: 'BracketRight', ctrlKey: true, shiftKey: true, bubbles: true }
  flushSync(() => area().dispatchEvent(new KeyboardEvent('keydown', keys)))
  expect(getComputedStyle(area()).textAlign).toBe('right')
  await userEvent.keyboard('a')
  expect([onAlign.mock.calls, onChange.mock.calls]).toEqual([[], [['a', 'r']]])
})

// The field is positioned absolutely and fills its parent, so the parent needs a position and a
// size of its own. Enter in a field of one line without `onSubmit` ends the edit and adds no
// break.
test('a short field is written in its box', async () => {
  function Goal() {
    const [value, setValue] = useState('')
    return (
      <HandTextField value={value} onChange={writing(setValue)} editKey="goal" size={40} placeholder="이번 주 목표" />
    )
  }
  show(
    <div style={{ position: 'relative', width: 400, height: 60 }}>
      <Goal />
    </div>,
  )
  await userEvent.click(document.querySelector('span')!)
  await userEvent.keyboard('천천히{Enter}')
  expect(written).toBe('천천히')
  expect(document.querySelector('input')).toBeNull()
})

// The Tab is typed before there is a field to leave. 'ab' must still go to the front of the ruled
// text and 'cd' to the next field, in the order of typing. Blanks are left out of the comparison.
test.each(['가나', ''])(
  'Tab and the words after it, typed before their field is there, lead on from %j',
  async (start) => {
    written = ''
    show(
      <>
        <Ruled start={start} />
        <input />
      </>,
    )
    typeAhead()
    await userEvent.keyboard('ab{Tab}cd')
    flushSync(() => beginEdit('ruled', 'press', 0))
    const next = document.querySelector('input')!
    await expect.poll(() => [written.replaceAll(' ', ''), next.value]).toEqual([`ab${start}`, 'cd'])
  },
)
