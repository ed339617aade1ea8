// Runs the commands about covers. They serve closed planners too, so only the library has to be there.
import { closePicker } from '../../book/shelf/planner-picker.ts'
import { withActiveBook } from '../../book/shelf/planners.ts'
import type { Handlers } from '../../bridge/commands/command.ts'
import type { coverCommands } from '../../bridge/commands/cover.ts'
import { getBridge } from '../../bridge/current.ts'
import { coverDesignOf, oneOf } from '../../core/cover/design.ts'
import { checkIncomingPhoto } from '../../core/cover/incoming-photo.ts'
import { coverPhotoText } from '../../core/cover/photo-texts.ts'
import {
  clampCoverCrop,
  clearCoverPhotoIn,
  coverPhotoOf,
  readCoverCrop,
  setCoverCropIn,
  setCoverPhotoIn,
} from '../../core/cover/photo.ts'
import { COVER_TABS } from '../../core/cover/tables.ts'
import type { PlannerDraft } from '../../core/records/types.ts'
import { usageCount, usageError, usageFirstUse } from '../../core/usage/usage.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { lockedNow } from '../../store/shared/lock.ts'
import { blurTextField } from '../../ui/input/focus.ts'
import { closeGalleryList } from '../../ui/state/gallery.ts'
import { overlayStore } from '../../ui/state/overlay-requests.ts'

const refused = (why: 'failed' | 'tooBig' | 'notNow' | 'cannotDecorate') => ({
  ok: false,
  message: coverPhotoText(why),
})
/**
 * Loaded when looks, thumbs or faces are first asked for, so the other cover commands do without
 * it.
 */
const pictures = () => import('../../paper/cover/pictures/answers.ts')

/**
 * Wraps a handler so that the state of the library is looked at on each call, not when the table
 * of handlers is built. The refusal is a plain object even where the handler returns a promise, so
 * whoever calls has to await the answer.
 */
function whenReady<Given, Answer>(handle: (given: Given) => Answer) {
  return (given: Given) => {
    const { status, blocked } = plannerStore.getState()
    return status === 'ready' && blocked === null ? handle(given) : refused('notNow')
  }
}

/**
 * The handler in `catch` returns undefined, so a write that throws and an edit that yields nothing
 * truthy both end as the answer 'failed'. It doesn't reject for a failed write, so callers have to
 * look at `ok` before they go on.
 */
async function editCover(id: string, edit: (data: PlannerDraft) => unknown) {
  const edited = await plannerStore
    .editBook(id, edit)
    .catch((error: unknown) => console.error('[cover] not written', error))
  return edited ? { ok: true } : refused('failed')
}

export const coverHandlers: Handlers<typeof coverCommands> = {
  'cover.get': whenReady(async ({ id = '' }) => {
    const data = await plannerStore.peekBook(id, { needle: '"cover"' })
    // A planner without a photo is a good answer with two nulls; only a planner that gave no data
    // is refused.
    return data ? { ok: true, data: coverPhotoOf(data) ?? { photo: null, crop: null } } : refused('failed')
  }),
  'cover.setPhoto': whenReady(async ({ id = '', cover, ...given }) => {
    // Both are checked before anything is written. A bad photo ends the command, while a crop that
    // can't be read is passed on as undefined.
    const [photo, crop] = [checkIncomingPhoto(given.photo), readCoverCrop(given.crop)]
    if (!photo) {
      usageError('photo_import')
      return refused('tooBig')
    }
    usageCount('cover.photo_add')
    const answer = await editCover(id, (data) =>
      setCoverPhotoIn(data, photo, crop ? clampCoverCrop(crop, photo.w, photo.h) : undefined),
    )
    if (!answer.ok) return answer
    // The colour stands in the library and the photo in the planner, so it follows only after the
    // planner was written. The test is for undefined because 0 is a colour too. `void` keeps the
    // assigned number from becoming the callback's return value.
    if (cover !== undefined) plannerStore.updateBook(id, (entry) => void (entry.cover = cover))
    return { ok: true, value: photo.id }
  }),
  'cover.setCrop': whenReady(async ({ id = '', crop: given }) => {
    const crop = readCoverCrop(given)
    if (!crop) return refused('failed')
    return editCover(id, (data) => {
      // Read from the draft inside the edit, so the crop is fitted to the photo that the planner
      // has at that moment. Without a photo there is no size to fit to, and the crop goes on as
      // given.
      const photo = coverPhotoOf(data)?.photo
      setCoverCropIn(data, photo ? clampCoverCrop(crop, photo.w, photo.h) : crop)
    })
  }),
  'cover.setColor': whenReady(({ id = '' }) => editCover(id, clearCoverPhotoIn)),

  'cover.looks': whenReady(async ({ ids = [] }) => {
    const data = await (
      await pictures()
    ).answerForEach(ids, (book) => {
      const { art, title } = coverDesignOf(book)
      // A pattern is answered together with the place of the title. Without one, 'mid' gives null,
      // as there is nothing special to draw, and another place gives only `pos`.
      if (art.kind === 'pattern') return { pattern: art.pt, pos: title.pos }
      return title.pos === 'mid' ? null : { pos: title.pos }
    })
    return { ok: true, data }
  }),
  'cover.thumbs': whenReady(async ({ ids = [] }) => {
    const { answerForEach, coverPhotoThumb } = await pictures()
    const data = await answerForEach(ids, (book) => {
      const found = coverPhotoOf(book)
      // A book without a photo keeps its falsy result and no thumbnail is made for it.
      return found && coverPhotoThumb(found.photo, found.crop)
    })
    return { ok: true, data }
  }),
  'cover.faces': whenReady(async ({ ids = [], w = 160 }) => {
    const { answerForEach, coverFaceJpeg } = await pictures()
    // The painter gets the id and the width along with the data, since finished faces are kept
    // under both.
    return { ok: true, data: await answerForEach(ids, (book, id) => coverFaceJpeg(id, book, w)) }
  }),

  'cover.openEditor': whenReady(async ({ id, tab }) => {
    usageCount('cover.edit')
    usageFirstUse('cover')
    const { startCoverEditing } = await import('../../store/cover-editor/run.ts')
    // An empty id counts as none, too, and falls back to the active planner.
    const wanted = id || plannerStore.getState().library.activeID
    // Set only inside the callback. It stays false without a planner, under a lock, or if the
    // callback doesn't run, and each of these ends in the same refusal.
    let opened = false
    if (wanted && !lockedNow())
      await withActiveBook(wanted, () => {
        blurTextField()
        // A tab that is not in the table becomes undefined, so the editor gets no wish for one.
        opened = startCoverEditing(plannerStore.getState().dataOf ?? '', { tab: oneOf(COVER_TABS, tab) ?? undefined })
      })
    // Shelf, gallery and settings are closed only after this, so a refusal leaves them as they
    // were.
    if (!opened) return refused('cannotDecorate')
    closePicker({ back: true })
    closeGalleryList()
    // On a phone or a tablet the settings are a sheet of this window, which would lie over the editor.
    overlayStore.getState().closeSettings()
    getBridge().shell.focusMain()
    return { ok: true }
  }),
}
