// Plays an effect on the element of a pad or sticker, and says when an item's view does so by itself.
import { type RefObject, useLayoutEffect, useRef, useState } from 'react'
import { type FxCarried, type FxFrame, fxKeyframes } from '../../../core/pads/motion-style.ts'
import { type FxMove, PadFx } from '../../../core/pads/motion.ts'
import type { Point } from '../../../core/base/rect.ts'
import { recentUndoPadIds } from '../../../store/history/undo-note.ts'
import { prefersReducedMotion } from '../../../ui/input/motion.ts'
import type { LayerFrame } from '../layer/live-layers.ts'
import { type FxAsk, queuePadFx, takeQueuedPadFx } from './queue.ts'

export interface Playing {
  /** At the latest a moment after the effect's time: a hidden window plays nothing. */
  readonly done: Promise<void>
  cancel(): void
}

const GRACE_MS = 250

/** The corner and the glue strip are found inside the element by their marks. */
export function playPadFx(element: Element, move: FxMove, frame: FxFrame): Playing {
  const effect = PadFx(frame.kind, move, prefersReducedMotion())
  const { main, curl, glue } = fxKeyframes(effect, frame)
  const animations = [
    element.animate(main, effect.ms),
    curl && element.querySelector('[data-fx-curl]')?.animate(curl, effect.ms),
    glue && element.querySelector('[data-fx-glue]')?.animate(glue, effect.ms),
  ].filter((animation) => animation !== undefined)
  const done = new Promise<void>((end) => {
    const timer = setTimeout(end, effect.ms + GRACE_MS)
    void Promise.allSettled(animations.map(({ finished }) => finished)).then(() => {
      clearTimeout(timer)
      end()
    })
  })
  return { done, cancel: () => animations.forEach((animation) => animation.cancel()) }
}

export interface PadFxOptions {
  readonly id: string
  readonly live: boolean
  /** The effect that lifted it, while it is held. */
  readonly lifted: FxMove | false
  /** Where it rests, in units of its layer. */
  readonly spot: Point
  readonly layer: () => LayerFrame | null
  readonly frame: (carried: FxCarried) => FxFrame
}

/** Lifts, lands and flies an item as it is drawn anew. Answers whether an effect is playing. */
export function usePadFx(element: RefObject<Element | null>, options: PadFxOptions): boolean {
  const [busy, setBusy] = useState(false)
  const last = useRef<Pick<PadFxOptions, 'spot' | 'lifted'>>(null)
  const running = useRef<Playing & { readonly queued: FxAsk | null }>(null)
  const { id } = options

  // oxlint-disable-next-line react-hooks/exhaustive-deps -- any drawing may be the one that an ask waits for
  useLayoutEffect(() => {
    const { live, lifted, spot, layer, frame } = options
    const before = last.current
    last.current = { spot, lifted }
    const target = element.current
    if (!live || !target || (lifted && before?.lifted)) return
    const queued = takeQueuedPadFx(id)
    const undone = lifted || queued ? null : recentUndoPadIds()
    const flew = undone && before && Math.hypot(spot.x - before.spot.x, spot.y - before.spot.y) > 0.5
    const came = undone && !before && !undone.has(id)
    const move = lifted || queued?.move || (flew ? 'fly' : came && 'appear')
    const place = move && layer()
    if (!place) return

    const { left, top, u } = place
    const ask = lifted ? null : queued
    const start = ask?.from ? { x: (ask.from.x - left) / u, y: (ask.from.y - top) / u } : flew ? before.spot : spot
    const from = { x: start.x - spot.x, y: start.y - spot.y }
    running.current?.cancel()
    const playing = { ...playPadFx(target, move, frame({ from, lean: ask?.lean, grab: ask?.grab, u })), queued: ask }
    running.current = playing
    setBusy(true)
    void playing.done.then(() => {
      if (running.current !== playing) return
      running.current = null
      setBusy(false)
    })
  })

  // The view that shows the item next finishes the motion.
  useLayoutEffect(
    () => () => {
      running.current?.cancel()
      if (running.current?.queued) queuePadFx(id, running.current.queued)
      running.current = null
    },
    [id],
  )
  return busy
}
