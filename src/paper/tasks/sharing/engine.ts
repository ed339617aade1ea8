// Keeps the copies of shared tasks in step. Nothing ties planners together but the tasks themselves: the engine notices that one copy
// was edited and writes what they agree on into the others.
import { remembered } from '../../../core/base/produce.ts'
import { randomUuid } from '../../../core/base/ids.ts'
import { editedKeys } from '../../../core/base/tables.ts'
import { addDaysToKey } from '../../../core/calendar/day-key.ts'
import { bookHasDay } from '../../../core/calendar/period.ts'
import type { CarryOptions } from '../../../core/edits/carry.ts'
import { editTask, taskOn } from '../../../core/edits/day.ts'
import { keepsItsId, renameTask } from '../../../core/edits/repeats.ts'
import { deleteTasksIn, isBlankLine } from '../../../core/edits/tasks.ts'
import { hasPageForTasks } from '../../../core/page-plan/faces.ts'
import { isDayHidden } from '../../../core/page-plan/hidden-days.ts'
import type { BookEntry, DayKey, PlannerData, PlannerDraft, Task } from '../../../core/records/types.ts'
import { carriesOver } from '../../../core/tasks/carry.ts'
import {
  isSharedTask,
  plannerLabel,
  plannersInOrder,
  sameSharedCopy,
  saysTheSame,
  sharedCopiesOf,
  sharedCopyOf,
  sharedKey,
  SharedTaskIndex,
  sharedFieldsOf,
  splitSharedKey,
} from '../../../core/tasks/shared.ts'
import {
  addSharedCopyIn,
  putBackCopyIn,
  reconcileSharedTask,
  removeCopyIn,
  sharedCarriedCopies,
  shareTaskIn,
  startSharing,
  takeOutCopyIn,
  writeSettledTask,
} from '../../../core/tasks/shared-settle.ts'
import { sharedTaskText } from '../../../core/tasks/shared-texts.ts'
import { isTaskEditKey } from '../../../store/edit-keys.ts'
import { isEditable } from '../../../store/kernel.ts'
import type { PlannerStore } from '../../../store/planner-store.ts'
import type { CrossEffect } from '../../../store/types.ts'
import { editStore, onEditKeyChange } from '../../../ui/state/editing.ts'
import { nobodyElse, type SharedTaskEngine, sharedOthersStore, type ShareTarget } from './running.ts'

/** So often a task is tried again that was changed while it was being written. */
const RETRIES = 3

/**
 * One task together with the planner it stands in. Removals and additions keep lists of these so
 * that undo and redo can act on the very copies that a step touched.
 */
interface PlacedCopy {
  readonly book: string
  readonly task: Task
}

/**
 * Planner ids are compared without regard to case. The index is keyed by the upper-case form, so
 * every id goes through here before a lookup, while `entry.id` keeps its own spelling for calls to
 * the store.
 */
const upper = (id: string) => id.toUpperCase()

/** A copy whose line is empty says nothing to the others. */
const speaks = (task: Task | undefined) => isSharedTask(task) && !isBlankLine(task!.text)

/**
 * Built anew for each edit, so no two edits share a spare id.
 */
const carryIn = (entry: BookEntry): CarryOptions => ({ period: entry, withdraw: 'now', spareId: randomUuid() })

/**
 * Local edits, saves and written planners all end in `take`, which updates the index and queues
 * the keys whose copies changed. `settleAll` then works through the queue one key at a time, and
 * `settle` writes the agreed state into the copies that differ. Those writes go through `edit`,
 * which calls `take` again, so the index follows the engine's own changes too. Until `start` has
 * scanned the planners, `ready` is false and `take` fills the index without queueing.
 */
