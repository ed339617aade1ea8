// The veil behind the system's status bar: just strong enough for its icons to be read over the desk.
import { luminance, eachChannel, mixColour, type Rgb } from './light/colour.ts'
import type { Tone } from './theme-tokens.ts'

const LEAST_CONTRAST = 5.2
const STRONGEST = 0.9

const TONES: Readonly<Record<Tone, { icon: Rgb; band: Rgb }>> = {
  light: { icon: [1, 1, 1], band: [0.09, 0.08, 0.1] },
  dark: { icon: [0, 0, 0], band: [0.98, 0.97, 0.95] },
}

export interface StatusBand {
  readonly colour: Rgb
  readonly alpha: number
}

/** Colours here are those of the screen, from 0 to 1. */
export function statusBandColour(samples: readonly Rgb[], icons: Tone): StatusBand {
  const { icon, band } = TONES[icons]
  const readable = (alpha: number) =>
    samples.every((desk) => contrastRatio(icon, mixColour(desk, band, alpha)) >= LEAST_CONTRAST)
  if (readable(0)) return { colour: band, alpha: 0 }
  let [weak, strong] = [0, STRONGEST]
  for (let halving = 0; halving < 18; halving++) {
    const middle = (weak + strong) / 2
    if (readable(middle)) strong = middle
    else weak = middle
  }
  return { colour: band, alpha: Math.round(strong * 1000) / 1000 }
}

export function contrastRatio(a: Rgb, b: Rgb): number {
  const linear = (value: number) => (value <= 0.04045 ? value / 12.92 : ((value + 0.055) / 1.055) ** 2.4)
  const levels = [a, b].map((colour) => luminance(eachChannel((c) => linear(colour[c]))) + 0.05)
  return Math.max(...levels) / Math.min(...levels)
}
