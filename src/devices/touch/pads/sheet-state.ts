// Whether the quick writer is open. A widget's link asks for it by an event of the window.
import { useStore } from 'zustand'
import { createStore } from 'zustand/vanilla'
import { closeAllPadsSheet } from '../../../paper/pads/desk/all-pads-store.ts'
import { plannerStore } from '../../../store/planner-store.ts'

export const QUICK_PAD_EVENT = 'quillmoor:quickPad'

export const quickPadStore = createStore(() => ({ open: false }))
export const useQuickPadOpen = () => useStore(quickPadStore, ({ open }) => open)
export const openQuickPad = (): void => quickPadStore.setState({ open: true })
export const closeQuickPad = (): void => quickPadStore.setState({ open: false })

/** For as long as a touch form shows. A sheet belongs to the planner that it was opened in. */
export function servePadSheets(): () => void {
  addEventListener(QUICK_PAD_EVENT, openQuickPad)
  const stop = plannerStore.subscribe((now, before) => {
    if (before.dataOf === null || now.dataOf === before.dataOf) return
    closeQuickPad()
    closeAllPadsSheet()
  })
  return () => {
    removeEventListener(QUICK_PAD_EVENT, openQuickPad)
    stop()
  }
}
