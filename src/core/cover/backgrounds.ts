// What a painted background is made of: a ground, and over it marks as a drawing that the face and the painter share.
import type { Size } from '../base/rect.ts'
import { remembered } from '../base/produce.ts'
import { mulberry32 } from '../base/random.ts'
import { radians } from './boxes.ts'
import { meanColour } from './colours.ts'
import type { Gradient, PaintedBackground } from './layer-records.ts'
import { coverTextures } from './materials.ts'
import type { CoverBackground } from './model.ts'
import { type BackgroundPattern, coverColours } from './tables.ts'
import { type MarkLayer, textureMarks, tileOf } from './texture-marks.ts'
import { washMarks } from './wash.ts'

type Texture = Extract<PaintedBackground, { kind: 'tex' }>

/**
 * The colour chosen for this background comes first, then the texture's default dye, then its
 * base.
 */
const dyeOf = ({ tx, c }: Texture) => c ?? coverTextures[tx].def ?? coverTextures[tx].base

/**
 * Only felt is dyed through and through. The other textures keep their own base as the ground,
 * whatever colour was chosen; for watercolour that colour comes in with the marks.
 */
export function groundOf(bg: PaintedBackground): string {
  if (bg.kind === 'grad') return meanColour(bg.a, bg.b)
  if (bg.kind !== 'tex') return bg.c
  return bg.tx === 'felt' ? dyeOf(bg) : coverTextures[bg.tx].base
}

/** The colour that print must stand out from; null where nobody can tell. */
export function coverBackgroundTone(bg: CoverBackground, concept: number): string | null {
  if (bg.kind === 'classic') return bg.look.kind === 'color' ? null : coverColours(concept).tint
  // The wash covers much of the ground, so the dye is mixed in twice and the tone lies nearer to
  // it than to the base.
  if (bg.kind === 'tex' && bg.tx === 'watercolor') return meanColour(dyeOf(bg), meanColour(dyeOf(bg), groundOf(bg)))
  return bg.kind === 'image' ? null : groundOf(bg)
}

export const grainOf = (bg: PaintedBackground): number =>
  bg.kind === 'tex' ? coverTextures[bg.tx].grain : { solid: 0.5, grad: 0.42, pattern: 0.4 }[bg.kind]

export const gradientCss = ({ a, b, ang, sh }: Omit<Gradient, 'kind'>): string =>
  sh === 'rad' ? `radial-gradient(circle farthest-corner, #${a}, #${b})` : `linear-gradient(${ang}deg, #${a}, #${b})`

/** The line along which a style sheet would run the same gradient. */
export function gradientLine(ang: number, { width, height }: Size): [x0: number, y0: number, x1: number, y1: number] {
  // A style sheet counts angles clockwise from straight up while y grows downwards, hence the
  // minus before the cosine at the far end.
  const [sin, cos] = [Math.sin(radians(ang)), Math.cos(radians(ang))]
  // Half the length at which the line's ends are level with the corners. At 90 degrees on 200 by
  // 100 it is 100, so the line runs from (0, 50) to (200, 50).
  const half = (Math.abs(width * sin) + Math.abs(height * cos)) / 2
  return [width / 2 - sin * half, height / 2 + cos * half, width / 2 + sin * half, height / 2 - cos * half]
}

/** The address of a picture of the marks; null for a background without any. */
export function backgroundMarksUrl(bg: PaintedBackground, size: Size): string | null {
  if (bg.kind !== 'tex' && bg.kind !== 'pattern') return null
  const { width, height } = size
  // Pictures are kept by background and then by size, since the marks are laid out for one width
  // and height and cannot serve another.
  const kept = keptPictures(bg)
  let url = kept.get(`${width} ${height}`)
  if (!url) {
    const marks = bg.kind === 'tex' ? textureSvg(bg, size) : `<g fill="#${bg.ink}">${patterns[bg.pt](size)}</g>`
    const svg = `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="0 0 ${width} ${height}">${marks}</svg>`
    // A bare # would end the address and start a fragment, which would cut the picture off at its
    // first colour. Single quotes let the address stand inside double ones.
    kept.set(`${width} ${height}`, (url = `data:image/svg+xml,${svg.replaceAll('#', '%23').replaceAll('"', "'")}`))
  }
  return url
}

const keptPictures = remembered<PaintedBackground, Map<string, string>>(() => new Map())

const short = (value: number) => Number(value.toFixed(2))

/**
 * The end is left out, and an end before the start gives an empty list. Each place is multiplied
 * out from the start, so rounding does not add up along the row.
 */
const steps = (from: number, to: number, step: number) =>
  Array.from({ length: Math.ceil((to - from) / step) }, (_, at) => short(from + at * step))

// Lines and cells are drawn one by one: a tile whose side is no whole number of pixels would show its seams.

const bar = (x: number, y: number, w: number, h: number) => `M${x} ${y}h${w}v${h}h${-w}z`
/**
 * Opacity holds for the path as a whole, so pieces that cross within one path get no darker, as in
 * the grid. Gingham uses two paths of 0.35 to have its crossings darker, about 0.58.
 */
const path = (opacity: number, pieces: readonly string[]) => `<path opacity="${opacity}" d="${pieces.join('')}"/>`
const across = ({ width, height }: Size, from: number, step: number, thick: number) =>
  steps(from, height, step).map((y) => bar(0, y, width, thick))
const down = ({ width, height }: Size, from: number, step: number, thick: number) =>
  steps(from, width, step).map((x) => bar(x, 0, thick, height))

