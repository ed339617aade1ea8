// A field that reads its words as a day or an amount keeps what stood there before while it cannot read them.
import { type RefObject, useEffect, useState } from 'react'
import { useLatest } from '../overlays/floating.tsx'
import { informAt } from '../overlays/inform.ts'

/**
 * `fault` says why the words in the field cannot be read. Whoever is led away from them is told at the field, also when that goes with them.
 * Answers what tells it, for a field that stays and forgets them.
 */
export function useUnreadTold(field: RefObject<HTMLElement | null>, fault: string | undefined): () => void {
  const untold = useLatest(fault)
  const [tell] = useState(() => () => {
    if (untold.current) informAt(field.current, untold.current)
    untold.current = undefined
  })
  useEffect(() => tell, [tell])
  return tell
}
