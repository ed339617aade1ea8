// The day whose skip waits for an answer.

import { createStore } from 'zustand/vanilla'
import type { DayKey } from '../../core/records/types.ts'
import { storeHook } from '../../ui/state/store-hook.ts'

export interface SkipAsk {
  readonly day: DayKey
  /** The view goes on to the next page. */
  readonly follow: boolean
}

export const skipAskStore = createStore<{ readonly ask: SkipAsk | null }>(() => ({ ask: null }))
export const useSkipAsk = storeHook(skipAskStore)
export const closeSkipAsk = (): void => skipAskStore.setState({ ask: null })
