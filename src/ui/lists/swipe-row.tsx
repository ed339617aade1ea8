// A row that shows its actions when it is swiped to the left; a long swipe runs the first one.
import { type PointerEvent, type ReactNode, useRef, useState } from 'react'
import { nowMs } from '../input/motion.ts'
import { swipeRowState } from './swipe.ts'
import './lists.css'

export interface SwipeAction {
  readonly label: string
  readonly tone?: 'accent' | 'destructive'
  /** What a screen reader says in place of the label. */
  readonly spoken?: string
  readonly onAction: () => void
}

interface SwipeRowProps {
  children: ReactNode
  /** The first one stands at the end of the row and is what a full swipe runs. */
  actions: readonly SwipeAction[]
  fullSwipe?: boolean
  label?: string
}

/**
 * One touch from press to lift. `from` is where the row stood at the press, so a row that is
 * already open moves on from there. It lives in a ref, so a change to it draws nothing and the
 * next event reads it at once.
 */
interface Drag {
  readonly id: number
  readonly x: number
  readonly y: number
  readonly from: number
  moved: boolean
  last: { x: number; at: number }
  speed: number
}

export function SwipeRow({ children, actions, fullSwipe = true, label }: SwipeRowProps) {
  const row = useRef<HTMLDivElement>(null)
  const buttons = useRef<HTMLDivElement>(null)
  const drag = useRef<Drag | null>(null)
  const [position, setPosition] = useState(0)
  const [dragging, setDragging] = useState(false)

  const onDown = (event: PointerEvent) => {
    if (event.pointerType === 'mouse') return
    const { pointerId: id, clientX: x, clientY: y } = event
    drag.current = { id, x, y, from: position, moved: false, last: { x, at: nowMs() }, speed: 0 }
  }
  const onMove = (event: PointerEvent) => {
    const move = drag.current
    if (move?.id !== event.pointerId) return
    const dx = event.clientX - move.x
    if (!move.moved) {
      // More than 10 px up or down before 8 px sideways drops the drag: the ref is empty, so later
      // events of this pointer match no id and do nothing.
      if (Math.abs(event.clientY - move.y) > 10) return void (drag.current = null)
      if (Math.abs(dx) < 8) return
      move.moved = true
      // Captured only once it counts as a swipe, so a plain tap still reaches the children. From
      // here the lift arrives even when the finger has left the row.
      row.current?.setPointerCapture(move.id)
      setDragging(true)
    }
    const at = nowMs()
    // The speed of the latest step alone. At least 1 ms is counted, as two events may share a
    // time. 12 px to the left in 16 ms gives -0.75, below the -0.5 that opens the row after even a
    // short swipe.
    move.speed = (event.clientX - move.last.x) / Math.max(1, at - move.last.at)
    move.last = { x: event.clientX, at }
    setPosition(Math.min(0, move.from + dx))
  }
  const onEnd = (event: PointerEvent) => {
    const move = drag.current
    if (move?.id !== event.pointerId) return
    drag.current = null
    if (!move.moved) return
    setDragging(false)
    const actionsWidth = buttons.current?.offsetWidth ?? 0
    // With a row of 360 px and actions of 160 px, a swipe of 190 px passes half the row and gives
    // 'delete', or 'open' without `fullSwipe`; 90 px passes half the actions and opens.
    const state = swipeRowState(position, row.current?.offsetWidth ?? 0, actionsWidth, move.speed, fullSwipe)
    setPosition(state === 'open' ? -actionsWidth : 0)
    // Runs whatever action comes first, also one that deletes nothing; the row has been sent back
    // to 0 already.
    if (state === 'delete') actions[0]?.onAction()
  }

  return (
    <div
      ref={row}
      className="qm-swipe"
      role="group"
      aria-label={label}
      onPointerDown={onDown}
      onPointerMove={onMove}
      onPointerUp={onEnd}
      onPointerCancel={onEnd}
    >
      <div
        ref={buttons}
        className={`qm-swipe-actions ${position ? 'open' : ''}`}
        onFocus={() => setPosition(-(buttons.current?.offsetWidth ?? 0))}
        onBlur={() => setPosition(0)}
      >
        {actions.map((action) => (
          <button
            key={action.label}
            type="button"
            className={`qm-ui ${action.tone ?? 'destructive'}`}
            aria-label={action.spoken}
            onClick={() => {
              setPosition(0)
              action.onAction()
            }}
          >
            {action.label}
          </button>
        ))}
      </div>
      <div className={`qm-swipe-face ${dragging ? 'dragging' : ''}`} style={{ transform: `translateX(${position}px)` }}>
        {children}
      </div>
    </div>
  )
}
