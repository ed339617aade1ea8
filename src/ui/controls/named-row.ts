// Rows that a button adds, and whose name is written at once. A row may come late, with another window's answer.
import { useEffect, useState } from 'react'
import { endTypedAhead, typeAhead, typesAhead } from '../input/type-ahead.ts'

/** Until the row is there its letters wait, and none of them presses the button again. `add` answers whether it comes. */
export async function addAndName(add: () => Promise<boolean>): Promise<void> {
  typeAhead()
  if (!(await add())) endTypedAhead()
}

/** For the name's field, which has `autoFocus` then: whoever has asked for this row writes in it. */
export function useIsNamedNow(): boolean {
  const [isNamed] = useState(typesAhead)
  useEffect(() => void (isNamed && document.activeElement!.scrollIntoView({ block: 'nearest' })), [isNamed])
  return isNamed
}
