// Dragging a row of the pen list to another place.
import { type CSSProperties, type PointerEvent, useRef, useState } from 'react'
import { clampDragOffset, dragSteps, reorderIndexes } from '../../../../ui/lists/row-drag.ts'

interface RowDrag {
  readonly from: number
  readonly dy: number
  readonly rowHeight: number
}

const CONTROLS = 'input, textarea, select, button, label, a, [contenteditable]'

export interface RowDragOptions {
  /** How far a press must go before it drags, in pixels. */
  readonly slop: number
  /** The other rows make room while one is dragged. */
  readonly makesRoom: boolean
  onMove(index: number, delta: number): void
}

export function useRowDrag(count: number, { slop, makesRoom, onMove }: RowDragOptions) {
  const press = useRef<{ pointerId: number; y: number; index: number; rowHeight: number } | null>(null)
  const [drag, setDrag] = useState<RowDrag | null>(null)
  const steps = drag ? dragSteps(drag.dy, drag.rowHeight, drag.from, count) : 0
  const places = drag ? reorderIndexes(count, drag.from, steps) : null
  const end = () => {
    press.current = null
    setDrag(null)
  }
  return {
    dragging: drag !== null,
    /** Where a row stands while one is dragged. */
    placeOf: (index: number) => places?.[index] ?? index,
    /** `row` is the element whose height counts; a press on a control in it is no drag. */
    handlers: (index: number, fromHandle = false) => ({
      onPointerDown(event: PointerEvent<HTMLElement>) {
        const onControl = !fromHandle && (event.target as Element).closest(CONTROLS)
        if (event.button !== 0 || count < 2 || onControl) return
        const row = event.currentTarget.closest<HTMLElement>('[data-pen-row]')
        const { pointerId, clientY: y } = event
        press.current = { pointerId, y, index, rowHeight: row?.offsetHeight || 44 }
        event.currentTarget.setPointerCapture(pointerId)
      },
      onPointerMove(event: PointerEvent<HTMLElement>) {
        const own = press.current
        if (own?.pointerId !== event.pointerId) return
        const dy = event.clientY - own.y
        if (!drag && Math.abs(dy) < slop) return
        event.preventDefault()
        const { index: from, rowHeight } = own
        setDrag({ from, rowHeight, dy: clampDragOffset(dy, rowHeight, from, count) })
      },
      onPointerUp(event: PointerEvent<HTMLElement>) {
        if (press.current?.pointerId !== event.pointerId) return
        end()
        if (drag && steps !== 0) onMove(drag.from, steps)
      },
      onPointerCancel: end,
    }),
    style(index: number): CSSProperties | undefined {
      if (!drag) return undefined
      if (index === drag.from) return { transform: `translateY(${drag.dy}px)`, transition: 'none' }
      const shift = makesRoom ? (places![index]! - index) * drag.rowHeight : 0
      return { transform: `translateY(${shift}px)` }
    },
    isDragged: (index: number) => drag?.from === index,
  }
}
