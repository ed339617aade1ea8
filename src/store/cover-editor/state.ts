// The cover editor's run, from opening to closing: what is selected, written and dragged, and its own steps to take back.
import { useStore } from 'zustand'
import { createStore } from 'zustand/vanilla'
import type { CoverChanges } from '../../core/cover/changes.ts'
import type { LayerCrop } from '../../core/cover/layer-crop.ts'
import type { CoverBook, CoverLayer } from '../../core/cover/model.ts'
import type { CoverTab } from '../../core/cover/tables.ts'
import { isEditable } from '../kernel.ts'
import type { PlannerStore } from '../planner-store.ts'

/** One object for each run, so that late work can tell whether its run is still the one. */
export interface CoverRun {
  readonly bookId: string
  /** The window's own, or that of whoever embeds the editor. */
  readonly store: PlannerStore
  readonly embedded: boolean
  /** All that the run has changed. */
  ledger: CoverChanges
  /** Pictures that it took off the cover; undo may want them back until it ends. */
  readonly removedImages: Set<string>
}

export type CoverSelection = Pick<CoverLayer, 'kind' | 'id'>

export interface CoverStep extends CoverChanges {
  readonly label: string
  /** Steps in a row with the same key are one. */
  readonly merge?: object | string | undefined
}

/** What a gesture shows before it is written. */
export interface CoverView {
  readonly layer?: CoverLayer
  readonly bgCrop?: LayerCrop
}

export interface CoverWriting {
  /** As it was when writing began. A new text box is not stored yet. */
  readonly layer: Exclude<CoverLayer, { kind: 'photo' }>
  readonly text: string
}

export interface CoverEditorState {
  readonly open: CoverRun | null
  readonly sel: CoverSelection | null
  /** What a drag on the stage does: move layers, or the picture of a photo or of the background. */
  readonly mode: 'select' | 'crop' | 'bg'
  readonly tab: CoverTab
  readonly view: CoverView
  readonly writing: CoverWriting | null
  readonly undo: readonly CoverStep[]
  readonly redo: readonly CoverStep[]
  /** Pictures that are being brought in. */
  readonly busy: number
  readonly line: { readonly text: string; readonly error: boolean } | null
  /** A run that has just ended and can still be taken back. */
  readonly closed: CoverRun | null
}

export const coverEditorStore = createStore<CoverEditorState>(() => ({
  open: null,
  sel: null,
  mode: 'select',
  tab: 'photo',
  view: {},
  writing: null,
  undo: [],
  redo: [],
  busy: 0,
  line: null,
  closed: null,
}))

export const useCoverEditor = <Part>(select: (state: CoverEditorState) => Part): Part =>
  useStore(coverEditorStore, select)

export const coverEditor = coverEditorStore.getState
const set = coverEditorStore.setState

/** Null while the run's planner takes no edits. */
export function openCoverContext(run = coverEditor().open): CoverBook | null {
  const planner = run?.store.getState()
  const entry = planner && isEditable(planner) && planner.dataOf === run?.bookId ? planner.activeBook() : null
  return planner && entry ? { name: entry.name, cover: entry.cover, ext: planner.data.ext } : null
}

export function selectCoverItem(layer: CoverSelection | null): void {
  set({ sel: layer && { kind: layer.kind, id: layer.id }, mode: 'select', view: {} })
}

export const setCoverView = (view: CoverView): void => set({ view })
export const setCoverTab = (tab: CoverTab): void => set({ tab })
export const setCoverStatus = (text: string, error = false): void => set({ line: { text, error } })
export const dismissCoverClosed = (): void => set({ closed: null })

/** For a page or a list that it would hide. Its code has come with it; the one in the wizard stays. */
export async function leaveCoverEditor(): Promise<void> {
  if (coverEditor().open?.embedded === false) (await import('./run.ts')).closeCoverEditor()
}
