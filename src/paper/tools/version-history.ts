// The way from a page or a task to the earlier versions that the sync server keeps of its day or week.
import { getBridge } from '../../bridge/current.ts'
import { weekKeyOf } from '../../core/calendar/weeks.ts'
import type { DayKey } from '../../core/records/types.ts'
import { type HistoryPage, isSyncing } from '../../core/sync/view.ts'
import { translate } from '../../core/texts/translate.ts'
import { weekStart } from '../../store/device/week-start.ts'
import { navStore } from '../../store/nav/nav-store.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { syncViewStore } from '../../store/shared/sync-view.ts'
import { sharedStore } from '../../store/shared/view-state.ts'
import { sendCommand } from '../../ui/commands.ts'
import { isEditableTarget } from '../../ui/input/focus.ts'
import type { MenuAction } from '../../ui/overlays/menus.tsx'
import { openWindowMenu } from '../../ui/overlays/window-menu.ts'
import { isTouchForm } from '../../ui/state/device.ts'

export function versionHistoryMenuItem(
  kind: HistoryPage['kind'],
  date: DayKey,
  planner = plannerStore,
): MenuAction | null {
  const book = planner.getState().activeBook()
  if (!isSyncing(syncViewStore.getState()) || !book || book.isSample) return null
  return {
    label: translate(kind === 'day' ? '이 날의 이전 버전…' : '이 주의 이전 버전…'),
    onSelect() {
      sendCommand('sync.history.show', { bookId: book.id, kind, date })
      getBridge().shell.openSettings('sync')
    },
  }
}

/** For a right click on the paper where nothing else has a menu. Returns a function that stops it. */
export function installVersionHistoryMenu(): () => void {
  function onMenu(event: MouseEvent): void {
    const { target } = event
    if (event.defaultPrevented || isTouchForm() || !(target instanceof Element) || isEditableTarget(target)) return
    const item =
      target.closest('[data-page-kind]') && !target.closest('[role="menu"], [aria-modal="true"]') && itemOfShownPage()
    if (!item) return
    event.preventDefault()
    const at = { x: event.clientX, y: event.clientY }
    void openWindowMenu([{ label: item.label, run: item.onSelect }], at)
  }
  // On the document: after the page's own menus, and before the window's.
  document.addEventListener('contextmenu', onMenu)
  return () => document.removeEventListener('contextmenu', onMenu)
}

function itemOfShownPage(): MenuAction | null {
  const { day, week, front } = navStore.getState()
  const { kind } = sharedStore.getState()
  if (front !== null || kind === 'monthly') return null
  return kind === 'daily'
    ? versionHistoryMenuItem('day', day)
    : versionHistoryMenuItem('week', weekKeyOf(week, weekStart()))
}
