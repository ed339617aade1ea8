// What stands in for a window's frame when the window is the page: its buttons, and the edges of the paper by which it is moved.
import { useEffect, useState, useSyncExternalStore } from 'react'
import { getBridge } from '../../../bridge/current.ts'
import type { SpreadSide } from '../../../bridge/records.ts'
import { spreadHalves } from '../../../core/page/spread.ts'
import { spreadInWindow } from '../../../core/window/spread-frames.ts'
import { DailyPageGeometry } from '../../../core/daily/layout.ts'
import { dragBandHeight } from '../../../core/window/palette-edge.ts'
import { type Rect, rectBottom, rectRight, rectXYWH } from '../../../core/base/rect.ts'
import { fitPage, pageLetterboxed } from '../../../core/page/sizes.ts'
import type { PageKind } from '../../../core/records/types.ts'
import { usageSettingChanged } from '../../../core/usage/usage.ts'
import { useWindowRoom } from '../../../paper/frame/page-frame.tsx'
import { useShared } from '../../../store/shared/view-state.ts'
import { pageIsSeen } from '../page-stands.ts'
import { CaptionButtons, type CaptionActions } from './caption.tsx'
import { useMorph } from './morph.ts'
import './chrome.css'

/** Whether the planner's window is its page. Elsewhere the window system draws a frame. */
export const windowIsPaper = () => getBridge().palette.window !== 'none' && !getBridge().snap.active

export function windowActions(): CaptionActions {
  const { window } = getBridge()
  const pin = () => {
    usageSettingChanged('pin_top')
    window.togglePin?.()
  }
  return {
    minimise: () => window.minimize(),
    maximise: () => window.toggleMaximize(),
    close: () => window.close?.(),
    pin: window.togglePin && pin,
    fold: window.toggleFold && (() => window.toggleFold?.()),
  }
}

export function WindowChrome() {
  const { room, kind, page } = useChromePlaces()
  const pinned = useShared((shared) => shared.pinned === true)
  const focused = useWindowFocus()
  const fitted = useFitted()
  const { width, height } = room
  // The window is shown when this first arrives: there is a page by then.
  useEffect(() => void pageIsSeen.then(() => getBridge().window.reportViewport?.(width, height)), [width, height])

  return (
    <CaptionButtons
      kind={kind}
      scale={page.scale}
      fitted={fitted}
      pinned={pinned}
      focused={focused}
      actions={windowActions()}
      style={{ left: Math.round(page.x), top: Math.round(page.y) }}
    />
  )
}

/**
 * They have to come first in the document. The system takes a drag region by its rectangle, whatever lies on top of it, and only
 * what follows it can cut a part out again.
 */
export function DragBands() {
  return useChromePlaces().bands.map(({ x, y, ...size }, index) => (
    <div key={index} className="wc-band" style={{ left: x, top: y, ...size }} />
  ))
}

function useChromePlaces() {
  const room = useWindowRoom()
  const kind = useShared((shared) => shared.kind)
  const spread = useShared((shared) => shared.spread === true)
  const solo = useShared((shared) => shared.spreadSolo?.side)
  const morphing = useMorph(({ phase }) => phase !== 'idle')
  if (spread && !morphing) return { room, kind, ...spreadChrome(room, solo) }
  const page = morphing ? { ...room, scale: fitPage(kind, room).scale } : fitPage(kind, room)
  return { room, kind, page, bands: dragBands(kind, page, room, !morphing && pageLetterboxed(room, kind)) }
}

/** Free paper at the top of the page; between the two parts of a daily page's band lies what is pressed in its head. */
function dragBands(kind: PageKind, page: Rect & { readonly scale: number }, room: Rect, letterboxed: boolean): Rect[] {
  const height = dragBandHeight(kind, page.scale)
  const band = (from: number, to: number) => rectXYWH(from, page.y, to - from, height)
  const right = rectRight(page)
  const at = (unit: number) => page.x + unit * page.scale
  const { timeRight } = DailyPageGeometry
  const bands =
    kind === 'daily' ? [band(page.x, at(timeRight - 330)), band(at(timeRight + 16), right)] : [band(page.x, right)]
  if (letterboxed)
    bands.push(
      rectXYWH(0, 0, room.width, page.y),
      rectXYWH(0, rectBottom(page), room.width, room.height - rectBottom(page)),
      rectXYWH(0, page.y, page.x, page.height),
      rectXYWH(right, page.y, room.width - right, page.height),
    )
  return bands.filter((each) => each.width > 0.5 && each.height > 0.5)
}

/** The buttons stand on the first page that is there. Two pages are moved by the tops of both, and by their coil. */
function spreadChrome(room: Rect, solo: SpreadSide | undefined) {
  const book = spreadInWindow(room)
  const { verso, recto, gutter, u } = spreadHalves(book)
  const placed = (half: Rect) => ({ ...half, x: book.x + half.x, y: book.y, scale: u })
  const tops = [verso, recto].flatMap((half) => dragBands('daily', placed(half), room, false))
  return {
    page: placed(solo === 'recto' ? recto : verso),
    bands: [...tops, rectXYWH(book.x + verso.width, book.y, gutter, book.height)],
  }
}

function useWindowFocus(): boolean {
  return useSyncExternalStore(
    (changed) => {
      addEventListener('focus', changed)
      addEventListener('blur', changed)
      return () => {
        removeEventListener('focus', changed)
        removeEventListener('blur', changed)
      }
    },
    () => document.hasFocus(),
  )
}

function useFitted(): boolean {
  const [fitted, setFitted] = useState(false)
  useEffect(() => {
    const { window } = getBridge()
    let told = false
    const stop = window.onMaximizedChange((next) => {
      told = true
      setFitted(next)
    })
    void window.isMaximized().then((first) => {
      if (!told) setFitted(first)
    })
    return () => {
      told = true
      stop()
    }
  }, [])
  return fitted
}
