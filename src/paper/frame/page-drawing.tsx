// The common ground of what is written onto a page: a drawing over the whole sheet, and handwriting.

import type { CSSProperties, ReactNode } from 'react'
import type { HandFont } from '../../core/lettering/hand-fonts.ts'
import { PAPER_INK } from '../../core/page/colours.ts'
import type { Rect } from '../../core/base/rect.ts'

/** The accent and the tint of a day's colour. */
export interface DayColour {
  readonly accent: string
  readonly tint: string
}

/** A drawing in units of the page that lets presses through. */
export function PageDrawing({ children, style }: { children: ReactNode; style?: CSSProperties }) {
  return (
    <svg
      width={1277}
      height={2000}
      viewBox="0 0 1277 2000"
      style={{ position: 'absolute', left: 0, top: 0, overflow: 'visible', pointerEvents: 'none', ...style }}
    >
      {children}
    </svg>
  )
}

export function rectStyle({ x, y, width, height }: Rect): CSSProperties {
  return { position: 'absolute', left: x, top: y, width, height }
}

/** One line of handwriting at its drawn size. */
export function handStyleOf(hand: HandFont, px: number, colour: string = PAPER_INK.text): CSSProperties {
  return { fontFamily: hand.stack, fontSize: px, lineHeight: `${px}px`, color: colour, whiteSpace: 'pre' }
}
