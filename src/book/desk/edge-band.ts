// The far edge of a desk, as the zoomed-out view shows it: a rim of its own, a shadow and a glint.
import type { Rect } from '../../core/base/rect.ts'

/**
 * Draws the top edge of a desk in two separate calls, `band` for the rim with its grain, seam and
 * shadow, and `highlight` for a strip of light. Both look the theme up in one table of sizes in
 * centimetres and turn these into pixels with `pxPerCm`; a theme that the table lacks draws
 * nothing. The surface is first moved to the desk's corner, so all drawing counts from 0, 0 until
 * the restore.
 */
interface EdgeBand {
  readonly cm: number
  readonly highlight: number
  readonly colour?: string
  readonly grain?: string
  readonly folded?: boolean
}

const DESK_EDGE_BANDS: Readonly<Record<string, EdgeBand>> = {
  school: { cm: 2, colour: '#71857A', highlight: 0.55 },
  white: { cm: 1.8, colour: '#EEECE7', highlight: 0.5 },
  cafe: { cm: 0.6, highlight: 0.4 },
  library: { cm: 4, colour: '#5A3B27', grain: '#47301F', highlight: 0.45 },
  linen: { cm: 1.6, folded: true, highlight: 0.25 },
  night: { cm: 0.2, highlight: 0.5 },
}

/** Along the top of `desk`. The band goes under the desk's light, the highlight over it. */
export function deskTileCanvas(
  surface: CanvasRenderingContext2D,
  theme: string,
  desk: Rect,
  pxPerCm: number,
  part: 'band' | 'highlight',
  w: number,
): void {
  const band = DESK_EDGE_BANDS[theme]
  if (!band) return
  surface.save()
  surface.translate(desk.x, desk.y)
  if (part === 'band') paintBand(surface, band, desk.width, pxPerCm)
  else {
    surface.globalCompositeOperation = 'screen'
    // The strip loses half its strength by full evening: `school` goes from 0.55 at `w` 0 to 0.275
    // at `w` 1.
    surface.fillStyle = `rgba(255, 250, 240, ${band.highlight * (1 - 0.5 * w)})`
    surface.fillRect(0, 0.15 * pxPerCm, desk.width, Math.max(0.7, 0.12 * pxPerCm))
  }
  surface.restore()
}

function paintBand(
  surface: CanvasRenderingContext2D,
  { cm, colour, grain, folded }: EdgeBand,
  width: number,
  pxPerCm: number,
): void {
  const height = cm * pxPerCm
  const fill = (style: string | CanvasGradient, top: number, tall: number) => {
    surface.fillStyle = style
    surface.fillRect(0, top, width, tall)
  }
  if (colour) fill(colour, 0, height)
  if (grain) {
    surface.beginPath()
    for (let line = 1; line <= 6; line++) {
      const y = (height * line) / 7 + Math.sin(7.3 * line) * 0.08 * pxPerCm
      surface.moveTo(0, y)
      surface.lineTo(width, y + Math.sin(line) * 0.1 * pxPerCm)
    }
    Object.assign(surface, { globalAlpha: 0.35, strokeStyle: grain, lineWidth: Math.max(0.5, 0.06 * pxPerCm) }).stroke()
    // The seam and the shadow follow on the same surface and would otherwise come out at 35 per
    // cent.
    surface.globalAlpha = 1
  }
  const seam = Math.max(0.6, 0.05 * pxPerCm)
  if (colour) fill('rgba(40, 30, 24, 0.35)', height - seam, seam)
  // A thin rim still casts a visible shadow: `night` is 2 px high at 10 px per cm, but its shadow
  // runs over 6 px.
  const depth = Math.max(height, 0.6 * pxPerCm)
  const shadow = surface.createLinearGradient(0, 0, 0, depth)
  shadow.addColorStop(0, `rgba(30, 24, 20, ${folded ? 0.4 : 0.22})`)
  shadow.addColorStop(1, 'rgba(30, 24, 20, 0)')
  fill(shadow, 0, depth)
}
