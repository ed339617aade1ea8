// Whether the gallery of all pages lies over the planner window.

import { createStore } from 'zustand/vanilla'
import { isEditable } from '../../store/kernel.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { lockedNow } from '../../store/shared/lock.ts'
import { sharedStore } from '../../store/shared/view-state.ts'
import { makeWay } from '../overlays/floating.tsx'
import { composerSheetStore } from './composer.ts'
import { isTouchForm } from './device.ts'
import { endEdit, endEditForForm } from './editing.ts'
import { overlayStore } from './overlay-requests.ts'
import { storeHook } from './store-hook.ts'

export const galleryOpenStore = createStore(() => ({ open: false, toSearch: false }))
const useGalleryOpenState = storeHook(galleryOpenStore)

export const useGalleryOpen = (): boolean => useGalleryOpenState(({ open }) => open)
export const galleryListOpen = (): boolean => galleryOpenStore.getState().open
export const closeGalleryList = (): void => galleryOpenStore.setState({ open: false })

export const openedToSearch = (): boolean => galleryOpenStore.getState().toSearch

/** Who opens it to search may begin with a digit or a sign that is a key of the pages otherwise. */
export function openGalleryList({ toSearch = false } = {}): void {
  if (!isEditable(plannerStore.getState()) || lockedNow() || sharedStore.getState().folded) return
  // It would cover the wizard, which takes no keys then.
  if (composerSheetStore.getState().open) return
  // The gallery shows the planner as it is at this moment.
  makeWay(isTouchForm() ? endEdit : endEditForForm)
  overlayStore.getState().close()
  plannerStore.writeDrafts()
  galleryOpenStore.setState({ open: true, toSearch })
}

/** It lists one planner, and needs the whole window. The answer ends it. */
export function closeGalleryWithPlanner(): () => void {
  const stops = [
    plannerStore.subscribe(({ dataOf }, before) => dataOf !== before.dataOf && closeGalleryList()),
    sharedStore.subscribe(({ folded }) => folded && closeGalleryList()),
  ]
  return () => stops.forEach((stop) => stop())
}
