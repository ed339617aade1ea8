// Lays a veil under the system's status bar where the desk is too like its icons.
import type { DeskLayout } from '../../core/desk/layout.ts'
import { eachChannel, type Rgb } from '../../core/desk/light/colour.ts'
import { statusBandColour } from '../../core/desk/status-band.ts'
import type { Tone } from '../../core/desk/theme-tokens.ts'
import { newSurface } from './canvas.ts'
import type { PaintedDesk } from './scene-store.ts'

/**
 * Compares the top of the painted desk with the tone of the status icons and, where
 * `statusBandColour` asks for it, lays a tinted strip over the page there. One element at most
 * exists at a time: it is made when first needed, restyled on later calls and removed as soon as
 * there is no painting, inset, icon tone or tint.
 */
const FADE_PX = 40
const SAMPLES = { across: 64, down: 6 }

let band: HTMLElement | null = null

export function removeStatusBand(): void {
  band?.remove()
  band = null
}

export function deskStatusBand({ canvas, veil }: PaintedDesk, layout: DeskLayout, icons: Tone | null): void {
  const { top } = layout.insets
  if (!canvas || !veil || !icons || top <= 0) return removeStatusBand()
  const { colour, alpha } = statusBandColour(samplesAbove(top / layout.height, canvas, veil), icons)
  if (alpha === 0) return removeStatusBand()
  // The channels run from 0 to 1 and CSS wants 0 to 255, so 0.5 becomes 128.
  const tint = (strength: number) => `rgba(${colour.map((value) => Math.round(255 * value)).join(', ')}, ${strength})`
  band ??= document.body.appendChild(
    Object.assign(document.createElement('div'), { className: 'qm-desk-status-band', ariaHidden: 'true' }),
  )
  band.dataset.form = Math.min(layout.width, layout.height) >= 600 ? 'tablet' : 'phone'
  band.style.height = `${top + FADE_PX}px`
  // The tint is even down to the inset and then fades out over the remaining 40 px: an inset of 24
  // gives a strip of 64 px.
  band.style.background = `linear-gradient(${tint(alpha)} ${top}px, ${tint(0)})`
}

/** The desk as it shows under the paper's light, in this share of the view from its top. */
function samplesAbove(share: number, ...layers: HTMLCanvasElement[]): Rgb[] {
  const { across, down } = SAMPLES
  const surface = newSurface(across, down)
  surface.imageSmoothingEnabled = false
  // Stretches each layer so that only the wanted share fits the small surface. At a share of 0.05
  // it is drawn 120 pixels high, and the 6 rows that exist show its top twentieth. The canvas
  // comes first and the veil over it.
  for (const layer of layers) surface.drawImage(layer, 0, 0, across, down / share)
  const { data } = surface.getImageData(0, 0, across, down)
  // Four bytes belong to each pixel; the three colour channels are read and the alpha is passed
  // over.
  return Array.from({ length: across * down }, (_, pixel) => eachChannel((c) => data[4 * pixel + c]! / 255))
}
