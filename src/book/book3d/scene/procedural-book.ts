// The open book built from its measures alone. It shows while a model loads, and for good where none does.
import { type BufferGeometry, Group, type Material } from 'three'
import { type BookSide, bookSides, type DeskBounds, footprintOf, shadowBoundsOf } from '../../../core/book3d/bodies.ts'
import { type BookLayout, layoutParts, layoutSizeCm } from '../../../core/book3d/layouts.ts'
import { BOOK3D_SPEC } from '../../../core/book3d/measures.ts'
import { ringArc } from '../../../core/book3d/rings.ts'
import {
  bakeVertexLight,
  bookPart,
  coverBoardGeometry,
  pageBlockWalls,
  ringTube,
  ringWires,
  spreadWirePath,
  statsOf,
  topPagePlane,
  tubeAlong,
} from './pieces.ts'

/**
 * Stacks boards, page walls and a top page for each side of the book, then adds the wires and the
 * shadow to the same group. The shapes come from the helpers in `pieces.ts`, while the materials
 * are lent by the caller. Footprint, height and counts are taken from the finished parts.
 */
const { rings } = BOOK3D_SPEC

export interface BookBuild {
  /** Every mesh is its own child. */
  readonly group: Group
  readonly layout: BookLayout
  /** The height of the top page; for a spread the mean of both. */
  readonly top: number
  readonly size: readonly [width: number, height: number]
  readonly footprint: DeskBounds
  readonly stats: ReturnType<typeof statsOf>
}

/**
 * Boards and page walls carry their light as vertex colours, so `cover` and `edge` have to use
 * these. The top page and the wires get none.
 */
export interface BookMaterials {
  readonly top: Material
  readonly edge: Material
  readonly cover: readonly [faces: Material, sides: Material]
  readonly rings: Material
  readonly shadow: Material
}

export function buildProceduralBook(layout: BookLayout, materials: BookMaterials, share?: number): BookBuild {
  const sides = bookSides(layout, share)
  const group = Object.assign(new Group(), { name: `book3d:${layout}` })
  for (const { page, board, radii, picture, thickness } of sides) {
    // Boards lie on top of each other: two of 0.2 cm start at 0 and 0.2, and the pages begin at
    // 0.4.
    for (let below = 0; below < thickness.boards; below++) {
      const shape = coverBoardGeometry(board, radii, below * thickness.board, thickness.board)
      group.add(bookPart('cover', bakeVertexLight(shape), [...materials.cover]))
    }
    const walls = pageBlockWalls(page, thickness.boards * thickness.board, thickness.top)
    group.add(bookPart('pageEdge', bakeVertexLight(walls), materials.edge))
    // `picture` selects the part of the page picture that belongs to this side, so both sides can
    // share one material.
    group.add(bookPart('pageTop', topPagePlane(page, thickness.top, picture), materials.top))
  }
  group.add(ringWires(layout, wireOf(layout, sides), materials.rings))
  const footprint = footprintOf(sides)
  // Slightly above z = 0, and drawn before everything else by its render order.
  const shadow = bookPart('shadow', topPagePlane(shadowBoundsOf(footprint), 0.002), materials.shadow)
  group.add(Object.assign(shadow, { renderOrder: -1 }))
  // Sides of 1.2 and 0.8 cm give 1.
  const top = sides.reduce((sum, { thickness }) => sum + thickness.top, 0) / sides.length
  return { group, layout, top, size: layoutSizeCm(layout), footprint, stats: statsOf(group) }
}

export function wireOf(layout: BookLayout, sides: readonly BookSide[]): BufferGeometry {
  const { page, kind } = layoutParts(layout)
  // The order of the sides matters: in a spread the first is passed on as the verso and the second
  // as the recto.
  const [first, second] = sides.map(({ thickness }) => thickness.top) as [number, number?]
  // A single side gets a plain arc; only a spread needs the path that joins two heights.
  if (second === undefined) return ringTube(ringArc(first, page.holes.insetCm), rings.mesh.arcSegments[kind])
  return tubeAlong(spreadWirePath(layout, first, second), rings.spread.wireRadiusCm, rings.spread.radialSegments)
}
