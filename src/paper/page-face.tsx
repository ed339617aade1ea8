// The one way to draw a page of a planner: live, still or for print, in whatever room the view gives it.

import { useEffect, useSyncExternalStore } from 'react'
import type { DayKey, PageKind } from '../core/records/types.ts'
import { handFontValue } from '../core/lettering/current-font.ts'
import { positionKey, type FrontPage } from '../store/nav/position.ts'
import { usePlannerStore } from '../store/planner-store.ts'
import { DailyPage } from './daily/daily-page.tsx'
import { installFieldTidying } from './daily/tidy.ts'
import { PageFrame } from './frame/page-frame.tsx'
import { CoverPage } from './front/cover-page.tsx'
import { MottoPage } from './front/motto-page.tsx'
import { InsertPageFace } from './inserts/insert-face.tsx'
import { WeeklyPageFace } from './weekly/weekly-face.tsx'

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
}

export function PageFace({ kind, day, week, front, slot = 0, scale, interactive = true }: PageFaceProps) {
  const font = useSyncExternalStore(handFontValue.subscribe, handFontValue.get)
  // An empty day would invite writing that has no planner to go to.
  const open = usePlannerStore((planner) => planner.status === 'ready' && planner.dataOf !== null)
  useEffect(installFieldTidying, [])
  const position = slot ? { kind, day, week, front, slot } : { kind, day, week, front }
  return (
    <PageFrame kind={kind} scale={scale} pos={positionKey(position)}>
      {/* Another handwriting measures everything anew. */}
      {open && kind !== 'monthly' && front === 'cover' && <CoverPage key={font} kind={kind} />}
      {open && kind !== 'monthly' && front === 'motto' && (
        <MottoPage key={font} kind={kind} interactive={interactive} />
      )}
      {open && kind === 'daily' && !front && (
        <InsertPageFace
          key={font}
          day={day}
          slot={slot}
          interactive={interactive}
          fallback={<DailyPage day={day} interactive={interactive} />}
        />
      )}
      {open && kind === 'weekly' && !front && (
        <WeeklyPageFace key={font} week={week} slot={slot} interactive={interactive} />
      )}
    </PageFrame>
  )
}
