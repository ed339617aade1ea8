// All fixed expenses of a month, for a summary that has no room for them.
import { signByKind } from '../../../core/ledger/rows.ts'
import { fixedExpensesOfMonth } from '../../../core/ledger/sums.ts'
import { fixedScheduleText, ledgerText } from '../../../core/ledger/texts.ts'
import { usePlanner } from '../../../store/planner-store.ts'
import { KitIcon } from '../../../ui/icons/icon.tsx'
import { KitSheet } from '../../../ui/overlays/dialogs.tsx'
import { KIND_INKS, LEDGER_INKS } from '../inks.ts'
import { tickPayment } from '../month-record.ts'
import { useLedgerModel, useLedgerMoney } from '../use-ledger.ts'
import { DialogHead, type DialogProps } from './parts.tsx'

/**
 * Keeps no state of its own. A press only asks `tickPayment` to write, and the mark, the colour
 * and both sums follow from the model at the next render, so that they cannot disagree with what
 * is stored.
 */
export function FixedExpenseList({ book, month, onClose }: DialogProps & { readonly month: string }) {
  // The host provides the planner with which the dialog was asked for, so a tick is written there.
  const planner = usePlanner()
  const { money } = useLedgerMoney()
  // The rows and both sums come from one call for the same month, and a tick is written under that
  // month too. It is fixed when the dialog is opened and does not follow the page.
  const { rows, paid, left } = fixedExpensesOfMonth(useLedgerModel(), month)
  // Counts the ticked rows as well as the open ones. A month without fixed expenses gives 0 and an
  // empty card.
  const title = ledgerText('fixedAll', { n: rows.length })
  return (
    <KitSheet label={title} width={440} onClose={onClose}>
      <div className="ld-dialog">
        <DialogHead kicker="FIXED" title={title} onClose={onClose} />
        <div className="ld-scroll">
          <div className="ld-card">
            {rows.map((row) => (
              <button
                key={row.id}
                type="button"
                className="qm-ui ld-fixed"
                role="checkbox"
                aria-checked={row.paid}
                aria-label={`${row.name} — ${ledgerText('fixedHint')}`}
                data-ledger-fixed-all-row={row.name}
                onClick={() => tickPayment(planner, book, month, row.id)}
              >
                <i>{row.paid && <KitIcon name="checkmark" size={11} />}</i>
                <span>{row.name}</span>
                <small>{fixedScheduleText(row)}</small>
                <b style={row.paid ? undefined : { color: KIND_INKS[row.kind] }}>
                  {signByKind(row.kind, money(row.month))}
                </b>
              </button>
            ))}
          </div>
        </div>
        <footer className="ld-foot ld-sums">
          <span>{ledgerText('paidSum', { amount: money(paid) })}</span>
          <span style={{ color: LEDGER_INKS.spend }}>{ledgerText('leftSum', { amount: money(left) })}</span>
        </footer>
      </div>
    </KitSheet>
  )
}
