// Sets the ledger up: where its balance begins, its currency and categories, and its regular payments.
import { useRef, useState } from 'react'
import { formatMoney, parseAmount, parseBudget } from '../../../core/ledger/money.ts'
import { ledgerConfigOf, ledgerRecord } from '../../../core/ledger/records.ts'
import { type RegularItems, regularItemsOfMonth } from '../../../core/ledger/sums.ts'
import { ledgerText, subModeText, subScheduleText } from '../../../core/ledger/texts.ts'
import type { DayKey } from '../../../core/records/types.ts'
import { usePlanner, usePlannerStore } from '../../../store/planner-store.ts'
import { KitButton } from '../../../ui/controls/buttons.tsx'
import { SmallButton } from '../../../ui/controls/small-button.tsx'
import { blurTextField } from '../../../ui/input/focus.ts'
import { KitSheet } from '../../../ui/overlays/dialogs.tsx'
import { deleteWithUndo } from '../../../ui/overlays/toast.ts'
import { useToday } from '../../../ui/state/today.ts'
import { useBudgetHint, useLedgerModel, useLedgerMoney } from '../use-ledger.ts'
import { CategoryList, type Problem } from './categories.tsx'
import { Alert, AmountField, DateField, type DialogProps, LedgerChip, LedgerFormRow } from './parts.tsx'
import { tellingOfPast } from './past.ts'
import { RecurringItemForm } from './payment-form.tsx'

/** Without a month it holds currency and categories alone. */
export function LedgerSettings({ book, month, onClose }: DialogProps & { readonly month?: string }) {
  const planner = usePlanner()
  const today = useToday()
  // What the dialog shows follows the store, so a change from elsewhere appears while it is open;
  // `save` still reads the store anew.
  const config = usePlannerStore(({ data }) => ledgerConfigOf(data))
  const { currency } = useLedgerMoney()
  /** A start day that was picked and waits for the next saving. */
  const [from, setFrom] = useState<DayKey | null>(null)
  // Null means that no form is open, while an `id` of null opens the form for a new payment.
  const [form, setForm] = useState<{ readonly id: string | null } | null>(null)
  const [problem, setProblem] = useState<Problem>(null)
  // A ref and not state, because `finish` has to read it within the same click in which the
  // blurred field reports. State would still hold the value of the last render there.
  const failed = useRef(false)
  const budgetNote = useBudgetHint('budgetNote')

  // A problem sets `failed`, but a report of null takes away the message alone. Otherwise a
  // success that is reported after a failure within one `finish` would let the dialog close.
  const report = (next: Problem) => {
    if (next) failed.current = true
    setProblem(next)
  }
  // Turns the outcome of a saving into a report; the payment list gets it too, so its failures
  // show in the same foot.
  const tell = (saved: boolean) => report(saved ? null : 'notSaved')
  /** Writes only what differs: another device may have changed the rest since the dialog opened. */
  const save = (change: Partial<Record<'open' | 'sg' | 'cur', number | string | null>>) => {
    // Taken from the store at this moment and not from the rendered `config`, so that the
    // comparison is with what is stored now.
    const stored = ledgerConfigOf(planner.getState().data)
    // A `from` of null was not touched and adds no entry. An emptied date is '' and goes on as
    // null, which differs from a stored day and so clears it.
    const wanted = Object.entries({ ...change, ...(from !== null && { from: from || null }) })
    // A value that is absent, 0 or empty counts as null on the stored side. With `open` stored as
    // 500, a wanted null is written; without a stored `sg`, a wanted null is no change.
    const changed = wanted.filter(([key, value]) => value !== (stored[key as keyof typeof stored] || null))
    // With nothing to change no write is made, and that counts as saved.
    const saved = !changed.length || planner.inserts.saveLedgerCfg(book, Object.fromEntries(changed))
    // A start day whose saving failed stays in state, so the next saving tries it again.
    if (saved) setFrom(null)
    tell(saved)
  }
  // A row for the opening balance or the savings goal. The goal and an emptied opening balance are
  // read by `parseBudget`, a written opening balance by `parseAmount`; an amount of 0 is stored as
  // null. Text that cannot be read is reported and saves nothing.
  const amountRow = (key: 'open' | 'sg', label: string) => (
    <LedgerFormRow label={label}>
      <AmountField
        aria-label={label}
        placeholder="0"
        amount={config[key]}
        read={(text) => (key === 'sg' || !text.trim() ? parseBudget : parseAmount)(text, currency)}
        onAmount={(amount) => save({ [key]: amount || null })}
        onUnread={() => report('unread')}
      />
    </LedgerFormRow>
  )
  // Closes the dialog unless something went wrong on the way. The order matters: `failed` is reset
  // first, then the blur lets the field in focus hand over its text, which may save or report a
  // problem, and after that the flag tells whether to go on.
  const finish = () => {
    failed.current = false
    blurTextField()
    // No change of its own: this writes a start day that was picked and still waits. It is skipped
    // after an unread field, so the report of that field is not replaced by a success.
    if (!failed.current) save({})
    // Asked a second time, because the saving just above may have failed.
    if (!failed.current) onClose()
  }

  const title = ledgerText(month ? 'ledgerManage' : 'catManageTitle')
  return (
    <>
      <KitSheet label={title} width={620} onClose={onClose}>
        <div className="ld-dialog" data-ledger-manage-window={month ? 'all' : 'cats'}>
          <header className="ld-head">
            <h2 tabIndex={-1} data-autofocus="">
              {title}
            </h2>
          </header>
          <div className="ld-scroll">
            {month && (
              <>
                <h3>{ledgerText('cfgTitle')}</h3>
                <div className="ld-card">
                  {amountRow('open', ledgerText('cfgOpen'))}
                  <LedgerFormRow label={ledgerText('cfgFrom')}>
                    <DateField
                      label={ledgerText('cfgFrom')}
                      placeholder={ledgerText('subNoCat')}
                      value={from ?? config.from ?? ''}
                      onChange={setFrom}
                    />
                  </LedgerFormRow>
                  {amountRow('sg', ledgerText('cfgSaveGoal'))}
                </div>
                <p className="ld-note" data-ledger-budget-note="">
                  {budgetNote}
                </p>
                <h3>{ledgerText('subList')}</h3>
                <PaymentList book={book} month={month} onEdit={(id) => setForm({ id })} tell={tell} />
              </>
            )}
            <div className="ld-card ld-currency">
              <LedgerFormRow label={ledgerText('cfgCurrency')}>
                <span className="ld-note">
                  {[1_234_500, -500_000].map((amount) => formatMoney(amount, currency)).join(' · ')}
                </span>
                {(['KRW', 'USD'] as const).map((cur) => (
                  <LedgerChip
                    key={cur}
                    name={cur}
                    chosen={cur === currency}
                    onPress={() => cur !== currency && save({ cur })}
                  >
                    {ledgerText(`cur${cur}`)}
                  </LedgerChip>
                ))}
              </LedgerFormRow>
            </div>
            <h3>{ledgerText('cfgCats')}</h3>
            <CategoryList book={book} report={report} />
          </div>
          <footer className="ld-foot">
            {problem === 'notSaved' && <Alert text={ledgerText(problem)} />}
            {/* The field keeps the focus until the click, which must know whether its text could be read. */}
            <span onMouseDown={(event) => event.preventDefault()}>
              <KitButton kind="primary" onClick={finish}>
                {ledgerText('done')}
              </KitButton>
            </span>
          </footer>
        </div>
      </KitSheet>
      {form && <RecurringItemForm book={book} id={form.id} day={today} onClose={() => setForm(null)} />}
    </>
  )
}

