// An input method drops what is typed after a press when the focus comes to another field than the one that had the letters by then.
import { beforeEach, expect, onTestFinished, test } from 'vitest'
import { cdp, userEvent } from 'vitest/browser'
import { extSet } from '../../core/records/ext-bag.ts'
import type { PageKind } from '../../core/records/types.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { partsLoaded } from '../../ui/first-need.tsx'
import { endTypedAhead, restingField, typeAhead } from '../../ui/input/type-ahead.ts'
import { endEditForForm } from '../../ui/state/editing.ts'
import { overlayStore } from '../../ui/state/overlay-requests.ts'
import { DDayOverlayHost } from '../ddays/host.tsx'
import { choose, find, showPage, withPlannerPage } from '../inserts/testing.tsx'
import { MonthEventEditorLayer } from '../monthly/events/editor.tsx'
import { setMonthEventDraft } from '../monthly/events/draft.ts'
import { sampleDay } from '../sample-planner.ts'
import { TaskDetailLayer } from '../tasks/detail-sheet.tsx'
import { openTaskDetails, taskDetailAskStore } from '../tasks/details.ts'

withPlannerPage()
// The first task gets a detail text, on which the tests below build. The function that is returned
// runs after each test: the draft, the asked-for details and the overlay live in stores and would
// otherwise still be open in the next one.
beforeEach(() => {
  plannerStore.setDetail(sampleDay, plannerStore.getState().day(sampleDay).tasks[0]!.id, '식후 30분')
  return () => {
    setMonthEventDraft(null)
    taskDetailAskStore.setState({ ask: null })
    overlayStore.getState().close()
  }
})

/**
 * `look` is the look of the month page and is empty for the daily rows; `selector` finds what is
 * pressed. `%s` in the title takes the first entry.
 */
const pressed: readonly [name: string, kind: PageKind, look: string, selector: string][] = [
  ['a free link card', 'daily', '', '[data-link-card]:has(.ln-empty)'],
  ['the details of a task', 'daily', '', '[data-task-detail-mark]'],
  ['the “+” of a day', 'monthly', 'todo', '.mp-plus'],
  ['a day for an event', 'monthly', 'events', '.mp-press:enabled'],
  ['a new D-day', 'daily', '', '[aria-label^="D-DAY: "]'],
]
test.each(pressed)('the field that has the letters goes along to %s', async (_, kind, look, selector) => {
  // Stored before the page is shown, so the first drawing already has the look in which the
  // selector finds its element.
  plannerStore.stepCleanup((data) => extSet(data, 'looks', 'pages', { m: look }))
  // All three layers are mounted in every case, so the same test serves each row of the table,
  // whichever of them answers the press.
  const layers = [
    <TaskDetailLayer key="details" />,
    <MonthEventEditorLayer key="events" />,
    <DDayOverlayHost key="ddays" />,
  ]
  await showPage({ kind }, selector, layers)
  await partsLoaded()
  // A line that is written.
  await userEvent.click(find('[data-writing-place*="|"]'))
  // The element itself is remembered, not its text or label, because an input method is bound to
  // the element that has the focus.
  const field = document.activeElement
  await userEvent.hover(find(selector).parentElement!)
  await userEvent.click(find(selector))
  // Equal identity alone would also hold if the focus had been on the body both times; the tag
  // name rules that out.
  expect([field?.tagName, document.activeElement]).toEqual(['TEXTAREA', field])
})

// Two ways to have the keys before the menu opens: a line that is being written, and the resting
// field that holds the focus while nothing is written. In both the textarea must be the same one
// afterwards.
test.each([
  ['letters', () => userEvent.click(find('[data-writing-place*="|"]'))],
  ['keys while nothing is written', () => restingField().focus()],
])('the field that has the %s goes along to a D-day that the menu of a day of the month begins', async (_, begin) => {
  await showPage({ kind: 'monthly' }, '[data-month-press]', <DDayOverlayHost />)
  await partsLoaded()
  await begin()
  const field = document.activeElement
  await userEvent.click(find('.mp-press:enabled'), { button: 'right' })
  await choose('D-day')
  // The menu takes a moment, so the label is waited for first. Compared earlier, the field would
  // be the same simply because nothing had happened yet.
  await expect.poll(() => document.activeElement?.getAttribute('aria-label')).toMatch('D-day')
  expect([field?.tagName, document.activeElement]).toEqual(['TEXTAREA', field])
})

