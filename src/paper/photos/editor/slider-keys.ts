// The arrow keys on a slider.
import type { KeyboardEvent } from 'react'

const STEPS: Readonly<Record<string, number>> = { ArrowUp: 1, ArrowRight: 1, ArrowDown: -1, ArrowLeft: -1 }

/** Takes the key when it is an arrow; 0 for any other. */
export function sliderStep(event: KeyboardEvent): number {
  const step = STEPS[event.key] ?? 0
  if (step) event.preventDefault()
  return step
}
