// Two fingers or a double tap zoom the month. While they hold it the sheet is only transformed; it is laid out anew when they lift.
import { type RefObject, useEffect, useLayoutEffect, useRef, useState } from 'react'
import type { Point } from '../../../core/base/rect.ts'
import { movedBeyond } from '../../../core/timetable/strokes.ts'
import { useLatest } from '../../../ui/overlays/floating.tsx'
import { heldMonthZoom, MONTH_ZOOM_LIMITS, scrollAfterZoom, snapMonthZoom } from '../../../core/touch/month-zoom.ts'

/**
 * Taps on these are left to them: they neither zoom nor count as the first half of a double tap.
 */
const OWN_TAPS = 'button, a, input, textarea, select, [role="button"], [contenteditable="true"]'
const DOUBLE_TAP = { ms: 320, px: 28 }

/**
 * `distance`, `start` and `local` are kept from the moment the second finger came down; `zoom` and
 * `centre` follow the fingers and are what the end of the pinch is laid out with.
 */
interface Pinch {
  readonly distance: number
  readonly start: Point
  readonly local: Point
  zoom: number
  centre: Point
}

/** `pad` is where the sheet begins in its scroller. Another `resetKey` returns to the whole width. */
export function usePinchZoom(
  scroller: RefObject<HTMLElement | null>,
  sheet: RefObject<HTMLElement | null>,
  pad: Point,
  resetKey: string,
) {
  const [zoomed, setZoomed] = useState<{ key: string; z: number; scroll?: Point }>({ key: resetKey, z: 1 })
  // Set while rendering, so React starts over with the new key before anything of the old zoom is
  // shown.
  if (zoomed.key !== resetKey) setZoomed({ key: resetKey, z: 1 })
  const { z, scroll } = zoomed
  // Runs once the sheet has its new size and before it is painted. Earlier the scroller could not
  // reach the new place; later the sheet would be seen to jump.
  useLayoutEffect(() => void (scroll && scroller.current?.scrollTo(scroll.x, scroll.y)), [scroller, scroll])
  const localOf = (box: HTMLElement, { x, y }: Point) => ({
    x: box.scrollLeft + x - pad.x,
    y: box.scrollTop + y - pad.y,
  })
  // `local` is measured on the sheet as it is laid out at `z`, so the step is the ratio: from 1.5
  // to a snapped 3 it is 2.
  const zoomAbout = (zoom: number, local: Point, centre: Point) => {
    const next = snapMonthZoom(zoom)
    setZoomed({ key: resetKey, z: next, scroll: scrollAfterZoom(pad, local, next / z, centre) })
  }
  const latest = useLatest({ localOf, zoomAbout })
  const lastTap = useRef<(Point & { time: number }) | null>(null)

  useEffect(() => {
    const [box, paper] = [scroller.current, sheet.current]
    if (!box || !paper) return undefined
    let pinch: Pinch | null = null
    let press: Point | null = null

    const inBox = ({ clientX, clientY }: Touch): Point => {
      const { left, top } = box.getBoundingClientRect()
      return { x: clientX - left, y: clientY - top }
    }
    const fingers = (touches: TouchList) => {
      const [a, b] = [inBox(touches[0]!), inBox(touches[1]!)]
      return {
        centre: { x: (a.x + b.x) / 2, y: (a.y + b.y) / 2 },
        distance: Math.max(1, Math.hypot(a.x - b.x, a.y - b.y)),
      }
    }

    const start = ({ touches }: TouchEvent) => {
      press = touches.length === 1 ? inBox(touches[0]!) : null
      if (touches.length !== 2) return
      const { centre, distance } = fingers(touches)
      // The point of the sheet between the fingers. As the origin of the transform it stays put
      // while scaling, so the shift alone has to carry it along.
      pinch = { distance, start: centre, local: latest.current.localOf(box, centre), zoom: z, centre }
      paper.style.transformOrigin = `${pinch.local.x}px ${pinch.local.y}px`
      // A pinch between two taps keeps them from counting as a double tap.
      lastTap.current = null
    }
    const move = (event: TouchEvent) => {
      // A finger that has wandered more than 10 px is scrolling and no longer tapping.
      if (press && movedBeyond(press, inBox(event.touches[0]!), 10)) press = null
      if (!pinch || event.touches.length !== 2) return
      if (event.cancelable) event.preventDefault()
      const { centre, distance } = fingers(event.touches)
      // With a sheet laid out at 1.5, fingers going from 100 to 200 px apart ask for 3. The
      // transform below gets zoom / z, as 1.5 is already in the layout.
      Object.assign(pinch, { centre, zoom: heldMonthZoom((z * distance) / pinch.distance) })
      paper.style.transform = `translate(${centre.x - pinch.start.x}px, ${centre.y - pinch.start.y}px) scale(${pinch.zoom / z})`
    }
    const end = (event: TouchEvent) => {
      // The first finger to lift ends the pinch. The one that stays cannot become a tap, because
      // `press` was cleared when the second came down.
      if (pinch && event.touches.length < 2) {
        paper.style.transform = ''
        latest.current.zoomAbout(pinch.zoom, pinch.local, pinch.centre)
        pinch = null
      }
      const tap = press
      press = null
      if (!tap || event.type !== 'touchend' || (event.target as Element).closest(OWN_TAPS)) return
      const before = lastTap.current
      const double = before && event.timeStamp - before.time < DOUBLE_TAP.ms && !movedBeyond(before, tap, DOUBLE_TAP.px)
      // Forgotten after a double tap, so a third quick tap begins a new pair instead of zooming
      // straight back.
      lastTap.current = double ? null : { ...tap, time: event.timeStamp }
      if (!double) return
      event.preventDefault()
      latest.current.zoomAbout(z > 1 ? 1 : MONTH_ZOOM_LIMITS.doubleTap, latest.current.localOf(box, tap), tap)
    }

    const listeners = new AbortController()
    const { signal } = listeners
    box.addEventListener('touchstart', start, { passive: true, signal })
    // Must not be passive: otherwise `preventDefault` does nothing and the browser scrolls along
    // with the pinch.
    box.addEventListener('touchmove', move, { passive: false, signal })
    for (const name of ['touchend', 'touchcancel'] as const) box.addEventListener(name, end, { signal })
    return () => {
      listeners.abort()
      // The listeners are bound anew for each `z`, and the sheet may go in the middle of a pinch;
      // no transform may be left on it.
      paper.style.transform = ''
    }
  }, [scroller, sheet, latest, resetKey, z])

  // Keeps the height that was being read: 600 px down at zoom 2 is 300 at zoom 1. Sideways there
  // is nothing left to scroll.
  const reset = () => setZoomed({ key: resetKey, z: 1, scroll: { x: 0, y: (scroller.current?.scrollTop ?? 0) / z } })
  /** Brings a point of the window to the middle of what is seen. */
  const zoomTo = (zoom: number, { x, y }: Point) => {
    const box = scroller.current
    if (!box) return
    const { left, top, width, height } = box.getBoundingClientRect()
    zoomAbout(zoom, localOf(box, { x: x - left, y: y - top }), { x: width / 2, y: height / 2 })
  }
  return { z, reset, zoomTo }
}
