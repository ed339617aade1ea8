// What stands in the demo work log. Its writer leads a team of four that builds to-do lists for sharing, and wastes no words. At the
// kick-off Jun asks what happens when two people edit offline, and is told "later". Later comes on the sixteenth workday.
import { lines, type SamplePen, type SampleText } from '../sample-text.ts'
import type { DemoLink, DemoMemo, DemoTask, DemoWeek } from './days.ts'
import type { DemoBox } from './layers.ts'
import type { DemoMonths } from './months.ts'
import type { DemoFields } from './pages.ts'

/**
 * One entry of WORK_DAYS. An entry carries no date or number of its own: its place in the list is
 * its workday, counted from 0. There are thirty entries, five for each of the six in WORK_WEEKS,
 * so the sixteenth workday is entry 15 and the release is entry 29. Putting a day in or taking one
 * out shifts all that follow, and the workday numbers in MILESTONES and MEETING_NOTES have to be
 * changed by hand to match.
 */
interface Workday {
  /**
   * A task is a flat tuple: the Korean text, the English text, the pen, the mark, and for some an
   * object with extras. The mark open stands only on the last workday, which is still under way.
   * Figures in the texts run on from day to day and must keep adding up: 19 defects are listed on
   * workday 15, 8 of them are fixed on workday 18 and the other 11 on workday 19. In the same way
   * 23 requirements shrink to 9, which is why a later monthly to-do speaks of the 14 that were
   * cut.
   */
  readonly tasks: readonly DemoTask<SamplePen>[]
  /**
   * A single remark on the day, as a pair of Korean and English. Workdays 0, 6, 14, 21 and 29 have
   * one; the others leave the field out instead of giving an empty text, so a reader has to allow
   * for undefined.
   */
  readonly comment?: SampleText
  /**
   * Each memo is a tuple of its text and, if wanted, a second pair for a short label. Workday 2
   * shows both kinds: “Keep 9 of the 23” comes with the label “Next:”, while the memo after it has
   * none. A memo that is only an address still gives it twice, because a text needs both
   * languages.
   */
  readonly memos?: readonly DemoMemo[]
  /**
   * The address is the optional third element. With it the entry is a link; without it, as in
   * “Room 4B, no remote”, it is a plain line among the links. The order in the list is kept by
   * hand, and workday 29 has the most, with five. The addresses end in .example, a name reserved
   * for examples, so none of them leads to a real site.
   */
  readonly links?: readonly DemoLink[]
}

// oxfmt-ignore
export const WORK_WORDS = {
  standUp: ['스탠드업', 'Stand-up'],
  release: ['출시', 'Release'],
  payDay: ['월급날', 'Pay day'],
  sketch: ['화면 흐름 스케치', 'Screen flow sketch'],
  kickOffMark: ['킥오프', 'Kick-off'],
  buildMark: ['개발 시작', 'Build start'],
  releaseMark: ['출시일', 'Release day'],
  subtitle: ['같이 쓰는 할 일 프로젝트', 'Shared tasks project'],
  start: lines(
    ['기능 하나를 출시하기까지 여섯 주의 업무일지예요.', 'Six weeks of a work log, up to the release of one feature.'],
    ['할 일에는 ○ 완료, △ 일부, × 못 함, → 미룸을 표시해요.', 'Tasks are marked ○ done, △ partly, × missed or → moved on.'],
    ['스탠드업은 평일마다 저절로 적히는 반복 할 일이에요.', 'The stand-up is a repeating task, written in on every weekday.'],
    ['주마다 주간 계획이, 달마다 월간 계획표가 앞에 와요.', 'A week plan opens each week, and a monthly plan each month.'],
    ['회의록과 화면 스케치는 노트 속지에 적었어요.', 'Meeting notes and a screen sketch are on note inserts.'],
  ),
  markHint: ['할 일의 체크 칸을\n누르면 표시가 바뀌어요', 'Tap the box of a task\nto change its mark'],
  linkHint: ['빈 칸에 주소를 붙이면\n링크 카드가 돼요', 'Paste an address below\nto make a link card'],
  statisticsHint: ['표시한 할 일은\n통계에 모여요', 'The tasks you mark\nadd up in the statistics'],
} as const satisfies Record<string, SampleText>

// A task that is moved on stands again among the next day's, and must read the same there.
const SCOPE: SampleText = ['1차 범위 정하기', 'Settle the scope']
/**
 * Only the two texts are shared. They are spread into the front of a task, and each day adds its
 * own pen and mark: moved on workday 8, done on workday 9. SCOPE does the same on workdays 2 and
 * 3.
 */
