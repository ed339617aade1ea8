// Everything that is written on inserted pages: notes, lists, plans and the budget. The first writing makes the page.
import { settled } from '../../core/base/produce.ts'
import { toIsoSeconds } from '../../core/calendar/local-dates.ts'
import { addTaskFromText, carryTaskTo } from '../../core/edits/move.ts'
import {
  clearInsertRow,
  type FieldAlign,
  type FieldResult,
  markPlanPageNs,
  patchInsertPage,
  removeLedgerRecord,
  saveLedgerConfig,
  setInsertFieldAlign,
  setLedgerRecord,
  writeInsertField,
} from '../../core/inserts/fields.ts'
import {
  nextInsertTaskMark,
  setInsertItemDue,
  setInsertItemMark,
  setInsertItemProgress,
  type TaskResult,
  writeInsertTask,
} from '../../core/inserts/insert-tasks.ts'
import { alignFieldKey, type InsertKind, type NoteLook } from '../../core/inserts/kinds.ts'
import {
  createInsertPageAt,
  deleteInsertPage,
  findInsertPage,
  type MadePage,
  type PageRequest,
} from '../../core/inserts/pages.ts'
import { ledgerRecord } from '../../core/ledger/records.ts'
import type { LedgerKind } from '../../core/ledger/rows.ts'
import { isDayForcedShown, setDayShownIn } from '../../core/page-plan/hidden-days.ts'
import { extRecord } from '../../core/records/ext-bag.ts'
import type { DayKey, ExtRecord, Mark, PlannerDraft } from '../../core/records/types.ts'
import { usageCount, usagePageEdit } from '../../core/usage/usage.ts'
import { stepLabels } from '../history/step-label.ts'
import { asSeen } from '../as-seen.ts'
import { type ActionContext, openPeriod } from './context.ts'
import { countMark } from './marks.ts'
import { undoLabel } from '../history/labels.ts'
import { settingsOfFirstAmount } from './first-amount.ts'
import { guardedStep, isOpenAndEditable } from './guard.ts'

/**
 * ledgerSub and ledgerSubRemoved share their wording but stay separate ids, one for saving a
 * regular payment and one for removing it.
 */
const insertLabel = stepLabels({
  insertTask: ['속지 할 일', 'Insert Task'],
  insertMark: ['속지 할 일 표시', 'Insert Task Mark'],
  insertProgress: ['속지 진행률', 'Insert Progress'],
  insertDue: ['속지 할 일 기한', 'Insert Task Due Date'],
  ledgerRow: ['가계부 줄 지우기', 'Clear Budget Row'],
  ledgerSubRemoved: ['정기 결제', 'Regular Payment'],
  sendToDay: ['할 일로 보내기', 'Send to Tasks'],
  removeInsert: ['속지 지우기', 'Delete Insert'],
  addInsert: ['속지 더하기', 'Add Insert'],
  insertWrite: ['속지 쓰기', 'Write in Insert'],
  ledgerPen: ['가계부 글자 색', 'Budget Text Color'],
  ledgerSub: ['정기 결제', 'Regular Payment'],
  ledgerKind: ['가계부 종류', 'Budget Row Type'],
  ledgerCfg: ['가계부 설정', 'Budget Settings'],
  ledgerRec: ['가계부 기록', 'Budget Record'],
  ledgerMove: ['가계부 줄 옮기기', 'Move Budget Row'],
  ledgerCat: ['가계부 카테고리', 'Budget Category'],
  ledgerNoSpend: ['무지출 데이', 'No-Spend Day'],
  ledgerOrder: ['정기 줄 차례', 'Regular Order'],
  ledgerQuick: ['가계부 새 줄', 'New Budget Row'],
})

/**
 * All of these may be left out: the time then comes from the kernel's clock and the id from newId,
 * while a missing timeZone is passed on as undefined.
 */
export interface InsertWriteOptions {
  readonly now?: Date
  /** The id of a page that the writing makes. */
  readonly id?: string
  readonly timeZone?: string
}

interface FieldWriting {
  readonly align?: FieldAlign
  readonly typing?: boolean
  /** Of the entry that begins in a ledger's row. */
  readonly kind?: LedgerKind
}

