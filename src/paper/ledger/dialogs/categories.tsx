// The list of categories, each with its colour, name, monthly budget and place. Every change is stored at once.
import { useLayoutEffect, useRef, useState } from 'react'
import {
  CATEGORY_COLOURS,
  CATEGORY_NAME_MAX,
  type CategoryError,
  categoryId,
  type CategoryOp,
  ledgerCategoriesOf,
  type LedgerCategory,
  ledgerCategoryOp,
  penHex,
} from '../../../core/ledger/categories.ts'
import { parseBudget } from '../../../core/ledger/money.ts'
import { mergeWords } from '../../../core/joint-text/merge-words.ts'
import { ledgerConfigOf } from '../../../core/ledger/records.ts'
import { ledgerText } from '../../../core/ledger/texts.ts'
import { currentLanguage } from '../../../core/texts/translate.ts'
import { usePlanner } from '../../../store/planner-store.ts'
import { KitButton } from '../../../ui/controls/buttons.tsx'
import { isEnterKey } from '../../../ui/input/composition.ts'
import { blurTextField, focusWhole } from '../../../ui/input/focus.ts'
import { useWrittenRow } from '../../../ui/lists/written-row.ts'
import { deleteWithUndo } from '../../../ui/overlays/toast.ts'
import { isTouchForm } from '../../../ui/state/device.ts'
import { keptForm, useStandingForm } from '../../../ui/state/form.ts'
import { useHasBudgets, useLedgerMoney } from '../use-ledger.ts'
import { AmountField, RowFault, SettingField } from './parts.tsx'

/**
 * The change is built from an index that is looked up only when the row acts. A row drawn third
 * may stand second by then, and a finished change would carry the old place.
 */
type ApplyToRow = (change: (i: number) => CategoryOp) => ReturnType<Apply>
/** What is unread is told at its field. */
export type Problem = 'notSaved' | 'unread' | null
/**
 * Called with null as well, after a save that went through. A name refused by the operation itself
 * never comes this way: the row shows that.
 */
type Report = (problem: Problem) => void
/** Null when it was done. */
type Apply = (change: CategoryOp, list?: readonly LedgerCategory[]) => CategoryError | 'notSaved' | null

/**
 * The list is drawn from the render, but each change starts from the list as the planner holds it
 * at that moment. `apply` runs one operation on it and writes the result back, and `applyTo` first
 * finds the place of a row in it.
 */