const MOCK_UP: SampleText = ['눌러 볼 수 있는 시안 만들기', 'Build a clickable mock-up']
/**
 * Moved on workday 13 and done on workday 14. Compare the performance task of workday 17: it is
 * marked missed, not moved, so the next day may word it anew.
 */
const NOTIFICATIONS: SampleText = ['알림 연결', 'Hook up notifications']
/**
 * Moved on workday 22, the day after the beta ships, and done on workday 23. The figure 31 stands
 * in both languages, so change the two together.
 */
const FEEDBACK: SampleText = ['베타 의견 31건 분류', 'Sort 31 beta reports']
/**
 * A whole task, pen and mark included, unlike the texts above. It closes or nearly closes the
 * tasks of workdays 4, 9, 14, 19 and 24, the fifth day of each of the first five weeks. Because
 * the mark is fixed at done, workday 29 can't use it and spells the same report out again as open.
 * A new wording has to go in both places.
 */
const REPORT: DemoTask<SamplePen> = ['주간 보고', 'Weekly report', 'mail', 'done']

// oxfmt-ignore
export const WORK_DAYS: readonly Workday[] = [
  {
    tasks: [['킥오프 회의', 'Kick-off meeting', 'meet', 'done'], ['요구 사항 정리 (23개)', 'List the requirements (23)', 'plan', 'done'], ['비슷한 앱 네 개 써 보기', 'Try four similar apps', 'study', 'done']],
    comment: ['오프라인 충돌은 “나중에”.', 'Offline clashes: “later”. Noted.'],
    links: [['프로젝트 문서함', 'Project folder', 'https://docs.example/shared-tasks'], ['팀 달력', 'Team calendar', 'https://calendar.example/team'], ['회의실 4층, 리모컨 없음', 'Room 4B, no remote']],
  },
  { tasks: [['사용자 인터뷰 다섯 명', 'Interview five users', 'meet', 'done'], ['인터뷰 메모 정리', 'Write up the interviews', 'plan', 'partial', { pr: 50 }]] },
  {
    tasks: [[...SCOPE, 'plan', 'moved'], ['밀린 메일 47통', 'Mail backlog, 47', 'mail', 'done']],
    memos: [[['23개 중 9개만 남길 것', 'Keep 9 of the 23'], ['내일:', 'Next:']], [['https://docs.example/scope', 'https://docs.example/scope']]],
  },
  { tasks: [[...SCOPE, 'plan', 'done'], ['일정 초안 (여유 이틀)', 'First schedule, two days spare', 'plan', 'done'], ['디자인 팀에 범위 공유', 'Send the scope to design', 'mail', 'done']] },
  { tasks: [['기획서 초안', 'Draft the proposal', 'plan', 'partial', { pr: 70 }], REPORT, ['첫 회고 (15분에 끝남)', 'First retro (over in 15 min)', 'meet', 'done']] },
  {
    tasks: [['기획서 완성, 11쪽', 'Finish the proposal, 11 pages', 'plan', 'done'], ['화면 흐름 그리기', 'Draw the screen flow', 'focus', 'done']],
    links: [['기획서 최종본', 'The final proposal', 'https://docs.example/proposal'], ['화면 흐름도', 'Screen flow board', 'https://design.example/flow']],
  },
  {
    tasks: [['디자인 리뷰', 'Design review', 'meet', 'done'], ['리뷰 의견 반영', 'Work in the review notes', 'focus', 'partial', { pr: 40 }], ['협력사 방문 미팅', 'Visit the partner’s office', 'meet', 'missed', { cx: true }]],
    comment: ['버튼 색에 50분. 결론은 원래 색.', 'Fifty minutes on a button color. Kept it.'],
  },
  { tasks: [['리뷰 의견 마저 반영', 'Finish the review notes', 'focus', 'done'], ['아이콘 여섯 개 요청 메일', 'Ask for six icons', 'mail', 'done']] },
  {
    tasks: [[...MOCK_UP, 'focus', 'moved'], ['영어 문구 검토', 'Check the English copy', 'study', 'done']],
    memos: [[['‘공유’와 ‘초대’ 중 하나만 쓸 것', '“Share” or “Invite”. Not both.'], ['문구:', 'Copy:']]],
  },
  { tasks: [[...MOCK_UP, 'focus', 'done'], REPORT, ['사용성 테스트, 5명 중 4명 성공', 'Usability test: 4 of 5 got through', 'plan', 'done']] },
  {
    tasks: [['개발 킥오프', 'Engineering kick-off', 'meet', 'done'], ['데이터 구조 설계', 'Design the data', 'focus', 'done']],
    links: [['데이터 설계 문서', 'Data design notes', 'https://docs.example/data'], ['디자인 가이드', 'Design guidelines', 'https://design.example/guide'], ['준이 또 오프라인을 물음', 'Jun asked about offline again']],
  },
  { tasks: [['공유 화면 만들기', 'Build the share screen', 'focus', 'partial', { pr: 30 }], ['코드 리뷰 세 건', 'Three code reviews', 'study', 'done']] },
  { tasks: [['공유 화면 계속', 'Share screen, continued', 'focus', 'partial', { pr: 70 }], ['고객 문의 여덟 건 답장', 'Answer eight customers', 'mail', 'done']] },
  { tasks: [[...NOTIFICATIONS, 'focus', 'moved'], ['준과 1:1 (주제: 오프라인)', 'One-to-one with Jun (on offline)', 'meet', 'done']] },
  {
    tasks: [[...NOTIFICATIONS, 'focus', 'done'], REPORT, ['팀 점심, 국밥', 'Team lunch, dumplings', 'rest', 'done']],
    comment: ['알림이 온다. 세 번씩 온다. 고쳤다.', 'Notifications arrive. Three times each. Fixed.'],
  },
  { tasks: [['오프라인 동기화: 할 일이 사라짐', 'Offline sync: tasks vanish', 'focus', 'partial', { pr: 50 }], ['결함 목록 19건. 준이 옳았음', 'List 19 defects. Jun was right', 'plan', 'done']] },
  { tasks: [['오프라인 동기화: 항목별로 합쳐 해결', 'Offline sync: merge task by task. Solved', 'focus', 'done'], ['협력사에 일정 그대로라고 회신', 'Tell the partner the date holds', 'mail', 'done']] },
  {
    tasks: [['성능 측정', 'Measure performance', 'study', 'missed'], ['디자인 QA, 1픽셀 일곱 건', 'Design QA: seven single pixels', 'meet', 'done']],
    memos: [[['https://docs.example/speed\n테스트 폰 충전해 둘 것', 'https://docs.example/speed\nCharge the test phone first']]],
  },
  { tasks: [['성능 측정: 2.4초에서 0.8초로', 'Performance: 2.4 s down to 0.8 s', 'study', 'done'], ['결함 수정, 19건 중 8건', 'Fix defects, 8 of 19', 'focus', 'partial', { pr: 40 }]] },
  { tasks: [['남은 결함 11건 수정', 'Fix the other 11 defects', 'focus', 'done'], REPORT, ['회고, 준에게 커피', 'Retro. Coffee for Jun', 'meet', 'done']] },
  { tasks: [['테스트 계획 (비행기 모드 포함)', 'Test plan, flight mode included', 'plan', 'done'], ['베타 빌드', 'Beta build', 'focus', 'done']] },
  {
    tasks: [['베타 배포, 200명', 'Ship the beta to 200', 'focus', 'done'], ['베타 안내 메일', 'Announce the beta', 'mail', 'done']],
    comment: ['첫 의견은 4분 만에. 오타였다.', 'First report after four minutes. A typo.'],
  },
  {
    tasks: [[...FEEDBACK, 'plan', 'moved'], ['접근성 점검', 'Accessibility check', 'focus', 'missed']],
    links: [['베타 설문 결과', 'Beta survey results', 'https://survey.example/beta'], ['접근성 지침', 'Accessibility guidelines', 'https://access.example/guide']],
  },
  { tasks: [[...FEEDBACK, 'plan', 'done'], ['접근성: 이름 없는 버튼 넷', 'Accessibility: name four buttons', 'focus', 'done'], ['번역 검수', 'Check the translations', 'study', 'done']] },
  { tasks: [['출시 노트 초안', 'Draft the release notes', 'plan', 'partial', { pr: 60 }], REPORT] },
  {
    tasks: [['출시 노트, 절반으로 줄임', 'Release notes, cut by half', 'plan', 'done'], ['스토어 화면 여섯 장', 'Six store screenshots', 'focus', 'done']],
    links: [['출시 노트 초안', 'Release notes draft', 'https://docs.example/release-notes'], ['화면 속 배터리는 100%로', 'Full battery in every shot']],
  },
  { tasks: [['출시 후보 빌드', 'Release candidate', 'focus', 'partial', { pr: 80 }], ['협력사에 출시일 알림', 'Give the partner the date', 'mail', 'done']] },
  { tasks: [['최종 점검 회의: 간다', 'Go or no-go meeting: go', 'meet', 'done'], ['문서 정리', 'Tidy the docs', 'plan', 'moved']] },
  { tasks: [['출시 리허설, 되돌리기까지', 'Rehearse release and rollback', 'meet', 'done'], ['팀 점심, 메뉴는 준이 고름', 'Team lunch, Jun’s choice', 'rest', 'done']] },
  {
    tasks: [['마지막 확인 (오프라인부터)', 'Last check, offline first', 'focus', 'open', { pr: 30 }], ['출시 공지 올리기', 'Post the announcement', 'plan', 'open'], ['주간 보고', 'Weekly report', 'mail', 'open']],
    comment: ['여유 이틀은 다 썼다. 날짜는 지켰다.', 'Both spare days spent. Date kept.'],
    links: [
      ['제품 소개 페이지', 'Our product page', 'https://www.example/shared-tasks'], ['출시 노트', 'Release notes', 'https://www.example/releases'],
      ['오후 2시 배포', 'Ship at 2 pm'], ['출시 점검표', 'Release checklist', 'https://docs.example/checklist'], ['케이크는 배포 뒤에', 'Cake after, not before'],
    ],
  },
]

