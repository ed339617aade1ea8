// A sticker on the paper, and the handles that scale and turn it.
import { type CSSProperties, memo, type PointerEvent, useRef } from 'react'
import { stickerA11yLabel } from '../../../core/art/look-facts.ts'
import { FONT_STACKS } from '../../../core/lettering/fonts.ts'
import { PAGE_SIZE, STICKER_SIDE, stickerSide } from '../../../core/pads/geometry.ts'
import { decoFxFrame, type FxCarried, liftedStyle, STICKER_REST_DROP_SHADOW } from '../../../core/pads/motion-style.ts'
import type { DecoPageItem } from '../../../core/pads/page-items.ts'
import { padText } from '../../../core/pads/texts.ts'
import { prefersReducedMotion } from '../../../ui/input/motion.ts'
import { isTouchForm } from '../../../ui/state/device.ts'
import { usePageScale } from '../../frame/page-context.ts'
import { StickerArtInner } from '../art/sticker-art.tsx'
import { REFUSAL_RED } from '../motion/marks.tsx'
import type { PaperItemRef } from '../selection.ts'
import { usePadFx } from '../motion/play.ts'
import { useLastingRefusal } from '../motion/use-lasting.ts'
import { type ItemProps, placeStyle, SELECT_MARK } from './item-state.ts'
import { usePaperView } from '../../frame/page-context.ts'

const { colour, width: line, gap, handle } = SELECT_MARK
const STEM = 36
/**
 * In pixels of the screen, unlike the two sizes above, which are units of the page. The handles
 * divide it by the page scale: at a scale of 0.5 a finger needs 88 units.
 */
const FINGER_PX = 44

interface StickerItemProps extends ItemProps<DecoPageItem> {
  /** The colour of its day. */
  readonly accent: string
  readonly hint: string | null
}

/**
 * Draws the stored place, size and angle, each overruled by what is held while a drag goes on, so
 * nothing has to be written to the data before the end of it. The press on the art and those on
 * the two handles all go to the same drag object and differ in their mode.
 */
export const PaperStickerItem = memo(function PaperStickerItem(props: StickerItemProps) {
  const { item, page, bookId, drag, live, held, picked, accent, hint } = props
  const { id, read } = item
  const target: PaperItemRef = { kind: 'deco', bookId, ns: item.ns, id }

  // A scale of its own comes with the hold only when there is one; otherwise the side worked out
  // for the item stands.
  const side = held?.s ? stickerSide(held.s, page.kind, read.pr) : item.side
  // A held angle of 0 is a real angle, so it must not fall back to the stored one.
  const angle = held?.r ?? read.r
  const spot = { x: item.cx, y: item.cy }
  // This is the centre, from which the box takes off half a side: a sticker 200 wide at x 300
  // starts at 200.
  const { x, y } = held ?? spot
  // Something can be held without being lifted. The carried look, the refusal and the hiding of
  // the handles depend on the lift.
  const lifted = held?.lifted ? held : null
  // What is carried is spread last, so it can overrule the side and the grab given here.
  const frame = (carried: FxCarried) => decoFxFrame({ side, grab: lifted?.grab, ...carried })
  const body = useRef<SVGSVGElement>(null)
  // The effects get the stored spot, not the held one. While they are busy the handles stay away.
  const busy = usePadFx(body, { id, live, lifted: lifted !== null && 'peel', spot, layer: drag.frame, frame })
  // Under a filter it would be printed as a picture.
  const printing = usePaperView().mode === 'print'

  return (
    <div
      data-paper-pad={id}
      data-held={held ? '' : undefined}
      data-fx-lifted={lifted ? '' : undefined}
      data-fx-busy={busy ? '' : undefined}
      role={live ? 'img' : undefined}
      aria-label={live ? stickerA11yLabel(read.k) : undefined}
      onContextMenu={live ? (event) => drag.askMenu(event, target) : undefined}
      style={{
        ...placeStyle({ x: x - side / 2, y: y - side / 2 }, held),
        width: side,
        height: side,
        ...((picked || lifted) && { touchAction: 'none' }),
      }}
    >
      <svg
        ref={body}
        viewBox={`${-side / 2} ${-side / 2} ${side} ${side}`}
        width={side}
        height={side}
        style={{
          display: 'block',
          overflow: 'visible',
          ...(lifted
            ? liftedStyle(frame({ u: lifted.frame.u }), prefersReducedMotion(), lifted.lean)
            : !printing && { filter: STICKER_REST_DROP_SHADOW }),
        }}
      >
        <StickerArtInner
          k={read.k}
          scale={side / STICKER_SIDE}
          r={angle}
          accent={accent}
          {...(live && {
            // The press is taken by the art and not by the square box around it, which asks for no
            // pointer itself.
            onPointerDown: (event) => drag.press(event, target, 'body'),
            style: {
              pointerEvents: 'auto',
              cursor: lifted ? (lifted.refuse ? 'not-allowed' : 'grabbing') : 'default',
            },
          })}
        />
        {lifted?.refuse && <RefusalFrame side={side + 6} />}
      </svg>
      {picked && !lifted && !busy && (
        <Handles
          turn={angle ? `rotate(${angle}deg)` : undefined}
          onPress={(event, mode) => drag.press(event, target, mode)}
        />
      )}
      {(lifted ? lifted.refuse : hint) && (
        <Says text={lifted ? null : hint} style={statusStyle({ x, y }, side, PAGE_SIZE[page.kind])} />
      )}
    </div>
  )
})

