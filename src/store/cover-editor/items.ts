// What can be done with one layer of a cover, whatever its kind. Each is one step of the editor.
import { randomUuid } from '../../core/base/ids.ts'
import type { Point } from '../../core/base/rect.ts'
import { sameJson } from '../../core/base/same.ts'
import { toIsoSeconds } from '../../core/calendar/local-dates.ts'
import { clampToCover, normAngle, roundWithin, scaleBox } from '../../core/cover/boxes.ts'
import { type CoverDecoration, coverDecorations } from '../../core/cover/design.ts'
import { COPY_SHIFT, type CoverOperation } from '../../core/cover/edit.ts'
import { type CoverLayer, readCoverModel, topOfCover } from '../../core/cover/model.ts'
import { coverCopySpot, coverDecoLoc, coverDropSpot, coverPadLoc } from '../../core/cover/places.ts'
import { coverLimits } from '../../core/cover/tables.ts'
import { coverText } from '../../core/cover/texts.ts'
import { titleCentre } from '../../core/cover/title-layout.ts'
import { PAD_SIDE, PAD_SIZES, type PadSize } from '../../core/pads/geometry.ts'
import {
  addDeco,
  addPad,
  decoNamespaceAt,
  mergeLoc,
  PAD_DEFAULTS,
  padNamespaceAt,
  patchPadRecord,
  removePadRecord,
} from '../../core/pads/records.ts'
import { extRecord } from '../../core/records/ext-bag.ts'
import type { PlannerDraft } from '../../core/records/types.ts'
import { type CoverSelection, openCoverContext, selectCoverItem, setCoverStatus } from './state.ts'
import { applyCoverOp, editCoverExt, storedLayer } from './steps.ts'

/**
 * `back` and `front` take just the id; the label is the same for both directions.
 */
export function reorderCoverItem({ id }: CoverSelection, toFront: boolean): void {
  applyCoverOp(coverText('undo.order'), toFront ? { front: id } : { back: id })
}

/**
 * The title belongs to every cover and cannot be removed. Layers with an `ns` are pad or sticker
 * records and are edited as such, while photos and text boxes go through a cover operation.
 */
export function removeCoverItem(selection: CoverSelection): void {
  const layer = storedLayer(selection)
  if (!layer || layer.kind === 'title') return
  const label = coverText('undo.remove')
  if ('ns' in layer) editCoverExt(label, (data) => removePadRecord(data, layer.ns, layer.id))
  else applyCoverOp(label, { remove: layer.id })
  // The selection is dropped only if the layer is really gone. When the removal was refused, it
  // stays selected.
  if (!storedLayer(selection)) selectCoverItem(null)
}

/**
 * For pads and stickers the spread carries over look, size, angle and text, and the shifted spot
 * replaces x and y. `addItem` ignores the old id and height, so the copy gets its own id and lies
 * on top.
 */
export function duplicateCoverItem(selection: CoverSelection): void {
  const layer = storedLayer(selection)
  if (!layer || layer.kind === 'title') return
  if ('ns' in layer) addItem(coverText('duplicate'), { ...layer, ...coverCopySpot(layer, COPY_SHIFT) })
  else addCoverLayer(coverText('duplicate'), { duplicate: layer.id })
}

/** Runs an operation that makes one photo or text box, and selects that. */
export function addCoverLayer(label: string, operation: CoverOperation): boolean {
  // The id is drawn here and not inside the operation, because it is the only handle for finding
  // the new layer afterwards and selecting it.
  const id = randomUuid()
  const made = applyCoverOp(label, operation, { newId: () => id }) === 'done'
  if (made) selectCoverItem(storedLayer({ id }))
  return made
}

// Pads and stickers

export const addCoverSticker = (k: string, at: Point = freeSpot()): boolean =>
  addItem(coverText('undo.sticker'), { kind: 'deco', k, ...at })

/**
 * The point is the middle of the pad, but pads are stored by their corner, so half a side is taken
 * off both ways. With a side of 200, x 638 would become 538.
 */
