// The one writer of a freely designed cover. Only what differs from the defaults is stored, and members of later versions stay.
import { deepCopy } from '../base/json.ts'
import { produceWith, settled } from '../base/produce.ts'
import { besideOriginal, type Point } from '../base/rect.ts'
import { sameJson } from '../base/same.ts'
import type { StoredImage } from '../images/stored.ts'
import { removePadRecord } from '../pads/records.ts'
import { extEntries, extNamespace, extPatch, extRecord, extRemove, extSet } from '../records/ext-bag.ts'
import type { ExtRecord, PlannerDraft } from '../records/types.ts'
import { rectsOverlap } from '../window/rects.ts'
import { clampToCover, type LayerBox, normAngle, roundWithin } from './boxes.ts'
import { hex6 } from './colours.ts'
import { COVER_PATTERNS, COVER_TITLE_DEFAULTS, coverDecorations, type CoverTitle, oneOf, subtitle } from './design.ts'
import { layerImageNamespace, layerImageOf, layerImagesOfExt } from './images.ts'
import { classicCropOf, type LayerCrop, readCrop, WHOLE_CROP } from './layer-crop.ts'
import {
  cleanLayerText,
  coverLookKey,
  type PaintedBackground,
  type PhotoLayer,
  readCoverBackground,
  readTextStyle,
  type TextStyle,
  type TitleLayer,
} from './layer-records.ts'
import { newPhotoPlace, newTextPlace, TEXT_WIDTH } from './free-place.ts'
import type { CoverFrame } from './materials.ts'
import { backgroundImageId, backgroundImageOf, type CoverBook, type CoverModel, readCoverModel } from './model.ts'
import { clearCoverPhotoIn, removePhotos } from './photo.ts'
import {
  COVER_INK,
  COVER_PAPER,
  COVER_SIZE,
  type CoverLayoutId,
  coverLayouts,
  coverLimits,
  FIRST_PHOTO_Z,
} from './tables.ts'
import { isFromTemplate } from './template-covers.ts'
import { nearestTitlePos, titleCardLayout } from './title-layout.ts'

export type NewImage = StoredImage & { readonly id: string }
/**
 * Has no `pos` or `xy`: the place of the title changes through `titlePos` and `titleMove`, which
 * keep the two in step.
 */
export type TitleChange = Partial<Pick<TitleLayer, keyof typeof titleDefaults>>
type Id = { readonly id: string }

interface Operations {
  setBg: PaintedBackground | { readonly kind: 'image'; readonly image: NewImage; readonly crop?: LayerCrop }
  bgCrop: LayerCrop
  /** Back to the band, in another cover colour if one is given. */
  classic: number | null
  addPhoto: { readonly image: NewImage; readonly at?: Point }
  fillSlot: Id & { readonly image: NewImage }
  /** Moves, resizes and turns. */
  setBox: Id & { readonly box: Partial<LayerBox>; readonly fs?: number }
  crop: Id & { readonly crop: LayerCrop }
  frame: Id & { readonly fr?: CoverFrame; readonly fc?: string; readonly cap?: string }
  /** Of any layer: also "title", a pad or a sticker. */
  front: string
  back: string
  remove: string
  duplicate: string
  addText: Partial<TextStyle> & { readonly text: string; readonly at?: Point }
  editText: Id & Partial<TextStyle> & { readonly text?: string }
  title: TitleChange
  titleMove: Point
  titlePos: CoverTitle['pos']
  template: CoverLayoutId
  reset: { readonly stickers: boolean }
  /** Deletes those of these pictures that no layer shows. */
  gc: readonly string[]
  /**
   * `tpl` is left out because only `template` sets it, together with the slots that belong to it.
   */
  lay: Partial<Omit<CoverModel['lay'], 'tpl'>>
}

/**
 * A union of objects with one key each, such as `{ front: 'L0' }`. Only the first key of an
 * operation is carried out.
 */
