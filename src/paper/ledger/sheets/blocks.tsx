// What the sheets of a week and of a month have in common: three totals, the budget, the categories and the regular payments.
import { rectXYWH } from '../../../core/base/rect.ts'
import { categoryColourOf, penHex } from '../../../core/ledger/categories.ts'
import { LEDGER_LAYOUT, type PeriodLayout } from '../../../core/ledger/layout.ts'
import { roundedShare } from '../../../core/ledger/money.ts'
import { signByKind } from '../../../core/ledger/rows.ts'
import {
  categorySums,
  type PeriodBudget,
  type PeriodSummary,
  type RegularItems,
  regularItemsOfMonth,
  topCategories,
} from '../../../core/ledger/sums.ts'
import { categorySumName, ledgerText, ofBudgetDays, subModeText, subScheduleText } from '../../../core/ledger/texts.ts'
import { PAPER_INK } from '../../../core/page/colours.ts'
import { monthDaySlash } from '../../../core/texts/dates.ts'
import { useToday } from '../../../ui/state/today.ts'
import { PageDrawing } from '../../frame/page-drawing.tsx'
import type { InsertProps } from '../../inserts/shown-insert.ts'
import { ellipsizeToWidth, measureText } from '../../text/role-text.ts'
import { openLedgerDialog } from '../dialog-store.ts'
import { KIND_INKS, LEDGER_INKS } from '../inks.ts'
import { RepeatMark } from '../marks.tsx'
import { Press } from '../press.tsx'
import { useBudgetHint, useInviting, useLedgerModel, useLedgerMoney } from '../use-ledger.ts'
import { HandText, PrintText } from '../writing.tsx'

/**
 * Draws the blocks of a period's sheet from figures that are summed up elsewhere. Heights, rows
 * and cells come with the layout passed in, while the outer edges are shared by all blocks, so
 * they line up below each other. The amounts, the budget bar and the categories return bare SVG
 * for the drawing of their caller; the list of payments opens its own drawing, because it also
 * lays an HTML button over the page. `FIGURE` keeps the printed amounts alike and right-aligned,
 * and a block overrides it by naming a property after the spread.
 */
const { left, right } = LEDGER_LAYOUT
const { soft, faint, red } = PAPER_INK

/** Printed amounts end at their x. */
export const FIGURE = { weight: 600, align: 1, size: 26 } as const
/**
 * Zero counts as plain; only an amount below it turns red.
 */
export const balanceInk = (amount: number, plain: string = PAPER_INK.print): string => (amount < 0 ? red : plain)

interface BandProps extends Pick<PeriodLayout, 'band'> {
  readonly values: readonly [number, number, number]
  /** Has no place of its own in the band, but the last amount is less by it. */
  readonly saved: number
}

/**
 * The three values follow the order of `band.labels`: income, spending, balance. They are printed
 * as they come, so what was saved must already be taken off the third.
 */
export function BandAmounts({ band, values, saved }: BandProps) {
  const { money } = useLedgerMoney()
  const inks = [LEDGER_INKS.income, LEDGER_INKS.spend, balanceInk(values[2])]
  // The label loses its leading sign to give a stable name for the attribute. Each amount ends 12
  // units before the right edge of its cell.
  const amounts = values.map((value, at) => (
    <g key={at} data-ledger-band={band.labels[at]!.replace(/^[+−] /, '')} data-value={value}>
      <PrintText
        {...FIGURE}
        text={money(value)}
        x={left + (at + 1) * band.cellW - 12}
        y={band.top + 88}
        size={40}
        room={band.cellW - 24}
        fill={inks[at]!}
      />
    </g>
  ))
  return (
    <>
      {amounts}
      {saved !== 0 && (
        <g data-ledger-band="SAVE" data-value={saved}>
          <PrintText
            {...FIGURE}
            text={ledgerText('savedText', { amount: money(saved) })}
            x={right - 12}
            y={band.top + 34}
            size={22}
            room={band.cellW - 140}
            fill={soft}
          />
        </g>
      )}
    </>
  )
}

/**
 * The radius is half the height, so both ends are half circles.
 */
const BAR = { x: left + 220, width: right - left - 220, height: 30, rx: 15 }

