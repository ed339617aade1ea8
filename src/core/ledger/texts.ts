// The words of the ledger's pages, tools and settings.
import { weekdayShortNamesMondayFirst } from '../calendar/date-texts.ts'
import { addDaysToKey, civilOfKey, isDayKey } from '../calendar/day-key.ts'
import type { DayKey, ExtRecord } from '../records/types.ts'
import { dayLabel, monthDaySlash, monthLabel } from '../texts/dates.ts'
import { textTable } from '../texts/text-table.ts'
import { currentLanguage } from '../texts/translate.ts'
import { type Currency, formatMoney } from './money.ts'
import { type LedgerSub, yearlyDate } from './payments.ts'
import { textOf } from './rows.ts'
import type { CategorySum, PeriodBudget } from './sums.ts'
import { WEEK_OF_MONTH_WORDS } from './words.ts'

/**
 * Each entry holds the Korean wording first and the English second, and both are filled from the
 * same values, so a placeholder renamed here has to be renamed in both strings and wherever the
 * text is asked for. English often needs more from a value than Korean does: "{n} row{n|s}"
 * carries a plural ending and "{d|ord}" an ordinal, where the Korean string takes the bare number.
 * Keys with a dot are families that share a stem and differ by a currency, a kind or a field, so a
 * new member of such a set needs its own entry here.
 */
