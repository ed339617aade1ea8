// What has been typed on the board and is not in its model yet.
import { createStore } from 'zustand/vanilla'
import { randomUuid } from '../../core/base/ids.ts'
import type { BoardEntry, BoardModel } from '../../core/pads/desk/lists.ts'
import type { BoardAct } from '../../core/pads/desk/records.ts'
import { beginTyped, changedElsewhere, type TypedText, typeOn } from '../../paper/pads/desk/text-order.ts'

interface Edit extends TypedText {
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
  let stored = new Map<string, BoardEntry>()

  function keep(id: string, edit: Edit | null): void {
    const { [id]: _, ...others } = state().edits
    set({ edits: edit ? { ...others, [id]: edit } : others })
  }

  function sendText(id: string, text: string, done: boolean): void {
    const { [id]: running } = state().edits
    const before = running && !running.done ? running : beginTyped(running ?? stored.get(id) ?? { text: '' })
    const typed = typeOn(before, text)
    keep(id, { ...typed, done })
    send({ t: 'text', id, ...typed, done })
  }

  function finish(id: string): void {
    const edit = state().edits[id]
    if (edit && !edit.done) sendText(id, edit.text, true)
  }

  const finishAll = () => Object.keys(state().edits).forEach(finish)

  return {
    store,
    type: (id: string, text: string) => sendText(id, text, false),
    finish,
    typeOnSheet(text: string) {
      const { sheet } = state()
      if (sheet !== null) return sendText(sheet, text, false)
      if (!text) return
      const id = randomUuid()
      keep(id, beginTyped({ text }))
      set({ sheet: id })
      send({ t: 'newText', id, text })
    },
    freshSheet() {
      finishAll()
      set({ sheet: null })
    },
    /** The sheet may be a pad already. */
    close(sheet: string | null = null) {
      finishAll()
      set({ edits: {}, sheet })
    },
    /** An edit that stayed would be shown over newer words, and over an undo. */
    follow({ pinned, day }: BoardModel) {
      const before = stored
      stored = new Map([...pinned, ...day].map((pad) => [pad.id, pad]))
      const isLost = (id: string) => before.has(id) && !stored.has(id)
      for (const [id, edit] of Object.entries(state().edits)) {
        const pad = stored.get(id)
        if (isLost(id)) {
          finish(id)
          keep(id, null)
        } else if (pad && edit!.done && (pad.seq ?? 0) >= edit!.seq) keep(id, null)
        else if (pad && changedElsewhere(edit!, pad)) keep(id, { ...edit!, text: pad.text })
      }
      if (isLost(state().sheet ?? '')) set({ sheet: null })
    },
  }
}
