// The figures of a day's sheet. They count every sheet of that day, and its regular payments.
import { memo } from 'react'
import { rectXYWH } from '../../../core/base/rect.ts'
import { bookDateLang, dateStyleOf } from '../../../core/calendar/date-style.ts'
import { dateStyleParts } from '../../../core/calendar/date-texts.ts'
import type { BudgetUsage } from '../../../core/ledger/budgets.ts'
import { LEDGER_LAYOUT } from '../../../core/ledger/layout.ts'
import { shortAmount } from '../../../core/ledger/money.ts'
import { ledgerDaySummary, monthBudgetToDate } from '../../../core/ledger/sums.ts'
import { ledgerText } from '../../../core/ledger/texts.ts'
import { PAPER_INK, paletteColour } from '../../../core/page/colours.ts'
import type { DayKey } from '../../../core/records/types.ts'
import { currentLanguage } from '../../../core/texts/translate.ts'
import { usePlannerStore } from '../../../store/planner-store.ts'
import { PageDrawing } from '../../frame/page-drawing.tsx'
import type { InsertProps } from '../../inserts/shown-insert.ts'
import { handInk } from '../../text/paper-text.tsx'
import { codePointCount } from '../../text/role-text.ts'
import { useHand } from '../../text/use-hand-font.ts'
import { useHandMeasure } from '../../text/use-hand-measure.ts'
import { HIGHLIGHTS, KIND_INKS, LEDGER_INKS } from '../inks.ts'
import { DotBox } from '../marks.tsx'
import { useBudgetHint, useInviting, useLedgerModel, useLedgerMoney } from '../use-ledger.ts'
import { HandText, HighlightSwash, PrintText, RowHighlight } from '../writing.tsx'

/**
 * Draws the heading, the no-spend box, the sums by kind, the totals line and the month's budget
 * gauge of one day, and takes no input itself. The ledger model is summed up for the day, the sums
 * are turned into texts once, and these are set at places from the shared layout. One tint, taken
 * from the day's theme, colours both the band behind the date and the gauge, which turns to a
 * warning colour when the budget is exceeded.
 */
const { right, day: layout } = LEDGER_LAYOUT
const { head, total, gauge } = layout

export function LedgerDaySheetFace({ page, day }: InsertProps & { readonly day: DayKey }) {
  const ledger = useLedgerModel()
  const { step, money, spent, earned } = useLedgerMoney()
  // A day without a theme of its own takes the default theme of the planner.
  const tint = usePlannerStore((state) => paletteColour(state.day(day).theme ?? state.data.prefs.defaultTheme).tint)
  const summary = ledgerDaySummary(ledger, day)
  // Keyed by the kinds that the heading cells carry, so a cell finds its text and its raw value
  // under the same key. The totals line reuses these texts and so cannot differ from the cells.
  const texts = { e: spent(summary.e), s: money(summary.s), i: earned(summary.i) }
  // The box is centred in its cell by halving what it leaves free: between 100 and 200, a box of
  // 40 starts at 130. Whether it is ticked and which ink it gets come from two separate flags of
  // the summary.
  const { ns } = head
  return (
    <PageDrawing>
      <g data-ledger-day={day}>
        <DateHeading day={day} accent={page.accent} tint={tint} />
        <DotBox
          x={(ns.x0 + ns.x1 - ns.box) / 2}
          y={ns.boxTop}
          size={ns.box}
          on={summary.marked}
          ink={summary.ns ? LEDGER_INKS.noSpend : PAPER_INK.faint}
        />
        {head.cells.map(({ kind, label, x0, x1 }) => (
          <g key={kind} data-ledger-band={label} data-value={summary[kind]}>
            <HandText
              text={texts[kind]}
              x={(x0 + x1) / 2}
              y={322}
              size={76}
              align={0.5}
              room={x1 - x0 - 12}
              fill={KIND_INKS[kind]}
            />
          </g>
        ))}
        <HandText text={texts.i} x={560} y={total.baseline} size={40} align={1} room={400} fill={KIND_INKS.i} />
        <HandText
          text={ledgerText('savedText', { amount: texts.s })}
          x={860}
          y={total.baseline}
          size={40}
          align={1}
          room={276}
        />
        <g data-ledger-total="">
          <HandText
            text={texts.e}
            x={right - 10}
            y={total.baseline + 2}
            size={52}
            align={1}
            room={330}
            fill={KIND_INKS.e}
          />
        </g>
        <Gauge budget={monthBudgetToDate(ledger, day, step)} tint={tint} />
      </g>
    </PageDrawing>
  )
}

