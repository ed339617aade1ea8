// A memo pad that does not lie on paper: beside the book, in a list, in the picture of a widget.
import { type ComponentProps, type ReactNode, useMemo } from 'react'
import { isKnownPadLook } from '../../../core/art/look-facts.ts'
import { padIsShaped, padTextArea } from '../../../core/art/pad-art.ts'
import type { StaticInkGroup } from '../../../core/ink/on-pad.ts'
import { padStyleFor } from '../../../core/pads/desk/pad-style.ts'
import { PAD_SIDE, type PadSize } from '../../../core/pads/geometry.ts'
import type { TextSize } from '../../../core/pads/text-region.ts'
import { padText } from '../../../core/pads/texts.ts'
import { padTilt } from '../../../core/pads/tilt.ts'
import { StaticInkCanvas } from '../../ink/static-canvas.tsx'
import { PadArt } from '../art/pad-art.tsx'
import { RestingWords } from '../resting-words.tsx'
import './pad-item.css'
import { useHand } from '../../text/use-hand-font.ts'

/**
 * Whatever is not named here goes to the outer div, so callers can add handlers and data
 * attributes.
 */
export interface PadItemProps extends Omit<ComponentProps<'div'>, 'children'> {
  readonly id: string
  readonly sz: PadSize
  readonly look: string | null
  readonly text: string
  /** Pixels. */
  readonly side: number
  /**
   * Folded, the pad keeps its width and takes the shorter height that padTextArea gives for its
   * look.
   */
  readonly fold?: boolean
  readonly al?: string
  readonly tsz?: TextSize
  readonly ink?: readonly StaticInkGroup[] | undefined
  /** Its day, in short. */
  readonly tag?: string | null
  readonly pinned?: boolean
  /**
   * Decides alone whether the pin button is drawn; `pinned` only changes its badge and label.
   */
  readonly pinShown?: boolean
  /**
   * The button stops pointerdown from bubbling, so pressing the pin does not reach a pointerdown
   * handler on the pad itself.
   */
  readonly onPin?: () => void
  readonly selected?: boolean
  readonly lifted?: boolean
  readonly writing?: boolean
  /** Stands in place of the text. */
  readonly field?: ReactNode
  readonly extra?: ReactNode
}

export function PadItem(props: PadItemProps) {
  const { id, sz, look, text, side, fold, al, tsz, ink, tag, pinned = false, pinShown, onPin, ...others } = props
  // Each prop of the pad's own is taken out before the rest is spread on the div, or React would
  // pass it on as an attribute. `style` is taken out too and merged last, so a caller's values win
  // over the computed size and tilt.
  const { selected, lifted, writing, field, extra, className, style, ...outer } = others
  // Two scales are in use: `k` is relative to the side of this pad size and serves the art and the
  // text area, while `scale` is relative to the side in the style metrics and serves font, line
  // height and glue strip. They are not interchangeable.
  const k = side / PAD_SIDE[sz]
  const hand = useHand()
  const metrics = padStyleFor(sz, look)
  const scale = side / metrics.s
  const area = padTextArea(look, sz, k)
  // The tilt comes from the id alone, so a pad leans the same way wherever it is drawn. It is left
  // out while the pad is written on or lifted.
  const tilt = useMemo(() => padTilt(id), [id])
  const states = { selected, lifted, writing, unknown: !isKnownPadLook(look), shaped: padIsShaped(look) }
  // The keys of `states` become the class names, so renaming one also changes which style rules
  // apply.
  const classes = Object.entries(states).flatMap(([name, on]) => (on ? name : []))
  // The pin grows with the pad but never shrinks below its base size: at a scale of 0.5 it stays
  // at metrics.pin, at 2 it is twice that.
  const pin = Math.max(1, scale) * metrics.pin
  const height = fold ? area.folded : side
  // Called twice, because the marker layer has to lie under the words and the pen layer over them.
  // Ink is measured in thousandths of the side: on a pad of 200 pixels one unit is 0.2 pixels.
  const inkOf = (layer: 'marker' | 'pen') =>
    ink && <StaticInkCanvas groups={ink} layer={layer} w={side} h={height} unit={side / 1000} />
  return (
    <div
      {...outer}
      className={['tp-pad', ...classes, className].filter(Boolean).join(' ')}
      style={{
        width: side,
        height,
        fontSize: metrics.font * scale,
        lineHeight: `${metrics.line * scale}px`,
        rotate: writing || lifted ? undefined : `${tilt}deg`,
        ...style,
      }}
    >
      <PadArt look={look} sz={sz} k={k} fold={fold} />
      {inkOf('marker')}
      <div
        className={area.box ? 'tp-glue boxed' : 'tp-glue'}
        style={area.box ? { left: area.x, width: area.w, height: area.top } : { height: metrics.glue * scale }}
      >
        {tag && (
          <span className="tp-tag" style={{ fontSize: Math.max(8, 10 * scale) }}>
            {tag}
          </span>
        )}
        {pinShown && (
          <button
            type="button"
            className="tp-pin"
            data-pad-pin=""
            aria-label={pinned ? padText('pin.a11y.pinned') : padText('pin.a11y.day', { md: tag ?? '' })}
            style={{ width: pin, height: pin, top: area.box ? Math.max(0, area.top - pin) : 0 }}
            onPointerDown={(event) => event.stopPropagation()}
            onClick={onPin}
          >
            <PinBadge pinned={pinned} size={Math.max(12, 16 * scale)} />
          </button>
        )}
      </div>
      <div className="tp-body">
        {field ?? <RestingWords className="tp-text" pad={{ look, sz, text, al, tsz }} k={k} fold={fold} hand={hand} />}
      </div>
      {inkOf('pen')}
      {extra}
    </div>
  )
}

/**
 * Hidden from screen readers, since the button around it carries the label.
 */
export function PinBadge({ pinned, size }: { pinned: boolean; size: number }) {
  return (
    <svg width={size} height={size} viewBox="0 0 24 24" aria-hidden>
      {pinned ? (
        <>
          <path d="M12 14V21" stroke="#6F6A72" strokeWidth={1.6} strokeLinecap="round" />
          <circle cx={12} cy={9} r={5} fill="#C2554F" />
          <circle cx={10.4} cy={7.4} r={1.4} fill="#F4C9C4" />
        </>
      ) : (
        <circle cx={12} cy={9} r={4.6} fill="none" stroke="currentColor" strokeWidth={1.4} />
      )}
    </svg>
  )
}
