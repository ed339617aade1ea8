// What the planner window does when the app lock engages, opens or has something to say.
import { getBridge } from '../../bridge/current.ts'
import type { LockStatus } from '../../bridge/records.ts'
import { paletteColour } from '../../core/page/colours.ts'
import { closeBookmarkUi } from '../../paper/bookmarks/state.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { lockStateStore } from '../../store/shared/lock.ts'
import { closeFloating } from '../../ui/overlays/floating.tsx'
import { closeGalleryList } from '../../ui/state/gallery.ts'
import { overlayStore } from '../../ui/state/overlay-requests.ts'
import { closePaperTools } from '../../ui/state/paper-tools.ts'

type LockChange = Pick<LockStatus, 'locked' | 'notice'>

interface LockDeps {
  readonly blur: () => void
  readonly save: () => void
  readonly closePanels: () => void
  readonly notify: (notice: string) => void
  readonly acknowledge: () => void
}

/**
 * Works on the difference between two states, so calling it again with the same state does
 * nothing. The step from open to locked runs blur, save and closePanels; a state that was locked
 * already runs none of them.
 */
export function applyLockChange(before: LockChange, after: LockChange, deps: LockDeps): void {
  if (after.locked && !before.locked) {
    // The field that is being written hands over its text when it loses the focus: it must come first.
    deps.blur()
    deps.save()
    deps.closePanels()
  }
  // A notice counts only in an open planner and only when it differs from the one before: null to
  // 'turnedOff' is told, 'turnedOff' to 'turnedOff' is not.
  if (after.locked || !after.notice || after.notice === before.notice) return
  // This one is acknowledged without a message.
  if (after.notice !== 'needDeviceLock') deps.notify(after.notice)
  deps.acknowledge()
}

export function closeLockedPanels(): void {
  closeFloating()
  closePaperTools()
  closeBookmarkUi()
  closeGalleryList()
  const overlays = overlayStore.getState()
  overlays.close()
  overlays.closePage()
}

/** The cover has the colour of the open planner. */
export function lockCoverColor(cover: number): string {
  const { accent } = paletteColour(cover)
  // Anything but six hex digits gives way to the fixed colour: '#3a86d4' becomes '#3A86D4', while
  // '#abc' becomes '#E5577E'.
  return /^#[0-9a-f]{6}$/i.test(accent) ? accent.toUpperCase() : '#E5577E'
}

const openCoverColor = () => lockCoverColor(plannerStore.getState().activeBook()?.cover ?? 0)

/** Returns a function that stops it. */
export function startLockWiring(): () => void {
  const { lock, kind } = getBridge()
  // A host without a lock gets no subscriptions, and the caller still has a function to call.
  if (!lock) return () => {}
  const deps: LockDeps = {
    blur: () => document.activeElement instanceof HTMLElement && document.activeElement.blur(),
    save: () => void plannerStore.saveNow(),
    closePanels: closeLockedPanels,
    // The texts are loaded when the first notice needs them, and a notice without words puts up
    // nothing.
    notify: async (notice) => {
      const { lockStateText } = await import('../../core/lock/texts.ts')
      const message = lockStateText(notice, kind === 'phone' ? 'android' : 'win')
      if (message) plannerStore.pushNotice({ level: 'info', message })
    },
    acknowledge: () => lock.ackNotice(),
  }
  const now = lockStateStore.getState()
  // The present state is compared with itself minus its notice. A notice that is already there
  // therefore counts as new, while a planner that starts locked does not run the locking steps.
  applyLockChange({ ...now, notice: null }, now, deps)
  const stopLock = lockStateStore.subscribe((after, before) => applyLockChange(before, after, deps))

  // The last colour sent. The planner also changes for reasons that leave the cover alone, and
  // those must not reach the host.
  let colour = ''
  const sendColour = () => {
    if (colour === openCoverColor()) return
    colour = openCoverColor()
    lock.setCoverColor?.(colour)
  }
  sendColour()
  const stopColour = plannerStore.subscribe(sendColour)
  return () => {
    stopLock()
    stopColour()
  }
}
