/*
 * Drives real key presses in a browser through six texts on ruled rows and checks which line
 * breaks reach the stored planner. Each case opens its page, finds the full edit key there, begins
 * the writing with it, types and ends with Escape. Then the planner data is read, as text or as
 * the object itself.
 */
import { flushSync } from 'react-dom'
import { expect, test } from 'vitest'
import { cdp, userEvent } from 'vitest/browser'
import type { InsertKind } from '../../core/inserts/kinds.ts'
import { beginEdit } from '../../ui/state/editing.ts'
import { openPlanned, plannerData, showPage, withPlannerPage } from '../inserts/testing.tsx'
import type { PageFaceProps } from '../page-face.tsx'
import { sampleDay } from '../sample-planner.ts'
import { followTab } from './reading-order.ts'

withPlannerPage()

const diaryWeek = { looks: { pages: { w: 'diary' } } }
const places: readonly [place: string, page: Partial<PageFaceProps> | InsertKind, editKey: string][] = [
  ['the month’s memo', { kind: 'monthly' }, 'memo'],
  ['a day of a weekly diary', { kind: 'weekly' }, `wdia|${sampleDay}`],
  ['the text of a diary', 'diary', '|text'],
  ['the text of a note', 'note', '|text'],
  ['the cues beside notes', 'cornell', '|cue'],
  ['the summary below notes', 'cornell', '|sum'],
]

/**
 * A string is the kind of an insert, which is put behind the sample day and shown in slot 1; an
 * object is a page of the planner. The edit key given is only an ending, such as '|cue', so the
 * whole key is read from the place that was found.
 */
async function open(at: (typeof places)[number][1], editKey: string): Promise<string> {
  const isInsert = typeof at === 'string'
  const insert = { 'ins-2026-03': { P: { k: at, at: `d:${sampleDay}`, pos: 'after' } } }
  openPlanned({}, isInsert ? insert : diaryWeek)
  const place = `[data-writing-place$="${editKey}"]`
  await showPage(isInsert ? { slot: 1 } : at, place)
  return document.querySelector<HTMLElement>(place)!.dataset.writingPlace!
}

const send = (method: string, parameters: object) =>
  (cdp() as { send(method: string, parameters: object): Promise<unknown> }).send(method, parameters)
/**
 * Cuts off what comes before the first "sun, so a failed check prints little else. Breaks stay
 * escaped as in JSON, hence the doubled backslashes in the expected texts.
 */
const stored = () => JSON.stringify(plannerData().ext).replace(/.*?(?="sun)/, '')

test.each(places)(
  'in %s the next words go to the ruled line below, and a look changes nothing',
  async (_, page, at) => {
    const key = await open(page, at)
    flushSync(() => beginEdit(key, 'press'))
    // The caret stands between u and n when the arrow comes, and the new row must still begin
    // behind the whole word.
    await userEvent.keyboard('sun{ArrowLeft}{ArrowDown}rain{Escape}')
    expect(stored()).toContain('"sun\\nrain"')
    const before = plannerData()
    flushSync(() => beginEdit(key, 'press'))
    await userEvent.keyboard('{ArrowDown}{Escape}')
    // Compares the object itself: even writing back equal words would fail here.
    expect(plannerData()).toBe(before)
    // Also in the middle of a syllable.
    flushSync(() => beginEdit(key, 'press'))
    await send('Input.imeSetComposition', { text: '달', selectionStart: 1, selectionEnd: 1 })
    const down = { type: 'rawKeyDown', key: 'ArrowDown', code: 'ArrowDown', windowsVirtualKeyCode: 40 }
    // Sent at once: an input method that takes long is not waited for.
    await Promise.all([send('Input.dispatchKeyEvent', down), send('Input.insertText', { text: '달' })])
    // The arrow came before 달 was whole, yet 달 must end the old row and 별 begin the next.
    await userEvent.keyboard('별{Escape}')
    expect(stored()).toContain('"sun\\nrain달\\n별"')
  },
)

test.each(places)('in %s Ctrl+End leads from an empty line back to the end of the words', async (_, page, at) => {
  const key = await open(page, at)
  flushSync(() => beginEdit(key, 'press'))
  await userEvent.keyboard('sun{ArrowDown}{Control>}{End}{/Control}ny{Escape}')
  expect(stored()).toContain('"sunny"')
})

test.each(places)('words that Tab leads to %s begin a line of their own', async (_, page, at) => {
  const stop = followTab()
  const key = await open(page, at)
  flushSync(() => beginEdit(key, 'press'))
  await userEvent.keyboard('sun{Escape}')
  const before = plannerData()
  const comeByKey = async () => {
    // This key goes to the window, not to a field; the call below begins the text with 'key', as
    // Tab does on a page.
    dispatchEvent(new KeyboardEvent('keydown', { key: 'Tab' }))
    flushSync(() => beginEdit(key, 'key'))
  }
  await comeByKey()
  await userEvent.keyboard('{Escape}')
  // A row that was opened but left empty must store no break.
  expect(plannerData()).toBe(before)
  await comeByKey()
  await userEvent.keyboard('rain{Escape}')
  expect(stored()).toContain('"sun\\nrain"')
  // The listeners are on the window and would otherwise go on hearing keys after this case.
  stop()
})
