// How often a regular payment comes, and on which day.
import { useState } from 'react'
import { weekdayShortNamesMondayFirst } from '../../../core/calendar/date-texts.ts'
import { longestMonth } from '../../../core/calendar/months.ts'
import { defaultSubDay, type SubDraft, yearlyDate } from '../../../core/ledger/payments.ts'
import { ledgerText } from '../../../core/ledger/texts.ts'
import { useEscape } from '../../../ui/overlays/floating.tsx'
import { LedgerChip, LedgerFormRow } from './parts.tsx'

/**
 * The keys are the values of `every` in a draft, so the chips below find their label by indexing
 * with the cycle itself.
 */
const CYCLE_NAMES = { w: 'subEveryW', m: 'subEveryM', y: 'subEveryY' } as const

interface Picker {
  /** The choices are 1 to this. */
  readonly count: number
  /**
   * For a year's picker this is the month or the day alone, taken out of the stored number, not
   * that number itself.
   */
  readonly value: number
  readonly text: string
  readonly columns: number
  readonly textOf: (value: number) => string
  /**
   * Turns a choice into what the draft stores as `on`, which for a yearly payment holds month and
   * day together.
   */
  readonly onOf: (value: number) => number
}

/**
 * Gives the pickers that the draft's cycle unfolds, keyed by the name their chip carries: none for
 * a week, whose days are chips in the row itself, one for a month, two for a year.
 */
function pickersOf({ every, on }: SubDraft): Readonly<Record<string, Picker>> {
  const days = (count: number, d: number, before: number): Picker => ({
    count,
    value: d,
    text: ledgerText('fixedM', { d }),
    columns: 7,
    textOf: String,
    // `before` carries the month of a yearly date: with 300 before it, day 15 becomes 315. A
    // monthly payment passes 0 and stores the plain day.
    onOf: (day) => before + day,
  })
  if (every !== 'y') return every === 'm' ? { on: days(31, on, 0) } : {}
  const [month, day] = yearlyDate(on)
  const textOf = (m: number) => ledgerText('subMonthN', { m })
  // A change of month keeps the day as far as the new month has it: from 331, picking month 4
  // gives 400 + min(31, 30) = 430.
  const onOf = (m: number) => m * 100 + Math.min(day, longestMonth(m))
  return {
    'on-month': { count: 12, value: month, text: textOf(month), columns: 6, textOf, onOf },
    'on-day': days(longestMonth(month), day, month * 100),
  }
}

export function PaymentSchedule({ draft, change }: { draft: SubDraft; change: (fields: Partial<SubDraft>) => void }) {
  const [open, setOpen] = useState('')
  const pickers = pickersOf(draft)
  // An empty `open`, or a key that the present cycle lacks, finds no picker, so nothing unfolds
  // after a change of cycle.
  const picker = pickers[open]
  // Escape is taken here just while a picker is unfolded; it folds that one and leaves the form
  // around it open.
  useEscape(() => setOpen(''), picker !== undefined)
  // For choices that end the matter: the draft changes and the picker folds. The weekday chips
  // call `change` directly, as no picker belongs to them.
  const choose = (fields: Partial<SubDraft>) => {
    change(fields)
    setOpen('')
  }
  return (
    <>
      <LedgerFormRow label={ledgerText('subEvery')}>
        {(['w', 'm', 'y'] as const).map((every) => (
          <LedgerChip
            key={every}
            name={`every-${every}`}
            chosen={draft.every === every}
            onPress={() => every !== draft.every && choose({ every, on: defaultSubDay(every, draft.from) })}
          >
            {ledgerText(CYCLE_NAMES[every])}
          </LedgerChip>
        ))}
      </LedgerFormRow>
      <LedgerFormRow label={ledgerText('subOn')}>
        {draft.every === 'w' &&
          weekdayShortNamesMondayFirst().map((name, at) => (
            <LedgerChip
              key={name}
              name={`weekday-${at + 1}`}
              chosen={draft.on === at + 1}
              onPress={() => change({ on: at + 1 })}
            >
              {name}
            </LedgerChip>
          ))}
        {Object.entries(pickers).map(([name, { text }]) => (
          <LedgerChip
            key={name}
            name={name}
            unfolded={open === name}
            onPress={() => setOpen(open === name ? '' : name)}
          >
            {text}
          </LedgerChip>
        ))}
      </LedgerFormRow>
      {picker && (
        <div
          className="ld-picker"
          role="radiogroup"
          aria-label={ledgerText('subOn')}
          style={{ gridTemplateColumns: `repeat(${picker.columns}, 1fr)` }}
        >
          {Array.from({ length: picker.count }, (_, at) => at + 1).map((value) => (
            <LedgerChip
              key={value}
              name={`pick-${value}`}
              chosen={value === picker.value}
              onPress={() => choose({ on: picker.onOf(value) })}
            >
              {picker.textOf(value)}
            </LedgerChip>
          ))}
        </div>
      )}
    </>
  )
}
