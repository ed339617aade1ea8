// The planner window of a phone or a tablet. Each form comes with its own code and style sheet.
import type { ComponentType } from 'react'
import { loadStampWeights } from '../../paper/text/font-waits.ts'
import { deviceKindFor } from '../../ui/state/device.ts'

export async function loadTouchRoot(): Promise<ComponentType> {
  // The round letters of these forms. With its heaviest weight alone digits would stand out from the Hangul beside them.
  await loadStampWeights()
  if (deviceKindFor(true, screen) === 'phone') return (await import('./phone-main-view.tsx')).PhoneMainView
  return (await import('./tablet-main-view.tsx')).TabletMainView
}
