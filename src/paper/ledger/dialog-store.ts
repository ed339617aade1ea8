// Which of the ledger's dialogs a page has asked for. They are mounted beside the pages: inside one their presses would reach its menu.
import { createStore } from 'zustand/vanilla'
import type { DayKey } from '../../core/records/types.ts'
import type { PlannerStore } from '../../store/planner-store.ts'
import { isTouchForm } from '../../ui/state/device.ts'
import { endEdit, endEditForForm } from '../../ui/state/editing.ts'
import { ledgerToolsStore, useLedgerTools } from '../../ui/state/ledger-tools.ts'
import { storeHook } from '../../ui/state/store-hook.ts'

export type LedgerDialog =
  | { readonly mode: 'all' | 'fixed'; readonly month: string }
  /** A new payment begins on that day. */
  | { readonly mode: 'sub'; readonly id: string | null; readonly day: DayKey }

/** It is shown with this planner alone, and writes into no other. */
type AskedDialog = LedgerDialog & { readonly planner: PlannerStore; readonly book: string }

const dialogStore = createStore<{ readonly asked: AskedDialog | null }>(() => ({ asked: null }))
const useDialog = storeHook(dialogStore)

export const useLedgerDialog = (): AskedDialog | null => useDialog(({ asked }) => asked)

export function closeLedgerDialog(): void {
  dialogStore.setState({ asked: null })
  ledgerToolsStore.setState({ manage: false })
}

export function openLedgerDialog(planner: PlannerStore, dialog: LedgerDialog): void {
  const book = planner.getState().dataOf
  if (dialog.mode === 'sub' && !isTouchForm()) endEditForForm()
  else endEdit()
  if (book !== null) dialogStore.setState({ asked: { ...dialog, planner, book } })
}

export function useLedgerDialogAsked(): boolean {
  const manage = useLedgerTools((tools) => tools.manage)
  return useLedgerDialog() !== null || manage
}
