// A pad on the desktop, at rest or in the hand.
import { memo, type RefObject, useLayoutEffect, useMemo, useRef } from 'react'
import { padLookColors, padLookName } from '../../core/art/look-facts.ts'
import type { DrawnPad, SideTab, WrittenFromPaper } from '../../core/pads/desk/records.ts'
import { dropShadowOf, type FxCarried, liftedStyle, padFxFrame } from '../../core/pads/motion-style.ts'
import { liftedPose } from '../../core/pads/motion.ts'
import { dayOfPlace } from '../../core/pads/paper-page.ts'
import { sideText } from '../../core/pads/side-texts.ts'
import { MEMO_TIMING } from '../../core/pads/spacing.ts'
import { padTilt } from '../../core/pads/tilt.ts'
import { monthDaySlash } from '../../core/texts/dates.ts'
import { PadItem } from '../../paper/pads/desk/pad-item.tsx'
import { PeelCorner } from '../../paper/pads/motion/marks.tsx'
import { playPadFx } from '../../paper/pads/motion/play.ts'
import { useHandFontId } from '../../paper/text/use-hand-font.ts'
import { KitIcon } from '../../ui/icons/icon.tsx'
import { prefersReducedMotion } from '../../ui/input/motion.ts'
import { typesAhead } from '../../ui/input/type-ahead.ts'
import { useLatest } from '../../ui/overlays/floating.tsx'
import type { SideController } from './controller.ts'
import { drawnOutlines, padOutline } from './outline.ts'
import { DeskPadField, WordsFromPaper } from './pad-field.tsx'
import type { Cue } from './scene.ts'

/**
 * The same shadow makes the resting filter below and goes into the motion frames, so a pad that
 * comes to rest after a motion keeps the shadow it moved with.
 */
const DESK_PAD_REST_SHADOW = [{ y: 1.6, blur: 7.2, a: 0.18 }]
const restFilter = dropShadowOf(DESK_PAD_REST_SHADOW)

/** The face inside tilts itself. */
const deskPadMotion = ({ s, h }: DrawnPad, carried: FxCarried = {}) =>
  padFxFrame({ s, h, tilt: 0, shaped: true, shadow: DESK_PAD_REST_SHADOW, ...carried })

/**
 * Only pad, side, z and reduced must be given. Whatever else is left out means a plain pad at
 * rest, with no mark, field or motion.
 */
interface DeskPadCardProps {
  readonly pad: DrawnPad
  readonly side: SideController
  readonly z: number
  readonly reduced: boolean
  /**
   * Compared by identity: another object plays its motion, while the same object passed again
   * leaves the pad alone.
   */
  readonly cue?: Cue | undefined
  /**
   * The field with the keyboard is in this card. It goes before fromPaper when both are set.
   */
  readonly writing?: boolean
  readonly fromPaper?: WrittenFromPaper | null
  readonly picked?: boolean
  readonly lifted?: boolean
  readonly lean?: number
  readonly refused?: boolean
  /**
   * Goes before the cue: the pad slides to the x of this tab and plays nothing else.
   */
  readonly tuckInto?: SideTab | null
}

/**
 * Memo compares the props one by one by identity, so a card is skipped only while its pad, cue and
 * other objects are the same ones as before. The scene hands on the old pad object when nothing in
 * it changed; a fresh but equal copy would draw the card again.
 */
