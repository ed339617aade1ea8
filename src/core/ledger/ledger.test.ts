/*
 * Checks the ledger in two ways: with small literal inputs whose results are spelled out, and with
 * random ledgers that are counted again day by day. `sub` and `sheet` build raw stored records,
 * `ledgerOf` and `counted` turn them into the ledger that the summaries, budgets and balances
 * read. Money is held in hundredths throughout, so 1000 is ten won or ten dollars. Near the end
 * `isDue`, `isActive` and `plainAmountOn` work out payments without the code under test, and the
 * seeded tests hold balances, months and weeks against them. The tests build their own data and
 * share no state that changes, so their order does not matter.
 */
import { expect, test } from 'vitest'
import { produce } from '../base/produce.ts'
import { mulberry32 } from '../base/random.ts'
import { addDaysToKey, civilOfKey, dayIndexOf, daysInMonth, isoWeekdayOfKey } from '../calendar/day-key.ts'
import { addMonthsToKey } from '../calendar/months.ts'
import { redateDay } from '../edits/redate.ts'
import { isDayHidden, setDayShownIn, setSkippedIn } from '../page-plan/hidden-days.ts'
import { setHiddenWeekdays } from '../page-plan/rules.ts'
import { emptyPlannerData } from '../records/planner.ts'
import type { DayKey, ExtBag, ExtRecord, PlannerData, PlannerDraft } from '../records/types.ts'
import {
  balanceOn,
  budgetUsage,
  budgetOfDays,
  daysOfMonth,
  ledgerMonthLeft,
  monthBudgetOf,
  sevenDaysFrom,
} from './budgets.ts'
import { type CategoryOp, ledgerCategoriesOf, ledgerCategoryOp } from './categories.ts'
import { regularAreaLayout, stampSheetLayout } from './layout.ts'
import { countedLedger, moveRegularOrder } from './ledger.ts'
import {
  type Currency,
  formatCents,
  formatMoney,
  parseAmount,
  parseBudget,
  signAmount,
  typedAmount,
  whyUnread,
} from './money.ts'
import { currencyOf, settingsOfFirstAmount } from './own-language.ts'
import {
  buildLedgerSub,
  type LedgerSub,
  newRecurringDraft,
  nextPaymentDay,
  parseLedgerSub,
  subAmountBetween,
  type SubDraft,
} from './payments.ts'
import { pastedRows } from './pasted-rows.ts'
import { ledgerWeekKeyIn, parseLedgerConfig, withNoteLine } from './records.ts'
import {
  amountAmongWords,
  ledgerRowsOf,
  moveRowPatch,
  nextFieldByEnter,
  nextFieldByThumb,
  nextFreeField,
  nextOpenRow,
  overflowRowsPatch,
  placeOfWords,
  quickRowPatch,
  uncountedWords,
  withoutUnread,
} from './rows.ts'
import {
  budgetOfPeriod,
  categorySums,
  fixedExpensesOfMonth,
  ledgerDaySummary,
  ledgerMonthSummary,
  ledgerPeriodSummary,
  ledgerWeekSummary,
  monthBudgetToDate,
  regularItemsOfMonth,
  sumDays,
  topCategories,
} from './sums.ts'

/**
 * Without changes this is 1000 hundredths due on the first of each month from 2024 on. `more` is
 * spread last, so a test may replace a key by a damaged value or add one such as `to`, `off` or
 * `mode`. What `on` means follows `every`: a weekday from 1 to 7, a day of the month, or month
 * times 100 plus day.
 */
const sub = (more: ExtRecord = {}): ExtRecord => ({
  k: 'sub',
  name: 'a',
  amt: 1000,
  every: 'm',
  on: 1,
  from: '2024-01-01',
  ...more,
})
/**
 * The day stands in `at` behind `d:`, and that is what the tests count by. `fields` comes last and
 * could replace `k` and `at` too.
 */
const sheet = (day: DayKey, fields: ExtRecord): ExtRecord => ({ k: 'ledger', at: `d:${day}`, ...fields })
/**
 * The position in the list serves as id, so two sheets of one day both stay. All of them lie in
 * the namespace of March 2026, even those that a test dates in November or December; they count by
 * their day all the same.
 */
const ledgerOf = (lgr: Record<string, ExtRecord>, sheets: readonly ExtRecord[] = []) =>
  counted({ lgr, 'ins-2026-03': Object.fromEntries(sheets.entries()) })
/**
 * The second argument is the span of the book. It is null here; the test about hidden days passes
 * a real one.
 */
const counted = (ext: ExtBag) => countedLedger({ ...emptyPlannerData(), ext }, null)

test('the first amount keeps the currency and the categories of its language, and an older ledger those of its rows', () => {
  // Hides the `sheet` declared above: this one returns a whole bag with one sheet, not a single
  // record.
  const sheet = (row: object) => ({
    'ins-2026-03': { A: { k: 'ledger', at: 'd:2026-03-02', pos: 'after', t: '', ...row } },
  })
  // Gives the currency and the name of the first category, or passes on the null that says that
  // there is nothing to keep.
  const kept = (ext: ExtBag) => {
    const settings = settingsOfFirstAmount({ ext }, 'en')
    return settings && [settings.cur, (settings.cl as { n: string }[])[0]!.n]
  }
  // The language is English in all four cases. An empty planner therefore gets dollars, while the
  // Korean category in the second one outweighs the language. A bare 4500 settles nothing, and a
  // currency that is stored already is not settled again, even beside an empty list of categories.
  expect(kept({})).toEqual(['USD', 'Food'])
  expect(kept(sheet({ la0: '4500', lc0: '교통' }))).toEqual(['KRW', '식비'])
  expect(kept(sheet({ la0: '4500' }))).toBeNull()
  expect(kept({ lgr: { cfg: { cur: 'KRW', cl: [] } } })).toBeNull()
})

test('amounts from before a ledger kept its currency show it, whoever goes on there', () => {
  // Pairs what the ledger shows with what would be stored. `?? {}` turns a null result into an
  // undefined `cur`, so both undecided cases can be compared as `[null, undefined]`.
  const settled = (ext: ExtBag, language: 'ko' | 'en' = 'ko') => {
    const { cur } = settingsOfFirstAmount({ ext }, language) ?? {}
    return [currencyOf({ ext }), cur]
  }
  // Puts the amounts below each other on one sheet, as `la0`, `la1` and so on.
  const rows = (...amounts: string[]) => ({
    'ins-2026-03': {
      A: sheet('2026-03-02', Object.fromEntries(amounts.map((amount, row) => [`la${row}`, amount]))),
    },
  })
  // The language is the opposite of what the amounts say in all three: 85.50 has cents and $12 a
  // sign, so they are dollars for a Korean reader, and 3만 is won for an English one.
  expect([settled(rows('85.50', '12')), settled(rows('$12')), settled(rows('3만', '500'), 'en')]).toEqual([
    ['USD', 'USD'],
    ['USD', 'USD'],
    ['KRW', 'KRW'],
  ])
  // Stored numbers tell it by their last two digits: 8550 is 85.50 and 999 is 9.99, and neither is
  // a whole number of won. The 50,000 further down is an even 500, which leaves the question open.
  expect([settled({ lgr: { cfg: { open: 8550 } } }), settled({ lgr: { a: sub({ amt: 999 }) } })]).toEqual([
    ['USD', 'USD'],
    ['USD', 'USD'],
  ])
  // Somebody may have meant either.
  expect([settled(rows('12', '500')), settled({ lgr: { cfg: { open: 50_000 } } })]).toEqual([
    [null, undefined],
    [null, undefined],
  ])
})

