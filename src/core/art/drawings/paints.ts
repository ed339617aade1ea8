// The pens and colours that all drawings share, so that they look like one hand's work.
import type { PackPath } from '../pack.ts'
import { moved, type Place, type Point, shrunk } from './shapes.ts'

export const OUTLINE = '5B4A42'
export const OUTLINE_WIDTH = 5

/** Each pastel with the tone of its shaded side. */
export const tones = {
  cream: ['FFFAF0', 'F3E7D3'],
  butter: ['FFE28A', 'F7C95C'],
  peach: ['FFC9A3', 'F7AE80'],
  rose: ['FFD0D9', 'F7B2C1'],
  coral: ['F58C82', 'E6716B'],
  mint: ['B5E6D2', '92D3BB'],
  leaf: ['A8D58A', '8BC070'],
  sky: ['C9E5F9', 'A7CFF0'],
  denim: ['86A8E4', '6D8FD3'],
  lilac: ['D9CCF5', 'C0AEE9'],
} as const satisfies Record<string, Tone>

export type Tone = readonly [light: string, shade: string]

/** `outer` marks what the die-cut has to go around. */
type Layer = PackPath & { readonly outer?: true }
export type Art = Layer | readonly Art[]

/** Filled and outlined. */
export function solid(d: string, fill: string, w = OUTLINE_WIDTH): Art {
  return { d, fill, stroke: OUTLINE, w, outer: true }
}

export function flat(d: string, fill: string, a?: number): Art {
  return { d, fill, ...(a !== undefined && { a }) }
}

export function line(d: string, w = OUTLINE_WIDTH, stroke = OUTLINE, a?: number): Art {
  return { d, stroke, w, ...(a !== undefined && { a }) }
}

/** The gleam of light on something round. */
export function shine(d: string, w = 6, a = 0.8): Art {
  return line(d, w, 'FFFFFF', a)
}

/**
 * A round body, lit from the point `light` near its edge, which leaves a sickle of shade on the far side.
 * `marks` go under the outline, so that they may end anywhere beneath it.
 */
export function body(d: string, [fill, shade]: Tone, light: Point, marks: Art = [], w = OUTLINE_WIDTH): Art {
  return [flat(d, shade), flat(shrunk(d, 0.91, light), fill), marks, { d, stroke: OUTLINE, w, outer: true }]
}

/** A thick outlined stroke: an arm, a stalk, a digit. `w` is the width of its colour. */
export function tube(d: string, fill: string, w: number, edge = OUTLINE_WIDTH): Art {
  return [{ d, stroke: OUTLINE, w: w + 2 * edge, outer: true }, line(d, w, fill)]
}

/** Something without an outline that stands beside the figure, and still on the sticker. */
export function loose(art: Art): Art {
  return layersOf(art).map((layer) => ({ ...layer, outer: true }))
}

/** A filled shape with its corners softened, for sparkles and confetti. */
export function soft(d: string, fill: string, w = 3): Art {
  return { d, fill, stroke: fill, w, outer: true }
}

export function placed(place: Place, ...art: Art[]): Art {
  return layersOf(art).map((layer) => ({
    ...layer,
    d: moved(layer.d, place),
    ...(layer.w !== undefined && { w: layer.w * (place.scale ?? 1) }),
  }))
}

export function behindPaper(...art: Art[]): Art {
  return layersOf(art).map((layer) => ({ ...layer, z: 'back' }))
}

export function drawing(...art: Art[]): PackPath[] {
  return layersOf(art)
}

export function layersOf(art: Art): Layer[] {
  return 'd' in art ? [art] : art.flatMap(layersOf)
}
