// What the window has in front that takes things from the drawer.
import { useNav } from '../../../store/nav/nav-store.ts'
import { usePlannerStore } from '../../../store/planner-store.ts'
import { useShared } from '../../../store/shared/view-state.ts'
import { coverFrontShown } from '../cover/placing.ts'
import { useHasDeskLink } from '../desk-link.ts'
import { padPaperNow, readyBookId } from '../page-in-front.ts'

export interface DrawerTargets {
  readonly ready: boolean
  readonly paper: boolean
  /** The desktop shows pads beside the planner. */
  readonly desk: boolean
  /** Whether each kind has anywhere to go. */
  readonly pads: boolean
  readonly stickers: boolean
}

export function useDrawerTargets(): DrawerTargets {
  useNav((nav) => nav)
  useShared(({ kind }) => kind)
  const ready = usePlannerStore((planner) => readyBookId(planner) !== null)
  const paper = usePlannerStore(() => padPaperNow() !== null) && ready
  const desk = useHasDeskLink()
  const cover = ready && coverFrontShown()
  return { ready, paper, desk, pads: paper || cover || (ready && desk), stickers: paper || cover }
}
