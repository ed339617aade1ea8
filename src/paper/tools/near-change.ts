// On the touch forms a page may be near. What undo changes on it can then lie out of the window.
import { isTouchForm } from '../../ui/state/device.ts'
import { editStore } from '../../ui/state/editing.ts'
import { nextFrame } from '../../ui/state/waiting.ts'
import { paperFrame } from '../pads/in-sight.ts'
import { padPaperNow } from '../pads/page-in-front.ts'

/** So much of the window's head and foot is under bars. */
const BAR_PX = 64

/** So much of what is large, or half of it, is enough to see it. */
const ENOUGH_PX = 100

const isSeen = (from: number, to: number, start: number, end: number) =>
  Math.min(to, end) - Math.max(from, start) >= Math.min(ENOUGH_PX, (to - from) / 2)

const isInWindow = ({ left, right, top, bottom }: DOMRect) =>
  isSeen(left, right, 0, innerWidth) && isSeen(top, bottom, BAR_PX, innerHeight - BAR_PX)

/** What has come, or the place that has changed. */
function changedIn({ target, addedNodes }: MutationRecord): Element[] {
  const come = [...addedNodes].filter((node) => node instanceof Element)
  return come.length ? come : [target instanceof Element ? target : target.parentElement!]
}

/** To be called before the page is drawn anew. Answers, once it is, whether all that has changed there is out of sight. */
export async function changesOutOfWindow(): Promise<boolean> {
  const page = isTouchForm() && editStore.getState().key === null ? padPaperNow() : null
  const frame = page && paperFrame(page)
  const paper = frame?.layer.closest('[data-page-kind]')
  if (!paper || frame!.isWhole) return false
  const changed = new Set<Element>()
  const changes = new MutationObserver((records) => records.flatMap(changedIn).forEach((each) => changed.add(each)))
  changes.observe(paper, { subtree: true, childList: true, characterData: true, attributes: true })
  for (const _ of ['committed', 'drawn']) await nextFrame()
  changes.disconnect()
  const boxes = [...changed].map((each) => each.getBoundingClientRect()).filter(({ width }) => width > 0)
  return boxes.length > 0 && !boxes.some(isInWindow)
}
