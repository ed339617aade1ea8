// From a point of the window to the page under it, and to where a carried pad or sticker would land there.
import { padTextArea } from '../../core/art/pad-art.ts'
import { PAD_SIDE, padSideFor, type PadSize, stickerSide } from '../../core/pads/geometry.ts'
import { dayOfPlace, type PaperPage } from '../../core/pads/paper-page.ts'
import { pagePointToLoc, PAPER_PERCENT, placeOnPage } from '../../core/pads/placing.ts'
import { monthDayWeekday, sideText } from '../../core/pads/side-texts.ts'
import type { PageKey } from '../../core/records/types.ts'
import { isTouchForm } from '../../ui/state/device.ts'
import { deskSpreadShown } from './desk-link.ts'
import { frameOf, type LayerFrame, liveLayers, topBandOf } from './layer/live-layers.ts'

/**
 * Leads from window pixels to page units and back. paperPageAt finds the live layer under a point
 * and gives the point in that page's units; the two landings pass this to the placing rules of the
 * core and scale the answer back to pixels. Each of them gives null where there is no page or no
 * place.
 */
export interface PaperHit extends LayerFrame {
  readonly page: PaperPage
  /** In units of the page. */
  readonly x: number
  readonly y: number
  readonly topBand: number
}

export function paperPageAt(clientX: number, clientY: number): PaperHit | null {
  for (const [layer, page] of liveLayers) {
    const frame = frameOf(layer)
    if (!frame) continue
    // With the page's left edge at 200 and 0.5 pixels to the unit, a pointer at 500 is at 600 on
    // the page.
    const [x, y] = [(clientX - frame.left) / frame.u, (clientY - frame.top) / frame.u]
    // Written as a negation so that NaN is turned away too. The edges belong to the page.
    if (!(x >= 0 && y >= 0 && x <= layer.offsetWidth && y <= layer.offsetHeight)) continue
    // Ends the search instead of going on, so no other layer is tried beneath this part.
    if (page.kind === 'insert' && page.part === 2 && deskSpreadShown() && !isTouchForm()) return null
    return { ...frame, page, x, y, topBand: topBandOf(frame) }
  }
  return null
}

/** Screen pixels for a unit of the page or the cover in front. */
export function paperScale(): number | null {
  // Page layers come before covers, and the first one that has a frame sets the scale.
  const papers = [...liveLayers.keys(), ...document.querySelectorAll<HTMLElement>('[data-cover-paper]')]
  return papers.map(frameOf).find((frame) => frame !== null)?.u ?? null
}

/** A square in the window. */
export interface Landing {
  readonly x: number
  readonly y: number
  readonly s: number
  /** Of a folded pad. */
  readonly h?: number
  readonly label: string | null
}

/**
 * Null for a place that belongs to no day.
 */
export function dropLabel(at: PageKey): string | null {
  const day = dayOfPlace(at)
  return day && sideText('drop.paperDay', { mdw: monthDayWeekday(day) })
}

export interface CarriedPad {
  readonly sz: PadSize
  readonly pr?: number | undefined
  readonly fold?: boolean | undefined
  readonly look?: string | null
}

/** For a pad with its centre at the point. */
export function padLanding(x: number, y: number, { sz, pr, fold, look }: CarriedPad): Landing | null {
  // The placing may move the pad from where it is held, so the corner is taken from its answer and
  // not from the pointer.
  const hit = paperPageAt(x, y)
  const placed = hit && pagePointToLoc(hit.page, hit, sz, hit.topBand, pr)
  if (!placed) return null
  const s = padSideFor(sz, hit.page.kind, pr) * hit.u
  return {
    x: hit.left + placed.x * hit.u,
    y: hit.top + placed.y * hit.u,
    s,
    ...(fold && { h: padTextArea(look, sz, s / PAD_SIDE[sz]).folded }),
    label: dropLabel(placed.loc.at),
  }
}

export function stickerLanding(x: number, y: number, scale = 100, pr: number = PAPER_PERCENT): Landing | null {
  const hit = paperPageAt(x, y)
  const placed = hit && placeOnPage(hit.page, { kind: 'deco', s: scale, pr }, hit.x, hit.y, hit.topBand)
  if (!placed) return null
  const s = stickerSide(scale, hit.page.kind, pr) * hit.u
  const [cx, cy] = [hit.left + placed.x * hit.u, hit.top + placed.y * hit.u]
  // Stickers are placed by their centre and a landing is given by its corner: a centre at 500 with
  // a side of 80 starts at 460.
  return { x: cx - s / 2, y: cy - s / 2, s, label: dropLabel(placed.loc.at) }
}
