// As the tilt returns to the paper, the boards lose their overhang and slip under the pages.
import type { Group } from 'three'
import { boardToPage, type BookSide, bookSides, sideAt } from '../../../core/book3d/bodies.ts'
import type { BookLayout } from '../../../core/book3d/layouts.ts'
import { forEachTriangle, meshesIn } from './pieces.ts'

export interface CoverRig {
  apply(morph: number): void
}

/** It moves the few vertices themselves: both boards of a spread stay one mesh, and one draw call. */
export function coverRig(group: Group, layout: BookLayout): CoverRig {
  const sides = bookSides(layout)
  const boards = meshesIn(group)
    .filter(({ name }) => /cover/i.test(name))
    .map(({ geometry }) => {
      const sideOf = new Map<number, BookSide>()
      forEachTriangle(geometry, (vertices, { x, y }) => vertices.forEach((at) => sideOf.set(at, sideAt(sides, x, y))))
      const position = geometry.getAttribute('position')
      return { position, whole: position.clone(), sideOf }
    })
  let applied = 1
  return {
    apply(morph) {
      if (morph === applied) return
      applied = morph
      const moves = new Map(sides.map((side) => [side, boardToPage(side, morph)]))
      for (const { position, whole, sideOf } of boards) {
        for (const [at, side] of sideOf) {
          const { x, y } = moves.get(side)!
          position.setXY(at, whole.getX(at) * x.scale + x.shift, whole.getY(at) * y.scale + y.shift)
        }
        position.needsUpdate = true
      }
    },
  }
}
