// Whether the drawer is out, and which of its tabs. The palette, a window of its own, learns it through the shared state.
import { createStore } from 'zustand/vanilla'
import { coverEditorStore } from '../../../store/cover-editor/state.ts'
import { deviceChoice } from '../../../store/device/device-choice.ts'
import { setSharedStore, sharedStore } from '../../../store/shared/view-state.ts'
import { galleryOpenStore } from '../../../ui/state/gallery.ts'
import { storeHook } from '../../../ui/state/store-hook.ts'

export type DrawerTab = 'pad' | 'deco'

export const padDrawerStore = createStore<{ readonly open: DrawerTab | null }>(() => ({ open: null }))
export const usePadDrawerTab = () => useDrawer(({ open }) => open)
const useDrawer = storeHook(padDrawerStore)

const lastTab = deviceChoice<DrawerTab>('quillmoor.drawer.lastTab', {
  read: (stored) => (stored === 'deco' ? 'deco' : 'pad'),
  write: (tab) => tab,
})

function show(open: DrawerTab | null): void {
  if (open) lastTab.set(open)
  if (padDrawerStore.getState().open !== open) padDrawerStore.setState({ open })
  const { ext } = sharedStore.getState()
  if ((ext.padBar ?? null) !== open) setSharedStore({ ext: { padBar: open } })
}

export const openPadDrawer = (tab: DrawerTab) => show(tab)
export const closePadDrawer = () => show(null)
export const togglePadDrawerTab = (tab: DrawerTab) => show(padDrawerStore.getState().open === tab ? null : tab)
export const togglePadDrawer = () => show(padDrawerStore.getState().open ? null : lastTab.get())

// The shelf has no paper to stick anything to.
sharedStore.subscribe((now, before) => now.ext.deskHome === true && before.ext.deskHome !== true && closePadDrawer())
// The cover editor and the gallery lie over the paper.
for (const cover of [coverEditorStore, galleryOpenStore])
  cover.subscribe((now, before) => now.open && !before.open && closePadDrawer())
