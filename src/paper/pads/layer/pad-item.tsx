// A memo pad on the paper.
import { memo, useMemo, useRef, useState } from 'react'
import { flushSync } from 'react-dom'
import { padIsShaped } from '../../../core/art/pad-art.ts'
import type { HandFont } from '../../../core/lettering/fonts.ts'
import { MEMOBOX } from '../../../core/pads/memo-box.ts'
import { type FxCarried, fxPoseStyle, liftedStyle, padFxFrame } from '../../../core/pads/motion-style.ts'
import { liftedPose, REST_POSE } from '../../../core/pads/motion.ts'
import type { PadPageItem } from '../../../core/pads/page-items.ts'
import { padMetrics } from '../../../core/pads/paper-layout.ts'
import { MEMOBOX_TEXT, paperPadText } from '../../../core/pads/paper-texts.ts'
import { padA11yLabel } from '../../../core/pads/text-region.ts'
import { padTilt } from '../../../core/pads/tilt.ts'
import { prefersReducedMotion } from '../../../ui/input/motion.ts'
import { isTouchForm } from '../../../ui/state/device.ts'
import { padEditKey } from '../../../store/edit-keys.ts'
import { useIsEditing } from '../../../ui/state/editing.ts'
import { PadMarkerInk, PadPenInk } from '../../ink/pad-ink.tsx'
import { PadArt, usePrintedShadow } from '../art/pad-art.tsx'
import { PeelCorner } from '../motion/marks.tsx'
import { usePadFx } from '../motion/play.ts'
import type { PaperItemRef } from '../selection.ts'
import { RestingWords } from '../resting-words.tsx'
import { PadTextEditor } from '../text-editor.tsx'
import { dayOfItem, type ItemProps, placeStyle, SELECT_MARK } from './item-state.ts'
import { MemoBoxArt } from './memo-box-art.tsx'

/**
 * Made once for the module and passed as the shape's shadow for a memo box only; for a pad that
 * field stays falsy.
 */
const memoBoxShadow = [MEMOBOX.rest.shadow]

/**
 * The two ink flags do different work: inked decides whether the ink layers are mounted, while
 * hasInk only adds words to the spoken label.
 */
interface PadItemProps extends ItemProps<PadPageItem> {
  readonly hand: HandFont
  readonly hasInk: boolean
  /** Also with strokes that are not stored yet. */
  readonly inked: boolean
  /**
   * Put on the element as data-ink-surface only while the pad is live and its ink layers are not
   * mounted yet.
   */
  readonly inkMark: string
}

/**
 * Draws a pad, or a memo box when item.box is set, from back to front: selection mark, shadow,
 * art, marker ink, words or editor, pen ink, glue strip, peel corner. When not live it has no
 * role, label or handlers and lets the pointer through.
 */