// oxfmt-ignore
export const WORK_WEEKS: readonly (DemoWeek & { readonly cells: readonly number[] })[] = [
  { goal: ['무엇을 만들지 정하기', 'Decide what to build'], review: ['요구 사항 23개, 사람은 넷.', 'Twenty-three requirements, four people.'], stars: 4, cells: [1, 2, 4, 5], plan: ['만들기 전에 먼저 듣는다.', 'Listen first, build later.'] },
  { goal: ['기획서와 화면 확정', 'Settle the screens'], review: ['기획서는 끝났고 읽은 사람은 둘.', 'The proposal is done and two people have read it.'], stars: 3, cells: [1, 2, 5], plan: ['범위는 9개. 열 번째는 다음 버전으로.', 'The scope is nine things. A tenth waits.'] },
  { goal: ['개발 시작', 'Start building'], review: ['설계는 깔끔하다, 인터넷이 되는 동안은.', 'The design is clean, as long as the network is up.'], stars: 4, cells: [1, 2, 3, 4, 5], plan: ['오전에는 회의를 잡지 않는다.', 'No meetings before lunch, bar the stand-up.'] },
  { goal: ['오프라인에서도 되게', 'Make it work offline'], review: ['“나중에”가 이번 주였다.', '“Later” turned out to be this week.'], stars: 3, cells: [1, 3, 4, 5], plan: ['여유 이틀을 여기에 쓴다.', 'The two spare days go here.'] },
  { goal: ['베타 준비와 배포', 'Get the beta out'], review: ['비행기 모드에서도 사라진 할 일 0건.', 'Tasks lost in flight mode: none.'], stars: 5, cells: [1, 2, 3, 5], plan: ['새 기능 금지. 고치기만 한다.', 'No new features. Fixes only.'] },
  { goal: ['조용히 출시하기', 'A boring release'], stars: 0, cells: [1, 2, 3, 4, 5], plan: ['점검표에 없는 일은 하지 않는다.', 'If it isn’t on the checklist, it waits.'] },
]

