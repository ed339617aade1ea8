// The diary: its modules, its second page and its photos; and the diary of the week.
import { toIsoSeconds } from '../../core/calendar/local-dates.ts'
import { ensurePlanPage, findInsertPage, type PageRequest } from '../../core/inserts/pages.ts'
import { patchInsertPage } from '../../core/inserts/fields.ts'
import {
  addPhotoIn,
  clearOrphansIn,
  orderPhotoIn,
  patchPhotoIn,
  type PhotoChange,
  type PhotoPicture,
  type PhotoPlacement,
  type PhotoResult,
  removePhotoIn,
} from '../../core/inserts/photos.ts'
import { extRecord, extSet } from '../../core/records/ext-bag.ts'
import type { ExtRecord, PlannerDraft } from '../../core/records/types.ts'
import { usageCount, usageFirstUse } from '../../core/usage/usage.ts'
import { type DiaryChange, weekDiaryValue, writeWeekDiary } from '../../core/weekly/diary.ts'
import { asSeen } from '../as-seen.ts'
import { stepLabels } from '../history/step-label.ts'
import type { ActionContext } from './context.ts'
import { guardedStep, isOpenAndEditable } from './guard.ts'
import type { InsertWriteOptions } from './inserts.ts'

export const diaryLabel = stepLabels({
  modules: ['모듈', 'Modules'],
  twoPages: ['두 쪽으로 늘리기', 'Continue on a Second Page'],
  onePage: ['한 쪽으로 줄이기', 'Fit on One Page'],
  photoAdd: ['사진 붙이기', 'Add Photo'],
  photoMove: ['사진 옮기기', 'Move Photo'],
  photoSize: ['사진 크기', 'Resize Photo'],
  photoTurn: ['사진 돌리기', 'Turn Photo'],
  photoCrop: ['사진 자르기', 'Crop Photo'],
  photoFrame: ['사진 틀', 'Photo Frame'],
  photoDelete: ['사진 지우기', 'Delete Photo'],
  photoOrder: ['사진 겹침', 'Photo Order'],
  weekDiary: ['주간 일기', 'Weekly Diary'],
})

export type PhotoLabel = 'photoAdd' | 'photoMove' | 'photoSize' | 'photoTurn' | 'photoCrop' | 'photoFrame'

/**
 * Writes go through step, which gives the refused answer when the named planner is not open or
 * takes no edits. clearOrphans is the exception: it uses stepCleanup and has to ask
 * isOpenAndEditable itself.
 */
