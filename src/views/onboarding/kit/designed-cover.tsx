// A planner's own cover as the welcome shows it, on its rings.
import { rectMidY } from '../../../core/base/rect.ts'
import type { CoverBook } from '../../../core/cover/model.ts'
import { ringHolesFor } from '../../../core/page/rings.ts'
import { PAGE_DESIGN_SIZE } from '../../../core/page/sizes.ts'
import type { BookEntry } from '../../../core/records/types.ts'
import { plannerPeriodLabel } from '../../../core/texts/planner-period.ts'
import { CoverMiniature } from '../../../paper/cover/face/still-cover.tsx'
import { coverYearsText } from '../../../paper/front/period-text.ts'
import { Rings } from './things.tsx'

/**
 * Draws a planner's own cover as a tilted miniature with wire rings over it. One width drives both
 * parts: the miniature takes it directly, while the ring positions come from the daily page's
 * design size and are scaled to match.
 */
export interface DesignedCoverProps {
  readonly book: BookEntry & CoverBook
  readonly width: number
  readonly tilt: number
}

export function DesignedCover({ book, width, tilt }: DesignedCoverProps) {
  // Holes are placed on a daily page at design size, so at half that width a hole centred at 100
  // gets its ring at 50.
  const scale = width / PAGE_DESIGN_SIZE.daily.width
  return (
    <div className="ob-designed" style={{ rotate: `${tilt}deg` }}>
      <CoverMiniature book={book} width={width} years={coverYearsText(book)} period={plannerPeriodLabel(book)} grain />
      <Rings ys={ringHolesFor('daily', 'recto').map((hole) => scale * rectMidY(hole))} />
    </div>
  )
}
