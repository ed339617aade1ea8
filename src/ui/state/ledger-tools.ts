// What a person holds over the pages of the budget, and which of those pages are shown.
import { createStore } from 'zustand/vanilla'
import type { LedgerCategory } from '../../core/ledger/categories.ts'
import type { SharedViewState } from '../../bridge/records.ts'
import { useShared } from '../../store/shared/view-state.ts'
import { storeHook } from './store-hook.ts'

export type LedgerTool = { readonly kind: 'pen' } | { readonly kind: 'cat'; readonly name: string }

export interface LedgerTools {
  readonly tool: LedgerTool | null
  /** The colour of the pen, by its key. */
  readonly pen: string
  /** The categories are being edited. */
  readonly manage: boolean
  /** In the order in which they came. */
  readonly views: readonly { readonly id: number; readonly day: boolean }[]
}

export const ledgerToolsStore = createStore<LedgerTools>(() => ({ tool: null, pen: 'red', manage: false, views: [] }))
export const useLedgerTools = storeHook(ledgerToolsStore)

let lastView = 0

/** The tools only write on a day's sheet, so the one in hand is put away with the last of them. */
export function openLedgerToolsView(day: boolean): { readonly id: number; readonly off: () => void } {
  const id = ++lastView
  ledgerToolsStore.setState(({ views }) => ({ views: [...views, { id, day }] }))
  const off = () =>
    ledgerToolsStore.setState(({ tool, manage, views: before }) => {
      const views = before.filter((view) => view.id !== id)
      return { views, tool: views.some((view) => view.day) ? tool : null, manage: manage && views.length > 0 }
    })
  return { id, off }
}

/** What every window knows of the tools. */
export interface LedgerToolsSummary extends Pick<LedgerTools, 'tool' | 'pen'> {
  readonly shown: boolean
  /** A day's sheet is among the shown pages. */
  readonly day: boolean
  readonly cats: readonly LedgerCategory[]
}

/** On a day's page they take the place of the highlighters. */
export const ledgerToolsShow = ({ kind, ext }: SharedViewState): boolean =>
  kind === 'daily' && (ext.ledgerTools as LedgerToolsSummary | undefined)?.shown === true

export const useLedgerToolsMirror = (): LedgerToolsSummary | undefined =>
  useShared(({ ext }) => ext.ledgerTools as LedgerToolsSummary | undefined)

/** False when no tool was in hand. */
export function clearLedgerTool(): boolean {
  const held = ledgerToolsStore.getState().tool !== null
  if (held) ledgerToolsStore.setState({ tool: null })
  return held
}
