// Edits of single rules go to the planner at once, outside its undo history; the editor keeps its own steps to take them back.
import { createStore } from 'zustand/vanilla'
import type { CompositionEdit } from '../../../core/page-plan/rule-edits.ts'
import { wizardText } from '../../../core/page-plan/wizard-texts.ts'
import { requestCommand } from '../../../ui/commands.ts'

interface EditorState {
  readonly steps: readonly { readonly label: string; readonly inverse: readonly CompositionEdit[] }[]
  /** A new record each time, so that the same words show anew. */
  readonly message: { readonly text: string } | null
}

export class CompositionEditor {
  readonly state = createStore<EditorState>(() => ({ steps: [], message: null }))
  readonly #bookId: string
  #busy = false

  constructor(bookId: string) {
    this.#bookId = bookId
  }

  say(text: string | null): void {
    this.state.setState({ message: text === null ? null : { text } })
  }

  async apply(edits: readonly CompositionEdit[], label: string): Promise<void> {
    const inverse = edits.length ? await this.#send(edits) : null
    if (inverse?.length) this.state.setState(({ steps }) => ({ steps: [...steps, { label, inverse }], message: null }))
  }

  async undo(): Promise<void> {
    const step = this.state.getState().steps.at(-1)
    if (step && (await this.#send(step.inverse)))
      this.state.setState(({ steps }) => ({ steps: steps.slice(0, -1), message: null }))
  }

  /** One at a time: an edit that is asked for meanwhile was chosen on rows that are out of date. */
  async #send(ops: readonly CompositionEdit[]): Promise<readonly CompositionEdit[] | null> {
    if (this.#busy) return null
    this.#busy = true
    const { ok, data = [], message } = await requestCommand('composition.apply', { ops, bookId: this.#bookId })
    this.#busy = false
    if (!ok) this.say(message ?? wizardText('notSaved'))
    return ok ? data : null
  }
}
