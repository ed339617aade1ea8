// Menus and popovers for what stands on a first page: they load behind it.
import { beforeFirstNeed } from '../after-start.ts'
import { useUntilClosed } from './until-escape.ts'

export const PopupMenu = beforeFirstNeed(async () => (await import('./menus.tsx')).PopupMenu, useUntilClosed)
export const PopoverOrSheet = beforeFirstNeed(
  async () => (await import('./popovers.tsx')).PopoverOrSheet,
  useUntilClosed,
)
