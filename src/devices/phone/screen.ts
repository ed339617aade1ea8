// The phone's screen and the page on it, as bars and camera need them.
import { useMemo } from 'react'
import type { PaperGeometry } from '../../core/touch/camera-aims.ts'
import type { PhoneScreen } from '../../core/touch/phone-bars.ts'
import { useNav } from '../../store/nav/nav-store.ts'
import { useShared } from '../../store/shared/view-state.ts'
import { useDevice } from '../../ui/state/device.ts'
import { useToolBarPlace } from '../touch/bar-place.ts'

export function usePhoneScreen(): PhoneScreen {
  // Read one by one, so a change elsewhere in the device's state, such as the keyboard, makes no
  // new screen.
  const width = useDevice((device) => device.stable.width)
  const height = useDevice((device) => device.stable.height)
  const insets = useDevice((device) => device.insets)
  const place = useToolBarPlace()
  // The object stays the same until one of its parts changes; memos and callbacks that depend on
  // the screen rely on that.
  return useMemo(() => ({ width, height, insets, place }), [width, height, insets, place])
}

export function usePaperGeometry(): PaperGeometry {
  const kind = useShared((shared) => shared.kind)
  // The hook comes first so that it runs for every kind. In a month an open front is disregarded
  // but stays in the store.
  const front = useNav((nav) => nav.front !== null) && kind !== 'monthly'
  const screen = usePhoneScreen()
  const keyboardUp = useDevice((device) => device.keyboard.visible)
  return useMemo(() => ({ kind, front, screen, keyboardUp }), [kind, front, screen, keyboardUp])
}
