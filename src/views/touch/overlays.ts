// Overlays that only the touch forms have, mounted once beside those of `shell/overlays.ts`.
import type { ComponentType } from 'react'
import { useQuickPadOpen } from '../../devices/touch/pads/sheet-state.ts'
import { useAllPadsOpen } from '../../paper/pads/desk/all-pads-store.ts'
import { useSkipAsk } from '../../paper/tools/skip-request.ts'
import { onFirstNeed } from '../../ui/first-need.tsx'
import { useOverlay } from '../../ui/state/overlay-requests.ts'

export const touchOverlays: Readonly<Record<string, ComponentType>> = {
  SettingsSheetHost: onFirstNeed(
    async () => (await import('./settings/settings-sheet.tsx')).SettingsSheetHost,
    () => useOverlay(({ settings }) => settings !== null),
  ),
  AllPadsHost: onFirstNeed(
    async () => (await import('../../devices/touch/pads/all-pads.tsx')).AllPadsHost,
    useAllPadsOpen,
  ),
  QuickPadHost: onFirstNeed(
    async () => (await import('../../devices/touch/pads/quick-pad.tsx')).QuickPadHost,
    useQuickPadOpen,
  ),
  // Each form has a panel of its own for pads and stickers.
  DrawerHost: () => null,
  PageToolHosts: onFirstNeed(
    async () => (await import('../../devices/touch/day-menu.tsx')).TouchPageToolHosts,
    () => [useOverlay(({ page }) => page), useSkipAsk(({ ask }) => ask)].some(Boolean),
  ),
}
