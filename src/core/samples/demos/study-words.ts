// What stands in the demo study planner. Its owner is sixteen, always tired, and at war with quadratic equations. The first practice
// paper in maths comes back with 42 marks. A note of mistakes shows that most were minus signs; the last paper has 78.
import { BLANK, lines, type SampleText } from '../sample-text.ts'
import type { DemoLink, DemoTask, DemoWeek } from './days.ts'
import { type DemoBox, type DemoLayer, sticker } from './layers.ts'
import type { DemoMonths } from './months.ts'
import type { DemoFields } from './pages.ts'

/**
 * The number is the id of the pen, and SUBJECT_NAMES is read by that same number, so the two must
 * keep one order: maths is 1, and the entry at 1 there is 'Maths'. The ids run from 0 to 6 without
 * a gap. A new subject takes the next number and needs its name at the same position; the type of
 * SUBJECT_NAMES does not fix its length, so a forgotten name is not caught when compiling.
 */
export const SUBJECTS = { korean: 0, maths: 1, english: 2, science: 3, social: 4, review: 5, rest: 6 } as const
/**
 * Taken from the keys of SUBJECTS, so the two cannot drift apart: a new key there is at once
 * allowed in a task, and a task with a subject that is not a key, such as 'math' for 'maths', does
 * not compile.
 */
export type Subject = keyof typeof SUBJECTS

/** By the id of the pen. */
export const SUBJECT_NAMES: readonly SampleText[] = [
  ['국어', 'Korean'],
  ['수학', 'Maths'],
  ['영어', 'English'],
  ['과학', 'Science'],
  ['사회', 'Social'],
  ['복습', 'Review'],
  ['쉬기', 'Break'],
]

/**
 * Unlike the days of the demo notebook, these follow on from one another, so the order of
 * STUDY_DAYS must stay. There are 28 for the four weeks, and what one leaves unfinished a later
 * one takes up: 30 questions at pr 60 are 18 done, and two days on 'The other 12 questions' are
 * the rest. In the same way 50 words at pr 40 leave the 30 of the day after.
 */
interface StudyDay {
  /**
   * Korean, English, subject and state, then an optional record of details. In these lists each
   * 'partial' task gives its pr there, and so does one open task, the fifth maths paper at 30.
   * When pr or an amount changes, the later task that names the remainder has to be worked out
   * again. Only the last day has open tasks.
   */
  readonly tasks: readonly DemoTask<Subject>[]
  /**
   * Says something about the tasks of its own day, so the two belong together: 'Respiration
   * tomorrow' makes sense only while that task is marked 'moved' and stands again on the next day,
   * and the forgotten word is one of the four missed in a test of 46 out of 50.
   */
  readonly comment?: SampleText
  /**
   * Korean and English, then the address if there is one. An entry of two parts is a plain line
   * without a link, like 'Ask about number 14', and both sorts may stand in one list. The
   * addresses use the ending .example, which is reserved by standard for examples, so a tap in the
   * demo does not lead to somebody's real site.
   */
  readonly links?: readonly DemoLink[]
  /**
   * One layer and not a list, so a day can have a single sticker, built with its place and turn.
   * The four in use sit within 20 units of each other, near 1000 across and 1570 down, which keeps
   * the spot alike from week to week. The field shares its name with the imported helper; in
   * sticker: sticker(...) the first is the key and the second the call.
   */
  readonly sticker?: DemoLayer
}

