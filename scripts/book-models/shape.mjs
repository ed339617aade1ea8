// The shape of a book's model, and the strips of its two atlases. Boards and page blocks are profiles swept along each of their four
// sides, and every side is one strip: u runs along it, v across it from the bottom upwards.

const ATLAS_MARGIN = 0.012
/**
 * Share of a strip's height that is kept free at either end, so that a blurred or shrunken picture
 * doesn't mix neighbouring strips.
 */
const STRIP_PADDING = 0.12
/** How far in from its edge a board's face can be seen. */
const RIM_CM = 0.38
/**
 * For a block as thick as `pageBlockCm`; addBlock takes fewer for a thinner one.
 */
const BUNDLES = 12
const WAVES = 8

/** Near, right, far, left: each side is walked with the book on the left hand. */
const SIDES = [
  { name: 'bottom', corner: [0, 1], along: [1, 0] },
  { name: 'right', corner: [2, 1], along: [0, 1] },
  { name: 'top', corner: [2, 3], along: [-1, 0] },
  { name: 'left', corner: [0, 3], along: [0, -1] },
]

/**
 * Boards and blocks each fill an atlas of their own. The number of rows is fixed before any strip
 * exists, so it has to match the four strips that addBoard and addBlock push per call.
 */
export function shapeOf(project, layout) {
  const sides = project.bookSides(layout)
  const boards = sides.flatMap((side) =>
    Array.from({ length: side.thickness.boards }, (_, below) => ({ side, bottom: below * side.thickness.board })),
  )
  const cover = atlasPart(4 * boards.length)
  const block = atlasPart(4 * sides.length)
  for (const board of boards) addBoard(project, layout, cover, board)
  // Each block has its own seed, or the two sides of an open book would have the same uneven
  // edges.
  for (const [index, side] of sides.entries()) addBlock(project, block, side, 311 + index)
  // Least corner first, then greatest: the order in which `blocked` reads a box.
  const box = ([x0, y0, x1, y1], bottom, top) => [x0, y0, bottom, x1, y1, top]
  // Boards that lie on each other count as one box, and the pages stand on it.
  const boxes = sides.flatMap(({ board, page, thickness }) => {
    const boardsTop = thickness.boards * thickness.board
    return [box(board, 0, boardsTop), box(page, boardsTop, thickness.top)]
  })
  return { sides, cover, block, boxes, ...wiresOf(project, layout, sides) }
}

/**
 * Against the clock seen from above. v is 0 at y1, as in the pictures that light.mjs makes.
 */
export function flatQuad([x0, y0, x1, y1], z) {
  const positions = [x0, y0, z, x1, y0, z, x1, y1, z, x0, y1, z]
  const normals = [0, 0, 1, 0, 0, 1, 0, 0, 1, 0, 0, 1]
  return { positions, normals, uvs: [0, 1, 1, 1, 1, 0, 0, 0], index: [0, 1, 2, 0, 2, 3] }
}

function atlasPart(rows) {
  const part = { positions: [], normals: [], uvs: [], index: [], strips: [] }
  // The two undo each other between the paddings. With a padding of 0.12, `inside` puts 0 at 0.12
  // and 1 at 0.88; `outside` leads these back, and holds everything beyond at 0 or 1.
  const inside = (share, padding) => padding + share * (1 - 2 * padding)
  const outside = (share, padding) => Math.min(1, Math.max(0, (share - padding) / (1 - 2 * padding)))
  return Object.assign(part, {
    /** Corners are { point, normal, s, t }, against the clock. */
    addFace(strip, corners) {
      // Faces share no vertices, so each keeps its own normals and its own place in the atlas. The
      // strip must be in `part.strips` already, as its index is its row.
      const first = part.positions.length / 3
      for (const { point, normal, s, t } of corners) {
        part.positions.push(...point)
        part.normals.push(...normal)
        // t runs up and v down. In row 1 of 4, t = 1 lands at 1.12 / 4 = 0.28 and t = 0 at 1.88 /
        // 4 = 0.47.
        part.uvs.push(inside(s, ATLAS_MARGIN), (part.strips.indexOf(strip) + inside(1 - t, STRIP_PADDING)) / rows)
      }
      // A fan from the first corner, so the face has to be convex. The six corners of a notch's
      // wall give four triangles.
      for (let at = 2; at < corners.length; at++) part.index.push(first, first + at - 1, first + at)
    },
    /** The padding repeats the strip's border. */
    placeOf(u, v) {
      // v has to stay below 1, or there is no such row. The centres of texels do.
      const row = Math.floor(v * rows)
      return { strip: part.strips[row], s: outside(u, ATLAS_MARGIN), t: 1 - outside(v * rows - row, STRIP_PADDING) }
    },
  })
}

