// The light pictures of a book's model under one light. 1 is the light at the middle of the top page.
import { keySeen, smoothField, surroundings, wireShadows } from './rays.mjs'

/**
 * Colours and light stay linear until opaquePicture encodes them with 1 / GAMMA, so that lights
 * can simply be added.
 */
const GAMMA = 2.2
/** What the desk, and the book's own surfaces, give back of the light that falls on them. */
const DESK_BOUNCE = 0.76
const BOOK_BOUNCE = 0.2
/** Warmer than the desk's own colour: paper under a grey bounce looks like plastic. */
const WARMTH = [1.1, 1, 0.92]
const UP = [0, 0, 1]
/** Light changes slowly along a side: rays are sent from this many places, and from every row. */
const COLUMNS = 128
const ROWS = 512

/**
 * What doesn't depend on the light is traced once, here, so one baker serves many lights. Rays and
 * noise draw from one seeded generator: the same calls in the same order repeat the same pictures,
 * while another order turns the rays differently.
 */
export function bakerFor(project, layout, shape) {
  const { BOOK3D_SPEC, COVER_EDGE_FACTOR, hexToLinear, mulberry32, smoothstep } = project
  const { boxes, wires } = shape
  const random = mulberry32(4583)
  const turn = () => random() * 2 * Math.PI
  // Half of the angle in degrees, as a tangent: a `softAngle` of 10 gives tan(5°), about 0.087.
  const spread = Math.tan((BOOK3D_SPEC.light.key.softAngle * Math.PI) / 360)
  const bounce = hexToLinear(`#${BOOK3D_SPEC.light.bounce.color}`).map((value, channel) => value * WARMTH[channel])
  const paper = hexToLinear(`#${BOOK3D_SPEC.paper.color}`)
  const noise = noiseFrom(random)

  // Sky, desk and book are traced before the first light is known. The function that comes back
  // traces the key for each light, and paints the colours once for each size.
  function atlas(part, brightest, colourAt) {
    // Row by row, at the same cell centres as in smoothField, which is why a field can look its
    // surface up by `at` alone.
    const surfaces = Array.from({ length: COLUMNS * ROWS }, (_, at) => {
      const { strip, s, t } = part.placeOf(((at % COLUMNS) + 0.5) / COLUMNS, (Math.floor(at / COLUMNS) + 0.5) / ROWS)
      return strip.at(s, t)
    })
    const field = (valueAt) => smoothField(COLUMNS, ROWS, (_u, _v, at) => valueAt(at))
    const around = surfaces.map((surface) => surroundings(boxes, surface, turn()))
    const [sky, desk, book] = ['sky', 'desk', 'book'].map((name) => field((at) => around[at][name]))
    const colours = new Map()
    return (light, size) => {
      const key = field((at) => {
        const facing = surfaces[at].normal.reduce((sum, value, axis) => sum + value * light.key[axis], 0)
        return facing > 0 ? facing * keySeen(boxes, surfaces[at], light.key, spread, turn()) : 0
      })
      if (!colours.has(size))
        colours.set(
          size,
          eachTexel(size, size, (u, v) => colourAt(part.placeOf(u, v))),
        )
      const shares = sharesOf(light)
      return opaquePicture(size, size, (u, v, at) => {
        const [fromSky, fromKey, fromDesk, fromBook] = [sky(u, v), key(u, v), desk(u, v), book(u, v)]
        return colours.get(size)[at].map((colour, channel) => {
          // In parts of the light on the top page. The bounce is added before the cap, so
          // `brightest` limits the sum and not just the direct light.
          const direct = shares.ambient[channel] * fromSky + shares.key[channel] * fromKey
          return (
            colour * Math.min(brightest, direct + bounce[channel] * (DESK_BOUNCE * fromDesk + BOOK_BOUNCE * fromBook))
          )
        })
      })
    }
  }

  const cover = atlas(shape.cover, 1.04, ({ strip, s, t }) => {
    const [along, row] = [s * strip.length, shape.cover.strips.indexOf(strip)]
    // Noise stays within 0.5 of 0, so the threads change the grey by at most 0.05 + 0.04 + 0.04 =
    // 0.13.
    const threads = 0.1 * noise(along * 11, row) + 0.08 * noise(t * 8, 20 + row) + 0.08 * noise(along * 9, t * 9)
    const grey = (0.96 + threads) * (strip.at(s, t).isSide ? COVER_EDGE_FACTOR : 1)
    return [grey, grey, grey]
  })

  // Facing a low lamp the edges would burn out, and lose their sheets.
  const edge = atlas(shape.block, 0.82, ({ strip, s, t }) => {
    const { levels, insets, height } = strip
    const along = s * strip.length + 40 * shape.block.strips.indexOf(strip)
    // The first level at or above t ends the bundle. With levels 0, 0.5 and 1, t = 0.6 finds index
    // 2 and so bundle 1; t = 0 finds index 0, which is raised to 1 for bundle 0.
    const bundle =
      Math.max(
        1,
        levels.findIndex((level) => level >= t),
      ) - 1
    const z = t * height + 0.008 * noise(along * 0.5, bundle)
    // Single sheets vanish at a distance. The bundles and the gaps under them are broad enough to stay.
    const sheets = 0.16 * noise(z * 42, along * 0.25) + 0.08 * noise(z * 95, along * 0.8)
    // Bundles count upwards, so this is how far the next one juts out over this one. With 0.5 here
    // and -0.3 above it is 0.8, and the gap gets its full 0.4. The least of 0.25 leaves a faint
    // line where nothing juts out.
    const overhang = Math.max(0.25, insets[bundle] - (insets[bundle + 1] ?? Infinity))
    const below = (levels[bundle + 1] - t) * height
    const gap = bundle + 1 < insets.length ? Math.min(0.4, 0.5 * overhang) * (1 - smoothstep(0, 0.035, below)) : 0
    const level = (1 - 0.09 * insets[bundle] + sheets) * (1 - gap * (0.85 + 0.5 * noise(along * 0.3, 50 + bundle)))
    return paper.map((value, channel) => value * level * [1, 0.975, 0.95][channel])
  })

  // Only the wires shade the page, the boxes are not asked. `light.key[2]` is the slant that
  // sharesOf reckons with too, so a pixel without any shade comes out as 1.
  function top(light, { page, thickness }, longSide) {
    const size = fitted(page, longSide)
    const key = wireShadows(wires, page, thickness.top, size, light.key, spread)
    const sky = wireShadows(wires, page, thickness.top, size, UP, 1.2)
    const shares = sharesOf(light)
    return opaquePicture(size.width, size.height, (_u, _v, at) =>
      [0, 1, 2].map((channel) => shares.ambient[channel] * sky[at] + shares.key[channel] * light.key[2] * key[at]),
    )
  }

  const modelBounds = shadowBoundsOf(project, shape)
  const deskField = (bounds, longSide, valueAt) => {
    const { width, height } = fitted(bounds, longSide)
    return smoothField(width, height, (u, v) => valueAt({ point: [...pointIn(bounds, u, v), 0], normal: UP }))
  }
  // The same for every light, so it is traced once, over the model's own bounds.
  const deskSky = deskField(modelBounds, 288, (surface) => surroundings(boxes, surface, turn()).sky)
  const hinge = project.hingeStrip(layout)
  const ink = [16, 8, 0].map((shift) => (project.parseHex(BOOK3D_SPEC.shadow.contact.color) >> shift) & 255)

  function shadow(light, bounds, longSide) {
    const size = fitted(bounds, longSide)
    const key = deskField(bounds, 192, (surface) => keySeen(boxes, surface, light.key, 1.5 * spread, turn()))
    const keyWires = wireShadows(wires, bounds, 0, size, light.key, spread)
    const skyWires = wireShadows(wires, bounds, 0, size, UP, 1.2)
    const pixels = eachTexel(size.width, size.height, (u, v, at) => {
      const [x, y] = pointIn(bounds, u, v)
      const [x0, y0, x1, y1] = modelBounds
      // The picture's bounds may differ from the model's, so the point is turned back into u and v
      // of `deskSky`, with v running down from y1.
      const shut = 1 - deskSky((x - x0) / (x1 - x0), (y1 - y) / (y1 - y0)) * skyWires[at] ** 0.6
      // Faint shade gets fainter still: 0.2 gives 0.1, 0.5 gives 0.4, and 0.7 is held at 0.6.
      const contact = Math.min(0.6, shut * (0.3 + shut)) * fadeIn(modelBounds, x, y, 2.2)
      const cast = light.shadow.opacity * (1 - key(u, v) * keyWires[at]) * fadeIn(bounds, x, y, 2.2)
      // With a reach of 1e-6 fadeIn is a plain test for lying inside the hinge.
      const most = hinge && fadeIn(hinge, x, y, 1e-6) > 0 ? BOOK3D_SPEC.shadow.soft.opacity : 1
      // What passes both shadows is the product of what passes each: 0.4 and 0.5 together give
      // 0.7.
      return [...ink, Math.round(255 * Math.min(most, 1 - (1 - contact) * (1 - cast)))]
    })
    return { ...size, data: Uint8Array.from(pixels.flat()) }
  }

  /** 0 at the border, or the picture would show as a rectangle on the desk. */
  const fadeIn = ([x0, y0, x1, y1], x, y, reach) =>
    smoothstep(0, reach, Math.min(x - x0, x1 - x)) * smoothstep(0, reach, Math.min(y - y0, y1 - y))

  return { cover, edge, top, shadow, modelBounds }
}

