// The device form of this view, and how much of its window can be used.
import { createStore } from 'zustand/vanilla'
import { isSingleWindow } from '../../bridge/single-window.ts'
import type { Size } from '../../core/base/rect.ts'
import { storeHook } from './store-hook.ts'

export type DeviceKind = 'desktop' | 'tablet' | 'phone'

export interface Edges {
  readonly top: number
  readonly right: number
  readonly bottom: number
  readonly left: number
}

export interface DeviceState {
  readonly layout: { readonly device: DeviceKind }
  readonly viewport: Size
  /** The viewport as it is without the soft keyboard. */
  readonly stable: Size
  /** Room taken by notches and system bars, in pixels. */
  readonly insets: Edges
  readonly keyboard: { readonly visible: boolean; readonly height: number }
  /** Room taken by the form's own tool bars. */
  readonly reserve: Partial<Edges>
  readonly allowSpread: boolean
}

const noEdges: Edges = { top: 0, right: 0, bottom: 0, left: 0 }

export const deviceStore = createStore<DeviceState>(() => ({
  layout: { device: 'desktop' },
  viewport: { width: 0, height: 0 },
  stable: { width: 0, height: 0 },
  insets: noEdges,
  keyboard: { visible: false, height: 0 },
  reserve: {},
  allowSpread: true,
}))

export const useDevice = storeHook(deviceStore)
export const useDeviceKind = () => useDevice((state) => state.layout.device)
export const formFactor = () => deviceStore.getState().layout.device

/** The touch forms are in use. Fixed for the life of the window. */
export const isTouchForm = isSingleWindow

/** One window for each view is the desktop; a single window is a phone or a tablet by its short side. */
export function deviceKindFor(single: boolean, { width, height }: Size): DeviceKind {
  if (!single) return 'desktop'
  return Math.min(width, height) < 600 ? 'phone' : 'tablet'
}

export function setChromeReserve(reserve: Partial<Edges>): void {
  const { reserve: old } = deviceStore.getState()
  const sides = ['top', 'right', 'bottom', 'left'] as const
  if (sides.some((side) => old[side] !== reserve[side])) deviceStore.setState({ reserve })
}

/** The y of the soft keyboard's top edge, or of the window's bottom without one. */
export function visibleHeight(view: { keyboard: number; viewportHeight: number; stableHeight: number }): number {
  const shrunk = view.stableHeight - view.viewportHeight > 40
  if (view.keyboard <= 0 || shrunk) return view.viewportHeight
  return Math.min(view.viewportHeight, view.stableHeight - view.keyboard)
}

/** Keeps the store in step with the window. Returns a function that stops it. */
export function watchViewport(): () => void {
  const probe = document.createElement('div')
  probe.style.cssText =
    'position:fixed;visibility:hidden;pointer-events:none;padding:env(safe-area-inset-top,0px) env(safe-area-inset-right,0px) env(safe-area-inset-bottom,0px) env(safe-area-inset-left,0px)'
  document.body.append(probe)
  const measure = () => {
    const old = deviceStore.getState()
    const viewport = { width: innerWidth, height: visualViewport?.height ?? innerHeight }
    const turned = viewport.width !== old.stable.width
    const typing = document.activeElement instanceof HTMLElement && isTouchForm() && viewport.height < old.stable.height
    const stable = typing && !turned ? old.stable : { width: innerWidth, height: innerHeight }
    const padding = getComputedStyle(probe)
    const insets = {
      top: Number.parseFloat(padding.paddingTop),
      right: Number.parseFloat(padding.paddingRight),
      bottom: Number.parseFloat(padding.paddingBottom),
      left: Number.parseFloat(padding.paddingLeft),
    }
    const device = deviceKindFor(isSingleWindow(), stable)
    deviceStore.setState({
      viewport,
      stable,
      insets: same(old.insets, insets) ? old.insets : insets,
      layout: old.layout.device === device ? old.layout : { device },
    })
  }
  measure()
  addEventListener('resize', measure)
  visualViewport?.addEventListener('resize', measure)
  return () => {
    removeEventListener('resize', measure)
    visualViewport?.removeEventListener('resize', measure)
    probe.remove()
  }
}

const same = (a: Edges, b: Edges) =>
  a.top === b.top && a.right === b.right && a.bottom === b.bottom && a.left === b.left
