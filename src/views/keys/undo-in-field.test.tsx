/*
 * Checks how the undo and redo keys are shared between the field that is being written in and the
 * planner behind it. A table of fields gives each one's page and edit key; the tests built on it
 * show the page, begin the edit, wait until a textarea has the focus, type, and compare the
 * field's value after each step. A changed theme of the day serves as the step made outside the
 * field, so its value tells when undo has gone on to the planner. Further tests follow the caret,
 * pauses, full lines and Korean input.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { cdp, userEvent } from 'vitest/browser'
import { PUT_IN_MS } from '../../core/base/waits.ts'
import { mondayOfKey } from '../../core/calendar/day-key.ts'
import { installFieldTidying } from '../../paper/daily/tidy.ts'
import { followPastes } from '../../paper/fields/pasted-lines.ts'
import { openPlanned, showPage, withPlannerPage } from '../../paper/inserts/testing.tsx'
import type { PageFaceProps } from '../../paper/page-face.tsx'
import { sampleEmptyDay as day } from '../../paper/sample-planner.ts'
import { commentEditKey, insertEditKey, planEditKey, taskEditKey, weekGoalEditKey } from '../../store/edit-keys.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { typeWords } from '../../ui/input/keyboard.ts'
import { compose } from '../../ui/input/testing.ts'
import { beginEdit, editStore, endEdit } from '../../ui/state/editing.ts'
import { pause } from '../../ui/state/waiting.ts'
import { undoWayOf } from './key-rules.ts'
import { followUndoInFields } from './undo-in-field.ts'

withPlannerPage()
// followUndoInFields returns its own stop, which is handed on to run when the test ends, so the
// listeners do not pile up from test to test.
beforeEach(() => onTestFinished(followUndoInFields()))

/**
 * Takes year and month from the day key: 2031-05-09 would give 2031-05.
 */
const month = day.slice(0, 7)
const at = { at: `d:${day}`, pos: 'after' }
/**
 * Three pages inserted behind the same day. The table below shows them as slot 1, 2 and 3, in the
 * order P, Q, R.
 */
const inserted = {
  [`ins-${month}`]: { P: { k: 'cornell', ...at }, Q: { k: 'ledger', ...at }, R: { k: 'diary', ...at } },
}
/**
 * The key is a function because some of them write to the store: the first adds a task, which must
 * happen after the test has opened its planner. isList marks the fields whose lines belong to a
 * list, where Enter leads on to a next line.
 */
const places: readonly [name: string, page: Partial<PageFaceProps>, key: () => string, isList?: boolean][] = [
  ['a new task', {}, () => taskEditKey(day, plannerStore.addTask(day, 0)), true],
  ['a comment', {}, () => commentEditKey(day)],
  ['a week’s goal', { kind: 'weekly', week: mondayOfKey(day) }, () => weekGoalEditKey(mondayOfKey(day))],
  ['a month’s goal', { kind: 'monthly' }, () => planEditKey(month, 'goal1'), true],
  ['an inserted page', { slot: 1 }, () => insertEditKey('P', 'text')],
  ['a ledger’s item', { slot: 2 }, () => insertEditKey('Q', 'li0'), true],
  ['a diary', { slot: 3 }, () => insertEditKey('R', 'text')],
]

test.each(places)(
  'in %s the undo keys go from run to run, and then on to what was done before',
  async (_, page, key) => {
    openPlanned({}, inserted)
    await showPage({ day, ...page }, '[data-page-kind], [data-insert-page], [data-daily-field], [data-writing-place]')
    // Done before a letter is typed, so it lies behind the field's own steps and should be reached
    // only when those are used up.
    plannerStore.setTheme(day, 4)
    const theme = () => plannerStore.getState().day(day).theme
    beginEdit(key())
    await expect.poll(() => document.activeElement?.localName).toBe('textarea')
    const field = document.activeElement as HTMLTextAreaElement
    const { value: start } = field
    // Makes three runs: "one twoo" is typed, the Backspace leaves "one two", and after Home "a "
    // is put in front. Each undo should take back one of them.
    await userEvent.keyboard('one twoo{Backspace}{Home}a ')
    // Holds Ctrl for all the given letters, so 'yyy' is three redos in one go, and returns the
    // field's text beside the theme.
    const press = async (keys: string) => {
      await userEvent.keyboard(`{Control>}${keys}{/Control}`)
      return [field.value.trim(), theme()]
    }
    // First "a " goes, then the deleted o returns, then all that was typed is gone. The theme
    // stays 4 throughout, as these steps belong to the field.
    expect([await press('z'), await press('z'), await press('z')]).toEqual([
      ['one two', 4],
      ['one twoo', 4],
      [start, 4],
    ])
    // The field has nothing of its own left, so the fourth undo reaches the planner and takes the
    // theme back, while the text stays as it was at the start.
    expect(await press('z')).toEqual([start, undefined])
    // Three redos for four undos: the theme returns, then "one twoo", then "one two". The "a "
    // stays undone.
    expect(await press('yyy')).toEqual(['one two', 4])
    // The same element still has the focus, so the planner's undo and redo did not replace the
    // field or throw the person out of it.
    expect(document.activeElement).toBe(field)
  },
)

