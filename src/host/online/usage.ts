// The daily ping and the usage reports of the desktop, and what only the host can count for them: views that died or hung.
import { NO_USAGE_EVENTS, type UsageEvents } from '../../bridge/members/usage.ts'
import { isRecord, jsonOrNull } from '../../core/base/json.ts'
import { textOrNull } from '../../services/data/files.ts'
import { dataFiles } from '../../services/data/names.ts'
import { Queues } from '../../services/data/pending.ts'
import { plainRequests } from '../../services/publisher.ts'
import { DailyPing } from '../../services/usage/daily-ping.ts'
import { usageReports } from '../../services/usage/reports.ts'
import { appInfoOf } from '../services/app-info.ts'
import type { Host } from '../services/host.ts'
import { peersOf } from './peers.ts'

export function serveUsage(host: Host, qa: boolean): DailyPing {
  const { bridge, clock, desktop, settings } = host
  const peers = peersOf(host)
  const line = { request: plainRequests, clock }
  const ping = new DailyPing({ ...line, settings, address: peers.ping, facts: () => appInfoOf(host) })
  const region = desktop.program.facts.region || null
  const reports = usageReports({ ...line, ping, qa, region, release: peers.release, trialAddress: peers.trialUsage })
  // Without the flag or qa no window is listened to, and shell.usageEvents answers with no events
  // whatever it is asked.
  const takeExits = reports.info.flag || qa ? watchExits(host) : async () => NO_USAGE_EVENTS
  bridge.serve({
    'shell.telemetry': () => ping.record(),
    'shell.setTelemetryEnabled': (_, on) => ping.setEnabled(on),
    'shell.telemetryPreview': () => ping.text(),
    'shell.usage': () => reports.info,
    'shell.usagePost': (_, batch) => reports.post(batch),
    'shell.usageEvents': (_, { watch }) => takeExits(watch),
  })
  return ping
}

/** Sends one ping, due or not, and says what came of it. */
export async function runPingTest(ping: DailyPing): Promise<boolean> {
  const status = await ping.ping()
  console.log(status === null ? '[ping] nothing was sent: it is off, or this run has no receiver' : `[ping] ${status}`)
  // A 204 passes; a 500 does not, and neither does null, which means that nothing was sent.
  return status !== null && status >= 200 && status < 300
}

const MOST_EXITS = 20
/**
 * Four reasons become three kinds, since crashed and unknown share one. read() keeps only these
 * kinds from the file.
 */
const EXIT_KINDS = { memory: 'oom', killed: 'killed', crashed: 'render_gone', unknown: 'render_gone' }

/** They lie in a file, since the program may not outlive its view. Nothing is noted until the planner window asks for it. */
function watchExits({ bridge, folder: { files }, pending }: Host): (watch: boolean) => Promise<UsageEvents> {
  // Each note reads the file, adds to it and writes it back. Two at once would start from the same
  // content and one exit would be lost, so notes and takes share one queue.
  const queues = new Queues()
  let watching = false

  async function read(): Promise<UsageEvents> {
    const stored = jsonOrNull(await textOrNull(files, dataFiles.lastExit))
    // Content that is damaged or of another shape counts as no events.
    if (!isRecord(stored) || !Array.isArray(stored.crash) || !Number.isInteger(stored.hang)) return NO_USAGE_EVENTS
    // New kinds are appended, so the oldest twenty stay: a twenty-first is written but falls away
    // at the next read.
    const crash = stored.crash.filter((kind) => Object.values(EXIT_KINDS).includes(kind)).slice(0, MOST_EXITS)
    // Counted from the kinds that were kept: of oom, killed and oom it makes 2.
    const oom = crash.filter((kind) => kind === 'oom').length
    return { crash, hang: Math.min(stored.hang as number, MOST_EXITS), oom, taps: [] }
  }

  function note(kinds: readonly string[], hangs: number): void {
    if (!watching) return
    const noted = queues.run('exits', async () => {
      const { crash, hang } = await read()
      await files.writeAtomic(dataFiles.lastExit, JSON.stringify({ crash: [...crash, ...kinds], hang: hang + hangs }))
    })
    // A write that fails costs this one exit and a warning; it does not reject.
    void pending.track(noted.catch(() => console.warn('[usage] an exit was not noted')))
  }

  bridge.onWindow((window) => {
    window.on('gone', ({ reason }) => note([EXIT_KINDS[reason]], 0))
    window.on('hung', () => note([], 1))
  })
  return (watch) => {
    // Takes effect at once, before the queued read, so an exit during the read is already judged
    // by the new value. Even a call that ends the watching gets what was noted before.
    watching = watch
    return queues.run('exits', async () => {
      const events = await read()
      // Removed in the same queued step as the read, so events are told once, and an exit noted
      // meanwhile waits and goes into a new file.
      await files.remove(dataFiles.lastExit)
      return events
    })
  }
}
