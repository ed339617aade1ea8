// The printed form of a day whose tasks carry their times: tasks with a pill each, a memo, and a strip of the whole day.

import { memo } from 'react'
import { DailyPageGeometry as P, TIME_LOG_LAYOUT as L, timePillRect } from '../../core/daily/layout.ts'
import { PAPER_INK } from '../../core/page/colours.ts'
import { stripStartTextWidth, TIME_OF_DAY_LABEL_SPAN } from '../../core/timetable/head.ts'
import { standardClock } from '../../core/timetable/clock.ts'
import {
  checkBoxDots,
  dividerDots,
  HeaderLabels,
  headerRules,
  HourNumbers,
  RulingDrawing,
  StartHourText,
  taskLines,
  type DailyRulingProps,
} from './daily-ruling.tsx'
import { GridLabelText } from './grid-label.tsx'
import { dot, dotRun, ruleBar, ruleColumn } from './rule-path.ts'
import { useRulePixels } from './rule-pixels.ts'
import { Dots } from './dots.tsx'

export interface TimeLogRulingProps extends Omit<DailyRulingProps, 'face'> {
  /** Rows that continue the task above, joined by commas: they get no pill. */
  readonly contRows?: string
}

/**
 * The props are compared shallowly by memo. `contRows` is a string for that reason to hold: equal
 * text counts as unchanged, while an array built anew by the parent would redraw the whole ruling
 * each time.
 */
export const TimeLogRuling = memo(function TimeLogRuling(props: TimeLogRulingProps) {
  const { taskRows = P.taskCount, commentMenu, timetableMenu, clock = standardClock, contRows = '', doneLabel } = props
  const pixels = useRulePixels()
  const end = L.tasks.leftEnd
  const startText = timetableMenu ? clock.startText : null
  const labelEnd = TIME_OF_DAY_LABEL_SPAN.end
  // The head rule starts behind whatever follows the label: the start hour as wide as its text, a
  // fixed shift for a menu without one, or nothing at all.
  const menuRoom = timetableMenu ? (startText ? 25 + stripStartTextWidth(startText) : L.strip.headRule.menuShift) : 0
  const headStart = labelEnd + menuRoom + L.strip.headRule.afterLabel
  const bar = (x0: number, x1: number, y: number, thickness: number = P.heavy) => ruleBar(x0, x1, y, thickness, pixels)

  // Each weight is gathered into one path text. The strip's head rule comes last and is left out
  // when the label and menu leave it 8 units or less, so that no stub or backward bar is drawn.
  const heavy =
    headerRules(!!commentMenu, !!doneLabel, pixels) +
    bar(P.tasksRuleX, end, P.lineY(0)) +
    bar(P.left, end, P.lineY(15)) +
    bar(L.memo.headRule.x0, L.memo.headRule.x1, L.memo.headRule.y) +
    bar(L.memo.close.x0, L.memo.close.x1, L.memo.close.y) +
    bar(L.strip.close.x0, L.strip.close.x1, L.strip.close.y) +
    (headStart < L.strip.headRule.x1 - 8 ? bar(headStart, L.strip.headRule.x1, L.strip.headRule.y) : '')

  const task = taskLines(taskRows, end, pixels)
  const { hourRules, hours } = L.strip
  // 23 lines part the 24 hours, the first one pitch below the top of the strip. Its upper and
  // lower edges are not among them.
  const hair =
    task.hair +
    L.memo.lines.map((y) => bar(P.left, end, y, P.hair)).join('') +
    Array.from({ length: 23 }, (_, h) =>
      bar(hourRules.x0, hourRules.x1, L.strip.y0 + (h + 1) * P.hourPitch, P.hair),
    ).join('') +
    ruleColumn(L.strip.x0, L.strip.y0 + 18.5, L.strip.y1, L.strip.sides.w, pixels)

  return (
    <RulingDrawing
      form=""
      hair={hair}
      medium={task.medium}
      heavy={heavy}
      dots={[dividerDots(pixels), checkBoxDots(taskRows, L.tasks.boxShift, pixels)]}
      pixels={pixels}
    >
      <Dots data-tlog-cells={contRows} d={pillDots(taskRows, contRows)} fill={PAPER_INK.dot} />
      <HeaderLabels done={!!doneLabel} />
      <GridLabelText spec={P.labels.tasks} ruleY={P.gridTop} />
      <GridLabelText spec={L.memo.label} ruleY={L.memo.label.ruleY} />
      <GridLabelText spec={L.strip.label} ruleY={L.strip.label.ruleY} end={timetableMenu ? labelEnd : undefined} />
      {startText && (
        <StartHourText
          text={startText}
          x={labelEnd + L.strip.headRule.startTextGap}
          middle={P.gridTop - 1.4}
          size={L.strip.headRule.startTextSize}
        />
      )}
      <HourNumbers clock={clock} x={(hours.x0 + hours.x1) / 2} top={L.strip.y0} pitch={P.hourPitch} size={hours.size} />
    </RulingDrawing>
  )
})

/**
 * Path text of the pills. Rows count from 0, and no pixel size is handed on, so straight runs and
 * round ends share the same exact positions on a screen as in print.
 */
function pillDots(rows: number, contRows: string): string {
  // Splitting an empty string gives one empty piece, and Number('') is 0. Without the filter, row
  // 0 would lose its pill whenever no row continues another.
  const continued = new Set(contRows.split(',').filter(Boolean).map(Number))
  const pitch = P.taskPitch(rows)
  let path = ''
  for (let row = 0; row < rows; row++)
    if (!continued.has(row)) path += pillOutline(timePillRect(P.gridTop + row * pitch, pitch))
  return path
}

/**
 * Two straight runs, then the round ends. The arcs reach 2r down from the top edge, so they meet
 * the lower run only if the height is twice the radius.
 */
function pillOutline({ x, y, width, height, r }: ReturnType<typeof timePillRect>): string {
  const { dot: size, gap } = L.time.pill
  let path =
    dotRun([x + r, y, x + width - r, y], gap, size) + dotRun([x + r, y + height, x + width - r, y + height], gap, size)
  // A half circle is πr long. With r = 20 and a gap of 7 that is 62.8 / 7, so 9 steps and 8 dots
  // at each end.
  const steps = Math.max(2, Math.round((Math.PI * r) / gap))
  // Steps 0 and `steps` are left out because dotRun has already set a dot at both ends of each
  // straight run.
  for (let step = 1; step < steps; step++) {
    // Runs from straight up to straight down on the right. The left end mirrors it by subtracting
    // `across`.
    const angle = -Math.PI / 2 + (Math.PI * step) / steps
    const [across, down] = [r * Math.cos(angle), r * Math.sin(angle)]
    path += dot(x + width - r + across, y + r + down, size / 2) + dot(x + r - across, y + r + down, size / 2)
  }
  return path
}
