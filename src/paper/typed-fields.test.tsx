// Every field that takes a time or an amount reads the same texts. A new field gets a row here.
import { expect, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import { monthEventsOf } from '../core/monthly/events.ts'
import { plannerStore } from '../store/planner-store.ts'
import { find, openPlanner, plannerData, showPage, withPlannerPage } from './inserts/testing.tsx'
import { closeLedgerDialog, type LedgerDialog, openLedgerDialog } from './ledger/dialog-store.ts'
import { LedgerDialogHost } from './ledger/dialogs/host.tsx'
import { MonthEventEditorLayer } from './monthly/events/editor.tsx'
import { setMonthEventDraft } from './monthly/events/draft.ts'
import { newMonthEvent } from './monthly/events/open.ts'
import { ReminderPickerLayer } from './reminders/picker.tsx'
import { reminderStore } from './reminders/service.ts'
import { sampleDay } from './sample-planner.ts'

withPlannerPage()

interface TypedField {
  readonly open: () => Promise<unknown> | void
  readonly field: string
  /** What the planner holds afterwards. */
  readonly stored: () => unknown
}

const own = (id: string) => plannerData().ext.lgr?.[id]
const ledger = (dialog: LedgerDialog) => () => openLedgerDialog(plannerStore, dialog)
const settings = ledger({ mode: 'all', month: sampleDay.slice(0, 7) })

const amounts: Record<string, TypedField> = {
  'the opening balance': {
    open: settings,
    field: '.ld-dialog [inputmode="decimal"]',
    stored: () => own('cfg')?.open,
  },
  'the budget of a category': {
    open: settings,
    field: '[data-ledger-cat-budget]',
    stored: () => (own('cfg')!.cl as { b?: number }[])[0]!.b,
  },
  'a regular payment': {
    open: async () => {
      ledger({ mode: 'sub', id: null, day: sampleDay })()
      await expect.poll(() => find('[data-ledger-sub-name]')).not.toBeNull()
      await userEvent.fill(find('[data-ledger-sub-name]'), '구독')
    },
    field: '[data-ledger-sub-amount]',
    stored: () => Object.values(plannerData().ext.lgr ?? {}).find(({ k }) => k === 'sub')?.amt,
  },
}

const times: Record<string, TypedField> = {
  'an event of a month': {
    open: async () => {
      newMonthEvent(plannerStore, sampleDay)
      await expect.poll(() => find('.me-editor input')).not.toBeNull()
      await userEvent.fill(find('.me-editor input'), '치과')
    },
    field: '.me-editor [aria-label="시각"]',
    stored: () => monthEventsOf(plannerData())[0]?.tm,
  },
  'a reminder': {
    open: async () => {
      const { id } = plannerStore.getState().day(sampleDay).tasks[0]!
      reminderStore.setState({ available: true, ask: { day: sampleDay, id } })
      await expect.poll(() => find('[data-reminder-choice="custom"]')).not.toBeNull()
      await userEvent.click(find('[data-reminder-choice="custom"]'))
      await userEvent.fill(find('.rm-custom [type="date"]'), '2099-01-05')
    },
    field: '.rm-custom > input',
    stored: () => plannerStore.getState().day(sampleDay).tasks[0]!.rm?.slice(11, 16),
  },
}

const readings = [
  { fields: amounts, typed: '1만 2천원', value: 1_200_000, unread: '$4.99' },
  { fields: times, typed: '오후 3시 반', value: '15:30', unread: '곧' },
]
for (const { fields, typed, value, unread } of readings)
  for (const [name, { open, field, stored }] of Object.entries(fields))
    test(`${name} takes "${typed}", and nothing for "${unread}"`, async () => {
      openPlanner({ lgr: { cfg: { cur: 'KRW', cl: [{ n: '식비', c: 'red' }] } } })
      await showPage({}, '[data-page-kind], [data-task-line]', [
        <LedgerDialogHost key="ledger" />,
        <MonthEventEditorLayer key="event" />,
        <ReminderPickerLayer key="reminder" />,
      ])
      const before = stored()
      await open()
      await expect.poll(() => find(field)).not.toBeNull()
      await userEvent.fill(find(field), unread)
      await userEvent.keyboard('{Enter}')
      expect(stored()).toBe(before)
      await userEvent.fill(find(field), typed)
      await userEvent.keyboard('{Enter}')
      await expect.poll(stored).toBe(value)
      closeLedgerDialog()
      setMonthEventDraft(null)
      reminderStore.setState({ available: false, ask: null })
    })