export function addCoverPad(look: string, sz: PadSize = 's', { x, y }: Point = freeSpot()): boolean {
  return addItem(coverText('undo.sticker'), { kind: 'pad', look, sz, x: x - PAD_SIDE[sz] / 2, y: y - PAD_SIDE[sz] / 2 })
}

/** A step aside from those that came before. */
function freeSpot(): Point {
  // Five places in a diagonal, 30 apart, then round again: with 0 items the spot is 638/1000, with
  // 4 it is 758/1120, and with 5 it is 638/1000 once more. This keeps items added in a row from
  // hiding each other.
  const step = (coverDecorations(openCoverContext() ?? {}).length % 5) * 30
  return { x: 638 + step, y: 1000 + step }
}

/**
 * Adds a pad or sticker on top of everything, selects it, and answers whether it is really there.
 * Fields left out of `item` get the defaults below.
 */
function addItem(label: string, item: Partial<CoverDecoration> & Pick<CoverDecoration, 'kind' | 'x' | 'y'>): boolean {
  const book = openCoverContext()
  if (!book) return false
  const { kind, k, s = 100, r = 0, sz = 's', look, text = '', fold = false } = item
  const items = coverDecorations(book)
  // Only stickers are counted against this limit, so pads pass. The check comes before any edit,
  // and a refused sticker leaves no step behind.
  if (kind === 'deco' && items.filter((other) => other.kind === kind).length >= coverLimits.stickers) {
    setCoverStatus(coverText('stickersFull'), true)
    return false
  }
  // One clock reading serves both the record's time and its namespace, so the two cannot disagree.
  // `sz` is filled in because the item may lack it when the drop spot is worked out.
  const [id, now, spot] = [randomUuid(), new Date(), coverDropSpot({ ...item, sz }, 'daily')]
  const stacked = { t: toIsoSeconds(now), z: topOfCover(readCoverModel(book), items) + 1 }
  editCoverExt(label, (data) => {
    const { ok } =
      kind === 'deco'
        ? addDeco(data, decoNamespaceAt(now), id, { ...stacked, loc: coverDecoLoc(spot), k: k ?? 'base/star', s, r })
        : addPad(data, padNamespaceAt(now), id, {
            ...stacked,
            loc: coverPadLoc(spot),
            look: look ?? PAD_DEFAULTS.look,
            sz,
            text,
            fold,
          })
    // The edit itself cannot return this refusal to the caller, so the message is set from inside
    // it.
    if (!ok) setCoverStatus(coverText('monthFull'), true)
  })
  // Success is judged by looking the id up. That covers a full namespace as well as an edit that
  // was not stored.
  const made = storedLayer({ id })
  if (made) selectCoverItem(made)
  return made !== null
}

/**
 * Writes only what differs from `before`, so that fields changed elsewhere in the meantime are not
 * overwritten with old values. Angle 0 and an unfolded pad are written as null instead of 0 or
 * false.
 */
function writeItem(data: PlannerDraft, before: CoverDecoration, item: CoverDecoration): void {
  const { kind, ns, id, sz, fold } = item
  // Rounded and limited before the comparison: a scale pushed past its limit ends on the limit,
  // and if it was there already, nothing is written.
  const [s, r] = [roundWithin(item.s, coverLimits.stickerScale), normAngle(item.r)]
  const loc = (kind === 'pad' ? coverPadLoc : coverDecoLoc)(coverDropSpot(item, 'daily'))
  patchPadRecord(data, ns, id, {
    ...((item.x !== before.x || item.y !== before.y) && { loc: mergeLoc(extRecord(data, ns, id)?.loc, loc) }),
    ...(s !== before.s && { s }),
    ...(r !== before.r && { r: r || null }),
    ...(sz !== before.sz && { sz }),
    ...(fold !== before.fold && { fold: fold || null }),
  })
}

// Place, size and angle

