// Adds the letters of the European languages to a handwriting that was drawn for Korean and English. Each is put together from a
// letter of the font and a mark that is drawn with a pen as broad as the font's own. No glyph that the font has is changed.

/** Latin-1 and Latin Extended-A, and the four letters of Romanian that follow later. */
const wanted = [...codesFrom(0xc0, 0x17f), ...codesFrom(0x218, 0x21b)]

function codesFrom(first, last) {
  return Array.from({ length: last - first + 1 }, (_, index) => first + index)
}

const [caron, turnedComma, commaBelow, cedilla, ogonek] = ['\u030c', '\u0312', '\u0326', '\u0327', '\u0328']
const [dot, dots] = ['\u0307', '\u0308']
/** Beside tall letters, where a caron has no room. */
const apostrophe = '\u0315'

/**
 * The strokes of each mark, `h` high and drawn `w` broad. A point with a third value is not reached: the pen curves towards it.
 * Small marks take a finer pen, so that they don't fill up.
 */
// oxfmt-ignore
const marks = {
  '\u0300': [0.94, (h) => [[[-34, h], [34, 0]]]],
  '\u0301': [0.94, (h) => [[[-34, 0], [34, h]]]],
  '\u0302': [0.88, (h) => [[[-70, 0], [0, h], [70, 0]]]],
  '\u0303': [0.84, (h) => [[[-98, 0], [-76, 0.8 * h, 1], [-34, 0.8 * h, 1], [34, 0, 1], [76, 0, 1], [98, 0.8 * h]]]],
  '\u0304': [0.94, () => [[[-72, 0], [72, 4]]]],
  '\u0306': [0.88, (h) => [[[-72, h], [-60, -10, 1], [60, -10, 1], [72, h]]]],
  [dot]: [1.16, () => [speck(0)]],
  [dots]: [1.1, (h, w) => [speck(-0.5 * w - 20), speck(0.5 * w + 20)]],
  '\u030a': [0.72, (h, w) => [circle(0.5 * w + 25)]],
  '\u030b': [0.88, (h, w) => [[[-0.5 * w - 50, 0], [-0.5 * w - 4, h]], [[0.5 * w - 4, 0], [0.5 * w + 42, h]]]],
  [caron]: [0.88, (h) => [[[-70, h], [0, 0], [70, h]]]],
  [turnedComma]: [0.88, (h) => [[[-10, 0], [14, h]]]],
  [apostrophe]: [0.88, () => [[[-10, 0], [10, 90]]]],
  [commaBelow]: [0.88, () => [[[-16, -80], [12, 0]]]],
  [cedilla]: [0.8, () => [[[4, 20], [70, -50, 1], [50, -134, 1], [-48, -118]]]],
  [ogonek]: [0.8, () => [[[10, 20], [-66, -40, 1], [-52, -120, 1], [40, -100]]]],
}

const speck = (x) => [
  [x - 2, -2],
  [x + 2, 2],
]

/** Begins and ends at the same point, so the pen is not lifted. */
function circle(radius) {
  const points = Array.from({ length: 8 }, (_, index) => {
    const angle = (-index * Math.PI) / 4
    return [1.04 * radius * Math.cos(angle), radius + 1.04 * radius * Math.sin(angle), 1]
  })
  return [...points, points[0]]
}

/** A stroke through a letter, in parts of its box. */
// oxfmt-ignore
const struck = {
  ø: ['o', [[-0.04, -0.06], [1.04, 1.06]]],
  Ø: ['O', [[0, -0.02], [1, 1.02]]],
  đ: ['d', [[0.5, 0.8], [1.12, 0.82]]],
  Đ: ['D', [[-0.16, 0.5], [0.5, 0.52]]],
  ħ: ['h', [[-0.16, 0.8], [0.56, 0.82]]],
  Ħ: ['H', [[-0.1, 0.76], [1.1, 0.78]]],
  ł: ['l', [[-0.5, 0.36], [1.3, 0.62]]],
  Ł: ['L', [[-0.16, 0.36], [0.5, 0.62]]],
}

