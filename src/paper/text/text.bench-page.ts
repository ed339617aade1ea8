// Compares wrapping a line with measuring it on a canvas. Runs in a page, for the benchmark.

import { TextFit } from '../../core/lettering/text-fit.ts'
import { canvasWidth, startTextMeasuring } from './canvas-measurers.ts'
import './fonts.css'

const syllables = { first: 0xac00, frequent: 588 }
const rounds = 15
const linesPerRound = 400

/** Lines of 80 characters made of a few everyday words; each is new, since both sides remember what they measured. */
function koreanLines(): string[] {
  const random = (below: number) => Math.floor(Math.random() * below)
  const syllable = () => String.fromCharCode(syllables.first + random(syllables.frequent) * 19)
  const words = Array.from({ length: 60 }, () => Array.from({ length: 1 + random(5) }, syllable).join(''))
  const line = () =>
    Array.from({ length: 40 }, () => words[random(words.length)])
      .join(' ')
      .slice(0, 80)
  return Array.from({ length: linesPerRound }, line)
}

function timeOf(lines: readonly string[], measure: (line: string) => unknown): number {
  const start = performance.now()
  for (const line of lines) measure(line)
  return performance.now() - start
}

/** The median of several rounds, after the first ones have warmed up both sides. */
export async function wrappingToCanvas(): Promise<number> {
  await document.fonts.load("40px 'Poor Story'")
  startTextMeasuring()
  const ratios = Array.from({ length: rounds }, () => {
    const canvas = timeOf(koreanLines(), (line) => canvasWidth("41.4px 'Poor Story'", line))
    return timeOf(koreanLines(), (line) => TextFit.wrap(line, 46, 515.3, 'classic')) / canvas
  })
  return ratios.slice(5).toSorted((a, b) => a - b)[5]!
}
