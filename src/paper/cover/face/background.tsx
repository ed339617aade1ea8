// What lies under all layers of a free cover.
import type { Size } from '../../../core/base/rect.ts'
import { backgroundMarksUrl, gradientCss, grainOf, groundOf } from '../../../core/cover/backgrounds.ts'
import { WHOLE_CROP } from '../../../core/cover/layer-crop.ts'
import type { PaintedBackground } from '../../../core/cover/layer-records.ts'
import { backgroundImageOf, type CoverBackground, type CoverBook } from '../../../core/cover/model.ts'
import { coverPhotoFrame, coverPhotoOf } from '../../../core/cover/photo.ts'
import type { CoverFaceKind } from '../../../core/cover/places.ts'
import { paletteColour } from '../../../core/page/colours.ts'
import { PAGE_DESIGN_SIZE } from '../../../core/page/sizes.ts'
import { useCoverEditor } from '../../../store/cover-editor/state.ts'
import { PaperGrain } from '../../frame/paper-sheet.tsx'
import { CoverBoard } from '../../front/standard-cover.tsx'
import { ClassicCoverArt } from '../classic-art.tsx'
import { CroppedPicture, type FaceLook, fill, PhotoMissingNote } from './layer-parts.tsx'

interface PlaneProps {
  readonly kind: CoverFaceKind
  readonly book: CoverBook
  readonly background: CoverBackground
  readonly look: FaceLook
}

/**
 * Picks one of three ways to draw: a picture with its crop, a painted ground, or the classic art.
 * The order of the tests matters, since a crop in hand goes before whatever kind is stored.
 */
export function BackgroundPlane({ kind, book, background, look: { concept, grain, editing } }: PlaneProps) {
  // Only the face on the editor's stage follows the crop in hand. Other covers on the screen get
  // undefined and are not drawn anew while it is dragged.
  const placed = useCoverEditor(({ view }) => (editing ? view.bgCrop : undefined))
  const size = PAGE_DESIGN_SIZE[kind]
  if (placed || background.kind === 'image') {
    // Can be missing although the background is of the image kind. The plane then takes the tint
    // of the book's colour with paper grain, and the note about the missing photo shows only in
    // the editor.
    const image = backgroundImageOf(book)
    // The crop in hand wins, then the stored one. The whole picture is the fallback, which the
    // types need although a background of another kind gets here only with a crop in hand.
    const crop = placed ?? (background.kind === 'image' ? background.crop : WHOLE_CROP)
    const ground = image ? '#E9E6DE' : paletteColour(concept).tint
    return (
      <div data-cover-bg="image" data-missing={image ? undefined : ''} style={{ ...fill, background: ground }}>
        {image && <CroppedPicture image={image} frame={{ w: size.width, h: size.height }} crop={crop} />}
        {!image && grain && <PaperGrain opacity={0.45} />}
        {!image && editing && <PhotoMissingNote size={46} />}
        {placed && <div style={{ ...fill, boxShadow: 'inset 0 0 0 6px rgba(231, 114, 143, 0.9)' }} />}
      </div>
    )
  }
  // Images are dealt with above, so what is left here besides the classic kind is painted.
  if (background.kind !== 'classic') return <PaintedPlane bg={background} size={size} grain={grain} />
  // Without grain the board is left out and the art lies on nothing of its own here.
  return (
    <div data-cover-bg="classic" style={fill}>
      {grain && <CoverBoard kind={kind} />}
      <ClassicCoverArt
        {...{ kind, concept, grain }}
        art={background.look}
        photo={coverPhotoOf(book)}
        artRect={coverPhotoFrame(kind)}
      />
    </div>
  )
}

/** Fills its parent with so much of the background as `size` says in a cover's units. */
export function PaintedPlane({ bg, size, grain }: { bg: PaintedBackground; size: Size; grain: boolean }) {
  // Made for the given size and then stretched to cover the parent, so the marks keep their
  // proportions at any scale. When there are none, only the colour or gradient shows.
  const marks = backgroundMarksUrl(bg, size)
  return (
    <span
      data-cover-bg={bg.kind}
      style={{ ...fill, background: bg.kind === 'grad' ? gradientCss(bg) : `#${groundOf(bg)}` }}
    >
      {grain && <PaperGrain opacity={grainOf(bg)} />}
      {marks && (
        <img
          alt=""
          draggable={false}
          src={marks}
          style={{ ...fill, width: '100%', height: '100%', objectFit: 'cover' }}
        />
      )}
    </span>
  )
}