function cells(
  { width, height }: Size,
  step: number,
  draw: (x: number, y: number, row: number, column: number) => string,
) {
  // One row and column more than fit, for marks that reach back over the edge: at a width of 240,
  // the odd rows of hearts need the one at x = 240 for its left half.
  return steps(0, height + step, step).flatMap((y, row) =>
    steps(0, width + step, step).map((x, column) => draw(x, y, row, column)),
  )
}

const HEART =
  'm0 9.5c-3.6-3.3-17-11.8-17-18.9c0-5 3.8-7.6 7.5-7.6c4.2 0 7.3 2.8 9.5 6.4c2.2-3.6 5.3-6.4 9.5-6.4c3.7 0 7.5 2.6 7.5 7.6c0 7.1-13.4 15.6-17 18.9z'
/**
 * Begins at the left end of the circle, so its centre is 21.75 + 3.4 = 25.15 from the cell's
 * corner, half of the 50.3 step.
 */
const DOT = 'm21.75 25.15a3.4 3.4 0 1 0 6.8 0a3.4 3.4 0 1 0-6.8 0z'

const patterns: Readonly<Record<BackgroundPattern, (size: Size) => string>> = {
  'base/lined': (size) => path(0.55, across(size, 74.12, 76.12, 2)),
  'base/grid': (size) => path(0.5, [...across(size, 0, 50.3, 1.4), ...down(size, 0, 50.3, 1.4)]),
  'base/dot': (size) =>
    path(
      0.6,
      cells(size, 50.3, (x, y) => `M${x} ${y}${DOT}`),
    ),
  'base/check': (size) =>
    path(
      0.5,
      cells(size, 100, (x, y, row, column) => ((row + column) % 2 ? '' : bar(x, y, 100, 100))),
    ),
  'base/stripe': () =>
    `<g transform="rotate(45)">${path(
      0.5,
      steps(0, 2400, 60).map((x) => bar(x, -2000, 22, 4000)),
    )}</g>`,
  'base/gingham': (size) => path(0.35, across(size, 0, 80, 40)) + path(0.35, down(size, 0, 80, 40)),
  'base/heart': (size) =>
    path(
      0.75,
      cells(size, 120, (x, y, row) => `M${row % 2 ? x : x + 60} ${y + 60}${HEART}`),
    ),
}

function textureSvg({ tx, ...bg }: Texture, size: Size): string {
  const texture = coverTextures[tx]
  // Has to come before the layers, which are taken to exist for every other texture. The fixed
  // seed gives the same wash each time the picture is drawn.
  if (tx === 'watercolor') return washMarks(dyeOf({ tx, ...bg }), size, mulberry32(texture.seed))
  const tile = tileOf(texture)
  const layers = textureMarks(tx)!.map((layer, at) => {
    if (layer.type === 'weave') {
      const { spacing, w, alpha, color } = layer
      return `<g fill="#${color}">${path(alpha, across(size, 0, spacing, w))}${path(alpha, down(size, 0, spacing, w))}</g>`
    }
    // The number of the layer keeps the ids apart; the rectangle below finds its tile by it.
    const marks = `<pattern id="t${at}" width="${tile}" height="${tile}" patternUnits="userSpaceOnUse">${tileMarks(layer, tile)}</pattern>`
    return `${marks}<rect width="${size.width}" height="${size.height}" fill="url(#t${at})"/>`
  })
  return layers.join('')
}

/** Marks of about the same strength are one line with many pieces: there are thousands. A fleck is the round end of a line. */
function tileMarks(layer: Exclude<MarkLayer, { type: 'weave' }>, tile: number): string {
  const lines = new Map<string, string>()
  const add = (mark: { x: number; y: number; a: number }, wide: number, [dx, dy]: readonly [number, number]) => {
    // Rounding is what lets marks share a line: a width of 1.3 becomes 1.25 and a strength of 0.33
    // becomes 0.32. Finer steps would mean more paths.
    const pen = `stroke-width="${short(Math.round(wide * 4) / 4)}" stroke-opacity="${short(Math.round(mark.a * 25) / 25)}"`
    // A mark's x and y are its middle, so the line starts half its length back. The reach is the
    // whole length plus the width, more than the mark can extend to either side.
    const pieces = wrapped(mark, Math.hypot(dx, dy) + wide, tile).map(
      ([x, y]) => `M${tenths(x - dx / 2)} ${tenths(y - dy / 2)}l${tenths(dx)} ${tenths(dy)}`,
    )
    lines.set(pen, (lines.get(pen) ?? '') + pieces.join(''))
  }
  if (layer.type === 'fleck') for (const mark of layer.marks) add(mark, 2 * mark.r, [0, 0])
  else for (const mark of layer.marks) add(mark, mark.w, [mark.len * Math.cos(mark.ang), mark.len * Math.sin(mark.ang)])
  const paths = Array.from(lines, ([pen, d]) => `<path ${pen} d="${d}"/>`)
  // The round ends are needed for flecks: a line of no length would otherwise draw nothing.
  return `<g stroke="#${layer.color}" stroke-linecap="round">${paths.join('')}</g>`
}

const tenths = (value: number) => Number(value.toFixed(1))

/** A mark near an edge of the tile comes in again at the other. */
function wrapped({ x, y }: { x: number; y: number }, reach: number, tile: number): (readonly [number, number])[] {
  // With a tile of 100 and a reach of 10, a mark at 95 is drawn at 95 and at -5. One near a corner
  // gets two places each way, so four copies.
  const places = (at: number) => [at, at + tile, at - tile].filter((place) => place > -reach && place < tile + reach)
  return places(x).flatMap((left) => places(y).map((top) => [left, top] as const))
}
