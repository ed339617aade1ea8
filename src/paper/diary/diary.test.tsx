/*
 * Drives diaries in a real browser with presses, keys and input-method commands, then compares the
 * stored record, the open question and the text on the sheet. openDiary puts one record into a
 * fresh planner and shows it, and pressRow starts the writing as a mouse would. The small readers
 * look at the document or the planner anew at each call, so they can stand before and after a
 * step. Many cases rest on a single page having 17 rows: rows(17) just fills it, and one more line
 * runs over. The last ones also cover titles, stamps, the weekly diary and spoken names.
 */
import { afterEach, expect, onTestFinished, test } from 'vitest'
import { cdp, page, userEvent } from 'vitest/browser'
import { rectCentre } from '../../core/base/rect.ts'
import { findInsertPage } from '../../core/inserts/pages.ts'
import { locOnPage } from '../../core/pads/paper-page.ts'
import { weekDiaryDays } from '../../core/weekly/diary.ts'
import { weekDiaryCell } from '../../core/weekly/layout.ts'
import { extPatch } from '../../core/records/ext-bag.ts'
import type { ExtRecord } from '../../core/records/types.ts'
import { setWeekStart } from '../../store/device/week-start.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { followPresses } from '../../ui/input/gate.ts'
import { nextFrame } from '../../ui/state/waiting.ts'
import { onScreen } from '../ink/testing.ts'
import {
  bookId,
  choose,
  editedKey,
  find,
  labelled,
  openPlanner,
  plannerData,
  pressButton,
  showInsert,
  showPage,
  withPlannerPage,
} from '../inserts/testing.tsx'
import { datedPaperPage } from '../pads/page-in-front.ts'
import { sampleDay } from '../sample-planner.ts'
import { closeDiaryAsk } from './asking.ts'

withPlannerPage()
// The question lives in a store of the module and would otherwise still be open in the next test.
afterEach(closeDiaryAsk)

const diary = { k: 'diary', at: `d:${sampleDay}`, pos: 'after' } as const
const stored = () => findInsertPage(plannerData(), 'P')!.item
/**
 * Whichever text field is there at the moment: the diary's own, or that of the title once the
 * title is clicked.
 */
const field = () => find('textarea') as HTMLTextAreaElement
/**
 * Undefined when no question is open, which is what the tests compare with.
 */
const asked = () => document.querySelector<HTMLElement>('[data-diary-ask]')?.dataset.diaryAsk
/**
 * The lines are joined without breaks, so rows 58 and 59 read as “5859”.
 */
const shownText = () => find('[data-diary-text]').textContent
/**
 * The last break is cut off: rows(2) is two lines with one break between them.
 */
const rows = (count: number) => '줄\n'.repeat(count).trimEnd()

async function openDiary(fields: ExtRecord, slot = 1): Promise<void> {
  openPlanner({ 'ins-2026-03': { P: { ...diary, ...fields } } })
  await showInsert(slot)
}

/** At the right end of a row of the first part. */
function pressRow(row: number, top = 364): void {
  // Half a row is added to hit the middle: row 3 lies at 364 + 76.12 × 3.5 = 630.42. The x is far
  // to the right, so the caret lands at the end of the line.
  find('[data-diary-body]').dispatchEvent(
    new MouseEvent('mousedown', { bubbles: true, cancelable: true, ...onScreen([1210, top + 76.12 * (row + 0.5)]) }),
  )
  // Ends the drag that the press began. Without it the rows would stay held and the listeners
  // would remain on the window.
  dispatchEvent(new MouseEvent('mouseup'))
}

/**
 * Goes through the browser's debugging protocol, because simulated key presses cannot compose a
 * syllable.
 */
const send = (method: string, parameters: object) =>
  (cdp() as { send(method: string, parameters: object): Promise<unknown> }).send(method, parameters)
/**
 * Both ends of the selection are at the length, which puts the caret behind the half-made
 * syllable.
 */
const compose = (text: string) =>
  send('Input.imeSetComposition', { text, selectionStart: text.length, selectionEnd: text.length })
/**
 * Arrives as finished text without key presses, and takes the place of a syllable that is still
 * being composed.
 */
const insert = (text: string) => send('Input.insertText', { text })

