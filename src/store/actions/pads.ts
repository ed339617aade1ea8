// Every change of a memo pad or sticker, wherever it lies: one undo step each, or a refusal that leaves the planner as it is.
import { currentHandFontId } from '../../core/lettering/current-font.ts'
import { isRecord } from '../../core/base/json.ts'
import { toIsoSeconds } from '../../core/calendar/local-dates.ts'
import { dailyFaceKind } from '../../core/daily/layout.ts'
import { editDayRecord, taskOn } from '../../core/edits/day.ts'
import { deleteTasksIn } from '../../core/edits/tasks.ts'
import { deleteInkOfTarget } from '../../core/inserts/attachments.ts'
import {
  applyDeskPlacementsIn,
  type DeskDays,
  type DeskPlacement,
  gatherLostStickersIn,
} from '../../core/pads/desk/put-back.ts'
import type { PadSize } from '../../core/pads/geometry.ts'
import {
  addDeco,
  addPad,
  type AddResult,
  decoNamespaceAt,
  mergeLoc,
  moveLocTo,
  normalizePad,
  PAD_DEFAULTS,
  PAD_NS_RE,
  type PadDraft,
  padEditTarget,
  type PadLoc,
  padNamespaceAt,
  patchPadRecord,
  removePadRecord,
} from '../../core/pads/records.ts'
import {
  type FromTaskOptions,
  padTextToTasks,
  taskToPadPlan,
  type TaskToPadPlan,
  type ToTasksOptions,
  type ToTasksPlan,
} from '../../core/pads/to-tasks.ts'
import { dayFaceOf } from '../../core/page-plan/faces.ts'
import { extRecord, extSet } from '../../core/records/ext-bag.ts'
import type { DayKey, ExtRecord, PageKey, PlannerDraft } from '../../core/records/types.ts'
import { partnerTaskIds, addTaskAtRow } from '../../core/tasks/rows.ts'
import { usageCount, usageFirstUse, usageStage } from '../../core/usage/usage.ts'
import { undoLabel } from '../history/labels.ts'
import { type StepLabel, stepLabels } from '../history/step-label.ts'
import { type ActionContext, openPeriod } from './context.ts'
import { guardedStep } from './guard.ts'

/**
 * The keys serve as step ids: `PadStep` takes them, `padLabel` turns one into its label, and
 * `PAD_UNDO_LABELS` is built by walking them, so a step added here also becomes one that the
 * windows beside the planner can take back.
 */
const padSteps = {
  make: ['메모지 붙이기', 'Stick Memo Pad'],
  move: ['메모지 옮기기', 'Move Memo Pad'],
  write: ['메모지 쓰기', 'Write on Memo Pad'],
  change: ['메모지 바꾸기', 'Change Memo Pad'],
  remove: ['메모지 지우기', 'Delete Memo Pad'],
  makeDeco: ['스티커 붙이기', 'Stick Sticker'],
  moveDeco: ['스티커 옮기기', 'Move Sticker'],
  changeDeco: ['스티커 바꾸기', 'Change Sticker'],
  removeDeco: ['스티커 지우기', 'Delete Sticker'],
  toTasks: ['할 일로 바꾸기', 'Turn into Tasks'],
  fromTask: ['메모지로 바꾸기', 'Turn into Memo Pad'],
} as const

const padLabel = stepLabels(padSteps)
/**
 * Either a key of `padSteps` or a finished label, which is how `align` passes a label from the
 * general list through the same helper.
 */
type PadStep = keyof typeof padSteps | StepLabel

/** The only steps that the windows beside the planner take back. */
export const PAD_UNDO_LABELS: readonly StepLabel[] = [
  ...(Object.keys(padSteps) as (keyof typeof padSteps)[]).map((id) => padLabel(id)),
  undoLabel('align'),
]

/** Runs first in the same step and may write, such as the blank page that the item goes on. False refuses the whole step. */
export type BeforeCheck = (data: PlannerDraft, now: Date) => boolean

interface Timed {
  /**
   * Left out, the time comes from the clock in the kernel's environment.
   */
  readonly now?: Date
  /** Decides the month that a new record is kept in. */
  readonly tz?: string
}

/**
 * What pads and stickers share when they are made. Without `id` the action draws a fresh one from
 * `newId`.
 */
