// Printing on the desktop: the window of the form, and a run from the press to the opened file.
import { randomUUID } from 'node:crypto'
import { mkdir } from 'node:fs/promises'
import { basename, dirname } from 'node:path'
import { pdfDocumentTitle, userPdfFileName } from '../../core/print/names.ts'
import { printText } from '../../core/print/texts.ts'
import { translate } from '../../core/texts/translate.ts'
import type { StepLimit } from '../../services/print/job.ts'
import { collectLimit, fillRun, type PrintRun, PrintRuns } from '../../services/print/runs.ts'
import type { Caller } from '../bridge/calls.ts'
import { lookAt } from '../data/named-path.ts'
import { mayReplace } from '../windows/may-replace.ts'
import type { DesktopWindow } from '../desktop/contract.ts'
import { askUnlocked, onLockEngaged, runWhenUnlocked } from '../lock/gate.ts'
import type { Host } from '../services/host.ts'
import { noteSaveFolder, saveFolder } from '../services/save-folder.ts'
import { belowTitleBar, centred, loaded, screenOf } from '../windows/place.ts'
import type { ReadyThings } from '../windows/ready.ts'
import { logViewEvents, viewAddress } from '../windows/view-loader.ts'
import { makePdf, printSheets, serveSheetWindows } from './sheet-window.ts'

/**
 * Takes a print from the press in a window to a file or to paper. A 'print.run' call passes
 * through `runs.run` into `work`, which asks for a path if the output is a PDF, then gathers the
 * planner's data while the sheet window opens, and hands both to `makePdf` or `printSheets`. The
 * job carries cancelling, limits and clean-up through each of these steps. `expected` and
 * `expectedSince` are set once the place is chosen; the notices and `mayBreakOff` read them to
 * learn whether somebody counts on the run.
 */
const PDF_FORM_SIZE = { width: 580, height: 800 }
const folderLimit = (): StepLimit => ({ ms: 10_000, text: printText('folderLate') })

