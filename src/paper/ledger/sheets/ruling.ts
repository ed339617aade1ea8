// The printed lines and labels of the ledger's three sheets.
import { LEDGER_COLUMNS, LEDGER_LAYOUT, ledgerRowY, type PeriodLayout } from '../../../core/ledger/layout.ts'
import { SHEET_ROWS } from '../../../core/ledger/rows.ts'
import { PAPER_INK } from '../../../core/page/colours.ts'
import { INSERT_PAGE_METRICS } from '../../../core/page/regions.ts'
import { LABEL_LEFT, type Ruler } from '../../inserts/ruler.ts'
import { measureText } from '../../text/role-text.ts'

const { left, right, day, week, month } = LEDGER_LAYOUT
const BOLD = { size: 19.8, weight: 600 }

/**
 * Prints only what is the same on each day sheet. The positions come from the layout that the
 * presses, the drag underlay and the regular payments also use, so a line should be moved there
 * and not here.
 */
export function ruleDaySheet(ruler: Ruler): void {
  const { head, table, total, gauge, regular, note } = day
  // Sets a label on its own rule: the text straddles the line, and the rule starts 13 after the
  // text ends. At size 19.8 the baseline lies about 7 below the rule. The width has to be measured
  // with the size and weight that are drawn, or the rule would run into the text or start too
  // late.
  const caption = (text: string, x0: number, x1: number, y: number, type = BOLD) => {
    ruler.label(text, x0 + 0.7, y + (type.size * 0.705) / 2, type)
    ruler.across('heavy', y, x0 + measureText(text, 'print', type.size, type.weight) + 13, x1)
  }
  caption('DATE', head.date.x0, head.date.x1, head.dateRule, { size: 19.35, weight: 500 })
  caption('NO-SPEND DAY', head.ns.x0, head.ns.x1, head.dateRule)
  for (const { label, x0, x1 } of head.cells) {
    caption(label, x0, x1, head.midRule)
    ruler.across('heavy', head.close, x0, x1)
  }

  const { item, cat, amount } = LEDGER_COLUMNS
  const small = { size: 17, weight: 600 }
  ruler.label('TYPE', LABEL_LEFT, table.label, small)
  ruler.label('ITEM', item + 12, table.label, small)
  ruler.label('CATEGORY', cat + 12, table.label, small)
  ruler.label('AMOUNT', right, table.label, { ...small, align: 1 })
  // Twelve rows need eleven lines between them; the top and the close of the table get heavy rules
  // below. The count stands after the spread so that it wins over one from the table.
  ruler.rows({ ...table, count: SHEET_ROWS - 1 })
  for (const x of [item, cat, amount]) ruler.down('hair', x, table.top, table.close)
  for (const y of [table.top, table.close, gauge.bottom]) ruler.across('heavy', y)

  ruler.label('TOTAL', LABEL_LEFT, total.label, BOLD)
  ruler.across('hair', total.bottom)
  const gaugeBottom = gauge.top + gauge.height
  for (const y of [gauge.top, gaugeBottom]) ruler.across('medium', y, gauge.x0, right, 1.5)
  // Runs up to and including the number of cells, because n cells have n + 1 edges. Ten cells
  // would give eleven lines: the first and the last in medium weight, the nine between them thin.
  for (let cell = 0; cell <= gauge.cells; cell++) {
    const [x, inner] = [gauge.x0 + ((right - gauge.x0) * cell) / gauge.cells, cell % gauge.cells > 0]
    ruler.down(inner ? 'hair' : 'medium', x, gauge.top, gaugeBottom, inner ? 1.2 : 1.5)
  }

  caption('REGULAR', regular.x0, regular.x1, regular.top)
  caption('NOTE', note.x0, right, note.top)
  // The note's lines lie on the row grid of ledgerRowY, beginning at row 16. The last one is heavy
  // and closes the sheet's note.
  for (let row = 1; row <= note.rows; row++)
    ruler.across(row === note.rows ? 'heavy' : 'hair', ledgerRowY(15 + row), note.x0)
}

export function ruleWeekSheet(ruler: Ruler): void {
  const { label, top, pitch, totalTop, colsRight } = week.days
  rulePeriod(ruler, week, 'WEEK BUDGET')
  ruler.label('DAY', LABEL_LEFT, label)
  // The first column holds the days and is labelled at the left, so the three figures begin at
  // index 1. The inset of 8 is the one LedgerWeekSheet uses, which keeps headings and figures
  // flush at the right.
  for (const [at, text] of ['+', '−', 'BALANCE'].entries())
    ruler.label(text, colsRight[at + 1]! - 8, label, { align: 1 })
  // Six lines part the seven days. The medium line then opens the subtotal, which is one pitch
  // high and closed by a heavy rule.
  ruler.rows({ top, pitch, count: 6 })
  ruler.across('medium', totalTop)
  for (const y of [top, totalTop + pitch]) ruler.across('heavy', y)
}

/**
 * Adds to the shared period ruling what only a month has. The end balance is labelled at the right
 * margin, where LedgerMonthSheet writes the figure, and the medium line is the ground on which the
 * bars of the flow stand.
 */
export function ruleMonthSheet(ruler: Ruler): void {
  rulePeriod(ruler, month, 'MONTH BUDGET')
  ruler.label('END BALANCE', right, month.end.label, { align: 1, fill: PAPER_INK.soft })
  ruler.label('FLOW BY DAY', LABEL_LEFT, month.flow.label)
  ruler.across('medium', month.flow.bottom)
}

/**
 * Rules what the week and the month sheets have in common, each from its own measures: the band,
 * the budget, the categories and the regular payments.
 */
function rulePeriod(ruler: Ruler, { band, budget, cats, subs }: PeriodLayout, budgetName: string): void {
  for (const [at, text] of band.labels.entries()) {
    const x = left + at * band.cellW
    ruler.label(text, x + 12, band.top + 30, { fill: PAPER_INK.soft })
    // The first cell needs no divider at the margin. A band without a top rule lets its dividers
    // run up to the rule of the page head, so that they do not end in empty space.
    if (at) ruler.down('hair', x, band.topRule ? band.top : INSERT_PAGE_METRICS.headRuleY, band.bottom)
  }
  if (band.topRule) ruler.across('heavy', band.top)
  ruler.across('medium', band.bottom)
  ruler.label(budgetName, LABEL_LEFT, budget.label)

  const catsBottom = cats.top + cats.rows * cats.rowH
  ruler.label('BY CATEGORY', LABEL_LEFT, cats.label)
  ruler.across('heavy', cats.top)
  // Only the inner lines are ruled here, one fewer than there are rows. The outer two are drawn
  // separately, as they differ in weight. The columns below follow the same rule, with no line at
  // the left or right edge.
  ruler.rows({ top: cats.top, pitch: cats.rowH, count: cats.rows - 1 })
  ruler.across('medium', catsBottom)
  for (let column = 1; column < cats.cols; column++)
    ruler.down('hair', left + column * cats.cellW, cats.top, catsBottom)

  ruler.label('REGULAR PAYMENTS', LABEL_LEFT, subs.label)
  // Here the count is the full number of rows, because the last line parts the payments from their
  // total. The closing heavy rule lies one total's height lower.
  ruler.rows({ ...subs, count: subs.rows })
  for (const y of [subs.top, subs.top + subs.rows * subs.pitch + subs.totalH]) ruler.across('heavy', y)
}
