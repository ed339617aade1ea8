// The rows of the budget in which this person is about to begin an entry. Until their first words its sign is known to nobody else, who may write
// there, too.
import { createStore } from 'zustand/vanilla'
import type { LedgerKind } from '../../core/ledger/rows.ts'
import { storeHook } from './store-hook.ts'

interface BegunRow {
  readonly kind: LedgerKind
  /** With which a press has begun it. */
  readonly category?: string | undefined
  /** They have written nothing there yet. */
  readonly isNew: boolean
}

type Rows = Readonly<Record<string, BegunRow | undefined>>

const begunRows = createStore<Rows>(() => ({}))
export const useBegunRows = storeHook(begunRows)

const keyOf = (page: string, row: number) => `${page}|${row}`
export const begunIn = (page: string, row: number, rows = begunRows.getState()) => rows[keyOf(page, row)]
export const setBegun = (page: string, row: number, begun: BegunRow | undefined): void =>
  begunRows.setState({ [keyOf(page, row)]: begun })
