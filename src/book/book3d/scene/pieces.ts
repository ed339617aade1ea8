// The shapes that all 3D books are put together from, in centimetres in the desk's frame.
import {
  BufferGeometry,
  ExtrudeGeometry,
  Float32BufferAttribute,
  InstancedMesh,
  type Material,
  Matrix4,
  Mesh,
  type Object3D,
  PlaneGeometry,
  Shape,
  Vector3,
} from 'three'
import { clamp01 } from '../../../core/base/numbers.ts'
import { type CornerRadii, type DeskBounds, wirePlaces } from '../../../core/book3d/bodies.ts'
import { BOOK3D_TUNING } from '../../../core/book3d/decide.ts'
import { type BookLayout, layoutParts } from '../../../core/book3d/layouts.ts'
import { BOOK3D_SPEC, lightNormaliser } from '../../../core/book3d/measures.ts'
import { type RingArc, ringPoint, spreadRingPath } from '../../../core/book3d/rings.ts'

/**
 * Builds boards, page walls, top pages and ring wires as three.js geometry, and offers the helpers
 * that light, count and release them. Boards are extruded and then given picture coordinates
 * triangle by triangle. Wires start as a path of points, become a tube, and are repeated as
 * instances of one mesh. The mesh helpers walk a whole tree, so they serve books built here as
 * well as loaded models.
 */
const { book, rings, light } = BOOK3D_SPEC

/** The rest of a cover's picture is a strip in the colour of the board's sides. */
const COVER_PICTURE_SHARE = 63 / 64

/** Its faces are the first group of materials, walls and bevels the second. */
export function coverBoardGeometry(board: DeskBounds, radii: CornerRadii, bottom: number, thickness: number) {
  const [x0, y0, x1, y1] = board
  // Corners run anticlockwise from the lower left, each with the direction that leads into the
  // board.
  const corners = [
    [x0, y0, 1, 1],
    [x1, y0, -1, 1],
    [x1, y1, -1, -1],
    [x0, y1, 1, -1],
  ] as const
  const outline = new Shape()
  for (const [index, [x, y, inX, inY]] of corners.entries()) {
    const radius = radii[index]!
    // A square corner is a single point; `steps || 1` below then avoids dividing zero by zero.
    const steps = radius > 0 ? BOOK3D_TUNING.cornerSegments : 0
    for (let step = 0; step <= steps; step++) {
      // Each corner sweeps a quarter turn. The first goes from 180 to 270 degrees, so with radius
      // 1 it leads from (x0, y0 + 1) to (x0 + 1, y0).
      const angle = (Math.PI / 2) * (index + 2 + step / (steps || 1))
      const point = [x + radius * (inX + Math.cos(angle)), y + radius * (inY + Math.sin(angle))] as const
      if (index + step === 0) outline.moveTo(...point)
      else outline.lineTo(...point)
    }
  }
  // At most a third of the thickness, so that a straight wall remains between the two bevels.
  const bevel = Math.min(book.coverEdgeBevelCm, thickness / 3)
  // The negative offset cancels the bevel's growth, so the board's widest part keeps the given
  // outline.
  const geometry = new ExtrudeGeometry(outline, {
    depth: Math.max(0.0001, thickness - 2 * bevel),
    bevelThickness: bevel,
    bevelSize: bevel,
    bevelOffset: -bevel,
    bevelSegments: 1,
  })
  // The extrusion begins one bevel below zero; the shift puts its underside exactly at `bottom`.
  return coverPictureUv(geometry.translate(0, 0, bottom + bevel), () => board)
}

/** A second set of coordinates: faces show the cover's picture, sides its strip. */
export function coverPictureUv(
  geometry: BufferGeometry,
  boardAt: (x: number, y: number) => DeskBounds,
): BufferGeometry {
  const [position, normal] = [geometry.getAttribute('position'), geometry.getAttribute('normal')]
  const uv = new Float32Array(2 * position.count)
  forEachTriangle(geometry, (vertices, middle) => {
    // By its triangle, since a vertex on a spread's hinge lies on both boards.
    const [x0, y0, x1, y1] = boardAt(middle.x, middle.y)
    for (const at of vertices) {
      // The middle of a board gets 0.5 * 63 / 64, about 0.492; the last 64th stays free for the
      // strip.
      const across = clamp01((position.getX(at) - x0) / (x1 - x0)) * COVER_PICTURE_SHARE
      const up = clamp01((position.getY(at) - y0) / (y1 - y0))
      // Half is the cosine of 60 degrees: triangles that lean further from the horizontal count as
      // sides and take one point in the strip.
      uv.set(Math.abs(normal.getZ(at)) < 0.5 ? [1, 0.5] : [across, up], 2 * at)
    }
  })
  return geometry.setAttribute('uv1', new Float32BufferAttribute(uv, 2))
}

