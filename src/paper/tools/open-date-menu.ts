// All that a page needs of the page tools before one of them is used.

import { plannerStore } from '../../store/planner-store.ts'
import { endEdit } from '../../ui/state/editing.ts'
import { overlayStore, type PageMenuRequest } from '../../ui/state/overlay-requests.ts'

/** Words being typed and strokes being gathered belong to the page that is about to be judged, moved or pictured. */
export function finishWriting(): void {
  endEdit()
  plannerStore.writeDrafts()
}

export function openDateMenu({ day, ...request }: PageMenuRequest): void {
  finishWriting()
  overlayStore.getState().openPage(day, request)
}

export function rectOf(element: Element) {
  const { x, y, width, height } = element.getBoundingClientRect()
  return { x, y, width, height }
}
