// The parts of diaries that lie open and can be written on.
import type { DiaryPart } from '../../core/diary/layout.ts'
import { createEventBus } from '../../ui/input/events.ts'
import type { ShownInsert } from '../inserts/shown-insert.ts'

export interface ShownPart {
  readonly page: ShownInsert
  /** Covers the rows of the text. */
  readonly rows: HTMLElement
}

const parts = new Set<ShownPart>()
export const shownPartEvents = createEventBus<void>()

export function showDiaryPart(part: ShownPart): () => void {
  // Told afterwards: a part that is only drawn anew has gone and come by then.
  const tell = () => queueMicrotask(() => shownPartEvents.emit())
  parts.add(part)
  tell()
  return () => {
    parts.delete(part)
    tell()
  }
}

/** Without a part, either of them. */
export const shownDiaryPart = (pageId: string, part?: DiaryPart): ShownPart | undefined =>
  [...parts].find(({ page }) => page.pageId === pageId && (part ?? page.part) === page.part)