const fill: CSSProperties = { position: 'absolute', inset: 0 }

/**
 * The drawing has its origin in the middle of the sticker, so half the side to the left and up
 * centres the frame. For a sticker of 100 it is called with 106 and runs from -53 to 53, outside
 * the view box, and is seen because the drawing lets its overflow show.
 */
const RefusalFrame = ({ side }: { side: number }) => (
  <rect
    data-fx-refuse=""
    x={-side / 2}
    y={-side / 2}
    width={side}
    height={side}
    rx={6}
    fill="none"
    stroke={REFUSAL_RED}
    strokeWidth={4}
  />
)

/** The hint, or, once it has lasted, why the sticker cannot stick here. */
function Says({ text, style }: { text: string | null; style: CSSProperties }) {
  // A null text means that the sticker is refused. Until that has lasted, the hook gives nothing
  // to say and no box is drawn, so a short pass over a forbidden place does not flash a message.
  const refused = useLastingRefusal(text === null)
  const says = text ?? (refused && padText('stickerOnlyPaper'))
  return (
    says && (
      <div role="status" data-pad-mark="" style={style}>
        {says}
      </div>
    )
  )
}

function Handles({
  turn,
  onPress,
}: {
  /**
   * Left out at an angle of 0.
   */
  turn: string | undefined
  onPress: (event: PointerEvent, mode: 'scale' | 'turn') => void
}) {
  const u = usePageScale()
  // The room for a finger grows away from the sticker, which has to stay within reach.
  const reach = isTouchForm() ? Math.max(handle, FINGER_PX / u) : handle
  // The area that takes the press can be larger than the disc in it. The scale handle keeps its
  // disc at the upper left and grows to the lower right; the turn handle keeps its disc at the
  // bottom centre and grows upwards.
  const area: CSSProperties = {
    position: 'absolute',
    width: reach,
    height: reach,
    display: 'flex',
    pointerEvents: 'auto',
  }
  const disc = (
    <div
      style={{
        boxSizing: 'border-box',
        width: handle,
        height: handle,
        border: `${line}px solid ${colour}`,
        borderRadius: '50%',
        background: '#fff',
      }}
    />
  )
  // Puts the centre of the disc on the middle of the dashed line. With a handle of 24 and a line
  // of 2 the disc starts 13 before the edge and its centre is 1 before it.
  const corner = `calc(100% - ${(handle + line) / 2}px)`
  // The frame stands out by the same gap on all sides, so it turns about the centre of the sticker
  // and the handles go round with it.
  return (
    <div data-pad-mark="" style={{ ...fill, inset: -gap, transform: turn, zIndex: 3 }}>
      <div style={{ ...fill, border: `${line}px dashed ${colour}`, borderRadius: 6 }} />
      <div
        style={{
          position: 'absolute',
          left: 'calc(50% - 1.5px)',
          bottom: '100%',
          width: 3,
          height: STEM,
          background: colour,
        }}
      />
      <div
        data-pad-handle="scale"
        onPointerDown={(event) => onPress(event, 'scale')}
        style={{ ...area, left: corner, top: corner, cursor: 'nwse-resize' }}
      >
        {disc}
      </div>
      <div
        data-pad-handle="turn"
        onPointerDown={(event) => onPress(event, 'turn')}
        style={{
          ...area,
          left: `calc(50% - ${reach / 2}px)`,
          bottom: `calc(100% + ${STEM}px)`,
          alignItems: 'end',
          justifyContent: 'center',
          cursor: 'grab',
        }}
      >
        {disc}
      </div>
    </div>
  )
}

/** Below the sticker, and on the page even when the sticker has left it. */
function statusStyle(
  centre: { x: number; y: number },
  side: number,
  page: { width: number; height: number },
): CSSProperties {
  // Gives a shift that keeps the box 12 units inside the page, where 100% is the length of the box
  // itself. At 50 on a page of 1000, a box of 300 wants -150 but gets 12 - 50 = -38, so it starts
  // at 12. When the box is too long for the page, the lower limit wins and its beginning stays in
  // view.
  const within = (wanted: string, at: number, length: number) =>
    `clamp(${12 - at}px, ${wanted}, ${length - 12 - at}px - 100%)`
  // The same height as the top given below, but measured from the page instead of from the
  // sticker's box, because the limits are those of the page.
  const below = centre.y + side / 2 + gap + 24
  return {
    position: 'absolute',
    left: side / 2,
    top: side + gap + 24,
    translate: `${within('-50%', centre.x, page.width)} ${within('0px', below, page.height)}`,
    zIndex: 21,
    padding: '10px 18px',
    borderRadius: 14,
    background: 'rgba(43, 43, 47, 0.88)',
    color: '#fff',
    font: `500 28px/1.2 ${FONT_STACKS.ui}`,
    whiteSpace: 'nowrap',
  }
}
