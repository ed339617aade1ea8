// The one way to draw a page of a planner: live, still or for print, in whatever room the view gives it.

import { type ReactNode, useEffect } from 'react'
import { dayRecordOf } from '../core/page-plan/written-days.ts'
import type { DayKey, PageKind } from '../core/records/types.ts'
import { daysOfPage, positionKey, type FrontPage } from '../store/nav/position.ts'
import { openedDayOf, plannerStore, UnopenedDaysContext, usePlanner, usePlannerStore } from '../store/planner-store.ts'
import { Boundary } from '../ui/boundary.tsx'
import { useToday } from '../ui/state/today.ts'
import { installFieldTidying } from './daily/tidy.ts'
import { faceAt, type FaceProps, faces } from './faces.tsx'
import { LookSwapFade } from './frame/look-swap-fade.tsx'
import { PageFrame } from './frame/page-frame.tsx'
import { useInsertAt } from './inserts/lookup.ts'
import { pageLayers } from './page-layers.ts'
import { HandContext, handOfPlanner, useLoadedHand } from './text/use-hand-font.ts'

export interface PageFaceProps {
  readonly kind: PageKind
  /** The day of a daily page; any day of the month for a monthly page. */
  readonly day: DayKey
  /** Names the week of a weekly page. */
  readonly week: DayKey
  readonly front: FrontPage | null
  /** 0 is the own page of the day, week or month; others stand before and after it. */
  readonly slot?: number
  /** A fixed scale in place of the largest that fits. */
  readonly scale?: number
  /** False for a page that is only looked at. */
  readonly interactive?: boolean
  /** Bookmark tabs on such a page too, as on a sheet that turns. */
  readonly tabs?: boolean
  /** What the view lays among the page's layers, in its units. */
  readonly children?: ReactNode
}

export function PageFace(props: PageFaceProps) {
  const { kind, day, week, front, slot = 0, scale, interactive = true, tabs = interactive } = props
  // The window follows its own planner.
  const isOther = usePlanner() !== plannerStore
  const font = useLoadedHand(usePlannerStore(({ data }) => (isOther ? handOfPlanner(data.ext) : null)))
  // An empty day would invite writing that has no planner to go to.
  const open = usePlannerStore((planner) => planner.status === 'ready' && planner.dataOf !== null)
  useEffect(installFieldTidying, [])
  const position = slot ? { kind, day, week, front, slot } : { kind, day, week, front }
  return (
    <PageFrame kind={kind} scale={scale} pos={positionKey(position)} hand={font}>
      {/* Another handwriting measures everything anew. */}
      <HandContext value={font}>
        {open && (
          <FaceWithLayers
            key={font}
            kind={kind}
            day={day}
            week={week}
            front={front}
            slot={slot}
            interactive={interactive}
            tabs={tabs}
          />
        )}
      </HandContext>
      {props.children}
    </PageFrame>
  )
}

/** What a position shows, without the sheet and its place in the window. */
export function FaceWithLayers(page: Omit<FaceProps, 'face' | 'insert'>) {
  const atSlot = useInsertAt(page.day, page.slot)
  const insert = page.kind === 'daily' && !page.front ? atSlot : null
  const face = faceAt(page, insert)
  const Face = faces[face]
  const props = { ...page, face, insert }
  const place = positionKey(page)
  return (
    <UnopenedDaysContext value={useUnopenedDays(page)}>
      <LookSwapFade
        place={place}
        look={insert ? [insert.kind, insert.look, insert.kept].join('|') : face}
        animate={page.interactive}
      />
      <Boundary name={`${face} face`} retryOn={place}>
        {Face && <Face {...props} />}
      </Boundary>
      {pageLayers.map(
        ({ name, over, Layer }) =>
          over.includes(face) && (
            <Boundary key={name} name={name} retryOn={place}>
              <Layer {...props} />
            </Boundary>
          ),
      )}
    </UnopenedDaysContext>
  )
}

/**
 * A page that is written on has its days opened; any other shows them as if they were. It stays null where that makes no difference,
 * so that a page which becomes the one in front is not drawn anew for it.
 */
function useUnopenedDays(page: Omit<FaceProps, 'face' | 'insert'>): DayKey | null {
  const today = useToday()
  const differ = usePlannerStore(
    (planner) =>
      !page.interactive &&
      !page.front &&
      daysOfPage(page).some((day) => openedDayOf(planner, day, today) !== dayRecordOf(planner.data, day)),
  )
  return differ ? today : null
}
