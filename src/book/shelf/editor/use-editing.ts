// The state of the planner editor, for both of its forms.
import { useState } from 'react'
import type { BookEntry } from '../../../core/records/types.ts'
import {
  judgePlannerForm,
  type PlannerForm,
  plannerFormOf,
  type PlannerValues,
} from '../../../core/shelf/planner-form.ts'
import { useMirror } from '../../../store/shared/mirror.ts'

export type PlannerEditing = ReturnType<typeof usePlannerEditing>

export function usePlannerEditing(book: BookEntry, onSave: (values: PlannerValues) => void) {
  const [form, setForm] = useState(() => plannerFormOf(book))
  const [saving, setSaving] = useState(false)
  const others = useMirror((mirror) => mirror.books).filter(({ id }) => id !== book.id)
  const judged = judgePlannerForm(form, others)
  const canSave = judged.canSave && !saving
  return {
    ...judged,
    form,
    canSave,
    /** Only of the open planner are the written days and the date style at hand. */
    isOpen: useMirror((mirror) => mirror.activeId === book.id),
    change: (patch: Partial<PlannerForm>) => setForm((before) => ({ ...before, ...patch })),
    save: () => {
      if (!canSave) return
      setSaving(true)
      onSave(judged.values)
    },
  }
}
