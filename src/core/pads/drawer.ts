// The drawer that pads and stickers are taken from: its measures, its place, its keys and how it slides.
import { clamp } from '../base/numbers.ts'
import type { Rect } from '../base/rect.ts'

/** Pixels and milliseconds. */
export const DRAWER_GEOMETRY = {
  h: 96,
  stickersH: 140,
  gap: 8,
  screenInset: 8,
  minW: 420,
  r: 16,
  padX: 12,
  padY: 10,
  tabsW: 66,
  toolsW: 112,
  padCell: 52,
  stickerCell: 44,
  spacing: 10,
  hoverScale: 1.1,
  hoverLift: 3,
  hoverMs: 120,
  slideMs: 250,
  slideDamping: 0.82,
  slideDistance: 18,
  fadeMs: 150,
} as const

const G = DRAWER_GEOMETRY

/** Notices stand so far above the window's foot while the drawer is out. */
export const DRAWER_CLEARANCE = { pad: G.h + G.screenInset + 8, deco: G.stickersH + G.screenInset + 8 }

/** Below the anchor; where there is no room, over it. */
export function drawerPlacement(anchor: Rect, screen: Rect, lowestTop = -Infinity): Rect {
  const inset = G.screenInset
  const width = Math.min(Math.max(anchor.width, G.minW), Math.max(0, screen.width - 2 * inset))
  const x = clamp(anchor.x + (anchor.width - width) / 2, screen.x + inset, screen.x + screen.width - inset - width)
  const below = Math.max(anchor.y + anchor.height, lowestTop) + G.gap
  const lowest = screen.y + screen.height - inset - G.h
  return { x, y: below > lowest ? Math.max(screen.y + inset, lowest) : below, width, height: G.h }
}

/** A damped spring as a timing curve of the styles. */
export function springEasing(periodMs: number, damping: number, durationMs = periodMs, steps = 24): string {
  const omega = (2 * Math.PI) / (periodMs / 1000)
  const zeta = Math.min(damping, 0.999)
  const damped = omega * Math.sqrt(1 - zeta ** 2)
  const points = Array.from({ length: steps }, (_, step) => {
    const t = ((durationMs / 1000) * step) / steps
    const swing = Math.cos(damped * t) + ((zeta * omega) / damped) * Math.sin(damped * t)
    return Number((1 - Math.exp(-zeta * omega * t) * swing).toFixed(4))
  })
  return `linear(${[...points, 1].join(', ')})`
}

/** All the cells in view but one, which stays as a landmark. */
export function padBarPageStep(width: number, cell: number, spacing: number = G.spacing): number {
  return Math.max(1, Math.floor(width / (cell + spacing)) - 1) * (cell + spacing)
}

export type DrawerKey = 'viewBack' | 'viewForward' | 'itemPrev' | 'itemNext' | 'itemFirst' | 'itemLast'

const withAlt: Readonly<Record<string, DrawerKey>> = { ArrowLeft: 'viewBack', ArrowRight: 'viewForward' }
const inBar: Readonly<Record<string, DrawerKey>> = {
  ArrowLeft: 'itemPrev',
  ArrowRight: 'itemNext',
  Home: 'itemFirst',
  End: 'itemLast',
}

export function drawerKeyMap(
  {
    key,
    altKey,
    shiftKey,
    ctrlKey,
    metaKey,
  }: { key: string } & Record<`${'alt' | 'shift' | 'ctrl' | 'meta'}Key`, boolean>,
  { typing, focusInBar }: { readonly typing: boolean; readonly focusInBar: boolean },
): DrawerKey | null {
  if (ctrlKey || metaKey || typing) return null
  if (altKey) return shiftKey ? null : (withAlt[key] ?? null)
  return focusInBar ? (inBar[key] ?? null) : null
}
