// The mark on today's timetable that shows the time and glides on as it passes.

import type { CSSProperties } from 'react'
import { daysFrom, isDayKey } from '../../core/calendar/day-key.ts'
import { formatDayKey } from '../../core/calendar/local-dates.ts'
import { DailyPageGeometry as P } from '../../core/daily/layout.ts'
import { PAPER_INK } from '../../core/page/colours.ts'
import type { Rect } from '../../core/base/rect.ts'
import type { DayKey } from '../../core/records/types.ts'
import { standardClock, type TimetableClock } from '../../core/timetable/clock.ts'
import { useNow } from '../../ui/state/now.ts'
import { usePaperView } from '../frame/page-context.ts'

export interface NowLineGeometry {
  /** The displayed hour row. */
  readonly row: number
  /** The band over the row of this hour. */
  readonly tint: Rect
  readonly bar: Rect
  readonly line: Rect
  readonly dot: { readonly cx: number; readonly cy: number; readonly d: number; readonly ring: number }
}

/** Minutes since the hour with which the day's page begins, as clocks show them; null on any other day. */
export function nowLineMinutes(day: DayKey, now: Date, clock: TimetableClock = standardClock): number | null {
  if (!isDayKey(day)) return null
  // Not the time that has passed: on a day when the clocks change, the mark would stand an hour beside the time.
  const hours = 24 * daysFrom(day, formatDayKey(now)) + now.getHours() - clock.startHour
  return hours >= 0 && hours < 24 ? 60 * hours + now.getMinutes() : null
}

/** Where the mark stands. However small the page is shown, its parts keep a size that can be seen. */
export function nowLineGeometry(
  day: DayKey,
  now: Date,
  u: number,
  clock: TimetableClock = standardClock,
): NowLineGeometry | null {
  const minutes = nowLineMinutes(day, now, clock)
  if (minutes === null) return null
  const scale = Math.max(0.01, u)
  const row = Math.floor(minutes / 60)
  const x = P.slotsLeft + (6 * P.cell * (minutes % 60)) / 60
  const y = P.hourY(row)
  const height = P.hourPitch
  const lineWidth = Math.max(1.6 / scale, 4.2)
  return {
    row,
    tint: { x: P.timeLeft, y, width: P.timeRight - P.timeLeft, height },
    bar: { x: P.timeLeft + 2, y: y + 0.19 * height, width: Math.max(2 / scale, 5), height: 0.62 * height },
    line: { x: x - lineWidth / 2, y: y - 3, width: lineWidth, height: height + 6 },
    dot: { cx: x, cy: y - 2, d: Math.max(5 / scale, 13), ring: Math.max(1 / scale, 2.4) },
  }
}

/** The same mark as text of a vector drawing, for pictures of a page. */
export function nowLineMarkup({ tint, bar, line, dot }: NowLineGeometry, colour: string): string {
  const fill = colour.replaceAll(/[^\w#(),.% -]/g, '')
  const number = (value: number) => String(Math.round(value * 1000) / 1000)
  const rect = (r: Rect, round: boolean, opacity = 1) =>
    `<rect x="${number(r.x)}" y="${number(r.y)}" width="${number(r.width)}" height="${number(r.height)}"` +
    (round ? ` rx="${number(Math.min(r.width, r.height) / 2)}"` : '') +
    ` fill="${fill}"${opacity < 1 ? ` fill-opacity="${opacity}"` : ''}/>`
  return (
    rect(tint, false, 0.07) +
    rect(bar, true) +
    rect(line, true) +
    `<circle cx="${number(dot.cx)}" cy="${number(dot.cy)}" r="${number(dot.d / 2)}" fill="${fill}"` +
    ` stroke="${PAPER_INK.paper}" stroke-width="${number(dot.ring)}"/>`
  )
}

const glide = 'transform 0.6s ease-in-out'

export interface NowLineProps {
  readonly day: DayKey
  readonly u: number
  readonly accent: string
  readonly clock?: TimetableClock
}

export function NowLine({ day, u, accent, clock }: NowLineProps) {
  const now = useNow(20_000)
  const mark = nowLineGeometry(day, now, u, clock)
  if (!mark) return null
  const { tint, bar, line, dot } = mark
  const moved = (x: number, y: number): CSSProperties => ({ transform: `translate(${x}px, ${y}px)`, transition: glide })
  return (
    <svg
      data-now-line=""
      width={P.timeRight + 40}
      height={P.gridBottom + 40}
      style={{ position: 'absolute', left: 0, top: 0, overflow: 'visible', pointerEvents: 'none', zIndex: 2 }}
      fill={accent}
    >
      <g style={moved(0, tint.y)}>
        <rect x={tint.x} width={tint.width} height={tint.height} fillOpacity={0.07} />
        <rect
          x={bar.x}
          y={bar.y - tint.y}
          width={bar.width}
          height={bar.height}
          rx={Math.min(bar.width, bar.height) / 2}
        />
        <g style={moved(dot.cx, 0)}>
          <rect x={-line.width / 2} y={-3} width={line.width} height={line.height} rx={line.width / 2} />
          <circle cy={-2} r={dot.d / 2} stroke={PAPER_INK.paper} strokeWidth={dot.ring} />
        </g>
      </g>
    </svg>
  )
}

/** The now line where the view allows one. */
export function GatedNowLine({ shown, ...props }: NowLineProps & { shown: boolean }) {
  const { nowLine } = usePaperView()
  return nowLine && shown ? <NowLine {...props} /> : null
}
