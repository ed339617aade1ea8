// Esc is for what was asked for also while that is on its way: it stays away, and its person goes on with what was there before.
import { useLayoutEffect, useRef } from 'react'
import { interruptedWriting, type LeftWriting, turnBackTo } from '../state/editing.ts'
import { takeEscape, useEscape } from './floating.tsx'

function useTurningAway(turnAway: () => void, isAsked: boolean): boolean {
  const left = useRef<LeftWriting | null>(null)
  useLayoutEffect(() => void (left.current = isAsked ? interruptedWriting() : null), [isAsked])
  useEscape(() => {
    turnAway()
    turnBackTo(left.current)
  }, isAsked)
  return isAsked
}

/** For an overlay whose code comes with its first request. */
export const untilEscape = (turnAway: () => void, useAsked: () => boolean) =>
  function useUntilEscape(): boolean {
    return useTurningAway(turnAway, useAsked())
  }

/** The same for a menu or popover. */
export const useUntilClosed = ({ onClose }: { readonly onClose: () => void }): boolean => useTurningAway(onClose, true)

/** For a menu whose rows have to be fetched; null once its person has turned away from it. */
export async function unlessEscaped<Rows>(rows: Promise<Rows>): Promise<Rows | null> {
  const left = interruptedWriting()
  let isWanted = true
  const letGo = takeEscape(() => {
    letGo()
    isWanted = false
    turnBackTo(left)
  })
  try {
    const found = await rows
    return isWanted ? found : null
  } finally {
    letGo()
  }
}
