// The memo pads that widgets show.
import { remembered } from '../base/produce.ts'
import { compareText } from '../base/text.ts'
import { listPads, normalizePad, type PadView } from '../pads/records.ts'
import type { ExtEntry, HasExt } from '../records/ext-bag.ts'
import type { DayKey } from '../records/types.ts'
import type { WidgetConfig } from './configs.ts'

const MOST_PADS = 3

export interface WidgetPad extends PadView {
  readonly id: string
}

const readPad = remembered(({ id, item }: ExtEntry): WidgetPad => ({ id, ...normalizePad(item) }))
/**
 * Lost pads are dropped here, so a widget set to one finds no such id and falls back.
 */
const readPads = remembered((entries: readonly ExtEntry[]) =>
  entries.map((entry) => readPad(entry)).filter(({ lost }) => !lost),
)

/** A pad stays the same object until it is changed. */
export const widgetPads = (data: HasExt): readonly WidgetPad[] => readPads(listPads(data))

export function padsOfWidget(pads: readonly WidgetPad[], { padSource, pad }: WidgetConfig, today: DayKey): WidgetPad[] {
  // Pads with the same time are ordered by id, so which of them fit under the limit does not
  // depend on the order of the list. `filter` makes a new array, which keeps the sort away from
  // the shared one.
  const newest = (place: string) =>
    pads.filter(({ at }) => at === place).sort((a, b) => compareText(b.t, a.t) || compareText(a.id, b.id))
  if (padSource !== 'one') return newest(padSource === 'today' ? `d:${today}` : 'pin').slice(0, MOST_PADS)
  // The chosen pad may lie anywhere. If it is gone, the newest pinned one stands in, then today's
  // newest; with none of these the result is empty.
  const one = pads.find(({ id }) => id === pad) ?? newest('pin')[0] ?? newest(`d:${today}`)[0]
  return one ? [one] : []
}
