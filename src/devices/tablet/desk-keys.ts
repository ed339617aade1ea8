// Ties the zoom to the rest of the window: turns wait for the whole page, and keys and wheel zoom as fingers do.
import { mobileCurlSession } from '../../book/turn/raster-curl.ts'
import { deskTilt, isSmallestZoom } from '../../book/desk/tilt.ts'
import { clamp } from '../../core/base/numbers.ts'
import { translate } from '../../core/texts/translate.ts'
import { clampZoomStep, fitLabel, isZoomedIn, ZOOM, ZOOM_EPSILON } from '../../core/touch/zoom.ts'
import { registerZoomGetter } from '../../paper/bookmarks/tabs.tsx'
import { deskSpreadView } from '../../paper/pads/desk/spread-state.ts'
import { navStore, setFitGate } from '../../store/nav/nav-store.ts'
import { isComposing } from '../../ui/input/composition.ts'
import { isOverlayOpen } from '../../ui/input/focus.ts'
import { zoomKeyStep } from '../../ui/input/key-code.ts'
import { emitToolbarToast } from '../../ui/overlays/toast.ts'
import { followScreenReader } from '../touch/screen-reader.ts'
import { zoomController } from './zoom.ts'
import { guideTourShowing, tourPresence } from '../../store/tours/presence.ts'

/** `stage` holds the desk and the paper, `layer` is what zooms. The answer ends it all. */
export function connectZoom(stage: HTMLElement, layer: HTMLElement): () => void {
  // Ends whatever listens through `signal`: the key and wheel listeners, the pending wheel timer
  // and the watch on the tour. What answers with its own stop function goes into `stops` instead.
  const listeners = new AbortController()
  const { signal } = listeners
  const stops = [
    zoomController.layer.attach(layer),
    setFitGate((retry, strict) => zoomController.whenFit(retry, strict)),
    registerZoomGetter(() => zoomController.view.z),
    fitAfterTurns(),
    followScreenReader((runs) => zoomController.setOff('screenReader', runs)),
    // The pictures that the curl turns are as fine as the paper is seen.
    zoomController.ui.subscribe(({ moving }, before) => before.moving && !moving && mobileCurlSession()?.prewarmIn(80)),
  ]
  // Asked anew at each key and wheel event, because an overlay may open or the stage become inert
  // at any moment. `closest` also looks at the stage itself, not just at what holds it.
  const zooms = () => zoomController.enabled && !isOverlayOpen() && !stage.closest('[inert]')
  zoomController.onEdgeFling = explainFling
  followTour(signal)
  zoomByKeys(zooms, signal)
  zoomByWheel(stage, zooms, signal)
  // The reset runs while the layer is still attached and the fit gate still set; the loop over
  // `stops` takes both away only after it.
  return () => {
    listeners.abort()
    zoomController.onEdgeFling = null
    zoomController.reset()
    for (const stop of stops) stop()
  }
}

/** Changes when other pages lie open, but not when the other page of an open book becomes the current one. */
export function shownPagesKey(): string {
  const { view } = deskSpreadView.getState()
  const { day, week, front, slot } = navStore.getState()
  // With a desk view the key is made of its kind and spread alone, so a new day within the same
  // spread leaves it as it was. Without one, a change of day, week, front or slot makes a new key.
  return view ? `${view.kind}:${view.spread}` : [day, week, front, slot].join('|')
}

/**
 * Either store can change the key, so both run the same check. When one turn reaches both, the
 * second call finds the key it already knows and does nothing.
 */
function fitAfterTurns(): () => void {
  let shown = shownPagesKey()
  const check = () => {
    const before = shown
    // Stored before the conditions are looked at: pages that change while the zoom is held or
    // returning are not fitted later for that same change.
    shown = shownPagesKey()
    const { view, held, isReturning } = zoomController
    if (shown !== before && isZoomedIn(view.z) && !held && !isReturning) zoomController.fit()
  }
  const stops = [navStore.subscribe(check), deskSpreadView.subscribe(check)]
  return () => stops.forEach((stop) => stop())
}

/**
 * Kept for the whole module, so the hint shows once per load of the page, even when `connectZoom`
 * is ended and called again.
 */
let flingExplained = false

function explainFling(): void {
  if (flingExplained) return
  flingExplained = true
  const action = { label: fitLabel(), run: () => zoomController.fit() }
  emitToolbarToast({ glyph: 'hand', text: translate('넘기려면 전체 보기로 돌아와요'), action, ms: 4000 })
}

/** A tour points at the whole page. */
function followTour(signal: AbortSignal): void {
  const follow = () => zoomController.setOff('tour', guideTourShowing())
  follow()
  signal.addEventListener('abort', tourPresence.subscribe(follow))
}

function take(event: Event): void {
  event.preventDefault()
  event.stopPropagation()
}

function zoomByKeys(zooms: () => boolean, signal: AbortSignal): void {
  const onKey = (event: KeyboardEvent) => {
    const step = event.defaultPrevented || isComposing(event) ? 0 : zoomKeyStep(event)
    // Leaves before `take`, so a key that is no zoom key, or comes while zooming is off, still
    // reaches the page and the browser.
    if (step === 0 || !zooms()) return
    take(event)
    // While the desk is tilted the flat zoom gets no steps. A step in leaves the tilt once it
    // rests; other zoom keys are swallowed.
    if (deskTilt.active) return step > 0 && deskTilt.resting ? deskTilt.exit() : undefined
    // Only a step out from the smallest zoom, with nothing moving, goes on into the tilt. If
    // `enter` refuses, the key falls back to an ordinary step.
    const goesOn = step < 0 && isSmallestZoom(zoomController.view.z) && !zoomController.moving
    if (!goesOn || !deskTilt.enter()) zoomController.step(step)
  }
  addEventListener('keydown', onKey, { capture: true, signal })
}

/** A trackpad does not tell when its pinch ends. */
const WHEEL_RESTS_MS = 180

function zoomByWheel(stage: HTMLElement, zooms: () => boolean, signal: AbortSignal): void {
  let timer: ReturnType<typeof setTimeout> | undefined
  const settle = () => {
    const { z } = zoomController.view
    if (Math.abs(clampZoomStep(z) - z) > ZOOM_EPSILON) zoomController.zoomTo(clampZoomStep(z))
  }
  const onWheel = (event: WheelEvent) => {
    const { z } = zoomController.view
    // Browsers report a trackpad pinch as a wheel event with `ctrlKey` set. A plain wheel is taken
    // only while zoomed in, where it pans; otherwise it stays with the page.
    if (!(event.ctrlKey || isZoomedIn(z)) || !stage.contains(event.target as Node) || !zooms()) return
    take(event)
    if (!event.ctrlKey) return zoomController.nudge(-event.deltaX, -event.deltaY)
    // The exponent makes equal and opposite strokes cancel out: a deltaY of -10 multiplies z by
    // about 1.105 and one of 10 by about 0.905, which gives 1 again.
    const wanted = clamp(z * Math.exp(-event.deltaY * 0.01), ZOOM.min, ZOOM.max)
    zoomController.zoomTo(wanted, { x: event.clientX, y: event.clientY }, false)
    // Each wheel event puts the settling off again, so it runs once the wheel has been quiet for
    // the whole wait.
    clearTimeout(timer)
    timer = setTimeout(settle, WHEEL_RESTS_MS)
  }
  // Browsers may treat wheel listeners on the window as passive, and `preventDefault` in `take`
  // would then do nothing.
  addEventListener('wheel', onWheel, { capture: true, passive: false, signal })
  signal.addEventListener('abort', () => clearTimeout(timer))
}