export const DeskPadCard = memo(function DeskPadCard(props: DeskPadCardProps) {
  const { pad, side, z, fromPaper, picked = false, lifted = false, lean = 0, refused = false, tuckInto } = props
  const hasField = props.writing ?? false
  // Words that come from the planner window open the pad just as a field here does, so both count
  // as writing for fold, height, tilt and focus.
  const writing = hasField || !!fromPaper
  const { id, x, y, s, sz, look, text, al, tsz, ink, tag } = pad
  const { cut } = side
  const reduced = props.reduced || prefersReducedMotion()
  // A pad that is written is unfolded and as high as it is wide: with s 240 and a folded h of 60
  // it becomes 240 high, and goes back to 60 afterwards.
  const [fold, h] = writing ? [false, s] : [pad.fold, pad.h]
  // A refusal wins over being picked. The picked mark gives way while the pad is written or
  // lifted, but the refused one stays.
  const marked = refused ? 'refused' : picked && !writing && !lifted ? 'picked' : undefined
  // Depends on the id alone, so moving or editing the pad does not change its tilt.
  const ownTilt = useMemo(() => padTilt(id), [id])
  // Needed only in a cut window. The outline must match the face that is drawn, which is straight
  // while the pad is written or lifted, and a mark needs the wider edge of 2.5.
  const outline = cut
    ? padOutline({ look, sz, s, fold, tilt: writing || lifted ? 0 : ownTilt, edge: marked ? 2.5 : 1 })
    : null
  const element = useRef<HTMLDivElement>(null)
  useHandFontId()
  useCue(element, { ...props, reduced })
  // Runs before the browser paints, so the outline is on record for this element by the time the
  // pad is seen in its new shape.
  useLayoutEffect(() => void (outline && drawnOutlines.set(element.current!, outline)), [outline])
  // Writing is a dependency too: a pad that is still picked when its field goes away takes the
  // keyboard back. The negative tabIndex below lets the element be focused from here without
  // making it a tab stop.
  useLayoutEffect(() => {
    // What is typed while the keys are on their way to another window is no command here.
    if (picked && !writing && !typesAhead()) element.current!.focus({ preventScroll: true })
  }, [picked, writing])

  // A cut window gets neither filter nor pose from here; elsewhere the lifted pose replaces the
  // resting shadow.
  const pose = cut ? null : lifted ? liftedStyle(deskPadMotion(pad), reduced, lean) : { filter: restFilter }
  return (
    <div
      ref={element}
      className="ds-pad"
      role="group"
      tabIndex={-1}
      aria-label={spokenName(pad)}
      data-desk-pad={id}
      data-marked={marked}
      data-cut={cut && !pad.held ? (tuckInto?.x ?? '') : undefined}
      style={{ left: x, top: y, width: s, height: h, zIndex: z, ...pose, ...(pad.held && { opacity: 0 }) }}
      onPointerDown={(event) => side.pressPad(event, pad)}
      onContextMenu={(event) => side.askMenu(event, id)}
      // The keyboard stays in the field when the press falls beside it.
      onMouseDown={(event) => event.target instanceof HTMLTextAreaElement || event.preventDefault()}
    >
      {outline && (
        <svg className="ds-edge" aria-hidden style={{ color: padLookColors(look).glue }}>
          <path d={outline.path} />
        </svg>
      )}
      <PadItem
        {...{ id, sz, look, text, fold, al, tsz, ink, tag, writing, lifted }}
        side={s}
        selected={!cut && marked !== undefined}
        field={
          hasField ? (
            <DeskPadField pad={pad} writer={side.writer} />
          ) : fromPaper ? (
            <WordsFromPaper pad={pad} written={fromPaper} />
          ) : undefined
        }
        extra={
          <>
            {pad.at === 'pin' && (
              <span className="ds-pin">
                <KitIcon name="pinFill" size={14} />
              </span>
            )}
            {lifted && !fold && <PeelCorner side={s} curl={liftedPose('pad', reduced).curl} look={look} />}
          </>
        }
      />
    </div>
  )
})

function spokenName({ at, look, tag, text }: DrawnPad): string {
  // An empty text counts as 0 lines, 'a\nb' as 2, and a closing line break adds one more.
  const [color, lines, day] = [padLookName(look), text ? text.split('\n').length : 0, dayOfPlace(at)]
  return day
    ? sideText('a11y.bottom', { color, lines, date: tag ?? monthDaySlash(day) })
    : sideText('a11y.top', { color, lines })
}

/** A cut pad only travels: its outline could not follow a turn or a fade. */
function useCue(element: RefObject<HTMLElement | null>, props: DeskPadCardProps): void {
  const { cue, tuckInto } = props
  // The effect reads pad, side and reduced from here and does not depend on them, so a pad that is
  // merely drawn again does not restart its motion.
  const latest = useLatest(props)
  useLayoutEffect(() => {
    const { pad, side, reduced } = latest.current
    const card = element.current!
    const play = (): { cancel(): void } | undefined => {
      if (tuckInto) {
        // With the tab at x 300 and the pad at x 100 the margin grows to 200px. The forwards fill
        // keeps the pad there until the animation is cancelled.
        const end = { marginLeft: `${tuckInto.x - pad.x}px`, opacity: side.cut ? 1 : 0 }
        return card.animate(end, { duration: MEMO_TIMING.tuck, easing: 'ease-in', fill: 'forwards' })
      }
      if (!cue) return undefined
      const { move, from } = cue
      if (side.cut) {
        // Without a place to come from there is nothing to travel, and reduced motion leaves the
        // pad at its place at once.
        if (!from || reduced) return undefined
        // A from of x -50 and y 20 starts the pad 50px to the left and 20px below its place, and
        // both margins run to 0.
        const way = { marginLeft: [`${from.x}px`, '0px'], marginTop: [`${from.y}px`, '0px'] }
        return card.animate(way, {
          duration: move === 'stick' ? MEMO_TIMING.settle : MEMO_TIMING.snapBack,
          easing: 'ease-out',
        })
      }
      if (move !== 'fade') return playPadFx(card, move, deskPadMotion(pad, { from }))
      return card.animate({ opacity: [0, 1] }, reduced ? MEMO_TIMING.reduced : MEMO_TIMING.dayFade)
    }
    const playing = play()
    // Another cue, another tab or unmounting stops the running motion first, so two of them never
    // compete for one card.
    return () => playing?.cancel()
  }, [cue, tuckInto, element, latest])
}
