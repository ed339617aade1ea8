// Pictures of pages and pads for the widgets, drawn by the components that the app itself shows. They are mostly made while the
// app is out of sight, so nothing here waits for a frame.
import type { Rect } from '../../core/base/rect.ts'
import { padInkOf } from '../../core/ink/on-pad.ts'
import { PAD_SIDE } from '../../core/pads/geometry.ts'
import { PAGE_DESIGN_SIZE } from '../../core/page/sizes.ts'
import type { HasExt } from '../../core/records/ext-bag.ts'
import type { WidgetPad } from '../../core/widgets/pads.ts'
import { widgetImageSize, type WidgetPadMeta, widgetPageMeta } from '../../core/widgets/pictures.ts'
import type { WidgetPageJob } from '../../core/widgets/plan.ts'
import { drawBindingRings } from '../../paper/frame/draw-rings.ts'
import { PadItem } from '../../paper/pads/desk/pad-item.tsx'
import { PageFace } from '../../paper/page-face.tsx'
import { type PictureSize, renderPagePicture } from '../../paper/picture/page-picture.ts'
import { withStillDrawing } from '../../paper/picture/still-page.tsx'
import { FixedToday } from '../../ui/state/today.ts'

const PAD_SCALE = 0.75
/** Of a pad's side, on each of its sides: for its ears, its tilt and its shadow. */
const PAD_MARGIN = 0.25
/** Pixels up to this opacity are no part of a pad. */
const FAINT = 8

export async function bakeWidgetPage(job: WidgetPageJob) {
  const { kind } = job.pos
  const { k, margin, width, height, paper } = widgetImageSize(kind)
  const drawing = (
    <FixedToday value={job.calendarDay}>
      <PageFace {...job.pos} scale={k / devicePixelRatio} interactive={false} tabs />
    </FixedToday>
  )
  const sheet = await withStillDrawing(drawing, (holder) => {
    const page = holder.querySelector<HTMLElement>('[data-page-kind]')!
    if (!job.pads)
      for (const layer of page.querySelectorAll<HTMLElement>('[data-paper-pads], [data-ink-layer]'))
        layer.style.display = 'none'
    return pictureOf(page, { ...PAGE_DESIGN_SIZE[kind], pixelWidth: paper.w, pixelHeight: paper.h })
  })
  const png = pngOf(sheet, { x: -paper.x, y: -paper.y, width, height }, (surface) =>
    drawBindingRings(surface, { kind, u: k, outside: margin }, 1),
  )
  return { png, meta: widgetPageMeta(job, new Date()) }
}

export async function bakeWidgetPad(pad: WidgetPad, data: HasExt): Promise<{ png: string; meta: WidgetPadMeta }> {
  const { id, sz, look, text, al, tsz } = pad
  const side = Math.round(PAD_SIDE[sz] * PAD_SCALE)
  const margin = Math.round(side * PAD_MARGIN)
  const square = side + 2 * margin
  const drawing = (
    <div style={{ boxSizing: 'border-box', width: square, height: square, padding: margin }}>
      <PadItem {...{ id, sz, look, text, al, tsz, side }} {...padInkOf(data, id)} />
    </div>
  )
  const size = { width: square, height: square, pixelWidth: square, pixelHeight: square }
  const whole = await withStillDrawing(drawing, (holder) => pictureOf(holder.querySelector('div')!, size, true))
  const box = paintedBox(whole)
  return { png: pngOf(whole, box), meta: { v: 1, id, w: box.width, h: box.height, side, sz } }
}

async function pictureOf(element: HTMLElement, size: PictureSize, clear = false): Promise<HTMLCanvasElement> {
  const picture = await renderPagePicture(element, size, { clear, unseen: true })
  if (!picture.ok) throw new Error(picture.error)
  return picture.canvas
}

/** A part of the source, which may reach beyond it, as Base64. The source is used up. */
function pngOf(source: HTMLCanvasElement, part: Rect, finish?: (surface: CanvasRenderingContext2D) => void): string {
  const canvas = Object.assign(document.createElement('canvas'), { width: part.width, height: part.height })
  const surface = canvas.getContext('2d', { willReadFrequently: true })
  if (!surface) throw new Error('no 2D canvas')
  surface.drawImage(source, -part.x, -part.y)
  finish?.(surface)
  const address = canvas.toDataURL('image/png')
  // A phone is slow to take the memory of canvases back by itself.
  canvas.width = source.width = 0
  return address.slice(address.indexOf(',') + 1)
}

function paintedBox(canvas: HTMLCanvasElement): Rect {
  const { width, height, data } = canvas.getContext('2d')!.getImageData(0, 0, canvas.width, canvas.height)
  let [left, top, right, bottom] = [width, height, -1, -1]
  for (let y = 0; y < height; y++)
    for (let x = 0; x < width; x++) {
      if (data[4 * (y * width + x) + 3]! <= FAINT) continue
      left = Math.min(left, x)
      right = Math.max(right, x)
      top = Math.min(top, y)
      bottom = y
    }
  if (right < 0) throw new Error('nothing was painted')
  return { x: left, y: top, width: right - left + 1, height: bottom - top + 1 }
}