test('amounts are read as people write them', () => {
  // Values are hundredths, and null is a text that is not read as an amount. So 1만2천5백 is 10,000 +
  // 2,000 + 500 = 12,500 and stands as 1,250,000. The largest amount that is taken is
  // 10,000,000,000,000; one hundredth more gives null, as the pair with 1e15 shows.
  const amounts: Record<string, number | null> = {
    '1,234.5': 123_450,
    '１２，０００원': 1_200_000,
    '$ 19.99': 1999,
    '1만2천5백': 1_250_000,
    '3억 5천만': 35e9,
    '1.5만': 1_500_000,
    '1.5천만원': 15e8,
    '12만3456': 12_345_600,
    '1억2천3백만 4천': 12_300_400_000,
    '1,500만 원': 15e8,
    만: 1_000_000,
    천5: 100_500,
    오천원: 500_000,
    '만오천이백 원': 1_520_000,
    삼만오: null,
    오이: null,
    '0만': 0,
    '1억 0000만': 1e10,
    '−5,000': -500_000,
    '-0': 0,
    '.5': 50,
    '10000000000000': 1e15,
    '10000000000000.01': null,
    '1,234,567원': 123_456_700,
    '1만 2,000': 1_200_000,
    '12 000 원': 1_200_000,
    '12000 5000 700': null,
    '12 000 50': null,
    '500  700': null,
    '500원 700원': null,
    '$5 $7': null,
    '2만8천29000': null,
    '3만35000': null,
    '3만5만': null,
    '5백2천': null,
    '1만12천': null,
    '1.5만3천': null,
    '3억 5천만 6천만': null,
    '3만원 5천원': 3_500_000,
    '500원 만원': null,
    '3만5': null,
    '1만2천5원': null,
    '4,50': null,
    '1,23,456': null,
    '1,2345': null,
    '4,500,': null,
    ',500': null,
    '1.234': null,
    '1..2': null,
    '5-': null,
    '+-5': null,
    '12a': null,
    '1\n2': null,
    '.': null,
    원: null,
  }
  // With null for the currency no sign is foreign, so won and dollar texts can share one table.
  // Comparing whole objects makes a failure name the text that was misread.
  expect(Object.fromEntries(Object.keys(amounts).map((text) => [text, parseAmount(text, null)]))).toEqual(amounts)
})

test('a sign before an amount that is typed says which way the money went, and a minus is not kept', () => {
  // The kind is null where no leading sign was found; a minus or a plus behind the amount,
  // brackets and △ are left as they are. A minus is taken out of the text because the kind already
  // says it, whereas a plus stays.
  const typed: Record<string, readonly [kind: 'e' | 'i' | null, amount: string]> = {
    '75000': [null, '75000'],
    '-75000': ['e', '75000'],
    '−75,000원': ['e', '75,000원'],
    '－７５０': ['e', '７５０'],
    '–750': ['e', '750'],
    ' - 750': ['e', ' 750'],
    '--750': ['e', '750'],
    '₩-750': ['e', '₩750'],
    '-$7.50': ['e', '$7.50'],
    '-': ['e', ''],
    '+750': ['i', '+750'],
    '$ ＋750': ['i', '$ ＋750'],
    '750-': [null, '750-'],
    '(750)': [null, '(750)'],
    '△750': [null, '△750'],
  }
  // `Object.values` lists properties in the order in which they were created, so the result of
  // `typedAmount` has to be built with its kind before its amount.
  const read = Object.keys(typed).map((text) => [text, Object.values(typedAmount(text))])
  expect(Object.fromEntries(read)).toEqual(typed)
  // An empty field is 0, which a category's budget stores as none, and differs from null for a
  // text that cannot be taken. The 5 becomes 500 hundredths.
  expect(['-1', '', ' ', 'x', '5'].map((text) => parseBudget(text, 'KRW'))).toEqual([null, 0, 0, null, 500])
})

test('in pasted lines the sign tells what was spent from what came in, and a refund from a purchase', () => {
  // Reads the first three rows as kind and amount. A row without a stored kind is an expense, so
  // `e` is filled in for it.
  const rows = (text: string) => {
    const { fields } = pastedRows(undefined, 'li', 0, text, [])!
    return [0, 1, 2].map((row) => `${fields[`lk${row}`] ?? 'e'} ${fields[`la${row}`]}`)
  }
  // The same minus means different things. Beside an unsigned salary it marks spending, and the
  // unsigned line is income. Among purchases it is a refund and stays in the amount as `-50,000`.
  // Where both signs occur, the unsigned 15 is spending. In `account` the last column is a
  // balance: it rises from 9,000 to 9,500 with Rent 2, so that 500 came in, and 9,500 − 45.67 =
  // 9,454.33 makes Heating an expense.
  expect({
    signed: rows('점심\t-9,000\n급여\t3,000,000\n버스\t△1,500'),
    asShown: rows('점심\t−9,000원\n급여\t+3,000,000원\n버스\t−1,500원'),
    bothSigns: rows('Lesson\t+45\nHall\t-120\nBook club\t15'),
    purchases: rows('신발\t50,000\n모자\t9,000\n신발 취소\t(50,000)'),
    receipt: rows('Shoes\t50\nHat\t9\nShoes\t-50'),
    account: rows('10/26\tRent 1\t500\t9,000\n10/27\tRent 2\t500\t9,500\n10/28\tHeating\t(45.67)\t9,454.33'),
  }).toEqual({
    signed: ['e 9,000', 'i 3,000,000', 'e 1,500'],
    asShown: ['e 9,000원', 'i +3,000,000원', 'e 1,500원'],
    bothSigns: ['i +45', 'e 120', 'e 15'],
    purchases: ['e 50,000', 'e 9,000', 'e -50,000'],
    receipt: ['e 50', 'e 9', 'e -50'],
    account: ['i 500', 'i 500', 'e 45.67'],
  })
})

test('the own currency counts however it is written, and another one is known as such', () => {
  // Keys of the messages for a text that cannot be read, that may mean two amounts, and that names
  // another currency.
  const [bad, like, foreign] = ['ledgerBad', 'ledgerMarks', 'ledgerForeign']
  // Each text is read once for a ledger in dollars and once for one in won. `310,75` shows why
  // both are needed: it is $310.75 in the first and unclear in the second. The 12.50 that comes
  // out as 13원 is still 1250 hundredths and is rounded only when written.
  const amounts: Record<string, readonly [dollars: string, won: string]> = {
    '$1,200.00': ['$1,200.00', foreign],
    '12.50 USD': ['$12.50', foreign],
    'US$12.50': ['$12.50', foreign],
    '12,50 $': ['$12.50', foreign],
    '1만 달러': ['$10,000.00', foreign],
    '₩12,000': [foreign, '12,000원'],
    'KRW 12,000': [foreign, '12,000원'],
    '12,000 won': [foreign, '12,000원'],
    '1\u202F064.50': ['$1,064.50', '1,065원'],
    '1.064,50': ['$1,064.50', '1,065원'],
    '1’200': ['$1,200.00', '1,200원'],
    '\u202A12.50\u202C': ['$12.50', '13원'],
    '£32.10': [foreign, foreign],
    '1 064,50 €': [foreign, foreign],
    'EUR 12,5': [foreign, foreign],
    A$12: [foreign, foreign],
    '310,75': ['$310.75', like],
    '1310,75': ['$1,310.75', like],
    '1,234': ['$1,234.00', '1,234원'],
    '12,5': [like, like],
    '1.234': [like, like],
    '500원 700원': [like, like],
    '24\t500': [bad, bad],
    '500\t': ['$500.00', '500원'],
    '50 cents': [bad, bad],
    '3 x 12.50': [bad, bad],
  }
  // Gives the written amount, or the reason why there is none. The reason may end in the currency;
  // that ending is cut off so that both columns can be compared with the same three keys.
  const read = (text: string, currency: Currency) => {
    const amount = parseAmount(text, currency)
    if (amount !== null) return formatMoney(amount, currency)
    return whyUnread(text, currency).replace(`.${currency}`, '')
  }
  expect(
    Object.fromEntries(Object.keys(amounts).map((text) => [text, [read(text, 'USD'), read(text, 'KRW')]])),
  ).toEqual(amounts)
})

test('an amount in another currency is none, once the ledger has its own', () => {
  const signs = ['₩12,000', '12,000원', '￦5', '$4.99', '4.99', '1만']
  // Reads the same six texts under each setting. Those without a sign, 4.99 and 1만, come to the
  // same in all three.
  const read = (currency: Currency | null) => signs.map((text) => parseAmount(text, currency))
  expect({ dollars: read('USD'), won: read('KRW'), open: read(null) }).toEqual({
    dollars: [null, null, null, 499, 499, 1e6],
    won: [1_200_000, 1_200_000, 500, null, 499, 1e6],
    open: [1_200_000, 1_200_000, 500, 499, 499, 1e6],
  })
  // The won amount adds nothing to a day kept in dollars but sets `bad`, so the total of 300 is
  // only the $3.
  const day = ledgerDaySummary(
    ledgerOf({ cfg: { cur: 'USD' } }, [sheet('2026-03-02', { la0: '₩12,000', la1: '$3' })]),
    '2026-03-02',
  )
  expect([day.e, day.bad]).toEqual([300, true])
})

