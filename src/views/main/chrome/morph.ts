// The change from one kind of page to another, as the host tells it: a veil comes over the page, the window takes another
// shape, the veil goes. The page behind it is laid out anew only once.
import { useDeferredValue, useLayoutEffect, useSyncExternalStore } from 'react'
import { createStore } from 'zustand/vanilla'
import type { Rect, Size } from '../../../core/base/rect.ts'
import { isMorphing } from '../../../store/nav/nav-store.ts'
import { busListen } from '../../../store/shared/bus.ts'
import { arePartsLoading } from '../../../ui/first-need.tsx'
import { storeHook } from '../../../ui/state/store-hook.ts'
import { nextFrame } from '../../../ui/state/waiting.ts'

export interface Morph {
  readonly phase: 'idle' | 'out' | 'in'
  /** How long the veil takes to come or to go. */
  readonly ms: number
}

const idle: Morph = { phase: 'idle', ms: 0 }
export const morphStore = createStore<Morph>(() => idle)
export const useMorph = storeHook(morphStore)
export const endMorph = () => morphStore.setState(idle)

/** From the wish for another kind of page until it lies there. */
export const isReshaping = (): boolean => isMorphing() || morphStore.getState().phase !== 'idle'

/** A host that fell silent must not leave the page covered. */
const SILENT_MS = 3000
/** A page that is slow to draw is waited for this long before the veil goes. */
const DRAWN_WITHIN_MS = 1000
const FADE_MS = 240

let steadyRoom: Rect | null = null
let room: Rect = { x: 0, y: 0, width: 0, height: 0 }
const roomListeners = new Set<() => void>()

function currentRoom(): Rect {
  if (steadyRoom) return steadyRoom
  if (room.width !== innerWidth || room.height !== innerHeight)
    room = { x: 0, y: 0, width: innerWidth, height: innerHeight }
  return room
}

function watchRoom(changed: () => void): () => void {
  roomListeners.add(changed)
  addEventListener('resize', changed)
  return () => {
    roomListeners.delete(changed)
    removeEventListener('resize', changed)
  }
}

/** The window's inner size for pages; it stands still while the window glides under the veil. */
export const usePageRoom = (): Rect => useSyncExternalStore(watchRoom, currentRoom)

function holdRoom(on: boolean): void {
  steadyRoom = on ? currentRoom() : null
  for (const changed of roomListeners) changed()
}

let layingOut = false

/** What the window shows next is laid out in slices, between the frames of its glide, and the veil waits for it. */
export function useLaidOutUnderVeil<Shown>(wanted: Shown): Shown {
  const deferred = useDeferredValue(wanted)
  const shown = useMorph(({ phase }) => phase === 'out') ? deferred : wanted
  useLayoutEffect(() => {
    layingOut = shown !== wanted
    return () => void (layingOut = false)
  }, [shown, wanted])
  return shown
}

/** The page has drawn itself in a window of that size, which may reach the view a little later than the host's word. */
async function drawnIn(size: Partial<Size>): Promise<void> {
  const covered = morphStore.getState()
  const late = performance.now() + DRAWN_WITHIN_MS
  const isThere = () =>
    Math.abs(innerWidth - (size.width ?? innerWidth)) <= 2 && Math.abs(innerHeight - (size.height ?? innerHeight)) <= 2
  while ((!isThere() || layingOut || arePartsLoading()) && performance.now() < late) await nextFrame()
  if (morphStore.getState() === covered) holdRoom(false)
  await nextFrame()
  await nextFrame()
}

/** Returns a function that stops it. */
export function followMorph(): () => void {
  let silence: ReturnType<typeof setTimeout> | undefined
  const uncover = async (ms: number, size: Partial<Size> = {}) => {
    clearTimeout(silence)
    const covered = morphStore.getState()
    // A window that nobody sees draws no frames.
    await Promise.race([drawnIn(size), new Promise((done) => setTimeout(done, DRAWN_WITHIN_MS))])
    // The next change may have begun meanwhile.
    if (morphStore.getState() !== covered) return
    holdRoom(false)
    if (covered.phase === 'out') morphStore.setState({ phase: 'in', ms })
  }
  const stop = busListen(({ type, payload, from }) => {
    if (type !== 'window.morph' || from !== 'host') return
    const { phase, ms, ...size } = payload as { phase?: unknown; ms?: unknown } & Partial<Size>
    const time = typeof ms === 'number' && ms > 0 ? ms : 0
    if (phase === 'in') void uncover(time, size)
    if (phase !== 'out') return
    holdRoom(true)
    morphStore.setState({ phase: 'out', ms: time })
    clearTimeout(silence)
    silence = setTimeout(() => void uncover(FADE_MS), SILENT_MS)
  })
  return () => {
    clearTimeout(silence)
    stop()
  }
}
