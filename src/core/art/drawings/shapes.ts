// Outlines for the drawings, each as path text. Angles are degrees, clockwise.
import { circlePath, compactJoin, mapPath, parseSvgPath, type Path, roundedRectCommands } from '../path.ts'

export type Point = readonly [x: number, y: number]

/** Scaled and turned about the origin, then moved. */
export interface Place {
  readonly x?: number
  readonly y?: number
  readonly turn?: number
  readonly scale?: number
  /** Left and right change sides first. */
  readonly flip?: boolean
}

export function moved(d: string, { x = 0, y = 0, turn = 0, scale = 1, flip = false }: Place): string {
  const [cos, sin] = polar(scale, turn)
  const side = flip ? -1 : 1
  return text(mapPath(read(d), (px, py) => [x + side * px * cos - py * sin, y + side * px * sin + py * cos]))
}

/** The shape and its mirror image across the upright line at `axis`. */
export function mirrored(d: string, axis = 0): string {
  return d + moved(d, { x: 2 * axis, flip: true })
}

/** A smaller copy that keeps the point `towards` where it is. */
export function shrunk(d: string, scale: number, [x, y]: Point): string {
  return moved(d, { x: x * (1 - scale), y: y * (1 - scale), scale })
}

export function ellipse(x: number, y: number, rx: number, ry = rx, turn = 0): string {
  return moved(text(mapPath(circlePath(0, 0, 1), (px, py) => [px * rx, py * ry])), { x, y, turn })
}

export function box(x: number, y: number, w: number, h: number, radius: number): string {
  return text(roundedRectCommands(x, y, w, h, radius))
}

/** Dots of one size at points written as "10 20, 30 40". */
export function dots(points: string, radius: number): string {
  return pointsOf(points)
    .map(([x, y]) => ellipse(x, y, radius))
    .join('')
}

/** A smooth line through the points. */
export function curve(points: string): string {
  const all = pointsOf(points)
  return through(all.length - 1, (at) => all[Math.min(all.length - 1, Math.max(0, at))]!)
}

/** A smooth closed outline through the points. */
export function blob(points: string): string {
  const all = pointsOf(points)
  return `${through(all.length, (at) => all.at(at % all.length)!)}Z`
}

/** A polygon whose corners are rounded off over `radius` of each side. */
export function rounded(points: string | readonly Point[], radius: number | ((corner: number) => number)): string {
  const all = typeof points === 'string' ? pointsOf(points) : points
  const corners = all.flatMap(([x, y], at): Path => {
    const towards = ([ox, oy]: Point): Point => {
      const share = Math.min(0.5, (typeof radius === 'number' ? radius : radius(at)) / Math.hypot(ox - x, oy - y))
      return [x + (ox - x) * share, y + (oy - y) * share]
    }
    return [
      [at === 0 ? 'M' : 'L', ...towards(all.at(at - 1)!)],
      ['Q', x, y, ...towards(all[(at + 1) % all.length]!)],
    ]
  })
  return text([...corners, ['Z']])
}

/** Plump, with round tips; `reach` is where they would end if they were sharp. */
export function star(x: number, y: number, reach: number, turn = 0): string {
  const corners = around(10, (angle, at) => polar(at % 2 === 0 ? reach : reach * 0.52, angle - 90))
  return moved(
    rounded(corners, (at) => reach * (at % 2 === 0 ? 0.3 : 0.08)),
    { x, y, turn },
  )
}

export function sparkle(x: number, y: number, reach: number): string {
  return moved('M0 -10Q1.6 -1.6 8.5 0Q1.6 1.6 0 10Q-1.6 1.6 -8.5 0Q-1.6 -1.6 0 -10Z', { x, y, scale: reach / 10 })
}

export function heart(x: number, y: number, halfWidth: number, turn = 0): string {
  const d =
    'M0 -52C10 -72 28 -84 50 -84C80 -84 100 -60 100 -28C100 20 48 62 12 84Q0 91 -12 84C-48 62 -100 20 -100 -28C-100 -60 -80 -84 -50 -84C-28 -84 -10 -72 0 -52Z'
  return moved(d, { x, y, turn, scale: halfWidth / 100 })
}

/** Its round end is centred on the point. */
export function drop(x: number, y: number, radius: number, turn = 0): string {
  const d = 'M0 -19C4 -12 10 -7 10 0C10 5.6 5.6 10 0 10C-5.6 10 -10 5.6 -10 0C-10 -7 -4 -12 0 -19Z'
  return moved(d, { x, y, turn, scale: radius / 10 })
}

