// The strip of a day beside tasks that carry their times: 144 cells from top to bottom, painted like a timetable.

import { memo, type PointerEvent, useEffect, useMemo, useState } from 'react'
import { TIME_LOG_LAYOUT as L } from '../../../core/daily/layout.ts'
import { normaliseHex } from '../../../core/page/colours.ts'
import { effectivePens } from '../../../core/pens/pens.ts'
import { SLOT_COUNT } from '../../../core/records/day.ts'
import { extNamespace } from '../../../core/records/ext-bag.ts'
import type { DayKey } from '../../../core/records/types.ts'
import { buildTimeStrip, timeLogRuns } from '../../../core/time-log/paint.ts'
import { timeLogText } from '../../../core/time-log/texts.ts'
import { timeLogNamespaceOf, timeStripRangeText } from '../../../core/time-log/time-log.ts'
import { timetableSummaryText } from '../../../core/timetable/day-options.ts'
import { usePlannerStore } from '../../../store/planner-store.ts'
import { paintStrokeEvents } from '../../../ui/input/events.ts'
import { touchMayDraw } from '../../../ui/input/pen-mode.ts'
import { showInfo } from '../../../ui/overlays/toast.ts'
import { isTouchForm } from '../../../ui/state/device.ts'
import { getTimetableClock, useTimetableClock } from '../../../ui/state/timetable-clock.ts'
import { useToolWord } from '../../../ui/state/tool.ts'
import { usePaperView } from '../../frame/page-context.ts'
import { useNow } from '../../../ui/state/now.ts'
import { takeWholePress } from '../../gestures/whole-press.ts'
import { nowLineMinutes } from '../../ruling/now-line.tsx'
import { strokeDraft, useShownSlots } from '../stroke-draft.ts'
import { type Pointed, useTimetableStroke } from '../stroke-pointer.ts'
import { StripNotes } from './strip-notes.tsx'
import './log.css'

const { strip } = L
/**
 * The box starts at the hour labels, not at the cells, so that a press on the labels reaches the
 * strip as well. cellsX is where the cells begin inside it.
 */
const left = strip.hours.x0
const width = strip.x1 - left
const height = strip.y1 - strip.y0
const cell = height / SLOT_COUNT
const cellsX = strip.x0 - left
const LANE_GAP = 2

export interface TimeLogStripProps {
  readonly day: DayKey
  readonly accent: string
  readonly interactive: boolean
}

/**
 * Joins pointer and picture: presses are turned into layout units, then into slots, and go to the
 * shared timetable stroke; Bands draws the slots that come back. The notes and the mark of the
 * present time lie above the bands. Without interactive the strip takes no pointer and has neither
 * bubble nor spoken summary.
 */
