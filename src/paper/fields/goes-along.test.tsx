// An input method drops what is typed after a press when the focus comes to another field than the one that had the letters by then.
import { beforeEach, expect, onTestFinished, test } from 'vitest'
import { cdp, page, userEvent } from 'vitest/browser'
import { monthEventsOf } from '../../core/monthly/events.ts'
import { extSet } from '../../core/records/ext-bag.ts'
import type { PageKind } from '../../core/records/types.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { partsLoaded } from '../../ui/first-need.tsx'
import { followPresses } from '../../ui/input/gate.ts'
import { endTypedAhead, typeAhead } from '../../ui/input/type-ahead.ts'
import { endEditForForm } from '../../ui/state/editing.ts'
import { overlayStore } from '../../ui/state/overlay-requests.ts'
import { DDayOverlayHost } from '../ddays/host.tsx'
import { choose, find, showPage, withPlannerPage } from '../inserts/testing.tsx'
import { closeLedgerDialog, openLedgerDialog } from '../ledger/dialog-store.ts'
import { LedgerDialogHost } from '../ledger/dialogs/host.tsx'
import { MonthEventEditorLayer } from '../monthly/events/editor.tsx'
import { setMonthEventDraft } from '../monthly/events/draft.ts'
import { sampleDay } from '../sample-planner.ts'
import { TaskDetailLayer } from '../tasks/detail-sheet.tsx'
import { taskDetailAskStore } from '../tasks/details.ts'

withPlannerPage()
beforeEach(() => {
  plannerStore.setDetail(sampleDay, plannerStore.getState().day(sampleDay).tasks[0]!.id, '식후 30분')
  return () => {
    setMonthEventDraft(null)
    taskDetailAskStore.setState({ ask: null })
    overlayStore.getState().close()
  }
})

const pressed: readonly [name: string, kind: PageKind, look: string, selector: string][] = [
  ['a free link card', 'daily', '', '[data-link-card]:has(.ln-empty)'],
  ['the details of a task', 'daily', '', '[data-task-detail-mark]'],
  ['the “+” of a day', 'monthly', 'todo', '.mp-plus'],
  ['a day for an event', 'monthly', 'events', '.mp-press:enabled'],
  ['a new D-day', 'daily', '', '[aria-label^="D-DAY: "]'],
]
test.each(pressed)('the field that has the letters goes along to %s', async (_, kind, look, selector) => {
  plannerStore.stepCleanup((data) => extSet(data, 'looks', 'pages', { m: look }))
  const layers = [
    <TaskDetailLayer key="details" />,
    <MonthEventEditorLayer key="events" />,
    <DDayOverlayHost key="ddays" />,
  ]
  await showPage({ kind }, selector, layers)
  await partsLoaded()
  // A line that is written.
  await userEvent.click(find('[data-writing-place*="|"]'))
  const field = document.activeElement
  await userEvent.hover(find(selector).parentElement!)
  await userEvent.click(find(selector))
  expect([field?.tagName, document.activeElement]).toEqual(['TEXTAREA', field])
})

test('the field that has the letters goes along to a D-day that the menu of a day of the month begins', async () => {
  await showPage({ kind: 'monthly' }, '[data-month-press]', <DDayOverlayHost />)
  await partsLoaded()
  await userEvent.click(find('[data-writing-place*="|"]'))
  const field = document.activeElement
  await userEvent.click(find('.mp-press:enabled'), { button: 'right' })
  await choose('D-day')
  await expect.poll(() => document.activeElement?.getAttribute('aria-label')).toMatch('D-day')
  expect([field?.tagName, document.activeElement]).toEqual(['TEXTAREA', field])
})

test('a syllable that is open when another window asks for a form ends in its own line', async () => {
  await showPage({ kind: 'daily' }, '[data-writing-place]')
  await userEvent.click(find('[data-free-row]'))
  const ended: string[] = []
  const hear = ({ data }: CompositionEvent) => void ended.push(data)
  document.activeElement!.addEventListener('compositionend', hear as EventListener)
  const input = cdp() as unknown as { send(method: string, params: object): Promise<void> }
  await input.send('Input.imeSetComposition', { text: '하', selectionStart: 1, selectionEnd: 1 })
  endEditForForm()
  onTestFinished(endTypedAhead)
  expect([ended, (document.activeElement as HTMLTextAreaElement).value]).toEqual([['하'], ''])
  expect(plannerStore.getState().day(sampleDay).tasks.at(-1)!.text).toBe('하')
})

test('a sheet that stays open keeps its field when something else is asked for, such as a new pad', async () => {
  await showPage({ kind: 'daily' }, '[data-task-detail-mark]', [<TaskDetailLayer key="details" />])
  await userEvent.click(find('[data-task-detail-mark]'))
  const field = find('[data-task-detail-editor]') as HTMLTextAreaElement
  typeAhead()
  endTypedAhead()
  expect([field.isConnected, field.value]).toEqual([true, '식후 30분'])
})

/** What had the keys when the mouse button came up, before the press was answered. */
function followKeys(): () => Element | null {
  followPresses()
  let held: Element | null = null
  const hear = () => void (held = document.activeElement)
  addEventListener('pointerup', hear, true)
  onTestFinished(() => removeEventListener('pointerup', hear, true))
  return () => held
}

test('from an event’s form a press on another day leads to a form of its own, with the same field', async () => {
  const held = followKeys()
  await page.viewport(1200, 800)
  const days = '[data-month-press] > .mp-press:enabled'
  plannerStore.stepCleanup((data) => extSet(data, 'looks', 'pages', { m: 'events' }))
  await showPage({ kind: 'monthly' }, days, [<MonthEventEditorLayer key="events" />])
  await partsLoaded()
  await userEvent.click(find(days))
  await userEvent.keyboard('치과')
  const field = document.activeElement
  const isBeside = (day: Element) => {
    const { x, y, width, height } = day.getBoundingClientRect()
    return document.elementFromPoint(x + width / 2, y + height / 2)?.matches('.kit-backdrop')
  }
  const beside = [...document.querySelectorAll<HTMLElement>(days)].findLast(isBeside)!
  await userEvent.click(beside, { force: true })
  expect([held(), document.activeElement]).toEqual([field, field])
  expect(field).toHaveProperty('value', '')
  expect(monthEventsOf(plannerStore.getState().data).map(({ text }) => text)).toContain('치과')
})

test('a button in a panel has the keys once it has answered, unless it opens something to write in', async () => {
  const held = followKeys()
  await showPage({ kind: 'monthly' }, '[data-writing-place]', [<LedgerDialogHost key="ledger" />])
  onTestFinished(closeLedgerDialog)
  openLedgerDialog(plannerStore, { mode: 'all', month: sampleDay.slice(0, 7) })
  const [add, name, choice] = ['[data-ledger-sub-add]', '[data-ledger-sub-name]', '.ld-dialog [role="radio"]']
  await expect.poll(() => find(add)).not.toBeNull()
  await userEvent.click(find(choice))
  expect([held()?.tagName, document.activeElement]).toEqual(['TEXTAREA', find(choice)])
  await userEvent.click(find(add))
  await expect.poll(() => find(name)).not.toBeNull()
  expect([held(), document.activeElement]).toEqual([find(name), find(name)])
})
