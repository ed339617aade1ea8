// The real program as a device that syncs. Commands are sent from its settings window, as the sync pane sends them.
import type { Page } from 'playwright'
import type { CommandResult } from '../src/bridge/commands/command.ts'
import type { HostPort } from '../src/bridge/port.ts'
import type { BusMessage } from '../src/bridge/records.ts'
import type { JoinFlow, PairFlow, SyncView } from '../src/core/sync/view.ts'
import { type RunningProgram, startProgram } from './program.ts'

/**
 * Exists only inside the program's windows, so it may be used only in functions that are passed to
 * `evaluate`.
 */
declare const quillmoorHost: HostPort

export interface SyncingProgram {
  readonly program: RunningProgram
  readonly page: Page
  ask(command: string, payload?: object): Promise<CommandResult>
  /** The first view that passes the test. */
  viewWith(test: (view: SyncView) => unknown): Promise<SyncView>
}

export async function startSyncing(folder: string, serverUrl: string, language = 'ko'): Promise<SyncingProgram> {
  const program = await startProgram(folder, { QUILLMOOR_SYNC_URL: serverUrl, QUILLMOOR_LANG: language })
  const page = await program.window('main')
  // The planner must be on the screen before a test clicks in it or the settings are opened.
  await page.waitForSelector('[data-page-kind]')
  let opened: Promise<Page> | undefined
  const settings = () =>
    (opened ??= page
      .evaluate(() => quillmoorHost.send('shell.openSettings', []))
      .then(() => program.window('settings')))

  /** Posts a message, again and again with `repeats`, and answers the payload of the reply. */
  const exchange = async (message: BusMessage, reply: string, repeats = false) =>
    (await settings()).evaluate(
      ([message, reply, repeats]) =>
        new Promise<unknown>((done) => {
          const post = () => quillmoorHost.send('bus.post', [message])
          // Asking again every 250 ms covers a question that went unanswered. Commands are posted
          // once, since a repeat would carry them out twice.
          const timer = repeats ? setInterval(post, 250) : undefined
          // Listens before the first post, so that a quick reply is not missed.
          const stop = quillmoorHost.listen('bus.on', (heard) => {
            const { type, payload } = heard as BusMessage
            // The settings window gives commands of its own, whose answers arrive here too.
            if (type !== reply || (message.rid && (payload as { rid?: string }).rid !== message.rid)) return
            clearInterval(timer)
            stop()
            done(payload)
          })
          post()
        }),
      [message, reply, repeats] as const,
    )

  async function viewWith(test: (view: SyncView) => unknown): Promise<SyncView> {
    // Has no condition of its own: it ends by a view that passes or, after two minutes, by an
    // error with the test's source, the last view and the program's output. At least one view is
    // looked at in any case.
    for (const end = Date.now() + 120_000; ; await new Promise((next) => setTimeout(next, 50))) {
      const view = (await exchange({ type: 'shell.sync?' }, 'shell.sync', true)) as SyncView
      if (test(view)) return view
      if (Date.now() > end) throw new Error(`Never ${String(test)}: ${JSON.stringify(view)}\n${program.output()}`)
    }
  }

  let known: Promise<unknown> | undefined
  return {
    program,
    page,
    viewWith,
    async ask(type, payload = {}) {
      // The first command waits until the program knows its sync state. Later ones share the same
      // promise.
      await (known ??= viewWith((view) => view.known))
      // A fresh `rid` for each command picks its answer out of all the results on the bus.
      const answer = await exchange({ type, payload, rid: crypto.randomUUID() }, 'shell.result')
      return (answer as { result: CommandResult }).result
    },
  }
}

/**
 * Being idle is not enough: nothing may be waiting to be sent, one sync must have been completed,
 * and the live connection must stand.
 */
export const isInStep = ({ state, pending, lastSyncAt, live }: SyncView) =>
  state === 'idle' && !pending && lastSyncAt && live

/** Up to the question whether to merge. */
export async function pair(member: SyncingProgram, newcomer: SyncingProgram, mode: 'qr' | 'code'): Promise<void> {
  // Each step waits for the view that the step before it brings about, so the order cannot be
  // changed. An approval sent before the member sees the request would have nothing to approve.
  await member.ask('sync.pair.start', { mode })
  // A pairing by code gives `code`; without one, the text of the QR code is used.
  const { code, qrText } = (await member.viewWith(({ flow }) => flow?.stage === 'waiting')).flow as PairFlow
  await newcomer.ask('sync.join.start', { code: code ?? qrText })
  // The digits appear on the newcomer and are entered at the member, as a person with both screens
  // in view would do.
  const { digits } = (await newcomer.viewWith(({ flow }) => flow?.stage === 'waiting')).flow as JoinFlow
  await member.viewWith(({ flow }) => flow?.stage === 'request')
  await member.ask('sync.pair.approve', { digits })
  // Stops short of 'sync.join.accept', which the caller sends with its choice of planners to drop.
  await newcomer.viewWith(({ flow }) => flow?.stage === 'approved')
}