export type CoverOperation = { [Name in keyof Operations]: Pick<Operations, Name> }[keyof Operations]

/** The last three name the limit that is reached. */
export type CoverEditResult = 'done' | 'same' | 'missing' | 'empty' | 'photos' | 'texts' | 'items'

export interface CoverEditOptions {
  /**
   * Must give an id that the cover does not use yet, as a new layer is merged into whatever record
   * has that id.
   */
  readonly newId: () => string
  /** To the whole second. */
  readonly now: string
}

/** The book is the given one unless the result is "done". */
export function applyCoverEdit(book: CoverBook, operation: CoverOperation, options: CoverEditOptions) {
  // The work is done on a draft, so the caller's book stays as it was and comes back itself after
  // a refusal or an edit without effect.
  const { record, result } = produceWith(book, (draft) => editCoverIn(draft, operation, options))
  return { book: result === 'done' ? record : book, result }
}

/**
 * Writes into the book it is given, for callers that already hold a draft.
 */
export function editCoverIn(book: CoverBook, operation: CoverOperation, options: CoverEditOptions): CoverEditResult {
  // Taken before the first write. Handlers read from this and from the model made of it, and it is
  // what the outcome is compared with at the end.
  const before = { name: book.name, cover: book.cover, ext: settled(book.ext) }
  const [name, argument] = Object.entries(operation)[0]!
  const edit = { ...options, data: book as unknown as Edit['data'], before, model: readCoverModel(before) }
  const refusal = operations[name as keyof Operations](edit, argument as never)
  // A handler that returns nothing has not refused. Whether it did anything is decided by
  // comparing the cover number and the records, so writing a value that was already there gives
  // "same".
  return refusal ?? (book.cover === before.cover && sameJson(settled(book.ext), before.ext) ? 'same' : 'done')
}

/**
 * `data` is written to, while `before` and `model` keep the state from the start of the operation.
 * A step that needs an earlier step's result has to read it from `data`.
 */
interface Edit extends CoverEditOptions {
  readonly data: PlannerDraft & { cover: number }
  readonly before: CoverBook
  readonly model: CoverModel
}

type Refusal = Exclude<CoverEditResult, 'done' | 'same'> | void

const NS = 'cover'
const PHOTO_SIDE = 520
export const COPY_SHIFT = 30

const { pos: _, ...classicDefaults } = COVER_TITLE_DEFAULTS
const titleDefaults = { ...classicDefaults, r: 0, col: COVER_INK, al: 'c', vt: false }
/**
 * Taken from reading an empty record, so a field is left out exactly when the reader would fill in
 * the same value.
 */
const textDefaults = readTextStyle({})

export const newTextBox = (at: Point) => ({ ...clampToCover(at), w: TEXT_WIDTH, r: 0 })

/**
 * Each handler either returns a refusal or writes to `edit.data` and returns nothing. The mapped
 * type demands a handler for every operation.
 */
