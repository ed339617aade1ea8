// The cover that is being edited, as the stage and the panels read it.
import { useMemo } from 'react'
import { type CoverDecoration, coverDecorations } from '../../../core/cover/design.ts'
import {
  type CoverBook,
  type CoverLayer,
  coverLayers,
  type CoverModel,
  readCoverModel,
} from '../../../core/cover/model.ts'
import { coverText } from '../../../core/cover/texts.ts'
import { plannerPeriodLabel } from '../../../core/texts/planner-period.ts'
import type { CoverRun } from '../../../store/cover-editor/state.ts'
import { usePlannerStore } from '../../../store/planner-store.ts'
import { coverYearsText } from '../../front/period-text.ts'

export interface CoverContext {
  readonly book: CoverBook
  readonly years: string
  readonly period: string
  readonly model: CoverModel
  readonly items: readonly CoverDecoration[]
  /** From the bottom to the top. */
  readonly layers: readonly CoverLayer[]
}

/** Null once the run's planner is no longer the open one. */
export function useCoverContext({ bookId }: CoverRun): CoverContext | null {
  const entry = usePlannerStore(({ dataOf, activeBook }) => (dataOf === bookId ? activeBook() : undefined))
  const ext = usePlannerStore(({ data }) => data.ext)
  return useMemo(() => {
    if (!entry) return null
    const book = { name: entry.name, cover: entry.cover, ext }
    const [model, items] = [readCoverModel(book), coverDecorations(book)]
    return {
      book,
      model,
      items,
      layers: coverLayers(model, items),
      years: coverYearsText(entry),
      period: plannerPeriodLabel(entry),
    }
  }, [entry, ext])
}

const kindLabels = { title: 'tabTitle', text: 'undo.text', pad: 'pad', deco: 'undo.sticker' } as const

export function selectionLabel(layer: CoverLayer, { photos }: CoverModel): string {
  if (layer.kind !== 'photo') return coverText(kindLabels[layer.kind])
  return coverText(layer.img ? 'a11y.photo' : 'a11y.emptySlot', {
    n: photos.findIndex(({ id }) => id === layer.id) + 1,
  })
}