test('a saving category that is renamed still holds savings', () => {
  const named = (name: string) => ({ op: 'rename', i: 0, name }) as const
  // `Savings` is recognised by its name alone, and its successor is not. The rename therefore has
  // to write `s` into the list, and the old name as `f`, the id by which the category stays known.
  const { cl } = ledgerCategoryOp([{ name: 'Savings', color: 'green', budget: null }], named('Nest egg'))
  // Three rows and a payment of ten due on that day. Savings are 5 + 7 + 10 = 22, thus 2200, and
  // the 9 for food stay an expense. The parameter hides the outer `cl`, so the same money can be
  // counted with either list.
  const spent = (cl: unknown) => {
    const rows = { la0: '5', lc0: 'Nest egg', la1: '7', lc1: 'Savings', la2: '9', lc2: 'Food' }
    const ledger = ledgerOf({ cfg: { cl }, a: sub({ cat: 'Nest egg' }) }, [sheet('2026-03-01', rows)])
    return ledgerDaySummary(ledger, '2026-03-01')
  }
  expect(spent(cl)).toMatchObject({ s: 2200, e: 900 })
  // Goes through the stored form and back, as a list does between two edits. After the second
  // rename no category is called `Nest egg`, so rows with that name are savings only through `w`.
  // The first name need not be listed there, because it says so itself; it is still in `f`.
  const again = ledgerCategoryOp(parseLedgerConfig({ cl }).cl!, named('House'))
  expect([cl, again.cl]).toEqual([
    [{ n: 'Nest egg', c: 'green', s: true, f: 'Savings' }],
    [{ n: 'House', c: 'green', s: true, w: ['Nest egg'], f: 'Savings' }],
  ])
  expect(spent(again.cl)).toMatchObject({ s: 2200, e: 900 })
})

test('rows of a spreadsheet fill the free rows from the one on which they are pasted, or from higher up where too few are left', () => {
  // Row 1 is taken by `tea`, so the lines from row 0 on land in rows 0 and 2. One category is
  // known, and that is how the word in the second column of the first paste finds its field.
  const paste = (text: string, row = 0, column: 'li' | 'la' = 'li') =>
    pastedRows({ li1: 'tea' }, column, row, text, parseLedgerConfig({ cl: [{ n: '식비', c: 'red' }] }).cl!)
  // Three amounts pasted on row 10 need rows 9 to 11, since 11 is the last one that is filled, so
  // they begin one row higher. A single cell gives null. A number that is not the amount joins the
  // item: `tea 2` costs 5, while in the two pastes before it the number with cents is the amount
  // wherever it stands.
  expect([
    paste('점심\t식비\t9,000원\r\n버스\t\t1500\n'),
    paste('Rent\t500000'),
    paste('12/3\t커피\t식비\t2\t$4.99\n12/4\t버스\t€3\n날짜\t항목\t분류\t금액', 3),
    paste('4500\n700\n1', 10, 'la'),
    paste('one item'),
    paste('Tubes\t3\t18,40\nWipes\t2\t1.018,40 €\nLadder\t1\tCHF 77.00'),
    ...['12.50\t3\tpens', 'pens\t12.50\t3', 'tea\t2\t5'].map((text) => paste(text)),
  ]).toEqual([
    { fields: { li0: '점심', lc0: '식비', la0: '9,000원', li2: '버스', la2: '1500' }, left: [] },
    { fields: { li0: 'Rent', la0: '500000' }, left: [] },
    {
      fields: {
        li3: '12/3 커피 2',
        lc3: '식비',
        la3: '$4.99',
        li4: '12/4 버스',
        la4: '€3',
        li5: '날짜 항목 분류 금액',
      },
      left: [],
    },
    { fields: { la9: '4500', la10: '700', la11: '1' }, left: [] },
    null,
    {
      fields: { li0: 'Tubes 3', la0: '18,40', li2: 'Wipes 2', la2: '1.018,40 €', li3: 'Ladder 1', la3: 'CHF 77.00' },
      left: [],
    },
    { fields: { li0: '3 pens', la0: '12.50' }, left: [] },
    { fields: { li0: 'pens 3', la0: '12.50' }, left: [] },
    { fields: { li0: 'tea 2', la0: '5' }, left: [] },
  ])
})

test('what was left on an account is never the amount of a pasted line, and what came in is income', () => {
  const rows = (text: string) => pastedRows(undefined, 'li', 0, text, [])!.fields
  // The last number is the balance, so the one before it is taken, and the word for a deposit
  // among the cells makes it income.
  expect(rows('2026.10.27 09:12\t이준호\t입금\t500,000\t12,345,678')).toEqual({
    li0: '2026.10.27 09:12 이준호 입금',
    la0: '500,000',
    lk0: 'i',
  })
  // The line of headings fills no row but says which column holds what went out and what came in.
  // The 0 in the other column is passed over, and the balance goes nowhere.
  expect(
    rows(
      '거래일시\t적요\t출금액\t입금액\t잔액\n20261027\t이준호\t0\t500,000\t9,000,000\n20261027\t한전\t45,670\t0\t8,954,330',
    ),
  ).toEqual({
    li0: '20261027 이준호',
    la0: '500,000',
    lk0: 'i',
    li1: '20261027 한전',
    la1: '45,670',
  })
  // The minus makes the first of two amounts the payment and is then dropped; no `lk0` is needed,
  // since a row is an expense without one.
  expect(rows('10/27/2026\tHeating\t-$45.67\t$8,120.33')).toEqual({ li0: '10/27/2026 Heating', la0: '$45.67' })
  // Two at 15.00 make 30.00, so here the last number is what was paid and not a balance. The 15.00
  // stays among the words.
  expect(rows('27 Oct\tPaint\t2\t15.00\t30.00')).toEqual({ li0: '27 Oct Paint 2 15.00', la0: '30.00' })
  expect(rows('01.12.2026\tHeating\t-45,67 €\t1.120,33 €')).toEqual({ li0: '01.12.2026 Heating', la0: '45,67 €' })
})

/**
 * The columns are the amount in hundredths, its text for a field, in dollars, in won, and the won
 * text as something spent. Halves round away from zero: 1,234.5 becomes 1,235 and −1.5 becomes −2.
 * What rounds to zero loses its minus, hence `0원` for −40.
 */
const written: [amount: number, field: string, dollars: string, won: string, spent: string][] = [
  [123_450, '1,234.50', '$1,234.50', '1,235원', '−1,235원'],
  [100_000, '1,000', '$1,000.00', '1,000원', '−1,000원'],
  [-40, '-0.40', '-$0.40', '0원', '0원'],
  [-150, '-1.50', '-$1.50', '-2원', '+2원'],
]
for (const [amount, ...texts] of written)
  test(`${amount} hundredths are written ${texts.join(' ')}`, () => {
    // `signAmount` with false puts a minus before the text, turns a minus that is there into a
    // plus, since a negative expense is money back, and leaves zero without a sign.
    const won = formatMoney(amount, 'KRW')
    expect([formatCents(amount), formatMoney(amount, 'USD'), won, signAmount(false, won)]).toEqual(texts)
  })

test('a sum far beyond the cap is still written in digits', () => {
  // JavaScript writes numbers from 1e21 on with an exponent. 3e24 hundredths are 3e22 won, which
  // takes 23 digits and 7 commas, so a text of at least 29 such characters cannot hold an `e`.
  for (const currency of ['KRW', 'USD'] as const) expect(formatMoney(3e24, currency)).toMatch(/^\$?[\d,.]{29,}원?$/)
})

