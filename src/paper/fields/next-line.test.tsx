// Enter leads from a corrected line of a list to the next one. Whoever writes on there without a look has begun another entry.
import { flushSync } from 'react-dom'
import { expect, onTestFinished, test } from 'vitest'
import { cdp, userEvent } from 'vitest/browser'
import type { InsertKind } from '../../core/inserts/kinds.ts'
import { MOTTO_EDIT_KEY } from '../../store/edit-keys.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { typeWords } from '../../ui/input/keyboard.ts'
import { beginEdit } from '../../ui/state/editing.ts'
import { find, openPlanned, plannerData, showPage, withPlannerPage } from '../inserts/testing.tsx'
import type { PageFaceProps } from '../page-face.tsx'
import { sampleDay, sampleEmptyDay } from '../sample-planner.ts'
import { followTab } from './reading-order.ts'

withPlannerPage()

/**
 * Each row gives a name, the page or the kind of insert to open, the selector of the first line,
 * and how many lines there are. A day has no fixed number, since it gets new lines as needed.
 * Tests below pick rows by their position, so a new row must not shift the others.
 */
const lists: readonly [list: string, page: Partial<PageFaceProps> | InsertKind, line: string, lines: number][] = [
  ['a day’s tasks', { day: sampleEmptyDay }, '[data-free-row]', Infinity],
  ['a week’s tasks', { kind: 'weekly' }, `[data-week-day="${sampleEmptyDay}"] [data-free-lines]`, 10],
  ['a month’s goals', { kind: 'monthly' }, '[data-writing-place$="|goal1"]', 3],
  ['a month’s to-dos', { kind: 'monthly' }, '[data-writing-place$="|todo1"]', 4],
  ['a month’s habits', { kind: 'monthly' }, '[data-writing-place$="|habit1"]', 3],
  ['an inserted list', 'todo', '[data-writing-place$="|task0"]', 22],
  ['a ledger', 'ledger', '[data-writing-place$="|li0"]', 12],
]

const send = (method: string, parameters: object) =>
  (cdp() as { send(method: string, parameters: object): Promise<unknown> }).send(method, parameters)
/**
 * A text that is looked for with its quotes must be a whole string in this JSON: "birch" is not
 * found in "birch log".
 */
const stored = () => JSON.stringify(plannerData())

/**
 * Opens a planner with the list on show and returns a function that presses its first line. A kind
 * given as a string is put in as an insert after the sample day; a page is shown as it is.
 */
async function open([, at, line]: (typeof lists)[number]): Promise<() => Promise<void>> {
  onTestFinished(followTab())
  const isInsert = typeof at === 'string'
  openPlanned({}, isInsert ? { 'ins-2026-03': { P: { k: at, at: `d:${sampleDay}`, pos: 'after' } } } : {})
  await showPage(isInsert ? { slot: 1 } : at, line)
  // The line is looked up anew at each press. A day's or week's first task, once written, is found
  // by its task line; until then, and in the other lists, the row's own selector serves.
  return () => userEvent.click(find(`[data-task-line^="t|${sampleEmptyDay}"]`) ?? find(line))
}

test.each(lists)('in %s the words behind a corrected line are the next entry', async (...list) => {
  const press = await open(list)
  await press()
  await userEvent.keyboard('alder{Enter}birch{Escape}')
  await press()
  // The first line becomes "alders", and Enter leads to the second, which already holds "birch".
  // What is typed from here on must not be added to it.
  await userEvent.keyboard('{End}s{Enter}')
  // As an input method under Linux, which takes each syllable out to put it in whole.
  for (const text of ['ㅂ', '밤', ''])
    await send('Input.imeSetComposition', { text, selectionStart: 1, selectionEnd: 1 })
  // The syllable comes in after its composition was emptied. The letters that follow have to join
  // it in the new entry, giving "밤나무" and not two entries.
  await send('Input.insertText', { text: '밤' })
  await userEvent.keyboard('나무')
  for (const text of ['alders', 'birch', '밤나무']) expect(stored()).toContain(`"${text}"`)
  // One step back takes away the whole new entry, its first syllable included, and leaves the line
  // that Enter had led to.
  plannerStore.undo()
  expect(stored()).toContain('"birch"')
  expect(stored()).not.toContain('밤')
  await userEvent.keyboard('{Escape}')
  await press()
  await userEvent.keyboard('{End}{Enter}')
  // What a busy page has kept until it could answer.
  typeWords('cedar')
  await userEvent.keyboard('{Escape}')
  for (const text of ['alders', 'birch', 'cedar']) expect(stored()).toContain(`"${text}"`)
})

