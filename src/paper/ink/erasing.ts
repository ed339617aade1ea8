// The gesture that erases whole strokes. They vanish as they are touched, and go as one step when the pointer lifts.
import type { InkPoint } from '../../core/ink/codec.ts'
import { storedText } from '../../core/ink/groups.ts'
import { strokesAlong } from '../../core/ink/hits.ts'
import { InkLimits } from '../../core/ink/limits.ts'
import type { ExtRecord } from '../../core/records/types.ts'
import { type InkGesture, samplesOf } from './gesture.ts'
import { inkSessionStore } from './session-store.ts'
import { commitInkSession } from './session.ts'
import { type InkMap, type InkSurface, storedGroupsOf } from './surfaces.ts'

export function eraseGesture({ home }: InkSurface, start: InkPoint, { k }: InkMap): InkGesture {
  commitInkSession(true)
  // The reach is divided by the map's scale, as the strokes are compared in the page's own units:
  // where k is 2, the radius is half of what it is where k is 1.
  const radius = InkLimits.eraseRadius / k
  const touched = new Map<ExtRecord, ReadonlySet<number>>()
  let last = start

  // Tests the whole way from the last point and not just the new one, so a quick move doesn't jump
  // over a stroke between two samples.
  function reach(point: InkPoint): void {
    for (const group of storedGroupsOf(home)) {
      const known = touched.get(group.item)
      const more = strokesAlong(group, last, point, radius).filter((index) => !known?.has(index))
      if (!more.length) continue
      touched.set(group.item, new Set([...(known ?? []), ...more]))
      // The store gets a copy, since `touched` itself goes on changing and would look like the
      // same value to it.
      inkSessionStore.setState({ hidden: new Map(touched) })
    }
    last = point
  }

  // A press that never moves erases too: its way starts and ends at one point.
  reach(start)
  return {
    move(event, map) {
      for (const sample of samplesOf(event)) reach(map.toUnits(sample) ?? last)
    },
    end(kept) {
      // A group that has changed meanwhile is another record, whose strokes these numbers don't name.
      const rests = storedGroupsOf(home).flatMap(({ id, item, strokes }) => {
        const gone = touched.get(item)
        const left = gone && strokes.filter((_, index) => !gone.has(index))
        // Of three strokes with 0 and 2 touched, stroke 1 is stored again; with all three touched,
        // the text is null.
        return left ? [{ id, strokes: left.length ? storedText(left) : null }] : []
      })
      if (kept && rests.length) home.planner.boxesAndInk.eraseInk(home.book, home.place(), rests)
      inkSessionStore.setState({ hidden: null })
    },
  }
}
