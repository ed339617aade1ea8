// The cell of a month's pages in which its budget is set.
import { useEffect, useId, useRef, useState } from 'react'
import type { Rect } from '../../../core/base/rect.ts'
import type { BudgetUsage } from '../../../core/ledger/budgets.ts'
import { amountKeyboard, formatCents, parseBudget, shortAmount, whyUnread } from '../../../core/ledger/money.ts'
import { ledgerMonthKey, ledgerRecord, parseLedgerMonth } from '../../../core/ledger/records.ts'
import { ledgerText } from '../../../core/ledger/texts.ts'
import { PAPER_INK } from '../../../core/page/colours.ts'
import { type PlannerStore, usePlanner, usePlannerStore } from '../../../store/planner-store.ts'
import { useUnreadKept } from '../../../ui/controls/unread.ts'
import { KitIcon } from '../../../ui/icons/icon.tsx'
import { isEnterKey, isEscapeKey } from '../../../ui/input/composition.ts'
import { keepWritingKeys } from '../../../ui/input/focus.ts'
import { HOLDS_VALUE } from '../../../ui/input/values.ts'
import { useLatest } from '../../../ui/overlays/floating.tsx'
import { informAt } from '../../../ui/overlays/inform.ts'
import { endEdit } from '../../../ui/state/editing.ts'
import { ownWritingPlace } from '../../fields/reading-order.ts'
import { PageDrawing, rectStyle } from '../../frame/page-drawing.tsx'
import { measureText } from '../../text/role-text.ts'
import { useHand } from '../../text/use-hand-font.ts'
import { useHandMeasure } from '../../text/use-hand-measure.ts'
import { LEDGER_INKS } from '../inks.ts'
import { changeLedgerMonth } from '../month-record.ts'
import { Press } from '../press.tsx'
import { useInviting, useLedgerMoney } from '../use-ledger.ts'
import { HandText, PrintText } from '../writing.tsx'
import type { MonthPageProps } from './use-month.ts'

const { soft, red } = PAPER_INK

interface BudgetCellProps extends MonthPageProps {
  /**
   * Null when no budget applies to the month. It can also be one that the month inherits, so it
   * does not tell whether the month has its own.
   */
  readonly budget: BudgetUsage | null
  readonly box: Rect
  readonly baseline: number
  readonly size: number
  /** Centred above a bar of what is used, or large at the right end. */
  readonly look: 'gauge' | 'figure'
}

/**
 * Shows the budget until it is pressed, then puts the editor in its place. The editor appears only
 * on a live page and reports back through onEnd. The box is the same for the drawing, the press
 * and the editor.
 */
export function BudgetCell(props: BudgetCellProps) {
  const { month, live, budget, box, baseline, size, look } = props
  const [editing, setEditing] = useState(false)
  const { currency, money } = useLedgerMoney()
  const inviting = useInviting()
  if (editing && live) return <BudgetEditor {...props} onEnd={() => setEditing(false)} />
  // Used twice, as the alignment of the text and as the share of the width at which it stands. In
  // a box that starts at 40 and is 200 wide, the gauge text is centred at 140 and the large figure
  // ends at 240.
  const align = look === 'gauge' ? 0.5 : 1
  const open = () => {
    // Ends an edit that is open elsewhere, so that two fields are not being written at once.
    endEdit()
    setEditing(true)
  }
  // The narrow gauge look takes the short form of the amount, the figure look the full one. The
  // dash appears only where the cell is not inviting, as the dashed box replaces it otherwise.
  const text = !budget ? '—' : look === 'gauge' ? shortAmount(budget.cap, currency) : money(budget.cap)
  return (
    <>
      <PageDrawing>
        {!budget && inviting ? (
          <EmptyBudgetBox box={box} />
        ) : (
          <g data-ledger-month-budget={budget?.cap}>
            <HandText
              text={text}
              x={box.x + box.width * align}
              y={baseline}
              align={align}
              size={size}
              room={box.width - 12}
              fill={budget ? PAPER_INK.text : PAPER_INK.faint}
            />
            {budget && look === 'gauge' && (
              <BudgetGauge budget={budget} x0={box.x + 6} x1={box.x + box.width - 2} y={baseline + 14} />
            )}
          </g>
        )}
      </PageDrawing>
      {live && (
        <Press
          box={box}
          hint={ledgerText('budgetSet')}
          data-ledger-budget-edit={month}
          {...ownWritingPlace({ open })}
          onClick={open}
        >
          <span className="ld-pencil">
            <KitIcon name="pencil" size={22} />
          </span>
        </Press>
      )}
    </>
  )
}

