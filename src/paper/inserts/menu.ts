// The sections of an inserted page's own menu, from the top. A subject that offers something there adds its row here.

import type { MouseEvent } from 'react'
import { inkText } from '../../core/ink/texts.ts'
import type { MenuItem } from '../../ui/overlays/menus.tsx'
import { isTouchForm } from '../../ui/state/device.ts'
import { startTextBoxDraft } from '../boxes/state.ts'
import { inkMenuItems } from '../ink/picking.ts'
import { paperToolMenuItems, paperToolsSubmenu } from '../ink/tool-menu.ts'
import { insertDateMenuTarget, pageDateMenuItems } from '../tools/date-menu-items.ts'
import type { PagePoint, ShownInsert } from './shown-insert.ts'

export interface InsertMenuSection {
  readonly name: string
  /** `at` is where the menu was asked for. Sections are parted by separators; an empty one is left out. */
  readonly items: (page: ShownInsert, at: PagePoint) => readonly MenuItem[]
  /** True when what lies under the pointer has opened a menu of its own. */
  readonly claim?: (page: ShownInsert, at: PagePoint, event: MouseEvent) => boolean
}

/** The rows of an ink tool that is on go first; text boxes and the paper tools go last. */
const INSERT_MENU_SECTIONS: readonly InsertMenuSection[] = [
  {
    name: 'tool in hand',
    items: () => (isTouchForm() ? [] : paperToolMenuItems()),
    claim(page, _, event) {
      const items = inkMenuItems(page.pageKey, event)
      if (items) page.openMenu(event, items)
      return items !== null
    },
  },
  { name: 'date', items: (page) => pageDateMenuItems(insertDateMenuTarget(page), page.planner) },
  { name: 'kind', items: (page, at) => page.kind.menu?.(page, at) ?? [] },
  {
    name: 'text box',
    items: (page, at) =>
      page.known ? [{ label: inkText('boxAdd'), onSelect: () => startTextBoxDraft(page, at) }] : [],
  },
  {
    name: 'paper tools',
    items: (page, at) => (page.known && !isTouchForm() ? [paperToolsSubmenu(() => startTextBoxDraft(page, at))] : []),
  },
]

export function openInsertMenu(page: ShownInsert, event: MouseEvent): void {
  const at = page.pointOf(event)
  if (INSERT_MENU_SECTIONS.some(({ claim }) => claim?.(page, at, event))) return
  const sections = INSERT_MENU_SECTIONS.map(({ items }) => items(page, at)).filter((items) => items.length)
  page.openMenu(
    event,
    sections.flatMap((items, index): readonly MenuItem[] => (index ? [{ kind: 'separator' }, ...items] : items)),
  )
}