// oxfmt-ignore
export const STUDY_WORDS = {
  finals: ['기말고사', 'Finals'],
  wordTest: ['영단어 시험', 'Word test'],
  atBedtime: ['자기 전에 플래너 쓰기', 'Planner before bed'],
  studyRoom: ['독서실', 'Study room'],
  chapters: ['수학 2~4단원\n과학 3~5단원\n영어 5~8과', 'Maths ch. 2–4\nScience ch. 3–5\nEnglish units 5–8'],
  logMemo: ['내일은 기출 한 회. 오늘은 12시 전에 잔다, 진짜로.', 'Past paper tomorrow. In bed by midnight, honestly.'],
  formulasMark: ['공식', 'Formulas'],
  mistakesMark: ['오답', 'Mistakes'],
  subtitle: ['기말고사까지 한 걸음씩', 'Step by step to finals'],
  start: lines(
    ['기말고사를 앞둔 4주 동안의 공부 플래너예요.', 'Four weeks of study before the finals.'],
    ['형광펜이 곧 과목이라, 칠한 시간이 과목별로 모여요.', 'Each pen is a subject, so painted hours add up by subject.'],
    ['시험 D-day 가 날마다 따라와요.', 'The exam’s D-day follows along on every day.'],
    ['할 일은 단원 체크리스트이고, 한 주는 주간 계획으로 열어요.', 'Tasks tick off the chapters, and a week plan opens each week.'],
    ['습관은 월간 페이지에서 체크해요.', 'Habits are ticked on the monthly page.'],
    ['공식과 오답은 노트 속지에 모았어요.', 'Formulas and mistakes are kept on note inserts.'],
  ),
  openDayHint: ['주간 · 월간에서 날짜를\n누르면 그날이 열려요', 'Tap a date in a week or\na month to open that day'],
  pensHint: ['과목 이름은 설정의\n‘형광펜’에서 바꿔요', 'Rename the subjects in\nSettings, Highlighters'],
} as const satisfies Record<string, SampleText>

// A task that is moved on stands again among the next day's, and must read the same there.
const CLIMATES: SampleText = ['사회 2단원 기후', 'Social ch. 2: climates']
/**
 * Stands in two days running, first as 'moved' and then as 'done'. It is spread at the front of
 * the task, so [...RESPIRATION, 'science', 'moved'] becomes the usual four parts. That works
 * because SampleText is a pair of fixed length: after it the subject is sure to come third and the
 * state fourth. Typed as a plain list of strings, it would no longer fit a task.
 */
const RESPIRATION: SampleText = ['과학 5단원 호흡', 'Science ch. 5: respiration']