/**
 * Works with and without an index. `middle` is one vector used again for every triangle, so a
 * visitor must copy it to keep it.
 */
export function forEachTriangle(geometry: BufferGeometry, visit: (vertices: number[], middle: Vector3) => void): void {
  const position = geometry.getAttribute('position')
  const [middle, point] = [new Vector3(), new Vector3()]
  for (let first = 0; first < 3 * trianglesOf(geometry); first += 3) {
    const vertices = [first, first + 1, first + 2].map((at) => geometry.index?.getX(at) ?? at)
    middle.set(0, 0, 0)
    for (const at of vertices) middle.addScaledVector(point.fromBufferAttribute(position, at), 1 / 3)
    visit(vertices, middle)
  }
}

export function pageBlockWalls([x0, y0, x1, y1]: DeskBounds, bottom: number, top: number): BufferGeometry {
  const walls = [
    [x0, y0, x1, y0],
    [x1, y0, x1, y1],
    [x1, y1, x0, y1],
    [x0, y1, x0, y0],
  ] as const
  // As a share of the full block: a block half as thick as `pageBlockCm` shows half the picture's
  // height.
  const height = (top - bottom) / book.pageBlockCm
  const positions = walls.flatMap(([ax, ay, bx, by]) => [ax, ay, bottom, bx, by, bottom, bx, by, top, ax, ay, top])
  const uv = walls.flatMap(([ax, ay, bx, by]) => {
    // Along the wall the coordinate counts centimetres and exceeds 1, so the picture has to repeat
    // in that direction.
    const length = Math.hypot(bx - ax, by - ay)
    return [0, 0, length, 0, length, height, 0, height]
  })
  const geometry = new BufferGeometry()
    .setAttribute('position', new Float32BufferAttribute(positions, 3))
    .setAttribute('uv', new Float32BufferAttribute(uv, 2))
    .setIndex(walls.flatMap((_, wall) => [0, 1, 2, 0, 2, 3].map((corner) => 4 * wall + corner)))
  // Walls share no vertices, so each gets a flat normal and the corners stay sharp.
  geometry.computeVertexNormals()
  return geometry
}

export function topPagePlane([x0, y0, x1, y1]: DeskBounds, z: number, picture: DeskBounds = [0, 0, 1, 1]) {
  // Shares of the picture, so that a page can show a part of it: [0, 0, 0.5, 1] is the left half.
  // The coordinates follow the plane's own vertex order, far edge first.
  const [left, near, right, far] = picture
  return new PlaneGeometry(x1 - x0, y1 - y0)
    .translate((x0 + x1) / 2, (y0 + y1) / 2, z)
    .setAttribute('uv', new Float32BufferAttribute([left, far, right, far, left, near, right, near], 2))
}

export function ringPath(arc: RingArc, segments: number): Vector3[] {
  // One point more than there are segments, so that both ends of the arc are included.
  return Array.from({ length: segments + 1 }, (_, step) => {
    const [u, z] = ringPoint(arc, arc.a0 + ((arc.a1 - arc.a0) * step) / segments)
    return new Vector3(u, 0, z)
  })
}

export const ringTube = (arc: RingArc, segments: number, sides: number = rings.mesh.radialSegments): BufferGeometry =>
  tubeAlong(ringPath(arc, segments), rings.wireRadiusCm, sides)

/** A weekly spread's wires are turned so that they start on the recto's side. */
export function spreadWirePath(layout: BookLayout, versoTop: number, rectoTop: number): Vector3[] {
  const { kind } = layoutParts(layout)
  const [first, second] = kind === 'daily' ? [versoTop, rectoTop] : [rectoTop, versoTop]
  return spreadRingPath(first, second, rings.mesh.fullLoopSegments[kind]).map(([u, z, d]) => new Vector3(u, -d, z))
}

