// The gesture that draws a stroke.
import { diaryText } from '../../core/diary/texts.ts'
import type { InkPoint } from '../../core/ink/codec.ts'
import { inkRowRuns, type PaintRows, type StrokeStyle } from '../../core/ink/gathering.ts'
import { DIARY_PAINT, InkLimits } from '../../core/ink/limits.ts'
import { inkText } from '../../core/ink/texts.ts'
import type { Category } from '../../core/records/types.ts'
import { deviceChoice } from '../../store/device/device-choice.ts'
import { showInfo } from '../../ui/overlays/toast.ts'
import { inkToolHere, paperInk, type PaperInkState } from '../../ui/state/paper-tools.ts'
import { type InkGesture, samplesOf } from './gesture.ts'
import { LiveStroke } from './live-stroke.ts'
import { trackPenSpeed } from './pen-speed.ts'
import { addLine, newLineName } from './session.ts'
import type { InkMap, InkSurface, ScreenPoint } from './surfaces.ts'

const { quarter, colors, widths } = InkLimits
const ONE_FRAME_MS = 17

export function paintColourOf(pens: readonly Category[], id: number): string {
  const pen = pens.find((each) => each.id === id) ?? pens[0]
  return pen?.hex.replace('#', '').toUpperCase().slice(0, 6) ?? colors.yellow
}

/** Where nothing is painted, a highlighter writes as a marker of its colour. */
export function inkStrokeStyle(held: PaperInkState, pens: readonly Category[], paintPlace: boolean): StrokeStyle {
  if (held.tool === 'paint') {
    const w = paintPlace ? DIARY_PAINT.widths[held.paintWidth] : widths.marker
    return { tool: 'marker', color: paintColourOf(pens, held.paint), w, pa: paintPlace }
  }
  if (held.tool === 'marker') return { tool: 'marker', color: colors[held.marker], w: widths.marker, pa: false }
  return { tool: 'pen', color: colors[held.pen], w: widths[held.width], pa: false }
}

export function drawGesture(surface: InkSurface, press: PointerEvent, pressMap: InkMap): InkGesture {
  const { home, rows } = surface
  const held = paperInk.getState()
  // The sheets of a budget take both highlighters.
  const tool = rows && held.tool === 'paint' ? held.tool : inkToolHere(held.tool)
  const style = inkStrokeStyle({ ...held, tool }, home.planner.getState().data.prefs.categories, rows !== null)
  const pressed = press.pointerType === 'pen' && press.pressure > 0 && !style.pa
  const live = new LiveStroke(surface, style, pressed)
  const sound = trackPenSpeed(press, style.tool)
  /** A stroke leaves nothing where something lies on the paper, so it may come out as several lines. */
  const lines: InkPoint[][] = [[]]
  let shift = false

  const pointOf = (sample: PointerEvent, map: InkMap, pressure = sample.pressure): InkPoint | null => {
    const at = map.toUnits(sample)
    if (!at) return null
    const [x, y] = [Math.round(at[0] * quarter) + 0, Math.round(at[1] * quarter) + 0]
    return pressed ? [x, y, Math.round(255 * Math.min(1, Math.max(0, pressure || 0)))] : [x, y]
  }
  /** Where the pen is while it passes over such a thing. */
  let hidden = isHidden(surface, press) ? pointOf(press, pressMap) : null
  const straight = () => {
    const points = shift && style.pa ? lines.flat() : []
    return rows && points.length > 1 ? straightenDiaryLine(rows, points) : null
  }

  function take(event: PointerEvent, map: InkMap): void {
    shift ||= event.shiftKey
    for (const sample of samplesOf(event)) {
      const [point, line, hides] = [pointOf(sample, map), lines.at(-1)!, isHidden(surface, sample)]
      if (!point) continue
      // Both ends of a gap reach beneath the edge, or they would end short of it.
      if (hidden && !hides) line.push(hidden)
      if (!hidden || !hides) addPoint(line, point)
      if (hides && line.length) {
        live.settle(line)
        lines.push([])
      }
      hidden = hides ? point : null
    }
    const [only, points] = [straight(), lines.at(-1)!]
    if (only) return live.showOnly(only)
    const ahead = (event.getPredictedEvents?.() ?? []).filter(
      ({ timeStamp }) => timeStamp - event.timeStamp <= ONE_FRAME_MS,
    )
    if (points.length)
      live.show(
        points,
        ahead.map((sample) => pointOf(sample, map, event.pressure)).filter((point) => point !== null),
      )
  }

  if (hidden) showInfo(inkText('inkUnderItems'))
  if (style.pa) paintHintOnce()
  take(press, pressMap)
  return {
    move(event, map) {
      take(event, map)
      sound.move(event)
    },
    end(kept) {
      sound.end()
      // The layer gets the stroke before the next frame, so it never blinks.
      live.remove()
      if (!kept) return
      const [only, name] = [straight(), newLineName()]
      for (const line of only ? [only] : lines) if (line.length) addLine(home, style, line, name)
    },
  }
}

function addPoint(line: InkPoint[], point: InkPoint): void {
  const last = line.at(-1)
  if (point[0] !== last?.[0] || point[1] !== last[1]) line.push(point)
  // A pen is light when it comes down: a dot is as wide as it was pressed.
  else if (point[2]! > last[2]!) line[line.length - 1] = point
}

/** Photos, stickers and pads lie over the handwriting of their page: what is drawn there would be stored where nobody sees it. */
function isHidden({ element }: InkSurface, { clientX, clientY }: ScreenPoint): boolean {
  const over = document
    .elementFromPoint(clientX, clientY)
    ?.closest('[data-paper-photo], [data-paper-pad], [data-cover-pad], [data-cover-deco]')
  return over != null && !over.contains(element)
}

function straightenDiaryLine({ top, pitch, count }: PaintRows, points: readonly InkPoint[]): InkPoint[] {
  const { x0, x1, y } = inkRowRuns({ top: top * quarter, pitch: pitch * quarter, count }, points)
  return [...new Set([x0, x1])].map((x) => [x, Math.round(y)])
}

const paintHintShown = deviceChoice<boolean>('quillmoor:paintHint', {
  read: (text) => text === '1',
  write: (shown) => (shown ? '1' : null),
})

function paintHintOnce(): void {
  if (paintHintShown.get()) return
  paintHintShown.set(true)
  setTimeout(showInfo, 0, diaryText('paint.hint'))
}