// oxfmt-ignore
export const STUDY_DAYS: readonly StudyDay[] = [
  {
    tasks: [['시험 범위 적어 보기', 'List what’s in the exams', 'review', 'done'], ['수학 기출 1회: 42점', 'Maths paper 1: 42 marks', 'maths', 'done']],
    comment: ['42점. 오를 일만 남았다.', '42. The only way is up.'],
    links: [['이차방정식 기초 강의', 'Quadratics from scratch', 'https://lectures.example/quadratics'], ['내 단어장', 'My word lists', 'https://words.example/units-5-8'], ['국어 3~4, 사회 2~4단원', 'Korean 3–4, Social 2–4']],
  },
  { tasks: [['영단어 5과 50개', 'Unit 5: 50 words', 'english', 'done'], ['국어 3단원 현대시', 'Korean ch. 3: poems', 'korean', 'done']] },
  { tasks: [['과학 3단원 세포', 'Science ch. 3: cells', 'science', 'done'], ['인수분해 30문제', 'Factorising, 30 questions', 'maths', 'partial', { pr: 60 }]] },
  { tasks: [['영어 5과 본문 해석', 'Read the unit 5 text', 'english', 'done'], [...CLIMATES, 'social', 'moved']] },
  { tasks: [[...CLIMATES, 'social', 'done'], ['남은 인수분해 12문제', 'The other 12 questions', 'maths', 'done']] },
  {
    tasks: [['지금까지 한 것 복습', 'Go over it all so far', 'review', 'done'], ['시 네 편 정리', 'Notes on four poems', 'korean', 'done'], ['세포 그림 외우기', 'Learn the cell diagram', 'science', 'done']],
    sticker: sticker('review', 1000, 1580, 6),
  },
  {
    tasks: [['영단어 6과 50개', 'Unit 6: 50 words', 'english', 'done'], ['20분만 낮잠', 'A 20-minute nap', 'rest', 'done']],
    comment: ['20분 낮잠을 푹 잤다. 여러 번.', 'Took my 20-minute nap. Several times.'],
  },
  { tasks: [['근의 공식 유도해 보기', 'Derive the formula myself', 'maths', 'done'], ['영어 관계대명사', 'Relative clauses', 'english', 'done']] },
  { tasks: [['과학 4단원 광합성', 'Science ch. 4: leaves', 'science', 'partial', { pr: 50 }], ['국어 4단원 소설', 'Korean ch. 4: the novel', 'korean', 'done']] },
  { tasks: [['광합성 나머지 반', 'The rest of ch. 4', 'science', 'done'], ['사회 3단원 인구', 'Social ch. 3: population', 'social', 'missed']] },
  { tasks: [['사회 3단원, 안 졸고', 'Social ch. 3, awake', 'social', 'done'], ['영어 듣기 20문제', 'Listening, 20 questions', 'english', 'done']] },
  {
    tasks: [['판별식 20문제', 'Discriminants, 20 of them', 'maths', 'partial', { pr: 70 }], ['5~6과 단어 총정리', 'All words of units 5–6', 'english', 'done']],
    links: [['판별식 10분 정리', 'Discriminants in ten minutes', 'https://lectures.example/discriminant'], ['14번은 선생님께 질문', 'Ask about number 14']],
  },
  {
    tasks: [['단어 시험: 46/50', 'Word test: 46 of 50', 'english', 'done'], ['틀린 단어 네 개 복습', 'Go over the four I missed', 'review', 'done']],
    comment: ['‘remember’가 기억이 안 났다.', 'The word I forgot was “remember”.'],
    sticker: sticker('done', 1000, 1560, -8),
  },
  { tasks: [['소설 인물 관계도', 'Who’s who in the novel', 'korean', 'done'], ['떡볶이 (공부의 일부)', 'Snacks (part of studying)', 'rest', 'done']] },
  { tasks: [['수학 기출 2회: 55점', 'Maths paper 2: 55 marks', 'maths', 'done'], ['광합성 실험 정리', 'Write up the leaf test', 'science', 'done']] },
  { tasks: [['영단어 7과 50개', 'Unit 7: 50 words', 'english', 'partial', { pr: 40 }], ['사회 4단원 도시', 'Social ch. 4: cities', 'social', 'done']] },
  { tasks: [['7과 남은 단어 30개', 'The other 30 words', 'english', 'done'], ['수학 오답 노트 만들기', 'Start a note of mistakes', 'maths', 'done']] },
  {
    tasks: [[...RESPIRATION, 'science', 'moved'], ['국어 문법 음운 변동', 'Korean grammar: sounds', 'korean', 'done']],
    comment: ['호흡은 내일. 오늘은 숨만 쉰다.', 'Respiration tomorrow. Just breathing today.'],
  },
  { tasks: [[...RESPIRATION, 'science', 'done'], ['영어 7과 본문 외우기', 'Learn the unit 7 text', 'english', 'done']] },
  {
    tasks: [['부호만 보며 20문제', '20 questions, signs first', 'maths', 'done'], ['오답 노트 다시 풀기', 'Redo my mistakes', 'review', 'done'], ['사회 수행평가 보고서', 'Social studies report', 'social', 'partial', { pr: 50 }]],
    links: [['우리 동네 인구 통계', 'Our town in figures', 'https://figures.example/population'], ['보고서 양식', 'The report template', 'https://school.example/report']],
    sticker: sticker('homework', 1010, 1570, -6),
  },
  { tasks: [['국어 기출 1회', 'Korean past paper', 'korean', 'done'], ['강아지랑 동네 한 바퀴', 'Walk the dog, slowly', 'rest', 'done']] },
  { tasks: [['수학 기출 3회: 67점', 'Maths paper 3: 67 marks', 'maths', 'done'], ['영단어 8과 50개', 'Unit 8: 50 words', 'english', 'done']] },
  { tasks: [['과학 3~5단원 문제', 'Science questions, ch. 3–5', 'science', 'done'], ['사회 보고서 제출!', 'Hand in the report!', 'social', 'done']] },
  { tasks: [['영어 서술형 연습', 'Practise long answers', 'english', 'done'], ['이차함수 그래프 15문제', 'Parabolas, 15 questions', 'maths', 'partial', { pr: 60 }]] },
  { tasks: [['국어 오답 정리', 'Korean: go over mistakes', 'korean', 'done'], ['과학 기출 1회', 'Science past paper', 'science', 'missed']] },
  { tasks: [['과학 기출 1회, 이번엔 진짜', 'Science paper, for real', 'science', 'done'], ['7~8과 단어 총정리', 'All words of units 7–8', 'english', 'done']] },
  { tasks: [['수학 기출 4회: 78점!', 'Maths paper 4: 78 marks!', 'maths', 'done'], ['부호 실수 세기: 0개', 'Count sign slips: none', 'review', 'done']] },
  {
    tasks: [['수학 기출 5회', 'Maths paper 5', 'maths', 'open', { pr: 30 }], ['헷갈리는 단어 20개', 'The 20 trickiest words', 'english', 'open'], ['사회 2~4단원 훑기', 'Skim Social ch. 2–4', 'social', 'open'], ['아무것도 안 하기 30분', 'Do nothing for 30 min', 'rest', 'open']],
    comment: ['짝이 나한테 수학을 물어봤다. 나한테!', 'Somebody asked me about maths. Me!'],
    links: [['기말고사 시간표', 'The exam timetable', 'https://school.example/finals'], ['기출 5회 해설', 'Paper 5, worked out', 'https://lectures.example/paper-5'], ['컴퓨터용 사인펜 사기', 'Buy two spare pens']],
    sticker: sticker('exam', 990, 1560, 8),
  },
]

