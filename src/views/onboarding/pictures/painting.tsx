// The picture of the lesson on the timetable: cells are painted, and the total counts along.
import { rectXYWH } from '../../../core/base/rect.ts'
import { lessonText } from '../../../core/first-run/lesson-texts.ts'
import { paintedCells, strokesAt } from '../../../core/first-run/loops.ts'
import { PAPER_INK as INK } from '../../../core/page/colours.ts'
import { PaperGrain } from '../../../paper/frame/paper-sheet.tsx'
import { KitIcon } from '../../../ui/icons/icon.tsx'
import { useAnimationClock } from '../kit/clock.ts'
import { handTextStyle, penInk, printTextStyle, SectionLabel } from '../kit/lettering.tsx'
import { HighlighterPen } from '../kit/things.tsx'
import { DottedRule, Stamp, times } from './mini-day.tsx'

/**
 * One hour for each of the six rows, from top to bottom. The values double as React keys in
 * Timetable, so an hour may not occur twice.
 */
const HOURS = [9, 10, 11, 12, 1, 2]
/**
 * These sizes tie the strokes to the printed grid: 20 for the axis plus six cells of 136 / 6 gives
 * the 156 of the svg's width, and six rows of 32 give its height of 192. A change to one of them
 * needs the svg size and the fixed path lengths changed as well.
 */
const [AXIS, ROW, CELL] = [20, 32, 136 / 6]

export function HighlighterPicture({ active }: { active: boolean }) {
  // The value taken from the clock decides the strokes, the total and the pen in hand, so the
  // three cannot drift apart.
  const painted = paintedCells(useAnimationClock(active, 6.2))
  const strokes = strokesAt(painted)
  // Only whole cells count towards the total. The small addend keeps a sum such as 2.9999999999
  // from being floored to 2. Six cells make an hour and each one ten minutes, so 8 cells stamp 1
  // and 20.
  const cells = Math.floor(painted + 1e-9)
  // The last stroke is taken as the one being drawn. With no stroke yet, pen 0 is marked.
  const inHand = strokes.at(-1)?.pen ?? 0
  // The strokes come before Timetable in the svg, so that its lines and writing lie on top of the
  // colour. A stroke is 2 narrower than its cells, which leaves a gap of 1 at both ends; a stroke
  // barely begun would get a negative width from that, hence the floor at 0.
  return (
    <div className="ob-picture" aria-hidden>
      <div className="ob-scrap" style={{ left: 6, top: 14, width: 184, padding: 14, rotate: '1.5deg' }}>
        <PaperGrain opacity={0.45} />
        <SectionLabel text="TOTAL TIME" />
        <svg width={156} height={58} opacity={cells ? 1 : 0.15}>
          <Stamp x={78} y={40} size={34} hours={String(Math.floor(cells / 6))} minutes={`${cells % 6}0`} />
        </svg>
        <SectionLabel text="TIMETABLE" />
        <svg width={156} height={192} style={{ marginTop: 2 }}>
          {strokes.map(({ row, first, pen, cells: covered, filling }) => (
            <g key={`${row} ${first}`} transform={`translate(${AXIS + first * CELL} ${row * ROW})`}>
              <rect
                {...rectXYWH(1, 5.12, Math.max(0, covered * CELL - 2), 21.76)}
                rx={2.5}
                fill={penInk(pen)}
                opacity={0.86}
              />
              {filling && (
                <rect {...rectXYWH(covered * CELL - 3, 2.56, 6, 26.88)} rx={2} fill={INK.print} opacity={0.75} />
              )}
            </g>
          ))}
          <Timetable />
        </svg>
      </div>
      <div className="ob-palette">
        {times(3).map((pen) => (
          <span key={pen} data-in-hand={pen === inHand || undefined} style={{ color: penInk(pen) }}>
            <HighlighterPen pen={pen} style={{ zoom: 0.62 }} />
          </span>
        ))}
        <hr />
        <b>
          <KitIcon name="pencilLine" />
        </b>
        <b>
          <KitIcon name="forkKnife" />
        </b>
      </div>
    </div>
  )
}

/**
 * The group centres its text on y, which is why rows are addressed by halves: 3.5 is the middle of
 * the fourth row, at 12 o'clock, and 5.5 that of the sixth. The circle at 31.3 sits in the middle
 * of the first cell, 20 + 22.67 / 2.
 */
const Timetable = () => (
  <g dominantBaseline="central">
    <path
      d={times(6)
        .map((row) => `M0 ${(row + 1) * ROW}H156`)
        .join('')}
      stroke={INK.rule}
      strokeWidth={0.8}
    />
    <path d={`M${AXIS} 0v192`} stroke={INK.print} strokeWidth={0.9} />
    <DottedRule
      d={times(5)
        .map((at) => `M${AXIS + (at + 1) * CELL} 2v190`)
        .join('')}
      dot={1.1}
      gap={4}
    />
    {HOURS.map((hour, row) => (
      <text
        key={hour}
        x={10}
        y={(row + 0.5) * ROW}
        textAnchor="middle"
        fill={INK.print}
        style={printTextStyle(9.5, 700)}
      >
        {hour}
      </text>
    ))}
    <g transform={`translate(0 ${3.5 * ROW})`} color={INK.red} stroke={INK.red} strokeWidth={1.3} strokeLinecap="round">
      <path d="M41.3 0h66.4m-5-4 5 4-5 4" fill="none" strokeLinejoin="round" />
      <circle cx={31.3} r={9} fill={INK.paper} />
      <g transform="translate(25.8 -5.5)">
        <KitIcon name="forkKnife" size={11} />
      </g>
    </g>
    <text x={AXIS + 6} y={5.5 * ROW} fill={INK.text} style={handTextStyle(17)}>
      {lessonText('walk')}
    </text>
  </g>
)