export function LedgerBudgetBar({ top, budget }: { top: number; budget: PeriodBudget | null }) {
  const { money } = useLedgerMoney()
  const inviting = useInviting()
  const hint = useBudgetHint()
  // Without a budget there is no bar, just the hint, and that only while the sheet is inviting.
  if (!budget) return inviting && <PrintText text={hint} x={BAR.x} y={top + 24} size={22} fill={faint} />
  const { used, cap, frac, over } = budget
  // The share is taken in thousandths and divided by ten, which leaves one decimal: 333 becomes
  // 33.3.
  const pct = (roundedShare(used, 1000, cap) / 10).toFixed(1)
  // The filled part is at least as wide as it is high. A budget of which 1% is used thus still
  // shows a full circle of 30 units, while a share of zero draws nothing.
  return (
    <g data-ledger-budget={pct}>
      <rect {...BAR} y={top} fill="none" stroke={PAPER_INK.rule} strokeWidth={2} />
      {frac > 0 && (
        <rect
          {...BAR}
          y={top}
          width={Math.max(BAR.height, BAR.width * frac)}
          fill={over ? red : PAPER_INK.plum}
          opacity={0.85}
        />
      )}
      <PrintText
        {...FIGURE}
        text={ofBudgetDays(budget, `${money(used)} / ${money(cap)} · ${pct}%`)}
        x={right}
        y={top - 10}
        size={22}
        room={BAR.width}
        fill={over ? red : soft}
      />
    </g>
  )
}

export function LedgerCategoryGrid({ cats, period }: Pick<PeriodLayout, 'cats'> & { period: PeriodSummary }) {
  const { categories, spent } = useLedgerMoney()
  const { top, rows, rowH, cols, cellW } = cats
  // The limit is the number of cells, so the grid cannot run over its last row.
  return topCategories(categorySums(period, categories), rows * cols).map((sum, at) => {
    // Cells fill row by row: with two columns, entry 3 stands in the second column of the second
    // row, its middle 1.5 row heights below the top.
    const [x, middle] = [left + (at % cols) * cellW, top + (Math.floor(at / cols) + 0.5) * rowH]
    const [amount, colour] = [spent(sum.cents), categoryColourOf(categories, sum.name)]
    // The amount is measured with the size and weight it is printed in, and gets at most 45% of
    // the cell. The name has the rest, less 52 units: 30 before it for the coloured dot, 12 at the
    // right edge and 10 between the two.
    const amountWidth = Math.min(cellW * 0.45, measureText(amount, 'print', FIGURE.size, FIGURE.weight))
    const name = { text: categorySumName(sum), x: x + 30, y: middle + 9, room: cellW - 52 - amountWidth }
    // An entry without a name is not a category somebody wrote, so its text is printed and not in
    // handwriting.
    return (
      <g key={at} data-ledger-cat={sum.more ? `+${sum.more}` : sum.name}>
        {colour && <circle cx={x + 14} cy={middle} r={7} fill={penHex(colour)} />}
        {sum.name ? <HandText {...name} size={30} cut /> : <PrintText {...name} size={20} fill={soft} />}
        <PrintText
          {...FIGURE}
          text={amount}
          x={x + cellW - 12}
          y={middle + 9}
          room={amountWidth}
          fill={LEDGER_INKS.spend}
        />
      </g>
    )
  })
}

/**
 * Name, cycle and mode begin at their x, whereas amount and next end there.
 */
const COLUMNS = { name: left + 44, cycle: left + 360, mode: left + 660, amount: right - 190, next: right - 12 }
/**
 * The 125 units leave out the 112 that the mode text may fill, and a gap of 13.
 */
const AMOUNT_ROOM = COLUMNS.amount - COLUMNS.mode - 125

