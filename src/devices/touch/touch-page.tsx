// The open page of a touch form with its rings and its turns.
import { PageLayer } from '../../book/turn/page-layer.tsx'
import { RasterPaperCurl } from '../../book/turn/raster-overlay.tsx'
import type { PageKind } from '../../core/records/types.ts'
import { usePagePlace } from '../../paper/frame/page-frame.tsx'
import { RingStrip } from '../../paper/frame/ring-strip.tsx'
import { useNav } from '../../store/nav/nav-store.ts'

/** Lies in the room of the `PageFrameContext` around it. */
export function TouchPage({ kind }: { kind: PageKind }) {
  const { day, week, front, slot } = useNav((nav) => nav)
  const place = usePagePlace(kind)
  return (
    <>
      <PageLayer kind={kind} day={day} week={week} front={front} slot={slot} />
      {kind !== 'monthly' && (
        <>
          <RasterPaperCurl kind={kind} />
          <RingStrip kind={kind} rect={place} u={place.scale} />
        </>
      )}
    </>
  )
}
