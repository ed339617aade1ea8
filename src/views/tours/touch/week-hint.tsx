// Tells the owner of a phone, once, that weeks are turned up and down.
import { useEffect, useState } from 'react'
import { phoneWeekStripRect } from '../../../core/touch/phone-bars.ts'
import { tourQaActive } from '../../../core/tours/touch/qa.ts'
import { tutorialText } from '../../../core/tours/pane-texts.ts'
import { usePhoneScreen } from '../../../devices/phone/screen.ts'
import { currentPos } from '../../../store/nav/nav-store.ts'
import { useShared } from '../../../store/shared/view-state.ts'
import { deviceFlagsStore, setDeviceFlags } from '../../../store/tours/device-flags.ts'
import { anyTourUp } from '../../../store/tours/presence.ts'
import { guideTourDisabled, tourQaParams } from '../../../store/tours/qa.ts'
import { Icon } from '../../../ui/icons/icon.tsx'
import { LAYERS } from '../../../ui/look/layers.ts'
import { anyDialogOpen } from '../../../ui/state/dialog-open.ts'
import { phoneUiStore } from '../../../ui/state/phone-ui.ts'
import './hud.css'

/** Never before the tour was offered, which teaches the same. */
function weekHintAllowed(): boolean {
  const { onboardingDone, weeklyHint, status } = deviceFlagsStore.getState()
  if (!onboardingDone || weeklyHint || status === null || status === 'due') return false
  return !guideTourDisabled() && !tourQaActive(tourQaParams()) && !anyTourUp() && currentPos().front === null
}

export function WeekSwipeHint() {
  const weekly = useShared(({ kind }) => kind === 'weekly')
  const screen = usePhoneScreen()
  const [shown, setShown] = useState(false)
  useEffect(() => {
    // Once the hint has been given no timer is started at all.
    if (!weekly || deviceFlagsStore.getState().weeklyHint) return
    // Looked at every 600 ms instead of once: a tour, a dialog or a snack may be up when the
    // weekly page opens, and the hint waits until they are gone.
    const timer = setInterval(() => {
      if (!weekHintAllowed() || anyDialogOpen() || phoneUiStore.getState().snack) return
      clearInterval(timer)
      // Stored as the hint appears, not as it goes, so closing the app in between does not bring
      // it up again.
      void setDeviceFlags({ weeklyHint: true })
      setShown(true)
    }, 600)
    return () => clearInterval(timer)
  }, [weekly])
  useEffect(() => {
    if (!shown) return
    // Whichever comes first, 3.5 seconds or a touch anywhere. Listening in the capture phase, it
    // hears the touch even if the page stops the event.
    const hide = () => setShown(false)
    const timer = setTimeout(hide, 3500)
    addEventListener('pointerdown', hide, true)
    return () => {
      clearTimeout(timer)
      removeEventListener('pointerdown', hide, true)
    }
  }, [shown])
  if (!shown || !weekly) return null
  const strip = phoneWeekStripRect(screen)
  // True only on an upright screen whose week strip lies in the lower half; elsewhere the hint
  // keeps to the bottom edge.
  const overStrip = screen.height >= screen.width && strip.y > screen.height / 2
  // Counted from the bottom: at a height of 800 with the strip at 700 the hint sits at 800 - 700 +
  // 12 = 112. Otherwise an inset of 34 gives 86, and an inset of 0 counts as 10 and gives 62.
  const bottom = overStrip ? screen.height - strip.y + 12 : Math.max(screen.insets.bottom, 10) + 52
  return (
    <p data-tour-layer role="status" className="mt-hud mt-hint" style={{ zIndex: LAYERS.bar, bottom }}>
      <Icon name="chevronUpDown" font={12} weight="bold" />
      {tutorialText('weekHint')}
    </p>
  )
}
