// What an undo step is called, and whether the undo keys take it back. A subject declares its own beside its actions.
import { type TextRows, textTable } from '../../core/texts/text-table.ts'
import { currentLanguage } from '../../core/texts/translate.ts'

export interface StepLabel {
  /** In the window's language. */
  readonly text: string
  /** Ctrl+Z goes back to the newest such step; the steps after it stay done. */
  readonly undoneByKey: boolean
}

/** The same id always gives the same label, so steps are told apart by identity and never by their words. */
export type StepLabels<Id extends string> = (id: Id) => StepLabel

/** Typed text belongs under `passedOver`: its field takes that back. */
export function stepLabels<Undone extends string = never, Passed extends string = never>(rows: {
  readonly undoneByKey: Readonly<Record<Undone, TextRows[string]>>
  readonly passedOver: Readonly<Record<Passed, TextRows[string]>>
}): StepLabels<Undone | Passed> {
  const labels = new Map<string, StepLabel>()
  for (const side of ['undoneByKey', 'passedOver'] as const) {
    const texts = textTable<TextRows>(rows[side])
    for (const id of Object.keys(rows[side])) {
      if (labels.has(id)) throw new Error(`The undo label "${id}" is both undone by key and passed over`)
      labels.set(id, {
        get text() {
          return texts.in(currentLanguage(), id)
        },
        undoneByKey: side === 'undoneByKey',
      })
    }
  }
  return (id) => labels.get(id)!
}

/** For a label whose words come from elsewhere, such as a name that a person chose. */
export function stepLabel(text: string, side: 'undoneByKey' | 'passedOver'): StepLabel {
  return { text, undoneByKey: side === 'undoneByKey' }
}
