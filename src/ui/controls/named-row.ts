// Rows that a button adds, and whose name is written at once. A row may come late, with another window's answer.
import { useEffect } from 'react'
import { createStore } from 'zustand/vanilla'
import { refuseToWrite } from '../input/still-writing.ts'
import { endTypedAhead, typeAhead } from '../input/type-ahead.ts'
import { storeHook } from '../state/store-hook.ts'

interface AddedRow {
  /** By which its field knows itself. */
  readonly id: string
  rename(name: string): void
}

const namedStore = createStore<{ readonly id: string | null }>(() => ({ id: null }))
const useNamed = storeHook(namedStore)

/** Until the row is there its letters wait, and none of them presses the button again. `add` answers null if none comes. */
export async function addAndName(add: () => Promise<AddedRow | null>): Promise<void> {
  const ahead = typeAhead()
  const row = await add()
  if (row && ahead.waits()) namedStore.setState({ id: row.id })
  // Whoever begins something else before it is there has named it all the same.
  ahead.orElse((words) => {
    namedStore.setState(({ id }) => ({ id: id === row?.id ? null : id }))
    const name = words.split(/[\n\t]/)[0]!.trim()
    if (row && name) row.rename(name)
    else if (words) refuseToWrite()
  })
  if (!row && ahead.waits()) endTypedAhead()
}

/** For the name's field, as its `autoFocus`: whoever has asked for this row writes in it. */
export function useIsNamedNow(row: string): boolean {
  const isNamed = useNamed(({ id }) => id === row)
  useEffect(() => {
    if (!isNamed) return
    document.activeElement!.scrollIntoView({ block: 'nearest' })
    namedStore.setState({ id: null })
  }, [isNamed])
  return isNamed
}
