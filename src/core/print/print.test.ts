/*
 * Checks the path from a loose print request to the final pages, then the form's periods, the file
 * names and the layout and captions of shared pages. `printed` sends a request through
 * normalizing, planning and fitting to a planner, and squeezes the result into one line that a
 * table of cases can compare. Dates are fixed, so no result hangs on the clock. Expected texts are
 * Korean, except where one test switches the language and puts it back.
 */
import { expect, onTestFinished, test } from 'vitest'
import { newPagePlanRule, setHiddenWeekdays, setPagePlanRule } from '../page-plan/rules.ts'
import { extSet } from '../records/ext-bag.ts'
import { emptyPlannerData } from '../records/planner.ts'
import type { PlannerDraft } from '../records/types.ts'
import { shareLayout } from '../share/layout.ts'
import { shareCaptionWords } from '../share/words.ts'
import { setLanguage } from '../texts/translate.ts'
import { pdfFileName, userPdfFileName } from './names.ts'
import { currentPageRange, printPageCount, printRange, thisPeriodRange } from './period.ts'
import { fitPlanToPlanner, normalizePrintRequest, planPrint, type PrintRequest } from './plan.ts'

const today = '2026-03-11'
const book = { start: '2026-01-01' }

/** The pages in short, such as "03-02 03-02+1", and the number of sheets. */
function printed(asked: Partial<PrintRequest>, arrange: (data: PlannerDraft) => unknown = () => {}): string {
  // `asked` comes last and so overrides the defaults. Front matter is off here because normalizing
  // turns it on when it is left out.
  const request = normalizePrintRequest({ layout: 'dailyHalf', frontMatter: false, ...asked })!
  const plan = planPrint(request, today)
  // A refused plan yields its message, so refusals fit in the same table as page lists.
  if ('error' in plan) return plan.error
  const data = emptyPlannerData()
  arrange(data)
  // The counter claims two further sheets for whatever page it is asked about. A "+1" or "+2" in a
  // result therefore shows that the expansion asked, and its absence that it didn't.
  const { items, sheets } = fitPlanToPlanner(plan, data, book, request.inserts, () => 2)
  // The year is cut off, and slot 0 goes unmarked because the plan leaves it out for a day's own
  // page.
  const names = items.map((item) =>
    'day' in item
      ? item.day.slice(5) + (item.slot ? `:${item.slot}` : '') + (item.further ? `+${item.further}` : '')
      : item.front,
  )
  return `${names.join(' ')} / ${sheets}`
}

const weekendOff = (data: PlannerDraft) => setHiddenWeekdays(data, [6, 7])
const twoPageWeeks = (data: PlannerDraft) => extSet(data, 'looks', 'pages', { w2: 'diary' })
/**
 * The rule and the stored page carry the same `r`. The words go on after the second page, so the
 * further sheets are expected behind slot 1 and none between the two halves.
 */
function diaryOfTwo(data: PlannerDraft) {
  const r = '5A3B1E00-0000-4000-8000-000000000009'
  setPagePlanRule(data, r, newPagePlanRule({ k: 'diary', every: 'day', at: 'base' }, 0, '2026-01-01T00:00:00Z'))
  const page = { k: 'diary', at: `d:${today}`, pos: 'before', t: '2026-01-01T00:00:00Z', pp: 2, r }
  extSet(data, 'ins-2026-03', '5A3B1E00-0000-4000-8000-000000000008', page)
}

/**
 * Two notes before and one after put the day's own page third: slots -2, -1, 0 and 1, four pages
 * on two half-size sheets. The loop index serves both as the order and as the last digit of the
 * rule's id.
 */
function notesAround(data: PlannerDraft) {
  for (const [order, at] of (['before', 'before', 'after'] as const).entries())
    setPagePlanRule(
      data,
      `5A3B1E00-0000-4000-8000-00000000000${order}`,
      newPagePlanRule({ k: 'note', every: 'day', at }, order, '2026-01-01T00:00:00Z'),
    )
}

/**
 * The last case is one day over the limit: 2036-02-18 lies 3700 days after 2026-01-01, and both
 * ends count, which makes 3701. In the monthly case March falls on `today`, while the other months
 * fall on their first day.
 */
const cases: [name: string, asked: Partial<PrintRequest>, pages: string, arrange?: (data: PlannerDraft) => unknown][] =
  [
    [
      'a range backwards, behind cover and first page',
      { from: '2026-03-04', to: '2026-03-02', frontMatter: true },
      'cover motto 03-02 03-03 03-04 / 3',
    ],
    [
      'months, never with a cover, and this one on today',
      { layout: 'monthly', from: '2026-02-28', to: '2026-04-01', frontMatter: true },
      '02-01 03-11 04-01 / 3',
    ],
    ['Sunday and Monday as two weeks', { layout: 'weekly', from: '2026-03-08', to: '2026-03-09' }, '03-02 03-09 / 2'],
    [
      'them as one week from Sunday',
      { layout: 'weekly', from: '2026-03-08', to: '2026-03-09', weekStart: 'sunday' },
      '03-08 / 1',
    ],
    ['both pages of a week', { layout: 'weekly', from: today, to: today }, '03-09 03-09:1 / 2', twoPageWeeks],
    ['no hidden day', { from: '2026-03-06', to: '2026-03-09' }, '03-06 03-09 / 1', weekendOff],
    ['hidden days when there are no others', { from: '2026-03-07', to: '2026-03-08' }, '03-07 03-08 / 1', weekendOff],
    ['inserted pages in their order', { from: today, to: today }, '03-11:-2 03-11:-1 03-11 03-11:1 / 2', notesAround],
    [
      'the sheets on which a diary of two pages goes on, also without inserted pages',
      { from: today, to: today, inserts: false },
      '03-11 03-11:1 03-11:1+1 03-11:1+2 / 2',
      diaryOfTwo,
    ],
    ['none of them when asked so', { from: today, to: today, inserts: false }, '03-11 / 1', notesAround],
    ['nothing for a day that does not exist', { from: '2026-02-30', to: today }, '기간을 확인해 주세요.'],
    [
      'nothing for 3701 days',
      { from: '2026-01-01', to: '2036-02-18' },
      '한 번에 3700장까지 뽑을 수 있어요. 기간을 나눠 주세요.',
    ],
  ]