test('rows are moved, folded and begun with the least change', () => {
  // Row 0 goes to 2, and the row between moves up by one. The alignment `a-li0` travels with its
  // field, null removes what a row no longer has, and row 3 is missing from the patch because it
  // does not change.
  expect(moveRowPatch({ li0: 'a', 'a-li0': 'c', li1: 'b', la1: '1', li3: 'd' }, 0, 2)).toEqual({
    li0: 'b',
    la0: '1',
    'a-li0': null,
    li1: null,
    la1: null,
    li2: 'a',
    'a-li2': 'c',
  })
  // No patch for a row that stays where it is, nor for a target beyond row 11.
  expect([moveRowPatch({ li3: 'a' }, 3, 3), moveRowPatch({ li0: 'a' }, 0, 12)]).toEqual([null, null])
  // Rows 4 and 5 are empty, and rows 12 and 14 lie below the twelve that a sheet shows.
  const nearlyFull = Object.fromEntries([0, 1, 2, 3, 6, 7, 8, 9, 10, 11, 12, 14].map((row) => [`li${row}`, `r${row}`]))
  // Row 4 has a kind and is not used for what overflows, so only row 5 is free. It takes `r12`,
  // and row 14 stays where it is.
  expect(overflowRowsPatch({ ...nearlyFull, lk4: 'i' })).toEqual({ li5: 'r12', li12: null })
  // Beginning a row is less strict: one that holds no more than its kind may be used. An
  // unreadable amount in row 4 or a category in row 5 does occupy them, and then there is no row
  // to begin.
  expect(quickRowPatch({ ...nearlyFull, lk4: 'i' }, 's', '적금')).toEqual({ row: 4, patch: { lc4: '적금' } })
  expect(quickRowPatch({ ...nearlyFull, la4: '?', lc5: 'x' }, 'e', '')).toBeNull()
  const shared = { li0: '우유', li1: '빵', la2: '700', li11: '끝' }
  // Row 0 has no amount yet. From there the next item goes to row 3, past row 2, which has an
  // amount without an item.
  expect([nextFreeField(shared, 'li', 0), nextFreeField(shared, 'la', 1), nextFreeField(shared, 'li', 10)]).toEqual([
    'li3',
    'la3',
    null,
  ])
  // Once the row that is left has its amount, an amount without an item is what comes next: row 1
  // gets its item instead of being passed over.
  expect(nextFreeField({ la0: '1200', li0: '우유', la1: '700' }, 'li', 0)).toBe('li1')
})

test('words in the place of an amount are the item or the category that their row lacks, and what holds an amount stays', () => {
  const health = [{ name: 'Health', color: 'red', budget: null }] as const
  // Joins the field and its text, such as `li,500ml 물`, or gives an empty string where the words
  // are to stay put.
  const placeOf = (sheet: ExtRecord, text: string, currency: Currency = 'KRW') =>
    Object.values(placeOfWords(sheet, 0, text, currency, health) ?? {}).join()
  const isItem = (text: string, currency?: Currency) => placeOf({}, text, currency) === `li,${text}`
  const inRow = { li0: 'patch' }
  // A known category goes to the free category field, spelled as in the list. With that field
  // taken, or with a word that is no category, nothing moves, because the row has its item.
  expect([placeOf(inRow, 'health '), placeOf({ ...inRow, lc0: 'Food' }, 'Health'), placeOf(inRow, 'later')]).toEqual([
    'lc,Health',
    '',
    '',
  ])
  const items = [
    '103동 자판기 커피',
    '500ml 물',
    '1회용 장갑',
    '3천냥 김밥',
    '7-1번 버스',
    '2월 보험료',
    '2 coffees',
    '12 won ton',
    '1204호',
    '오이',
    '유로',
  ]
  // Filtering for the failures and expecting none makes the message list the texts that went
  // wrong.
  for (const currency of ['KRW', 'USD'] as const) expect(items.filter((text) => !isItem(text, currency))).toEqual([])
  // Not all of these can be read as an amount, `?` and `12k` for instance, yet they must not
  // become an item: somebody meant a sum there, and it would vanish from the amount column.
  const amounts = [
    '3 x 12.50',
    '300x50',
    '5만x2',
    '12 eur',
    '3만 5천 달러',
    '천엔',
    '만원',
    '만오천',
    '오천원',
    '일금 오만원정',
    '五萬',
    '5',
    '12k',
    '?',
    '3개 2천원',
    '4,500원 냄',
  ]
  expect(amounts.filter((text) => isItem(text))).toEqual([])
})

test('amounts are read as receipts and envelopes have them in words', () => {
  // Written in won for legibility and multiplied by 100 below. The words before and after the sum
  // in formal writing do not change it, but without a number they are no amount.
  const read = Object.entries({
    오만원정: 50_000,
    '일금 오만원정': 50_000,
    '일금 일십이만 원정': 120_000,
    '3만원정': 30_000,
    '일금 50,000원정': 50_000,
    壹萬五千: 15_000,
    三萬: 30_000,
    金五萬圓整: 50_000,
    외상: null,
    일금: null,
    '천원 정도': null,
  })
  // `won && won * 100` lets null through, which a plain product would turn into 0.
  expect(read.map(([text]) => [text, parseAmount(text, 'KRW')])).toEqual(
    read.map(([text, won]) => [text, won && won * 100]),
  )
})

test('a number behind an item is its amount unless it is known as a category, and an item may be a number', () => {
  // Keeps the texts in which an amount was found, each with its kind in front if a sign gave one.
  // Texts without one drop out, so the results below are simply the lists that should remain.
  const amounts = (column: 'li' | 'lc', currency: Currency, texts: readonly string[]) =>
    texts.flatMap((text) => {
      // Stands in for a list in which somebody has named categories `5,000` and `7,000`; these
      // must not be taken for amounts.
      const isName = (name: string) => ['5,000', '7,000'].includes(name)
      const meant = amountAmongWords(column, text, currency, isName)
      return meant ? [`${meant.kind ?? ''}${meant.amount}`] : []
    })
  // These are amounts in either column: they have a separator, a unit, a sign or four digits that
  // end in zeros.
  const sure = ['12,500', '4500', '₩3200', '4,500원', '1.2만', '3천', '오천원', '１２，５００', '12 500']
  const signed = ['-1,200', '+1,200', '+45']
  const asRead = ['e1,200', 'i+1,200', 'i+45']
  // Bare numbers that an item may well consist of. They count as an amount behind a category but
  // stay words in the item's own column.
  const open = ['2027', '101', '700', '24']
  const names = [
    '7-Eleven',
    '3M',
    '만',
    '사천',
    '5,000',
    '7,000',
    '$12',
    '3 eggs',
    '12k',
    '-3 eggs',
    '+82 10 1234 5678',
  ]
  const all = [...sure, ...signed, ...open, ...names]
  expect(amounts('li', 'KRW', all)).toEqual([...sure, ...asRead])
  expect(amounts('lc', 'KRW', all)).toEqual([...sure, ...asRead, ...open])
  // In dollars cents make a number certain, while a bare 45 is open in the same way as above. A
  // minus settles it in both columns and turns into the kind.
  const dollars = ['12.50', '$4', '1,200', '12500', '45', '$-4', '−120']
  expect(amounts('li', 'USD', dollars)).toEqual(['12.50', '$4', '1,200', '12500', 'e$4', 'e120'])
  expect(amounts('lc', 'USD', dollars)).toEqual(['12.50', '$4', '1,200', '12500', '45', 'e$4', 'e120'])
})

test('an amount that a former program has left among the categories counts', () => {
  // Rows 0 and 1 have their amount in the category field and none of their own. A bare 101 is not
  // certain enough and stays a category, and so does the 1,000 in row 3, which has an amount
  // already.
  const sheet = {
    li0: '파스',
    lc0: '5,500',
    li1: '복권',
    lc1: '+1만',
    li2: '방값',
    lc2: '101',
    li3: '자',
    lc3: '1,000',
    la3: '9',
  }
  const rows = ledgerRowsOf(sheet, 'KRW').map(({ kind, cat, cents }) => [kind, cat, cents])
  expect(rows).toEqual([
    ['e', '', 550_000],
    ['i', '', 1_000_000],
    ['e', '101', null],
    ['e', '1,000', 900],
  ])
  // It also counts before the ledger has settled on a currency.
  expect(ledgerRowsOf(sheet, null)[0]!.cents).toBe(550_000)
})

test('a row that has its amount only among its words says so', () => {
  // Returns the words that hold the amount, or undefined if there are none or the amount field is
  // filled.
  const uncounted = (text: string, la0 = '') => uncountedWords({ li0: text, la0 }, 0, 'USD')
  const told = ['lunch 12.50', '$4 coffee', '12', '€12', '12k', '12.500', '3만']
  expect(told.map((text) => uncounted(text))).toEqual(told)
  // A bare number behind words may be a quantity, so `eggs 12` is not reported, though `12` alone
  // is.
  expect(['lunch', 'eggs 12', '7-Eleven', '3M', 'A4'].flatMap((text) => uncounted(text) ?? [])).toEqual([])
  expect(uncounted('lunch 12.50', '12.50')).toBeUndefined()
  // The number stands in the category, but the answer is the item, by which the row is known.
  expect(uncountedWords({ li0: 'lesson', lc0: '45' }, 0, 'USD')).toBe('lesson')
})

