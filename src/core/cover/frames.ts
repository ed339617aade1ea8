// The frames of the photos on a cover. Places count from the top left corner of the photo's box.
import { roundHalfAway as round } from '../base/text.ts'
import { thousandths } from '../page/regions.ts'

type Box = Readonly<Record<'x' | 'y' | 'w' | 'h', number>>

export interface StampTeeth {
  readonly r: number
  /** How many there are across and down. */
  readonly nx: number
  readonly ny: number
}

export interface CoverFrameGeometry {
  /** The window in which the picture shows. */
  readonly photo: Box
  readonly radius: number
  readonly mask: 'rect' | 'ellipse' | 'stamp'
  readonly caption: Readonly<Record<'x' | 'baseline' | 'size', number>> | null
  /** Each is centred on its place and turned by `r` degrees. */
  readonly tapes: readonly (Box & { readonly r: number })[] | null
  readonly teeth: StampTeeth | null
}

export function coverFrameGeometry(kind: string, w: number, h: number): CoverFrameGeometry {
  const short = Math.min(w, h)
  // The bottom margin equals the others unless one is given, as for the wide band of "instant".
  const inset = (edge: number, bottom = edge): Box => ({ x: edge, y: edge, w: w - 2 * edge, h: h - edge - bottom })
  const plain = { photo: inset(0), radius: 0, mask: 'rect', caption: null, tapes: null, teeth: null } as const
  switch (kind) {
    case 'border':
      return { ...plain, photo: inset(round(0.045 * short)) }
    case 'instant': {
      // For 500 × 600 the band is 120 high and the writing 50. The baseline is 600 - 60 + 17.5 =
      // 557.5, a little below the middle of the band so that the letters look centred in it.
      const band = round(0.2 * h)
      const size = round(0.42 * band)
      const caption = { x: thousandths(w / 2), baseline: thousandths(h - band / 2 + 0.35 * size), size }
      return { ...plain, photo: inset(round(0.07 * w), band), caption }
    }
    case 'round':
      return { ...plain, radius: round(0.08 * short) }
    case 'circle':
      return { ...plain, mask: 'ellipse' }
    case 'stamp': {
      // Teeth do not get smaller than 4 or fewer than 3 a side. At 500 × 600 the radius is 12.5,
      // rounded to 13, and each tooth takes about 33.8, which gives 15 across and 18 down.
      const r = Math.max(4, round(0.025 * short))
      const along = (side: number) => Math.max(3, round(side / (2.6 * r)))
      return { ...plain, photo: inset(round(0.06 * short)), mask: 'stamp', teeth: { r, nx: along(w), ny: along(h) } }
    }
    case 'tape': {
      // Both strips are centred on the top edge of the box, so half of each sticks out above it.
      // The picture still fills the whole box.
      const [strip, edge] = [{ y: 0, w: round(0.32 * w), h: round(0.1 * w) }, round(0.08 * w)]
      return {
        ...plain,
        tapes: [
          { ...strip, x: edge, r: -32 },
          { ...strip, x: w - edge, r: 32 },
        ],
      }
    }
    // An unknown kind shows the photo without a frame.
    default:
      return plain
  }
}

export function stampEdgePath(w: number, h: number, { r, nx, ny }: StampTeeth): string {
  function side(x0: number, y0: number, x1: number, y1: number, count: number): string[] {
    // The 1 avoids a division by zero when a side has no length.
    const length = Math.hypot(x1 - x0, y1 - y0) / count || 1
    // Keeps a bite narrower than its tooth, so that neighbouring bites never meet.
    const radius = Math.min(r, length / 2.2)
    const [bite, reach] = [radius.toFixed(2), radius / length]
    const at = (steps: number) =>
      `${(x0 + ((x1 - x0) * steps) / count).toFixed(2)} ${(y0 + ((y1 - y0) * steps) / count).toFixed(2)}`
    // Each tooth is a line to the bite, the arc, and a line to the tooth's end.
    return Array.from(
      { length: count },
      (_, step) => `L${at(step + 0.5 - reach)} A${bite} ${bite} 0 0 0 ${at(step + 0.5 + reach)} L${at(step + 1)}`,
    )
  }
  // Clockwise from the top left corner. In this direction the arcs, drawn with sweep 0, cut into
  // the stamp; reversed, they would bulge outwards.
  const sides = [side(0, 0, w, 0, nx), side(w, 0, w, h, ny), side(w, h, 0, h, nx), side(0, h, 0, 0, ny)]
  return ['M0 0', ...sides.flat(), 'Z'].join(' ')
}
