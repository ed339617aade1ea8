// The face of a month, by the look that its planner gives to months.

import type { ComponentType } from 'react'
import { type MonthlyLook, pageLooks } from '../../core/page-plan/looks.ts'
import { usePlannerStore } from '../../store/planner-store.ts'
import { onFirstNeed } from '../../ui/first-need.tsx'
import type { FaceProps } from '../faces.tsx'
import { MonthlyPage } from './monthly-page.tsx'

export interface MonthLookProps {
  /** "YYYY-MM". */
  readonly month: string
  /** 1 on the second page of a month that has two. */
  readonly slot: number
  readonly interactive: boolean
}

const looks: Readonly<Record<MonthlyLook, ComponentType<MonthLookProps>>> = {
  todo: (props) => <MonthlyPage {...props} look="todo" />,
  events: (props) => <MonthlyPage {...props} look="events" />,
  ledger: onFirstNeed(async () => (await import('../ledger/spreads/month-face.tsx')).LedgerMonthFace),
}

export function MonthlyPageFace({ day, slot, interactive }: FaceProps) {
  const Look = looks[usePlannerStore((planner) => pageLooks(planner.data.ext).m)]
  const book = usePlannerStore((planner) => planner.dataOf)
  const month = day.slice(0, 7)
  // What is open or half typed on a month ends with it.
  return <Look key={`${book} ${month}`} month={month} slot={slot} interactive={interactive} />
}
