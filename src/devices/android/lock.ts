// The app lock is the shell's. Here its commands are passed on, and its state is mirrored.
import type { LockService } from '../../bridge/members/lock.ts'
import type { LockStatus } from '../../bridge/records.ts'
import { isLockShape } from '../../store/shared/lock.ts'
import { announcer, answerOf, send } from './calls.ts'
import { QuillmoorLock } from './plugins.ts'

/** Absent when the shell has no lock. */
export async function phoneAppLock(onEngaged: () => void): Promise<LockService | undefined> {
  const changes = announcer<[LockStatus]>()
  let status = null as LockStatus | null

  function take(next: unknown): void {
    if (!isLockShape(next)) return
    const engages = next.locked && !status?.locked
    status = next
    if (engages) onEngaged()
    changes.tell(next)
  }

  // Listening comes first, and what was heard is newer than the answer: the lock may engage between the two.
  send(QuillmoorLock.addListener('change', take))
  const first = await answerOf(QuillmoorLock.status())
  if (!status) take(first)
  if (!status) return undefined

  return {
    initial: () => status!,
    onChange: changes.on,
    async enable() {
      const { value } = await answerOf(QuillmoorLock.enable())
      return value === 'on' || value === 'canceled' || value === 'needDeviceLock' ? value : 'error'
    },
    async disable() {
      const { value } = await answerOf(QuillmoorLock.disable())
      return value === 'off' || value === 'canceled' ? value : 'error'
    },
    confirmSensitive: async (kind) => (await answerOf(QuillmoorLock.confirmSensitive({ kind }))).value === true,
    setMinutes: async () => {},
    setWidgets: (show) => QuillmoorLock.setWidgets({ show }).catch(() => {}),
    lockNow() {},
    unlock: () => send(QuillmoorLock.unlock()),
    openDeviceSettings: () => send(QuillmoorLock.openDeviceSettings()),
    ackNotice: () => send(QuillmoorLock.ackNotice()),
    setCoverColor(color) {
      if (/^#[0-9a-f]{6}$/i.test(color)) send(QuillmoorLock.setCoverColor({ color }))
    },
  }
}
