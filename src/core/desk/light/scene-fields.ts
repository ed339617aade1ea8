// The light of a scene that brings it as pictures: a fine field round the book, a coarse one beyond.
import { clamp, clamp01 } from '../../base/numbers.ts'
import type { Pixels } from '../steps.ts'
import type { DeskTime } from '../themes.ts'
import { BLACK, eachChannel, GAMMA, type Rgb } from './colour.ts'

export interface FieldBounds {
  readonly x0: number
  readonly y0: number
  readonly x1: number
  readonly y1: number
}

/**
 * The finer field comes first, because `sampleSceneLight` takes the first one that covers a point.
 */
export const FIELD_PARTS = ['near', 'far'] as const
type FieldPart = (typeof FIELD_PARTS)[number]

export interface SceneMeta extends Readonly<Record<FieldPart, FieldBounds>> {
  /** The light that a byte of 255 stands for. */
  readonly tmax: Readonly<Record<DeskTime, number>>
}

export interface LightField {
  readonly bounds: FieldBounds
  readonly pixels: Pixels
  readonly tmax: number
}

export function readSceneMeta(json: unknown): SceneMeta {
  const meta = json as Partial<SceneMeta> | null
  // A missing part becomes 0, and swapped bounds give a negative span. Both fail the test for
  // values above 0, so `sampleSceneLight` never divides by an empty span.
  const spans = FIELD_PARTS.map((part) => meta?.[part]).flatMap((it) => (it ? [it.x1 - it.x0, it.y1 - it.y0] : 0))
  if (![meta?.tmax?.day, meta?.tmax?.evening, ...spans].every((value) => Number.isFinite(value) && value! > 0))
    throw new Error("a scene's meta.json is damaged")
  return meta as SceneMeta
}

/**
 * Decoded once for each possible byte, which spares a power for every channel of every sample.
 */
const SRGB_DECODE_TABLE = Float32Array.from({ length: 256 }, (_, byte) => (byte / 255) ** GAMMA)

/** From the first of the fields that covers the point. */
export function sampleSceneLight(fields: readonly LightField[], x: number, y: number): Rgb {
  const field = fields.find(({ bounds }) => x >= bounds.x0 && x <= bounds.x1 && y >= bounds.y0 && y <= bounds.y1)
  if (!field) return BLACK
  const { bounds, pixels, tmax } = field
  const { width, height, data } = pixels
  // The half puts sample positions at pixel centres. With bounds from 0 to 10 and 10 pixels, x = 3
  // gives 2.5, an even mix of columns 2 and 3.
  const u = ((x - bounds.x0) / (bounds.x1 - bounds.x0)) * width - 0.5
  const v = ((y - bounds.y0) / (bounds.y1 - bounds.y0)) * height - 0.5
  // Stops one short of the last column so that a right neighbour exists, which needs at least two
  // pixels each way. Within half a pixel of the border the clamped shares repeat the edge.
  const column = clamp(Math.floor(u), 0, width - 2)
  const row = clamp(Math.floor(v), 0, height - 2)
  const across = clamp01(u - column)
  const down = clamp01(v - row)
  // Bytes are decoded before they are mixed, so the blend is one of light and not of encoded
  // values.
  const line = (at: number) => SRGB_DECODE_TABLE[data[at]!]! * (1 - across) + SRGB_DECODE_TABLE[data[at + 4]!]! * across
  const first = 4 * (row * width + column)
  return eachChannel((c) => tmax * (line(first + c) * (1 - down) + line(first + 4 * width + c) * down))
}
