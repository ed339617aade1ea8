// A place for a page or a book that springs from where it was seen to where it belongs now.

import { type ReactNode, useEffectEvent, useLayoutEffect, useRef } from 'react'
import type { Rect } from '../../core/base/rect.ts'
import type { PageKind } from '../../core/records/types.ts'
import { prefersReducedMotion } from '../../ui/input/motion.ts'
import {
  fitRectInRect,
  nearlyEqualRects,
  rectTransform,
  rectUnderTransform,
  sameAspect,
  type Spring,
  springSlotFrames,
} from './slot-springs.ts'
import './open-book.css'

interface SlotFlipProps {
  readonly slot: string
  readonly rect: Rect
  readonly kind: PageKind
  readonly enterFrom?: Rect | null
  readonly spring?: Spring
  readonly leaving?: boolean
  readonly exitTo?: Rect | null
  readonly children: ReactNode
}

const LEAVE_MS = 240
const inShapeOf = (shape: Rect, place: Rect) => (sameAspect(place, shape) ? place : fitRectInRect(place, shape))

export function SlotFlip({ slot, rect, kind, enterFrom, spring, leaving = false, exitTo, children }: SlotFlipProps) {
  const layer = useRef<HTMLDivElement>(null)
  const last = useRef<{ readonly rect: Rect; readonly kind: PageKind; readonly leaving: boolean } | null>(null)
  const running = useRef<Animation | null>(null)

  const move = useEffectEvent(() => {
    const element = layer.current!
    const before = last.current
    last.current = { rect, kind, leaving }
    if (leaving && before?.leaving) return
    const seen = before ? rectUnderTransform(element, before.rect) : enterFrom
    const stays = nearlyEqualRects(before?.rect ?? enterFrom ?? rect, rect) && (before?.kind ?? kind) === kind
    running.current?.cancel()
    if (leaving) {
      const gone = { transform: rectTransform(rect, inShapeOf(rect, exitTo ?? rect)), opacity: 0 }
      running.current = element.animate([{ transform: 'none', opacity: 1 }, gone], {
        duration: prefersReducedMotion() ? 1 : LEAVE_MS,
        easing: 'cubic-bezier(0.3, 0, 0.8, 0.15)',
        fill: 'forwards',
      })
    } else if (seen && !stays && !prefersReducedMotion()) {
      const opacity = before ? (before.kind === kind ? undefined : 0.2) : 0
      const { frames, duration } = springSlotFrames(inShapeOf(rect, seen), rect, spring, opacity)
      running.current = element.animate(frames, duration)
    }
  })
  useLayoutEffect(() => move(), [rect.x, rect.y, rect.width, rect.height, kind, leaving])
  useLayoutEffect(
    () => () => {
      running.current?.cancel()
      last.current = null
    },
    [],
  )

  return (
    <div ref={layer} className="tb-slot" data-qm-slot={slot} inert={leaving}>
      {children}
    </div>
  )
}
