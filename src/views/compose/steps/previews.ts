// The planners on which the wizard shows its choices. Each is built once in the life of the window.
import { useEffect, useReducer } from 'react'
import { flushSync } from 'react-dom'
import type { PreviewClock, PreviewPage, PreviewPlanner } from '../../../core/samples/previews/planners.ts'
import { weekStartNumber } from '../../../core/calendar/weeks.ts'
import { memoryPlannerStore } from '../../../store/composition/memory-store.ts'
import { weekStart } from '../../../store/device/week-start.ts'
import type { PlannerStore } from '../../../store/planner-store.ts'
import { holdPicturesFor } from '../../../ui/first-need.tsx'

export interface Preview {
  readonly store: PlannerStore
  /** Those that show it best. */
  readonly pages: readonly PreviewPage[]
}

type Build = (clock: PreviewClock) => PreviewPlanner & Pick<Preview, 'pages'>

const previewCache = new Map<string, Preview>()
let clock: PreviewClock | null = null

export function previewOf(key: string, build: Build): Preview {
  let preview = previewCache.get(key)
  if (!preview) {
    clock ??= { now: new Date(), weekStart: weekStartNumber(weekStart()) }
    const { book, data, pages } = build(clock)
    previewCache.set(key, (preview = { store: memoryPlannerStore(book, data), pages }))
  }
  return preview
}

let queue: Promise<unknown> = Promise.resolve()
const afterPaint = () => new Promise((painted) => requestAnimationFrame(() => setTimeout(painted)))

/** For those that are weeks of writing: null at first, then one is built to a frame. A key always names the same build. */
export function useLaterPreview(key: string, build: Build): Preview | null {
  const [, redraw] = useReducer((count: number) => count + 1, 0)
  const preview = previewCache.get(key) ?? null
  useEffect(() => {
    if (preview) return
    let shown = true
    queue = queue
      .then(async () => {
        if (shown) await afterPaint()
        if (!shown) return
        previewOf(key, build)
        // Drawn at once, or the next one could come into the same frame.
        flushSync(redraw)
      })
      .catch((error: unknown) => console.error(`[compose] the preview ${key} could not be built`, error))
    holdPicturesFor(queue)
    return () => void (shown = false)
    // oxlint-disable-next-line react-hooks/exhaustive-deps
  }, [key, preview])
  return preview
}
