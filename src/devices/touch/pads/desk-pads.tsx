// The pads on the touch desk. Each is drawn at its usual size and scaled, so that its words break alike at every zoom.
import { type CSSProperties, memo, type RefObject, useEffect, useLayoutEffect, useMemo, useRef, useState } from 'react'
import { useStore } from 'zustand'
import { padTextArea } from '../../../core/art/pad-art.ts'
import type { TouchSidePad } from '../../../core/pads/desk/touch-side.ts'
import { DESK_PAD_SIDE, PAD_SIDE } from '../../../core/pads/geometry.ts'
import { type FxCarried, liftedStyle, padFxFrame } from '../../../core/pads/motion-style.ts'
import { liftedPose } from '../../../core/pads/motion.ts'
import { normalizePad } from '../../../core/pads/records.ts'
import { sideText } from '../../../core/pads/side-texts.ts'
import type { ExtEntry } from '../../../core/records/ext-bag.ts'
import type { TouchDeskModel } from '../../../core/touch/pads/model.ts'
import { deskPadLabel } from '../../../core/touch/pads/texts.ts'
import { PadMarkerInk, PadPenInk } from '../../../paper/ink/pad-ink.tsx'
import { touchDesk } from '../../../paper/pads/desk-link.ts'
import { PadItem } from '../../../paper/pads/desk/pad-item.tsx'
import { deskSpreadTurning } from '../../../paper/pads/desk/spread-state.ts'
import { PeelCorner } from '../../../paper/pads/motion/marks.tsx'
import { usePadFx } from '../../../paper/pads/motion/play.ts'
import { queuePadFx, takeQueuedPadFx } from '../../../paper/pads/motion/queue.ts'
import {
  clearPadSelection,
  type PaperItemRef,
  samePad,
  selectedPad,
  usePadSelection,
} from '../../../paper/pads/selection.ts'
import { PadTextEditor } from '../../../paper/pads/text-editor.tsx'
import { beginPadWriting } from '../../../paper/pads/writing.ts'
import { padEditKey } from '../../../store/edit-keys.ts'
import { usePlannerStore } from '../../../store/planner-store.ts'
import { pressBelowField, pressHead } from '../../../ui/input/below-words.ts'
import { isEditableTarget, isOverlayOpen } from '../../../ui/input/focus.ts'
import { prefersReducedMotion } from '../../../ui/input/motion.ts'
import { useLatest } from '../../../ui/overlays/floating.tsx'
import { deviceStore } from '../../../ui/state/device.ts'
import { useIsEditing } from '../../../ui/state/editing.ts'
import { nextFrame } from '../../../ui/state/waiting.ts'
import { deskFrame, onScreen, revealMemoPage } from './desk.ts'
import { sendToZone } from './moves.ts'
import { approachPad, type HeldPad, isOnGlue, pressDeskPad } from './pad-press.ts'

export function TouchDeskPads({ model: { drawn, records } }: { model: TouchDeskModel }) {
  const bookId = usePlannerStore((planner) => planner.dataOf)
  // A turning leaf shows them itself.
  const turning = useStore(deskSpreadTurning, ({ on }) => on)
  return drawn.map(({ id, x, y, s, zone, tag, tap, hit, pin }) => {
    const record = records.find((each) => each.id === id)
    // The layout and the records are matched by id, and a place without a record draws nothing.
    // While a leaf turns, only the pads of the bottom zone are left out here.
    if (!record || !bookId || (turning && zone === 'bottom')) return null
    // The book is part of the key, so that a pad with the same id in another book starts with
    // fresh state. The place is passed as separate values, which lets `memo` compare them one by
    // one instead of by a new layout object.
    return <DeskPad key={`${bookId} ${id}`} {...{ id, x, y, s, zone, tag, tap, hit, pin, record, bookId }} />
  })
}