/** Two letters that share a stroke. */
const joined = { æ: 'ae', œ: 'oe', Œ: 'OE' }

/** Written anew: beside which letter, how broad next to it, and their strokes in parts of that box. */
// oxfmt-ignore
const written = {
  ß: ['h', 0.94, [
    [[0, 0], [0, 0.7], [0, 1.04, 1], [0.9, 1.12, 1], [0.86, 0.66, 1], [0.42, 0.56], [1.16, 0.5, 1], [1.1, -0.08, 1], [0.36, 0.03]],
  ]],
  Æ: ['O', 1.4, [
    [[0, 0], [0.5, 1], [0.97, 0.99]], [[0.5, 1], [0.54, 0], [1, 0.02]], [[0.18, 0.34], [0.52, 0.34]], [[0.52, 0.54], [0.92, 0.55]],
  ]],
}

/** `pen` is the font's own: how broad it is, and whether its strokes end square. */
export function addAccentedLetters(face, pen) {
  const glyphOf = (letter) => face.glyf[face.cmap[letter.codePointAt(0)]]
  const add = (glyph) => face.glyf.push({ unicode: [], ...glyph }) - 1
  const keep = (letter, glyph) => {
    const code = letter.codePointAt(0)
    face.cmap[code] = add({ ...glyph, unicode: [code] })
  }

  const known = new Map()
  const once = (key, make) => known.get(key) ?? known.set(key, add(make())).get(key)
  const xHeight = inkOf(glyphOf('x').contours).yMax
  const baseline = inkOf(glyphOf('x').contours).yMin
  const isTall = (ink) => ink.yMax - baseline > 1.25 * (xHeight - baseline)

  const dotless = (letter) =>
    once(letter, () => {
      const { contours, advanceWidth } = glyphOf(letter)
      const lowest = contours.reduce((one, other) => (inkOf([one]).yMin < inkOf([other]).yMin ? one : other))
      return simple(
        contours.filter((contour) => inkOf([contour]).yMin <= inkOf([lowest]).yMax),
        advanceWidth,
      )
    })

  const markGlyph = (mark, isLow) =>
    once(mark + isLow, () => {
      const [share, strokesOf] = marks[mark]
      const width = share * pen.width
      const strokes = draw(strokesOf(isLow ? 56 : 88, width), { ...pen, width })
      const { xMin, yMin } = inkOf(strokes)
      return simple(moved(strokes, -xMin, -yMin), 0)
    })

  let added = 0
  for (const code of wanted) {
    if (face.cmap[code] !== undefined) continue
    const letter = String.fromCodePoint(code)
    const glyph = build(letter)
    if (!glyph) continue
    keep(letter, glyph)
    added++
  }
  return added

  function build(letter) {
    if (letter === 'ı') return composite([[dotless('i'), 0, 0]], glyphOf('i').advanceWidth)
    if (joined[letter]) return join(...joined[letter])
    if (struck[letter]) return strike(...struck[letter])
    if (written[letter]) return write(...written[letter])
    const [base, mark, further] = letter.normalize('NFD')
    return marks[mark] && !further ? withMark(base, markOf(base, mark)) : null
  }

  function withMark(base, mark) {
    const isBelow = mark === commaBelow || mark === cedilla || mark === ogonek
    const under = 'ij'.includes(base) && !isBelow ? dotless(base) : face.cmap[base.codePointAt(0)]
    const { contours, advanceWidth } = face.glyf[under]
    const ink = inkOf(contours)
    const height = ink.yMax - ink.yMin
    const over = markGlyph(mark, isTall(ink))
    const own = inkOf(face.glyf[over].contours)
    let [x, y] = [0, 0]
    const head = inkOf(contours, (point) => point.y > ink.yMax - 0.35 * height)
    if (mark === apostrophe) [x, y] = [head.xMax + 40 - own.xMin, ink.yMax - own.yMax]
    else if (isBelow) {
      const foot = inkOf(contours, (point) => point.y < ink.yMin + 0.3 * height)
      x = mark === ogonek ? foot.xMax + 24 - own.xMax : (foot.xMin + foot.xMax - own.xMin - own.xMax) / 2
      y = ink.yMin - own.yMax + (mark === commaBelow ? -34 : 0.4 * pen.width + 18)
    } else {
      x = (head.xMin + head.xMax) / 2 - (own.xMin + own.xMax) / 2
      y = Math.max(ink.yMax, xHeight) + (isTall(ink) ? 30 : 46) - own.yMin
    }
    // No mark is so high or low that a line would cut it.
    y = Math.floor(Math.min(Math.max(y, face.hhea.descent - own.yMin), face.hhea.ascent - own.yMax))
    const { left, width } = roomFor({ xMin: own.xMin + x, xMax: own.xMax + x }, advanceWidth)
    return composite(
      [
        [under, left, 0],
        [over, x + left, y],
      ],
      width,
    )
  }

  function join(first, second) {
    const [one, other] = [glyphOf(first), glyphOf(second)]
    const x = inkOf(one.contours).xMax - pen.width - inkOf(other.contours).xMin
    return composite(
      [
        [face.cmap[first.codePointAt(0)], 0, 0],
        [face.cmap[second.codePointAt(0)], x, 0],
      ],
      other.advanceWidth + x,
    )
  }

  function strike(base, stroke) {
    const { contours, advanceWidth } = glyphOf(base)
    const ink = inkOf(contours)
    const all = [...contours, ...draw([inBox(stroke, ink)], pen)]
    const { left, width } = roomFor(inkOf(all), advanceWidth)
    return simple(moved(all, left, 0), width)
  }

  function write(example, breadth, strokes) {
    const { contours, advanceWidth } = glyphOf(example)
    const { xMin, yMin, xMax, yMax } = inkOf(contours)
    const half = pen.width / 2
    const more = (breadth - 1) * (xMax - xMin)
    const way = { xMin: xMin + half, yMin: yMin + half, xMax: xMax + more - half, yMax: yMax - half }
    const all = draw(
      strokes.map((stroke) => inBox(stroke, way)),
      pen,
    )
    return simple(all, roomFor(inkOf(all), advanceWidth + more).width)
  }

  function composite(parts, advanceWidth) {
    const glyfs = parts.map(([glyphIndex, x, y]) => ({
      glyphIndex,
      transform: { a: 1, b: 0, c: 0, d: 1, e: Math.round(x), f: Math.round(y) },
    }))
    const boxes = glyfs.map(({ glyphIndex, transform: { e, f } }) => {
      const { xMin, yMin, xMax, yMax } = face.glyf[glyphIndex]
      return { xMin: xMin + e, yMin: yMin + f, xMax: xMax + e, yMax: yMax + f }
    })
    return { compound: true, glyfs, ...measures(boxes, advanceWidth) }
  }
}

