// What has been typed on the board and is not in its model yet.
import { createStore } from 'zustand/vanilla'
import { randomUuid } from '../../core/base/ids.ts'
import type { BoardModel } from '../../core/pads/desk/lists.ts'
import { type BoardAct, DESK_PAD_TIMES } from '../../core/pads/desk/records.ts'
import { nextTextSeq } from '../../paper/pads/desk/text-order.ts'

interface Edit {
  readonly text: string
  readonly sent?: string | undefined
  /** It has gone as the last text, and is only shown until the model has it. */
  readonly done?: boolean
}

export interface BoardEditState {
  readonly edits: Readonly<Record<string, Edit | undefined>>
  /** The pad that the fresh sheet has become. */
  readonly sheet: string | null
}

export function createBoardEdits(send: (act: BoardAct) => void) {
  const store = createStore<BoardEditState>(() => ({ edits: {}, sheet: null }))
  const { getState: state, setState: set } = store
  const draftTimers = new Map<string, ReturnType<typeof setTimeout>>()
  let stored = new Map<string, string>()

  function keep(id: string, edit: Edit | null): void {
    const { [id]: _, ...others } = state().edits
    set({ edits: edit ? { ...others, [id]: edit } : others })
  }

  function type(id: string, text: string): void {
    keep(id, { text, sent: state().edits[id]?.sent })
    if (draftTimers.has(id)) return
    const draft = () => {
      draftTimers.delete(id)
      send({ t: 'draft', id, text: state().edits[id]!.text })
    }
    draftTimers.set(id, setTimeout(draft, DESK_PAD_TIMES.draft))
  }

  function sendText(id: string, done: boolean): void {
    const edit = state().edits[id]
    if (!edit || edit.done || (!done && edit.sent === edit.text)) return
    const { text } = edit
    if (done) {
      clearTimeout(draftTimers.get(id))
      draftTimers.delete(id)
    }
    keep(id, done && stored.get(id) === text ? null : { text, sent: text, done })
    send({ t: 'text', id, text, seq: nextTextSeq(), done })
  }

  const sendAll = (done: boolean) => Object.keys(state().edits).forEach((id) => sendText(id, done))

  return {
    store,
    type,
    finish: (id: string) => sendText(id, true),
    autosave: () => sendAll(false),
    typeOnSheet(text: string) {
      const { sheet } = state()
      if (sheet !== null) return type(sheet, text)
      if (!text) return
      const id = randomUuid()
      keep(id, { text, sent: text })
      set({ sheet: id })
      send({ t: 'newText', id, text })
    },
    freshSheet() {
      sendAll(true)
      set({ sheet: null })
    },
    close() {
      sendAll(true)
      set({ edits: {}, sheet: null })
    },
    /** An edit that stayed would be shown over newer words, and over an undo. */
    follow({ pinned, day }: BoardModel) {
      const before = stored
      stored = new Map([...pinned, ...day].map(({ id, text }) => [id, text]))
      const isLost = (id: string) => before.has(id) && !stored.has(id)
      for (const [id, edit] of Object.entries(state().edits)) {
        if (isLost(id)) sendText(id, true)
        if (isLost(id) || (edit!.done && stored.get(id) === edit!.text)) keep(id, null)
      }
      if (isLost(state().sheet ?? '')) set({ sheet: null })
    },
  }
}