/** The planner comes first in every action; one that is not open takes none, and the answer says so. */
export function insertActions(context: ActionContext) {
  const { kernel, newId } = context
  const step = guardedStep(context, insertLabel)
  const timeOf = ({ now }: InsertWriteOptions) => now ?? new Date(kernel.env.now())

  // Without options.id a new id is asked for on every call, even when the target's page exists and
  // the id is not needed.
  const write = (data: PlannerDraft, target: PageRequest, field: string, text: string, options: InsertWriteOptions) =>
    writeInsertField(data, target, field, text, timeOf(options), options.id ?? newId(), options.timeZone)

  /** Writes fields one after the other; the first refusal ends it, and what was written before stays. */
  function writeFields(
    data: PlannerDraft,
    target: PageRequest,
    fields: readonly (readonly [field: string, text: string])[],
    options: InsertWriteOptions,
  ): FieldResult {
    // The target is replaced as soon as a write names its page, so the fields after it go to that
    // page.
    let request = target
    // With no fields at all this is the answer: fine, and no page made.
    let first: FieldResult = { ok: true, made: false }
    for (const [at, [field, text]] of fields.entries()) {
      const result = write(data, request, field, text, options)
      if (!result.ok) return result
      // The first field's result answers for the whole run; later results matter when they refuse
      // or name a page.
      if (at === 0) first = result
      // Without this the next field would still go out with the original target, which has no page
      // id when the page was just made.
      if (result.id) request = { ...request, page: result.id }
    }
    return first
  }

  // Asks about the stored data, not the draft, so an amount written in the running mutation is not
  // seen. Until bringFirstAmountRule has been called the answer is null and amounts are written
  // with no settings beside them.
  const firstAmountSettings = () => settingsOfFirstAmount(kernel.get().data)

  // Makes the save action for one label. The change is either the record itself or a function that
  // builds it from the old one; the function runs inside the mutation, so it works on what the
  // draft holds then, or on null.
  const saveRecord =
    (label: Parameters<typeof insertLabel>[0]) =>
    (book: string, id: string, change: ExtRecord | ((old: ExtRecord | null) => ExtRecord), typing = false): boolean =>
      step(
        book,
        label,
        false,
        (data) => {
          const record = typeof change === 'function' ? change(settled(ledgerRecord(data, id))) : change
          // An amt or mb of 0 counts as no amount and brings no settings.
          const settings = record.amt || record.mb ? firstAmountSettings() : null
          // Saved in the same mutation as the record, so one undo takes back both.
          if (settings) saveLedgerConfig(data, settings, toIsoSeconds(new Date(kernel.env.now())))
          return setLedgerRecord(data, id, record)
        },
        { typing },
      )

  return {
    writeField(
      book: string,
      target: PageRequest,
      field: string,
      text: string,
      options: InsertWriteOptions & FieldWriting = {},
    ): FieldResult | null {
      // Counted before the guard, so a refused write counts as well. A page that does not exist
      // yet is counted under an empty id.
      usagePageEdit(target.k, target.page ?? '')
      const { id = newId(), timeZone, align, kind, typing = true } = options
      return step<FieldResult | null>(
        book,
        'insertWrite',
        null,
        (data) => {
          // Only amount fields ask for settings: "la3" matches, a name without a digit after "la"
          // does not, and neither does an amount of nothing but spaces.
          const settings = /^la\d/.test(field) && text.trim() ? firstAmountSettings() : null
          const result = writeInsertField(data, target, field, text, timeOf(options), id, timeZone, align, kind)
          // A refused write must not leave settings behind for an amount that was never stored.
          if (settings && result.ok) saveLedgerConfig(data, settings, toIsoSeconds(timeOf(options)))
          return result
        },
        { typing },
      )
    },
    writeAlign(book: string, target: PageRequest, field: string, align: FieldAlign): boolean {
      // The label comes from the shared undo labels instead of this group's own, which the guarded
      // step accepts as an object.
      return step(book, undoLabel('align'), false, (data) => setInsertFieldAlign(data, target, field, align))
    },
    /** Takes empty lines off the end of a field when it is left. */
    trimField(book: string, page: string | undefined, field: string): void {
      const text = page && findInsertPage(kernel.get().data, page)?.item[field]
      // stepCleanup does not check the planner as step does, so it is checked here. A field that
      // was never written has no text and ends here too.
      if (typeof text !== 'string' || !isOpenAndEditable(kernel, book)) return
      // Only line breaks go, spaces stay: "a \n\n" becomes "a ". A space on the last line keeps
      // the breaks before it.
      const trimmed = text.replace(/[\r\n]+$/, '')
      if (trimmed === text) return
      // When nothing but line breaks was there, the field is removed together with its alignment,
      // which would otherwise be left without a text.
      context.stepCleanup((data) =>
        patchInsertPage(data, page!, trimmed ? { [field]: trimmed } : { [field]: null, [alignFieldKey(field)]: null }),
      )
    },

    writeTask(
      book: string,
      target: PageRequest,
      row: number,
      text: string,
      options: InsertWriteOptions = {},
    ): TaskResult {
      usagePageEdit(target.k, target.page ?? '')
      // Two separate ids, since one writing can make both the page and the task on it.
      const ids = { page: options.id ?? newId(), task: newId() }
      return step<TaskResult>(
        book,
        'insertTask',
        { ok: false },
        (data) => writeInsertTask(data, target, row, text, timeOf(options), ids, options.timeZone),
        { typing: true },
      )
    },
    cycleTaskMark(book: string, ns: string, id: string): boolean {
      // The next mark is worked out from the mark as seen before the step. A missing mark, or one
      // that is not an integer, counts as 0, so the cycle starts from there.
      const mark = asSeen(kernel, (data) => extRecord(data, ns, id)?.mark as Mark | undefined)
      return step(book, 'insertMark', false, (data) =>
        setInsertItemMark(data, ns, id, nextInsertTaskMark(Number.isInteger(mark) ? mark! : 0)),
      )
    },
    setTaskMark(book: string, ns: string, id: string, mark: Mark): boolean {
      // Counted here because the caller names the mark; cycleTaskMark does not count.
      countMark(mark)
      return step(book, 'insertMark', false, (data) => setInsertItemMark(data, ns, id, mark))
    },
    /** Null switches the progress off. */
    taskProgress(book: string, ns: string, id: string, percent: number | null): boolean {
      return step(book, 'insertProgress', false, (data) => setInsertItemProgress(data, ns, id, percent))
    },
    setInsertTaskDue(
      book: string,
      ns: string,
      id: string,
      due: DayKey | null,
      options: InsertWriteOptions = {},
    ): boolean {
      return step(book, 'insertDue', false, (data) => setInsertItemDue(data, ns, id, due, timeOf(options)))
    },

    clearLedgerRow(book: string, page: string, row: number): boolean {
      return step(book, 'ledgerRow', false, (data) => clearInsertRow(data, page, row))
    },
    setLedgerKind(
      book: string,
      target: PageRequest,
      row: number,
      value: string,
      options: InsertWriteOptions = {},
    ): FieldResult | null {
      // The row number is part of the field name, so the kind of row 3 is written to "lk3".
      return step<FieldResult | null>(book, 'ledgerKind', null, (data) =>
        write(data, target, `lk${row}`, value, options),
      )
    },
    /** The colour ("pen") or category ("cat") of several rows. */
    paintLedgerRows(
      book: string,
      target: PageRequest,
      rows: readonly number[],
      what: 'pen' | 'cat',
      value: string,
      options: InsertWriteOptions = {},
    ): FieldResult | null {
      const [field, label] = what === 'pen' ? (['lp', 'ledgerPen'] as const) : (['lc', 'ledgerCat'] as const)
      // Rows 2 and 5 with "pen" give lp2 and lp5, both with the same value. They are written in
      // one step, so one undo restores all the rows.
      const fields = rows.map((row) => [`${field}${row}`, value] as const)
      return step<FieldResult | null>(book, label, null, (data) => writeFields(data, target, fields, options))
    },
    setLedgerNoSpend(
      book: string,
      target: PageRequest,
      on: boolean,
      options: InsertWriteOptions = {},
    ): FieldResult | null {
      const { id = newId(), timeZone } = options
      return step<FieldResult | null>(book, 'ledgerNoSpend', null, (data) =>
        markPlanPageNs(data, target, on, timeOf(options), id, timeZone),
      )
    },
    /** Takes the mark off all of a day's sheets: any one of them would keep it on the day. */
    clearLedgerNoSpend(book: string, pages: readonly string[]): void {
      // The answer is undefined whether the marks were taken off or the planner was not open, so
      // the caller learns nothing of a refusal. All sheets share one step and get their marks back
      // together.
      step(book, 'ledgerNoSpend', undefined, (data) =>
        pages.forEach((page) => patchInsertPage(data, page, { ns: null })),
      )
    },
    /** Fills new rows: their values first, then what is emptied. */
    quickLedgerRow(
      book: string,
      target: PageRequest,
      row: Readonly<Record<string, string | null>>,
      options: InsertWriteOptions = {},
    ): FieldResult | null {
      // Sorting makes the order independent of how the row object was built. It is an order of
      // text, so "la10" comes before "la2". Null turns into an empty text, which is how a field is
      // cleared here.
      const fields = Object.keys(row)
        .sort()
        .map((field) => [field, row[field] ?? ''] as const)
      // For { la4: null, lc4: 'x' } this gives lc4 first and la4 last. The first field is then a
      // filled one whenever there is one, and its result is what writeFields answers.
      const ordered = [...fields.filter(([, text]) => text), ...fields.filter(([, text]) => !text)]
      return step<FieldResult | null>(book, 'ledgerQuick', null, (data) => {
        // One filled amount among the fields is enough. The settings are fetched once, however
        // many amounts the row has.
        const settings = ordered.some(([field, text]) => /^la\d/.test(field) && text) ? firstAmountSettings() : null
        const result = writeFields(data, target, ordered, options)
        if (settings && result.ok) saveLedgerConfig(data, settings, toIsoSeconds(timeOf(options)))
        return result
      })
    },
    /** No step of its own: undoing that would bring the rows back, only to have them folded again. */
    compactLedgerRows(book: string, page: string, patch: ExtRecord): boolean {
      // The guard is asked here because this goes past step; a planner that is not open answers
      // false.
      return isOpenAndEditable(kernel, book) && context.stepCleanup((data) => patchInsertPage(data, page, patch))
    },
    // The caller works out the patch with all the fields that change places. It is applied in one
    // piece, so an undo cannot leave a row half moved.
    moveLedgerRow(book: string, page: string, patch: ExtRecord): boolean {
      return step(book, 'ledgerMove', false, (data) => patchInsertPage(data, page, patch))
    },
    // The order is kept as a ledger record under the fixed id "so", so saving it again writes to
    // the same record.
    saveLedgerOrder: (book: string, record: ExtRecord): boolean => saveRecord('ledgerOrder')(book, 'so', record),
    saveLedgerSub: saveRecord('ledgerSub'),
    saveLedgerRec: saveRecord('ledgerRec'),
    deleteLedgerSub(book: string, id: string): boolean {
      return step(book, 'ledgerSubRemoved', false, (data) => removeLedgerRecord(data, id))
    },
    saveLedgerCfg(book: string, settings: ExtRecord, options: InsertWriteOptions = {}): boolean {
      return step(book, 'ledgerCfg', false, (data) => {
        const { open, sg, cl } = settings
        // An opening value of 0 does not count, and for cl one entry with a b is enough: [{ b: 0
        // }, { b: 200 }] is an amount.
        const hasAmount = open || sg || (Array.isArray(cl) && cl.some(({ b }) => b))
        // The given settings are spread last and win over those of the first amount. Spreading
        // null adds nothing.
        const change = { ...(hasAmount ? firstAmountSettings() : null), ...settings }
        saveLedgerConfig(data, change, toIsoSeconds(timeOf(options)))
        return true
      })
    },

    /** Writes the text as a task on a day; answers its id. */
    sendToDay(book: string, day: DayKey, text: string): string | null {
      // The id is made beforehand but returned only when the task was added; null stands for a
      // refused text as well as for a planner that is not open.
      const id = newId()
      return step<string | null>(book, 'sendToDay', null, (data) =>
        addTaskFromText(data, openPeriod(kernel), day, text, id) ? id : null,
      )
    },
    /** Moves a task of a day to another day. */
    moveTask(book: string, from: DayKey, task: string, to: DayKey): boolean {
      // Day keys are compared as text, which works because year, month and day stand in that
      // order: from '2026-03-02' to '2026-03-04' is "next". The same day counts as "other".
      usageCount(`task.move/${to > from ? 'next' : to < from ? 'past' : 'other'}`)
      return step(book, undoLabel('moveTask'), false, (data) => carryTaskTo(data, openPeriod(kernel), from, task, to))
    },
    /** With everything on it. */
    deletePage(book: string, page: string): boolean {
      // The kind has to be read before the step, as the page is gone afterwards. An unknown page
      // is not counted.
      const kind = findInsertPage(kernel.get().data, page)?.item.k
      if (typeof kind === 'string') usageCount(`insert.remove/${kind}`)
      return step(book, 'removeInsert', false, (data) => deleteInsertPage(data, page))
    },
    /** One more page after the day's own. */
    addOne(
      book: string,
      day: DayKey,
      kind: InsertKind,
      options: Omit<InsertWriteOptions, 'id'> & { readonly look?: NoteLook } = {},
    ): MadePage | null {
      usageCount(`insert.add/${kind}`)
      // The options have no id by type, so the page gets a new one; they are passed on whole
      // because look is among them.
      return step<MadePage | null>(book, 'addInsert', null, (data) =>
        createInsertPageAt(data, day, kind, timeOf(options), newId(), options),
      )
    },
    /** Shows a day that its weekday hides, or hides it again. */
    setShown(book: string, day: DayKey, on: boolean): boolean {
      // Nothing is written when the day already has the wanted state, so no undo step appears that
      // changes nothing. The answer is then false, as for a planner that is not open.
      if (isDayForcedShown(kernel.get().data, day) === on) return false
      return step(book, undoLabel(on ? 'writeDay' : 'hideDay'), false, (data) => setDayShownIn(data, day, on))
    },
  }
}
