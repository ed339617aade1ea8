// What lies on the cover, and while it is the live page all that can be done with it.
import { memo, use, useEffect, useMemo, useRef, useState } from 'react'
import { useStore } from 'zustand'
import { padIsShaped } from '../../../core/art/pad-art.ts'
import { type CoverDecoration, coverDecorations } from '../../../core/cover/design.ts'
import { coverPadText } from '../../../core/cover/pad-texts.ts'
import { type CoverFaceKind, coverSpot } from '../../../core/cover/places.ts'
import { decoFxFrame, type FxCarried, fxPoseStyle, liftedStyle, padFxFrame } from '../../../core/pads/motion-style.ts'
import { liftedPose, REST_POSE } from '../../../core/pads/motion.ts'
import { padMetrics } from '../../../core/pads/paper-layout.ts'
import { padTilt } from '../../../core/pads/tilt.ts'
import { paletteColour } from '../../../core/page/colours.ts'
import { padEditKey } from '../../../store/edit-keys.ts'
import { plannerStore, usePlanner, usePlannerStore } from '../../../store/planner-store.ts'
import { pressHead } from '../../../ui/input/below-words.ts'
import { prefersReducedMotion } from '../../../ui/input/motion.ts'
import { type MenuItem, PopupMenu } from '../../../ui/overlays/menus.tsx'
import { useIsEditing } from '../../../ui/state/editing.ts'
import type { FaceProps } from '../../faces.tsx'
import { usePaperView } from '../../frame/page-context.ts'
import { PadMarkerInk, PadPenInk } from '../../ink/pad-ink.tsx'
import { useDeskPadsHidden } from '../desk-prefs.ts'
import { LandingOutline, PeelCorner } from '../motion/marks.tsx'
import { usePadFx } from '../motion/play.ts'
import { clearPadSelection, type PaperItemRef } from '../selection.ts'
import { PadTextEditor } from '../text-editor.tsx'
import { beginPadWriting, dropPadWriting } from '../writing.ts'
import { artAccent, coverBoxOf, CoverItemFace } from './cover-item.tsx'
import { aboveCover } from './placing.ts'
import { CoverPress, landingSpot } from './press.ts'
import { CoverZOrderContext } from './z-order.ts'

/**
 * Subscribes to the planner and owns the one `CoverPress` that all items here share, which is why
 * a second press cannot start during the first. The items report pointer events to it, and the
 * landing outline and the menu read its store. An item's key holds the book's id too, so no state
 * is carried over to an equal id in another book.
 */
export function CoverItems({ kind, interactive }: FaceProps) {
  // A cover has two faces; whatever is not daily uses the wide one.
  const face = kind === 'daily' ? kind : 'weekly'
  const { mode } = usePaperView()
  // The press and the menu write to `plannerStore` directly. Under a provider with another store
  // they would change the wrong planner, so the items are not live there.
  const live = usePlanner() === plannerStore && mode === 'live' && interactive
  // The hook has to stay in front of `&&`, or it would be skipped in some renders. Hiding counts
  // for the live page alone.
  const hidden = useDeskPadsHidden() && mode === 'live'
  const items = usePlannerStore(({ data }) => coverDecorations(data))
  const bookId = usePlannerStore(({ dataOf }) => dataOf) ?? ''
  const accent = usePlannerStore((planner) => artAccent(paletteColour(planner.activeBook()?.cover ?? 0).accent))
  const [press] = useState(() => new CoverPress())
  // Runs when the face, the book or the liveness changes and on unmounting. The press ends as not
  // dropped, so a half-done drag stores nothing under changed conditions.
  useEffect(() => () => press.end(), [press, face, bookId, live])
  if (hidden || items.length === 0) return null
  return (
    <div
      ref={press.attach}
      data-cover-pads={items.length}
      style={{ position: 'absolute', inset: 0, pointerEvents: 'none' }}
    >
      {items.map((item) => (
        <CoverItem key={`${bookId} ${item.id}`} item={item} {...{ face, bookId, accent, live, press }} />
      ))}
      {live && <Landing press={press} face={face} />}
      {live && <ItemMenu press={press} items={items} bookId={bookId} />}
    </div>
  )
}