/** The path lies nearly in the plane y = 0, which keeps the cross-sections from twisting. */
export function tubeAlong(path: readonly Vector3[], radius: number, sides: number): BufferGeometry {
  const last = path.length - 1
  // A closed path repeats its first point at the end.
  const closed = path[0]!.distanceTo(path[last]!) < 1e-6
  const [positions, normals, index] = [[], [], []] as [number[], number[], number[]]
  for (const [step, centre] of path.entries()) {
    // At the seam of a closed path the neighbour is one point further in, since the end point is
    // the same as the start. Both ends then get the same direction and the seam does not show.
    const before = path[step - 1] ?? (closed ? path[last - 1]! : centre)
    const after = path[step + 1] ?? (closed ? path[1]! : centre)
    const tangent = after.clone().sub(before).normalize()
    // This would vanish for a path that runs along y.
    const across = new Vector3(0, 1, 0).cross(tangent).normalize()
    const up = tangent.clone().cross(across)
    for (let side = 0; side < sides; side++) {
      const angle = (2 * Math.PI * side) / sides
      const normal = across.clone().multiplyScalar(Math.cos(angle)).addScaledVector(up, Math.sin(angle))
      // The normal must be stored before the next step, which scales and moves that same vector
      // into the position.
      normals.push(...normal)
      positions.push(...normal.multiplyScalar(radius).add(centre))
      const [here, next] = [step * sides + side, step * sides + ((side + 1) % sides)]
      // The last cross-section has none to join. With 6 sides, step 1 and side 5, `here` is 11 and
      // `next` wraps to 6; the quad's other corners are 12 and 17.
      if (step < last) index.push(here, next, next + sides, here, next + sides, here + sides)
    }
  }
  return new BufferGeometry()
    .setAttribute('position', new Float32BufferAttribute(positions, 3))
    .setAttribute('normal', new Float32BufferAttribute(normals, 3))
    .setIndex(index)
}

/**
 * The places have no height of their own, as the wire's points already carry it.
 */
export const wireMatrices = (layout: BookLayout): Matrix4[] =>
  wirePlaces(layout).map(({ x, y, turn }) => new Matrix4().makeRotationZ(turn).setPosition(x, y, 0))

/** All wires for one draw call. */
export function ringWires(layout: BookLayout, wire: BufferGeometry, material: Material): InstancedMesh {
  const places = wireMatrices(layout)
  const wires = new InstancedMesh(wire, material, places.length)
  for (const [index, place] of places.entries()) wires.setMatrixAt(index, place)
  return Object.assign(wires, { name: 'rings', frustumCulled: false })
}

/** Grey vertex colours, so that the book needs no light in its scene. */
export function bakeVertexLight(geometry: BufferGeometry): BufferGeometry {
  const normals = geometry.getAttribute('normal')
  const [key, normal] = [new Vector3(...light.key.dirToLightDesk), new Vector3()]
  const colours = new Float32Array(3 * normals.count)
  for (let at = 0; at < normals.count; at++) {
    // Faces turned away from the key light get the ambient part alone. The normals must already be
    // in the desk's frame, like the light's direction.
    const facing = Math.max(0, normal.fromBufferAttribute(normals, at).dot(key))
    const level = (light.ambient.intensity + light.key.intensity * facing) * lightNormaliser()
    // Capped at 1. The colours show only with a material that uses vertex colours.
    colours.fill(Math.min(1, level), 3 * at, 3 * at + 3)
  }
  return geometry.setAttribute('color', new Float32BufferAttribute(colours, 3))
}

/** The cameras are set by hand, so nothing is culled. */
export const bookPart = (name: string, geometry: BufferGeometry, material: Material | Material[]): Mesh =>
  Object.assign(new Mesh(geometry, material), { name, frustumCulled: false })

const trianglesOf = (geometry: BufferGeometry): number =>
  (geometry.index ?? geometry.getAttribute('position')).count / 3

/**
 * Returns a finished list, so callers may take the tree apart while they go through it. Instanced
 * meshes are included.
 */
export function meshesIn(group: Object3D): Mesh[] {
  const meshes: Mesh[] = []
  group.traverse((node) => node instanceof Mesh && meshes.push(node))
  return meshes
}

export function statsOf(group: Object3D): { meshes: number; drawCalls: number; tris: number } {
  const stats = { meshes: 0, drawCalls: 0, tris: 0 }
  for (const mesh of meshesIn(group)) {
    stats.meshes++
    // A mesh costs one call for each of its materials, so a board with faces and sides counts two.
    stats.drawCalls += [mesh.material].flat().length
    // Instances count in full: 20 wires of 100 triangles are 2000.
    stats.tris += trianglesOf(mesh.geometry) * (mesh instanceof InstancedMesh ? mesh.count : 1)
  }
  return stats
}

/** Materials stay with whoever lent them. */
export function releaseShapes(group: Object3D): void {
  group.removeFromParent()
  for (const mesh of meshesIn(group)) {
    mesh.geometry.dispose()
    // An instanced mesh holds buffers for its matrices besides its geometry.
    if (mesh instanceof InstancedMesh) mesh.dispose()
  }
}
