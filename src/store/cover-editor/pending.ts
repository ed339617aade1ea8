// What is under way in the cover editor and not stored yet: a text written in place, a crop, a value in a field of a panel.
import { createStore } from 'zustand/vanilla'
import { randomUuid } from '../../core/base/ids.ts'
import type { Point } from '../../core/base/rect.ts'
import { newTextBox } from '../../core/cover/edit.ts'
import { newTextPlace } from '../../core/cover/free-place.ts'
import { type LayerCrop, WHOLE_CROP } from '../../core/cover/layer-crop.ts'
import type { TextLayer, TextStyle } from '../../core/cover/layer-records.ts'
import { coverDecorations } from '../../core/cover/design.ts'
import { backgroundImageId, readCoverModel, topOfCover } from '../../core/cover/model.ts'
import { COVER_INK, coverLimits } from '../../core/cover/tables.ts'
import { coverText } from '../../core/cover/texts.ts'
import { patchPadRecord } from '../../core/pads/records.ts'
import {
  coverEditor,
  coverEditorStore,
  type CoverSelection,
  type CoverWriting,
  openCoverContext,
  selectCoverItem,
  setCoverStatus,
  setCoverView,
} from './state.ts'
import { applyCoverOp, editCoverExt, inCoverRun, renameFromCover, storedLayer } from './steps.ts'

/** The style of the next text box, for as long as the window lives. */
export const coverTextDefaults = createStore<TextStyle>(() => ({
  font: 'cute',
  fs: 80,
  col: COVER_INK,
  al: 'c',
  vt: false,
  card: 'none',
}))

const fields = new Set<() => void>()

/** For the fields of the panels: as a planner's `holdDraft` and `inRun`, but the steps are the editor's. */
export const pendingFields = {
  holdDraft(store: () => void): () => void {
    fields.add(store)
    return () => void fields.delete(store)
  },
  inRun: inCoverRun,
}

/** Joins what one writing or cropping stores, early and at its end, into one step. */
let sitting = {}

/** Stores all of it and lets the person go on: the planner is about to be saved, locked or left. */
export function storePendingEdits(): void {
  for (const store of fields) store()
  const { writing } = coverEditor()
  if (writing?.text.trim()) storeWriting(writing)
  storeCrop()
}

export function endCoverEditing(): void {
  for (const store of fields) store()
  commitCoverWriting()
  storeCrop()
  coverEditorStore.setState({ mode: 'select', view: {} })
  sitting = {}
}

/** The way for a person to choose another layer, or none. */
export function chooseCoverItem(layer: CoverSelection | null): void {
  endCoverEditing()
  selectCoverItem(layer)
}

// Writing in place

export function beginCoverWriting(target: CoverSelection): void {
  endCoverEditing()
  const layer = storedLayer(target)
  if (!layer || layer.kind === 'photo' || layer.kind === 'deco') return
  coverEditorStore.setState({
    writing: { layer, text: layer.kind === 'title' ? openCoverContext()!.name : layer.text },
  })
}

/** The box is made once something is written in it. */
export function beginNewCoverText(at?: Point): void {
  endCoverEditing()
  const book = openCoverContext()
  if (!book) return
  const model = readCoverModel(book)
  // Said before anything is written that could not be kept.
  if (model.texts.length >= coverLimits.texts) return setCoverStatus(coverText('textsFull'), true)
  const box = newTextBox(at ?? newTextPlace(model, coverTextDefaults.getState()))
  const layer: TextLayer = {
    ...coverTextDefaults.getState(),
    kind: 'text',
    id: randomUuid(),
    // It is written where it will lie: above pads and stickers.
    z: topOfCover(model, coverDecorations(book)) + 1,
    t: '',
    text: '',
    box,
  }
  coverEditorStore.setState({ sel: null, writing: { layer, text: '' } })
}

/** For the next text boxes, and for a new one that is being written. */
export function shapeNewCoverText(shape: Partial<TextStyle>): void {
  coverTextDefaults.setState(shape)
  const { writing, sel } = coverEditor()
  if (writing?.layer.kind !== 'text' || sel) return
  const { layer } = writing
  coverEditorStore.setState({ writing: { ...writing, layer: { ...layer, ...shape } } })
  // A pause in the typing may have stored it.
  if (storedLayer(layer))
    applyCoverOp(coverText('undo.text'), { editText: { id: layer.id, ...shape } }, { merge: sitting })
}

export function setCoverWritingText(text: string): void {
  const { writing } = coverEditor()
  if (writing) coverEditorStore.setState({ writing: { ...writing, text } })
}

/** Words that cannot be stored stay in their box. */
export function commitCoverWriting(): void {
  const { writing } = coverEditor()
  if (!writing || !storeWriting(writing)) return
  const sel = storedLayer(writing.layer) && { kind: writing.layer.kind, id: writing.layer.id }
  coverEditorStore.setState({ writing: null, sel })
  sitting = {}
}

function storeWriting({ layer, text }: CoverWriting): boolean {
  if (layer.kind === 'title') return renameFromCover(text, sitting)
  if (layer.kind !== 'text')
    return editCoverExt(
      coverText('undo.sticker'),
      (data) => patchPadRecord(data, layer.ns, layer.id, { text }),
      sitting,
    )
  const { id, box, font, fs, col, al, vt, card } = layer
  // Also a box that another device has removed meanwhile comes anew.
  const operation = storedLayer(layer)
    ? { editText: { id, text } }
    : { addText: { text, at: box, font, fs, col, al, vt, card } }
  const result = applyCoverOp(coverText('undo.text'), operation, { merge: sitting, newId: () => id })
  return result === 'done' || result === 'same' || result === 'empty'
}

// Placing a picture in its frame

export function startPhotoCrop(id: string): void {
  endCoverEditing()
  const layer = storedLayer({ id })
  if (layer?.kind === 'photo' && layer.img && !layer.missing)
    coverEditorStore.setState({ sel: { kind: 'photo', id }, mode: 'crop', view: { layer } })
}

export function startBackgroundPlacing(): void {
  endCoverEditing()
  const book = openCoverContext()
  const background = book && readCoverModel(book).background
  if (!background || backgroundImageId(background) === null) return
  const bgCrop = background.kind === 'image' ? background.crop : WHOLE_CROP
  coverEditorStore.setState({ sel: null, mode: 'bg', view: { bgCrop } })
}

/** The crop that is being made, of a photo or of the background. */
export function shownCrop({ mode, view } = coverEditor()): LayerCrop | null {
  return (mode === 'crop' && view.layer?.kind === 'photo' ? view.layer.crop : view.bgCrop) ?? null
}

export function showCrop(crop: LayerCrop): void {
  const { mode, view } = coverEditor()
  if (mode === 'bg') setCoverView({ bgCrop: crop })
  else if (mode === 'crop' && view.layer?.kind === 'photo') setCoverView({ layer: { ...view.layer, crop } })
}

function storeCrop(): void {
  const { mode, sel } = coverEditor()
  const crop = shownCrop()
  if (crop && mode === 'bg') applyCoverOp(coverText('undo.background'), { bgCrop: crop }, { merge: sitting })
  else if (crop && sel) applyCoverOp(coverText('undo.crop'), { crop: { id: sel.id, crop } }, { merge: sitting })
}
