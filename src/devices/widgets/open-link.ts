// Opens what a tap on a widget asks for.
import { activateBookById, sameBookId } from '../../book/shelf/planners.ts'
import { closePicker } from '../../book/shelf/planner-picker.ts'
import { type DeepLinkTarget, parseDeepLink } from '../../core/widgets/links.ts'
import { todayKey } from '../../store/nav/moves.ts'
import { openDay, openWeek, switchKind } from '../../store/nav/open.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { appReadyNow, whenAppReady } from '../../store/shared/app-ready.ts'
import { whenUnlocked } from '../../store/shared/lock.ts'
import { answerOf, logAs } from '../android/calls.ts'
import type { QuillmoorWidgets } from '../android/native.ts'
import { QUICK_PAD_EVENT } from '../touch/pads/sheet-state.ts'

type QuickPads = Pick<QuillmoorWidgets, 'takeQuickPad'>

/** Any other link does nothing. */
export function openWidgetLink(link: string, plugin: QuickPads): void {
  const target = parseDeepLink(link)
  // Nobody awaits the opening, so a failure is caught and logged here instead of ending as an
  // unhandled rejection.
  if (target) openDeepLinkTarget(target, plugin).catch(logAs(`[widgets] could not open ${target}`))
}

async function openDeepLinkTarget(target: DeepLinkTarget, plugin: QuickPads): Promise<void> {
  // Has to be read before the waits below, since after them the app is ready in either case.
  const startsTheApp = !appReadyNow()
  await whenAppReady()
  await whenUnlocked()
  closePicker()
  if (target === 'home') return switchKind('monthly')
  if (target === 'week') return openWeek(todayKey())
  if (target === 'today') return openDay(todayKey())

  // Only the target left over after the three above gets here, so the other links never take the
  // quick pad.
  const { book } = await answerOf(plugin.takeQuickPad())
  const { library, dataOf } = plannerStore.getState()
  const own = typeof book === 'string' && library.books.find(({ id }) => sameBookId(id, book))
  // Awaited, so the planner is switched before the day opens and the event goes out. A book that
  // is no string or matches no planner leaves the current one in place.
  if (own && own.id !== dataOf) await activateBookById(own.id)
  // An app that was already running stays on its page.
  if (startsTheApp) openDay(todayKey())
  dispatchEvent(new Event(QUICK_PAD_EVENT))
}
