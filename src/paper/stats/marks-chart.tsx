// How the tasks of the month were marked.
import { rectXYWH } from '../../core/base/rect.ts'
import { taskMarkPath } from '../../core/lettering/hand-shapes.ts'
import { PAPER_INK } from '../../core/page/colours.ts'
import { STATS_PAGE_LAYOUT } from '../../core/stats/layout.ts'
import { MARK } from '../../core/tasks/marks.ts'
import { translate, translateInContext } from '../../core/texts/translate.ts'
import { type ChartProps, Dots, StripedStroke, Written } from './parts.tsx'

/**
 * Shows how many tasks got each of the four marks, as columns with a sign, a number and a name,
 * and below them as shares of one highlighter bar. The order of this list must be that of
 * `markCounts`, because counts are read by position and not by mark. The names are functions, so
 * they are translated while rendering and not once when the module loads. With nothing marked, a
 * line of advice takes the place of the bar.
 */
const columns = [
  { mark: MARK.done, name: () => translateInContext('mark', '완료'), opacity: 0.62 },
  { mark: MARK.partial, name: () => translate('일부'), opacity: 0.36 },
  { mark: MARK.missed, name: () => translate('못함'), opacity: 0.2 },
  { mark: MARK.moved, name: () => translate('미룸'), opacity: 0.1 },
]

const { marksRect } = STATS_PAGE_LAYOUT
/**
 * The rectangle is divided by the length of the list, so an added column narrows the others.
 */
const COLUMN = marksRect.width / columns.length
const bar = rectXYWH(644, 1203, 556, 24)

export function StatsMarksChart({ stats: { markCounts, marked }, colour: { accent } }: ChartProps) {
  // Turns counts into a width on the bar. It divides by `marked`, so it may be called only when
  // that is above 0, as the branch below ensures.
  const shareOf = (counts: readonly number[]) => (counts.reduce((sum, each) => sum + each, 0) / marked) * bar.width
  return (
    <>
      {columns.map(({ mark, name }, at) => {
        // A count of 0 is still written, but with a paler sign and faint ink.
        const count = markCounts[at]!
        const x = marksRect.x + (at + 0.5) * COLUMN
        return (
          <g key={mark}>
            {at > 0 && <Dots d={`M${x - COLUMN / 2} 1046V1180`} />}
            <path
              d={taskMarkPath(mark, rectXYWH(x - 24, 1042, 48, 48))}
              fill="none"
              stroke={accent}
              strokeWidth={5.2}
              strokeLinecap="round"
              strokeLinejoin="round"
              opacity={count ? 1 : 0.25}
            />
            <Written
              x={x}
              y={1130}
              anchor="center"
              size={70}
              room={COLUMN - 12}
              fill={count ? PAPER_INK.text : PAPER_INK.faint}
            >
              {String(count)}
            </Written>
            <Written x={x} y={1174} anchor="center" size={27} room={COLUMN - 12}>
              {name()}
            </Written>
          </g>
        )
      })}
      {marked > 0 ? (
        <StripedStroke rect={bar}>
          {columns.map(({ mark, opacity }, at) => {
            // A part starts after the sum of those before it. With counts 10, 5, 4 and 1 of 20,
            // the second starts 278 into the 556 wide bar and is 139 wide. It stands out 2 units
            // above and below so that the clip, not the part, shapes the edge.
            const part = rectXYWH(
              bar.x + shareOf(markCounts.slice(0, at)),
              bar.y - 2,
              shareOf([markCounts[at]!]),
              bar.height + 4,
            )
            // Without smoothing of the edges, no pale or dark seam shows where two translucent
            // parts meet.
            return <rect key={mark} {...part} fill={accent} opacity={opacity} shapeRendering="crispEdges" />
          })}
        </StripedStroke>
      ) : (
        <Written x={bar.x + bar.width / 2} y={1215} anchor="center" size={25} room={bar.width}>
          {translate('할 일에 ○ △ × → 를 표시하면 세어 드려요')}
        </Written>
      )}
    </>
  )
}
