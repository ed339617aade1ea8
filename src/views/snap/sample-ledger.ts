// One household's August for the scenes of the ledger: in won for Korean, in dollars for English.
import { pad2 } from '../../core/base/text.ts'
import { colourInTurn, ledgerCategoriesOf } from '../../core/ledger/categories.ts'
import type { ExtBag, ExtRecord } from '../../core/records/types.ts'
import { currentLanguage } from '../../core/texts/translate.ts'

/** It has 31 days in six weeks. */
export const LEDGER_MONTH = '2026-08'
/**
 * The last date that the loop in `sampleLedger` writes a sheet for, so the sheet of the 28th lies
 * ahead of it.
 */
export const LEDGER_TODAY = '2026-08-25'

const isKorean = () => currentLanguage() === 'ko'
/**
 * Both values are worked out before one is picked, so neither should have side effects.
 */
const say = <Value>(korean: Value, english: Value) => (isKorean() ? korean : english)
/**
 * Amounts are stored as whole hundredths. 9000 won become 900,000 in Korean; in English a thousand
 * won count as one dollar, so they become 900, which is 9.00. Rounding keeps the result whole.
 */
const hundredths = (won: number) => (isKorean() ? won * 100 : Math.round(won / 10))
/**
 * The amount as someone would type it: 4500 won give '4500' in Korean and '4.5' in English,
 * without trailing zeros.
 */
const typed = (won: number) => String(hundredths(won) / 100)
const usual = () => ledgerCategoriesOf({ cl: null, cats: [] }, currentLanguage()).map(({ name }) => name)

/**
 * Positions in the list of category names, so their order must match that of `ledgerCategoriesOf`.
 * The further names come after `SAVINGS`.
 */
const [FOOD, TRANSPORT, LIVING, SUBSCRIPTIONS, SHOPPING, CULTURE, HEALTH, OTHER, SAVINGS] = [0, 1, 2, 3, 4, 5, 6, 7, 8]

type Purchase = readonly [korean: string, english: string, category: number, won: number]

const purchases: readonly Purchase[] = [
  ['점심 김치찌개', 'Lunch', FOOD, 9000],
  ['버스', 'Bus', TRANSPORT, 3000],
  ['커피', 'Coffee', FOOD, 4500],
  ['세제', 'Detergent', LIVING, 12_900],
  ['장보기', 'Groceries', FOOD, 38_400],
  ['영화', 'Cinema', CULTURE, 15_000],
  ['택시', 'Taxi', TRANSPORT, 11_200],
  ['여름 셔츠', 'Summer shirt', SHOPPING, 39_000],
  ['빵', 'Bread', FOOD, 6800],
  ['약국', 'Pharmacy', HEALTH, 7500],
  ['꽃 한 다발', 'Flowers', OTHER, 18_000],
]

const furtherNames = () =>
  say(
    '카페 간식 선물 여행 운동 책 반려동물 미용 교육 기부 경조사 수리 원예 취미 문구 세탁 주차',
    'Café Snacks Gifts Travel Sports Books Pets Beauty Classes Charity Weddings Repairs Garden Hobby Paper Laundry Parking',
  ).split(' ')

/**
 * The last entry of a row is spread over the defaults in `payment`, so it names only what differs
 * from a monthly expense. The order matters too: `paid` below refers to Rent and Insurance by
 * their positions, 0 and 6.
 */
const payments: readonly (readonly [...Purchase, more: ExtRecord])[] = [
  ['월세', 'Rent', LIVING, 620_000, { on: 1, mode: 'split' }],
  ['휴대폰', 'Phone', LIVING, 55_000, { on: 25 }],
  ['적금', 'Savings plan', SAVINGS, 300_000, { on: 25 }],
  ['음악 구독', 'Music', SUBSCRIPTIONS, 10_900, { on: 25 }],
  ['요가', 'Yoga', HEALTH, 15_000, { every: 'w', on: 2 }],
  ['인터넷', 'Internet', LIVING, 33_000, { on: 28 }],
  ['보험', 'Insurance', HEALTH, 87_000, { on: 10 }],
  ['도서관 후원', 'Library', CULTURE, 50_000, { every: 'y', on: 831 }],
]

export interface Household {
  /** How many categories have expenses; without it, the usual ones. */
  readonly categories?: number
  readonly fixed?: number
  /**
   * In won, whatever the language; it is converted on the way in.
   */
  readonly budget?: number
}

