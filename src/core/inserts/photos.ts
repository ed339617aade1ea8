// Photos on the pages of a diary. A picture is stored once, however many photos show it.
import { remembered } from '../base/produce.ts'
import { sameJson } from '../base/same.ts'
import { DAY_MS } from '../base/waits.ts'
import { monthKeyAt } from '../calendar/day-key.ts'
import { toIsoSeconds } from '../calendar/local-dates.ts'
import { PHOTO_BUDGET } from '../images/plans.ts'
import { base64Bytes, type StoredImage } from '../images/stored.ts'
import {
  type DiaryPhoto,
  isSide,
  parseDiaryPhoto,
  type PhotoCrop,
  type PhotoFrame,
  PHOTO_LIMITS,
} from '../photos/record.ts'
import {
  type ExtEntry,
  extList,
  extNames,
  extPatch,
  extRecord,
  extRemove,
  extSet,
  type HasExt,
} from '../records/ext-bag.ts'
import { namespaceIndex } from '../records/per-namespace.ts'
import type { ExtRecord, PlannerDraft } from '../records/types.ts'
import { ensureKeepRecord, pageGroupOfPart, PHOTO_NS_PATTERN } from './attachments.ts'
import { byStackOrder, orderAbove, partLayerOrders } from './stacking.ts'

export interface PhotoPicture extends StoredImage {
  readonly id: string
}

/** It stays the same object until its photo changes. */
export interface PlacedPhoto extends ExtEntry {
  readonly read: DiaryPhoto
}

export interface PhotoPlacement {
  readonly pageId: string
  readonly part?: 1 | 2
  readonly x: number
  readonly y: number
  readonly w: number
  readonly h: number
  readonly r?: number
  readonly cr: PhotoCrop
  readonly fr?: PhotoFrame
  readonly ft?: string | null
  readonly cap?: string
}

export type PhotoChange = Partial<Omit<PhotoPlacement, 'pageId' | 'part'>>

export type PhotoResult =
  | { readonly ok: true; readonly ns: string; readonly id: string }
  | { readonly ok: false; readonly refused: 'full' | 'budget' | 'page' }

const PICTURES = /^dimg-[0-9a-f]{27}$/
const KEEP_UNUSED_MS = DAY_MS

export const photoImageNamespace = (id: string) => `dimg-${id}`

// Reading

function placed(entry: ExtEntry): PlacedPhoto | null {
  const read = parseDiaryPhoto(entry.item)
  return read && { ...entry, read }
}

const placedPhotos = namespaceIndex(PHOTO_NS_PATTERN, placed, ({ read }) => read.at)

const stacked = remembered((photos: readonly PlacedPhoto[]) => {
  const all = photos.toSorted(byStackOrder)
  return { all, 1: all.filter(({ read }) => read.part === 1), 2: all.filter(({ read }) => read.part === 2) }
})

export const allInsertPhotos = (data: HasExt): readonly PlacedPhoto[] => placedPhotos.all(data)

/** The lowest first. Cheap enough for every key press, and the same list while the photos of its month are. */
export function photosOnInsertPage(data: HasExt, pageId: string, part: 1 | 2 | 'all' = 1): readonly PlacedPhoto[] {
  return stacked(placedPhotos.at(data, `i:${pageId}`))[part]
}

export function readInsertPhoto(data: HasExt, ns: string, id: string): PlacedPhoto | null {
  const item = extRecord(data, ns, id)
  return item && placed({ ns, id, item })
}

const readPicture = remembered(({ mime, w, h, b64 }: ExtRecord): StoredImage | null =>
  typeof mime === 'string' && typeof b64 === 'string' && isSide(w) && isSide(h) ? { mime, w, h, b64 } : null,
)

export function insertPhotoImage(data: HasExt, id: string): StoredImage | null {
  const record = extRecord(data, photoImageNamespace(id), 'i')
  return record && readPicture(record)
}

/** What counts against the planner's budget; `except` is a picture that is about to be replaced. */
export function insertPhotoBytes(data: HasExt, except?: string): number {
  const shown = new Set(allInsertPhotos(data).map(({ read }) => read.img))
  return [...shown].reduce(
    (sum, id) => sum + (id === except ? 0 : base64Bytes(insertPhotoImage(data, id)?.b64 ?? '')),
    0,
  )
}

// Writing

