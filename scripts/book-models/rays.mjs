// How much of the sky and of the key light a point sees past the book, and the shadows of its wires.

const RAYS = 64
const GOLDEN_ANGLE = Math.PI * (3 - Math.sqrt(5))
const LIFT_CM = 0.002
const DISC = Array.from({ length: RAYS }, (_, ray) => {
  const radius = Math.sqrt((ray + 0.5) / RAYS)
  return [radius * Math.cos(ray * GOLDEN_ANGLE), radius * Math.sin(ray * GOLDEN_ANGLE), Math.sqrt(1 - radius ** 2)]
})

/** Shares of the half of the world that a surface faces. What is left is the book itself. */
export function surroundings(boxes, { point, normal }, turn) {
  const [a, b] = axesAround(normal, turn)
  const [x, y, z] = lifted(point, normal)
  let [sky, desk] = [0, 0]
  for (const [u, v, w] of DISC) {
    const dx = a[0] * u + b[0] * v + normal[0] * w
    const dy = a[1] * u + b[1] * v + normal[1] * w
    const dz = a[2] * u + b[2] * v + normal[2] * w
    if (blocked(boxes, x, y, z, dx, dy, dz)) continue
    if (dz > 0) sky++
    // Close to the book the desk lies in its shade.
    else desk += 1 - 0.6 * Math.exp(z / dz / 0.5)
  }
  return { sky: sky / RAYS, desk: desk / RAYS, book: 1 - (sky + desk) / RAYS }
}

/** `spread` is the tangent of half the angle of the light's disc. */
export function keySeen(boxes, { point, normal }, key, spread, turn) {
  const [a, b] = axesAround(key, turn)
  const [x, y, z] = lifted(point, normal)
  let seen = 0
  for (const [u, v] of DISC) {
    const dx = key[0] + spread * (a[0] * u + b[0] * v)
    const dy = key[1] + spread * (a[1] * u + b[1] * v)
    const dz = key[2] + spread * (a[2] * u + b[2] * v)
    if (!blocked(boxes, x, y, z, dx, dy, Math.max(0.02, dz))) seen++
  }
  return seen / RAYS
}

/** How much light along `toLight` passes the wires, for each pixel of a level picture of `bounds` at height `z`. */
export function wireShadows({ lines, radius }, bounds, z, { width, height }, toLight, spread) {
  const cover = new Float32Array(width * height)
  const perCm = width / (bounds[2] - bounds[0])
  const splat = ([px, py, pz], length) => {
    const far = (pz - z) / toLight[2]
    if (far < 0) return
    const x = (px - toLight[0] * far - bounds[0]) * perCm - 0.5
    const y = ((bounds[3] - py + toLight[1] * far) * height) / (bounds[3] - bounds[1]) - 0.5
    const sigma = Math.max(0.6, Math.min(0.6, 0.6 * radius + 0.5 * far * spread) * perCm)
    const weight = (2 * radius * length * perCm ** 2) / (2 * Math.PI * sigma ** 2)
    const reach = 3 * sigma
    for (let row = Math.max(0, Math.ceil(y - reach)); row <= Math.min(height - 1, y + reach); row++)
      for (let column = Math.max(0, Math.ceil(x - reach)); column <= Math.min(width - 1, x + reach); column++)
        cover[row * width + column] += weight * Math.exp(-((column - x) ** 2 + (row - y) ** 2) / (2 * sigma ** 2))
  }
  for (const line of lines)
    for (let at = 1; at < line.length; at++) {
      const step = line[at].map((value, axis) => value - line[at - 1][axis])
      for (const share of [1 / 6, 1 / 2, 5 / 6])
        splat(
          line[at].map((value, axis) => value - step[axis] * share),
          Math.hypot(...step) / 3,
        )
    }
  return cover.map((amount) => Math.exp(-amount))
}

/** Values of `valueAt(u, v)` on a grid, blurred, and read again between its cells. */
export function smoothField(columns, rows, valueAt) {
  let cells = Float32Array.from({ length: columns * rows }, (_, at) =>
    valueAt(((at % columns) + 0.5) / columns, (Math.floor(at / columns) + 0.5) / rows, at),
  )
  const cell = (column, row) =>
    cells[Math.min(rows - 1, Math.max(0, row)) * columns + Math.min(columns - 1, Math.max(0, column))]
  const blur = (across, down) =>
    cells.map((value, at) => {
      const [column, row] = [at % columns, Math.floor(at / columns)]
      return (cell(column - across, row - down) + 2 * value + cell(column + across, row + down)) / 4
    })
  cells = blur(1, 0)
  cells = blur(0, 1)
  return (u, v) => {
    const [x, y] = [u * columns - 0.5, v * rows - 0.5]
    const [column, row] = [Math.floor(x), Math.floor(y)]
    const across = (at) => cell(column, at) + (cell(column + 1, at) - cell(column, at)) * (x - column)
    return across(row) + (across(row + 1) - across(row)) * (y - row)
  }
}

const lifted = (point, normal) => point.map((value, axis) => value + normal[axis] * LIFT_CM)

/** Turned for each texel: the same rays everywhere would leave bands. */
function axesAround([x, y, z], turn) {
  const flat = Math.hypot(x, y)
  const a = flat > 1e-6 ? [-y / flat, x / flat, 0] : [1, 0, 0]
  const b = [y * a[2] - z * a[1], z * a[0] - x * a[2], x * a[1] - y * a[0]]
  const [cos, sin] = [Math.cos(turn), Math.sin(turn)]
  return [a.map((value, axis) => value * cos + b[axis] * sin), b.map((value, axis) => value * cos - a[axis] * sin)]
}

function blocked(boxes, x, y, z, dx, dy, dz) {
  const [perX, perY, perZ] = [1 / dx, 1 / dy, 1 / dz]
  for (const box of boxes) {
    const x0 = (box[0] - x) * perX
    const x1 = (box[3] - x) * perX
    const y0 = (box[1] - y) * perY
    const y1 = (box[4] - y) * perY
    const z0 = (box[2] - z) * perZ
    const z1 = (box[5] - z) * perZ
    const enters = Math.max(0, Math.min(x0, x1), Math.min(y0, y1), Math.min(z0, z1))
    if (enters < Math.min(Math.max(x0, x1), Math.max(y0, y1), Math.max(z0, z1))) return true
  }
  return false
}
