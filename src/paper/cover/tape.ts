// A strip of tape: its colours and its torn ends.
import { insetRect, type Rect } from '../../core/base/rect.ts'
import { hexWithAlpha, PAPER_INK } from '../../core/page/colours.ts'

/** Its edges are paper too: a subtitle reaches into the lower one, and on a band of the same colour they would vanish. */
export function tapeBackground(accent: string, upright = false): string {
  const edge = hexWithAlpha(accent, 0.1)
  const bands = `linear-gradient(to ${upright ? 'right' : 'bottom'}, ${edge} 12%, transparent 12% 88%, ${edge} 88%)`
  return `${bands}, ${hexWithAlpha(PAPER_INK.paper, 0.86)}`
}

/** The tape of a title reaches beyond its card; `g` is the title's size as a factor. */
export function titleTape(card: Rect, g: number, upright: boolean): Rect {
  const [down, across] = upright ? [-30 * g, 0] : [0, -30 * g]
  return insetRect(card, down, across, down, across)
}

/** Cuts the left and right ends of a strip in a zigzag. */
export function tornEdgeClip(width: number, height: number): string {
  const depth = Math.min(14, 0.02 * width)
  const steps = Array.from({ length: 10 }, (_, step) => [step % 2 ? depth : 0, (height * step) / 9] as const)
  const left = steps.map(([x, y]) => `${x}px ${y}px`)
  const right = steps.toReversed().map(([x, y]) => `${width - x}px ${y}px`)
  return `polygon(${[...left, ...right].join(', ')})`
}
