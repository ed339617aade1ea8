// A page with many parts that is drawn behind a veil: all at once they would hold up the frames in which its window glides.
import { startTransition, useEffect, useLayoutEffect, useState } from 'react'
import { create } from 'zustand'
import { holdPicturesFor } from './first-need.tsx'

const useVeil = create(() => false)

/** While a veil covers the page. It should wait until `arePartsLoading` says no; when it goes, all that is missing comes at once. */
export const setVeiled = (on: boolean): void => useVeil.setState(on)

/** How many of its parts a page draws by now. One that is seen has all of them from the beginning. */
export function usePartByPart(count: number): number {
  const [drawn, setDrawn] = useState(() => (useVeil.getState() ? 1 : Infinity))
  const isPartial = useVeil((veiled) => veiled && drawn < count)
  useLayoutEffect(() => {
    if (isPartial) return holdPictures()
  }, [isPartial])
  useEffect(() => {
    if (!isPartial) return setDrawn(Infinity)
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
