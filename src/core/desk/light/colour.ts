// Light as linear red, green and blue.
import { clamp, clamp01 } from '../../base/numbers.ts'
import { bytesOf, hexOf } from '../../page/colours.ts'

export type Rgb = readonly [red: number, green: number, blue: number]

export const GAMMA = 2.2
export const BLACK: Rgb = [0, 0, 0]

export const luminanceOf = (red: number, green: number, blue: number): number =>
  0.2126 * red + 0.7152 * green + 0.0722 * blue
export const luminance = (c: Rgb): number => luminanceOf(c[0], c[1], c[2])

export const eachChannel = (value: (channel: 0 | 1 | 2) => number): Rgb => [value(0), value(1), value(2)]
export const scaleColour = (c: Rgb, k: number): Rgb => [c[0] * k, c[1] * k, c[2] * k]
export const multiplyColours = (a: Rgb, b: Rgb): Rgb => [a[0] * b[0], a[1] * b[1], a[2] * b[2]]
/** `a` and `k` times `b`. */
export const addColour = (a: Rgb, b: Rgb, k = 1): Rgb => [a[0] + b[0] * k, a[1] + b[1] * k, a[2] + b[2] * k]
export const mixColour = (a: Rgb, b: Rgb, t: number): Rgb => [
  a[0] + (b[0] - a[0]) * t,
  a[1] + (b[1] - a[1]) * t,
  a[2] + (b[2] - a[2]) * t,
]

const linear = new Map<string, Rgb>()

/** Remembered, since materials ask for each ray. */
export function hexToLinear(hex: string): Rgb {
  let colour = linear.get(hex)
  if (!colour) linear.set(hex, (colour = eachChannel((c) => (bytesOf(hex)[c] / 255) ** GAMMA)))
  return colour
}

export const gammaEncode = (colour: Rgb): Rgb => eachChannel((c) => clamp01(colour[c]) ** (1 / GAMMA))

/** The colour of a light as a screen shows it at full brightness. */
export const displayTint = (colour: Rgb): Rgb => gammaEncode(scaleColour(colour, 1 / Math.max(...colour)))

/** "#RRGGBBAA" of values from 0 to 1. */
export const rgbWithAlpha = (colour: Rgb, alpha: number): string =>
  hexOf([...colour, alpha].map((value) => 255 * clamp01(value)))

/** By the cubic approximation of the Planckian locus; the largest channel is 1. */
export function kelvinToLinearRgb(kelvin: number): Rgb {
  const t = clamp(kelvin, 1667, 25_000)
  const cubic = (at: number, a: number, b: number, c: number, d: number) => ((a * at + b) * at + c) * at + d
  const x =
    t <= 4000
      ? cubic(1 / t, -266_123_900, -234_358.9, 877.6956, 0.17991)
      : cubic(1 / t, -3_025_846_900, 2_107_037.9, 222.6347, 0.24039)
  const y =
    t <= 2222
      ? cubic(x, -1.1063814, -1.3481102, 2.18555832, -0.20219683)
      : t <= 4000
        ? cubic(x, -0.9549476, -1.37418593, 2.09137015, -0.16748867)
        : cubic(x, 3.081758, -5.8733867, 3.75112997, -0.37001483)
  const [X, Z] = [x / y, (1 - x - y) / y]
  const rgb: Rgb = [
    3.2404542 * X - 1.5371385 - 0.4985314 * Z,
    -0.969266 * X + 1.8760108 + 0.041556 * Z,
    0.0556434 * X - 0.2040259 + 1.0572252 * Z,
  ]
  return eachChannel((c) => Math.max(0, rgb[c]) / Math.max(...rgb))
}

/** The colour of a light to an eye that is used to `whiteKelvin`, at luminance 1. */
export function whiteBalanced(kelvin: number, whiteKelvin: number): Rgb {
  const [light, white] = [kelvinToLinearRgb(kelvin), kelvinToLinearRgb(whiteKelvin)]
  const colour = eachChannel((c) => light[c] / white[c])
  return scaleColour(colour, 1 / luminance(colour))
}

/** The factor that bends a luminance above 1 towards 1 + `room`, so that bright light keeps its colour. */
export const softClip = (level: number, room: number): number =>
  level > 1 ? (1 + room * (1 - Math.exp(-(level - 1) / room))) / level : 1
