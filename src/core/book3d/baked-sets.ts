// What the script that makes the book's models has made, and the curves that take the desk's tint out of its pictures.
import { GAMMA, type Rgb } from '../desk/light/colour.ts'
import { BAKED_LIGHT_VALUES, type BakedLightEntry } from './baked-values.ts'
import type { DeskBounds } from './bodies.ts'
import { type BookLayout, layoutParts } from './layouts.ts'
import { lengthenedShadowBounds } from './light-sets.ts'
import facts from './model-facts.json' with { type: 'json' }

export interface BookModelFacts {
  readonly shadowRectCm: DeskBounds
  readonly tris: number
  readonly parts: Readonly<Record<string, number>>
  readonly drawCalls: number
  readonly uvSets: number
}

export const BOOK_MODEL_FACTS = facts as unknown as Readonly<Partial<Record<BookLayout, BookModelFacts>>>

export type BakedPart = 'cover' | 'edge' | 'top' | 'verso' | 'shadow'

export interface BakedSet extends BakedLightEntry {
  readonly shadowRectCm: DeskBounds
  /** Paths inside the folder of the book's assets. */
  readonly files: Readonly<Partial<Record<BakedPart, string>>>
}

function setsOf(layout: BookLayout, model: BookModelFacts): Record<string, BakedSet> {
  const sets = Object.entries(BAKED_LIGHT_VALUES).map(([name, values]) => {
    const file = (ending: string) => `lights/${layout}/${name}-${ending}`
    const files = {
      cover: file('cover.jpg'),
      edge: file('edge.jpg'),
      top: file('top.jpg'),
      shadow: file('shadow.png'),
      ...(layoutParts(layout).spread && { verso: file('topverso.jpg') }),
    }
    return [name, { ...values, files, shadowRectCm: lengthenedShadowBounds(model.shadowRectCm, values.key.dirToLight) }]
  })
  return Object.fromEntries(sets)
}

/** For each layout by the desk and the time, joined by "-". */
export const BAKED_LIGHT_SETS: Readonly<Partial<Record<BookLayout, Readonly<Record<string, BakedSet>>>>> =
  Object.fromEntries(
    Object.entries(BOOK_MODEL_FACTS).map(([layout, model]) => [layout, setsOf(layout as BookLayout, model)]),
  )

/** For each channel a table that divides a byte by the tint, in linear light, up to white. */
export const gammaCurves = (tint: Rgb): Uint8Array[] =>
  tint.map((mean) => {
    const divisor = Math.max(0.001, mean ** GAMMA)
    const divided = (byte: number) => Math.min(1, ((byte / 255) ** GAMMA / divisor) ** (1 / GAMMA))
    return Uint8Array.from({ length: 256 }, (_, byte) => Math.round(255 * divided(byte)))
  })
