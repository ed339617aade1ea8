// Numbers whose changed figures roll on to the new ones.
import { useEffect, useState } from 'react'
import { prefersReducedMotion } from '../input/motion.ts'
import './rolling-digits.css'

export interface Roll {
  readonly prev: string
  /** Places of the new text that changed, counted in whole characters. */
  readonly changed: readonly number[]
  readonly dir: 'up' | 'down'
  /** Grows with every roll, so that the next one starts anew. */
  readonly key: number
}

/** A little longer than the movement itself. */
const ROLL_MS = 320

/** Texts are compared from their right ends: the 9 of "9" stood where "10" has its 0. */
export function previousCharAt(prev: string, next: string, at: number): string {
  const [before, after] = [Array.from(prev), Array.from(next)]
  return before[at - (after.length - before.length)] ?? ''
}

export function changedCharIndexes(prev: string, next: string): number[] {
  return Array.from(next).flatMap((char, at) => (previousCharAt(prev, next, at) === char ? [] : at))
}

export function rollDirection(prev: number | undefined, next: number | undefined): Roll['dir'] {
  return prev !== undefined && next !== undefined && next < prev ? 'down' : 'up'
}

/** The roll from the text shown before to this one, while it runs. `value` tells the direction. */
export function useRollingDigits(text: string, value?: number): Roll | null {
  const [seen, setSeen] = useState<{ text: string; value: number | undefined; roll: Roll | null; rolls: number }>({
    text,
    value,
    roll: null,
    rolls: 0,
  })
  let { roll } = seen
  if (seen.text !== text) {
    const key = seen.rolls + 1
    const changed = changedCharIndexes(seen.text, text)
    roll = prefersReducedMotion() ? null : { prev: seen.text, changed, dir: rollDirection(seen.value, value), key }
    // While drawing, so that the first picture of the new text rolls already.
    setSeen({ text, value, roll, rolls: key })
  } else if (seen.value !== value) setSeen({ ...seen, value })

  useEffect(() => {
    if (!roll) return
    const timer = setTimeout(() => setSeen((now) => (now.roll === roll ? { ...now, roll: null } : now)), ROLL_MS)
    return () => clearTimeout(timer)
  }, [roll])
  return roll
}
