// A pointer on the open inserted page, for tests and measurements. Points are units of the page.
import type { InkPoint } from '../../core/ink/codec.ts'

export function onScreen([x, y]: InkPoint): { clientX: number; clientY: number } {
  const { left, top, width } = document.querySelector('[data-insert-page]')!.getBoundingClientRect()
  return { clientX: left + (x * width) / 1277, clientY: top + (y * width) / 1277 }
}

/** A stylus unless `init` says otherwise. */
export function pointAt(type: 'down' | 'move' | 'up' | 'cancel', point: InkPoint, init: PointerEventInit = {}): void {
  const at = onScreen(point)
  const pressure = (point[2] ?? 128) / 255
  const event = {
    pointerId: 7,
    pointerType: 'pen',
    buttons: 1,
    bubbles: true,
    cancelable: true,
    pressure,
    ...at,
    ...init,
  }
  const target = type === 'down' ? document.elementFromPoint(at.clientX, at.clientY) : null
  ;(target ?? document.body).dispatchEvent(new PointerEvent(`pointer${type}`, event))
}

export function trace(
  line: readonly InkPoint[],
  init: PointerEventInit = {},
  end: 'up' | 'cancel' | null = 'up',
): void {
  line.forEach((point, index) => pointAt(index ? 'move' : 'down', point, init))
  if (end) pointAt(end, line.at(-1)!, init)
}
