// Updates of the program, as the desktop's updater reports them.
import { HOUR_MS } from '../../core/base/waits.ts'
import type { UpdateStatus } from '../../bridge/contract.ts'
import type { UpdateStatus as DesktopStatus } from '../desktop/contract.ts'
import type { Host } from './host.ts'

const firstCheckMs = 30_000
const checkMs = 6 * HOUR_MS
const tellAgainMs = 400

/** `saveAll` answers false when something could not be saved: then nothing is installed. */
export function serveUpdates(host: Host, saveAll: () => Promise<boolean>): void {
  const { bridge, clock, desktop, env, snapshots } = host
  const { facts } = desktop.program
  // Settled once, at the start. A build that is not packaged says so on every platform, and any
  // text in QUILLMOOR_NO_UPDATES that is not empty switches updates off, even '0'.
  const disabled = !facts.packaged
    ? 'development build'
    : !desktop.can.updates || facts.platform !== 'win32' || env.QUILLMOOR_NO_UPDATES
      ? 'platform'
      : null

  const status = (): UpdateStatus =>
    disabled ? { state: 'disabled', reason: disabled } : statusOf(desktop.updater.status())
  // The status goes out before the check, so whoever asks hears something even where updates are
  // disabled. A download under way or an update that waits is left alone.
  const check = async () => {
    bridge.broadcast('updates.onStatus', [status()])
    const { state } = status()
    if (state !== 'disabled' && state !== 'ready' && state !== 'downloading') await desktop.updater.check()
  }
  desktop.on('updateStatus', () => bridge.broadcast('updates.onStatus', [status()]))
  if (!disabled && !snapshots) {
    clock.after(firstCheckMs, () => void check())
    clock.every(checkMs, () => void check())
  }

  bridge.serve({
    'updates.check': check,
    async 'updates.install'() {
      // In any other state nothing is saved either, as saveAll runs only for an update that is
      // ready.
      if (status().state === 'ready' && (await saveAll())) desktop.updater.install()
    },
    // A window that opens later hears of an update that waits, once it has drawn itself.
    'updates.onStatus'({ window }) {
      // The status is read when the wait is over, so the window hears what holds then.
      clock.after(tellAgainMs, () => {
        const now = status()
        if (now.state === 'ready' || now.state === 'disabled') bridge.push(window, 'updates.onStatus', now)
      })
    },
  })
}

/**
 * Narrows the desktop's status to what views get: 41.6 percent becomes 42, and states without a
 * case keep only their name.
 */
function statusOf(status: DesktopStatus): UpdateStatus {
  switch (status.state) {
    case 'disabled':
      return { state: 'disabled', reason: 'platform' }
    case 'downloading':
      return { state: 'downloading', percent: Math.round(status.percent) }
    case 'available':
    case 'ready':
    case 'error':
      return status
    default:
      return { state: status.state }
  }
}
