// Keeps the line that is being written above the soft keyboard and its bar.
import { deviceStore } from '../../../ui/state/device.ts'
import { editStore } from '../../../ui/state/editing.ts'
import { caretRectOf, writtenOn } from '../../touch/caret-line.ts'
import { activePaperCamera } from '../camera/paper-camera.ts'

/** Answers the function that stops it. */
export function revealFocusedField(): () => void {
  let frame = 0
  const soon = (run: () => void) => {
    cancelAnimationFrame(frame)
    frame = requestAnimationFrame(run)
  }
  const look = () => {
    const paper = document.querySelector('.ph-viewport')
    const field = paper && writtenOn(paper)
    if (!field) return
    const { x, y, width, height } = field.getBoundingClientRect()
    const rect = { x, y, width, height }
    activePaperCamera()?.reveal(rect, editStore.getState().key !== null, () => caretRectOf(field, rect))
  }
  const ask = () => soon(look)
  const listeners = new AbortController()
  for (const name of ['focusin', 'input', 'selectionchange'])
    document.addEventListener(name, ask, { capture: true, signal: listeners.signal })
  const stops = [
    deviceStore.subscribe(
      (now, before) => (now.keyboard !== before.keyboard || now.viewport !== before.viewport) && ask(),
    ),
    editStore.subscribe(({ key }, before) => {
      if (key === before.key) return
      if (key !== null) return ask()
      // A tap from one field into another ends an edit on its way.
      requestAnimationFrame(() => editStore.getState().key === null && activePaperCamera()?.comeBack())
    }),
  ]
  return () => {
    cancelAnimationFrame(frame)
    listeners.abort()
    for (const stop of stops) stop()
  }
}
