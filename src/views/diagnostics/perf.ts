// What a program that drives a window from outside needs to measure it. It is there only with `qa=perf` in the address.
import type { SyncCommandName } from '../../bridge/commands/sync.ts'
import { emptyLibrary, libraryToText } from '../../core/records/library.ts'
import { bookToText, parseBookText } from '../../core/records/planner.ts'
import { makeDemoYear, makeHeavyYear } from '../../core/samples/demo-year.ts'
import { translate } from '../../core/texts/translate.ts'
import { flip } from '../../store/nav/flip.ts'
import { isMorphing, isTurning, navStore } from '../../store/nav/nav-store.ts'
import { goToday, openDay, switchKind } from '../../store/nav/open.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { sharedStore } from '../../store/shared/view-state.ts'
import { currentSyncController, runSyncCommand } from '../../sync/hooks.ts'
import { nextFrame, pause } from '../../ui/state/waiting.ts'

/**
 * Milliseconds until the work is done. Awaiting also takes work that returns no promise, so one
 * helper serves both kinds.
 */
async function timed(work: () => unknown): Promise<number> {
  const start = performance.now()
  await work()
  return performance.now() - start
}

/**
 * The driver calls these from outside the page, so the measuring ones give back plain numbers,
 * lists and records.
 */
const perfControls = {
  /** When the first page stood, on the page's clock. */
  drawnAt: 0,
  status: () => plannerStore.getState().status,
  pos: () => ({ kind: sharedStore.getState().kind, day: navStore.getState().day, slot: navStore.getState().slot }),
  turning: () => isTurning() || isMorphing(),
  flip,
  switchKind,
  openDay,
  goToday,
  // Null in browsers whose performance object has no memory figures.
  heap: () => (performance as { memory?: { usedJSHeapSize: number } }).memory?.usedJSHeapSize ?? null,

  /** Leaves the files of a planner in `__qmSeed`, for the driver to put into a browser's storage. */
  seed(which?: string) {
    // Any name other than 'heavy', or none, gives the demo year.
    const { book, data } = which === 'heavy' ? makeHeavyYear() : makeDemoYear()
    const text = bookToText(data)
    const library = libraryToText({ ...emptyLibrary(), books: [book], activeID: book.id, sampleSeeded: true })
    Object.assign(window, {
      __qmSeed: { [`quillmoor:books/${book.id}.json`]: text, 'quillmoor:library.json': library },
    })
    // Counted from the text after reading it back, so the figures tell what the seeded file really
    // holds.
    const { days, ext } = parseBookText(text)
    return { chars: text.length, days: Object.keys(days).length, ext: Object.keys(ext).length }
  },

  // Replaces the open planner in the store by the heavy year as a memory book, without a reload.
  useHeavy() {
    const { book, data } = makeHeavyYear()
    plannerStore.useMemoryBook(book, data)
  },

  // Each round writes the current planner to text and then parses that very text, timing the two
  // apart. The single times are returned, so the driver can choose its own average; 0 rounds give
  // empty lists and 0 chars.
  async saveCost(rounds = 5) {
    let text = ''
    const [stringifyMs, parseMs]: [number[], number[]] = [[], []]
    for (let round = 0; round < rounds; round++) {
      stringifyMs.push(await timed(() => (text = bookToText(plannerStore.getState().data))))
      parseMs.push(await timed(() => parseBookText(text)))
    }
    return { chars: text.length, stringifyMs, parseMs }
  },

  saveNow: () => timed(() => plannerStore.saveNow()),

  async editBench(rounds: number) {
    const times: number[] = []
    for (let round = 0; round < rounds; round++) {
      // The round number makes each comment differ from the one before, so every round is a real
      // change. It overwrites the comment of the open day, and the last one stays.
      const edit = () => plannerStore.setComment(navStore.getState().day, `${translate('메모')} ${round}`)
      // The time runs from the edit through the next frame and a zero pause after it, as the async
      // function hands back the promise of that pause.
      times.push(await timed(async () => (edit(), await nextFrame(), pause(0))))
      // Outside the timing, so that work left over from one round weighs less on the next.
      await pause(30)
    }
    return times
  },

  async syncRun(command: SyncCommandName, payload = {}) {
    // The message is passed on only for a failed command that has one.
    const { ok, message } = await runSyncCommand(command, payload as never)
    return { ok, ...(!ok && message && { message }) }
  },

  syncView() {
    const view = currentSyncController()?.view
    // Null means that no sync is running here, which differs from a view with 0 pending.
    return view ? { state: view.state, pending: view.pending ?? 0 } : null
  },
}

/**
 * The controls are on the window at once, but drawnAt stays 0 until the planner is ready and a
 * page is in the document. A driver has to wait for a value above 0.
 */
export function installPerfQa(): void {
  Object.assign(window, { __qmPerf: perfControls })
  void (async () => {
    do await nextFrame()
    while (perfControls.status() !== 'ready' || !document.querySelector('[data-page-pos]'))
    // The page was only found in the document; one more frame lets it be painted before the clock
    // is read.
    await nextFrame()
    perfControls.drawnAt = performance.now()
  })()
}
