// Keeps the line that is being written above the soft keyboard and its bar.
import type { CameraPose } from '../../../core/touch/camera-pose.ts'
import { rectOf } from '../../../paper/tools/open-date-menu.ts'
import { deviceStore } from '../../../ui/state/device.ts'
import { editStore } from '../../../ui/state/editing.ts'
import { caretRectOf, closerToWrite, followWriting, writtenOn } from '../../touch/caret-line.ts'
import { followHand } from '../../touch/hand-rest.ts'
import { activePaperCamera, type PaperCamera } from '../camera/paper-camera.ts'

/** Of the screen's width. */
const MOST_ROOM = 0.85

/** A pad or a text box may be written on with the whole page in view. Answers whether the camera has come closer. */
function comeCloser(field: Element, camera: PaperCamera): boolean {
  const closer = camera.view === 'page' && closerToWrite(field)
  if (!closer) return false
  const box = rectOf(field.closest('[data-paper-pad], [data-text-box]') ?? field)
  const share = (box.width * closer) / camera.aims.pageArea.width
  return camera.approach(box, Math.min(MOST_ROOM, share)) !== null
}

/** Answers the function that stops it. */
export function revealFocusedField(): () => void {
  let closer = false
  const { soon, stop } = followWriting(() => {
    const paper = document.querySelector('.ph-viewport')
    const field = paper && writtenOn(paper)
    const camera = activePaperCamera()
    if (!field || !camera) return
    const writing = editStore.getState().key !== null
    if (writing && comeCloser(field, camera)) closer = true
    const rect = rectOf(field)
    camera.reveal(rect, writing, () => caretRectOf(field, rect))
  })
  /** Where the page lay when the writing ended, until it has come back. */
  let left: { readonly pose: CameraPose | undefined } | null = null
  const comeBack = () => {
    const camera = activePaperCamera()
    if (!left || !camera || hand.isNear()) return
    // Whoever has moved the page meanwhile wants it there.
    camera.comeBack(closer && left.pose === camera.stage.pose ? 'page' : undefined)
    closer = false
    left = null
  }
  const hand = followHand(comeBack)
  const stops = [
    stop,
    hand.stop,
    deviceStore.subscribe(
      (now, before) => (now.keyboard !== before.keyboard || now.viewport !== before.viewport) && soon(),
    ),
    editStore.subscribe(({ key }, before) => {
      if (key === before.key) return
      left = key === null ? { pose: activePaperCamera()?.stage.pose } : null
      if (key !== null) return soon()
      // A tap from one field into another ends an edit on its way.
      requestAnimationFrame(comeBack)
    }),
  ]
  return () => {
    for (const each of stops) each()
  }
}
