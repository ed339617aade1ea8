// The colours that a person gives a cover: six upper-case digits without "#".
import { bytesOf, hexOf } from '../page/colours.ts'

/**
 * Turns "a1b2c3" into "A1B2C3". A leading "#", the three-digit form and anything that is not a
 * string give null.
 */
export const hex6 = (value: unknown): string | null =>
  typeof value === 'string' && /^[0-9a-f]{6}$/i.test(value) ? value.toUpperCase() : null

const digitsOf = (channels: readonly number[]) => hexOf(channels).slice(1)

export function meanColour(one: string, other: string): string {
  const second = bytesOf(other)
  return digitsOf(bytesOf(one).map((channel, at) => (channel + second[at]!) / 2))
}

export function relativeLuminance(colour: string): number {
  const linear = (share: number) => (share <= 0.03928 ? share / 12.92 : ((share + 0.055) / 1.055) ** 2.4)
  const [red, green, blue] = bytesOf(colour)
  return 0.2126 * linear(red / 255) + 0.7152 * linear(green / 255) + 0.0722 * linear(blue / 255)
}

/** Print on it is light. */
export const isDarkColor = (colour: string | null): boolean => colour !== null && relativeLuminance(colour) < 0.22

/** Hue in degrees, saturation and brightness from 0 to 1. */
export type Hsv = readonly [hue: number, saturation: number, value: number]

/**
 * Greys leave early with hue 0, since the divisions by `spread` need two different channels. That
 * covers black as well, so `most` is above 0 below.
 */
export function hexToHsv(colour: string): Hsv {
  const [r, g, b] = bytesOf(colour)
  const most = Math.max(r, g, b)
  const spread = most - Math.min(r, g, b)
  if (!spread) return [0, 0, most / 255]
  const sixths = most === r ? (g - b) / spread : most === g ? (b - r) / spread + 2 : (r - g) / spread + 4
  // Red as the strongest channel can give a negative hue: FF0080 comes to about -30, which the
  // added 360 turns into 330.
  return [(sixths * 60 + 360) % 360, spread / most, most / 255]
}

export function hsvToHex([hue, saturation, value]: Hsv): string {
  const channel = (offset: number) => {
    const sixths = (offset + hue / 60) % 6
    return 255 * value * (1 - saturation * Math.max(0, Math.min(sixths, 4 - sixths, 1)))
  }
  // The offsets belong to red, green and blue. At hue 0 red is left whole, while green and blue
  // are lowered by the full saturation.
  return digitsOf([5, 3, 1].map(channel))
}
