// Under the days of the current month: today's first tasks in words, and the way to its page.
import { rectXYWH } from '../../../core/base/rect.ts'
import { WEEKDAYS_UPPER } from '../../../core/calendar/date-texts.ts'
import type { MonthCell } from '../../../core/monthly/facts.ts'
import { PHONE_MONTH_LAYOUT as L } from '../../../core/monthly/layout.ts'
import { PAPER_INK } from '../../../core/page/colours.ts'
import { MARK } from '../../../core/tasks/marks.ts'
import { translate } from '../../../core/texts/translate.ts'
import { rectStyle } from '../../../paper/frame/page-drawing.tsx'
import { HandText, MonthDrawing, PrintText } from '../../../paper/monthly/art.tsx'
import { useHandMeasure } from '../../../paper/text/use-hand-measure.ts'
import { openDay } from '../../../store/nav/open.ts'

/**
 * Looked up by the `mark` of a task, so the order has to follow the numbers of `MARK`.
 */
const SIGNS = ['·', '○', '△', '×', '→']
/**
 * The same margins as the plan, so the edges of both line up.
 */
const [LEFT, WIDTH] = [L.plan.x, L.width - 2 * L.plan.x]

/**
 * The drawing is moved to the card's corner, but the button is placed in units of the sheet and
 * therefore adds `y` itself. Its lower edge lies 24 above that of the card: it begins 96 before
 * the end and is 72 high.
 */
export function TodayCard({ cell, y, accent }: { cell: MonthCell; y: number; accent: string }) {
  // Measures at the size it is given, so that must be the size the line is drawn with.
  const { cutToWidth } = useHandMeasure()
  // Tasks beyond `most` are left out without a sign. Only the line at that last place is cut
  // shorter; with fewer tasks each has the full width.
  const { height, corner, labelSize, taskSize, taskPitch, most } = L.card
  const { key, weekday, tasks, layout } = cell
  // '2025-03-07' becomes 3/7, as `Number` drops the zeros. Weekdays count from 1, the list from 0.
  const date = `${Number(key.slice(5, 7))}/${Number(key.slice(8))} ${WEEKDAYS_UPPER[weekday - 1]}`
  const open = translate('열기')
  return (
    <>
      <MonthDrawing>
        <g transform={`translate(${LEFT} ${y})`}>
          <rect width={WIDTH} height={height} rx={corner} fill={PAPER_INK.paperBack} />
          <PrintText text={`TODAY · ${date}`} x={40} baseline={70} size={labelSize} weight={800} tracking={3} />
          <PrintText
            text={layout.bar?.label ?? ''}
            x={WIDTH - 40}
            baseline={70}
            align={1}
            size={30}
            weight={500}
            fill={PAPER_INK.soft}
          />
          {tasks.slice(0, most).map(({ text, mark, cancel }, line) => (
            <HandText
              key={line}
              x={40}
              y={140 + line * taskPitch}
              size={taskSize}
              fillOpacity={cancel || mark === MARK.missed ? 0.45 : 1}
            >
              {/* The last line ends before the button. */}
              {cutToWidth(`${SIGNS[mark]} ${text}`, taskSize, line === most - 1 ? 870 : 1017)}
            </HandText>
          ))}
        </g>
      </MonthDrawing>
      <button
        type="button"
        className="qm-ui ph-monthly-button"
        aria-label={`TODAY ${open}`}
        style={{
          ...rectStyle(rectXYWH(987, y + height - 96, 200, 72)),
          background: accent,
          color: '#fff',
          fontSize: 34,
        }}
        onClick={() => openDay(key)}
      >
        {open} ›
      </button>
    </>
  )
}
