// Strokes on a 2D canvas, in whatever units it is set to. A palette runs from its darkest colour to its lightest.
import { mulberry32 } from '../../src/core/base/random.ts'

export const TURN = 2 * Math.PI

/** Answers `between(from, to)`, which draws the same numbers for the same seed. */
export function chance(seed) {
  const next = mulberry32(seed)
  return (from = 0, to = 1) => from + (to - from) * next()
}

export function times(count, draw) {
  for (let index = 0; index < count; index++) draw(index, index / Math.max(1, count - 1))
}

export const toneOf = (palette, light) =>
  palette[Math.max(0, Math.min(palette.length - 1, Math.floor(light * palette.length)))]

export function dab(surface, colour, x, y, rx, ry = rx, angle = 0) {
  surface.fillStyle = colour
  surface.beginPath()
  surface.ellipse(x, y, rx, ry, angle, 0, TURN)
  surface.fill()
}

export function box(surface, colour, x, y, width, height, radius = 0) {
  surface.fillStyle = colour
  surface.beginPath()
  surface.roundRect(x, y, width, height, radius)
  surface.fill()
}

/** `path` is SVG path data, here and in `line`. */
export function shape(surface, colour, path) {
  surface.fillStyle = colour
  surface.fill(new Path2D(path))
}

export function line(surface, colour, width, path) {
  Object.assign(surface, { strokeStyle: colour, lineWidth: width, lineCap: 'round', lineJoin: 'round' })
  surface.stroke(new Path2D(path))
}

/** A pointed leaf from its foot, which bends sideways by `bend` of its length. */
export function blade(surface, colour, x, y, angle, length, width, bend = 0) {
  const [cos, sin] = [Math.cos(angle), Math.sin(angle)]
  const at = (along, across) => [x + along * cos - across * sin, y + along * sin + across * cos]
  surface.fillStyle = colour
  surface.beginPath()
  surface.moveTo(x, y)
  surface.quadraticCurveTo(...at(0.45 * length, width), ...at(length, bend * length))
  surface.quadraticCurveTo(...at(0.45 * length, -width), x, y)
  surface.fill()
}

export const gradient = (surface, ends, colours) => withStops(surface.createLinearGradient(...ends), colours)
export const radial = (surface, x, y, radius, colours) =>
  withStops(surface.createRadialGradient(x, y, 0, x, y, radius), colours)

function withStops(fill, colours) {
  colours.forEach((colour, index) => fill.addColorStop(index / (colours.length - 1), colour))
  return fill
}

/** A small light in its halo. `colour` has six digits. */
export function spark(surface, colour, x, y, radius, halo = 7) {
  const fading = ['70', '38', '1C', '0A', '00'].map((alpha) => colour + alpha)
  dab(surface, radial(surface, x, y, radius * halo, fading), x, y, radius * halo)
  dab(surface, colour, x, y, radius)
  dab(surface, '#FFF8E6', x, y, radius * 0.6)
}

/** Draws with the origin, the unit and the direction of a thing. */
export function placed(surface, [x, y, size = 1, angle = 0], draw) {
  surface.save()
  surface.translate(x, y)
  surface.rotate(angle)
  surface.scale(size, size)
  draw()
  surface.restore()
}

/** Moves all that is painted so far into the distance: blurred over so many pixels, and behind a haze. */
export function recede(surface, blur, haze = 'transparent') {
  surface.save()
  surface.resetTransform()
  surface.globalCompositeOperation = 'source-atop'
  box(surface, haze, 0, 0, surface.canvas.width, surface.canvas.height)
  Object.assign(surface, { globalCompositeOperation: 'copy', filter: `blur(${blur}px)` })
  surface.drawImage(surface.canvas, 0, 0)
  surface.restore()
}

/** Hills across the whole panorama. */
export function ridge(surface, between, colours, foot, height) {
  const waves = [0.07, 0.16, 0.37, 0.9, 2.1].map((rate) => ({ rate, phase: between(0, TURN) }))
  const rise = (x) => waves.reduce((sum, { rate, phase }) => sum + (0.02 / rate) * Math.sin(x * rate + phase), 0.55)
  const skyline = Array.from({ length: 561 }, (_, step) => [step / 4 - 70, foot - height * rise(step / 4 - 70)])
  shape(surface, gradient(surface, [0, foot - height, 0, foot], colours), `M-70 ${foot}L${skyline}L70 ${foot}`)
}
