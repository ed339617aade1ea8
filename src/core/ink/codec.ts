// Strokes as the text that a group stores. Other devices read it: the bytes must stay exactly as they are.
//
//   version, then for each stroke: flags, red, green, blue, width, count, and each point as its step from the one before.
import { hex } from '../base/digest.ts'
import { remembered } from '../base/produce.ts'
import {
  base64UrlDecode,
  base64UrlEncode,
  base64UrlLength,
  ByteReader,
  pushVarint,
  zigzagDecode,
  zigzagEncode,
} from './bytes.ts'
import { InkLimits } from './limits.ts'

/** The pressure runs from 0 to 255. */
export type InkPoint = readonly [x: number, y: number, pressure?: number]

export interface InkStroke {
  readonly tool: 'pen' | 'marker'
  /** Six digits in upper case. */
  readonly color: string
  /** Like the points in quarter units, which count from the origin of the group. */
  readonly w: number
  readonly points: readonly InkPoint[]
}

const MARKER = 1
const PRESSURE = 4

export const hasPressure = (points: readonly InkPoint[]): boolean => points.every((point) => point[2] !== undefined)

export function encodeStrokes(strokes: readonly InkStroke[]): string {
  return base64UrlEncode([InkLimits.version, ...strokes.flatMap((stroke) => bytesOf(stroke))])
}

/** The length of `encodeStrokes`, without putting the text together. */
export function encodedLength(strokes: readonly InkStroke[]): number {
  return base64UrlLength(strokes.reduce((sum, stroke) => sum + bytesOf(stroke).length, 1))
}

/** Never fails: null for anything damaged, "newer" for what a later version wrote. */
export function decodeStrokes(text: unknown): InkStroke[] | 'newer' | null {
  const bytes = typeof text === 'string' && text.length <= InkLimits.decodeMaxChars ? base64UrlDecode(text) : null
  if (!bytes) return null
  const reader = new ByteReader(bytes)
  const version = reader.byte()
  if (version !== InkLimits.version) return version > InkLimits.version ? 'newer' : null
  const strokes: InkStroke[] = []
  while (!reader.done) {
    const stroke = readStroke(reader)
    if (!stroke || strokes.push(stroke) > InkLimits.maxStrokesPerGroup) return null
  }
  return strokes
}

const bytesOf = remembered(({ tool, color, w, points }: InkStroke): readonly number[] => {
  const pressed = hasPressure(points)
  const bytes = [(tool === 'marker' ? MARKER : 0) + (pressed ? PRESSURE : 0)]
  for (const at of [0, 2, 4]) bytes.push(Number.parseInt(color.slice(at, at + 2), 16) || 0)
  pushVarint(bytes, w)
  pushVarint(bytes, points.length)
  let before: InkPoint | undefined
  for (const point of points) {
    pushVarint(bytes, zigzagEncode(point[0] - (before?.[0] ?? 0)))
    pushVarint(bytes, zigzagEncode(point[1] - (before?.[1] ?? 0)))
    if (pressed && before) pushVarint(bytes, zigzagEncode(point[2]! - before[2]!))
    else if (pressed) bytes.push(point[2]!)
    before = point
  }
  return bytes
})

const within = (value: number, least: number, most: number) => value >= least && value <= most

function readStroke(reader: ByteReader): InkStroke | null {
  const { maxCoord, maxPointsPerStroke, maxWidth } = InkLimits
  const flags = reader.varint()
  const color = hex(Uint8Array.of(reader.byte(), reader.byte(), reader.byte())).toUpperCase()
  const w = reader.varint()
  const count = reader.varint()
  if (![0, MARKER, PRESSURE, MARKER + PRESSURE].includes(flags)) return null
  if (!within(w, 1, maxWidth) || !within(count, 1, maxPointsPerStroke)) return null
  const pressed = flags >= PRESSURE
  const points: InkPoint[] = []
  let [x, y, pressure] = [0, 0, 0]
  while (points.length < count) {
    x += zigzagDecode(reader.varint())
    y += zigzagDecode(reader.varint())
    if (pressed) pressure += points.length ? zigzagDecode(reader.varint()) : reader.byte()
    if (!within(x, -maxCoord, maxCoord) || !within(y, -maxCoord, maxCoord) || !within(pressure, 0, 255)) return null
    points.push(pressed ? [x, y, pressure] : [x, y])
  }
  return { tool: flags % PRESSURE === MARKER ? 'marker' : 'pen', color, w, points }
}
