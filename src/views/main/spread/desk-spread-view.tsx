// Two days side by side in the planner window. A window that is paper takes the outline of the book; in any other the book lies
// on the desk.
import { type CSSProperties, useCallback, useEffect, useLayoutEffect, useMemo, useState } from 'react'
import { spreadGeometry } from '../../../book/open/book-geometry.ts'
import { openBookContext } from '../../../book/open/book-stage.ts'
import { OpenBook } from '../../../book/open/open-book.tsx'
import { getBridge } from '../../../bridge/current.ts'
import type { Rect } from '../../../core/base/rect.ts'
import { spreadHalves } from '../../../core/page/spread.ts'
import { captionLayoutFull } from '../../../core/window/palette-edge.ts'
import { useHasDeskLink } from '../../../paper/pads/desk-link.ts'
import {
  closeDeskSpreadMemo,
  deskSpreadMemoStore,
  setSpreadMemoCount,
  setSpreadMemoFrame,
  setSpreadPageRects,
  type SpreadMemoFrame,
} from '../../../paper/pads/desk/spread-state.ts'
import { useShared } from '../../../store/shared/view-state.ts'
import { useOverlayOver } from '../../../ui/overlays/over-part.ts'
import { storeHook } from '../../../ui/state/store-hook.ts'
import { useMorph } from '../chrome/morph.ts'
import { windowIsPaper } from '../chrome/window-chrome.tsx'
import { SpreadTurnCorners } from './corner-button.tsx'
import { reportSpreadShape } from './shape-report.ts'
import { type SoloControl, spreadSoloControl } from './solo-control.ts'
import './desk-spread.css'

const useDeskMemo = storeHook(deskSpreadMemoStore)
const closeMemo = () => closeDeskSpreadMemo()

/** `room` is where the two pages lie in the window. */
export function DeskSpreadView({ room, onDesk }: { room: Rect; onDesk: boolean }) {
  const halves = useMemo(() => spreadHalves(room), [room])
  const geo = useMemo(() => spreadGeometry(halves, room), [halves, room])
  const [control] = useState(() => spreadSoloControl(getBridge().window.setSpreadSolo))
  const seeThrough = useWindowOutline(control, onDesk ? null : room)
  const solo = useShared((shared) => shared.spreadSolo?.side)
  const memoOpen = useDeskMemo(({ open }) => open)
  // The pads of the memo page lie in a window above this one. While something else lies over the page, it shows them itself.
  const padsAbove = useHasDeskLink()
  const covered = useOverlayOver(memoOpen && padsAbove ? geo.verso : null)
  const tellMemoFrame = useCallback(
    (frame: SpreadMemoFrame | null) => setSpreadMemoFrame(frame && covered ? { ...frame, turning: true } : frame),
    [covered],
  )

  useLayoutEffect(() => setSpreadPageRects({ verso: geo.verso, recto: geo.recto }), [geo])
  useLayoutEffect(
    () => () => {
      control.stop()
      setSpreadPageRects(null)
      closeMemo()
    },
    [control],
  )

  return (
    <div
      className={onDesk ? 'ds-spread' : 'ds-spread is-window'}
      data-desk-spread=""
      data-see-through={seeThrough ? '' : undefined}
      data-solo={solo}
      style={{ '--qm-memo-label-room': `${memoLabelRoom(halves.u)}px` } as CSSProperties}
    >
      <openBookContext.Provider value={control}>
        <OpenBook
          kind="daily"
          geo={geo}
          u={halves.u}
          deskMemo={memoOpen}
          memoPlain={padsAbove && !covered}
          onMemoView={tellMemoFrame}
          onDeskMemoClose={closeMemo}
          onDeskMemoCount={setSpreadMemoCount}
        />
      </openBookContext.Provider>
      <SpreadTurnCorners geo={geo} />
    </div>
  )
}

/** Answers whether the window is cut to the book. */
function useWindowOutline(control: SoloControl, window: Rect | null): boolean {
  const [applied, setApplied] = useState(false)
  // Under the veil the book still has the size of the window before.
  const veiled = useMorph(({ phase }) => phase === 'out')
  const folded = useShared((shared) => shared.folded === true)
  const solo = useShared((shared) => shared.spreadSolo?.side)
  const away = veiled || folded

  useEffect(() => {
    const { setSpreadShape } = getBridge().window
    if (!setSpreadShape || away) return
    if (!window) return void setSpreadShape(null)
    const report = reportSpreadShape(window, control, setSpreadShape, setApplied)
    const back = () => {
      report.askAgain()
      control.askAgain()
    }
    const listeners = new AbortController()
    document.addEventListener('visibilitychange', back, { signal: listeners.signal })
    addEventListener('focus', back, { signal: listeners.signal })
    return () => {
      listeners.abort()
      report.stop()
    }
  }, [control, window, away])
  useEffect(() => () => void getBridge().window.setSpreadShape?.(null), [])
  useEffect(() => void (away || control.askAgain()), [control, away, solo])
  return applied && window !== null
}

/** The label of the memo page keeps to the right of the window's buttons. */
function memoLabelRoom(u: number): number {
  if (!windowIsPaper()) return 0
  const { x, width } = captionLayoutFull('daily', u)
  return Math.ceil(x + width + 10)
}
