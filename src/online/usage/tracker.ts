// Counts what the person does while they allow it, and turns it into reports as days and weeks pass. Only the planner window has one.
import { getBridge } from '../../bridge/current.ts'
import { deepCopy, jsonOrNull } from '../../core/base/json.ts'
import {
  closeDay,
  closeSession,
  countUsage,
  isSilenced,
  noteSent,
  recordError,
  recordFirstUse,
  recordPageEdit,
  recordStage,
  reuseState,
  rollDay,
  rollWeek,
  takeBatch,
} from '../../core/usage/counting.ts'
import { usageBucket } from '../../core/usage/names.ts'
import { buildWeekReport, isoWeekOf, usageDaysBetween } from '../../core/usage/reports.ts'
import { emptyUsageState, readUsageState, type UsageLocalState, usageStateText } from '../../core/usage/state.ts'
import { USAGE_KEYS, type UsageSink } from '../../core/usage/usage.ts'
import { storedText, storeText } from '../../store/device/device-choice.ts'
import { todayKey } from '../../store/nav/moves.ts'
import { onUsageWiped, usageConsentStore } from './consent.ts'
import { newReportId, postDeletion, postUsage, reportContext, statisticsFirstDay, wasAccepted } from './identity.ts'
import { installState } from './install-state.ts'

/**
 * The time between two ticks, and also the pause after a failed report before another batch is
 * taken.
 */
export const TICK_MS = 3_600_000
/** Presses of one kind that follow each other so closely count once. */
const RUN_MS = 2000

/**
 * Asked anew at each use, since consent can change while a report is waiting for something.
 */
const gate = () => usageConsentStore.getState().state

/**
 * Calls change the counts in memory through #change, save writes them to the device, and tick
 * closes days and weeks and sends a batch. Work that awaits keeps hold of the state object it
 * began with and compares it afterwards.
 */
export class UsageTracker implements UsageSink {
  /** A wipe puts another object here: whoever has waited for something sees by that that its work is void. */
  #state = readUsageState(storedText(USAGE_KEYS.state))
  #dirty = false
  #busy: Promise<unknown> = Promise.resolve()
  /**
   * Starting at -Infinity lets the first batch go at once, because the time since then exceeds any
   * pause.
   */
  #failedAt = -Infinity
  #lastInput = { kind: '', at: 0 }
  #lastView: string | null = null
  #lastEditPage: string | null = null
  /**
   * Start of the running session in milliseconds, null while none runs.
   */
  #activeSince: number | null = null

  constructor() {
    onUsageWiped(() => {
      // That the receiver asked for silence holds under a new number too.
      this.#state = { ...emptyUsageState(), off: this.#state.off, so: this.#state.so && [] }
      // An emptied state needs no writing, except for a silence that has to outlast the wipe.
      this.#dirty = this.#state.off !== null
      this.#lastView = this.#lastEditPage = null
    })
  }

