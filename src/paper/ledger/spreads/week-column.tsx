// One day of a week in the ledger look.
import { WEEKDAYS_LONG } from '../../../core/calendar/date-texts.ts'
import { isoWeekdayOfKey } from '../../../core/calendar/day-key.ts'
import { categoryLabel } from '../../../core/ledger/categories.ts'
import { shortAmount } from '../../../core/ledger/money.ts'
import { signByKind } from '../../../core/ledger/rows.ts'
import type { CountedEntry, DaySummary } from '../../../core/ledger/sums.ts'
import { ledgerText } from '../../../core/ledger/texts.ts'
import { PAPER_INK, weekdayInk } from '../../../core/page/colours.ts'
import { monthDaySlash } from '../../../core/texts/dates.ts'
import { useHandMeasure } from '../../text/use-hand-measure.ts'
import { categoryHighlight, HIGHLIGHTS, KIND_INKS, LEDGER_INKS } from '../inks.ts'
import { RepeatMark, UncountedMark } from '../marks.tsx'
import { useLedgerMoney } from '../use-ledger.ts'
import { countTo, HandText, PrintText, Rules } from '../writing.tsx'

/**
 * The ruled rows must end above the fixed line at 916 that opens the total: the last rule lies at
 * 326 + 56 + 46 * 11 = 888. The week spread also takes top and head from here for the press over
 * each date.
 */
export const WEEK_COLUMN = { width: 260, top: 326, bottom: 1000, head: 56, rows: 11, pitch: 46 } as const

const { width, top, bottom, head, rows, pitch } = WEEK_COLUMN
const { soft } = PAPER_INK
/**
 * The rule under a row counted from 0: row 0 gives 428. Entries are written 12 above it.
 */
const ruleOf = (row: number) => top + head + pitch * (row + 1)

/**
 * On a no-spend day the column gets a green ground and the word in its head, the weekday moves up
 * from 360 to 346 to make room for that word, and everything else is drawn at half strength.
 */
export function WeekDayColumn({ summary: { day, items, e, ns, bad }, x }: { summary: DaySummary; x: number }) {
  const { spent } = useLedgerMoney()
  const [left, right] = [x + 12, x + width - 12]
  const weekday = isoWeekdayOfKey(day)
  // Eleven entries fill the rows exactly. With twelve, ten are shown and the last row says that 2
  // more follow. slice makes a new array, so the later test of shown against items tells whether
  // anything was held back.
  const shown = items.length > rows ? items.slice(0, rows - 1) : items
  // Shared by the two ways a total can appear: spending in its own ink, or a zero in the no-spend
  // ink. A day with e at zero that is not ns gets neither. The room of 166 ends at x + 78, which
  // leaves the left for the label and the mark of a bad day.
  const total = { text: spent(e), x: right - 4, y: 976, size: 44, align: 1, room: 166 } as const
  return (
    <g data-ledger-week-day={day} data-e={e} data-ns={Number(ns)}>
      {ns && <rect x={x} y={top} width={width} height={bottom - top} fill={HIGHLIGHTS.green} opacity={0.32} />}
      <Rules
        across={[top, bottom].map((y) => [x, x + width, y])}
        down={[x, x + width].map((edge) => [edge, top, bottom])}
      />
      {ns && (
        <HandText
          text={ledgerText('noSpendWord')}
          x={right}
          y={374}
          size={24}
          align={1}
          room={120}
          fill={LEDGER_INKS.noSpend}
        />
      )}
      <g opacity={ns ? 0.5 : 1}>
        <HandText text={monthDaySlash(day)} x={left} y={370} size={42} room={108} fill={PAPER_INK.print} />
        <PrintText
          text={WEEKDAYS_LONG[weekday - 1]?.toUpperCase() ?? ''}
          x={right}
          y={ns ? 346 : 360}
          size={12}
          weight={700}
          tracking={1.2}
          align={1}
          fill={weekdayInk(weekday, soft)}
        />
        <Rules weight="soft" across={[[left, right, top + head]]} />
        <Rules across={countTo(rows).map((row) => [left, right, ruleOf(row)])} />
        {shown.map((item, row) => (
          <Item key={row} item={item} left={left + 4} right={right} y={ruleOf(row) - 12} />
        ))}
        {shown !== items && (
          <PrintText
            text={ledgerText('ledgerMore', { n: items.length - shown.length })}
            x={left + 2}
            y={ruleOf(rows - 1) - 15}
            size={19}
            weight={600}
            fill={soft}
          />
        )}
        <Rules weight="medium" across={[[left, right, 916]]} />
        {e !== 0 && (
          <>
            <PrintText text="TOTAL" x={left} y={976} size={13} weight={700} tracking={1} fill={soft} />
            <HandText {...total} fill={LEDGER_INKS.spend} highlight={{ colour: HIGHLIGHTS.purple, pad: 6 }} />
          </>
        )}
        {bad && <UncountedMark x={left + 50} y={978} size={24} />}
        {e === 0 && ns && <HandText {...total} fill={LEDGER_INKS.noSpend} />}
      </g>
    </g>
  )
}

/**
 * The amount is given its room first and the name is cut to what remains, so a long name cannot
 * run into the figure.
 */
function Item({ item, left, right, y }: { item: CountedEntry; left: number; right: number; y: number }) {
  const { categories, currency } = useLedgerMoney()
  const amount = signByKind(item.kind, shortAmount(item.cents, currency))
  // The size of 30 has to match the one drawn below. In a column at x = 0, an amount 60 wide
  // leaves the name 248 - 60 - 12 - 16 = 160.
  const amountWidth = Math.min(124, useHandMeasure().widthOf(amount, 30))
  // An entry with a mode moves its name in by 22 to clear the repeat mark, and the name's room
  // shrinks by as much.
  const x = item.mode ? left + 22 : left
  return (
    <>
      {item.mode && <RepeatMark x={left + 6} y={y - 9} r={6.5} ink={soft} />}
      <HandText
        text={item.name.trim() || categoryLabel(categories, item.cat)}
        x={x}
        y={y}
        size={30}
        room={right - amountWidth - 12 - x}
        cut
        highlight={{ colour: categoryHighlight(categories, item.cat), pad: 5 }}
      />
      <HandText text={amount} x={right} y={y} size={30} align={1} room={amountWidth} fill={KIND_INKS[item.kind]} />
    </>
  )
}
