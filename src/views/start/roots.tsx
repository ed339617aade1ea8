// The root component of each view. Each is loaded on its own, so that a small window starts quickly.
import type { ComponentType } from 'react'
import { isSingleWindow } from '../../bridge/single-window.ts'
import type { ViewName } from '../../bridge/view-names.ts'

/**
 * The name of a view is turned into the component to draw. Each entry is a function holding its
 * own dynamic import, so reading the table loads nothing, and only the chosen view's code is
 * fetched when its entry is called.
 */
const roots = {
  // One name has two roots: a single window gets the touch form, any other the desktop view.
  main: async () =>
    isSingleWindow()
      ? (await import('../touch/touch-root.ts')).loadTouchRoot()
      : (await import('../main/desktop-main-view.tsx')).DesktopMainView,
  rings: async () => (await import('../rings/rings-view.tsx')).RingsWindowView,
  // Here the module's function is called, and what it gives becomes the root, so its work is done
  // before anything is drawn.
  palette: async () => (await import('../palette/palette-view.tsx')).openPalette(),
  settings: async () => (await import('../settings/settings-window.tsx')).openSettingsWindow(),
  onboarding: async () => (await import('../onboarding/onboarding-window.tsx')).OnboardingWindow,
  compose: async () => (await import('../compose/compose-view.tsx')).ComposeView,
  deskside: async () => (await import('../deskside/side-view.tsx')).DeskSideView,
  deskboard: async () => (await import('../deskboard/board-view.tsx')).MemoBoardView,
  traymenu: async () => (await import('../traymenu/tray-menu-view.tsx')).TrayMenuView,
  pdf: async () => (await import('../pdf/pdf-window.tsx')).PdfWindowFrame,
  print: async () => (await import('../../print/sheets/print-view.tsx')).PrintView,
  snap: async () => (await import('../snap/snap-view.tsx')).SnapView,
} satisfies Record<ViewName, () => Promise<ComponentType>>

/** A name without a root shows the planner. */
export function loadRoot(view: string): Promise<ComponentType> {
  // The wider type admits any string and makes a missing entry visible to the compiler, which the
  // fallback below needs.
  const known: Partial<Record<string, () => Promise<ComponentType>>> = roots
  return (known[view] ?? roots.main)()
}
