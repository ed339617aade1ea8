// The fibres and flecks of a cover's paper. They follow from a seed, so every device draws the same paper.
import { mulberry32 } from '../base/random.ts'
import { remembered } from '../base/produce.ts'
import { type CoverTexture, coverTextures, isCoverTexture, type MarkGroup } from './materials.ts'

/** `a` is its opacity, and `ang` is in radians. */
export type Fibre = Readonly<Record<'x' | 'y' | 'len' | 'ang' | 'w' | 'a', number>>
export type Fleck = Readonly<Record<'x' | 'y' | 'r' | 'a', number>>

export type MarkLayer =
  | (Extract<MarkGroup, { type: 'weave' }> & { readonly lines: number })
  | { readonly type: 'fibre'; readonly color: string; readonly count: number; readonly marks: readonly Fibre[] }
  | { readonly type: 'fleck'; readonly color: string; readonly count: number; readonly marks: readonly Fleck[] }

export const textureMarks = (id: string): readonly MarkLayer[] | null =>
  isCoverTexture(id) ? marksOf(coverTextures[id]) : null

export const tileOf = ({ tile = 512 }: CoverTexture): number => tile

/** The order in which the numbers are drawn is part of the paper. */
const marksOf = remembered((texture: CoverTexture) => {
  const next = mulberry32(texture.seed)
  const tile = tileOf(texture)
  const span = ([least, most]: readonly [number, number]) => least + next() * (most - least)
  const place = () => ({ x: next() * tile, y: next() * tile })
  return texture.marks.map((group): MarkLayer => {
    if (group.type === 'weave') return { ...group, lines: Math.ceil(tile / group.spacing) }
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
    return { type: 'fleck', color: group.color, count, marks: many(fleck) }
  })
})
