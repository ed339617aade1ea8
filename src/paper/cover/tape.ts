// A strip of washi tape: its print, the paper that lets through a little of what lies below, and the ends that a dispenser cut.
import { insetRect, type Rect } from '../../core/base/rect.ts'
import { hexWithAlpha, PAPER_INK } from '../../core/page/colours.ts'

interface Print {
  readonly width: number
  readonly height: number
  readonly marks: string
}

const LEAF = 'c-6 -5 -6 -15 0 -21c6 6 6 16 0 21z'
const sprig = (x: number, y: number, turn: number) =>
  `<g transform="translate(${x} ${y})rotate(${turn})"><path d="M0 22Q3 0 0 -20" fill="none" stroke-width="1.8" stroke-linecap="round"/>` +
  [
    [0, -18, 0],
    [1, -5, 48],
    [1, -5, -48],
    [2, 9, 52],
    [2, 9, -52],
  ]
    .map(([dx, dy, lean]) => `<path transform="translate(${dx} ${dy})rotate(${lean})" stroke="none" d="M0 0${LEAF}"/>`)
    .join('') +
  '</g>'

const prints = {
  leaves: { width: 128, height: 132, marks: sprig(32, 42, 24) + sprig(96, 108, -28) },
  dots: { width: 30, height: 30, marks: '<circle cx="7.5" cy="7.5" r="3.3"/><circle cx="22.5" cy="22.5" r="3.3"/>' },
  stripes: { width: 18, height: 18, marks: '<path stroke="none" d="M0 0H8L-10 18H-18zM18 0H26L8 18H0z"/>' },
} satisfies Record<string, Print>

export type TapePrint = keyof typeof prints

export interface Tape {
  readonly print: TapePrint
  readonly colour: string
  /** The size of its print as a factor. */
  readonly unit: number
}

/** What lies on each other in a strip, from the bottom up, and the tile of its print on top. */
export function tapeLook({ print, colour, unit }: Tape) {
  const { width, height, marks } = prints[print]
  const size = { width: width * unit, height: height * unit }
  const ink = `fill='${colour}' stroke='${colour}'`.replaceAll('#', '%23')
  const box = `width='${size.width}' height='${size.height}' viewBox='0 0 ${width} ${height}'`
  const url = `data:image/svg+xml,<svg xmlns='http://www.w3.org/2000/svg' ${box}><g opacity='0.34' ${ink}>${marks.replaceAll('"', "'")}</g></svg>`
  return { url, size, colours: [hexWithAlpha(PAPER_INK.paper, 0.9), hexWithAlpha(colour, 0.14)] as const }
}

/** How much paper lies over the print along a strip: it is strong at the ends alone, for words stand on the rest. */
export const CALM_STOPS = [0.03, 0.24, 0.76, 0.97].map(
  (offset, at) => [offset, hexWithAlpha(PAPER_INK.paper, at % 3 ? 0.68 : 0)] as const,
)

/** Its long sides are pressed down. */
export function tapeBackground(tape: Tape, upright = false): string {
  const { url, size, colours } = tapeLook(tape)
  const [paper, tint] = colours
  const [along, across] = upright ? ['bottom', 'right'] : ['right', 'bottom']
  const side = hexWithAlpha(tape.colour, 0.3)
  const stops = CALM_STOPS.map(([offset, colour]) => `${colour} ${100 * offset}%`)
  const sides = `linear-gradient(to ${across}, ${side} 1.5px, transparent 1.5px calc(100% - 1.5px), ${side} 0)`
  const middle = `linear-gradient(to ${along}, ${stops.join(', ')})`
  return `${sides}, ${middle}, url("${url}") 0 0 / ${size.width}px ${size.height}px, linear-gradient(${tint}, ${tint}), ${paper}`
}

/** Across the corners of a photo. */
export const photoTape = (width: number): Tape => ({ print: 'stripes', colour: PAPER_INK.paper, unit: width / 130 })
export const PHOTO_TAPE = 'rgba(240, 214, 160, 0.86)'

/** In print nothing shines through. */
export function photoTapeBackground(width: number, printing: boolean): string {
  const { url, size } = tapeLook(photoTape(width))
  const paper = printing ? '#F0D9A8' : 'linear-gradient(rgba(243, 219, 168, 0.86), rgba(236, 205, 150, 0.8))'
  return `url("${url}") 0 0 / ${size.width}px ${size.height}px, ${paper}`
}

export const titleTapeLook = (colour: string, g: number): Tape => ({ print: 'leaves', colour, unit: g })
export const textTape = (colour: string, fs: number): Tape => ({ print: 'dots', colour, unit: fs / 80 })

/** The tape of a title reaches beyond its card; `g` is the title's size as a factor. */
export function titleTape(card: Rect, g: number, upright: boolean): Rect {
  const [down, across] = upright ? [-30 * g, 0] : [0, -30 * g]
  return insetRect(card, down, across, down, across)
}

const TOOTH = 13

/** Cuts the short teeth of a dispenser into both ends of a strip. */
export function tornEdgeClip(width: number, height: number, upright = false): string {
  const [length, wide] = upright ? [height, width] : [width, height]
  const depth = Math.min(0.5 * TOOTH, 0.03 * length)
  const steps = 2 * Math.max(2, Math.round(wide / TOOTH))
  const cut = Array.from({ length: steps + 1 }, (_, step) => [step % 2 ? 0 : depth, (wide * step) / steps] as const)
  const ends = [...cut, ...cut.toReversed().map(([along, aside]) => [length - along, aside] as const)]
  return `polygon(${ends.map(([along, aside]) => (upright ? `${aside}px ${along}px` : `${along}px ${aside}px`)).join(', ')})`
}
