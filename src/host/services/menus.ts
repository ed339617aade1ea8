// Menus over a window: those that a view asks for, and the one of a field that is being written in.
import type { PopupMenuItem, TextAlign } from '../../bridge/contract.ts'
import { translate } from '../../core/texts/translate.ts'
import type { DesktopWindow, EditCommand, MenuRow } from '../desktop/contract.ts'
import type { Point } from '../../core/base/rect.ts'
import { askUnlocked, onLockEngaged } from '../lock/gate.ts'
import type { Host } from './host.ts'

/**
 * Shows the menus that a view asks for and the edit menu of a text field. 'shell.popupMenu' turns
 * the view's items into rows and answers with the choice, or null; engaging the lock closes the
 * menus of all windows. For a field, `attach` listens for 'menuAsked', builds the rows from the
 * alignment last reported through 'paper.editAlign', and sends the choice on as 'paper.onAlign' or
 * as an edit command.
 */
export function serveMenus({ bridge, desktop, windows }: Host): void {
  onLockEngaged(() => {
    for (const window of windows.all()) window.closeMenu()
  })
  bridge.serve({
    'shell.popupMenu'({ window, view }, items, point) {
      const at = point ?? pointerIn(window)
      // The palette is narrower than a menu: the planner beside it shows it.
      const planner = view === 'palette' ? windows.of('main') : null
      if (!planner) return askUnlocked(() => window.popup(items.map(rowOf), at), null)
      const [from, to] = [window.bounds(), planner.bounds()]
      // Moves the point from the palette's coordinates to the planner's: x 10 in a palette at 900
      // is x 710 in a planner at 200.
      const there = { x: at.x + from.x - to.x, y: at.y + from.y - to.y }
      return askUnlocked(() => planner.popup(items.map(rowOf), there), null)
    },
    'shell.protectScreen': ({ window }, on) => window.hideFromCapture(on),
  })

  // The pointer is given in screen coordinates, so the window's corner is subtracted.
  const pointerIn = (window: DesktopWindow): Point => {
    const { x, y } = window.bounds()
    const at = desktop.pointer()
    return { x: at.x - x, y: at.y - y }
  }
}

function rowOf({ id, label = '', type, checked, enabled, danger }: PopupMenuItem): MenuRow {
  if (type === 'separator') return { kind: 'separator' }
  // Only an explicit false disables a row; an item that leaves `enabled` out stays usable.
  return { id: id ?? '', label, checked, disabled: enabled === false, danger }
}

const alignRows = [
  { id: 'l', label: '왼쪽 맞춤', keys: 'Ctrl+Shift+[' },
  { id: 'c', label: '가운데 맞춤', keys: 'Ctrl+Shift+\\' },
  { id: 'r', label: '오른쪽 맞춤', keys: 'Ctrl+Shift+]' },
] as const satisfies { id: TextAlign; label: string; keys: string }[]

/** Keeps the alignment of the field that each window writes in, and opens the field's menu. */
export function serveEditMenu({ bridge, desktop }: Host): { attach(window: DesktopWindow): void } {
  // Holds the last alignment each window reported. Null removes the entry, and the menu then
  // leaves the alignment rows out.
  const aligns = new WeakMap<DesktopWindow, TextAlign>()
  bridge.serve({
    'paper.editAlign'({ window }, align) {
      if (align === null) aligns.delete(window)
      else aligns.set(window, align)
    },
    'paper.onAlign': () => {},
  })
  return {
    attach(window) {
      window.on('menuAsked', async ({ at, editable, selection }) => {
        if (!editable || !window.edit) return
        // Asked each time the menu opens, because the clipboard may have changed since.
        const canPaste = await desktop.clipboard.hasText()
        const menu = editMenuTemplate(aligns.get(window) ?? null, selection !== '', canPaste)
        const chosen = await askUnlocked(() => window.popup(menu, at), null)
        // 'align.c' finds the row 'c' and goes to the page. Any other choice is passed to
        // `window.edit`, so the remaining ids in the template must be valid edit commands.
        const align = alignRows.find(({ id }) => chosen === `align.${id}`)
        if (align) bridge.push(window, 'paper.onAlign', align.id)
        else if (chosen !== null) window.edit(chosen as EditCommand)
      })
    },
  }
}

/** Starts with the alignment where the field has one. */
export function editMenuTemplate(align: TextAlign | null, hasSelection: boolean, canPaste: boolean): MenuRow[] {
  // Built in any case but used only if `align` is set; the row that matches it is checked.
  const alignment: MenuRow[] = [
    {
      id: 'align',
      label: translate('맞춤'),
      rows: alignRows.map(({ id, label, keys }) => ({
        id: `align.${id}`,
        label: translate(label),
        keys,
        checked: id === align,
      })),
    },
    { kind: 'separator' },
  ]
  return [
    ...(align === null ? [] : alignment),
    { id: 'undo', label: translate('실행 취소') },
    { id: 'redo', label: translate('다시 실행') },
    { kind: 'separator' },
    { id: 'cut', label: translate('잘라내기'), disabled: !hasSelection },
    { id: 'copy', label: translate('복사'), disabled: !hasSelection },
    { id: 'paste', label: translate('붙여넣기'), disabled: !canPaste },
    { kind: 'separator' },
    { id: 'selectAll', label: translate('모두 선택') },
  ]
}
