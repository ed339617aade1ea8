// The fibres and flecks of a cover's paper. They follow from a seed, so every device draws the same paper.
import { mulberry32 } from '../base/random.ts'
import { remembered } from '../base/produce.ts'
import { type CoverTexture, coverTextures, isCoverTexture, type MarkGroup } from './materials.ts'

/** The side of the square that is repeated over the cover. */
export const TEXTURE_TILE = 512

/** `a` is its opacity, and `ang` is in radians. */
export type Fibre = Readonly<Record<'x' | 'y' | 'len' | 'ang' | 'w' | 'a', number>>
export type Fleck = Readonly<Record<'x' | 'y' | 'r' | 'a', number>>

export type MarkLayer =
  | (Extract<MarkGroup, { type: 'weave' }> & { readonly lines: number })
  | { readonly type: 'fibre'; readonly color: string; readonly count: number; readonly marks: readonly Fibre[] }
  | {
      readonly type: 'fleck' | 'blot'
      readonly color: string | null
      readonly count: number
      readonly marks: readonly Fleck[]
    }

export const textureMarks = (id: string): readonly MarkLayer[] | null =>
  isCoverTexture(id) ? marksOf(coverTextures[id]) : null

/** The order in which the numbers are drawn is part of the paper. */
const marksOf = remembered(({ seed, marks }: CoverTexture) => {
  const next = mulberry32(seed)
  const span = ([least, most]: readonly [number, number]) => least + next() * (most - least)
  const place = () => ({ x: next() * TEXTURE_TILE, y: next() * TEXTURE_TILE })
  return marks.map((group): MarkLayer => {
    if (group.type === 'weave') return { ...group, lines: Math.ceil(TEXTURE_TILE / group.spacing) }
    const { count } = group
    const many = <Mark>(make: () => Mark) => Array.from({ length: count }, make)
    if (group.type === 'fibre') {
      const fibre = () => ({
        ...place(),
        len: span(group.len),
        ang: next() * Math.PI,
        w: span(group.w),
        a: span(group.alpha),
      })
      return { type: 'fibre', color: group.color, count, marks: many(fibre) }
    }
    const fleck = () => ({ ...place(), r: span(group.r), a: span(group.alpha) })
    return { type: group.type, color: group.color, count, marks: many(fleck) }
  })
})