// '하' is still being composed when the edit is ended for a form. The syllable must be finished in
// the line where it was begun and stored as the last task of the day; the textarea that has the
// focus afterwards is empty, so the letter has not gone along.
test('a syllable that is open when another window asks for a form ends in its own line', async () => {
  await showPage({ kind: 'daily' }, '[data-writing-place]')
  await userEvent.click(find('[data-free-row]'))
  const ended: string[] = []
  const hear = ({ data }: CompositionEvent) => void ended.push(data)
  // Heard on the element that has the focus now, before the edit ends. An end of the composition
  // in another field would leave `ended` empty.
  document.activeElement!.addEventListener('compositionend', hear as EventListener)
  const input = cdp() as unknown as { send(method: string, params: object): Promise<void> }
  await input.send('Input.imeSetComposition', { text: '하', selectionStart: 1, selectionEnd: 1 })
  endEditForForm()
  // No form follows in this test to take the keys over, so the waiting for them is ended by hand,
  // also when an expectation fails.
  onTestFinished(endTypedAhead)
  expect([ended, (document.activeElement as HTMLTextAreaElement).value]).toEqual([['하'], ''])
  expect(plannerStore.getState().day(sampleDay).tasks.at(-1)!.text).toBe('하')
})

// Typing ahead begins and ends here without a new field appearing. The open sheet must come out of
// it with the same element in the document and its text unchanged.
test('a sheet that stays open keeps its field when something else is asked for, such as a new pad', async () => {
  await showPage({ kind: 'daily' }, '[data-task-detail-mark]', [<TaskDetailLayer key="details" />])
  await userEvent.click(find('[data-task-detail-mark]'))
  const field = find('[data-task-detail-editor]') as HTMLTextAreaElement
  typeAhead()
  endTypedAhead()
  expect([field.isConnected, field.value]).toEqual([true, '식후 30분'])
})

// The words are typed while the layer is not mounted; only the second `showPage` brings it, and it
// finds the request in the store. '물' goes to a new line below the old text, but ', 물' begins with
// a comma and so goes on in the same line.
test.each([
  ['물', '식후 30분\n물'],
  [', 물', '식후 30분, 물'],
])('"%s" that is typed before the details of a task lie open comes to the end of them', async (typed, expected) => {
  await showPage({ kind: 'daily' }, '[data-free-row]')
  await userEvent.click(find('[data-free-row]'))
  // Writes a line and leaves it, so no line is being edited when the details are asked for.
  await userEvent.keyboard('a{Escape}')
  openTaskDetails(plannerStore, sampleDay, plannerStore.getState().day(sampleDay).tasks[0]!.id)
  await userEvent.keyboard(typed)
  await showPage({ kind: 'daily' }, '[data-free-row]', [<TaskDetailLayer key="details" />])
  await expect.poll(() => (find('[data-task-detail-editor]') as HTMLTextAreaElement).value).toBe(expected)
})

// Each round opens the sheet, writes at the end and closes it. The first leaves '식후 30분에' and a
// break, so '물' lands on the second line; '과 약' goes on there and ends with a break again. The
// last round presses End without Ctrl, which stays in the caret's line: '컵' reaches the third line
// only if the press already put the caret there.
test('the end of a text whose last line was ended with Enter lies below it, also once it was left', async () => {
  await showPage({ kind: 'daily' }, '[data-task-detail-mark]', [<TaskDetailLayer key="details" />])
  const field = () => find('[data-task-detail-editor]') as HTMLTextAreaElement
  const end = '{Control>}{End}{/Control}'
  for (const keys of [`${end}에{Enter}`, `${end}물`, `${end}과 약{Enter}`, '{End}컵']) {
    await userEvent.click(find('[data-task-detail-mark]'))
    await expect.poll(() => document.activeElement).toBe(field())
    await userEvent.keyboard(`${keys}{Escape}`)
    // The next press has to wait until the sheet is gone, or it would meet the one that is
    // closing.
    await expect.poll(() => document.querySelector('[data-task-detail-sheet]')).toBeNull()
  }
  expect(plannerStore.getState().day(sampleDay).tasks[0]!.dt).toBe('식후 30분에\n물과 약\n컵')
})
