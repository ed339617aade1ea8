// How figures become heights and strengths of ink.
import { bytesOf, contrast, READABLE_CONTRAST, PAPER_INK } from '../page/colours.ts'
import type { StatsDay, StatsHeatCell } from './compute.ts'

/** In hours. */
export interface Axis {
  readonly top: number
  readonly step: number
}

interface AxisSteps {
  readonly steps: readonly number[]
  /** The axis of a chart with nothing in it. */
  readonly empty: Axis
}

export const WEEK_AXIS: AxisSteps = { steps: [1, 2, 5, 10, 15, 20, 25, 50, 100], empty: { top: 40, step: 10 } }
export const WEEKDAY_AXIS: AxisSteps = { steps: [1, 2, 3, 4, 5, 6, 8, 10, 12], empty: { top: 8, step: 2 } }

const MOST_LINES = 4

export function axisScale(most: number, { steps, empty }: AxisSteps): Axis {
  if (!(most > 0)) return empty
  const step = steps.find((each) => Math.ceil(most / each) <= MOST_LINES) ?? steps.at(-1)!
  return { top: Math.ceil(most / step) * step, step }
}

export const axisValues = ({ top, step }: Axis): number[] =>
  Array.from({ length: top / step }, (_, line) => (line + 1) * step)

/** Between two lines near the middle: where an empty chart says what it will show. */
export const hintLevel = ({ top, step }: Axis): number => (Math.floor(top / step / 2) + 0.5) * step

export const heatOpacity = (share: number): number => 0.06 + 0.9 * share ** 2

export interface HeatRun {
  readonly from: number
  count: number
  readonly hex: string
  /** 1 to 10, beside the cell that is painted most often. */
  readonly strength: number
}

/** Neighbouring cells of one pen and one strength are one stroke. */
export function heatRuns(cells: readonly StatsHeatCell[]): HeatRun[] {
  const strongest = Math.max(...cells.map(({ ratio }) => ratio))
  const runs: HeatRun[] = []
  cells.forEach(({ pen, ratio }, at) => {
    if (!pen) return
    const strength = Math.max(1, Math.round((ratio / strongest) * 10))
    const last = runs.at(-1)
    if (last?.strength === strength && cells[at - 1]?.pen === pen) last.count++
    else runs.push({ from: at, count: 1, hex: pen.hex, strength })
  })
  return runs
}

export const HEAT_LEVELS = [
  { opacity: 0, label: '0' },
  { opacity: 0.1, label: '~2H' },
  { opacity: 0.2, label: '~4H' },
  { opacity: 0.31, label: '~6H' },
  { opacity: 0.44, label: '~8H' },
  { opacity: 0.58, label: '~10H' },
  { opacity: 0.74, label: '~12H' },
  { opacity: 0.9, label: '12H+' },
] as const

export const heatLevel = ({ recorded, minutes }: Pick<StatsDay, 'recorded' | 'minutes'>): number =>
  recorded ? Math.min(HEAT_LEVELS.length - 1, 1 + Math.floor(minutes / 120)) : 0

/** On a cell this dark the date is better read in the colour of the paper. */
export function heatNeedsLightInk(accent: string, level: number): boolean {
  const { opacity } = HEAT_LEVELS[level]!
  const [paper, ink] = [bytesOf(PAPER_INK.paper), bytesOf(accent)]
  const cell = paper.map((channel, at) => channel * (1 - opacity + (ink[at]! / 255) * opacity))
  const dark = contrast(cell, bytesOf(PAPER_INK.text))
  return dark < READABLE_CONTRAST && contrast(cell, paper) > dark
}
