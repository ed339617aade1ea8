// The planner as large as the screen allows, which is its own way of being maximised.
import { fittedFrame, unfitFrame } from '../../core/window/page-frames.ts'
import { MORPH_TIMINGS } from '../../core/window/motion.ts'
import { sameFrame } from '../../core/window/rects.ts'
import { centredSpread, fittedSpread } from '../../core/window/spread-frames.ts'
import type { Rect } from '../../core/base/rect.ts'
import type { Paper } from './paper.ts'
import { endSolo } from './spread.ts'

export type Shape = Pick<Paper, 'kind' | 'spread'>
const nameOfShape = ({ kind, spread }: Shape) => `${kind} ${spread}`

const largest = ({ spread, kind, area, edge }: Shape & Pick<Paper, 'area' | 'edge'>) =>
  spread ? fittedSpread(area(), edge()) : fittedFrame(area(), kind, edge())

export const isFitted = (paper: Paper): boolean => !paper.fold && sameFrame(paper.frame(), largest(paper))

/** Notes how large the shape is that the window leaves. Answers how the next one was left, if it was as large as fits. */
export function changeFitted(paper: Paper, next: Shape): { readonly frame: Rect; readonly from: Rect | null } | null {
  const { leftFitted, area, edge, fittedFrom } = paper
  if (isFitted(paper)) leftFitted.set(nameOfShape(paper), { frame: paper.frame(), from: fittedFrom })
  else leftFitted.delete(nameOfShape(paper))
  const left = leftFitted.get(nameOfShape(next))
  if (!left) return null
  const frame = largest({ ...next, area, edge })
  // On another screen it has not lain anywhere yet.
  return { frame, from: sameFrame(frame, left.frame) ? left.from : null }
}

/** Back again when it is that large. */
export async function toggleFit(paper: Paper): Promise<void> {
  const { window, kind, memory } = paper
  if (window.state().minimized) window.restore()
  await endSolo(paper)
  const fitted = largest(paper)
  const from = paper.frame()
  const isLargest = sameFrame(from, fitted)
  const width = memory.get().sizes?.[kind]?.width
  const smaller = paper.spread
    ? (paper.fittedFrom ?? centredSpread(fitted, 0.85 * fitted.width))
    : unfitFrame(paper.fittedFrom, fitted, kind, paper.edge(), paper.area(), width)
  await paper.changes.glide(isLargest ? smaller : fitted, MORPH_TIMINGS.zoom)
  paper.fittedFrom = isLargest ? null : from
  paper.applyLimits()
  paper.tellFitted()
  paper.remember(false)
}
