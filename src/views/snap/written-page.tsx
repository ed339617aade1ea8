// One inserted page after the sample day, written on by a scene.
import { type ReactNode, useEffect, useState } from 'react'
import { findInsertPage, type PageRequest } from '../../core/inserts/pages.ts'
import type { InsertKind, NoteLook } from '../../core/inserts/kinds.ts'
import { currentLanguage } from '../../core/texts/translate.ts'
import { PageFrameContext, PaperViewContext, plainPaper } from '../../paper/frame/page-context.ts'
import { PageFace } from '../../paper/page-face.tsx'
import { sampleDay, samplePlanner } from '../../paper/sample-planner.ts'
import { createPlannerStore, type PlannerStore, PlannerStoreContext } from '../../store/planner-store.ts'
import { partsLoaded } from '../../ui/first-need.tsx'
import { useSnapReady } from './ready.ts'

/**
 * A sample planner is loaded into a store of its own, one page is inserted after the sample day,
 * and the result is handed back with what is needed to find that page again. The row below then
 * draws one page from each store it is given, side by side across the window, and reports ready
 * when the parts have loaded.
 */
export interface WrittenPage {
  readonly planner: PlannerStore
  readonly book: string
  readonly pageId: string
  readonly page: PageRequest
}

/**
 * Each call makes a new store, so scenes can write on several pages without touching each other's.
 * It throws if the page is refused, so a result always has its page.
 */
export function addSamplePage(kind: InsertKind, look: NoteLook = 'line'): WrittenPage {
  const planner = createPlannerStore()
  const { entry, data } = samplePlanner(currentLanguage())
  planner.useMemoryBook(entry, data)
  const made = planner.inserts.addOne(entry.id, sampleDay, kind, { look })
  if (!made?.ok) throw new Error('the sample planner took no page')
  // The page is looked up again by its id, so the place returned is the one the planner has
  // stored.
  const { k, at, pos } = findInsertPage(planner.getState().data, made.id)!.item
  return { planner, book: entry.id, pageId: made.id, page: { page: made.id, k, at, pos } }
}

const view = { ...plainPaper, strands: 'always' } as const

/** The pages side by side; `onDrawn` runs once all of them are drawn. */
export function PagesInRow({
  pages,
  onDrawn,
}: {
  pages: readonly { planner: PlannerStore; slot?: number }[]
  onDrawn?: (() => void) | undefined
}): ReactNode {
  // The callback runs before the scene is marked ready, so what it does comes ahead of that
  // signal. It should keep its identity between renders: a new function each time would run the
  // effect, and so the callback, again.
  const [ready, setReady] = useState(false)
  useEffect(() => {
    void partsLoaded().then(() => {
      onDrawn?.()
      setReady(true)
    })
  }, [onDrawn])
  useSnapReady(ready)
  // Three pages in a window 1200 wide get 400 each and start at 0, 400 and 800.
  const width = innerWidth / pages.length
  return pages.map(({ planner, slot = 1 }, index) => (
    <PlannerStoreContext key={index} value={planner}>
      <PaperViewContext value={view}>
        <PageFrameContext value={{ x: index * width, y: 0, width, height: innerHeight }}>
          <PageFace kind="daily" day={sampleDay} week={sampleDay} front={null} slot={slot} />
        </PageFrameContext>
      </PaperViewContext>
    </PlannerStoreContext>
  ))
}
