// The printed words of a page.

import type { GridLabel } from '../../core/page/daily.ts'
import { FONT_STACKS } from '../../core/page/fonts.ts'
import { PAPER_INK } from '../../core/page/ink.ts'
import { PRINT_CAP_HEIGHT, PRINT_WEIGHTS } from '../../core/page/print-text.ts'

/** The baseline at which capitals of this size are centred on y. */
export function centredBaseline(y: number, size: number): number {
  return y + (size * PRINT_CAP_HEIGHT) / 2
}

/** A label that sits on the rule at `ruleY`. */
export function GridLabelText({ spec, ruleY }: { spec: GridLabel; ruleY: number }) {
  return (
    <text
      x={spec.x}
      y={centredBaseline(ruleY + spec.dy, spec.size)}
      fontFamily={FONT_STACKS.print}
      fontWeight={PRINT_WEIGHTS[spec.weight]}
      fontSize={spec.size}
      letterSpacing={spec.tracking}
      fill={PAPER_INK.print}
    >
      {spec.text}
    </text>
  )
}
