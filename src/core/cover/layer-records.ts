// The stored records of a freely designed cover, read so that nothing in them can make a drawing fail.
import { isRecord } from '../base/json.ts'
import { clamp } from '../base/numbers.ts'
import { remembered } from '../base/produce.ts'
import type { Point } from '../base/rect.ts'
import { cutCharacters } from '../base/text.ts'
import type { ExtRecord } from '../records/types.ts'
import { clampToCover, type LayerBox, normAngle } from './boxes.ts'
import { hex6 } from './colours.ts'
import { type CoverTitle, oneOf, readArt, readTitle, subtitle, titlePositions, wholeWithin } from './design.ts'
import { type LayerCrop, readCrop } from './layer-crop.ts'
import { type CoverFrame, type CoverTextureId, coverTextures, isCoverTexture, photoFrames } from './materials.ts'
import {
  type Alignment,
  alignments,
  type BackgroundPattern,
  COVER_INK,
  COVER_PAPER,
  coverLimits,
  coverPatterns,
  type LayerFont,
  layerFonts,
  TEXT_SIZE,
  type TextCard,
  textCards,
  TITLE_Z,
} from './tables.ts'

/** Every other record of the namespace is a layer. */
export const RESERVED_IDS: readonly string[] = ['look', 'bg', 'title', 'lay']

export interface Gradient {
  readonly kind: 'grad'
  readonly a: string
  readonly b: string
  /** 180 runs from the top down. */
  readonly ang: number
  readonly sh: 'lin' | 'rad'
}

export type PaintedBackground =
  | { readonly kind: 'solid'; readonly c: string }
  | Gradient
  | { readonly kind: 'tex'; readonly tx: CoverTextureId; readonly c: string | null }
  | { readonly kind: 'pattern'; readonly pt: BackgroundPattern; readonly c: string; readonly ink: string }

export type FreeBackground =
  | PaintedBackground
  | { readonly kind: 'image'; readonly img: string; readonly crop: LayerCrop }

interface Stacked {
  readonly id: string
  readonly z: number
  readonly t: string
}

export interface Lettering {
  /** Null follows the planner's handwriting. */
  readonly font: LayerFont | null
  readonly col: string
  readonly al: Alignment
  /** Written in columns. */
  readonly vt: boolean
}

export interface TextStyle extends Lettering {
  readonly fs: number
  readonly card: TextCard
}

export interface PhotoLayer extends Stacked {
  readonly kind: 'photo'
  /** Null is an empty slot. */
  readonly img: string | null
  readonly box: LayerBox
  readonly crop: LayerCrop
  readonly fr: CoverFrame
  /** The frame's colour. */
  readonly fc: string
  readonly cap: string | null
  readonly missing: boolean
}

export interface TextLayer extends Stacked, TextStyle {
  readonly kind: 'text'
  readonly text: string
  /** `w` is the length of a line or column; the other side follows from the text. */
  readonly box: Omit<LayerBox, 'h'>
}

export interface TitleLayer extends Stacked, Lettering, Omit<CoverTitle, 'font'> {
  readonly kind: 'title'
  /** The centre of its card, where it does not stand at `pos`. */
  readonly xy: Point | null
  readonly r: number
  readonly off: boolean
}

const whole = (value: unknown): number | null => (Number.isInteger(value) ? (value as number) : null)
const filled = (value: unknown): string | null => (typeof value === 'string' && value ? value : null)

/** Names a classic look. A free background holds only over the look that was written with it. */
export function coverLookKey(record: ExtRecord | null): string {
  const look = readArt(record?.look)
  const mark = isRecord(record?.look) && record.look.by === 'v2' ? '+' : ''
  if (look.kind === 'color') return `${mark}color`
  if (look.kind === 'pattern') return `${mark}pattern:${look.pt ?? ''}`
  return `${mark}photo:${look.photo}:${look.crop ? [look.crop.x, look.crop.y, look.crop.s].join() : ''}`
}