/**
 * Tasks in the same form as those of a study day, but outside STUDY_DAYS, so they do not shift its
 * count of 28. All three are done, and none needs a pr. The 78 is the mark of the fourth maths
 * paper on the last day but one; should that mark change, this line, the paper's own task and the
 * row of marks in the memo of the later month have to change with it.
 */
export const LOGGED_TASKS: readonly DemoTask<Subject>[] = [
  ['영단어 50개', '50 English words', 'english', 'done'],
  ['과학 오답 보기', 'Science mistakes', 'science', 'done'],
  ['78점 바라보기', 'Gaze at the 78', 'rest', 'done'],
]

// oxfmt-ignore
export const STUDY_WEEKS: readonly (DemoWeek & { readonly cells: readonly number[] })[] = [
  { goal: ['일단 책상에 앉기', 'Just sit down at the desk'], review: ['앉기는 했다. 42점의 충격이 컸다.', 'I sat down. The 42 helped.'], stars: 4, cells: [1, 2, 3, 5, 6], plan: ['휴대폰은 부엌에 두고 온다.', 'The phone stays in the kitchen.'] },
  { goal: ['근의 공식과 화해하기', 'Make peace with quadratics'], review: ['공식이 어디서 왔는지 알고 나니 덜 밉다.', 'I hate the formula less now I know where it’s from.'], stars: 4, cells: [1, 3, 6, 7], plan: ['답지는 10분 버틴 다음에 본다.', 'Ten minutes of trying before I look at the answers.'] },
  { goal: ['틀린 문제 또 안 틀리기', 'Make only new mistakes'], review: ['13점 올랐고 잠은 그만큼 줄었다.', 'Up 13 marks, and down about as many hours of sleep.'], stars: 3, cells: [1, 2, 4, 6], plan: ['마이너스가 보이면 괄호부터 친다.', 'See a minus, write a bracket.'] },
  { goal: ['수학 70점 넘기', 'Get past 70 in maths'], stars: 0, cells: [1, 2, 4, 7], plan: ['새 문제집 금지. 풀던 것만 끝까지.', 'No new workbooks. Finish the old one.'] },
]

// oxfmt-ignore
export const FORMULAS: readonly DemoBox[] = [
  [140, 400, ['근의 공식\nx = (-b ± √D) / 2a', 'Quadratic formula\nx = (-b ± √D) / 2a']],
  [700, 700, ['판별식\nD = b²- 4ac', 'Discriminant\nD = b²- 4ac']],
  [140, 1000, ['두 근의 합과 곱\n합 -b/a, 곱 c/a', 'The two roots\nsum -b/a, product c/a']],
]

