// What a kind of inserted page tells its host. A kind is one file beside this one, and one row in `table.ts`.

import type { ComponentType } from 'react'
import type { PageForm } from '../../../core/inserts/forms.ts'
import type { Rect } from '../../../core/base/rect.ts'
import type { WritingRegion } from '../../../core/page/regions.ts'
import type { MenuItem } from '../../../ui/overlays/menus.tsx'
import type { Ruler } from '../ruler.ts'
import type { InsertPaper, InsertProps, PagePoint, ShownInsert } from '../shown-insert.ts'

export interface InsertKindRow {
  /** Printed before the head rule, with the date at its other end. Null for a page without a head, or with its own. */
  readonly head: string | null
  readonly lines?: (ruler: Ruler, page: ShownInsert) => void
  readonly Body?: ComponentType<InsertProps>
  /** `insertPageForm` of the kind and its look without it. */
  readonly form?: (paper: InsertPaper) => PageForm
  /** Null, or none at all, names the page by its kind and its date. */
  readonly spokenName?: (page: ShownInsert) => string | null
  /** The members of the stored page that its lines or its form depend on. */
  readonly settings?: readonly string[]
  /** Where the date is pressed on a page with its own head. */
  readonly dateBox?: Rect
  /** The rows that handwriting is grouped by. */
  readonly inkRows?: (page: ShownInsert) => Pick<WritingRegion, 'top' | 'pitch' | 'count'>
  /** The page has a layer of paint below its writing. */
  readonly painted?: true
  readonly menu?: (page: ShownInsert, at: PagePoint) => readonly MenuItem[]
  readonly drop?: (page: ShownInsert, files: readonly File[], at: PagePoint) => void
  /** Runs when the page comes to the front, and its answer when it leaves. */
  readonly hold?: (page: ShownInsert) => () => void
}

/** The region of a field that the form is known to have. */
export function regionOfField({ regions }: PageForm, field: string): WritingRegion {
  const region = regions.find((each) => each.field === field)
  if (!region) throw new Error(`the form has no field ${field}`)
  return region
}
