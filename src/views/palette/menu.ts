// Menus of the palette. The palette stays open beneath them.
import type { MouseEvent } from 'react'
import { getBridge } from '../../bridge/current.ts'
import type { PopupMenuItem } from '../../bridge/records.ts'
import type { Point } from '../../core/base/rect.ts'
import type { PaletteCard } from './context.ts'

export async function openPaletteMenu(
  { hold }: Pick<PaletteCard, 'hold'>,
  items: readonly PopupMenuItem[],
  at: Point,
): Promise<string | null> {
  hold('menu', true)
  try {
    return await getBridge().shell.popupMenu(items, at)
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
