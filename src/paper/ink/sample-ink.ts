// Handwriting for pictures, tests and measurements, stored the way a pen's strokes are.
import { randomUuid } from '../../core/base/ids.ts'
import type { InkPoint } from '../../core/ink/codec.ts'
import { gatherLine, type OpenGroup, type StrokeStyle } from '../../core/ink/gathering.ts'
import { storedText } from '../../core/ink/groups.ts'
import { InkLimits } from '../../core/ink/limits.ts'
import type { InkTarget } from '../../store/actions/boxes-ink.ts'
import type { PlannerStore } from '../../store/planner-store.ts'

/** In ink units, with or without a pressure from 0 to 255. */
export type SampleLine = readonly InkPoint[]

/**
 * The width decides the tool: exactly the marker's width makes a marker, and any other a pen.
 */
export const penStyle = (
  colour: keyof typeof InkLimits.colors = 'black',
  w: number = InkLimits.widths.mid,
): StrokeStyle => ({
  tool: w === InkLimits.widths.marker ? 'marker' : 'pen',
  color: InkLimits.colors[colour],
  w,
  pa: false,
})

/** Straight from corner to corner, a sample every three units. */
export function throughCorners(...corners: SampleLine): SampleLine {
  // Each corner adds the way from the one before it, without its start, so no corner is doubled.
  // From 0, 0 to 10, 0 takes 4 steps and adds x = 2.5, 5, 7.5 and 10. A corner that repeats the
  // last one adds nothing.
  return corners.flatMap((to, index) => {
    const from = corners[index - 1]
    if (!from) return [to]
    const steps = Math.ceil(Math.hypot(to[0] - from[0], to[1] - from[1]) / 3)
    const at = (step: number, axis: 0 | 1) => from[axis] + ((to[axis] - from[axis]) * (step + 1)) / steps
    return Array.from({ length: steps }, (_, step): InkPoint => [at(step, 0), at(step, 1)])
  })
}

/**
 * A turn has 32 samples and moves on by 2π · size / 3.6, about 42 units at size 24. The sine
 * swings wider than that advance, so the line runs back over itself and forms loops.
 */
export function loops(x: number, y: number, count: number, size = 24): SampleLine {
  return Array.from({ length: count * 32 }, (_, step): InkPoint => {
    const angle = (step * Math.PI) / 16
    return [x + (angle * size) / 3.6 - 0.7 * size * Math.sin(angle), y + size * Math.cos(angle)]
  })
}

/**
 * Covers 6.9 radians, a little more than a full turn, while the radius grows by almost 8%. The end
 * therefore passes outside the start, as in a circle drawn by hand.
 */
export function ring(x: number, y: number, rx: number, ry = rx): SampleLine {
  return Array.from({ length: 70 }, (_, step): InkPoint => {
    const [angle, wider] = [step / 10 - 2, 1 + step / 900]
    return [x + rx * wider * Math.cos(angle), y + ry * wider * Math.sin(angle)]
  })
}

/** Light at both ends and firm in between. */
export const withPressure = (line: SampleLine): SampleLine =>
  line.map(([x, y], index) => [x, y, Math.round(40 + 215 * Math.min(1, index / 12, (line.length - 1 - index) / 12))])

/** Answers the id of the last group. */
export function writeSampleInk(
  planner: PlannerStore,
  target: InkTarget,
  style: StrokeStyle,
  ...lines: SampleLine[]
): string {
  // Keyed by id because a group may come back from `gatherLine` with more strokes: the latest
  // state replaces the earlier one, and each group is written once.
  const groups = new Map<string, OpenGroup>()
  let open: OpenGroup | null = null
  for (const line of lines) {
    // Strokes are kept in quarter units, so 10.3 becomes 41. A pressure passes through unchanged.
    const stored = line.map(([x, y, ...pressure]): InkPoint => [Math.round(x * 4), Math.round(y * 4), ...pressure])
    // Every line has the time 0, so no pause between lines can part them.
    for (const group of gatherLine(open, style, stored, 0, randomUuid)) groups.set((open = group).id, group)
  }
  for (const { id, x, y, pa, strokes } of groups.values())
    planner.boxesAndInk.writeInk(planner.getState().dataOf!, target, { id, x, y, pa, strokes: storedText(strokes) })
  // Needs at least one line that made a group.
  return open!.id
}
