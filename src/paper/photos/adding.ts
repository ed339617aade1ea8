// From files to photos on a diary page, one after the other: import, editor, place.
import { diaryMeasure } from '../../core/diary/flow.ts'
import { insertPhotoBytes, type PhotoPicture, photosOnInsertPage } from '../../core/inserts/photos.ts'
import { currentHandFontId } from '../../core/lettering/current-font.ts'
import { defaultPhotoCrop } from '../../core/photos/crop.ts'
import { placeForPhoto } from '../../core/photos/placing.ts'
import { PHOTO_LIMITS, type PhotoBox, type PhotoFrame } from '../../core/photos/record.ts'
import { photoRoom } from '../../core/photos/room.ts'
import { photoErrorText, photoText } from '../../core/photos/texts.ts'
import { deviceChoice } from '../../store/device/device-choice.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { isImageFile, pickImageFiles } from '../../ui/images/files.ts'
import { importImage } from '../../ui/images/import.ts'
import { showInfo } from '../../ui/overlays/toast.ts'
import { isTouchForm } from '../../ui/state/device.ts'
import { endEdit } from '../../ui/state/editing.ts'
import type { Keep } from '../../ui/state/hand-over.ts'
import type { PhotoTarget } from '../../ui/state/photo-targets.ts'
import { photoErrand, type PhotoJob, type PhotoLook, requestPhotoJob } from './job.ts'
import { lastPhotoFrame } from './last-frame.ts'
import { writeWithRoom } from './room-check.ts'

const placesLeft = ({ pageKey, part }: PhotoTarget) =>
  PHOTO_LIMITS.perPage - photosOnInsertPage(plannerStore.getState().data, pageKey, part).length

/** `goBack` leads to what was written before, if no window has come. */
export async function pickPhotos(target: PhotoTarget, goBack: () => void): Promise<void> {
  const [errand, left] = [photoErrand(), placesLeft(target)]
  const refusal = left <= 0 ? 'photo.full' : hasRoom(target) ? null : 'photo.noRoom'
  if (refusal) {
    goBack()
    return showInfo(photoText(refusal))
  }
  const files = await pickImageFiles(isTouchForm(), left > 1)
  if (!errand.aborted) await addPhotosToPage(files, target)
}

export async function pastePhotos(target: PhotoTarget): Promise<void> {
  const errand = photoErrand()
  const files = await clipboardPictures().catch(() => [])
  if (errand.aborted) return
  if (files.length) await addPhotosToPage(files, target)
  else showInfo(photoText('photo.badFormat'))
}

async function clipboardPictures(): Promise<File[]> {
  const files: File[] = []
  for (const item of await navigator.clipboard.read()) {
    const type = item.types.find((each) => each.startsWith('image/'))
    if (type) files.push(new File([await item.getType(type)], `paste.${type.slice('image/'.length)}`, { type }))
  }
  return files
}

/** Says so when files were given and none is a picture. */
export function picturesAmong(files: readonly File[]): File[] {
  const pictures = files.filter(isImageFile)
  if (files.length && !pictures.length) showInfo(photoText('photo.badFormat'))
  return pictures
}

let queue: Promise<unknown> = Promise.resolve()

/**
 * Waits for the batches before it. It stops at the first photo that is cancelled or refused. Whoever goes to another page meanwhile has given up
 * none: the others are stuck on as they are.
 */
export function addPhotosToPage(files: readonly File[], target: PhotoTarget): Promise<void> {
  const [errand, pictures] = [photoErrand(), picturesAmong(files)]
  const { dataOf } = plannerStore.getState()
  const place = (look: PhotoLook, picture: PhotoPicture) =>
    plannerStore.getState().dataOf === dataOf && placePhoto(target, picture, look)
  let isLeft = false
  const keep = (look: PhotoLook, picture: PhotoPicture) => {
    isLeft = place(look, picture)
    return () => void (isLeft = false)
  }
  const batch = queue.then(async () => {
    if (errand.aborted) return
    const taken = pictures.slice(0, Math.max(0, placesLeft(target)))
    if (taken.length < pictures.length) showInfo(photoText('photo.full'))
    for (const [index, file] of taken.entries()) {
      // Nobody crops and frames a photo for which there is no place.
      if (!hasRoom(target)) return showInfo(photoText('photo.noRoom'))
      const used = insertPhotoBytes(plannerStore.getState().data)
      const start = { fr: lastPhotoFrame.get(), ft: null, cap: '', day: target.day, used }
      const made = isLeft
        ? await importAsItIs(file, start)
        : await importAndEdit(file, { ...start, index: { n: index + 1, of: taken.length } }, keep)
      if (errand.aborted || !(made ? place(made.look, made.picture) : isLeft)) return
    }
  })
  queue = batch.catch(() => {})
  return batch
}

