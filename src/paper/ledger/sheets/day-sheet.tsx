// The sheet on which a day's money is written. Its sums follow every key; a row follows only its own fields.
import { useRef } from 'react'
import { rectXYWH } from '../../../core/base/rect.ts'
import { findInsertPage } from '../../../core/inserts/pages.ts'
import { dayOfInsertAnchor } from '../../../core/inserts/shown.ts'
import { savingCategoryName } from '../../../core/ledger/categories.ts'
import { LEDGER_LAYOUT } from '../../../core/ledger/layout.ts'
import { collectLedgerPages } from '../../../core/ledger/ledger.ts'
import { hiddenRows, type LedgerKind, overflowRowsPatch, quickRowPatch, SHEET_ROWS } from '../../../core/ledger/rows.ts'
import { ledgerDaySummary } from '../../../core/ledger/sums.ts'
import { ledgerText } from '../../../core/ledger/texts.ts'
import type { DayKey, PlannerData } from '../../../core/records/types.ts'
import { currentLanguage } from '../../../core/texts/translate.ts'
import { insertEditKey } from '../../../store/edit-keys.ts'
import { usePlannerStore } from '../../../store/planner-store.ts'
import { refuseToWrite } from '../../../ui/input/still-writing.ts'
import { showInfo } from '../../../ui/overlays/toast.ts'
import { setBegun } from '../../../ui/state/begun-rows.ts'
import { beginEdit, endEdit } from '../../../ui/state/editing.ts'
import { InsertTextField } from '../../inserts/fields.tsx'
import { regionOfField } from '../../inserts/kinds/kind.ts'
import type { InsertProps, ShownInsert } from '../../inserts/shown-insert.ts'
import { useMovesUp, useToldHidden } from '../../inserts/told-hidden.ts'
import { tellIfMonthFull } from '../../inserts/writing.ts'
import { Press } from '../press.tsx'
import { ledgerShown, useActiveLedgerView, useLedgerModel, useLedgerMoney } from '../use-ledger.ts'
import { countTo } from '../writing.tsx'
import { useBegunRow } from './begun-row.ts'
import { CategorySweep } from './category-sweep.tsx'
import { LedgerDaySheetFace } from './day-face.tsx'
import { DailyLedgerRow } from './day-row.tsx'
import { DragUnderlay } from './drag-underlay.tsx'
import { RegularArea } from './regular-area.tsx'
import { storedSheet } from './stored-sheet.ts'

/**
 * The empty box spans the whole sheet and takes no presses. It exists for its ref, which the rows
 * and the regular payments receive as the element against which a drag is measured. The order of
 * the children is the order of painting: the underlay comes first, so a lifted row's card lies
 * beneath the printed face and the written rows. A page that is not live gets neither the head
 * presses nor the category sweep.
 */
export function DailyLedgerRows({ page }: InsertProps) {
  const paper = useRef<HTMLDivElement>(null)
  // An anchor that names no day falls back to the page's own day.
  const day = dayOfInsertAnchor(page.entry.at) ?? page.day
  const note = ledgerText('ledgerNoteHint')
  useActiveLedgerView(page.live, true)
  useFoldedRows(page)
  useToldHidden(page, hiddenOn, hiddenTitle)
  useBegunRow(page)
  return (
    <>
      <div ref={paper} style={{ position: 'absolute', inset: 0, pointerEvents: 'none' }} />
      <DragUnderlay page={page} />
      <LedgerDaySheetFace page={page} day={day} />
      {page.live && <HeadPresses page={page} day={day} />}
      {countTo(SHEET_ROWS).map((row) => (
        <DailyLedgerRow key={row} page={page} row={row} paper={paper} />
      ))}
      <RegularArea page={page} day={day} paper={paper} />
      <div data-ledger-note="">
        <InsertTextField
          page={page}
          field="text"
          region={regionOfField(page.form, 'text')}
          label={note}
          placeholder={note}
        />
      </div>
      {page.live && <CategorySweep page={page} />}
    </>
  )
}

/** Rows beyond the twelve come from other devices. */
function useFoldedRows(page: ShownInsert): void {
  // The selector hands back the stored record itself and not the patch worked out from it, so the
  // selected value stays the same for as long as the record does. It is null when nothing has to
  // be folded, and false or undefined when the page is not live or has no sheet.
  const { pageId, live } = page
  const due = usePlannerStore(({ data }) => {
    const sheet = live && findInsertPage(data, pageId)?.item
    return sheet && overflowRowsPatch(sheet) ? sheet : null
  })
  // The write goes under the edit key of this page's rows, and the patch is worked out afresh when
  // it happens. The sheet may have changed since the hook saw it, so the earlier finding is not
  // reused. Without a patch nothing is written.
  useMovesUp(due, insertEditKey(pageId, 'l'), () => {
    const patch = overflowRowsPatch(storedSheet(page) ?? {})
    if (patch) page.planner.inserts.compactLedgerRows(page.bookId, page.pageId, patch)
  })
}