interface PaymentListProps {
  readonly book: string
  readonly month: string
  /**
   * Null asks for a new payment, an id for the form of that one.
   */
  readonly onEdit: (id: string | null) => void
  /**
   * Passes the outcome of a pause or a deletion up to the dialog, which shows the alert.
   */
  readonly tell: (saved: boolean) => void
}

/**
 * Lists the regular payments of the month with their schedule, amount and state. Edits go to the
 * parent's form, while pausing and deleting are written from here through `tellingOfPast`, whose
 * result says whether that was saved.
 */
function PaymentList({ book, month, onEdit, tell }: PaymentListProps) {
  const planner = usePlanner()
  const today = useToday()
  const { money } = useLedgerMoney()
  const { rows } = regularItemsOfMonth(useLedgerModel(), month, today)
  // Switches a payment between paused and running by its `off` day: pausing sets it to today,
  // resuming writes the record without it.
  const pause = ({ id, paused }: RegularItems['rows'][number]) => {
    // The record is read from the store at the press, so fields that changed since the list was
    // drawn are kept. Taking `off` out here serves both ways, as pausing adds it anew.
    const { off: _off, ...record } = ledgerRecord(planner.getState().data, id) ?? {}
    const save = () => planner.inserts.saveLedgerSub(book, id, paused ? record : { ...record, off: today })
    // The saving is handed over as a function, so `tellingOfPast` decides when it runs and gives
    // back its outcome.
    tell(tellingOfPast(planner, book, id, money, save))
  }
  return (
    <div className="ld-card">
      {rows.map((row) => {
        // The date loses its year and gets a point: '2026-03-14' becomes '03-14' and then '03.14'.
        // Without a next date this is falsy and drops out of the facts.
        const next = row.next && ledgerText('subNext', { date: row.next.slice(5).replace('-', '.') })
        // A paused payment says so in the place of its next date. Empty entries are filtered out
        // before joining, so no separator stands alone.
        const facts = [
          subScheduleText(row),
          money(row.amt),
          subModeText(row),
          row.paused ? ledgerText('subPaused') : next,
        ]
        return (
          <div key={row.id} className="ld-payment" data-ledger-sub-row={row.name} data-paused={row.paused || undefined}>
            <p>
              <b>{row.name}</b>
              {facts.filter(Boolean).join(' · ')}
            </p>
            <SmallButton onClick={() => onEdit(row.id)}>{ledgerText('subEdit')}</SmallButton>
            <SmallButton onClick={() => pause(row)}>{ledgerText(row.paused ? 'subResume' : 'subPause')}</SmallButton>
            <button
              type="button"
              className="qm-ui ld-delete"
              onClick={() =>
                tell(
                  deleteWithUndo(() =>
                    tellingOfPast(planner, book, row.id, money, () => planner.inserts.deleteLedgerSub(book, row.id)),
                  ),
                )
              }
            >
              {ledgerText('subDelete')}
            </button>
          </div>
        )
      })}
      <button type="button" className="qm-ui ld-add" data-ledger-sub-add="" onClick={() => onEdit(null)}>
        {ledgerText('ledgerAutoAdd')}
      </button>
    </div>
  )
}