function shadowBoundsOf({ footprintOf, unionBounds, shadowBoundsOf: grown }, { sides, rings }) {
  let bounds = footprintOf(sides)
  for (let at = 0; at < rings.positions.length; at += 3) {
    const [x, y] = rings.positions.slice(at, at + 2)
    bounds = unionBounds(bounds, [x, y, x, y])
  }
  return grown(bounds).map((value) => Number(value.toFixed(6)))
}

/** Each light as a share of what falls on the top page, channel by channel. */
function sharesOf({ key, keyE, keyColor, ambE, ambColor }) {
  // The key falls on the level page at a slant, hence `key[2]`. With ambient light 0.4, key light
  // 1.2 and a slant of 0.5 the whole is 1, and 0.4 + 1.2 * 0.5 gives it back. A channel without
  // any light would divide by 0.
  const whole = [0, 1, 2].map((channel) => ambE * ambColor[channel] + keyE * keyColor[channel] * key[2])
  // Most of the way to grey: the full contrast of a warm lamp and a blue night would paint the shaded pages blue.
  const calm = (colour, E) => {
    const shares = whole.map((sum, channel) => (E * colour[channel]) / sum)
    const mean = 0.3 * shares[0] + 0.6 * shares[1] + 0.1 * shares[2]
    // The weights of the mean sum to 1, so ambient and slanted key still add up to 1 on the page,
    // in each channel.
    return shares.map((share) => mean + 0.3 * (share - mean))
  }
  return { ambient: calm(ambColor, ambE), key: calm(keyColor, keyE) }
}

