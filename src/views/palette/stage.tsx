// The palette's card: open with all tools, or collapsed to a handle that opens it for a look.
import { type CSSProperties, useCallback, useEffect, useLayoutEffect, useMemo, useState } from 'react'
import { isSideEdge, lengthened, type PaletteSide } from '../../core/window/palette-edge.ts'
import { sameJson } from '../../core/base/same.ts'
import type { Size } from '../../core/base/rect.ts'
import { setSharedStore, sharedStore, useShared } from '../../store/shared/view-state.ts'
import { prefersReducedMotion } from '../../ui/input/motion.ts'
import { PaletteBody } from './body.tsx'
import { togglePaletteCollapsed } from './collapse.ts'
import { type PaletteCard, PaletteCardContext } from './context.ts'
import { PaletteHandle } from './handle.tsx'
import { releasePressedButton } from '../../ui/input/press.ts'
import { createPeek, viewClock } from '../../ui/input/peek.ts'
import { type BodySize, fitPalette, fittedBody, paletteHandleSize, paletteWindowSize } from './size.ts'
import './palette.css'

export interface PaletteStageProps {
  side: PaletteSide
  /** What the screen or the window offers. */
  room: Size
  /** Always open or always collapsed, for pictures. */
  open?: boolean
  /** The size that the whole palette needs, with its margins; `shrunk` while only the handle shows. `spare` of it lies behind the card. */
  onSize: (size: Size, shrunk: boolean, spare: number) => void
  /** A window of its own has to grow before the body can show in it; one that is cut to the card can't follow its motion. */
  ownWindow?: 'clear' | 'cut'
}

const GROW_MS = 34
const SHRINK_MS = 500

export function PaletteStage({ side, room, open: forced, onSize, ownWindow }: PaletteStageProps) {
  const collapsed = useShared((shared) => shared.paletteCollapsed)
  const forceOpen = useShared(({ ext }) => ext.paletteForceOpen === true)
  const held = useShared(({ ext }) => ext.paletteHold === true)
  const [peeking, setPeeking] = useState(false)
  const [peek] = useState(() => createPeek(viewClock, setPeeking))
  useLayoutEffect(() => peek.setPinned(!collapsed), [peek, collapsed])
  useEffect(() => peek.hold('planner', held), [peek, held])
  useEffect(() => {
    // What is chosen while the palette is closed was chosen by key; it shows itself for a moment.
    const stop = sharedStore.subscribe((now, before) => {
      const chosen = now.tool !== before.tool || now.category !== before.category
      if (chosen && now.penAuto === null) peek.flash()
    })
    return () => {
      stop()
      peek.stop()
    }
  }, [peek])

  const open = forced ?? (forceOpen || !collapsed || peeking)
  const { shown, shrunk } = useOpening(open, ownWindow)
  const card = useMemo<PaletteCard>(() => ({ side, hold: peek.hold }), [side, peek])

  const [body, measure] = useBodySize()
  const fit = useMemo(() => body && fitPalette(body, side, room), [body, side, room])
  const full = body && fit && fittedBody(body, fit)
  const spare = fit?.spare ?? 0
  const { width, height } = full ? lengthened(full, side, spare) : { width: 0, height: 0 }
  useLayoutEffect(() => {
    if (width > 0) onSize(paletteWindowSize({ width, height }), shrunk, spare)
  }, [width, height, shrunk, spare, onSize])

  const settled = useSettled(body !== null)
  const animated = settled && ownWindow !== 'cut'
  const zoom: CSSProperties = fit && fit.zoom < 1 ? { transform: `scale(${fit.zoom})` } : {}
  return (
    <PaletteCardContext value={card}>
      <div
        className={`pal-stage at-${side}`}
        onPointerMove={(event) => peek.buttons(event.buttons)}
        onClickCapture={releasePressedButton}
        onContextMenuCapture={releasePressedButton}
      >
        <div
          className={`pal-card${shown ? ' open' : ''}${animated ? '' : ' still'}`}
          style={
            shown && full
              ? { ...full, [isSideEdge(side) ? 'marginBottom' : 'marginRight']: spare }
              : paletteHandleSize(side)
          }
          onPointerEnter={() => peek.overCard(true)}
          onPointerLeave={() => peek.overCard(false)}
        >
          <div className="pal-layer" inert={!shown} aria-hidden={!shown} style={zoom}>
            <PaletteBody
              ref={measure}
              pinned={!collapsed || !open}
              onArrow={forceOpen ? undefined : togglePaletteCollapsed}
              column={fit?.column}
            />
          </div>
          <div className="pal-layer handle" inert={shown} aria-hidden={shown}>
            <PaletteHandle onPin={() => setSharedStore({ paletteCollapsed: false })} onHover={peek.hoverHandle} />
          </div>
        </div>
      </div>
    </PaletteCardContext>
  )
}

/** The body shows after the window has grown, and the window shrinks after the body has gone. */
function useOpening(open: boolean, ownWindow: PaletteStageProps['ownWindow']): { shown: boolean; shrunk: boolean } {
  const [grown, setGrown] = useState(open)
  useEffect(() => {
    const isStill = prefersReducedMotion() || ownWindow === 'cut'
    const wait = open ? (ownWindow ? GROW_MS : 0) : isStill ? 50 : SHRINK_MS
    const timer = setTimeout(setGrown, wait, open)
    return () => clearTimeout(timer)
  }, [open, ownWindow])
  return { shown: open && grown, shrunk: !open && !grown }
}

/** The natural size of the body, also while its lists are shortened. */
function useBodySize(): [BodySize | null, (element: HTMLDivElement | null) => (() => void) | undefined] {
  const [size, setSize] = useState<BodySize | null>(null)
  const measure = useCallback((element: HTMLDivElement | null) => {
    if (!element) return
    const lists = Array.from(element.querySelectorAll<HTMLElement>('[data-natural]'))
    const rooms = ['[data-reserve]', '[data-reserve-used]'].flatMap(
      (selector) => element.querySelector<HTMLElement>(selector) ?? [],
    )
    const look = () => {
      const hidden = lists.map((list) => list.offsetHeight - list.parentElement!.clientHeight)
      const height = element.offsetHeight + hidden.reduce((sum, each) => sum + each, 0)
      const pens = lists.find((list) => list.dataset.natural === 'pens')?.offsetHeight ?? 0
      const [kept = 0, used = 0] = rooms.map((each) => (element.matches('.row') ? each.offsetWidth : each.offsetHeight))
      const next = { width: element.offsetWidth, height, pens, reserve: Math.max(0, kept - used) }
      setSize((last) => {
        return sameJson(last, next) ? last : next
      })
    }
    const observer = new ResizeObserver(look)
    for (const each of [element, ...lists, ...rooms]) observer.observe(each)
    look()
    return () => observer.disconnect()
  }, [])
  return [size, measure]
}

/** True two frames after the card has its first size: it grows from nothing without being seen. */
function useSettled(measured: boolean): boolean {
  const [settled, setSettled] = useState(false)
  useEffect(() => {
    if (!measured || prefersReducedMotion()) return
    let frame = requestAnimationFrame(() => (frame = requestAnimationFrame(() => setSettled(true))))
    return () => cancelAnimationFrame(frame)
  }, [measured])
  return settled
}