export const ledgerText = textTable({
  'a11y.ledgerm': ['월간 가계부, {month}', 'Monthly Budget, {month}'],
  kindE: ['지출', 'Expense'],
  kindI: ['수입', 'Income'],

  // The sheet of a day
  ledgerItemHint: ['어디에 썼나요', 'What for'],
  ledgerCatHint: ['카테고리', 'Category'],
  ledgerAmountHint: ['금액', 'Amount'],
  ledgerBad: ['금액을 읽지 못했어요 — 숫자로 적어 주세요', 'Couldn’t read this amount — write it in numbers'],
  'ledgerMarks.KRW': [
    '금액을 읽지 못했어요 — 12,000처럼 적어 주세요',
    'Couldn’t read this amount — write it like 12,000',
  ],
  'ledgerMarks.USD': [
    '금액을 읽지 못했어요 — 1,234.50처럼 적어 주세요',
    'Couldn’t read this amount — write it like 1,234.50',
  ],
  'ledgerForeign.KRW': [
    '다른 통화라 세지 않았어요 — 원으로 적어 주세요',
    'This is another currency and isn’t counted — write it in won',
  ],
  'ledgerForeign.USD': [
    '다른 통화라 세지 않았어요 — 달러로 적어 주세요',
    'This is another currency and isn’t counted — write it in dollars',
  ],
  ledgerCents: [
    '원 단위로만 보여요 — 달러라면 가계부 설정에서 통화를 바꿔 주세요',
    'Only whole won are shown — if these are dollars, change the currency in the budget settings',
  ],
  'ledgerCounts.KRW': [
    '‘{name}’ 가계부는 다른 기기에서처럼 이제 원으로 세요. 적어 둔 금액을 확인해 주세요.',
    'The budget in “{name}” now counts in won, as on another device. Check the amounts that you wrote.',
  ],
  'ledgerCounts.USD': [
    '‘{name}’ 가계부는 다른 기기에서처럼 이제 달러로 세요. 적어 둔 금액을 확인해 주세요.',
    'The budget in “{name}” now counts in dollars, as on another device. Check the amounts that you wrote.',
  ],
  ledgerUncounted: [
    '‘{text}’ 줄에는 아직 금액이 없어요 — 금액 칸에 적어 주세요',
    '“{text}” has no amount yet — write it in the amount column',
  ],
  ledgerClearRow: ['이 줄 지우기', 'Clear this row'],
  ledgerKindTap: ['눌러서 + 수입 · − 지출', 'Tap: + income · − expense'],
  ledgerFull: [
    '여기에는 더 쓸 줄이 없어요 — 줄을 지우거나, 날짜 메뉴에서 일간 가계부를 한 장 더해 주세요',
    'No row left here — clear one, or add another Daily Budget from the date’s menu',
  ],
  ledgerHidden: [
    '빈 줄이 없어서 {n}줄이 보이지 않아요 — 합계에는 들어 있고, 빈 줄이 생기면 나타나요',
    'No room on this sheet for {n} row{n|s}, counted in the total and shown once a row is free',
  ],
  ledgerAutoAdd: ['+ 정기 결제 더하기', '+ Add a regular payment'],
  ledgerAutoTap: ['눌러서 이 정기 결제 고치기', 'Tap to edit this regular payment'],
  ledgerAutoMore: ['정기 {n}개 더', '{n} more payment{n|s}'],
  ledgerNoteHint: ['오늘 가계부에 한마디', 'A note on today’s spending'],
  ledgerNoBudget: ['월간 장에서 예산을 정하면 여기에 보여요', 'Set a budget on the monthly page to see it here'],
  budgetElsewhere: ['한 달 예산은 ‘가계부’로 만든 플래너에서 정해요', 'A month’s budget is set in a Budget Planner'],
  'bandTap.e': ['눌러서 지출 한 줄 적기', 'Tap to add an expense'],
  'bandTap.s': ['눌러서 저축 한 줄 적기', 'Tap to add a saving'],
  'bandTap.i': ['눌러서 수입 한 줄 적기', 'Tap to add income'],
  noSpendHint: ['눌러서 무지출 데이', 'Tap for a no-spend day'],
  noSpendSpent: [
    '이 날에는 쓴 돈이 있어서 무지출로 세지 않아요',
    'Money was spent on this day, so it doesn’t count as a no-spend day',
  ],
  savedText: ['저축 {amount}', 'Saved {amount}'],
  gaugeText: ['이번 달 {used} / {cap}', 'This month {used} / {cap}'],

  // Regular payments
  ledgerManage: ['정기 결제 · 설정', 'Regular payments · settings'],
  ledgerNoSubs: [
    '정기 결제가 없어요 — 정기 결제 · 설정에서 더해요',
    'No regular payments — add them in Regular payments · settings',
  ],
  subWeekly: ['매주 {wd}', 'Every {wd}'],
  subMonthly: ['매월 {d}일', 'Monthly · {d}'],
  subYearly: ['매년 {m}월 {d}일', 'Yearly · {m}/{d}'],
  subSplit: ['나눠서', 'Split'],
  subOnce: ['결제일에', 'On the day'],
  subPaused: ['멈춤', 'Paused'],
  subNext: ['다음 {date}', 'Next {date}'],
  subTotal: ['합계', 'Total'],
  subList: ['정기 결제', 'Regular payments'],
  subAdd: ['정기 결제 더하기', 'Add a regular payment'],
  subEditTitle: ['정기 결제 고치기', 'Edit a regular payment'],
  subEdit: ['고치기', 'Edit'],
  subPause: ['멈추기', 'Pause'],
  subResume: ['다시 쓰기', 'Resume'],
  subDelete: ['지우기', 'Delete'],
  pastChanged: [
    '‘{name}’의 {to}까지 금액도 바뀌었어요 ({before} → {after}).',
    '“{name}” also changed for the days up to {to} ({before} → {after}).',
  ],
  pastDeleted: [
    '‘{name}’의 지난 금액 {before}도 가계부에서 빠졌어요. 멈추면 지난 금액은 남아요.',
    'The {before} for “{name}” so far is gone from the ledger, too. A paused payment keeps its past.',
  ],
  pauseInstead: ['지우지 않고 멈추기', 'Pause Instead'],
  subName: ['이름', 'Name'],
  subNameHint: ['예: 유튜브 프리미엄', 'e.g. Netflix'],
  subAmount: ['금액', 'Amount'],
  subKind: ['종류', 'Type'],
  subWhen: ['언제', 'When'],
  subEvery: ['주기', 'Repeats'],
  subEveryW: ['매주', 'Weekly'],
  subEveryM: ['매월', 'Monthly'],
  subEveryY: ['매년', 'Yearly'],
  subOn: ['결제일', 'Payment day'],
  subMonthN: ['{m}월', '{m|month}'],
  subFrom: ['시작', 'Starts'],
  subTo: ['끝', 'Ends'],
  subNoEnd: ['끝 없음', 'No end'],
  subMore: ['카테고리 · 반영', 'Category · counting'],
  subCat: ['카테고리', 'Category'],
  subNoCat: ['없음', 'None'],
  subMode: ['반영', 'Counted'],
  subModeOnce: ['결제일에 한 번에', 'All on the payment day'],
  subModeSplit: ['하루 단위로 나눠서', 'Split across the days'],
  'subErr.name': ['이름을 적어 주세요', 'Add a name'],
  'subErr.amount': ['금액을 0보다 크게 적어 주세요', 'Enter an amount above 0'],
  'subErr.to': ['끝 날은 시작 날 뒤로 골라 주세요', 'Pick an end date after the start'],
  'subErr.on': ['결제일을 다시 골라 주세요', 'Pick the payment day again'],
  'subErr.from': ['시작 날을 골라 주세요', 'Pick a start date'],
  notSaved: [
    '저장하지 못했어요. 지금은 이 플래너에 쓸 수 없어요.',
    'Nothing was saved. This planner can’t be written in right now.',
  ],

  // Settings and categories
  cfgTitle: ['가계부 설정', 'Budget settings'],
  cfgOpen: ['시작 잔액', 'Starting balance'],
  cfgFrom: ['시작 날', 'Start day'],
  cfgSaveGoal: ['저축 목표 (달마다)', 'Savings goal (monthly)'],
  budgetNote: [
    '예산은 월간 장에서 정해요 — 주 예산은 그 주의 날 수만큼 나눠요',
    'Set the budget on the monthly page — each week gets its share by days',
  ],
  cfgCurrency: ['통화', 'Currency'],
  curKRW: ['원 (₩)', 'Won (₩)'],
  curUSD: ['달러 ($)', 'Dollar ($)'],
  cfgCats: ['카테고리', 'Categories'],
  cfgCatAdd: ['카테고리 더하기', 'Add a category'],
  cfgCatBudget: ['달 예산', 'Monthly budget'],
  budgetOf: ['{month} 예산 {amount}', 'Budget for {month} {amount}'],
  weekBudget: ['주 예산', 'Weekly budget'],
  catManageTitle: ['카테고리 관리', 'Categories'],
  catName: ['카테고리 이름', 'Category name'],
  catTaken: ['"{name}" — 이미 있는 이름이에요', '“{name}” is already in the list'],
  catColor: ['색', 'Color'],
  catUp: ['위로', 'Move up'],
  catDown: ['아래로', 'Move down'],
  catDelete: ['지우기', 'Delete'],
  catKeepNote: [
    '이름을 바꾸거나 지워도 이미 적은 줄은 예전 이름 그대로예요',
    'Rows already written keep the old name when you rename or delete one',
  ],
  pasteLeft: ['남은 {n}줄은 빈 줄이 없어서 넣지 못했어요', '{n} row{n|s} found no empty line'],
  catSaving: ['쓴 돈이 아니라 저축으로 세요', 'Counts as savings, not as spending'],
  ledgerNoCat: ['미분류', 'Uncategorized'],
  ledgerMore: ['그 밖 {n}', '{n} more'],
  save: ['저장', 'Save'],
  cancel: ['취소', 'Cancel'],
  close: ['닫기', 'Close'],
  done: ['완료', 'Done'],

  // Tools
  ledgerPen: ['글자 색 펜', 'Text color pen'],
  ledgerCatTool: ['카테고리 {name}', 'Category {name}'],
  ledgerCatToolHint: [
    '골라서 줄의 카테고리 칸을 누르면 들어가요',
    'Pick it, then tap the Category column of a row to file it there',
  ],
  ledgerCatToolTap: ['이제 줄의 카테고리 칸을 누르면 들어가요', 'Now tap the Category column of a row'],
  ledgerCatManage: ['관리', 'Manage'],
  'pen.red': ['빨강', 'Red'],
  'pen.orange': ['주황', 'Orange'],
  'pen.mustard': ['겨자', 'Mustard'],
  'pen.green': ['초록', 'Green'],
  'pen.teal': ['청록', 'Teal'],
  'pen.blue': ['파랑', 'Blue'],
  'pen.purple': ['보라', 'Purple'],
  'pen.pink': ['분홍', 'Pink'],

  // The week
  weekHead: ['WEEK {n} · {MONTH}', 'WEEK {n} · {MONTH}'],
  weekSub: ['{y}년 {m}월 {n}째 주', '{m|month} {y} · week {n}'],
  dailyAvg: ['7일로 나눈 하루 평균 {amount}', '{amount} a day over 7 days'],
  spentTo: ['{d}일까지 {amount}', '{amount} by the {d|ord}'],
  daysOf: ['{n}일', '{n} day{n|s}'],
  ofDays: ['/ {n}일', '/ {n}'],
  overBy: ['{amount} 초과', '{amount} over'],
  weekLeft: ['{amount} 남음', '{amount} left'],
  weekUsed: ['{amount} 씀 · {pct}%', '{amount} spent · {pct}%'],
  noSpendWord: ['무지출', 'No spend'],
  oneHint: ['이번 주 한 줄', 'One line about this week'],

  // The month
  calSub: ['{y} · 가계부 달력', '{y} · Budget calendar'],
  mcSched: ['일정 + 금액', 'Plans + amounts'],
  mcAmt: ['금액만', 'Amounts only'],
  wkHead: ['주간 합계', 'WEEK'],
  wkSpent: ['지출', 'Spent'],
  wkIncome: ['수입', 'Income'],
  wkLeft: ['남음', 'Left'],
  wkOver: ['초과', 'Over'],
  noSpendDays: ['무지출 {n}일', '{n} no-spend day{n|s}'],
  budgetSet: ['예산 정하기', 'Set budget'],
  budgetUsedPct: ['{pct}% 씀', '{pct}% used'],
  monthTitle: ['{m}월 가계부', '{m|month} Budget'],
  asOf: ['{y} {MONTH} · {d}일 기준', '{y} {MONTH} · as of the {d|ord}'],
  countedTo: ['{d}일 기준', 'As of the {d|ord}'],
  countedFrom: ['1일부터 합산', 'Counts from the 1st'],
  countedWhole: ['한 달 전체 합산', 'Counts the whole month'],
  usedLine: [
    '이번 달 {pct}% 썼어요 — 달은 {mpct}% 지났어요 (오늘 {d}일)',
    'Used {pct}% this month — {mpct}% of the month gone (today {d})',
  ],
  usedLineAll: ['이번 달 {pct}% 썼어요', 'Used {pct}% this month'],
  balanceFrom: ['{from}부터 {to}까지의 잔액', 'Balance from {from} to {to}'],
  nextHint: ['다음 달에 바꿀 한 가지', 'One thing to change next month'],
  fixedM: ['{d}일', 'Day {d}'],
  fixedHint: ['눌러서 냈음', 'Tap when paid'],
  fixedMore: ['+{n}개 더', '+{n} more'],
  fixedAll: ['이번 달 고정지출 {n}개', '{n} fixed payment{n|s} this month'],
  paidSum: ['낸 것 {amount}', 'Paid {amount}'],
  leftSum: ['{amount} 남음', '{amount} to pay'],
})

