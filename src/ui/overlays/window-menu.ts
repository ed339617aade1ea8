// A menu that lies over the window and may be larger than it: the host draws it. Each row carries what it does.
import { getBridge } from '../../bridge/current.ts'
import type { PopupMenuItem } from '../../bridge/records.ts'
import type { Point } from '../../core/base/rect.ts'

export interface WindowMenuAction extends Pick<PopupMenuItem, 'checked' | 'enabled' | 'icon' | 'danger'> {
  readonly label: string
  readonly run: () => unknown
}

export type WindowMenuRow = WindowMenuAction | { readonly type: 'separator' }

/** Answers whether a row was chosen, once it has done its work. Without a point the menu opens at the pointer. */
export async function openWindowMenu(rows: readonly WindowMenuRow[], at?: Point): Promise<boolean> {
  const items = rows.map((row, index): PopupMenuItem => {
    if ('type' in row) return row
    const { run: _, ...shown } = row
    return { ...shown, id: String(index) }
  })
  const chosen = await getBridge().shell.popupMenu(items, at)
  const row = chosen === null ? undefined : rows[Number(chosen)]
  if (!row || 'type' in row) return false
  await row.run()
  return true
}
