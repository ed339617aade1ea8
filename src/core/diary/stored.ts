// A diary as it is stored, ready to be laid out.
import { sameJson } from '../base/same.ts'
import { findInsertPage } from '../inserts/pages.ts'
import { photosOnInsertPage, type PlacedPhoto } from '../inserts/photos.ts'
import { thingsOnPart } from '../inserts/things.ts'
import type { HasExt } from '../records/ext-bag.ts'
import { currentHandFontId } from '../lettering/current-font.ts'
import { type DiaryMeasure, diaryMeasure, diaryOverflowsWith, layoutDiaryText } from './flow.ts'
import { type DiaryPart, isTwoPageDiary } from './layout.ts'
import { diaryItemRows, type DiaryRow, type PhotoRect } from './rows.ts'

export interface StoredDiary {
  readonly text: string
  readonly align: string
  readonly twoPages: boolean
}

export function storedDiary(data: HasExt, pageId: string): StoredDiary {
  const page = findInsertPage(data, pageId)?.item
  const textOf = (value: unknown) => (typeof value === 'string' ? value : '')
  return { text: textOf(page?.text), align: textOf(page?.['a-text']), twoPages: isTwoPageDiary(page?.pp) }
}

/** `moving` lies where it is held, and not where it is stored. */
export function rowsAroundPhotos(
  twoPages: boolean,
  photos: readonly PlacedPhoto[],
  moving?: { readonly id: string; readonly rect: PhotoRect } | null,
): DiaryRow[] {
  const on = (part: 1 | 2) =>
    photos.filter(({ read }) => read.part === part).map(({ id, read }) => (id === moving?.id ? moving.rect : read))
  return diaryItemRows({ pp: twoPages ? 2 : 1, photos1: on(1), photos2: on(2) })
}

/** The pages of a diary with two that look otherwise after a change of its own record; none for any other page. */
export function changedDiaryParts(before: HasExt, after: HasExt, pageId: string): DiaryPart[] {
  const [old, now] = [before, after].map((data) => wordsOnParts(data, pageId))
  return old && now ? ([1, 2] as const).filter((part) => !sameJson(old[part], now[part])) : []
}

function wordsOnParts(data: HasExt, pageId: string): Record<DiaryPart, unknown> | null {
  const { text, align, twoPages } = storedDiary(data, pageId)
  if (!twoPages) return null
  const { text: _text, 'a-text': _align, line, 'a-line': lineAlign, ...head } = findInsertPage(data, pageId)!.item
  const rows = rowsAroundPhotos(true, photosOnInsertPage(data, pageId, 'all'))
  const { lines } = layoutDiaryText(text, rows, diaryMeasure(currentHandFontId()), align)
  const on = (part: DiaryPart) => lines.filter((each) => each.part === part).map((each) => [each.text, each.x])
  return { 1: [head, on(1)], 2: [line, lineAlign, on(2)] }
}

/** What keeps a diary from going back to one page; null when nothing does. */
export function whyDiaryStaysTwo(data: HasExt, pageId: string, measure: DiaryMeasure): 'things' | 'words' | null {
  if (thingsOnPart(data, pageId, 2) > 0) return 'things'
  const photos = photosOnInsertPage(data, pageId).map(({ read }) => read)
  return diaryOverflowsWith(storedDiary(data, pageId).text, photos, measure) ? 'words' : null
}