  #change(edit: (state: UsageLocalState) => unknown): void {
    // Without consent, or during a silence, the edit is dropped for good and not put off.
    if (!gate().collect || (this.#state.off !== null && isSilenced(this.#state, todayKey()))) return
    edit(this.#state)
    this.#dirty = true
  }

  count = (name: string) => this.#change((state) => countUsage(state, name))
  stage = (funnel: string, step: string) => this.#change((state) => recordStage(state, funnel, step))
  error = (code: string) => this.#change((state) => recordError(state, code))
  /**
   * The time is made a whole number of at least 0 first: 12.7 becomes 12 and -3 becomes 0.
   */
  perf = (name: string, ms: number) => this.count(`perf.${name}/${usageBucket('perf', Math.max(0, Math.floor(ms)))}`)

  firstUse(feature: string): void {
    this.#change((state) =>
      recordFirstUse(state, feature, Math.max(0, usageDaysBetween(statisticsFirstDay(), todayKey()))),
    )
  }

  view(name: string): void {
    // Opening A, A and then B counts view.open for A and for B once, and one nav.move from A to B.
    if (name === this.#lastView) return
    this.count(`view.open/${name}`)
    if (this.#lastView !== null) this.count(`nav.move/${this.#lastView}/${name}`)
    this.#lastView = name
  }

  pageEdit(kind: string, pageId: string): void {
    // The page is remembered inside the edit, so an edit that #change drops does not use up the
    // page's one count.
    if (pageId !== this.#lastEditPage)
      this.#change((state) => recordPageEdit(state, kind, (this.#lastEditPage = pageId)))
  }

  /** The surface is looked for only when the press counts, so that typing pays next to nothing. */
  input(kind: string, surface: () => string | null): void {
    const [last, at] = [this.#lastInput, Date.now()]
    // Set before the checks, so a run lasts as long as its gaps are short: presses at 0, 1500 and
    // 3000 ms count once, although the last is 3000 ms after the first.
    this.#lastInput = { kind, at }
    if (!gate().collect || (kind === last.kind && at - last.at <= RUN_MS)) return
    this.count(`input.any/${kind}`)
    const on = surface()
    if (on !== null) this.count(`input.on/${on}/${kind}`)
  }

  active(): void {
    this.#change((state) => {
      // A second call while a session runs keeps the earlier start. Without consent no session
      // begins.
      this.#activeSince ??= Date.now()
      state.so ??= []
    })
  }

  inactive(): void {
    const since = this.#activeSince
    // closeSession gets seconds: 90,000 ms become 90. The start is forgotten below even if the
    // edit was dropped, so the same time cannot count twice.
    if (since !== null) this.#change((state) => closeSession(state, (Date.now() - since) / 1000))
    this.#activeSince = null
    this.save()
  }

  save(): void {
    if (this.#dirty && gate().collect) storeText(USAGE_KEYS.state, usageStateText(this.#state))
    // Cleared without consent too, where nothing was written.
    this.#dirty = false
  }

  /** One after the other: a report that was on its way must not arrive after the wish to be forgotten. */
  #inTurn<Result>(work: () => Promise<Result>): Promise<Result> {
    const result = this.#busy.then(work)
    // The queue goes on from a promise that cannot reject, so one failure does not block the work
    // behind it. The caller still gets the failure through the result.
    this.#busy = result.catch((error: unknown) => console.warn('[usage] failed', error))
    return result
  }

  requestDeletion = (): Promise<boolean> => this.#inTurn(postDeletion)

  /**
   * The failure is already logged in #inTurn, so timers can call this without handling a
   * rejection.
   */
  tick = (): Promise<void> => this.#inTurn(() => this.#roll()).catch(() => {})

  async #roll(): Promise<void> {
    const state = this.#state
    // False once a wipe has put in another object or consent has ended. It is asked again after
    // waiting, because going on would bring back counts that were wiped.
    const holds = () => state === this.#state && gate().collect
    const store = () => {
      this.#dirty = true
      this.save()
    }
    if (!holds() || isSilenced(state, todayKey())) return
    // Past the check above a silence is over, so the mark goes and #change no longer has to test
    // it.
    state.off = null
    const events = await getBridge()
      .shell.usageEvents?.({ watch: true })
      .catch(() => null)
    const context = await reportContext()
    if (!holds()) return
    for (const kind of events?.crash ?? []) this.count(`crash.last/${kind}`)
    // The bridge gives a number here, and each one is counted singly: 3 hangs make three calls.
    for (const name of ['hang', 'oom'] as const)
      for (let left = events?.[name] ?? 0; left > 0; left--) this.count(`${name}.count`)
    for (const widget of events?.taps ?? []) {
      this.count(`widget.tap/${widget}`)
      this.count('from.use/widget/widget')
      this.firstUse('widget')
    }
    if (context) {
      // On a new day an edit of the same page counts again.
      if (state.cd !== context.day) this.#lastEditPage = null
      rollDay(state, context)
      // The install state is fetched only when the week differs from the one in state.lw. That is
      // another wait, hence another check before rollWeek.
      const install = state.lw === isoWeekOf(context.day) ? null : await installState(context.p === 'android')
      if (!holds()) return
      if (install) rollWeek(state, { ...context, rid: newReportId() }, install)
    }
    // What has been rolled is on the device before the network is waited for.
    store()

    const today = todayKey()
    // Sending has a consent of its own: without it days and weeks still roll, but no batch is
    // taken.
    const batch = gate().send && Date.now() - this.#failedAt > TICK_MS ? takeBatch(state, today) : null
    const status = batch && (await postUsage(batch.body))
    if (!batch || status === null || !holds()) return
    // Accepted batches are noted. Status 410 empties the state except for fs and as, and starts
    // the silence today. Any other status starts the pause.
    if (wasAccepted(status)) noteSent(state, batch, today)
    else if (status === 410) this.#state = { ...emptyUsageState(), fs: state.fs, as: state.as, off: today }
    else this.#failedAt = Date.now()
    store()
  }

  /** What would be sent if the day ended now. It queues and sends nothing. */
  async previewJson(): Promise<string> {
    const context = await reportContext()
    const install = context && (await installState(context.p === 'android'))
    // Closing the day works on a copy, so a look at the preview leaves the live counts alone.
    const state = deepCopy(this.#state)
    const week = context && buildWeekReport({ ...context, rid: newReportId() }, { ...install, ...reuseState(state) })
    const today = context && closeDay(state, context)
    const queued = state.q.map(({ r }) => jsonOrNull(r))
    return JSON.stringify({ today: jsonOrNull(today), week: jsonOrNull(week), queued }, null, 2)
  }
}

let tracker: UsageTracker | null = null
/**
 * Made at the first call, which is also when the stored state is read. Later calls share that one.
 */
export const usageTracker = (): UsageTracker => (tracker ??= new UsageTracker())
