// The time from the first key in a pad of the column to leaving it.
import { createStore } from 'zustand/vanilla'
import { currentHandFont } from '../../core/lettering/current-font.ts'
import type { SideAct } from '../../core/pads/desk/records.ts'
import {
  addRowsBelow,
  emptyRowsBelow,
  keptWords,
  type PadCaret,
  type PadWords,
  type RowsBelow,
  withoutRowsBelow,
} from '../../core/pads/text-region.ts'
import {
  beginTyped,
  changedElsewhere,
  isTyped,
  type KnownText,
  type TypedText,
  typeOn,
} from '../../paper/pads/desk/text-order.ts'

export interface Writing extends RowsBelow {
  readonly id: string
  /** As it was when the writing began. */
  readonly pad: Partial<PadWords>
  /** Set only when the caret is to be put there. */
  readonly caret?: number
}

export type PadWriter = ReturnType<typeof createPadWriter>

export function createPadWriter(send: (act: SideAct) => void) {
  const store = createStore<{ readonly writing: Writing | null }>(() => ({ writing: null }))
  const now = () => store.getState().writing
  let typed: TypedText = beginTyped({ text: '' })
  /** The last words for each pad until the planner tells of them. What it tells before is older, and nobody else's. */
  const sent = new Map<string, TypedText>()

  function sendText(writing: Writing, done: boolean): void {
    const { id, pad } = writing
    const text = keptWords(writing, pad, currentHandFont().id)
    // The host holds a draft since the first letter, which only a last text takes away.
    if (done ? !isTyped(typed) : text === typed.text) return
    typed = typeOn(typed, text)
    sent.set(id, typed)
    send({ t: 'text', id, ...typed, done })
  }

  function end(): void {
    const writing = now()
    if (!writing) return
    sendText(writing, true)
    store.setState({ writing: null })
    send({ t: 'editing', id: null })
  }

  return {
    store,
    end,
    id: () => now()?.id ?? null,
    begin(
      pad: KnownText & Partial<PadWords> & { id: string },
      pressed: PadCaret = { caret: pad.text.length, fill: 0 },
    ) {
      const { id, text } = pad
      if (now()?.id === id) return
      end()
      typed = beginTyped(pad)
      store.setState({ writing: { id, pad, base: text, ...pressed, value: text + '\n'.repeat(pressed.fill) } })
      send({ t: 'editing', id })
    },
    type(value: string) {
      const writing = now()
      if (!writing) return
      const next = { ...writing, value, caret: undefined }
      store.setState({ writing: next })
      sendText(next, false)
    },
    addLines(count: number) {
      const writing = now()!
      store.setState({ writing: { ...writing, ...addRowsBelow(writing, count) } })
    },
    /** Whether there were empty lines to leave. */
    leaveLines(): boolean {
      const writing = now()!
      const atEnd = withoutRowsBelow(writing)
      if (atEnd) store.setState({ writing: { ...writing, ...atEnd } })
      return atEnd !== null
    },
    /** The pad with what was typed here last. */
    newest<Pad extends KnownText & { id: string }>(pad: Pad): Pad {
      const own = sent.get(pad.id)
      return own ? { ...pad, text: own.text, seq: own.seq } : pad
    },
    hear(pads: readonly (KnownText & { id: string })[]) {
      for (const { id, text, seq } of pads) {
        const own = sent.get(id)
        // A planner that was opened anew has no numbers yet.
        if (own && (seq === undefined ? text === own.text : seq >= own.seq)) sent.delete(id)
      }
    },
    /** The pad as the planner holds it. */
    follow(pad: KnownText) {
      const [writing, changed] = [now(), changedElsewhere(typed, pad)]
      if (!writing || !changed) return
      const base = changed.text
      const fill = emptyRowsBelow(writing.value)
      const value = base + '\n'.repeat(fill)
      typed = changed
      store.setState({ writing: { ...writing, base, fill, value, caret: undefined } })
    },
  }
}
