// Measures on a canvas what the built-in tables don't know, and measures again once a missing face has loaded.

import { useSyncExternalStore } from 'react'
import { HAND_FONTS } from '../../core/lettering/fonts.ts'
import { advanceOf, builtinMeasure, isBuiltinCovered, isCovered } from '../../core/lettering/advances.ts'
import {
  renewMeasures,
  setCoveredMeasurer,
  setDefaultMeasurer,
  TAB_BLANKS,
  type Measurer,
} from '../../core/lettering/measure.ts'

let surface: CanvasRenderingContext2D | null | undefined

/** The one canvas that this window measures with; null where there is none. */
function measuringSurface(): CanvasRenderingContext2D | null {
  surface ??= typeof document === 'undefined' ? null : document.createElement('canvas').getContext('2d')
  return surface
}

/** Width of a text in a CSS font, or null without a canvas. A tab counts as wide as it may get. */
export function canvasWidth(font: string, text: string): number | null {
  const canvas = measuringSurface()
  if (!canvas) return null
  canvas.font = font
  return canvas.measureText(text.replaceAll('\t', ' '.repeat(TAB_BLANKS))).width
}

const emWidth = (stack: string, text: string) => canvasWidth(`400 100px ${stack}`, text)! / 100

/** Known characters by the tables, all others together on the canvas. */
export function canvasMeasurer(stack: string = HAND_FONTS.classic.stack): Measurer {
  if (!measuringSurface()) return builtinMeasure
  return (text) => {
    let known = 0
    let others = ''
    for (const char of text) {
      const code = char.codePointAt(0)!
      if (isCovered(code)) known += advanceOf(code)
      else others += char
    }
    return others ? known + emWidth(stack, others) : known
  }
}

/** Everything on the canvas; for a handwriting without tables. */
export function plainCanvasMeasurer(stack: string): Measurer | null {
  return measuringSurface() && ((text) => emWidth(stack, text))
}

/** Known texts by the tables, any other one whole on the canvas. */
export function coveredCanvasMeasurer(stack: string): Measurer | null {
  return measuringSurface() && ((text) => (isBuiltinCovered(text) ? builtinMeasure(text) : emWidth(stack, text)))
}

let version = 0
let watching = false
const listeners = new Set<() => void>()

function renew(): void {
  version++
  renewMeasures()
  for (const listener of listeners) listener()
}

function watchFonts(): void {
  if (watching || typeof document === 'undefined') return
  watching = true
  document.fonts.addEventListener('loadingdone', renew)
}

/** Called after faces finished loading, when every width measured before may be wrong. */
export function onFontsLoaded(listener: () => void): () => void {
  watchFonts()
  listeners.add(listener)
  return () => void listeners.delete(listener)
}

/** Changes when faces finished loading; a component that reads it lays its text out again. */
export function useFontsVersion(): number {
  return useSyncExternalStore(onFontsLoaded, () => version)
}

/** Every view that draws paper starts with this, so that lines break at the same place in all of them. */
export function startTextMeasuring(): void {
  setDefaultMeasurer(canvasMeasurer())
  setCoveredMeasurer(() => coveredCanvasMeasurer(HAND_FONTS.classic.stack))
  watchFonts()
}
