// What the view of one pad or sticker knows of its handling. Each is given only its own, so that no other is drawn again.
import type { CSSProperties } from 'react'
import type { PageItem } from '../../../core/pads/page-items.ts'
import { dayOfPlace, type PaperPage } from '../../../core/pads/paper-page.ts'
import type { Point } from '../../../core/base/rect.ts'
import { paletteColour } from '../../../core/page/colours.ts'
import type { DayKey } from '../../../core/records/types.ts'
import type { PlannerState } from '../../../store/types.ts'
import type { PaperDrag } from './drag.ts'
import type { Held } from './held.ts'

export const SELECT_MARK = { colour: '#5B7FD0', width: 4, gap: 10, handle: 30 } as const

export interface ItemProps<Item> {
  readonly item: Item
  readonly page: PaperPage
  readonly bookId: string
  readonly drag: PaperDrag
  readonly live: boolean
  /** While the pointer has it. */
  readonly held: Held | null
  readonly picked: boolean
}

/** A held item moves in a layer of its own, so that the page under it is not painted again. */
export function placeStyle({ x, y }: Point, held: Held | null): CSSProperties {
  if (!held) return { position: 'absolute', left: x, top: y }
  return {
    position: 'absolute',
    left: 0,
    top: 0,
    translate: `${x}px ${y}px`,
    willChange: 'translate',
    zIndex: held.lifted ? 20 : 2,
    // Still there, so that it keeps the pointer.
    ...((held.away || held.cross) && { clipPath: 'inset(50%)' }),
  }
}

export const dayOfItem = (item: PageItem, page: PaperPage): DayKey | null =>
  item.day ?? (page.kind === 'insert' ? dayOfPlace(page.anchor) : null)

/** The colour of the day as drawings take it: six upper-case digits. */
export function accentOfDay(planner: PlannerState, day: DayKey | null): string {
  const theme = (day ? planner.day(day).theme : null) ?? planner.data.prefs.defaultTheme
  return paletteColour(theme).accent.replace('#', '').toUpperCase()
}
