// The open page of a touch form with its rings and its turns.
import type { ReactNode } from 'react'
import { PageLayer } from '../../book/turn/page-layer.tsx'
import { RasterPaperCurl } from '../../book/turn/raster-overlay.tsx'
import type { PageKind } from '../../core/records/types.ts'
import { usePagePlace } from '../../paper/frame/page-frame.tsx'
import { RingStrip } from '../../paper/frame/ring-strip.tsx'
import { useNav } from '../../store/nav/nav-store.ts'

/** Lies in the room of the `PageFrameContext` around it. `children` lie on the page, in its units. */
export function TouchPage({ kind, children }: { kind: PageKind; children?: ReactNode }) {
  const { day, week, front, slot } = useNav((nav) => nav)
  const place = usePagePlace(kind)
  return (
    <>
      <PageLayer kind={kind} day={day} week={week} front={front} slot={slot}>
        {children}
      </PageLayer>
      {kind !== 'monthly' && (
        <>
          <RasterPaperCurl kind={kind} />
          <RingStrip kind={kind} rect={place} u={place.scale} />
        </>
      )}
    </>
  )
}
