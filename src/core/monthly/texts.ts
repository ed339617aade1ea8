// Texts of the monthly page and of the tools that write on paper.

import { textTable } from '../texts/text-table.ts'

/**
 * Each entry is a pair by position, Korean first and English second. The group help spells out the
 * keys P and E inside both sentences, so a changed shortcut has to be carried into both.
 */
export const toolText = textTable({
  'nav.monthly': ['월간', 'Monthly'],
  'weekMark.a11y': ['일간 장에 메모지 · 스티커 있음', 'Memo pads or stickers on the daily page'],
  'tools.group': ['종이', 'Paper'],
  'tools.groupHelp': [
    '속지 위에 쓰는 도구 — 필기 펜 (P) · 필기 형광펜 · 글 상자. 지우개 (E) 는 필기도 지워요',
    'Tools for writing on inserts — Pen (P), Marker, Text Box. The eraser (E) erases handwriting too',
  ],
  'tools.menu': ['종이 도구', 'Paper Tools'],
  'tools.color': ['색', 'Color'],
  'tools.width': ['굵기', 'Width'],
  'tools.photo': ['사진 넣기…', 'Add Photo…'],
  'tools.hand': ['손으로 (도구 끄기)', 'Hand (Tools Off)'],
})

/**
 * Placeholders must keep their names in both languages, though word order may differ: Korean puts
 * the month before the weekday, English after it. dayWithTasks and today take a whole {date}, not
 * its parts. The two help texts differ in gesture, right-click against touch and hold.
 */
export const monthText = textTable({
  page: ['{year}년 {month}월 월간', 'Monthly, {month|month} {year}'],
  day: ['{month}월 {day}일 {weekday}', '{weekday}, {month|month} {day}'],
  dayWithTasks: ['{date}, 할 일 {n}개', '{date}, {n} task{n|s}'],
  today: ['오늘, {date}', 'Today, {date}'],
  open: ['이 날 열기', 'Open This Day'],
  addTask: ['이 날에 할 일 더하기', 'Add a Task to This Day'],
  attachDDay: ['D-day 붙이기…', 'Attach D-day…'],
  help: ['누르면 그 날 일간 · 오른쪽 클릭하면 메뉴', 'Click to open the day · right-click for more'],
  helpTouch: ['누르면 그 날 일간 · 길게 누르면 메뉴', 'Tap to open the day · touch and hold for more'],
  skipped: ['생략', 'Skipped'],
  weekend: ['주말', 'Weekend'],
  dayOff: ['쉬는 요일', 'Day off'],
  notSaved: [
    '저장하지 못했어요. 지금은 이 플래너에 쓸 수 없어요.',
    'Nothing was saved. This planner can’t be written in right now.',
  ],
})

/**
 * A finished goal or to-do has a sentence of its own instead of an added word, so each language
 * can place the state itself: goal 2 with the text Read gives “Goal 2, Read, achieved”. The {n|s}
 * mark stands in the English alone, where the noun changes with the number.
 */
export const planText = textTable({
  goalHint: ['이달의 목표', 'Goal for this month'],
  todoHint: ['이달에 할 일', 'To do this month'],
  memoHint: ['메모', 'Memo'],
  ddayEmpty: ['이 달의 D-day 가 여기에 모여요', 'This month’s D-days gather here'],
  ddayMore: ['D-day {n}개 더', '{n} more D-day{n|s}'],
  habitAdd: ['+ 습관', '+ Habit'],
  habitHint: ['습관 이름', 'Habit name'],
  habitCopy: ['지난 달 습관 가져오기', 'Bring Last Month’s Habits'],
  habitRemove: ['습관 지우기', 'Delete Habit'],
  hiddenHabits: [
    '빈 줄이 없어서 습관 {n}개가 보이지 않아요 — 빈 줄이 생기면 나타나요',
    'No row for {n} habit{n|s}, shown once a row is free',
  ],
  habitColor: ['색', 'Color'],
  goal: ['목표 {i}, {text}', 'Goal {i}, {text}'],
  goalDone: ['목표 {i}, {text}, 이룸', 'Goal {i}, {text}, achieved'],
  todo: ['할 일 {i}, {text}', 'To-do {i}, {text}'],
  todoDone: ['할 일 {i}, {text}, 끝냄', 'To-do {i}, {text}, done'],
})

/**
 * The three series messages speak of every day of a repeat, so they suit changes to the whole
 * series, not to one day. The quotation marks around {name} belong to the text and differ by
 * language; a caller passes the bare name. In openList {n} is the number of events left over, not
 * the total.
 */
export const eventText = textTable({
  add: ['일정 더하기', 'Add Event'],
  edit: ['일정 고치기', 'Edit Event'],
  title: ['제목', 'Title'],
  untitled: ['제목을 적어 주세요', 'Add a title'],
  start: ['시작', 'Starts'],
  end: ['끝', 'Ends'],
  oneDay: ['하루', 'One day'],
  color: ['색', 'Color'],
  delete: ['일정 지우기', 'Delete Event'],
  seriesDeleted: ['‘{name}’ 반복 일정을 모든 날에서 지웠어요.', '“{name}” was deleted from all its days.'],
  seriesMoved: ['‘{name}’ 반복 일정의 모든 날을 옮겼어요.', 'All days of “{name}” were moved.'],
  seriesChanged: ['‘{name}’ 반복 일정을 모든 날에서 고쳤어요.', '“{name}” was changed on all its days.'],
  save: ['저장', 'Save'],
  close: ['닫기', 'Close'],
  due: ['마감', 'Due'],
  time: ['시각', 'Time'],
  allDay: ['종일', 'All day'],
  repeat: ['반복', 'Repeat'],
  none: ['안 함', 'Never'],
  weekly: ['매주', 'Weekly'],
  monthly: ['매달', 'Monthly'],
  yearly: ['매년', 'Yearly'],
  keep: ['지금 규칙 그대로', 'Keep current rule'],
  count: ['{n}개', '{n}'],
  openList: ['{date} 일정 모두 보기 ({n}개 더)', 'All events on {date} ({n} more)'],
})
