// Palm rejection: tells the pen from the hand that holds it. Once a pen is in use, fingers only turn pages and press; right after it
// touched the screen, a touch is the resting hand and does nothing at all.
import { createStore } from 'zustand/vanilla'
import { usageSettingChanged } from '../../core/usage/usage.ts'
import { deviceChoice } from '../../store/device/device-choice.ts'
import { storeHook } from '../state/store-hook.ts'
import { movedBeyond } from '../../core/timetable/strokes.ts'
import { nowMs } from './motion.ts'

export type PenMode = 'on' | 'off' | 'auto'

const mode = deviceChoice<PenMode>('quillmoor:penMode', {
  read: (text) => (text === 'on' || text === 'off' ? text : 'auto'),
  write: (value) => (value === 'auto' ? null : value),
})
const seen = deviceChoice<boolean>('quillmoor:penSeen', {
  read: (text) => text === '1',
  write: (value) => (value ? '1' : null),
})

export interface PenInput {
  readonly penMode: PenMode
  /** A pen has touched this device. */
  readonly penSeen: boolean
  /** Painting and marking belong to the pen. */
  readonly penActive: boolean
  readonly penDown: boolean
  /** When the pen was lifted; 0 before the first time. */
  readonly penUpAt: number
  readonly lastPointer: 'pen' | 'touch' | 'mouse' | null
}

const chosen = (): Pick<PenInput, 'penMode' | 'penSeen' | 'penActive'> => {
  const [penMode, penSeen] = [mode.get(), seen.get()]
  return { penMode, penSeen, penActive: penMode === 'on' || (penMode === 'auto' && penSeen) }
}

export const penModeStore = createStore<PenInput>(() => ({
  ...chosen(),
  penDown: false,
  penUpAt: 0,
  lastPointer: null,
}))
export const usePenInput = storeHook(penModeStore)

const follow = () => penModeStore.setState(chosen())
mode.follow(follow)
seen.follow(follow)

export function setPenMode(next: PenMode): void {
  usageSettingChanged('pen_mode')
  mode.set(next)
}

export const forgetPen = (): void => seen.set(false)

export function notePointerDown(pointerType: string): void {
  if (pointerType !== 'pen')
    return penModeStore.setState({ lastPointer: pointerType === 'touch' ? 'touch' : 'mouse', ...noPen(pointerType) })
  seen.set(true)
  penModeStore.setState({ penDown: true, lastPointer: 'pen' })
}

/** A pen whose lift was never reported is gone when the mouse is pressed. */
const noPen = (pointerType: string) => (pointerType === 'mouse' ? { penDown: false } : {})

export function notePenUp(pointerType: string, time = nowMs()): void {
  if (pointerType === 'pen') penModeStore.setState({ penDown: false, penUpAt: time })
}

const HAND_RESTS_MS = 300

export function penJustUsed(time = nowMs(), { penDown, penUpAt } = penModeStore.getState()): boolean {
  return penDown || (penUpAt > 0 && time - penUpAt < HAND_RESTS_MS)
}

/** Whether a pointer may paint a timetable or press a task's mark. */
export function touchMayDraw(pointerType: string, action: 'paint' | 'mark', time = nowMs()): boolean {
  if (pointerType !== 'touch') return true
  if (penJustUsed(time)) return false
  if (!penModeStore.getState().penActive) return true
  penRefusal.refused(action)
  return false
}

/** Whether a finger presses what is under it and paints nothing: its swipe turns the page. */
export const fingerOnlyPresses = (pointerType: string): boolean =>
  pointerType === 'touch' && !penJustUsed() && penModeStore.getState().penActive

// A finger that was refused is told why, but only when it was a tap: a swipe over the timetable turns the page.

interface OpenTouch {
  readonly id: number
  readonly x: number
  readonly y: number
  refused: boolean
}

const TAP_SLOP = 10