export function CategoryList({ book, report }: { book: string; report: Report }) {
  const planner = usePlanner()
  const { categories } = useLedgerMoney()
  // The key carries the book, so that a name half typed for one planner is kept apart from that of
  // another.
  const [kept] = useState(() => keptForm(`category ${book}`))
  const [name, setName] = useState(() => kept.begin({ name: '' }, 'name').name)
  const { rows, follow } = useWrittenRow(categories, categoryId)
  // Read at each call and not taken from the render. Two changes between two renders would
  // otherwise start from the same list, and the second would write over the first.
  const listNow = () => ledgerCategoriesOf(ledgerConfigOf(planner.getState().data), currentLanguage())
  // Null means stored. An error of the operation comes back before anything is written or
  // reported, and it is up to the caller to show it. After that the outcome of the save is both
  // reported and returned.
  const apply: Apply = (change, list = listNow()) => {
    const { cl, error } = ledgerCategoryOp(list, change)
    if (error) return error
    // The whole list is written even when one category has changed, so it must have been built on
    // the newest one.
    const problem = planner.inserts.saveLedgerCfg(book, { cl }) ? null : 'notSaved'
    report(problem)
    return problem
  }
  // `category` and `place` are those of the drawn row. The id decides which category is meant, and
  // `place` serves only when that id is no longer in the list.
  const applyTo =
    (category: LedgerCategory, place: number): ApplyToRow =>
    (change) => {
      // Read once and handed on to `apply`, so that the index belongs to the very list that is
      // changed.
      const list = listNow()
      // With a row drawn at place 2 and one above it deleted meanwhile, this finds 1, and the
      // change goes there.
      const i = list.findIndex((each) => categoryId(each) === categoryId(category))
      // What is written in a category that somebody else has deleted meanwhile brings it back.
      return i < 0 ? apply(change(place), list.toSpliced(place, 0, category)) : apply(change(i), list)
    }
  const field = useRef<HTMLInputElement>(null)
  // Measured from the top of the window, and 0 while the field is not mounted.
  const topOfField = () => field.current?.getBoundingClientRect().top ?? 0
  /** Where somebody has just added a category. */
  const addedAt = useRef<number | null>(null)
  // Answers whether the category was stored. After a refusal the name stays in the field, since
  // only a success forgets the draft and empties it.
  const add = () => {
    // Has to be measured before the list grows: the layout effect below compares the new position
    // with this one.
    addedAt.current = topOfField()
    if (apply({ op: 'add', name })) return false
    kept.forget()
    setName('')
    return true
  }
  // The name not yet added counts as a form of its own, although it has no button to save or
  // cancel.
  useStandingForm({
    kept,
    entered: () => ({ name }),
    // Spaces alone are nothing entered.
    isTouched: () => name.trim() !== '',
    take: add,
    // Tries to add the name once more, and holds it only when the planner did not store it. An
    // error of the operation itself holds nothing.
    keep: () => void (apply({ op: 'add', name }) === 'notSaved' && kept.hold({ name })),
  })
  // Each new category pushes it down, and the next one is written and added there at once.
  useLayoutEffect(() => {
    // On the first render nothing has been measured, and there is no shift to make up for.
    if (addedAt.current === null) return
    // If the field stood at 300 and the new row has pushed it to 340, the list scrolls by 40 and
    // the field stands at 300 again. In a layout effect this happens before the browser paints, so
    // that no jump is seen.
    field.current!.closest('.ld-scroll')!.scrollTop += topOfField() - addedAt.current
    // The list may have reached the end of its scrolling before the shift was made up. `nearest`
    // moves nothing when the field is in view already.
    field.current!.scrollIntoView({ block: 'nearest' })
    // A later change of the count, such as a deletion, must not scroll by this old measure.
    addedAt.current = null
  }, [categories.length])
  const addText = ledgerText('cfgCatAdd')
  return (
    <div data-ledger-cats-manager="">
      <div className="ld-card">
        {rows.map((category, i) => (
          <div key={categoryId(category)} {...follow(category, i)}>
            <LedgerCategoryRow
              {...{ category, report }}
              apply={applyTo(category, i)}
              first={i === 0}
              last={i === rows.length - 1}
            />
          </div>
        ))}
        <div className="ld-category">
          <input
            ref={field}
            className="qm-ui kit-field"
            value={name}
            data-limit={CATEGORY_NAME_MAX}
            placeholder={addText}
            aria-label={addText}
            data-ledger-cat-new=""
            onChange={({ target }) => setName(target.value)}
            onKeyDown={(event) => {
              if (!isEnterKey(event)) return
              // The next one is written at once.
              event.preventDefault()
              add()
            }}
          />
          <KitButton
            icon="plus"
            title={addText}
            onClick={() => {
              add()
              // The button would hear the next name.
              if (!isTouchForm()) focusWhole(field.current)
            }}
          />
        </div>
      </div>
      <p className="ld-note">{ledgerText('catKeepNote')}</p>
    </div>
  )
}

interface RowProps {
  readonly category: LedgerCategory
  /**
   * With `last` it disables the arrow that would lead out of the list. A single category is both.
   */
  readonly first: boolean
  readonly last: boolean
  readonly apply: ApplyToRow
  readonly report: Report
}

/**
 * Colour, budget and place are shown as they come in through `category`. The row itself holds only
 * the open palette, a refused name and what the merging of names needs.
 */
