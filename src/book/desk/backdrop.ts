// Decides when the desk must be painted anew, and shows the newest painting. Until it is ready the last one stays.
import { flushSync } from 'react-dom'
import { createStore } from 'zustand/vanilla'
import { messageOf } from '../../core/base/errors.ts'
import { quantiseDeskWeight } from '../../core/desk/layers.ts'
import { deskBookRect, type DeskLayout, deskLayoutKey, hasDesk } from '../../core/desk/layout.ts'
import { themeStatusBar } from '../../core/desk/theme-css.ts'
import { formFactorOf } from '../../core/shelf/touch-layout.ts'
import { followDeskTheme } from '../../store/device/desk.ts'
import { prefersReducedMotion } from '../../ui/input/motion.ts'
import { storeHook } from '../../ui/state/store-hook.ts'
import { releaseCanvas } from './canvas.ts'
import { type DeskLight, deskLightNow, msUntilLightChanges, watchDarkMode } from './light-now.ts'
import { forgetPaintings, paintDesk } from './paint-desk.ts'
import { applyDeskAttributes, litCssVariables } from './root-marks.ts'
import { deskSceneStore, NO_DESK, type PaintedDesk } from './scene-store.ts'
import { deskStatusBand, removeStatusBand } from './status-band.ts'

const MOST_PIXELS = 9_000_000

let watchers = 0
let stopWatching = () => {}
let layout: DeskLayout | null = null
/**
 * Set only when a painting is committed; empty while none is shown.
 */
let shownKey = ''
/** The request that is being painted. Any other is stale. */
const pendingStore = createStore<{ readonly request: { readonly key: string } | null }>(() => ({ request: null }))
const usePending = storeHook(pendingStore)
let clock: ReturnType<typeof setTimeout> | undefined
let fade: ViewTransition | null = null
const pointersDown = new Set<number>()

export const isDeskPending = (): boolean => pendingStore.getState().request !== null
export const useDeskPending = (): boolean => usePending(({ request }) => request !== null)

const setPending = (request: { readonly key: string } | null) => pendingStore.setState({ request })

/** The desk is kept painted for as long as anyone watches. */
export function watchDeskBackdrop(): () => void {
  // Only the first watcher starts the listeners; later ones are counted. Each answer takes one off
  // the count and so must be called just once.
  if (++watchers === 1) {
    stopWatching = startWatching()
    renderDeskBackdrop()
  }
  return () => {
    if (--watchers === 0) clearDesk()
  }
}

export function setDeskLayout(next: DeskLayout): void {
  const known = layout !== null && deskLayoutKey(layout) === deskLayoutKey(next)
  if (known) return
  // Without a desk the layout is null, which ends in marks alone. It is also kept while nobody
  // watches, for the first watcher to paint.
  layout = hasDesk(next) ? next : null
  renderDeskBackdrop()
}

/** `user`: the desk was chosen. `clock`: the sun has moved. `env`: anything else, which shows without a fade. */
export function renderDeskBackdrop(reason: 'user' | 'clock' | 'env' = 'env'): void {
  if (watchers === 0) return
  const light = deskLightNow()
  // Every call sets the timer anew, so at most one is waiting.
  clearTimeout(clock)
  const wait = msUntilLightChanges()
  if (wait !== null) clock = setTimeout(renderDeskBackdrop, wait, 'clock')
  if (!layout) {
    setPending(null)
    return applyDeskAttributes(light)
  }
  // Read before the marks below can overwrite it. The clock fades only when the named time
  // changes; a small move of the sun just swaps the painting.
  const { deskTime = light.time } = document.documentElement.dataset
  const fades = reason === 'user' || (reason === 'clock' && deskTime !== light.time)
  // A view of 1000 by 1500 at ratio 3 would take 13.5 million pixels; the limit lowers its scale
  // to about 2.45.
  const scale = Math.min(devicePixelRatio || 1, Math.sqrt(MOST_PIXELS / (layout.width * layout.height)))
  // Holds what the painting depends on. The weight is quantised, so that light which has hardly
  // moved gives the same key and no new painting.
  const key = [light.id, quantiseDeskWeight(light.w), Math.round(scale * 100), deskLayoutKey(layout)].join('/')
  // Before a fade the marks wait for the commit, or the old picture of the fade would already have
  // the new look.
  if (!fades || key === shownKey) applyDeskAttributes(light, formFactorOf(layout))
  // Back at the desk that shows, whatever was chosen in between is no longer wanted.
  if (key === shownKey) setPending(null)
  else if (key !== pendingStore.getState().request?.key) void paintAndShow(key, light, layout, scale, fades)
}

