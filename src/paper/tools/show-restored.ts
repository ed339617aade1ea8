// What an undo or redo has changed is seen: its page opens when it is not in sight, and what stands on no page is named.
import { BESIDE, changedPages, EVERY_PAGE, HABITS, LEDGER } from '../../core/page-plan/changed-pages.ts'
import { weekDays } from '../../core/calendar/weeks.ts'
import { isDayHidden } from '../../core/page-plan/hidden-days.ts'
import { insertAtSlot, pagesAroundDay } from '../../core/page-plan/sequence.ts'
import type { PageKey } from '../../core/records/types.ts'
import { translate } from '../../core/texts/translate.ts'
import type { Restored } from '../../store/history/undo.ts'
import { activePlanner, isMorphing, isTurning } from '../../store/nav/nav-store.ts'
import { openMonth } from '../../store/nav/open.ts'
import { weekStartDay } from '../../store/nav/position.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { showInfo } from '../../ui/overlays/toast.ts'
import { goToPageKey } from '../bookmarks/operations.ts'

const TURN_MS = 100

/** The answer ends it. */
export function showWhatIsRestored(): () => void {
  return plannerStore.onRestored(function show(restored) {
    // Pages that turn show what comes only at their end.
    if (isTurning() || isMorphing()) return void setTimeout(show, TURN_MS, restored)
    const all = changedPages(restored.before, restored.after)
    // A tab that goes along with its page does not show where that is.
    const onPages = all.filter((pages) => pages.length && !pages.includes(EVERY_PAGE))
    const changes = onPages.length ? onPages : all
    const seen = pagesInSight()
    if (changes.some((pages) => pages.some((page) => page === EVERY_PAGE || seen.has(page)))) return
    const page = changes.flat().find(canOpen)
    if (!page) nameStep(restored)
    else if (page.startsWith('m:')) openMonth(`${page.slice(2)}-01`)
    else goToPageKey(page)
  })
}

function nameStep({ label, way }: Restored): void {
  const { text } = label
  showInfo(
    way === 'undo'
      ? translate('되돌리기 — {undoLabel}', { undoLabel: text })
      : translate('다시 하기 — {redoLabel}', { redoLabel: text }),
  )
}

function canOpen(page: PageKey): boolean {
  if (page.startsWith('d:')) return !isDayHidden(plannerStore.getState().data, page.slice(2), activePlanner())
  return /^(?:[wmi]:|cover$|motto$)/.test(page)
}

/** Two pages may lie side by side, and others wait behind them. */
function pagesInSight(): ReadonlySet<PageKey> {
  const pages = document.querySelectorAll<HTMLElement>('[data-page-pos]:not([inert] *)')
  return new Set([...pages].flatMap((page) => keysOf(page.dataset.pagePos!)))
}

/** `position` is what `positionKey` makes of one. */
function keysOf(position: string): PageKey[] {
  const [kind, place, slot = '0'] = position.split(':') as [string, string, string?]
  if (kind === 'monthly') return [`m:${place}`, HABITS, LEDGER]
  if (!/^\d/.test(place)) return [place]
  const week = weekDays(place, weekStartDay()).map((day) => `w:${day}`)
  if (kind === 'weekly') return [...week, LEDGER]
  const [{ data }, book] = [plannerStore.getState(), activePlanner()]
  const insert = book && insertAtSlot(pagesAroundDay(data, book, place, weekStartDay()), Number(slot))
  const shown = insert
    ? [
        `i:${insert.page ?? insert.id}`,
        ...(insert.kind.startsWith('ledger') ? [LEDGER] : []),
        // The goal and the review are the week's own.
        ...(insert.kind === 'wplan' || insert.kind === 'wsum' ? week : []),
      ]
    : [`d:${place}`, HABITS]
  return [...shown, `${BESIDE}d:${place}`]
}
