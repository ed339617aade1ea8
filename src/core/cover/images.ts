// Where the pictures of a cover are kept: one for the background, and one namespace for each picture of its photos.
import { remembered } from '../base/produce.ts'
import { DAY_MS } from '../base/waits.ts'
import { base64Bytes, type StoredImage } from '../images/stored.ts'
import { extEntries, extNames, extRecord, type HasExt } from '../records/ext-bag.ts'
import type { ExtRecord } from '../records/types.ts'
import { RESERVED_IDS } from './layer-records.ts'

/** It comes with the program and is never written into a planner. */
export const PARTNER_COVER = { id: 'tovrelle-duvedizo-7-18', w: 1916, h: 3000, bytes: 0 } as const

export type CoverImage = (StoredImage & { readonly bytes: number }) | typeof PARTNER_COVER

const PREFIX = 'cimg-'
export const LAYER_IMAGE_NS = /^cimg-[0-9a-f]{27}$/
export const layerImageNamespace = (img: string): string => PREFIX + img
export const layerImageId = (ns: string): string => ns.slice(PREFIX.length)

const isSide = (value: unknown): value is number => Number.isInteger(value) && (value as number) > 0

const coverImageRecord = remembered(({ mime, w, h, b64 }: ExtRecord): CoverImage | null =>
  typeof mime === 'string' && typeof b64 === 'string' && b64 && isSide(w) && isSide(h)
    ? { mime, w, h, b64, bytes: base64Bytes(b64) }
    : null,
)

export function coverPhotoImage(data: HasExt, img: string): CoverImage | null {
  const record = extRecord(data, 'photo', img)
  return record ? coverImageRecord(record) : img === PARTNER_COVER.id ? PARTNER_COVER : null
}

export function layerImageOf(data: HasExt, img: string | null): CoverImage | null {
  const record = img === null ? null : extRecord(data, layerImageNamespace(img), 'i')
  return record && coverImageRecord(record)
}

/** Also those of layers that this version cannot read. */
export function layerImagesOfExt(data: HasExt): Set<string> {
  const layers = extEntries(data, 'cover').filter(([id]) => !RESERVED_IDS.includes(id))
  return new Set(layers.flatMap(([, { img }]) => (typeof img === 'string' && img ? img : [])))
}

/** Pictures that no layer shows. A young one may belong to a layer that is still on its way from another device. */
export function staleCoverImages(data: HasExt, nowMs: number): string[] {
  const used = layerImagesOfExt(data)
  const isOld = (t: unknown) => typeof t === 'string' && nowMs - Date.parse(t) > DAY_MS
  return extNames(data, LAYER_IMAGE_NS)
    .filter((ns) => isOld(extRecord(data, ns, 'i')?.t))
    .map(layerImageId)
    .filter((img) => !used.has(img))
}