/** Brings a drawing of its own, and the way into the settings. */
export function RegularPaymentsList({
  page,
  subs,
  month,
}: InsertProps & Pick<PeriodLayout, 'subs'> & { month: string }) {
  const { rows, total } = regularItemsOfMonth(useLedgerModel(), month, useToday())
  const { spent, earned } = useLedgerMoney()
  const inviting = useInviting()
  // Gives the baseline of a row, 9 units below its middle.
  const baseline = (row: number) => subs.top + (row + 0.5) * subs.pitch + 9
  // The total takes the place right after the last row, which stays free because the list is cut
  // to `subs.rows`.
  const totalY = baseline(subs.rows) + 1
  // The drawn outline and the button that takes the press share this rectangle, so they cannot
  // drift apart. Its text is centred at half the width, 190 from the right edge.
  const button = rectXYWH(right - 380, subs.label - 38, 380, 44)
  const manage = ledgerText('ledgerManage')
  // The outline depends on `inviting` and the button on `page.live`, so either can be there
  // without the other. The total comes from the month's sums and is not added up from the rows
  // drawn here.
  return (
    <>
      <PageDrawing>
        {rows.slice(0, subs.rows).map((row, at) => (
          <PaymentLine key={row.id} row={row} y={baseline(at)} />
        ))}
        {inviting && !rows.length && (
          <PrintText text={ledgerText('ledgerNoSubs')} x={left + 12} y={baseline(0)} size={24} fill={faint} />
        )}
        <PrintText text={ledgerText('subTotal')} x={left + 12} y={totalY} size={24} weight={600} />
        {total.i > 0 && (
          <PrintText
            {...FIGURE}
            align={0}
            text={earned(total.i)}
            x={COLUMNS.cycle}
            y={totalY}
            room={280}
            fill={LEDGER_INKS.income}
          />
        )}
        <g data-ledger-subtotal={total.e}>
          <PrintText
            {...FIGURE}
            text={spent(total.e)}
            x={COLUMNS.amount}
            y={totalY}
            room={310}
            fill={LEDGER_INKS.spend}
          />
        </g>
        {inviting && (
          <>
            <rect {...button} rx={22} fill="none" stroke={page.accent} strokeWidth={2} />
            <PrintText
              text={manage}
              x={right - 190}
              y={button.y + 30}
              size={22}
              weight={600}
              align={0.5}
              room={344}
              fill={page.accent}
            />
          </>
        )}
      </PageDrawing>
      {page.live && (
        <Press
          box={button}
          name={manage}
          data-ledger-manage=""
          onClick={() => openLedgerDialog(page.planner, { mode: 'all', month })}
        />
      )}
    </>
  )
}

/**
 * A paused payment is set back twice, by a soft ink in place of that of its kind and by the
 * opacity of the whole line.
 */
function PaymentLine({ row, y }: { row: RegularItems['rows'][number]; y: number }) {
  const { money } = useLedgerMoney()
  const { name, cycle, mode, amount, next } = COLUMNS
  const ink = row.paused ? soft : KIND_INKS[row.kind]
  // A payment with no next date shows a dash, so the column is not left empty.
  const nextText = row.next ? ledgerText('subNext', { date: monthDaySlash(row.next).replace('/', '.') }) : '—'
  // The name is shortened to 300 units, measured at the same 24 and 600 it is drawn with; changing
  // one without the other would let it run into the schedule. The amount beside the schedule is
  // `row.amt`, the one in the amount column is `row.month`.
  return (
    <g data-ledger-sub={row.name} data-month={row.month} opacity={row.paused ? 0.6 : 1}>
      <RepeatMark x={left + 22} y={y - 8} r={8} ink={ink} />
      <PrintText
        text={ellipsizeToWidth(row.name, 'print', 24, cycle - name - 16, 600)}
        x={name}
        y={y}
        size={24}
        weight={600}
        fill={ink}
      />
      <PrintText
        text={`${subScheduleText(row)} · ${money(row.amt)}`}
        x={cycle}
        y={y}
        size={22}
        room={mode - cycle - 18}
        fill={soft}
      />
      <PrintText
        text={row.paused ? ledgerText('subPaused') : subModeText(row)}
        x={mode}
        y={y}
        size={20}
        room={112}
        fill={soft}
      />
      <PrintText
        {...FIGURE}
        text={signByKind(row.kind, money(row.month))}
        x={amount}
        y={y}
        room={AMOUNT_ROOM}
        fill={ink}
      />
      <PrintText text={nextText} x={next} y={y} size={20} align={1} fill={soft} />
    </g>
  )
}
