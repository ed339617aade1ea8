// The language that art is written in, and the few shapes that drawing code needs of it. y grows downwards.

export type PathCommand =
  | readonly ['M' | 'L', x: number, y: number]
  | readonly ['Q', x1: number, y1: number, x: number, y: number]
  | readonly ['C', x1: number, y1: number, x2: number, y2: number, x: number, y: number]
  | readonly ['Z']

export type Path = readonly PathCommand[]

/**
 * How many numbers one use of a command takes. Letters not listed here, such as A or S, make the
 * parser refuse the path.
 */
const numbersTaken: Readonly<Record<string, number>> = { M: 2, L: 2, H: 1, V: 1, C: 6, Q: 4, Z: 0 }
const separators = /[ ,\t\n\r]*/y
/**
 * Needs no separator where the text is clear without one: "10-5" is 10 and -5, "1.5.5" is 1.5 and
 * .5.
 */
const number = /[+-]?(?:\d+\.?\d*|\.\d+)(?:[eE][+-]?\d+)?/y

/** M, L, H, V, C, Q and Z, absolute or relative. One fault refuses the whole path. */
export function parseSvgPath(text: unknown): Path | null {
  if (typeof text !== 'string') return null
  const path: PathCommand[] = []
  let at = 0
  let letter: string | null = null
  let point = { x: 0, y: 0 }
  let start = point
  // The patterns are sticky, so they match exactly at `at` or not at all. Setting `lastIndex` each
  // time matters because they are shared between calls and keep their own position.
  const take = (pattern: RegExp) => {
    pattern.lastIndex = at
    const found = pattern.exec(text)?.[0]
    at += found?.length ?? 0
    return found
  }

  for (take(separators); at < text.length; take(separators)) {
    // Without a new letter the last command repeats, as in "L1 1 2 2". After Z there is none to
    // repeat, so a number there refuses the path.
    if (/[A-Za-z]/.test(text[at]!)) letter = text[at++]!
    if (letter === null) return null
    const command: string = letter.toUpperCase()
    const count = numbersTaken[command]
    if (count === undefined || (path.length === 0 && command !== 'M')) return null
    if (command === 'Z') {
      path.push(['Z'])
      // Closing brings the pen back to where the subpath began, and a relative command after it
      // counts from there.
      point = start
      letter = null
      continue
    }

    const relative: boolean = letter !== command
    const numbers: number[] = []
    while (numbers.length < count) {
      take(separators)
      // A missing number becomes NaN and one too large Infinity; both refuse the path.
      const value = Number(take(number))
      if (!Number.isFinite(value)) return null
      // Numbers alternate between x and y, except V's single one, which is a y. `point` moves only
      // after the whole command, so a relative curve's control points count from its start.
      const across = command !== 'V' && numbers.length % 2 === 0
      numbers.push(relative ? value + (across ? point.x : point.y) : value)
    }
    // H and V get their other coordinate and are stored as L, so `mapPath` can rely on pairs. "m10
    // 10h5v5" becomes M 10 10, L 15 10, L 15 15.
    if (command === 'H') numbers.push(point.y)
    if (command === 'V') numbers.unshift(point.x)
    path.push([count === 1 ? 'L' : command, ...numbers] as unknown as PathCommand)
    point = { x: numbers.at(-2)!, y: numbers.at(-1)! }
    // Further pairs after a move are lines: "M0 0 10 0" is a move and a line.
    if (command === 'M') {
      start = point
      letter = relative ? 'l' : 'L'
    }
  }
  return path.length > 0 ? path : null
}

/** Every point of the path, control points too, goes through `move`. */
export function mapPath(path: Path, move: (x: number, y: number) => readonly [number, number]): Path {
  // Letters stay as they are and numbers go in twos. Z has none and passes unchanged.
  return path.map(([letter, ...numbers]) => {
    const moved: (string | number)[] = [letter]
    for (let at = 0; at < numbers.length; at += 2) moved.push(...move(numbers[at]!, numbers[at + 1]!))
    return moved as unknown as PathCommand
  })
}

/**
 * Scales first and shifts after, so `dx` and `dy` are in the units of the result.
 */
export function scalePath(path: Path, scale: number, dx = 0, dy = 0): Path {
  return mapPath(path, (x, y) => [x * scale + dx, y * scale + dy])
}

export function linePath(x1: number, y1: number, x2: number, y2: number): Path {
  return [
    ['M', x1, y1],
    ['L', x2, y2],
  ]
}

export function rectPath(x: number, y: number, w: number, h: number): Path {
  return [['M', x, y], ['L', x + w, y], ['L', x + w, y + h], ['L', x, y + h], ['Z']]
}

/** How far, in radii, the control points of a quarter circle stand from its ends. */
const QUARTER_CIRCLE = 0.5522847498307936

/**
 * `r` may be at most half of the shorter side, or the straight parts would run backwards;
 * `cornerRadius` sees to that for pads.
 */
export function roundedRectCommands(x: number, y: number, w: number, h: number, r: number): Path {
  const k = QUARTER_CIRCLE * r
  const [right, bottom] = [x + w, y + h]
  return [
    ['M', x + r, y],
    ['L', right - r, y],
    ['C', right - r + k, y, right, y + r - k, right, y + r],
    ['L', right, bottom - r],
    ['C', right, bottom - r + k, right - r + k, bottom, right - r, bottom],
    ['L', x + r, bottom],
    ['C', x + r - k, bottom, x, bottom - r + k, x, bottom - r],
    ['L', x, y + r],
    ['C', x, y + r - k, x + r - k, y, x + r, y],
    ['Z'],
  ]
}

export function circlePath(cx: number, cy: number, r: number): Path {
  const k = QUARTER_CIRCLE * r
  return [
    ['M', cx + r, cy],
    ['C', cx + r, cy + k, cx + k, cy + r, cx, cy + r],
    ['C', cx - k, cy + r, cx - r, cy + k, cx - r, cy],
    ['C', cx - r, cy - k, cx - k, cy - r, cx, cy - r],
    ['C', cx + k, cy - r, cx + r, cy - k, cx + r, cy],
    ['Z'],
  ]
}

/**
 * Letters part the commands, so spaces are needed only between numbers: "M0 0L10 0Z".
 */
export function compactJoin(path: Path): string {
  return path.map(([letter, ...numbers]) => letter + numbers.join(' ')).join('')
}
