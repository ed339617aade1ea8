// The groups that a place shows: those that are stored, less what is being erased or dragged, and those that are not written yet.
import { useEffect, useMemo } from 'react'
import { useShallow } from 'zustand/react/shallow'
import { inkSessionCurrent, isDirty, unwrittenPart } from '../../core/ink/gathering.ts'
import { type InkGroupEntry, listInkGroups, type ShownGroup, type StoredGroup } from '../../core/ink/groups.ts'
import { inkGroupsOn } from '../../core/ink/on-days.ts'
import { inkText } from '../../core/ink/texts.ts'
import type { InsertDays } from '../../core/inserts/day-boxes.ts'
import type { PageKey } from '../../core/records/types.ts'
import { usePlanner, usePlannerStore } from '../../store/planner-store.ts'
import { showInfo } from '../../ui/overlays/toast.ts'
import { useInkSession } from './session-store.ts'
import { isSameHome } from './session.ts'

/**
 * These hooks join the ink stored in the planner with the strokes that the ink session store still
 * holds, for one place at a time. `useInkGroups` picks the sessions whose home is this planner,
 * book and place, and merges them with the stored groups in one memo. The notice hook stands
 * apart: it works on a list of entries handed to it and shares one module flag.
 */
export const useInkEntries = (at: PageKey): readonly InkGroupEntry[] =>
  usePlannerStore(({ data }) => listInkGroups(data, at))

/** Where they lie on a page of these days. */
export const useStoredGroups = (at: PageKey, days: InsertDays | undefined): readonly StoredGroup[] =>
  usePlannerStore(({ data }) => inkGroupsOn(data, at, days))

export function useInkGroups(at: PageKey, days: InsertDays | undefined): readonly ShownGroup[] {
  const planner = usePlanner()
  const book = usePlannerStore(({ dataOf }) => dataOf) ?? ''
  const entries = useInkEntries(at)
  const groups = useStoredGroups(at, days)
  // The filter builds a new array on each run. The shallow comparison keeps the former one while
  // its members are the same, so the memo below isn't run again for nothing.
  const unwritten = useInkSession(
    useShallow(({ session, waiting }) =>
      [...waiting, ...(session ? [session] : [])].filter(
        (group) => isDirty(group) && isSameHome(group.home, { planner, book, at }),
      ),
    ),
  )
  const hidden = useInkSession((state) => state.hidden)
  const dragged = useInkSession(({ drag }) => drag?.group.item)
  return useMemo(() => {
    // A whole group keeps its id and so displaces the stored one below. Otherwise only the
    // unwritten part is added, under another id: 'a+' leaves the stored 'a' in the list beside it.
    const open = unwritten.map((group) =>
      inkSessionCurrent(group, entries) ? group : unwrittenPart(group, `${group.id}+`),
    )
    const stored = groups
      .filter(({ id, item }) => item !== dragged && !open.some((group) => group.id === id))
      .map((group) => {
        // Hidden strokes are known by their index in the stored list: with 1 hidden, three strokes
        // leave 0 and 2. Groups without an entry here keep their identity.
        const gone = hidden?.get(group.item)
        return gone ? { ...group, strokes: group.strokes.filter((_, index) => !gone.has(index)) } : group
      })
    return [...stored, ...open]
  }, [entries, groups, unwritten, hidden, dragged])
}

let toldNewer = false

/** Says once in a window that some handwriting is there but can't be shown. */
export function useNewerInkNotice(entries: readonly InkGroupEntry[]): void {
  useEffect(() => {
    // The flag is set only once a newer entry is found, so an earlier list without one doesn't use
    // up the notice.
    if (toldNewer || !entries.some(({ state }) => state === 'newer')) return
    toldNewer = true
    showInfo(inkText('inkNewer'))
  }, [entries])
}
