import type { DayKey } from '../../core/records/types.ts'
import { isTouchForm } from '../../ui/state/device.ts'
import { endEdit, endEditForForm } from '../../ui/state/editing.ts'
import { type Anchor, overlayStore } from '../../ui/state/overlay-requests.ts'

/** Opens the D-days of a day. Whoever asks for them may write a new one at once, before the form is there. */
export function openDDays(day: DayKey | null, anchorY: number | null = null, anchor?: Anchor): void {
  if (isTouchForm()) endEdit()
  else endEditForForm()
  overlayStore.getState().openDDay(day, anchorY, anchor)
}