/**
 * Rows count as hidden only when no patch can bring them onto the sheet. While one can, the list
 * is empty, so nobody is told of rows that useFoldedRows is about to move into view.
 */
function hiddenOn(data: PlannerData, pageId: string): readonly string[] {
  const sheet = findInsertPage(data, pageId)?.item
  return sheet && !overflowRowsPatch(sheet) ? hiddenRows(sheet) : []
}
const hiddenTitle = (n: number) => ledgerText('ledgerHidden', { n })

const { head } = LEDGER_LAYOUT.day

/**
 * Each cell of the head starts a row of its kind, and the box beside the date sets or clears the
 * no-spend mark. What is shown comes from hooks, but both actions read the planner's state again
 * when pressed, because the state may have moved on since the last render.
 */
function HeadPresses({ page, day }: InsertProps & { readonly day: DayKey }) {
  const { planner, bookId, pageId, where } = page
  const { categories } = useLedgerMoney()
  // A day can have several sheets, and a mark on one of them is enough. This is why clearing has
  // to reach all of them, while setting needs only this page.
  const isNoSpend = (data: PlannerData) =>
    collectLedgerPages(data)
      .sheetsOn(day)
      .some(({ ns }) => ns)
  const noSpend = usePlannerStore(({ data }) => isNoSpend(data))
  // The summary keeps the mark apart from its effect: marked without ns is the case in which the
  // hint and the message say noSpendSpent.
  const { marked, ns } = ledgerDaySummary(useLedgerModel(), day)

  // Finds a row for the kind, stores what that row needs, then opens its amount field. The steps
  // depend on each other: a row is marked as begun only after its write has succeeded, and the
  // edit key needs the row number that quickRowPatch chose.
  const startRow = (kind: LedgerKind) => {
    // Ends the open edit before the sheet is read, so that the row is chosen from the state after
    // it.
    endEdit()
    const category = savingCategoryName(categories, currentLanguage())
    const quick = quickRowPatch(storedSheet(page), kind, category)
    // No result means that no row can take the entry. The press is refused and nothing is changed.
    if (!quick) return refuseToWrite(ledgerText('ledgerFull'), true)
    // An empty patch means that the chosen row can be used as it stands, so no write is made and
    // the row is simply begun.
    if (Object.keys(quick.patch).length) {
      const result = planner.inserts.quickLedgerRow(bookId, where().ref, quick.patch, { id: pageId })
      // After a failed write no row is begun and no field is opened.
      if (!result?.ok) return tellIfMonthFull(result)
    }
    // A saving is begun as an expense, kind e, that carries the saving category. Other kinds begin
    // without a category.
    setBegun(pageId, quick.row, kind === 's' ? { kind: 'e', category, isNew: true } : { kind, isNew: true })
    // The key names the amount field of the chosen row: row 3 gives la3.
    beginEdit(insertEditKey(pageId, `la${quick.row}`))
  }
  // Setting writes the mark on this page alone. Clearing takes it from every sheet of the day, as
  // the box would stay checked while one of them still had it.
  const toggleNoSpend = () => {
    if (!planner.asSeen(isNoSpend)) {
      tellIfMonthFull(planner.inserts.setLedgerNoSpend(bookId, where().ref, true, { id: pageId }))
      // Summed again from the state after the write, since marked and ns above belong to the
      // render before it. If the day is marked but does not count as no-spend, the writer is told
      // at once.
      const now = ledgerDaySummary(ledgerShown(planner.getState()), day)
      if (now.marked && !now.ns) showInfo(ledgerText('noSpendSpent'))
      return
    }
    const sheets = collectLedgerPages(planner.getState().data).sheetsOn(day)
    planner.inserts.clearLedgerNoSpend(
      bookId,
      sheets.map(({ id }) => id),
    )
  }
  // The presses keep clear of the printed rules. A cell's press begins 14 below the middle rule
  // and ends 6 above the closing one. The no-spend press keeps 14 from the rules above and below
  // it.
  return (
    <>
      {head.cells.map(({ kind, label, x0, x1 }) => (
        <Press
          key={kind}
          box={rectXYWH(x0, head.midRule + 14, x1 - x0, head.close - head.midRule - 20)}
          name={label}
          hint={ledgerText(`bandTap.${kind}`)}
          data-ledger-band-tap={kind}
          onClick={() => startRow(kind)}
        />
      ))}
      <Press
        box={rectXYWH(head.ns.x0, head.dateRule + 14, head.ns.x1 - head.ns.x0, head.midRule - head.dateRule - 28)}
        role="checkbox"
        aria-checked={noSpend}
        name="NO-SPEND DAY"
        hint={ledgerText(marked && !ns ? 'noSpendSpent' : 'noSpendHint')}
        data-ledger-ns={Number(noSpend)}
        onClick={toggleNoSpend}
      />
    </>
  )
}
