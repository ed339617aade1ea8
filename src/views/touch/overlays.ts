// Overlays that only the touch forms have, mounted once beside those of `shell/overlays.ts`.
import type { ComponentType } from 'react'
import { useSkipAsk } from '../../paper/tools/skip-request.ts'
import { onFirstNeed } from '../../ui/first-need.tsx'
import { useOverlay } from '../../ui/state/overlay-requests.ts'

export const touchOverlays: Readonly<Record<string, ComponentType>> = {
  SettingsSheetHost: onFirstNeed(
    async () => (await import('./settings/settings-sheet.tsx')).SettingsSheetHost,
    () => useOverlay(({ settings }) => settings !== null),
  ),
  PageToolHosts: onFirstNeed(
    async () => (await import('../../devices/touch/day-menu.tsx')).TouchPageToolHosts,
    () => [useOverlay(({ page }) => page), useSkipAsk(({ ask }) => ask)].some(Boolean),
  ),
}
