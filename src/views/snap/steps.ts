// For scenes whose state is reached by pressing, as a person would.
import { useEffect, useState } from 'react'
import { useSnapReady } from './ready.ts'

/** Long enough for what a step opened to have unfolded. */
const PAUSE_MS = 350

/** For a step on something that a busy machine has not drawn by then. */
export const notYet = Symbol('not yet')

export const press =
  (selector: string, at = 0) =>
  () =>
    document.querySelectorAll<HTMLElement>(selector)[at]?.click()

/** Takes the steps one after the other, each again while it answers `notYet`, and the picture after the last, once `isDrawn` holds. */
export function useSceneSteps(makeSteps: () => readonly (() => unknown)[], isDrawn = () => true): void {
  const [steps] = useState(makeSteps)
  const [taken, setTaken] = useState(0)
  const [drawn] = useState(() => isDrawn)
  useEffect(() => {
    if (taken > steps.length) return
    const timer = setInterval(() => {
      if (taken === steps.length ? !drawn() : steps[taken]!() === notYet) return
      clearInterval(timer)
      setTaken(taken + 1)
    }, PAUSE_MS)
    return () => clearInterval(timer)
  }, [steps, taken, drawn])
  useSnapReady(taken > steps.length)
}