/** Places on one side of a rectangle, by the distance along it and the distance inwards. */
function sideFrame(bounds, { corner, along: [ax, ay] }) {
  // The corner holds indices into the bounds. For the right side it is (x1, y0), and 1 cm inwards
  // is x1 - 1.
  const [x, y] = corner.map((at) => bounds[at])
  return {
    length: ax ? bounds[2] - bounds[0] : bounds[3] - bounds[1],
    point: (along, inwards, z) => [x + ax * along - ay * inwards, y + ay * along + ax * inwards, z],
    // Counts outwards, where `point` counts inwards: hence the opposite signs.
    direction: (along, outwards, up) => [ax * along + ay * outwards, ay * along - ax * outwards, up],
    distanceOf: (place) => (place.x - x) * ax + (place.y - y) * ay,
  }
}

function addBoard({ BOOK3D_SPEC, wirePlaces, layoutParts }, layout, part, { side, bottom }) {
  const { coverEdgeBevelCm: bevel } = BOOK3D_SPEC.book
  const top = bottom + side.thickness.board
  const slant = Math.SQRT1_2
  // [inwards, z], and for the stretch that ends there its normal [outwards, up].
  const profile = [
    { at: [bevel, bottom], t: 0 },
    { at: [0, bottom + bevel], t: 0.08, normal: [slant, -slant] },
    { at: [0, top - bevel], t: 0.38, normal: [1, 0], isSide: true },
    { at: [bevel, top], t: 0.48, normal: [slant, slant] },
    { at: [RIM_CM, top], t: 1, normal: [0, 1] },
  ]
  for (const [index, edge] of SIDES.entries()) {
    // `radii` has to follow the corners where the sides begin: the end of one side is the
    // beginning of the next, and the left side ends at the first corner again.
    const frame = sideFrame(side.board, edge)
    const radii = [side.radii[index], side.radii[(index + 1) % 4]]
    const strip = { length: frame.length, at: (s, t) => boardSurface(frame, radii, profile, s * frame.length, t) }
    part.strips.push(strip)
    // Only the lowest board is cut, on its bound side, and not in a spread.
    const notched = bottom === 0 && edge.name === side.binding && !layoutParts(layout).spread
    const notches = notched ? notchesOn(frame, wirePlaces(layout), BOOK3D_SPEC.rings.notch.alongCm) : []
    const corner = (along, level, normal) => ({
      ...outlinePoint(frame, radii, along, level.at, normal),
      s: along / frame.length,
      t: level.t,
    })
    // Half a corner in three steps: a radius of 0.6 gives 0, 0.2, 0.4 and 0.6. A square corner
    // needs just its one point.
    const bend = (radius) => (radius > 0 ? [0, 1, 2, 3].map((step) => (step / 3) * radius) : [0])
    const ends = bend(radii[1]).map((along) => frame.length - along)
    // Has to run upwards from 0 to the side's length, as a face is laid between each two
    // neighbours. Notches therefore belong between the rounded corners.
    const stations = [...bend(radii[0]), ...notches.flat(), ...ends.reverse()]
    for (let at = 1; at < stations.length; at++) {
      const [from, to] = [stations[at - 1], stations[at]]
      // The numbers come unchanged from `notches`, so they can be compared exactly. Here the walls
      // of the notch replace the board's profile.
      if (notches.some(([start]) => start === from)) {
        addNotch(part, strip, frame, [from, to], profile, BOOK3D_SPEC.rings.notch.acrossCm)
        continue
      }
      for (const [below, high] of profile.slice(1).entries()) {
        // `slice(1)` shifts the count by one, so `below` is the index of the lower level. Both
        // ends take the normal of the stretch, which keeps the bevels' edges sharp.
        const [low, { normal }] = [profile[below], high]
        const corners = [corner(from, low, normal), corner(to, low, normal), corner(to, high, normal)]
        part.addFace(strip, [...corners, corner(from, high, normal)])
      }
    }
  }
  // The pages lie on the rest of the face: it takes the light of the rim's inner edge.
  const inner = SIDES.map((edge) => sideFrame(side.board, edge).point(RIM_CM, RIM_CM, top))
  part.addFace(
    part.strips.at(-1),
    inner.map((point) => ({ point, normal: [0, 0, 1], s: 0.5, t: 1 })),
  )
}

