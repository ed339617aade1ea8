// Pictures on their way onto the cover, from a dialog, a drop or the clipboard. Each is one step.
import type { Point } from '../../../core/base/rect.ts'
import { canAddCoverPhoto, coverImageBytes, photosWithoutImage, readCoverModel } from '../../../core/cover/model.ts'
import { coverLimits } from '../../../core/cover/tables.ts'
import { coverText } from '../../../core/cover/texts.ts'
import { addCoverLayer } from '../../../store/cover-editor/items.ts'
import { chooseCoverItem, endCoverEditing } from '../../../store/cover-editor/pending.ts'
import {
  coverEditor,
  coverEditorStore,
  type CoverRun,
  type CoverStep,
  openCoverContext,
  setCoverStatus,
} from '../../../store/cover-editor/state.ts'
import { applyCoverOp, redoCoverEdit, storedLayers, undoCoverEdit } from '../../../store/cover-editor/steps.ts'
import { deviceChoice } from '../../../store/device/device-choice.ts'
import { isImageFile, pickImageFiles } from '../../../ui/images/files.ts'
import { importImage } from '../../../ui/images/import.ts'
import { isTouchForm } from '../../../ui/state/device.ts'
import { syncsAlone } from '../photo-picker/syncs-alone.ts'

/** Without any, the empty slots of a layout are filled first. */
export interface AddTarget {
  readonly bg?: true
  readonly slot?: string
  readonly at?: Point | undefined
}

const refusals = { format: 'photoFormat', tooBig: 'photoTooBig', budget: 'budgetFull' } as const
const CASCADE = 40

/** One job after the other, so that each sees the room that the one before has left. */
let queue: Promise<unknown> = Promise.resolve()

/** A job belongs to its run and ends with it. */
function enqueue<Answer>(job: (run: CoverRun) => Promise<Answer>): Promise<Answer | null> {
  const run = coverEditor().open
  const count = (by: number) => coverEditorStore.setState(({ open, busy }) => (open === run ? { busy: busy + by } : {}))
  if (!run) return Promise.resolve(null)
  count(1)
  const done = queue.then(() => job(run)).finally(() => count(-1))
  queue = done.catch(() => {})
  return done
}

const bookOf = (run: CoverRun) => (coverEditor().open === run ? openCoverContext() : null)

export async function pickCoverFiles(target: AddTarget = {}): Promise<void> {
  const run = coverEditor().open
  const files = await pickImageFiles(isTouchForm(), !target.bg && !target.slot)
  if (coverEditor().open === run) await addCoverFiles(files, target)
}

/** Answers the step of the last picture, if that was stored. */
export function addCoverFiles(files: readonly File[], target: AddTarget = {}): Promise<CoverStep | null> {
  const images = files.filter(isImageFile).slice(0, target.bg ? 1 : undefined)
  if (files.length && !images.length) setCoverStatus(coverText('photoFormat'), true)
  return enqueue(async (run) => {
    let stored = false
    for (const [index, file] of images.entries()) {
      const place = placeOf(run, target, index)
      stored = place !== null && (await addCoverImage(run, file, place))
    }
    return stored ? coverEditor().undo.at(-1)! : null
  })
}

function placeOf(run: CoverRun, target: AddTarget, index: number): AddTarget | null {
  const book = bookOf(run)
  if (!book) return null
  if (index === 0 && (target.bg || target.slot)) return target
  const model = readCoverModel(book)
  if (!canAddCoverPhoto(model)) {
    setCoverStatus(coverText('photosFull'), true)
    return null
  }
  const [empty] = photosWithoutImage(model)
  const aimed = index === 0 && target.at
  if (empty && (model.photos.length >= coverLimits.photos || (model.lay.tpl && !aimed))) return { slot: empty.id }
  return { at: target.at && { x: target.at.x + CASCADE * index, y: target.at.y + CASCADE * index } }
}

async function imported(run: CoverRun, file: File, replaced: AddTarget) {
  const book = bookOf(run)
  if (!book) return null
  const image = await importImage(file, { kind: replaced.bg ? 'bg' : 'layer', used: coverImageBytes(book, replaced) })
  if (!bookOf(run)) return null
  if (!image.ok) setCoverStatus(coverText(refusals[image.reason]), true)
  return image.ok ? image : null
}

async function addCoverImage(run: CoverRun, file: File, target: AddTarget): Promise<boolean> {
  const image = await imported(run, file, target)
  if (!image) return false
  const { bg, slot, at } = target
  const label = coverText(bg ? 'undo.background' : 'undo.addPhoto')
  // A crop that is being made would otherwise be laid on the new picture.
  endCoverEditing()
  const stored = bg
    ? applyCoverOp(label, { setBg: { kind: 'image', image } }) === 'done'
    : slot
      ? applyCoverOp(label, { fillSlot: { id: slot, image } }) === 'done'
      : addCoverLayer(label, { addPhoto: { image, at } })
  if (stored && slot) chooseCoverItem({ kind: 'photo', id: slot })
  if (stored) void photoQuotaNote()
  return stored
}

/** Makes the background of a photo that `step` has just added. The photo goes only once the background is sure. */
export function turnIntoBackground(file: File, step: CoverStep): Promise<unknown> {
  return enqueue(async (run) => {
    const photo = storedLayers().find(({ id }) => step.items.some((item) => item.id === id))
    const image = await imported(run, file, { bg: true, slot: photo?.id })
    if (!image) return
    const undone = coverEditor().undo.at(-1) === step && undoCoverEdit()
    const result = applyCoverOp(coverText('undo.background'), { setBg: { kind: 'image', image } })
    if (undone && result === 'refused') redoCoverEdit()
  })
}

const quotaNoted = deviceChoice('qm.coverEditor.quotaNote', {
  read: (text) => text === '1',
  write: (on) => (on ? '1' : null),
})
let quotaAsked = false

async function photoQuotaNote(): Promise<void> {
  if (quotaAsked || quotaNoted.get()) return
  quotaAsked = true
  if (!(await syncsAlone()) || !coverEditor().open) return
  setCoverStatus(coverText('quotaNote'))
  quotaNoted.set(true)
}