/** Shows a picture on a page that is stored. */
export function addPhotoIn(
  data: PlannerDraft,
  id: string,
  picture: PhotoPicture,
  { pageId, part, x, y, ...look }: PhotoPlacement,
  now: Date,
  timeZone?: string,
): PhotoResult {
  if (photosOnInsertPage(data, pageId, part).length >= PHOTO_LIMITS.perPage) return { ok: false, refused: 'full' }
  if (!storePicture(data, picture, now)) return { ok: false, refused: 'budget' }
  const ns = `dpic-${monthKeyAt(now, timeZone)}`
  ensureKeepRecord(data, ns)
  extSet(data, ns, id, {
    loc: { at: `i:${pageId}`, pg: pageGroupOfPart(part), x: Math.round(x), y: Math.round(y) },
    z: orderAbove(partLayerOrders(data, pageId, part)),
    t: toIsoSeconds(now),
    img: picture.id,
  })
  extPatch(data, ns, id, storedFields(look))
  return { ok: true, ns, id }
}

/** Changes a photo; a new picture takes the place of the old one. */
export function patchPhotoIn(
  data: PlannerDraft,
  ns: string,
  id: string,
  change: PhotoChange,
  picture: PhotoPicture | null,
  now: Date,
): boolean {
  const photo = readInsertPhoto(data, ns, id)
  if (!photo || (picture && !storePicture(data, picture, now, photo.read.img))) return false
  const { x = photo.read.x, y = photo.read.y } = change
  const fields = {
    loc: { ...(photo.item.loc as ExtRecord), x: Math.round(x), y: Math.round(y) },
    ...storedFields(change),
    ...(picture && { img: picture.id }),
  }
  // An equal place or crop, written anew, would count as a step.
  const changed = Object.entries(fields).filter(([name, value]) => !sameJson(value, photo.item[name]))
  extPatch(data, ns, id, Object.fromEntries(changed))
  if (picture) dropUnusedImage(data, photo.read.img)
  return true
}

export function removePhotoIn(data: PlannerDraft, ns: string, id: string): boolean {
  const photo = readInsertPhoto(data, ns, id)
  if (!photo) return false
  extRemove(data, ns, id)
  dropUnusedImage(data, photo.read.img)
  return true
}

/** In front of or behind everything else on its part; false when nothing else is there. */
export function orderPhotoIn(data: PlannerDraft, ns: string, id: string, where: 'front' | 'back'): boolean {
  const photo = readInsertPhoto(data, ns, id)?.read
  const others = photo ? partLayerOrders(data, photo.at.slice('i:'.length), photo.part, id) : []
  if (!others.length) return false
  const z = where === 'front' ? Math.max(...others) + 1 : Math.min(...others) - 1
  if (photo!.z === z) return false
  extPatch(data, ns, id, { z })
  return true
}

/** Removes pictures that no photo has shown for a day. Answers how many. */
export function clearOrphansIn(data: PlannerDraft, now: Date): number {
  const named = namedPictures(data)
  const old = extNames(data, PICTURES).filter((ns) => {
    const time = extRecord(data, ns, 'i')?.t
    const stored = typeof time === 'string' ? Date.parse(time) : NaN
    return !named.has(ns.slice('dimg-'.length)) && now.getTime() - stored > KEEP_UNUSED_MS
  })
  for (const ns of old) extRemove(data, ns, 'i')
  return old.length
}

/** Only what the change names; a field without a value is taken out of the record. */
function storedFields({ w, h, r, cr, fr, ft, cap }: PhotoChange): ExtRecord {
  return {
    ...(w !== undefined && { w: Math.round(w) }),
    ...(h !== undefined && { h: Math.round(h) }),
    ...(r !== undefined && { r: Math.round(r) || undefined }),
    ...(cr && { cr: { x: cr.x, y: cr.y, w: cr.w, h: cr.h, q: cr.q, f: cr.f, a: cr.a, ar: cr.ar } }),
    ...(fr && { fr }),
    ...(ft !== undefined && { ft: ft ?? undefined }),
    ...(cap !== undefined && { cap: cap || undefined }),
  }
}

/** False when the planner's pictures leave no room for it. A damaged copy of the same picture is mended. */
function storePicture(
  data: PlannerDraft,
  { id, mime, w, h, b64 }: PhotoPicture,
  now: Date,
  replaced?: string,
): boolean {
  if (insertPhotoImage(data, id)?.b64 === b64) return true
  if (insertPhotoBytes(data, replaced) + base64Bytes(b64) > PHOTO_BUDGET.book) return false
  extSet(data, photoImageNamespace(id), 'i', { mime, w, h, b64, t: toIsoSeconds(now) })
  return true
}

/** A photo that this version cannot read keeps its picture too. */
const namedPictures = (data: HasExt) => new Set(extList(data, PHOTO_NS_PATTERN).map(({ item }) => item.img))

function dropUnusedImage(data: PlannerDraft, id: string): void {
  if (!namedPictures(data).has(id)) extRemove(data, photoImageNamespace(id), 'i')
}