/** Each side has half of the corner at either end. */
function outlinePoint(frame, radii, along, [inwards, z], [outwards, up]) {
  // At the very end of a side with radius 1 the angle is 45 degrees, and the point lies 1 - 0.707
  // = 0.293 along and 0.293 inwards. The next side begins at the same point, so the two meet
  // without a seam. At 1 cm from the end the angle is 0 and the straight part begins.
  const atEnd = along > frame.length / 2
  const [radius, fromEnd] = atEnd ? [radii[1], frame.length - along] : [radii[0], along]
  const angle = radius > fromEnd ? (Math.PI / 4) * (1 - fromEnd / radius) : 0
  const reach = Math.max(0, radius - inwards)
  // Further in than the radius nothing is left to round: the reach is 0, and the sides meet in a
  // square corner.
  const centre = Math.max(radius, inwards)
  const distance = Math.max(fromEnd, centre) - reach * Math.sin(angle)
  return {
    point: frame.point(atEnd ? frame.length - distance : distance, centre - reach * Math.cos(angle), z),
    normal: frame.direction((atEnd ? 1 : -1) * outwards * Math.sin(angle), outwards * Math.cos(angle), up),
  }
}

/** What the light sees of a strip. It is taken as straight, as the boxes are that cast the shadows. */
function boardSurface(frame, radii, profile, along, t) {
  const stretch = Math.max(
    1,
    profile.findIndex((level) => level.t >= t),
  )
  const [low, high] = [profile[stretch - 1], profile[stretch]]
  const share = (t - low.t) / (high.t - low.t)
  const [inwards, z] = low.at.map((value, axis) => value + (high.at[axis] - value) * share)
  const { normal } = outlinePoint(frame, radii, along, [inwards, z], high.normal)
  // The bevels lie inside the straight box, where every ray would count as blocked. They are moved
  // out onto its wall, and the lowest one up to where the wall begins. The fourth stretch is the
  // upper face and lies on the box already.
  const onBox = stretch === 4 ? [inwards, z] : [0, Math.max(z, profile[1].at[1])]
  return { point: frame.point(along, ...onBox), normal, isSide: high.isSide === true || stretch === 1 }
}

/**
 * Wires come in pairs, one hole for two. Places 3, 3.4, 5 and 5.4 give the middles 3.2 and 5.2,
 * and a width of 0.6 makes the first notch run from 2.9 to 3.5. Sorting comes first, as some sides
 * run against the axes. The number of wires has to be even.
 */
function notchesOn(frame, wires, width) {
  const along = wires.map((wire) => frame.distanceOf(wire)).sort((a, b) => a - b)
  const holes = along.filter((_, at) => at % 2 === 0).map((first, hole) => (first + along[2 * hole + 1]) / 2)
  return holes.map((middle) => [middle - width / 2, middle + width / 2])
}

function addNotch(part, strip, frame, [from, to], profile, depth) {
  const [bottom, top] = [profile[0].at[1], profile[4].at[1]]
  const face = (normal, points) =>
    part.addFace(
      strip,
      points.map((point) => ({ point: frame.point(...point), normal, s: point[0] / frame.length, t: 1 })),
    )
  // The board's section at one end of the notch: up the outer profile, then back at the notch's
  // depth.
  const cut = (along) => [
    ...profile.slice(0, 4).map(({ at }) => [along, ...at]),
    [along, depth, top],
    [along, depth, bottom],
  ]
  // The walls face each other, so one of them is walked backwards to keep both against the clock.
  face(frame.direction(1, 0, 0), cut(from).reverse())
  face(frame.direction(-1, 0, 0), cut(to))
  face(frame.direction(0, 1, 0), [
    [from, depth, bottom],
    [to, depth, bottom],
    [to, depth, top],
    [from, depth, top],
  ])
}

