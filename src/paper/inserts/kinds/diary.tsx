// A day's diary: a title, the band of modules, the text on one page or two, and the day in one line.

import { weekdayLongNames } from '../../../core/calendar/date-texts.ts'
import { dayLabel } from '../../../core/texts/dates.ts'
import { isoWeekdayOfKey } from '../../../core/calendar/day-key.ts'
import {
  DIARY_METRICS as M,
  DIARY_ONE_LINE,
  diaryPageLayout,
  diaryPartForm,
  isTwoPageDiary,
} from '../../../core/diary/layout.ts'
import { diaryText } from '../../../core/diary/texts.ts'
import { dayOfInsertAnchor } from '../../../core/inserts/shown.ts'
import { addPhotoTarget, type PhotoTarget } from '../../../ui/state/photo-targets.ts'
import { DiaryPagesAsk } from '../../diary/ask.tsx'
import { DiaryBody } from '../../diary/body.tsx'
import { diaryContextMenu } from '../../diary/menu.ts'
import { DiaryModuleRow } from '../../diary/module-row.tsx'
import { padPaperNow } from '../../pads/page-in-front.ts'
import { addPhotoMenu, withPhotos } from '../../photos/entry.ts'
import { measureText } from '../../text/role-text.ts'
import { InsertTextField, InsertTitleField } from '../fields.tsx'
import { LABEL_LEFT } from '../ruler.ts'
import type { InsertPaper, InsertProps, PagePoint, ShownInsert } from '../shown-insert.ts'
import type { InsertKindRow } from './kind.ts'
import '../../diary/diary.css'

/**
 * Lines, handwriting rows and body all take their layout from here, and it depends on nothing but
 * the part and `pp`. That keeps them agreed when a diary changes between one page and two.
 */
const layoutOf = ({ part, settings }: InsertPaper) => diaryPageLayout(part, isTwoPageDiary(settings.pp))

export const diaryKind: InsertKindRow = {
  head: 'DIARY',
  settings: ['pp', 'mods'],
  // Title band and module rule belong to part 1. A part whose layout has no `oneLine` ends after
  // the body rows.
  lines(ruler, page) {
    const { body, oneLine } = layoutOf(page)
    if (page.part === 1) {
      ruler.titleBand()
      ruler.across('medium', M.bandRuleY)
    }
    ruler.rows(body)
    if (!oneLine) return
    ruler.caption('ONE LINE', LABEL_LEFT, DIARY_ONE_LINE.baseline)
    // The rule begins to the right of its caption: the measured width of the words plus a gap of
    // 14. Size and weight in the measuring must match how the caption is printed.
    ruler.across('medium', DIARY_ONE_LINE.ruleY, M.left + measureText('ONE LINE', 'print', 17, 500) + 14)
    ruler.rows(oneLine)
  },
  Body: DiaryPage,
  form: ({ part, settings }) => diaryPartForm(part, isTwoPageDiary(settings.pp)),
  // Answering null for an anchor without a day lets the host fall back to the name made of kind
  // and date.
  spokenName({ entry, part }) {
    const day = dayOfInsertAnchor(entry.at)
    if (!day) return null
    // ISO counts Monday as 1 and Sunday as 7, while the names begin with Sunday: 7 % 7 gives 0,
    // and Monday stays 1.
    const weekday = weekdayLongNames()[isoWeekdayOfKey(day) % 7]!
    return diaryText(part === 2 ? 'a11y.diary2' : 'a11y.diary', { date: dayLabel(day), weekday })
  },
  painted: true,
  inkRows: (page) => layoutOf(page).body,
  menu: (page, at) => diaryContextMenu(page, addPhotoMenu(diaryPhotoTarget(page, at))),
  drop: (page, files, at) => withPhotos(({ addPhotosToPage }) => addPhotosToPage(files, diaryPhotoTarget(page, at))),
  // Held without a point, since no place on the page has been pressed yet.
  hold: (page) => addPhotoTarget(diaryPhotoTarget(page)),
}

/**
 * Describes where photos go, for the menu, a drop and the held target alike. Without `at` the
 * result has no such member at all.
 */
export function diaryPhotoTarget({ pageId, part, entry, where }: ShownInsert, at?: PagePoint): PhotoTarget {
  const point = at && { at: { x: Math.round(at.x), y: Math.round(at.y) } }
  // Evaluated when asked, not when the target is made, because another page may have come to the
  // front since. A page in front that names no part counts as part 1, so the two halves of a diary
  // are told apart.
  const isInFront = () => {
    const page = padPaperNow()
    return page?.kind === 'insert' && page.id === pageId && (page.part ?? 1) === part
  }
  return { pageKey: pageId, part, day: dayOfInsertAnchor(entry.at), isInFront, where, ...point }
}

function DiaryPage({ page }: InsertProps) {
  const { oneLine } = layoutOf(page)
  const line = diaryText('diary.line')
  return (
    <>
      {page.part === 1 && <InsertTitleField page={page} placeholder={diaryText('diary.title')} />}
      {page.part === 1 && <DiaryModuleRow page={page} />}
      <DiaryBody page={page} />
      {oneLine && (
        <InsertTextField page={page} field="line" region={oneLine} oneLine fitOneLine label={line} placeholder={line} />
      )}
      {page.live && <DiaryPagesAsk page={page} />}
    </>
  )
}
