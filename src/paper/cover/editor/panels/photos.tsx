// The panel of the cover's photos, and that of one of them.
import type { ReactNode } from 'react'
import { stampEdgePath } from '../../../../core/cover/frames.ts'
import { layerImageOf } from '../../../../core/cover/images.ts'
import type { PhotoLayer } from '../../../../core/cover/layer-records.ts'
import { type CoverFrame, photoFrames } from '../../../../core/cover/materials.ts'
import { canAddCoverPhoto, coverImageBytes } from '../../../../core/cover/model.ts'
import { coverLimits, FRAME_COLOURS } from '../../../../core/cover/tables.ts'
import { coverText } from '../../../../core/cover/texts.ts'
import { whyNoPhoto } from '../../../../core/photos/texts.ts'
import { chooseCoverItem, endCoverEditing } from '../../../../store/cover-editor/pending.ts'
import { applyCoverOp } from '../../../../store/cover-editor/steps.ts'
import { KitButton } from '../../../../ui/controls/buttons.tsx'
import { KitIcon } from '../../../../ui/icons/icon.tsx'
import { isTouchForm } from '../../../../ui/state/device.ts'
import { useImageSource } from '../../face/image-source.ts'
import { photoActions, showCoverTab } from '../actions.ts'
import { pickCoverFiles } from '../add-files.ts'
import { type CoverContext, selectionLabel } from '../context.ts'
import { PanelGrid, PanelSection, PanelTiles, PictureButton } from './blocks.tsx'
import {
  ActionButton,
  AngleSection,
  CommitTextField,
  CoverBudgetMeter,
  NudgeSection,
  OrderSection,
} from './controls.tsx'
import { CoverColourSwatches } from './swatches.tsx'

export function CoverPhotoTab({ cover }: { cover: CoverContext }) {
  const { photos, lay } = cover.model
  // `room` decides before `touch` in the hint: a full cover says so on every device. It also
  // disables the button, so the file picker cannot be opened from here for a photo that has no
  // place.
  const [touch, room] = [isTouchForm(), canAddCoverPhoto(cover.model)]
  return (
    <>
      <PanelSection hint={coverText(!room ? 'photosFull' : touch ? 'pickSeveralHint' : 'dropHint')}>
        <KitButton kind="primary" icon="photo" disabled={!room} onClick={() => void pickCoverFiles()}>
          {coverText(touch ? 'addPhotoLibrary' : 'addPhotoFile')}
        </KitButton>
      </PanelSection>
      {photos.length > 0 && (
        <PanelSection label={coverText('photoCount', { n: photos.length, most: coverLimits.photos })}>
          <PanelGrid cell={62}>
            {photos.map((photo) => (
              <CoverPhotoTile key={photo.id} cover={cover} photo={photo} />
            ))}
          </PanelGrid>
        </PanelSection>
      )}
      <PanelSection label={coverText('newFrame')}>
        <PhotoFramePicker value={lay.fr} onPick={(fr) => applyCoverOp(coverText('undo.frame'), { lay: { fr } })} />
      </PanelSection>
      <CoverBudgetMeter used={coverImageBytes(cover.book)} />
      <PanelSection label={coverText('tabLayout')} hint={coverText('layoutTabHint')}>
        <KitButton icon="mosaic" onClick={() => showCoverTab('layout')}>
          {coverText('tabLayout')}
        </KitButton>
      </PanelSection>
    </>
  )
}

/**
 * A component of its own because useImageSource is a hook, which must not be called inside the map
 * over a varying number of photos. While there is no source, a plus icon fills the tile. A press
 * selects the photo, and CoverPanel then shows CoverPhotoPanel in place of the tab.
 */
function CoverPhotoTile({ cover, photo }: { cover: CoverContext; photo: PhotoLayer }) {
  const source = useImageSource(layerImageOf(cover.book, photo.img))
  // Serves as label and tooltip of the button, since the image inside has an empty alt.
  const name = selectionLabel(photo, cover.model)
  return (
    <PictureButton aria-label={name} title={name} onClick={() => chooseCoverItem(photo)}>
      {source ? <img alt="" draggable={false} src={source} /> : <KitIcon name="plus" size={18} />}
    </PictureButton>
  )
}

/**
 * What is offered depends on the frame: `border`, `instant` and `stamp` have a colour, and only
 * `instant` has a caption. A new kind of frame with either must be added to these conditions.
 */