export function createSharedTaskEngine(store: PlannerStore): SharedTaskEngine {
  const index = new SharedTaskIndex()
  /** Keys to settle, with the planner whose word counts. */
  const queue = new Map<string, string | undefined>()
  /** Keys whose task is being written, and those whose field was left this very moment. */
  const deferred = new Set<string>()
  const leaving = new Set<string>()
  /** What the others still have of tasks whose line was emptied and is written anew. */
  const rewritten = new Map<string, { readonly book: string; readonly text: string }>()
  /** The planners to which undo or redo brought back a task. */
  const returned = new Map<string, string>()
  // Counts disturbed rounds in a row for a key. An entry goes as soon as a round finds nothing to
  // write, runs undisturbed or gives up.
  const retries = new Map<string, number>()
  // Promises still running. `idle` waits until this set and the queue are empty.
  const work = new Set<Promise<unknown>>()
  let ready = false
  let disposed = false
  // True from the moment a settling run is scheduled until it has emptied the queue, so that a
  // second run never starts beside it.
  let working = false

  const state = store.getState
  const openId = () => (state().dataOf === null ? null : upper(state().dataOf!))
  const takesEdits = () => isEditable(state())
  const isReadable = (entry: BookEntry) => !entry.isSample && !Object.hasOwn(state().unreadableBooks, entry.id)
  const inOrder = remembered((books: readonly BookEntry[]) => plannersInOrder(books.filter((entry) => !entry.isSample)))
  const planners = () => inOrder(state().library.books)
  // Samples and unreadable planners are not found here, which is why `edit` answers null for them.
  const entryOf = (id: string) => planners().find((entry) => upper(entry.id) === upper(id) && isReadable(entry))
  const holders = (key: string) => planners().filter((entry) => isReadable(entry) && index.copy(upper(entry.id), key))

  // Keeps the promise in `work` until it ends. The empty catch stops a failure from surfacing as
  // an unhandled rejection; a caller who awaits the returned promise still gets the error.
  function track<Result>(promise: Promise<Result>): Promise<Result> {
    const done = promise.finally(() => work.delete(done))
    work.add(done)
    done.catch(() => {})
    return done
  }

  // The index

  function take(id: string, data: PlannerData, days?: readonly DayKey[]): void {
    // With `days` given, the index replaces what it knows of those days alone; without them it
    // takes in the whole planner.
    const changed = index.set(upper(id), sharedCopiesOf(data, days), days && new Set(days))
    if (!changed.length) return
    publish()
    if (ready) for (const key of changed) enqueue(key)
  }

  function forget(id: string): void {
    // The planners that remain may have to agree anew, so the keys this one held are queued as
    // well.
    const keys = index.drop(upper(id))
    if (ready) for (const key of keys) enqueue(key)
    if (keys.length) publish()
  }

  async function scan(entry: BookEntry): Promise<void> {
    const data = await store.peekBook(entry.id, { needle: '"st"' }).catch(() => null)
    // The engine may have been disposed of while the planner was being read.
    if (disposed) return
    if (data) take(entry.id, data)
    else forget(entry.id)
  }

  // Shows, for the open planner's tasks, the covers and names of the other holders. Both lists run
  // in the same planner order, and a task that nobody else holds gets no entry.
  function publish(): void {
    const open = openId()
    const others: Record<string, number[]> = {}
    const names: Record<string, string[]> = {}
    for (const key of open === null ? [] : index.keys()) {
      if (!index.copy(open!, key)) continue
      const elsewhere = holders(key).filter((entry) => upper(entry.id) !== open)
      if (!elsewhere.length) continue
      others[key] = elsewhere.map(({ cover }) => cover)
      names[key] = elsewhere.map(({ name }) => plannerLabel(name))
    }
    const next = { others, names }
    // Compared by content, because `next` is a new object every time and would otherwise notify
    // its subscribers after each call. The `true` replaces the whole state, so keys that are no
    // longer shared vanish.
    if (JSON.stringify(next) !== JSON.stringify(sharedOthersStore.getState())) sharedOthersStore.setState(next, true)
  }

  /** Edits a planner, open or not, and takes in what became of its shared tasks. Null when it cannot be edited. */
  async function edit(
    id: string,
    days: readonly DayKey[],
    change: (data: PlannerDraft, entry: BookEntry) => void,
  ): Promise<PlannerData | null> {
    // Just the days named are read back into the index, so a change that can reach the following
    // day, such as a carried task, must name both days.
    const entry = entryOf(id)
    const data = entry ? await store.editBook(entry.id, (draft) => change(draft, entry)) : null
    if (data) take(id, data, days)
    return data
  }

  // Settling

  function enqueue(key: string, prefer?: string): void {
    // A call without a preference keeps the one already waiting; a call with one replaces it. So
    // when `onLocalEdit` queues a key for the open planner and `take` then queues it again, the
    // open planner's word still counts.
    queue.set(key, prefer ?? queue.get(key))
    if (working || disposed) return
    working = true
    void track(settleAll())
  }

  async function settleAll(): Promise<void> {
    // Waits for the current turn to finish, so that several edits made in one go are settled
    // together.
    await new Promise((resolve) => setTimeout(resolve))
    while (queue.size && !disposed) {
      const [key, prefer] = queue.entries().next().value!
      // Taken out before settling, so that a key queued again during the work stays in the queue
      // for another round.
      queue.delete(key)
      try {
        await settle(key, prefer)
      } catch (error) {
        // One task that fails must not keep the rest of the queue from being settled.
        console.warn('[shared tasks] could not be brought into step', error)
      }
    }
    // Nothing is awaited between the last look at the queue and this line, so no key can slip in
    // that would find `working` still true and be left lying.
    working = false
  }

  const isWritten = (key: string) => upper(editStore.getState().key ?? '') === `T|${key}`

  async function settle(key: string, prefer?: string): Promise<void> {
    // Nothing is settled under the writer's hands. The key waits in `deferred` until the field is
    // left, and the handler of the edit key queues it again.
    if (leaving.has(key) || isWritten(key)) return void deferred.add(key)
    if (!takesEdits()) return
    const [day, id] = splitSharedKey(key)
    // The open planner is read straight from the state, since its latest edits may not have
    // reached the index yet.
    index.set(openId()!, sharedCopiesOf(state().data, [day]), new Set([day]))
    const copies = holders(key).map((entry) => ({ book: entry.id, copy: index.copy(upper(entry.id), key)! }))
    const home = returned.get(key)
    const own = home && index.copy(home, key)
    returned.delete(key)
    // A copy that came back here still carries the shared text in `st`. If that says "Buy milk"
    // while a copy elsewhere now reads "Call the plumber", the two are different tasks: the
    // returned one loses its tie instead of overwriting the other. Blank lines elsewhere do not
    // count as another task.
    if (own && copies.some(({ copy }) => copy !== own && !isBlankLine(copy.text) && !saysTheSame(own.st, copy.text))) {
      // Meanwhile its line elsewhere was given to another task.
      await edit(home, [day], (data) => void editTask(data, day, id, (task) => void (task.st = '')))
      return
    }
    // Undefined when the preferred planner no longer holds a copy; the reconciling then goes
    // without a preference.
    const preferred = copies.find(({ book }) => prefer !== undefined && upper(book) === upper(prefer))?.book
    const agreed = reconcileSharedTask(copies, preferred)
    // There is nothing to agree on, so the count of tries starts afresh.
    if (!agreed) return void retries.delete(key)

    let changedMeanwhile = false
    for (const book of agreed.written) {
      // The copy the agreement was based on. Inside the edit it is compared with what the planner
      // holds by then, and the agreed state is written only if the two still match.
      const known = copies.find((held) => held.book === book)!.copy
      const data = await edit(book, [day, addDaysToKey(day, 1)], (draft, entry) => {
        const copy = sharedCopyOf(taskOn(draft, day, id))
        // What somebody wrote there in the meantime is not overwritten.
        if (copy && sameSharedCopy(copy, known)) writeSettledTask(draft, day, id, agreed, carryIn(entry))
        else changedMeanwhile = true
      })
      // A planner that cannot be edited leaves the index, so it no longer counts as a holder.
      // After a clash the planner is read in whole, not just for the two days.
      if (!data) forget(book)
      else if (changedMeanwhile) take(book, data)
    }
    publish()
    const { mark, strike = false } = agreed
    // True when some copy had another mark or strike than the one agreed on. An absent `cx` counts
    // as not struck. If the agreed mark carries over, the carried copies may have to be tied
    // together too.
    const reopened = copies.some(({ copy }) => copy.mark !== mark || (copy.cx === true) !== strike)
    if (reopened && carriesOver({ mark, cx: strike })) await shareCarried(day, id)

    // With `RETRIES` at 3, disturbed rounds count 1, 2 and 3 and are queued again; a fourth in a
    // row makes 4 and the key is dropped until something else queues it. An undisturbed round
    // gives 0 and clears the count.
    const tries = changedMeanwhile ? (retries.get(key) ?? 0) + 1 : 0
    if (!tries || tries > RETRIES) return void retries.delete(key)
    retries.set(key, tries)
    enqueue(key, prefer)
  }

  /** Whoever rubs a task out to write it again without a slip means the same one. */
  async function keepCorrected(key: string): Promise<void> {
    // The caller must have checked that `rewritten` holds the key. The tie is restored only if the
    // new line says the same as the old shared text; a line with other words stays a task of its
    // own.
    const [day, id] = splitSharedKey(key)
    const { book, text } = rewritten.get(key)!
    rewritten.delete(key)
    await edit(book, [day], (data) => {
      const task = taskOn(data, day, id)
      if (task?.st === '' && saysTheSame(text, task.text)) editTask(data, day, id, (own) => void (own.st = text))
    })
  }

  /** Where all planners carried the task to the same day, those copies are one shared task as well. */
  async function shareCarried(day: DayKey, id: string): Promise<void> {
    const views = []
    for (const entry of holders(sharedKey(day, id))) {
      const data = await store.peekBook(entry.id).catch(() => null)
      // The carried copies are compared across all holders, so if one cannot be read none are
      // tied.
      if (!data) return
      views.push({ id: entry.id, period: entry, data })
    }
    for (const copy of sharedCarriedCopies(views, day, id))
      await edit(copy.book, [copy.day], (draft) => void startSharing(draft, copy.day, copy.id, copy.text))
  }

  // What a step does in other planners. The work starts once the step here is recorded; undo and redo wait for it.

  function turns() {
    // Makes a queue of its own for one step: each run begins when the one before has ended, even
    // if that one failed. An undo pressed while `start` is still writing therefore waits for it
    // and sees the full list of copies.
    let last: Promise<unknown> = Promise.resolve()
    return <Result>(run: () => Promise<Result>) => {
      const next = last.then(run)
      last = next.catch(() => {})
      return track(next)
    }
  }

  /** A planner that cannot be written keeps none of the others from it. */
  const inAll = async (copies: readonly PlacedCopy[], run: (copy: PlacedCopy) => Promise<unknown>) =>
    void (await Promise.all(copies.map(run)))

  function removal(day: DayKey, id: string, books: readonly string[]): CrossEffect & { start(): Promise<boolean> } {
    // The copies taken out by the latest run. Undo puts these back, and redo removes them again.
    let removed: PlacedCopy[] = []
    const inTurn = turns()
    const remove = async (earlier?: readonly PlacedCopy[]) => {
      const gone: PlacedCopy[] = []
      let complete = true
      for (const book of books) {
        const known = earlier?.find((copy) => copy.book === book)?.task
        // On redo, planners from which nothing was taken the time before are passed over.
        if (earlier && !known) continue
        let task: Task | null = null
        const data = await edit(book, [day], (draft) => void (task = removeCopyIn(draft, day, id, known))).catch(
          () => null,
        )
        // Only a planner that could not be written makes the removal incomplete. One where no copy
        // was found does not.
        if (!data) complete = false
        else if (task) gone.push({ book, task })
      }
      removed = gone
      return complete
    }
    return {
      start: () => inTurn(() => remove()),
      undo: () =>
        inTurn(() =>
          inAll(removed, ({ book, task }) => edit(book, [day], (data) => void putBackCopyIn(data, day, task))),
        ),
      redo: () => inTurn(async () => void (await remove(removed))),
    }
  }

  function adding(day: DayKey, id: string, books: readonly string[], version: number) {
    // `added` stays as it is after the start, so undo can run more than once. `takenOut` holds
    // what the latest undo really removed, and redo puts back just that.
    const added: PlacedCopy[] = []
    let takenOut: PlacedCopy[] = []
    const inTurn = turns()
    const days = [day, addDaysToKey(day, 1)]
    const add = async () => {
      // Read when its turn comes, after the step here is recorded, so it already has the id and
      // the shared fields given by that step.
      const task = taskOn(state().data, day, id)
      if (!task) return false
      let complete = true
      for (const book of books) {
        // Stays 'refused' if the change never ran, for instance because the planner could not be
        // edited.
        let answer: string = 'refused'
        const data = await edit(book, days, (draft, entry) => {
          answer = addSharedCopyIn(draft, entry, day, task, version, carryIn(entry))
        }).catch(() => null)
        const copy = data && taskOn(data, day, id)
        if (answer === 'added' && copy) added.push({ book, task: copy })
        else complete = false
      }
      if (added.length && carriesOver(task)) await shareCarried(day, id)
      return complete
    }
    return {
      start: () => inTurn(add),
      undo: () =>
        inTurn(async () => {
          // Emptied first, or a second undo would list the same copies twice.
          takenOut = []
          await inAll(added, async ({ book, task }) => {
            let copy: Task | null = null
            await edit(book, days, (draft, entry) => void (copy = takeOutCopyIn(draft, day, task, carryIn(entry))))
            // A copy that was not taken out is not remembered, so redo will not write it back.
            if (copy) takenOut.push({ book, task: copy })
          })
        }),
      redo: () =>
        inTurn(async () => {
          await inAll(takenOut, ({ book, task }) =>
            edit(book, days, (draft, entry) => void putBackCopyIn(draft, day, task, carryIn(entry))),
          )
          if (takenOut.some(({ task }) => carriesOver(task))) await shareCarried(day, id)
        }),
    }
  }

  // Reads the index, so it must be called before a deletion if the answer is needed afterwards.
  const othersHolding = (day: DayKey, id: string) =>
    holders(sharedKey(day, id))
      .map((entry) => entry.id)
      .filter((book) => upper(book) !== openId())

  /** Other planners have another task under that id, whose line this one took or which came back to its day alone. */
  const isTakenId = (day: DayKey, task: Task | undefined) =>
    !!task && !isSharedTask(task) && othersHolding(day, task.id).length > 0

  const deleteAs = (label: 'onlyHere' | 'everywhere', day: DayKey, id: string) =>
    store.stepEdit(sharingLabel(label), (data) => deleteTasksIn(data, day, [id]))

  // What happens around the engine

  function onLocalEdit(before: PlannerData, after: PlannerData): void {
    // Runs on edits of the open planner, and compares just the days that were edited. It must note
    // `returned`, `rewritten` and the preferred planner before `take` brings the index up to date.
    const open = openId()
    if (!ready || open === null) return
    const changed = editedKeys(before.days, after.days)
    for (const day of changed) {
      for (const task of after.days[day]?.tasks ?? [])
        if (speaks(task) && !speaks(taskOn(before, day, task.id))) returned.set(sharedKey(day, task.id), open)
      for (const task of before.days[day]?.tasks ?? []) {
        const now = taskOn(after, day, task.id)
        // An identical object means the task was not touched. A deleted one has no line to prefer
        // here.
        if (!isSharedTask(task) || !now || now === task) continue
        // Still tied, so the edit made here counts. If the tie is gone and the line had been
        // blank, its old shared text is kept until the field is left, when `keepCorrected`
        // compares it with the new line.
        if (isSharedTask(now)) enqueue(sharedKey(day, task.id), open)
        else if (isBlankLine(task.text)) rewritten.set(sharedKey(day, task.id), { book: open, text: task.st! })
      }
    }
    if (changed.length) take(open, after, changed)
  }

  let listed = ''
  function onChange(): void {
    const { library, unreadableBooks, dataOf } = state()
    const entries = planners().filter(isReadable)
    const now = JSON.stringify([library.books, Object.keys(unreadableBooks), dataOf])
    // Planners may be replaced by equal ones; the work below is done only if the content of the
    // list, the unreadable ones or the open planner changed.
    if (now === listed) return
    listed = now
    const ids = new Set(entries.map((entry) => upper(entry.id)))
    for (const id of index.bookIds()) if (!ids.has(id)) forget(id)
    for (const entry of entries) if (!index.has(upper(entry.id))) void track(scan(entry))
    publish()
  }

  async function start(): Promise<void> {
    for (const entry of planners().filter(isReadable)) {
      await scan(entry)
      if (disposed) return
    }
    // Set after all planners are scanned. Settling earlier would let some copies agree while
    // others were still unknown.
    ready = true
    publish()
    for (const key of index.keys()) if (index.holders(key).length > 1) enqueue(key)
  }

  let started = false
  const begin = () => {
    // Runs once, at the first moment the store is ready. It is tried on every store change and
    // once directly, since the store may be ready already.
    if (started || state().status !== 'ready') return
    started = true
    void track(start())
  }
  const stops = [
    store.subscribe((now, before) => {
      begin()
      const same =
        now.library.books === before.library.books &&
        now.unreadableBooks === before.unreadableBooks &&
        now.dataOf === before.dataOf
      if (ready && !same) onChange()
    }),
    store.subscribeSaved((id, data) => void (entryOf(id) && take(id, data))),
    store.subscribeBookWritten((id, data) => void (entryOf(id) && take(id, data))),
    store.subscribeLocalEdits(onLocalEdit),
    onEditKeyChange((previous) => {
      // `previous` is the key of the field just left, of the form `T|` and the shared key, hence
      // the slice by two.
      if (!ready || !isTaskEditKey(previous)) return
      const key = upper(previous.slice(2))
      leaving.add(key)
      // Gives edits made on leaving the field a turn to arrive. Until then `leaving` makes
      // `settle` put the key off. If the same field is open again by that time, the next leaving
      // takes care of it.
      setTimeout(() => {
        leaving.delete(key)
        const waited = deferred.delete(key)
        const open = openId()
        if (isWritten(key)) return
        if (rewritten.has(key)) void track(keepCorrected(key))
        else if (open !== null && (waited || index.copy(open, key))) enqueue(key, open)
      })
    }),
  ]
  begin()

  const engine: SharedTaskEngine = {
    async targets(day, id) {
      const key = sharedKey(day, id)
      const own = taskOn(state().data, day, id)
      // When the id is taken, a copy elsewhere under the same key is another task, so it does not
      // make that planner a member.
      const isTaken = isTakenId(day, own)
      const target = async (book: BookEntry): Promise<ShareTarget> => {
        if (!isReadable(book)) return { book, member: false, blocked: 'unreadable' }
        if (!isTaken && index.copy(upper(book.id), key)) return { book, member: true }
        if (!bookHasDay(book, day)) return { book, member: false, blocked: 'period' }
        const data = await store.peekBook(book.id).catch(() => null)
        if (!data) return { book, member: false, blocked: 'unreadable' }
        if (isDayHidden(data, day, book)) return { book, member: false, blocked: 'hidden' }
        if (!hasPageForTasks(data, day)) return { book, member: false, blocked: 'noPage' }
        const there = taskOn(data, day, id)
        // A taken id is replaced on sharing, so what stands under it there does not matter unless
        // it has the same text or this task must keep its id. Otherwise any task already under the
        // id blocks the planner.
        const isFree = isTaken ? !keepsItsId(state().data, own!) && there?.text !== own!.text : !there
        return isFree ? { book, member: false } : { book, member: false, blocked: 'unlinked' }
      }
      return Promise.all(
        planners()
          .filter((book) => upper(book.id) !== openId())
          .map(target),
      )
    },
    isShared: (day, id) => sharedFieldsOf(taskOn(state().data, day, id)) !== null && othersHolding(day, id).length > 0,
    async applyShare(day, task, add, remove) {
      const own = taskOn(state().data, day, task)
      if (!takesEdits() || !own) return false
      if (!add.length && !remove.length) return true
      const id = isTakenId(day, own) ? randomUuid() : own.id
      const key = sharedKey(day, id)
      const versions = holders(key).map((entry) => index.copy(upper(entry.id), key)?.sv ?? 0)
      // Joins at the highest version among the holders, and at least 1: versions 2 and none give
      // 2, and no holders at all give 1.
      const version = Math.max(1, ...versions)
      const parts = [
        ...(add.length ? [adding(day, id, add, version)] : []),
        ...(remove.length ? [removal(day, id, remove)] : []),
      ]
      store.stepWithCross(
        sharingLabel(add.length ? 'title' : 'onlyHere'),
        (data) => {
          // Renamed first, because the sharing below looks the task up under its new id.
          if (id !== own.id) renameTask(data, day, own.id, id)
          if (add.length) shareTaskIn(data, day, id, version)
        },
        {
          undo: async () => void (await Promise.all(parts.map((part) => part.undo()))),
          redo: async () => void (await Promise.all(parts.map((part) => part.redo()))),
        },
      )
      // Brings the open planner's copy into the index before the other planners are written.
      take(openId()!, state().data, [day])
      const done = await Promise.all(parts.map((part) => part.start()))
      enqueue(key, openId()!)
      await engine.idle()
      return done.every(Boolean)
    },
    async deleteEverywhere(day, id, deleteHere = () => deleteAs('everywhere', day, id)) {
      if (!takesEdits()) return
      // The other holders are gathered before the deletion here, while the index still knows them.
      const effect = removal(day, id, othersHolding(day, id))
      await deleteHere()
      // Elsewhere it goes only when it is gone here: a refused step must not cost the other copies.
      if (!taskOn(state().data, day, id) && store.addCrossEffect(effect)) await effect.start()
      await engine.idle()
    },
    removeHere: (day, id) => deleteAs('onlyHere', day, id),
    async idle() {
      // Finished work can queue more, so it looks again after each round, up to 1000 times. Never
      // await this from work put through `track`: it would wait for itself.
      for (let round = 0; round < 1000 && (work.size || queue.size) && !disposed; round++) {
        await Promise.allSettled(work)
        await new Promise((resolve) => setTimeout(resolve))
      }
    },
    dispose() {
      // Set before anything else, so that a running loop stops after its current key. The emptied
      // store leaves no dots behind.
      disposed = true
      for (const stop of stops) stop()
      queue.clear()
      sharedOthersStore.setState(nobodyElse, true)
    },
  }
  return engine
}

const sharingLabel = (id: 'title' | 'onlyHere' | 'everywhere') => ({ text: sharedTaskText(id) })
