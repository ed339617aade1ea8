// The list of categories, each with its colour, name, monthly budget and place. Every change is stored at once.
import { useLayoutEffect, useRef, useState } from 'react'
import {
  CATEGORY_COLOURS,
  CATEGORY_NAME_MAX,
  type CategoryError,
  type CategoryOp,
  ledgerCategoriesOf,
  type LedgerCategory,
  ledgerCategoryOp,
  penHex,
} from '../../../core/ledger/categories.ts'
import { parseBudget } from '../../../core/ledger/money.ts'
import { ledgerConfigOf } from '../../../core/ledger/records.ts'
import { ledgerText } from '../../../core/ledger/texts.ts'
import { currentLanguage } from '../../../core/texts/translate.ts'
import { usePlanner } from '../../../store/planner-store.ts'
import { KitButton } from '../../../ui/controls/buttons.tsx'
import { isEnterKey } from '../../../ui/input/composition.ts'
import { isTouchForm } from '../../../ui/state/device.ts'
import { useHandOver } from '../../../ui/state/hand-over.ts'
import { useLedgerMoney } from '../use-ledger.ts'
import { AmountField, SettingField } from './parts.tsx'

type Report = (problem: 'ledgerBad' | 'notSaved' | null) => void
/** Null when it was done. */
type Apply = (change: CategoryOp) => CategoryError | 'notSaved' | null

export function CategoryList({ book, report }: { book: string; report: Report }) {
  const planner = usePlanner()
  const { categories } = useLedgerMoney()
  const [name, setName] = useState('')
  const apply: Apply = (change) => {
    const listed = ledgerCategoriesOf(ledgerConfigOf(planner.getState().data), currentLanguage())
    const { cl, error } = ledgerCategoryOp(listed, change)
    if (error) return error
    const problem = planner.inserts.saveLedgerCfg(book, { cl }) ? null : 'notSaved'
    report(problem)
    return problem
  }
  const field = useRef<HTMLInputElement>(null)
  const topOfField = () => field.current?.getBoundingClientRect().top ?? 0
  /** Where somebody has just added a category. */
  const addedAt = useRef<number | null>(null)
  const add = () => {
    addedAt.current = topOfField()
    if (!apply({ op: 'add', name })) setName('')
  }
  useHandOver(add, () => void apply({ op: 'add', name }))
  // Each new category pushes it down, and the next one is written and added there at once.
  useLayoutEffect(() => {
    if (addedAt.current === null) return
    field.current!.closest('.ld-scroll')!.scrollTop += topOfField() - addedAt.current
    field.current!.scrollIntoView({ block: 'nearest' })
    addedAt.current = null
  }, [categories.length])
  const addText = ledgerText('cfgCatAdd')
  return (
    <div data-ledger-cats-manager="">
      <div className="ld-card">
        {categories.map((category, i) => (
          // By place: a row that is renamed must keep the focus that has just moved to its budget.
          <LedgerCategoryRow key={i} {...{ category, i, apply, report }} last={i === categories.length - 1} />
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
              if (!isTouchForm()) field.current?.focus()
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
  readonly i: number
  readonly last: boolean
  readonly apply: Apply
  readonly report: Report
}

function LedgerCategoryRow({ category: { name, color, budget, saving }, i, last, apply, report }: RowProps) {
  const { currency } = useLedgerMoney()
  const [colouring, setColouring] = useState(false)
  const [refusal, setRefusal] = useState<{ readonly of: string; readonly text: string } | null>(null)
  const rename = (typed: string) => {
    const error = apply({ op: 'rename', i, name: typed })
    const text = error === 'dup' ? ledgerText('catTaken', { name: typed }) : ledgerText('subErr.name')
    setRefusal(error === 'dup' || error === 'name' ? { of: name, text } : null)
  }
  return (
    <div className="ld-category" data-ledger-cat-row={name}>
      <button
        type="button"
        className="qm-ui ld-swatch"
        style={{ background: penHex(color) }}
        aria-label={`${ledgerText('catColor')} — ${name}`}
        aria-expanded={colouring}
        onClick={() => setColouring(!colouring)}
      />
      <SettingField stored={name} data-limit={CATEGORY_NAME_MAX} aria-label={ledgerText('catName')} onCommit={rename} />
      <AmountField
        amount={budget}
        placeholder={ledgerText('cfgCatBudget')}
        aria-label={`${ledgerText('cfgCatBudget')} — ${name}`}
        data-ledger-cat-budget=""
        read={(text) => parseBudget(text, currency)}
        onAmount={(b) => apply({ op: 'budget', i, b })}
        onUnread={() => report('ledgerBad')}
      />
      <KitButton
        kind="plain"
        small
        icon="arrowUp"
        title={ledgerText('catUp')}
        disabled={i === 0}
        onClick={() => apply({ op: 'move', i, by: -1 })}
      />
      <KitButton
        kind="plain"
        small
        icon="arrowDown"
        title={ledgerText('catDown')}
        disabled={last}
        onClick={() => apply({ op: 'move', i, by: 1 })}
      />
      <button
        type="button"
        className="qm-ui ld-delete"
        data-ledger-cat-delete=""
        onClick={() => apply({ op: 'delete', i })}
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
                apply({ op: 'color', i, color: each })
                setColouring(false)
              }}
            />
          ))}
        </div>
      )}
      {saving && <div className="ld-under hint">{ledgerText('catSaving')}</div>}
      {refusal?.of === name && (
        <div className="ld-under" role="alert">
          {refusal.text}
        </div>
      )}
    </div>
  )
}