test('Enter goes down a column, finishes the last row and leads on to the next item', () => {
  const sheetNow = { li0: '우유', la0: '3200', li1: '빵', li2: '약', la2: '700', la3: '50', la4: '60' }
  // Splits a name like `la11` into column and row. The last argument says whether something was
  // written in the field that is left.
  const next = (field: string, written = true) =>
    nextFieldByEnter(sheetNow, field.slice(0, 2) as 'li', Number(field.slice(2)), written)
  // After a written amount the next row follows, filled or not. Leaving la2 with nothing new leads
  // to li5, because rows 3 and 4 hold amounts and are not empty; the items go there too. Below row
  // 11 there is nothing, hence null.
  expect([next('la0'), next('la1'), next('la2', false), next('la4'), next('li0'), next('la11')]).toEqual([
    'la1',
    'la2',
    'li5',
    'la5',
    'li5',
    null,
  ])
  const list = { li0: '우유', lc0: '식비', li1: '약', lc1: '의료', la1: '700', li11: '끝' }
  // Overrides single fields of the list; an empty string counts as a missing one.
  const after = (row: number, sheet: object) => nextFieldByEnter({ ...list, ...sheet }, 'lc', row, true)
  // From a category the way leads to the amount of the same row if that is missing, otherwise to
  // the next item that is free. Row 1 lacking its category does not hold it up in the last case.
  // Row 3 is empty altogether, so no amount is asked for and li4 follows.
  expect([
    after(0, {}),
    after(1, {}),
    after(1, { la1: '' }),
    after(11, {}),
    after(11, { la11: '1' }),
    after(3, {}),
    after(0, { la0: '1', lc1: '' }),
  ]).toEqual(['la0', 'li2', 'la1', 'la11', null, 'li4', 'li2'])
})

test('what lacks its item or amount is next after a new amount, and whole rows are passed over', () => {
  const sheetNow = { li1: '빵', lc1: '식비', li2: '약', la2: '700', la3: '50', lc4: '식비', li11: '끝', la11: '1' }
  // The search begins below the given row. Row 1 lacks its amount, row 2 is whole, row 3 lacks its
  // item, and row 4 has a category alone. From row 10 only row 11 is left, and it is whole.
  expect([0, 1, 2, 3, 10].map((row) => nextOpenRow(sheetNow, row))).toEqual([1, 3, 3, 4, null])
  expect([nextFieldByThumb(sheetNow, 'la', 0, false), nextFieldByThumb(sheetNow, 'la', 1, false)]).toEqual([
    'la1',
    'li3',
  ])
  // So is what does not count.
  const unread = withoutUnread({ li0: '컵', la0: '2', li1: '빵', la1: '3x6', la2: '?', li3: '약', la3: '7' }, 'KRW')
  // `3x6` and `?` are no amounts in won and are taken out first. Row 1 is then open again,
  // although its field is not empty.
  expect([nextOpenRow(unread, 0), nextFieldByThumb(unread, 'la', 0, false)]).toEqual([1, 'la1'])
  expect(nextFieldByThumb(unread, 'li', 3, true)).toBe('li4')
})

test('a thumb goes from an item to its amount and on to the next row, and never into an amount that is there', () => {
  const sheetNow = { li0: '우유', li1: '빵', la1: '3200', li2: '약', la2: '700' }
  const next = (column: 'li' | 'lc' | 'la', row: number, written = false) =>
    nextFieldByThumb(sheetNow, column, row, written)
  // From li1 the amount is skipped because 3200 is there, and row 2 is whole, so the next stop is
  // li3, the same as from la0.
  expect([next('li', 0), next('lc', 0), next('la', 0), next('li', 1), next('li', 1, true), next('la', 11)]).toEqual([
    'la0',
    'la0',
    'li3',
    'li3',
    'li3',
    null,
  ])
})

test('a day counts all of its sheets, and what is damaged counts nowhere', () => {
  // Just `d` is a valid payment here: the others have a day 32, a fraction of a hundredth and a
  // 30th of February. The opening balance and the categories are damaged too and must not stop the
  // count.
  const ledger = ledgerOf(
    {
      cfg: { open: 'x', cl: 7 },
      a: sub({ on: 32 }),
      b: sub({ amt: 1.5 }),
      c: sub({ every: 'y', on: 230 }),
      d: sub({ on: 5 }),
    },
    [
      sheet('2026-03-05', {
        la0: '10',
        lc0: '__proto__',
        la1: '-30',
        lc1: 'constructor',
        la2: 'x',
        la14: '1',
        lc14: ' Savings ',
      }),
      sheet('2026-03-05', { la0: '7', lk0: 'i', lc0: '저축', ns: true }),
      sheet('2026-02-30', { la0: '5' }),
      { k: 'ledgerm', at: 'd:2026-03-05', la0: '5' },
    ],
  )
  // Expenses are 1000 − 3000 from the first sheet and 1000 for payment `d`, thus −1000. Row 14
  // lies below the visible rows and still brings its 100 of savings. The sheet of 30 February and
  // the record of another kind add nothing.
  expect(ledgerDaySummary(ledger, '2026-03-05')).toMatchObject({ i: 700, e: -1000, s: 100, ns: true })
  // `__proto__` and `constructor` are names that a plain object inherits, so sums kept in one
  // would go wrong. The payment has no category and falls under the empty name; income and savings
  // are not part of the list.
  const sums = categorySums(ledgerMonthSummary(ledger, '2026-03', 1), [])
  expect(sums).toEqual([
    { name: '__proto__', cents: 1000 },
    { name: '', cents: 1000 },
    { name: 'constructor', cents: -3000 },
  ])
  // With two places the second one gathers the rest: two categories, 1000 − 3000 = −2000.
  expect(topCategories(sums, 2)[1]).toEqual({ name: '', more: 2, cents: -2000 })
})

test('a day that is marked as one without spending counts as such unless spending is written on it', () => {
  // The rent is due on that very day and still does not spoil it, as the case without any row
  // shows. What counts is written spending by its sum, so 9.35 and its refund cancel out, and
  // income and savings leave the mark valid.
  const counted = (fields: ExtRecord) => {
    const rent = sub({ on: 5, from: '2026-03-05' })
    const day = ledgerDaySummary(ledgerOf({ rent }, [sheet('2026-03-05', { ns: true, ...fields })]), '2026-03-05')
    return [day.marked, sumDays([day]).noSpend]
  }
  expect(counted({})).toEqual([true, 1])
  expect(counted({ la0: '9.35' })).toEqual([true, 0])
  expect(counted({ la0: '9.35', la1: '-9.35', la2: '50', lk2: 'i', la3: '20', lk3: 's' })).toEqual([true, 1])
})

test('a usual category that is longer than a row holds is still that category, also once the list is stored', () => {
  // Any change stores the whole list, so setting a budget on one category is enough to get the
  // usual ones in their stored form.
  const { cl } = ledgerCategoryOp(ledgerCategoriesOf(parseLedgerConfig({}), 'en'), { op: 'budget', i: 3, b: 5 })
  const ledger = ledgerOf({ cfg: { cl }, a: sub({ cat: 'Subscriptions' }) }, [
    sheet('2026-03-05', { la0: '1', lc0: 'Subscription' }),
  ])
  // The row has the name without its last letter, the payment has it whole. Both must end in one
  // line, 100 + 1000, under the name as the list spells it.
  expect(categorySums(ledgerMonthSummary(ledger, '2026-03', 1), ledger.cfg.cl!)).toEqual([
    { name: 'Subscriptions', cents: 1100 },
  ])
})

/**
 * A result is either an error or the stored list as name, colour and budget. The new category gets
 * orange, the first colour after red that nobody has. Renaming `a` to itself is no duplicate, a
 * budget of 0 is stored as none, and nothing can move above the first place.
 */