test('writing begins on the pressed row, and rows that were only pressed are not stored', async () => {
  await openDiary({ text: '하나' })
  pressRow(5)
  await userEvent.keyboard('{Escape}')
  expect([stored().text, editedKey()]).toEqual(['하나', null])
  pressRow(3)
  // The press adds three breaks and “ab” stands on row 3. “c” goes on the empty row above, the
  // selection then runs from before “c” to behind “ab”, and “d” replaces both. The break from the
  // last Enter is trimmed when the text is left.
  await userEvent.keyboard('ab{ArrowUp}c{Home}{Shift>}{ArrowDown}{End}{/Shift}d{Enter}{Escape}')
  expect(stored().text).toBe('하나\n\nd')
})

test('up in the first row stays behind its words', async () => {
  await openDiary({ text: 'sun' })
  pressRow(0)
  await userEvent.keyboard('{End}{ArrowUp}rain{Escape}')
  expect(stored().text).toBe('sun rain')
})

test('where a line wraps in mid-word the caret stays at its end', async () => {
  await openDiary({ text: '가'.repeat(100) })
  pressRow(0)
  // The offset alone cannot tell the end of one row from the start of the next, so the height of
  // the drawn caret is noted with it.
  const places: [offset: number, top: number][] = []
  for (const keys of ['{End}', '{End}', '{Home}', '{End}{End}', '{ArrowDown}', '{Shift>}{End}{/Shift}', '{ArrowUp}']) {
    await userEvent.keyboard(keys)
    places.push([field().selectionEnd, find('[data-caret]').offsetTop])
  }
  // The number of letters in a row is taken from the run itself, since it depends on the font.
  const [upper, lower] = [places[0]!, places[4]!]
  const [end, top] = upper
  expect(places).toEqual([upper, upper, [0, top], upper, lower, lower, upper])
  // Both rows are full of the same letter, so the second ends at twice the offset of the first.
  expect([lower[0], lower[1] > top]).toEqual([2 * end, true])
  await userEvent.keyboard('!')
  expect(stored().text).toBe(`${'가'.repeat(end)}!${'가'.repeat(100 - end)}`)
})

test('words past the last row are asked about and kept, and the question goes once they fit again', async () => {
  await openDiary({ text: rows(17) })
  pressRow(16)
  await userEvent.keyboard('!{Enter}ab')
  expect([asked(), stored().text]).toEqual(['text', `${rows(17)}!\nab`])
  // Three steps back take “b”, “a” and the line break. That leaves 17 rows, which fit, and the
  // question closes by itself.
  await userEvent.keyboard('{Backspace>3/}?')
  expect([asked(), stored().text]).toEqual([undefined, `${rows(17)}!?`])
  await userEvent.keyboard('{Enter}ab cd')
  await pressButton('늘리기')
  // Typed without another press: the answer must leave the keyboard with the diary.
  await userEvent.keyboard('e')
  expect(stored()).toMatchObject({ pp: 2, text: `${rows(17)}!?\nab cde` })
})

test('the question about a second page lies beside the line that is written, also as that moves down', async () => {
  await page.viewport(520, 820)
  await openDiary({ text: rows(17) })
  pressRow(16)
  await userEvent.keyboard('{Enter}a')
  // Heights in steps of 20 pixels: 200 and 203 both count as 10.
  const places = new Set<number>()
  for (let row = 0; row < 20; row++) {
    await userEvent.keyboard('{Enter}a')
    // Gives the question time to be placed again after the new line is drawn.
    for (let frames = 0; frames < 2; frames++) await nextFrame()
    const [caret, ask] = ['[data-caret]', '[data-diary-ask]'].map((each) => find(each).getBoundingClientRect())
    // The row is compared along with the result so that a failure tells at which line it happened.
    expect([row, caret!.bottom <= ask!.top || caret!.top >= ask!.bottom]).toEqual([row, true])
    // A pixel or two is no move.
    places.add(Math.round(ask!.top / 20))
  }
  // It need not move for each line.
  expect(places.size).toBeLessThan(4)
})