// In a ledger it leads to the next entry itself.
test.each(lists.slice(0, -1))('in %s Enter leads from a written line to the next, which can go on', async (...list) => {
  const press = await open(list)
  await press()
  await userEvent.keyboard('alders{Enter}birch{Enter}cedar{Escape}')
  // A blank says that the text goes on.
  await press()
  // Enter leads to "birch", and the blank typed first makes the word part of that line, where
  // "log" alone would have become another entry.
  await userEvent.keyboard('{End}{Enter} log{Escape}')
  expect(stored()).toContain('"birch log"')
  // As does whoever puts the caret there, also where it stands already.
  for (const put of ['{End}', '{ArrowRight}', null]) {
    // Each of the three rounds adds one s to the second line without a blank, so "birch log" ends
    // as "birch logsss".
    await press()
    await userEvent.keyboard(`{End}{Enter}${put ?? ''}`)
    if (put === null) document.activeElement!.dispatchEvent(new PointerEvent('pointerdown', { bubbles: true }))
    await userEvent.keyboard('s{Escape}')
  }
  expect(stored()).toContain('"birch logsss"')
  // An arrow leads to a line that is seen: the next word is added to it.
  await press()
  // Two arrows down lead from the first line to "cedar", and two up lead back. A blank is put in
  // before each new word, though none is typed.
  await userEvent.keyboard('{End}{ArrowDown}{ArrowDown}tree{ArrowUp}{ArrowUp}up{Escape}')
  for (const text of ['alders up', 'cedar tree']) expect(stored()).toContain(`"${text}"`)
  // So it is to one that Shift+Tab leads back to.
  await press()
  await userEvent.keyboard('{Tab}{Shift>}{Tab}{/Shift}go{Escape}')
  expect(stored()).toContain('"alders up go"')
})

test.each(lists)('in %s an ending belongs to the word that an arrow leads back to', async (...list) => {
  const press = await open(list)
  await press()
  // Letters that are rubbed out, or go on to a word, are none.
  await userEvent.keyboard('ladle{Enter}glass{ArrowUp}s x 4{ArrowDown}ed{ArrowUp}{ArrowDown}s{Backspace}stem{Escape}')
  // A lone s or "ed" is joined to the word before it: "ladles", "glassed". The s that is rubbed
  // out and the one that begins "stem" are not endings, so "stem" stands apart.
  for (const text of ['ladles x 4', 'glassed stem']) expect(stored()).toContain(`"${text}"`)
})

test.each(['puts it in whole', 'leaves it there'])('so does a Korean one, if the input method %s', async (way) => {
  // Sends one syllable as an input method would. In the first variant the composition is emptied
  // before the text is inserted, so the field is for a moment without the syllable.
  const write = async (syllable: string) => {
    await send('Input.imeSetComposition', { text: syllable, selectionStart: 1, selectionEnd: 1 })
    if (way === 'puts it in whole')
      await send('Input.imeSetComposition', { text: '', selectionStart: 0, selectionEnd: 0 })
    await send('Input.insertText', { text: syllable })
  }
  const press = await open(lists[0]!)
  await press()
  await userEvent.keyboard('사과{Enter}참깨{ArrowUp}')
  await write('들')
  await userEvent.keyboard('{ArrowDown}')
  // The first syllable alone could be an ending, as it was in the line above. The second makes a
  // word of it, so the line must read "참깨 들깨", with a blank that was put in afterwards.
  for (const syllable of '들깨') await write(syllable)
  await userEvent.keyboard('{ArrowUp}')
  // It may have the caret in front of a syllable that a press ends.
  await send('Input.imeSetComposition', { text: '을', selectionStart: 0, selectionEnd: 0 })
  await userEvent.click(find('[data-free-row]'))
  await userEvent.keyboard('{Escape}')
  for (const text of ['사과들을', '참깨 들깨']) expect(stored()).toContain(`"${text}"`)
  // Two steps back must leave "참깨" whole and alone, without the word or the blank that came with
  // it.
  plannerStore.undo()
  plannerStore.undo()
  expect(stored()).toContain('"참깨"')
})

test.each(lists)('in %s an arrow leads back into a number, and Enter to one of its own', async (...list) => {
  const press = await open(list)
  await press()
  // Digits go on with the number before the caret after an arrow: "rice 4" and "0 bags" give "rice
  // 40 bags", and "10:" and "30" give "10:30".
  await userEvent.keyboard('rice 4{Enter}10:{ArrowUp}0 bags{ArrowDown}30{Escape}')
  for (const text of ['rice 40 bags', '10:30']) expect(stored()).toContain(`"${text}"`)
  await press()
  // After Enter the same kind of key begins an entry: the 5 stays apart from "10:30", to which
  // Enter led.
  await userEvent.keyboard('{End}{Enter}5{Escape}')
  for (const text of ['10:30', '5']) expect(stored()).toContain(`"${text}"`)
})