interface CoverItemProps {
  readonly item: CoverDecoration
  readonly face: CoverFaceKind
  readonly bookId: string
  readonly accent: string
  readonly live: boolean
  readonly press: CoverPress
}

/**
 * One item with its motion, ink, field and press handlers. Its box stays at the stored spot while
 * it is carried, and the drag is added on top as an offset.
 */
const CoverItem = memo(function CoverItem({ item, face, bookId, accent, live, press }: CoverItemProps) {
  const { kind, ns, id, look, sz } = item
  // The same object as long as its parts are, so the editor does not get a new target with each
  // step of a drag.
  const target = useMemo<PaperItemRef>(() => ({ kind, bookId, ns, id }), [kind, bookId, ns, id])
  // The selector gives null to the items that are not held, so a pointer move renders the carried
  // one again and leaves the others alone.
  const held = useStore(press.shown, (shown) => (shown.held?.item.id === id ? shown.held : null))
  const writing = useIsEditing(padEditKey(ns, id)) && live
  // Nothing on the cover shows that it is picked, so nothing stays picked.
  useEffect(() => (writing ? clearPadSelection() : undefined), [writing])
  // Resting items have levels of their own just when there is a map, so a lifted one is put much
  // higher in that case.
  const liftedLevel = use(CoverZOrderContext) ? 900 : 20

  const spot = coverSpot(item, face)
  // While it is written on, a pad counts as unfolded, as `CoverItemFace` draws it once it has a
  // field. Ink and motion need that same height.
  const { width, height } = coverBoxOf(item, spot, item.fold && !writing)
  const tilt = useMemo(() => padTilt(id), [id])
  const shaped = padIsShaped(look)
  // Describes the item for the motion code. `carried` is spread last, so what the motion passes in
  // wins over the values at rest. A pad that is written on lies straight.
  const frame = (carried: FxCarried) =>
    kind === 'pad'
      ? padFxFrame({ s: width, h: height, tilt: writing ? 0 : tilt, shaped, ...carried })
      : decoFxFrame({ side: width, grab: held?.grab, ...carried })
  const element = useRef<HTMLDivElement>(null)
  const busy = usePadFx(element, { id, live, lifted: held !== null && 'peel', spot, layer: press.frame, frame })
  const reduced = held !== null && prefersReducedMotion()

  // `translate` is a property apart from `transform`, so the drag adds to the pose without
  // replacing it: stored at x 400 and held at 1070 gives 670px. The raised level lasts through the
  // motion after the drop and through writing. `touchAction: 'none'` keeps the browser from taking
  // a touch drag for scrolling and cancelling the pointer. While writing there is no
  // `onPointerDown`, so a press reaches the text and does not peel the pad.
  return (
    <CoverItemFace
      ref={element}
      item={item}
      spot={spot}
      accent={accent}
      field={writing ? <PadTextEditor pad={target} read={item} k={1} label={coverPadText('field')} /> : undefined}
      underWords={<PadMarkerInk padId={id} w={width} h={height} />}
      data-fx-lifted={held ? '' : undefined}
      data-fx-busy={busy ? '' : undefined}
      {...(live && {
        role: kind === 'pad' ? 'group' : 'img',
        'aria-label': coverPadText(kind),
        onPointerDown: writing ? undefined : (event) => press.begin(event, item, face),
        onContextMenu: (event) => press.askMenu(event, item),
      })}
      style={{
        ...(held ? liftedStyle(frame({ u: held.frame.u }), reduced, held.lean) : fxPoseStyle(REST_POSE, frame({}))),
        ...(held && { translate: `${held.x - spot.x}px ${held.y - spot.y}px`, willChange: 'translate' }),
        ...((held || busy || writing) && { zIndex: liftedLevel }),
        ...(live && {
          pointerEvents: 'auto',
          touchAction: 'none',
          cursor: writing ? 'text' : held ? 'grabbing' : 'grab',
        }),
      }}
    >
      <PadPenInk padId={id} w={width} h={height} live={live} />
      {live && (
        <div
          data-fx-glue={shaped ? undefined : ''}
          onMouseDown={(event) => {
            // At rest the strip leaves the press to the handlers of the item. While writing,
            // preventing the default keeps the focus in the editor, and `pressHead` then lets the
            // typing go on in a new line.
            if (!writing) return
            event.preventDefault()
            pressHead()
          }}
          style={{ position: 'absolute', inset: '0 0 auto', height: padMetrics(sz).glue }}
        />
      )}
      {live && (
        <PeelCorner
          side={Math.min(width, 2 * height)}
          left={held !== null && held.grab.x < 0}
          curl={held ? liftedPose('pad', reduced).curl : 0}
          look={look}
        />
      )}
    </CoverItemFace>
  )
})

