// Every field that takes a time, a day or an amount reads the same texts. A new field gets a row here.
import { afterEach, expect, test, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import { pad2 } from '../core/base/text.ts'
import { addDaysToKey } from '../core/calendar/day-key.ts'
import { dayOfStamp } from '../core/calendar/local-dates.ts'
import { findInsertPage } from '../core/inserts/pages.ts'
import { ledgerRowsOf } from '../core/ledger/rows.ts'
import { monthEventsOf } from '../core/monthly/events.ts'
import { timeLogEntryOf } from '../core/time-log/time-log.ts'
import { plannerStore } from '../store/planner-store.ts'
import { find, openPlanned, plannerData, pressButton, showPage, withPlannerPage } from './inserts/testing.tsx'
import { makeWay } from '../ui/overlays/floating.tsx'
import { endNote } from '../ui/overlays/note.ts'
import { overlayStore } from '../ui/state/overlay-requests.ts'
import { pause } from '../ui/state/waiting.ts'
import { DDayOverlayHost } from './ddays/host.tsx'
import { closeLedgerDialog, type LedgerDialog, openLedgerDialog } from './ledger/dialog-store.ts'
import { LedgerDialogHost } from './ledger/dialogs/host.tsx'
import { MonthEventEditorLayer } from './monthly/events/editor.tsx'
import { setMonthEventDraft } from './monthly/events/draft.ts'
import { editMonthEvent, newMonthEvent } from './monthly/events/open.ts'
import { ReminderPickerLayer } from './reminders/picker.tsx'
import { reminderStore } from './reminders/state.ts'
import { sampleDay } from './sample-planner.ts'

withPlannerPage()

/**
 * One field and all that a test needs to try it: the way to its form, the selector that finds it
 * and a look at what was saved. The key of a row becomes part of the names of its tests.
 */
interface TypedField {
  /** The file with the field. */
  readonly of: string
  readonly open: () => Promise<unknown> | void
  /** Opens what was saved, where `open` makes something new. */
  readonly reopen?: () => void
  /**
   * A selector, looked up again whenever it is needed, since a form that is opened anew has
   * another element.
   */
  readonly field: string
  /** What the planner holds afterwards. */
  readonly stored: () => unknown
  /** What stands around it in a field that takes more. */
  readonly within?: (typed: string) => string
  /** As Enter does. */
  readonly isTakenByTab?: true
}

const month = sampleDay.slice(0, 7)
/** Without D-days yet. */
const dayAfter = addDaysToKey(sampleDay, 1)
/**
 * Undefined as long as the ledger holds nothing under that id, which is what the tests expect of
 * an amount that was not taken.
 */
const own = (id: string) => plannerData().ext.lgr?.[id]
/**
 * Gives back a function, so that a row can be written down before there is a planner and opens its
 * dialog when the test runs.
 */
const ledger = (dialog: LedgerDialog) => () => openLedgerDialog(plannerStore, dialog)
const settings = ledger({ mode: 'all', month })
/**
 * Finds the payment by its kind, as its id is not known before it is saved. The id comes along for
 * `reopen`.
 */
const paymentEntry = () => Object.entries(plannerData().ext.lgr ?? {}).find(([, { k }]) => k === 'sub')
const payment = () => paymentEntry()?.[1]
const firstTask = () => plannerStore.getState().day(sampleDay).tasks[0]!
/**
 * Waits for the element before the click, because a form may still be on its way when this is
 * called.
 */
const press = async (selector: string) => {
  await expect.poll(() => find(selector)).not.toBeNull()
  await userEvent.click(find(selector))
}
const named = async (field: string, name: string) => {
  await expect.poll(() => find(field)).not.toBeNull()
  await userEvent.fill(find(field), name)
}
/** Open by itself where it was left with words that could not be read. */
const ownReminder = async () => {
  reminderStore.setState({ available: true, ask: { day: sampleDay, id: firstTask().id } })
  await expect.poll(() => find('[data-reminder-choice="custom"]')).not.toBeNull()
  // Looked for only once the choices are drawn. Before that the fields would be missing in any
  // case, and the choice would be pressed although it was open already.
  if (!find('.rm-custom')) await press('[data-reminder-choice="custom"]')
}
/**
 * The name is given at once. The rows that try the dates of a payment add an amount of 5 as well.
 */
const newPayment = async () => {
  ledger({ mode: 'sub', id: null, day: sampleDay })()
  await named('[data-ledger-sub-name]', '구독')
}
const newEvent = async () => {
  newMonthEvent(plannerStore, sampleDay)
  await named('.me-editor textarea', '치과')
}

/**
 * Fields that read money. What they store is counted in hundredths, so 12,000 won are 1,200,000.
 */
const amounts: Record<string, TypedField> = {
  'the opening balance': {
    of: 'ledger/dialogs/settings.tsx',
    open: settings,
    field: '.ld-dialog [inputmode="decimal"]',
    stored: () => own('cfg')?.open,
  },
  'the saving goal': {
    of: 'ledger/dialogs/settings.tsx',
    open: settings,
    field: '.ld-dialog [inputmode="decimal"][aria-label^="저축 목표"]',
    stored: () => own('cfg')?.sg,
  },
  'the budget of a category': {
    of: 'ledger/dialogs/categories.tsx',
    open: settings,
    field: '[data-ledger-cat-budget]',
    // The one category that `openField` lays out. It starts without a budget, so nothing is stored
    // until the field is taken.
    stored: () => (own('cfg')!.cl as { b?: number }[])[0]!.b,
  },
  'the budget of a month': {
    of: 'ledger/spreads/budget-cell.tsx',
    // The input is not there from the start: the budget on the monthly page has to be pressed
    // first.
    open: async () => {
      await showPage({ kind: 'monthly' }, '[data-ledger-budget-edit]')
      await press('[data-ledger-budget-edit]')
    },
    field: '[data-ledger-budget-input]',
    stored: () => own(`m-${month}`)?.mb,
  },
  'a regular payment': {
    of: 'ledger/dialogs/payment-form.tsx',
    open: newPayment,
    // Opens by the id of the saved payment, which is read at the moment of the call. With a null
    // id the form would make another one.
    reopen: () => ledger({ mode: 'sub', id: paymentEntry()![0], day: sampleDay })(),
    field: '[data-ledger-sub-amount]',
    stored: () => payment()?.amt,
  },
  'a row of a ledger': {
    of: 'ledger/sheets/day-row.tsx',
    // Slot 1 is the ledger sheet that `openField` places after the day.
    open: async () => {
      await showPage({ slot: 1 }, '[data-ledger-band]')
      await press('[data-ledger-band-tap="e"]')
    },
    field: '[data-ledger-row] textarea',
    // The id of the sheet is read from the page on the screen. An amount that is null becomes
    // undefined, so that the same comparison serves all rows.
    stored: () => {
      const sheet = findInsertPage(plannerData(), find('[data-insert-page]').dataset.insertPage!)
      return ledgerRowsOf(sheet?.item ?? {}, 'KRW')[0]?.cents ?? undefined
    },
  },
}

const times: Record<string, TypedField> = {
  'an event of a month': {
    of: 'monthly/events/editor.tsx',
    open: newEvent,
    reopen: () => editMonthEvent(plannerStore, monthEventsOf(plannerData())[0]!.id),
    field: '.me-editor [aria-label="시각"]',
    // The form that was left with what it could not read has kept an event of its own.
    stored: () => monthEventsOf(plannerData()).find(({ tm }) => tm)?.tm,
  },
  'a reminder': {
    of: 'reminders/picker.tsx',
    // The day lies far ahead, so that the time is not one that has gone by when the test runs.
    open: async () => {
      await ownReminder()
      await userEvent.fill(find('.rm-custom .kit-date-chip input'), '2099-01-05')
    },
    field: '.rm-custom > input',
    // Cuts the time out of the stamp: 2099-01-05T15:30 gives 15:30. The row for its day takes the
    // first ten characters.
    stored: () => firstTask().rm?.slice(11, 16),
  },
  'the time of a task': {
    of: 'timetable/log/picker.tsx',
    open: async () => {
      for (const note of plannerStore.getState().day(sampleDay).notes) plannerStore.removeNote(sampleDay, note.id)
      plannerStore.swapPage(sampleDay, 'tlog')
      await press('[data-tlog-time]')
    },
    field: '.tl-picker input',
    // The field takes a span. What is typed is its beginning, and the end stays at five in the
    // afternoon.
    within: (typed) => `${typed}-오후 5시`,
    isTakenByTab: true,
    // The start is kept in minutes of the day: 930 gives 15:30. The hour is not padded, so 545
    // would give 9:05.
    stored: () => {
      const time = timeLogEntryOf(plannerData(), sampleDay, firstTask().id)
      return time ? `${Math.floor(time.s / 60)}:${pad2(time.s % 60)}` : undefined
    },
  },
}

/**
 * Fields that take a day. They are saved by a button, and `save` is the text on it.
 */
const days: Record<string, Pick<TypedField, 'open' | 'field' | 'stored'> & { readonly save: string }> = {
  'the first day of a ledger': {
    open: settings,
    field: '.kit-date-chip input[aria-label^="시작 날"]',
    save: '완료',
    stored: () => own('cfg')?.from,
  },
  'the first day of a payment': {
    open: async () => {
      await newPayment()
      await userEvent.fill(find('[data-ledger-sub-amount]'), '5')
    },
    field: '.kit-date-chip input[aria-label^="시작"]',
    save: '저장',
    stored: () => payment()?.from,
  },
  'the last day of a payment': {
    open: async () => {
      await newPayment()
      await userEvent.fill(find('[data-ledger-sub-amount]'), '5')
    },
    field: '.kit-date-chip input[aria-label^="끝"]',
    save: '저장',
    stored: () => payment()?.to,
  },
  'the first day of an event': {
    open: newEvent,
    field: '.kit-date-chip input[aria-label^="시작"]',
    save: '저장',
    stored: () => monthEventsOf(plannerData())[0]?.s,
  },
  'the last day of an event': {
    // The beginning is moved to 2031 first. Otherwise the end that the tests type, 5 January 2031,
    // would be tried against an event that starts on the sample day.
    open: async () => {
      await newEvent()
      await userEvent.fill(find('.kit-date-chip input[aria-label^="시작"]'), '2031-01-01')
    },
    field: '.kit-date-chip input[aria-label^="끝"]',
    save: '저장',
    stored: () => monthEventsOf(plannerData())[0]?.e,
  },
  'the date of a D-day': {
    open: () => overlayStore.getState().openDDay(dayAfter),
    field: '.kit-date-chip input[aria-label^="새 D-day 날짜"]',
    save: '붙이기',
    stored: () => dayOfStamp(plannerStore.getState().day(dayAfter).ddays[0]?.date) ?? undefined,
  },
  'the day of a reminder': {
    open: async () => {
      await ownReminder()
      // An earlier one may have been left with a time that is none.
      await userEvent.fill(find('.rm-custom > input'), '15:00')
    },
    field: '.rm-custom .kit-date-chip input',
    save: '알림 달기',
    stored: () => firstTask().rm?.slice(0, 10),
  },
}

/**
 * Either of two answers will do: that the words could not be read, or that the amount is in
 * another currency, as "$4.99" is in a ledger of won.
 */
const WHY_UNREAD = /읽지 못했어요|다른 통화/
/** At the field, beside a form, or among the notices where that has gone. */
const told = () => [
  ...[...document.querySelectorAll('.qm-note, [role="alert"]')].map(({ textContent }) => textContent),
  ...plannerStore.getState().notices.map(({ message }) => message),
]

/**
 * Ends whatever a row may have opened, whichever form it was. It also runs when nothing is open,
 * at the start of `openField` and after each test, so a new kind of form needs its line here.
 */
function close(): void {
  endNote()
  closeLedgerDialog()
  setMonthEventDraft(null)
  reminderStore.setState({ available: false, ask: null })
  overlayStore.getState().close()
}
afterEach(close)

/**
 * Begins anew each time: closes what is open, lays out a planner with a won ledger and one
 * category, draws the page with the hosts of the forms, and only then opens the row's form. Tests
 * that try several texts in a loop count on this, since an amount saved in one round must not be
 * there in the next. To keep what was saved, call the row's own `open` or `reopen` instead.
 */
async function openField({ open, field }: Pick<TypedField, 'open' | 'field'>) {
  close()
  openPlanned(
    { m: 'ledger', inserts: [{ card: 'ledger', place: 'dayAfter' }] },
    { lgr: { cfg: { cur: 'KRW', cl: [{ n: '식비', c: 'red' }] } } },
  )
  // The hosts draw the dialogs that `open` asks for. A row whose form has a host of its own needs
  // that host in this list.
  await showPage({}, '[data-page-kind], [data-task-line]', [
    <LedgerDialogHost key="ledger" />,
    <MonthEventEditorLayer key="event" />,
    <ReminderPickerLayer key="reminder" />,
    <DDayOverlayHost key="dday" />,
  ])
  await open()
  await expect.poll(() => find(field)).not.toBeNull()
  return find(field)
}

/**
 * The typed amount is one ten-thousand and two thousands, 12,000 won. The typed time is half past
 * three in the afternoon. The unread texts are an amount in dollars and the word for "soon".
 */
const readings = [
  { fields: amounts, typed: '1만 2천원', value: 1_200_000, unread: '$4.99' },
  { fields: times, typed: '오후 3시 반', value: '15:30', unread: '곧' },
]
for (const { fields, typed, value, unread } of readings)
  for (const [name, row] of Object.entries(fields))
    test(`${name} takes "${typed}", and nothing for "${unread}"`, async () => {
      for (const text of [unread, typed]) {
        // Both texts go through `within`, so a field that takes a span gets its end in either
        // case.
        await userEvent.fill(await openField(row), row.within?.(text) ?? text)
        await userEvent.keyboard('{Enter}')
        await expect.poll(row.stored).toBe(text === typed ? value : undefined)
      }
    })

/**
 * Leaves out the row of the ledger sheet, which is written on the page and not in a form. The
 * tests below expect a form that tells of what it cannot read.
 */
const { 'a row of a ledger': _written, ...amountsOfForms } = amounts

/** As people write amounts, and the hundredths of won that they are; those without any cannot be read. */
const waysToWrite: Record<string, number | undefined> = {
  '3만5천': 3_500_000,
  천원: 100_000,
  '１２，０００': 1_200_000,
  '12 000': 1_200_000,
  '₩7800': 780_000,
  '62,00': undefined,
  '28.000': undefined,
  '12k': undefined,
  '3500*2': undefined,
  '7800원 현금': undefined,
}
for (const [name, row] of Object.entries(amountsOfForms))
  test(`${name} is counted however it is written, or that is told`, async () => {
    // The texts share one test, each on a planner of its own, and `message` names the one that
    // failed.
    for (const [typed, amount] of Object.entries(waysToWrite)) {
      await userEvent.fill(await openField(row), typed)
      await userEvent.keyboard('{Enter}')
      await expect.poll(row.stored, { message: typed }).toBe(amount)
      // It is not enough that nothing is saved: the person has to be told as well.
      if (amount === undefined)
        await expect.poll(told, { message: typed }).toContainEqual(expect.stringMatching(WHY_UNREAD))
    }
  })

// Saves a value that can be read, opens the form again, and leaves it with words that cannot. The
// saved value must survive that.
for (const { fields, typed, value, unread } of [{ ...readings[0]!, fields: amountsOfForms }, readings[1]!])
  for (const [name, row] of Object.entries(fields))
    test(`${name} stays when its form is left with "${unread}" by another page, and that is told`, async () => {
      const within = (text: string) => row.within?.(text) ?? text
      await userEvent.fill(await openField(row), within(typed))
      await userEvent.keyboard('{Enter}')
      await expect.poll(row.stored).toBe(value)
      close()
      // Not by `openField`, which would lay out a new planner without the value that was just
      // saved.
      await (row.reopen ?? row.open)()
      await expect.poll(() => find(row.field)).not.toBeNull()
      await userEvent.fill(find(row.field), within(unread))
      // The form has to go without Enter or Escape here, as when something else needs its place.
      makeWay()
      await expect.poll(told).toContainEqual(expect.stringMatching(WHY_UNREAD))
      // Looked at after the notice has come, when the form has already dealt with the words.
      expect(row.stored()).toBe(value)
    })

// The event is kept by its name although its time is unfinished. The words "15:" must come back in
// the field, so that they can be completed to 15:20.
test('an event that was left with half a time has it there when it is opened again', async () => {
  const row = times['an event of a month']!
  await userEvent.fill(await openField(row), '15:')
  makeWay()
  await expect.poll(() => monthEventsOf(plannerData()).map(({ text }) => text)).toEqual(['치과'])
  row.reopen!()
  await expect.poll(() => (find(row.field) as HTMLInputElement | null)?.value).toBe('15:')
  await userEvent.fill(find(row.field), '15:20')
  await userEvent.keyboard('{Enter}')
  await expect.poll(row.stored).toBe('15:20')
})

for (const { fields, unread } of [{ ...readings[0]!, fields: amountsOfForms }, readings[1]!])
  for (const [name, row] of Object.entries(fields))
    test(`a press beside ${name} tells that "${unread}" cannot be read`, async () => {
      await userEvent.fill(await openField(row), row.within?.(unread) ?? unread)
      // A spot in the corner of the window, away from the form.
      await userEvent.click(document.body, { position: { x: 2, y: 2 } })
      await expect.poll(told).toContainEqual(expect.stringMatching(WHY_UNREAD))
    })

// The same press as above, but with a time that can be read: it is saved without Enter.
for (const [name, row] of Object.entries(times))
  test(`a press beside ${name} takes what was typed there`, async () => {
    await userEvent.fill(await openField(row), row.within?.('오후 3시 반') ?? '오후 3시 반')
    await userEvent.click(document.body, { position: { x: 2, y: 2 } })
    await expect.poll(row.stored).toBe('15:30')
  })

for (const [name, row] of Object.entries(days))
  test(`${name} takes a date that is typed digit by digit`, async () => {
    const field = await openField(row)
    field.focus()
    // Typed by keys and not filled in, as the field has to put the digits in order itself: 01, 05
    // and 2031 become 2031-01-05.
    await userEvent.keyboard('01052031')
    await pressButton(row.save)
    await expect.poll(row.stored).toBe('2031-01-05')
  })

// The settings of the ledger, which are closed by another button than the forms, are left out.
for (const [name, row] of Object.entries(days).filter(([, { save }]) => save !== '완료'))
  test(`${name} closes its month by the key that goes on, and Enter takes the form`, async () => {
    const field = await openField(row)
    const month = () => find('.kit-date-month')
    await userEvent.click(field)
    await expect.poll(month).not.toBeNull()
    await userEvent.keyboard('{Tab}')
    // Tab has to close the month that the click has opened, before the date is typed.
    await expect.poll(month).toBeNull()
    field.blur()
    field.focus()
    await userEvent.keyboard('01052031{Enter}')
    await expect.poll(row.stored).toBe('2031-01-05')
  })

for (const [name, row] of Object.entries(days))
  test(`${name} is picked on its month by the arrows and Enter, which take no form`, async () => {
    const field = await openField(row)
    field.focus()
    await userEvent.keyboard('01052031')
    field.blur()
    field.focus()
    // The space opens the month on 5 January. Right leads to the 6th, down to the 13th and left to
    // the 12th, which Enter picks.
    await userEvent.keyboard(' {ArrowRight}{ArrowDown}{ArrowLeft}{Enter}')
    await expect.poll(() => find('.kit-date-month')).toBeNull()
    // Enter belongs to the month here: the form is still open with the focus back on the field,
    // and the button has yet to save it.
    expect(document.activeElement).toBe(field)
    await pressButton(row.save)
    await expect.poll(row.stored).toBe('2031-01-12')
  })

// The first press on the button tells of the date and saves nothing. The second saves the event on
// the sample day, the day that the form had before.
test('a date that is none is told before its form is taken, which shows the day from before by then', async () => {
  const { open, field: selector, stored } = days['the first day of an event']!
  const field = (await openField({ open, field: selector })) as HTMLInputElement
  field.focus()
  await userEvent.keyboard('2031-01-0x')
  await pressButton('저장')
  await expect.poll(told).toEqual(['날짜를 읽지 못했어요 (예: 2027. 3. 26.)'])
  // By now the field has let go of the unread text, so the second press does not meet it again.
  expect([stored(), field.value]).toEqual([undefined, ''])
  await pressButton('저장')
  await expect.poll(stored).toBe(sampleDay)
})

/** Another one in the same window. */
const fieldBeside = (field: HTMLElement) =>
  [...document.querySelectorAll<HTMLElement>('[role="dialog"] :is(input:not([type]), textarea)')].find(
    (each) => each !== field && each.checkVisibility(),
  )
/**
 * The ways to leave a field, called with the field itself. The two keys go to whatever has the
 * focus.
 */
const waysOn = {
  Enter: () => userEvent.keyboard('{Enter}'),
  Tab: () => userEvent.keyboard('{Tab}'),
  'a press on another field': async (field: HTMLElement) => {
    const other = fieldBeside(field)
    // Where the window has no other field to press, losing the focus stands in for it.
    if (!other) return field.blur()
    await userEvent.click(other)
    // Makes sure that the press has moved the focus, or the typing that follows would prove
    // nothing.
    expect(document.activeElement).toBe(other)
  },
}
/**
 * What the rows of amounts, times and days have in common. With `save` the form is taken by its
 * button, without it by Enter.
 */
type AnyField = Pick<TypedField, 'open' | 'field' | 'within' | 'stored' | 'isTakenByTab'> & { readonly save?: string }
/**
 * In 29.1.2031 the 29 can be no month, so the day comes first and 2031-01-29 is stored.
 */
const unreadIn: { fields: Record<string, AnyField>; unread: string; typed: string; value: unknown }[] = [
  { ...readings[0]!, fields: amountsOfForms },
  readings[1]!,
  { fields: days, unread: '700', typed: '29.1.2031', value: '2031-01-29' },
]
for (const { fields, unread, typed, value } of unreadIn)
  for (const [name, row] of Object.entries(fields))
    test.each(Object.entries(waysOn))(
      `${name} loses nothing that is typed after "${unread}" and %s`,
      async (way, goOn) => {
        const field = (await openField(row)) as HTMLInputElement
        const within = (text: string) => row.within?.(text) ?? text
        await userEvent.fill(field, within(unread))
        await goOn(field)
        // Here the focus stays on the field with the unread words still in it. The next text is
        // typed without clearing them, and the value comes out right only if it replaces them.
        if (way === 'Enter' || (way === 'Tab' && row.isTakenByTab)) {
          expect([document.activeElement, field.value]).toEqual([field, within(unread)])
          await userEvent.keyboard(within(typed))
          await (row.save ? pressButton(row.save) : userEvent.keyboard('{Enter}'))
          return expect.poll(row.stored).toBe(value)
        }
        // Whoever has gone on types somewhere else. A field that took the focus back would catch
        // these letters.
        await userEvent.keyboard('wren')
        expect(field.value).not.toContain('wren')
      },
    )

/**
 * The distance of the last button from the top of the window, or 0 where no dialog has a button.
 */
const lastButton = () =>
  [...document.querySelectorAll('[role="dialog"] button')].at(-1)?.getBoundingClientRect().top ?? 0
for (const { fields, unread } of unreadIn)
  for (const [name, row] of Object.entries(fields))
    test(`${name} tells of "${unread}" without moving the buttons of its form`, async () => {
      const field = await openField(row)
      await userEvent.fill(field, row.within?.(unread) ?? unread)
      // A form that is still sliding in would move its buttons by itself, so the first measure
      // waits until nothing is animated.
      await vi.waitFor(() => expect(document.getAnimations()).toEqual([]))
      const before = lastButton()
      await userEvent.keyboard('{Enter}')
      await expect.poll(told).toContainEqual(expect.stringMatching(WHY_UNREAD))
      // Less than one pixel, which leaves room for rounding but not for a line of text that pushes
      // the buttons down.
      expect(Math.abs(lastButton() - before)).toBeLessThan(1)
    })

test('what was told of a date that is none goes with the first letter of another', async () => {
  const { open, field: selector } = days['the first day of an event']!
  const field = await openField({ open, field: selector })
  field.focus()
  await userEvent.keyboard('soon{Enter}')
  await expect.poll(told).toHaveLength(1)
  field.focus()
  await userEvent.keyboard('2')
  // Checked at once and not polled: the message has to be gone with that very letter.
  expect(told()).toEqual([])
})

// There is no month 13. The form is closed from outside while the focus is still in the field, so
// neither a key nor a press has had the date read before.
test('a date that is none is told, too, when its form closes round it', async () => {
  const { open, field: selector } = days['the first day of an event']!
  const field = await openField({ open, field: selector })
  field.focus()
  await userEvent.keyboard('2031-13-05')
  setMonthEventDraft(null)
  await expect.poll(told).toContain('날짜를 읽지 못했어요 (예: 2027. 3. 26.)')
})

test('whoever gives a form up by Escape hears nothing of a date that was none', async () => {
  const field = await openField(days['the first day of an event']!)
  field.focus()
  await userEvent.keyboard('soon{Escape}')
  await expect.poll(() => find('.me-editor')).toBeNull()
  // That nothing comes cannot be polled for, as it is true from the start. The pause gives a late
  // message time to appear.
  await pause(200)
  expect(told()).toEqual([])
})

test('a time field that is only passed does not take the keyboard back', async () => {
  const field = await openField(times['an event of a month']!)
  const title = find('.me-editor textarea')
  field.focus()
  title.focus()
  // Waits for two frames, so that a focus that is given back in the next frame would have shown
  // itself by now.
  await new Promise((drawn) => requestAnimationFrame(() => requestAnimationFrame(drawn)))
  expect(document.activeElement).toBe(title)
})

// The event runs from 10 to 12 March. When its beginning moves to the 20th, its end goes along to
// the 22nd, still two days later.
test('an event keeps its length when it begins on another day, and a day typed without its year is taken', async () => {
  const field = await openField(days['the first day of an event']!)
  const type = async (label: string, typed: string) => {
    find(`.kit-date-chip input[aria-label^="${label}"]`).focus()
    await userEvent.keyboard(typed)
  }
  const event = () => monthEventsOf(plannerData())[0]
  await userEvent.fill(field, '2026-03-10')
  await type('끝', '3/12')
  await type('시작', '3/20')
  await userEvent.keyboard('{Enter}')
  await expect.poll(() => [event()?.s, event()?.e]).toEqual(['2026-03-20', '2026-03-22'])
})

// Seen from 30 December 2026, 1/7 means the January eight days ahead and not the one that has long
// gone by.
test('in December, a day that is typed without its year may be one of the coming January', async () => {
  const { open, field: selector, stored } = days['the first day of an event']!
  const field = await openField({ open, field: selector })
  await userEvent.fill(field, '2026-12-30')
  // Leaving the field has the December date taken, so that the short one is read in relation to
  // it.
  field.blur()
  field.focus()
  await userEvent.keyboard('1/7{Enter}')
  await expect.poll(stored).toBe('2027-01-07')
})

/** The files of the fields whose source speaks of a time, a day or an amount. The system itself reads one of type "time". */
async function filesOfTypedFields(): Promise<string[]> {
  // The sources are read as plain text, without the tests. The pattern is resolved by Vite when it
  // builds, so it has to be written out here.
  const files = import.meta.glob<string>(['./**/*.tsx', '!./**/*.test.tsx'], { query: '?raw', import: 'default' })
  // A file is listed once for each field that matches, so one with two fields stands there twice.
  // Without its leading "./" the name can be compared with `of`.
  const found = await Promise.all(
    Object.entries(files).map(async ([file, read]) =>
      ((await read()).match(/<(input|\w+Field)\b[^]*?\/>/g) ?? [])
        .filter(
          (field) =>
            /[cC]lock|[aA]mount|money|cents|[bB]udget|\btime(?!Log)|type="date"/.test(field) &&
            !/type="time"/.test(field),
        )
        .map(() => file.slice(2)),
    ),
  )
  return found.flat()
}

// Compares counts by file, so a second field in a file needs a second row, as the settings of the
// ledger have. The rows of `days` name no file and do not count.
test('every field of a page that takes a time, a day or an amount by itself has its row here', async () => {
  const rows = Object.values({ ...amounts, ...times }).map((row) => row.of)
  const count = (files: readonly string[], file: string) => files.filter((each) => each === file).length
  const fields = await filesOfTypedFields()
  // If the pattern found nothing any more, the list below would be empty and the test would pass
  // without having compared a single field.
  expect(fields.length).toBeGreaterThan(7)
  expect(fields.filter((file) => count(fields, file) > count(rows, file))).toEqual([])
})