test('words behind the last line of a full list stay apart from it, which is told; those behind a full line have room', async () => {
  const press = await open(lists[4]!)
  await press()
  await userEvent.keyboard('drink water{Enter}0123456789ab{Enter}{Escape}')
  await press()
  // Enter leads from the first line to the one with the digits, and "yoga" takes the third, the
  // last of this list.
  await userEvent.keyboard('{End}{Enter}yoga{Escape}')
  for (const text of ['drink water', '0123456789ab', 'yoga']) expect(stored()).toContain(`"${text}"`)
  // What only ends a word begins none.
  await userEvent.click(find('[data-writing-place$="|habit2"]'))
  await userEvent.keyboard('{Tab}하기{Escape}')
  expect(stored()).toContain('"yoga하기"')
  await userEvent.click(find('[data-writing-place$="|habit2"]'))
  // Now all three lines are written. "run" has no line of its own, so it is added behind the last
  // one with a blank, and a message says so.
  await userEvent.keyboard('{End}{Enter}run{Escape}')
  expect(stored()).toContain('"yoga하기 run"')
  await expect.poll(() => document.body.textContent).toContain('여기에는 더 쓸 줄이 없어요.')
})

test('an arrow that leads into another list begins an entry of its own there', async () => {
  const press = await open(lists[2]!)
  await userEvent.click(find('[data-writing-place$="|habit1"]'))
  await userEvent.keyboard('water{Escape}')
  await press()
  // The arrows lead out of the goals. "yoga" must not be added to "water", which was written
  // before in the habits.
  await userEvent.keyboard('alder{Enter}{ArrowDown}cedar{ArrowDown}yoga{Escape}')
  for (const text of ['cedar', 'water', 'yoga']) expect(stored()).toContain(`"${text}"`)
  await userEvent.click(find('[data-writing-place$="|habit1"]'))
  await userEvent.keyboard('{End}{ArrowUp}birch{Escape}')
  for (const text of ['alder', 'birch', 'cedar']) expect(stored()).toContain(`"${text}"`)
})

const told = () => plannerStore.getState().notices.map(({ message }) => message)

test.each(lists)('in %s Enter leads to a free line as long as there is one', async (...list) => {
  const press = await open(list)
  await press()
  // As many words as the list has lines, or 25 where there is no limit. All must be stored though
  // blank lines were passed over, so Enter has to come back to those as well.
  const words = Array.from({ length: Math.min(list[3], 25) }, (_, at) => `word ${at}`)
  // The second Enter leaves a line blank, but for the last one that is free.
  for (const word of words) await userEvent.keyboard(`${word}{Enter}{Enter}`)
  for (const word of words) expect(stored()).toContain(`"${word}"`)
  // The items of a full ledger still get their amounts.
  expect(document.activeElement === document.body).toBe(list[3] < Infinity && list[1] !== 'ledger')
})

/**
 * The last column says what becomes of a word for which the list has no line: it is stored as an
 * entry elsewhere, or it joins a written text and a note tells so. The day's tasks are left out,
 * as they are never full.
 */
const fullLists: readonly [...(typeof lists)[number], next: 'a place of their own' | 'told'][] = [
  [...lists[1]!, 'told'],
  [...lists[2]!, 'a place of their own'],
  [...lists[3]!, 'a place of their own'],
  [...lists[4]!, 'a place of their own'],
  [...lists[5]!, 'told'],
  [...lists[6]!, 'a place of their own'],
  ['a month’s memo', { kind: 'monthly' }, '[data-writing-place$="|memo"]', 3, 'told'],
  ['the cues beside notes', 'cornell', '[data-writing-place$="|cue"]', 15, 'told'],
]

test.each(fullLists)('words that Tab leads to %s, which is full, are no part of it untold', async (...row) => {
  const [name, at, line, lines, next] = row
  const press = await open([name, at, line, lines])
  await press()
  const words = Array.from({ length: lines }, (_, each) => `word ${each}`)
  await userEvent.keyboard(`${words.join('{Enter}')}{Escape}`)
  // The key of the first line, read from the page: a task has it in its task line, other places in
  // their writing place.
  const first = find(`[data-task-line^="t|${sampleEmptyDay}"]`)?.dataset.taskLine ?? find(line).dataset.writingPlace!
  beginEdit(MOTTO_EDIT_KEY)
  // Plays the way in by hand: the edit stands in the motto, Tab is pressed, and the edit goes to
  // the full list as if by key. The flush puts the field on the page before the typing starts.
  dispatchEvent(new KeyboardEvent('keydown', { key: 'Tab' }))
  flushSync(() => beginEdit(first, 'key'))
  await userEvent.keyboard('wren{Escape}')
  const isTold = document.querySelector('.qm-note')?.textContent === '여기에는 더 쓸 줄이 없어요.'
  // Just one of the two may hold: the word is a whole text of its own and no note is shown, or it
  // is not and the note is there.
  expect([stored().includes('"wren"'), isTold]).toEqual([next !== 'told', next === 'told'])
  document.querySelector('.qm-note')?.remove()
})