const categoryChanges: [change: CategoryOp, result: string][] = [
  [{ op: 'add', name: ' c ' }, 'a red,b blue 5,c orange'],
  [{ op: 'add', name: 'b' }, 'dup'],
  [{ op: 'rename', i: 0, name: ' ' }, 'name'],
  [{ op: 'rename', i: 0, name: 'a' }, 'a red,b blue 5'],
  [{ op: 'move', i: 0, by: 1 }, 'b blue 5,a red'],
  [{ op: 'move', i: 0, by: -1 }, 'index'],
  [{ op: 'budget', i: 1, b: 0 }, 'a red,b blue'],
  [{ op: 'budget', i: 1, b: -1 }, 'budget'],
]
for (const [change, result] of categoryChanges)
  test(`the categories after ${JSON.stringify(change)}: ${result}`, () => {
    // Reading the list mends it: the name is trimmed, ink gives way to red, and the null and the
    // second `a` are dropped. Each change thus starts from `a red,b blue 5`.
    const list = parseLedgerConfig({ cl: [{ n: ' a ', c: 'ink' }, null, { n: 'b', c: 'blue', b: 5 }, { n: 'a' }] }).cl!
    const { cl, error } = ledgerCategoryOp(list, change)
    expect(error ?? cl.map((each) => Object.values(each).join(' ')).join()).toBe(result)
  })

test('budgets fall back, are shared out by days and are rounded once', () => {
  const own = (month: string, mb: number) => ledgerOf({ [`m-${month}`]: { k: 'lm', mb } })
  // Seven days of 5,000,000 make 31/7 of it for March, 22,142,857, rounded to 22,140,000; the
  // damaged −1 is ignored. A quarter of 25,500,000 is 6,375,000, and the half step goes up. The
  // week from 29 January has three days at 1000, and February brings nothing. What rounds to zero
  // is no budget. For `monthAhead` no day is counted, so it is the balance on 28 February, after
  // one payment.
  expect({
    fromWeeks: monthBudgetOf(ledgerOf({ cfg: { wb: 5_000_000 }, 'm-2026-03': { k: 'lm', mb: -1 } }), '2026-03', 10_000),
    roundedAway: monthBudgetOf(ledgerOf({ cfg: { wb: 100 } }), '2026-03', 10_000),
    half: budgetOfDays(own('2026-02', 25_500_000), sevenDaysFrom('2026-02-09'), 10_000),
    threeDays: budgetOfDays(own('2026-01', 31_000), sevenDaysFrom('2026-01-29'), 1),
    tinyWeek: budgetOfDays(own('2026-02', 10_000), sevenDaysFrom('2026-02-09'), 10_000),
    percent: budgetUsage(100_000, 14_500)?.pct,
    nothingWritten: ledgerMonthLeft(ledgerOf({}), '2026-03', 5, 0, 1),
    monthAhead: ledgerMonthLeft(ledgerOf({ a: sub({ from: '2026-02-01' }) }), '2026-03', 0, 0, 1),
  }).toEqual({
    fromWeeks: 22_140_000,
    roundedAway: null,
    half: 6_380_000,
    threeDays: 3000,
    tinyWeek: null,
    percent: 15,
    nothingWritten: null,
    monthAhead: -1000,
  })
})

// Shares are whole won or cents that differ by one at most, except that the last day also takes
// what is less than a won.
test('a split payment is shared evenly, in whole won or cents', () => {
  /** The amounts that its days count, each once, and what they come to. */
  const shares = (amt: number, currency: Currency = 'KRW', every = 'm') => {
    const split = parseLedgerSub(
      'a',
      sub({ amt, every, on: 101, ...(every === 'm' && { on: 1 }), mode: 'split' }),
      currency,
    )!
    // January or the whole of 2027, a year of 365 days, asked for one day at a time so that each
    // share is seen by itself.
    const days = Array.from({ length: every === 'm' ? 31 : 365 }, (_, at) => {
      const day = addDaysToKey('2027-01-01', at)
      return subAmountBetween(split, day, day)
    })
    return [[...new Set(days)].sort((a, b) => a - b), days.reduce((sum, each) => sum + each)]
  }
  // 10,000 won over 31 days are 322.58 a day, so 322 or 323. In the last case 30.50 won give 30
  // whole ones, a day without any, and 50 hundredths that go with the last day's won: 150.
  expect([
    shares(1_000_000),
    shares(4500, 'USD'),
    shares(500, 'USD', 'y'),
    shares(1_000_000, 'KRW', 'y'),
    shares(3050),
  ]).toEqual([
    [[32_200, 32_300], 1_000_000],
    [[145, 146], 4500],
    [[1, 2], 500],
    [[2700, 2800], 1_000_000],
    [[0, 100, 150], 3050],
  ])
})

test('a payment is checked in order, and keeps what the form does not show', () => {
  const draft: SubDraft = { ...newRecurringDraft('2026-03-05'), name: 'a', amt: '1만' }
  // The first fault has neither name nor amount and must report the name. The others break one
  // rule each: a negative amount, an end before the start, a ninth weekday, no start.
  const faults: Partial<SubDraft>[] = [
    { name: ' ', amt: '' },
    { amt: '-1' },
    { to: '2026-03-04' },
    { every: 'w', on: 9 },
    { from: '' },
  ]
  expect(faults.map((fault) => buildLedgerSub({ ...draft, ...fault }, null, 'KRW', 't').error)).toEqual([
    'name',
    'amount',
    'to',
    'on',
    'from',
  ])
  // `off` and `later` are not in the form and come through untouched. `to` and `cat` are in it and
  // empty, so they are removed from the stored record. The day 5 comes from the day the draft was
  // begun with.
  expect(buildLedgerSub(draft, sub({ off: '2026-04-01', later: 1, to: '2027-01-01', cat: 'x' }), 'KRW', 't')).toEqual({
    item: sub({ amt: 1e6, kind: 'e', on: 5, from: '2026-03-05', mode: 'once', t: 't', off: '2026-04-01', later: 1 }),
  })
})

test('payments are ordered among those of their day, and fixed ones by the day on which they are due', () => {
  // April has 30 days, so day 31 falls on the 30th, together with `c`. `e` ends on the first day
  // of the month and is not due in it any more.
  const ledger = ledgerOf({
    a: sub({ on: 31 }),
    b: sub({ on: 2 }),
    c: sub({ on: 30 }),
    d: sub({ kind: 'i' }),
    e: sub({ off: '2026-04-01' }),
    'm-2026-04': { k: 'lm', paid: ['c'] },
  })
  const shown = ledger.regularEntriesOn('2026-04-30')
  // Positions refer to the list of that day, here `a` and `c`, but the result is the order of all
  // payments. Moving `a` behind `c` must carry it past `b`, which is not shown.
  expect([moveRegularOrder(ledger, shown, 0, 1), moveRegularOrder(ledger, shown, 1, 0)].map(String)).toEqual([
    'b,c,a,d,e',
    'c,a,b,d,e',
  ])
  // The income `d` is left out. Of the three rows `c` is ticked, so 1000 are paid and 2000 are
  // left.
  const { rows, paid, left } = fixedExpensesOfMonth(ledger, '2026-04')
  expect([rows.map(({ id }) => id).join(), paid, left]).toEqual(['b,a,c', 1000, 2000])
})

