// Where an editor goes that the palette asked for: at the palette's edge of the window, at the height of what was pressed.
import type { Point, Size } from '../../core/base/rect.ts'
import { sharedStore } from '../../store/shared/view-state.ts'

const GAP = 12

/**
 * `anchorY` is a height on the screen, since the palette may be a window of its own. An editor that grows is centred by its
 * `usualHeight`, so that it does not move under the pointer while there is room below.
 */
export function placeBesidePalette(anchorY: number | null, { width, height }: Size, usualHeight = height): Point {
  const palette = document.querySelector('.pal-place')?.getBoundingClientRect()
  const onLeft = sharedStore.getState().paletteEdge === 'left'
  const beside = onLeft ? (palette?.right ?? 0) + GAP : (palette?.left ?? innerWidth) - width - GAP
  const middle = anchorY === null ? innerHeight / 2 : anchorY - screenY
  const fit = (value: number, size: number, room: number) => Math.max(GAP, Math.min(value, room - size - GAP))
  return { x: fit(beside, width, innerWidth), y: fit(middle - usualHeight / 2, height, innerHeight) }
}