test.each(places)(
  'where Enter has led to words in %s, undo takes back what was done before, and each new word stands apart',
  async (_, page, key, isList = false) => {
    openPlanned({}, inserted)
    await showPage({ day, ...page }, '[data-page-kind], [data-insert-page], [data-daily-field], [data-writing-place]')
    const place = key()
    // Begins the edit the way Enter does when it leads to a place. It is called twice, once to
    // write "one" and once to come back to it.
    const arrive = async () => {
      beginEdit(place, 'other', 'next')
      await expect.poll(() => document.activeElement?.localName).toBe('textarea')
      return document.activeElement as HTMLTextAreaElement
    }
    await arrive()
    await userEvent.keyboard('one')
    endEdit()
    // Waits for the old textarea to go; otherwise the second arrival could find that one and
    // return a field that is about to vanish.
    await expect.poll(() => document.querySelector('textarea')).toBeNull()
    plannerStore.setTheme(day, 4)
    const field = await arrive()
    const { value: start } = field
    // Nothing has been typed since the arrival, so undo must take back the theme, the latest step,
    // and leave the words in the field alone.
    await userEvent.keyboard('{Control>}z{/Control}')
    expect([field.value, plannerStore.getState().day(day).theme]).toEqual([start, undefined])
    await userEvent.keyboard('two{Control>}z{/Control}')
    // Taking "two" back leaves a list's line empty, and elsewhere the text that stood there on
    // arrival.
    expect(field.value).toBe(isList ? '' : start)
    await userEvent.keyboard('six')
    // On a line of its own, where there is one.
    const before = isList ? '' : start.endsWith('\n') ? start : `${start} `
    // A start of "one" gives "one six", with a blank put between; a start that ends with a line
    // break takes "six" right behind the break.
    expect(field.value).toBe(`${before}six`)
    // Undo and redo in one go must restore the word together with the blank in front of it.
    await userEvent.keyboard('{Control>}zy{/Control}')
    expect(field.value).toBe(`${before}six`)
  },
)

test.each(places)(
  'a Korean word in %s that Enter has led to is taken back and done again whole',
  async (_, page, key) => {
    openPlanned({}, inserted)
    await showPage({ day, ...page }, '[data-page-kind], [data-insert-page], [data-daily-field], [data-writing-place]')
    beginEdit(key(), 'other', 'next')
    await expect.poll(() => document.activeElement?.localName).toBe('textarea')
    const field = document.activeElement as HTMLTextAreaElement
    const { value: start } = field
    await compose('ㄴ 나 남 - 나 무 - 무')
    const { value: written } = field
    const seen: string[] = []
    for (const letter of 'zyz') {
      await userEvent.keyboard(`{Control>}${letter}{/Control}`)
      seen.push(field.value)
    }
    // Undo, redo, undo must step between the bare start and the finished 나무. Stages of the
    // composing, such as 나 or 남, must not turn up as steps of their own.
    expect([written.endsWith('나무'), ...seen]).toEqual([true, start, written, start])
  },
)

/** What stands on the lines of the day, with "|" where the caret is. */
const linesNow = () => {
  const tasks = plannerStore
    .getState()
    .day(day)
    .tasks.map(({ id, row, text }) => {
      // Only the line that is being edited gets a caret; -1 marks the others. In row 4 a caret at
      // 4 in "call" gives "4 call|", and an empty line gives "4 |".
      const caret =
        taskEditKey(day, id) === editStore.getState().key
          ? (document.activeElement as HTMLTextAreaElement).selectionEnd
          : -1
      return `${row} ${caret < 0 ? text : `${text.slice(0, caret)}|${text.slice(caret)}`}`
    })
  return tasks.join(', ')
}

