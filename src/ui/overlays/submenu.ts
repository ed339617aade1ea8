import type { MenuItem, Submenu } from './menus.tsx'

/** Choices that would push the rows below them out of sight get a menu of their own. */
export const submenu = (label: string, items: readonly MenuItem[]): Submenu => ({
  kind: 'submenu',
  nest: true,
  label,
  items,
})