/** Stores those of a layer as they are given, within their limits. */
export function placeCoverLayer(label: string, layer: CoverLayer, merge?: object): void {
  // The layer given is the wanted state and this is the stored one. For pads, stickers and the
  // title the difference decides what is written, and if the layer has vanished meanwhile, nothing
  // is.
  const before = storedLayer(layer)
  if (layer.kind === 'photo' || layer.kind === 'text') {
    const { id, box } = layer
    applyCoverOp(label, { setBox: { id, box, ...(layer.kind === 'text' && { fs: layer.fs }) } }, { merge })
  } else if (layer.kind !== 'title') {
    if (before && 'ns' in before) editCoverExt(label, (data) => writeItem(data, before, layer), merge)
  } else if (before?.kind === 'title') {
    // Both centres are clamped before they are compared, so a title pushed further against the
    // edge it already touches does not count as moved. Place and form are two operations, and
    // `merge` is what can join them.
    const centre = clampToCover(titleCentre(layer))
    if (!sameJson(centre, clampToCover(titleCentre(before)))) applyCoverOp(label, { titleMove: centre }, { merge })
    applyCoverOp(label, { title: { r: layer.r, size: layer.size } }, { merge })
  }
}

/**
 * Passing the same `merge` object again, as for a key held down, joins the moves into one step.
 * The position sits in a different spot for each kind: `xy` as a centre for the title, x and y on
 * pads and stickers, `box` for the rest.
 */
export function moveCoverItem(selection: CoverSelection, dx: number, dy: number, merge?: object): void {
  const layer = storedLayer(selection)
  if (!layer) return
  const moved = <At extends Point>(at: At): At => ({ ...at, x: at.x + dx, y: at.y + dy })
  const next =
    layer.kind === 'title'
      ? { ...layer, xy: moved(titleCentre(layer)) }
      : 'ns' in layer
        ? moved(layer)
        : { ...layer, box: moved(layer.box) }
  placeCoverLayer(coverText('undo.move'), next as CoverLayer, merge)
}

/**
 * Photos and text boxes keep their angle in the box, the others on the layer itself.
 */
export const angleOf = (layer: CoverLayer): number => ('box' in layer ? layer.box.r : layer.r)

/** Pads do not turn. */
export function turnCoverItem(selection: CoverSelection, angle: (before: number) => number): void {
  // The angle comes as a function of the present one, so a caller can add to it or ignore it and
  // set a fixed angle.
  const layer = storedLayer(selection)
  if (!layer || layer.kind === 'pad') return
  const r = angle(angleOf(layer))
  placeCoverLayer(
    coverText('undo.rotate'),
    ('box' in layer ? { ...layer, box: { ...layer.box, r } } : { ...layer, r }) as CoverLayer,
  )
}

export const rotateCoverItem = (selection: CoverSelection, degrees: number): void =>
  turnCoverItem(selection, (before) => before + degrees)

/**
 * A factor above 1 enlarges. The new size is worked out from the stored layer, so repeated calls
 * multiply.
 */
export function resizeCoverItem(selection: CoverSelection, factor: number): void {
  const layer = storedLayer(selection)
  if (layer) placeCoverLayer(coverText('undo.resize'), scaled(layer, factor))
}

/**
 * No limits are applied here, since `placeCoverLayer` stores the result within them. A text box is
 * scaled by its font size alone; its box stays as it was.
 */
function scaled(layer: CoverLayer, factor: number): CoverLayer {
  switch (layer.kind) {
    case 'photo':
      return { ...layer, box: scaleBox(layer.box, factor) }
    case 'text':
      return { ...layer, fs: layer.fs * factor }
    case 'title':
      return { ...layer, size: layer.size * factor }
    case 'deco':
      return { ...layer, s: layer.s * factor }
    case 'pad':
      // Pads have fixed sizes, so any factor above 1 means one size up, be it 1.1 or 3. Past
      // either end of the list the lookup gives undefined, and the pad keeps its size.
      return { ...layer, sz: PAD_SIZES[PAD_SIZES.indexOf(layer.sz) + (factor > 1 ? 1 : -1)] ?? layer.sz }
  }
}