/**
 * In pixels of the window, not units of the face.
 */
const LANDING_FROM_PX = 4

/** Shown where the item would not stay as it is held. */
function Landing({ press, face }: Pick<CoverItemProps, 'press' | 'face'>) {
  // Subscribed here and not in `CoverItems`, so that a move of the pointer does not render the
  // whole list.
  const held = useStore(press.shown, (shown) => shown.held)
  if (!held) return null
  const { item, x, y, frame } = held
  // `landingSpot` gives the point as it would be stored, which is for the upright cover.
  // `coverSpot` takes it back to the face that is shown, so that it can be compared with the held
  // point.
  const spot = coverSpot({ ...item, ...landingSpot(held, face) }, face)
  // The distance is in units, and `u` turns it into pixels: at 0.5, a gap of 8 units is 4 pixels
  // and shows nothing, while 10 units show the outline.
  if (Math.hypot(spot.x - x, spot.y - y) * frame.u <= LANDING_FROM_PX) return null
  return <LandingOutline box={coverBoxOf(item, spot)} u={frame.u} round={item.kind === 'deco'} />
}

/**
 * Shows the menu that the press has asked for. The press stores the id and not the item, so the
 * rows act on the item as it is now.
 */
function ItemMenu({
  press,
  items,
  bookId,
}: Pick<CoverItemProps, 'press' | 'bookId'> & { items: readonly CoverDecoration[] }) {
  const menu = useStore(press.shown, (shown) => shown.menu)
  // Finds nothing when the item has gone while its menu was open, and the menu goes with it.
  const item = items.find(({ id }) => id === menu?.id)
  if (!menu || !item) return null
  const { kind, ns, id } = item
  const target = { kind, bookId, ns, id }
  const { pads } = plannerStore
  // Read while rendering, so choosing the front row stores the level found at the last render of
  // the menu.
  const z = aboveCover()
  // The writing is dropped first, while the pad that it belongs to is still there.
  const remove = () => {
    dropPadWriting(target)
    pads[kind === 'pad' ? 'remove' : 'removeDeco'](bookId, ns, id)
  }
  const rows: MenuItem[] = [
    ...(kind === 'pad' ? [{ label: coverPadText('write'), onSelect: () => void beginPadWriting(target, 'next') }] : []),
    {
      label: coverPadText('front'),
      onSelect: () => void pads[kind === 'pad' ? 'change' : 'changeDeco'](bookId, ns, id, { z }),
    },
    { label: coverPadText('remove'), danger: true, onSelect: remove },
  ]
  // Rows for ink under the press take the place of the item's own rows; they are not added to
  // them.
  return <PopupMenu x={menu.x} y={menu.y} items={menu.ink ?? rows} onClose={press.closeMenu} />
}
