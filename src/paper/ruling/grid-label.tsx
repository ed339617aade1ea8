// The printed words of a page.

import type { GridLabel } from '../../core/daily/layout.ts'
import { FONT_STACKS } from '../../core/lettering/fonts.ts'
import { PAPER_INK } from '../../core/page/colours.ts'
import { PRINT_CAP_HEIGHT, PRINT_WEIGHTS } from '../../core/lettering/print-text.ts'

/** The baseline at which capitals of this size are centred on y. */
export function centredBaseline(y: number, size: number): number {
  return y + (size * PRINT_CAP_HEIGHT) / 2
}

// The bold print face is wider than the room between a label's start and its rule. A little smaller, it needs less squeezing.
const boldSize = 0.955
const boldTracking = 0.5

interface GridLabelTextProps {
  readonly spec: GridLabel
  readonly ruleY: number
  /** Where the label must end, because something stands right behind it. */
  readonly end?: number | undefined
}

/** A label that sits on the rule at `ruleY`. */
export function GridLabelText({ spec, ruleY, end }: GridLabelTextProps) {
  const bold = spec.weight === 'demiBold'
  return (
    <text
      x={spec.x}
      y={centredBaseline(ruleY + spec.dy, spec.size)}
      fontFamily={FONT_STACKS.print}
      fontWeight={PRINT_WEIGHTS[spec.weight]}
      fontSize={bold ? spec.size * boldSize : spec.size}
      letterSpacing={bold ? spec.tracking * boldTracking : spec.tracking}
      fill={PAPER_INK.print}
      textLength={end && end - spec.x}
    >
      {spec.text}
    </text>
  )
}