export const PaperPadItem = memo(function PaperPadItem(props: PadItemProps) {
  const { item, page, bookId, drag, live, held, picked, hand, hasInk, inked, inkMark } = props
  const { ns, id, read, w, k, box } = item
  const { look, sz, text } = read
  // Stays the same object until one of the ids changes; the press, the menu and the editor all get
  // this one.
  const target = useMemo<PaperItemRef>(() => ({ kind: 'pad', bookId, ns, id }), [bookId, ns, id])
  // A pad that is not live keeps its resting words even while its edit key is the one being
  // edited.
  const writing = useIsEditing(padEditKey(ns, id)) && live
  // Most pads never have any, so the first press brings what ink needs, before it gets any further.
  const [takesInk, setTakesInk] = useState(inked)
  // Needed because useState reads inked on the first render only. It goes one way: when inked
  // turns false again, the ink layers stay mounted. The check on takesInk keeps this set during
  // render from looping.
  if (inked && !takesInk) setTakesInk(true)

  const fold = read.fold && !writing && !box
  // A pad opens to a full square for writing: with w 120 and item.h 80, h is 120 while writing and
  // 80 after. A memo box keeps its own height.
  const h = writing && !box ? w : item.h
  const shaped = padIsShaped(look)
  // The tilt depends on the id alone, so a pad leans the same way on each render; it is 0 for a
  // memo box and while writing.
  const shape = { s: w, h, tilt: writing || box ? 0 : padTilt(id), shaped, shadow: box && memoBoxShadow }
  // What is carried is spread last, so it wins over the resting shape. An empty object gives the
  // frame at rest.
  const frame = (carried: FxCarried) => padFxFrame({ ...shape, ...carried })
  // An item can be held without being lifted: it then takes its place from held but keeps the
  // resting style.
  const lifted = held?.lifted ? held : null
  const reduced = lifted !== null && prefersReducedMotion()
  const element = useRef<HTMLDivElement>(null)
  // While busy is true, the selection mark is left out.
  const busy = usePadFx(element, { id, live, lifted: lifted !== null && 'peel', spot: item, layer: drag.frame, frame })

  // The resting style gives way to the lifted one during a lift. The shadow, if there is one, is
  // drawn as a second PadArt under the first, never for a memo box.
  const [resting, shadow] = usePrintedShadow(fxPoseStyle(REST_POSE, frame({})))

  const name = box
    ? MEMOBOX_TEXT('a11y')
    : live && padA11yLabel(look, dayOfItem(item, page), text, page.kind === 'month' ? page.month : null)
  return (
    <div
      ref={element}
      data-paper-pad={id}
      data-memo-box={box}
      data-held={held ? '' : undefined}
      data-fx-lifted={lifted ? '' : undefined}
      data-fx-busy={busy ? '' : undefined}
      data-ink-surface={live && !takesInk ? inkMark : undefined}
      role={live ? 'group' : undefined}
      aria-label={live ? [name, hasInk && paperPadText('hasInk')].filter(Boolean).join(', ') : undefined}
      onPointerDownCapture={live && !takesInk ? () => flushSync(() => setTakesInk(true)) : undefined}
      onPointerDown={live ? (event) => drag.press(event, target, 'body') : undefined}
      onContextMenu={live ? (event) => drag.askMenu(event, target) : undefined}
      style={{
        ...placeStyle(held ?? item, held),
        ...(lifted ? liftedStyle(frame({ u: lifted.frame.u }), reduced, lifted.lean) : resting),
        width: w,
        height: h,
        transformOrigin: '50% 0',
        pointerEvents: live ? 'auto' : 'none',
        ...((picked || lifted) && { touchAction: 'none' }),
        cursor: writing ? 'text' : lifted ? 'grabbing' : 'default',
      }}
    >
      {/* Behind the art: ears and paws stand in front of it. */}
      {picked && !writing && !lifted && !busy && (
        <div
          data-pad-mark=""
          style={{
            position: 'absolute',
            inset: -SELECT_MARK.gap,
            border: `${SELECT_MARK.width}px solid ${SELECT_MARK.colour}`,
            borderRadius: 6,
            pointerEvents: 'none',
          }}
        />
      )}
      {shadow && !box && <PadArt look={look} sz={sz} k={k} fold={fold} style={shadow} />}
      {box ? <MemoBoxArt face={box} /> : <PadArt look={look} sz={sz} k={k} fold={fold} />}
      {takesInk && <PadMarkerInk padId={id} w={w} h={h} />}
      {!writing && text && <RestingWords pad={read} k={k} face={box} fold={fold} fit={read.fit} hand={hand} />}
      {(writing || (picked && !isTouchForm())) && (
        <PadTextEditor key={`${writing}`} pad={target} read={read} k={k} face={box} waiting={!writing} />
      )}
      {takesInk && <PadPenInk padId={id} w={w} h={h} live={live} />}
      {live && (
        <div
          data-pad-glue=""
          data-fx-glue={box || shaped ? undefined : ''}
          style={{
            position: 'absolute',
            inset: '0 0 auto',
            height: box ? MEMOBOX.cover.top : padMetrics(sz, k).glue,
            cursor: lifted ? undefined : 'grab',
          }}
        />
      )}
      {(picked || held) && !box && (
        <PeelCorner
          side={Math.min(w, h * 2)}
          left={lifted !== null && lifted.grab.x < 0}
          curl={lifted ? liftedPose('pad', reduced).curl : 0}
          look={look}
        />
      )}
    </div>
  )
})
