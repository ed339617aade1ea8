// What is said about moving, skipping and changing the page of a day.
import { textTable } from '../texts/text-table.ts'

/**
 * Holds the words for the menu of a page and for changing its type; the calendar takes its names
 * for skip, restore and "use this day" from here too. `swapQuestion` picks among the three
 * `swapAsk…Body` texts, which differ in where the writing goes: to the next page, or out of sight
 * on the same sheet. They take `back`, the present type, and the title takes `to`, the new one.
 * Korean texts here write (으)로 after a filled-in name, since the particle depends on how that name
 * ends; a new text that puts a page type there needs the same form.
 */
export const datePageText = textTable(
  {
    menuTitle: ['이 장', 'This Page'],
    move: ['이 장 옮기기…', 'Move This Page…'],
    moveHint: ['다른 날로 — 달력에서 골라요', 'To another day — pick it on the calendar'],
    skip: ['이 장 생략하기', 'Skip This Page'],
    skipHint: ['일간에서 빼요 — 되돌릴 수 있어요', 'Leaves the daily pages — you can undo'],
    swap: ['이 장의 속지 바꾸기', 'Change Page Type'],
    swapHint: ['이 날 장 하나만 — 적은 것은 그대로', 'Only this day — what you wrote stays'],
    calendar: ['페이지 달력…', 'Pages Calendar…'],
    calendarHint: ['다른 날 생략 · 되살리기 · 이 날 보기', 'Skip or restore other days · go to a day'],
    addOne: ['이 자리에 속지 한 장 더하기', 'Add One Insert Here'],
    arrange: ['플래너 구성하기…', 'Arrange Planner…'],
    openDay: ['이 날 일간 열기', 'Open the Daily Page'],
    moveDay: ['이 날 옮기기…', 'Move This Day…'],
    skipDay: ['이 날 생략하기', 'Skip Day'],
    dayHint: ['일간과 이 날의 속지가 함께', 'The daily page and this day’s inserts together'],
    useThis: ['이 장으로 바꾸기', 'Use This Page'],
    pageDelete: ['이 장 지우기', 'Delete This Page'],
    restore: ['이 날 되살리기', 'Restore This Day'],
    writeDay: ['이 날 쓰기', 'Use This Day'],
    pickMoveDay: ['옮길 날을 골라요', 'Pick the new day'],
    noMoveDay: ['옮길 수 있는 날이 없어요', 'There’s no day this page can move to'],
    pastWritten: [
      '옮길 수 있는 날이 없어요 — 적은 날은 못 넘어가요',
      'There’s no day this page can move to — it can’t pass days with writing',
    ],
    lastPage: ['남은 장이 이것뿐이라 생략할 수 없어요.', 'This is the only page left, so it can’t be skipped.'],
    current: ['지금', 'Current'],
    written: ['적은 것 있음', 'Has writing'],
    swapAskTitle: ['이 장을 {to}(으)로 바꿀까요?', 'Change this page to {to}?'],
    swapAskDayTitle: ['{date} 장을 {to}(으)로 바꿀까요?', 'Change the {date} page to {to}?'],
    swapAskBody: [
      '이 장에 적은 것은 지워지지 않아요. 바로 뒤 장에 그대로 있고, 다시 {back}(으)로 바꾸면 이 자리로 돌아와요.',
      'Nothing you wrote is deleted. It stays on the next page, and comes back here when you change back to {back}.',
    ],
    swapAskTlogBody: [
      '할 일에 적은 시간과 MEMO 는 지워지지 않아요. 타임로그 플래너에서만 보이고, 다시 {back}(으)로 바꾸면 이 자리에 그대로 보여요.',
      'The times and memo on your tasks aren’t deleted. They show only on the Time Log Planner, and come back here when you change back to {back}.',
    ],
    swapAskToTlogBody: [
      '링크는 지워지지 않아요. 타임로그 플래너에서는 보이지 않고, 다시 {back}(으)로 바꾸면 이 자리에 그대로 보여요.',
      'Links aren’t deleted. The Time Log Planner doesn’t show them; they come back here when you change back to {back}.',
    ],
    swapAskOK: ['바꾸기', 'Change'],
    'swapCannot.tasks': [
      '이 날은 타임테이블에 적거나 칠한 것이 있어서 체크리스트로 바꿀 수 없어요.',
      'This day has notes or painted time on its timetable, so it can’t become a Checklist.',
    ],
    'swapCannot.tlog': [
      '이 날은 타임테이블 메모나 링크가 있어서 타임로그 플래너로 바꿀 수 없어요.',
      'This day has timetable notes or links, so it can’t become a Time Log Planner.',
    ],
    swapStays: [
      '적은 것이 다 보이도록 {date} 장을 {to}(으)로 두었어요.',
      'Kept the {date} page as {to}, so that everything written on it shows.',
    ],
    swapped: ['{date} 장을 {to}(으)로 바꿨어요.', 'Changed the {date} page to {to}.'],
    cancel: ['취소', 'Cancel'],
    weekHeadHelp: ['이 날 장 — 옮기기 · 생략하기 · 속지 바꾸기', 'This day’s page — move, skip, change type'],
    weekHeadHint: ['{open} — 오른쪽 클릭 · ⋯: {help}', '{open} — right-click · ⋯: {help}'],
  },
  { strict: 'datePageText', particles: true },
)
