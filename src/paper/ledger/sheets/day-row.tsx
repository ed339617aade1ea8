// One row of a day's sheet: its kind, what it was for, its category and its amount.
import {
  type ClipboardEvent,
  type FormEvent,
  memo,
  type MouseEvent,
  type PointerEvent,
  type RefObject,
  useEffect,
  useEffectEvent,
  useLayoutEffect,
  useRef,
} from 'react'
import { type Rect, rectXYWH } from '../../../core/base/rect.ts'
import { cutInsertValue } from '../../../core/inserts/kinds.ts'
import { findInsertPage } from '../../../core/inserts/pages.ts'
import { categoryLabel, colouredPenKey, findCategory, penHex } from '../../../core/ledger/categories.ts'
import { LEDGER_COLUMNS, LEDGER_LAYOUT, ledgerRowY } from '../../../core/ledger/layout.ts'
import { collectLedgerPages, isNameElsewhere } from '../../../core/ledger/ledger.ts'
import {
  amountKeyboard,
  hasFigures,
  parseAmount,
  parseAnyAmount,
  typedAmount,
  whyUnread,
} from '../../../core/ledger/money.ts'
import { pastedRows } from '../../../core/ledger/pasted-rows.ts'
import { ledgerConfigOf } from '../../../core/ledger/records.ts'
import {
  amountAmongWords,
  countedKind,
  holdsWords,
  isRowWritten,
  type LedgerKind,
  ledgerKindOf,
  moveRowPatch,
  nextFieldByEnter,
  nextFieldByPress,
  nextFieldByThumb,
  nextFreeField,
  nextOpenRow,
  placeOfWords,
  readLedgerRow,
  SHEET_ROWS,
  signByKind,
  textOf,
  toggledIncomeKind,
  uncountedWords,
  withoutUnread,
} from '../../../core/ledger/rows.ts'
import { ledgerText } from '../../../core/ledger/texts.ts'
import { TextFit } from '../../../core/lettering/text-fit.ts'
import { PAPER_INK } from '../../../core/page/colours.ts'
import { PAGE_DESIGN_SIZE } from '../../../core/page/sizes.ts'
import { insertEditKey } from '../../../store/edit-keys.ts'
import { type PlannerStore, usePlannerStore } from '../../../store/planner-store.ts'
import { hasFilledNewLine } from '../../../ui/controls/paper-field.tsx'
import { tellFull } from '../../../ui/input/limits.ts'
import { besideText } from '../../../ui/input/press.ts'
import { refuseToWrite } from '../../../ui/input/still-writing.ts'
import { showInfo } from '../../../ui/overlays/toast.ts'
import { begunIn, setBegun, useBegunRows } from '../../../ui/state/begun-rows.ts'
import {
  afterSyllable,
  beginEdit,
  editStore,
  endEdit,
  goOnWith,
  useIsEditing,
  writing,
} from '../../../ui/state/editing.ts'
import { formFactor, isTouchForm } from '../../../ui/state/device.ts'
import { isOthersLine } from '../../../ui/state/edit-marks.ts'
import { ledgerToolsStore } from '../../../ui/state/ledger-tools.ts'
import { ONE_LINE_FLOOR } from '../../fields/ruled-slots.ts'
import { PageDrawing, rectStyle } from '../../frame/page-drawing.tsx'
import { rowReorderOffset, startRowReorder, useRowReorder } from '../../gestures/row-reorder.ts'
import { InsertTextField } from '../../inserts/fields.tsx'
import { regionOfField } from '../../inserts/kinds/kind.ts'
import { beginTypingOver, linePlace } from '../../inserts/make-way.ts'
import type { InsertProps } from '../../inserts/shown-insert.ts'
import { pickInsertField, saveInsertField, tellIfMonthFull, useInsertText } from '../../inserts/writing.ts'
import { useHand } from '../../text/use-hand-font.ts'
import { useHandMeasure } from '../../text/use-hand-measure.ts'
import { categoryHighlight, KIND_INKS } from '../inks.ts'
import { Press } from '../press.tsx'
import { useInviting, useLedgerMoney } from '../use-ledger.ts'
import { countTo, PrintText, RowHighlight } from '../writing.tsx'
import { storedSheet } from './stored-sheet.ts'

