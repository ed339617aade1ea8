// The arrow keys in a group of radio buttons: they choose, as in the system's own, and go round at the ends.
import type { KeyboardEvent } from 'react'

const steps: Readonly<Record<string, number>> = { ArrowRight: 1, ArrowDown: 1, ArrowLeft: -1, ArrowUp: -1 }

/** `chosen` and what is handed to `choose` are places in the group; with none chosen it begins at the first. */
export function radioKeys(event: KeyboardEvent<HTMLElement>, chosen: number, choose: (index: number) => void): void {
  const step = steps[event.key]
  const buttons = event.currentTarget.querySelectorAll<HTMLButtonElement>('[role="radio"]:not(:disabled)')
  if (!step || !buttons.length) return
  event.preventDefault()
  event.stopPropagation()
  const next = (Math.max(chosen, 0) + step + buttons.length) % buttons.length
  choose(next)
  buttons[next]!.focus()
}

/** Tab reaches a group once: at what is chosen. */
export const radioTabIndex = (index: number, chosen: number) => (index === Math.max(chosen, 0) ? 0 : -1)
