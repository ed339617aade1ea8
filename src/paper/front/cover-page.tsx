// The cover of the planner that a page belongs to.

import { coverDesignOf } from '../../core/cover/design.ts'
import { coverPhotoOf } from '../../core/cover/photo.ts'
import type { BookEntry, PageKind } from '../../core/records/types.ts'
import { rememberedFor } from '../../core/base/remember.ts'
import { extBagOf } from '../../core/records/ext-bag.ts'
import { usePlannerStore } from '../../store/planner-store.ts'
import type { PlannerState } from '../../store/types.ts'
import { usePaperView } from '../frame/page-context.ts'
import { useFontsVersion } from '../text/canvas-measurers.ts'
import { coverPeriodText, coverYearsText } from './period-text.ts'
import { StandardCoverFace } from './standard-cover.tsx'

export function CoverPage({ kind }: { kind: PageKind }) {
  // The name is fitted anew when its font has come.
  useFontsVersion()
  const { mode } = usePaperView()
  const entry = usePlannerStore(openEntry)
  const { art, title } = usePlannerStore((planner) => coverDesignOf(planner.data))
  const photo = usePlannerStore((planner) => shownPhoto(planner.data))
  return (
    <StandardCoverFace
      kind={kind}
      name={entry?.name ?? 'Quillmoor'}
      years={entry && coverYearsText(entry)}
      period={entry && title.period ? coverPeriodText(entry) : undefined}
      concept={entry?.cover ?? 0}
      art={art}
      photo={photo}
      title={title}
      printing={mode === 'print'}
      paper
    />
  )
}

const shownPhoto = rememberedFor((data: PlannerState['data']) => [extBagOf(data)], coverPhotoOf)

const openEntry = ({ activeBook }: PlannerState): BookEntry | undefined => activeBook() ?? undefined
