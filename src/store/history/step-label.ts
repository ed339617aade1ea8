// What an undo step is called. A subject declares its own names beside its actions.
import { type TextRows, textTable } from '../../core/texts/text-table.ts'
import { currentLanguage } from '../../core/texts/translate.ts'

export interface StepLabel {
  /** In the window's language. */
  readonly text: string
}

/** The same id always gives the same label, so steps are told apart by identity and never by their words. */
export type StepLabels<Id extends string> = (id: Id) => StepLabel

export function stepLabels<Id extends string>(rows: Readonly<Record<Id, TextRows[string]>>): StepLabels<Id> {
  const texts = textTable<TextRows>(rows)
  const labels = new Map(
    Object.keys(rows).map((id) => [
      id,
      {
        get text() {
          return texts.in(currentLanguage(), id)
        },
      },
    ]),
  )
  return (id) => labels.get(id)!
}