const operations: { readonly [Name in keyof Operations]: (edit: Edit, argument: Operations[Name]) => Refusal } = {
  setBg(edit, bg) {
    if (bg.kind === 'image') {
      const { id, mime, w, h, b64 } = bg.image
      // The test leaves out the new picture's own id, which is written on the next line.
      removePhotos(edit.data, (other) => other !== id)
      extSet(edit.data, 'photo', id, { mime, w, h, b64 })
      return setImageBackground(edit, id, bg.image, bg.crop)
    }
    const read = readCoverBackground(bg)
    if (!read) return 'missing'
    const pt = read.kind === 'pattern' && oneOf(COVER_PATTERNS, read.pt)
    removePhotos(edit.data)
    // The cover number of that moment is kept with the background. The look beside it is a pattern
    // only if the pattern is one of COVER_PATTERNS, and otherwise a plain colour.
    const stored = { ...withoutDefaults(read, { sh: 'lin' }), cc: edit.model.concept }
    setBackground(edit, stored, pt ? { kind: 'pattern', pt } : { kind: 'color' })
  },
  bgCrop(edit, crop) {
    const image = backgroundImageOf(edit.before)
    // The picture itself is needed and not just its id, because the crop of the classic look is
    // worked out from its width and height.
    return image ? setImageBackground(edit, backgroundImageId(edit.model.background)!, image, crop) : 'missing'
  },
  classic({ data }, colour) {
    extRemove(data, NS, 'bg')
    clearCoverPhotoIn(data)
    // Only a look that exists is changed, so a book without one does not gain a record.
    if (extRecord(data, NS, 'look')?.look) extPatch(data, NS, 'look', { look: { kind: 'color' } })
    // Null keeps the present cover number. Any other value is rounded and held between 0 and 8.
    if (colour !== null) data.cover = roundWithin(colour, [0, 8])
  },
  addPhoto(edit, { image, at }) {
    const { lay } = edit.model
    // Scales the longer side to PHOTO_SIDE: 4000 × 3000 becomes 520 × 390, before the limits for
    // boxes apply.
    const side = (length: number) => roundWithin((length * PHOTO_SIDE) / Math.max(image.w, image.h), coverLimits.box)
    const [w, h] = [side(image.w), side(image.h)]
    const box = { ...clampToCover(at ?? newPhotoPlace(edit.model, { width: w, height: h })), w, h, r: 0 }
    const photo = { k: 'photo', img: image.id, box, z: abovePhotos(edit), fr: frameOf(lay.fr) }
    // The picture is stored only once the layer is accepted. A refusal ends the expression before
    // `storeImage`, so no unused picture is left behind.
    return addLayer(edit, 'photos', photo) ?? storeImage(edit, image)
  },
  // The old crop goes, as it was chosen for the picture that is being replaced.
  fillSlot: (edit, { id, image }) =>
    patchLayer(edit, 'photos', id, { img: image.id, crop: undefined }) ?? storeImage(edit, image),
  setBox(edit, { id, box, fs }) {
    const layer = layerOf(edit, id)
    if (!layer) return 'missing'
    // A text has no height, so 0 stands in for it here. It is not written, since `h` is stored for
    // photos only.
    const wanted = { h: 0, ...layer.box, ...box }
    const side = (length: number) => roundWithin(length, coverLimits.box)
    // The stored box comes first, so that members this code does not know stay in it while the
    // known ones are replaced.
    const next = {
      ...(extRecord(edit.before, NS, id)!.box as ExtRecord),
      ...clampToCover(wanted),
      w: side(wanted.w),
      ...(layer.kind === 'photo' && { h: side(wanted.h) }),
      r: normAngle(wanted.r),
    }
    patch(edit, id, { box: next, ...(layer.kind === 'text' && fs !== undefined && layerStyle({ fs })) })
  },
  crop: (edit, { id, crop }) => patchLayer(edit, 'photos', id, { crop: storedCrop(crop) }),
  frame(edit, { id, fr, fc, cap }) {
    // A field that is not given must stay undefined instead of being cleaned, because undefined
    // means "leave as it is" further on.
    const given = { fr, fc: fc === undefined ? fc : hex6(fc), cap: cap === undefined ? cap : subtitle(cap) }
    return patchLayer(edit, 'photos', id, withoutDefaults(given, { fr: 'none', fc: COVER_PAPER, cap: '' }))
  },
  front: (edit, id) => restack(edit, id, 1),
  back: (edit, id) => restack(edit, id, -1),
  // Finds photos and texts only, so the title, pads and stickers give "missing". The picture of a
  // removed photo stays stored until `gc` is asked to delete it.
  remove: (edit, id) => (layerOf(edit, id) ? extRemove(edit.data, NS, id) : 'missing'),
  duplicate(edit, id) {
    const layer = layerOf(edit, id)
    if (!layer) return 'missing'
    const kind = layer.kind === 'photo' ? 'photos' : 'texts'
    // Copies the stored record instead of the model, which keeps unknown members. A copied photo
    // refers to the same picture, so nothing is stored twice.
    const copy = deepCopy(extRecord(edit.before, NS, id)!)
    const place = clampToCover(besideOriginal(layer.box, COPY_SHIFT, COVER_SIZE))
    return addLayer(edit, kind, { ...copy, box: { ...(copy.box as ExtRecord), ...place }, z: above(edit.model[kind]) })
  },
  addText(edit, { text: typed, at, ...style }) {
    const { model } = edit
    // The title is in the list in any case, so there is a highest layer even on an empty cover.
    const layers = [...model.photos, ...model.texts, model.title, ...coverDecorations(edit.before)]
    const [text, z] = [cleanLayerText(typed), above(layers)]
    if (!text) return 'empty'
    return addLayer(edit, 'texts', {
      k: 'text',
      text,
      box: newTextBox(at ?? newTextPlace(model, style)),
      z,
      ...layerStyle(style),
    })
  },
  editText(edit, { id, text: typed, ...style }) {
    const text = typed === undefined ? undefined : cleanLayerText(typed)
    if (text === '') return operations.remove(edit, id)
    return patchLayer(edit, 'texts', id, { ...(text && { text }), ...layerStyle(style) })
  },
  title(edit, { sub, size, no, r, col, ...rest }) {
    // Only fields that were given are cleaned and passed on. Those in `rest` need no rounding or
    // cleaning here.
    const given = {
      ...rest,
      ...(sub !== undefined && { sub: subtitle(sub) }),
      ...(size !== undefined && { size: roundWithin(size, coverLimits.titleSize) }),
      ...(no !== undefined && { no: roundWithin(no, coverLimits.no) }),
      ...(r !== undefined && { r: normAngle(r) }),
      ...(col !== undefined && { col: hex6(col) }),
    }
    patchTitle(edit, withoutDefaults(given, titleDefaults))
  },
  titleMove: (edit, point) => patchTitle(edit, titlePlace(point)),
  // Giving up `xy` returns the title to a fixed position, and "mid" is stored as no position at
  // all.
  titlePos: (edit, pos) => patchTitle(edit, { xy: undefined, pos: pos === 'mid' ? undefined : pos }),
  template(edit, tpl) {
    const { frame, title, slots } = coverLayouts[tpl]
    const fr = frameOf(frame)
    // The order matters: the title is moved before `makeRoom` checks what its card now covers, and
    // spare empty slots go before the photos are dealt out.
    patch(edit, 'lay', { tpl, fr })
    patchTitle(edit, { ...titlePlace(title), vt: title.vt })
    makeRoom(edit)
    const photos = photosToLayOut(edit, slots.length)
    // Photos fill the slots from the bottom up, and the remaining slots become photos without a
    // picture. As the model does not see the new ones, their heights are counted by hand: with two
    // photos and four slots, the last two get the first and second place above the photos.
    slots.forEach((slot, at) => {
      const box = { ...slot }
      if (at < photos.length) patch(edit, photos[at]!.id, { box, fr })
      else addLayer(edit, 'photos', { k: 'photo', box, fr, z: abovePhotos(edit) + at - photos.length })
    })
  },
  reset(edit, { stickers }) {
    const { data, before } = edit
    // Goes through the old state while deleting from the draft. Records of unknown kinds are left
    // alone.
    for (const [id, { k }] of extEntries(before, NS))
      if (id === 'title' || id === 'lay' || k === 'photo' || k === 'text') extRemove(data, NS, id)
    operations.classic(edit, null)
    if (stickers) for (const { ns, id } of coverDecorations(before)) removePadRecord(data, ns, id)
  },
  gc({ data, before }, images) {
    // What is in use is looked up here again, so a listed picture that a layer still shows is
    // kept.
    const used = layerImagesOfExt(before)
    for (const img of images) if (!used.has(img)) extRemove(data, layerImageNamespace(img), 'i')
  },
  lay: (edit, change) => patch(edit, 'lay', withoutDefaults(change, { head: true, mark: true, fr: 'none' })),
}

