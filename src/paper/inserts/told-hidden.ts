// Two who fill the last free line of a page apart both keep theirs, though it shows only one of them.
import { useEffect } from 'react'
import type { PlannerData } from '../../core/records/types.ts'
import { usePlannerStore } from '../../store/planner-store.ts'
import { catchUpGate, checkCaughtUp } from '../../store/shared/catch-up-gate.ts'
import { editStore, onEditKeyChange } from '../../ui/state/editing.ts'
import { useLatest } from '../../ui/overlays/floating.tsx'
import type { ShownInsert } from './shown-insert.ts'

/** Tells whoever has the page open of the lines that it has no room for. */
export function useToldHidden(
  { planner, pageId, live }: Pick<ShownInsert, 'planner' | 'pageId' | 'live'>,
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

/** Whoever has cleared a line may be about to write there. */
const REST_MS = 3000

/** They move up once there is room, and nobody is writing in the `lines`, whose edit keys begin so. `due` while there is something to move. */
export function useMovesUp(due: unknown, lines: string, moveUp: () => void): void {
  const latest = useLatest(moveUp)
  useEffect(() => {
    if (!due) return
    let timer: ReturnType<typeof setTimeout>
    const wait = () => {
      clearTimeout(timer)
      timer = setTimeout(() => {
        if (!editStore.getState().key?.startsWith(lines) && checkCaughtUp()) latest.current()
      }, REST_MS)
    }
    wait()
    const stops = [onEditKeyChange(wait), catchUpGate.onOpen(wait)]
    return () => {
      clearTimeout(timer)
      for (const stop of stops) stop()
    }
  }, [due, lines, latest])
}