export function diaryActions(context: ActionContext) {
  const { kernel, newId } = context
  const step = guardedStep(context, diaryLabel)
  const timeOf = (now?: Date) => now ?? new Date(kernel.env.now())

  /** Writes fields of the page, which is made first when nothing was written on it before. */
  function writeOn(data: PlannerDraft, target: PageRequest, fields: ExtRecord, options: InsertWriteOptions): boolean {
    // The fields go to page.id rather than target.page, because a page made in this call has no id
    // in the target. A refused page ends the write with false before a field is touched.
    const page = ensurePlanPage(data, target, timeOf(options.now), options.id ?? newId(), options.timeZone)
    return page.ok && patchInsertPage(data, page.id, fields)
  }
  // Reads the stored state, not a draft. A target without a page gives undefined, just like a page
  // without the field, so callers can take both as nothing written.
  const fieldOf = (page: string | undefined, field: string): unknown =>
    page && findInsertPage(kernel.get().data, page)?.item[field]

  return {
    /** The modules of one diary page; null goes back to the planner's own choice. */
    setMods(
      book: string,
      target: PageRequest,
      mods: readonly string[] | null,
      options: InsertWriteOptions = {},
    ): boolean {
      // Leaves before a step is opened when there is no own choice to drop. It also means that
      // target.page is set when the null branch below uses it.
      if (mods === null && fieldOf(target.page, 'mods') === undefined) return false
      // The list is kept as one text, so ['a', 'b'] becomes 'a,b' and a module name must not
      // contain a comma.
      return step(book, 'modules', false, (data) =>
        mods === null
          ? patchInsertPage(data, target.page!, { mods: null })
          : writeOn(data, target, { mods: mods.join(',') }, options),
      )
    },
    /** The modules of every diary page of the planner; this page takes them too. */
    setBookMods(book: string, target: PageRequest, mods: readonly string[], options: InsertWriteOptions = {}): boolean {
      return step(book, 'modules', false, (data) => {
        const time = toIsoSeconds(timeOf(options.now))
        // Spreading the stored record first carries its other settings along; mods and t then take
        // their new values.
        extSet(data, 'diary', 'set', { ...extRecord(data, 'diary', 'set'), mods: mods.join(','), t: time })
        // The page's own list is dropped in the same step as the planner's is written, so one undo
        // brings both back.
        if (target.page) patchInsertPage(data, target.page, { mods: null })
        return true
      })
    },
    /** The D-day that the page shows. */
    pickDDay(book: string, target: PageRequest, dday: string, options: InsertWriteOptions = {}): boolean {
      return step(book, 'modules', false, (data) => writeOn(data, target, { dd: dday }, options))
    },
    setTwoPages(book: string, target: PageRequest, on: boolean, options: InsertWriteOptions = {}): boolean {
      const pages = fieldOf(target.page, 'pp')
      // Widening does nothing from 2 pages up, so a page with 3 is not cut to 2. Narrowing does
      // nothing when pp is absent, since one page is stored as no pp at all.
      if (on ? typeof pages === 'number' && pages >= 2 : pages === undefined) return false
      return step(book, on ? 'twoPages' : 'onePage', false, (data) =>
        on ? writeOn(data, target, { pp: 2 }, options) : patchInsertPage(data, target.page!, { pp: null }),
      )
    },
    /** One field of the weekly diary. */
    weekDiary(
      book: string,
      change: DiaryChange,
      { now, typing = false }: { now?: Date; typing?: boolean } = {},
    ): boolean {
      const seen = asSeen(kernel, (data) => weekDiaryValue(data, change))
      const write = (data: PlannerDraft) => {
        const entry = writeWeekDiary(data, change, toIsoSeconds(timeOf(now)), seen)
        // A null entry means there is nothing to write: the draft stays as it is and the step
        // answers false.
        if (entry) extSet(data, entry.ns, entry.id, entry.f)
        return entry !== null
      }
      return step(book, 'weekDiary', false, write, { typing })
    },

    addPhoto(
      book: string,
      target: PageRequest,
      picture: PhotoPicture,
      place: Omit<PhotoPlacement, 'pageId'>,
      options: InsertWriteOptions & { readonly pageId?: string } = {},
    ): PhotoResult {
      // Counted before the guard runs, so a photo that is refused counts too.
      usageCount('diary.photo_add')
      usageFirstUse('diary_photo')
      // Both ids are fixed outside the mutation; pageId is for a page that has to be made, and the
      // photo is placed on page.id.
      const { id = newId(), pageId = newId(), now, timeZone } = options
      const add = (data: PlannerDraft): PhotoResult => {
        const page = ensurePlanPage(data, target, timeOf(now), pageId, timeZone)
        if (!page.ok) return { ok: false, refused: 'page' }
        return addPhotoIn(data, id, picture, { ...place, pageId: page.id }, timeOf(now), timeZone)
      }
      // A planner that takes no edits gets the same answer as a refused page, so a caller cannot
      // tell the two apart. A refusal is an object too, hence accepts looks at its ok.
      return step<PhotoResult>(book, 'photoAdd', { ok: false, refused: 'page' }, add, { accepts: ({ ok }) => ok })
    },
    patchPhoto(
      book: string,
      ns: string,
      id: string,
      change: PhotoChange,
      label: PhotoLabel,
      { picture = null, run = null }: { readonly picture?: PhotoPicture | null; readonly run?: string | null } = {},
    ): boolean {
      const write = (data: PlannerDraft) => patchPhotoIn(data, ns, id, change, picture, timeOf())
      // The caller's run becomes the scope of the step, so changes of one gesture can carry the
      // same one; without a run the scope is null.
      return step(book, label, false, write, { scope: () => run })
    },
    removePhoto(book: string, ns: string, id: string): boolean {
      return step(book, 'photoDelete', false, (data) => removePhotoIn(data, ns, id))
    },
    orderPhoto(book: string, ns: string, id: string, where: 'front' | 'back'): boolean {
      return step(book, 'photoOrder', false, (data) => orderPhotoIn(data, ns, id, where))
    },
    /**
     * Removes pictures that no photo has shown for a day. Only for a planner that has all changes of other devices: a photo that is
     * still on its way may need the picture.
     */
    clearOrphans(book: string): number {
      // A planner that is not open answers 0, the same as one where nothing was removed.
      return isOpenAndEditable(kernel, book) ? context.stepCleanup((data) => clearOrphansIn(data, timeOf())) : 0
    },
  }
}
