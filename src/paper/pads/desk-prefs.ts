// What the person chose last for new pads, and whether pads and stickers are put out of sight for a while.
import { createStore } from 'zustand/vanilla'
import type { PadSize } from '../../core/pads/geometry.ts'
import { storeHook } from '../../ui/state/store-hook.ts'

export interface DeskPadPrefs {
  readonly lastLook: string | null
  readonly lastSize: PadSize | null
  readonly side: 'l' | 'r'
  readonly hidden: boolean
}

export const deskPadPrefs = createStore<DeskPadPrefs>(() => ({
  lastLook: null,
  lastSize: null,
  side: 'l',
  hidden: false,
}))
export const useDeskPadPrefs = storeHook(deskPadPrefs)

export const deskPadsHidden = () => deskPadPrefs.getState().hidden
export const useDeskPadsHidden = () => useDeskPadPrefs(({ hidden }) => hidden)
export const setDeskPadsHidden = (hidden: boolean) => deskPadPrefs.setState({ hidden })
