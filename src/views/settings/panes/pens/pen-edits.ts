// What the pane about pens asks of the planner window. A pen that days were painted with waits for a decision about those.
import { useEffect, useRef, useState } from 'react'
import {
  mergePendingPenChange,
  newPenName,
  type PenPendingChange,
  pickNewPenColour,
} from '../../../../core/pens/new-pen.ts'
import { MAX_CATEGORIES } from '../../../../core/pens/pens.ts'
import type { Category } from '../../../../core/records/types.ts'
import { translate } from '../../../../core/texts/translate.ts'
import { keepPenChanges } from '../../../../paper/pens/kept-changes.ts'
import { mirrorStore, useMirror } from '../../../../store/shared/mirror.ts'
import { requestCommand, sendCommand } from '../../../../ui/commands.ts'
import { useHandOver } from '../../../../ui/state/hand-over.ts'

export interface PenEdits {
  readonly pens: readonly Category[]
  readonly isUsed: (id: number) => boolean
  /** The changes that wait, each for the answer about its own pen. */
  readonly pending: Readonly<Record<number, PenPendingChange | null>>
  /** Changes a name or colour, or lets it wait. */
  change(pen: Category, patch: PenPendingChange): void
  /** What asks no question: whether the pen counts, and a name for a blank one. */
  write(id: number, patch: Partial<Omit<Category, 'id'>>): void
  decide(id: number, scope: 'forward' | 'all' | null): void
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
  const [used, setUsed] = useState<readonly number[]>([])
  const [pending, setPending] = useState<PenEdits['pending']>({})
  const waiting = useRef(pending)

  // Days are painted in the other window while this one waits.
  useEffect(() => {
    const ask = () => void requestCommand('cat.used').then(({ data }) => Array.isArray(data) && setUsed(data))
    ask()
    addEventListener('focus', ask)
    return () => removeEventListener('focus', ask)
  }, [pens])

  const [book] = useState(() => mirrorStore.getState().activeId)
  const send = (id: number, patch: PenPendingChange | null | undefined, scope: 'forward' | 'all' | 'ask') =>
    patch && sendCommand('cat.edit', { id, patch: { ...patch }, scope, book: book ?? undefined })
  // Whoever leaves without an answer has renamed the pen all the same. The planner window asks then; in another planner the past stays.
  const sendWaiting = () => {
    for (const [id, patch] of Object.entries(waiting.current)) send(Number(id), patch, 'ask')
    keepPenChanges('settings', book, {})
  }
  useHandOver(sendWaiting, sendWaiting)

  const isUsed = (id: number) => used.includes(id)
  const wait = (id: number, change: PenPendingChange | null) => {
    waiting.current = { ...waiting.current, [id]: change }
    setPending(waiting.current)
    keepPenChanges('settings', book, waiting.current)
  }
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
      if (!isUsed(pen.id)) return write(pen.id, patch)
      wait(pen.id, mergePendingPenChange(pen, waiting.current[pen.id] ?? null, patch))
    },
    decide(id, scope) {
      if (scope) send(id, pending[id], scope)
      wait(id, null)
    },
    async add() {
      const name = newPenName(pens.map((pen) => pen.name))
      const { ok, value } = await requestCommand('cat.add', { name, hex: pickNewPenColour(pens.map((pen) => pen.hex)) })
      return ok ? Number(value) : null
    },
    move: (id, delta) => delta !== 0 && sendCommand('cat.move', { id, delta }),
    remove: (id) => sendCommand('cat.remove', { id }),
  }
}
