// A memo pad on the paper.
import { memo, useMemo, useRef } from 'react'
import { padIsShaped } from '../../../core/art/pad-art.ts'
import { pageHasInk } from '../../../core/inserts/attachments.ts'
import { MEMOBOX } from '../../../core/pads/memo-box.ts'
import { type FxCarried, fxPoseStyle, liftedStyle, padFxFrame } from '../../../core/pads/motion-style.ts'
import { liftedPose, REST_POSE } from '../../../core/pads/motion.ts'
import type { PadPageItem } from '../../../core/pads/page-items.ts'
import { padMetrics } from '../../../core/pads/paper-layout.ts'
import { MEMOBOX_TEXT, paperPadText } from '../../../core/pads/paper-texts.ts'
import { padA11yLabel } from '../../../core/pads/text-region.ts'
import { padTilt } from '../../../core/pads/tilt.ts'
import { usePlannerStore } from '../../../store/planner-store.ts'
import { prefersReducedMotion } from '../../../ui/input/motion.ts'
import { isTouchForm } from '../../../ui/state/device.ts'
import { padEditKey } from '../../../store/edit-keys.ts'
import { useIsEditing } from '../../../ui/state/editing.ts'
import { PadMarkerInk, PadPenInk } from '../../ink/pad-ink.tsx'
import { useHand } from '../../text/use-hand-font.ts'
import { PadArt, usePrintedShadow } from '../art/pad-art.tsx'
import { PeelCorner } from '../motion/marks.tsx'
import { usePadFx } from '../motion/play.ts'
import { padTextBoxStyle, shownPadText } from '../text-box.ts'
import { PadTextEditor } from '../text-editor.tsx'
import { dayOfItem, type ItemProps, placeStyle, SELECT_MARK, useItemState } from './item-state.ts'
import { MemoBoxArt } from './memo-box-art.tsx'

const memoBoxShadow = [MEMOBOX.rest.shadow]

export const PaperPadItem = memo(function PaperPadItem(props: ItemProps<PadPageItem>) {
  const { item, page, drag, live } = props
  const { id, read, w, k, box } = item
  const { look, sz, text, al, tsz } = read
  const { target, held, picked } = useItemState(props)
  const writing = useIsEditing(padEditKey(item.ns, id)) && live
  const hasInk = usePlannerStore(({ data }) => live && pageHasInk(data, `p:${id}`))
  const hand = useHand()

  const fold = read.fold && !writing && !box
  const h = writing && !box ? w : item.h
  const ownTilt = useMemo(() => padTilt(id), [id])
  const shaped = padIsShaped(look)
  const shape = { s: w, h, tilt: writing || box ? 0 : ownTilt, shaped, shadow: box && memoBoxShadow }
  const frame = (carried: FxCarried) => padFxFrame({ ...shape, ...carried })
  const lifted = held?.lifted ? held : null
  const reduced = lifted !== null && prefersReducedMotion()
  const element = useRef<HTMLDivElement>(null)
  const busy = usePadFx(element, { id, live, lifted: lifted !== null && 'peel', spot: item, layer: drag.frame, frame })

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
      role={live ? 'group' : undefined}
      aria-label={live ? [name, hasInk && paperPadText('hasInk')].filter(Boolean).join(', ') : undefined}
      onPointerDown={live ? (event) => drag.press(event, target, 'body') : undefined}
      onContextMenu={live ? (event) => drag.askMenu(event, target) : undefined}
      style={{
        ...placeStyle(held ?? item, held),
        ...(lifted ? liftedStyle(frame({ u: lifted.frame.u }), reduced, lifted.lean) : resting),
        width: w,
        height: h,
        transformOrigin: '50% 0',
        pointerEvents: live ? 'auto' : 'none',
        touchAction: picked || lifted ? 'none' : undefined,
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
      <PadMarkerInk padId={id} w={w} h={h} />
      {!writing && text && (
        <div style={padTextBoxStyle(look, sz, k, { face: box, tsz, al, fold, fit: read.fit && text, hand })}>
          {shownPadText(text, fold)}
        </div>
      )}
      {(writing || (picked && !isTouchForm())) && (
        <PadTextEditor pad={target} read={read} k={k} face={box} waiting={!writing} />
      )}
      <PadPenInk padId={id} w={w} h={h} live={live} />
      {live && (
        <div
          data-pad-glue={box ? undefined : ''}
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
