// Printing for scenes of the form.
import type { PrintProgress, PrintRunResult, PrintService } from '../../bridge/members/print.ts'
import { printText } from '../../core/print/texts.ts'

/** A host whose runs end as the variant says. */
export function scriptedPrint(variant?: string): PrintService {
  const listeners = new Set<(progress: PrintProgress) => void>()
  const run: PrintService['run'] = async ({ fileName = '', output }): Promise<PrintRunResult> => {
    if (variant === 'done') return { ok: true, path: fileName }
    if (variant === 'failed') return { ok: false, message: printText('because.pdf', { error: printText('fileInUse') }) }
    // Whoever subscribed before the run began hears of it once, at 72 of 184; a later listener
    // hears nothing.
    for (const tell of listeners) tell({ running: true, output, phase: 'render', done: 72, total: 184 })
    // Any other variant, or none, gets a promise that never settles, so the form stays in the
    // middle of its run for as long as the picture needs.
    return new Promise(() => {})
  }
  const onProgress: PrintService['onProgress'] = (listener) => {
    listeners.add(listener)
    return () => void listeners.delete(listener)
  }
  return { run, onProgress } as PrintService
}
