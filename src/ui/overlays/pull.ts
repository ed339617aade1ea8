// Pulling a sheet down with a finger.
import { type RefObject, useEffect } from 'react'
import { nowMs } from '../input/motion.ts'
import { useLatest } from './floating.tsx'

/** Far enough, or fast enough, to close the sheet. Distance in pixels, speed in pixels per millisecond. */
export function pullDismisses(distance: number, sheetHeight: number, speed: number): boolean {
  return distance > 0 && (distance > sheetHeight * 0.25 || (speed > 0.6 && distance > 24))
}

const NOT_PULLED =
  '.qm-bar, .qm-grab, .ph-nav, .ph-sheet-grab, input, textarea, [contenteditable], [data-no-sheet-pull]'

/** Whether the element, or anything around it up to the area, can be scrolled back up. */
function isScrolled(from: Element, area: Element): boolean {
  for (let at: Element | null = from; at; at = at === area ? null : at.parentElement) if (at.scrollTop > 0) return true
  return false
}

/** A downward pull of the sheet's body moves the sheet, when neither the body nor a list in it can scroll further up itself. */
export function useSheetPull(
  body: RefObject<HTMLElement | null>,
  enabled: boolean,
  onDrag: (distance: number) => void,
  onEnd: (distance: number, speed: number) => void,
): void {
  const latest = useLatest({ onDrag, onEnd })
  useEffect(() => {
    const area = body.current
    if (!enabled || !area) return
    let start: { x: number; y: number } | null = null
    let pulling = false
    let last = { y: 0, at: 0 }
    let speed = 0

    const onStart = (event: TouchEvent) => {
      const touch = event.touches[0]
      const { target } = event
      const pulled = target instanceof Element && !target.closest(NOT_PULLED) && !isScrolled(target, area)
      start = touch && event.touches.length === 1 && pulled ? { x: touch.clientX, y: touch.clientY } : null
      pulling = false
    }
    const onMove = (event: TouchEvent) => {
      const touch = event.touches[0]
      if (!start || !touch) return
      const dy = touch.clientY - start.y
      if (!pulling) {
        if (dy < -4 || Math.abs(touch.clientX - start.x) > Math.max(12, dy)) return void (start = null)
        if (dy < 8) return
        pulling = true
        last = { y: touch.clientY, at: nowMs() }
      }
      if (event.cancelable) event.preventDefault()
      const at = nowMs()
      speed = (touch.clientY - last.y) / Math.max(1, at - last.at)
      last = { y: touch.clientY, at }
      latest.current.onDrag(Math.max(0, dy))
    }
    const onStop = () => {
      if (start && pulling) latest.current.onEnd(Math.max(0, last.y - start.y), speed)
      start = null
      pulling = false
    }
    area.addEventListener('touchstart', onStart, { passive: true })
    area.addEventListener('touchmove', onMove, { passive: false })
    area.addEventListener('touchend', onStop)
    area.addEventListener('touchcancel', onStop)
    return () => {
      area.removeEventListener('touchstart', onStart)
      area.removeEventListener('touchmove', onMove)
      area.removeEventListener('touchend', onStop)
      area.removeEventListener('touchcancel', onStop)
    }
  }, [body, enabled, latest])
}

/** A flick of the bar must be longer than one of the body: the finger rests there to reach the bar's buttons. */
const LEAST_BAR_FLICK = 30

/** The grab handle and the bar move the sheet with any pointer, however far the body is scrolled. */
export function useBarDrag(
  panel: RefObject<HTMLElement | null>,
  enabled: boolean,
  onDrag: (distance: number) => void,
  onEnd: (distance: number, speed: number) => void,
): void {
  const latest = useLatest({ onDrag, onEnd })
  useEffect(() => {
    const sheet = panel.current
    if (!enabled || !sheet) return
    let start: { y: number; pointerId: number; at: number } | null = null
    const distanceOf = (event: PointerEvent) =>
      start?.pointerId === event.pointerId ? Math.max(0, event.clientY - start.y) : null

    const onDown = (event: PointerEvent) => {
      const { target, clientY, pointerId } = event
      if (start || !(target instanceof Element)) return
      if (!target.closest('.qm-bar, .qm-grab') || target.closest('button, input, a')) return
      start = { y: clientY, pointerId, at: nowMs() }
      if (event.isTrusted) sheet.setPointerCapture(pointerId)
    }
    const onMove = (event: PointerEvent) => {
      const distance = distanceOf(event)
      if (distance !== null) latest.current.onDrag(distance)
    }
    const onStop = (event: PointerEvent) => {
      const moved = distanceOf(event)
      if (!start || moved === null) return
      const distance = event.type === 'pointerup' ? moved : 0
      const speed = distance > LEAST_BAR_FLICK ? distance / Math.max(1, nowMs() - start.at) : 0
      start = null
      latest.current.onEnd(distance, speed)
    }
    const listening = new AbortController()
    const { signal } = listening
    sheet.addEventListener('pointerdown', onDown, { signal })
    sheet.addEventListener('pointermove', onMove, { signal })
    sheet.addEventListener('pointerup', onStop, { signal })
    sheet.addEventListener('pointercancel', onStop, { signal })
    return () => listening.abort()
  }, [panel, enabled, latest])
}
