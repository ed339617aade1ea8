// The regular payments of a day and of the days off before it. A press edits one or adds one, and a held one can be moved.
import type { PointerEvent, RefObject } from 'react'
import { rectXYWH } from '../../../core/base/rect.ts'
import { toIsoSeconds } from '../../../core/calendar/local-dates.ts'
import { LEDGER_LAYOUT, regularAreaLayout } from '../../../core/ledger/layout.ts'
import { moveRegularOrder, type RegularEntry } from '../../../core/ledger/ledger.ts'
import { ledgerOrderRecord } from '../../../core/ledger/records.ts'
import { signByKind } from '../../../core/ledger/rows.ts'
import { ledgerText } from '../../../core/ledger/texts.ts'
import { PAPER_INK } from '../../../core/page/colours.ts'
import { PAGE_DESIGN_SIZE } from '../../../core/page/sizes.ts'
import type { DayKey } from '../../../core/records/types.ts'
import { PageDrawing } from '../../frame/page-drawing.tsx'
import { rowReorderOffset, startRowReorder, useRowReorder } from '../../gestures/row-reorder.ts'
import type { InsertProps } from '../../inserts/shown-insert.ts'
import { useHandMeasure } from '../../text/use-hand-measure.ts'
import { BEGINS_WRITING } from '../../../ui/input/press.ts'
import { openLedgerDialog } from '../dialog-store.ts'
import { categoryHighlight, KIND_INKS } from '../inks.ts'
import { RepeatMark } from '../marks.tsx'
import { Press } from '../press.tsx'
import { ledgerShown, useInviting, useLedgerMoney, useRegularEntries } from '../use-ledger.ts'
import { countTo, HandText, PrintText, Rules } from '../writing.tsx'

const { x0, x1, bottom, nameSize } = LEDGER_LAYOUT.day.regular
/**
 * The repeat mark is centred at x0 + 76, so names start 24 to the right of its centre.
 */
const NAME_X = x0 + 100
/**
 * The most width an amount may take. It limits the drawn amount and also the space that is kept
 * free for it beside the name.
 */
const AMOUNT_ROOM = 240

interface RegularAreaProps extends InsertProps {
  readonly day: DayKey
  readonly paper: RefObject<HTMLElement | null>
}

/**
 * The layout decides from the number of entries how many get a line, and how high and large those
 * lines are. The lines are drawn first, and presses of the same pitch lie over them on a live
 * page. Both count rows from the same start, so row n of one belongs to row n of the other.
 */
