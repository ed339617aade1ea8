// When the question about a second page comes and goes. It blocks nothing, so it only stands while its page is as it was asked about.
import type { DiaryMeasure } from '../../core/diary/flow.ts'
import { storedDiary, whyDiaryStaysTwo } from '../../core/diary/stored.ts'
import { findInsertPage } from '../../core/inserts/pages.ts'
import { insertText } from '../../core/inserts/texts.ts'
import { thingsOnPart } from '../../core/inserts/things.ts'
import { usageSettingChanged } from '../../core/usage/usage.ts'
import { deviceChoice } from '../../store/device/device-choice.ts'
import { isEditable } from '../../store/kernel.ts'
import { showInfo } from '../../ui/overlays/toast.ts'
import type { ShownInsert } from '../inserts/shown-insert.ts'
import { type DiaryAsk, diaryEditStore } from './edit-store.ts'

let stopWatching = () => {}

export function raiseDiaryAsk(planner: ShownInsert['planner'], ask: DiaryAsk): void {
  stopWatching()
  const asked = planner.getState()
  const stops = [
    planner.subscribeLocalEdits(closeDiaryAsk),
    planner.subscribe(({ data, dataOf }, before) => {
      if (data === before.data) return
      const same =
        dataOf === asked.dataOf &&
        findInsertPage(data, ask.pageId)?.item === findInsertPage(asked.data, ask.pageId)?.item &&
        ([1, 2] as const).every(
          (part) => thingsOnPart(data, ask.pageId, part) === thingsOnPart(asked.data, ask.pageId, part),
        )
      if (!same) closeDiaryAsk()
    }),
  ]
  stopWatching = () => stops.forEach((stop) => stop())
  diaryEditStore.setState({ ask })
}

export function closeDiaryAsk(): void {
  stopWatching()
  if (diaryEditStore.getState().ask) diaryEditStore.setState({ ask: null })
}

/** For an edit that leaves the question as true as it was: more of the words that it asks about. */
export function editUnderDiaryAsk(planner: ShownInsert['planner'], ask: DiaryAsk, edit: () => void): void {
  stopWatching()
  edit()
  raiseDiaryAsk(planner, ask)
}

export function offerToShrink({ planner, pageId }: ShownInsert, measure: DiaryMeasure): void {
  const { data } = planner.getState()
  if (storedDiary(data, pageId).twoPages && !diaryKeepsTwo(pageId) && !whyDiaryStaysTwo(data, pageId, measure))
    raiseDiaryAsk(planner, { kind: 'shrink', pageId, part: 1 })
}

/** Runs an action of the diary that may have to make its page first, and says so when the month has no room for that. */
export function changeDiary(
  { planner, bookId, pageId, where }: ShownInsert,
  act: (
    diary: ShownInsert['planner']['diary'],
    ...place: [book: string, ref: ReturnType<typeof where>['ref']]
  ) => boolean,
): boolean {
  const done = act(planner.diary, bookId, where().ref)
  const state = planner.getState()
  if (!done && isEditable(state) && !findInsertPage(state.data, pageId)) showInfo(insertText('monthFull'))
  return done
}

export const setTwoPages = (page: ShownInsert, on: boolean): boolean =>
  changeDiary(page, (diary, ...place) => diary.setTwoPages(...place, on, { id: page.pageId }))

const MOST_KEPT = 200

const keptTwo = deviceChoice<readonly unknown[]>('quillmoor:diaryKeepTwo', {
  read(text) {
    try {
      const list: unknown = JSON.parse(text ?? '[]')
      return Array.isArray(list) ? list : []
    } catch {
      return []
    }
  },
  write: (list) => JSON.stringify(list),
})

export const diaryKeepsTwo = (pageId: string): boolean => keptTwo.get().includes(pageId)

export function rememberDiaryKeepTwo(pageId: string): void {
  usageSettingChanged('diary_keep_two')
  if (!diaryKeepsTwo(pageId)) keptTwo.set([...keptTwo.get(), pageId].slice(-MOST_KEPT))
}
