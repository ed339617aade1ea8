// The keys of the crop step.
import { flipCrop, panCrop, rotateCropQuarter, tiltCropBy, zoomCrop } from '../../../core/photos/crop.ts'
import type { PhotoCrop } from '../../../core/photos/record.ts'
import { keyCodeOf } from '../../../ui/input/key-code.ts'
import { nudgeOf } from '../../gestures/picked.ts'
import type { CropEditing } from './crop-history.ts'

/**
 * Zooming out uses the inverse, so one press each way cancels out unless `zoomCrop` meets a limit.
 */
const ZOOM = 1.15

/** True when it took the key. `boxWidth` is the crop's width on the screen. */
export function handleCropKey(
  event: KeyboardEvent,
  { W, H, change, undo, redo }: CropEditing,
  boxWidth: number,
): boolean {
  const code = keyCodeOf(event)
  // With Ctrl or Meta only undo and redo are taken. Other combinations return false before the
  // plain keys are looked at, so Ctrl+R does not turn the picture.
  if (event.ctrlKey || event.metaKey) {
    const way = code === 'KeyZ' ? (event.shiftKey ? redo : undo) : code === 'KeyY' ? redo : null
    way?.()
    return way !== null
  }
  // Tilts count in tenths of a degree: 0.1° for a press, 1° with Shift.
  const steps = event.shiftKey ? 10 : 1
  const zoom = (factor: number) => (crop: PhotoCrop) => zoomCrop(crop, factor, W, H)
  const tilt = (way: number) => (crop: PhotoCrop) => tiltCropBy(crop, crop.a + way * steps, W, H)
  const keys: [names: readonly string[], next: (crop: PhotoCrop) => PhotoCrop][] = [
    [['+', '='], zoom(ZOOM)],
    [['-', '_'], zoom(1 / ZOOM)],
    [['KeyR'], (crop) => rotateCropQuarter(crop, W, H)],
    [['KeyF'], (crop) => flipCrop(crop, W, H)],
    [['[', '{'], tilt(-1)],
    [[']', '}'], tilt(1)],
    [['0'], (crop) => tiltCropBy(crop, 0, W, H)],
  ]
  // Only the direction of the nudge is used. One step is one pixel on the screen: with a box 300
  // wide and a crop 600 wide, 1/300 × 600 moves it by 2 picture pixels. Without a nudge, `across`
  // is undefined.
  const [across, down] = (nudgeOf(event) ?? []).map((way) => (Math.sign(way) * steps) / boxWidth)
  const pan = (crop: PhotoCrop) => panCrop(crop, across! * crop.w, down! * crop.w, W, H)
  const next =
    across === undefined ? keys.find(([names]) => names.includes(event.key) || names.includes(code))?.[1] : pan
  if (!next || event.altKey) return false
  // Not passing, so each press that alters the crop can be undone by itself.
  change(next)
  return true
}