const DeskPad = memo(function DeskPad({
  record,
  bookId,
  ...drawn
}: TouchSidePad & { record: ExtEntry; bookId: string }) {
  const { id, ns, item } = record
  // This must keep its identity while the pad stays the same: the effect in
  // `useCloserWhileWriting` depends on it, and a new object would end and restart the approach in
  // the middle of writing.
  const pad = useMemo((): PaperItemRef => ({ kind: 'pad', bookId, ns, id }), [bookId, ns, id])
  const read = useMemo(() => normalizePad(item), [item])
  const { sz, look, text, al, tsz } = read
  const writing = useIsEditing(padEditKey(ns, id))
  const picked = usePadSelection(({ sel }) => samePad(sel, pad))
  const [held, setHeld] = useState<HeldPad | null>(null)
  // Ends the latest press on this pad. It does nothing until there has been one.
  const callOff = useRef(() => {})
  const byKeyRef = useRef(false)
  // The ref is read at unmount, not at mount, so it is the latest press that is ended when the pad
  // goes away.
  useEffect(() => () => callOff.current(), [])
  useCloserWhileWriting(pad, drawn, writing, byKeyRef)

  const side = DESK_PAD_SIDE[sz]
  // `k` compares the desk size with the paper size, for the text and the folded height. `scale`
  // takes the desk size to the size in the layout: a side of 200 that is laid out at 100 gives
  // 0.5.
  const [k, scale] = [side / PAD_SIDE[sz], drawn.s / side]
  // A folded pad opens for as long as it is written on; its stored fold is not changed.
  const fold = read.fold && !writing
  const room = { padId: id, w: side, h: fold ? padTextArea(look, sz, k).folded : side }
  const body = useRef<HTMLDivElement>(null)
  const frame = (carried: FxCarried) =>
    padFxFrame({ s: side, h: room.h, tilt: 0, shaped: true, shadow: NO_SHADOW, ...carried })
  useFlightBetweenZones(drawn)
  usePadFx(body, {
    id,
    live: true,
    lifted: held !== null && 'peel',
    spot: { x: drawn.x / scale, y: drawn.y / scale },
    // The spot is divided by the scale and the unit is multiplied by it, so both cancel out on the
    // screen. With a scale of 0.5, x = 300 becomes 600 units of half the size.
    layer: () => ({ ...deskFrame(), u: deskFrame().u * scale }),
    frame,
  })

  // Serves Enter and Space, and also clicks with a detail of 0, which come from assistive
  // technology or a script and not from a finger. The answer is kept so that the effect which
  // follows can leave the camera alone.
  function writeByKey(): void {
    byKeyRef.current = beginPadWriting(pad, 'next')
  }
  // While the pad is held, the place reported by the press wins over the layout.
  const { x, y } = held ?? drawn
  const inHand = picked || writing || held !== null ? '' : undefined
  const reduced = held !== null && prefersReducedMotion()
  return (
    <div
      className="tp-desk-pad"
      // A screen reader does not look into a button, and would miss the field or the pin.
      role={writing || drawn.pin ? 'group' : 'button'}
      tabIndex={writing ? -1 : 0}
      aria-label={deskPadLabel(read)}
      data-touch-desk-pad={id}
      data-pad-hold={inHand}
      data-no-camera={inHand}
      data-held={held ? '' : undefined}
      data-refused={held?.refused ? '' : undefined}
      style={
        {
          translate: `${x}px ${y}px`,
          '--scale': scale,
          '--reach': `${(drawn.hit - drawn.s) / 2 / scale}px`,
        } as CSSProperties
      }
      onPointerDown={({ nativeEvent: down }) => {
        // A pad that is being written on cannot be picked up, and further fingers or other mouse
        // buttons start nothing.
        if (!writing && down.isPrimary && down.button === 0) callOff.current = pressDeskPad(down, pad, drawn, setHeld)
      }}
      // A press on the rim of a pad that is being written leaves its field the focus.
      onMouseDown={(event) => {
        if (isEditableTarget(event.target)) return
        // Without this the browser would move the focus on mouse down, and a field that is being
        // written in would lose it.
        event.preventDefault()
        if (!writing) return
        if (isOnGlue(event.target)) pressHead()
        else pressBelowField(event)
      }}
      onContextMenu={(event) => isEditableTarget(event.target) || event.preventDefault()}
      onClick={({ detail, target, currentTarget }) => detail === 0 && target === currentTarget && writeByKey()}
      onKeyDown={(event) => {
        // Keys that bubble up from the field or the pin are left alone; otherwise a space typed in
        // the text would be swallowed here.
        if (event.target !== event.currentTarget || (event.key !== 'Enter' && event.key !== ' ')) return
        event.preventDefault()
        writeByKey()
      }}
    >
      <div ref={body} style={held ? liftedStyle(frame({ u: scale }), reduced, held.lean) : undefined}>
        <PadItem
          {...{ id, sz, look, text, al, tsz, side, fold, writing }}
          tag={drawn.tag}
          pinned={drawn.zone === 'top'}
          pinShown={drawn.pin}
          onPin={() => sendToZone(pad, 'bottom')}
          selected={picked}
          lifted={held !== null}
          field={writing ? <PadTextEditor pad={pad} read={read} k={k} label={sideText('side.pad')} /> : undefined}
          extra={
            <>
              <PadMarkerInk {...room} />
              <PadPenInk {...room} live={false} />
              {held && !fold && (
                <PeelCorner side={side} left={held.byLeft} curl={liftedPose('pad', reduced).curl} look={look} />
              )}
            </>
          }
        />
      </div>
    </div>
  )
})