test('undo leaves the caret where the step was begun, redo where it ended, and neither a blank line behind it', async () => {
  installFieldTidying()
  onTestFinished(followPastes())
  await showPage({ day }, '[data-free-row]')
  await userEvent.click(document.querySelector('[data-free-row="1"]')!)
  const clipboardData = new DataTransfer()
  clipboardData.setData('text/plain', 'milk\nrice\ntea')
  // A built paste event puts nothing in by itself, so the lines can come only from a listener. It
  // is cancelable so that such a listener can prevent the default.
  document.activeElement!.dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true }))
  await userEvent.keyboard('{Enter}call')
  const seen = [linesNow()]
  // One key at a time, with the lines noted after each, so that every stop on the way is compared
  // and not just the last.
  for (const keys of 'zzyyzz') {
    await userEvent.keyboard(`{Control>}${keys}{/Control}`)
    seen.push(linesNow())
  }
  // Starts from the empty first row to which the last undo has led. Enter opens a line below and
  // Escape leaves it unwritten; it must not remain, hence "1 bread" alone at the end.
  await userEvent.keyboard('bread{Enter}{Escape}')
  const list = '1 milk, 2 rice, 3 tea'
  // The first undo empties row 4, the second takes the whole paste back with the blank line below
  // it. The first redo brings three lines with the caret behind "tea" and no row 4; the second
  // brings "call".
  expect([...seen, linesNow()]).toEqual([
    `${list}, 4 call|`,
    `${list}, 4 |`,
    '1 |',
    `${list}|`,
    `${list}, 4 call|`,
    `${list}, 4 |`,
    '1 |',
    '1 bread',
  ])
})

// Takes just the fields marked as lists, as the others have no next line to come back from.
test.each(places.filter(([, , , isList]) => isList))(
  'from the next line of the list that begins with %s undo leads back to the one where it takes something back',
  async (_, page, key) => {
    openPlanned({}, inserted)
    await showPage({ day, ...page }, '[data-page-kind], [data-insert-page], [data-daily-field], [data-writing-place]')
    const place = key()
    beginEdit(place)
    await expect.poll(() => document.activeElement?.localName).toBe('textarea')
    await userEvent.keyboard('one{Enter}')
    expect(editStore.getState().key).not.toBe(place)
    // The first undo takes back the 2 in the next line. The second finds nothing there, returns to
    // the first line and takes back "one", so the 3 ends up alone in it.
    await userEvent.keyboard('2{Control>}zz{/Control}3')
    expect([editStore.getState().key, (document.activeElement as HTMLTextAreaElement).value]).toEqual([place, '3'])
  },
)

test('words that follow minutes later are taken back without those from before', async () => {
  openPlanned({}, inserted)
  await showPage({ day, slot: 1 }, '[data-insert-page]')
  beginEdit(insertEditKey('P', 'text'))
  await expect.poll(() => document.activeElement?.localName).toBe('textarea')
  await userEvent.keyboard('it snowed')
  // Two minutes on from now, and fixed: the time is worked out before the spy is set. Without this
  // gap " twice" could join the run of "it snowed", and one undo would take both.
  const later = Date.now() + 2 * 60_000
  const clock = vi.spyOn(Date, 'now').mockImplementation(() => later)
  onTestFinished(() => clock.mockRestore())
  await userEvent.keyboard(' twice{Control>}z{/Control}')
  expect((document.activeElement as HTMLTextAreaElement).value.trim()).toBe('it snowed')
})

test('words typed after a step was taken back stand behind the line that is left, though both lines end alike', async () => {
  openPlanned({}, inserted)
  await showPage({ day, slot: 1 }, '[data-insert-page]')
  beginEdit(insertEditKey('P', 'text'))
  await expect.poll(() => document.activeElement?.localName).toBe('textarea')
  // The undo takes back the second line with its break. Both lines end in "ed", so a caret put
  // back by comparing the last letters alone could land wrongly; " twice" has to follow "snowed".
  await userEvent.keyboard('it snowed{Enter}it rained{Control>}z{/Control} twice')
  expect((document.activeElement as HTMLTextAreaElement).value.trim()).toBe('it snowed twice')
})

