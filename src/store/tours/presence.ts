// The lock between whatever pops up by itself: who is speaking to the person at the start, so that tours, news and the first run keep out
// of each other's way.
import { useStore } from 'zustand'
import { createStore } from 'zustand/vanilla'

export type GuidePhase = 'idle' | 'intro' | 'running' | 'outro' | 'resume'

interface Presence {
  /** The desktop's tour, from its start until the person's own page is back. */
  readonly plannerTour: boolean
  /** Of the touch forms' tour. */
  readonly guidePhase: GuidePhase
  /** Stays set: after a card of news no tour offers itself in this window. */
  readonly newsCardShown: boolean
  /** The plan of a partner is being fetched or offered: the first run waits. */
  readonly partnerFlowBusy: boolean
}

export const tourPresence = createStore<Presence>(() => ({
  plannerTour: false,
  guidePhase: 'idle',
  newsCardShown: false,
  partnerFlowBusy: false,
}))

export const useTourPresence = <T>(selector: (presence: Presence) => T): T => useStore(tourPresence, selector)

/** The touch tour covers the screen; its question whether to go on does not. */
export const guideTourShowing = ({ guidePhase } = tourPresence.getState()): boolean =>
  guidePhase !== 'idle' && guidePhase !== 'resume'

export const anyTourUp = ({ plannerTour, guidePhase } = tourPresence.getState()): boolean =>
  plannerTour || guidePhase !== 'idle'

export const noteNewsCardShown = (): void => tourPresence.setState({ newsCardShown: true })
export const setPartnerFlowBusy = (partnerFlowBusy: boolean): void => tourPresence.setState({ partnerFlowBusy })