const { left, right } = LEDGER_LAYOUT
const { pitch, itemSize } = LEDGER_LAYOUT.day.table
const LEDGER_FIELD_HINTS = { li: 'ledgerItemHint', lc: 'ledgerCatHint', la: 'ledgerAmountHint' } as const
type LedgerColumn = keyof typeof LEDGER_FIELD_HINTS
/** The category's menu opens from the right end of its column. */
const PICK = { x: LEDGER_COLUMNS.amount - 34, width: 30 }
/** Over the ends of both fields beside it, which take whatever a finger touches there. */
const fingerBox = (top: number) => rectXYWH(PICK.x - 12, top, PICK.width + 24, pitch)
const CHIP_X = (LEDGER_COLUMNS.kind + LEDGER_COLUMNS.item) / 2
/** Beside the amount that is being written. */
const SIGN = { x: LEDGER_COLUMNS.amount + 36, width: 54 }

/** The item that Enter asks for, as its amount came first. Whoever began so goes on so. */
let askedItem: string | null = null
const askForItem = (key: string | null) => void (askedItem = key)

/** Of pasted rows that found no line. */
const MOST_NAMED = 12

interface RowProps extends InsertProps {
  readonly row: number
  /** As high as the page. */
  readonly paper: RefObject<HTMLElement | null>
}

