// Whether a menu or a dialog lies over a part of the window. A window that stands above that part makes way for it.
import { useEffect, useState } from 'react'
import type { Rect } from '../../core/base/rect.ts'
import { rectsOverlap } from '../../core/window/rects.ts'
import { overlayPlace } from './floating.tsx'

const PANELS = '[role="dialog"], [role="alertdialog"], [role="menu"]'

export function useOverlayOver(part: Rect | null): boolean {
  const [over, setOver] = useState(false)
  useEffect(() => {
    if (!part) return
    const place = overlayPlace()
    const look = () =>
      setOver([...place.querySelectorAll(PANELS)].some((panel) => rectsOverlap(panel.getBoundingClientRect(), part)))
    const changes = new MutationObserver(look)
    // A panel may find its place after it has come.
    changes.observe(place, { childList: true, subtree: true, attributeFilter: ['style'] })
    look()
    return () => {
      changes.disconnect()
      setOver(false)
    }
  }, [part])
  return over
}
