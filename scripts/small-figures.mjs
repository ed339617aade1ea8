// Adds the figures of "m²" and "½" to a handwriting that lacks them, made of its own.
import { inkOf, moved, simple } from './accented-letters.mjs'

/** What stands high, and what stands behind the stroke. */
const figures = { '¹': ['1'], '²': ['2'], '³': ['3'], '½': ['1', '2'], '¼': ['1', '4'], '¾': ['3', '4'] }

/** Of the size of a figure, and how far they stand above its head or below its foot. */
const SMALL = 0.72
const BEYOND = 0.2
const GAP = 60

export function addSmallFigures(face) {
  const glyphOf = (sign) => face.glyf[face.cmap[sign.codePointAt(0)]]
  const one = inkOf(glyphOf('1').contours)
  const beyond = BEYOND * (one.yMax - one.yMin)
  const [foot, head] = [one.yMin - beyond, one.yMax + beyond]

  /** With its ink from `left` on. */
  const small = (figure, left, isHigh) => {
    const contours = glyphOf(figure).contours.map((contour) =>
      contour.map((point) => ({ ...point, x: SMALL * point.x, y: SMALL * point.y })),
    )
    const ink = inkOf(contours)
    return moved(contours, left - ink.xMin, isHigh ? head - ink.yMax : foot - ink.yMin)
  }

  for (const [sign, [high, low]] of Object.entries(figures)) {
    const code = sign.codePointAt(0)
    if (face.cmap[code] !== undefined) continue
    const contours = small(high, GAP, true)
    if (low) {
      const stroke = glyphOf('/').contours
      const { xMin, xMax } = inkOf(stroke)
      const lean = 0.12 * (xMax - xMin)
      contours.push(...moved(stroke, inkOf(contours).xMax - lean - xMin, 0))
      contours.push(...small(low, inkOf(contours).xMax - lean, false))
    }
    const glyph = simple(contours, inkOf(contours).xMax + GAP)
    face.cmap[code] = face.glyf.push({ ...glyph, unicode: [code] }) - 1
  }
}
