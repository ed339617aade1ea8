// A page that the program opens by itself, such as the one on which Ctrl+Z has taken something back. Nobody can mean it before having seen it:
// a press that comes until then is for the page before, which lies there again and stays, unless somebody has asked for another one since.
import { sameJson } from '../../core/base/same.ts'
import {
  applyPosition,
  currentPos,
  isMorphing,
  isTurning,
  type NavState,
  navStore,
  showKind,
} from '../../store/nav/nav-store.ts'
import type { PagePosition } from '../../store/nav/position.ts'
import { nextFrame, pause } from '../state/waiting.ts'
import { bringPages, landPages } from './gate.ts'

/** A hand that is about to press does so, whatever comes under it. */
export const HAND_MS = 300

const isOnItsWay = () => isTurning() || isMorphing()

/** Takes back what has been opened beside the page. */
export type TakeBack = () => void

/**
 * What turns already comes first. `open` answers whether it has brought something, and is not called if somebody has pressed by then. True when
 * a press was for the page before.
 */
export async function openUnasked(open: () => boolean | TakeBack): Promise<boolean> {
  let before: PagePosition | null = null
  let brought: NavState | null = null
  let opened: boolean | TakeBack = false
  let [isPressed, isLeft] = [false, false]
  const end = bringPages({
    // A window takes its new shape before it can have the old one again.
    isComing: () => !isMorphing(),
    hurry: () => void (isPressed = true),
    land() {
      end()
      isLeft = true
      landPages()
      if (typeof opened === 'function') opened()
      if (!before || (brought && !sameJson(brought, navStore.getState()))) return
      applyPosition(before)
      showKind(before.kind)
    },
  })
  while (isOnItsWay()) await nextFrame()
  if (isLeft) return true
  before = currentPos()
  // A turn brings it at its end.
  const unsubscribe = navStore.subscribe((place) => {
    brought = place
    unsubscribe()
  })
  opened = open()
  if (opened) {
    await nextFrame()
    await nextFrame()
    await pause(HAND_MS)
    while (isOnItsWay() || (isPressed && !isLeft)) await nextFrame()
  }
  end()
  return isLeft
}
