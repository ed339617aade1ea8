// Where a bubble of the touch tour lies: beside the spotlight where there is room, else docked at the far edge.
import { clamp } from '../../base/numbers.ts'
import { type Rect, rectBottom, rectCentre, rectMidX, rectMidY, rectRight, unionOfRects } from '../../base/rect.ts'
import { type BubblePlace, grownRect, overlapOf } from '../shapes.ts'

const MARGIN = 12
const GAP = 14
const ARROW_INSET = 24

export interface GuideBubbleInput {
  /** The screen less its insets and the keyboard. */
  readonly usable: Rect
  readonly holes: readonly Rect[]
  readonly tablet: boolean
  readonly typing: boolean
  /** A bubble at the top stays below this. */
  readonly headerBottom: number
  readonly largeText: boolean
  heightAt(width: number): number
}

/** What is docked may be lower than its words, which then scroll. */
export type GuideBubblePlace = BubblePlace & { readonly docked?: true }

export function placeGuideBubble({
  usable,
  holes,
  tablet,
  typing,
  headerBottom,
  largeText,
  heightAt,
}: GuideBubbleInput): GuideBubblePlace {
  const free = grownRect(usable, -MARGIN)
  const [right, bottom] = [rectRight(free), rectBottom(free)]
  const width = clamp(free.width, 200, tablet ? 360 : 340)
  const height = heightAt(width)
  const leftFor = (middle: number) => clamp(middle - width / 2, free.x, right - width)
  const topFor = (middle: number) => clamp(middle - height / 2, free.y, bottom - height)
  const dock = (wide: number, most: number) =>
    ({
      x: rectMidX(free) - wide / 2,
      width: wide,
      height: Math.min(heightAt(wide), most),
      arrow: null,
      docked: true,
    }) as const

  if (!holes.length) {
    if (height > free.height) return { ...dock(clamp(free.width, 200, 560), free.height), y: free.y }
    return { x: leftFor(rectMidX(free)), y: topFor(rectMidY(free)), width, height, arrow: null }
  }
  if (typing) {
    const y = Math.max(free.y, headerBottom + 6)
    return { ...dock(clamp(free.width, 200, 560), Math.max(80, bottom - y - 60)), y }
  }

  const all = unionOfRects(holes)
  const aim = rectCentre(holes[0]!)
  if (!largeText && height <= 0.45 * usable.height) {
    const x = leftFor(aim.x)
    const pos = clamp(aim.x - x, ARROW_INSET, width - ARROW_INSET)
    const [under, over] = [rectBottom(all) + GAP, all.y - GAP - height]
    if (under + height <= bottom) return { x, y: under, width, height, arrow: { edge: 'top', pos } }
    if (over >= free.y) return { x, y: over, width, height, arrow: { edge: 'bottom', pos } }
  }
  if (!largeText && height <= free.height) {
    const y = topFor(aim.y)
    const pos = clamp(aim.y - y, ARROW_INSET, height - ARROW_INSET) - height / 2
    const [after, before] = [rectRight(all) + GAP, all.x - GAP - width]
    if (after + width <= right) return { x: after, y, width, height, arrow: { edge: 'leading', pos } }
    if (before >= free.x) return { x: before, y, width, height, arrow: { edge: 'trailing', pos } }
  }

  const lying = usable.width > 1.4 * usable.height
  const docked = dock(
    Math.min(free.width, 560, lying ? Math.max(width, 0.46 * free.width) : Infinity),
    0.6 * free.height,
  )
  const y = rectMidY(all) < rectMidY(usable) ? bottom - docked.height : free.y
  return { ...docked, y, ...(lying && { x: right - docked.width }) }
}

/** Those that overlap become one: filled by the even-odd rule, what two holes share would be closed again. */
export function mergeHoles(rects: readonly Rect[]): Rect[] {
  let kept: Rect[] = []
  for (let rect of rects) {
    for (let met; (met = kept.find((other) => overlapOf(other, rect)));) {
      kept = kept.toSpliced(kept.indexOf(met), 1)
      rect = unionOfRects([rect, met])
    }
    kept.push(rect)
  }
  return kept
}
