// No photo pushes words off a diary unnoticed.
import { diaryMeasure } from '../../core/diary/flow.ts'
import { currentHandFontId } from '../../core/lettering/current-font.ts'
import type { PhotoBox } from '../../core/photos/record.ts'
import { photoRoom } from '../../core/photos/room.ts'
import { photoText } from '../../core/photos/texts.ts'
import { showInfo } from '../../ui/overlays/toast.ts'
import type { PlannerData } from '../../core/records/types.ts'
import { raiseDiaryAsk } from '../diary/asking.ts'
import { type DiaryAsk, diaryEditStore } from '../diary/edit-store.ts'
import type { ShownInsert } from '../inserts/shown-insert.ts'

/** The planner before the first step that a question is about. */
const asksSince = new WeakMap<DiaryAsk, PlannerData>()

/**
 * Runs `write`, which is to put a photo (a new one without an id) into `box`. Where that leaves more words over, a diary of one page
 * asks for a second afterwards. One of two pages refuses beforehand, so that no step has to be taken back. While the question stands,
 * further steps are part of it: words that the first has hidden are still hidden after the next.
 */
export function writeWithRoom(
  { planner, pageId, part }: Pick<ShownInsert, 'planner' | 'pageId' | 'part'>,
  box: PhotoBox,
  id: string | null,
  write: () => boolean,
): boolean {
  const before = planner.getState().data
  const { ask } = diaryEditStore.getState()
  const standing = ask?.kind === 'photo' && ask.pageId === pageId && ask.part === part ? ask : null
  const since = (standing && asksSince.get(standing)) ?? before
  const room = photoRoom(since, pageId, part)
  const crowds = room.crowdsText(box, id, diaryMeasure(currentHandFontId()))
  if (crowds && room.twoPages) {
    showInfo(photoText('photo.noRoom'))
    return false
  }
  const written = write()
  const after = planner.getState().data
  if (!crowds || after === before) return written
  const undo = () => {
    if (planner.atSnapshot(after) && planner.undo()) standing?.undo()
  }
  const next: DiaryAsk = { kind: 'photo', pageId, part, undo }
  asksSince.set(next, since)
  raiseDiaryAsk(planner, next)
  return written
}