test('the pages of a month, a week and their days agree on regular payments, whichever days have no page', () => {
  // The first day of January and the last of March lie outside the book, and both have payments
  // due.
  const book = { start: '2027-01-02', end: '2027-03-30' }
  const sheets = { A: sheet('2027-01-05', { la0: '7000' }), B: sheet('2027-01-20', { la0: '50' }) }
  const lgr = {
    rent: sub({ amt: 100_000_000, from: '2027-01-02', mode: 'split' }),
    savings: sub({ amt: 20_000_000, from: '2027-01-02', on: 10, cat: '저축' }),
    bus: sub({ every: 'w', on: 7, amt: 70_000 }),
    loan: sub({ amt: 50_000_000, on: 31 }),
  }
  const plain = { ...emptyPlannerData(), ext: { lgr, 'ins-2027-01': sheets } } as PlannerData
  const all = ['2027-01', '2027-02', '2027-03'].flatMap(daysOfMonth).filter((day) => day >= book.start)
  // Fourteen weeks from the Monday before the new year reach over both ends of the book and across
  // the borders of the months.
  const weeks = Array.from({ length: 14 }, (_, at) => sevenDaysFrom(addDaysToKey('2026-12-28', at * 7)))
  const spans = [...['2027-01', '2027-02', '2027-03'].map(daysOfMonth), ...weeks]
  const monthsOf = (data: PlannerData) =>
    ['2027-01', '2027-02', '2027-03'].map((month) => ledgerMonthSummary(countedLedger(data, book), month, 1).e)

  // Changes the planner, checks on every span that the sums agree, and returns the days on which
  // the savings payment is shown. The checks run for each case in the table below.
  const savingsAfter = (edit: (data: PlannerDraft) => unknown) => {
    const data = produce(plain, (draft) => void edit(draft))
    const ledger = countedLedger(data, book)
    // Days outside the book count as having a page, so they are added up like the others.
    const hasPage = (day: DayKey) => day < book.start || day > book.end || !isDayHidden(data, day, book)
    const hasMonth = (day: DayKey) => daysOfMonth(day.slice(0, 7)).some(hasPage)
    for (const days of spans) {
      // Hidden days are left out of the sum, so a payment due on one has to be shown on another
      // day or it would be missing. In a month without any page there is no other day, and its
      // days are all kept.
      const shown = days.filter((day) => hasPage(day) || !hasMonth(day))
      const whole = ledgerPeriodSummary(ledger, days)
      expect(sumDays(shown.map((day) => ledgerDaySummary(ledger, day)))).toMatchObject({ e: whole.e, s: whole.s })
      // The balance before the first day and the one on the last must differ by exactly what the
      // period shows.
      const [before, after] = [addDaysToKey(days[0]!, -1), days.at(-1)!].map((day) => balanceOn(ledger, day))
      expect(after! - before!).toBe(whole.i - whole.e - whole.s)
    }
    // A payment may change its day but not its month.
    expect(monthsOf(data)).toEqual(monthsOf(plain))
    return all.filter((day) => ledger.regularEntriesOn(day).some(({ id }) => id === 'savings')).join(' ')
  }
  const skip =
    (...days: DayKey[]) =>
    (data: PlannerDraft) =>
      days.forEach((day) => setSkippedIn(data, day, true))
  const move = (from: DayKey, to: DayKey) => (data: PlannerDraft) =>
    expect(redateDay(data, book, from, to, () => 'x')).toBe(true)
  // Weekdays 3 and 7 are Wednesday and Sunday. The 10th is a Sunday in January and a Wednesday in
  // February and March of 2027, so each of the three payments is affected.
  const closed = (data: PlannerDraft) => setHiddenWeekdays(data, [3, 7])
  // A payment on a hidden day goes to the next day that has a page, such as the 11th. If the rest
  // of the month is hidden it goes back to the last one before, 8 February, and does not slip into
  // March. With the whole month hidden it stays on its own day.
  expect({
    plain: savingsAfter(() => {}),
    skipped: savingsAfter(skip('2027-01-10')),
    toTheEnd: savingsAfter(skip(...all.filter((day) => day >= '2027-02-09' && day < '2027-03-02'))),
    wholeMonth: savingsAfter(skip(...daysOfMonth('2027-02'))),
    moved: savingsAfter(move('2027-01-05', '2027-01-12')),
    movedBack: savingsAfter(move('2027-01-20', '2027-01-10')),
    ontoWritten: savingsAfter(move('2027-01-10', '2027-01-20')),
    closed: savingsAfter(closed),
    opened: savingsAfter((data) => [closed(data), setDayShownIn(data, '2027-01-10', true)]),
  }).toEqual({
    plain: '2027-01-10 2027-02-10 2027-03-10',
    skipped: '2027-01-11 2027-02-10 2027-03-10',
    toTheEnd: '2027-01-10 2027-02-08 2027-03-10',
    wholeMonth: '2027-01-10 2027-02-10 2027-03-10',
    moved: '2027-01-12 2027-02-10 2027-03-10',
    movedBack: '2027-01-10 2027-02-10 2027-03-10',
    ontoWritten: '2027-01-20 2027-02-10 2027-03-10',
    closed: '2027-01-11 2027-02-11 2027-03-11',
    opened: '2027-01-10 2027-02-11 2027-03-11',
  })
})

test('a line of a note never pushes the other one out, and long lists stay on the page', () => {
  // The whole note has 200 characters. The break and `second` take 7 of them, so 193 are left for
  // the line that is too long.
  expect(withNoteLine('a\nsecond', 0, 'x'.repeat(300))).toBe(`${'x'.repeat(193)}\nsecond`)
  // An emptied second line takes its break with it. An emptied first one leaves the break, or the
  // second line would move up.
  expect([withNoteLine('a\nb', 1, ''), withNoteLine('a\nb', 0, '')]).toEqual(['a', '\nb'])
  // Forty payments would need 41 lines, which is limited to 10. The last of these counts what is
  // not shown, so 9 remain.
  expect(regularAreaLayout(40)).toMatchObject({ rows: 10, shown: 9 })
  // Four rows of stamps are 3 × 84 + 72 = 324 high, and from 1030 down to 1240 there are 210, so
  // the scale is about 0.648. The last centre lies 288 × 0.648 below the top, and half a stamp
  // more reaches the edge.
  const { scale, centreOf } = stampSheetLayout(1030, 31)
  expect(centreOf(30).y + 36 * scale).toBeCloseTo(1240)
})

/**
 * A day that the month does not have falls on its last one: 31 is 30 in April, and 229 is 28
 * February in a common year.
 */
function isDue({ every, on }: LedgerSub, day: DayKey): boolean {
  const [year, month, date] = civilOfKey(day)!
  const length = daysInMonth(year, month)
  if (every === 'w') return isoWeekdayOfKey(day) === on
  return every === 'm'
    ? date === Math.min(on, length)
    : month === Math.floor(on / 100) && date === Math.min(on % 100, length)
}

/**
 * `to` is the last day that counts, `off` the first that no longer does. Day keys sort as text in
 * the order of the calendar.
 */
const isActive = ({ from, to, off }: LedgerSub, day: DayKey) => day >= from && (!to || day <= to) && (!off || day < off)

/**
 * What one payment brings on one day, worked out from that day alone. It is meant to be slow and
 * plain, as the measure for `subAmountBetween` and the summaries.
 */
function plainAmountOn(payment: LedgerSub, day: DayKey): number {
  const { every, on, amt, mode } = payment
  if (!isActive(payment, day)) return 0
  if (mode === 'once') return isDue(payment, day) ? amt : 0
  const [year, month, date] = civilOfKey(day)!
  // The length of the period and how many of its days have passed. A week begins on the weekday
  // `on`, a month on its first and a year on 1 January, whatever `on` says. The months other than
  // February have 337 days together.
  const [n, k] = {
    w: [7, (isoWeekdayOfKey(day) - on + 7) % 7],
    m: [daysInMonth(year, month), date - 1],
    y: [337 + daysInMonth(year, 2), dayIndexOf(day)! - dayIndexOf(`${year}-01-01`)!],
  }[every] as [number, number]
  // The amount that has come due after so many days, rounded to whole units; a day's share is the
  // difference of two such values, so rounding never adds up. For 1000 in January it is 0 after
  // one day and 100 after two, as 20/31 rounds to 1. At the end of the period it is `amt` itself,
  // with any odd hundredths.
  const before = (days: number) => (days < n ? Math.round((Math.floor(amt / 100) * days) / n) * 100 : amt)
  return before(k + 1) - before(k)
}

