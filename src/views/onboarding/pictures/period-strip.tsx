// The pages of a planner from its first day on, as a row of paper edges between two flags.
import { clamp01 } from '../../../core/base/numbers.ts'
import { welcomeText as text } from '../../../core/first-run/texts.ts'
import { PAPER_INK as INK, paletteColour } from '../../../core/page/colours.ts'
import type { DayKey } from '../../../core/records/types.ts'
import { dateChipWords } from '../../../ui/controls/dates.tsx'
import { fittedHandStyle, MarkPath, printTextStyle } from '../kit/lettering.tsx'
import { times } from './mini-day.tsx'

/**
 * The mirrored end flag, the captions and the fade are all reckoned from this width, in the units
 * of the svg.
 */
const WIDTH = 444
const FLAG_X = 46

export function PeriodStrip({ start, end, cover }: { start: DayKey; end: DayKey | null; cover: number }) {
  const { accent, tint } = paletteColour(cover)
  // A null end leaves last null, and from here on last alone chooses between the closed and the
  // open strip.
  const [first, last] = [dateChipWords(start), end && dateChipWords(end)]
  // A closed strip keeps room for the second flag, which stands at 444 - 46 = 398; an open one
  // runs to the edge.
  const right = last ? WIDTH - FLAG_X : WIDTH
  // The number of paper edges follows from the room, not from the days between start and end. A
  // closed strip gets ceil(338 / 6.4) = 53 edges, the last at 384.8 and so short of the flag; an
  // open one gets 60.
  const pages = times(Math.ceil((right - 60) / 6.4)).map((at) => 52 + 6.4 * at)
  // The svg is announced as a single image, so this label has to carry the dates that the captions
  // show.
  const said = last ? text('strip.closed', { start: first, end: last }) : text('strip.open', { start: first })
  // What lies outside the period, with its flag. It is drawn a second time as a mirror image for
  // the end, so it must hold no writing, which would come out reversed; the captions are therefore
  // drawn apart from it.
  const bound = (
    <>
      {times(5).map((at) => (
        <rect
          key={at}
          x={4 + 7 * at}
          y={11}
          width={4}
          height={20}
          rx={1}
          fill="none"
          stroke={INK.dot}
          strokeWidth={0.8}
          strokeDasharray={1.5}
        />
      ))}
      <MarkPath mark={3} x={13} y={13} size={16} width={2} />
      <path d={`M${FLAG_X} 2v36h-2V2zm0 0l11 5-11 5z`} fill={accent} />
    </>
  )
  // Without an end the edges fade out: full up to x = 268.6, half at 346.3 and gone from 424 on.
  // The mirroring matrix turns x into 444 - x, which brings the flag from 46 to 398.
  return (
    <svg width={WIDTH} height={78} role="img" aria-label={said} className="ob-strip" dominantBaseline="central">
      {pages.map((x) => (
        <rect
          key={x}
          {...{ x, y: 8, width: 3.6, height: 26, rx: 1, fill: tint, stroke: accent }}
          strokeWidth={0.6}
          strokeOpacity={0.35}
          opacity={last ? 1 : clamp01((WIDTH - 20 - x) / (0.35 * WIDTH))}
        />
      ))}
      {bound}
      <Caption x={FLAG_X - 4} title={first} note={text('strip.before')} ink={INK.red} />
      <g textAnchor="end">
        {last ? (
          <>
            <g transform={`matrix(-1 0 0 1 ${WIDTH} 0)`}>{bound}</g>
            <Caption x={right + 4} title={last} note={text('strip.stops')} ink={INK.red} />
          </>
        ) : (
          <>
            <path d={`M${WIDTH - 16} 16l6 5-6 5`} fill="none" stroke={accent} strokeWidth={1.6} opacity={0.7} />
            <Caption x={WIDTH} title={text('strip.noEnd')} note={text('strip.goesOn')} ink={accent} />
          </>
        )}
      </g>
    </svg>
  )
}

/**
 * The caption sets no anchor of its own. It starts at x on the left, while the group around the
 * right-hand ones makes x the end of the text.
 */
const Caption = ({ x, title, note, ink }: { x: number; title: string; note: string; ink: string }) => (
  <>
    <text x={x} y={50} fill={INK.print} style={printTextStyle(10.5, 600)}>
      {title}
    </text>
    <text x={x} y={68} fill={ink} style={fittedHandStyle(note, 15, 175)}>
      {note}
    </text>
  </>
)
