import { useSyncExternalStore } from 'react'
import type { HandFontId } from '../../core/lettering/fonts.ts'
import { handFontValue } from '../../core/lettering/current-font.ts'

/** The handwriting in use, for components that draw or measure it. */
export function useHandFontId(): HandFontId {
  return useSyncExternalStore(handFontValue.subscribe, handFontValue.get)
}
