// Where text is written on a kind of inserted page.

import { INSERT_TITLE_REGION, tidyRegion, type WritingRegion } from '../page/regions.ts'
import { insertRow } from './table.ts'

export interface PageForm {
  readonly kind: string
  /** Notes are lined, squared or blank. */
  readonly look?: 'line' | 'grid' | 'blank'
  readonly title?: typeof INSERT_TITLE_REGION
  readonly regions: readonly WritingRegion[]
}

/** The form of a kind of page; an unknown kind has nothing to write. */
export function insertPageForm(kind: string, look?: string): PageForm {
  const row = insertRow(kind, look)
  return {
    kind,
    ...(kind === 'note' && { look: row?.look ?? 'line' }),
    ...(row?.titled && { title: INSERT_TITLE_REGION }),
    regions: (row?.regions ?? []).map(tidyRegion),
  }
}
