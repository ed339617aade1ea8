// Small steps that the pictures of the 3D views are made with.
import { newSurface } from '../desk/canvas.ts'

/**
 * `paint` must finish its work before it returns, since nothing waits for it; callers such as
 * `topLightTint` also read results that it sets.
 */
export function paintedCanvas(
  width: number,
  height: number,
  paint: (surface: CanvasRenderingContext2D, canvas: HTMLCanvasElement) => void,
): HTMLCanvasElement {
  const surface = newSurface(width, height)
  paint(surface, surface.canvas)
  return surface.canvas
}

export type Picture = HTMLCanvasElement | HTMLImageElement

export const imageToCanvas = (picture: Picture): HTMLCanvasElement =>
  paintedCanvas(picture.width, picture.height, (surface) => surface.drawImage(picture, 0, 0))

/** A copy whose bytes have gone through `change`. */
export const changedPicture = (picture: Picture, change: (pixels: ImageData) => void): HTMLCanvasElement =>
  paintedCanvas(picture.width, picture.height, (surface, { width, height }) => {
    surface.drawImage(picture, 0, 0)
    // `getImageData` hands out a copy, so the changes show only once they are put back.
    const pixels = surface.getImageData(0, 0, width, height)
    change(pixels)
    surface.putImageData(pixels, 0, 0)
  })

/** The mean red, green and blue, from 0 to 255. */
export function meanColour(areas: readonly ImageData[]): [number, number, number] {
  const sum: [number, number, number] = [0, 0, 0]
  let count = 0
  for (const { data } of areas)
    for (let at = 0; at < data.length; at += 4, count++)
      for (const channel of [0, 1, 2] as const) sum[channel] += data[at + channel]!
  // Every pixel weighs the same, so larger areas count for more. Alpha is not taken into account.
  return [sum[0] / count, sum[1] / count, sum[2] / count]
}

/**
 * Fits the whole picture in and centres it: 200 by 400 in 480 by 320 is scaled by 0.8 to 160 by
 * 320, with 160 pixels of `fill` on either side.
 */
export const letterboxPicture = (picture: Picture, width: number, height: number, fill: string): HTMLCanvasElement =>
  paintedCanvas(width, height, (surface) => {
    surface.fillStyle = fill
    surface.fillRect(0, 0, width, height)
    const scale = Math.min(width / picture.width, height / picture.height)
    const [w, h] = [picture.width * scale, picture.height * scale]
    surface.drawImage(picture, (width - w) / 2, (height - h) / 2, w, h)
  })

/**
 * A ratio of 3 is cut to 2, which limits the pixels to draw; 0 or a missing ratio counts as 1.
 */
export const scenePixelRatio = (): number => Math.min(2, devicePixelRatio || 1)