/** What is broader than its letter keeps clear of the letters beside it. */
function roomFor({ xMin, xMax }, advanceWidth) {
  const left = Math.max(0, -xMin)
  return { left, width: left + Math.max(advanceWidth, xMax + 10) }
}

export const moved = (contours, byX, byY) =>
  contours.map((contour) => contour.map(({ x, y, onCurve }) => ({ x: x + byX, y: y + byY, onCurve })))

function markOf(base, mark) {
  if (mark === caron && 'dtlL'.includes(base)) return apostrophe
  if (mark !== cedilla) return mark
  return base === 'g' ? turnedComma : 'GKLNRklnr'.includes(base) ? commaBelow : cedilla
}

function measures(boxes, advanceWidth) {
  const least = (side) => Math.round(Math.min(...boxes.map((box) => box[side])))
  const most = (side) => Math.round(Math.max(...boxes.map((box) => box[side])))
  const xMin = least('xMin')
  return {
    xMin,
    yMin: least('yMin'),
    xMax: most('xMax'),
    yMax: most('yMax'),
    leftSideBearing: xMin,
    advanceWidth: Math.round(advanceWidth),
  }
}

export function simple(outlines, advanceWidth) {
  const contours = outlines.map((contour) =>
    contour.map(({ x, y, onCurve }) => ({ x: Math.round(x), y: Math.round(y), onCurve })),
  )
  return { contours, ...measures([inkOf(contours)], advanceWidth) }
}

