// Makes the page or pad around it take ink. It lies over all else there, lets presses through, and shows the picked group.
import { memo, useEffect, useLayoutEffect, useRef } from 'react'
import { inkBounds, placedFrame } from '../../core/ink/frames.ts'
import type { PaintRows } from '../../core/ink/gathering.ts'
import type { StoredGroup } from '../../core/ink/groups.ts'
import { inkText } from '../../core/ink/texts.ts'
import { usePlanner, usePlannerStore } from '../../store/planner-store.ts'
import { useLatest } from '../../ui/overlays/floating.tsx'
import { isTouchForm } from '../../ui/state/device.ts'
import { paperInk, usePaperInk } from '../../ui/state/paper-tools.ts'
import { runningInkDrag, stopInkDrag } from './gesture.ts'
import { type InkRoom, useInkResolution } from './paint.ts'
import { frameStyle, PickedGroup } from './picked-group.tsx'
import { inkPlaceAround, inkPointerGuard } from './routing.ts'
import { clearInkPick, type InkHome, inkSessionStore, useInkSession } from './session-store.ts'
import { commitInkSession } from './session.ts'
import { useInkEntries, useNewerInkNotice, useStoredGroups } from './shown-groups.ts'
import { inkLayers, type InkSurface } from './surfaces.ts'
import './ink.css'

export interface InkLayerProps extends InkRoom, Pick<InkHome, 'at' | 'days'> {
  readonly place: InkHome['place']
  /** The rows along which the planner's highlighters paint; without them they write as markers. */
  readonly rows?: PaintRows | undefined
}

/** Only for a place that is live. Its host asks `inkMenuItems` before it opens a menu of its own. */
export function InkLayer(props: InkLayerProps) {
  const { at, days, w, h, unit = 1 } = props
  const element = useInkSurface(props)
  const entries = useInkEntries(at)
  const groups = useStoredGroups(at, days)
  const pickedId = useInkSession(({ picked }) => (picked?.at === at ? picked.id : null))
  const picked = groups.find(({ id }) => id === pickedId)
  useNewerInkNotice(entries)
  return (
    <div ref={element} className="ink-layer" style={{ width: w, height: h }}>
      <i data-ink-corner-mark="o" />
      <i data-ink-corner-mark="x" style={{ left: w }} />
      <i data-ink-corner-mark="y" style={{ top: h }} />
      {groups.map(({ id, strokes, x, y, s }) => (
        <GroupName key={id} strokes={strokes} x={x} y={y} s={s} unit={unit} />
      ))}
      {picked && <PickedGroup at={at} group={picked} w={w} h={h} unit={unit} />}
    </div>
  )
}

type NamedGroup = Pick<StoredGroup, 'strokes' | 'x' | 'y' | 's'> & { readonly unit: number }

/** For those who have the page read to them. */
const GroupName = memo(function GroupName({ strokes, unit, ...at }: NamedGroup) {
  const style = frameStyle(placedFrame(inkBounds(strokes), at), unit)
  return <div role="img" aria-label={inkText('a11y.ink', { n: strokes.length })} style={style} />
})

function useInkSurface(props: InkLayerProps) {
  const { at, days, w, h, unit = 1 } = props
  const element = useRef<HTMLDivElement>(null)
  const planner = usePlanner()
  const book = usePlannerStore(({ dataOf }) => dataOf) ?? ''
  const resolution = useInkResolution(props)
  const latest = useLatest(props)

  useLayoutEffect(() => {
    const host = inkPlaceAround(element.current!)
    if (!host) return
    // Strokes outlast this layer, which may show another place by then.
    let { place } = latest.current
    const home: InkHome = {
      planner,
      book,
      at,
      days,
      place: () => (latest.current.at === at ? (place = latest.current.place) : place)(),
    }
    const surface: InkSurface = {
      home,
      element: element.current!,
      w,
      h,
      unit,
      resolution,
      get rows() {
        return latest.current.rows ?? null
      },
    }
    const guard = inkPointerGuard(surface)
    const showTool = () => void (host.dataset.inkSurface = inkCursor())
    const stopTools = paperInk.subscribe(showTool)
    showTool()
    inkLayers.set(at, surface)
    host.addEventListener('pointerdown', guard, true)
    return () => {
      stopTools()
      delete host.dataset.inkSurface
      host.removeEventListener('pointerdown', guard, true)
      if (inkLayers.get(at) === surface) inkLayers.delete(at)
    }
  }, [planner, book, at, days, w, h, unit, resolution, latest])

  useEffect(
    () => () => {
      // A stroke whose page goes away under the pen is finished on that page.
      if (runningInkDrag()?.surface.home.at === at) stopInkDrag(true)
      const { session, picked } = inkSessionStore.getState()
      if (session?.home.at === at) commitInkSession(true)
      if (picked?.at === at) clearInkPick()
    },
    [planner, book, at],
  )
  return element
}

function inkCursor({ on, tool } = paperInk.getState()): string {
  return !on || isTouchForm() ? '' : tool === 'eraser' ? 'cell' : 'crosshair'
}

/** The mark of a place that takes ink, for one whose layer waits for the first press. */
export const useInkSurfaceMark = (): string => usePaperInk(inkCursor)
