// The change from one kind of page to another, as the host tells it: a veil comes over the page, the window takes another
// shape, the veil goes. The page behind it is laid out anew only once.
import { useDeferredValue, useLayoutEffect, useSyncExternalStore } from 'react'
import { createStore } from 'zustand/vanilla'
import { getBridge } from '../../../bridge/current.ts'
import type { SharedViewState } from '../../../bridge/records.ts'
import type { Rect, Size } from '../../../core/base/rect.ts'
import type { PageKind } from '../../../core/records/types.ts'
import { isMorphing } from '../../../store/nav/nav-store.ts'
import { busListen } from '../../../store/shared/bus.ts'
import { sharedStore } from '../../../store/shared/view-state.ts'
import { nowOnScreen } from '../../../ui/content-stands.ts'
import { arePartsLoading } from '../../../ui/first-need.tsx'
import { setVeiled } from '../../../ui/part-by-part.ts'
import { storeHook } from '../../../ui/state/store-hook.ts'
import { nextFrame, pause } from '../../../ui/state/waiting.ts'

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

/** A host that fell silent must not leave the page covered, nor a page that never comes to its end. */
const SILENT_MS = 10_000
/** A window that nobody sees draws no frames. */
const UNSEEN_MS = 1000
/** For a size that the window system refuses, and for pictures that are slow to load. A slow computer takes longer for these frames. */
const WHOLE_WITHIN_FRAMES = 60
/** A window that is still a pixel or two off after this stays so. To show the page earlier would be to lay it out twice. */
const EXACT_WITHIN_MS = 120
const FADE_MS = 240

type Shape = PageKind | 'spread'

export const shapeOf = ({ kind, spread }: SharedViewState): Shape => (spread && kind === 'daily' ? 'spread' : kind)

/** While the window glides: the page that it leaves, with its room, and the room that it will give to the next one. */
let held: { readonly left: Shape; readonly room: Rect; readonly coming: Rect } | null = null
let room: Rect = roomOf({ width: 0, height: 0 })
const roomListeners = new Set<() => void>()

function roomOf({ width, height }: Size): Rect {
  return { x: 0, y: 0, width, height }
}

function roomFor(shape: Shape): Rect {
  if (held) return shape === held.left ? held.room : held.coming
  return (room = inWindow(room))
}

/** The same object as long as it is true. */
function inWindow(known: Rect): Rect {
  return isInWindow(known) ? known : roomOf({ width: innerWidth, height: innerHeight })
}

const isInWindow = ({ width, height }: Size): boolean => width === innerWidth && height === innerHeight

function watchRoom(changed: () => void): () => void {
  roomListeners.add(changed)
  addEventListener('resize', changed)
  return () => {
    roomListeners.delete(changed)
    removeEventListener('resize', changed)
  }
}

/**
 * The window's inner size for a page of that shape. While the window glides under the veil it stands still, and the page that comes has
 * its last size from the beginning.
 */
export const usePageRoom = (shape: Shape): Rect => useSyncExternalStore(watchRoom, () => roomFor(shape))

/**
 * While the window glides under the veil, the page is not to be painted. Of what is painted then, the browser remembers only as much as the
 * window showed, and the rest of it would stay on the screen when another page comes.
 */
export const useIsGliding = (): boolean =>
  useSyncExternalStore(watchRoom, () => held !== null && !isInWindow(held.room))

/** The page whose shape the window still has, until the veil is on the screen. */
export function shapeStillThere({ width, height }: Size): Shape | null {
  const has = (room: Rect) => room.width === width && room.height === height
  return held && has(held.room) && !has(held.coming) ? held.left : null
}

function holdRoom({ width, height }: Partial<Size>): void {
  const left = shapeOf(sharedStore.getState())
  // The last change may still be on its way here.
  const now = held?.coming ?? roomFor(left)
  held = { left, room: now, coming: width && height ? roomOf({ width, height }) : now }
}

function releaseRoom(): void {
  if (!held) return
  room = inWindow(held.coming)
  held = null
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
  const start = performance.now()
  let frames = 0
  const isThere = () => {
    const { width = innerWidth, height = innerHeight } = size
    const off = Math.max(Math.abs(innerWidth - width), Math.abs(innerHeight - height))
    return off < 1 || (off <= 2 && performance.now() > start + EXACT_WITHIN_MS)
  }
  do {
    await nextFrame()
    frames = layingOut ? 0 : frames + 1
  } while (
    morphStore.getState() === covered &&
    (layingOut || ((!isThere() || arePartsLoading()) && frames < WHOLE_WITHIN_FRAMES))
  )
  if (morphStore.getState() === covered) releaseRoom()
  // The frame that has begun still draws that; with the next one it is there.
  await nextFrame()
}

/** Returns a function that stops it. */
export function followMorph(): () => void {
  let silence: ReturnType<typeof setTimeout> | undefined
  const uncover = async (ms: number, size: Partial<Size> = {}) => {
    clearTimeout(silence)
    const covered = morphStore.getState()
    await Promise.race([drawnIn(size), pause(document.hidden ? UNSEEN_MS : SILENT_MS)])
    // The next change may have begun meanwhile.
    if (morphStore.getState() !== covered) return
    releaseRoom()
    setVeiled(false)
    if (covered.phase === 'out') morphStore.setState({ phase: 'in', ms })
  }
  const stop = busListen(({ type, payload, from }) => {
    if (type !== 'window.morph' || from !== 'host') return
    const { phase, ms, ...size } = payload as { phase?: unknown; ms?: unknown } & Partial<Size>
    const time = typeof ms === 'number' && ms > 0 ? ms : 0
    if (phase === 'in') void uncover(time, size)
    if (phase !== 'out') return
    holdRoom(size)
    morphStore.setState({ phase: 'out', ms: time })
    void nowOnScreen().then(() => getBridge().window.covered?.())
    setVeiled(time > 0)
    clearTimeout(silence)
    silence = setTimeout(() => void uncover(FADE_MS), SILENT_MS)
  })
  return () => {
    clearTimeout(silence)
    stop()
  }
}
