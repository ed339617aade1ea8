// From one kind of page to another, and from one page to two: a veil of paper comes over the page, the window glides to its new
// shape, the veil goes.
import type { Rect } from '../../core/base/rect.ts'
import { spreadPageWidth, spreadSizeOf } from '../../core/page/spread.ts'
import type { PageKind } from '../../core/records/types.ts'
import { MORPH_TIMINGS } from '../../core/window/motion.ts'
import { clampFrameToArea, morphTarget, pageSizeFor } from '../../core/window/page-frames.ts'
import { sameFrame } from '../../core/window/rects.ts'
import { spreadTarget } from '../../core/window/spread-frames.ts'
import { changeFitted, nameOfShape, type Shape } from './fit.ts'
import type { Paper } from './paper.ts'
import { endSolo, wantsSpread } from './spread.ts'

/** A view that has crashed draws no veil any more. */
const COVERED_WITHIN_MS = 4000

type FadeRings = (instant: boolean) => void

const sizeText = ({ width, height }: Rect) => `${width}×${height}`
const frameText = (frame: Rect) => `${sizeText(frame)} at ${frame.x},${frame.y}`

export async function morph(paper: Paper, kind: PageKind, fadeRings: FadeRings): Promise<void> {
  const { shared, memory } = paper
  if (paper.kind === kind) {
    if (shared.get().kind !== kind) shared.set({ kind })
    return
  }
  await endSolo(paper)
  const from = paper.frame()
  const spread = wantsSpread(paper, kind)
  const [edge, area, width] = [paper.edge(), paper.area(), memory.get().sizes?.[kind]?.width]
  const target = spread
    ? twoPages(paper, pageSizeFor(kind, area, edge, width).width)
    : morphTarget(from, kind, edge, area, width)
  await underVeil(paper, { kind, spread }, target, fadeRings)
  console.info(`[window] ${kind}: ${frameText(from)} → ${frameText(paper.frame())}`)
}

/** Shows two pages or one, as they are wanted now. */
export async function reshape(paper: Paper, fadeRings: FadeRings): Promise<void> {
  const spread = wantsSpread(paper, paper.kind)
  if (paper.fold || spread === paper.spread) return
  await endSolo(paper)
  const from = paper.frame()
  const target = spread ? twoPages(paper, from.width) : onePage(paper)
  if (spread) paper.singleWidth = from.width
  await underVeil(paper, { kind: paper.kind, spread }, target, fadeRings)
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
  const [frame, edge, area] = [paper.frame(), paper.edge(), paper.area()]
  const width = paper.memory.get().sizes?.daily?.width ?? paper.singleWidth ?? spreadPageWidth(frame.width)
  return clampFrameToArea({ ...frame, ...pageSizeFor('daily', area, edge, width) }, 'daily', edge, area)
}

/** On another screen, or with the palette on another side, the window has not lain anywhere yet. */
const keyOfPlace = ({ edge, area }: Paper, shape: Shape) =>
  [nameOfShape(shape), edge(), ...Object.values(area())].join()

/** Where the window lay in that shape, unless a person has moved it since. */
export function wayBack(paper: Paper, next: Shape): Rect | undefined {
  const { lay, put } = paper
  const frame = paper.frame()
  if (!put || !sameFrame(put, frame)) lay.clear()
  lay.set(keyOfPlace(paper, paper), frame)
  return lay.get(keyOfPlace(paper, next))
}

/** To the `target`, or rather to where the window lay in that shape. */
async function underVeil(paper: Paper, next: Shape, target: Rect, fadeRings: FadeRings): Promise<void> {
  const { window, shared, bus, changes } = paper
  const { visible, minimized } = window.state()
  const isSeen = visible && !minimized
  const instant = !isSeen || paper.host.desktop.reducedMotion()
  const time = (ms: number) => (instant ? 0 : ms)
  const [fitted, back] = [changeFitted(paper, next), wayBack(paper, next)]
  const to = fitted?.frame ?? back ?? target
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
  paper.put = paper.frame()
  paper.fittedFrom = fitted?.from ?? null
  paper.tellFitted()
  paper.remember(false)
}
