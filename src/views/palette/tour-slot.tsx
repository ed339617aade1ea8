/*
 * Puts off importing the glow until there is a shared tour.
 */
import { useSharedTour } from '../../store/tours/palette.ts'
import { onFirstNeed } from '../../ui/first-need.tsx'

export const PaletteTourGlow = onFirstNeed(
  async () => (await import('./tour-glow.tsx')).PaletteTourGlow,
  () => useSharedTour() !== null,
)