/** Sheets and payments of 900 days from the first day of 2023. */
function randomLedger(seed: number) {
  // The same seed gives the same ledger as long as the calls keep their order. One more call
  // anywhere changes all that is drawn after it.
  const random = mulberry32(seed)
  const below = (count: number) => Math.floor(random() * count)
  const someDay = () => addDaysToKey('2023-01-01', below(900))
  // A day in one case of three, otherwise undefined. It may lie before the payment begins, which
  // then is never active.
  const sometimes = () => (below(3) ? undefined : someDay())
  // Odd seeds get a first day and even ones none, so balances are checked both ways.
  const lgr: Record<string, ExtRecord> = { cfg: { open: 12_345, from: seed % 2 ? someDay() : undefined } }
  for (let at = 0; at < 12; at++) {
    // All three pairs are drawn in each round and one is taken, which gives four payments of each
    // rhythm. The days 29, 31 and 229 are there for the months that lack them.
    const [every, on] = [
      ['w', 1 + below(7)],
      ['m', [1, 15, 29, 31][below(4)]],
      ['y', [101, 229, 1231][below(3)]],
    ][at % 3]!
    // The power is drawn first, so that small amounts, which leave some days of a split payment
    // without a share, occur as well as amounts up to ten million.
    const [amt, mode] = [1 + below(10 ** (2 + below(6))), below(2) ? 'split' : 'once']
    lgr[at] = sub({ every, on, amt, mode, kind: 'eis'[below(3)], from: someDay(), to: sometimes(), off: sometimes() })
  }
  // Whole units from −100 to 799, so refunds are among them. One row in four is income.
  const rows = Array.from({ length: 60 }, () => ({ day: someDay(), amount: below(900) - 100, income: !below(4) }))
  const ext: Record<string, Record<string, ExtRecord>> = { lgr }
  // The sheets are scattered over three namespaces that have nothing to do with their days.
  for (const [at, { day, amount, income }] of rows.entries())
    (ext[`ins-2024-0${1 + below(3)}`] ??= {})[at] = sheet(day, { la0: String(amount), lk0: income ? 'i' : '' })
  // `below` is handed out so that a test can go on drawing from the same sequence.
  return { ext, rows, below }
}

for (const seed of [1, 2, 3, 4, 5, 6, 7, 8])
  test(`balances and next payments agree with a walk from day to day (seed ${seed})`, () => {
    const { ext, rows } = randomLedger(seed)
    const ledger = counted(ext)
    // Begins two days before anything can be written. The balance is walked for 1000 days, past
    // the last of the 900, and the other 400 leave room to find a yearly payment after the last
    // day that is asked about.
    const days = Array.from({ length: 1400 }, (_, at) => addDaysToKey('2022-12-30', at))
    let balance = 12_345
    for (const [at, day] of days.slice(0, 1000).entries()) {
      // Before the ledger's first day the balance stays at what it was opened with, and nothing
      // written or due then is made up for later.
      if (day >= (ledger.cfg.from ?? '')) {
        for (const row of rows) if (row.day === day) balance += (row.income ? 100 : -100) * row.amount
        // Savings are subtracted just like expenses.
        for (const each of ledger.subs) balance += (each.kind === 'i' ? 1 : -1) * plainAmountOn(each, day)
      }
      expect(balanceOn(ledger, day), day).toBe(balance)
      // The search for the next payment is costly, so it is checked on every 97th day. The step is
      // not a multiple of seven, so the weekday changes.
      if (at % 97) continue
      for (const each of ledger.subs)
        expect(nextPaymentDay(each, day)).toBe(
          days.slice(at).find((next) => isActive(each, next) && isDue(each, next)) ?? null,
        )
    }
  })

for (const seed of [1, 2, 3, 4])
  test(`the same money comes to the same on every page that shows it (seed ${seed})`, () => {
    const { ext, rows, below } = randomLedger(seed)
    const months = Array.from({ length: 30 }, (_, at) => addMonthsToKey('2023-01-01', at).slice(0, 7))
    // Of the four seeds only 3 has a budget for every month. With the others, months without one
    // of their own have none.
    if (seed % 3 === 0) ext.lgr!.cfg = { ...ext.lgr!.cfg, mb: 70_000 }
    // About one month in three gets its own budget, so weeks at the turn of a month often have it
    // on one side only.
    for (const month of months) if (!below(3)) ext.lgr![`m-${month}`] = { k: 'lm', mb: 1 + below(900_000) }
    const ledger = counted(ext)
    const total = (numbers: readonly number[]) => numbers.reduce((sum, each) => sum + each, 0)
    /** By hand, from what was written and what is due. */
    const spentOn = (days: readonly DayKey[]) =>
      total(rows.filter(({ day, income }) => !income && days.includes(day)).map(({ amount }) => amount * 100)) +
      total(days.flatMap((day) => ledger.subs.map((each) => (each.kind === 'e' ? plainAmountOn(each, day) : 0))))

    for (const month of months) {
      const days = daysOfMonth(month)
      const whole = ledgerMonthSummary(ledger, month, 1)
      // On the last day of a month the budget to date must be that of the whole month.
      const toDate = monthBudgetToDate(ledger, days.at(-1)!, 1)
      const regular = regularItemsOfMonth(ledger, month, days[0]!)
      const fixed = fixedExpensesOfMonth(ledger, month)
      const from = ledger.cfg.from ?? ''
      // The same money on five ways: by category with the rest folded into one, as budget used, as
      // what is left, as fixed expenses paid and unpaid, and as the change of the balance. The
      // last is left out for a month that begins before the ledger does, since its earlier days
      // are not in the balance.
      expect({
        spent: whole.e,
        byCategory: total(topCategories(categorySums(whole, []), 3).map(({ cents }) => cents)),
        toDate: toDate?.used,
        left: toDate && ledgerMonthLeft(ledger, month, days.length, whole.e, 1),
        fixed: fixed.paid + fixed.left,
        ...(days[0]! >= from && { net: whole.end - balanceOn(ledger, addDaysToKey(days[0]!, -1)) }),
      }).toEqual({
        spent: spentOn(days),
        byCategory: whole.e,
        toDate: whole.budget?.used,
        left: toDate && whole.budget!.left,
        fixed: regular.total.e,
        ...(days[0]! >= from && { net: whole.net }),
      })
    }
    for (let first = '2023-01-02'; first < '2025-06-01'; first = addDaysToKey(first, 7)) {
      const week = ledgerWeekSummary(ledger, first, 1)
      // Splits the week where the month changes, as the pages of the two months would.
      const ofMonth = (month: string) => week.days.filter(({ day }) => day.startsWith(month))
      const parts = [...new Set(week.days.map(({ day }) => day.slice(0, 7)))].map(ofMonth)
      // A part whose month has no budget gives null and drops out, so its spending is not held
      // against the week's budget either. Each part may be off by half a hundredth and the whole
      // by another half; as these are whole numbers, the difference is at most one.
      const budgets = parts.map((days) => budgetOfPeriod(ledger, days, 1)).filter((budget) => budget !== null)
      expect([week.e, week.budget?.used ?? 0]).toEqual([
        spentOn(sevenDaysFrom(first)),
        total(budgets.map(({ used }) => used)),
      ])
      // Each part of a week is rounded for itself.
      expect(Math.abs((week.budget?.left ?? 0) - total(budgets.map(({ left }) => left)))).toBeLessThanOrEqual(1)
    }
  })

test('a week that reaches into a month without a budget has only the other days held against it', () => {
  // The amounts are 1, 10 and 100, so each sum shows which days went into it.
  const rows = ['2026-11-30', '2026-12-01', '2026-12-06'].map((day, at) => sheet(day, { la0: String(10 ** at) }))
  const ledger = ledgerOf({ 'm-2026-12': { k: 'lm', mb: 3_100_000 } }, rows)
  // All three days make 11,100, but 30 November has no budget, so 11,000 are held against it. The
  // cap is six days at 3,100,000 / 31 = 100,000 each. `only` names the first and last of those
  // days and is absent for a week that is covered in full.
  expect(ledgerWeekSummary(ledger, '2026-11-30', 1)).toMatchObject({
    e: 11_100,
    budget: { cap: 600_000, used: 11_000, left: 589_000, only: ['2026-12-01', '2026-12-06'] },
  })
  expect(ledgerWeekSummary(ledger, '2026-12-07', 1).budget).not.toHaveProperty('only')
})

test('a note of a week stays with it when weeks begin on another day', () => {
  const [sunday, monday] = ['2026-03-01', '2026-03-02']
  // Gives the day in the key that is used for the week from Sunday and for the one from Monday,
  // without the `w-` before it.
  const keys = (...written: readonly string[]) => {
    const data = { ext: { lgr: Object.fromEntries(written.map((day) => [`w-${day}`, { k: 'lw', one: day }])) } }
    return [sunday, monday].map((first) => ledgerWeekKeyIn(data, first).slice(2))
  }
  // A week without a note of its own uses the one begun a day earlier or later. When both exist
  // each keeps its own, and without any the key is that of the first day asked for.
  expect([keys(), keys(sunday), keys(monday), keys(sunday, monday)]).toEqual([
    [sunday, monday],
    [sunday, sunday],
    [monday, monday],
    [sunday, monday],
  ])
})
