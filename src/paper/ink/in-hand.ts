// Which tool the next stroke on the open page writes by hand with. A stylus writes whatever the timetable's tool is.
import type { InkTool } from '../../core/ink/limits.ts'
import { useNav } from '../../store/nav/nav-store.ts'
import { shownInsert } from '../../store/nav/shown-insert.ts'
import { inkToolHere, useDiaryShown, usePaperInk, usePaperToolsMirror } from '../../ui/state/paper-tools.ts'
import { useInkSession } from './session-store.ts'

/** Null where the timetable's tool is the one that counts, and while nothing writes by hand. Of two open pages it is for the one in front. */
export function useInkInHand(): InkTool | null {
  const { on, tool } = usePaperInk((state) => state)
  const diary = useDiaryShown()
  const writes = useInkSession(({ stylusUsed }) => stylusUsed) || on
  const isWritten = usePaperToolsMirror()?.shown === true
  // `shownInsert` reads where the window is.
  useNav((nav) => nav)
  if (!writes || !isWritten || !shownInsert()) return null
  // Only an eraser that was taken for it erases.
  return !on && tool === 'eraser' ? 'pen' : inkToolHere(tool, diary)
}