/**
 * Letter spacing at full size. It has to enter the measured width as well as the drawn text, or
 * the heading would sit off centre.
 */
const TRACKING = 2

/**
 * All props are plain strings, so memo skips this heading when the sums change but the day and its
 * colours do not.
 */
const DateHeading = memo(function DateHeading({ day, accent, tint }: { day: DayKey; accent: string; tint: string }) {
  const hand = useHand()
  const style = usePlannerStore(({ data }) => dateStyleOf(data))
  // The book's own date language goes first, and the language of the app stands in when it has
  // none.
  const language = usePlannerStore(({ data }) => bookDateLang(data)) ?? currentLanguage()
  const { pre, wd, post } = dateStyleParts(day, style, language)
  const { x0, x1, baseline, size } = head.date
  const text = pre + wd + post
  // Spacing is added once per code point, the last one included: ten characters add 20.
  const natural = useHandMeasure().widthOf(text, size) + TRACKING * codePointCount(text)
  // Long dates shrink and short ones are never enlarged. With 1000 between the edges and a natural
  // width of 1200, the scale is 960 / 1200 = 0.8, which leaves 20 free on either side.
  const scale = Math.min(1, (x1 - x0 - 40) / natural)
  // The hand's own scale goes into the drawn font size only; the width for centring comes from the
  // measure, shrunk by the same factor as the letters and their spacing.
  const [x, drawn] = [(x0 + x1 - natural * scale) / 2, size * hand.scale * scale]
  return (
    <>
      <RowHighlight x={x} y={baseline} width={natural * scale} size={drawn} pad={10 * scale} low colour={tint} />
      <text
        data-ledger-date={text}
        x={x}
        y={baseline}
        fontFamily={hand.stack}
        fontSize={drawn}
        letterSpacing={TRACKING * scale}
        fill={PAPER_INK.text}
        style={{ whiteSpace: 'pre' }}
        {...handInk(PAPER_INK.text)}
      >
        {pre}
        <tspan fill={accent} stroke={accent}>
          {wd}
        </tspan>
        {post}
      </text>
    </>
  )
})

const TEXT_X = 61.4
/**
 * Kept free for the percentage, which ends 14 before the gauge. The usage text gives up this room
 * and 28 more, so it ends at x0 - 158 while the percentage starts no further left than x0 - 144.
 */
const PERCENT_ROOM = 130

function Gauge({ budget, tint }: { budget: BudgetUsage | null; tint: string }) {
  const { currency, money } = useLedgerMoney()
  const inviting = useInviting()
  const hint = useBudgetHint()
  const { x0, top, height, baseline } = gauge
  // Without a budget there is no gauge: the hint shows only while the page invites writing, and
  // otherwise nothing is drawn. The hooks stand above this return because they must run on every
  // render.
  if (!budget) return inviting && <PrintText text={hint} x={TEXT_X} y={baseline - 6} size={22} fill={PAPER_INK.faint} />
  const { used, cap, pct, frac, over } = budget
  // Inset by 2 at both ends, so a full gauge stops 2 short of the right edge. A small share is
  // still drawn as wide as the gauge is high: of a length of 400 and a height of 30, 0.05 would
  // give 16 and gets 30. For the same reason a share of 0 has to be left out below, or it would
  // show as a stub. Nothing here caps the share, so it must arrive as 1 or less to stay within the
  // edge.
  const filled = rectXYWH(x0 + 2, top + 5, Math.max(height, frac * (right - x0) - 4), height - 10)
  const text = ledgerText('gaugeText', { used: shortAmount(used, currency), cap: money(cap) })
  return (
    <g data-ledger-budget={pct}>
      {frac > 0 && (
        <g data-ledger-gauge={over ? 'over' : 'tint'}>
          <HighlightSwash box={filled} colour={over ? HIGHLIGHTS.over : tint} />
        </g>
      )}
      <HandText text={text} x={TEXT_X} y={baseline} size={38} room={x0 - TEXT_X - PERCENT_ROOM - 28} />
      <HandText
        text={`${pct}%`}
        x={x0 - 14}
        y={baseline}
        size={40}
        align={1}
        room={PERCENT_ROOM}
        fill={over ? PAPER_INK.red : PAPER_INK.soft}
      />
    </g>
  )
}
