// What can be done with a group of strokes once it is picked: by dragging, by keys and from its menu.
import type { InkPoint } from '../../core/ink/codec.ts'
import { clampInkMove, inkBounds, type InkPlacement, placedFrame, scaledAround } from '../../core/ink/frames.ts'
import type { StoredGroup } from '../../core/ink/groups.ts'
import { inkGroupAt } from '../../core/ink/hits.ts'
import { InkLimits } from '../../core/ink/limits.ts'
import { inkText } from '../../core/ink/texts.ts'
import type { PageKey } from '../../core/records/types.ts'
import type { MenuItem } from '../../ui/overlays/menus.tsx'
import { isEditableTarget } from '../../ui/input/focus.ts'
import { endEdit } from '../../ui/state/editing.ts'
import { DRAG_SLOP, NUDGE_STEP, nudgeOf } from '../gestures/picked.ts'
import { clearPadSelection } from '../pads/selection.ts'
import type { InkGesture } from './gesture.ts'
import { clearInkPick, inkSessionStore } from './session-store.ts'
import { commitInkSession } from './session.ts'
import { inkCornerMap, inkLayers, type InkSurface, type ScreenPoint, storedGroupsOf } from './surfaces.ts'

const KEY_SCALE = 1.1

export function pickedGroupOf({ home }: InkSurface): StoredGroup | undefined {
  const { picked } = inkSessionStore.getState()
  return picked?.at === home.at ? storedGroupsOf(home).find(({ id }) => id === picked.id) : undefined
}

/** Picks the topmost group within so many ink units of the point. Only what is stored can be changed, so the session is written first. */
export function pickGroupAt({ home }: InkSurface, point: InkPoint, radius: number): StoredGroup | undefined {
  commitInkSession(true)
  const group = inkGroupAt(storedGroupsOf(home), point, radius)
  if (group) letGoOfOthers()
  inkSessionStore.setState({ picked: group ? { at: home.at, id: group.id } : null })
  return group
}

/** A field or a picked pad would take the keys that are meant for the ink. */
export function letGoOfOthers(): void {
  endEdit()
  clearPadSelection()
}

export function moveGesture(surface: InkSurface, group: StoredGroup, start: InkPoint, onStay?: () => void): InkGesture {
  let begun = false
  const { move, end } = dragGesture(surface, group, 'move', ([x, y], k) => {
    const [dx, dy] = [x - start[0], y - start[1]]
    begun ||= Math.hypot(dx, dy) * k >= DRAG_SLOP
    return begun ? inside(surface, group, { x: group.x + dx, y: group.y + dy, s: group.s }) : null
  })
  return {
    move,
    end(kept) {
      end(kept)
      if (kept && !begun) onStay?.()
    },
  }
}

/** `corner` is "nw", "ne", "sw" or "se"; the opposite one stays where it is. */
export function scaleGesture(surface: InkSurface, group: StoredGroup, start: InkPoint, corner: string): InkGesture {
  const { x, y, w, h } = placedFrame(inkBounds(group.strokes), group)
  const anchor = [corner.includes('w') ? x + w : x, corner.includes('n') ? y + h : y] as const
  const away = (point: InkPoint) => Math.max(1, Math.hypot(point[0] - anchor[0], point[1] - anchor[1]))
  return dragGesture(surface, group, 'scale', (point) => scaledAround(group, away(point) / away(start), anchor))
}

function dragGesture(
  surface: InkSurface,
  group: StoredGroup,
  how: 'move' | 'scale',
  placementAt: (point: InkPoint, k: number) => InkPlacement | null,
): InkGesture {
  const { home } = surface
  let to: InkPlacement | null = null
  return {
    move(event, map) {
      const point = map.toUnits(event)
      to = (point && placementAt(point, map.k)) ?? to
      if (to) inkSessionStore.setState({ drag: { at: home.at, group, to } })
    },
    end(kept) {
      if (kept && to && storedGroupsOf(home).some(({ item }) => item === group.item)) place(surface, group, to, how)
      inkSessionStore.setState({ drag: null })
    },
  }
}

const inside = ({ w, h, unit }: InkSurface, group: StoredGroup, wanted: InkPlacement) =>
  clampInkMove(inkBounds(group.strokes), wanted, { w: w / unit, h: h / unit })

function place({ home }: InkSurface, group: StoredGroup, to: InkPlacement, how: 'move' | 'scale'): void {
  const changed = how === 'move' ? to.x !== group.x || to.y !== group.y : to.s !== group.s
  if (changed) home.planner.boxesAndInk.placeInk(home.book, home.place(), group.id, to, how)
}

/** Without a pointer to show where it should be, it stays within reach. */
function scaleBy(surface: InkSurface, group: StoredGroup, factor: number): void {
  place(surface, group, inside(surface, group, scaledAround(group, factor)), 'scale')
}

function remove({ home }: InkSurface, { id }: StoredGroup): void {
  home.planner.boxesAndInk.removeInk(home.book, home.place(), id)
  clearInkPick()
}

/** False for a key that means nothing to a group. */
export function handleInkKey(surface: InkSurface, event: KeyboardEvent): boolean {
  const group = pickedGroupOf(surface)
  if (!group) return false
  const nudge = nudgeOf(event)
  if (nudge) {
    const [dx, dy] = nudge.map((steps) => Math.round((steps * NUDGE_STEP) / surface.unit)) as [number, number]
    place(surface, group, inside(surface, group, { x: group.x + dx, y: group.y + dy, s: group.s }), 'move')
  } else if (event.key === ']') scaleBy(surface, group, KEY_SCALE)
  else if (event.key === '[') scaleBy(surface, group, 1 / KEY_SCALE)
  else if (event.key === 'Delete' || event.key === 'Backspace') remove(surface, group)
  else return false
  return true
}

/** A menu that is asked for on a stroke of a pad is the stroke's, and not the pad's. */
export const padInkMenuItems = (padId: string, event: MouseEvent): MenuItem[] | null =>
  isEditableTarget(event.target) ? null : inkMenuItems(`p:${padId}`, event)

/** The menu of the group under the pointer, which is picked for it; null where there is none. */
export function inkMenuItems(
  at: PageKey,
  event: ScreenPoint & { readonly target: EventTarget | null },
): MenuItem[] | null {
  const surface = inkLayers.get(at)
  const map = surface && inkCornerMap(surface)
  const point = map?.toUnits(event)
  if (!surface || !map || !point) return null
  const inFrame = event.target instanceof Element && event.target.closest('[data-ink-picked]')
  const group = inFrame ? pickedGroupOf(surface) : pickGroupAt(surface, point, (2 * InkLimits.hitSlop) / map.k)
  if (!group) return null
  const { planner, book, place: where } = surface.home
  const order = (by: 1 | -1) => () => void planner.boxesAndInk.orderInk(book, where(), group.id, by)
  const { usual } = InkLimits.scale
  return [
    { label: inkText('inkDelete'), danger: true, onSelect: () => remove(surface, group) },
    { kind: 'separator' },
    { label: inkText('front'), onSelect: order(1) },
    { label: inkText('back'), onSelect: order(-1) },
    {
      label: inkText('resetSize'),
      disabled: group.s === usual,
      onSelect: () => scaleBy(surface, group, usual / group.s),
    },
  ]
}
