// Tells the other windows which of the ledger's tools to offer.
import { ledgerCategoriesOf } from '../../../core/ledger/categories.ts'
import { ledgerConfigOf } from '../../../core/ledger/records.ts'
import { currentLanguage } from '../../../core/texts/translate.ts'
import { navStore } from '../../../store/nav/nav-store.ts'
import { shownInsert } from '../../../store/nav/shown-insert.ts'
import { plannerStore } from '../../../store/planner-store.ts'
import { setSharedStore } from '../../../store/shared/view-state.ts'
import { isTouchForm } from '../../../ui/state/device.ts'
import { clearLedgerTool, ledgerToolsStore, type LedgerToolsSummary } from '../../../ui/state/ledger-tools.ts'
import { paperInk, toggleInk } from '../../../ui/state/paper-tools.ts'

/** Returns a function that stops it. */
export function ledgerToolsMirror(): () => void {
  let published = ''
  let hasSheet = false
  let due = false
  const publish = () => {
    due = false
    const { views } = ledgerToolsStore.getState()
    const hadSheet = hasSheet
    hasSheet = views.length > 0
    if (hasSheet && !hadSheet && !isTouchForm()) toggleInk(false)
    // Of two open pages the one in front has its tools. They take the place of all others, so whoever writes by hand goes without them, and
    // none stays in the hand unseen.
    const writes = !isTouchForm() && paperInk.getState().on
    const shown = hasSheet && !writes && shownInsert()?.kind.startsWith('ledger') === true
    if (!shown) clearLedgerTool()
    const { tool, pen } = ledgerToolsStore.getState()
    const cats = ledgerCategoriesOf(ledgerConfigOf(plannerStore.getState().data), currentLanguage())
    const ledgerTools: LedgerToolsSummary = { shown, day: views.some(({ day }) => day), tool, pen, cats }
    const text = JSON.stringify(ledgerTools)
    if (text !== published) setSharedStore({ ext: { ledgerTools } })
    published = text
  }
  // On a turn from one sheet to the next the first leaves before the second comes: the pens must not show in between.
  const soon = () => {
    if (!due) queueMicrotask(publish)
    due = true
  }
  publish()
  const stops = [
    ledgerToolsStore.subscribe(soon),
    navStore.subscribe(soon),
    paperInk.subscribe(soon),
    plannerStore.subscribe((now, before) => ledgerConfigOf(now.data) !== ledgerConfigOf(before.data) && soon()),
  ]
  return () => stops.forEach((stop) => stop())
}
