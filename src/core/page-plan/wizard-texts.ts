// What the wizard says while a planner is made or arranged.
import { groupBy } from '../base/lists.ts'
import { weekdayLongNames, weekdayShortNamesMondayFirst } from '../calendar/date-texts.ts'
import { isoWeekdayOrder, type WeekStartNumber } from '../calendar/weeks.ts'
import { insertName } from '../inserts/catalog-texts.ts'
import { textTable } from '../texts/text-table.ts'
import { pageKindName } from './kind-names.ts'
import { type InsertCard, type InsertPlacement, PAGES_AT_THE_END, type PagePlan } from './page-plan.ts'
import { ISO_WEEKDAYS } from './rules.ts'

/**
 * Rows hold Korean first, then English, with names in braces filled in by the caller. Some keys
 * are put together in code: insertPlaceText joins a prefix and a place, so a new place needs a row
 * under 'place.'. The endings under 'unseen.' include the names that unseenWriting returns.
 * Numbers such as 4 inserts, 12 rules, 5 pages or step 5 are written into the words, so a change
 * to one of them must be made here in both languages. Korean rows such as placeAsk carry both
 * forms of a particle, because the right one depends on the last sound of the name.
 */
export const wizardText = textTable(
  {
    loading: ['불러오는 중…', 'Loading…'],

    'step.start': ['시작', 'Start'],
    'step.days': ['요일', 'Days'],
    'step.week': ['주간', 'Week'],
    'step.month': ['월간', 'Month'],
    'step.inserts': ['속지 규칙', 'Insert rules'],
    'step.cover': ['표지', 'Cover'],
    'step.preview': ['보기', 'Preview'],
    'title.start': ['어떤 플래너로 시작할까요?', 'Which planner do you want to start from?'],
    'title.days': ['요일마다 어떤 장을 쓸까요?', 'Which page for each day?'],
    'title.week': ['주간 장은 어떤 모양으로 할까요?', 'How should the week pages look?'],
    'title.month': ['월간 장은 어떤 모양으로 할까요?', 'How should the month pages look?'],
    'title.inserts': ['속지 규칙 — 사이사이에 어떤 장을 끼울까요?', 'Insert rules — which pages go in between?'],
    'title.cover': ['표지를 꾸며요', 'Make the cover'],
    'title.preview': ['이렇게 만들어져요', 'Here’s your planner'],
    'title.previewEdit': ['이렇게 바뀌어요', 'Here’s what changes'],
    'title.calendar': ['캘린더 보기', 'Calendar'],
    'sub.start': [
      '비슷한 것을 하나 고르세요. 다음 단계에서 마음대로 바꿀 수 있어요.',
      'Pick the closest one. You can change everything in the next steps.',
    ],
    'sub.days': [
      '요일을 누르면 장을 고를 수 있어요. 쉬는 요일도 여기서 정해요.',
      'Tap a day to choose its page. Days off are set here too.',
    ],
    'sub.week': ['이 플래너의 주간 장 모양이에요.', 'The look of this planner’s week pages.'],
    'sub.weekEdit': [
      '이 플래너의 주간 장 모양이에요. 적은 내용은 그대로이고 모양만 바뀌어요.',
      'The look of this planner’s week pages. What you wrote stays — only the look changes.',
    ],
    'sub.month': ['이 플래너의 월간 장 모양이에요.', 'The look of this planner’s month pages.'],
    'sub.monthEdit': [
      '이 플래너의 월간 장 모양이에요. 적은 내용은 그대로이고 모양만 바뀌어요.',
      'The look of this planner’s month pages. What you wrote stays — only the look changes.',
    ],
    'sub.inserts': [
      '카드를 누르면 넣을 자리를 골라요. 아래 줄에서 실제 차례를 바로 봐요.',
      'Tap a card to choose where it goes. The row below shows the real order.',
    ],
    'sub.cover': [
      '이름과 기간을 정하고, 아래에서 표지를 바로 꾸며요. 사진 · 바탕 · 제목 · 글 · 스티커 모두 여기서.',
      'Set the name and dates, then decorate the cover right here — photos, background, title, text and stickers.',
    ],
    'sub.preview': ['넘겨 보면서 확인하고, 마음에 들면 만들어요.', 'Flip through it, and create it when you like it.'],
    'sub.previewEdit': [
      '오늘부터 들어가요. 이미 쓴 장은 그대로예요.',
      'Changes start today. Pages you already wrote stay as they are.',
    ],
    'sub.calendar': [
      '고른 캘린더의 일정이 그 날의 할 일로 들어와요. 로그인은 필요 없어요.',
      'Events in the calendars you choose come in as tasks on their day. No sign-in needed.',
    ],

    picked: ['지금까지 고른 것', 'Your choices'],
    pickedEdit: ['이 플래너', 'This planner'],
    pickedHint: ['언제든 이전 단계로 돌아가 고칠 수 있어요.', 'You can go back to any step at any time.'],
    changedFromToday: [
      '바꾼 것은 오늘부터 들어가요. 이미 쓴 장은 그대로예요.',
      'Changes start today. Pages you already wrote stay.',
    ],
    sideBlank: ['빈 플래너', 'Blank planner'],
    sideDecorated: ['꾸민 표지', 'Decorated cover'],
    sidePreview: ['넘겨 보고 만들기', 'Flip through, then create'],
    sidePreviewEdit: ['넘겨 보고 저장하기', 'Flip through, then save'],

    back: ['이전', 'Back'],
    next: ['다음', 'Next'],
    close: ['닫기', 'Close'],
    create: ['만들고 펼치기', 'Create and Open'],
    save: ['저장하기', 'Save'],
    discardAsk: ['바꾼 것을 저장하지 않고 닫을까요?', 'Close without saving your changes?'],
    discard: ['저장하지 않기', 'Don’t Save'],
    keep: ['계속 고치기', 'Keep Editing'],

    'tpl.basic': ['기본 플래너', 'Daily Planner'],
    'tpl.diary': ['다이어리', 'Diary'],
    'tpl.work': ['업무일지', 'Work Log'],
    'tpl.tlog': ['타임로그 플래너', 'Time Log Planner'],
    'tpl.ledger': ['가계부', 'Budget Planner'],
    'tpl.notes': ['나만의 노트', 'My Notebook'],
    'tplHint.basic': ['매일 한 장 · 할 일 + 타임테이블', 'One page a day · tasks + timetable'],
    'tplHint.diary': ['매일 일기장 · 주간 일기 · 월간 일정', 'Diary every day · weekly diary · monthly events'],
    'tplHint.work': ['평일만 · 체크리스트 · 주간 계획', 'Weekdays only · checklist · week plan'],
    'tplHint.tlog': ['시간 기록 · 할 일 · 주간 계획', 'Time log · tasks · week plan'],
    'tplHint.ledger': [
      '하루 지출 · 주간 · 월간 합계 · 정기 결제',
      'Daily spending · week · month totals · regular payments',
    ],
    'tplHint.notes': ['요일마다 다른 장 · 줄 · 그리드', 'Different pages each day · lined · grid'],
    startBlank: ['빈 플래너로 직접', 'Start from a blank planner'],
    shapeOnly: ['모양만 가져와요. 예시 글은 넣지 않아요.', 'Only the layout is copied — no sample writing.'],

    'quick.same': ['매일 같게', 'Same every day'],
    'quick.weekdays': ['평일만', 'Weekdays only'],
    'quick.perDay': ['요일마다 다르게', 'Each day different'],
    weekdays: ['{names}요일', '{names}'],
    dayPick: ['{day}에 쓸 장', 'Page for {day}'],
    'dayPick.same': ['모든 날', 'every day'],
    'dayPick.weekdays': ['평일', 'weekdays'],
    dayOff: ['{day}은 쉬는 날로', '{day} off'],
    dayOffHint: ['일간에서 빠지고 할 일은 다음 날로', 'Left out of the daily pages; its tasks move to the next day'],
    offTag: ['쉬어요', 'Off'],
    offAsk: ['{days}을(를) 끌까요?', 'Turn off {days}?'],
    offAskBody: [
      '적은 장이 {n}장 있어요. 적은 장은 그대로 남고, 빈 장만 일간에서 빠져요.',
      'You wrote on {n} of those pages. What you wrote stays; only the empty pages leave the daily pages.',
    ],
    offEarlier: [
      '이미 지나간 {days}도, 비어 있으면 일간에서 함께 빠져요.',
      'Earlier pages for {days} leave the daily pages too where they are empty.',
    ],
    offRepeats: [
      '쉬는 날에는 반복 할 일을 적지 않아요: {tasks}',
      'Repeating tasks aren’t written on days off: {tasks}',
    ],
    insertsLater: [
      '하루에 장을 더 끼우는 건 5단계 (속지 규칙) 에서',
      'Add more pages to a day in step 5 (Insert rules)',
    ],

    weekly: ['주간 장', 'Week pages'],
    monthly: ['월간 장', 'Month pages'],
    noWeekly: ['이 플래너는 주간 장 없이 써요', 'This planner has no week pages'],
    'w.todo': ['할 일 주간', 'Tasks week'],
    'w.diary': ['일기 주간', 'Diary week'],
    'w.both': ['할 일 + 일기', 'Tasks + diary'],
    'w.none': ['주간 없음', 'No week pages'],
    'w.ledger': ['가계부 주간', 'Weekly Budget'],
    nowUsed: ['{hint} (지금)', '{hint} (now)'],
    'wHint.todo': ['할 일 + 타임테이블', 'Tasks + timetable'],
    'wHint.diary': ['요일 칸에 일기 · 날씨 · 기분', 'Diary · weather · mood for each day'],
    'wHint.both': ['매주 할 일 주간 다음 장에 일기 주간', 'Each week: a tasks week, then a diary week'],
    'wHint.none': ['일간 · 월간만 써요', 'Daily and monthly only'],
    'wHint.ledger': ['요일마다 쓴 돈 · 무지출 · 주 예산', 'Spending by day · no-spend days · week budget'],
    'mv.two': ['2쪽 (달력 + 정리)', '2 pages (calendar + summary)'],
    'mv.sum': ['정리만', 'Summary only'],
    'm.todo': ['할 일 월간', 'Tasks month'],
    'm.events': ['일정만', 'Events only'],
    'm.ledger': ['가계부 월간', 'Monthly Budget'],
    'mHint.todo': ['날마다 할 일', 'Tasks for each day'],
    'mHint.events': ['일정 제목 · 여러 날은 막대', 'Event titles · bars for several days'],
    'mHint.ledger': ['달력 + 정리 · 고정지출 · 저축', 'Calendar + summary · fixed costs · savings'],
    unseen: [
      '고른 모양에서는 {what}이(가) 보이지 않아요. 적은 것은 지워지지 않고, 모양을 되돌리면 다시 보여요.',
      'Not shown in the look you chose: {what}. Nothing is deleted; change the look back to see it again.',
    ],
    unseenAsk: ['장의 모양을 바꿀까요?', 'Change the look of the pages?'],
    'unseen.times': ['할 일에 적은 시간', 'times of tasks'],
    'unseen.memo': ['타임로그 MEMO', 'time log memos'],
    'unseen.links': ['링크', 'links'],
    'unseen.goals': ['주 목표와 돌아보기', 'weekly goals and reviews'],
    'unseen.diary': ['주간 일기', 'weekly diary'],
    'unseen.weekBudget': ['가계부 주간의 한 줄', 'weekly budget notes'],
    'unseen.onWeeks': ['주간 장의 메모지와 스티커', 'pads and stickers on week pages'],
    'unseen.events': ['월간 일정', 'monthly events'],
    'unseen.monthPlan': ['달 계획', 'month plans'],
    'unseen.payments': ['정기 결제', 'regular payments'],
    'unseen.monthBudget': ['가계부 월간의 메모', 'monthly budget notes'],

    add: ['넣기', 'Add'],
    remove: ['빼기', 'Remove'],
    placeAsk: ['{name}을(를) 어디에?', 'Where should {name} go?'],
    placeApply: ['이렇게 넣기', 'Add Here'],
    fewerPages: ['5장 줄이기', '5 pages fewer'],
    morePages: ['5장 늘리기', '5 pages more'],
    'place.dayAfter': ['매일 그 날 뒤', 'After every day'],
    'place.wdAfter': ['요일 골라 뒤', 'After chosen days'],
    'place.weekBefore': ['매주 시작 앞', 'Start of every week'],
    'place.weekAfter': ['매주 끝', 'End of every week'],
    'place.monthFirst': ['매달 첫 장', 'First page of every month'],
    'place.monthLast': ['매달 끝', 'End of every month'],
    'place.bookEnd': ['책 끝에 몇 장', 'Pages at the back'],
    comesWithEnd: [
      '책 끝의 속지는 종료일을 정하면 나와요. 지금은 종료일이 없어요.',
      'Pages at the back come once there is an end date. There is none now.',
    ],
    'card.ledger': ['가계부', 'Budget'],
    'ledger.dayAfter': ['일간 가계부 · 매일 그 날 뒤', 'Daily Budget · after every day'],
    'ledger.wdAfter': ['일간 가계부 · 요일 골라 뒤', 'Daily Budget · after chosen days'],
    'chip.wdAfter': ['{days} 뒤', 'After {days}'],
    'chip.bookEnd': ['책 끝에 {n}장', '{n} at the back'],
    weekRow: ['한 주에 이렇게 들어가요', 'How one week looks'],
    advanced: ['고급 — 모든 규칙', 'Advanced — all rules'],
    advancedN: ['고급 — 모든 규칙 ({n}개 더)', 'Advanced — all rules ({n} more)'],

    coverName: ['이름', 'Name'],
    coverStart: ['시작일', 'Starts'],
    coverEnd: ['종료일', 'Ends'],
    coverNoEnd: ['종료일 없음', 'No end date'],
    coverMore: ['기간 · 색', 'Dates · color'],
    coverColor: ['색', 'Color'],

    flip: ['넘겨 보기 · {a} / {n}', 'Flip through · {a} / {n}'],
    pageBefore: ['이전 장', 'Previous page'],
    pageAfter: ['다음 장', 'Next page'],

    'limit.bundle': ['하루에 속지는 4장까지예요', 'Up to 4 inserts a day'],
    'limit.rules': ['규칙은 12개까지예요', 'Up to 12 rules'],
    'limit.allOff': ['모든 요일을 끌 수는 없어요.', 'At least one day has to stay.'],
    notSaved: ['저장하지 못했어요. 한 번 더 눌러 주세요.', 'Couldn’t save. Please press it once more.'],
    notMade: ['플래너를 만들지 못했어요. 한 번 더 눌러 주세요.', 'Couldn’t make the planner. Please tap once more.'],
    notRead: ['플래너를 읽지 못했어요.', 'Couldn’t read the planner.'],
    otherOpen: [
      '다른 플래너가 펼쳐져 있어서 저장하지 못했어요. 이 플래너를 다시 펼친 뒤 저장해 주세요.',
      'Another planner is open, so this wasn’t saved. Open this planner again, then save.',
    ],
  },
  { particles: true },
)