async function paintAndShow(
  key: string,
  light: DeskLight,
  room: DeskLayout,
  scale: number,
  fades: boolean,
): Promise<void> {
  // Compared by identity, not by key: when the same desk is asked for again after another, the
  // earlier painting stays stale.
  const request = { key }
  setPending(request)
  const stale = () => pendingStore.getState().request !== request
  try {
    const desk = light.theme.tile
      ? await paintDesk(light.theme, quantiseDeskWeight(light.w), room, scale, stale)
      : NO_DESK
    if (!desk || stale()) return
    // A fade calls this later, when the request may have been replaced or the desk cleared, so it
    // checks once more.
    const commit = () => {
      if (stale()) return
      setPending(null)
      shownKey = key
      show(desk, light, room)
    }
    // A fade takes the page out of a finger's reach.
    if (!fades || pointersDown.size > 0 || !mayFade()) return commit()
    // The browser takes the new picture when the callback ends; `flushSync` makes React write its
    // changes before that.
    fade = document.startViewTransition(() => flushSync(commit))
    // A fade that is cut short has still made its change.
    fade.ready.catch(() => {})
    // Waits for the change, not for the end of the animation, so that an error in the commit
    // reaches the catch.
    await fade.updateCallbackDone
  } catch (error) {
    console.warn(`[desk] ${messageOf(error)}`)
    if (stale()) return
    setPending(null)
    applyDeskAttributes(light, formFactorOf(room))
  }
}

const mayFade = () => 'startViewTransition' in document && !prefersReducedMotion() && !document.hidden

function show(desk: PaintedDesk, light: DeskLight, room: DeskLayout): void {
  const shape = formFactorOf(room)
  applyDeskAttributes(light, shape)
  litCssVariables(desk.light && { ...light, ...deskBookRect(room) })
  deskStatusBand(desk, room, themeStatusBar(light.theme, light.time, shape))
  replaceDesk({ ...desk, width: room.width, height: room.height })
}

function replaceDesk(next: typeof NO_DESK): void {
  // Taken before the store changes, or the new canvases would be the ones released.
  const { canvas, paper, veil } = deskSceneStore.getState()
  deskSceneStore.setState(next)
  if (!next.light) forgetPaintings()
  // By then the views have taken the new ones.
  requestAnimationFrame(() => [canvas, paper, veil].forEach((old) => old && releaseCanvas(old)))
}

function startWatching(): () => void {
  const listeners = new AbortController()
  // Capturing on the window sees a press even if an element below stops the event.
  const options = { signal: listeners.signal, capture: true }
  const press = ({ pointerId }: PointerEvent) => {
    pointersDown.add(pointerId)
    fade?.skipTransition()
  }
  addEventListener('pointerdown', press, options)
  for (const end of ['pointerup', 'pointercancel'] as const)
    addEventListener(end, ({ pointerId }) => pointersDown.delete(pointerId), options)
  // Timers may be held back while the page is hidden, so the light is looked at again on return.
  document.addEventListener('visibilitychange', () => document.hidden || renderDeskBackdrop(), options)
  const stops = [
    followDeskTheme(() => renderDeskBackdrop('user')),
    watchDarkMode(() => renderDeskBackdrop()),
    () => listeners.abort(),
  ]
  return () => stops.forEach((stop) => stop())
}

function clearDesk(): void {
  stopWatching()
  pointersDown.clear()
  clearTimeout(clock)
  // Makes a painting still under way stale, so that it cannot show after the desk is gone.
  setPending(null)
  layout = fade = null
  shownKey = ''
  replaceDesk(NO_DESK)
  litCssVariables(null)
  removeStatusBand()
  applyDeskAttributes(null)
}
