// Whether the gallery of all pages lies over the planner window.

import { createStore } from 'zustand/vanilla'
import { leaveCoverEditor } from '../../store/cover-editor/state.ts'
import { isEditable } from '../../store/kernel.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { lockedNow } from '../../store/shared/lock.ts'
import { sharedStore } from '../../store/shared/view-state.ts'
import { makeWay } from '../overlays/floating.tsx'
import { composerSheetStore } from './composer.ts'
import { isTouchForm } from './device.ts'
import { endEdit, endEditForForm, interruptedWriting, type LeftWriting, turnBackTo } from './editing.ts'
import { overlayStore } from './overlay-requests.ts'
import { storeHook } from './store-hook.ts'

interface GalleryOpen {
  readonly open: boolean
  readonly toSearch: boolean
  /** What was written until then. */
  readonly left: LeftWriting | null
}
export const galleryOpenStore = createStore((): GalleryOpen => ({ open: false, toSearch: false, left: null }))
const useGalleryOpenState = storeHook(galleryOpenStore)

export const useGalleryOpen = (): boolean => useGalleryOpenState(({ open }) => open)
export const galleryListOpen = (): boolean => galleryOpenStore.getState().open
export const closeGalleryList = (): void => galleryOpenStore.setState({ open: false })

/** For whoever has chosen nothing there, or turns away before it has come. */
export function goBackFromGallery(): void {
  const { left } = galleryOpenStore.getState()
  closeGalleryList()
  turnBackTo(left)
}

export const openedToSearch = (): boolean => galleryOpenStore.getState().toSearch

/** Who opens it to search may begin with a digit or a sign that is a key of the pages otherwise. */
export function openGalleryList({ toSearch = false } = {}): void {
  if (!isEditable(plannerStore.getState()) || lockedNow() || sharedStore.getState().folded) return
  // It would cover the wizard, which takes no keys then.
  if (composerSheetStore.getState().open) return
  const left = isTouchForm() ? null : interruptedWriting()
  // The gallery shows the planner as it is at this moment.
  makeWay(isTouchForm() ? endEdit : endEditForForm)
  overlayStore.getState().close()
  void leaveCoverEditor()
  plannerStore.writeDrafts()
  galleryOpenStore.setState({ open: true, toSearch, left })
}

/** It lists one planner, and needs the whole window. The answer ends it. */
export function closeGalleryWithPlanner(): () => void {
  const stops = [
    plannerStore.subscribe(({ dataOf }, before) => dataOf !== before.dataOf && closeGalleryList()),
    sharedStore.subscribe(({ folded }) => folded && closeGalleryList()),
  ]
  return () => stops.forEach((stop) => stop())
}