test('after “그대로” the words go on behind “…”, all of them can be read, and nobody is asked until the text is left', async () => {
  await openDiary({ text: rows(17) })
  pressRow(16)
  await userEvent.keyboard('{Enter}첫 줄')
  await pressButton('그대로')
  // The syllable grows in three steps and is then committed, so it must be stored once and not
  // once per step.
  for (const step of ['ㄱ', '그', '글']) await compose(step)
  await insert('글')
  await userEvent.keyboard('{Enter}ab')
  expect([asked(), stored().text]).toEqual([undefined, `${rows(17)}\n첫 줄글\nab`])
  expect(shownText()).toMatch(/첫 줄글ab$/)
  // Up through the rows that had moved on, to the very first.
  await userEvent.keyboard('{ArrowUp>18/}')
  // The text has 19 lines, so 18 steps up lead from the last to the first. The caret comes from
  // column 2, but that line has one letter, hence offset 1.
  expect([field().selectionStart, shownText()]).toEqual([1, `${'줄'.repeat(17)}…`])
  await userEvent.keyboard('{Escape}')
  await pressButton('글이 더 있어요 ›')
  // Leaving the text has ended the earlier answer, and the button raises the question itself.
  expect([asked(), shownText()]).toEqual(['text', expect.stringMatching(/첫 줄글ab$/)])
  await userEvent.keyboard('!')
  expect([asked(), stored().text]).toEqual(['text', `${rows(17)}\n첫 줄글\nab!`])
  await userEvent.keyboard('{Escape}{Escape}')
  expect(shownText()).toMatch(/…$/)
  // One row below the last of the page. A first press there counts as one behind the “…” and leads
  // to the end of the whole text.
  pressRow(17)
  await userEvent.keyboard('?')
  expect(stored().text).toBe(`${rows(17)}\n첫 줄글\nab!?`)
})

test('whoever comes back to the end of a long diary begins below its last line if that was ended with Enter', async () => {
  await openDiary({ text: rows(17) })
  pressRow(16)
  await userEvent.keyboard('{Enter}ab{Enter}{Escape}{Escape}')
  expect(stored().text).toBe(`${rows(17)}\nab`)
  // “cd” gets a line of its own because “ab” was ended with Enter, though that break was not
  // stored. “cd” was not ended so, and “ef” joins it.
  for (const word of ['cd', 'ef']) {
    await pressButton('글이 더 있어요 ›')
    await userEvent.keyboard(`${word}{Escape}{Escape}`)
  }
  expect(stored().text).toBe(`${rows(17)}\nab\ncdef`)
})

test('more than two pages of words can be pasted, read and rubbed out in sight', async () => {
  await openDiary({ text: 'a', pp: 2 })
  const text = Array.from({ length: 60 }, (_, row) => `${row}`).join('\n')
  pressRow(0)
  await userEvent.keyboard('{Control>}a{/Control}')
  await insert(text)
  await showPage({ slot: 2 }, '[data-insert-part="2"]')
  expect([stored().text, shownText()]).toEqual([text, expect.stringMatching(/5859$/)])
  // Takes the two digits of “59” and leaves its line empty, so 58 is the last number to be seen.
  await userEvent.keyboard('{Backspace>2/}')
  expect(shownText()).toMatch(/5758$/)
})

/**
 * `left` is how many lines remain once the marked ones are overwritten. With 23 lines on two
 * pages, r0 to r18 fill the first, and r19 to r22 are marked on the second. In the other two cases
 * the rows lie around the end, from r49 and from r9.
 */
const seen: [name: string, pp: number | undefined, count: number, left: number][] = [
  ['the second page', 2, 23, 19],
  ['a second page that has moved on', 2, 60, 49],
  ['one page whose upper rows have moved on', undefined, 20, 9],
]
for (const [name, pp, count, left] of seen)
  test(`Ctrl+A marks only what stands on ${name}, and keeps it in sight`, async () => {
    const lines = Array.from({ length: count }, (_, row) => `r${row}`)
    await openDiary({ text: lines.join('\n'), ...(pp && { pp }) })
    if (pp) await showPage({ slot: 2 }, '[data-insert-part="2"]')
    // The rows of the second page begin higher up, at 135.64. Without pp the argument is undefined
    // and pressRow falls back to 364.
    pressRow(pp ? 19 : 16, pp && 135.64)
    await userEvent.keyboard('{End}')
    const shown = shownText()
    await userEvent.keyboard('{Control>}a{/Control}')
    // Marking moves the caret, around which the rows are otherwise laid, and yet they must not
    // shift.
    expect(shownText()).toBe(shown)
    await userEvent.keyboard('new')
    expect(stored().text).toBe([...lines.slice(0, left), 'new'].join('\n'))
  })

