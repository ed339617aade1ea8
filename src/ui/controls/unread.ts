// A field that reads its words as a day or an amount keeps what stood there before while it cannot read them.
import { type RefObject, useEffect, useState } from 'react'
import { isEnterKey } from '../input/composition.ts'
import { useLatest } from '../overlays/floating.tsx'
import { informAt } from '../overlays/inform.ts'

/**
 * `fault` says why the words in the field cannot be read. With Enter they go nowhere: that is told, and they stay until what is typed next takes
 * their place.
 */
export function useUnreadKept(field: RefObject<HTMLInputElement | null>, fault: string | undefined): void {
  const latest = useLatest(fault)
  useEffect(() => {
    const input = field.current
    const keep = (event: KeyboardEvent) => {
      if (!latest.current || !isEnterKey(event)) return
      // Its form would go on without them.
      event.preventDefault()
      event.stopPropagation()
      informAt(input, latest.current)
      input!.select()
    }
    input?.addEventListener('keydown', keep)
    return () => input?.removeEventListener('keydown', keep)
  }, [field, latest])
}

/**
 * For a field that forgets such words as it is left. Whoever is led away from them is told at the field, also when that goes with them. Answers
 * what tells it, for a field that stays.
 */
export function useUnreadTold(field: RefObject<HTMLInputElement | null>, fault: string | undefined): () => void {
  useUnreadKept(field, fault)
  const untold = useLatest(fault)
  const [tell] = useState(() => () => {
    if (untold.current) informAt(field.current, untold.current)
    untold.current = undefined
  })
  useEffect(() => tell, [tell])
  return tell
}