/** The pad's own drawing has one. */
const NO_SHADOW = [{ y: 0, blur: 0, a: 0 }]

/** A small pad is brought closer for as long as it is written on, unless a key began that. */
function useCloserWhileWriting(
  pad: PaperItemRef,
  drawn: TouchSidePad,
  writing: boolean,
  byKeyRef: RefObject<boolean>,
): void {
  // Lets the effect read the newest place without depending on it, so a move of the pad does not
  // restart the approach.
  const latest = useLatest(drawn)
  useEffect(() => {
    if (!writing) return
    // Null means there is no way back to take: a key began the writing, the pad's `tap` is already
    // 'write', or the approach moved nothing.
    let goBack = byKeyRef.current || latest.current.tap === 'write' ? null : approachPad(latest.current)
    // Used up at once, so that a later start by touch is not taken for one by key.
    byKeyRef.current = false
    let alive = true
    // A device that is turned lays its desk out anew, and shows the whole page. On a tablet that hides the memo page on which somebody writes.
    const stop = deviceStore.subscribe(async ({ stable }, before) => {
      // A change of height alone is not taken for a turn of the device.
      if (stable.width === before.stable.width) return
      await nextFrame()
      await nextFrame()
      // The writing may have ended during the two frames; moving the camera then would leave
      // nobody to bring it back.
      if (!alive) return
      goBack = approachPad(latest.current)
      if (goBack && touchDesk().tablet && latest.current.zone === 'bottom') goBack = revealMemoPage
    })
    return () => {
      alive = false
      stop()
      // The selection is cleared only if it is still this pad: when another one was picked
      // meanwhile, that choice stays. An open overlay keeps the selection too.
      if (samePad(selectedPad(), pad) && !isOverlayOpen()) clearPadSelection()
      goBack?.()
    }
  }, [writing, pad, latest, byKeyRef])
}

/** Asks before `usePadFx` looks; a drop has asked for its own landing already. */
function useFlightBetweenZones({ id, zone, x, y }: TouchSidePad): void {
  // Starts with the present place, so a pad that has just appeared does not fly.
  const last = useRef({ zone, x, y })
  useLayoutEffect(() => {
    // Taking an effect removes it from the queue, so one that was waiting is put back as it was.
    // Without one, the pad flies from its former place. Moves within a zone only update that
    // place.
    if (last.current.zone !== zone) queuePadFx(id, takeQueuedPadFx(id) ?? { move: 'fly', from: onScreen(last.current) })
    last.current = { zone, x, y }
  }, [id, zone, x, y])
}
