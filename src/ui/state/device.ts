// The device form of this view, and how much of its window can be used.
import { createStore } from 'zustand/vanilla'
import type { KeyboardService } from '../../bridge/members/device.ts'
import { isSingleWindow } from '../../bridge/single-window.ts'
import type { Size } from '../../core/base/rect.ts'
import { isEditableTarget } from '../input/focus.ts'
import { safePadding } from '../look/safe-area.ts'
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

/** One window for each view is the desktop; a single window is a phone or a tablet by the short side of its screen. */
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

/** The same, but null while the keyboard is down. */
export const keyboardTopOf = ({ keyboard, viewport, stable }: DeviceState): number | null =>
  keyboard.visible
    ? visibleHeight({ keyboard: keyboard.height, viewportHeight: viewport.height, stableHeight: stable.height })
    : null

let pretended: DeviceKind | null = null

/** For scenes and tests, whose screen is that of a desktop. */
export function pretendDevice(device: DeviceKind | null): void {
  pretended = device
  deviceStore.setState({ layout: { device: device ?? 'desktop' } })
  dispatchEvent(new Event('resize'))
}

/** A viewport that is lower by less has only lost room to the browser's own bars. */
const LOWEST_KEYBOARD = 120

/** Follows the soft keyboard: by the host's word where it gives one, else by the room that it takes. Answers what stops it. */
export function watchKeyboard(service?: KeyboardService): () => void {
  const show = ({ visible, height }: DeviceState['keyboard']) => {
    const keyboard = { visible, height: visible ? Math.max(0, height) : 0 }
    const old = deviceStore.getState().keyboard
    if (old.visible !== visible || old.height !== keyboard.height) deviceStore.setState({ keyboard })
  }
  if (service) return service.onChange(show)
  if (pretended) return () => {}
  const guess = () => {
    const { stable, viewport } = deviceStore.getState()
    const height = stable.height - viewport.height
    show({ visible: height > LOWEST_KEYBOARD && isEditableTarget(document.activeElement), height })
  }
  // Between two fields the focus is nowhere for a moment.
  let timer: ReturnType<typeof setTimeout> | undefined
  const guessSoon = () => {
    clearTimeout(timer)
    timer = setTimeout(guess, 60)
  }
  const stop = deviceStore.subscribe((now, before) => now.viewport !== before.viewport && guess())
  addEventListener('focusin', guess)
  addEventListener('focusout', guessSoon)
  return () => {
    stop()
    clearTimeout(timer)
    removeEventListener('focusin', guess)
    removeEventListener('focusout', guessSoon)
  }
}

/** What the window's height was before, or is without a keyboard that stays up while the device is turned. */
function heightWithoutKeyboard({ width, height }: Size): number {
  if (innerWidth === width) return height
  // It is as much lower as it is wider, but for the browser's own bars.
  const turned = Math.min(width + height - innerWidth, screen.height)
  return turned - innerHeight > LOWEST_KEYBOARD ? turned : innerHeight
}

/** Keeps the store in step with the window. Returns a function that stops it. */
export function watchViewport(): () => void {
  const probe = document.createElement('div')
  probe.style.cssText = `position:fixed;visibility:hidden;pointer-events:none;padding:${safePadding(0)}`
  document.body.append(probe)
  const measure = () => {
    const old = deviceStore.getState()
    const viewport = { width: innerWidth, height: visualViewport?.height ?? innerHeight }
    // A keyboard is still on its way down when its field has been left.
    const covered = isEditableTarget(document.activeElement) || viewport.height > old.viewport.height
    const whole = heightWithoutKeyboard(old.stable)
    const height = isTouchForm() && covered && innerHeight < whole ? whole : innerHeight
    const kept = innerWidth === old.stable.width && height === old.stable.height
    const stable = kept ? old.stable : { width: innerWidth, height }
    const padding = getComputedStyle(probe)
    // On the desktop no bar lies over a window: the one that reaches off the screen says so by itself.
    const insets = isTouchForm()
      ? {
          top: Number.parseFloat(padding.paddingTop),
          right: Number.parseFloat(padding.paddingRight),
          bottom: Number.parseFloat(padding.paddingBottom),
          left: Number.parseFloat(padding.paddingLeft),
        }
      : old.insets
    const device = pretended ?? deviceKindFor(isSingleWindow(), screen)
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
