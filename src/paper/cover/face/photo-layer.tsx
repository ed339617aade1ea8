// A photo of a free cover in its frame, or a slot that waits for one.
import { memo } from 'react'
import { clamp } from '../../../core/base/numbers.ts'
import { isDarkColor } from '../../../core/cover/colours.ts'
import { coverFrameGeometry, stampEdgePath } from '../../../core/cover/frames.ts'
import type { CoverImage } from '../../../core/cover/images.ts'
import type { PhotoLayer } from '../../../core/cover/layer-records.ts'
import type { LayerFont } from '../../../core/cover/tables.ts'
import { coverText } from '../../../core/cover/texts.ts'
import { PAPER_INK } from '../../../core/page/colours.ts'
import { useCoverEditor } from '../../../store/cover-editor/state.ts'
import { coverTextWidth } from '../../text/cover-text.ts'
import { photoTapeBackground, tornEdgeClip } from '../tape.ts'
import {
  boxPlacement,
  CroppedPicture,
  fill,
  type LayerProps,
  noteStyle,
  PhotoMissingNote,
  useShownLayer,
} from './layer-parts.tsx'
import { type DrawnFont, fontStyle } from './lettering.ts'

/**
 * Draws one photo layer: shadow, frame, picture in its opening, caption and tapes, or an inviting
 * slot when there is no photo. The record comes from storage or, during a gesture, from the
 * editor; coverFrameGeometry turns its box and frame kind into the places of all the parts. Screen
 * and print part ways over the shadow, which is a filter on the whole layer on screen and falls
 * from a bare copy of the frame in print. The caption helpers and the bare window colour also
 * serve the canvas painter, so a change to them shows in both.
 */
const SHADOW = 'drop-shadow(0 6px 10px rgba(40, 34, 28, 0.22)) drop-shadow(0 1px 2px rgba(40, 34, 28, 0.18))'
/**
 * Seen through the opening while a picture loads or when it cannot be decoded. The painter uses it
 * as the ground for the same case.
 */
export const BARE_WINDOW = '#EFECE4'

interface PhotoLayerProps extends LayerProps<PhotoLayer> {
  /**
   * Null for an empty slot, and also when the layer names a picture that the book cannot supply.
   */
  readonly image: CoverImage | null
  /** The title's, in which captions are written. */
  readonly font: LayerFont | null
}

/**
 * Memoised, so it renders again only when a prop or its own part of the editor state changes.
 * FreeFace keeps look stable for that reason.
 */