/**
 * Only a drawing. The press that opens the editor is laid over it by BudgetCell.
 */
function EmptyBudgetBox({ box: { x, y, width, height } }: { box: Rect }) {
  return (
    <g data-ledger-budget-empty="">
      <rect
        x={x + 2}
        y={y + 4}
        width={width - 4}
        height={height - 12}
        rx={10}
        fill="none"
        stroke={soft}
        strokeWidth={1.6}
        strokeDasharray="6 5"
      />
      <PrintText
        text={`+ ${ledgerText('budgetSet')}`}
        x={x + width / 2}
        y={y + height / 2 + 5}
        size={20}
        weight={600}
        align={0.5}
        fill={soft}
      />
    </g>
  )
}

/**
 * The label keeps its place at the right and the bar gets what is left. Once the budget is
 * exceeded, both turn red.
 */
function BudgetGauge({
  budget: { pct, frac, over },
  x0,
  x1,
  y,
}: {
  budget: BudgetUsage
  x0: number
  x1: number
  y: number
}) {
  const label = ledgerText('budgetUsedPct', { pct })
  // With 200 between x0 and x1 and a label 80 wide, the bar is 110 long. If 10 or less is left, as
  // with a wide label in a narrow cell, the bar is dropped and the label stands alone.
  const length = x1 - measureText(label, 'print', 15, 600) - 10 - x0
  // Track and filling share these values, so they cover each other exactly. The filling is frac of
  // the length and is not limited here: frac must not exceed 1 if it is to stay within the track.
  const bar = { x: x0, y, height: 7, rx: 3.5 }
  return (
    <>
      <PrintText
        text={label}
        x={x1}
        y={y + 8}
        size={15}
        weight={600}
        align={1}
        room={x1 - x0}
        fill={over ? red : soft}
      />
      {length > 10 && <rect {...bar} width={length} fill={PAPER_INK.rule} opacity={0.7} />}
      {length > 10 && frac > 0 && <rect {...bar} width={length * frac} fill={over ? red : LEDGER_INKS.spend} />}
    </>
  )
}

/**
 * The text lives here until the editor ends. Enter and leaving the field save it, and Escape drops
 * it. The planner can also ask for an early save while the field is still open, so a later Escape,
 * or an amount that cannot be read, has to undo that save.
 */
