// What a person holds to write by hand on inserted pages and pads. The tool and its colours belong to the device; whether it is in
// the hand at all ends with the window.
import { useStore } from 'zustand'
import { createStore } from 'zustand/vanilla'
import { isSingleWindow } from '../../bridge/single-window.ts'
import { isRecord } from '../../core/base/json.ts'
import {
  INK_TOOLS,
  INK_WIDTHS,
  type InkTool,
  type InkWidth,
  MARKER_COLOURS,
  PEN_COLOURS,
} from '../../core/ink/limits.ts'
import { deviceChoice } from '../../store/device/device-choice.ts'
import { setSharedStore, sharedStore, useShared } from '../../store/shared/view-state.ts'
import { createEventBus } from '../input/events.ts'
import { nowMs } from '../input/motion.ts'
import { penModeStore } from '../input/pen-mode.ts'
import { formFactor } from './device.ts'
import { photoTargetStore } from './photo-targets.ts'
import { storeHook } from './store-hook.ts'

interface KeptTools {
  readonly tool: InkTool
  readonly pen: (typeof PEN_COLOURS)[number]
  readonly marker: (typeof MARKER_COLOURS)[number]
  readonly width: InkWidth
  /** The id of the highlighter that paints. */
  readonly paint: number
  readonly paintWidth: InkWidth
  /** Fingers do not write; null leaves it to the kind of device. */
  readonly penOnly: boolean | null
}

export interface PaperInkState extends KeptTools {
  /** The mouse and fingers write too. A stylus always does. */
  readonly on: boolean
}

export function readPaperInkState(text: string | null): KeptTools {
  const stored = parsed(text)
  const oneOf = <Value>(values: readonly Value[], value: unknown, otherwise: Value) =>
    values.find((known) => known === value) ?? otherwise
  return {
    tool: oneOf(INK_TOOLS, stored.tool, 'pen'),
    pen: oneOf(PEN_COLOURS, stored.pen, 'black'),
    marker: oneOf(MARKER_COLOURS, stored.marker, 'yellow'),
    width: oneOf(INK_WIDTHS, stored.width, 'mid'),
    paint: Number.isInteger(stored.paint) ? (stored.paint as number) : 0,
    paintWidth: oneOf(INK_WIDTHS, stored.paintWidth, 'mid'),
    penOnly: typeof stored.penOnly === 'boolean' ? stored.penOnly : null,
  }
}

function parsed(text: string | null): Readonly<Record<string, unknown>> {
  try {
    const value: unknown = JSON.parse(text ?? '')
    return isRecord(value) ? value : {}
  } catch {
    return {}
  }
}

const kept = deviceChoice<KeptTools>('paperInk.tool', {
  read: readPaperInkState,
  write: (tools) => JSON.stringify(tools),
})

export const paperInk = createStore<PaperInkState>(() => ({ on: false, ...kept.get() }))
export const usePaperInk = storeHook(paperInk)

paperInk.subscribe(({ tool, pen, marker, width, paint, paintWidth, penOnly }) =>
  kept.set({ tool, pen, marker, width, paint, paintWidth, penOnly }),
)

export const toggleInk = (on = !paperInk.getState().on): void => paperInk.setState({ on })

/**
 * Choosing anything of a tool takes it in hand. On a touch screen one eraser goes over handwriting and timetables: it is put away for both, or the
 * next stroke on a timetable would still erase.
 */
export function chooseInk(choice: Partial<KeptTools>): void {
  paperInk.setState({ ...choice, on: true })
  const isErasing = sharedStore.getState().tool === 'eraser'
  if (isErasing && isSingleWindow() && paperInk.getState().tool !== 'eraser') setSharedStore({ tool: 'pen' })
}
export const chooseInkTool = (tool: InkTool): void => chooseInk({ tool })
export const choosePaint = (paint: number): void => chooseInk({ tool: 'paint', paint })

/** A chip or a row of a menu: the tool that is in hand already is put away. */
export function pressInkTool(tool: InkTool): void {
  const held = paperInk.getState()
  if (held.on && inkToolHere(held.tool) === tool) toggleInk(false)
  else chooseInkTool(tool)
}

export const penOnlyInEffect = (): boolean => paperInk.getState().penOnly ?? formFactor() !== 'phone'

const PALM_MS = 400

/** Whether a touch now is the hand that holds the stylus. */
export function penPalmWindow(now = nowMs()): boolean {
  const { penDown, penUpAt } = penModeStore.getState()
  return penOnlyInEffect() && (penDown || (penUpAt > 0 && now - penUpAt < PALM_MS))
}

const closing = createEventBus<void>()
export const onPaperToolsClose = (callback: () => void): (() => void) => closing.on(callback)
export const closePaperTools = (): void => void closing.emit()

// Which pages are shown decides what is offered.

const shownPages = createStore(() => ({ tools: 0 }))

/** For as long as a page is shown that can be written on by hand. */
export function holdPaperTools(): () => void {
  const count = (by: number) => shownPages.setState(({ tools }) => ({ tools: tools + by }))
  let held = true
  count(1)
  return () => {
    if (held) count(-1)
    held = false
  }
}

/** Whether such a page is shown. */
export const isWrittenByHand = (): boolean => shownPages.getState().tools > 0

export const isDiaryShown = (): boolean => photoTargetStore.getState().n > 0
export const useDiaryShown = (): boolean => useStore(photoTargetStore, ({ n }) => n > 0)

/** What is offered beside the pen. */
export const defaultInkTool = (diary = isDiaryShown()): 'paint' | 'marker' => (diary ? 'paint' : 'marker')

/** A highlighter that was taken on another page is the one that is offered here, or nobody could see what is in hand. */
export const inkToolHere = (tool: InkTool, diary = isDiaryShown()): InkTool =>
  tool === 'paint' || tool === 'marker' ? defaultInkTool(diary) : tool

export interface PaperToolsSummary extends Pick<PaperInkState, 'on' | 'tool' | 'pen' | 'marker' | 'paint'> {
  readonly shown: boolean
  readonly diary: boolean
}

/** Tells the other windows what to offer. Returns a function that stops it. */
export function paperToolsMirror(): () => void {
  let published = ''
  let due = false
  const publish = () => {
    due = false
    const { on, tool, pen, marker, paint } = paperInk.getState()
    const paperTools: PaperToolsSummary = {
      shown: isWrittenByHand(),
      diary: isDiaryShown(),
      on,
      tool: inkToolHere(tool),
      pen,
      marker,
      paint,
    }
    const text = JSON.stringify(paperTools)
    if (text !== published) setSharedStore({ ext: { paperTools } })
    published = text
  }
  // On a turn from one inserted page to the next the first lets go before the second holds: the palette must not shrink in between.
  const soon = () => {
    if (!due) queueMicrotask(publish)
    due = true
  }
  publish()
  const stops = [paperInk.subscribe(soon), shownPages.subscribe(soon), photoTargetStore.subscribe(soon)]
  return () => stops.forEach((stop) => stop())
}

export const usePaperToolsMirror = (): PaperToolsSummary | undefined =>
  useShared(({ ext }) => ext.paperTools as PaperToolsSummary | undefined)
