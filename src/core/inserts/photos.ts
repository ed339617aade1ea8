// Photos on the pages of a diary. A picture is stored once, however many photos show it.
import { monthKeyAt } from '../calendar/day-key.ts'
import { toIsoSeconds } from '../calendar/local-dates.ts'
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
import type { ExtRecord, PlannerDraft } from '../records/types.ts'
import { ensureKeepRecord, pageGroupOfPart, PHOTO_NS_PATTERN } from './attachments.ts'
import { isOnPart, orderAbove, partLayerOrders } from './stacking.ts'

export const PHOTO_LIMITS = { perPage: 4, pictureBytes: 10_000_000, keepUnusedMs: 86_400_000 } as const

export interface PhotoPicture {
  readonly id: string
  readonly mime: string
  readonly w: number
  readonly h: number
  readonly b64: string
}

/** Which part of the picture shows, turned and mirrored how. */
export type PhotoCrop = Readonly<Record<'x' | 'y' | 'w' | 'h' | 'q' | 'f' | 'a' | 'ar', unknown>>

export interface PhotoPlacement {
  readonly pageId: string
  readonly part?: 1 | 2
  readonly x: number
  readonly y: number
  readonly w: number
  readonly h: number
  readonly r?: number
  readonly cr: PhotoCrop
  readonly fr?: string
  readonly ft?: string
  readonly cap?: string
}

export type PhotoChange = Partial<Omit<PhotoPlacement, 'pageId' | 'part' | 'ft'>> & {
  readonly ft?: string | null
  readonly z?: number
}

export type PhotoResult =
  | { readonly ok: true; readonly ns: string; readonly id: string }
  | { readonly ok: false; readonly refused: 'full' | 'budget' | 'page' }

const PICTURES = /^dimg-/
const pictureNs = (id: string) => `dimg-${id}`
const decodedSize = (b64: unknown): number => (typeof b64 === 'string' ? Math.floor((b64.length * 3) / 4) : 0)

export const listPhotos = (data: HasExt): readonly ExtEntry[] => extList(data, PHOTO_NS_PATTERN)

/** Shows a picture on a page that is stored. */
export function addPhotoIn(
  data: PlannerDraft,
  id: string,
  picture: PhotoPicture,
  place: PhotoPlacement,
  now: Date,
  timeZone?: string,
): PhotoResult {
  const { pageId, part, x, y, w, h, r = 0, cr, fr, ft, cap } = place
  if (listPhotos(data).filter(({ item }) => isOnPart(item, pageId, part)).length >= PHOTO_LIMITS.perPage)
    return { ok: false, refused: 'full' }
  if (!storePicture(data, picture, now)) return { ok: false, refused: 'budget' }
  const ns = `dpic-${monthKeyAt(now, timeZone)}`
  ensureKeepRecord(data, ns)
  extSet(data, ns, id, {
    loc: { at: `i:${pageId}`, pg: pageGroupOfPart(part), x: Math.round(x), y: Math.round(y) },
    z: orderAbove(partLayerOrders(data, pageId, part)),
    t: toIsoSeconds(now),
    w: Math.round(w),
    h: Math.round(h),
    img: picture.id,
    cr: cropOf(cr),
    ...(Math.round(r) && { r: Math.round(r) }),
    ...(fr !== undefined && { fr }),
    ...(ft && { ft }),
    ...(fr === 'instant' && cap && { cap }),
  })
  return { ok: true, ns, id }
}

/** False when the planner's pictures leave no room for it. */
function storePicture(data: PlannerDraft, { id, ...picture }: PhotoPicture, now: Date): boolean {
  if (extRecord(data, pictureNs(id), 'i')) return true
  const used = extNames(data, PICTURES).reduce((sum, ns) => sum + decodedSize(extRecord(data, ns, 'i')?.b64), 0)
  if (PHOTO_LIMITS.pictureBytes - used < decodedSize(picture.b64)) return false
  extSet(data, pictureNs(id), 'i', { ...picture, t: toIsoSeconds(now) })
  return true
}

function cropOf(crop: PhotoCrop): ExtRecord {
  const { x, y, w, h, q, f, a, ar } = crop
  return Object.fromEntries(Object.entries({ x, y, w, h, q, f, a, ar }).filter(([, value]) => value !== undefined))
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
  const photo = extRecord(data, ns, id)
  if (!photo || (picture && !storePicture(data, picture, now))) return false
  const { x, y, w, h, r, cr, ...plain } = change
  const place = { ...(x !== undefined && { x: Math.round(x) }), ...(y !== undefined && { y: Math.round(y) }) }
  const before = photo.img
  extPatch(data, ns, id, {
    ...(Object.keys(place).length && { loc: { ...(photo.loc as ExtRecord), ...place } }),
    ...(w !== undefined && { w: Math.round(w) }),
    ...(h !== undefined && { h: Math.round(h) }),
    ...(r !== undefined && { r: Math.round(r) || undefined }),
    ...(cr && { cr: cropOf(cr) }),
    ...plain,
    ...('ft' in plain && { ft: plain.ft ?? undefined }),
    ...('cap' in plain && { cap: plain.cap || undefined }),
    ...(picture && { img: picture.id }),
  })
  if (picture && before !== picture.id) removePictureUnlessShown(data, before)
  return true
}

export function removePhotoIn(data: PlannerDraft, ns: string, id: string): boolean {
  const photo = extRecord(data, ns, id)
  if (!photo) return false
  extRemove(data, ns, id)
  removePictureUnlessShown(data, photo.img)
  return true
}

function removePictureUnlessShown(data: PlannerDraft, picture: unknown): void {
  if (typeof picture === 'string' && !listPhotos(data).some(({ item }) => item.img === picture))
    extRemove(data, pictureNs(picture), 'i')
}

/** In front of or behind everything else on its part; false when nothing else is there. */
export function orderPhotoIn(data: PlannerDraft, ns: string, id: string, where: 'front' | 'back'): boolean {
  const loc = extRecord(data, ns, id)?.loc as ExtRecord | undefined
  const pageId = typeof loc?.at === 'string' ? loc.at.slice(2) : null
  const others = pageId === null ? [] : partLayerOrders(data, pageId, loc!.pg === 'i2' ? 2 : 1, id)
  if (!others.length) return false
  const z = where === 'front' ? Math.max(...others) + 1 : Math.min(...others) - 1
  if (extRecord(data, ns, id)!.z === z) return false
  extPatch(data, ns, id, { z })
  return true
}

/** Removes pictures that no photo has shown for a day. Answers how many. */
export function clearOrphansIn(data: PlannerDraft, now: Date): number {
  const shown = new Set(listPhotos(data).map(({ item }) => item.img))
  const old = extNames(data, PICTURES).filter((ns) => {
    const stored = Date.parse(String(extRecord(data, ns, 'i')?.t))
    return !shown.has(ns.slice('dimg-'.length)) && now.getTime() - stored > PHOTO_LIMITS.keepUnusedMs
  })
  for (const ns of old) extRemove(data, ns, 'i')
  return old.length
}
