// What a plan's planner is filled with besides the plan itself. The exam is on Korean history and is taken in Korean.
import type { Category } from '../records/types.ts'

/**
 * Keyed by the type of a plan's item. A type that is not here is no error: signOfKind gives it a
 * dot, and insideList in the texts leaves it out.
 */
export const ITEM_KINDS = new Map([
  ['lecture', { sign: '▶', name: '강의' }],
  ['quiz', { sign: '✎', name: '문풀' }],
  ['review', { sign: '↻', name: '복습' }],
])

/**
 * The exam day's item in samplePlan has the type 'other', so it gets the dot.
 */
export const signOfKind = (kind: string): string => ITEM_KINDS.get(kind)?.sign ?? '•'

/**
 * Ids of pens in partnerCategories, which takes them from here, so the two stay in step. Pens 3, 4
 * and 5 are plain numbers there, and a further name here must not take one of those.
 */
export const PEN = { lecture: 0, quiz: 1, review: 2, exam: 6 } as const

/**
 * The ids run from 0 to 6, each used once, and hex is written without #. Only the pens for breaks
 * and private plans, 4 and 5, have counts false.
 */
export const partnerCategories: readonly Category[] = [
  { id: PEN.lecture, name: '강의 듣기', hex: '8CB8F2', counts: true },
  { id: PEN.quiz, name: '문제 풀기', hex: 'F7B267', counts: true },
  { id: PEN.review, name: '오답 정리', hex: 'F4A0B9', counts: true },
  { id: 3, name: '암기·정리', hex: 'C6B0F0', counts: true },
  { id: 4, name: '쉬는 시간', hex: 'CFCFD4', counts: false },
  { id: 5, name: '개인 일정', hex: '8EDCD2', counts: false },
  { id: PEN.exam, name: '시험 준비', hex: 'F08A7E', counts: true },
]

export const DEFAULT_DDAY_TITLE = '시험'
export const MINUTES = '분'

/** What a title or a day's theme gives away. */
export const SAYS = { mistakes: /오답|복습/, mockExam: /실전/, wrapUp: /^마무리/, review: /복습|섞어서/ }

/** The titles of quizzes that have a sticker, as they begin. */
export const QUIZ_TITLES = {
  gichul10: '기출 10문항',
  gichul20: '기출 20문항',
  ox10: 'OX 10문항',
  ox20: 'OX 20문항',
  blank10: '빈칸 10문항',
  blank20: '빈칸 20문항',
}

/**
 * Row n is the theme of day n in samplePlan, so the order is that of study and the length decides
 * how many days have lectures. The type demands exactly three summary lines. Keep 실전 out of a
 * theme here: the stickers would take its day for a mock exam, lectures or not.
 */
export const PARTNER_STUDY_ROWS: readonly (readonly [theme: string, ...summary: [string, string, string]])[] = [
  [
    '선사·초기 국가',
    '주먹도끼 → 빗살무늬 토기 → 고인돌',
    '고조선 8조법, 기원전 108 멸망',
    '부여 영고 · 고구려 동맹 · 동예 무천',
  ],
  ['삼국·가야', '4C 근초고왕 · 5C 장수왕 · 6C 진흥왕', '427 평양 천도, 612 살수 대첩', '532 금관가야, 562 대가야 멸망'],
  [
    '남북국·신라 하대·후삼국',
    '676 삼국 통일, 신문왕 9주 5소경',
    '698 대조영 발해, 선왕 해동성국',
    '900 견훤 후백제, 901 궁예 후고구려',
  ],
  ['고려 ①', '918 왕건 건국, 936 후삼국 통일', '광종 노비안검법 · 과거제(958)', '993 서희 담판, 1019 귀주 대첩'],
  ['고려 ②', '1170 무신 정변, 1232 강화 천도', '1270 개경 환도, 삼별초 항쟁', '공민왕 반원 개혁, 1388 위화도 회군'],
  [
    '조선 전기·중기',
    '1392 건국, 1446 훈민정음 반포',
    '성종 경국대전 완성, 사림과 사화',
    '1592 임진왜란, 1636 병자호란',
  ],
  ['조선 후기 ①', '현종 예송, 숙종 환국', '영조 탕평비 · 균역법(1750)', '정조 규장각 · 장용영 · 수원 화성'],
  ['조선 후기 ②', '1811 홍경래의 난, 1862 임술 농민 봉기', '정약용 목민심서, 박지원 열하일기', '1860 최제우 동학 창시'],
  [
    '개항 전후·대한제국·국권 피탈 ①',
    '1866 병인양요, 1871 신미양요',
    '1876 강화도 조약, 1882 임오군란',
    '1884 갑신정변, 1894 갑오개혁',
  ],
  [
    '개항 전후·대한제국·국권 피탈 ②',
    '1896 아관 파천 · 독립 협회',
    '1897 대한 제국, 1905 을사늑약',
    '1907 헤이그 특사, 1910 국권 피탈',
  ],
  [
    '일제 강점기·독립운동 ①',
    '1910년대 무단 통치 · 토지 조사 사업',
    '1919 3·1 운동 → 임시 정부 수립',
    '1920 봉오동 전투 · 청산리 대첩',
  ],
  [
    '일제 강점기·독립운동 ②',
    '1927 신간회, 1929 광주 학생 항일 운동',
    '1932 이봉창 · 윤봉길 의거',
    '1940 한국광복군 창설',
  ],
  ['현대 대한민국', '1945 광복, 1948 정부 수립', '1950 6·25 전쟁, 1960 4·19 혁명', '1980 5·18, 1987 6월 민주 항쟁'],
]

