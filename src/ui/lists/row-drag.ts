// Putting the rows of a list in another order: by dragging one, and by the menu of a row.

import { translate } from '../../core/texts/translate.ts'
import type { MenuItem } from '../overlays/menus.tsx'

/** The distance of a drag, kept within the list. */
export function clampDragOffset(distance: number, rowHeight: number, index: number, count: number): number {
  return Math.min(Math.max(distance, -index * rowHeight), (count - 1 - index) * rowHeight) || 0
}

/** By how many places a drag moves its row. */
export function dragSteps(distance: number, rowHeight: number, index: number, count: number): number {
  if (rowHeight <= 0 || count <= 1) return 0
  return Math.round(clampDragOffset(distance, rowHeight, index, count) / rowHeight) || 0
}

/** The place of every row while one is dragged. */
export function reorderIndexes(count: number, from: number, steps: number): number[] {
  const to = Math.min(Math.max(from + steps, 0), count - 1)
  return Array.from({ length: count }, (_, index) => {
    if (index === from) return to
    if (from < index && index <= to) return index - 1
    return to <= index && index < from ? index + 1 : index
  })
}

export function rowMoveMenu(index: number, count: number, move: (delta: -1 | 1) => void): MenuItem[] {
  return [
    { label: translate('위로 옮기기'), icon: 'chevronUp', disabled: index === 0, onSelect: () => move(-1) },
    { label: translate('아래로 옮기기'), icon: 'chevronDown', disabled: index >= count - 1, onSelect: () => move(1) },
  ]
}
