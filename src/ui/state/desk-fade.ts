// How much of the desk shows around the paper. What belongs to the desk follows it without being drawn anew.
import { clamp01, smoothstep } from '../../core/base/numbers.ts'

const DESK_FADE = { from: 0.97, full: 0.62, step: 0.02 } as const

const elements = new Set<HTMLElement>()
const listeners = new Set<() => void>()
let fade = 0

export const zoomOutProgress = (zoom: number): number => smoothstep(DESK_FADE.from, DESK_FADE.full, zoom)

export function setDeskFade(value: number): void {
  const next = Math.round(clamp01(value) / DESK_FADE.step) * DESK_FADE.step
  if (Math.abs(next - fade) < 1e-6) return
  fade = next
  for (const element of elements) element.style.opacity = String(fade)
  if (fade >= 1) for (const listener of listeners) listener()
}

/** Serves as a `ref`. */
export function registerDeskFade(element: HTMLElement | null): (() => void) | undefined {
  if (!element) return undefined
  elements.add(element)
  element.style.opacity = String(fade)
  return () => void elements.delete(element)
}

export function onDeskFadeFull(listener: () => void): () => void {
  listeners.add(listener)
  return () => void listeners.delete(listener)
}

/** For style sheets: the desk shows around the paper. */
export function setWorldMode(on: boolean): void {
  document.documentElement.toggleAttribute('data-fw-world', on)
}
