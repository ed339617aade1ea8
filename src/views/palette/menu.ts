// Menus of the palette. The palette stays open beneath them.
import type { MouseEvent } from 'react'
import type { Point } from '../../core/base/rect.ts'
import { openWindowMenu, type WindowMenuRow } from '../../ui/overlays/window-menu.ts'
import type { PaletteCard } from './context.ts'

export async function openPaletteMenu(
  { hold }: Pick<PaletteCard, 'hold'>,
  rows: readonly WindowMenuRow[],
  at: Point,
): Promise<void> {
  hold('menu', true)
  try {
    await openWindowMenu(rows, at)
  } finally {
    hold('menu', false)
  }
}

/** The corner of a button below which its menu opens. */
export function below(button: Element): Point {
  const { left, bottom } = button.getBoundingClientRect()
  return { x: Math.round(left), y: Math.round(bottom + 2) }
}

export const atPointer = ({ clientX, clientY }: MouseEvent): Point => ({ x: clientX, y: clientY })
