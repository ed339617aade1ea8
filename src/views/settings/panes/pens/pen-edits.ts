// What the pane about pens asks of the planner window. A pen that days were painted with waits for a decision about those.
import { useEffect, useState } from 'react'
import { newPenName, type PenPendingChange, pickNewPenColour } from '../../../../core/pens/new-pen.ts'
import { MAX_CATEGORIES } from '../../../../core/pens/pens.ts'
import type { Category } from '../../../../core/records/types.ts'
import { translate } from '../../../../core/texts/translate.ts'
import { type PenChanges, usePenChanges } from '../../../../paper/pens/kept-changes.ts'
import { mirrorStore, useMirror } from '../../../../store/shared/mirror.ts'
import { requestCommand, sendCommand } from '../../../../ui/commands.ts'
import { useHandOver } from '../../../../ui/state/hand-over.ts'

export interface PenEdits {
  readonly pens: readonly Category[]
  readonly isUsed: (id: number) => boolean
  /** The changes that wait, each for the answer about its own pen. */
  readonly pending: PenChanges
  /** Changes a name or colour, or lets it wait. */
  change(pen: Category, patch: PenPendingChange): void
  /** What asks no question: whether the pen counts, and a name for a blank one. */
  write(id: number, patch: Partial<Omit<Category, 'id'>>): void
  decide(pen: Category, scope: 'forward' | 'all' | null): void
  /** Answers the id of the new pen. */
  add(): Promise<number | null>
  move(id: number, delta: number): void
  remove(id: number): void
}

/** What both forms of the pen list are given. */
export interface PenListProps {
  readonly edits: PenEdits
  /** Asks before the pen goes. */
  readonly onRemove: (pen: Category) => void
}

export const addPenTitle = (count: number): string =>
  count >= MAX_CATEGORIES
    ? translate('형광펜은 {MAX_CATEGORIES}개까지 만들 수 있어요', { MAX_CATEGORIES })
    : translate('아직 쓰지 않은 색으로 하나 더 만들어요')

export function usePenEdits(): PenEdits {
  const pens = useMirror((mirror) => mirror.categories)
  const [used, setUsed] = useState<readonly number[] | null>(null)

  // Days are painted in the other window while this one waits.
  useEffect(() => {
    const ask = () => void requestCommand('cat.used').then(({ data }) => Array.isArray(data) && setUsed(data))
    ask()
    addEventListener('focus', ask)
    return () => removeEventListener('focus', ask)
  }, [pens])

  const [book] = useState(() => mirrorStore.getState().activeId)
  const pending = usePenChanges(book)
  const edit = (id: number, patch: PenPendingChange, scope: 'forward' | 'all' | 'ask') =>
    sendCommand('cat.edit', { id, patch: { ...patch }, scope, book: book ?? undefined })
  // The fields hand over their names right after this.
  useHandOver(() => queueMicrotask(() => sendCommand('cat.ask')))

  // Until the planner window has said it, each may be: that window knows what to ask.
  const isUsed = (id: number) => id in pending || (used?.includes(id) ?? true)
  const write: PenEdits['write'] = (id, patch) => sendCommand('cat.update', { id, patch })
  return {
    pens,
    isUsed,
    pending,
    write,
    change(pen, patch) {
      // Another device has deleted it while its name was written: it comes back.
      if (mirrorStore.getState().categories.every(({ id }) => id !== pen.id)) {
        sendCommand('pen.restore', { id: pen.id })
        return write(pen.id, patch)
      }
      if (isUsed(pen.id)) edit(pen.id, patch, 'ask')
      else write(pen.id, patch)
    },
    // As it was before, nothing of it waits.
    decide: ({ id, name, hex }, scope) => edit(id, scope ? pending[id]! : { name, hex }, scope ?? 'ask'),
    async add() {
      const name = newPenName(pens.map((pen) => pen.name))
      const { ok, value } = await requestCommand('cat.add', { name, hex: pickNewPenColour(pens.map((pen) => pen.hex)) })
      return ok ? Number(value) : null
    },
    move: (id, delta) => delta !== 0 && sendCommand('cat.move', { id, delta }),
    remove: (id) => sendCommand('cat.remove', { id }),
  }
}
