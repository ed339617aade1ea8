// Tells the host that the picture may be taken.
import { useEffect } from 'react'
import { getBridge } from '../../bridge/current.ts'
import { partsLoaded } from '../../ui/first-need.tsx'
import { nextFrame } from '../../ui/state/waiting.ts'

/** The name in the address of the window. */
export const shownScene = (): string | null => new URLSearchParams(location.search).get('shot')

/** Once `ready` is true: waits for the fonts and until everything has been painted. */
export function useSnapReady(ready: boolean): void {
  useEffect(() => {
    if (!ready) return
    let current = true
    void (async () => {
      await partsLoaded()
      await document.fonts.ready
      await nextFrame()
      await nextFrame()
      if (current) getBridge().snap.ready(shownScene() ?? '')
    })()
    return () => void (current = false)
  }, [ready])
}