interface NewItem extends Timed {
  readonly loc: PadLoc
  readonly id?: string
  readonly z?: number | undefined
  readonly pr?: number | undefined
  readonly before?: BeforeCheck | undefined
}

export interface NewPad extends NewItem {
  readonly sz?: PadSize
  readonly look?: string
  readonly text?: string
}

export interface NewDeco extends NewItem {
  readonly k: string
  readonly s?: number
  readonly r?: number
}

/**
 * Besides the refusals of the add itself there is `notOpen`, which a `before` check that says
 * false leads to as well.
 */
export type MakeAnswer = AddResult | { readonly ok: false; readonly refused: 'notOpen' }
export type WritingEnd = 'discarded' | 'unchanged' | 'patched' | 'kept'

const NOT_OPEN: MakeAnswer = { ok: false, refused: 'notOpen' }
/**
 * Counted in place of a look or sticker kind when the removed record holds no string there.
 */
const UNKNOWN = 'other/other'

/**
 * Every action that writes goes through `step` with its book, label and a fallback answer. New
 * items share `make` and edits of stored ones share `patch`; writing, removal and the two
 * conversions between pads and tasks run steps of their own. Usage is counted outside the step's
 * callback.
 */
export function makePadActions(context: ActionContext) {
  const { kernel, newId } = context
  const step = guardedStep(context, padLabel)
  const timeOf = ({ now }: Timed = {}) => now ?? new Date(kernel.env.now())
  // Reads the current state of the store, not the draft of a running step.
  const stored = (ns: string, id: string) => extRecord(kernel.get().data, ns, id)

  // One `now` serves the check, the month's namespace and the record's time stamp, so they cannot
  // fall on different sides of midnight. By the time `add` refuses, `before` may have written a
  // page into the draft; `accepts` therefore looks at `ok`, so that a refusal does not pass for a
  // finished step.
  function make(book: string, label: PadStep, item: NewItem, add: (data: PlannerDraft, now: Date) => AddResult) {
    const now = timeOf(item)
    const run = (data: PlannerDraft) => (item.before?.(data, now) === false ? NOT_OPEN : add(data, now))
    return step(book, label, NOT_OPEN, run, { accepts: ({ ok }) => ok })
  }

  /** `fields` answers null where there is nothing to change. */
  function patch(
    book: string,
    label: PadStep,
    [ns, id]: [ns: string, id: string],
    fields: (record: ExtRecord) => ExtRecord | null,
    before?: BeforeCheck,
  ): boolean {
    // The record is read and compared before a step is opened, so a missing record or a null from
    // `fields` answers false without one.
    const record = stored(ns, id)
    const change = record && fields(record)
    if (!change) return false
    // Without a `before` the optional call gives undefined, which is not false, so the patch goes
    // ahead. Just an explicit false stops it.
    const run = (data: PlannerDraft) => before?.(data, timeOf()) !== false && patchPadRecord(data, ns, id, change)
    return step(book, label, false, run, { accepts: (done) => done })
  }

  return {
    create(book: string, pad: NewPad): MakeAnswer {
      const { loc, look = PAD_DEFAULTS.look, text = '', z, pr } = pad
      // The default size depends on where the pad goes: one for the desk, another for any other
      // place.
      const sz = pad.sz ?? (loc.on === 'desk' ? PAD_DEFAULTS.deskSize : PAD_DEFAULTS.paperSize)
      const made = make(book, 'make', pad, (data, now) =>
        addPad(data, padNamespaceAt(now, pad.tz), pad.id ?? newId(), {
          loc,
          sz,
          look,
          text,
          t: toIsoSeconds(now),
          z,
          pr,
        }),
      )
      // A refused pad is not counted, neither by look, place and size nor as a first use.
      if (!made.ok) return made
      for (const name of [`create/${look}`, `place/${placeKind(loc)}`, `size_use/${sz}`]) usageCount(`pad.${name}`)
      usageFirstUse('pad')
      return made
    },

    createDeco(book: string, deco: NewDeco): MakeAnswer {
      const { loc, k, s = 100, r, z, pr } = deco
      const made = make(book, 'makeDeco', deco, (data, now) =>
        addDeco(data, decoNamespaceAt(now, deco.tz), deco.id ?? newId(), { loc, k, s, t: toIsoSeconds(now), r, z, pr }),
      )
      if (!made.ok) return made
      usageCount(`sticker.place/${k}`)
      usageStage('sticker', 'place')
      usageFirstUse('sticker')
      return made
    },

    move(book: string, ns: string, id: string, loc: PadLoc, z?: number, before?: BeforeCheck): boolean {
      // `z` enters the patch when it was given, 0 included. Otherwise the spread adds no key at
      // all and the patch does not mention the stacking order.
      const moved = (pad: ExtRecord) => ({ loc: mergeLoc(pad.loc, loc), ...(z !== undefined && { z }) })
      return patch(book, 'move', [ns, id], moved, before)
    },

    /** Shows a pad beside the planner on every day ("pin"), or on one. */
    pin(book: string, ns: string, id: string, at: PageKey): boolean {
      usageCount(at === 'pin' ? 'pad.pin' : 'pad.unpin')
      return patch(book, 'change', [ns, id], (pad) => {
        const read = normalizePad(pad)
        // Null makes `patch` answer false: a pad that is not on the desk cannot be pinned, and one
        // that is already at this place needs no step.
        if (read.where !== 'desk' || read.at === at) return null
        // A stored `loc` that is no record spreads to nothing, and `at` and `on` then still give a
        // usable place. They come last so that they win over the stored values.
        return { loc: moveLocTo({ ...(isRecord(pad.loc) && pad.loc), at, on: 'desk' }, at) }
      })
    },

    /** A field that is null is removed. */
    change(book: string, ns: string, id: string, fields: ExtRecord): boolean {
      // The fields are not compared with the stored ones, so the caller decides whether there is
      // anything to change.
      if (!patch(book, 'change', [ns, id], () => fields)) return false
      // Any value but true counts as unfolding, also the null that removes the field.
      if (fields.fold !== undefined) usageCount(fields.fold === true ? 'pad.fold' : 'pad.unfold')
      if (typeof fields.sz === 'string') usageCount(`pad.size_use/${fields.sz}`)
      return true
    },

    align(book: string, ns: string, id: string, align: string): boolean {
      // Values other than `c` and `r` become null, which removes the field. A pad without `al`
      // that is given such a value compares null with null and makes no step.
      const al = align === 'c' || align === 'r' ? align : null
      return patch(book, undoLabel('align'), [ns, id], (pad) => ((pad.al ?? null) === al ? null : { al }))
    },

    textSize(book: string, ns: string, id: string, size: string): boolean {
      // The size passes through `normalizePad` as if it were a pad, and so does the stored one
      // below. A size that does not survive that is treated as none, and both sides are compared
      // in the same form.
      const tsz = normalizePad({ tsz: size }).tsz ?? null
      return patch(book, 'change', [ns, id], (pad) => ((normalizePad(pad).tsz ?? null) === tsz ? null : { tsz }))
    },

    remove(book: string, ns: string, id: string): boolean {
      // Taken before the step, because the record is gone once it has succeeded.
      const look = stored(ns, id)?.look
      const removed = step(book, 'remove', false, (data) => removeWithInk(data, ns, id))
      if (removed) usageCount(`pad.delete/${typeof look === 'string' ? look : UNKNOWN}`)
      return removed
    },

    moveDeco: (book: string, ns: string, id: string, fields: ExtRecord, before?: BeforeCheck): boolean =>
      patch(book, 'moveDeco', [ns, id], () => fields, before),

    changeDeco: (book: string, ns: string, id: string, fields: ExtRecord): boolean =>
      patch(book, 'changeDeco', [ns, id], () => fields),

    removeDeco(book: string, ns: string, id: string): boolean {
      const k = stored(ns, id)?.k
      const removed = step(book, 'removeDeco', false, (data) => removePadRecord(data, ns, id))
      if (removed) usageCount(`sticker.remove/${typeof k === 'string' ? k : UNKNOWN}`)
      return removed
    },

    /** Gives pads beside the planner the places that the host has found for them. */
    applyDeskPlacements(book: string, places: readonly DeskPlacement[], days: DeskDays = {}): boolean {
      return step(book, 'move', false, (data) => applyDeskPlacementsIn(data, places, days))
    },

    gatherLostStickers: (book: string, today: DayKey): boolean =>
      step(book, 'moveDeco', false, (data) => gatherLostStickersIn(data, today)),

    /** Stores typed text. When its pad was deleted meanwhile it becomes a new one, however full the month is. */
    endWriting(book: string, draft: PadDraft, options: Timed & { newId?: string; scope?: string } = {}): WritingEnd {
      const write = (data: PlannerDraft): WritingEnd => {
        // A deleted pad gives undefined here, which equals no text, so its writing goes on to
        // `padEditTarget`.
        if (extRecord(data, draft.ns, draft.id)?.text === draft.text) return 'unchanged'
        const target = padEditTarget(data, draft, timeOf(options), options.newId ?? newId(), options.tz)
        const { ns, id } = target
        if (target.kind === 'patch') return patchPadRecord(data, ns, id, target.patch) ? 'patched' : 'discarded'
        // A record that is already under this id is not overwritten, and a namespace that does not
        // look like one for pads is not written to.
        if (!PAD_NS_RE.test(ns) || extRecord(data, ns, id)) return 'discarded'
        // Set directly instead of through `addPad`, whose refusal would lose the typed text.
        extSet(data, ns, id, target.record)
        return 'kept'
      }
      // The caller's scope goes along just for text patched into an existing pad. A pad made anew
      // gets null.
      const scope = (end: WritingEnd) => (end === 'patched' ? (options.scope ?? null) : null)
      return step(book, 'write', 'discarded', write, { typing: true, scope })
    },

    /** The lines that find a row become tasks of the day; a pad without words left goes. */
    toTasks(book: string, ns: string, id: string, day: DayKey, options: ToTasksOptions = {}): ToTasksPlan | null {
      usageCount('pad.to_task')
      return step(book, 'toTasks', null, (data) => {
        // Pad and day are read from the store's state, and the draft `data` takes the writes.
        const pad = stored(ns, id)
        if (!pad) return null
        const before = kernel.get().data
        const { text } = normalizePad(pad)
        const plan = padTextToTasks({
          ...options,
          padId: id,
          text,
          day,
          data: before,
          period: openPeriod(kernel),
          newId,
        })
        // Returned before the first write, so the caller can show the notice while pad and day
        // stay as they were.
        if (plan.disabled || plan.notice.key === 'toTasksNoRow') return plan
        const face = dailyFaceKind(dayFaceOf(before, day))
        editDayRecord(data, day, (record) => {
          for (const task of plan.tasks)
            addTaskAtRow(record, task, task.row, options.mode, face, partnerTaskIds(data.ext), currentHandFontId())
        })
        // Null means that no words are left. Otherwise the pad stays and keeps what found no row.
        if (plan.remaining === null) removeWithInk(data, ns, id)
        else patchPadRecord(data, ns, id, { text: plan.remaining })
        return plan
      })
    },

    /** A task becomes a pad beside its day. `removeTask` takes out one that is shared or repeats. */
    fromTask(
      book: string,
      day: DayKey,
      taskId: string,
      options: FromTaskOptions & Timed & { readonly removeTask?: (data: PlannerDraft) => void } = {},
    ): TaskToPadPlan | null {
      usageCount('task.to_pad')
      return step(book, 'fromTask', null, (data) => {
        const before = kernel.get().data
        const task = taskOn(before, day, taskId)
        // A task that is missing or holds nothing but spaces makes no pad.
        if (!task?.text.trim()) return null
        const plan = taskToPadPlan(before, task, day, { ...options, now: toIsoSeconds(timeOf(options)), newId })
        if (plan.refused) return plan
        // The pad is added before the task is taken out. When the add is refused, the task is
        // still there.
        if (plan.item && !addPad(data, plan.ns, plan.id, plan.item).ok) return null
        if (options.removeTask) options.removeTask(data)
        else deleteTasksIn(data, day, [taskId])
        return plan
      })
    },
  }
}

/**
 * Ink on a pad is filed under `p:` and the pad's id, such as `p:A` for pad `A`. It goes in the
 * same step as the record, and a pad that was not there leaves the ink alone.
 */
function removeWithInk(data: PlannerDraft, ns: string, id: string): boolean {
  if (!removePadRecord(data, ns, id)) return false
  deleteInkOfTarget(data, `p:${id}`)
  return true
}

/**
 * The order of the tests matters: a pinned pad counts as `pin` even though it lies on the desk. A
 * pad at `d:2026-03-02` counts as `day` on the desk and as `page` otherwise.
 */
function placeKind({ at, on }: PadLoc): string {
  if (at === 'pin') return 'pin'
  if (at.startsWith('cover') || at.startsWith('c:')) return 'cover'
  return on === 'desk' ? 'day' : 'page'
}