export function CoverPhotoPanel({ cover, layer }: { cover: CoverContext; layer: PhotoLayer }) {
  const { id, fr, fc, cap, missing } = layer
  const { replace, crop } = photoActions(layer)
  // Sends the id with just the field that changed: picking a frame gives { id, fr }, without
  // colour or caption. Frame, colour and caption all go under the same undo name.
  const setFrame = (change: { fr?: CoverFrame; fc?: string; cap?: string }) =>
    applyCoverOp(coverText('undo.frame'), { frame: { id, ...change } })
  // The capture phase runs before the handlers of the pressed control, so editing has ended by the
  // time that control acts, even if it stops the event from bubbling.
  return (
    // The stage would go on showing the photo as it was when cropping began.
    <div className="ce-radios" onPointerDownCapture={endCoverEditing}>
      <PanelSection wide hint={missing && whyNoPhoto(coverText('photoMissing'))}>
        <div className="ce-pairs">
          <ActionButton action={replace} primary />
          <ActionButton action={crop} />
        </div>
      </PanelSection>
      <PanelSection wide label={coverText('frame')}>
        <PhotoFramePicker value={fr} onPick={(kind) => setFrame({ fr: kind })} />
      </PanelSection>
      {(fr === 'border' || fr === 'instant' || fr === 'stamp') && (
        <PanelSection label={coverText('frameColor')}>
          <CoverColourSwatches
            label={coverText('frameColor')}
            palette={FRAME_COLOURS}
            value={fc}
            onPick={(colour) => setFrame({ fc: colour })}
          />
        </PanelSection>
      )}
      {fr === 'instant' && (
        <PanelSection label={coverText('caption')}>
          <CommitTextField
            label={coverText('caption')}
            placeholder={coverText('captionHint')}
            most={coverLimits.caption}
            value={cap ?? ''}
            onCommit={(text) => setFrame({ cap: text })}
          />
        </PanelSection>
      )}
      <AngleSection layer={layer} />
      <NudgeSection layer={layer} />
      <OrderSection layer={layer} />
      <CoverBudgetMeter used={coverImageBytes(cover.book)} />
    </div>
  )
}

/**
 * The grey area that stands for the photo, in units of the 40 by 40 drawing. For `circle` the
 * radius is 14 on a box of 28 by 26; SVG limits the vertical radius to half the height, 13, so the
 * result is a full, slightly flat ellipse.
 */
const picture = (x: number, y: number, width: number, height: number, rx = 0) => (
  <rect {...{ x, y, width, height, rx }} fill="#B9C8D8" />
)
/**
 * Shared by the three frames that have paper around the photo.
 */
const card = { fill: '#fff', stroke: 'rgba(52, 51, 58, 0.28)', strokeWidth: 0.7 }
/**
 * `x` is the middle of the strip. The box is 12 wide from x - 6 and 5 high from 6.5, so its centre
 * is (x, 9), the very point it is turned about; other numbers in only one of the two places would
 * make it swing away. tape(8, -32) lies from 2 to 14 before it is turned, across the photo's upper
 * left corner.
 */
const tape = (x: number, turn: number) => (
  <rect x={x - 6} y={6.5} width={12} height={5} fill="#F0D9A8" opacity={0.9} transform={`rotate(${turn} ${x} 9)`} />
)

/**
 * The Record type makes a frame without a drawing a type error. Order matters inside a drawing,
 * since later shapes cover earlier ones: paper before photo, tape after it. In `instant` the paper
 * ends at 36 and the photo at 26, which leaves 10 units below it against 2 on the other sides.
 */
const frameDrawings: Readonly<Record<CoverFrame, ReactNode>> = {
  none: picture(6, 8, 28, 24),
  border: (
    <>
      <rect x={5} y={7} width={30} height={26} {...card} />
      {picture(8, 10, 24, 20)}
    </>
  ),
  instant: (
    <>
      <rect x={8} y={4} width={24} height={32} {...card} />
      {picture(10, 6, 20, 20)}
    </>
  ),
  round: picture(6, 8, 28, 24, 6),
  circle: picture(6, 7, 28, 26, 14),
  stamp: (
    <>
      <path transform="translate(5 6)" d={stampEdgePath(30, 28, { r: 1.3, nx: 6, ny: 6 })} {...card} />
      {picture(9, 10, 22, 20)}
    </>
  ),
  tape: (
    <>
      {picture(6, 8, 28, 24)}
      {tape(8, -32)}
      {tape(32, 32)}
    </>
  ),
}

/**
 * Used both for the frame of new photos and for that of a selected one; what a pick changes is up
 * to the caller's onPick. The square drawing is fitted into 36 by 46 pixels, so it appears 36 by
 * 36 with 5 pixels free above and below. It is hidden from screen readers because the name stands
 * under it.
 */
function PhotoFramePicker(props: { value: CoverFrame; onPick: (frame: CoverFrame) => void }) {
  return (
    <PanelTiles
      {...props}
      cell={58}
      label={coverText('frame')}
      values={photoFrames}
      name={(kind) => coverText(`frame.${kind}`)}
      picture={(kind) => (
        <svg viewBox="0 0 40 40" width={36} height={46} aria-hidden>
          {frameDrawings[kind]}
        </svg>
      )}
    />
  )
}
