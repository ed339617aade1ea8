// What the menus of the touch forms need of sharing. All else comes with the first sheet.
import { create } from 'zustand'
import { type PagePosition, positionKey } from '../../store/nav/position.ts'
import { onFirstNeed } from '../../ui/first-need.tsx'

/** Sharing is offered for a page that is on screen. */
export const pageElementOf = (position: PagePosition): HTMLElement | null =>
  Array.from(document.querySelectorAll<HTMLElement>(`[data-page-pos="${positionKey(position)}"]`)).find(
    (page) => !page.closest('[aria-hidden="true"]'),
  ) ?? null

export const useTabletShare = create(() => ({ open: false }))
export const openTabletShare = (): void => useTabletShare.setState({ open: true })
export const closeTabletShare = (): void => useTabletShare.setState({ open: false })

export const ShareDialogHost = onFirstNeed(
  async () => (await import('./share-sheet.tsx')).ShareDialogWhileOpen,
  () => useTabletShare(({ open }) => open),
)

export const ShareSheet = onFirstNeed(async () => (await import('./share-sheet.tsx')).ShareSheet)
