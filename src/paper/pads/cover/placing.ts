// New pads and stickers on the cover.
import { randomUuid } from '../../../core/base/ids.ts'
import { type Point, rectContains } from '../../../core/base/rect.ts'
import { COVER_DESIGN_LIMITS, coverDecorations } from '../../../core/cover/design.ts'
import { readCoverModel, topOfCover } from '../../../core/cover/model.ts'
import { coverPadText } from '../../../core/cover/pad-texts.ts'
import {
  coverDecoLoc,
  coverDropSpot,
  coverPadLoc,
  type CoverPoint,
  defaultCoverSpot,
} from '../../../core/cover/places.ts'
import { PAD_SIDE, type PadSize } from '../../../core/pads/geometry.ts'
import { PAD_DEFAULTS } from '../../../core/pads/records.ts'
import { currentPos } from '../../../store/nav/nav-store.ts'
import { plannerStore } from '../../../store/planner-store.ts'
import { showInfo } from '../../../ui/overlays/toast.ts'
import { endEdit } from '../../../ui/state/editing.ts'
import { frameOf, topBandOf } from '../layer/live-layers.ts'
import { type FxAsk, queuePadFx } from '../motion/queue.ts'
import { showHiddenPads } from '../notices.ts'
import { readyBookId } from '../page-in-front.ts'
import type { PaperItemRef } from '../selection.ts'
import { beginNewPadWriting } from '../writing.ts'

const COVER_PAD_SIZE: PadSize = 's'

export function coverFrontShown(): boolean {
  const { front, kind } = currentPos()
  return front === 'cover' && kind !== 'monthly'
}

/** What to store for an item that is let go with its middle at a point of the window; null beside every cover. */
export function coverPointAt(
  clientX: number,
  clientY: number,
  kind: CoverPoint['kind'],
  sz = COVER_PAD_SIZE,
): Point | null {
  for (const cover of document.querySelectorAll<HTMLElement>('[data-cover-paper]')) {
    const frame = frameOf(cover)
    if (!frame || !rectContains(cover.getBoundingClientRect(), { x: clientX, y: clientY })) continue
    const half = kind === 'pad' ? PAD_SIDE[sz] / 2 : 0
    const point = { kind, sz, x: (clientX - frame.left) / frame.u - half, y: (clientY - frame.top) / frame.u - half }
    return coverDropSpot(point, cover.dataset.coverFace === 'daily' ? 'daily' : 'weekly', topBandOf(frame))
  }
  return null
}

export interface NewOnCover {
  readonly at?: Point | null
  readonly k?: string
  /** A sticker's size in percent. */
  readonly s?: number
  readonly look?: string
  readonly sz?: PadSize
  readonly fx?: FxAsk
}

/** A level above all that is on the open planner's cover, its photos, texts and title too. */
export function aboveCover(): number {
  const { data } = plannerStore.getState()
  return topOfCover(readCoverModel({ name: '', cover: 0, ext: data.ext }), coverDecorations(data)) + 1
}

/** Above everything that is there. Null when it was refused. */
export function placeOnCover(bookId: string, kind: CoverPoint['kind'], options: NewOnCover = {}): PaperItemRef | null {
  const { k = 'base/star', s = 100, look = PAD_DEFAULTS.look, sz = COVER_PAD_SIZE, fx = { move: 'appear' } } = options
  const items = coverDecorations(plannerStore.getState().data)
  if (kind === 'deco' && items.filter((item) => item.kind === kind).length >= COVER_DESIGN_LIMITS.stickers) return null
  const spot = options.at ?? coverDropSpot({ kind, sz, ...defaultCoverSpot(kind, items.length) }, 'daily')
  const item = { id: randomUuid(), z: aboveCover() }
  queuePadFx(item.id, fx)
  const made =
    kind === 'deco'
      ? plannerStore.pads.createDeco(bookId, { ...item, loc: coverDecoLoc(spot), k, s })
      : plannerStore.pads.create(bookId, { ...item, loc: coverPadLoc(spot), look, sz })
  if (!made.ok) return null
  showHiddenPads()
  return { kind, bookId, ns: made.ns, id: item.id }
}

/** The same for a person's click or drop, who writes on a new pad at once and is told when it did not work. */
export function stickOnCover(kind: CoverPoint['kind'], options: NewOnCover): boolean {
  const bookId = readyBookId()
  if (!bookId || !coverFrontShown()) return false
  endEdit()
  const made = placeOnCover(bookId, kind, options)
  if (!made) showInfo(coverPadText('full'))
  else if (kind === 'pad') beginNewPadWriting(made)
  return made !== null
}