export function RegularArea({ page, day, paper }: RegularAreaProps) {
  const { planner, bookId, pageId, live } = page
  const entries = useRegularEntries(day)
  const inviting = useInviting()
  const reorder = useRowReorder()
  const { rows, first, pitch, scale, shown } = regularAreaLayout(entries.length)
  // Counts the entries that got no line: 9 entries with 5 shown give 4. Otherwise the value is
  // false, and the last line can invite to add a payment instead.
  const more = entries.length > shown && ledgerText('ledgerAutoMore', { n: entries.length - shown })
  const lastLine = more || (inviting && ledgerText('ledgerAutoAdd'))
  // Each box is drawn in by 1 above and below, so neighbouring presses stay 2 apart.
  const boxOf = (row: number) => rectXYWH(x0, first + row * pitch + 1, x1 - x0, pitch - 2)

  // A drag can only reach the lines that are shown, because count is shown and not the number of
  // entries. The paper element exists by then, as a press can come only after the sheet is
  // mounted.
  const hold = (press: PointerEvent<HTMLElement>, row: number) =>
    startRowReorder(press, {
      page: pageId,
      part: 'reg',
      row,
      count: shown,
      pitch,
      element: paper.current!,
      designHeight: PAGE_DESIGN_SIZE.daily.height,
      onMove(from, to) {
        // The order is built from the state at the moment of the move, not from the entries of the
        // render in which the press began. If moveRegularOrder gives nothing, nothing is saved.
        const now = planner.getState()
        const ledger = ledgerShown(now)
        const ids = moveRegularOrder(ledger, ledger.regularEntriesOn(day), from, to)
        if (ids) planner.inserts.saveLedgerOrder(bookId, ledgerOrderRecord(ids, toIsoSeconds(new Date())))
      },
    })
  // A row opens one of three things: its own entry, the list of the month's payments, or a new
  // payment, which is the dialog with a null id.
  const pressOf = (row: number) => {
    // The test against shown matters when some entries have no line. The row that prints how many
    // more there are has an index at which a hidden entry exists, and it must open the list, not
    // that entry.
    const entry = row < shown ? entries[row] : undefined
    // Those that have no line are in the list of all payments, where one is added too.
    const all = !entry && more
    // Only a row with an entry can be held and moved. The marker for presses that begin writing is
    // left off when the press opens the list.
    return (
      <Press
        key={row}
        box={boxOf(row)}
        name={entry?.name}
        hint={all || ledgerText(entry ? 'ledgerAutoTap' : 'ledgerAutoAdd')}
        data-ledger-auto-tap={entry?.id ?? (all ? 'all' : 'new')}
        {...(!all && BEGINS_WRITING)}
        onPointerDown={(press) => entry && hold(press, row)}
        onClick={() =>
          openLedgerDialog(
            planner,
            all ? { mode: 'all', month: day.slice(0, 7) } : { mode: 'sub', id: entry?.id ?? null, day },
          )
        }
      />
    )
  }
  return (
    <>
      <PageDrawing>
        <Rules across={countTo(rows - 1).map((row) => [x0, x1, first + (row + 1) * pitch])} />
        <Rules weight="heavy" across={[[x0, x1, bottom]]} />
        {entries.slice(0, shown).map((entry, row) => {
          // The offset moves the line along with a drag on this page, both the lifted line and
          // those that make way for it.
          const y = first + row * pitch + rowReorderOffset(reorder, pageId, 'reg', row).dy
          return <RegularLine key={entry.id} entry={entry} middle={y + pitch / 2} scale={scale} />
        })}
        {lastLine && (
          <PrintText
            text={lastLine}
            x={NAME_X}
            y={first + (shown + 0.5) * pitch + 6}
            size={Math.max(16, 20 * scale)}
            fill={more ? PAPER_INK.soft : PAPER_INK.faint}
          />
        )}
      </PageDrawing>
      {live && countTo(rows).map(pressOf)}
    </>
  )
}

/**
 * Amount and name share one line. The amount is measured first, and the name is cut to what is
 * left.
 */
function RegularLine({ entry, middle, scale }: { entry: RegularEntry; middle: number; scale: number }) {
  const { categories, money } = useLedgerMoney()
  const size = nameSize * scale
  // The baseline lies 0.3 of the size below the middle: 9 for a size of 30.
  const y = middle + 0.3 * size
  const amount = signByKind(entry.kind, money(entry.cents))
  // Limited to the room in which the amount is drawn. The amount ends 10 before the right edge and
  // the name's room gives up 26 plus this width, which leaves a gap of 16 between them.
  const amountWidth = Math.min(AMOUNT_ROOM, useHandMeasure().widthOf(amount, size))
  return (
    <g data-ledger-auto={entry.name} data-cents={entry.cents}>
      <RepeatMark x={x0 + 76} y={middle} r={10 * scale} />
      <HandText
        text={entry.mode === 'split' ? `${entry.name} · ${ledgerText('subSplit')}` : entry.name}
        x={NAME_X}
        y={y}
        size={size}
        room={x1 - 26 - amountWidth - NAME_X}
        cut
        highlight={{ colour: categoryHighlight(categories, entry.cat), pad: 5 }}
      />
      <HandText text={amount} x={x1 - 10} y={y} size={size} align={1} room={AMOUNT_ROOM} fill={KIND_INKS[entry.kind]} />
    </g>
  )
}