/** What came with a ready-made cover was laid out for that cover alone: it gives way to a layout, unless somebody has changed it. */
function makeRoom(edit: Edit): void {
  const { data, before } = edit
  for (const { ns, id } of coverDecorations(before))
    if (isFromTemplate(ns, id, extRecord(before, ns, id)!)) removePadRecord(data, ns, id)
  for (const { id } of edit.model.texts) if (isFromTemplate(NS, id, extRecord(before, NS, id)!)) extRemove(data, NS, id)
  // Read again from the draft, because `edit.model` still has the title where it was before the
  // layout moved it.
  const { card, tag } = titleCardLayout(readCoverModel({ ...before, ext: data.ext }).title)
  if (tag && rectsOverlap(card, tag)) patchTitle(edit, { tag: undefined })
}

/** Photos beyond the slots keep their places, but a slot of the layout before that nobody has filled goes. */
function photosToLayOut({ data, model: { photos } }: Edit, slots: number): readonly PhotoLayer[] {
  const empty = photos.filter(({ img }) => img === null)
  // Drops as many empty slots as there are photos too many, starting from the top. With four
  // photos, one of them empty, and two slots, two are too many: the empty one goes, and one filled
  // photo is left over and keeps its place.
  const spare = new Set(empty.slice(Math.max(0, empty.length - Math.max(0, photos.length - slots))))
  for (const { id } of spare) extRemove(data, NS, id)
  return photos.filter((photo) => !spare.has(photo))
}