/** Something that was entered in the record of that id, or in a line of a list, with what it belongs to. */
export function ledgerEntryText(id: string, field: string, record: ExtRecord, currency: Currency): string {
  // The record is loosely typed, so the value may be a number, a string, a day key or nothing. The
  // next lines prepare one reading for each case, and the branches below pick the one that suits
  // the field.
  const value = record[field]
  // Every number is taken for money here. A numeric field that is not an amount, such as the
  // payment day of a regular payment, needs its own wording further down, or it would be shown as
  // a sum.
  const said = typeof value === 'number' ? formatMoney(value, currency) : textOf(value)
  // Stays empty when the value is not a day key, which lets later lines use it as a test for
  // whether there is a date to show.
  const day = isDayKey(value) ? dayLabel(value) : ''
  // Built ahead because two branches end in it: a category's line, which puts the category's name
  // in front, and the monthly budget in the settings, which stands alone.
  const budget = `${ledgerText('cfgCatBudget')} ${said}`
  if (record.k === 'sub') {
    // The whole table is built whichever field is asked for, so the schedule and the mode are
    // worked out from the record even when only its start day is wanted. Both "every" and "on"
    // give the full schedule, since a payment day of 3 means nothing until it is known whether it
    // counts weekdays or days of a month.
    const texts: Readonly<Record<string, string>> = {
      every: subScheduleText(record as unknown as Schedule),
      on: subScheduleText(record as unknown as Schedule),
      from: `${ledgerText('subFrom')} ${day}`,
      to: `${ledgerText('subTo')} ${day}`,
      off: `${ledgerText('subPaused')} ${day}`,
      kind: ledgerText(value === 'i' ? 'kindI' : 'kindE'),
      mode: subModeText(record as unknown as LedgerSub),
    }
    // Fields without an entry in the table fall back to the plain reading, so a number comes out
    // as money and a string as it was written. The payment's name goes in front to tell which one
    // is meant.
    return `${textOf(record.name)} ${texts[field] ?? said}`
  }
  // The day is added only if the value is one. Filtering out empty parts keeps a stray space from
  // appearing when the text or the day is missing.
  if (record.k === 'task') return [textOf(record.text), day].filter(Boolean).join(' ')
  // This is tested before the id is looked at, so a field "b" is worded as a category's budget
  // whatever record it sits in.
  if (field === 'b') return `${textOf(record.n)} ${budget}`
  // An id such as "m-2031-04" yields "2031" and "04", and Number() turns the latter into 4 for the
  // month's label. Any other id gives null, which the empty array replaces, so that month is
  // undefined and the next line is passed over.
  const [, year, month] = /^m-(\d+)-(\d+)$/.exec(id) ?? []
  if (month) return ledgerText('budgetOf', { month: monthLabel(Number(year), Number(month)), amount: said })
  if (field === 'mb') return budget
  // What is left belongs to the settings. A field that the table does not know is labelled as the
  // starting balance.
  const label = ({ open: 'cfgOpen', from: 'cfgFrom', sg: 'cfgSaveGoal', wb: 'weekBudget' } as const)[field] ?? 'cfgOpen'
  // A date wins over the plain reading, so the start day is shown as a day label and the amounts
  // as money.
  return `${ledgerText(label)} ${day || said}`
}

