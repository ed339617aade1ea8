// What belongs to a page closes with it, whoever turns that page: a key, the palette, or another device that has deleted it.
import { pageLooks } from '../../core/page-plan/looks.ts'
import { deskSpreadView } from '../../paper/pads/desk/spread-state.ts'
import { currentPos, navStore } from '../../store/nav/nav-store.ts'
import { positionKey } from '../../store/nav/position.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { sharedStore } from '../../store/shared/view-state.ts'
import { closeFloating, floatingNow } from '../../ui/overlays/floating.tsx'

interface Shown {
  /** With the look that it gives to weeks and months. */
  readonly planner: string
  readonly page: string
  /** Of an open book. */
  readonly spread: string | null
}

function shownNow(): Shown {
  const { view } = deskSpreadView.getState()
  const { dataOf, data } = plannerStore.getState()
  const { w, m } = pageLooks(data.ext)
  return {
    planner: `${dataOf} ${w} ${m}`,
    page: positionKey(currentPos()),
    spread: view && `${view.kind} ${view.spread}`,
  }
}

/** A press on the other page of an open book changes the window's position, but turns nothing. Nor does a tablet that becomes wide enough for one. */
const isTurned = (now: Shown, before: Shown): boolean =>
  now.planner !== before.planner ||
  (now.spread && before.spread ? now.spread !== before.spread : now.page !== before.page)

export function closeWithPage(): () => void {
  let shown = shownNow()
  const close = () => {
    const lying = floatingNow()
    // A question that means a turned page as its answer takes that first. What opens meanwhile is for the page that has come.
    queueMicrotask(() => closeFloating('page', lying))
  }
  const look = () => {
    const before = shown
    shown = shownNow()
    if (isTurned(shown, before)) close()
  }
  const stops = [
    // A form that keeps what was typed writes it into the planner that is left, also when the window closes.
    plannerStore.beforeLeaving(() => closeFloating('page')),
    navStore.subscribe(look),
    sharedStore.subscribe(look),
    // The shelf comes to lie over the page. What is opened from there is for the page to which it leads back.
    sharedStore.subscribe(({ ext }, { ext: before }) => void (ext.deskHome && !before.deskHome && close())),
    deskSpreadView.subscribe(look),
    plannerStore.subscribe(
      (now, before) => (now.dataOf !== before.dataOf || now.data.ext !== before.data.ext) && look(),
    ),
  ]
  return () => stops.forEach((stop) => stop())
}
