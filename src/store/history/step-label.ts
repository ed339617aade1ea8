// What an undo step is called, and whether the undo keys take it back. A subject declares its own beside its actions.
import { type TextRows, textTable } from '../../core/texts/text-table.ts'
import { currentLanguage } from '../../core/texts/translate.ts'

export interface StepLabel {
  /** In the window's language. */
  readonly text: string
  readonly undoneByKey: boolean
  /** The undo keys take it back only until something else is done or written. */
  readonly whileNewest: boolean
}

/** The same id always gives the same label, so steps are told apart by identity and never by their words. */
export type StepLabels<Id extends string> = (id: Id) => StepLabel

type Rows<Id extends string> = Readonly<Record<Id, TextRows[string]>>

/**
 * Typed text belongs under `passedOver`: its field takes that back, and what it replaced comes back while it is the newest step.
 * What was picked there, not typed, counts as `whileNewest`.
 */
export function stepLabels<
  Undone extends string = never,
  Passed extends string = never,
  Newest extends string = never,
>(rows: {
  readonly undoneByKey: Rows<Undone>
  readonly passedOver: Rows<Passed>
  readonly whileNewest?: Rows<Newest>
}): StepLabels<Undone | Passed | Newest> {
  const labels = new Map<string, StepLabel>()
  for (const side of ['undoneByKey', 'passedOver', 'whileNewest'] as const) {
    const ofSide = rows[side] ?? {}
    const texts = textTable<TextRows>(ofSide)
    for (const id of Object.keys(ofSide)) {
      if (labels.has(id)) throw new Error(`The undo label "${id}" stands in two groups`)
      labels.set(id, {
        get text() {
          return texts.in(currentLanguage(), id)
        },
        undoneByKey: side !== 'passedOver',
        whileNewest: side === 'whileNewest',
      })
    }
  }
  return (id) => labels.get(id)!
}

/** For a label whose words come from elsewhere, such as a name that a person chose. */
export function stepLabel(text: string, side: 'undoneByKey' | 'passedOver'): StepLabel {
  return { text, undoneByKey: side === 'undoneByKey', whileNewest: false }
}

/** For a step that took words away which nothing else holds, or that was one press. */
export const whileNewest = (label: StepLabel): StepLabel => ({
  get text() {
    return label.text
  },
  undoneByKey: true,
  whileNewest: true,
})

/** Ctrl+Z goes back to the newest step that this accepts; the steps after it stay done. */
export const takenBackByKey = (label: StepLabel, newest: boolean): boolean =>
  label.undoneByKey && (newest || !label.whileNewest)