export function servePrint(host: Host, attachEditMenu: (window: DesktopWindow) => void, ready: ReadyThings) {
  const { bridge, clock, desktop, windows } = host
  const runs = new PrintRuns(clock, (progress) => bridge.broadcast('print.onProgress', [progress]))
  const openSheets = serveSheetWindows(host)
  // Keyed by the id that goes out with 'print.onCollect'. A 'print.snapshot' whose id is no longer
  // here is ignored.
  const collectWaiters = new Map<string, (answer: unknown) => void>()
  let formOpening = false
  let isFormWanted = false
  /** The run that somebody counts on: its place is chosen. */
  let expected: PrintRun['job'] | null = null
  /** From then on somebody may do something else. */
  let expectedSince = clock.now()
  let asking: Promise<boolean> | null = null

  // A call with false only records the wish: a form that is still loading is then destroyed
  // instead of shown, while one that is already up stays.
  async function openForm(isWanted: boolean): Promise<void> {
    isFormWanted = isWanted
    if (formOpening || !isWanted) return
    if (windows.of('pdf')) return windows.bringUp('pdf')
    const planner = windows.of('main')
    const area = belowTitleBar(screenOf(desktop, planner).workArea)
    // Without a planner window the form is centred in the work area itself.
    const around = planner?.bounds() ?? area
    formOpening = true
    const window = await desktop.windows
      .open({
        view: viewAddress('pdf'),
        title: printText('window'),
        parent: planner ?? undefined,
        // Beside a low planner it begins at the planner's top.
        bounds: centred(PDF_FORM_SIZE, { ...around, height: Math.max(around.height, PDF_FORM_SIZE.height) }, area),
        limits: { resizable: false, minimizable: false, maximizable: false },
        look: { background: '#F6F4EF' },
      })
      .finally(() => (formOpening = false))
    logViewEvents(window, 'pdf')
    attachEditMenu(window)
    window.on('closed', () => windows.of('main')?.focus())
    await loaded(window)
    // The wish is read when this callback runs, which may be after an unlock, so a change made
    // while the form was loading still counts.
    runWhenUnlocked(() => window.destroyed() || (isFormWanted ? window.show() : window.destroy()))
  }

  // Goes round until a path ends in .pdf and may be written. It leaves by returning that path, or
  // by throwing once the job has ended.
  async function askFile({ job, request }: PrintRun, window: DesktopWindow): Promise<string> {
    let wanted = { name: userPdfFileName(request.fileName ?? ''), folder: await saveFolder(host) }
    const filters = [{ name: printText('fileKind'), endings: ['pdf'] }]
    for (;;) {
      const chosen = await job.step(null, () =>
        desktop.files.save(window, { title: printText('window'), ...wanted, filters }),
      )
      // A dismissed dialog answers null and ends the run. The throw on the next line is what makes
      // `chosen!` sound further down.
      if (chosen === null) job.cancel()
      job.throwIfEnded()
      // 'Plan.PDF' is taken as it is. 'Plan' goes on as 'Plan.pdf' and needs a check of its own.
      if (/\.pdf$/i.test(chosen!)) return chosen!
      // The dialog has asked about the name without its ending, which is another file.
      const path = `${chosen}.pdf`
      // The question comes up only when something is there under the completed name. A refusal
      // opens the dialog again with that name and folder filled in.
      if ((await lookAt(path)) !== 'there' || (await job.step(null, () => mayReplace(window, basename(path)))))
        return path
      wanted = { name: basename(path), folder: dirname(path) }
    }
  }

  // Sends the request to the planner window under a fresh id and waits for the 'print.snapshot'
  // that bears the same id, then fills the run with it.
  async function collect(run: PrintRun) {
    const planner = windows.of('main')
    if (!planner) throw new Error(printText('noPlannerWindow'))
    const id = randomUUID()
    const asked = () =>
      new Promise((answer) => {
        // The waiter must be in the map before the push, or a quick answer would find nobody.
        collectWaiters.set(id, answer)
        bridge.push(planner, 'print.onCollect', id, run.request)
      })
    // The waiter goes whether the step was answered, ran late or was cancelled, so a late snapshot
    // cannot reach a finished run.
    return fillRun(run, await run.job.step(collectLimit(), asked).finally(() => collectWaiters.delete(id)))
  }

  /** Whoever has chosen a place takes the file for made, and the form that would say otherwise is gone. */
  const tell = (text: string) =>
    runWhenUnlocked(async () => {
      // Somebody who is writing gets a notice; otherwise the planner window asks with a single
      // button. With no planner window open, nothing is shown in that second case.
      if (await ready.isWriting()) await ready.tell({ text })
      else await windows.of('main')?.ask({ kind: 'info', text, buttons: [translate('닫기')] })
    })

  /** Answers whether it is left to a notice. */
  async function openMade(path: string): Promise<boolean> {
    const open = () => runWhenUnlocked(() => void desktop.outside.openFile(path))
    const writes = await ready.isWriting(expectedSince)
    if (!writes) open()
    else {
      const words = { text: printText('ready.pdf', { name: basename(path) }), button: printText('open') }
      // Not awaited, so the run's answer goes back while the notice may still be up. The file
      // opens only if its button is pressed.
      void ready.tell(words).then((wanted) => wanted && open())
    }
    return writes
  }

  // Returns at once when nobody is writing. Otherwise the print dialog waits for the notice, and
  // turning the notice down cancels the run and throws.
  async function whenDialogMayOpen({ job }: PrintRun): Promise<void> {
    if (!(await ready.isWriting(expectedSince))) return
    const words = { text: printText('ready.print'), button: printText('print') }
    // The notice is withdrawn at the end of the job, so it cannot outlive a run that was cancelled
    // elsewhere.
    if (!(await job.step(null, () => ready.tell(words, (withdraw) => job.atEnd(withdraw))))) job.cancel()
    job.throwIfEnded()
  }

  // Answers the path of a PDF, or nothing for paper. The caller opens a file only when there is a
  // path.
  async function work(asked: PrintRun, { window, view }: Caller): Promise<string | void> {
    const { job, plan } = asked
    const interrupt = () => {
      // Decided before the cancel below, since ending the job also clears `expected`. Before a
      // place is chosen `expected` is not this job, and the run stops without a word.
      if (expected === job && !job.canceled) tell(printText(`stopped.${job.output}`))
      job.cancel()
    }
    // A run goes on without the settings, but not without the dialog that they show for it.
    const stopWatching = window.on('closed', interrupt)
    job.atEnd(stopWatching)
    job.atEnd(onLockEngaged(interrupt))
    // The sheet window would keep the program alive.
    const planner = windows.of('main')
    if (planner) job.atEnd(planner.on('closed', () => job.cancel()))
    const path = job.output === 'pdf' ? await askFile(asked, window) : null
    // Set only after the file dialog, so `mayBreakOff` does not ask about a run that still has no
    // place.
    expected = job
    expectedSince = clock.now()
    job.atEnd(() => (expected = null))
    if (path !== null) noteSaveFolder(host, path)
    // From here only a 'pdf' window is still watched, and closing it interrupts the run. A caller
    // of another view may close without harm to it.
    if (view !== 'pdf') stopWatching()

    job.progress('collect', 0, plan.sheets)
    // Both start at once because neither needs the other; the first failure fails the run.
    const [run, sheets] = await Promise.all([collect(asked), openSheets(asked)])
    if (path === null) return printSheets(host, run, sheets, window, () => whenDialogMayOpen(run))
    // With `recursive`, a folder that already exists is no error and missing parents are made too.
    await job.step(folderLimit(), () => mkdir(dirname(path), { recursive: true }))
    await makePdf(run, sheets, path, {
      title: pdfDocumentTitle(plan.layout, run.snapshot.book.name),
      made: clock.now(),
    })
    return path
  }

  bridge.serve({
    'print.openForm': (_, isWanted) => openForm(isWanted ?? true),
    async 'print.run'(caller, request) {
      const result = await runs.run(request, (run) => work(run, caller))
      // A window that still exists gets the message in the result. Only when it is gone does a
      // notice have to carry it.
      if (!result.ok && result.message && caller.window.destroyed()) tell(result.message)
      // `unopened` is added when `openMade` has left the opening to a notice. Failed runs and
      // paper runs return unchanged.
      return result.ok && result.path && (await openMade(result.path)) ? { ...result, unopened: true } : result
    },
    'print.cancel': () => runs.cancel(),
    'print.snapshot': (_, id, snapshot, data) => collectWaiters.get(id)?.({ ...snapshot, data }),
  })
  /** Asks whoever closes the program. Null when nothing is under way. */
  function mayBreakOff(planner: DesktopWindow): Promise<boolean> | null {
    // Null lets the caller go on without waiting; a promise has to be awaited and answers true
    // only if the person chose to close.
    if (!expected) return null
    const text = printText(`closes.${expected.output}`)
    const buttons = [translate('돌아가기'), translate('닫기')]
    // The form lies over the planner.
    const form = windows.of('pdf')
    if (form) windows.bringUp('pdf')
    // Button 0, going back, is both the main and the cancel button, and `askUnlocked` gets the
    // same 0 as its fallback, so only a clear choice of button 1 breaks the run off.
    const ask = () => (form ?? planner).ask({ kind: 'warning', text, buttons, main: 0, cancel: 0 })
    // A second attempt to close while the question is up shares the same promise instead of
    // opening another dialog.
    return (asking ??= askUnlocked(ask, 0)
      .then((answer) => {
        if (answer !== 1) return false
        // Cleared before the cancel, so that `interrupt` finds another value and does not announce
        // a stop that the person has just chosen.
        expected = null
        void runs.cancel()
        return true
      })
      .finally(() => (asking = null)))
  }

  return { runs, openSheets, mayBreakOff }
}

export type HostPrint = ReturnType<typeof servePrint>
