// The bottom corners of a page, where it can be turned.

import type { PageKind } from '../records/types.ts'
import { translate } from '../texts/translate.ts'
import type { Rect, Size } from '../base/rect.ts'
import { PAGE_DESIGN_SIZE } from './sizes.ts'

export type TurnDirection = 'forward' | 'backward'

export const turnSign = (direction: TurnDirection): 1 | -1 => (direction === 'forward' ? 1 : -1)
export const turnDirectionOf = (step: number): TurnDirection => (step > 0 ? 'forward' : 'backward')

export const cornerTurnLabel = (direction: TurnDirection): string =>
  direction === 'forward' ? translate('다음 장 (→)') : translate('이전 장 (←)')

export interface CornerZone extends Rect {
  readonly direction: TurnDirection
}

const zoneWidth = 150
/** Monthly pages have writing in their corners. */
const zoneHeight: Partial<Record<PageKind, number>> = { daily: 104, weekly: 58 }
/** The holes of the binding stay free. */
const bindingWidth = 28

/** The corners of a page shown at a size, in the same pixels; a finger needs a smallest size. */
export function cornerTurnZones(kind: PageKind, page: Size, smallest: Size = { width: 0, height: 0 }): CornerZone[] {
  const high = zoneHeight[kind]
  if (high === undefined || !(page.width > 0 && page.height > 0)) return []
  const scale = page.width / PAGE_DESIGN_SIZE[kind].width
  const width = Math.max(zoneWidth * scale, smallest.width)
  const height = Math.max(high * scale, smallest.height)
  const y = page.height - height
  return [
    { direction: 'backward', x: kind === 'daily' ? bindingWidth * scale : 0, y, width, height },
    { direction: 'forward', x: page.width - width, y, width, height },
  ]
}
