// The state of the planner editor, for both of its forms.
import { useRef, useState } from 'react'
import type { BookEntry } from '../../../core/records/types.ts'
import {
  changedValues,
  judgePlannerForm,
  leftOutBy,
  type PlannerForm,
  plannerFormOf,
  type PlannerValues,
} from '../../../core/shelf/planner-form.ts'
import { translate } from '../../../core/texts/translate.ts'
import { useMirror } from '../../../store/shared/mirror.ts'
import type { CommandResult } from '../../../ui/commands.ts'
import { keptForm, useForm } from '../../../ui/state/form.ts'
import { useWrittenPages } from '../../../ui/state/written-days.ts'
import { useLeftOutQuestion } from './left-out-question.tsx'

export type PlannerEditing = ReturnType<typeof usePlannerEditing>

export interface PlannerEditorProps {
  readonly book: BookEntry
  /**
   * Gets what was changed here: the rest may have been changed elsewhere meanwhile. A refusal keeps the editor open, with all that was
   * entered.
   */
  readonly onSave: (changed: Partial<PlannerValues>) => Promise<CommandResult>
  readonly onClose: () => void
}

export function usePlannerEditing({ book, onSave, onClose }: PlannerEditorProps) {
  const [opened] = useState(() => plannerFormOf(book))
  const [kept] = useState(() => keptForm(`planner ${book.id}`))
  const [form, setForm] = useState(() => kept.begin(opened))
  const [saving, setSaving] = useState(false)
  const [refusal, setRefusal] = useState('')
  const { mayMove, question } = useLeftOutQuestion()
  const others = useMirror((mirror) => mirror.books).filter(({ id }) => id !== book.id)
  const judged = judgePlannerForm(form, others)
  const canSave = judged.canSave && !saving

  const next = useRef(() => {})
  const written = useWrittenPages(book.id)
  const { close, giveUp, leave } = useForm({
    kept,
    entered: () => form,
    opened,
    /** It closes once that is saved. */
    take() {
      leaveFor()
      return false
    },
    keep() {
      if (!judged.canSave) return kept.hold(form)
      // Nobody can be asked about written pages that would go out of sight.
      const fits = written !== null && !leftOutBy(written, book, judged.values)
      const saved = fits ? form : { ...form, start: opened.start, endOn: opened.endOn, end: opened.end }
      void onSave(changedValues(opened, saved))
      return () => void onSave(changedValues(saved, opened))
    },
    close: onClose,
  })

  async function save() {
    setSaving(true)
    setRefusal('')
    if (!(await mayMove(book, judged.values))) return setSaving(false)
    const { ok, message } = await onSave(changedValues(opened, form))
    if (ok) {
      close()
      return next.current()
    }
    setRefusal(message ?? translate('이름과 시작일을 확인해 주세요.'))
    setSaving(false)
  }

  /** For what is opened from here: what was changed is kept first. */
  function leaveFor(open = () => {}): void {
    if (saving) return
    next.current = open
    if (canSave) return void save()
    close()
    open()
  }

  return {
    ...judged,
    form,
    canSave,
    refusal,
    written,
    question,
    /** Only of the open planner is the date style at hand. */
    isOpen: useMirror((mirror) => mirror.activeId === book.id),
    change: (patch: Partial<PlannerForm>) => setForm((before) => ({ ...before, ...patch })),
    save() {
      next.current = () => {}
      if (canSave) void save()
    },
    leaveFor,
    giveUp,
    leave,
  }
}
