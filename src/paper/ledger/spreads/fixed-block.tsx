// A month's fixed expenses, each ticked once it is paid.
import { type Rect, rectBottom, rectRight, rectXYWH } from '../../../core/base/rect.ts'
import { fixedListLayout } from '../../../core/ledger/layout.ts'
import { signByKind } from '../../../core/ledger/rows.ts'
import type { FixedExpenses } from '../../../core/ledger/sums.ts'
import { fixedScheduleText, ledgerText } from '../../../core/ledger/texts.ts'
import { PAPER_INK } from '../../../core/page/colours.ts'
import { usePlanner, usePlannerStore } from '../../../store/planner-store.ts'
import { PageDrawing } from '../../frame/page-drawing.tsx'
import { measureText } from '../../text/role-text.ts'
import { openLedgerDialog } from '../dialog-store.ts'
import { KIND_INKS, LEDGER_INKS } from '../inks.ts'
import { DotBox } from '../marks.tsx'
import { tickPayment } from '../month-record.ts'
import { Press } from '../press.tsx'
import { useInviting, useLedgerMoney } from '../use-ledger.ts'
import { countTo, HandText, PrintText, Rules, SectionLabel } from '../writing.tsx'
import { LEFT_HALF, LIST_LABEL, LIST_TOP } from './summary-places.ts'
import type { MonthPageProps } from './use-month.ts'

/**
 * Lists a month's fixed expenses in columns, with the paid and the remaining sums beneath, and
 * lets a press tick a payment. One layout, worked out from the number of rows, gives both the
 * drawn lines and the press areas their boxes through boxOf, so the two stay aligned. Payments
 * that don't fit are folded into a last line that opens the dialog with the fixed ones. Without a
 * payment to show, the space instead offers a press area that opens the ledger's dialog. None of
 * the press areas exist unless the block is live.
 */
export function FixedBlock({ month, live, fixed }: MonthPageProps & { readonly fixed: FixedExpenses }) {
  const planner = usePlanner()
  const book = usePlannerStore(({ dataOf }) => dataOf) ?? ''
  const { money } = useLedgerMoney()
  const inviting = useInviting()
  const layout = fixedListLayout(fixed.rows.length)
  const { rows, pitch, shown, width } = layout
  // Places fill a column downward before the next one starts. With 8 rows, place 10 falls in
  // column 1 at row 2: one width and 30 to the right, two pitches below the top.
  const boxOf = (place: number) =>
    rectXYWH(LEFT_HALF.x0 + Math.floor(place / rows) * (width + 30), LIST_TOP + (place % rows) * pitch, width, pitch)
  const listed = fixed.rows.slice(0, shown)
  // Zero when everything fits. Otherwise the place right after the last listed row holds the line
  // that names the rest: with 20 payments and 15 shown, 5 are folded, 16 places are ruled and
  // boxOf(15) takes the text and its button. The layout has to leave that place free.
  const folded = fixed.rows.length - shown
  const more = ledgerText('fixedMore', { n: folded })
  // Both sums stand 40 below the full height of a column, so they keep their place even when the
  // last column is partly empty.
  const sums = { y: LIST_TOP + rows * pitch + 40, size: 21, weight: 600, room: 420 }
  return (
    <>
      <PageDrawing>
        <SectionLabel text="FIXED" {...LEFT_HALF} y={LIST_LABEL} />
        <Rules
          across={countTo(shown + Math.sign(folded))
            .map(boxOf)
            .map((box) => [box.x, rectRight(box), rectBottom(box)])}
        />
        {listed.map((row, place) => (
          <FixedLine key={row.id} row={row} box={boxOf(place)} layout={layout} />
        ))}
        {folded > 0 && (
          <g data-ledger-fixed-more={folded}>
            <PrintText
              text={inviting ? `${more}  ›` : more}
              x={boxOf(shown).x + 6}
              y={rectBottom(boxOf(shown)) - 14}
              size={21}
              weight={600}
            />
          </g>
        )}
        {shown > 0 && <PrintText {...sums} text={ledgerText('paidSum', { amount: money(fixed.paid) })} x={66} />}
        {shown > 0 && (
          <PrintText
            {...sums}
            text={ledgerText('leftSum', { amount: money(fixed.left) })}
            x={940}
            align={1}
            fill={LEDGER_INKS.spend}
          />
        )}
        {!shown && inviting && (
          <PrintText text={ledgerText('ledgerNoSubs')} x={66} y={466} size={19} fill={PAPER_INK.faint} />
        )}
      </PageDrawing>
      {live &&
        listed.map(({ id, name, paid }, place) => (
          <Press
            key={id}
            box={boxOf(place)}
            role="checkbox"
            aria-checked={paid}
            name={name}
            hint={ledgerText('fixedHint')}
            onClick={() => tickPayment(planner, book, month, id)}
          />
        ))}
      {live && !shown && (
        <Press
          box={rectXYWH(LEFT_HALF.x0, LIST_TOP, LEFT_HALF.x1 - LEFT_HALF.x0, 60)}
          hint={ledgerText('ledgerManage')}
          data-ledger-manage={month}
          onClick={() => openLedgerDialog(planner, { mode: 'all', month })}
        />
      )}
      {live && folded > 0 && (
        <Press
          box={boxOf(shown)}
          name={more}
          data-ledger-fixed-more-button=""
          onClick={() => openLedgerDialog(planner, { mode: 'fixed', month })}
        />
      )}
    </>
  )
}

interface FixedLineProps {
  readonly row: FixedExpenses['rows'][number]
  readonly box: Rect
  /**
   * Tied to what fixedListLayout returns, so a changed field there shows up here as a type error.
   */
  readonly layout: ReturnType<typeof fixedListLayout>
}

function FixedLine({ row, box, layout: { scale, whenX, nameWidth } }: FixedLineProps) {
  const { money } = useLedgerMoney()
  // Here y is the bottom edge of the row, and the parts are set upward from it. Their offsets and
  // sizes are multiplied by scale, so a tighter list shrinks as a whole and the text keeps its
  // distance from the rule below.
  const [{ x }, y] = [box, rectBottom(box)]
  const when = fixedScheduleText(row)
  // The amount gets what the schedule text leaves free, so that a long schedule squeezes the
  // amount instead of running into it. In a box 440 wide with whenX at 250 and a schedule 60 wide,
  // that is 440 - 250 - 60 - 20 = 110.
  const room = box.width - whenX - measureText(when, 'print', 19 * scale, 500) - 20
  return (
    <g data-ledger-fixed={row.name} data-paid={Number(row.paid)}>
      <DotBox x={x + 6} y={y - 50 * scale} size={40 * scale} on={row.paid} />
      <HandText text={row.name} x={x + 66 * scale} y={y - 16 * scale} size={40 * scale} room={nameWidth} cut />
      <PrintText text={when} x={x + whenX} y={y - 20 * scale} size={19 * scale} fill={PAPER_INK.soft} />
      <HandText
        text={signByKind(row.kind, money(row.month))}
        x={rectRight(box) - 10}
        y={y - 18 * scale}
        size={33.8 * scale}
        align={1}
        room={room}
        fill={row.paid ? PAPER_INK.soft : KIND_INKS[row.kind]}
      />
    </g>
  )
}
