// Tells the host that the picture may be taken.
import { useEffect } from 'react'
import { getBridge } from '../../bridge/current.ts'
import { partsLoaded } from '../../ui/first-need.tsx'

const frame = () => new Promise((drawn) => requestAnimationFrame(drawn))

/** Once `ready` is true: waits for the fonts and until everything has been painted. */
export function useSnapReady(ready: boolean): void {
  useEffect(() => {
    if (!ready) return
    let current = true
    void (async () => {
      await partsLoaded()
      await document.fonts.ready
      await frame()
      await frame()
      if (current) getBridge().snap.ready()
    })()
    return () => void (current = false)
  }, [ready])
}
