// Keeps the tilt in step with all around it: the zoom, the planner, the size of the view, the desk's look, being hidden.
import { getBridge } from '../../bridge/current.ts'
import { sameJson } from '../../core/base/same.ts'
import { navStore } from '../../store/nav/nav-store.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { guideTourShowing, tourPresence } from '../../store/tours/presence.ts'
import { registerBackTarget } from '../../ui/input/back-targets.ts'
import { deviceStore } from '../../ui/state/device.ts'
import { FrameScheduler } from '../book3d/clocks.ts'
import { forwardHintShown, markForwardHintShown } from '../shelf/last-opened.ts'
import { watchDeskLook } from './desk-look.ts'
import type { DeskTiltAdapter } from './tilt-adapter.ts'
import { deskTiltUi } from './tilt-ui.ts'
import { deskTilt, isSmallestZoom } from './tilt.ts'

const HINT = { atArrival: 3, showsMs: 3000 }
/**
 * Counts for as long as the page lives, over several watches.
 */
let arrivals = 0

/** The answer ends it. */
export function watchDeskTilt(adapter: DeskTiltAdapter): () => void {
  const listeners = new AbortController()
  const { signal } = listeners
  let atMin = false
  const relayout = new FrameScheduler(() => deskTilt.relayout())
  // The form lays itself out in the first frame after a change of size.
  const resized = new FrameScheduler(() => relayout.invalidate())
  // A tilt that is neither active nor within reach of the present zoom needs no pictures.
  const prepare = new FrameScheduler(() => void ((deskTilt.active || atMin) && deskTilt.prepare(!deskTilt.active)))

  function zoomRested(z: number): void {
    // A moving tilt ignores the zoom, and a resting one is only laid out anew when the zoom has
    // left its smallest.
    if (deskTilt.active && !deskTilt.resting) return
    if (deskTilt.resting && !isSmallestZoom(z)) return relayout.invalidate()
    // Compared before `atMin` is overwritten. Resting twice at the smallest zoom is one arrival;
    // leaving and coming back makes the second.
    const arrived = isSmallestZoom(z) && !atMin
    atMin = isSmallestZoom(z)
    if (!arrived) return
    deskTilt.prepare(true)
    // Equality, so that only the third arrival asks for the hint and no later one does.
    if (++arrivals === HINT.atArrival) showHint()
  }

  // Asked again whenever the page comes back, as the setting may have changed meanwhile. An answer
  // that arrives after the end is dropped.
  const askScreenReader = () =>
    getBridge()
      .accessibility?.screenReader()
      .then((on) => signal.aborted || (deskTilt.screenReader = on))
      .catch(() => {})
  void askScreenReader()
  document.addEventListener(
    'visibilitychange',
    () => void (document.hidden ? deskTilt.stop(true, true) : askScreenReader()),
    {
      signal,
    },
  )

  const stops = [
    deskTilt.attach(adapter),
    adapter.connect(deskTilt.hook, zoomRested),
    registerBackTarget(() => deskTilt.active),
    tourPresence.subscribe(() => guideTourShowing() && deskTilt.stop(true, true)),
    watchDeskLook(() => prepare.invalidate()),
    plannerStore.subscribe(({ library }, before) => {
      const { activeID = null } = library
      if (!deskTilt.active || activeID === before.library.activeID) return
      deskTilt.select(activeID)
      // A book that was not in the library before has just been added, and the tilt makes way for
      // it.
      if (!before.library.books.some(({ id }) => id === activeID)) deskTilt.exit('fit')
    }),
    deviceStore.subscribe(({ stable, insets }, before) => {
      if (!deskTilt.active || sameJson([stable, insets], [before.stable, before.insets])) return
      // A relayout already waiting would come before the form has laid itself out, so it is
      // replaced by one that comes a frame later.
      relayout.stop()
      resized.invalidate()
    }),
    navStore.subscribe((now, before) => {
      const moved = (['day', 'week', 'front', 'slot'] as const).some((part) => now[part] !== before[part])
      if (moved && deskTilt.resting && !deskTilt.navHeldNow) deskTilt.exit('fit')
    }),
  ]
  return () => {
    // The schedulers stop last, so that a frame asked for up to then is dropped too.
    listeners.abort()
    for (const stop of stops) stop()
    for (const frames of [relayout, resized, prepare]) frames.stop()
  }
}

function showHint(): void {
  if (forwardHintShown()) return
  // Noted before it shows, so that closing the view during the three seconds does not bring it
  // back.
  markForwardHintShown()
  deskTiltUi.setState({ hint: true })
  setTimeout(() => deskTiltUi.setState({ hint: false }), HINT.showsMs)
}
