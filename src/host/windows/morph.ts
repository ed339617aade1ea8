// From one kind of page to another: a veil of paper comes over the page, the window glides to its new shape, the veil goes.
import type { PageKind } from '../../core/records/types.ts'
import { MORPH_TIMINGS } from '../../core/window/motion.ts'
import { morphTarget } from '../../core/window/page-frames.ts'
import { sameFrame } from '../../core/window/rects.ts'
import type { Rect } from '../../core/base/rect.ts'
import type { Paper } from './paper.ts'

/** Going straight back leads to the very frame that the window came from. */
export interface WayBack {
  readonly kind: PageKind
  readonly from: Rect
  readonly made: Rect
}

const frameText = ({ x, y, width, height }: Rect) => `${width}×${height} at ${x},${y}`

export async function morph(
  paper: Paper,
  kind: PageKind,
  back: WayBack | null,
  fadeRings: (instant: boolean) => void,
): Promise<WayBack | null> {
  const { window, shared, bus, changes, memory } = paper
  if (paper.kind === kind) {
    if (shared.get().kind !== kind) shared.set({ kind })
    return back
  }
  const { visible, minimized } = window.state()
  const instant = !visible || minimized || paper.host.desktop.reducedMotion()
  const time = (ms: number) => (instant ? 0 : ms)
  const from = paper.frame()
  const known = back?.kind === kind && sameFrame(back.made, from) ? back.from : null
  const target = known ?? morphTarget(from, kind, paper.edge(), paper.area(), memory.get().sizes?.[kind]?.width)
  const before = paper.kind
  paper.fittedFrom = null
  paper.morphing = true
  try {
    bus.tell(window, 'window.morph', { phase: 'out', ms: time(MORPH_TIMINGS.fadeOut - 10) })
    fadeRings(instant)
    await changes.pause(time(MORPH_TIMINGS.fadeOut + 10))
    paper.kind = kind
    shared.set({ kind })
    window.setLimits({ aspect: null })
    await changes.glide(target, time(MORPH_TIMINGS.frame))
    paper.applyLimits()
  } finally {
    // The veil takes all input: it must go whatever happened.
    paper.morphing = false
    paper.layout()
    const { width, height } = paper.frame()
    bus.tell(window, 'window.morph', { phase: 'in', ms: time(MORPH_TIMINGS.fadeIn), width, height })
  }
  paper.tellFitted()
  paper.remember(false)
  console.info(`[window] ${kind}: ${frameText(from)} → ${frameText(paper.frame())}`)
  return known ? null : { kind: before, from, made: paper.frame() }
}
