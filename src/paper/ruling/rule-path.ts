// Rules and dotted lines as path texts. On a screen a hairline only looks printed when it fills whole pixels: given the number of
// device pixels for each unit of the page, rules and dots move onto the nearest pixel (by less than one) and stay even.
import { twoDecimals } from '../../core/base/numbers.ts'

/** A filled bar from x0 to x1, centred on y. */
export function ruleBar(x0: number, x1: number, y: number, thickness: number, pixels?: number): string {
  const [top, bottom] = onPixels(y, thickness, pixels)
  return box(x0, top, x1, bottom)
}

/** The same, upright. */
export function ruleColumn(x: number, y0: number, y1: number, thickness: number, pixels?: number): string {
  const [left, right] = onPixels(x, thickness, pixels)
  return box(left, y0, right, y1)
}

/** How strong a rule is drawn that is thinner than the pixels it fills. */
export function ruleStrength(thickness: number, pixels?: number): number {
  return pixels ? Math.min(1, twoDecimals((thickness * pixels) / wholePixels(thickness, pixels))) : 1
}

/** Round dots from one end to the other, evenly spaced as near to `spacing` as the length allows. */
export function dotRun(
  [x0, y0, x1, y1]: readonly [number, number, number, number],
  spacing: number,
  diameter: number,
  { ends = true, pixels }: { ends?: boolean; pixels?: number } = {},
): string {
  const length = Math.hypot(x1 - x0, y1 - y0)
  const step = pixels ? Math.max(2, Math.round(spacing * pixels)) / pixels : spacing
  const count = Math.max(1, Math.round(length / step))
  const radius = diameter / 2
  let path = ''
  for (let i = ends ? 0 : 1; i <= (ends ? count : count - 1); i++) {
    const x = dotCentre(x0 + ((x1 - x0) * i) / count, diameter, pixels)
    const y = dotCentre(y0 + ((y1 - y0) * i) / count, diameter, pixels)
    path += dot(x, y, radius)
  }
  return path
}

export function dot(x: number, y: number, radius: number): string {
  const r = twoDecimals(radius)
  const across = twoDecimals(2 * r)
  return `M${twoDecimals(x - r)} ${twoDecimals(y)}a${r} ${r} 0 1 0 ${across} 0a${r} ${r} 0 1 0 ${-across} 0`
}

function box(x0: number, y0: number, x1: number, y1: number): string {
  return `M${twoDecimals(x0)} ${twoDecimals(y0)}H${twoDecimals(x1)}V${twoDecimals(y1)}H${twoDecimals(x0)}Z`
}

function onPixels(middle: number, thickness: number, pixels?: number): [from: number, to: number] {
  if (!pixels) return [middle - thickness / 2, middle + thickness / 2]
  const whole = wholePixels(thickness, pixels)
  const from = Math.round(middle * pixels - whole / 2)
  return [from / pixels, (from + whole) / pixels]
}

/** One and a half pixels are drawn as one: a thin sharp line looks finer than a wide pale one. */
function wholePixels(thickness: number, pixels: number): number {
  return Math.max(1, Math.round(thickness * pixels - 0.1))
}

/** Dots of an odd number of pixels sit in the middle of one, others between two. */
function dotCentre(at: number, diameter: number, pixels?: number): number {
  if (!pixels) return at
  const odd = Math.max(1, Math.round(diameter * pixels)) % 2 === 1
  return (odd ? Math.floor(at * pixels) + 0.5 : Math.round(at * pixels)) / pixels
}
