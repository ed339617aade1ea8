// No photo pushes words off a diary unnoticed.
import { diaryMeasure } from '../../core/diary/flow.ts'
import { currentHandFontId } from '../../core/lettering/current-font.ts'
import type { PhotoBox } from '../../core/photos/record.ts'
import { photoRoom } from '../../core/photos/room.ts'
import { photoText } from '../../core/photos/texts.ts'
import { showInfo } from '../../ui/overlays/toast.ts'
import { raiseDiaryAsk } from '../diary/asking.ts'
import type { ShownInsert } from '../inserts/shown-insert.ts'

/**
 * Runs `write`, which is to put a photo (a new one without an id) into `box`. Where that leaves more words over, a diary of one page
 * asks for a second afterwards. One of two pages refuses beforehand, so that no step has to be taken back.
 */
export function writeWithRoom(
  { planner, pageId, part }: Pick<ShownInsert, 'planner' | 'pageId' | 'part'>,
  box: PhotoBox,
  id: string | null,
  write: () => boolean,
): boolean {
  const before = planner.getState().data
  const room = photoRoom(before, pageId, part)
  const crowds = room.crowdsText(box, id, diaryMeasure(currentHandFontId()))
  if (crowds && room.twoPages) {
    showInfo(photoText('photo.noRoom'))
    return false
  }
  const written = write()
  const after = planner.getState().data
  const undo = () => void (planner.atSnapshot(after) && planner.undo())
  if (crowds && after !== before) raiseDiaryAsk(planner, { kind: 'photo', pageId, part, undo })
  return written
}
