// A small household, to show the pages of the ledger.
import { produce, remembered } from '../../base/produce.ts'
import { addDaysToKey } from '../../calendar/day-key.ts'
import { patchInsertPage, saveLedgerConfig, setLedgerRecord } from '../../inserts/fields.ts'
import { ensurePlanPage, requestInsertPage } from '../../inserts/pages.ts'
import { ledgerCategoriesOf } from '../../ledger/categories.ts'
import { ledgerCurrencyOf } from '../../ledger/money.ts'
import { buildLedgerSub, newRecurringDraft, type SubDraft } from '../../ledger/payments.ts'
import { pagesAroundDay } from '../../page-plan/sequence.ts'
import { templatePlan } from '../../page-plan/templates.ts'
import type { PlannerDraft } from '../../records/types.ts'
import { currentLanguage } from '../../texts/translate.ts'
import { type SampleText, say } from '../sample-text.ts'
import {
  PREVIEW_TIME,
  previewBook,
  type PreviewClock,
  type PreviewPlanner,
  todayOf,
  unwrittenPlanner,
  weekOf,
} from './planners.ts'

/**
 * Builds a planner with three weeks of a household's ledger, the present week last. Amounts are
 * kept in won and turned into the units of the current language when they are written. The budgets
 * and the recurring payments go into the draft first, then each day up to today gets its page and
 * its rows. These constants are positions in the list that ledgerCategoriesOf returns, so they
 * have to follow its order.
 */
const [FOOD, TRANSPORT, LIVING, SUBSCRIPTIONS, SHOPPING] = [0, 1, 2, 3, 4]

/** An expense has a category; "i" is an income and "s" a saving. */
type Row = readonly [item: SampleText, won: number, category: number | 'i' | 's']

const DAYS: readonly (readonly Row[])[] = [
  [
    [['점심 비빔밥', 'Lunch'], 9000, FOOD],
    [['버스', 'Bus'], 1500, TRANSPORT],
    [['카페 라테', 'Latte'], 4500, FOOD],
    [['용돈', 'Allowance'], 50_000, 'i'],
  ],
  [
    [['장보기', 'Groceries'], 32_000, FOOD],
    [['공책과 펜', 'Notebook and pen'], 6800, SHOPPING],
  ],
  [
    [['비상금', 'Rainy-day fund'], 50_000, 's'],
    [['택시', 'Taxi'], 11_200, TRANSPORT],
  ],
]

/** An English ledger counts in dollars. */
const units = (won: number) => (currentLanguage() === 'en' ? won / 1000 : won)
const hundredths = (won: number) => Math.round(units(won) * 100)
/**
 * In English 4500 becomes "4.50" and 9000 becomes "9"; in Korean 50,000 stays "50,000". Budgets go
 * through hundredths instead, where rounding removes the fractions a division can leave.
 */
const typed = (won: number) => units(won).toLocaleString('en-US', { minimumFractionDigits: units(won) % 1 ? 2 : 0 })

export const ledgerPreviewPlanner = remembered((clock: PreviewClock): PreviewPlanner => {
  const start = addDaysToKey(weekOf(clock), -14)
  const book = previewBook('ledger', start, clock)
  const categories = ledgerCategoriesOf({ cl: null, cats: [] }, currentLanguage()).map(({ name }) => name)
  const currency = ledgerCurrencyOf({ cur: null }, currentLanguage())
  const payments: Readonly<Record<string, Partial<SubDraft>>> = {
    'S-DEMO-RENT': { name: say(['월세', 'Rent']), amt: typed(450_000), on: 1, cat: categories[LIVING]!, mode: 'split' },
    'S-DEMO-PAY': { name: say(['월급', 'Salary']), amt: typed(2_500_000), on: 10, kind: 'i' },
    'S-DEMO-SUB': { name: say(['영상 구독', 'Video']), amt: typed(13_500), on: 5, cat: categories[SUBSCRIPTIONS]! },
  }
  // The position in the day's rows numbers the fields, so the fourth row of the first day fills
  // li3, la3 and lk3. A row gets lc or lk, never both. The test is for a number and not for truth,
  // because FOOD is 0.
  const fieldsOf = ([item, won, category]: Row, at: number) => [
    [`li${at}`, say(item)],
    [`la${at}`, typed(won)],
    typeof category === 'number' ? [`lc${at}`, categories[category]] : [`lk${at}`, category],
  ]
  // The weeks and the month that are shown are the present ones, so the same days come again in each week.
  const written = [0, 7, 14].flatMap((week) => DAYS.map((rows, at) => ({ day: addDaysToKey(start, week + at), rows })))

  const data = produce(unwrittenPlanner(templatePlan('ledger')), (working) => {
    const draft = working as PlannerDraft
    const budgets = { open: hundredths(800_000), wb: hundredths(250_000), mb: hundredths(1_200_000) }
    saveLedgerConfig(draft, { ...budgets, from: start }, PREVIEW_TIME)
    for (const [id, payment] of Object.entries(payments)) {
      const built = buildLedgerSub({ ...newRecurringDraft(start), ...payment }, null, currency, PREVIEW_TIME)
      if (!built.error) setLedgerRecord(draft, id, built.item)
    }
    // Day keys sort as text in date order. On the first day of a week seven of the nine days are
    // written, from the third day on all nine.
    for (const { day, rows } of written.filter((one) => one.day <= todayOf(clock))) {
      const { main } = pagesAroundDay(draft, book, day, 1)
      const page = main && ensurePlanPage(draft, requestInsertPage(draft, main), clock.now, main.id ?? `ledger-${day}`)
      // A day without a main page, or whose page could not be made, is passed over.
      if (page?.ok) patchInsertPage(draft, page.id, Object.fromEntries(rows.flatMap(fieldsOf)))
    }
  })
  return { book, data }
})