export function sampleLedger({ categories = 8, fixed = 8, budget = 2_400_000 }: Household = {}): ExtBag {
  // Further names are added only beyond eight categories: 12 adds four. With fewer than eight the
  // list keeps all the usual names, and the purchases are filtered instead.
  const names = [...usual(), ...furtherNames().slice(0, Math.max(0, categories - 8))]
  const sheets: Record<string, ExtRecord> = {}
  for (let date = 1; date <= 25; date++) {
    const ns = [4, 9, 13, 20, 23].includes(date)
    // Two to four purchases a day, picked by the date so that each run gives the same ledger. On
    // the 1st there are 2 + 1 = 3, from index 4: groceries, cinema and taxi. The remainder wraps
    // around the list.
    const bought = ns
      ? []
      : Array.from({ length: 2 + (date % 3) }, (_, at) => purchases[(date * 4 + at) % purchases.length]!)
    const rows = bought
      .filter(([, , category]) => category < categories)
      .map(([korean, english, category, won]) => [say(korean, english), names[category]!, typed(won)])
    // Gives each further category one purchase, on successive dates from the 1st. Where the list
    // has no name left this is undefined and nothing is added. The amounts fall with the date,
    // 47,500 won on the 1st and 45,000 on the 2nd, so the categories differ in size.
    const further = names[SAVINGS + date]
    if (further) rows.push([further, further, typed(2500 * (20 - date))])
    // The 25th gets the hand-written day only with the usual eight categories. `ns` is added only
    // on its five dates, since spreading `false` adds nothing.
    sheets[`sheet-${date}`] = {
      ...sheetOf(date, date === 25 && categories === 8 ? fullDay(names) : rows),
      ...(ns && { ns }),
    }
  }
  // Has to follow the loop, because it adds the text to the sheet already made there.
  sheets['sheet-25'] = {
    ...sheets['sheet-25'],
    text: say('월급날! 저녁은 조금 좋은 걸로 먹었다.', 'Payday! Treated ourselves to a good dinner.'),
  }

  sheets.ahead = sheetOf(28, [[say('미용실', 'Haircut'), names[HEALTH]!, typed(45_000)]])

  // Takes won and stores hundredths. `more` comes last so that it can override the defaults, as
  // the salary does with its kind.
  const payment = (name: string, cat: string, won: number, more: ExtRecord) => ({
    k: 'sub',
    name,
    cat,
    amt: hundredths(won),
    kind: 'e',
    every: 'm',
    from: '2026-08-01',
    mode: 'once',
    ...more,
  })
  // Beyond eight, the payments start over with a number after the name and a tenth of the amount.
  // The ninth is 'Rent 2' at 62,000 won. The ids count on, so none is used twice.
  const subs = Array.from({ length: fixed }, (_, at) => {
    const [korean, english, category, won, more] = payments[at % payments.length]!
    const again = Math.floor(at / payments.length)
    const name = say(korean, english) + (again ? ` ${again + 1}` : '')
    return [`sub-${at}`, payment(name, names[category]!, again ? won / 10 : won, more)] as const
  })
  // Only the first two categories get a budget; the others fall back to `null` in `cfg` below.
  const budgets = [200_000, 150_000].map(hundredths)
  const event = (date: number, text: string, c: number) => ({ text, s: dayOf(date), e: dayOf(date), c })
  return {
    [`ins-${LEDGER_MONTH}`]: sheets,
    [`mev-${LEDGER_MONTH}`]: {
      party: event(8, say('동창 모임', 'Class reunion'), 1),
      payday: event(25, say('월급날', 'Payday'), 2),
      trip: event(29, say('강릉 여행', 'Trip to the coast'), 3),
    },
    lgr: {
      ...Object.fromEntries(subs),
      salary: payment(say('월급', 'Salary'), '', 3_200_000, { kind: 'i', on: 25 }),
      cfg: {
        open: hundredths(1_850_000),
        sg: hundredths(500_000),
        cl: names.map((n, at) => ({ n, c: colourInTurn(at), b: budgets[at] ?? null })),
      },
      [`m-${LEDGER_MONTH}`]: {
        k: 'lm',
        mb: hundredths(budget),
        paid: ['sub-0', 'sub-6'],
        next: say(
          '배달은 주말에만 시키기\n택시 대신 한 정거장 걷기',
          'Takeaway on weekends only\nWalk one stop, skip the taxi',
        ),
      },
      'w-2026-08-17': {
        k: 'lw',
        one: say('장을 한 번에 보니 훨씬 덜 쓴다.', 'One big shop costs less than five small ones.'),
      },
    },
  }
}

const dayOf = (date: number) => `${LEDGER_MONTH}-${pad2(date)}`

/**
 * Amounts in the shapes that people write: plain numbers, words such as '8만 6천' or 'about 10', and
 * a negative one for a refund. The last row has no category and a fourth column, 'i', the same
 * letter that marks the salary.
 */
function fullDay(names: readonly string[]): string[][] {
  return [
    [say('아침 커피', 'Morning coffee'), names[FOOD]!, typed(4500)],
    [say('지하철', 'Underground'), names[TRANSPORT]!, typed(3100)],
    [say('가족과 저녁', 'Dinner with the family'), names[FOOD]!, say('8만 6천', '86')],
    [say('셔츠 환불', 'Shirt, returned'), names[SHOPPING]!, typed(-39_000)],
    [say('신문 구독', 'Newspaper'), names[SUBSCRIPTIONS]!, say('만원쯤', 'about 10')],
    [say('비상금', 'Rainy-day jar'), names[SAVINGS]!, typed(50_000)],
    [say('중고 책 판 돈', 'Sold old books'), '', typed(23_000), 'i'],
  ]
}

/**
 * Flattens the rows into numbered fields: row 0 fills `li0`, `lc0` and `la0`. A fourth column adds
 * `lk`, so the last row of `fullDay` also gives `lk6`. No rows leave a sheet without such fields.
 */
function sheetOf(date: number, rows: readonly (readonly string[])[]): ExtRecord {
  const fields = rows.flatMap((row, at) =>
    row.map((text, column) => [`${['li', 'lc', 'la', 'lk'][column]}${at}`, text]),
  )
  return { k: 'ledger', at: `d:${dayOf(date)}`, pos: 'after', t: '1', ...Object.fromEntries(fields) }
}
