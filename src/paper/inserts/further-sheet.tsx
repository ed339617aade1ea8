// A sheet of print on which the words of an inserted page go on.
import { DIARY_METRICS } from '../../core/diary/layout.ts'
import { weekStartNumber } from '../../core/calendar/weeks.ts'
import { handFontSize } from '../../core/lettering/current-font.ts'
import { PAPER_INK } from '../../core/page/colours.ts'
import type { PlanPage } from '../../core/page-plan/sequence.ts'
import { FURTHER_ROWS, furtherSheets } from '../../core/print/further.ts'
import type { DayKey } from '../../core/records/types.ts'
import { usePlannerStore } from '../../store/planner-store.ts'
import { useWeekStart } from '../../store/device/week-start.ts'
import { handStyleOf } from '../frame/page-drawing.tsx'
import { useHand } from '../text/use-hand-font.ts'
import { useInsertAccent } from './host.tsx'
import { insertKindRow } from './kinds/table.ts'
import { useInsertAt } from './lookup.ts'
import { LABEL_LEFT } from './ruler.ts'
import { RuledPaper } from './ruling.tsx'
import '../diary/diary.css'

/**
 * Finds the inserted page by day and slot, takes the lines that fall on one further sheet, and
 * draws them on ruled paper. Headings are drawn by the ruler together with the rows, all other
 * lines as placed elements above the paper, and both count their rows from the same top and pitch.
 */
interface FurtherSheetProps {
  readonly day: DayKey
  readonly slot: number
  /** Counts from 1. */
  readonly further: number
}

/**
 * The lookup is kept apart from the drawing, so that the hooks of `Sheet` run only when there is
 * an entry; without one nothing is drawn.
 */
export function FurtherSheet({ day, slot, further }: FurtherSheetProps) {
  const entry = useInsertAt(day, slot)
  return entry && <Sheet entry={entry} further={further} />
}

function Sheet({ entry, further }: { readonly entry: PlanPage; readonly further: number }) {
  const hand = useHand()
  const data = usePlannerStore((planner) => planner.data)
  // Sheet 1 is at index 0. A number past the last sheet gives no lines, which leaves ruled paper
  // without words.
  const lines = furtherSheets(data, entry, hand.id)[further - 1] ?? []
  const { top, pitch } = FURTHER_ROWS
  // The line height equals the pitch, so that a line placed at the top of its row fills just that
  // row.
  const writing = {
    ...handStyleOf(hand, handFontSize(DIARY_METRICS.fs, hand), PAPER_INK.text),
    lineHeight: `${pitch}px`,
  }
  return (
    <>
      <RuledPaper
        kind={insertKindRow(entry.kind)}
        accent={useInsertAccent(entry)}
        entry={entry}
        weekStart={weekStartNumber(useWeekStart())}
        rule={(ruler) => {
          // Rows first, then the headings on them. A heading's y lies 12 above the foot of its
          // row: with a top of 100 and a pitch of 40, row 0 gives 128. Lines that are no headings
          // are skipped here and drawn below, so none appears twice.
          ruler.rows(FURTHER_ROWS)
          for (const { row, text, heading } of lines)
            if (heading) ruler.label(text, LABEL_LEFT, top + pitch * (row + 1) - 12, { size: 19.8, weight: 600 })
        }}
      />
      <div className="diary-text" style={writing}>
        {lines.map(
          ({ row, x, text, heading }) =>
            !heading && (
              <div key={row} style={{ left: x, top: top + pitch * row }}>
                {text}
              </div>
            ),
        )}
      </div>
    </>
  )
}
