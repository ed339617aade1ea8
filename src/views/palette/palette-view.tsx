// The palette in a window of its own, which the host keeps beside the page.
import { useCallback, useEffect, useMemo, useState, useSyncExternalStore } from 'react'
import { getBridge } from '../../bridge/current.ts'
import { isSideEdge, type PaletteSide } from '../../core/window/palette-edge.ts'
import type { Size } from '../../core/base/rect.ts'
import { translate } from '../../core/texts/translate.ts'
import { busListen } from '../../store/shared/bus.ts'
import { mirrorArrives, subscribeMirror } from '../../store/shared/mirror.ts'
import { listenSharedSettings, loadSharedSettings } from '../../store/shared/settings.ts'
import { requestSyncView } from '../../store/shared/sync-view.ts'
import { useShared } from '../../store/shared/view-state.ts'
import { nowOnScreen } from '../../ui/content-stands.ts'
import { focusables } from '../../ui/input/focus.ts'
import { prefersReducedMotion } from '../../ui/input/motion.ts'
import { focusCycleKey } from '../keys/key-rules.ts'
import { PaletteStage } from './stage.tsx'
import { PaletteTourGlow } from './tour-slot.tsx'

const FADE_MS = 130
/** The host says when it has placed the palette; without a word it shows again after this time. */
const PLACED_WITHIN_MS = 1500

/** The planner window is asked while the letters load: the palette first draws with its pens. */
export function openPalette() {
  subscribeMirror()
  return PaletteView
}

function PaletteView() {
  useEffect(() => {
    document.title = translate('Quillmoor 팔레트')
    document.documentElement.style.background = 'transparent'
    // Names and pictures of the timetable's markers.
    void loadSharedSettings()
    listenSharedSettings()
  }, [])
  useEffect(() => requestSyncView(), [])
  useEffect(() => {
    // Reached by key, it begins at its first button.
    const onFocus = () => {
      if (document.activeElement === document.body) focusables(document.body)[0]?.focus({ preventScroll: true })
    }
    const onKey = (event: KeyboardEvent) => {
      const back = focusCycleKey(event)
      if (back !== null && !event.repeat) getBridge().deskpads?.focusCycle(back)
    }
    // Its ring would stay on a button that no key reaches any more.
    const onBlur = () => (document.activeElement as HTMLElement | null)?.blur()
    addEventListener('focus', onFocus)
    addEventListener('blur', onBlur)
    addEventListener('keydown', onKey)
    return () => {
      removeEventListener('focus', onFocus)
      removeEventListener('blur', onBlur)
      removeEventListener('keydown', onKey)
    }
  }, [])
  const wanted = useShared((shared) => shared.paletteEdge)
  const placedSide = useShared((shared) => shared.paletteSide)
  const { edge, faded } = useShownEdge(wanted)
  const side = isSideEdge(placedSide) === isSideEdge(edge) ? placedSide : edge
  const isSized = useSized()
  const tell = useCallback(
    (size: Size, shrunk: boolean, spare: number) => {
      getBridge().palette.setSize(size.width, size.height, { edge, shrunk, spare, drawn: isSized })
    },
    [edge, isSized],
  )
  const room = useScreenRoom()
  return (
    <div style={{ position: 'fixed', inset: 0, opacity: faded ? 0 : 1, transition: `opacity ${faded ? 0.12 : 0.22}s` }}>
      <PaletteStage
        side={side}
        room={room}
        onSize={tell}
        ownWindow={getBridge().palette.window === 'cut' ? 'cut' : 'clear'}
      />
      <PaletteTourGlow side={side} ownWindow />
    </div>
  )
}

/** Fonts and pens give the palette its size. It comes once they are on the screen: until then the browser drops every press. */
function useSized(): boolean {
  const [sized, setSized] = useState(false)
  useEffect(() => {
    void Promise.all([mirrorArrives(), document.fonts.ready])
      .then(nowOnScreen)
      .then(() => setSized(true))
  }, [])
  return sized
}

/** What the screen offers, also after it has become another one. */
function useScreenRoom(): Size {
  const size = useSyncExternalStore(watchScreen, () => `${screen.availWidth || 1400}x${screen.availHeight || 900}`)
  return useMemo(() => {
    const [width = 0, height = 0] = size.split('x').map(Number)
    return { width, height }
  }, [size])
}

function watchScreen(changed: () => void): () => void {
  const display = screen as unknown as EventTarget
  display.addEventListener('change', changed)
  addEventListener('resize', changed)
  return () => {
    display.removeEventListener('change', changed)
    removeEventListener('resize', changed)
  }
}

/** The card fades before it is laid out for another edge, and comes back where the host has put it. */
function useShownEdge(wanted: PaletteSide): { edge: PaletteSide; faded: boolean } {
  const [edge, setEdge] = useState(wanted)
  const [arrived, setArrived] = useState(wanted)
  useEffect(() => {
    if (edge === wanted) return
    const timer = setTimeout(setEdge, prefersReducedMotion() ? 0 : FADE_MS, wanted)
    return () => clearTimeout(timer)
  }, [edge, wanted])
  useEffect(() => {
    if (arrived === edge) return
    const arrive = () => setArrived(edge)
    const stop = busListen(({ type, from }) => type === 'palette.placed' && from === 'host' && arrive())
    const timer = setTimeout(arrive, PLACED_WITHIN_MS)
    return () => {
      stop()
      clearTimeout(timer)
    }
  }, [arrived, edge])
  return { edge, faded: edge !== wanted || arrived !== edge }
}
