// What stands in the sample weeks: somebody's last full week of work before a launch.
import type { SampleMark, SamplePen, SampleText } from './sample-text.ts'

/**
 * One day as it is written down by hand. `writeDay` in the sample weeks turns the names of pens
 * and marks into numbers and gives the tasks their rows in the order of the list.
 */
export interface SampleWeekDay {
  /**
   * A task without a mark is stored with 0, which is how Friday and the weekend stay open while
   * the days before them are settled. The pen is required, because it becomes the task's category.
   */
  readonly tasks: readonly (readonly [...SampleText, pen: SamplePen, mark?: SampleMark])[]
  /**
   * Both slots are painted, the last one included: `[3, 17, 'meet']` fills 15 slots, from 3 to 17.
   * `writeDay` adds 1 to the last slot because `fill` stops before its end. Spans are painted in
   * turn, so where two overlap the later one would win.
   */
  readonly paint: readonly (readonly [firstSlot: number, lastSlot: number, pen: SamplePen])[]
  /**
   * Left out means that the day has no theme: `writeDay` then deletes the one that it finds,
   * rather than leaving it.
   */
  readonly theme?: number
}

/**
 * The six drawn weeks pick from here by position, and the number drawn is bounded by the length of
 * the list. Reordering, adding or removing a line therefore changes the texts of past days, though
 * the seed stays the same. The same text may turn up twice on one day, since nothing is struck off
 * after a draw.
 */
export const DRAWN_TASKS: readonly SampleText[] = [
  ['기획서 다듬기', 'Polish the proposal'],
  ['고객사 미팅', 'Client meeting'],
  ['밀린 메일 답장', 'Catch up on mail'],
  ['코드 리뷰', 'Code review'],
  ['주간 보고 쓰기', 'Weekly report'],
  ['디자인 리뷰', 'Design review'],
  ['자료 조사', 'Research'],
  ['운동 30분', 'Work out, 30 min'],
  ['책 한 챕터', 'Read a chapter'],
  ['1:1 면담', 'One-to-one'],
]

/**
 * `goal` and `review` go to the notes of the week at hand; `launch` and `quarter` are titles of
 * its two D-days, with dates that are reckoned from that week's Monday.
 */
export const SAMPLE_WEEK = {
  goal: ['출시 전에 남은 일 다 끝내기', 'Clear the list before the launch'],
  review: ['바빴지만 저녁은 지켰다.', 'Busy, but I kept my evenings.'],
  launch: ['앱 출시', 'Launch'],
  quarter: ['분기 회고', 'Quarterly review'],
} as const satisfies Record<string, SampleText>

/** What the one day has that shows every part of the page. */
export const FULL_DAY = {
  note: ['출시 점검', 'Launch check'],
  comment: ['급할수록 돌아가라.', 'More haste, less speed.'],
  memos: [
    [
      ['내일', 'Next'],
      ['시안 두 개 중 하나 고르기', 'Pick one of the two drafts'],
    ],
    [
      ['메모', 'Note'],
      ['회의실은 3층으로 바뀜', 'We meet on floor 3 now'],
    ],
  ],
} as const

/** Monday first. */
// oxfmt-ignore
export const SAMPLE_WEEK_DAYS: readonly SampleWeekDay[] = [
  {
    tasks: [
      ['주간 회의', 'Team meeting', 'meet', 'done'],
      ['가입 화면 고치기', 'Fix the sign-up screen', 'focus', 'done'],
      ['출시 일정표', 'Launch schedule', 'plan', 'partial'],
      ['번역 맡기기', 'Brief the translator', 'mail', 'done'],
      ['저녁 수영', 'Evening swim', 'me', 'missed'],
    ],
    paint: [[3, 17, 'meet'], [18, 32, 'focus'], [36, 50, 'mail'], [54, 66, 'focus'], [70, 74, 'rest']],
  },
  {
    tasks: [
      ['결제 오류 원인 찾기', 'Find the payment bug', 'focus', 'done'],
      ['소개 페이지 문구', 'Words for the home page', 'focus', 'done'],
      ['출시 점검 회의', 'Launch check-in', 'meet', 'done'],
      ['보도자료 초안', 'Draft the press note', 'plan', 'partial'],
      ['고객 문의 답장', 'Answer customers', 'mail', 'done'],
      ['접근성 강의 듣기', 'Accessibility course', 'study', 'done'],
      ['치과 예약하기', 'Book the dentist', 'me', 'missed'],
    ],
    paint: [[2, 14, 'focus'], [15, 24, 'meet'], [27, 40, 'focus'], [42, 47, 'mail'], [48, 58, 'study'], [60, 63, 'rest']],
  },
  {
    tasks: [
      ['결제 다시 시험', 'Test payments again', 'focus', 'done'],
      ['보도자료 마무리', 'Finish the press note', 'plan', 'done'],
      ['협력사 통화', 'Call the agency', 'meet', 'missed'],
      ['베타 안내 메일', 'Mail the testers', 'mail', 'done'],
    ],
    paint: [[4, 20, 'focus'], [21, 30, 'plan'], [36, 48, 'meet'], [50, 60, 'focus']],
    theme: 3,
  },
  {
    tasks: [
      ['도움말 쓰기', 'Write the help pages', 'focus', 'partial'],
      ['디자인 최종 확인', 'Last design check', 'meet', 'done'],
      ['심사 서류 보내기', 'Send it for review', 'mail', 'done'],
    ],
    paint: [[3, 22, 'focus'], [24, 35, 'meet'], [40, 52, 'mail']],
    theme: 6,
  },
  {
    tasks: [
      ['도움말 마무리', 'Finish the help pages', 'focus'],
      ['팀 점심', 'Team lunch', 'rest'],
      ['다음 주 계획', 'Plan next week', 'plan'],
    ],
    paint: [[6, 18, 'focus'], [36, 42, 'rest']],
    theme: 4,
  },
  { tasks: [['도서관 가기', 'Library', 'study'], ['화분 분갈이', 'Repot the fern', 'me']], paint: [], theme: 7 },
  { tasks: [['여행 계획 짜기', 'Plan the trip', 'plan'], ['소설 끝까지', 'Finish the novel', 'study']], paint: [], theme: 2 },
]
