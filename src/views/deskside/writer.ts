// The time from the first key in a pad of the column to leaving it.
import { createStore } from 'zustand/vanilla'
import { DESK_PAD_TIMES, type SideAct } from '../../core/pads/desk/records.ts'
import { dropFillLines, type PadCaret } from '../../core/pads/text-region.ts'
import { nextTextSeq } from '../../paper/pads/desk/text-order.ts'

export interface Writing {
  readonly id: string
  /** The words that it began with, and the empty lines that presses below them have added. */
  readonly base: string
  readonly fill: number
  readonly value: string
  /** Set only when the caret is to be put there. */
  readonly caret?: number
}

export type PadWriter = ReturnType<typeof createPadWriter>

export function createPadWriter(send: (act: SideAct) => void) {
  const store = createStore<{ readonly writing: Writing | null }>(() => ({ writing: null }))
  const now = () => store.getState().writing
  const words = ({ base, fill, value }: Writing) => dropFillLines(base, fill, value)
  let sent = ''
  /** The host holds a draft, which only a last text takes away. */
  let drafted = false
  let draftTimer: ReturnType<typeof setTimeout> | undefined
  let autosave: ReturnType<typeof setInterval> | undefined

  function sendText(writing: Writing, done: boolean): void {
    const text = words(writing)
    if (text === sent && !(done && drafted)) return
    sent = text
    drafted = true
    send({ t: 'text', id: writing.id, text, seq: nextTextSeq(), done })
  }

  function end(): void {
    const writing = now()
    if (!writing) return
    clearTimeout(draftTimer)
    draftTimer = undefined
    clearInterval(autosave)
    sendText(writing, true)
    store.setState({ writing: null })
    send({ t: 'editing', id: null })
  }

  return {
    store,
    end,
    id: () => now()?.id ?? null,
    begin({ id, text }: { id: string; text: string }, pressed: PadCaret = { caret: text.length, fill: 0 }) {
      if (now()?.id === id) return
      end()
      sent = text
      drafted = false
      store.setState({ writing: { id, base: text, ...pressed, value: text + '\n'.repeat(pressed.fill) } })
      send({ t: 'editing', id })
      autosave = setInterval(() => sendText(now()!, false), DESK_PAD_TIMES.autosave)
    },
    type(value: string) {
      const writing = now()
      if (!writing) return
      store.setState({ writing: { ...writing, value, caret: undefined } })
      // Further keys do not put it off: who writes without a pause would have no draft at all.
      draftTimer ??= setTimeout(() => {
        draftTimer = undefined
        drafted = true
        send({ t: 'draft', id: writing.id, text: words(now()!) })
      }, DESK_PAD_TIMES.draft)
    },
    addLines(count: number) {
      const writing = now()!
      const value = writing.value + '\n'.repeat(count)
      store.setState({ writing: { ...writing, value, fill: writing.fill + count, caret: value.length } })
    },
  }
}
