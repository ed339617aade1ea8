/*
 * Checks on real canvas pixels that the rings do not drift away from their holes along a page.
 * `distanceFromHole` reads a drawn strip back and gives the offset of its ink from one hole, and
 * the test compares that offset at the first and the last hole. It does so for several pixel
 * ratios and page widths, and gathers the failures in `torn`, so that one run names every bad
 * pair.
 */
import { flushSync } from 'react-dom'
import { createRoot } from 'react-dom/client'
import { expect, test, vi } from 'vitest'
import { RING_HOLES, ringSideOf, ringStripRect } from '../../core/page/rings.ts'
import { PAGE_DESIGN_SIZE } from '../../core/page/sizes.ts'
import type { PageKind } from '../../core/records/types.ts'
import { BindingRings } from './rings.tsx'

/** How far the wires lie from the middle of their hole along the binding, in screen pixels. */
function distanceFromHole(canvas: HTMLCanvasElement, kind: PageKind, u: number, at: 0 | -1): number {
  const { x, y, width, height } = RING_HOLES.holes(kind).at(at)!
  const surface = canvas.getContext('2d')!
  const isLeft = ringSideOf(kind) === 'left'
  // As it is shown: the browser stretches the canvas to its size in the page.
  const shown = canvas.getBoundingClientRect()
  // Screen pixels for each canvas pixel along the binding: a canvas 800 pixels high shown at 400
  // gives 0.5.
  const perPixel = isLeft ? shown.height / canvas.height : shown.width / canvas.width
  const { data } = surface.getImageData(0, 0, canvas.width, canvas.height)
  const hole = (isLeft ? y + height / 2 : x + width / 2) * u
  let [sum, weight] = [0, 0]
  for (let row = 0; row < canvas.height; row++)
    for (let column = 0; column < canvas.width; column++) {
      // The half moves from the edge of a pixel to its middle. Without it every place would be
      // half a canvas pixel too small.
      const place = ((isLeft ? row : column) + 0.5) * perPixel
      // Four bytes for each pixel, row by row; the fourth is the alpha, used here as the weight of
      // the ink.
      const alpha = data[4 * (row * canvas.width + column) + 3]!
      // Ink more than 20 page units from the hole along the binding is left out, so that the other
      // rings do not pull the average.
      if (Math.abs(place - hole) > 20 * u) continue
      sum += place * alpha
      weight += alpha
    }
  return sum / weight - hole
}

const kinds = ['daily', 'weekly', 'monthly'] as const
test.each(kinds)('on every display the last ring of a %s page lies in its hole as the first does', (kind) => {
  const root = createRoot(document.body.appendChild(document.createElement('div')))
  const page = PAGE_DESIGN_SIZE[kind]
  const torn: string[] = []
  for (const ratio of [1, 1.25, 1.5, 1.75, 2])
    for (const width of [421, 500, 617, 758]) {
      vi.stubGlobal('devicePixelRatio', ratio)
      const u = width / page.width
      // The page lies at (100, 100) and the strip begins before it on one axis. `outside` is that
      // overhang: a strip at x = 90 and y = 100 gives 10.
      const strip = ringStripRect({ x: 100, y: 100, width, height: page.height * u }, kind)
      const outside = Math.max(100 - strip.x, 100 - strip.y)
      flushSync(() =>
        root.render(
          <BindingRings
            key={`${ratio} ${width}`}
            {...{ kind, u, outside }}
            width={strip.width}
            height={strip.height}
          />,
        ),
      )
      const canvas = document.querySelector('canvas')!
      const [first, last] = ([0, -1] as const).map((at) => distanceFromHole(canvas, kind, u, at))
      // Written as a negation so that NaN fails too: a strip without ink near a hole gives 0 / 0,
      // and every comparison with NaN is false.
      if (!(Math.abs(first! - last!) < 1)) torn.push(`${ratio} ${width}: ${first} ${last}`)
    }
  vi.unstubAllGlobals()
  root.unmount()
  expect(torn).toEqual([])
})
