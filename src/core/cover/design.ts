// The design of a standard cover: what fills it, and how the planner's name stands on it. It travels with the planner.

import { isRecord } from '../base/json.ts'
import { clamp } from '../base/numbers.ts'
import { remembered } from '../base/produce.ts'
import { rememberedFor } from '../base/remember.ts'
import { cutCharacters } from '../base/text.ts'
import { padInkOf, padInkRecords, type StaticInkGroup } from '../ink/on-pad.ts'
import { type ItemOnPaper, itemsAt } from '../pads/on-page.ts'
import { byStackOrder, type DecoView, type PadView } from '../pads/records.ts'
import { extBagOf, extPatch, extRecord, extRemove, extSet, type HasExt } from '../records/ext-bag.ts'
import type { ExtRecord, PlannerDraft } from '../records/types.ts'
import { type CoverCrop, readCoverCrop, removePhotos } from './photo.ts'

export const COVER_PATTERNS = ['base/lined', 'base/grid', 'base/dot'] as const
export type CoverPattern = (typeof COVER_PATTERNS)[number]

/**
 * The pairs are the lowest and highest allowed values, both included. `sub` is a number of
 * characters.
 */
export const COVER_DESIGN_LIMITS = { sub: 24, size: [60, 140], no: [1, 99], stickers: 30 } as const

/**
 * A `pt` of null is a pattern whose stored name is not among COVER_PATTERNS. `photo` is just the
 * id from the record; reading the art does not check that such a photo exists.
 */
export type CoverArt =
  | { readonly kind: 'color' }
  | { readonly kind: 'pattern'; readonly pt: CoverPattern | null }
  | { readonly kind: 'photo'; readonly photo: string; readonly crop: CoverCrop | null }

const coverFonts = ['clean', 'classic', 'cute'] as const
export const titlePositions = ['top', 'mid', 'bottom'] as const
export const titleCards = ['label', 'tape', 'none'] as const
export const titleTags = ['year', 'no'] as const

export interface CoverTitle {
  /** Null follows the handwriting in use. */
  readonly font: (typeof coverFonts)[number] | null
  /** Percent. */
  readonly size: number
  readonly pos: (typeof titlePositions)[number]
  readonly card: (typeof titleCards)[number]
  readonly sub: string | null
  /** Whether the planner's days stand below. */
  readonly period: boolean
  readonly tag: (typeof titleTags)[number] | null
  /** The number on a tag of the kind "no". */
  readonly no: number
}

export interface CoverDesign {
  readonly art: CoverArt
  readonly title: CoverTitle
}

/** Stored is only what differs from these. */
export const COVER_TITLE_DEFAULTS = {
  font: null,
  size: 100,
  pos: 'mid',
  card: 'label',
  sub: '',
  period: true,
  tag: null,
  no: 1,
} as const satisfies Record<keyof CoverTitle, unknown>

/**
 * Gives null for an unknown value, so a field with a default adds it with `??`, while `font` and
 * `tag` keep the null as their own meaning.
 */
export const oneOf = <Value extends string>(values: readonly Value[], value: unknown): Value | null =>
  values.find((known) => known === value) ?? null

/**
 * Does not convert: the string "100", NaN and 99.5 all fail.
 */
export const wholeWithin = ([least, most]: readonly [number, number], value: unknown): value is number =>
  Number.isInteger(value) && (value as number) >= least && (value as number) <= most

const clamped = ([least, most]: readonly [number, number], value: number) => clamp(value, least, most)

/** Also the caption of a photo, which has the same room. */
export function subtitle(text: unknown): string {
  // Trimming comes before cutting, so blanks at the start use up none of the 24 characters.
  return typeof text === 'string' ? cutCharacters(text.replace(/[\r\n]+/g, ' ').trim(), COVER_DESIGN_LIMITS.sub) : ''
}

/**
 * The extension bag is the only thing that the design depends on. Reading anything else of the
 * planner in here would need another entry in the first list, or a stale design could be returned.
 */