test('any later edit ends the question, and the field follows a change of its text below which its caret stands', async () => {
  await openDiary({ text: rows(17) })
  pressRow(16)
  await userEvent.keyboard('{Enter}')
  expect(asked()).toBe('text')
  // Written past the field, as a change from elsewhere would be.
  plannerStore.inserts.writeField(bookId(), { ...diary, page: 'P' }, 'text', '다른 글')
  // The break behind the new text is only in the field: it keeps the caret on a row of its own
  // below.
  await expect.poll(() => [asked(), field().value]).toEqual([undefined, '다른 글\n'])
})

test('who is about to write below a diary stays there when somebody else writes in it, also after a step back', async () => {
  await openDiary({ text: '하나' })
  // The comment and its undo leave the planner marked as restored. The later change from outside
  // must not be taken for a step back, which would drop the row below the text.
  plannerStore.setComment(sampleDay, '물')
  plannerStore.undo()
  pressRow(4)
  plannerStore.applyLinked((data) => void extPatch(data, 'ins-2026-03', 'P', { text: '하나 둘' }))
  await userEvent.keyboard('셋')
  expect(stored().text).toBe('하나 둘\n셋')
})

test('a text that fits one page again offers to shrink, until that is declined', async () => {
  await openDiary({ text: rows(18), pp: 2 })
  const leaveAfter = async (keys: string) => {
    pressRow(17)
    await userEvent.keyboard(`${keys}{Escape}`)
    // The offer to shrink is made in a timeout set on leaving. This one is set later and so runs
    // after it.
    await new Promise((done) => setTimeout(done))
  }
  await leaveAfter('')
  expect(asked()).toBeUndefined()
  // Removes the letter of row 18 and the break before it. The 17 rows left fit one page.
  await leaveAfter('{Backspace>2/}')
  await pressButton('줄이기')
  expect(stored().pp).toBeUndefined()
  plannerStore.undo()
  await leaveAfter('')
  await pressButton('두 쪽 그대로')
  await leaveAfter('')
  expect([asked(), stored().pp]).toEqual([undefined, 2])
})

test('at the limit of its length, what is put into the middle is cut and not the end of the text', async () => {
  // The text has 3998 characters and the title 39. With limits of 4000 and 40 there is room for
  // two more and for one, so “abcde” is cut to “ab” and “abc” to “a”.
  const text = `${'.'.repeat(3997)}끝`
  await openDiary({ text, title: `${'가'.repeat(38)}끝` })
  pressRow(0)
  await userEvent.keyboard('{Control>}{Home}{/Control}')
  await insert('abcde')
  expect(find('[role=status]').textContent).toMatch('들어가는 만큼만')
  await pressButton('늘리기')
  await userEvent.click(labelled('제목'))
  field().setSelectionRange(0, 0)
  await insert('abc')
  expect([stored().text, stored().title, field().selectionStart]).toEqual([`ab${text}`, `a${'가'.repeat(38)}끝`, 1])
})

/**
 * 51 characters, more than the 40 that a title holds.
 */
const sentence = 'We built a snowman as tall as the neighbours’ house'
// The columns are the name, the title before, the keys pressed at its end, the title that is kept
// and the line that the diary gains. The first two move a line for its length, the last two
// because it would be a third one.
test.each([
  ['over a title of two lines', 'Snow\nSoup', `{Control>}a{/Control}Ice{Enter}${sentence}`, 'Ice', sentence],
  ['over its second line', 'Snow\nSoup', `{Shift>}{Home}{/Shift}${sentence}`, 'Snow', sentence],
  ['behind its second line', 'Snow\nSoup', '{Enter}We ate.', 'Snow\nSoup', 'We ate.'],
  ['in a second line and behind it', 'Snow', '{Enter}Soup{Enter}We ate.', 'Snow\nSoup', 'We ate.'],
])('what is written %s goes on in a line of its own in the diary', async (_, title, keys, kept, below) => {
  await openDiary({ title, text: 'Dear diary.' })
  await userEvent.click(labelled('제목'))
  await userEvent.keyboard(`{Control>}{End}{/Control}${keys}`)
  expect([stored().title, stored().text]).toEqual([kept, `Dear diary.\n${below}`])
})

