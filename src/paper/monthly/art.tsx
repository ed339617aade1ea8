// What the parts of the monthly page are drawn with.

import { type ReactNode, type SVGAttributes, useId } from 'react'
import type { Rect } from '../../core/base/rect.ts'
import { handFontSize } from '../../core/lettering/current-font.ts'
import { PAPER_INK } from '../../core/page/colours.ts'
import { PAGE_DESIGN_SIZE } from '../../core/page/sizes.ts'
import { AlignedSvgText, type AlignedSvgTextProps } from '../text/paper-text.tsx'
import { useHand } from '../text/use-hand-font.ts'

export const MONTH_STAR_COLOURS = { paper: '#FFF6D6', star: '#F2B632' } as const

/** A drawing over the whole sheet that lets presses through. */
export function MonthDrawing({ children }: { children: ReactNode }) {
  const { width, height } = PAGE_DESIGN_SIZE.monthly
  return (
    <svg
      aria-hidden
      width={width}
      height={height}
      style={{ position: 'absolute', left: 0, top: 0, overflow: 'visible', pointerEvents: 'none' }}
    >
      {children}
    </svg>
  )
}

/** Printed words of this page are bold unless they say otherwise. */
export const PrintText = (props: AlignedSvgTextProps) => <AlignedSvgText weight={700} {...props} />

interface HandTextProps extends SVGAttributes<SVGTextElement> {
  readonly size: number
}

/** `y` is the baseline. */
export function HandText({ size, fill = PAPER_INK.text, ...rest }: HandTextProps) {
  const hand = useHand()
  return (
    <text
      fontFamily={hand.stack}
      fontSize={handFontSize(size, hand)}
      fill={fill}
      style={{ whiteSpace: 'pre' }}
      {...rest}
    />
  )
}

const NOTCH = 5

/** A strip of striped paper tape with torn ends. */
export function PlanTape({ x, y, width, height, tilt, colour }: Rect & { tilt: number; colour: string }) {
  // A turning page and its picture lie in one document.
  const stripes = `tape${useId()}`
  const end = (edge: number, inwards: number) =>
    [0, 0.5, 1, 2, 2.5, 3, 4, 4.5, 5, 6].map((step) => `${edge + (step % 1 ? inwards : 0)} ${y + (height * step) / 6}`)
  const outline = `M${[...end(x + width, -NOTCH), ...end(x, NOTCH).toReversed()].join('L')}Z`
  return (
    <g transform={`rotate(${tilt} ${x + width / 2} ${y + height / 2})`}>
      <pattern id={stripes} width={14} height={14} patternUnits="userSpaceOnUse" patternTransform="rotate(45)">
        <rect width={6} height={14} fill="#fff" opacity={0.45} />
      </pattern>
      <path d={outline} fill={colour} opacity={0.82} />
      <path d={outline} fill={`url(#${stripes})`} />
    </g>
  )
}