const pointIn = ([x0, y0, x1, y1], u, v) => [x0 + u * (x1 - x0), y1 - v * (y1 - y0)]

/**
 * Bounds of 20 by 10 with a long side of 288 give 288 by 144 pixels.
 */
function fitted([x0, y0, x1, y1], longSide) {
  const perCm = longSide / Math.max(x1 - x0, y1 - y0)
  return { width: Math.round((x1 - x0) * perCm), height: Math.round((y1 - y0) * perCm) }
}

const eachTexel = (width, height, valueAt) =>
  Array.from({ length: width * height }, (_, at) =>
    valueAt(((at % width) + 0.5) / width, (Math.floor(at / width) + 0.5) / height, at),
  )

function opaquePicture(width, height, linearAt) {
  const data = new Uint8Array(4 * width * height).fill(255)
  eachTexel(width, height, (u, v, at) => {
    const colour = linearAt(u, v, at)
    // The fourth byte keeps the 255 from `fill`. A linear 0.5 is written as 186.
    for (let channel = 0; channel < 3; channel++)
      data[4 * at + channel] = Math.round(255 * Math.min(1, Math.max(0, colour[channel])) ** (1 / GAMMA))
  })
  return { width, height, data }
}

/** From -0.5 to 0.5, smooth between whole numbers. */
function noiseFrom(random) {
  const values = Float32Array.from({ length: 256 * 256 }, () => random() - 0.5)
  // `& 255` repeats the table every 256 steps, below 0 as well: -1 reads place 255.
  const at = (x, y) => values[(y & 255) * 256 + (x & 255)]
  return (x, y) => {
    const [column, row] = [Math.floor(x), Math.floor(y)]
    const across = (line) => at(column, line) + (at(column + 1, line) - at(column, line)) * (x - column)
    return across(row) + (across(row + 1) - across(row)) * (y - row)
  }
}