// oxfmt-ignore
export const STUDY_PAGES = {
  formulas: { title: ['수학 공식: ax²+ bx + c = 0', 'Formulas: ax²+ bx + c = 0'] },
  mistakes: {
    title: ['오답 노트', 'My mistakes'],
    text: lines(
      ['수학: (-3)²= 9인데 -9라고 씀. 틀린 9문제 중 6개가 부호!', 'Maths: (-3)²= 9, not -9. Six of my nine slips were signs!'],
      ['영어: look forward to 뒤에는 -ing', 'English: it’s “look forward to seeing”, not “to see”'],
      ['과학: 식물은 낮에도 호흡한다. 밤에만 하는 게 아님', 'Science: plants respire by day as well, not only at night'],
      ['사회: 위도가 가로줄, 경도가 세로줄. 제발', 'Social: latitude runs across, longitude up and down. Please'],
    ),
  },
  quote: { text: ['나는 수학을 못하는 게 아니라\n마이너스를 못 보는 거였다.', 'I was never bad at maths.\nI just didn’t see the minus.'], by: ['67점의 나', 'Me, wiser'] },
  cornell: {
    title: ['과학 4단원: 광합성', 'Science ch. 4: photosynthesis'],
    cue: lines(['무엇?', 'What?'], BLANK, ['어디서?', 'Where?'], BLANK, ['재료는?', 'From what?'], BLANK, ['산물은?', 'Making what?'], BLANK, ['빨라지려면?', 'Faster when?']),
    text: lines(
      ['빛에너지로 양분을 만드는 과정', 'Making food with light energy'], BLANK,
      ['엽록체. 엽록소가 빛을 흡수한다', 'In chloroplasts, where chlorophyll takes in light'], BLANK,
      ['물(뿌리에서) + 이산화 탄소(기공으로)', 'Water (roots) + carbon dioxide (stomata)'], BLANK,
      ['포도당 + 산소. 포도당은 녹말로 저장', 'Glucose + oxygen. Glucose is stored as starch'], BLANK,
      ['빛이 세고 이산화 탄소가 많을수록', 'More light, more carbon dioxide, some warmth,'],
      ['단, 어느 선을 넘으면 더 안 늘어남 (나처럼)', 'but only up to a point (like me)'],
    ),
    sum: lines(
      ['물 + 이산화 탄소 + 빛 → 포도당 + 산소', 'Water + carbon dioxide + light → glucose + oxygen'],
      ['호흡은 그 반대 방향. 식물은 둘 다 한다.', 'Respiration runs the other way. Plants do both.'],
    ),
  },
} as const satisfies Record<string, DemoFields>

/**
 * The whole row is shared, since name, number and list are the same in both months; an edit here
 * reaches both. With as const it stays a row of exactly three parts. Without it the type would
 * widen to an array of mixed values, and STUDY_MONTHS would not accept it. If one month should
 * ever differ, share only the name, as the next two constants do.
 */
const FIFTY_WORDS = [['단어 50개', '50 words'], 2, [1, 2, 3, 4, 5, 6]] as const
/**
 * Only the name is shared, because the lists differ: five entries in the earlier month, [1, 2, 4,
 * 6, 7], and six in the later, [1, 2, 3, 5, 6, 7]. The memo of the earlier month, 'Lessons count
 * towards the six', leans on the number in this name, so the two have to be changed together.
 */
const SIX_HOURS: SampleText = ['공부 6시간', 'Six hours']
/**
 * Shared by name like SIX_HOURS. Both months list five entries, but not the same ones: 3 in the
 * earlier gives way to 2 in the later. STUDY_WORDS.logMemo makes the same promise of being in bed
 * by midnight, so a different hour here would leave the planner contradicting itself.
 */
const EARLY_NIGHT: SampleText = ['12시 전 취침', 'Bed by 12']

// oxfmt-ignore
export const STUDY_MONTHS: DemoMonths = [
  {
    goals: [['수학 포기 안 하기', 'Don’t give up on maths', 'done'], ['지각 안 하기', 'Never be late', 'done']],
    todos: [['독서실 등록', 'Book the study room', 'done'], ['문제집 사기', 'Buy a workbook', 'done'], ['책상 발굴', 'Dig out the desk', 'done']],
    habits: [FIFTY_WORDS, [SIX_HOURS, 1, [1, 2, 4, 6, 7]], [EARLY_NIGHT, 6, [1, 3, 4, 5, 7]]],
    memo: ['6시간은 수업 포함. 당연히.', 'Lessons count towards the six.'],
  },
  {
    goals: [['기말 수학 80점', '80 in the maths final'], ['단어 시험 만점', 'Full marks for words'], ['끝나고 열두 시간 자기', 'Then sleep for 12 hours']],
    todos: [
      ['기출 문제 뽑기', 'Print past papers', 'done'], ['짝 필기 돌려주기', 'Give back Min’s notes', 'done'],
      ['사인펜 사기', 'Buy spare pens'], ['오답 노트 한 번 더', 'Mistakes, once more'],
    ],
    habits: [FIFTY_WORDS, [SIX_HOURS, 1, [1, 2, 3, 5, 6, 7]], [EARLY_NIGHT, 6, [1, 2, 4, 5, 7]]],
    memo: ['42 → 55 → 67 → 78 → ?', '42 → 55 → 67 → 78 → ?'],
  },
]
