// Steps that carry a task on to a later day or take its copy back. A copy that another device may have worked on is withdrawn only
// after the newest data has arrived from there.
import { produce } from '../../core/base/produce.ts'
import { type CarryOptions, type CarryResult, findCarriedCopy, withdrawPendingCopy } from '../../core/edits/carry.ts'
import { editedKeys } from '../../core/base/tables.ts'
import type { DayKey, PlannerData, PlannerDraft } from '../../core/records/types.ts'
import type { StepLabel } from '../history/step-label.ts'
import { openPeriod } from './context.ts'
import type { Editing } from '../edit.ts'
import { isEditable, type Kernel } from '../kernel.ts'

const PULL_WAIT_MS = 10_000

/** Why a copy is withdrawn: its task no longer carries over, or was struck. */
export type WithdrawReason = 'mark' | 'strike'

/** Fetches what other devices changed; answers whether that worked. */
export type LatePull = () => Promise<boolean>

interface Withdrawal {
  readonly day: DayKey
  readonly task: string
  readonly copy: string
  readonly why: WithdrawReason
  readonly book: string
  /** The undo step that asked for it. */
  readonly step: { readonly label: StepLabel; readonly at: number } | null
}

export interface CarryParts {
  readonly editing: Editing
  scheduleSave(): void
  notifyEdits(before: PlannerData, after: PlannerData): void
}

export function createCarrySteps(kernel: Kernel, { editing, scheduleSave, notifyEdits }: CarryParts) {
  /** The planner in which a copy was made here, by the copy's id in upper case. */
  const owners = new Map<string, string>()
  let pending: readonly Withdrawal[] = []
  let latePull: LatePull | null = null

  /** One step whose mutation may carry the task or withdraw its copy. */
  function carryStep<Result extends CarryResult>(
    label: StepLabel,
    day: DayKey,
    task: string,
    why: WithdrawReason,
    mutation: (data: PlannerDraft, options: CarryOptions) => Result,
  ): Result {
    const period = openPeriod(kernel)
    const book = kernel.get().dataOf
    const options: CarryOptions = { period, withdraw: latePull ? 'later' : 'now', spareId: kernel.env.newId() }
    const result = editing.stepEdit(label, (data) => {
      const answer = mutation(data, options)
      // What this window made itself, nobody else has seen.
      const left = answer.pending.filter((copy) => {
        if (book === null || owners.get(copy.toUpperCase()) !== book) return true
        withdrawPendingCopy(data, period, day, task, copy, why)
        return false
      })
      return { ...answer, pending: left }
    })
    if (book === null) return result
    if (result.carried) noteOwner(day, task, book)
    if (result.pending.length && latePull) {
      const top = kernel.history.undo.at(-1)
      const step = top ? { label: top.label, at: top.at } : null
      const batch = result.pending.map((copy): Withdrawal => ({ day, task, copy, why, book, step }))
      pending = [...pending, ...batch]
      void withdrawLater(batch, latePull)
    }
    return result
  }

  function noteOwner(day: DayKey, task: string, book: string): void {
    const copy = findCarriedCopy(kernel.get().data, openPeriod(kernel), day, task)
    if (copy) owners.set(copy.task.id.toUpperCase(), book)
  }

  async function withdrawLater(batch: readonly Withdrawal[], pull: LatePull): Promise<void> {
    const pulled = await withinTime(pull)
    const items = batch.filter((item) => pending.includes(item))
    pending = pending.filter((item) => !batch.includes(item))
    const state = kernel.get()
    if (!pulled || !items.length || state.dataOf !== items[0]!.book || !isEditable(state)) return

    const before = state.data
    const after = produce(before, (draft) => {
      for (const { day, task, copy, why } of items)
        withdrawPendingCopy(draft as PlannerDraft, openPeriod(kernel), day, task, copy, why)
    })
    if (after === before) return
    const { undo, redo } = kernel.history
    const top = undo.at(-1)
    const asked = items[0]!.step
    // The withdrawal belongs to the step that asked for it as long as that is the last one.
    if (top && asked && top.label === asked.label && top.at === asked.at && top.after === before)
      kernel.history = { undo: [...undo.slice(0, -1), { ...top, after }], redo }
    else kernel.snapshots.move(before, after)
    kernel.commit({ data: after })
    scheduleSave()
    notifyEdits(before, after)
  }

  async function withinTime(pull: LatePull): Promise<boolean> {
    let stop = () => {}
    const late = new Promise<boolean>((resolve) => {
      stop = kernel.env.after(PULL_WAIT_MS, () => resolve(false))
    })
    try {
      return await Promise.race([pull(), late])
    } catch {
      // The copy stays where it is.
      return false
    } finally {
      stop()
    }
  }

  return {
    carryStep,
    /** A withdrawal is off when its task or copy was edited after it was asked for. */
    dropChangedWithdrawals(before: PlannerData, after: PlannerData): void {
      if (!pending.length) return
      const days = editedKeys(before.days, after.days)
      const isSame = (id: string) =>
        days.every((day) => {
          const [old, now] = [before, after].map((data) => data.days[day]?.tasks.find((task) => task.id === id))
          return old === now
        })
      pending = pending.filter((item) => isSame(item.task) && isSame(item.copy))
    },
    forgetOwners(taskIds: Iterable<string>): void {
      if (owners.size) for (const id of taskIds) owners.delete(id.toUpperCase())
    },
    forgetAll(): void {
      owners.clear()
      pending = []
    },
    latePulls: {
      /** Installed by the synchronisation; null when there is none. */
      setLatePull(pull: LatePull | null): void {
        latePull = pull
        if (!pull) pending = []
      },
      pendingWithdrawals: (): number => pending.length,
      dropPendingWithdrawals(): void {
        pending = []
      },
    },
  }
}
