// Lifts the tablet's paper while the soft keyboard would cover what is being written.
import { type RefObject, useEffect, useState } from 'react'
import { type Rect, rectBottom } from '../../core/base/rect.ts'
import { liftOfSpan } from '../../core/touch/tablet-layout.ts'
import { rectOf } from '../../paper/tools/open-date-menu.ts'
import { deviceStore, keyboardTopOf } from '../../ui/state/device.ts'
import { editStore } from '../../ui/state/editing.ts'
import { caretRectOf, followWriting, writingEnd, writtenOn } from '../touch/caret-line.ts'
import { zoomController } from './zoom.ts'

/** By how many pixels of the layout the layer must go up. */
export function useFieldLift(layer: RefObject<HTMLElement | null>): number {
  const [lift, setLift] = useState(0)
  useEffect(() => {
    const { soon, stop } = followWriting(() => {
      // A pen that comes down ends the writing, and the paper would sink away under its stroke.
      if (zoomController.ui.getState().still) return
      const wanted = wantedLift(layer.current)
      setLift((before) => (wanted === 0 || Math.abs(wanted - before) >= 1 ? wanted : before))
    })
    const stops = [
      stop,
      deviceStore.subscribe(soon),
      // From line to line the field keeps the focus.
      editStore.subscribe(soon),
      zoomController.ui.subscribe(
        ({ rest, still }, before) => (rest !== before.rest || still !== before.still) && soon(),
      ),
    ]
    return () => {
      for (const each of stops) each()
    }
  }, [layer])
  return lift
}

function wantedLift(layer: HTMLElement | null): number {
  const device = deviceStore.getState()
  const [top, field] = [writingEnd(keyboardTopOf(device) ?? Infinity), layer && writtenOn(layer)]
  if (top === Infinity || !layer || !field) return 0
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
  return Math.round(Math.max(liftOf(seen), caret ? liftOf(caret) : 0) / z)
}