export const TimeLogStrip = memo(function TimeLogStrip({ day, accent, interactive }: TimeLogStripProps) {
  // Held in state, not in a ref, so that the arrival of the element renders the strip again with a
  // layer to measure.
  const [layer, setLayer] = useState<HTMLDivElement | null>(null)
  const paints = ['pen', 'eraser'].includes(useToolWord())
  const box = () => layer?.getBoundingClientRect() ?? null
  // The page may be drawn at any scale, so the measured width gives the factor: at half size, 100
  // pixels are 200 units. The same factor serves for the height, which holds as long as the page
  // is scaled evenly. Before the element is there, pixels count as units.
  const unitsAt = ({ clientX, clientY }: Pick<Pointed, 'clientX' | 'clientY'>) => {
    const { left: x = 0, top: y = 0, width: wide = width } = box() ?? {}
    return { x: ((clientX - x) * width) / wide, y: ((clientY - y) * width) / wide }
  }
  const stroke = useTimetableStroke({
    surface: 'tlog',
    day,
    layer: box,
    // Held within 0 and 143, so a drag beyond the top or bottom stays on the first or last cell.
    slotAt: (at) => Math.min(Math.max(Math.floor(unitsAt(at).y / cell), 0), SLOT_COUNT - 1),
    // Left of the cells lie the hour labels, and there a stroke takes whole hours: a drag from
    // cell 110 to 115 fills 108 to 119.
    paintsHours: (at) => unitsAt(at).x < cellsX,
    keepsCancelled: true,
  })
  const onPointerDown = (event: PointerEvent<HTMLDivElement>) => {
    // Comes before the hint about tools, so a touch that may not draw, or another mouse button,
    // brings up no message.
    if (event.button !== 0 || !touchMayDraw(event.pointerType, 'paint')) return
    if (!paints) return showInfo(timeLogText('stripTools'))
    if (layer) takeWholePress(layer, event.pointerId)
    stroke.down(event)
  }
  return (
    <div
      ref={setLayer}
      data-timetable={day}
      style={{
        position: 'absolute',
        left,
        top: strip.y0,
        width,
        height,
        touchAction: 'none',
        cursor: paints ? 'crosshair' : 'default',
        pointerEvents: interactive ? undefined : 'none',
      }}
      onPointerDown={onPointerDown}
      onPointerMove={(event) => stroke.move(event)}
      onPointerUp={(event) => stroke.up(event)}
      onPointerCancel={(event) => stroke.cancel(event)}
    >
      <svg width={width} height={height} style={{ position: 'absolute', inset: 0, mixBlendMode: 'multiply' }}>
        <Bands day={day} />
      </svg>
      <StripNotes day={day} accent={accent} />
      <NowMark day={day} accent={accent} />
      {interactive && <StripBubble day={day} accent={accent} />}
      {interactive && isTouchForm() && <SpokenStrip day={day} />}
    </div>
  )
})

function Bands({ day }: { day: DayKey }) {
  const slots = useShownSlots(day)
  const ns = timeLogNamespaceOf(day)
  const tasks = usePlannerStore((planner) => planner.day(day).tasks)
  // Follows just the namespace of this day's records. buildTimeStrip gets it wrapped as a small
  // ext bag, so changes elsewhere in the planner need not build the runs again.
  const records = usePlannerStore((planner) => extNamespace(planner.data, ns))
  const pens = usePlannerStore((planner) => effectivePens(planner.data))
  const clock = useTimetableClock()
  const runs = useMemo(() => {
    const ids = pens.map((pen) => pen.id)
    const cats = buildTimeStrip(slots, tasks, { ext: { [ns]: records } }, day, ids)
    // For each shown row, the stored slot that belongs there. With it the runs come out in shown
    // rows, and a and b can be multiplied by the cell height whatever hour the clock starts with.
    const stored = Array.from({ length: SLOT_COUNT }, (_, shown) => clock.storedSlot(shown))
    return timeLogRuns(cats, stored)
  }, [slots, tasks, ns, records, pens, day, clock])
  const { insetX, insetY, opacity } = strip.paint
  return runs.map(({ a, b, k, n, v }) => {
    // Runs at the same time share the width in n lanes, k being the lane from the left. With 100
    // units for two, the lanes are 50 wide and the bands 48, at 1 and 51: half the gap goes to
    // each side.
    const lane = (strip.x1 - strip.x0 - 2 * insetX) / n
    const gap = n > 1 ? LANE_GAP : 0
    const x = cellsX + insetX + k * lane + gap / 2
    // The last row b belongs to the run, hence the + 1: a run from 3 to 3 is one cell high, less
    // the inset at both ends.
    const path = bandPath(x, a * cell + insetY, lane - gap, (b - a + 1) * cell - 2 * insetY)
    const pen = pens.find((other) => other.id === v)
    return <path key={`${a}.${k}`} d={path} fill={pen && normaliseHex(pen.hex)} fillOpacity={opacity} />
  })
}