for (const [name, asked, pages, arrange] of cases)
  test(`a plan has ${name}`, () => expect(printed(asked, arrange)).toBe(pages))

test('the form counts the days that the plan keeps', () => {
  // Of March 2 to 8, the 3rd is hidden by its key and Saturday the 7th by its weekday, while
  // Sunday the 8th is excepted: five remain. The weekend of the 14th has nothing left, so both its
  // days count.
  const hidden = { hiddenKeys: ['2026-03-03', '2026-04-01'], weekendOff: { hide: [6, 7], except: ['2026-03-08'] } }
  expect([
    printPageCount('dailyA4', ['2026-03-02', '2026-03-08'], 'monday', hidden),
    printPageCount('dailyA4', ['2026-03-14', '2026-03-15'], 'monday', hidden),
    printPageCount('weekly', ['2026-03-02', '2026-03-08'], 'monday', hidden),
  ]).toEqual([5, 2, 1])
})

test('the periods of the form stay inside the planner', () => {
  // The planner starts one day before `today`, in the middle of a week and a month, so the week
  // from March 8 and the month from March 1 are both cut at the 10th.
  const range = printRange({ start: '2026-03-10' }, today)
  expect([
    range,
    thisPeriodRange('daily', today, range, 'sunday'),
    thisPeriodRange('monthly', today, range, 'monday'),
    currentPageRange('daily', { day: '2026-05-05', week: '2026-05-04', front: 'cover' }, range, 'monday'),
  ]).toEqual([
    { lo: '2026-03-10', hi: '2027-03-11' },
    ['2026-03-10', '2026-03-14'],
    ['2026-03-10', '2026-03-31'],
    ['2026-03-10', '2026-03-10'],
  ])
})

test('every name gives a file that can be saved, and a long one keeps its period', () => {
  expect(['C:\\docs\\My:Plan?.PDF', '', '../..'].map(userPdfFileName)).toEqual([
    'My-Plan-.pdf',
    'Quillmoor.pdf',
    'Quillmoor.pdf',
  ])
  expect(pdfFileName('monthly', 'a/b', '2026-03-31', '2026-01-01')).toBe('a-b 월간 202601-202603.pdf')
  // Sixty of either letter exceed the 165 bytes kept for a planner's name, at three and four UTF-8
  // bytes each. The pattern wants whole letters followed by the full period, even after the name
  // has passed through `userPdfFileName` again.
  for (const letter of ['가', '🌷']) {
    const name = userPdfFileName(pdfFileName('dailyHalf', letter.repeat(60), today, today))
    expect(name).toMatch(/^(가+|(🌷)+) 일간\(A4 반쪽\) 20260311-20260311\.pdf$/u)
    // Each escaped byte becomes one dot, so the length is the name's size in UTF-8 bytes. 150
    // tulips would be 600 bytes, so the limit on letters can't meet this bound alone.
    expect(encodeURI(userPdfFileName(letter.repeat(300))).replace(/%../g, '.').length).toBeLessThan(230)
  }
})

test('a shared page is centred with its rings, over a caption that names its days', () => {
  expect(shareLayout('9:16', 'daily')).toMatchObject({ x: 87, y: 168, caption: 1737, captionLeft: 57 })
  expect(shareLayout('3:4', 'weekly')).toMatchObject({ x: 72, y: 384, caption: 1061 })
  // The day and the week lie in different weeks on purpose: a caption built from the wrong field
  // would show another date.
  const page = { kind: 'daily', day: '2026-01-05', week: '2026-01-26', front: null } as const
  expect([
    shareCaptionWords(page, null, 'monday'),
    shareCaptionWords(page, 'm:2026-01', 'monday'),
    shareCaptionWords(page, 'w:bad', 'monday'),
    shareCaptionWords({ ...page, kind: 'weekly' }, null, 'monday'),
    shareCaptionWords({ ...page, kind: 'weekly', week: '2026-01-04' }, null, 'sunday'),
  ]).toEqual([
    '2026년 1월 5일 월요일',
    '2026년 1월',
    '2026년 1월 5일 월요일',
    '2026년 1월 26일 – 2월 1일',
    '2026년 1월 4일 – 10일',
  ])
  setLanguage('en')
  // Registered before the assertion, so the language goes back to Korean even when that fails; it
  // is shared by the whole module run.
  onTestFinished(() => setLanguage('ko'))
  expect([page, { ...page, kind: 'weekly' } as const].map((each) => shareCaptionWords(each, null, 'monday'))).toEqual([
    'Monday, January 5, 2026',
    'January 26 – February 1, 2026',
  ])
})
