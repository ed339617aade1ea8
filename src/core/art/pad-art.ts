// A pad's look as a drawing, flat, folded or piled up, and the room that it leaves for writing.
// The paper's top left corner is (0, 0); `k` is the drawn units for each page unit.
import { padMetrics } from '../pads/paper-layout.ts'
import { BASE_PACK } from './base-pack.ts'
import { catalogPad } from './catalog-store.ts'
import { lookupPackItem } from './lookup.ts'
import { type ArtOp, missingFrame, packPath, packShapePaths, resolvePadColour, ruledStroke } from './ops.ts'
import type { PackItem } from './pack.ts'
import { patternOps } from './pad-patterns.ts'
import { linePath, type Path, rectPath, roundedRectCommands, scalePath } from './path.ts'

export interface PadDrawing {
  /** False for the dashed stand-in of a look that this device lacks. */
  readonly known: boolean
  readonly w: number
  readonly h: number
  /** How far the art reaches above the paper. */
  readonly rise: number
  readonly metrics: ReturnType<typeof padMetrics>
  readonly ops: readonly ArtOp[]
  readonly text?: Readonly<{ x: number; y: number; w: number; h: number }>
}

/**
 * What a caller asks for. `look` and `sz` are unknown because they go on unchecked: the lookup
 * answers null for what is no reference, and `padMetrics` reads the size.
 */
export interface PadAsk {
  readonly look: unknown
  readonly sz: unknown
  readonly k: number
  readonly fold?: boolean
  readonly accent?: string | null
}

/**
 * The drawing is built from the back: art marked "back", then the paper with its pattern and front
 * art, then the dashed frame if no item was found. Back art stays outside the paper's clips, so
 * ears can stand out above the edge.
 */
export function padArtwork({ look, sz, k, fold = false, accent = null }: PadAsk): PadDrawing {
  const item = lookupPackItem(look, 'pad')
  if (item?.market) return marketPadArtwork(item, sz, k, fold)
  const metrics = padMetrics(sz, k)
  const { w } = metrics
  const unit = w / BASE_PACK.pad.box
  // Kept in page units, because `patternOps` spaces its lines in page units and scales them by `k`
  // itself. Passing `h` there would scale twice.
  const height = fold ? padTextArea(look, sz, 1).folded : padMetrics(sz).w
  const h = height * k
  const colour = (token: unknown) => resolvePadColour(token, item, accent)
  const fill = (token: unknown, d: Path): ArtOp => ({ op: 'fill', color: colour(token), d })
  const art = (behind: boolean) =>
    (item?.paths ?? []).flatMap((path) =>
      (path.z === 'back') === behind ? packShapePaths(path, item, accent, unit) : [],
    )

  // The pattern comes first, so front art covers it. A folded pad keeps the pattern but loses the
  // front art.
  const onPaper = [...patternOps(item, sz, height, k), ...(fold ? [] : art(false))]
  const glue = fill('glue', rectPath(0, 0, w, metrics.glue))
  const shape = scaledShape(item, unit)
  const radius = cornerRadius(item, w, h)
  let paper: ArtOp[]
  if (shape) {
    // With an inner outline the rim's colour fills the whole shape and the paper is laid over it,
    // leaving a border. The line comes last and outside the clip, so its full width shows. No glue
    // strip is drawn for a shape.
    const { outline, inner } = shape
    paper = [
      ...(inner ? [fill(shape.rim, outline), fill('bg', inner)] : [fill('bg', outline)]),
      ...clipped(inner ?? outline, onPaper),
      { op: 'stroke', color: colour(shape.line), w: (shape.w ?? 6) * unit, cap: 'round', join: 'round', d: outline },
    ]
    // The outline is still that of the unfolded pad, so folding cuts it at `h`. This clip goes
    // around the one for the pattern, which is why clips have to nest.
    if (fold) paper = clipped(rectPath(0, 0, w, h), paper)
  } else if (radius > 0) {
    // The radius was worked out from the shown height, so a folded pad has four round corners of
    // its own. The clip keeps the straight glue strip inside them.
    const outline = roundedRectCommands(0, 0, w, h, radius)
    paper = [fill('bg', outline), ...clipped(outline, [glue, ...onPaper])]
  } else paper = [fill('bg', rectPath(0, 0, w, h)), glue, ...onPaper]

  const box = item?.textBox
  return {
    known: item !== null,
    w,
    h,
    rise: (item?.rise ?? 0) * unit,
    metrics,
    ops: [...art(true), ...paper, ...(item ? [] : [missingFrame(0, 0, w, h, k)])],
    ...(box && { text: { x: box[0] * unit, y: box[1] * unit, w: box[2] * unit, h: box[3] * unit } }),
  }
}