function LedgerCategoryRow({ category, first, last, apply, report }: RowProps) {
  const { name, color, budget, saving } = category
  const { currency } = useLedgerMoney()
  const hasBudgets = useHasBudgets()
  const [colouring, setColouring] = useState(false)
  // `of` is the name stored when the refusal came. The text shows only while the row still bears
  // it, so a rename from elsewhere takes it away.
  const [refusal, setRefusal] = useState<{ readonly of: string; readonly text: string } | null>(null)
  /** As it was when the field of its name was entered, and the text that the field has handed over last. */
  const known = useRef({ before: category, given: name })
  // May run more than once while the field is being written in. `before` stays as it was on focus,
  // and `given` follows each rename that was stored.
  const rename = (typed: string) => {
    // Entered as "Food", renamed to "Food out" elsewhere and typed as "Foods", the name is merged
    // against "Food", the text last handed over. After one's own rename to "Foods", `given` is
    // "Foods" too, so the new stored name does not pass for somebody else's.
    const { before, given } = known.current
    // Somebody else may have renamed it meanwhile.
    const wanted = mergeWords(typed, name === before.name ? name : given, name, true)
    const error = apply((i) => ({ op: 'rename', i, name: wanted, before }))
    if (!error) known.current = { before, given: typed }
    const text = error === 'dup' ? ledgerText('catTaken', { name: wanted }) : ledgerText('subErr.name')
    // A failed save leaves no text here, because `apply` has reported it already. A success clears
    // an earlier refusal.
    setRefusal(error === 'dup' || error === 'name' ? { of: name, text } : null)
  }
  return (
    <div className="ld-category" data-ledger-cat-row={name} onInput={() => setRefusal(null)}>
      <button
        type="button"
        className="qm-ui ld-swatch"
        style={{ background: penHex(color) }}
        aria-label={`${ledgerText('catColor')} — ${name}`}
        aria-expanded={colouring}
        onClick={() => setColouring(!colouring)}
      />
      <SettingField
        stored={name}
        data-limit={CATEGORY_NAME_MAX}
        aria-label={ledgerText('catName')}
        onFocus={() => (known.current = { before: category, given: name })}
        onCommit={rename}
      />
      {hasBudgets && (
        <AmountField
          amount={budget}
          placeholder={ledgerText('cfgCatBudget')}
          aria-label={`${ledgerText('cfgCatBudget')} — ${name}`}
          data-ledger-cat-budget=""
          read={(text) => parseBudget(text, currency)}
          onAmount={(b) => apply((i) => ({ op: 'budget', i, b }))}
          onUnread={() => report('unread')}
        />
      )}
      <KitButton
        kind="plain"
        small
        icon="arrowUp"
        title={ledgerText('catUp')}
        disabled={first}
        onClick={() => apply((i) => ({ op: 'move', i, by: -1 }))}
      />
      <KitButton
        kind="plain"
        small
        icon="arrowDown"
        title={ledgerText('catDown')}
        disabled={last}
        onClick={() => apply((i) => ({ op: 'move', i, by: 1 }))}
      />
      <button
        type="button"
        className="qm-ui ld-delete"
        data-ledger-cat-delete=""
        onClick={() => {
          // On some tablets a press leaves the caret where it is.
          blurTextField()
          // The blur has to come first: it makes a name still being typed commit while the
          // category exists. Committed after the deletion, it would bring the category back
          // through `applyTo`.
          deleteWithUndo(() => apply((i) => ({ op: 'delete', i })))
        }}
      >
        {ledgerText('catDelete')}
      </button>
      {colouring && (
        <div className="ld-under" role="radiogroup" aria-label={ledgerText('catColor')}>
          {CATEGORY_COLOURS.map((each) => (
            <button
              key={each}
              type="button"
              className="qm-ui ld-swatch"
              role="radio"
              aria-checked={each === color}
              aria-label={ledgerText(`pen.${each}`)}
              style={{ background: penHex(each) }}
              onClick={() => {
                // The palette closes whatever comes of it, and a failed save is told through
                // `report`.
                apply((i) => ({ op: 'color', i, color: each }))
                setColouring(false)
              }}
            />
          ))}
        </div>
      )}
      {saving && <div className="ld-under">{ledgerText('catSaving')}</div>}
      {refusal?.of === name && <RowFault text={refusal.text} />}
    </div>
  )
}
