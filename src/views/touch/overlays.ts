// Overlays that only the touch forms have, mounted once beside those of `shell/overlays.ts`.
import type { ComponentType } from 'react'
import { useQuickPadOpen } from '../../devices/touch/pads/sheet-state.ts'
import { closeAllPadsSheet, useAllPadsOpen } from '../../paper/pads/desk/all-pads-store.ts'
import { useShared } from '../../store/shared/view-state.ts'
import { useDeviceFlags } from '../../store/tours/device-flags.ts'
import { useTourPresence } from '../../store/tours/presence.ts'
import { onFirstNeed } from '../../ui/first-need.tsx'
import { useDeviceKind } from '../../ui/state/device.ts'
import { untilEscape } from '../../ui/overlays/until-escape.ts'
import { useOverlay } from '../../ui/state/overlay-requests.ts'
import { usePageToolsAsked } from '../shell/overlays.ts'

/**
 * Pairs each overlay's import with a hook that tells when it is needed, so its code loads only on
 * demand. The keys matter: spread after the shell's overlays, an equal key replaces the shell's
 * entry, and `DrawerHost` uses this to draw nothing. The hooks read shared stores, so an overlay
 * is asked for by changing a store, not by calling it. `WeekSwipeHint` collects its three answers
 * in an array before testing them, since joining the calls with `&&` would skip hooks on some
 * renders and break React's rule of a constant hook order.
 */
export const touchOverlays: Readonly<Record<string, ComponentType>> = {
  SettingsSheetHost: onFirstNeed(
    async () => (await import('./settings/settings-sheet.tsx')).SettingsSheetHost,
    () => useOverlay(({ settings }) => settings !== null),
  ),
  AllPadsHost: onFirstNeed(
    async () => (await import('../../devices/touch/pads/all-pads.tsx')).AllPadsHost,
    untilEscape(closeAllPadsSheet, useAllPadsOpen),
  ),
  QuickPadHost: onFirstNeed(
    async () => (await import('../../devices/touch/pads/quick-pad.tsx')).QuickPadHost,
    useQuickPadOpen,
  ),
  // Each form has a panel of its own for pads and stickers.
  DrawerHost: () => null,
  GuideTourLayer: onFirstNeed(
    async () => (await import('../tours/touch/layer.tsx')).GuideTourLayer,
    () => useTourPresence(({ guidePhase }) => guidePhase !== 'idle'),
  ),
  WeekSwipeHint: onFirstNeed(
    async () => (await import('../tours/touch/week-hint.tsx')).WeekSwipeHint,
    () =>
      [
        useDeviceKind() === 'phone',
        useShared(({ kind }) => kind === 'weekly'),
        useDeviceFlags(({ settled, weeklyHint }) => settled && !weeklyHint),
      ].every(Boolean),
  ),
  PageToolHosts: onFirstNeed(
    async () => (await import('../../devices/touch/day-menu.tsx')).TouchPageToolHosts,
    usePageToolsAsked,
  ),
}
