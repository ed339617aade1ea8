// One pad or sticker on a cover: lying still, or in the hands of the live layer.
import { type CSSProperties, type HTMLAttributes, type ReactNode, type Ref, use, useMemo } from 'react'
import { padIsShaped, padTextArea } from '../../../core/art/pad-art.ts'
import type { Point } from '../../../core/base/rect.ts'
import type { CoverDecoration } from '../../../core/cover/design.ts'
import { type CoverFaceKind, coverSpot } from '../../../core/cover/places.ts'
import { PAD_SIDE, stickerSide } from '../../../core/pads/geometry.ts'
import { padTilt } from '../../../core/pads/tilt.ts'
import { StaticInkCanvas } from '../../ink/static-canvas.tsx'
import { useHand } from '../../text/use-hand-font.ts'
import { PadArt, usePrintedShadow } from '../art/pad-art.tsx'
import { StickerArt } from '../art/sticker-art.tsx'
import { RestingWords } from '../resting-words.tsx'
import { CoverZOrderContext } from './z-order.ts'

/** The room that the item takes when its point is at `spot`. */
export function coverBoxOf(item: CoverDecoration, { x, y }: Point, fold = item.fold) {
  // A pad's point is its top left corner. Folding changes a pad's height alone, never its width.
  if (item.kind === 'pad') {
    const side = PAD_SIDE[item.sz]
    return { x, y, width: side, height: fold ? padTextArea(item.look, item.sz).folded : side }
  }
  // A sticker's point is its middle, so the box starts half a side before it: with a side of 180
  // and the middle at x 300, the left edge is at 210. `fold` has no say here.
  const side = stickerSide(item.s, 'daily', 100)
  return { x: x - side / 2, y: y - side / 2, width: side, height: side }
}

interface CoverItemFaceProps extends HTMLAttributes<HTMLDivElement> {
  readonly item: CoverDecoration
  /**
   * In units of the face: the corner of a pad, the middle of a sticker, as `coverBoxOf` reads it.
   */
  readonly spot: Point
  /** Six upper-case digits. */
  readonly accent: string
  /** Stands in place of a pad's words, and unfolds it. */
  readonly field?: ReactNode
  /** A pad's marker strokes. */
  readonly underWords?: ReactNode
  readonly ref?: Ref<HTMLDivElement>
}

/**
 * Draws the item for the still cover and for the live one. A sticker takes none of `field`,
 * `underWords` and `children`; they are dropped without a word, so callers may pass them for both
 * kinds. The caller's style is spread after the computed place and can override it, which is how a
 * held item gets a higher `zIndex`.
 */
export function CoverItemFace(props: CoverItemFaceProps) {
  const { item, spot, accent, field, underWords, style: given, children, ...rest } = props
  const [style, shadow] = usePrintedShadow(given)
  const { look, sz } = item
  const hand = useHand()
  // Undefined without a map, or when the map lacks this id; the order in the document then decides
  // what lies on top.
  const zIndex = use(CoverZOrderContext)?.get(item.id)
  // The box and the art have to agree on the fold, so it is worked out once, and a field always
  // unfolds the pad.
  const fold = item.fold && !field
  const { x: left, y: top, width, height } = coverBoxOf(item, spot, fold)
  const place: CSSProperties = { position: 'absolute', left, top, width, height, zIndex }
  if (item.kind === 'deco')
    return (
      <div {...rest} data-cover-deco={item.id} style={{ ...place, display: 'grid', placeContent: 'center', ...style }}>
        <StickerArt k={item.k} s={item.s} r={item.r} scale={1} accent={accent} />
      </div>
    )
  // What comes later is painted over what comes before: shadow, paper, marker strokes, words, and
  // last the children, which hold the pen strokes. The turning point is the middle of the top
  // edge.
  return (
    <div {...rest} data-cover-pad={item.id} style={{ ...place, transformOrigin: '50% 0', ...style }}>
      {shadow && <PadArt look={look} sz={sz} k={1} fold={fold} style={shadow} />}
      <PadArt look={look} sz={sz} k={1} fold={fold} />
      {underWords}
      {field ?? <RestingWords pad={item} k={1} fold={fold} hand={hand} />}
      {children}
    </div>
  )
}

export interface CoverStillItemsProps {
  readonly items: readonly CoverDecoration[]
  readonly kind: CoverFaceKind
  /** The cover's colour, with or without "#". */
  readonly accent: string
}

/**
 * Goes into `box-shadow` and into `drop-shadow()` alike, so it must not get a spread or `inset`,
 * which the filter does not accept.
 */
const STILL_SHADOW = '0 2px 4px rgba(40, 36, 30, 0.12)'

/** For every cover that is only looked at. In the units of the face, inside it. */
export function CoverStillItems({ items, kind, accent }: CoverStillItemsProps) {
  // Matched to the items by index below, so both have to come from the same array.
  const styles = useMemo(() => items.map(stillStyleOf), [items])
  if (items.length === 0) return null
  return (
    <div data-cover-still={items.length} aria-hidden style={{ position: 'absolute', inset: 0, pointerEvents: 'none' }}>
      {items.map((item, at) => (
        <CoverItemFace
          key={item.id}
          item={item}
          spot={coverSpot(item, kind)}
          accent={artAccent(accent)}
          style={styles[at]}
          underWords={<StillInk item={item} layer="marker" />}
        >
          <StillInk item={item} layer="pen" />
        </CoverItemFace>
      ))}
    </div>
  )
}

function StillInk({ item, layer }: { readonly item: CoverDecoration; readonly layer: 'marker' | 'pen' }) {
  // Just the size is used, so the point does not matter. Ink is measured in thousandths of the
  // pad's width: a side of 600 gives a unit of 0.6. The height shrinks with a fold, the unit does
  // not.
  const { width, height } = coverBoxOf(item, item)
  return item.ink && <StaticInkCanvas groups={item.ink} layer={layer} w={width} h={height} unit={width / 1000} />
}

/**
 * Turns "#a1b2c3" into "A1B2C3", the form that `CoverItemFace` asks for. It checks nothing and
 * does not lengthen short colours.
 */
export const artAccent = (colour: string) => colour.replace('#', '').toUpperCase()

/**
 * A shaped look needs the filter, which follows the drawn outline; a box shadow would show the
 * rectangle around it. The tilt comes from the id, so a pad keeps it wherever it lies.
 */
export function stillStyleOf({ kind, id, look }: CoverDecoration): CSSProperties {
  if (kind === 'deco') return {}
  const shadow = padIsShaped(look) ? { filter: `drop-shadow(${STILL_SHADOW})` } : { boxShadow: STILL_SHADOW }
  return { transform: `rotate(${padTilt(id)}deg)`, ...shadow }
}