/**
 * Weekdays count from 1 for Monday to 7 for Sunday, while the list starts at 0: weekday 3 reads
 * entry 2, Wednesday. A number outside 1 to 7 finds no entry and gives an empty string.
 */
export const weekdayShort = (weekday: number): string => weekdayShortNamesMondayFirst()[weekday - 1] ?? ''

/** "월 · 수요일", "Mon · Wed"; one day alone has its whole name. */
export function weekdayListText(weekdays: readonly number[], weekStart: WeekStartNumber = 1): string {
  // Filtering the ordered week, rather than the given list, sets the order and drops duplicates:
  // [3, 1, 3] with Monday first becomes [1, 3]. The order in which days were picked therefore
  // never reaches the text.
  const days = isoWeekdayOrder(weekStart).filter((weekday) => weekdays.includes(weekday))
  // The long names start with Sunday, unlike the short ones, so the remainder turns 7 into 0 and
  // leaves 1 to 6 as they are. One day is returned here because the row below would add its own
  // ending to a short name.
  if (days.length === 1) return weekdayLongNames()[days[0]! % 7]!
  // In Korean the ending 요일 is written once, after the last name: [1, 3] gives "월 · 수요일". English
  // has the bare names, "Mon · Wed".
  return wizardText('weekdays', { names: days.map(weekdayShort).join(' · ') })
}