/**
 * Only these two fields are needed to word a schedule, so a full payment fits as well as a record
 * that is still being looked at field by field.
 */
type Schedule = Pick<LedgerSub, 'every' | 'on'>

/**
 * What "on" means depends on "every": a weekday for weekly payments, the day of the month for
 * monthly ones, and for yearly ones a single number that yearlyDate splits into month and day.
 */
export function subScheduleText({ every, on }: Schedule): string {
  // Weekdays count from 1 for Monday, while the list of names starts at 0: 1 picks Monday and 7
  // picks Sunday. A number outside 1 to 7 would find no name, and the assertion would hide that
  // from the type checker.
  if (every === 'w') return ledgerText('subWeekly', { wd: weekdayShortNamesMondayFirst()[on - 1]! })
  // This runs for monthly schedules too, but its result is used only for yearly ones; the monthly
  // text takes "on" as it is.
  const [m, d] = yearlyDate(on)
  return every === 'm' ? ledgerText('subMonthly', { d: on }) : ledgerText('subYearly', { m, d })
}

/**
 * A shorter form than subScheduleText gives, for monthly and yearly payments. In English, a
 * monthly payment on the 5th reads "Day 5" instead of "Monthly · 5", and a yearly one on March 15
 * is just "3/15". Weekly payments keep the same wording in both.
 */
