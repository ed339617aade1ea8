// A page as a picture on a canvas, with its fonts inside: for turning, for the open book, to be shared and printed.

import type { Size } from '../../core/base/rect.ts'
import { PAPER_INK } from '../../core/page/colours.ts'
import { partsLoaded } from '../../ui/first-need.tsx'
import { buildPageFontCss } from './fonts/font-css.ts'
import { pagePictureCss, pagePictureRootStyle } from './page-css.ts'
import { cleanPageCopy, pagePictureSvg } from './page-markup.ts'

export interface PictureSize extends Size {
  readonly pixelWidth: number
  readonly pixelHeight: number
}

/** Milliseconds of each step, and sizes of what travels along. */
export type PictureSteps = Partial<Record<string, number>>

export interface PictureOptions {
  /** Whoever takes more than one picture keeps it. */
  readonly canvas?: HTMLCanvasElement
  /** SVG drawn over the page, in its units. */
  readonly extra?: string
  /** Only this part of the page is painted: an SVG path in its units. */
  readonly clip?: string | null
  /** No paper lies under it. */
  readonly clear?: boolean
  /** The window may be out of sight, where it gets no frames. */
  readonly unseen?: boolean
  readonly steps?: PictureSteps
}

export type PagePicture =
  | { readonly ok: true; readonly canvas: HTMLCanvasElement }
  | { readonly ok: false; readonly error: string }

export async function renderPagePicture(
  page: HTMLElement,
  { width, height, pixelWidth: pw, pixelHeight: ph }: PictureSize,
  options: PictureOptions = {},
): Promise<PagePicture> {
  const { canvas = document.createElement('canvas'), extra = '', clip = null, clear, unseen, steps = {} } = options
  await partsLoaded()
  let last = performance.now()
  const step = (name: string) => {
    const now = performance.now()
    steps[name] = (steps[name] ?? 0) + now - last
    last = now
  }
  const [w0, h0] = [page.offsetWidth || width, page.offsetHeight || height]
  const copy = await cleanPageCopy(page)
  step('copy')
  const fonts = await buildPageFontCss(copy)
  Object.assign(steps, { handKB: fonts.handKB, pretendardKB: fonts.pretendardKB, families: fonts.families })
  step('fonts')
  const address = pagePictureSvg({
    xhtml: new XMLSerializer().serializeToString(copy),
    w0,
    h0,
    pw,
    ph,
    fontsEncoded: fonts.encoded,
    css: pagePictureCss(copy),
    root: pagePictureRootStyle(),
    extra,
    zoom: devicePixelRatio,
  })
  steps.svgKB = Math.round(address.length / 1024)
  step('encode')
  const image = await decode(address, unseen)
  if (!image) return { ok: false, error: 'the page picture did not decode' }
  step('decode')

  // Setting a size gives the canvas new memory, whose first filling takes longer than the drawing.
  if (canvas.width !== pw) canvas.width = pw
  if (canvas.height !== ph) canvas.height = ph
  const surface = canvas.getContext('2d', { alpha: Boolean(clip || clear) })
  if (!surface) return { ok: false, error: 'no 2D canvas' }
  surface.save()
  if (clip) {
    surface.clearRect(0, 0, pw, ph)
    const scaled = new Path2D()
    scaled.addPath(new Path2D(clip), new DOMMatrix([pw / w0, 0, 0, ph / h0, 0, 0]))
    surface.clip(scaled)
  }
  surface.fillStyle = PAPER_INK.paper
  if (!clear) surface.fillRect(0, 0, pw, ph)
  surface.drawImage(image, 0, 0)
  surface.restore()
  step('draw')
  return { ok: true, canvas }
}

async function decode(address: string, unseen = false): Promise<HTMLImageElement | null> {
  const image = new Image()
  image.src = address
  try {
    await (unseen ? new Promise((onload, onerror) => Object.assign(image, { onload, onerror })) : image.decode())
  } catch {
    return null
  }
  // Only after this are the fonts of a new picture there; without it the first one has no text.
  await new Promise((done) => setTimeout(done))
  return image
}
