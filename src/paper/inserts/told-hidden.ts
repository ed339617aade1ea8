// Two who fill the last free line of a page apart both keep theirs, though it shows only one of them.
import { useEffect } from 'react'
import type { PlannerData } from '../../core/records/types.ts'
import { usePlannerStore } from '../../store/planner-store.ts'
import type { ShownInsert } from './shown-insert.ts'

/** Tells whoever has the page open of the lines that it has no room for. */
export function useToldHidden(
  { planner, pageId, live }: ShownInsert,
  hiddenOn: (data: PlannerData, pageId: string) => readonly string[],
  titleOf: (count: number) => string,
): void {
  const lines = usePlannerStore(({ data }) => (live ? hiddenOn(data, pageId).join('\n') : ''))
  useEffect(() => {
    if (!lines) return
    const all = lines.split('\n')
    const notice = planner.pushNotice({
      level: 'warning',
      title: titleOf(all.length),
      message: all.join('\u00a0· '),
    })
    return () => planner.dismissNotice(notice)
  }, [lines, planner, titleOf])
}