export function fixedScheduleText(sub: Schedule): string {
  if (sub.every === 'w') return subScheduleText(sub)
  return sub.every === 'm' ? ledgerText('fixedM', { d: sub.on }) : yearlyDate(sub.on).join('/')
}

/**
 * Any mode but "split" reads as counted on the payment day, a missing one included.
 */
export const subModeText = ({ mode }: Pick<LedgerSub, 'mode'>): string =>
  ledgerText(mode === 'split' ? 'subSplit' : 'subOnce')

/** "11.30 – 12.6" */
export const daySpanText = (first: DayKey, last: DayKey): string =>
  [first, last].map((day) => monthDaySlash(day).replace('/', '.')).join(' – ')

/** Names the days that a budget is for, where the others of the week have none. */
export const ofBudgetDays = ({ only }: PeriodBudget, said: string): string =>
  only ? `${daySpanText(...only)}: ${said}` : said

/** What a balance has counted; a first day long ago is named by its month and year. */
export function balanceText(first: DayKey | null, last: DayKey): string {
  // Without a first day, or with one that lies after the last, there is no span to name, so only
  // the label of the starting balance is returned. Day keys compare as text in date order. A first
  // day equal to the last still counts as a span.
  if (first === null || first > last) return ledgerText('cfgOpen')
  const [year, month] = civilOfKey(first)!
  // The full date is used while the last day is less than 365 days after the first. From
  // 2031-01-01, a balance to 2031-12-31 still names the day; one to 2032-01-01 names only January
  // 2031.
  const from = addDaysToKey(first, 365) > last ? dayLabel(first) : monthLabel(year, month)
  return ledgerText('balanceFrom', { from, to: dayLabel(last) })
}

/**
 * The count is tested before the name because topCategories leaves the name of its combined entry
 * empty, and that entry would otherwise read as uncategorized. With 10 sums and 6 places, the
 * first 5 keep their names and the last entry reads "5 more".
 */
export const categorySumName = ({ name, more }: CategorySum): string =>
  more ? ledgerText('ledgerMore', { n: more }) : name || ledgerText('ledgerNoCat')

export function weekOfMonthText(y: number, m: number, week: number): string {
  // Korean takes a word for the week's position from a list that starts at 0, hence the minus one;
  // any other language gets the number itself. Weeks therefore count from 1, and one beyond the
  // end of the list would have no word.
  return ledgerText('weekSub', { y, m, n: currentLanguage() === 'ko' ? WEEK_OF_MONTH_WORDS[week - 1]! : week })
}
