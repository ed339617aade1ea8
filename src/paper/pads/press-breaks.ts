// What takes a pad or sticker out of the hand before it is let go. Such a press writes nothing.
import { navStore } from '../../store/nav/nav-store.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { lockStateStore } from '../../store/shared/lock.ts'
import { sharedStore } from '../../store/shared/view-state.ts'
import { deviceStore } from '../../ui/state/device.ts'

/** Another finger, a window that is hidden, locked or turned on its side, another planner. */
export function watchPressBreaks(cancel: () => void, signal: AbortSignal): void {
  addEventListener('pointerdown', cancel, { capture: true, signal })
  document.addEventListener('visibilitychange', cancel, { signal })
  stopOn(signal, [
    deviceStore.subscribe((now, before) => now.stable.width !== before.stable.width && cancel()),
    lockStateStore.subscribe(({ locked }) => locked && cancel()),
    plannerStore.subscribe(
      (now, before) => (now.dataOf !== before.dataOf || now.blocked !== before.blocked) && cancel(),
    ),
  ])
}

/** For what does not lie on a page: it is not dropped on another one than it was taken up for. */
export function watchPageTurns(cancel: () => void, signal: AbortSignal): void {
  const parts = ['day', 'week', 'front', 'slot'] as const
  stopOn(signal, [
    navStore.subscribe((now, before) => parts.some((part) => now[part] !== before[part]) && cancel()),
    sharedStore.subscribe((now, before) => now.kind !== before.kind && cancel()),
  ])
}

function stopOn(signal: AbortSignal, stops: readonly (() => void)[]): void {
  signal.addEventListener('abort', () => stops.forEach((stop) => stop()))
}
