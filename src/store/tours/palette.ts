// What the palette knows of a tour, and the tour of the palette.
import { createStore } from 'zustand/vanilla'
import type { PaletteFrames, SharedTour } from '../../core/tours/desktop/topics.ts'
import { useShared } from '../shared/view-state.ts'

export const useSharedTour = (): SharedTour | null =>
  useShared(({ ext }) => (ext.tour as SharedTour | undefined) ?? null)

/** In the planner window: where the palette last said that its buttons are. */
export const paletteFramesStore = createStore<{ readonly palette: PaletteFrames | null }>(() => ({ palette: null }))