function BudgetEditor({ month, budget, box, size, look, onEnd }: BudgetCellProps & { readonly onEnd: () => void }) {
  const planner = usePlanner()
  const book = usePlannerStore(({ dataOf }) => dataOf) ?? ''
  const hand = useHand()
  const { currency } = useLedgerMoney()
  // Fixed once, when the editor opens, because early saves change the store afterwards. The text
  // shows the budget in force, which may be inherited, while own is what the month itself had, or
  // null. Undoing must go back to own, or an inherited budget would be turned into the month's
  // own.
  const [opened] = useState(() => ({ text: budget ? formatCents(budget.cap) : '', own: ownBudget(planner, month) }))
  const [text, setText] = useState(opened.text)
  // Null stands for a text that cannot be read as an amount. This is worked out again on each key,
  // and the functions below rely on it.
  const amount = parseBudget(text, currency)
  // The field loses the focus when it goes: that must not save what Escape has dropped.
  const ended = useRef(false)
  const field = useRef<HTMLInputElement>(null)
  useUnreadKept(field, amount === null ? ledgerText(whyUnread(text, currency)) : undefined)
  const savedEarly = useRef(false)
  const run = useId()
  // All saves of one editor, early and final, carry the same run id.
  const save = (cap: number) => planner.inRun(run, () => saveBudget(planner, book, month, cap))
  // Works once. The flag is set before onEnd, since taking the field away can bring another blur
  // into this function.
  const end = (keep: boolean) => {
    if (ended.current) return
    ended.current = true
    onEnd()
    if (keep && amount !== null) return save(amount)
    // Reached only with an unreadable amount. The writer is told why, and the text is not saved.
    if (keep) informAt(field.current, ledgerText(whyUnread(text, currency)))
    // Reached after Escape or an unreadable amount. An early save is taken back here; without one
    // the store still holds the old value. The 0 stands for a month that had no budget of its own,
    // which saveBudget turns into null.
    if (savedEarly.current) save(opened.own ?? 0)
  }
  // Before a turn or the end of the program. Syncing saves too, between two keys, so the editor stays.
  const saveEarly = useLatest(() => {
    // Nothing is saved early for an unreadable or untouched text. After one early save this no
    // longer holds: typing the opening amount again must also be saved, as the store has the other
    // one.
    if (ended.current || (!savedEarly.current && (amount === null || text === opened.text))) return
    // Of an amount that has become unreadable no part stays.
    savedEarly.current = amount !== null
    // Opened at 100 and changed to 250, an early save stores 250. If the text has become
    // unreadable by the next one, the month's former budget is put back and savedEarly is false
    // again, so Escape then has nothing left to undo.
    save(amount ?? opened.own ?? 0)
  })
  // Registered once for the life of the editor. The call goes through the ref, so it meets the
  // newest text and not that of the first render.
  useEffect(() => planner.holdDraft(() => saveEarly.current()), [planner, saveEarly])

  const drawn = 0.82 * size
  const besideSign = 16 + 0.5 * drawn
  // Long amounts are shrunk to fit beside the currency sign, and short ones are never enlarged. In
  // a box 220 wide with size 40 there is room for 167.6, so a text twice as wide gets a factor of
  // 0.5. For an empty text the division gives Infinity, which the 1 limits.
  const fit = Math.min(1, (box.width - 20 - besideSign) / useHandMeasure().widthOf(text, drawn))
  const name = ledgerText('budgetSet')
  return (
    <label className="ld-budget" style={{ ...rectStyle(box), fontFamily: hand.stack }}>
      <input
        ref={field}
        autoFocus
        inputMode={amountKeyboard(currency)}
        spellCheck={false}
        value={text}
        placeholder={name}
        aria-label={name}
        data-ledger-budget-input={month}
        style={{
          fontSize: drawn * fit * hand.scale,
          paddingRight: besideSign,
          textAlign: look === 'gauge' ? 'center' : 'right',
        }}
        {...HOLDS_VALUE}
        onChange={({ target }) => setText(target.value)}
        onBlur={() => end(true)}
        onKeyDown={(event) => {
          keepWritingKeys(event)
          // Both keys end the editor, and the argument tells them apart: true for Enter, which
          // saves, and false for Escape.
          if (isEnterKey(event) || isEscapeKey(event)) end(isEnterKey(event))
        }}
      />
      <span style={{ fontSize: 0.6 * drawn * hand.scale }}>{currency === 'USD' ? '$' : '₩'}</span>
    </label>
  )
}

/**
 * Reads only what is stored for this month itself. An inherited budget does not appear here.
 */
const ownBudget = (planner: PlannerStore, month: string) =>
  parseLedgerMonth(ledgerRecord(planner.getState().data, ledgerMonthKey(month))).mb

/** A budget that the month only inherits becomes its own. */
function saveBudget(planner: PlannerStore, book: string, month: string, amount: number): void {
  // A month without its own budget is stored as null, so 0 removes the budget instead of setting
  // one of nothing.
  const mb = amount > 0 ? amount : null
  // Compared with the month's own value and not with the budget shown. An inherited 500 that is
  // confirmed as 500 is therefore written, while the same amount saved twice is written once.
  if (ownBudget(planner, month) !== mb) changeLedgerMonth(planner, book, month, { mb })
}
