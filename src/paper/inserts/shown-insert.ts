// An inserted page as its host hands it to its kind, its layers and the sections of its menu.

import type { MouseEvent } from 'react'
import type { WeekStartNumber } from '../../core/calendar/weeks.ts'
import type { InsertDays } from '../../core/inserts/day-boxes.ts'
import type { NoteLook } from '../../core/inserts/kinds.ts'
import type { PageRequest } from '../../core/inserts/pages.ts'
import type { PageForm } from '../../core/inserts/forms.ts'
import type { PlanPage } from '../../core/page-plan/sequence.ts'
import type { DayKey, ExtRecord, PageKey } from '../../core/records/types.ts'
import type { PlannerStore } from '../../store/planner-store.ts'
import type { MenuItem } from '../../ui/overlays/menus.tsx'
import type { InsertKindRow } from './kinds/kind.ts'

/** All that the printed paper of a page depends on. */
export interface InsertPaper {
  readonly entry: PlanPage
  /** The day that the page stands by. */
  readonly day: DayKey
  readonly weekStart: WeekStartNumber
  readonly part: 1 | 2
  readonly look: NoteLook
  /** The members of the stored page that the kind names in its `settings`. */
  readonly settings: ExtRecord
}

/** Where writing goes. The first writing makes a promised page, under `pageId`. */
export interface InsertPlace {
  readonly kind: 'page'
  readonly ref: PageRequest
  readonly pageId: string
  readonly part?: 2
  readonly days?: InsertDays | undefined
}

/** In units of the page. */
export interface PagePoint {
  readonly x: number
  readonly y: number
}

/** Stays the same object while the page is written, but for the first letter, which stores it. */
export interface ShownInsert extends InsertPaper {
  readonly planner: PlannerStore
  /** The planner that the page belongs to: the first argument of every action. */
  readonly bookId: string
  readonly kind: InsertKindRow
  /** False for a page that this version cannot show: nothing is written on it. */
  readonly known: boolean
  /** The same before and after the page is stored. */
  readonly pageId: string
  /** Of the ink, boxes, pads and photos of this part: "i:…", and "i:…#2" on a second one. */
  readonly pageKey: PageKey
  readonly stored: boolean
  /** Where its days stand, of a page that shows several. */
  readonly days: InsertDays | undefined
  readonly form: PageForm
  readonly accent: string
  /** The page takes input: it is no picture, no print and no turning sheet. */
  readonly live: boolean
  /** The place as it is now; ask at each write. */
  readonly where: () => InsertPlace
  readonly pointOf: (event: { readonly clientX: number; readonly clientY: number }) => PagePoint
  /** Opens these rows at the pointer in place of the page's own menu. */
  readonly openMenu: (event: MouseEvent, items: readonly MenuItem[]) => void
}

export interface InsertProps {
  readonly page: ShownInsert
}