/**
 * Sums up the week of a plan in one line, days with the same page together and days off at the
 * end. The 'work' template has tasks pages with 6 and 7 off, which makes two groups: Monday to
 * Friday with the name of the tasks page, then Saturday and Sunday with the offTag text.
 */
export function daysSummary({ base, off }: PagePlan, weekStart: WeekStartNumber): string {
  // A day off still has a face in base, so it must be taken out first, or it would be listed
  // twice: under its page and as off.
  const shown = ISO_WEEKDAYS.filter((weekday) => !off.includes(weekday))
  // Groups go by the name of the page, not by its kind, so kinds with an equal name would merge.
  // Days need not be neighbours to share a group. The walk follows ISO_WEEKDAYS whatever the week
  // start is; weekStart only orders the days within a group.
  const groups = [...groupBy(shown, (weekday) => pageKindName(base[weekday - 1]!))]
  // Added after grouping so that days off come last. The copy keeps the plan's own array out of
  // the groups.
  if (off.length) groups.push([wizardText('offTag'), [...off]])
  // A single group covers the whole week, so listing its days would add nothing: seven daily pages
  // give just the page name. There is at least one group, since an empty off leaves all weekdays
  // shown.
  if (groups.length === 1) return groups[0]![0]
  // The same dot parts days and groups; the name after each list of days marks where a group ends.
  return groups.map(([name, days]) => `${weekdayListText(days, weekStart)} ${name}`).join(' · ')
}

