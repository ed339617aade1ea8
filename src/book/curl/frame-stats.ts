// Numbers about one drawn frame of a turn, by which a change of the curl can be checked without eyes.
import type { Point } from '../../core/base/rect.ts'
import type { CurlFold, CurlFrame } from './page-fold.ts'
import { makePoint, vectorOps } from './vectors.ts'

const FOLD_ZONES = ['front', 'edge', 'under'] as const
export type FoldZone = (typeof FOLD_ZONES)[number]

/** Where a point of the window lies: on the flat page, in the band of the fold, or on the page underneath. */
export function foldZoneOf(
  frame: CurlFrame,
  { axisPoint, normal, radius }: CurlFold,
  point: Point,
  margin = 4,
): FoldZone {
  const beyond = (at: Point) => vectorOps.dot(vectorOps.sub(at, axisPoint), normal)
  const distance = beyond(frame.toPage(point))
  if (radius <= 0 && distance <= 0) return 'front'
  const lifted = Math.max(...[0, frame.W].flatMap((x) => [beyond(makePoint(x, 0)), beyond(makePoint(x, frame.H))]))
  if (distance < -Math.max(0, lifted - Math.PI * radius) - margin) return 'front'
  return distance > radius + margin ? 'under' : 'edge'
}

/** For each zone its pixels, their mean brightness and those that are see-through. The rows run from the top. */
export function curlFrameStats(
  pixels: ArrayLike<number>,
  width: number,
  height: number,
  frame: CurlFrame,
  fold: CurlFold,
): Record<string, number> {
  const sums = {
    front: { all: 0, light: 0, clear: 0 },
    edge: { all: 0, light: 0, clear: 0 },
    under: { all: 0, light: 0, clear: 0 },
  }
  const [across, down] = [frame.view.width / width, frame.view.height / height]
  for (let y = 0, at = 0; y < height; y++)
    for (let x = 0; x < width; x++, at += 4) {
      const sum = sums[foldZoneOf(frame, fold, makePoint((x + 0.5) * across, (y + 0.5) * down))]
      sum.all++
      sum.light += (pixels[at]! + pixels[at + 1]! + pixels[at + 2]!) / 3
      if (pixels[at + 3]! < 255) sum.clear++
    }
  return Object.fromEntries(
    FOLD_ZONES.flatMap((zone) => [
      [`${zone}Pixels`, sums[zone].all],
      [`${zone}Brightness`, Math.round(sums[zone].light / Math.max(1, sums[zone].all))],
      [`${zone}SeeThrough`, sums[zone].clear],
    ]),
  )
}
