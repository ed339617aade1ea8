// The planner folded to a strip with today's tasks.
import { FOLD_STRIP, foldFrame, foldStripAt, unfoldFrame } from '../../core/window/fold.ts'
import { sameFrame } from '../../core/window/rects.ts'
import { spreadHalfOf } from '../../core/window/spread-frames.ts'
import { isAppLocked } from '../lock/gate.ts'
import type { Paper } from './paper.ts'
import { endSolo } from './spread.ts'

/** The view shows its strip before the window shrinks to it. */
const STRIP_DRAWN_MS = 40

export async function fold(paper: Paper): Promise<void> {
  const { window, shared } = paper
  if (paper.fold || isAppLocked()) return
  if (window.state().minimized) window.restore()
  // The strip begins where the page that is seen does.
  const at = foldStripAt(paper.solo ? spreadHalfOf(paper.frame(), paper.solo) : paper.frame(), paper.area())
  await endSolo(paper)
  const from = paper.frame()
  shared.set({ folded: true })
  await paper.changes.pause(STRIP_DRAWN_MS)
  paper.fold = { from, at }
  if (shared.get().paperStrands) shared.set({ paperStrands: false })
  window.setLimits({ least: FOLD_STRIP, aspect: null, resizable: false })
  paper.place(at)
}

/** `screensChanged` runs once the window is back: the screens may be others than before. */
export async function unfold(paper: Paper, screensChanged: () => void): Promise<void> {
  const { window, shared, host } = paper
  if (!paper.fold) return
  if (window.state().minimized) window.restore()
  const areas = host.desktop.screens().map((screen) => screen.workArea)
  const { from, at } = paper.fold
  const frame = unfoldFrame(from, at, paper.frame(), areas)
  paper.fold = null
  paper.applyLimits()
  paper.place(frame)
  // A person has moved the strip, and the page with it.
  if (!sameFrame(frame, from)) paper.put = null
  shared.set({ folded: false })
  screensChanged()
  paper.tellFitted()
  paper.remember(false)
}

/** Room for the tasks below the strip. */
export function setFoldHeight(paper: Paper, height: number): void {
  const { window } = paper
  if (!paper.fold || window.state().minimized) return
  paper.place(foldFrame(paper.frame(), height, paper.area()))
}
