// Rows of one height on a page are put into another order by holding one and dragging it. One row of the window is lifted at a time.

import type { PointerEvent as ReactPointerEvent } from 'react'
import { createStore } from 'zustand/vanilla'
import { hapticFeedback } from '../../ui/input/haptics.ts'
import { endEdit } from '../../ui/state/editing.ts'
import { storeHook } from '../../ui/state/store-hook.ts'
import { startHeldDrag } from './held-drag.ts'

export interface ReorderRows {
  /** Together they name the list. */
  readonly page: string
  readonly part: string | number
  readonly row: number
  readonly count: number
  /** In units of the page. */
  readonly pitch: number
}

export interface RowReorder extends ReorderRows {
  /** How far the lifted row is from its place. */
  readonly dy: number
  /** Where it would drop. */
  readonly to: number
}

interface RowReorderStart extends ReorderRows {
  /** Its height on the screen is `designHeight` units. */
  readonly element: Element
  readonly designHeight: number
  readonly onMove: (from: number, to: number) => void
}

/** In rows: how far a lifted row may leave its list. */
const OVERSHOOT = 0.35

const rowReorderStore = createStore<{ readonly lifted: RowReorder | null }>(() => ({ lifted: null }))
const useLifted = storeHook(rowReorderStore)

export const useRowReorder = (): RowReorder | null => useLifted(({ lifted }) => lifted)

export function startRowReorder(press: ReactPointerEvent<HTMLElement>, start: RowReorderStart): void {
  const { element, designHeight, onMove, ...rows } = start
  const { clientY, pointerType } = press
  const scale = element.getBoundingClientRect().height / designHeight || 1
  const release = () => rowReorderStore.setState({ lifted: null })
  startHeldDrag(press, {
    upright: true,
    arm: () => rows.count > 1 && rows.row >= 0 && rows.row < rows.count,
    move(event) {
      const before = rowReorderStore.getState().lifted
      const lifted = rowDraggedBy(rows, (event.clientY - clientY) / scale)
      if (lifted.to !== (before?.to ?? rows.row)) {
        endEdit()
        hapticFeedback.tick()
      }
      rowReorderStore.setState({ lifted })
    },
    drop() {
      const to = rowReorderStore.getState().lifted?.to ?? rows.row
      release()
      if (to === rows.row) return
      onMove(rows.row, to)
      if (pointerType !== 'mouse') hapticFeedback.tick()
    },
    cancel: release,
  })
}

function rowDraggedBy(rows: ReorderRows, distance: number): RowReorder {
  const { row, count, pitch } = rows
  const dy = Math.min(Math.max(distance, -(row + OVERSHOOT) * pitch), (count - 1 - row + OVERSHOOT) * pitch)
  return { ...rows, dy, to: Math.max(0, Math.round(row + dy / pitch)) }
}

/** Where a row is drawn while another one, or itself, is lifted. */
export function rowReorderOffset(
  active: RowReorder | null,
  page: string,
  part: string | number,
  row: number,
): { readonly dy: number; readonly lifted: boolean } {
  if (active?.page !== page || active.part !== part) return { dy: 0, lifted: false }
  const { row: from, to, pitch } = active
  if (row === from) return { dy: active.dy, lifted: true }
  return { dy: row > from && row <= to ? -pitch : row < from && row >= to ? pitch : 0, lifted: false }
}
