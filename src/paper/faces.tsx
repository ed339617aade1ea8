// What can be drawn on a sheet, and which of it a position shows.
import type { ComponentType } from 'react'
import { type PlanPage } from '../core/page-plan/sequence.ts'
import { type FrontPage, type PagePosition } from '../store/nav/position.ts'
import type { PageKind } from '../core/records/types.ts'
import { beforeFirstNeed } from '../ui/after-start.ts'
import { onFirstNeed } from '../ui/first-need.tsx'
import { DailyPage } from './daily/daily-page.tsx'

export type FaceKind = PageKind | FrontPage | 'insert'

/** What a face and each layer over it are given. */
export interface FaceProps extends Required<PagePosition> {
  readonly face: FaceKind
  /** The inserted page that stands there, stored or only promised. */
  readonly insert: PlanPage | null
  /** False for a page that is only looked at. */
  readonly interactive: boolean
  /** The page shows the tabs of the planner's bookmarks. */
  readonly tabs?: boolean
}

/** Null leaves the sheet blank. A face that the first page of a start hardly ever is goes through `onFirstNeed`. */
export const faces: Readonly<Record<FaceKind, ComponentType<FaceProps> | null>> = {
  cover: beforeFirstNeed<FaceProps>(async () => (await import('./front/cover-page.tsx')).CoverPage),
  motto: beforeFirstNeed<FaceProps>(async () => (await import('./front/motto-page.tsx')).MottoPage),
  daily: DailyPage,
  insert: onFirstNeed(async () => (await import('./inserts/insert-face.tsx')).InsertPageFace),
  weekly: beforeFirstNeed<FaceProps>(async () => (await import('./weekly/weekly-face.tsx')).WeeklyPageFace),
  monthly: onFirstNeed(async () => (await import('./monthly/monthly-face.tsx')).MonthlyPageFace),
}

export function faceAt({ kind, front }: PagePosition, insert: PlanPage | null): FaceKind {
  if (front && kind !== 'monthly') return front
  return insert ? 'insert' : kind
}