/**
 * Workdays are counted from 0, as in WORK_DAYS, and each number has to meet the day whose tasks
 * tell of the event: 6 is the design review, 10 the engineering kick-off, 21 the beta. Nothing in
 * the types ties them together, so a wrong number would go unnoticed. The kick-off notes count
 * from 1 instead: their “workday 30, counting today” is the 29 here.
 */
export const MILESTONES: readonly (readonly [workday: number, name: SampleText])[] = [
  [0, ['킥오프', 'Kick-off']],
  [6, ['디자인 리뷰', 'Design review']],
  [10, ['개발 시작', 'Build starts']],
  [21, ['베타', 'Beta']],
  [29, ['출시!', 'Release!']],
]

// oxfmt-ignore
export const WORK_MONTH_PAGES = {
  earlier: { title: ['정하고, 그리고, 만들기', 'Plan it, draw it, build it'], text: ['범위는 줄이고 날짜는 지킨다.', 'Cut the scope, keep the date.'] },
  present: { title: ['같이 쓰는 할 일 출시', 'Ship shared tasks'], text: ['출시 다음 날은 아무 회의도 잡지 않는다.', 'No meetings on the day after the release.'] },
} as const satisfies Record<string, DemoFields>

// oxfmt-ignore
export const MEETING_NOTES: readonly (readonly [workday: number, note: DemoFields])[] = [
  [0, {
    title: ['회의록: 킥오프', 'Meeting notes: kick-off'],
    text: lines(
      ['참석: 나, 수아(디자인), 준(서버), 태오(앱)', 'Present: me, Sua (design), Jun (server), Theo (app)'],
      ['목표: 목록 하나를 여럿이. 둘 다 오프라인이면? (준) → 나중에', 'Goal: one list, many people. And if two are offline? (Jun) → later'],
      ['출시: 오늘부터 근무일로 30일째', 'Release: on workday 30, counting today'],
      ['스탠드업: 매일 아침 10분, 정말로 서서', 'Stand-up: ten minutes every morning, actually standing'],
      ['문서: 프로젝트 문서함 한 곳에만', 'Documents: in the project folder and nowhere else'],
    ),
  }],
  [6, {
    title: ['회의록: 디자인 리뷰', 'Meeting notes: design review'],
    text: lines(
      ['초대는 세 단계에서 한 단계로. 링크 하나면 된다.', 'Inviting goes from three steps to one. A link will do.'],
      ['누가 끝냈는지는 할 일 옆 작은 얼굴로 보여 준다.', 'A small face beside a task shows who finished it.'],
      ['빈 목록 화면이 없다. 수아가 그린다.', 'There is no screen for an empty list. Sua will draw one.'],
      ['버튼 색: 파랑 → 초록 → 청록 → 파랑.', 'Button color: blue → green → teal → blue.'],
    ),
  }],
  [24, {
    title: ['회의록: 회고', 'Meeting notes: retrospective'],
    text: lines(
      ['잘한 것: 23개를 9개로 줄였다. 뺀 것을 찾는 사람이 없다.', 'Went well: cutting 23 to 9. Nobody has missed the rest.'],
      ['바꿀 것: 첫날 나온 걱정을 3주 묵혔다. 이틀이 들었다.', 'To change: a day-one worry waited three weeks. Cost: two days.'],
      ['해 볼 것: “나중에”라고 할 때는 날짜를 같이 적는다.', 'To try: whoever says “later” also says when.'],
    ),
  }],
]