/** The given fields as a patch: one that is null or has its default is there without a value. */
function withoutDefaults(given: object, defaults: object): ExtRecord {
  // Undefined means "not mentioned" and is dropped, whereas a default becomes a key with the value
  // undefined, which makes `patch` delete the field. So `{ fr: 'none', cap: 'a' }` turns into `{
  // fr: undefined, cap: 'a' }`.
  const fields = Object.entries(given).filter(([, value]) => value !== undefined)
  const isDefault = (field: string, value: unknown) => value === null || value === (defaults as ExtRecord)[field]
  return Object.fromEntries(fields.map(([field, value]) => [field, isDefault(field, value) ? undefined : value]))
}

function layerStyle(style: Partial<TextStyle>): ExtRecord {
  const read = readTextStyle({ ...style, fs: style.fs === undefined ? null : roundWithin(style.fs, coverLimits.fs) })
  // Reading fills in every field of a style. Those that were not given are filtered out again, or
  // a change of font would also reset the size.
  return withoutDefaults(Object.fromEntries(Object.entries(read).filter(([field]) => field in style)), textDefaults)
}

const frameOf = (fr: CoverFrame) => (fr === 'none' ? undefined : fr)
const storedCrop = (crop: unknown) => (sameJson(readCrop(crop), WHOLE_CROP) ? undefined : readCrop(crop))
/**
 * Needs at least one layer: the maximum of an empty list is -Infinity. `abovePhotos` therefore
 * checks first, and a duplicate has its original in the list.
 */
const above = (layers: readonly { z: number }[]) => Math.max(...layers.map(({ z }) => z)) + 1
const abovePhotos = ({ model }: Edit) => (model.photos.length ? above(model.photos) : FIRST_PHOTO_Z)
const layerOf = ({ model }: Edit, id: string) => [...model.photos, ...model.texts].find((layer) => layer.id === id)
/**
 * Reads the draft, so it sees what earlier steps of the same operation wrote.
 */
const storedRecord = ({ data }: Edit, id: string) => settled(extRecord(data, NS, id))

