// One household on all pages that show its money: what stands on several of them is the same there, or says what it counts.
import { expect, onTestFinished, test, vi } from 'vitest'
import type { DayKey, ExtBag, ExtRecord } from '../../core/records/types.ts'
import { openPlanned, showPage, withPlannerPage } from '../inserts/testing.tsx'
import { sampleDay } from '../sample-planner.ts'

withPlannerPage()

/**
 * The records below are dated from the month of `sampleDay`, which is the 11th, as the expected
 * texts show.
 */
const month = sampleDay.slice(0, 7)
const dayOf = (date: string): DayKey => `${month}-${date}`
const today = sampleDay.slice(8)

/**
 * The fields come last, so they can replace the defaults: the sheets of a week and of a month are
 * made here by passing another `k`.
 */
const sheet = (date: string, t: string, fields: ExtRecord): ExtRecord => ({
  k: 'ledger',
  at: `d:${dayOf(date)}`,
  pos: 'after',
  t,
  ...fields,
})
/**
 * Payments are stored in hundredths, so 50,000 stands for the 500 won that the calendar shows on
 * the 14th; amounts on sheets are text in whole won.
 */
const monthly = (name: string, amt: number, more: ExtRecord = {}): ExtRecord => {
  return { k: 'sub', name, amt, every: 'm', on: 14, from: dayOf('01'), mode: 'once', ...more }
}

/**
 * Up to the 11th 7,000 + 1,000 = 8,000 is spent, 30,000 earned and 5,000 saved, which leaves
 * 17,000. The whole week adds the 13th and the payments of the 14th: 10,500 spent, 30,600 earned,
 * 5,000 + 4,000 + 3,000 = 12,000 saved, 8,100 left. The daily average is 10,500 / 7 = 1,500.
 */
const household: ExtBag = {
  [`ins-${month}`]: {
    monday: sheet('09', '1', { la0: '7000', la1: '30000', lk1: 'i' }),
    today: sheet(today, '1', { la0: '1000', la1: '5000', lc1: '저축' }),
    ahead: sheet('13', '1', { la0: '2000', la1: '4000', lc1: '저축', la2: '600', lk2: 'i' }),
    week: sheet(today, '2', { k: 'ledgerw' }),
    month: sheet(today, '3', { k: 'ledgerm' }),
  },
  lgr: { phone: monthly('휴대폰', 50_000), fund: monthly('적금', 300_000, { cat: '저축' }) },
}

type Page = Parameters<typeof showPage>[0]

/** What is looked at on a page, and what stands there. */
const pages: readonly (readonly [name: string, page: Page, figures: Readonly<Record<string, readonly string[]>>])[] = [
  [
    'the sheet of a day ahead',
    { slot: 1, day: dayOf('13') },
    { '[data-ledger-band]': ['−2,000원', '4,000원', '+600원'] },
  ],
  [
    'the calendar of the month',
    { kind: 'monthly' },
    {
      [`[data-ledger-cal-day="${sampleDay}"]`]: ['11−1,000'],
      [`[data-ledger-cal-day="${dayOf('13')}"]`]: ['13+600−2,000'],
      [`[data-ledger-cal-day="${dayOf('14')}"]`]: ['14−500'],
      '[data-ledger-month-stat]': ['BUDGET', 'INCOME+30,000', 'SPENT−8,000', 'LEFT17,000', 'NO-SPEND0일'],
      '[data-ledger-month-saved]': ['저축 5,000원'],
      '[data-ledger-week-row]': ['지출−8,000', '수입+30,000'],
    },
  ],
  ['the summary of the month', { kind: 'monthly', slot: 1 }, { '[data-ledger-saved]': ['SAVING5,000'] }],
  [
    'the week',
    { kind: 'weekly' },
    {
      '[data-ledger-week-e]': ['−10,500원'],
      '[data-ledger-week-average]': ['11일까지 8,000원 · 7일로 나눈 하루 평균 1,500원'],
    },
  ],
  ['the sheet of a week', { slot: 2 }, { '[data-ledger-band]': ['30,600원', '10,500원', '8,100원', '저축 12,000원'] }],
  [
    'the sheet of a month',
    { slot: 3 },
    { '[data-ledger-band]': ['30,600원', '10,500원', '8,100원', '저축 12,000원'], '[data-ledger-end]': ['8,100원'] },
  ],
]

test.each(pages)('%s', async (_, page, figures) => {
  // Just `Date` is faked, so the timers that waiting relies on keep running. Noon of the sample
  // day makes the 11th today, which decides what counts as still ahead.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(`${sampleDay}T12:00`) })
  onTestFinished(() => void vi.useRealTimers())
  openPlanned({ w: 'ledger', m: 'ledger' }, household)
  // The first selector of the figures is the one that is waited for; the others are read right
  // afterwards.
  await showPage(page, Object.keys(figures)[0]!)
  // Takes the text of every match in page order, so an element too many or too few fails the test
  // as a wrong number does.
  const shown = Object.keys(figures).map((selector) => [
    selector,
    Array.from(document.querySelectorAll(selector), ({ textContent }) => textContent),
  ])
  expect(Object.fromEntries(shown)).toEqual(figures)
})
