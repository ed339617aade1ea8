// What can be chosen for a pad or sticker that lies somewhere, and taking it away.
import type { LineAlign } from '../../core/lettering/ruled-text.ts'
import type { PadSize } from '../../core/pads/geometry.ts'
import { stickerAngle, stickerScale } from '../../core/pads/placing.ts'
import { normalizeDeco, normalizePad } from '../../core/pads/records.ts'
import type { TextSize } from '../../core/pads/text-region.ts'
import { padText } from '../../core/pads/texts.ts'
import { extRecord } from '../../core/records/ext-bag.ts'
import type { ExtRecord } from '../../core/records/types.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { copyText } from '../../ui/input/copying.ts'
import { tellUndoable } from './notices.ts'
import { clearPadSelection, type PaperItemRef } from './selection.ts'
import { noteLookUsed } from './sticking.ts'
import { dropPadWriting, recordOf } from './writing.ts'

const { pads } = plannerStore
const change = ({ bookId, ns, id }: PaperItemRef, fields: ExtRecord) => pads.change(bookId, ns, id, fields)

export const setPadSize = (pad: PaperItemRef, sz: PadSize) => change(pad, { sz })
/**
 * Unfolded is stored as null, not as false.
 */
export const setPadFold = (pad: PaperItemRef, on: boolean) => change(pad, { fold: on || null })
/** For a press that folds or unfolds. */
export const togglePadFold = (pad: PaperItemRef) =>
  setPadFold(pad, !plannerStore.asSeen((data) => normalizePad(extRecord(data, pad.ns, pad.id) ?? {}).fold))
/**
 * Alignment and text size have calls of their own in the store and do not go through `change`.
 */
export const setPadAlign = ({ bookId, ns, id }: PaperItemRef, al: LineAlign) => pads.align(bookId, ns, id, al)
export const setPadTextSize = ({ bookId, ns, id }: PaperItemRef, size: TextSize) => pads.textSize(bookId, ns, id, size)

export function setPadLook(pad: PaperItemRef, look: string): boolean {
  // The look is noted as used even if the change that follows answers false.
  noteLookUsed(look)
  return change(pad, { look })
}

/**
 * The percentage passes through `stickerScale` first, so it is the resulting value that is
 * compared and stored.
 */
export const setDecoScale = (sticker: PaperItemRef, percent: number) => setDeco(sticker, 's', stickerScale(percent))
export const setDecoAngle = (sticker: PaperItemRef, degrees: number) => setDeco(sticker, 'r', stickerAngle(degrees))

function setDeco(sticker: PaperItemRef, name: 's' | 'r', value: number): boolean {
  const record = recordOf(sticker)
  // False, with nothing written, when the sticker is gone, the number is not finite or the value
  // is already in force. The comparison uses the normalized record, so a value that normalizing
  // supplies counts as well.
  if (!record || !Number.isFinite(value) || normalizeDeco(record)[name] === value) return false
  // A zero is stored as null: turning a sticker back to 0 degrees writes `{ r: null }`.
  return pads.changeDeco(sticker.bookId, sticker.ns, sticker.id, { [name]: value || null })
}

export function removeItem(item: PaperItemRef): boolean {
  const { kind, bookId, ns, id } = item
  // Comes before the removal, while the record is still there, and happens even if the removal
  // then answers false.
  dropPadWriting(item)
  if (!(kind === 'pad' ? pads.remove(bookId, ns, id) : pads.removeDeco(bookId, ns, id))) return false
  // Reached only after a successful removal, so a failed one keeps the selection and shows no
  // notice.
  clearPadSelection()
  // Only a pad's removal is announced; a sticker goes without a notice.
  if (kind === 'pad') tellUndoable(padText('deleted'), 'trash', true)
  return true
}

export function textOfPad(pad: PaperItemRef): string {
  const text = recordOf(pad)?.text
  // A missing record, or a text that is not a string, reads as empty.
  return typeof text === 'string' ? text : ''
}

export async function copyPadText(pad: PaperItemRef): Promise<boolean> {
  const text = textOfPad(pad)
  // An empty pad answers false and leaves the clipboard as it was.
  return text !== '' && copyText(text)
}