export const coverDesignOf = rememberedFor(
  (data: HasExt) => [extBagOf(data)],
  (data): CoverDesign => ({
    art: readArt(extRecord(data, 'cover', 'look')?.look),
    title: readTitle(extRecord(data, 'cover', 'title') ?? {}),
  }),
)

/**
 * Never fails: an unknown kind, or a photo without an id, reads as the plain colour.
 */
export function readArt(look: unknown): CoverArt {
  if (!isRecord(look)) return { kind: 'color' }
  if (look.kind === 'photo' && typeof look.photo === 'string' && look.photo)
    return { kind: 'photo', photo: look.photo, crop: readCoverCrop(look.crop) }
  return look.kind === 'pattern' ? { kind: 'pattern', pt: oneOf(COVER_PATTERNS, look.pt) } : { kind: 'color' }
}

/**
 * Each field falls back by itself, so one unreadable value does not cost the others. An empty
 * subtitle becomes null here, although its default is stored as an empty string.
 */
export function readTitle({ font, size, pos, card, sub, period, tag, no }: ExtRecord): CoverTitle {
  const defaults = COVER_TITLE_DEFAULTS
  return {
    font: oneOf(coverFonts, font),
    size: wholeWithin(COVER_DESIGN_LIMITS.size, size) ? size : defaults.size,
    pos: oneOf(titlePositions, pos) ?? defaults.pos,
    card: oneOf(titleCards, card) ?? defaults.card,
    sub: subtitle(sub) || null,
    period: period !== false,
    tag: oneOf(titleTags, tag),
    no: wholeWithin(COVER_DESIGN_LIMITS.no, no) ? no : defaults.no,
  }
}

export type CoverArtChange = { readonly art: 'color' } | { readonly art: 'pattern'; readonly pt: CoverPattern }

/** Null goes back to the default. */
export type CoverTitleChange = { readonly [Field in keyof CoverTitle]?: CoverTitle[Field] | null }

export type CoverChange = CoverArtChange | CoverTitleChange

/** Whether a message of another window holds a change. A field of the title fits when it would be read back as it is stored. */
export function isCoverChange(change: unknown): change is CoverChange {
  if (!isRecord(change)) return false
  // With `art` present the title fields are not looked at, which matches how setCoverDesignIn
  // chooses its branch.
  if ('art' in change) return change.art === 'color' || (change.art === 'pattern' && !!oneOf(COVER_PATTERNS, change.pt))
  const title = readTitle(change)
  // A size of 150 reads back as 100 and is refused. An empty string for `sub` is refused too,
  // since it reads back as null; null is the way to clear any known field.
  return Object.entries(change).every(
    ([field, value]) => Object.hasOwn(title, field) && (value === null || title[field as keyof CoverTitle] === value),
  )
}

export function setCoverDesignIn(data: PlannerDraft, change: CoverChange): void {
  if ('art' in change) setArt(data, change)
  else setTitle(data, change)
}

/**
 * Removes the title record whole, with fields that readTitle does not know, whereas setTitle keeps
 * those.
 */
export function resetCoverDesignIn(data: PlannerDraft): void {
  extRemove(data, 'cover', 'title')
  setCoverDesignIn(data, { art: 'color' })
}

/**
 * Choosing a colour or a pattern also deletes the photos, apart from one that the free cover's
 * background still names. Other fields of the look record are carried over.
 */
function setArt(data: PlannerDraft, change: CoverArtChange): void {
  const background = extRecord(data, 'cover', 'bg')?.bg
  // A freely designed cover may still show the picture.
  const shown = isRecord(background) && background.kind === 'image' ? background.img : null
  removePhotos(data, (id) => id !== shown)
  const record = extRecord(data, 'cover', 'look')
  if (change.art === 'pattern') extSet(data, 'cover', 'look', { ...record, look: { kind: 'pattern', pt: change.pt } })
  else if (record && 'look' in record) extSet(data, 'cover', 'look', { ...record, look: { kind: 'color' } })
}

/**
 * Stores only what differs from the defaults. For a stored size of 120, a change to 100 makes the
 * patch `size: undefined`, nothing is left, and the whole record is removed.
 */
