// Lifts the tablet's paper while the soft keyboard would cover what is being written.
import { type RefObject, useEffect, useState } from 'react'
import { clamp } from '../../core/base/numbers.ts'
import { type Rect, rectBottom } from '../../core/base/rect.ts'
import { liftOfSpan } from '../../core/touch/tablet-layout.ts'
import { rectOf } from '../../paper/tools/open-date-menu.ts'
import { deviceStore, keyboardTopOf } from '../../ui/state/device.ts'
import { editStore } from '../../ui/state/editing.ts'
import { caretRectOf, followWriting, writingEnd, writtenOn } from '../touch/caret-line.ts'
import { followHand } from '../touch/hand-rest.ts'
import { zoomController } from './zoom.ts'

/** By how many pixels of the layout the layer must go up. */
export function useFieldLift(layer: RefObject<HTMLElement | null>): number {
  const [lift, setLift] = useState(0)
  useEffect(() => {
    const { soon, stop } = followWriting(() => {
      // What comes down on the paper may end the writing, and is meant for what was seen under it.
      if (zoomController.ui.getState().still) return
      const lifts = liftsThatShow(layer.current)
      if (lifts) setLift((before) => clamp(before, lifts.least, lifts.most))
      else if (!hand.isNear()) setLift(0)
    })
    const hand = followHand(soon)
    const stops = [
      stop,
      hand.stop,
      deviceStore.subscribe(soon),
      // From line to line the field keeps the focus.
      editStore.subscribe(soon),
      zoomController.ui.subscribe(({ rest, still }, before) => {
        if (still && !before.still) setLift(shownLift(layer.current))
        else if (rest !== before.rest || still !== before.still) soon()
      }),
    ]
    return () => {
      for (const each of stops) each()
    }
  }, [layer])
  return lift
}

/** How far up the layer is seen right now, also on its way. */
export function shownLift(layer: HTMLElement | null): number {
  const [, y = '0'] = layer ? getComputedStyle(layer).translate.split(' ') : []
  return Math.abs(Number.parseFloat(y))
}

/** Between which lifts what is being written lies in sight; null without a keyboard over the paper. */
function liftsThatShow(layer: HTMLElement | null): { least: number; most: number } | null {
  const device = deviceStore.getState()
  const [top, field] = [writingEnd(keyboardTopOf(device) ?? Infinity), layer && writtenOn(layer)]
  if (top === Infinity || !layer || !field) return null
  // Measured within a box that moves with it, so that a lift or a spring under way does not count.
  const box = field.closest<HTMLElement>('.tb-slot') ?? layer
  const [around, seen] = [box.getBoundingClientRect(), rectOf(field)]
  const scale = around.width > 0 ? box.offsetWidth / around.width : 1
  const { z, y } = zoomController.view
  const unlifted = (seenAt: number) => z * (seenAt - around.top) * scale + y
  const ceiling = device.insets.top + 8
  const liftOf = (rect: Rect) => liftOfSpan({ top: unlifted(rect.y), bottom: unlifted(rectBottom(rect)) }, top, ceiling)
  // A field as high as the page never fits above the keyboard, and its lower lines would be written unseen.
  const caret = seen.height + 12 > top - ceiling ? caretRectOf(field, seen) : null
  const least = Math.max(liftOf(seen), caret ? liftOf(caret) : 0)
  const most = Math.max(least, unlifted((caret ?? seen).y) - ceiling)
  return { least: Math.round(least / z), most: Math.round(most / z) }
}