export const CoverPhotoLayer = memo(function CoverPhotoLayer({ stored, image, font, level, look }: PhotoLayerProps) {
  const { editing, printing, showEmpty, hand } = look
  const { id, img, box, crop, fr, fc, cap, missing } = useShownLayer(stored, editing)
  // True only for the selected layer in crop mode, so the other photos keep their shadows and stay
  // unchanged.
  const cropping = useCoverEditor(({ mode, sel }) => editing && mode === 'crop' && sel?.id === id)
  // Has to stay below the hooks: React needs them to run in the same order at every render, also
  // when nothing is drawn.
  if (!img && !showEmpty) return null
  const { photo, radius, mask, caption, tapes, teeth } = coverFrameGeometry(fr, box.w, box.h)
  // Shared by the picture, its faint overhang while cropping and the shape that casts the shadow
  // in print, so that the three cannot drift apart.
  const opening = { position: 'absolute', left: photo.x, top: photo.y, width: photo.w, height: photo.h } as const
  const borderRadius = mask === 'ellipse' ? '50%' : radius
  // A picture may be see-through; then nothing lies behind it.
  const seeThrough = image !== null && 'mime' in image && image.mime === 'image/png'
  // Three cases: a pale veil for an empty slot, nothing behind a see-through picture, and the bare
  // window colour behind any other.
  const background = !img ? 'rgba(252, 251, 247, 0.55)' : seeThrough ? undefined : BARE_WINDOW
  const frame = (
    <>
      {teeth && (
        <svg width={box.w} height={box.h} style={fill}>
          <path d={stampEdgePath(box.w, box.h, teeth)} fill={`#${fc}`} />
        </svg>
      )}
      {(fr === 'border' || fr === 'instant') && <div style={{ ...fill, borderRadius: 2, background: `#${fc}` }} />}
    </>
  )
  // An empty slot casts no shadow. While cropping it is dropped too, as the filter would also take
  // in the faint overhang of the picture.
  const shadow = img && !cropping ? SHADOW : undefined
  // In print a filter would turn photo and caption into one picture: the shadow falls from the bare frame.
  const printed = printing && !seeThrough
  // While cropping, the whole picture lies faint at the bottom and spills over the opening, with
  // the clipped one sharp above it. In print the frame is drawn twice, first under the filter just
  // for its shadow, then plain on top. A see-through picture keeps the filter on the whole layer
  // even in print, because its shadow has to follow the picture's own outline.
  return (
    <div
      data-cover-layer="photo"
      data-layer-id={id}
      data-frame={fr}
      data-empty={img ? undefined : ''}
      data-missing={missing ? '' : undefined}
      style={{ ...boxPlacement(box, level), filter: printed ? undefined : shadow }}
    >
      {cropping && image && (
        <div style={opening}>
          <CroppedPicture image={image} frame={photo} crop={crop} opacity={0.4} />
        </div>
      )}
      {printed && shadow && (
        <div style={{ ...fill, filter: shadow }}>
          {frame}
          <div style={{ ...opening, borderRadius, background }} />
        </div>
      )}
      {frame}
      <div style={{ ...opening, borderRadius, background, overflow: 'hidden' }}>
        {image && <CroppedPicture image={image} frame={photo} crop={crop} />}
        {missing && editing && <PhotoMissingNote size={clamp(photo.w / 12, 22, 40)} />}
        {!img && <EmptySlot short={Math.min(photo.w, photo.h)} />}
      </div>
      {caption && cap && (
        <div
          data-cover-font={font ?? hand}
          style={{
            position: 'absolute',
            top: caption.baseline - 0.95 * caption.size,
            width: box.w,
            ...fontStyle(font ?? hand, captionSize(cap, caption.size, photo.w, font ?? hand)),
            lineHeight: `${1.2 * caption.size}px`,
            textAlign: 'center',
            whiteSpace: 'pre',
            color: captionInk(fc),
          }}
        >
          {cap}
        </div>
      )}
      {tapes?.map((tape) => (
        <div
          key={tape.r}
          style={{
            ...boxPlacement(tape),
            clipPath: tornEdgeClip(tape.w, tape.h),
            background: photoTapeBackground(tape.w, printing),
          }}
        />
      ))}
    </div>
  )
})

/** A long caption shrinks to the width of its photo. */
export const captionSize = (text: string, size: number, room: number, font: DrawnFont): number =>
  size * Math.min(1, room / coverTextWidth(text, size, font))

/**
 * Chosen from the frame's colour, since the caption is written on the frame and not on the photo.
 */
export const captionInk = (frameColour: string): string => (isDarkColor(frameColour) ? PAPER_INK.paper : PAPER_INK.text)

/**
 * Takes the shorter side of the opening, so that a long narrow slot does not get oversized words.
 */
function EmptySlot({ short }: { short: number }) {
  // Grows with the slot within limits: a short side of 400 gives 44, one of 200 is raised from 22
  // to 26, and one of 600 is held at 56.
  const size = clamp(0.11 * short, 26, 56)
  // At least 4 units thick, so the dashes stay visible in small slots; a short side of 500 gives
  // 6.
  const border = `${Math.max(4, 0.012 * short)}px dashed rgba(52, 51, 58, 0.42)`
  return (
    <div style={{ ...noteStyle, border, borderRadius: 'inherit', fontSize: 0.72 * size }}>
      <span style={{ fontSize: size, fontWeight: 600 }}>+ {coverText('emptySlot')}</span>
      {coverText('emptySlotHint')}
    </div>
  )
}
