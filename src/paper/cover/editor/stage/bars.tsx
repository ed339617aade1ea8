// The small bars that float over the stage.
import { useEffect } from 'react'
import type { Point } from '../../../../core/base/rect.ts'
import { coverLimits } from '../../../../core/cover/tables.ts'
import { coverText } from '../../../../core/cover/texts.ts'
import { endCoverEditing, showCrop, shownCrop } from '../../../../store/cover-editor/pending.ts'
import { type CoverStep, useCoverEditor } from '../../../../store/cover-editor/state.ts'
import { KitButton } from '../../../../ui/controls/buttons.tsx'
import { Spinner } from '../../../../ui/icons/icon.tsx'
import { turnIntoBackground } from '../add-files.ts'
import { IconButton } from '../panels/blocks.tsx'
import { type StageView, ZOOM_STEP } from './view.ts'

/**
 * Draws the small controls that float over the stage: zooming the view, zooming a crop, a notice
 * while pictures are added, and the offer to use a dropped picture as background. Apart from the
 * zoom bar, which gets its view and zoom as props, they read the shared editor state and render
 * nothing when it doesn't call for them. The offer is tied to the undo step of its drop, so it
 * disappears as soon as that step is no longer the latest.
 */
export function ZoomBar({ view, zoom }: { view: StageView; zoom: number }) {
  const named = (id: 'zoomOut' | 'zoomIn' | 'zoomFit', key: string) => ({
    label: coverText(id),
    title: `${coverText(id)} (Ctrl ${key})`,
  })
  return (
    <div className="ce-bar ce-zoom">
      <IconButton icon="minus" {...named('zoomOut', '−')} onClick={() => view.zoomBy(1 / ZOOM_STEP)} />
      <output>{Math.round(zoom * 100)} %</output>
      <IconButton icon="plus" {...named('zoomIn', '+')} onClick={() => view.zoomBy(ZOOM_STEP)} />
      <IconButton icon="fit" {...named('zoomFit', '0')} onClick={() => view.fit()} />
    </div>
  )
}

export function CropBar() {
  // Empty while nothing is being cropped, which removes the whole bar. The slider replaces just z
  // in this crop and keeps the other fields, so the picture's offset is passed on as it was.
  const crop = useCoverEditor(shownCrop)
  const mode = useCoverEditor((editor) => editor.mode)
  const [least, most] = coverLimits.zoom
  return (
    crop && (
      <div className="ce-bar ce-crop">
        <span>{coverText(mode === 'bg' ? 'bgImageAdjust' : 'zoom')}</span>
        <input
          type="range"
          aria-label={coverText('zoom')}
          min={least}
          max={most}
          step={50}
          value={crop.z}
          onChange={({ target }) => showCrop({ ...crop, z: target.valueAsNumber })}
        />
        <KitButton kind="primary" small onClick={endCoverEditing}>
          {coverText('cropDone')}
        </KitButton>
      </div>
    )
  )
}

export function BusyNotice() {
  return (
    useCoverEditor(({ busy }) => busy > 0) && (
      <div className="ce-bar ce-busy" role="status">
        <Spinner size={15} />
        {coverText('adding')}
      </div>
    )
  )
}

/** A single picture that was dropped at a point of the stage. */
export interface BackgroundOffer extends Point {
  readonly file: File
  /**
   * Compared by identity with the top of the undo stack, so it must be the very object that lies
   * there and not a copy.
   */
  readonly step: CoverStep
}

const OFFER_MS = 6000

export function DropOffer({ offer, onDone }: { offer: BackgroundOffer; onDone: (offer: null) => void }) {
  // Any later step, or undoing the drop, puts something else at the top and hides the offer at
  // once, without waiting for the timer.
  const isLast = useCoverEditor(({ undo }) => undo.at(-1) === offer.step)
  // A new offer starts the six seconds afresh. So does a new onDone, which should therefore keep
  // its identity between renders, or the offer outlasts its time.
  useEffect(() => {
    const timer = setTimeout(() => onDone(null), OFFER_MS)
    return () => clearTimeout(timer)
  }, [offer, onDone])
  // Closes the offer first, so that it cannot be taken a second time while the picture is being
  // worked on.
  function take() {
    onDone(null)
    void turnIntoBackground(offer.file, offer.step)
  }
  // Keeps the bar within the stage: x stays 80 pixels from either side, and y lies 12 below the
  // drop but at least 44 above the bottom edge. A drop at (20, 100) puts it at left 80 and, on a
  // tall enough stage, top 112.
  const place = { left: `clamp(80px, ${offer.x}px, 100% - 80px)`, top: `min(${offer.y + 12}px, 100% - 44px)` }
  return (
    isLast && (
      <div className="ce-bar ce-offer" style={place}>
        <KitButton kind="plain" small icon="drop" onClick={take}>
          {coverText('dropAsBackground')}
        </KitButton>
      </div>
    )
  )
}
