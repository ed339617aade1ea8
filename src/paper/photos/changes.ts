// What can be done to a photo that lies on its page. Each is one step.
import {
  insertPhotoBytes,
  insertPhotoImage,
  type PhotoChange,
  type PhotoPicture,
  type PlacedPhoto,
  readInsertPhoto,
} from '../../core/inserts/photos.ts'
import { dayOfInsertAnchor } from '../../core/inserts/shown.ts'
import { clampPhotoToZone, coversAny, refitBox } from '../../core/photos/placing.ts'
import type { PhotoBox } from '../../core/photos/record.ts'
import { photoRoom } from '../../core/photos/room.ts'
import { photoText, whyNoPhoto } from '../../core/photos/texts.ts'
import { sameJson } from '../../core/base/same.ts'
import type { PhotoLabel } from '../../store/actions/diary.ts'
import { pickImageFiles } from '../../ui/images/files.ts'
import { showInfo } from '../../ui/overlays/toast.ts'
import { isTouchForm } from '../../ui/state/device.ts'
import type { ShownInsert } from '../inserts/shown-insert.ts'
import { importAndEdit, picturesAmong } from './adding.ts'
import { photoErrand, type PhotoJob, type PhotoLook, requestPhotoJob } from './job.ts'
import { shownPicture } from './picture.ts'
import { writeWithRoom } from './room-check.ts'

/**
 * `photo` is the photo as it was read when this was made. Work that waits for the editor has to
 * read it again by `ns` and `id`, as `refitPhoto` does.
 */
export interface PhotoOnPage {
  readonly page: ShownInsert
  readonly photo: PlacedPhoto
}

/**
 * Worked out from the planner's state at the moment of the call, so it should not be kept across
 * an await.
 */
export const roomOf = ({ planner, pageId, part }: ShownInsert) => photoRoom(planner.getState().data, pageId, part)

/** False when it is refused: the photo then stays where it was. Steps of one `run` are taken back together. */
export function movePhoto(on: PhotoOnPage, wanted: PhotoBox, label: PhotoLabel, run: string | null = null): boolean {
  const { zone, textBoxes } = roomOf(on.page)
  // Clamping comes before the test for text, because the clamped box is the one that gets stored:
  // a wish outside the zone may be pushed back onto words.
  const box = clampPhotoToZone(wanted, zone)
  if (!coversAny(box, textBoxes)) return patch(on, box, label, { run })
  showInfo(photoText('photo.overText'))
  return false
}

/** Gives it another crop, frame, tone, caption or picture, and the height that goes with them. */
export function refitPhoto(on: PhotoOnPage, look: Partial<PhotoLook>, label: PhotoLabel, picture?: PhotoPicture): void {
  const { data } = on.page.planner.getState()
  // The editor may have been open for long.
  const now = readInsertPhoto(data, on.photo.ns, on.photo.id)?.read
  // The photo may have been removed while the editor was open; then nothing is written.
  if (!now) return
  // A field missing from `look` counts as unchanged. A new caption or tone alone therefore keeps
  // the box, and only another frame or crop has it refitted.
  const keepsShape = (look.fr ?? now.fr) === now.fr && sameJson(look.cr ?? now.cr, now.cr)
  // The shape comes from the new crop, else the stored one, else the whole image, and is square if
  // none is found. A crop of 800 by 600 gives an aspect of 4/3.
  const { w, h } = look.cr ?? now.cr ?? insertPhotoImage(data, now.img) ?? { w: 1, h: 1 }
  const box = clampPhotoToZone(keepsShape ? now : refitBox(now, look.fr ?? now.fr, w / h), roomOf(on.page).zone)
  patch(on, { ...box, ...look }, label, { picture: picture ?? null })
}

/**
 * Both moving and refitting write through here. The full box is part of `change`, since
 * `writeWithRoom` needs it, and the photo's own id goes along where a newly added photo has null.
 */
function patch(
  { page, photo }: PhotoOnPage,
  change: PhotoBox & PhotoChange,
  label: PhotoLabel,
  more: { readonly picture?: PhotoPicture | null; readonly run?: string | null },
): boolean {
  return writeWithRoom(page, change, photo.id, () =>
    page.planner.diary.patchPhoto(page.bookId, photo.ns, photo.id, change, label, more),
  )
}

export async function recropPhoto(on: PhotoOnPage): Promise<void> {
  // Takes only the crop from the editor's look, so frame, tone and caption stay as they are on the
  // page.
  const keep = ({ cr }: PhotoLook) => void refitPhoto(on, { cr }, 'photoCrop')
  const look = await editAgain(on, { cropOnly: true, keep })
  if (look) keep(look)
}

export async function editPhotoCaption(on: PhotoOnPage): Promise<void> {
  // The editor starts at the frame, but its whole look is written: a crop changed on the way is
  // kept too, and refits the box.
  const keep = (look: PhotoLook) => void refitPhoto(on, look, 'photoFrame')
  const look = await editAgain(on, { startAt: 'frame', keep })
  if (look) keep(look)
}

async function editAgain(
  on: PhotoOnPage,
  how: Pick<PhotoJob, 'cropOnly' | 'startAt' | 'keep'>,
): Promise<PhotoLook | null> {
  const { data } = on.page.planner.getState()
  const { img, cr } = on.photo.read
  const picture = insertPhotoImage(data, img)
  // Only a picture known not to decode is refused. One whose state is still unknown opens in the
  // editor.
  if (picture && shownPicture(picture).decodes !== false)
    return requestPhotoJob({
      mode: 'recrop',
      picture,
      cr,
      ...startOf(on),
      used: insertPhotoBytes(data),
      ...how,
    }).answer
  showInfo(whyNoPhoto())
  return null
}

export async function replacePhoto(on: PhotoOnPage): Promise<void> {
  // Taken before the file picker opens, so that an abort while the user is choosing is noticed
  // afterwards.
  const errand = photoErrand()
  const [file] = picturesAmong(await pickImageFiles(isTouchForm(), false))
  if (!file || errand.aborted) return
  const used = insertPhotoBytes(on.page.planner.getState().data, on.photo.read.img)
  const keep = (look: PhotoLook, picture: PhotoPicture) => void refitPhoto(on, look, 'photoAdd', picture)
  // The new picture starts with the old one's frame, tone and caption, but without its crop, which
  // `importAndEdit` sets to null. It is written to the same photo id, so it takes the old one's
  // place.
  const made = await importAndEdit(file, { ...startOf(on), used }, keep)
  if (made) keep(made.look, made.picture)
}

/**
 * The stored record calls the tone `tone`, the editor's look calls it `ft`; this is where one
 * becomes the other.
 */
function startOf({ page, photo: { id, read } }: PhotoOnPage) {
  return { id, fr: read.fr, ft: read.tone, cap: read.cap, day: dayOfInsertAnchor(page.entry.at) }
}

export function deletePhoto({ page, photo }: PhotoOnPage): void {
  page.planner.diary.removePhoto(page.bookId, photo.ns, photo.id)
}