export const DailyLedgerRow = memo(function DailyLedgerRow({ page, row, paper }: RowProps) {
  const { planner, bookId, pageId, where, live } = page
  const { categories, currency, settled, money } = useLedgerMoney()
  const inviting = useInviting()
  const pen = colouredPenKey(useInsertText(page, `lp${row}`))
  const cat = useInsertText(page, `lc${row}`)
  const amount = useInsertText(page, `la${row}`)
  const name = useInsertText(page, `li${row}`)
  const line = name + cat + amount
  const written = usePlannerStore(({ data }) => isRowWritten(findInsertPage(data, pageId)?.item, row))
  const uncounted = usePlannerStore(({ data }) => readLedgerRow(findInsertPage(data, pageId)?.item, row, settled)?.bad)
  const stored = ledgerKindOf(useInsertText(page, `lk${row}`))
  const begun = useBegunRows((rows) => begunIn(pageId, row, rows)?.kind ?? 'e')
  const kind = written ? stored : begun
  const hinted = usePlannerStore(
    ({ data }) =>
      row === 0 && !countTo(SHEET_ROWS).some((each) => isRowWritten(findInsertPage(data, pageId)?.item, each)),
  )
  const { dy, lifted } = rowReorderOffset(useRowReorder(), pageId, 'list', row)

  const top = ledgerRowY(row)
  const cents = parseAmount(amount, settled)
  const [itemKey, categoryKey, amountKey] = (['li', 'lc', 'la'] as const).map((each) =>
    insertEditKey(pageId, each + row),
  ) as [string, string, string]
  // "4,500" is no amount at "4,5": nothing is said before it is finished.
  const typing = useIsEditing(amountKey)
  const inItem = useIsEditing(itemKey)
  const inCategory = useIsEditing(categoryKey)
  const column: LedgerColumn | null = typing ? 'la' : inItem ? 'li' : inCategory ? 'lc' : null
  const bad = inviting && uncounted && (amount.trim() ? !typing : column === null)
  const whyBad = () =>
    amount.trim() ? ledgerText(whyUnread(amount, currency)) : ledgerText('ledgerUncounted', { text: name || cat })
  // The row's own sign lies beyond the side of the screen then.
  const signBeside = live && typing && formFactor() === 'phone'
  const uncountedText = (text: string) => {
    // It may have settled the currency itself.
    const { cur } = ledgerConfigOf(planner.getState().data)
    const counted = parseAmount(text, cur)
    if (counted !== null && counted % 100 !== 0 && cur === 'KRW') return ledgerText('ledgerCents')
    const why = counted === null && whyUnread(text, currency)
    return why && (why !== 'ledgerBad' || hasFigures(text)) ? ledgerText(why) : undefined
  }
  const catName = categoryLabel(categories, cat)
  const counted = countedKind({ kind, cat }, categories)

  const beginNextEntry = () => {
    // It begins here.
    if (!written) return true
    // From its item Tab leads to its category.
    if (writing.from === itemKey) return undefined
    const sheet = storedSheet(page)
    const next = nextFreeField(sheet, 'li', row, true) ?? nextFreeField(sheet, 'li', -1, true)
    if (next) beginEdit(insertEditKey(pageId, next))
    return next !== null
  }
  /** Whoever goes on in the next gap leaves those in a row that somebody else is just writing. */
  const sheetToGoOnIn = () => {
    const sheet = storedSheet(page)
    const others = countTo(SHEET_ROWS).filter((each) => {
      const item = textOf(sheet?.[`li${each}`])
      return each !== row && item !== '' && isOthersLine(insertEditKey(pageId, `li${each}`), item)
    })
    const filled = others.flatMap((each) => [`lc${each}`, `la${each}`].map((field) => [field, sheet![field] || '-']))
    return { ...withoutUnread(sheet, settled), ...Object.fromEntries(filled) }
  }
  const storedText = (column: LedgerColumn) => textOf(storedSheet(page)?.[column + row])
  const isName = (text: string) =>
    findCategory(categories, text) !== undefined ||
    isNameElsewhere(collectLedgerPages(planner.getState().data), text, pageId, row)
  /** What was typed in a column that it is not for goes where it belongs. */
  const move = (column: LedgerColumn, to: string, text: string, sign?: LedgerKind | null) =>
    planner.inHistoryGroup(null, () => {
      pickInsertField(page, to, text)
      pickInsertField(page, column + row, '')
      setSign(sign, Number(to.slice(2)))
    })

  /** Where somebody writes in this row, and where they have typed since they came. */
  const visit = useRef({ column, typed: new Set<LedgerColumn | null>() })
  /** The amount of this row that is typed in the category's place. */
  const early = useRef('')
  const isEarlyAmount = () => !!writing.typed?.trim() && !storedText('lc').trim()
  const hearCategory = (typed: string) => {
    const there = storedText('la')
    // Somebody has written it in its own place.
    if (there.trim() && there !== early.current) return
    const { amount = '', kind: sign } = amountAmongWords('lc', typed, currency, isName) ?? {}
    early.current = amount
    if (there !== amount) saveInsertField(page, `la${row}`, amount)
    setSign(sign)
  }
  /** The column to which words have gone that were typed in the place of a new amount. */
  const moveWords = (isNew = hasFilledNewLine()) => {
    const words = isNew && placeOfWords(storedSheet(page), row, storedText('la'), currency, categories)
    if (!words) return null
    move('la', words.column + row, words.text)
    if (writing.key === amountKey) goOnWith(null)
    return words.column
  }
  /** Whoever writes amounts alone types the next one where an item is asked for. It begins a row of its own, whose item is asked for next. */
  const moveNextAmount = () => {
    const text = storedText('li').trim()
    const isAmount = hasFigures(text) && parseAnyAmount(text) !== null && !isName(text)
    const isNext = askedItem === itemKey && isAmount && storedText('la').trim()
    const next = isNext ? nextFreeField(sheetToGoOnIn(), 'la', row, true) : null
    if (!next) return null
    const { amount, kind } = typedAmount(text)
    move('li', next, amount, kind)
    return `li${next.slice(2)}`
  }
  /** Enter leads on from where that stands which was typed. An amount without an item gets that first. */
  const nextFrom = (column: LedgerColumn, written: boolean, next: typeof nextFieldByEnter) => {
    const at = column === 'la' ? moveWords() : column === 'lc' && isEarlyAmount() ? 'la' : null
    const lacksItem = column === 'la' && storedText('la').trim() && !storedText('li').trim()
    const item = lacksItem ? `li${row}` : column === 'li' ? moveNextAmount() : null
    if (item) {
      askForItem(insertEditKey(pageId, item))
      return item
    }
    if (column !== 'la' && !at && uncounted && amount.trim()) return `la${row}`
    const isAsked = column === 'li' && askedItem === itemKey
    const to = isAsked
      ? nextFreeField(sheetToGoOnIn(), 'la', row, true)
      : next(sheetToGoOnIn(), at ?? column, row, written && !at)
    if (!to && !nextFreeField(storedSheet(page), 'li', -1, true)) showInfo(ledgerText('ledgerFull'))
    return to
  }
  const field = (column: LedgerColumn, narrower = 0, indent = 0) => {
    const whole = regionOfField(page.form, column)
    const label = ledgerText(LEDGER_FIELD_HINTS[column])
    return {
      page,
      label,
      field: column + row,
      region: {
        top,
        pitch,
        count: 1,
        left: whole.left + indent,
        width: whole.width - narrower - indent,
        fs: whole.fs,
        cell: rectXYWH(whole.left - 12, top, whole.width + 24, pitch),
      },
      oneLine: true,
      fitOneLine: true,
      noAlign: true,
      ...(hinted && { placeholder: label }),
      line: {
        name: `${pageId}|${row}`,
        text: line,
        nextFree: () => nextFreeField(storedSheet(page), column, row, true),
      },
      newLine: beginNextEntry,
      nextField: (written: boolean) => nextFrom(column, written, nextFieldByEnter),
      nextByThumb: (written: boolean) => nextFrom(column, written, nextFieldByThumb),
      ...(pen && { ink: penHex(pen) }),
    }
  }
  const catField = field('lc', 34)
  const keyOf = (field: string | null) => field && insertEditKey(pageId, field)
  const nextOpen = (isWritten: boolean) => {
    if (!isWritten) return keyOf(nextFieldByPress(storedSheet(page), row))
    const words = moveWords()
    if (words) return words === 'li' ? categoryKey : amountKey
    const next = nextOpenRow(sheetToGoOnIn(), row)
    return keyOf(next === null ? null : `li${next}`)
  }
  const amountPlace = linePlace(amountKey, nextOpen, { open: beginTypingOver, ends: true })
  const categoryPlace = linePlace(categoryKey, () => (isEarlyAmount() ? nextOpen(true) : undefined), { ends: true })

  /** Rows of a spreadsheet fill rows here. */
  const paste = (event: ClipboardEvent) => {
    const column = (['li', 'lc', 'la'] as const).find(
      (each) => editStore.getState().key === insertEditKey(pageId, each + row),
    )
    const text = event.clipboardData.getData('text/plain')
    const pasted = column && pastedRows(storedSheet(page), column, row, text, categories, currency)
    if (!pasted) return
    event.preventDefault()
    event.stopPropagation()
    const isCut = ([name, value]: [string, string]) => cutInsertValue(name, value, 'ledger') !== value
    if (Object.entries(pasted.fields).some(isCut)) tellFull(event.target as Element)
    endEdit()
    tellIfMonthFull(planner.inserts.quickLedgerRow(bookId, where().ref, pasted.fields, { id: pageId }))
    const uncounted = Object.entries(pasted.fields).find(
      ([name, value]) => name.startsWith('la') && uncountedText(value),
    )
    // Whoever writes on begins the row below.
    const filled = Object.keys(pasted.fields)
    const last = Math.max(...filled.map((name) => Number(name.slice(2))))
    const next = nextFreeField(storedSheet(page), filled.includes(`li${last}`) ? 'li' : column, last, true)
    if (next) beginEdit(insertEditKey(pageId, next))
    if (pasted.left.length) tellLeft(planner, pasted.left)
    if (uncounted) showInfo(uncountedText(uncounted[1])!)
  }
  const hold = (press: PointerEvent<HTMLElement>) => {
    if (!live || !written || ledgerToolsStore.getState().tool || !paper.current) return
    startRowReorder(press, {
      page: pageId,
      part: 'list',
      row,
      count: SHEET_ROWS,
      pitch,
      element: paper.current,
      designHeight: PAGE_DESIGN_SIZE.daily.height,
      onMove(from, to) {
        const patch = moveRowPatch(storedSheet(page) ?? {}, from, to)
        if (patch) planner.inserts.moveLedgerRow(bookId, pageId, patch)
      },
    })
  }
  const offerClearing = (event: MouseEvent) => {
    if (!live || !written) return
    endEdit()
    const onSelect = () => void planner.inserts.clearLedgerRow(bookId, pageId, row)
    page.openMenu(event, [{ label: ledgerText('ledgerClearRow'), danger: true, onSelect }])
  }
  const offerCategories = (event: MouseEvent) => {
    endEdit()
    const chosen = findCategory(categories, cat)
    const items = categories.map((each) => ({
      label: each.name,
      checked: each === chosen,
      onSelect() {
        pickInsertField(page, `lc${row}`, each.name)
        // A row that was only begun has lost it as it was left.
        setSign(kind)
      },
    }))
    page.openMenu(event, items)
  }
  const toggleKind = () => {
    if (!written) return setBegun(pageId, row, { kind: kind === 'i' ? 'e' : 'i', isNew: true })
    const seen = planner.asSeen((data) => ledgerKindOf(findInsertPage(data, pageId)?.item[`lk${row}`]))
    tellIfMonthFull(planner.inserts.setLedgerKind(bookId, where().ref, row, toggledIncomeKind(seen), { id: pageId }))
  }
  /** For what has just been written there; undo takes it back with that. */
  const setSign = (wanted?: LedgerKind | null, at = row) => {
    const isIncome = ledgerKindOf(storedSheet(page)?.[`lk${at}`]) === 'i'
    if (!wanted || isIncome === (wanted === 'i')) return
    planner.inserts.compactLedgerRows(bookId, pageId, { [`lk${at}`]: isIncome ? null : 'i' })
  }

  /** Without what is typed there. Somebody else may have written it since the field was entered. */
  const before = useRef(amount)
  useLayoutEffect(() => {
    if (!typing || writing.typed === null) before.current = amount
  })
  const isRefund = (text: string) => (parseAmount(text, settled) ?? 0) < 0
  // As before the amount. Savings have no sign there.
  const plus = (kind === 'i') !== (counted !== 's' && isRefund(amount))
  /** Words never take the place of an amount that counts: they begin the next entry. Behind it they are a remark. */
  const beginsNext = (typed: string) =>
    parseAmount(before.current, settled) !== null && holdsWords(typed) && !typed.startsWith(before.current)
  const storedAmount = (typed: string) => {
    if (beginsNext(typed)) return before.current
    // One that was a refund stays so while it is corrected, also from its first digit on.
    return (isRefund(before.current) ? typed : typedAmount(typed).amount).trim()
  }
  const hearAmount = ({ target }: FormEvent<HTMLElement>) => {
    // The sign that an amount is begun with is the one on the chip.
    const { kind: meant } = typedAmount((target as HTMLTextAreaElement).value)
    if (meant && meant !== typedAmount(amount).kind) setSign(meant)
    afterSyllable(goOnAmongItems)
  }
  const goOnAmongItems = () => {
    const { key, typed } = writing
    if (key !== amountKey || !typed || !beginsNext(typed)) return
    const next = nextFreeField(storedSheet(page), 'li', row, true)
    if (!next) {
      endEdit()
      return refuseToWrite(ledgerText('ledgerFull'), true)
    }
    const item = insertEditKey(pageId, next)
    planner.inRun(item, () => saveInsertField(page, next, typed))
    beginEdit(item)
    goOnWith(typed)
  }

  const noteTyped = () => {
    if (column !== 'la' || hasFilledNewLine()) visit.current.typed.add(column)
    // Whoever writes all of it anew keeps its sign.
    setBegun(pageId, row, { ...begunIn(pageId, row), kind, isNew: false })
  }
  const goTo = useEffectEvent((column: LedgerColumn | null) => {
    const { column: left, typed } = visit.current
    if (left === column) return
    if (left === 'la') moveWords(typed.has('la'))
    if (left === 'li' && askedItem === itemKey) {
      if (column === null) moveNextAmount()
      askForItem(null)
    }
    typed.delete('la')
    visit.current = { column, typed: column ? typed : new Set() }
    early.current = ''
    const isDone = column === null && typed.size > 0
    // Not before they leave the row: "7730" is a bus once its fare stands beside it.
    const lacksAmount = isDone && typed.has('li') && !storedText('la').trim()
    const meant = lacksAmount && amountAmongWords('li', storedText('li'), currency, isName)
    if (meant) move('li', `la${row}`, meant.amount, meant.kind)
    // The sums lack it, and nobody would see why.
    const words = isDone && uncountedWords(storedSheet(page), row, currency)
    const why =
      (left === 'la' && uncountedText(storedText('la'))) || (words && ledgerText('ledgerUncounted', { text: words }))
    if (why) showInfo(why)
  })
  useEffect(() => goTo(column), [column])
  // A page that is turned is gone before it shows that its row was left.
  useEffect(
    () => () => {
      const { key } = editStore.getState()
      if (!['li', 'lc', 'la'].some((each) => key === insertEditKey(pageId, each + row))) goTo(null)
    },
    [pageId, row],
  )

  const signPress = (box: Rect, whileWriting = {}) => (
    <Press
      box={box}
      name={ledgerText(kind === 'i' ? 'kindI' : 'kindE')}
      hint={ledgerText('ledgerKindTap')}
      data-ledger-kind={kind}
      // Whoever is about to write the amount goes on.
      onMouseDown={(event) => event.preventDefault()}
      onClick={toggleKind}
      {...whileWriting}
    />
  )

  return (
    <div
      data-ledger-row={row}
      data-entry={ledgerText('ledgerFull')}
      data-line=""
      style={{ position: 'absolute', left: 0, top: dy, zIndex: lifted ? 1 : undefined }}
      onPointerDown={hold}
      onInput={noteTyped}
      onPasteCapture={paste}
      onContextMenu={offerClearing}
    >
      {(written || inviting) && (
        <PageDrawing>
          {/* The other rows pass beneath a lifted one. */}
          {lifted && <rect x={left} y={top + 2} width={right - left} height={pitch - 4} fill={PAPER_INK.paper} />}
          <KindChip kind={kind} plus={plus} written={written} x={CHIP_X} y={top + pitch / 2} />
          {signBeside && <KindChip kind={kind} plus={plus} written x={SIGN.x} y={top + pitch / 2} />}
          {cat.trim() && (
            <CategoryBand name={catName} colour={categoryHighlight(categories, cat)} region={catField.region} />
          )}
          {inviting && categories.length > 0 && (
            <path
              d={`M${PICK.x + 9} ${top + pitch / 2 - 3}h12l-6 8z`}
              fill={written ? PAPER_INK.soft : PAPER_INK.faint}
            />
          )}
          {bad && <PrintText text="?" x={981} y={top + pitch / 2 + 8.5} size={24} weight={600} fill={PAPER_INK.red} />}
        </PageDrawing>
      )}
      <InsertTextField {...field('li')} />
      <div {...(live && categoryPlace)}>
        <InsertTextField
          {...catField}
          storedOf={(typed) => (early.current && early.current === storedText('la') ? '' : typed)}
          onTyped={hearCategory}
          shown={() => catName}
        />
      </div>
      <div {...(live && amountPlace)} onInput={hearAmount}>
        <InsertTextField
          {...((cents !== null || kind === 'i') && { ink: KIND_INKS[counted] })}
          {...field('la', 0, signBeside ? SIGN.width : bad ? 12 : 0)}
          isValue={amount !== '' && !holdsWords(amount)}
          storedOf={storedAmount}
          keyboard={amountKeyboard(currency)}
          align="r"
          shown={(typed) => (cents === null ? typed : signByKind(counted, money(cents)))}
        />
        {live && (
          <>
            {signPress(rectXYWH(left, top, LEDGER_COLUMNS.item - left, pitch))}
            {signBeside && signPress(rectXYWH(SIGN.x - SIGN.width / 2, top, SIGN.width, pitch), besideText(toggleKind))}
            {categories.length > 0 && (
              <Press
                box={isTouchForm() ? fingerBox(top) : rectXYWH(PICK.x, top + 14, PICK.width, pitch - 28)}
                name={ledgerText('ledgerCatHint')}
                aria-haspopup="menu"
                data-ledger-catpick={row}
                onMouseDown={(event) => event.preventDefault()}
                onClick={offerCategories}
              />
            )}
            {bad && (
              <div
                role="img"
                aria-label={whyBad()}
                title={whyBad()}
                data-ledger-bad={row}
                style={rectStyle(rectXYWH(LEDGER_COLUMNS.amount, top, 24, pitch))}
              />
            )}
          </>
        )}
      </div>
    </div>
  )
})

