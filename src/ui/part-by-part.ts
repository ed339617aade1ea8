// A page with many parts that is drawn behind a veil: all at once they would hold up the frames in which its window glides.
import { startTransition, useEffect, useLayoutEffect, useState } from 'react'
import { create } from 'zustand'
import { holdPicturesFor } from './first-need.tsx'

/** Each has its own number, none is 0: a page that was whole before it stays so. */
const useVeil = create(() => 0)
let veils = 0

/** While a veil covers the page. It should wait until `arePartsLoading` says no; when it goes, all that is missing comes at once. */
export const setVeiled = (on: boolean): void => useVeil.setState((veil) => (on ? veil || ++veils : 0))

/** What is only laid out ahead waits until the veil has gone. */
export const useIsVeiled = (): boolean => useVeil((veil) => veil !== 0)

/** How many of its parts a page draws by now. One that is seen has all of them from the beginning. */
export function usePartByPart(count: number): number {
  const [begunUnder] = useState(useVeil.getState)
  const [drawn, setDrawn] = useState(1)
  const isPartial = useVeil((veil) => veil !== 0 && veil === begunUnder && drawn < count)
  useLayoutEffect(() => {
    if (isPartial) return holdPictures()
  }, [isPartial])
  useEffect(() => {
    if (!isPartial) return
    const next = requestAnimationFrame(() => startTransition(() => setDrawn(drawn + 1)))
    return () => cancelAnimationFrame(next)
  }, [drawn, isPartial])
  return isPartial ? drawn : count
}

function holdPictures(): () => void {
  let end = () => {}
  holdPicturesFor(new Promise<void>((done) => (end = done)))
  return end
}