/** The box of what is drawn: points that a curve doesn't reach lie outside. */
export function inkOf(contours, filter = () => true) {
  const points = contours.flatMap((contour) =>
    contour.flatMap((point, index) => {
      const next = contour[(index + 1) % contour.length]
      if (point.onCurve) return [point]
      const before = contour.at(index - 1)
      const [from, to] = [before, next].map((end) => (end.onCurve ? end : between(point, end, 0.5)))
      return [between(between(from, to, 0.5), point, 0.5), to]
    }),
  )
  const inside = points.filter(filter)
  const [x, y] = [inside.map((point) => point.x), inside.map((point) => point.y)]
  return { xMin: Math.min(...x), yMin: Math.min(...y), xMax: Math.max(...x), yMax: Math.max(...y) }
}

const between = (from, to, part) => ({ x: from.x + part * (to.x - from.x), y: from.y + part * (to.y - from.y) })

function inBox(stroke, { xMin, yMin, xMax, yMax }) {
  return stroke.map(([x, y, curve]) => [xMin + x * (xMax - xMin), yMin + y * (yMax - yMin), curve])
}

/** The outlines of strokes. In a corner the pen turns round, however it ends. */
function draw(strokes, pen) {
  return strokes.flatMap((stroke) => {
    if (stroke[0] === stroke.at(-1)) return ring(stroke.slice(0, -1), pen.width / 2)
    const corners = [...stroke.keys()].filter((index) => !stroke[index][2])
    return corners.slice(1).map((corner, index) => {
      const isSquare = [index === 0, corner === stroke.length - 1].map((isEnd) => isEnd && pen.square === true)
      return line(stroke.slice(corners[index], corner + 1), pen.width / 2, isSquare)
    })
  })
}

function ring(points, half) {
  const around = [points.at(-1), ...points, points[0]]
  return [beside(around, half).slice(1, -1), beside(around, -half).slice(1, -1).toReversed()]
}

function line(points, half, [startsSquare, endsSquare]) {
  const [left, right] = [beside(points, half), beside(points, -half).toReversed()]
  const end = (from, to, isSquare) => {
    const [x, y] = [(from.y - to.y) / 2, (to.x - from.x) / 2]
    return [from, to].map((point) => ({ x: point.x + x, y: point.y + y, onCurve: isSquare }))
  }
  return [...left, ...end(left.at(-1), right[0], endsSquare), ...right, ...end(right.at(-1), left[0], startsSquare)]
}

/** The points of a way that runs so far to the left of another. */
function beside(points, distance) {
  const normals = points.slice(1).map(([x, y], index) => {
    const [fromX, fromY] = points[index]
    const length = Math.hypot(x - fromX, y - fromY)
    return [(fromY - y) / length, (x - fromX) / length]
  })
  return points.map(([x, y, curve], index) => {
    const [before, after] = [normals[index - 1] ?? normals[index], normals[index] ?? normals[index - 1]]
    const reach = distance / Math.max(0.7, 1 + after[0] * before[0] + after[1] * before[1])
    return { x: x + reach * (after[0] + before[0]), y: y + reach * (after[1] + before[1]), onCurve: !curve }
  })
}
