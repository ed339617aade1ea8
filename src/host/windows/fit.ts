// The planner as large as the screen allows, which is its own way of being maximised.
import { fittedFrame, unfitFrame } from '../../core/window/page-frames.ts'
import { MORPH_TIMINGS } from '../../core/window/motion.ts'
import { sameFrame } from '../../core/window/rects.ts'
import type { Paper } from './paper.ts'

const largest = (paper: Paper) => fittedFrame(paper.area(), paper.kind, paper.edge())

export const isFitted = (paper: Paper): boolean => !paper.fold && sameFrame(paper.frame(), largest(paper))

/** Back again when it is that large. */
export async function toggleFit(paper: Paper): Promise<void> {
  const { window, kind, memory } = paper
  if (window.state().minimized) window.restore()
  const fitted = largest(paper)
  const from = paper.frame()
  const isLargest = sameFrame(from, fitted)
  const width = memory.get().sizes?.[kind]?.width
  const to = isLargest ? unfitFrame(paper.fittedFrom, fitted, kind, paper.edge(), paper.area(), width) : fitted
  await paper.changes.glide(to, MORPH_TIMINGS.zoom)
  paper.fittedFrom = isLargest ? null : from
  paper.applyLimits()
  paper.tellFitted()
  paper.remember(false)
}
