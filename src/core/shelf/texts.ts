// What the shelf of planners says.
import { textTable } from '../texts/text-table.ts'

/**
 * Each entry has the Korean words first and the English second, and both must use the same
 * placeholders, since callers fill them by name. Where the English changes with the number it is a
 * pair of `one` and `other`, chosen by `n`: 1 gives '1 day written', 2 gives '2 days written'. The
 * Korean stays the same for every number. The heat strip's label has its twelve weeks written into
 * the words, so a change to the number of weeks in DESK_HOME has to be made here too, in both
 * languages.
 */
export const shelfText = textTable({
  'shelf.title': ['책장 · {n}권', 'Shelf · {n}'],
  'shelf.new': ['새 플래너', 'New planner'],
  'shelf.settings': ['설정', 'Settings'],
  'shelf.open': ['펼친 플래너', 'Open planner'],
  // No wider than a book on a phone.
  'shelf.new.short': ['새 플래너', 'New'],
  'shelf.open.short': ['펼친 플래너', 'Current'],
  'shelf.sample': ['예시', 'Sample'],
  'card.open': ['펼치기', 'Open'],
  'card.continue': ['이어서 쓰기', 'Keep writing'],
  'card.edit': ['편집', 'Edit'],
  'card.compose': ['플래너 구성하기', 'Arrange Planner'],
  'card.cover': ['표지 꾸미기', 'Decorate cover'],
  'card.bookmarks': ['책갈피 {n}개', { one: '{n} bookmark', other: '{n} bookmarks' }],
  'card.allPads': ['모든 메모지', 'All memo pads'],
  'card.pdf': ['PDF로 내보내기', 'Export PDF'],
  'card.written': ['쓴 날 {n}일', { one: '{n} day written', other: '{n} days written' }],
  'card.writtenNone': ['아직 쓴 날이 없어요', 'Nothing written yet'],
  'card.writtenElsewhere': ['적은 것이 있어요', 'Has writing'],
  'card.writtenSpan': ['{first} 부터 {last} 까지', '{first} – {last}'],
  'card.syncOff': ['이 기기에만 있어요', 'Only on this device'],
  'card.loading': ['읽는 중…', 'Reading…'],
  'card.unreadable': ['이 플래너를 읽지 못했어요', 'Couldn’t read this planner'],
  'card.otherBook': ['이 플래너를 펼친 뒤 열어요', 'Opens this planner first'],
  'desk.back': ['배경 보기로 돌아가기', 'Back to the background view'],
  'forward.hint': [
    '배경 보기에서 더 오므리면 앞을 볼 수 있어요',
    'Pinch in further in the background view to look ahead',
  ],
  'a11y.shelf': ['책장, {n}권', { one: 'Shelf, {n} planner', other: 'Shelf, {n} planners' }],
  'a11y.book': ['{name}, {period}', '{name}, {period}'],
  'a11y.bookOpen': ['{name}, 펼친 플래너, {period}', '{name}, open planner, {period}'],
  'a11y.desk': [
    '배경 위 플래너 — 두 번 탭하면 배경 보기로 돌아가요',
    'Planner on the background — double-tap to go back to the background view',
  ],
  'a11y.heat': [
    '최근 12주 동안 쓴 날 {n}일',
    { one: '{n} day written in the last 12 weeks', other: '{n} days written in the last 12 weeks' },
  ],
  'home.title': ['책장', 'Shelf'],
})

/** Where a planner stands in its period, and when it was last open. */
export const captionText = textTable({
  day: ['{m}/{d} ({wd})', '{wd}, {m}/{d}'],
  dayOfYear: ['{y}. {day}', '{day}, {y}'],
  before: ['시작 전 · {day} 부터', 'Starts {day}'],
  after: ['끝남 · {day} 까지', 'Ended {day}'],
  during: ['{k}일째', 'Day {k}'],
  open: ['지금 펼쳐 있어요', 'Open now'],
  today: ['오늘 폈어요', 'Opened today'],
  yesterday: ['어제 폈어요', 'Opened yesterday'],
  earlier: ['{day} 에 폈어요', 'Opened {day}'],
})

/** What a planner is made of, in few words. */
export const compositionLineText = textTable({
  day: ['하루', 'Each day'],
  week: ['주마다', 'Each week'],
  month: ['달마다', 'Each month'],
  year: ['해마다', 'Each year'],
  book: ['책', 'Book'],
  perDay: ['요일마다 달라요', 'Differs by weekday'],
  before: ['{label} (앞)', '{label} (before)'],
  after: ['{label} (뒤)', '{label} (after)'],
  count: ['{label} {n}장', '{label} ×{n}'],
  weekend: ['주말', 'Weekend'],
  off: ['쉬어요 ({names})', 'Off ({names})'],
  daysOff: ['쉬는 요일', 'Days off'],
  layout: ['구성', 'Layout'],
  basic: ['기본 (일간 · 주간)', 'Basic (daily · weekly)'],
  insert: ['속지', 'Insert'],
})
