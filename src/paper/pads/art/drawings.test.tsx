// The drawings are judged by the pixels that they leave.
import { flushSync } from 'react-dom'
import { createRoot } from 'react-dom/client'
import { expect, test } from 'vitest'
import { basePadList, baseStickerList } from '../../../core/art/base-pack.ts'
import { packRefOf } from '../../../core/art/lookup.ts'
import { type ArtOp, packShapePaths } from '../../../core/art/ops.ts'
import { partnerPackItems } from '../../../core/art/partner-pack.ts'
import { rectPath } from '../../../core/art/path.ts'
import { stickerArtOps } from '../../../core/art/sticker-art.ts'
import { useDrawnArt } from './pack-look-svg.tsx'
import { paintArtOps } from './painter.ts'

/** Which pixels of the box are painted, row by row. */
function painted(ops: readonly ArtOp[], left: number, top: number, width: number, height: number) {
  const surface = new OffscreenCanvas(width, height).getContext('2d')!
  // Shifting by minus `left` and `top` brings the box's corner to pixel 0, 0 of the canvas. With
  // `left` at -130, what is drawn at x = -130 lands in the first column.
  paintArtOps(surface, ops, -left, -top)
  // Each pixel has four bytes, and alpha is the fourth. The coordinates given back are pixel
  // centres in the drawing's own units, hence the added halves.
  const { data } = surface.getImageData(0, 0, width, height)
  return Array.from({ length: width * height }, (_, at) => ({
    x: left + (at % width) + 0.5,
    y: top + Math.floor(at / width) + 0.5,
    on: data[4 * at + 3]! > 127,
  }))
}

/** How many connected areas there are, painted or bare. */
function areasIn(pixels: readonly { on: boolean }[], width: number): number {
  const seen = new Uint8Array(pixels.length)
  let areas = 0
  for (const [first, { on }] of pixels.entries()) {
    if (seen[first]) continue
    areas++
    // A stack of its own instead of recursion, because one area can hold tens of thousands of the
    // 67,600 pixels of a sticker's box.
    for (const open = [first]; open.length > 0;) {
      const at = open.pop()!
      // An index above the first row or below the last finds no pixel, so its `on` is undefined
      // and the same test drops it.
      if (seen[at] || pixels[at]?.on !== on) continue
      seen[at] = 1
      open.push(at - 1, at + 1, at - width, at + width)
    }
  }
  return areas
}

test.each([...baseStickerList, ...partnerPackItems].map(packRefOf))(
  '%s fills its box in one piece without holes',
  (k) => {
    const { ops, w, h } = stickerArtOps({ k, scale: 1 })
    const pixels = painted(ops, -130, -130, 260, 260)
    // How far the outermost painted pixel lies beyond the box, negative when inside it. In a box
    // 180 wide, a pixel centred on x = 90.5 gives 0.5. An empty picture stays at -100 and fails
    // the lower limit.
    const reach = pixels.reduce(
      (most, { x, y, on }) => (on ? Math.max(most, Math.abs(x) - w / 2, Math.abs(y) - h / 2) : most),
      -100,
    )
    expect(reach).toBeLessThanOrEqual(0.5)
    expect(reach).toBeGreaterThan(-10)
    // One painted piece and the bare surface around it. A hole or a loose piece would be a third
    // area.
    expect(areasIn(pixels, 260)).toBe(2)
  },
)

test.each(basePadList.filter(({ paths }) => paths.length > 0))(
  'the art of $id keeps its rise and stays clear of the writing',
  (pad) => {
    // Painted at half size to save pixels, then doubled back, so one pixel stands for two units of
    // the pad.
    const art = (behind: boolean) => {
      const ops = pad.paths.flatMap((path) =>
        (path.z === 'back') === behind ? packShapePaths(path, pad, null, 0.5) : [],
      )
      return painted(ops, -20, -130, 540, 650).flatMap(({ x, y, on }) => (on ? { x: 2 * x, y: 2 * y } : []))
    }
    const [behind, over] = [art(true), art(false)]
    const rise = behind.reduce((most, { y }) => Math.max(most, -y), 0)
    expect(rise).toBeLessThanOrEqual(pad.rise ?? 0)
    // Eight units are four rows of pixels at this scale.
    expect(rise).toBeGreaterThanOrEqual((pad.rise ?? 0) - 8)
    // Art in front may not stand higher than the art behind was found to.
    expect([...behind, ...over].find(({ x, y }) => x < 0 || x > 1000 || y > 1000 || -y > rise)).toBeUndefined()
    const [left, top, width, height] = pad.textBox ?? [0, 130, 1000, 730]
    // Only art in front is tested, since art behind may lie under the words.
    expect(over.find(({ x, y }) => x > left && x < left + width && y > top && y < top + height)).toBeUndefined()
  },
)

test('clips nest, and a list whose clips are not balanced harms neither the canvas nor the next picture', () => {
  const everything: ArtOp = { op: 'fill', color: '000000', d: rectPath(0, 0, 4, 1) }
  // The first `restore` has no clip to close, and both clips are still open at the end.
  const ops: ArtOp[] = [
    { op: 'restore' },
    { op: 'clip', d: rectPath(1, 0, 3, 1) },
    { op: 'clip', d: rectPath(0, 0, 2, 1) },
    everything,
  ]
  const surface = new OffscreenCanvas(4, 1).getContext('2d')!
  const alphas = () => [...surface.getImageData(0, 0, 4, 1).data].filter((_, at) => at % 4 === 3)
  paintArtOps(surface, ops)
  expect(alphas()).toEqual([0, 255, 0, 0])
  // A clip or shift left over from the first painting would keep the last two pixels bare.
  paintArtOps(surface, [everything], 2, 0)
  expect(alphas()).toEqual([0, 255, 255, 255])

  const Drawn = () => <g ref={useDrawnArt(ops)} />
  const holder = document.createElement('div')
  const root = createRoot(holder)
  // The page that comes next takes over what one of them was drawn with.
  for (const shown of [1, 2, 0, 2]) {
    const drawings = Array.from({ length: shown }, (_, at) => <Drawn key={at} />)
    // The new key makes React drop the old picture and build another, so drawings pass through the
    // spare ones. `flushSync` has the elements in place before they are counted.
    flushSync(() => root.render(<svg key={shown}>{drawings}</svg>))
    expect(holder.querySelectorAll('[clip-path] > [clip-path] > path')).toHaveLength(shown)
    // Each drawing has two clips, and drawings shown together may not share an id.
    expect(new Set([...holder.querySelectorAll('clipPath')].map(({ id }) => id)).size).toBe(2 * shown)
  }
  root.unmount()
})
