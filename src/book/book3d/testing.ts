// For tests and measurements of the 3D views, which run without a GPU.
import { type Rect, rectXYWH } from '../../core/base/rect.ts'
import type { BookEntry } from '../../core/records/types.ts'
import { BOOK3D_KEY } from '../../store/device/book3d-flag.ts'
import { storeText } from '../../store/device/device-choice.ts'

export const force3d = (): void => storeText(BOOK3D_KEY, 'on')

export const nextFrames = async (count = 2): Promise<void> => {
  for (let frame = 0; frame < count; frame++) await new Promise(requestAnimationFrame)
}

/** Read in the task of the canvas's own frame. */
export function pixelsOfCanvas(canvas: HTMLCanvasElement): (x: number, y: number) => number[] {
  const surface = new OffscreenCanvas(canvas.width, canvas.height).getContext('2d')!
  surface.drawImage(canvas, 0, 0)
  const { data, width } = surface.getImageData(0, 0, canvas.width, canvas.height)
  return (x, y) => [...data.subarray(4 * (Math.floor(y) * width + Math.floor(x))).subarray(0, 4)]
}

export const flatCoverAt = (index: number): Rect => rectXYWH(20 + 100 * index, 10, 66, 100)

/** One row that scrolls sideways, with the marks that the 3D shelf looks for. */
export function flatShelf(books: readonly BookEntry[]): HTMLElement {
  const box = ({ x, y, width, height }: Rect) =>
    `position: absolute; left: ${x}px; top: ${y}px; width: ${width}px; height: ${height}px`
  const covers = books.map(
    ({ id }, at) =>
      `<div class="fw-book" data-book-id="${id}"><div class="fw-book-cover" style="${box(flatCoverAt(at))}"></div></div>`,
  )
  const ledge = `<div class="fw-row-ledge" style="${box(rectXYWH(0, 110, 100 * books.length + 40, 2))}"></div>`
  const pane = document.body.appendChild(document.createElement('div'))
  pane.style.cssText = box(rectXYWH(0, 0, 360, 140))
  pane.innerHTML = `<div style="position: absolute; inset: 0; overflow: auto hidden">${ledge}${covers.join('')}</div>`
  return pane.firstElementChild as HTMLElement
}