test('a syllable for which no list has a line stands whole behind the memo below them, which is told', async () => {
  await open(lists[2]!)
  for (const [first, lines] of [
    ['habit1', 3],
    ['todo1', 4],
    ['memo', 3],
  ] as const) {
    await userEvent.click(find(`[data-writing-place$="|${first}"]`))
    await userEvent.keyboard(`${Array.from({ length: lines }, (_, at) => `word ${at}`).join('{Enter}')}{Escape}`)
  }
  // Habits, to-dos and memo are full by now, so the syllables typed after this Tab find no free
  // line in any of them.
  await userEvent.click(find('[data-writing-place$="|habit3"]'))
  await userEvent.keyboard('{Tab}')
  for (const syllable of ['눈', '꽃']) {
    for (const text of ['ㄴ', syllable, ''])
      await send('Input.imeSetComposition', { text, selectionStart: text.length, selectionEnd: text.length })
    await send('Input.insertText', { text: syllable })
  }
  expect(document.querySelector('.qm-note')?.textContent).toBe('여기에는 더 쓸 줄이 없어요.')
  await userEvent.keyboard('{Escape}')
  // There is no quote in front because the memo's earlier lines stand in the same string. The
  // blank comes once before the first syllable, and the second follows without one.
  expect(stored()).toContain('word 2 눈꽃"')
})

test('a day whose lines are all written gets another one for the next task, wherever the last free one was', async () => {
  const press = await open(lists[0]!)
  await press()
  // Fifteen lines are passed and the fifth is left blank, which makes 14 tasks. The three that
  // follow are more than that gap can take, and still no notice may appear.
  for (let line = 0; line < 15; line++) await userEvent.keyboard(line === 4 ? '{Enter}' : `task ${line}{Enter}`)
  await userEvent.keyboard('{Escape}')
  await userEvent.click(find('[data-free-row]'))
  await userEvent.keyboard('oak{Enter}elm{ArrowDown}fir{Escape}')
  for (const text of ['oak', 'elm', 'fir']) expect(stored()).toContain(`"${text}"`)
  expect(told()).toEqual([])
})

test('what follows a corrected task stands below it, also where the only free line lies above', async () => {
  const press = await open(lists[0]!)
  await press()
  for (let line = 0; line < 15; line++) await userEvent.keyboard(line === 1 ? '{Enter}' : `task ${line}{Enter}`)
  await userEvent.keyboard('{Escape}')
  // The second line was left blank, so the tasks are 0, 2, 3, 4, 5 and on, and the one at index 4
  // is "task 5".
  await userEvent.click(document.querySelectorAll(`[data-task-line^="t|${sampleEmptyDay}"]`)[4]!)
  await userEvent.keyboard('{End}, signed{Enter}witnesses{Escape}')
  const texts = plannerStore
    .getState()
    .day(sampleEmptyDay)
    .tasks.map(({ text }) => text)
  // The new task has to be the last one, not the one that fills the gap near the top.
  expect([texts[4], texts.at(-1)]).toEqual(['task 5, signed', 'witnesses'])
})

test.each(lists.slice(0, 2))(
  'in %s a new task has the highlighter of the one that was corrected before it',
  async (...list) => {
    const press = await open(list)
    await press()
    await userEvent.keyboard('alder{Enter}birch{Escape}')
    const tasks = () => plannerStore.getState().day(sampleEmptyDay).tasks
    const [first, second] = tasks()
    // Only the second task is marked at first. "cedar" is written after correcting the first,
    // which has no highlighter yet, and so gets none, though Enter led through the marked line.
    // Once the first has 2, "fir" gets 2, and "cedar" stays as it was.
    flushSync(() => plannerStore.setCategory(sampleEmptyDay, second!.id, 1))
    await press()
    await userEvent.keyboard('{End}{Enter}cedar{Escape}')
    flushSync(() => plannerStore.setCategory(sampleEmptyDay, first!.id, 2))
    await press()
    await userEvent.keyboard('{End}{Enter}fir{Escape}')
    expect(tasks().map(({ text, cat }) => [text, cat])).toEqual([
      ['alder', 2],
      ['birch', 1],
      ['cedar', undefined],
      ['fir', 2],
    ])
  },
)
