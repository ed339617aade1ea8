// Where a month's money went: a bar for each category, against its budget or else against the largest.
import { clamp01 } from '../../../core/base/numbers.ts'
import { rectXYWH } from '../../../core/base/rect.ts'
import { summaryCategoryLayout } from '../../../core/ledger/layout.ts'
import { plainAmount, signAmount } from '../../../core/ledger/money.ts'
import { categoriesWithBudgets, type CategorySum } from '../../../core/ledger/sums.ts'
import { categorySumName, ledgerText } from '../../../core/ledger/texts.ts'
import { PAPER_INK } from '../../../core/page/colours.ts'
import { measureText } from '../../text/role-text.ts'
import { useHandMeasure } from '../../text/use-hand-measure.ts'
import { categoryHighlight, HIGHLIGHTS, LEDGER_INKS, OVER_INK } from '../inks.ts'
import { useLedgerMoney } from '../use-ledger.ts'
import { countTo, DashedColumns, HandText, HighlightSwash, PrintText, Rules, SectionLabel } from '../writing.tsx'
import { LIST_LABEL, LIST_TOP, RIGHT_HALF } from './summary-places.ts'

/**
 * Draws a row for each category with its name, its amount and, where there is one, its budget,
 * over a bar that shows the share used. SummaryCategories settles the grid and how far a bar is
 * filled; CategoryLine then divides the width it is given from right to left. In the compact
 * layout the widths are tighter and the overrun is marked by colour alone, without its text.
 */
export function SummaryCategories({ sums }: { sums: readonly CategorySum[] }) {
  const { categories } = useLedgerMoney()
  const layout = summaryCategoryLayout(sums.length)
  const { columns, rows, pitch } = layout
  const edge = (column: number) => RIGHT_HALF.x0 + (column * (RIGHT_HALF.x1 - RIGHT_HALF.x0)) / columns
  // The scale for categories without a budget: with 50000 as the largest, one of 12500 fills a
  // quarter. The floor of 1 keeps the division valid when there are no sums or they are all zero.
  const largest = Math.max(1, ...sums.map(({ cents }) => cents))
  return (
    <>
      <SectionLabel text="BY CATEGORY" {...RIGHT_HALF} y={LIST_LABEL} />
      <DashedColumns xs={countTo(columns).slice(1).map(edge)} top={LIST_TOP + 10} bottom={LIST_TOP + rows * pitch} />
      {categoriesWithBudgets(sums, categories).map((sum, at) => {
        const column = at % columns
        // Keeps 14 free on both sides of an inner divider, while the outer edges stay flush with
        // the half page. With two columns, the left one gives up 14 at its right end and the right
        // one 14 at its left.
        const [x0, x1] = [edge(column) + (column ? 14 : 0), edge(column + 1) - (column + 1 < columns ? 14 : 0)]
        // Categories run across before they go down: with two columns, the third one starts the
        // second row.
        const top = LIST_TOP + Math.floor(at / columns) * pitch
        return (
          <CategoryLine
            key={at}
            {...{ sum, layout, x0, x1, top }}
            filled={clamp01(sum.cents / (sum.budget ?? largest))}
          />
        )
      })}
    </>
  )
}

interface CategoryLineProps {
  readonly sum: ReturnType<typeof categoriesWithBudgets>[number]
  readonly layout: ReturnType<typeof summaryCategoryLayout>
  readonly x0: number
  readonly x1: number
  readonly top: number
  readonly filled: number
}

function CategoryLine({ sum, layout, x0, x1, top, filled }: CategoryLineProps) {
  const { categories, currency, money } = useLedgerMoney()
  const { widthOf } = useHandMeasure()
  const { compact, pitch, bar, caption } = layout
  const width = x1 - x0
  // Sets the name a third of its size below the middle of the row, so the letters look centred on
  // the bar. A pitch of 60 and a size of 40 give 30 + 13.2 = 43.2 below the top.
  const y = top + pitch / 2 + 0.33 * layout.name
  const barOf = (x: number, length: number) => rectXYWH(x, top + (pitch - bar) / 2, length, bar)
  const overWidth = compact ? Math.min(120, width / 4) : 150

  // From the right end: the budget, the amount, and what is left for the name and the overrun.
  const budget = sum.budget === null ? '' : `/ ${plainAmount(sum.budget, currency)}`
  // The wide layout reserves 140 even without a budget, so the amounts end on one line down the
  // column. The compact one takes just the measured width, up to a quarter of the row.
  const budgetWidth = compact ? Math.min(width / 4, measureText(budget, 'print', caption, 600)) : 140
  const amount = signAmount(false, plainAmount(sum.cents, currency))
  // A budget width of 0 takes its gap of 10 away as well. In the wide layout the amount ends at x1
  // - 156.
  const amountEnd = x1 - 6 - (budgetWidth && budgetWidth + 10)
  const amountWidth = Math.min(width / 3, widthOf(amount, layout.amount))
  const overrun = sum.over && !compact ? ledgerText('overBy', { amount: money(sum.over) }) : ''
  const overrunWidth = Math.min(220, measureText(overrun, 'print', caption, 700))
  const name = categorySumName(sum)
  // The name gets the rest. In a wide row 800 across, the amount ends at 644; if it is 100 wide,
  // the name has 644 - 100 - 24 = 520, and an overrun 130 wide cuts that to 376. The overrun
  // follows right after the name, so its width and gap must come off here or it would run into the
  // amount.
  const nameRoom = amountEnd - amountWidth - 24 - x0 - (overrun ? overrunWidth + 14 : 0)
  return (
    <g data-ledger-month-cat={sum.name} data-over={sum.over}>
      <HighlightSwash box={barOf(x0, width * filled)} colour={categoryHighlight(categories, sum.name)} alpha={0.6} />
      {sum.over > 0 && <HighlightSwash box={barOf(x1 - overWidth, overWidth)} colour={HIGHLIGHTS.over} alpha={0.75} />}
      <HandText text={name} x={x0 + 10} y={y} size={layout.name} room={nameRoom} cut />
      {overrun && (
        <PrintText
          text={overrun}
          x={x0 + 24 + Math.min(nameRoom, widthOf(name, layout.name))}
          y={y - 4}
          size={caption}
          weight={700}
          room={overrunWidth}
          fill={OVER_INK}
        />
      )}
      <HandText
        text={amount}
        x={amountEnd}
        y={y}
        size={layout.amount}
        align={1}
        room={amountWidth}
        fill={sum.over ? OVER_INK : LEDGER_INKS.spend}
      />
      {budget && (
        <PrintText
          text={budget}
          x={x1 - 6}
          y={y - 3}
          size={caption}
          weight={600}
          align={1}
          room={budgetWidth}
          fill={sum.over ? PAPER_INK.text : PAPER_INK.soft}
        />
      )}
      <Rules across={[[x0, x1, top + pitch]]} />
    </g>
  )
}
