// What the layers of a free cover are drawn with.
import { type CSSProperties, useState } from 'react'
import type { Point } from '../../../core/base/rect.ts'
import type { LayerBox } from '../../../core/cover/boxes.ts'
import { relativeLuminance } from '../../../core/cover/colours.ts'
import type { CoverImage } from '../../../core/cover/images.ts'
import { cropWindow, type LayerCrop } from '../../../core/cover/layer-crop.ts'
import type { CoverLayer } from '../../../core/cover/model.ts'
import { coverText } from '../../../core/cover/texts.ts'
import type { VerticalGrid } from '../../../core/cover/title-layout.ts'
import { picturesAreLeftOut } from '../../../core/images/stored.ts'
import { FONT_STACKS, type HandFontId } from '../../../core/lettering/fonts.ts'
import { whyNoPhoto } from '../../../core/photos/texts.ts'
import { useCoverEditor } from '../../../store/cover-editor/state.ts'
import { Spinner } from '../../../ui/icons/icon.tsx'
import { useImageSource } from './image-source.ts'
import { type DrawnFont, fontStyle } from './lettering.ts'

/**
 * Holds what the layers of a free cover share: their props, their placement in CSS and the small
 * pieces that several of them draw. FreeFace builds one FaceLook and passes it to each layer
 * beside the stored record and its level. A layer swaps that record for the one under a gesture
 * through useShownLayer, then places itself with boxPlacement. Pictures go through CroppedPicture,
 * which waits for its source and draws nothing until there is one.
 */
export interface FaceLook {
  readonly concept: number
  readonly hand: HandFontId
  readonly printing: boolean
  readonly grain: boolean
  readonly editing: boolean
  readonly showEmpty: boolean
  /**
   * Its change alone matters: it makes a new look, so memoised layers render again and measure
   * their words in the font that has come.
   */
  readonly fonts: number
}

export interface LayerProps<Layer> {
  readonly stored: Layer
  /** Its place in the stack. */
  readonly level: number | undefined
  readonly look: FaceLook
}

/** The layer as a gesture on the stage shows it. Each layer asks for itself, so that a drag draws no other again. */
export function useShownLayer<Layer extends CoverLayer>(stored: Layer, editing: boolean): Layer {
  // The stored object itself comes back unless the ids match, so a drag elsewhere leaves this
  // result identical. The id match is what vouches for the cast.
  return useCoverEditor(({ view }) => (editing && view.layer?.id === stored.id ? (view.layer as Layer) : stored))
}

export const useIsWritten = (id: string, editing: boolean): boolean =>
  useCoverEditor(({ writing }) => editing && writing?.layer.id === id)

/**
 * Fills the nearest positioned ancestor, so the parent must be positioned.
 */
export const fill: CSSProperties = { position: 'absolute', inset: 0 }

/**
 * A box is stored by its centre: x = 300 with w = 100 gives left = 250. CSS turns an element about
 * its centre by default, so r needs no origin, and enterBox in the painter arrives at the same
 * place.
 */
export function boxPlacement({ x, y, w, h, r }: LayerBox, zIndex?: number): CSSProperties {
  return {
    position: 'absolute',
    left: x - w / 2,
    top: y - h / 2,
    width: w,
    height: h,
    rotate: r ? `${r}deg` : undefined,
    zIndex,
  }
}

/** Such writing needs a dark halo where other writing has one of paper. */
export const isLightInk = (colour: string): boolean => relativeLuminance(colour) > 0.6

/**
 * One shadow for each radius, all without offset: radii 4 and 10 give two glows of the same colour
 * around the letters.
 */
export const haloOf = (colour: string, ...radii: number[]): string =>
  radii.map((radius) => `0 0 ${radius}px ${colour}`).join(', ')

interface CroppedProps {
  readonly image: CoverImage
  readonly frame: Readonly<Record<'w' | 'h', number>>
  readonly crop: LayerCrop
  readonly opacity?: number
}

/** The whole picture, laid so that its crop fills the parent. One that cannot be decoded leaves the ground bare. */
export function CroppedPicture({ image, frame, crop, opacity }: CroppedProps) {
  const source = useImageSource(image)
  // Remembers which picture failed, not just that one did, so a new picture gets its own try
  // without a reset.
  const [broken, setBroken] = useState<CoverImage | null>(null)
  // x and y are in the picture's pixels and s turns them into units: x = 100 with s = 0.5 puts the
  // left edge at -50. The parent has to clip what sticks out.
  const { x, y, s } = cropWindow(image, frame, crop)
  if (!source || broken === image) return null
  return (
    <img
      alt=""
      draggable={false}
      src={source}
      onError={() => setBroken(image)}
      style={{
        position: 'absolute',
        maxWidth: 'none',
        left: -x * s,
        top: -y * s,
        width: image.w * s,
        height: image.h * s,
        opacity,
      }}
    />
  )
}

export const noteStyle: CSSProperties = {
  ...fill,
  display: 'flex',
  flexDirection: 'column',
  alignItems: 'center',
  justifyContent: 'center',
  padding: '8%',
  textAlign: 'center',
  fontFamily: FONT_STACKS.ui,
  lineHeight: 1.3,
  color: 'rgba(52, 51, 58, 0.66)',
}

export function PhotoMissingNote({ size }: { size: number }) {
  return (
    <div style={{ ...noteStyle, gap: 0.4 * size, fontSize: size }}>
      {!picturesAreLeftOut() && <Spinner size={1.4 * size} />}
      {whyNoPhoto(coverText('photoMissing'))}
    </div>
  )
}

/**
 * Each glyph's x and y mark its centre, hence the shift back by half its own size. Glyphs may
 * repeat, so the index serves as the key.
 */
export function VerticalGlyphs({ grid, at, font }: { grid: VerticalGrid; at: Point; font: DrawnFont }) {
  const { cell, glyphs } = grid
  return (
    <div data-cover-font={font} style={{ position: 'absolute', left: at.x, top: at.y, ...fontStyle(font, cell) }}>
      {glyphs.map(({ g, x, y }, index) => (
        <span
          key={index}
          style={{ position: 'absolute', left: x, top: y, translate: '-50% -50%', lineHeight: 1, whiteSpace: 'pre' }}
        >
          {g}
        </span>
      ))}
    </div>
  )
}