function setTitle(data: PlannerDraft, change: CoverTitleChange): void {
  const before = extRecord(data, 'cover', 'title')
  const patch = Object.fromEntries(
    Object.entries(change).map(([field, value]) => {
      const next = storedValue(field, value)
      // Undefined marks a field for removal. Null and the default value both end here, so going
      // back to a default leaves no trace.
      return [field, next === null || next === COVER_TITLE_DEFAULTS[field as keyof CoverTitle] ? undefined : next]
    }),
  )
  // Worked out before writing, to see whether any field would remain. Unknown fields count, so a
  // record that holds one is not removed.
  const after = Object.entries({ ...before, ...patch }).filter(([, value]) => value !== undefined)
  if (!after.length) extRemove(data, 'cover', 'title')
  else if (before) extPatch(data, 'cover', 'title', patch)
  else extSet(data, 'cover', 'title', Object.fromEntries(after))
}

/**
 * Brings a value into the stored form before it is compared with its default: a size of 150
 * becomes 140, and a subtitle of blanks becomes the empty string, which is the default.
 */
function storedValue(field: string, value: unknown): unknown {
  if (field === 'sub') return subtitle(value)
  if ((field === 'size' || field === 'no') && typeof value === 'number')
    return clamped(COVER_DESIGN_LIMITS[field], value)
  return value
}

/** A memo pad or a sticker on the cover. */
export interface CoverDecoration extends Partial<Pick<PadView, 'al' | 'tsz'>> {
  readonly kind: 'pad' | 'deco'
  readonly ns: string
  readonly id: string
  readonly x: number
  readonly y: number
  readonly z: number
  readonly t: string
  readonly sz: PadView['sz']
  readonly look: string | null
  readonly text: string
  readonly fold: boolean
  /** The sticker. */
  readonly k: string | null
  /** Percent. */
  readonly s: number
  /** Degrees. */
  readonly r: number
  /** What is written on a pad by hand. */
  readonly ink?: readonly StaticInkGroup[]
}

/** What lies on the cover, from the bottom to the top. */
export const coverDecorations = rememberedFor(
  (data: HasExt) => {
    const { pads, decos } = itemsAt(data, 'cover')
    // The ink of each pad is listed separately, so that writing on a pad renews the list even when
    // the pad's own record has not changed.
    return [pads, decos, ...pads.map(({ id }) => padInkRecords(data, id))]
  },
  (data): readonly CoverDecoration[] => {
    const { pads, decos } = itemsAt(data, 'cover')
    // padOnCover gives a function that still needs the planner, because the ink is looked up
    // there. A sticker is complete without it.
    const written = pads.map((pad) => padOnCover(pad)(data))
    return [...written, ...decos.map(stickerOnCover)].sort(byStackOrder)
  },
)

// An item stays the same object while its record does, so that moving one draws no other again.
const padOnCover = remembered(({ ns, id, view }: ItemOnPaper<PadView>) => {
  const { x, y, z, t, sz, look, text, fold, al, tsz } = view
  // Unset fields are left out altogether instead of being present as undefined.
  const writing = { ...(al && { al }), ...(tsz && { tsz }) }
  // The assertions on `x` and `y` rely on the pad coming from the cover's own items, which have a
  // place. `k`, `s` and `r` are neutral values, since these belong to stickers.
  const pad = { kind: 'pad', ns, id, x: x!, y: y!, z, t, sz, look, text, fold, k: null, s: 100, r: 0 } as const
  // Remembered a second time, by the pad's ink: a new stroke renews this pad's object and leaves
  // those of the other pads alone.
  return rememberedFor(
    (data: HasExt) => [padInkRecords(data, id)],
    (data): CoverDecoration => ({ ...pad, ...writing, ...padInkOf(data, id) }),
  )
})

const stickerOnCover = remembered(
  ({ ns, id, view: { x, y, z, t, k, s, r } }: ItemOnPaper<DecoView>): CoverDecoration => {
    // The fields that only pads use get fixed fillers, so that both kinds share one shape and can
    // be sorted together.
    return { kind: 'deco', ns, id, x, y, z, t, sz: 'm', look: null, text: '', fold: false, k, s, r }
  },
)
