// What the planner window does for the sticker book while that is shut.
import { getBridge } from '../../bridge/current.ts'
import { isEditable } from '../../store/kernel.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { refreshStickerCatalog, startStickerCatalog } from '../../store/stickers/catalog.ts'
import { onStickerBookOpen } from '../../store/stickers/opening.ts'
import { openPadDrawer } from '../pads/drawer/drawer-store.ts'

export async function refreshStickers({ book = false } = {}): Promise<void> {
  if (!(await startStickerCatalog())) return
  const { referencesInUse } = await import('../../core/stickers/book.ts')
  await refreshStickerCatalog({ book, inUse: () => referencesInUse(plannerStore.getState().data) })
}

export function serveStickerBook(): () => void {
  // Only an open planner tells which retired pictures are needed.
  const fetchOnce = () => {
    if (!isEditable(plannerStore.getState())) return
    stopWaiting()
    void refreshStickers()
  }
  const stopWaiting = plannerStore.subscribe(fetchOnce)
  fetchOnce()
  // The program may stay open for weeks. The catalog itself knows how seldom to ask.
  const renew = () => void (isEditable(plannerStore.getState()) && refreshStickers())
  addEventListener('focus', renew)
  const stopResume = getBridge().app?.onResume(renew)
  const stopListening = onStickerBookOpen(({ tab }) => openPadDrawer(tab === 'pads' ? 'pad' : 'deco'))
  return () => {
    stopWaiting()
    removeEventListener('focus', renew)
    stopResume?.()
    stopListening()
  }
}