function createRefusals() {
  const listeners = new Set<() => void>()
  let open: OpenTouch | null = null
  let pendingTap: number | null = null
  let earlyTap: number | null = null
  const tell = () => {
    for (const listener of listeners) listener()
  }
  return {
    on(listener: () => void): () => void {
      listeners.add(listener)
      return () => void listeners.delete(listener)
    },
    refused(action: 'paint' | 'mark'): void {
      if (!listeners.size) return
      if (action === 'mark') tell()
      else if (open) open.refused = true
    },
    begin(id: number, x: number, y: number): void {
      open = { id, x, y, refused: false }
      pendingTap = null
      earlyTap = null
    },
    end(id: number, x: number, y: number, cancelled: boolean): void {
      const touch = open
      if (touch?.id !== id) return
      open = null
      const tapped = earlyTap === id
      earlyTap = null
      // A hand that came down before its pen is no finger.
      if (cancelled || !touch.refused || penJustUsed()) return
      if (tapped || !movedBeyond(touch, { x, y }, TAP_SLOP - 1e-9)) tell()
      else pendingTap = id
    },
    /** The gestures of the page may call the touch a tap before or after it ends. */
    tap(id: number): void {
      if (pendingTap === id) {
        pendingTap = null
        tell()
      } else if (open?.id === id) earlyTap = id
    },
  }
}

export const penRefusal = createRefusals()
export const onPenRefusal = penRefusal.on

/** The property of events that a long press raises; its value is the pointer type. They are never swallowed. */
export const LONG_PRESS_FLAG = '__quillmoorLongPress'

const CLICKS_BLOCKED_MS = { down: 800, up: 400 }

/** Keeps touches of the resting hand, and what the browser makes of them, from everything else. Answers what ends it. */
export function suppressTouchWhilePen(view: Window = window): () => void {
  const suppressed = new Set<number>()
  let blockedUntil = 0
  const swallow = (event: Event) => {
    event.stopImmediatePropagation()
    if (event.cancelable) event.preventDefault()
  }
  const onDown = (event: PointerEvent) => {
    const { pointerId, pointerType, clientX, clientY } = event
    if (pointerType === 'touch' && penJustUsed()) {
      suppressed.add(pointerId)
      blockedUntil = nowMs() + CLICKS_BLOCKED_MS.down
      return swallow(event)
    }
    notePointerDown(pointerType)
    if (pointerType === 'touch') penRefusal.begin(pointerId, clientX, clientY)
  }
  const onRest = (event: PointerEvent) => {
    const { type, pointerId, pointerType, clientX, clientY } = event
    const ends = type !== 'pointermove'
    if (suppressed.has(pointerId)) {
      if (ends) {
        suppressed.delete(pointerId)
        blockedUntil = nowMs() + CLICKS_BLOCKED_MS.up
      }
      return swallow(event)
    }
    if (!ends) return
    notePenUp(pointerType)
    if (pointerType === 'touch') penRefusal.end(pointerId, clientX, clientY, type === 'pointercancel')
  }
  const onClick = (event: MouseEvent) => {
    if (LONG_PRESS_FLAG in event) return
    const { pointerType = '' } = event as Partial<PointerEvent>
    if ((pointerType === 'touch' || !pointerType) && nowMs() < blockedUntil) swallow(event)
  }
  // A pen that leaves with the window is never reported as lifted.
  const onAway = () => {
    if (penModeStore.getState().penDown) notePenUp('pen')
  }
  const listeners = {
    pointerdown: onDown,
    pointermove: onRest,
    pointerup: onRest,
    pointercancel: onRest,
    click: onClick,
    contextmenu: onClick,
    blur: onAway,
    visibilitychange: onAway,
  } as Record<string, (event: never) => void>
  const options = { capture: true, passive: false }
  for (const [type, listener] of Object.entries(listeners))
    view.addEventListener(type, listener as EventListener, options)
  return () => {
    for (const [type, listener] of Object.entries(listeners))
      view.removeEventListener(type, listener as EventListener, options)
  }
}

let holders = 0
let stop: (() => void) | null = null

/** The listeners run as long as somebody holds them. */
export function holdPenListeners(): () => void {
  holders++
  stop ??= suppressTouchWhilePen()
  let held = true
  return () => {
    if (!held) return
    held = false
    if (--holders > 0) return
    stop?.()
    stop = null
  }
}
