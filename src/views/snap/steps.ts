// For scenes whose state is reached by pressing, as a person would.
import { useEffect, useState } from 'react'
import { useSnapReady } from './ready.ts'

/** Long enough for what a step opened to have unfolded. */
const PAUSE_MS = 350

export const press =
  (selector: string, at = 0) =>
  () =>
    document.querySelectorAll<HTMLElement>(selector)[at]?.click()

/** Takes the steps one after the other, and the picture after the last. */
export function useSceneSteps(makeSteps: () => readonly (() => void)[]): void {
  const [steps] = useState(makeSteps)
  const [taken, setTaken] = useState(0)
  useEffect(() => {
    if (taken > steps.length) return
    const timer = setTimeout(() => {
      steps[taken]?.()
      setTaken(taken + 1)
    }, PAUSE_MS)
    return () => clearTimeout(timer)
  }, [steps, taken])
  useSnapReady(taken > steps.length)
}
