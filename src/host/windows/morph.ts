// From one kind of page to another, and from one page to two: a veil of paper comes over the page, the window glides to its new
// shape, the veil goes.
import type { Rect } from '../../core/base/rect.ts'
import { spreadPageWidth, spreadSizeOf } from '../../core/page/spread.ts'
import type { PageKind } from '../../core/records/types.ts'
import { MORPH_TIMINGS } from '../../core/window/motion.ts'
import { clampFrameToArea, morphTarget, pageSizeFor } from '../../core/window/page-frames.ts'
import { sameFrame } from '../../core/window/rects.ts'
import { spreadTarget } from '../../core/window/spread-frames.ts'
import { changeFitted } from './fit.ts'
import type { Paper } from './paper.ts'
import { endSolo, wantsSpread } from './spread.ts'

/** Going straight back leads to the very frame that the window came from. */
export interface WayBack {
  readonly kind: PageKind
  readonly spread: boolean
  readonly from: Rect
  readonly made: Rect
}

type FadeRings = (instant: boolean) => void

const sizeText = ({ width, height }: Rect) => `${width}×${height}`
const frameText = (frame: Rect) => `${sizeText(frame)} at ${frame.x},${frame.y}`

export async function morph(
  paper: Paper,
  kind: PageKind,
  back: WayBack | null,
  fadeRings: FadeRings,
): Promise<WayBack | null> {
  const { shared, memory } = paper
  if (paper.kind === kind) {
    if (shared.get().kind !== kind) shared.set({ kind })
    return back
  }
  await endSolo(paper)
  const before = { kind: paper.kind, spread: paper.spread, from: paper.frame() }
  const { from } = before
  const spread = wantsSpread(paper, kind)
  const known = back?.kind === kind && back.spread === spread && sameFrame(back.made, from) ? back.from : null
  const [edge, area, width] = [paper.edge(), paper.area(), memory.get().sizes?.[kind]?.width]
  const target =
    known ??
    (spread ? twoPages(paper, pageSizeFor(kind, area, edge, width).width) : morphTarget(from, kind, edge, area, width))
  await underVeil(paper, { kind, spread }, target, fadeRings)
  console.info(`[window] ${kind}: ${frameText(from)} → ${frameText(paper.frame())}`)
  return known ? null : { ...before, made: paper.frame() }
}

/** Shows two pages or one, as they are wanted now. */
export async function reshape(paper: Paper, fadeRings: FadeRings): Promise<void> {
  const spread = wantsSpread(paper, paper.kind)
  if (paper.fold || spread === paper.spread) return
  await endSolo(paper)
  const from = paper.frame()
  const target = spread ? twoPages(paper, from.width) : onePage(paper)
  await underVeil(paper, { kind: paper.kind, spread }, target, fadeRings)
  if (spread) paper.single = { from, made: paper.frame() }
  console.info(`[window] ${spread ? 'two pages' : 'one page'}: ${sizeText(from)} → ${sizeText(paper.frame())}`)
}

/** As large as the person has chosen, or less where the screen has no room for that. */
export function chosenFrame(paper: Paper): Rect {
  const [edge, area, { sizes }] = [paper.edge(), paper.area(), paper.memory.get()]
  if (paper.spread) return twoPages(paper, pageSizeFor('daily', area, edge, sizes?.daily?.width).width)
  const size = pageSizeFor(paper.kind, area, edge, sizes?.[paper.kind]?.width)
  return clampFrameToArea({ ...paper.frame(), ...size }, paper.kind, edge, area)
}

function twoPages(paper: Paper, pageWidth: number): Rect {
  const width = paper.memory.get().spreadSize?.width ?? spreadSizeOf({ width: pageWidth, height: 0 }).width
  return spreadTarget(paper.frame(), paper.area(), paper.edge(), width)
}

function onePage(paper: Paper): Rect {
  const [frame, edge, area, { single }] = [paper.frame(), paper.edge(), paper.area(), paper]
  if (single && sameFrame(single.made, frame)) return single.from
  const width = paper.memory.get().sizes?.daily?.width ?? single?.from.width ?? spreadPageWidth(frame.width)
  return clampFrameToArea({ ...frame, ...pageSizeFor('daily', area, edge, width) }, 'daily', edge, area)
}

async function underVeil(
  paper: Paper,
  next: Pick<Paper, 'kind' | 'spread'>,
  target: Rect,
  fadeRings: FadeRings,
): Promise<void> {
  const { window, shared, bus, changes } = paper
  const { visible, minimized } = window.state()
  const instant = !visible || minimized || paper.host.desktop.reducedMotion()
  const time = (ms: number) => (instant ? 0 : ms)
  const fitted = changeFitted(paper, next)
  const to = fitted?.frame ?? target
  paper.fittedFrom = null
  paper.morphing = true
  try {
    const { width, height } = to
    // With it the view can lay out the next page for good before the window has that size.
    bus.tell(window, 'window.morph', { phase: 'out', ms: time(MORPH_TIMINGS.fadeOut - 10), width, height })
    fadeRings(instant)
    await changes.pause(time(MORPH_TIMINGS.fadeOut + 10))
    Object.assign(paper, next)
    shared.set(next)
    window.setLimits({ least: { width: 200, height: 200 }, aspect: null })
    await changes.glide(to, time(MORPH_TIMINGS.frame))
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
