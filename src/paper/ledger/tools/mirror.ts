// Tells the other windows which of the ledger's tools to offer.
import { ledgerCategoriesOf } from '../../../core/ledger/categories.ts'
import { ledgerConfigOf } from '../../../core/ledger/records.ts'
import { currentLanguage } from '../../../core/texts/translate.ts'
import { plannerStore } from '../../../store/planner-store.ts'
import { setSharedStore } from '../../../store/shared/view-state.ts'
import { isTouchForm } from '../../../ui/state/device.ts'
import { ledgerToolsStore, type LedgerToolsSummary } from '../../../ui/state/ledger-tools.ts'
import { toggleInk } from '../../../ui/state/paper-tools.ts'

/** Returns a function that stops it. */
export function ledgerToolsMirror(): () => void {
  let published = ''
  let shown = false
  let due = false
  const publish = () => {
    due = false
    const { views, tool, pen } = ledgerToolsStore.getState()
    const cats = ledgerCategoriesOf(ledgerConfigOf(plannerStore.getState().data), currentLanguage())
    const ledgerTools: LedgerToolsSummary = {
      shown: views.length > 0,
      day: views.some(({ day }) => day),
      tool,
      pen,
      cats,
    }
    // They take the place of the pens that write by hand, so none stays in the hand unseen.
    if (ledgerTools.shown && !shown && !isTouchForm()) toggleInk(false)
    shown = ledgerTools.shown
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
    plannerStore.subscribe((now, before) => ledgerConfigOf(now.data) !== ledgerConfigOf(before.data) && soon()),
  ]
  return () => stops.forEach((stop) => stop())
}