/** Grows from the point; upwards unless it is turned. */
export function leaf(x: number, y: number, length: number, turn = 0): string {
  return moved('M0 0C-42 -16 -38 -72 0 -100C38 -72 42 -16 0 0Z', { x, y, turn, scale: length / 100 })
}

/** A round of `count` bumps, for blossoms, rosettes and pompons. `depth` is the share of the radius between them. */
export function scallops(x: number, y: number, radius: number, count: number, depth: number, turn = 0): string {
  const [inner, step] = [radius * (1 - depth), 360 / count]
  const outer = (radius - 0.25 * inner * Math.cos(Math.PI / count)) / (0.75 * Math.cos((0.92 * Math.PI) / count))
  const bumps = around(count, (angle): Path[number] => [
    'C',
    ...polar(outer, angle + step * 0.04),
    ...polar(outer, angle + step * 0.96),
    ...polar(inner, angle + step),
  ])
  return moved(text([['M', inner, 0], ...bumps, ['Z']]), { x, y, turn })
}

/** An open piece of a circle; 0 degrees is to the right. */
export function arc(x: number, y: number, radius: number, from: number, to: number): string {
  const pieces = Math.ceil(Math.abs(to - from) / 60)
  const step = (to - from) / pieces
  const handle = (4 / 3) * Math.tan((step * Math.PI) / 720)
  const bends = Array.from({ length: pieces }, (_, at): Path[number] => {
    const [[ax, ay], [bx, by]] = [polar(radius, from + at * step), polar(radius, from + (at + 1) * step)]
    return ['C', ax - ay * handle, ay + ax * handle, bx + by * handle, by - bx * handle, bx, by]
  })
  return moved(text([['M', ...polar(radius, from)], ...bends]), { x, y })
}

/** `count` copies of a shape, turned evenly about the origin. */
export function wheel(d: string, count: number): string {
  return around(count, (turn) => moved(d, { turn })).join('')
}

export function polar(radius: number, degrees: number): Point {
  return [radius * Math.cos((degrees * Math.PI) / 180), radius * Math.sin((degrees * Math.PI) / 180)]
}

/** Points on the outline, a few units apart. */
export function pointsAlong(d: string): Point[] {
  const points: Point[] = []
  let start: Point = [0, 0]
  for (const [letter, ...numbers] of read(d)) {
    const given = Array.from({ length: numbers.length / 2 }, (_, at): Point => [numbers[2 * at]!, numbers[2 * at + 1]!])
    if (letter === 'M') {
      points.push((start = given[0]!))
      continue
    }
    const [from, to] = [points.at(-1)!, given.at(-1) ?? start]
    const steps = Math.ceil(Math.hypot(to[0] - from[0], to[1] - from[1]) / 4)
    for (let step = 1; step <= steps; step++) points.push(onBend([from, ...given.slice(0, -1), to], step / steps))
  }
  return points
}

function onBend(controls: readonly Point[], share: number): Point {
  if (controls.length === 1) return controls[0]!
  const between = ([x, y]: Point, at: number): Point => {
    const [fromX, fromY] = controls[at]!
    return [fromX + (x - fromX) * share, fromY + (y - fromY) * share]
  }
  return onBend(controls.slice(1).map(between), share)
}

function around<Piece>(count: number, piece: (angle: number, at: number) => Piece): Piece[] {
  return Array.from({ length: count }, (_, at) => piece((360 * at) / count, at))
}

function through(pieces: number, point: (at: number) => Point): string {
  const bends = Array.from({ length: pieces }, (_, at): Path[number] => {
    const [before, from, to, after] = [point(at - 1), point(at), point(at + 1), point(at + 2)]
    const pull = (base: Point, a: Point, b: Point): Point => [base[0] + (b[0] - a[0]) / 6, base[1] + (b[1] - a[1]) / 6]
    return ['C', ...pull(from, before, to), ...pull(to, after, from), ...to]
  })
  return text([['M', ...point(0)], ...bends])
}

function pointsOf(points: string): Point[] {
  return points.split(',').map((pair) => pair.trim().split(' ').map(Number) as [number, number])
}

/** Renderers pass over a bad path in silence; here it is a mistake in a drawing, and says so. */
function read(d: string): Path {
  const path = parseSvgPath(d)
  if (!path) throw new Error(`Not a path: ${d}`)
  return path
}

function text(path: Path): string {
  return compactJoin(mapPath(path, (x, y) => [Math.round(x * 100) / 100, Math.round(y * 100) / 100]))
}
