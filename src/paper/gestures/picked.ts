// What handwriting and text boxes share while one of them is picked: its keys come before those of the window, and Escape, back or a press elsewhere lets go of it.
import { useEffect } from 'react'
import { registerBackTarget } from '../../ui/input/back-targets.ts'
import { isComposing } from '../../ui/input/composition.ts'
import { isEditableTarget, isOverlayOpen } from '../../ui/input/focus.ts'
import { useEscape, useLatest } from '../../ui/overlays/floating.tsx'

/** In units of the page. */
export const NUDGE_STEP = 10.065
/** Screen pixels that a press may wander before it drags. */
export const DRAG_SLOP = 4

const ARROWS: Readonly<Record<string, readonly [number, number]>> = {
  ArrowLeft: [-1, 0],
  ArrowRight: [1, 0],
  ArrowUp: [0, -1],
  ArrowDown: [0, 1],
}

/** The steps across and down of an arrow key; five with Shift. */
export function nudgeOf({ key, shiftKey }: KeyboardEvent): readonly [number, number] | null {
  const way = ARROWS[key]
  const steps = shiftKey ? 5 : 1
  return way ? [way[0] * steps, way[1] * steps] : null
}

export interface Picked {
  /** Selects the elements of what is picked. */
  readonly own: string
  /** True when it took the key. */
  readonly onKey: (event: KeyboardEvent) => boolean
  readonly letGo: () => void
  /** What copying takes. */
  readonly words?: () => string
  /** For Escape and back, where they do not let go of it. */
  readonly leave?: () => void
}

export function usePicked(picked: Picked): void {
  const latest = useLatest(picked)
  useEscape(() => void (picked.leave ?? picked.letGo)())
  useEffect(() => registerBackTarget(() => true), [])
  useEffect(() => {
    const listeners = new AbortController()
    const options = { capture: true, signal: listeners.signal }
    const onKey = (event: KeyboardEvent) => {
      if (event.defaultPrevented || event.ctrlKey || event.metaKey || event.altKey || isComposing(event)) return
      if (isEditableTarget(event.target) || isOverlayOpen() || document.querySelector('main[inert]')) return
      if (!latest.current.onKey(event)) return
      event.preventDefault()
      event.stopPropagation()
    }
    const onPress = ({ target }: PointerEvent) => {
      const { own, letGo } = latest.current
      if (!isOverlayOpen() && !(target instanceof Element && target.closest(own))) letGo()
    }
    const onCopy = (event: ClipboardEvent) => {
      const words = isEditableTarget(event.target) || getSelection()!.toString() ? '' : latest.current.words?.()
      if (!words) return
      event.preventDefault()
      event.clipboardData!.setData('text/plain', words)
    }
    addEventListener('keydown', onKey, options)
    addEventListener('copy', onCopy, options)
    addEventListener('pointerdown', onPress, options)
    return () => listeners.abort()
  }, [latest])
}
