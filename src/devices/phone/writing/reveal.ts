// Keeps the line that is being written above the soft keyboard and its bar.
import { deviceStore } from '../../../ui/state/device.ts'
import { editStore } from '../../../ui/state/editing.ts'
import { caretRectOf, followWriting, writtenOn } from '../../touch/caret-line.ts'
import { activePaperCamera } from '../camera/paper-camera.ts'

/** Answers the function that stops it. */
export function revealFocusedField(): () => void {
  const { soon, stop } = followWriting(() => {
    const paper = document.querySelector('.ph-viewport')
    const field = paper && writtenOn(paper)
    if (!field) return
    const { x, y, width, height } = field.getBoundingClientRect()
    const rect = { x, y, width, height }
    activePaperCamera()?.reveal(rect, editStore.getState().key !== null, () => caretRectOf(field, rect))
  })
  const stops = [
    stop,
    deviceStore.subscribe(
      (now, before) => (now.keyboard !== before.keyboard || now.viewport !== before.viewport) && soon(),
    ),
    editStore.subscribe(({ key }, before) => {
      if (key === before.key) return
      if (key !== null) return soon()
      // A tap from one field into another ends an edit on its way.
      requestAnimationFrame(() => editStore.getState().key === null && activePaperCamera()?.comeBack())
    }),
  ]
  return () => {
    for (const each of stops) each()
  }
}
