// The paper's light as a see-through picture. Multiplying it over the view would be exact, but without a GPU a blended layer has the
// whole view composed anew for each letter typed, at four times the cost of a frame.
import type { Size } from '../../core/base/rect.ts'
import { blankPixels, type Steps } from '../../core/desk/steps.ts'
import { canvasOfPixels, inBands, newSurface, pixelsOf, releaseCanvas } from './canvas.ts'

/**
 * Over white paper the veil gives just the colours of `light`. What is darker it would tint a little too much: that is taken out of
 * `desk` beforehand, and is not seen in the writing.
 */
export function* veilOver(desk: HTMLCanvasElement, light: HTMLCanvasElement, view: Size): Steps<HTMLCanvasElement> {
  const { width, height, data } = yield* pixelsOf(light)
  const excess = blankPixels(width, height)
  for (let at = 0; at < data.length; at += 4) {
    const least = Math.min(data[at]!, data[at + 1]!, data[at + 2]!)
    for (let channel = at; channel < at + 3; channel++) {
      excess.data[channel] = (255 * least) / data[channel]!
      data[channel] = (255 * (data[channel]! - least)) / (255 - least || 1)
    }
    data[at + 3] = 255 - least
    if (at % (4 * width) === 0) yield
  }
  const burn = yield* canvasOfPixels(excess)
  const surface = desk.getContext('2d')!
  yield* inBands(surface, () => {
    surface.imageSmoothingQuality = 'low'
    surface.globalCompositeOperation = 'color-burn'
    surface.drawImage(burn, 0, 0, view.width, view.height)
  })
  releaseCanvas(burn)
  const veil = newSurface(width, height)
  veil.putImageData(new ImageData(data, width, height), 0, 0)
  return veil.canvas
}