/**
 * The keys are those of SAYS except mistakes, which has no advice. Each text is three lines parted
 * by a line break.
 */
export const ADVICE = {
  mockExam: '시간을 재고 끝까지 풀기\n막히는 문제는 표시하고 넘기기\n채점한 뒤 틀린 까닭 적기',
  wrapUp: '새 내용보다 오답 노트 먼저\n연표로 흐름 한 번 훑기\n수험표 · 신분증 미리 챙기기',
  review: '틀린 문제부터 다시 풀기\n헷갈린 선지는 한 줄로 정리\n앞뒤 사건을 이어서 말해 보기',
}

/** A proverb, and a word of courage. */
export type Saying = readonly [proverb: string, courage: string]

/**
 * The order matters where they are given out day by day: the first speaks of the opening page, the
 * thirteenth of having come far since the first day, the last of 21 of one final dot.
 */
export const PARTNER_PROVERBS: readonly Saying[] = [
  ['시작이 반이다', '첫 장을 폈으니 벌써 절반이에요.'],
  ['천 리 길도 한 걸음부터', '오늘 몫만 걸으면 돼요.'],
  ['티끌 모아 태산', '10분도 쌓이면 실력이 돼요.'],
  ['공든 탑이 무너지랴', '들인 시간은 어디 가지 않아요.'],
  ['온고지신', '어제 배운 것에서 오늘이 보여요.'],
  ['낙숫물이 댓돌을 뚫는다', '꾸준함이 가장 힘이 세요.'],
  ['구슬이 서 말이라도 꿰어야 보배', '배운 것을 흐름으로 이어 봐요.'],
  ['첫술에 배부르랴', '아직 낯선 게 당연해요.'],
  ['우공이산', '한 삽씩 뜨면 산도 옮겨요.'],
  ['아는 길도 물어 가라', '익숙한 곳도 한 번 더 확인해요.'],
  ['무쇠도 갈면 바늘 된다', '어려운 단원도 결국 손에 익어요.'],
  ['비 온 뒤에 땅이 굳어진다', '틀린 문제가 나를 단단하게 해요.'],
  ['일취월장', '첫날보다 훨씬 멀리 왔어요.'],
  ['급할수록 돌아가라', '조급한 날엔 기본부터 봐요.'],
  ['우물을 파도 한 우물을 파라', '보던 책 한 권을 끝까지 믿어요.'],
  ['칠전팔기', '다시 풀면 그때는 내 문제예요.'],
  ['돌다리도 두들겨 보고 건너라', '선지는 끝까지 읽고 골라요.'],
  ['지성이면 감천', '들인 정성은 꼭 돌아와요.'],
  ['고생 끝에 낙이 온다', '끝이 보이기 시작했어요.'],
  ['유비무환', '준비한 만큼 마음이 편해져요.'],
  ['화룡점정', '이제 마지막 점만 찍으면 돼요.'],
]

/**
 * Kept out of the list because it sends the reader off to the exam, which fits no other day.
 */
export const EXAM_DAY_SAYING: Saying = ['진인사대천명', '할 만큼 했어요. 나를 믿고 다녀와요.']
