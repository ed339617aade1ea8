// The size of a widget's picture, and what the widget is told of it so that it can lay its own controls over it.
import { DailyPageGeometry } from '../daily/layout.ts'
import type { PadSize } from '../pads/geometry.ts'
import { bindingEdgeOf, PAGE_DESIGN_SIZE } from '../page/sizes.ts'
import type { PageKind } from '../records/types.ts'
import type { WidgetPageJob } from './plan.ts'

/** Room for the rings beside the bound edge, in the units of the page. */
const BINDING_MARGIN = 46

export function widgetImageSize(kind: PageKind) {
  const design = PAGE_DESIGN_SIZE[kind]
  const upright = bindingEdgeOf(kind) === 'leading'
  const k = upright ? 900 / design.height : 1200 / design.width
  const margin = Math.ceil(BINDING_MARGIN * k)
  const [x, y] = upright ? [margin, 0] : [0, margin]
  const [w, h] = [Math.round(design.width * k), Math.round(design.height * k)]
  return { k, margin, width: x + w, height: y + h, paper: { x, y, w, h } }
}

export type WidgetPageMeta = ReturnType<typeof widgetPageMeta>

export function widgetPageMeta(job: WidgetPageJob, made: Date) {
  const { book, calendarDay, choice, slots, face, fallback, pads, nowLine, accent } = job
  const { kind, day } = job.pos
  const { k, width, height, paper } = widgetImageSize(kind)
  const { gridTop, timeLeft, timeRight, hourPitch } = DailyPageGeometry
  const design = PAGE_DESIGN_SIZE[kind]
  const place = slots
    ? { ...slots, shift: slots.slot - slots.base, canPrev: slots.slot > slots.lo, canNext: slots.slot < slots.hi }
    : { page: kind }
  return {
    v: 1,
    book,
    calendarDay,
    day,
    choice,
    ...place,
    geo: { gridTop, timeLeft, timeRight, hourPitch },
    kind,
    face,
    fallback,
    pads,
    nowLine,
    accent,
    design: { w: design.width, h: design.height },
    scale: k,
    size: { w: width, h: height },
    paper,
    made: made.toISOString(),
  }
}

export interface WidgetPadMeta {
  readonly v: 1
  readonly id: string
  /** The picture, which is cut to the pad with its shadow. */
  readonly w: number
  readonly h: number
  /** The pad itself, in pixels. */
  readonly side: number
  readonly sz: PadSize
}
