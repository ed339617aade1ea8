// When a collapsed palette opens by itself: while the pointer rests on it, and for a moment after a tool was chosen by key.
import { EDGE_HANDLE } from '../../core/window/palette-edge.ts'

export interface PeekClock {
  now(): number
  /** Runs once after the time; the answer cancels it. */
  after(ms: number, run: () => void): () => void
}

const WATCH_MS = 100
const ms = (seconds: number) => seconds * 1000

export const viewClock: PeekClock = {
  now: () => performance.now(),
  after(delay, run) {
    const timer = setTimeout(run, delay)
    return () => clearTimeout(timer)
  },
}

/** Only a closed palette peeks, and none of a drag: its pointer comes by on other business. */
export const paletteMayPeek = (open: boolean, buttons: number) => !open && buttons === 0

/** Until when a peek stays open, and whether it ends now. Whoever is on the palette or holds it pushes the end away. */
export function paletteOpenUntil(now: number, until: number, overPalette: boolean, held: boolean) {
  const end = overPalette || held ? Math.max(until, now + ms(EDGE_HANDLE.leaveDelay)) : until
  return { until: end, ends: now >= end }
}

export function createPeek(clock: PeekClock, changed: (peeking: boolean) => void) {
  const holds = new Set<string>()
  let peeking = false
  let pinned = true
  let until = 0
  let overCard = false
  let overHandle = false
  let buttons = 0
  let stopWatch = () => {}
  let stopHover = () => {}

  const isOpen = () => pinned || peeking
  function setPeeking(next: boolean) {
    if (!next) stopWatch()
    if (peeking === next) return
    peeking = next
    changed(next)
  }
  function watch() {
    stopWatch = clock.after(WATCH_MS, () => {
      const step = paletteOpenUntil(clock.now(), until, overCard, holds.size > 0)
      until = step.until
      if (step.ends) setPeeking(false)
      else watch()
    })
  }
  function peek(seconds: number) {
    until = Math.max(until, clock.now() + ms(seconds))
    stopWatch()
    watch()
    setPeeking(true)
  }

  return {
    /** Pinned open or collapsed by the person; either ends a peek. */
    setPinned(next: boolean) {
      pinned = next
      setPeeking(false)
    },
    hold(key: string, on: boolean) {
      if (on) holds.add(key)
      else holds.delete(key)
    },
    overCard: (over: boolean) => void (overCard = over),
    buttons: (held: number) => void (buttons = held),
    hoverHandle(over: boolean, held: number) {
      overHandle = over
      buttons = held
      stopHover()
      if (!over || !paletteMayPeek(isOpen(), buttons)) return
      stopHover = clock.after(ms(EDGE_HANDLE.hoverDelay), () => {
        if (overHandle && paletteMayPeek(isOpen(), buttons)) peek(EDGE_HANDLE.leaveDelay)
      })
    },
    /** Shows for a moment what a key has chosen. */
    flash() {
      if (!pinned && buttons === 0) peek(EDGE_HANDLE.flashDuration)
    },
    /** Keeps a peek open for at least so many seconds more. */
    stay(seconds: number) {
      if (peeking) peek(seconds)
    },
    stop() {
      stopWatch()
      stopHover()
    },
  }
}