test('an old second line of a title stays there when it gets too long', async () => {
  await openDiary({ title: 'Snow\nSoup', text: 'Dear diary.' })
  await userEvent.click(labelled('제목'))
  await userEvent.keyboard(`{Control>}{End}{/Control} ${sentence}`)
  // “Snow”, the break, “Soup” and the space are 10 characters, so 30 of the sentence stay and the
  // rest is cut.
  expect([stored().title, stored().text]).toEqual([`Snow\nSoup ${sentence}`.slice(0, 40), 'Dear diary.'])
})

test('stamps are chosen and cleared, and the band’s menu chooses the modules', async () => {
  // “later” is none of the modules chosen below, and has to outlive each change of the list.
  await openDiary({ mods: 'wx,later' })
  await userEvent.click(labelled('날씨 비'))
  expect(stored().wx).toBe('rain')
  await userEvent.click(labelled('날씨 비'))
  for (const module of ['기분', '날씨', '코멘트']) {
    await userEvent.click(find('[data-diary-band]'), { button: 'right', position: { x: 2, y: 2 } })
    await choose(module)
  }
  await userEvent.click(labelled('코멘트, 한 줄 코멘트'))
  await userEvent.keyboard(' hi there {Enter}')
  expect(stored()).toEqual({ ...diary, mods: 'later,cm', cm: 'hi there' })
})

test('the weekly diary takes stamps, stars, and no more words than a cell holds', async () => {
  openPlanner({ looks: { pages: { w: 'diary' } } })
  await showPage({ kind: 'weekly' }, '[data-weekly-diary]')
  // The third star is pressed twice. The second press takes it back, which leaves two.
  for (const selector of [`[data-wdia-mood="${sampleDay}|calm"]`, '[data-wdia-star="3"]', '[data-wdia-star="3"]'])
    await userEvent.click(find(selector))
  await userEvent.click(find(`[data-ruled-field="wdia|${sampleDay}"]`), { position: { x: 2, y: 2 } })
  await insert(rows(8))
  await insert('가'.repeat(60))
  // The week begins on Monday the 9th, so index 2 is Wednesday the 11th, the sample day.
  const { days, week } = weekDiaryDays(plannerData(), '2026-03-09')
  // The last row takes as much as it has room for.
  const text = expect.stringMatching(new RegExp(`^${rows(8)}가{10,30}$`))
  expect([days[2], week.star]).toEqual([{ day: sampleDay, text, wx: null, mood: 'calm' }, 2])
})

test('in a week from Sunday, what is put on a cell belongs to the day that the cell shows', async () => {
  setWeekStart('sunday')
  // Registered before anything can fail, since the setting would otherwise carry over into later
  // tests.
  onTestFinished(() => setWeekStart('monday'))
  openPlanner({ looks: { pages: { w: 'diary' } } })
  await showPage({ kind: 'weekly' }, '[data-weekly-diary]')
  const cells = [...document.querySelectorAll<HTMLElement>('[data-wdia-date]')].map(({ dataset }) => dataset.wdiaDate)
  const page = datedPaperPage(plannerStore.getState(), { kind: 'weekly', day: sampleDay, week: sampleDay, front: null })
  // Asks for the place at the centre of each cell and compares it with the date which that cell
  // carries, so drawing and placing must count from the same weekday.
  const places = cells.map((_, cell) => {
    const { x, y } = rectCentre(weekDiaryCell(cell))
    return locOnPage(page, x, y, x).at
  })
  expect([cells[0], cells.length]).toEqual(['2026-03-08', 7])
  expect(places).toEqual(cells.map((day) => `d:${day}`))
})

test('each page of a diary is read aloud by its own name, and its date in words', async () => {
  const spoken = () => [find('[data-insert-page]').ariaLabel, find('[data-insert-date]').ariaLabel?.split(',')[0]]
  await openDiary({ pp: 2 })
  expect(spoken()).toEqual(['일기장, 3월 11일 수요일', '2026년 3월 11일 수요일'])
  await showPage({ slot: 2 }, '[data-insert-part="2"]')
  expect(spoken()[0]).toBe('일기 2쪽, 3월 11일 수요일')
})

test('a second page also comes for an empty line alone, and the words go on there', async () => {
  followPresses()
  await openDiary({ text: rows(17) })
  pressRow(16)
  // Enter alone makes an empty eighteenth row, and that is already enough to raise the question.
  await userEvent.keyboard('{Enter}')
  await pressButton('늘리기')
  await userEvent.keyboard('ab')
  expect(stored()).toMatchObject({ pp: 2, text: `${rows(17)}\nab` })
})