test('below a full text each word stands apart: after a change of the keyboard, pasted, and typed anew after an undo', async () => {
  // Nothing else is written below this one.
  openPlanned({ base: Array(7).fill('tlog') })
  await showPage({ day }, '[data-writing-place^="tlm|"]')
  await userEvent.click(document.querySelector('[data-writing-place^="tlm|"]')!, { position: { x: 4, y: 4 } })
  const field = document.activeElement as HTMLTextAreaElement
  await userEvent.keyboard('one{ArrowDown}two{ArrowDown}three{ArrowDown}{ArrowDown}{CapsLock}')
  // Sent by hand as a second change of keyboard beside CapsLock. Neither key writes anything, and
  // "four" must still be a word apart from "three".
  field.dispatchEvent(new KeyboardEvent('keydown', { key: 'HangulMode', bubbles: true }))
  await userEvent.keyboard('four')
  const full = field.value
  expect(full.split(/\s/)).toEqual(['one', 'two', 'three', 'four'])
  await userEvent.keyboard('{ArrowDown}')
  const input = cdp() as unknown as { send(method: string, parameters: object): Promise<unknown> }
  // As an input method does, which has the caret in front of its syllable.
  for (const text of ['바', '밥', ''])
    await input.send('Input.imeSetComposition', { text, selectionStart: 0, selectionEnd: 0 })
  // The composing was emptied just before, and the finished syllable now arrives as inserted text.
  // The undo that follows must take back this syllable alone and leave the four words.
  await input.send('Input.insertText', { text: '밥' })
  await userEvent.keyboard('{Control>}z{/Control}six')
  // The blank before "six" was not typed: it is put in so that the new word does not run into
  // "four".
  expect(field.value).toBe(`${full} six`)
  await userEvent.keyboard('{Control>}z{/Control}')
  typeWords('seven')
  expect(field.value).toBe(`${full} seven`)
  // Whoever rubs the blank out wants none.
  await userEvent.keyboard('{Backspace>6/}th')
  // Six deletions remove the five letters of "seven" and the blank in front of it. The blank must
  // not be put in again, so "th" stands directly behind "four".
  expect(field.value).toBe(`${full}th`)
})

test('what was taken back in a full line stays away, also where a syllable had just found no room', async () => {
  openPlanned({}, inserted)
  await showPage({ day, kind: 'monthly' }, '[data-writing-place]')
  beginEdit(planEditKey(month, 'habit1'))
  await expect.poll(() => document.activeElement?.localName).toBe('textarea')
  const field = document.activeElement as HTMLTextAreaElement
  // Fills the line up to the limit that the field itself carries, so the syllable composed next
  // finds no room.
  await userEvent.keyboard('x'.repeat(Number(field.dataset.limit)))
  await compose('하 - 하')
  await userEvent.keyboard('{Control>}z{/Control}')
  // Waits twice the time PUT_IN_MS, so that anything put in with that delay would have come back
  // by now and the check would see it.
  await pause(2 * PUT_IN_MS)
  expect(field.value).toBe('')
})

test('a field that one has only come back to leaves the undo keys to the planner, as does one whose words are all taken back', async () => {
  const field = document.body.appendChild(document.createElement('textarea'))
  const ways: unknown[] = []
  // Notes each z that gets as far as the window: true if its default was prevented, otherwise the
  // way that undoWayOf names. A key stopped further down leaves no entry at all.
  const hear = (event: KeyboardEvent) =>
    void (event.key === 'z' && ways.push(event.defaultPrevented || undoWayOf(event)))
  addEventListener('keydown', hear)
  onTestFinished(() => (removeEventListener('keydown', hear), field.remove()))
  // Set by script and not typed, so the field has text but no step of its own to take back.
  field.value = 'a pad'
  field.focus()
  await userEvent.keyboard('{Control>}z{/Control}')
  expect([field.value, ways]).toEqual(['a pad', ['undo']])
  await userEvent.keyboard('!{Control>}z{/Control}')
  // The "!" is gone again and the list has not grown: the field used this undo for itself, and the
  // key did not get through to the window.
  expect([field.value, ways]).toEqual(['a pad', ['undo']])
  await userEvent.keyboard('{Control>}z{/Control}')
  // With its one step taken back the field has none left, so the next undo passes on to the
  // planner and adds a second entry.
  expect([field.value, ways]).toEqual(['a pad', ['undo', 'undo']])
})