export function marketPadArtwork(item: PackItem, sz: unknown, k: number, fold: boolean): PadDrawing {
  const metrics = padMetrics(sz, k)
  const { w } = metrics
  const h = fold ? metrics.folded : w
  const rise = ((item.rise ?? 0) * w) / BASE_PACK.pad.box
  const drawing = (ops: ArtOp[]) => ({ known: true, w, h, rise, metrics, ops })
  // Without a picture the pad is paper in its own colour inside the dashed frame, and `known`
  // stays true.
  const url = catalogPad(item.market)?.url
  if (!url)
    return drawing([{ op: 'fill', color: item.bg ?? 'FFFFFF', d: rectPath(0, 0, w, h) }, missingFrame(0, 0, w, h, k)])
  // The picture holds the ears as well as the paper, so it starts above zero. With w 200 and rise
  // 20 it is 220 high from y -20, and its lower 200 lie on the paper.
  const picture: ArtOp[] = [{ op: 'image', url, x: 0, y: -rise, w, h: w + rise }]
  // Folding cuts the picture off below `h` and does not squeeze it. The clip begins at `-rise` so
  // that the ears survive.
  return drawing(fold ? clipped(rectPath(0, -rise, w, h + rise), picture) : picture)
}

/** A block of sheets, as it lies in the drawer. */
export function padStackOps({ look, sz, k }: PadAsk): Pick<PadDrawing, 'w' | 'h' | 'rise' | 'ops'> {
  const { sheets, dy, w: edge } = BASE_PACK.pad.stack
  const item = lookupPackItem(look, 'pad')
  // The top sheet is a whole, flat pad in the default accent. Its `w` and `h` also measure the
  // sheets below, so they match it.
  const { w, h, rise, ops } = padArtwork({ look, sz, k })
  const shape = scaledShape(item, w / BASE_PACK.pad.box)
  const radius = cornerRadius(item, w, h)
  const colour = (token: unknown) => resolvePadColour(token, item)
  const sheet = (down: number): ArtOp[] => {
    if (shape) {
      const d = scalePath(shape.outline, 1, 0, down)
      return [
        { op: 'fill', color: colour(shape.inner ? shape.rim : 'bg'), d },
        { op: 'stroke', color: colour(shape.line), w: edge * k, cap: 'round', join: 'round', d },
      ]
    }
    // Only the bottom edge gets a line, and only its straight part: it starts and ends one radius
    // in from the sides.
    return [
      {
        op: 'fill',
        color: colour('bg'),
        d: radius > 0 ? roundedRectCommands(0, down, w, h, radius) : rectPath(0, down, w, h),
      },
      ruledStroke(colour('edge'), edge * k, linePath(radius, h + down, w - radius, h + down)),
    ]
  }
  // The deepest sheet comes first, so that each later one covers it. With 4 sheets, dy 3 and k 2
  // the offsets are 18, 12 and 6, and the height returned below grows by 18.
  const below = Array.from({ length: sheets - 1 }, (_, at) => sheet((sheets - 1 - at) * dy * k))
  return { w, h: h + (sheets - 1) * dy * k, rise, ops: [...below.flat(), ...ops] }
}

export interface PadTextArea {
  readonly x: number
  readonly top: number
  readonly w: number
  /** Null where the text runs on as long as the pad. */
  readonly lines: number | null
  /** The height of the pad when it is folded. */
  readonly folded: number
  readonly box: boolean
}

/**
 * Works out where writing goes, in units of `k`. `padArtwork` asks it for the folded height too,
 * so drawing and writing agree on where a folded pad ends.
 */
export function padTextArea(look: unknown, sz: unknown, k = 1): PadTextArea {
  const { w, inset, line, textTop, folded } = padMetrics(sz, k)
  const box = lookupPackItem(look, 'pad')?.textBox
  if (!box) return { x: inset, top: textTop, w: w - 2 * inset, lines: null, folded, box: false }
  const drawn = (units: number) => (units * w) / BASE_PACK.pad.box
  const top = drawn(box[1])
  // Part of a line does not count: a box 100 high with lines of 30 holds 3. One lower than a line
  // still gets 1.
  const lines = Math.max(1, Math.floor(drawn(box[3]) / line))
  // Folded, such a pad reaches from its top edge past the first line in the box, with half an
  // inset below.
  return { x: drawn(box[0]), top, w: drawn(box[2]), lines, folded: top + inset / 2 + line, box: true }
}

/** Such a pad's shadow has to follow its outline, and it has no straight glue strip to darken. */
export function padIsShaped(look: unknown): boolean {
  const item = lookupPackItem(look, 'pad')
  return item?.shape !== undefined || (item?.corner ?? 0) > 0
}

function clipped(d: Path, ops: readonly ArtOp[]): ArtOp[] {
  return [{ op: 'clip', d }, ...ops, { op: 'restore' }]
}

/**
 * Null if there is no shape or its path cannot be read; the pad then falls back to a rounded or
 * square one. An unreadable inner path only loses the rim.
 */
function scaledShape(item: PackItem | null, unit: number) {
  const shape = item?.shape
  const outline = shape && packPath(shape.d)
  if (!outline) return null
  const inner = shape.inner === undefined ? null : packPath(shape.inner)
  return { ...shape, outline: scalePath(outline, unit), inner: inner && scalePath(inner, unit) }
}

/**
 * Held to half of each side, or the corners would overlap. A corner of 30 on a folded pad 40 high
 * becomes 20.
 */
function cornerRadius(item: PackItem | null, w: number, h: number): number {
  return Math.min(((item?.corner ?? 0) * w) / BASE_PACK.pad.box, w / 2, h / 2)
}
