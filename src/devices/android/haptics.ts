// Vibrations: by the app's own component, or by the standard service in a shell without it.
import { ImpactStyle, NotificationType } from '@capacitor/haptics'
import type { HapticsService } from '../../bridge/members/haptics.ts'
import { isMissing, send } from './calls.ts'
import type { HapticKind } from './native.ts'
import { Haptics, QuillmoorHaptics } from './plugins.ts'

export function phoneHaptics(): HapticsService {
  // Turns false at the first call that the shell lacks and stays so for this service; from then on
  // the standard one is used directly.
  let hasOwn = true
  // The standard service needs a selection begun before it can change. The promise is kept, so
  // that it begins once and quick ticks wait for the same start.
  let selecting: Promise<void> | undefined

  function play(kind: HapticKind, standard: () => Promise<void>): void {
    if (!hasOwn) return send(standard())
    QuillmoorHaptics.perform({ kind }).catch((error: unknown) => {
      // Other failures are dropped without a substitute. Only a missing call is made up for, and
      // at once, so that the very first touch is felt too.
      if (!isMissing(error)) return
      hasOwn = false
      send(standard())
    })
  }

  return {
    impact: (style) =>
      style === 'medium'
        ? play('strong', () => Haptics.impact({ style: ImpactStyle.Medium }))
        : play('tap', () => Haptics.impact({ style: ImpactStyle.Light })),
    selection: () =>
      play('tick', () => (selecting ??= Haptics.selectionStart()).then(() => Haptics.selectionChanged())),
    // Every type but "success" is played as a bump, or as the standard warning.
    notification: (type) =>
      type === 'success'
        ? play('success', () => Haptics.notification({ type: NotificationType.Success }))
        : play('bump', () => Haptics.notification({ type: NotificationType.Warning })),
  }
}
