// The saying of the day in a partner's planner, with its source in smaller writing below it.

import { handFontSize } from '../../core/lettering/current-font.ts'
import { handStyleOf } from '../frame/page-drawing.tsx'
import { useHand } from '../text/use-hand-font.ts'
import { useHandMeasure } from '../text/use-hand-measure.ts'
import { COMMENT_FIT } from './comment-fit.ts'

/**
 * Sets two centred lines in the hand font, the second smaller and paler, and shrinks each on its
 * own to the width of the comment box less 12 units.
 */
const width = COMMENT_FIT.box.width - 12
const looks = [
  { size: COMMENT_FIT.size, opacity: 1 },
  { size: 0.78 * COMMENT_FIT.size, opacity: 0.7 },
]

export function ProverbLines({ lines }: { lines: readonly [string, string] }) {
  const hand = useHand()
  const { widthOf } = useHandMeasure()
  return (
    <div data-proverb="" style={{ display: 'grid', justifyItems: 'center', gap: 6, pointerEvents: 'none' }}>
      {looks.map(({ size, opacity }, at) => {
        // A line measuring 750 in a width of 600 is set at 0.8 of its size. Short lines are not
        // enlarged, and there is no lower limit.
        const px = handFontSize(size * Math.min(1, width / widthOf(lines[at]!, size)), hand)
        return (
          <div key={at} style={{ ...handStyleOf(hand, px), lineHeight: 1.12, opacity }}>
            {lines[at]}
          </div>
        )
      })}
    </div>
  )
}
