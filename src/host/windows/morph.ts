// From one kind of page to another, and from one page to two: a veil of paper comes over the page, the window glides to its new
// shape, the veil goes.
import type { Rect } from '../../core/base/rect.ts'
import { spreadSizeOf } from '../../core/page/spread.ts'
import type { PageKind } from '../../core/records/types.ts'
import { MORPH_TIMINGS } from '../../core/window/motion.ts'
import { clampFrameToArea, pageAtSpot, pageSizeFor } from '../../core/window/page-frames.ts'
import { spreadTarget } from '../../core/window/spread-frames.ts'
import { changeFitted, type Shape } from './fit.ts'
import type { Paper } from './paper.ts'
import { endSolo, wantsSpread } from './spread.ts'

/** A view that has crashed draws no veil any more. */
const COVERED_WITHIN_MS = 4000

type FadeRings = (instant: boolean) => void

const sizeText = ({ width, height }: Rect) => `${width}×${height}`
const frameText = (frame: Rect) => `${sizeText(frame)} at ${frame.x},${frame.y}`

export async function morph(paper: Paper, kind: PageKind, fadeRings: FadeRings): Promise<void> {
  const { shared } = paper
  if (paper.kind === kind) {
    if (shared.get().kind !== kind) shared.set({ kind })
    return
  }
  await endSolo(paper)
  const from = paper.frame()
  await underVeil(paper, { kind, spread: wantsSpread(paper, kind) }, fadeRings)
  console.info(`[window] ${kind}: ${frameText(from)} → ${frameText(paper.frame())}`)
}

/** Shows two pages or one, as they are wanted now. */
export async function reshape(paper: Paper, fadeRings: FadeRings): Promise<void> {
  const spread = wantsSpread(paper, paper.kind)
  if (paper.fold || spread === paper.spread) return
  await endSolo(paper)
  const from = paper.frame()
  await underVeil(paper, { kind: paper.kind, spread }, fadeRings)
  console.info(`[window] ${spread ? 'two pages' : 'one page'}: ${sizeText(from)} → ${sizeText(paper.frame())}`)
}

/** Where the person has put the page, and as large as they have chosen, or less where the screen has no room for that. */
export function frameIn(paper: Paper, { kind, spread }: Shape): Rect {
  const [edge, area, { sizes, spreadSize }] = [paper.edge(), paper.area(), paper.memory.get()]
  const page = pageAtSpot(paper.spot(), pageSizeFor(kind, area, edge, sizes?.[kind]?.width))
  if (!spread) return clampFrameToArea(page, kind, edge, area)
  return spreadTarget(page, area, edge, spreadSize?.width ?? spreadSizeOf(page).width)
}

async function underVeil(paper: Paper, next: Shape, fadeRings: FadeRings): Promise<void> {
  const { window, shared, bus, changes } = paper
  const { visible, minimized } = window.state()
  const isSeen = visible && !minimized
  const instant = !isSeen || paper.host.desktop.reducedMotion()
  const time = (ms: number) => (instant ? 0 : ms)
  const fitted = changeFitted(paper, next)
  const to = fitted?.frame ?? frameIn(paper, next)
  paper.fittedFrom = null
  paper.morphing = true
  try {
    const { width, height } = to
    let isCovered = !isSeen
    const covered = new Promise<void>((done) => {
      paper.covered = () => {
        isCovered = true
        done()
      }
    })
    // With it the view can lay out the next page for good before the window has that size.
    bus.tell(window, 'window.morph', { phase: 'out', ms: time(MORPH_TIMINGS.fadeOut - 10), width, height })
    fadeRings(instant)
    await changes.pause(time(MORPH_TIMINGS.fadeOut + 10))
    Object.assign(paper, next)
    shared.set(next)
    // Where that takes longer the old page is still seen, and must not lie in a window of another shape.
    const isQuick = isCovered
    if (!isQuick) await changes.pause(COVERED_WITHIN_MS, covered)
    window.setLimits({ least: { width: 200, height: 200 }, aspect: null })
    // A slow computer draws no glide either, and would come to the next page only later.
    await changes.glide(to, isQuick ? time(MORPH_TIMINGS.frame) : 0)
    paper.applyLimits()
  } finally {
    // The veil takes all input: it must go whatever happened.
    paper.morphing = false
    paper.layout()
    const { width, height } = paper.frame()
    bus.tell(window, 'window.morph', { phase: 'in', ms: time(MORPH_TIMINGS.fadeIn), width, height })
  }
  paper.fittedFrom = fitted?.from ?? null
  paper.tellFitted()
  paper.remember(false)
}
