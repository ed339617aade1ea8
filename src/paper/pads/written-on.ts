// Where something is written, painted or pasted on a page that is shown, for whoever needs free paper. In units of the page.
import { type Rect, rectXYWH } from '../../core/base/rect.ts'
import { inkBounds, placedFrame } from '../../core/ink/frames.ts'
import { inkGroupsOn } from '../../core/ink/on-days.ts'
import { partPageKey } from '../../core/inserts/attachments.ts'
import { currentHandFont } from '../../core/lettering/current-font.ts'
import { type PaperPage, samePaperPage } from '../../core/pads/paper-page.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { linesIn } from '../../ui/overlays/in-use.ts'
import { frameOf, liveLayers } from './layer/live-layers.ts'

/**
 * Collects the rectangles on a shown page that are already taken. Text and the signs selected here
 * are measured on the screen and converted to page units, while the ink of an insert page is read
 * from the planner's data and added as it is.
 */
const SIGNS = 'textarea, img, image, [data-task-mark], [data-timetable] svg > *'

/**
 * An empty list can mean a blank page or one that no live layer shows, so callers cannot tell the
 * two apart.
 */
export function writtenOn(page: PaperPage): Rect[] {
  const layer = [...liveLayers].find(([, shown]) => samePaperPage(shown, page))?.[0]
  const [frame, paper] = [frameOf(layer ?? null), layer?.closest('[data-page-kind]')]
  if (!frame || !paper) return []
  const { family } = currentHandFont()
  // What is printed there is free paper to whoever writes.
  const isWritten = (holder: Element) =>
    getComputedStyle(holder).fontFamily.includes(family) && holder.checkVisibility({ opacityProperty: true })
  // Signs count by selector alone; the font and visibility test applies to text only.
  const signs = [...paper.querySelectorAll(SIGNS)].map((sign) => sign.getBoundingClientRect())
  // Subtracts the frame's corner, then divides by its scale: with left 100 and u 2, an x of 300
  // and a width of 50 become 100 and 25.
  const seen = [...linesIn(paper, isWritten), ...signs].map(({ x, y, width, height }) =>
    rectXYWH((x - frame.left) / frame.u, (y - frame.top) / frame.u, width / frame.u, height / frame.u),
  )
  if (page.kind !== 'insert') return seen
  const ink = inkGroupsOn(plannerStore.getState().data, partPageKey(`i:${page.id}`, page.part), page.days)
  // Bounds are taken from a group's strokes first, then moved to where the group is placed.
  const strokes = ink.map((group) => placedFrame(inkBounds(group.strokes), group))
  return [...seen, ...strokes.map(({ x, y, w, h }) => rectXYWH(x, y, w, h))]
}