async function importAsItIs(file: File, { used, fr, ft, cap }: Pick<PhotoJob, 'used' | 'fr' | 'ft' | 'cap'>) {
  const picture = await importImage(file, { kind: 'diary', used })
  if (picture.ok) return { picture, look: { fr, ft, cap, cr: defaultPhotoCrop(picture.w, picture.h) } }
  showInfo(photoErrorText(picture.reason, file))
  return null
}

/** The editor opens at once, and gets its picture when that is ready. Null when it is cancelled, or the file is refused. */
export async function importAndEdit(
  file: File,
  start: Omit<PhotoJob, 'mode' | 'picture' | 'cr' | 'keep'>,
  keep: (look: PhotoLook, picture: PhotoPicture) => ReturnType<Keep>,
) {
  endEdit()
  const job = requestPhotoJob({ ...start, mode: 'new', picture: null, cr: null })
  const picture = await Promise.race([
    importImage(file, { kind: 'diary', used: start.used }),
    job.answer.then(() => null),
  ])
  if (!picture?.ok) {
    job.cancel()
    if (picture) showInfo(photoErrorText(picture.reason, file))
    return null
  }
  job.setPicture(picture, (look) => keep(look, picture))
  const look = await job.answer
  return look && { picture, look }
}

function boxFor(target: PhotoTarget, frame: PhotoFrame, aspect: number): PhotoBox {
  const { data } = plannerStore.getState()
  const there = photosOnInsertPage(data, target.pageKey, target.part).map(({ read }) => read)
  return placeForPhoto(frame, aspect, { ...photoRoom(data, target.where().pageId, target.part), there }, target.at)
}

/** The widest photo takes the fewest rows, the highest the least of each. */
const SMALLEST_ASPECTS = [16 / 9, 9 / 16]

/** Whether some photo would leave the words of the page where they are, or the page may go on on a second one. */
function hasRoom(target: PhotoTarget): boolean {
  const room = photoRoom(plannerStore.getState().data, target.where().pageId, target.part)
  const measure = diaryMeasure(currentHandFontId())
  const crowds = (aspect: number) => room.crowdsText(boxFor(target, lastPhotoFrame.get(), aspect), null, measure)
  return !room.twoPages || !SMALLEST_ASPECTS.every(crowds)
}

const REFUSALS = { full: 'photo.full', budget: 'photo.budgetFull', page: 'photo.noRoom' } as const

export function placePhoto(target: PhotoTarget, picture: PhotoPicture, look: PhotoLook): boolean {
  const { dataOf } = plannerStore.getState()
  const { part } = target
  const { ref, pageId } = target.where()
  const box = boxFor(target, look.fr, look.cr.w / look.cr.h)
  return writeWithRoom({ planner: plannerStore, pageId, part }, box, null, () => {
    const added = plannerStore.diary.addPhoto(dataOf ?? '', ref, picture, { ...box, ...look, part }, { pageId })
    if (added.ok) photoQuotaNoteOnce()
    else showInfo(photoText(REFUSALS[added.refused]))
    return added.ok
  })
}

const quotaTold = deviceChoice('quillmoor:diaryPhotoQuota', {
  read: (stored) => stored === '1',
  write: (told) => (told ? '1' : null),
})

function photoQuotaNoteOnce(): void {
  if (!quotaTold.get()) showInfo(photoText('photo.quotaNote'))
  quotaTold.set(true)
}
