// Shows the dialog that a page or the palette has asked for. The lock and a change of planner close it.
import { type ReactNode, useEffect } from 'react'
import { useStore } from 'zustand'
import { type PlannerStore, PlannerStoreContext, usePlanner, usePlannerStore } from '../../../store/planner-store.ts'
import { useClosedByLock } from '../../../ui/overlays/floating.tsx'
import { useLedgerTools } from '../../../ui/state/ledger-tools.ts'
import { closeLedgerDialog, useLedgerDialog } from '../dialog-store.ts'
import { FixedExpenseList } from './fixed-list.tsx'
import { RecurringItemForm } from './payment-form.tsx'
import { LedgerSettings } from './settings.tsx'
import './dialogs.css'

/**
 * A request from the dialog store brings its own planner and book, whereas `manage` is a bare flag
 * and takes the planner that is open. The request goes first when both are set, and closing clears
 * both.
 */
export function LedgerDialogHost() {
  const asked = useLedgerDialog()
  const manage = useLedgerTools((tools) => tools.manage)
  const planner = usePlanner()
  const open = usePlannerStore(({ dataOf }) => dataOf)
  if (asked) {
    const own = { book: asked.book, onClose: closeLedgerDialog }
    return (
      <OfPlanner planner={asked.planner} book={asked.book}>
        {asked.mode === 'sub' ? (
          <RecurringItemForm {...own} id={asked.id} day={asked.day} />
        ) : asked.mode === 'fixed' ? (
          <FixedExpenseList {...own} month={asked.month} />
        ) : (
          <LedgerSettings {...own} month={asked.month} />
        )}
      </OfPlanner>
    )
  }
  // Without an open planner there is no book for the settings to write into.
  if (!manage || open === null) return null
  return (
    <OfPlanner planner={planner} book={open}>
      <LedgerSettings key={open} book={open} onClose={closeLedgerDialog} />
    </OfPlanner>
  )
}

function OfPlanner({ planner, book, children }: { planner: PlannerStore; book: string; children: ReactNode }) {
  // Turns false in the same render in which the planner moves to another book, so the dialog is
  // gone before the effect below clears the request.
  const isOpen = useStore(planner, ({ dataOf }) => dataOf === book)
  useClosedByLock(closeLedgerDialog)
  useEffect(() => {
    if (!isOpen) closeLedgerDialog()
  }, [isOpen])
  // Inside the dialogs `usePlanner` answers with the planner of the request, not with the one
  // around the host.
  return isOpen && <PlannerStoreContext value={planner}>{children}</PlannerStoreContext>
}
