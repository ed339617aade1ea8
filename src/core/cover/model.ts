// A planner's cover as the editor, the faces and the painter all see it. Reading never writes.
import { isRecord } from '../base/json.ts'
import { clamp } from '../base/numbers.ts'
import { remembered, settled } from '../base/produce.ts'
import { compareText } from '../base/text.ts'
import { extEntries, extRecord } from '../records/ext-bag.ts'
import type { ExtBag } from '../records/types.ts'
import { COVER_DESIGN_LIMITS, type CoverArt, type CoverDecoration, oneOf, readArt, wholeWithin } from './design.ts'
import { type CoverImage, coverPhotoImage, layerImageOf } from './images.ts'
import {
  coverLookKey,
  type FreeBackground,
  type PhotoLayer,
  readCoverBackground,
  readCoverLayer,
  readCoverTitle,
  RESERVED_IDS,
  type TextLayer,
  type TitleLayer,
} from './layer-records.ts'
import { type CoverFrame, photoFrames } from './materials.ts'
import { COVER_INK, type CoverLayoutId, coverLayoutIds, coverLimits } from './tables.ts'

/** The name and colour of a planner's entry, with its extension bag. */
export interface CoverBook {
  readonly name: string
  readonly cover: number
  readonly ext: ExtBag
}

export type CoverBackground = FreeBackground | { readonly kind: 'classic'; readonly look: CoverArt }

export interface CoverModel {
  readonly name: string
  readonly concept: number
  readonly background: CoverBackground
  /** Why a stored background is not shown: it is of a later version, or the classic look was changed after it. */
  readonly fallback: 'unknown' | 'look' | null
  readonly title: TitleLayer
  /** From the bottom to the top. */
  readonly photos: readonly PhotoLayer[]
  readonly texts: readonly TextLayer[]
  /** Whether head line and wordmark are printed, the frame of new photos, and the layout that was chosen last. */
  readonly lay: Readonly<{ head: boolean; mark: boolean; fr: CoverFrame; tpl: CoverLayoutId | null }>
  /** "classic" as long as the standard face can show all of it. */
  readonly mode: 'classic' | 'free'
}

export type CoverLayer = PhotoLayer | TextLayer | TitleLayer | CoverDecoration

export function readCoverModel({ name, cover, ext }: CoverBook): CoverModel {
  return { ...readDesign(settled(ext)), name, concept: Number.isInteger(cover) ? clamp(cover, 0, 8) : 0 }
}

const NO_RECORD = {}
const backgroundOf = remembered(readCoverBackground as (bg: object) => FreeBackground | null)
const classicBackground = remembered((look: object): CoverBackground => ({ kind: 'classic', look: readArt(look) }))

const readDesign = remembered((ext: ExtBag): Omit<CoverModel, 'name' | 'concept'> => {
  const record = (id: string) => extRecord({ ext }, 'cover', id)
  const [bg, look] = [record('bg')?.bg, record('look')?.look]
  const stored = isRecord(bg) ? backgroundOf(bg) : null
  const holds = isRecord(bg) && (bg.of ?? 'color') === coverLookKey(record('look'))
  const fallback = !record('bg') ? null : !stored ? 'unknown' : holds ? null : 'look'
  const background = stored && holds ? stored : classicBackground(isRecord(look) ? look : NO_RECORD)

  const layers = extEntries({ ext }, 'cover').flatMap(([id, layer]) =>
    RESERVED_IDS.includes(id) ? [] : (readCoverLayer(id, layer) ?? []),
  )
  const photos = layers
    .filter((layer) => layer.kind === 'photo')
    .map((photo) => (photo.img && !layerImageOf({ ext }, photo.img) ? { ...photo, missing: true } : photo))
    .sort(byLevel)
  const title = readCoverTitle(record('title') ?? NO_RECORD)
  const { head, mark, fr, tpl } = record('lay') ?? {}
  const lay = {
    head: head !== false,
    mark: mark !== false,
    fr: oneOf(photoFrames, fr) ?? 'none',
    tpl: oneOf(coverLayoutIds, tpl),
  }
  const isClassic = background.kind === 'classic' && !layers.length && isClassicTitle(title) && lay.head && lay.mark
  const texts = layers.filter((layer) => layer.kind === 'text')
  return { background, fallback, title, photos, texts, lay, mode: isClassic ? 'classic' : 'free' }
})

function isClassicTitle({ xy, col, r, al, vt, font, size, off }: TitleLayer): boolean {
  const inHand = font !== 'sans' && font !== 'serif'
  const plain = !xy && !r && !vt && !off && col === COVER_INK && al === 'c'
  return plain && inHand && wholeWithin(COVER_DESIGN_LIMITS.size, size)
}

const kindOrder = { photo: 0, title: 1, text: 2, pad: 3, deco: 4 }

function byLevel(a: CoverLayer, b: CoverLayer): number {
  return a.z - b.z || kindOrder[a.kind] - kindOrder[b.kind] || compareText(a.t, b.t) || compareText(a.id, b.id)
}

/** All that is drawn on the cover, from the bottom to the top. */
export function coverLayers({ photos, texts, title }: CoverModel, items: readonly CoverDecoration[]): CoverLayer[] {
  return [...photos, ...texts, ...(title.off ? [] : [title]), ...items].sort(byLevel)
}

/** What something must exceed to lie on top. */
export function topOfCover({ photos, texts, title }: CoverModel, items: readonly CoverDecoration[]): number {
  return Math.max(0, ...[...photos, ...texts, title, ...items].map(({ z }) => z))
}

export const photosWithoutImage = ({ photos }: CoverModel): PhotoLayer[] => photos.filter(({ img }) => !img)

export const canAddCoverPhoto = (model: CoverModel): boolean =>
  model.photos.length < coverLimits.photos || photosWithoutImage(model).length > 0

export const layerImagesOfModel = ({ photos }: CoverModel): string[] => [
  ...new Set(photos.flatMap(({ img }) => img ?? [])),
]

export function backgroundImageId(background: CoverBackground): string | null {
  if (background.kind === 'image') return background.img
  return background.kind === 'classic' && background.look.kind === 'photo' ? background.look.photo : null
}

export function backgroundImageOf(book: CoverBook): CoverImage | null {
  const img = backgroundImageId(readCoverModel(book).background)
  return img === null ? null : coverPhotoImage(book, img)
}

/** What counts against the budget. A picture that is about to be replaced does not: the background's, or that of a slot. */
export function coverImageBytes(book: CoverBook, replaced: { bg?: true; slot?: string } = {}): number {
  const model = readCoverModel(book)
  const shown = layerImagesOfModel({ ...model, photos: model.photos.filter(({ id }) => id !== replaced.slot) })
  const images = [replaced.bg ? null : backgroundImageOf(book), ...shown.map((img) => layerImageOf(book, img))]
  return images.reduce((sum, image) => sum + (image?.bytes ?? 0), 0)
}
