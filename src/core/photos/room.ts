// What a photo has to leave room for on a diary page: the text boxes, and the words that flow round it.
import { textBoxRuling } from '../boxes/placing.ts'
import { type DiaryMeasure, layoutDiaryText } from '../diary/flow.ts'
import { type DiaryBounds, diaryPageLayout, type DiaryPart, diaryPartForm } from '../diary/layout.ts'
import { diaryItemRows } from '../diary/rows.ts'
import { storedDiary } from '../diary/stored.ts'
import { photosOnInsertPage } from '../inserts/photos.ts'
import { listTextBoxes } from '../inserts/text-boxes.ts'
import type { HasExt } from '../records/ext-bag.ts'
import type { PhotoBox } from './record.ts'

export interface PhotoRoom {
  readonly twoPages: boolean
  readonly zone: DiaryBounds
  readonly textBoxes: readonly DiaryBounds[]
  /** Whether more of the text would find no room than now, were this photo (a new one without an id) to lie there. */
  crowdsText(box: PhotoBox, id: string | null, measure: DiaryMeasure): boolean
}

export function photoRoom(data: HasExt, pageId: string, part: DiaryPart): PhotoRoom {
  const { text, twoPages } = storedDiary(data, pageId)
  const boxes = listTextBoxes(data, pageId, part).filter(({ read }) => read.drawn)
  return {
    twoPages,
    zone: diaryPageLayout(part, twoPages).zone,
    textBoxes: boxes.map(({ read }) => {
      const { left, top, width, pitch } = textBoxRuling(diaryPartForm(part, twoPages), read).region
      return { x0: left, y0: top, x1: left + width, y1: top + pitch * read.text.split('\n').length }
    }),
    crowdsText(box, id, measure) {
      const fitting = (moved: boolean) => {
        const on = (own: DiaryPart) => [
          ...photosOnInsertPage(data, pageId, own).flatMap((photo) => (moved && photo.id === id ? [] : photo.read)),
          ...(moved && own === part ? [box] : []),
        ]
        const rows = diaryItemRows({ pp: twoPages ? 2 : 1, photos1: on(1), photos2: on(2) })
        return layoutDiaryText(text, rows, measure).overflow ?? text.length
      }
      return fitting(true) < fitting(false)
    },
  }
}