export function readCoverBackground(bg: unknown): FreeBackground | null {
  if (!isRecord(bg)) return null
  const { kind, tx } = bg
  const [c, a, b, img, pt] = [hex6(bg.c), hex6(bg.a), hex6(bg.b), filled(bg.img), oneOf(coverPatterns, bg.pt)]
  if (kind === 'solid' && c) return { kind, c }
  if (kind === 'grad' && a && b)
    return { kind, a, b, ang: (normAngle(whole(bg.ang) ?? 180) + 360) % 360, sh: bg.sh === 'rad' ? 'rad' : 'lin' }
  if (kind === 'tex' && isCoverTexture(tx)) return { kind, tx, c: coverTextures[tx].def ? c : null }
  if (kind === 'pattern' && pt) return { kind, pt, c: c ?? COVER_PAPER, ink: hex6(bg.ink) ?? COVER_INK }
  return kind === 'image' && img ? { kind, img, crop: readCrop(bg.crop) } : null
}

const readLettering = ({ font, col, al, vt }: ExtRecord): Lettering => ({
  font: oneOf(layerFonts, font),
  col: hex6(col) ?? COVER_INK,
  al: oneOf(alignments, al) ?? 'c',
  vt: vt === true,
})

export const readTextStyle = (record: ExtRecord): TextStyle => ({
  ...readLettering(record),
  fs: clamp(whole(record.fs) ?? TEXT_SIZE, ...coverLimits.fs),
  card: oneOf(textCards, record.card) ?? 'none',
})

export const readCoverTitle = remembered((record: ExtRecord): TitleLayer => {
  const classic = readTitle(record)
  const xy = isRecord(record.xy) ? record.xy : {}
  const [x, y] = [whole(xy.x), whole(xy.y)]
  // A version without free covers may have chosen another position since; that choice holds.
  const isFree = x !== null && y !== null && (oneOf(titlePositions, xy.of) ?? 'mid') === classic.pos
  return {
    ...classic,
    ...readLettering(record),
    kind: 'title',
    id: 'title',
    t: '',
    z: whole(record.z) ?? TITLE_Z,
    size: wholeWithin(coverLimits.titleSize, record.size) ? record.size : 100,
    xy: isFree ? clampToCover({ x, y }) : null,
    r: normAngle(whole(record.r) ?? 0),
    off: record.off === true,
  }
})

export const firstLines = (text: string, most: number): string => text.split(/\r\n?|\n/, most).join('\n')

export const cleanLayerText = (text: unknown): string =>
  typeof text === 'string' ? cutCharacters(firstLines(text, coverLimits.textLines).trim(), coverLimits.text) : ''

function readLayerBox(box: unknown): TextLayer['box'] | null {
  if (!isRecord(box)) return null
  const [x, y, w] = [whole(box.x), whole(box.y), whole(box.w)]
  if (x === null || y === null || w === null) return null
  return { x, y, w: clamp(w, ...coverLimits.box), r: normAngle(whole(box.r) ?? 0) }
}

function readLayer(id: string, record: ExtRecord): PhotoLayer | TextLayer | null {
  const box = readLayerBox(record.box)
  if (!box) return null
  const stacked = { id, z: whole(record.z) ?? 0, t: filled(record.t) ?? '' }
  const [text, h] = [cleanLayerText(record.text), whole((record.box as ExtRecord).h)]
  if (record.k === 'text' && text) return { ...stacked, ...readTextStyle(record), kind: 'text', text, box }
  if (record.k !== 'photo' || h === null) return null
  return {
    ...stacked,
    kind: 'photo',
    img: filled(record.img),
    box: { ...box, h: clamp(h, ...coverLimits.box) },
    crop: readCrop(record.crop),
    fr: oneOf(photoFrames, record.fr) ?? 'none',
    fc: hex6(record.fc) ?? COVER_PAPER,
    cap: subtitle(record.cap) || null,
    missing: false,
  }
}

const known = new WeakMap<ExtRecord, PhotoLayer | TextLayer>()

/** Null for a record that cannot be read. A layer stays the same object while its record does, so that moving one draws no other. */
export function readCoverLayer(id: string, record: ExtRecord): PhotoLayer | TextLayer | null {
  const before = known.get(record)
  const layer = before?.id === id ? before : readLayer(id, record)
  if (layer) known.set(record, layer)
  return layer
}
