import { useEffect } from 'react'
import { useLatest } from '../overlays/floating.tsx'

/** `write` runs when its control goes away, also with the window: whoever closes a panel right after typing means the words, too. */
export function useHandOver(write: () => void): void {
  const latest = useLatest(write)
  useEffect(() => {
    const leave = () => latest.current()
    addEventListener('pagehide', leave, true)
    return () => {
      removeEventListener('pagehide', leave, true)
      leave()
    }
  }, [latest])
}