/**
 * The ledger card has its own row here, and the other cards take their name from the catalog of
 * inserts.
 */
export const insertCardName = (card: InsertCard): string =>
  card === 'ledger' ? wizardText('card.ledger') : insertName(card)

/**
 * For the ledger after a day, the text names the insert as well as the place, "Daily Budget ·
 * after every day". Otherwise it gives the place alone.
 */
export function insertPlaceText({ card, place }: InsertPlacement): string {
  // Only these two places have a row under 'ledger.', so both this test and the table must change
  // if another is added. A ledger placed elsewhere, such as monthLast, uses the common 'place.'
  // row.
  const isDailyLedger = card === 'ledger' && (place === 'dayAfter' || place === 'wdAfter')
  return wizardText(isDailyLedger ? `ledger.${place}` : `place.${place}`)
}

/**
 * A short form of insertPlaceText that fills in the chosen days or the number of pages where the
 * placement has them.
 */
export function insertChipText(pick: InsertPlacement, weekStart: WeekStartNumber): string {
  // This comes before any look at the card, so a ledger after chosen days also shows its days and
  // not the 'ledger.wdAfter' row. With wd [2, 4] and Monday first the text is "After Tue · Thu".
  if (pick.place === 'wdAfter') return wizardText('chip.wdAfter', { days: weekdayListText(pick.wd ?? [], weekStart) })
  // The usual number stands in only when n is missing; a stored 0 would be shown as 0.
  if (pick.place === 'bookEnd') return wizardText('chip.bookEnd', { n: pick.n ?? PAGES_AT_THE_END })
  // What is left has no days or number to show, so the full text of the place serves as the chip.
  return insertPlaceText(pick)
}
