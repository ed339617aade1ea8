// The state of the planner editor, for both of its forms.
import { useState } from 'react'
import type { BookEntry } from '../../../core/records/types.ts'
import {
  judgePlannerForm,
  type PlannerForm,
  plannerFormOf,
  type PlannerValues,
} from '../../../core/shelf/planner-form.ts'
import { translate } from '../../../core/texts/translate.ts'
import { useMirror } from '../../../store/shared/mirror.ts'
import type { CommandResult } from '../../../ui/commands.ts'

export type PlannerEditing = ReturnType<typeof usePlannerEditing>

export interface PlannerEditorProps {
  readonly book: BookEntry
  /** A refusal keeps the editor open, with all that was entered. */
  readonly onSave: (values: PlannerValues) => Promise<CommandResult>
  readonly onClose: () => void
}

export function usePlannerEditing({ book, onSave, onClose }: PlannerEditorProps) {
  const [form, setForm] = useState(() => plannerFormOf(book))
  const [saving, setSaving] = useState(false)
  const [refusal, setRefusal] = useState('')
  const others = useMirror((mirror) => mirror.books).filter(({ id }) => id !== book.id)
  const judged = judgePlannerForm(form, others)
  const canSave = judged.canSave && !saving

  async function save() {
    setSaving(true)
    setRefusal('')
    const { ok, message } = await onSave(judged.values)
    if (ok) return onClose()
    setRefusal(message ?? translate('이름과 시작일을 확인해 주세요.'))
    setSaving(false)
  }

  return {
    ...judged,
    form,
    canSave,
    refusal,
    /** Only of the open planner are the written days and the date style at hand. */
    isOpen: useMirror((mirror) => mirror.activeId === book.id),
    change: (patch: Partial<PlannerForm>) => setForm((before) => ({ ...before, ...patch })),
    save: () => void (canSave && save()),
  }
}