/** A record that is left empty goes. */
function patch(edit: Edit, id: string, fields: ExtRecord): void {
  const before = storedRecord(edit, id)
  // Fields set to undefined are lost in the copy, and this is how a patch deletes them.
  const next = deepCopy({ ...before, ...fields })
  if (!Object.keys(next).length) extRemove(edit.data, NS, id)
  else if (!sameJson(before, next)) extSet(edit.data, NS, id, next)
}

function patchLayer(edit: Edit, kind: 'photos' | 'texts', id: string, fields: ExtRecord): Refusal {
  // Going by the model keeps a crop from landing on a text, and a change from creating a record
  // under an unknown id.
  return edit.model[kind].some((layer) => layer.id === id) ? patch(edit, id, fields) : 'missing'
}

function patchTitle(edit: Edit, fields: ExtRecord): void {
  // The time is left out of the comparison, so setting a title to what it already is does not
  // renew it. If no other field remains, the time goes too and with it the record.
  const before = deepCopy({ ...storedRecord(edit, 'title'), t: undefined })
  const next = deepCopy({ ...before, ...fields })
  if (!sameJson(before, next)) patch(edit, 'title', { ...fields, t: Object.keys(next).length ? edit.now : undefined })
}

function titlePlace(point: Point): ExtRecord {
  const { x, y } = clampToCover(point)
  // Taken from the clamped height, so a title dropped outside the cover gets the position nearest
  // to where it really lies.
  const of = nearestTitlePos(y)
  return { xy: { x, y, of }, pos: of === 'mid' ? undefined : of }
}

/** A cover that two devices filled may be beyond a limit already. */
function addLayer(edit: Edit, kind: 'photos' | 'texts', record: ExtRecord): Refusal {
  // The first limit counts layers that could be read, the second all records of the cover,
  // including the title and unreadable ones.
  if (edit.model[kind].length >= coverLimits[kind]) return kind
  if (Object.keys(extNamespace(edit.data, NS)).length >= coverLimits.coverItems) return 'items'
  patch(edit, edit.newId(), { ...record, t: edit.now })
}

function storeImage({ data, before, now }: Edit, { id, mime, w, h, b64 }: NewImage): void {
  // A picture already stored under this id is not written again and keeps its earlier time.
  if (!layerImageOf(before, id)) extSet(data, layerImageNamespace(id), 'i', { mime, w, h, b64, t: now })
}

/** With the classic look that comes closest, for versions without free covers. */
function setBackground(edit: Edit, bg: ExtRecord, look: ExtRecord): void {
  // The look has to be written first, as the background records the key of the look stored with
  // it. If the look is later replaced by another, the keys differ and the background gives way.
  patch(edit, 'look', { look: { ...look, by: 'v2' } })
  patch(edit, 'bg', { bg: { ...bg, of: coverLookKey(storedRecord(edit, 'look')) } })
}

function setImageBackground(edit: Edit, img: string, size: Pick<StoredImage, 'w' | 'h'>, crop?: LayerCrop): void {
  const look = { kind: 'photo', photo: img, crop: classicCropOf(size, readCrop(crop)) }
  setBackground(edit, { kind: 'image', img, crop: storedCrop(crop) }, look)
}

function restack(edit: Edit, id: string, way: 1 | -1): Refusal {
  const { photos, texts, title } = edit.model
  const all = [...photos, ...texts, title, ...coverDecorations(edit.before)]
  const layer = all.find((one) => one.id === id)
  if (!layer) return 'missing'
  // Multiplying by `way` lets one formula serve both directions. To the front, 3 among 5 and 7
  // becomes 8; to the back, 3 among 5 and -2 becomes -3. A layer already beyond all others keeps
  // its number. Adding 0 turns a possible -0 into 0.
  const z =
    way * Math.max(way * layer.z, ...all.filter((other) => other !== layer).map((other) => way * other.z + 1)) + 0
  if (z === layer.z) return
  // Pads and stickers carry the namespace they are stored in. Everything else is a record of the
  // cover.
  if ('ns' in layer) extPatch(edit.data, layer.ns, id, { z })
  else patch(edit, id, { z })
}
