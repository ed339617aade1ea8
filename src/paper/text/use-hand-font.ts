// The handwriting of what is being drawn. A window may show pages of several planners, and each may have its own.
import { createContext, useContext, useLayoutEffect, useState, useSyncExternalStore } from 'react'
import { bookHandFont, handFontValue } from '../../core/lettering/current-font.ts'
import { type HandFont, type HandFontId, handFontOf } from '../../core/lettering/fonts.ts'
import type { ExtBag } from '../../core/records/types.ts'
import { holdPicturesFor } from '../../ui/first-need.tsx'
import { deviceHandFont, isHandFontLoaded, loadHandFontOnce } from './hand-font-loader.ts'

/** Given by each page; null outside of pages, where the window's handwriting holds. */
export const HandContext = createContext<HandFontId | null>(null)

export function useHandFontId(): HandFontId {
  const ofWindow = useSyncExternalStore(handFontValue.subscribe, handFontValue.get)
  return useContext(HandContext) ?? ofWindow
}

/** What is on a page passes this to whatever measures or sizes its handwriting. */
export const useHand = (): HandFont => handFontOf(useHandFontId())

/** The handwriting that a planner other than the window's asks for. */
export const handOfPlanner = (ext: ExtBag): HandFontId => bookHandFont(ext) ?? deviceHandFont()

/** The wanted handwriting once its face is there; until then, and without a wish, the window's. */
export function useLoadedHand(wanted: HandFontId | null): HandFontId {
  const ofWindow = useSyncExternalStore(handFontValue.subscribe, handFontValue.get)
  const [arrived, setArrived] = useState<HandFontId | null>(null)
  const ready = wanted !== null && (arrived === wanted || isHandFontLoaded(wanted))
  useLayoutEffect(() => {
    if (wanted && !ready) holdPicturesFor(loadHandFontOnce(wanted).then((loaded) => loaded && setArrived(wanted)))
  }, [wanted, ready])
  return ready ? wanted : ofWindow
}