/** A stroke of a broad pen: its ends are not quite straight. */
function bandPath(x: number, y: number, w: number, h: number): string {
  // How far the ends lean and bulge. The share of the height holds it back on short bands: at 48
  // by 5 it is 2, not 5.76, so the two ends do not run into each other.
  const a = Math.min(0.12 * w, 0.4 * h)
  const at = (px: number, py: number) => `${Math.round(px * 100) / 100} ${Math.round(py * 100) / 100}`
  return (
    `M${at(x + 0.02 * w, y + 0.5 * a)}Q${at(x + 0.5 * w, y - 0.3 * a)} ${at(x + 0.99 * w, y + 0.35 * a)}` +
    `L${at(x + w, y + h - 0.45 * a)}Q${at(x + 0.5 * w, y + h + 0.3 * a)} ${at(x + 0.01 * w, y + h - 0.6 * a)}` +
    `L${at(x, y + 0.9 * a)}Q${at(x, y + 0.6 * a)} ${at(x + 0.02 * w, y + 0.5 * a)}Z`
  )
}

function NowMark({ day, accent }: { day: DayKey; accent: string }) {
  const { nowLine } = usePaperView()
  // Asked for before the early return, since hooks have to run in the same order on every render.
  // The minutes count from the top of the strip: 720 stands halfway down. The drawing may
  // overflow, or the dot would be cut off at the very top and bottom.
  const minutes = nowLineMinutes(day, useNow(60_000), useTimetableClock())
  if (!nowLine || minutes === null) return null
  return (
    <svg width={width} height={height} style={{ position: 'absolute', inset: 0, overflow: 'visible' }} fill={accent}>
      <g transform={`translate(${cellsX} ${(minutes / 1440) * height})`}>
        <rect y={-1} width={width - cellsX} height={2} />
        <circle r={4} />
      </g>
    </svg>
  )
}

const BUBBLE_STAYS_MS = 1500

/** Says beside the strip what the mouse paints; a finger has the bubble of its form. */
function StripBubble({ day, accent }: { day: DayKey; accent: string }) {
  const [bubble, setBubble] = useState<{ text: string; y: number } | null>(null)
  useEffect(() => {
    let timer: ReturnType<typeof setTimeout> | undefined
    // Slot 0 is stored for 6:00, which is 36 cells after midnight. Stored slot 18 gives 54 cells
    // or 540 minutes, 9:00; slot 110 passes midnight and gives 2 cells, 0:20.
    const minuteOf = (shown: number) => ((getTimetableClock().storedSlot(shown) + 36) % SLOT_COUNT) * 10
    const stop = paintStrokeEvents.on((event) => {
      if (event.source !== 'tlog' || event.day !== day || event.pointerType !== 'mouse') return
      // A new stroke stops the clearing left over from the last one, which would otherwise take
      // away the new bubble halfway.
      clearTimeout(timer)
      if (event.phase === 'end' || event.phase === 'cancel')
        return void (timer = setTimeout(() => setBubble(null), BUBBLE_STAYS_MS))
      // The bubble goes with the moving end of the stroke: above its first cell when it is drawn
      // upwards, below its last when downwards.
      const stroke = strokeDraft()?.stroke
      const up = stroke !== undefined && stroke.current < stroke.anchor
      // The last cell is painted to its end, so ten minutes are added: stored slots 18 to 20 read
      // as 9:00 to 9:30.
      const text = timeStripRangeText(minuteOf(event.from), minuteOf(event.to) + 10)
      setBubble({ text, y: (up ? event.from : event.to + 1) * cell })
    })
    // Without this, a waiting timer or event of the former day could still change the bubble.
    return () => {
      stop()
      clearTimeout(timer)
    }
  }, [day])
  return (
    bubble && (
      <div className="tl-bubble" role="status" style={{ top: bubble.y, background: accent }}>
        {bubble.text}
      </div>
    )
  )
}

/** The painted day for a screen reader. */
function SpokenStrip({ day }: { day: DayKey }) {
  const slots = usePlannerStore((planner) => planner.day(day).slots)
  const pens = usePlannerStore((planner) => effectivePens(planner.data))
  const clock = useTimetableClock()
  const label = timeLogText('a11y.strip', { start: clock.startText ?? '6:00' })
  const summary = timetableSummaryText(slots, pens, clock)
  return <div role="img" aria-label={`${label} — ${summary}`} style={{ position: 'absolute' }} />
}