/** By name, and until the person closes it: they are written nowhere else in the planner. */
function tellLeft(planner: PlannerStore, rows: readonly string[]): void {
  const more = rows.length - MOST_NAMED
  const named = [...rows.slice(0, MOST_NAMED), ...(more > 0 ? [ledgerText('ledgerMore', { n: more })] : [])]
  planner.pushNotice({
    level: 'warning',
    title: ledgerText('pasteLeft', { n: rows.length }),
    message: named.join('\u00a0· '),
  })
}

/** An empty row that was switched to income shows it too: the press would seem to have done nothing. */
function KindChip(props: { kind: LedgerKind; plus: boolean; written: boolean; x: number; y: number }) {
  const { kind, plus, written, x, y } = props
  const income = kind === 'i'
  const line = { fill: 'none', strokeLinecap: 'round' } as const
  if (!written && !income) return <path d={`M${x - 8} ${y}h16`} {...line} stroke={PAPER_INK.faint} strokeWidth={1.6} />
  return (
    <g opacity={written ? 1 : 0.55}>
      <circle cx={x} cy={y} r={20} fill={income ? '#FBE4E4' : '#E3ECFA'} />
      <path d={`M${x - 8} ${y}h16${plus ? 'm-8 -8v16' : ''}`} {...line} stroke={KIND_INKS[kind]} strokeWidth={3} />
    </g>
  )
}

/** As wide and as high as the field draws the name, which shrinks to fit. */
function CategoryBand(props: { name: string; colour: string; region: { left: number; top: number; width: number } }) {
  const { name, colour, region } = props
  const hand = useHand()
  const { line, scale } = TextFit.oneLineFit(name, itemSize, region.width, ONE_LINE_FLOOR, hand.id)
  const width = useHandMeasure().widthOf(line, itemSize * scale)
  const size = itemSize * scale * hand.scale
  return (
    <RowHighlight
      x={region.left}
      y={region.top + pitch / 2 + 0.3 * size}
      width={width}
      size={size}
      pad={6}
      colour={colour}
    />
  )
}
