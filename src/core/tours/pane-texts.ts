// The words of the settings from which the welcome and the tours are seen again.
import { textTable } from '../texts/text-table.ts'

/**
 * Holds the wording of the tour and welcome entries as a table of key to pair, Korean first and
 * English second. Where English needs a singular, as in `count`, its half is an object with `one`
 * and `other`, and `{n}` has to stay in each form. The topics of topics.ts reappear as keys: the
 * bare name is the title, `.detail` and `.touch` describe what that tour covers, so a new or
 * renamed topic needs all three here. `note.sample` and `note.own` word the two cases that
 * `topicUsesSample` tells apart: a tour in the sample planner, and one in the planner that is
 * open.
 */
export const tutorialText = textTable({
  replayWelcome: ['처음 안내 다시 보기', 'Replay the Welcome'],
  replayTour: ['가이드 투어 다시 보기', 'Replay the Guided Tour'],
  welcome: ['처음 안내', 'Welcome Guide'],
  'welcome.row': ['처음 안내 (플래너 만들기)', 'Welcome (making a planner)'],
  'welcome.detail': [
    '처음 켰을 때 본 안내예요. 새 플래너 만들기부터 넘기기, 칠하기, 할 일까지 일곱 장으로 봐요.',
    'What you saw at the first start: seven pages, from making a planner to turning, painting and tasks.',
  ],
  'welcome.touch': [
    '처음 켰을 때 본 안내예요. 새 플래너 만들기부터 다시 봐요.',
    'What you saw at the first start, from making a planner on.',
  ],
  tour: ['플래너 둘러보기', 'Planner Tour'],
  count: ['{n}단계', { one: '{n} step', other: '{n} steps' }],
  next: ['다음', 'Next'],
  back: ['이전', 'Back'],
  finish: ['마치기', 'Done'],
  weekHint: ['위아래로 쓸면 주가 넘어가요', 'Swipe up or down to turn the week'],
  show: ['보기', 'View'],
  busy: ['둘러보기가 끝나면 볼 수 있어요', 'Available once the tour has ended'],
  touring: [
    '둘러보기 중이에요. 설정을 닫으면 둘러보기로 돌아가요.',
    'You’re in the middle of the tour. Close Settings to get back to it.',
  ],
  'note.sample': [
    '둘러보는 동안 예시 플래너를 잠깐 펼쳐 채워 둔 날을 보여 주고, 끝나면 보던 플래너와 페이지로 돌아와요.',
    'During the tour, the Sample Planner opens for a moment to show filled-in days, and then you’re back to your planner and page.',
  ],
  'note.own': [
    '지금 펼친 플래너로 둘러봐요. 끝나면 보던 페이지로 돌아와요.',
    'The tour uses the planner that’s open now. When it ends, you’re back on your page.',
  ],
  'note.keys': [
    '→ · Enter 다음, ← 이전, Esc 끝내기. 플래너 창에서 F1 을 눌러 바로 시작할 수도 있어요.',
    '→ or Enter goes on, ← back, Esc ends it. F1 in the planner window starts it too.',
  ],
  'note.taskbar': [
    '→ · Enter 다음, ← 이전, Esc 끝내기. 플래너 창에서 F1 을 누르거나, 작업 표시줄의 Quillmoor 를 오른쪽 클릭해 ‘플래너 둘러보기’로도 바로 시작할 수 있어요.',
    '→ or Enter goes on, ← back, Esc ends it. You can also start it with F1 in the planner window, or by right-clicking Quillmoor on the taskbar.',
  ],

  full: ['플래너 둘러보기 — 전체', 'Planner tour — everything'],
  daily: ['일간만', 'Daily only'],
  weekly: ['주간만', 'Weekly only'],
  home: ['월간만', 'Monthly only'],
  front: ['표지와 첫 장만', 'Cover and first page only'],
  pads: ['메모지 · 스티커', 'Memo Pads & Stickers'],
  'full.detail': [
    '일간 → 주간 → 월간 → 표지와 첫 장을 차례로 둘러봐요.',
    'Daily → Weekly → Monthly → cover and first page.',
  ],
  'daily.detail': [
    'D-day · COMMENT · 할 일과 표시 · 링크 · 타임테이블 · 팔레트 도구 · 넘기기',
    'D-day · COMMENT · tasks and marks · links · timetable · palette tools · turning',
  ],
  'weekly.detail': ['이번 주 목표 · 한 주 돌아보기 · 요일 칸', 'The week’s goal · its review · the day columns'],
  'home.detail': ['월간의 칸 · 이달의 계획이 각각 무엇을 보여 주는지', 'What the calendar and the month’s plan show'],
  'front.detail': ['첫 장에 하고 싶은 말 적기 · 표지와 PDF', 'Writing on the first page · the cover and PDF'],
  'pads.detail': [
    '플래너 왼쪽에 메모지 붙이기 · 항상 보기와 오늘 기록 · 종이에 붙이기와 스티커 · 할 일로 바꾸기 · 빠른 메모지 단축키',
    'Memo pads beside the planner · always or for the day · on the page, and stickers · turning them into tasks · the quick memo pad key',
  ],
  'full.touch': [
    '일간 → 주간 → 월간 → 표지와 첫 장, 그리고 동기화 · 배경 · 형광펜 설정을 차례로 둘러봐요.',
    'Daily → Weekly → Monthly → cover and first page, then where sync, backgrounds and highlighters are set up.',
  ],
  'daily.touch': [
    '펼친 플래너 · 넘기기 · 도구 · 타임테이블 칠하기 · 할 일 적기 · D-DAY',
    'Your open planner · turning pages · tools · painting the timetable · writing tasks · D-DAY',
  ],
  'weekly.touch': ['주간을 위아래로 넘기기', 'Turning the weekly page up and down'],
  'home.touch': ['월간 달력과 달 계획', 'The monthly calendar and month plan'],
  'front.touch': ['표지와 첫 장, 첫 장에 하고 싶은 말 적기', 'The cover and first page, and writing on the first page'],
  'pads.touch': [
    '종이에 메모지 붙이기 · 옮기기 · 스티커 · 할 일로 바꾸기 · 모든 메모지 · 종이 왼쪽 보기',
    'Sticking memo pads on · moving them · stickers · turning them into tasks · all pads · beside the paper',
  ],
})
