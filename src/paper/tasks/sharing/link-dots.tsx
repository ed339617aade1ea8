// A dot in the colour of each other planner that holds the task.
import { FONT_STACKS } from '../../../core/lettering/fonts.ts'
import { paletteColour, PAPER_INK } from '../../../core/page/colours.ts'
import type { Rect } from '../../../core/base/rect.ts'
import type { DayKey } from '../../../core/records/types.ts'
import { alsoInText, othersOf, sharedKey } from '../../../core/tasks/shared.ts'
import { rectStyle } from '../../frame/page-drawing.tsx'
import { useSharedOthers } from './running.ts'

/**
 * Further planners are summed up as a number, such as +2 for five.
 */
const MOST_DOTS = 3

/**
 * Gaps are 0.35 of a dot, and the number takes 0.95 more. With a dot of 4, two planners need 8 +
 * 1.4 = 9.4, and five need 12 + 2.8 + 5.2 = 20. Without planners the height is 0, as the gap term
 * would be negative.
 */
function linkDotsHeight(dot: number, count: number): number {
  const shown = Math.min(count, MOST_DOTS)
  const gap = 0.35 * dot
  const more = count > shown ? gap + 0.95 * dot : 0
  return count ? shown * dot + (shown - 1) * gap + more : 0
}

/** Left of the mark box, in the middle of its height. */
function linkDotsBox(box: Rect, dot: number, count: number): Rect {
  // The box is two dots wide with the dots centred in it, so their right edge ends 0.45 of a dot
  // before the mark box.
  const height = linkDotsHeight(dot, count)
  return { x: box.x - 1.95 * dot, y: box.y + box.height / 2 - height / 2, width: count ? 2 * dot : 0, height }
}

/** Where the bell of a reminder stands in a row: in its middle, or above the dots when other planners hold the task. */
export function useBellPlace(day: DayKey, id: string, place: { pitch: number; dot: number; size: number }) {
  const { pitch, dot, size } = place
  const others = useSharedOthers((shared) => othersOf(shared, day, id).length)
  if (!others) return { size, top: (pitch - size) / 2 }
  // The space above the dots, less a quarter dot. With a pitch of 24, a dot of 4 and one planner
  // it is 10 - 1 = 9: a bell of 12 shrinks to 9 at the top edge, one of 8 keeps its size and
  // starts at 1.
  const room = (pitch - linkDotsHeight(dot, others)) / 2 - dot / 4
  const small = Math.min(size, room)
  return { size: small, top: room - small }
}

interface TaskLinkDotsProps {
  readonly day: DayKey
  readonly id: string
  readonly box: Rect
  readonly dot: number
}

export function TaskLinkDots({ day, id, box, dot }: TaskLinkDotsProps) {
  const covers = useSharedOthers((shared) => othersOf(shared, day, id))
  const names = useSharedOthers((shared) => shared.names[sharedKey(day, id)])
  // Comes after both hooks, which must run on every render.
  if (!covers.length) return null
  // The circles below step by 1.35 dots, a dot and its gap, which must match the sums in
  // `linkDotsHeight`.
  const place = linkDotsBox(box, dot, covers.length)
  // Zero or negative up to three planners, and then no number is drawn.
  const more = covers.length - MOST_DOTS
  return (
    <svg
      width={place.width}
      height={place.height}
      role="img"
      aria-label={alsoInText(names ?? [])}
      data-link-dots={covers.length}
      style={{ ...rectStyle(place), overflow: 'visible', pointerEvents: 'none' }}
    >
      {covers.slice(0, MOST_DOTS).map((cover, at) => (
        <circle key={at} cx={dot} cy={at * 1.35 * dot + dot / 2} r={dot / 2} fill={paletteColour(cover).accent} />
      ))}
      {more > 0 && (
        <text
          x={dot}
          y={place.height - 0.1 * dot}
          textAnchor="middle"
          fontFamily={FONT_STACKS.print}
          fontSize={0.95 * dot}
          fontWeight={600}
          fill={PAPER_INK.faint}
        >
          +{more}
        </text>
      )}
    </svg>
  )
}
