// The strokes and figures that the charts are made of.
import { type ReactNode, useId } from 'react'
import { splitMinutes } from '../../core/base/text.ts'
import { WEEKDAYS_UPPER } from '../../core/calendar/date-texts.ts'
import { highlightStroke } from '../../core/lettering/hand-shapes.ts'
import { TextFit } from '../../core/lettering/text-fit.ts'
import { PAPER_INK } from '../../core/page/colours.ts'
import type { PlannerStats } from '../../core/stats/compute.ts'
import type { DayColour } from '../frame/page-drawing.tsx'
import { PaperText, type PaperTextProps } from '../text/paper-text.tsx'
import { measureRuns, shrinkToFit, TEXT_WEIGHTS, type TextRun } from '../text/role-text.ts'
import { useHand } from '../text/use-hand-font.ts'

/**
 * Holds the props that the chart sections share and the small pieces they draw with: highlighter
 * strokes, dotted lines, rules, printed labels, handwriting and stamped figures. The text pieces
 * end in `PaperText` and differ in role and defaults; `Written` and `Stamp` also measure with the
 * hand from context and shrink into a given `room`. Defaults stand before the spread props, so a
 * caller can override ink or size. Times pass from `timeTexts` through `stampRuns` to `Stamp`.
 */
export interface ChartProps {
  readonly stats: PlannerStats
  /** The planner's default colour. */
  readonly colour: DayColour
}

/** Highlighter ink darkens what it lies on. */
export const multiplied = { mixBlendMode: 'multiply' } as const

type StrokeProps = { rect: Parameters<typeof highlightStroke>[0]; upright?: boolean }

export const Stroke = ({ rect, upright, fill, opacity }: StrokeProps & { fill: string; opacity: number }) => (
  <path d={highlightStroke(rect, upright)} fill={fill} opacity={opacity} style={multiplied} />
)

/** One stroke of several colours: its children, cut to the outline of a highlighter. */
export function StripedStroke({ rect, upright, children }: StrokeProps & { children: ReactNode }) {
  // Ids count for the whole document, so each stroke needs its own; with a shared one a stroke
  // could be cut to the outline of another.
  const id = useId()
  return (
    <g style={multiplied}>
      <clipPath id={id}>
        <path d={highlightStroke(rect, upright)} />
      </clipPath>
      <g clipPath={`url(#${id})`}>{children}</g>
    </g>
  )
}

/** For any line or outline that is a row of dots. */
export const dotted = (gap = 6.6, width = 2) =>
  ({
    fill: 'none',
    stroke: PAPER_INK.dot,
    strokeWidth: width,
    strokeLinecap: 'round',
    strokeDasharray: `0.1 ${gap}`,
  }) as const

/**
 * A dash of 0.1 with round caps shows as a dot as wide as the stroke. Without a `gap` the default
 * of `dotted` applies.
 */
export const Dots = ({ d, gap }: { d: string; gap?: number }) => <path d={d} {...dotted(gap)} />

interface RuleProps {
  from: number
  to: number
  y: number
  fill?: string
  height?: number
}

/**
 * `y` is the middle of the rule: at 100 with a height of 2.7 its top is 98.65. A rule whose end
 * lies before its start gets width 0, since SVG allows no negative width.
 */
export const Rule = ({ from, to, y, fill = PAPER_INK.print, height = 1.4 }: RuleProps) => (
  <rect x={from} y={y - height / 2} width={Math.max(0, to - from)} height={height} fill={fill} />
)

export const Label = (props: PaperTextProps) => (
  <PaperText weight={TEXT_WEIGHTS.demiBold} fill={PAPER_INK.soft} size={14.5} {...props} />
)

/**
 * Writing shrinks to half its size at most unless the caller sets another `least`.
 */
const SMALLEST = 0.5

/** A line of handwriting. Given a `room`, it shrinks into it, and at last ends early. */
export function Written({
  room = Infinity,
  least = SMALLEST,
  size = 28,
  children = '',
  ...rest
}: PaperTextProps & { room?: number; least?: number }) {
  // Fitting needs the same hand as the drawing, or the line would be cut for other letter widths.
  // The scale goes into the font size, so `size` is the size before shrinking.
  const { line, scale } = TextFit.oneLineFit(children, size, room, least, useHand().id)
  return (
    <PaperText role="hand" fill={PAPER_INK.soft} size={size * scale} {...rest}>
      {line}
    </PaperText>
  )
}

const STAMP_WEIGHT = 900

/** Figures and their units in turn: ['2', 'H', '05', 'M']. */
export const stampRuns = (texts: readonly string[], size: number, unitSize = 0.52 * size): TextRun[] =>
  texts.map((text, at) => ({ text, size: at % 2 ? unitSize : size, weight: STAMP_WEIGHT }))

/**
 * Figures stand at even places and units at odd ones, which is what `stampRuns` relies on: at size
 * 60 without a unit size, the figures are 60 high and the units 31.2.
 */
export function timeTexts(minutes: number): string[] {
  const [hours, rest] = splitMinutes(minutes)
  return [hours, 'H', rest, 'M']
}

type StampProps = Omit<PaperTextProps, 'role' | 'scale'> & { runs: readonly TextRun[]; room?: number }

/**
 * All runs shrink by one scale, so figures and units keep their proportion. The width is measured
 * without tracking.
 */
export function Stamp({ room = Infinity, runs, ...rest }: StampProps) {
  const hand = useHand()
  const scale = shrinkToFit(room, (tried) => measureRuns(runs, 'stamp', 0, tried, hand))
  return <PaperText role="stamp" runs={runs} scale={scale} {...rest} />
}

/**
 * Keys follow the ISO count, 6 for Saturday and 7 for Sunday; other weekdays fall back to the soft
 * ink.
 */
const weekdayInks: Readonly<Record<number, string>> = { 6: PAPER_INK.saturday, 7: PAPER_INK.red }

/** `weekday` is 1 for Monday. */
export const WeekdayLabel = ({ weekday, ...rest }: PaperTextProps & { weekday: number }) => (
  <Label anchor="center" inkAlign fill={weekdayInks[weekday] ?? PAPER_INK.soft} {...rest}>
    {WEEKDAYS_UPPER[weekday - 1]!}
  </Label>
)