/**
 * The boxes descend in even steps: the first number grows by 360 each time (160, 520, 880) and the
 * second by 260 (420, 680, 940). The arrows are characters in the texts, in both languages, so a
 * box that is added at the end or put elsewhere needs its arrow set right too. The last box has
 * none, as the flow ends there. The single invite link agrees with the design review notes, where
 * inviting comes down to one step.
 */
export const FLOW_SKETCH: readonly DemoBox[] = [
  [160, 420, ['내 목록 →', 'My list →']],
  [520, 680, ['초대 링크 →', 'Invite link →']],
  [880, 940, ['같이 체크', 'Tick together']],
]

/**
 * A complete habit, shared by both months, so name, number and list are the same in each. “as
 * const” keeps it a tuple of fixed shape; without it TypeScript would infer a loose array of mixed
 * elements, which doesn't fit where a tuple is expected.
 */
const LUNCH_WALK = [['점심 산책', 'Lunch walk'], 6, [1, 3, 5]] as const
/**
 * Just the name of a habit, since the two months differ in the list that follows: [1, 2, 4, 5] in
 * the earlier one and [1, 2, 3, 5] in the later. Sharing the text keeps the habit worded alike in
 * both.
 */
const HOME_BY_SIX: SampleText = ['6시 퇴근', 'Out by six']

// oxfmt-ignore
export const WORK_MONTHS: DemoMonths = [
  {
    goals: [['프로젝트 승인받기', 'Get the project approved', 'done'], ['회의는 30분 안에 (대체로)', 'Shorter meetings (mostly)', 'done']],
    todos: [['팀 꾸리기', 'Put the team together', 'done'], ['테스트 폰 신청', 'Order a test phone', 'done'], ['경비 정산', 'File expenses', 'done']],
    habits: [LUNCH_WALK, [HOME_BY_SIX, 5, [1, 2, 4, 5]]],
    memo: ['일정에 여유 이틀. 비밀.', 'Two spare days. Tell no one.'],
  },
  {
    goals: [['사라지는 할 일 0건', 'Lose nobody’s tasks', 'done'], ['제날짜에 출시', 'Release on the day'], ['휴가 하루 쓰기', 'Take one day off']],
    todos: [
      ['스토어 심사 넣기', 'Submit to the store', 'done'], ['고객 지원팀 교육', 'Brief the support team', 'done'],
      ['케이크 예약', 'Order the cake', 'done'], ['뺀 14개 다시 보기', 'Revisit the 14 we cut'],
    ],
    habits: [LUNCH_WALK, [HOME_BY_SIX, 5, [1, 2, 3, 5]], [['코드 리뷰', 'Code review'], 4, [1, 2, 3, 4, 5]]],
    memo: ['준이 물으면 그날 답한다.', 'When Jun asks, answer that day.'],
  },
]
