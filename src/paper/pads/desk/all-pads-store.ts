// Whether the list of all memo pads is open.
import { createStore } from 'zustand/vanilla'
import { storeHook } from '../../../ui/state/store-hook.ts'

/**
 * The state lives outside React, so that plain functions can open the list too, as the notice of
 * showPutBeside does through openAllPadsSheet.
 */
export const allPadsSheetStore = createStore(() => ({ open: false }))
const useAllPadsSheet = storeHook(allPadsSheetStore)

export const useAllPadsOpen = () => useAllPadsSheet(({ open }) => open)
export const openAllPadsSheet = () => allPadsSheetStore.setState({ open: true })
export const closeAllPadsSheet = () => allPadsSheetStore.setState({ open: false })
