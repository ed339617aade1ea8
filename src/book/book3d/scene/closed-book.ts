// The closed book of the shelf and of the cover's preview. Its front cover hangs on the rings' axis.
import { Group, type Material } from 'three'
import { clamp } from '../../../core/base/numbers.ts'
import { bookSides, type DeskBounds } from '../../../core/book3d/bodies.ts'
import { BOOK3D_SPEC } from '../../../core/book3d/measures.ts'
import { ringArc } from '../../../core/book3d/rings.ts'
import type { CoverFaceKind } from '../../../core/cover/places.ts'
import {
  bakeVertexLight,
  bookPart,
  coverBoardGeometry,
  pageBlockWalls,
  ringTube,
  ringWires,
  topPagePlane,
} from './pieces.ts'

export interface ClosedBookBuild {
  readonly group: Group
  readonly front: Group
  readonly thickness: number
  readonly footprint: DeskBounds
  /** Radians, up to half a turn. */
  open(angle: number): void
}

export interface ClosedBookMaterials {
  readonly cover: readonly [faces: Material, sides: Material]
  readonly back: readonly [faces: Material, sides: Material]
  readonly edge: Material
  readonly page: Material
  readonly rings: Material
}

/**
 * Stacks back board, page block and front board upwards from z = 0, using only the first side of
 * the layout. The materials stay the caller's and can be shared between books.
 */
export function buildClosedBook(
  materials: ClosedBookMaterials,
  lowDetail = false,
  layout: CoverFaceKind = 'daily',
): ClosedBookBuild {
  const { page, board, radii, thickness } = bookSides(layout)[0]!
  // The height at which the front board begins. With a top of 2 and boards of 0.25 it is 1.75: the
  // back fills 0 to 0.25, the pages go up to 1.75 and the front board to 2.
  const under = thickness.top - thickness.board
  const boardAt = (bottom: number) => bakeVertexLight(coverBoardGeometry(board, radii, bottom, thickness.board))
  const arc = ringArc(thickness.top, BOOK3D_SPEC.layouts[layout].holes.insetCm)
  const wire = lowDetail ? ringTube(arc, 8, 6) : ringTube(arc, BOOK3D_SPEC.rings.mesh.arcSegments[layout])

  // This group is the hinge: its origin lies on the rings' axis, at the left edge for `daily` and
  // at the upper edge for other layouts.
  const front = new Group()
  if (layout === 'daily') front.position.set(page[0] + arc.cs, 0, arc.cz)
  else front.position.set(0, page[3] - arc.cs, arc.cz)
  const cover = bookPart('cover', boardAt(under), [...materials.cover])
  // Takes the hinge's position off again, so that the closed cover lies where its geometry was
  // built. The position must be set before this.
  cover.position.sub(front.position)

  const group = Object.assign(new Group(), { name: `book3d:closed:${layout}` }).add(
    bookPart('back', boardAt(0), [...materials.back]),
    bookPart('pageEdge', bakeVertexLight(pageBlockWalls(page, thickness.board, under)), materials.edge),
    bookPart('pageTop', topPagePlane(page, under + 0.002), materials.page),
    ringWires(layout, wire, materials.rings),
    front.add(cover),
  )
  // A negative turn lifts the cover off the pages, about y or x depending on the hinge's edge.
  // Angles outside 0 to π are held at the ends, so 4 opens it by half a turn.
  const open = (angle: number) => void (front.rotation[layout === 'daily' ? 'y' : 'x'] = -clamp(angle, 0, Math.PI))
  return { group, front, thickness: thickness.top, footprint: board, open }
}
