// Edits of a cover and their undo. They are linked changes of the planner, so that its own undo never touches the cover.
import { randomUuid } from '../../core/base/ids.ts'
import { produce } from '../../core/base/produce.ts'
import { cutCharacters } from '../../core/base/text.ts'
import { toIsoSeconds } from '../../core/calendar/local-dates.ts'
import {
  applicableChanges,
  applyExtChanges,
  type CoverChanges,
  diffCover,
  hasChanges,
  joinChanges,
  reversed,
} from '../../core/cover/changes.ts'
import { coverDecorations } from '../../core/cover/design.ts'
import { applyCoverEdit, type CoverEditResult, type CoverOperation } from '../../core/cover/edit.ts'
import {
  type CoverBook,
  type CoverLayer,
  coverLayers,
  layerImagesOfModel,
  readCoverModel,
} from '../../core/cover/model.ts'
import { coverPhotoText } from '../../core/cover/photo-texts.ts'
import { coverLimits } from '../../core/cover/tables.ts'
import { coverText } from '../../core/cover/texts.ts'
import type { PlannerDraft } from '../../core/records/types.ts'
import {
  coverEditor,
  coverEditorStore,
  type CoverRun,
  type CoverSelection,
  openCoverContext,
  setCoverStatus,
} from './state.ts'

const MOST_STEPS = 200

/** The layer as it is stored now; null when it is gone or the planner takes no edits. */
export function storedLayer(selection: Pick<CoverSelection, 'id'> | null): CoverLayer | null {
  const book = openCoverContext()
  if (!book || !selection) return null
  const model = readCoverModel(book)
  return (
    [model.title, ...model.photos, ...model.texts, ...coverDecorations(book)].find(({ id }) => id === selection.id) ??
    null
  )
}

export function storedLayers(): CoverLayer[] {
  const book = openCoverContext()
  return book ? coverLayers(readCoverModel(book), coverDecorations(book)) : []
}

/** "refused": the planner takes no edit now. A new layer's id comes from `newId`. */
export function applyCoverOp(
  label: string,
  operation: CoverOperation,
  { merge, newId = randomUuid }: { merge?: object | undefined; newId?: () => string } = {},
): CoverEditResult | 'refused' {
  const before = openCoverContext()
  if (!before) return 'refused'
  const { book, result } = applyCoverEdit(before, operation, { newId, now: toIsoSeconds(new Date()) })
  if (result === 'photos' || result === 'texts' || result === 'items') setCoverStatus(coverText(`${result}Full`), true)
  return result !== 'done' || recordStep(label, before, book, merge) ? result : 'refused'
}

/** For the pads and stickers on the cover. Answers whether the planner now is as the edit wants it. */
export function editCoverExt(label: string, edit: (data: PlannerDraft) => unknown, merge?: object): boolean {
  const before = openCoverContext()
  return (
    before !== null &&
    recordStep(
      label,
      before,
      produce(before, (draft) => edit(draft as unknown as PlannerDraft)),
      merge,
    )
  )
}

/** An empty name leaves the old one. False when the planner takes no edit now. */
export function renameFromCover(text: string, merge?: object): boolean {
  const before = openCoverContext()
  const name = cutCharacters(text.replace(/[\r\n\t]+/g, ' ').trim(), coverLimits.name)
  return before !== null && recordStep(coverText('undo.title'), before, { ...before, name: name || before.name }, merge)
}

let run: string | undefined

/** What is written in one run is one step, as with `inRun` of a planner. */
export function inCoverRun(name: string, write: () => void): void {
  run = name
  try {
    write()
  } finally {
    run = undefined
  }
}

function recordStep(
  label: string,
  before: CoverBook,
  after: CoverBook,
  merge: object | string | undefined = run,
): boolean {
  const { open, undo } = coverEditor()
  const changes = diffCover(before, after)
  if (!hasChanges(changes)) return true
  if (!open || !commitCoverChanges(open, changes)) return false
  const last = undo.at(-1)
  const steps =
    merge && last?.merge === merge
      ? [...undo.slice(0, -1), { ...last, ...joinChanges(last, changes) }]
      : [...undo, { ...changes, label, merge }]
  coverEditorStore.setState({ undo: steps.filter(hasChanges).slice(-MOST_STEPS), redo: [] })
  return true
}

/** Says so when the planner refuses. */
export function commitCoverChanges(run: CoverRun, changes: CoverChanges): boolean {
  const before = openCoverContext(run)
  const { items, cover, name } = changes
  if (!before || !run.store.applyLinked((data) => applyExtChanges(data, items))) {
    setCoverStatus(coverPhotoText('notNow'), true)
    return false
  }
  if (cover || name)
    run.store.updateBook(run.bookId, (entry) => {
      if (cover) entry.cover = cover.after
      if (name) entry.name = name.after
    })
  run.ledger = joinChanges(run.ledger, changes)
  const shown = layerImagesOfModel(readCoverModel(openCoverContext(run) ?? before))
  for (const img of layerImagesOfModel(readCoverModel(before))) if (!shown.includes(img)) run.removedImages.add(img)
  return true
}

export const undoCoverEdit = (): boolean => moveStep('undo', 'redo', reversed)
export const redoCoverEdit = (): boolean => moveStep('redo', 'undo', (step) => step)

/** The step moves on also when others have changed all that it touched. */
function moveStep(from: 'undo' | 'redo', to: 'undo' | 'redo', way: (step: CoverChanges) => CoverChanges): boolean {
  const state = coverEditor()
  const [step, book] = [state[from].at(-1), openCoverContext()]
  if (!step || !book || !commitCoverChanges(state.open!, applicableChanges(book, way(step)))) return false
  coverEditorStore.setState({
    [from]: state[from].slice(0, -1),
    [to]: [...state[to], { ...step, merge: undefined }],
    view: {},
    mode: 'select',
    sel: storedLayer(state.sel) && state.sel,
  })
  return true
}