function addBlock({ BOOK3D_SPEC, mulberry32 }, part, { page, binding, thickness }, seed) {
  const random = mulberry32(seed)
  const { pageBlockCm, pageEdgeUnevenCm } = BOOK3D_SPEC.book
  const bottom = thickness.top - thickness.block
  // Half as thick as `pageBlockCm` gives 6 bundles. The block must be thick enough for at least
  // one.
  const count = Math.round((BUNDLES * thickness.block) / pageBlockCm)
  // Each inner level moves by at most a quarter of a bundle, so they stay in order, which the
  // search for a bundle in light.mjs relies on. The first and last are exactly 0 and 1.
  const levels = Array.from({ length: count + 1 }, (_, at) => (at + (at % count ? 0.5 * (random() - 0.5) : 0)) / count)
  // How far each bundle lies in from each side. The top one is the page itself, and the rings keep the bound side nearly even.
  const insets = levels.slice(1).map((level) =>
    SIDES.map(({ name }) => {
      // `level === 1` holds for the last level alone. Mean and wave together never exceed `most`:
      // 0.7 and 0.3 of it.
      const most = level === 1 ? 0 : pageEdgeUnevenCm * (name === binding ? 0.3 : 1)
      return {
        mean: most * 0.7 * (2 * random() - 1),
        wave: most * 0.3 * (2 * random() - 1),
        turns: 1 + Math.floor(3 * random()),
      }
    }),
  )
  for (const [index, edge] of SIDES.entries()) {
    const frame = sideFrame(page, edge)
    const normal = frame.direction(0, 1, 0)
    const strip = {
      length: frame.length,
      height: thickness.block,
      levels,
      insets: insets.map((bundle) => bundle[index].mean / pageEdgeUnevenCm),
      // Without the insets, since the light is traced against a straight box.
      at: (s, t) => ({ point: frame.point(s * frame.length, 0, bottom + t * thickness.block), normal }),
    }
    part.strips.push(strip)
    const corner = (s, bundle, t) => {
      // The sides before and after this one. Their means shorten it, so that at a corner both
      // sides reach the same point.
      const [before, here, after] = [3, 0, 1].map((turn) => insets[bundle][(index + turn) % 4])
      const along = before.mean + s * (frame.length - before.mean - after.mean)
      // `turns` is a whole number, so the wave is 0 at both ends and doesn't pull the corners
      // apart.
      const inwards = here.mean + here.wave * Math.sin(Math.PI * here.turns * s)
      return { point: frame.point(along, inwards, bottom + t * thickness.block), normal, s, t }
    }
    for (let wave = 0; wave < WAVES; wave++) {
      const [from, to] = [wave / WAVES, (wave + 1) / WAVES]
      const band = (low, high) =>
        part.addFace(strip, [corner(from, ...low), corner(to, ...low), corner(to, ...high), corner(from, ...high)])
      for (let bundle = 0; bundle < count; bundle++) {
        band([bundle, levels[bundle]], [bundle, levels[bundle + 1]])
        // A ledge at one height, from this bundle's upper edge to the lower edge of the next.
        // Without it one could look in between them.
        if (bundle + 1 < count) band([bundle, levels[bundle + 1]], [bundle + 1, levels[bundle + 1]])
      }
    }
  }
}

/** All wires as one mesh, and their centre lines for the shadows. */
function wiresOf(project, layout, sides) {
  const { page, spread } = project.layoutParts(layout)
  const { rings: measures } = project.BOOK3D_SPEC
  const { top } = sides[0].thickness
  const wire = project.wireOf(layout, sides)
  // The centre line has to be that of the mesh from `wireOf`, or the shadows would lie beside the
  // wires.
  const path = spread
    ? project.spreadWirePath(layout, top, top)
    : project.ringPath(project.ringArc(top, page.holes.insetCm), 40)
  const rings = { positions: [], normals: [], index: [] }
  const lines = project.wireMatrices(layout).map((place) => {
    // applyMatrix4 changes what it is called on, so wire and points are cloned for each place.
    const placed = wire.clone().applyMatrix4(place)
    const first = rings.positions.length / 3
    rings.positions.push(...placed.getAttribute('position').array)
    rings.normals.push(...placed.getAttribute('normal').array)
    // Each copy's index counts from 0 and is shifted past the vertices that are there already.
    rings.index.push(...Array.from(placed.index.array, (at) => first + at))
    return path.map((point) => point.clone().applyMatrix4(place).toArray())
  })
  return { rings, wires: { lines, radius: spread ? measures.spread.wireRadiusCm : measures.wireRadiusCm } }
}

/** Before quantising, which is coarser than this. */
export function checkRings({ BOOK3D_SPEC, ringArc, ringPoint, wirePlaces, spreadRingPath }) {
  const { daily, spread } = BOOK3D_SPEC.rings.reference
  const [first] = wirePlaces('daily')
  const arc = ringArc(BOOK3D_SPEC.book.stackCm, BOOK3D_SPEC.layouts.daily.holes.insetCm)
  // Only x is moved to the first wire's place; the height stays as it is.
  const at = (angle) => ringPoint(arc, angle).map((value, axis) => (axis ? value : value + first.x))
  // In 40 steps, point 20 lies half way round from point 0.
  const loop = spreadRingPath(0.85, 0.85, 40)
  const checks = {
    y: [[first.y], [daily.y]],
    start: [at(arc.a0), daily.start],
    outermost: [at(Math.PI), daily.outermost],
    lowest: [at(1.5 * Math.PI), daily.lowest],
    holeEnd: [at(2 * Math.PI - arc.a0), daily.holeEnd],
    end: [at(arc.a1), daily.end],
    apex: [loop[0], spread.apex],
    bottomMiddle: [loop[20], spread.bottomMiddle],
  }
  for (const [name, [found, wanted]] of Object.entries(checks))
    if (found.some((value, axis) => Math.abs(value - wanted[axis]) > 0.0001))
      throw new Error(`The ring's point "${name}" is ${found}, not ${wanted}`)
}
