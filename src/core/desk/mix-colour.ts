// Colours of the desk between day and evening.
import { hexOf } from '../page/colours.ts'

/** Each is "#" and six or eight hexadecimal digits. */
export type DeskColour = string | readonly [day: string, evening: string]

/** "#" and eight digits. */
export function mixDeskColour(colour: DeskColour, evening: number, alphaFactor = 1): string {
  const [from, to] = typeof colour === 'string' ? [colour, colour] : colour
  const channels = [1, 3, 5, 7].map((at) => {
    const [a, b] = [from, to].map((hex) => Number.parseInt(hex.slice(at, at + 2) || 'FF', 16)) as [number, number]
    const mixed = Math.round(a + (b - a) * evening)
    return at === 7 ? mixed * alphaFactor : mixed
  })
  return hexOf(channels)
}
