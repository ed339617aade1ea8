// One question with two answers that any part of the planner window may ask. A new one takes the place of an open one.
import { useStore } from 'zustand'
import { createStore } from 'zustand/vanilla'
import { LAYERS } from '../look/layers.ts'
import { endEdit } from '../state/editing.ts'
import { ConfirmDialog } from './dialogs.tsx'
import { useClosedWithPage } from './floating.tsx'

export interface Question {
  readonly title?: string
  readonly body: string
  /** The words of the button that confirms. */
  readonly ok: string
  readonly danger?: boolean
  readonly onOk: () => void
}

export const questionStore = createStore<{ readonly question: Question | null }>(() => ({ question: null }))

export function askQuestion(question: Question): void {
  endEdit()
  questionStore.setState({ question })
}

export const closeQuestion = (): void => questionStore.setState({ question: null })

export function QuestionDialogHost() {
  const question = useStore(questionStore, (state) => state.question)
  // "Here" means the page that was shown.
  useClosedWithPage(closeQuestion)
  if (!question) return null
  const { title, body, ok, danger = false, onOk } = question
  return (
    <ConfirmDialog
      title={title ?? body}
      message={title && body}
      confirmLabel={ok}
      danger={danger}
      zIndex={LAYERS.question}
      onCancel={closeQuestion}
      onConfirm={() => {
        closeQuestion()
        onOk()
      }}
    />
  )
}
