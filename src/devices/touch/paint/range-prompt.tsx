// A long press on today's timetable paints, or erases, all the way from that cell to the present.
import { useEffect, useState } from 'react'
import type { DayKey } from '../../../core/records/types.ts'
import { translate } from '../../../core/texts/translate.ts'
import { noteTexts } from '../../../core/timetable/note-texts.ts'
import { clampSlot, slotRangeText } from '../../../core/timetable/slots.ts'
import { paintValue, type TimetableTool } from '../../../core/timetable/strokes.ts'
import { nowLineMinutes } from '../../../paper/ruling/now-line.tsx'
import { pasteNoteAtSlot, pasteOffered } from '../../../paper/timetable/note-clipboard.ts'
import { plannerStore } from '../../../store/planner-store.ts'
import { slotMenuEvents } from '../../../ui/input/events.ts'
import { TouchMenu, type TouchMenuRow } from '../../../ui/overlays/touch-menu.tsx'
import { getTimetableClock } from '../../../ui/state/timetable-clock.ts'
import { timetableTool } from '../../../ui/state/tool.ts'
import { offerUndo } from './undo-snack.tsx'

/**
 * Listens for slot menu events and turns a long press into a small menu whose main row fills or
 * erases the cells between the pressed one and the present. The handler freezes day, cells, tool
 * and position in one state object, so what the menu offers is what a pick later does. A pick
 * hands that range to the planner store as a finished stroke, or pastes a note at the pressed
 * cell.
 */
interface Prompt {
  readonly day: DayKey
  /** Shown cells: the pressed one and that of the present. */
  readonly slot: number
  readonly now: number
  readonly tool: TimetableTool
  readonly x: number
  readonly y: number
  readonly paste: boolean
}

export function RangePaintPrompt() {
  const [prompt, setPrompt] = useState<Prompt | null>(null)
  useEffect(
    () =>
      slotMenuEvents.on(({ source, day, slot, clientX: x, clientY: y, pointerType }) => {
        // Read from the store inside the handler: the effect subscribes once, on mount, so a tool
        // taken from the render would go stale.
        const tool = timetableTool(plannerStore.getState().data.prefs.categories)
        const clock = getTimetableClock()
        const minutes = nowLineMinutes(day, new Date(), clock)
        // Returning false leaves the press unclaimed: outside the daily page, on a day without a
        // now line, or with a tool that does not fill a range.
        if (source !== 'daily' || minutes === null || tool.word === 'note' || tool.word === 'meal') return false
        const paste = pointerType !== 'pen' && pasteOffered(plannerStore, day)
        // Minutes become ten-minute cells, so 600 gives 60, and clampSlot keeps the result within
        // the timetable.
        setPrompt({ day, slot: clock.displaySlot(slot), now: clampSlot(minutes / 10), tool, x, y, paste })
        return true
      }),
    [],
  )
  if (!prompt) return null
  const { day, slot, now, tool, x, y, paste } = prompt
  const erases = tool.word === 'eraser'
  const clock = getTimetableClock()
  const words = slotRangeText(slot, now, clock)
  const rows: TouchMenuRow<'fill' | 'paste'>[] = [
    {
      kind: 'item',
      id: 'fill',
      label: titleOf(erases, slot <= now),
      sub: words.label,
      icon: erases ? 'eraser' : 'highlighter',
    },
  ]
  if (paste) rows.push({ kind: 'item', id: 'paste', label: noteTexts('pasteHere'), icon: 'noteText' })
  const pick = (id: 'fill' | 'paste') => {
    if (id === 'paste') return void pasteNoteAtSlot(plannerStore, { page: 'daily', day, at: slot })
    // Kept from before the stroke, as the only way to tell afterwards whether it changed anything.
    const before = plannerStore.getState().data
    // What lies under the press does not make the pen erase.
    const paint = paintValue(tool, undefined)
    plannerStore.paintStroke(day, {
      ...tool,
      clock,
      anchor: slot,
      current: now,
      moved: true,
      paint,
      hours: false,
    })
    // A stroke that left the data as it was gets no undo, which would otherwise take back an
    // earlier step.
    if (!plannerStore.atSnapshot(before)) offerUndo(erases ? 'erase' : 'paint', words)
  }
  return (
    <TouchMenu
      anchor={{ x: x - 1, y: y - 1, width: 2, height: 2, above: true }}
      label={translate('칠하기')}
      width={260}
      rows={rows}
      onPick={pick}
      onClose={() => setPrompt(null)}
    />
  )
}

/**
 * The pressed cell counts as past when it equals the present one: 60 against 60 still reads "from
 * here to now", 61 reads "from now to here".
 */
function titleOf(erases: boolean, past: boolean): string {
  if (erases) return translate(past ? '여기부터 지금까지 지우기' : '지금부터 여기까지 지우기')
  return translate(past ? '여기부터 지금까지 칠하기' : '지금부터 여기까지 칠하기')
}
