// The dialog in which a square is placed on a photo.
import { type PointerEvent, useMemo, useRef, useState } from 'react'
import { clamp } from '../../../core/base/numbers.ts'
import type { Point } from '../../../core/base/rect.ts'
import { sameJson } from '../../../core/base/same.ts'
import { coverPhotoText } from '../../../core/cover/photo-texts.ts'
import { type CoverCrop, type CoverPhoto, cropInPixels, cropToThousandths } from '../../../core/cover/photo.ts'
import { imageDataUrl } from '../../../core/images/stored.ts'
import { translate } from '../../../core/texts/translate.ts'
import { SmallButton } from '../../../ui/controls/small-button.tsx'
import { KitSheet } from '../../../ui/overlays/dialogs.tsx'
import { useClosedWithPage } from '../../../ui/overlays/floating.tsx'
import { isTouchForm } from '../../../ui/state/device.ts'
import { useWindowRoom } from '../../frame/page-frame.tsx'

/**
 * The side column is added to the dialog's width and taken from the photo's room, so both sums
 * must use the same number.
 */
const SIDE_COLUMN = 240
const PADDING = 52

interface CropDialogProps {
  readonly photo: CoverPhoto
  /**
   * Null means that no crop has been stored; `cropInPixels` turns either case into a square to
   * begin with.
   */
  readonly start: CoverCrop | null
  /** It has just been chosen: leaving it as it is means it, too. */
  readonly isNew: boolean
  /**
   * While this is true, neither the button nor leaving the dialog sends the crop again.
   */
  readonly busy: boolean
  readonly error: string
  readonly onCancel: () => void
  readonly onUse: (crop: CoverCrop) => void
}

/**
 * The frame is held in the photo's own pixels. Dragging, pinching, the wheel and the slider all
 * pass through `changed`, which keeps it inside; it becomes thousandths only when handed to
 * `onUse`.
 */
export function CoverCropDialog({ photo, start, isNew, busy, error, onCancel, onUse }: CropDialogProps) {
  const { w, h } = photo
  // A square can be no larger than the photo's shorter side. A photo of 4000 by 3000 allows sides
  // from 600 to 3000.
  const largest = Math.min(w, h)
  const smallest = Math.max(1, 0.2 * largest)
  /** Moved, given another side about its centre, and kept in the photo. In the photo's pixels. */
  function changed({ x, y, s }: CoverCrop, side: number, dx = 0, dy = 0): CoverCrop {
    // The side is limited first, so that `w - next` and `h - next` cannot be negative. In a photo
    // of 4000 by 3000, a square of 1000 at x 3000 that grows to 2000 would start at 2500 to keep
    // its centre, and is pushed back to 2000.
    const next = clamp(side, smallest, largest)
    return { x: clamp(x + dx + (s - next) / 2, 0, w - next), y: clamp(y + dy + (s - next) / 2, 0, h - next), s: next }
  }
  // The stored crop goes through the same limits as later changes. Otherwise a mere correction
  // could look like a change when the frame is compared on leaving.
  const [begun] = useState(() => {
    const stored = cropInPixels(w, h, start)
    return changed(stored, stored.s)
  })
  const [frame, setFrame] = useState(begun)
  const take = () => onUse(cropToThousandths(w, h, frame))
  /** It closes once that is stored. */
  const leave = () => {
    // An untouched frame lets the dialog close. A touched one is handed over and the answer is
    // false, so the dialog waits for its owner to take it away. While busy it waits without
    // sending twice.
    const isTouched = isNew || !sameJson(frame, begun)
    if (isTouched && !busy) take()
    return !isTouched
  }
  useClosedWithPage(() => void leave())
  // Each movement renders the dialog again, and the address of the whole photo need not be built
  // anew for that.
  const source = useMemo(() => imageDataUrl(photo), [photo])

  const room = useWindowRoom()
  const base = isTouchForm() ? 480 : 420
  // In a low, wide window the controls go beside the photo. A window of 800 by 400 qualifies, as
  // 800 is over 520, and the box becomes the least of 420, 476 and 230.
  const beside = room.height < 560 && room.width >= Math.max(460, 1.3 * room.height)
  const aside = beside ? SIDE_COLUMN : 0
  const box = Math.max(120, Math.floor(Math.min(base, room.width - 84 - aside, room.height - (beside ? 170 : 300))))
  // Screen pixels for each pixel of the photo. The longer side decides, so the whole photo fits in
  // the box.
  const k = box / Math.max(w, h)

  const pointers = useRef(new Map<number, Point>())
  function follow({ pointerId, clientX: x, clientY: y }: PointerEvent) {
    const down = pointers.current
    const before = down.get(pointerId)
    // A mouse also moves without being pressed; only pointers that went down on the area are
    // followed.
    if (!before) return
    // The distance between the first two pointers, or 0 while there is only one.
    const apart = () => {
      const [a, b] = down.values()
      return b ? Math.hypot(a!.x - b.x, a!.y - b.y) : 0
    }
    // This must be measured before the new position is put in the map, or both distances would be
    // equal.
    const from = apart()
    down.set(pointerId, { x, y })
    const to = apart()
    // One pointer moves the frame, with screen distances divided by `k`. Two change its size:
    // fingers going from 100 to 110 apart turn a side of 1000 into 1100. Fingers that were within
    // 4 pixels are ignored, since so small a divisor would make the frame jump. The updates build
    // on the latest frame, as several moves can arrive before a render.
    if (down.size === 1) setFrame((now) => changed(now, now.s, (x - before.x) / k, (y - before.y) / k))
    else if (from > 4 && to > 0) setFrame((now) => changed(now, (now.s * to) / from))
  }

  return (
    <KitSheet label={coverPhotoText('cropTitle')} width={base + PADDING + aside} onClose={onCancel} onLeave={leave}>
      <div className={beside ? 'cp-dialog beside' : 'cp-dialog'}>
        <header>
          <h2>{coverPhotoText('cropTitle')}</h2>
          <p>{coverPhotoText('cropHint')}</p>
        </header>
        <div
          className="cp-area"
          style={{ width: box, height: box }}
          onPointerDown={({ currentTarget, pointerId, clientX: x, clientY: y }) => {
            // With the capture, moves keep arriving when the pointer leaves the area. Losing it,
            // which also follows a release or a cancel, is what removes the pointer from the map.
            currentTarget.setPointerCapture(pointerId)
            pointers.current.set(pointerId, { x, y })
          }}
          onPointerMove={follow}
          onLostPointerCapture={({ pointerId }) => pointers.current.delete(pointerId)}
          onWheel={({ deltaY }) => setFrame((now) => changed(now, now.s * Math.exp(deltaY / 400)))}
        >
          <div style={{ width: w * k, height: h * k }}>
            <img alt="" draggable={false} src={source} />
            <i style={{ left: frame.x * k, top: frame.y * k, width: frame.s * k, height: frame.s * k }} />
          </div>
        </div>
        <input
          type="range"
          className="qm-ui"
          aria-label={coverPhotoText('frameSize')}
          min={smallest}
          max={largest}
          step="any"
          value={largest - frame.s + smallest}
          onChange={({ target }) => setFrame(changed(frame, largest - target.valueAsNumber + smallest))}
        />
        <p className="cp-note" role={error ? 'alert' : undefined}>
          {error || coverPhotoText('note')}
        </p>
        <footer>
          <SmallButton onClick={onCancel}>{translate('취소')}</SmallButton>
          <SmallButton tone="primary" disabled={busy} onClick={take}>
            {coverPhotoText('use')}
          </SmallButton>
        </footer>
      </div>
    </KitSheet>
  )
}
