// Keeps the line that is being written above the soft keyboard and its bar.
import { clamp } from '../../../core/base/numbers.ts'
import type { Rect } from '../../../core/base/rect.ts'
import { isEditableTarget } from '../../../ui/input/focus.ts'
import { deviceStore } from '../../../ui/state/device.ts'
import { editStore } from '../../../ui/state/editing.ts'
import { activePaperCamera } from '../camera/paper-camera.ts'

/** Answers the function that stops it. */
export function revealFocusedField(): () => void {
  let frame = 0
  const soon = (run: () => void) => {
    cancelAnimationFrame(frame)
    frame = requestAnimationFrame(run)
  }
  const look = () => {
    const field = document.activeElement as HTMLElement
    if (!isEditableTarget(field) || !field.closest('.ph-viewport')) return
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

const WRAPPING =
  'box-sizing width padding border-width border-style font-family font-size font-style font-weight font-kerning font-feature-settings letter-spacing word-spacing line-height text-align text-indent tab-size word-break overflow-wrap'

/** The caret's line on the screen, found by laying the text before it out once more. */
function caretRectOf(field: HTMLElement, shown: Rect): Rect | null {
  if (!(field instanceof HTMLTextAreaElement) || field.offsetWidth === 0) return null
  const look = getComputedStyle(field)
  const line = Number.parseFloat(look.lineHeight)
  if (!(line > 0)) return null
  const mirror = document.createElement('div')
  for (const name of WRAPPING.split(' ')) mirror.style.setProperty(name, look.getPropertyValue(name))
  Object.assign(mirror.style, { position: 'fixed', left: '-99999px', top: '0', whiteSpace: 'pre-wrap' })
  const marker = document.createElement('span')
  marker.append('\u200b')
  mirror.append(field.value.slice(0, field.selectionEnd), marker)
  document.body.append(mirror)
  const top = marker.offsetTop + (marker.offsetHeight - line) / 2 - field.scrollTop
  mirror.remove()
  const scale = shown.height / field.offsetHeight
  return { ...shown, y: shown.y + clamp(top, 0, field.offsetHeight - line) * scale, height: line * scale }
}
