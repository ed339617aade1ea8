// What stands in the sample planner: three weeks of somebody who plans events, learns for an English test and means to go to
// the gym. Every text stands in Korean and in English. The weeks fit any date, so no text names a season or a month.
import type { SampleMark, SamplePen, SampleText } from './sample-text.ts'

/**
 * Holds the texts, times and marks of the sample planner as plain data without dates. SAMPLE_DAYS
 * is a list of twenty-one scripts and SAMPLE_WEEK_NOTES has one entry for each of their three
 * weeks, so it is the position in a list that ties a text to its weekday or week. A script names
 * its coming events by the keys declared here, and SAMPLE_DDAYS gives each key its wording.
 * Scripts refer to weekdays and to one another, so a day that is moved, dropped or rewritten alone
 * can leave another day's text without its point.
 */
export type SampleDDay = 'deadline' | 'exam' | 'trip'

/** A task for the evening is still open when the planner is opened. A moved one is done on the day after. */
type TaskRow = readonly [...SampleText, pen: SamplePen, mark: SampleMark, when?: 'late']
/** From and until a time of the day. */
type Span = readonly [start: string, end: string]

/**
 * The three required lists exist on each day, even if empty, so they can be looped over without a
 * check; the optional fields are left out when a day has nothing for them. A text that is spread
 * into a row takes two places, Korean and then English. In a task row the texts are therefore at 0
 * and 1, the pen at 2, the mark at 3 and the optional 'late' at 4.
 */
export interface DayScript {
  /**
   * Written days have two to seven rows. The 'late' rows close each list, so if today is the third
   * Monday, the first four of its six tasks are done and the last two are still open. A moved task
   * is not listed again in the next script: the dentist is marked as moved on the second Tuesday
   * and is missing from Wednesday's rows. Adding it there by hand would put it on that day twice.
   */
  readonly tasks: readonly TaskRow[]
  /**
   * Spans run in order of time, start and end on full ten minutes and never overlap, though one
   * may begin where another ends, as at 11:30 on the first Tuesday. The paint has to agree with
   * the marks: a pen whose tasks were all missed or moved that day is not painted. On the third
   * Friday the one mail task is missed, so no span has the mail pen. The rest pen is often painted
   * without any task. In the third week no span crosses 18:00, so the evening of today can be left
   * out without cutting a span in two.
   */
  readonly paint: readonly (readonly [...Span, pen: SamplePen])[]
  /**
   * One or two spans on each written day, the earlier first, and without a pen. They keep clear of
   * the painted spans but may touch them: on the first Tuesday the mail ends at 12:00 and lunch
   * begins at 12:00. The first two Saturdays and the third Sunday have a midday meal only. As with
   * the paint, no meal of the third week crosses 18:00.
   */
  readonly meals: readonly Span[]
  /**
   * The time comes first here, so the Korean text is at 1 and the English at 2, unlike in a task
   * row. Each note starts in a gap between paint and meals, with at least half an hour free after
   * it: on the third Tuesday the coffee stands at 10:20, where one span ends, and the next begins
   * at 10:50. When a painted span is made longer, check that it does not run into a note. The
   * texts are a word or two long.
   */
  readonly notes?: readonly (readonly [time: string, ...SampleText])[]
  /**
   * Each day but the unused Monday has one. Many only make sense beside the day's marks or an
   * earlier day: the gym is missed on the second Monday, the second Friday and the third Tuesday,
   * and the third Saturday's comment about being remembered there works because that task is done
   * at last. Change such a mark and its comment together.
   */
  readonly comment?: SampleText
  /**
   * Pairs of a short tag and its text, at most two a day. Both halves keep their own pair of
   * languages and are not spread, and each tag ends with its colon in both. Some memos name a
   * weekday and count on a later script: the library book noted on the first Thursday as due on
   * Saturday is returned that Saturday, and the kimchi announced for Tuesday is put away on the
   * second Tuesday.
   */
  readonly memos?: readonly (readonly [tag: SampleText, text: SampleText])[]
  /**
   * The scripts use 1 to 8 and never 0. Four of the written days leave it out, the first Wednesday
   * among them, so whoever reads this field has to expect undefined.
   */
  readonly theme?: number
  /**
   * Holds keys and neither names nor dates, at most two a day and in the order in which SampleDDay
   * lists them. The set changes as the story goes on: the trip first appears on the second
   * Saturday, when its room is booked, and the deadline stands only on Monday to Friday of the
   * third week. A day without any leaves the field out.
   */
  readonly ddays?: readonly SampleDDay[]
  /** The place in the list of tasks, as its highlighters order it, before which a line stays empty. */
  readonly blankBefore?: number
  /**
   * Typed as true alone, so a working day leaves it out and false does not compile. Only the
   * second Sunday sets it. That day still has tasks, paint and meals, so the flag does not stand
   * for an empty script.
   */
  readonly dayOff?: true
}

/**
 * Korean first, English second, as in each text of the scripts. The order carries the meaning,
 * since nothing else in the pair tells which language is which.
 */
export const SAMPLE_NAME: SampleText = ['예시 플래너', 'Sample Planner']
/**
 * The line breaks belong to the text: both languages are split into three lines by hand. A new
 * wording should bring its own breaks.
 */
export const SAMPLE_MOTTO: SampleText = [
  '서두르지 않고\n하루에 한 장씩\n끝까지 써 보기',
  'No hurry:\njust one page a day,\nall the way to the end',
]
/** Written on the last day, whatever weekday it is. */
export const SAMPLE_TODAY_COMMENT: SampleText = ['여기까지 왔다. 저녁은 천천히!', 'Got this far. An easy evening now!']
/** It is early evening on the last day: nothing is painted from here on. */
export const SAMPLE_NOW_TIME = '18:00'

/**
 * The Record type asks for a name for each key of SampleDDay, so a new key without a name here
 * fails to compile, and so does a name for an unknown key. The scripts repeat only the key, which
 * lets a wording change in this one place. No date is kept here, in line with weeks that fit any
 * date.
 */
export const SAMPLE_DDAYS: Readonly<Record<SampleDDay, SampleText>> = {
  deadline: ['행사 제안서 마감', 'Event proposal due'],
  exam: ['영어 시험', 'English test'],
  trip: ['제주 여행', 'Jeju trip'],
}

// oxfmt-ignore
export const SAMPLE_WEEK_NOTES: readonly { readonly goal: SampleText; readonly review: SampleText; readonly stars: number }[] = [
  {
    goal: ['행사장 정하기, 영어는 매일 조금씩', 'Pick a venue, and a little English every day'],
    review: ['행사장은 정했고, 영어는 하루 쉬었다.', 'Found the venue. English took a day off.'],
    stars: 3,
  },
  {
    goal: ['예산과 초대장 끝내기', 'Finish the budget and the invitations'],
    review: ['예산은 끝, 초대장은 거의, 헬스장은 아직.', 'Budget done, invitations nearly, gym not yet.'],
    stars: 4,
  },
  {
    goal: ['제안서를 여유 있게 완성하기', 'Finish the proposal with time to spare'],
    review: ['한 장씩 쓰니 생각보다 빠르다.', 'One page at a time is faster than I thought.'],
    stars: 4,
  },
]

/**
 * Fills the place of the first Monday, which is never shown. Fourteen days that end in the third
 * week end at index 14 to 20 and so begin at index 1 to 7: with today a Monday they are 1 to 14,
 * with today a Sunday 7 to 20. Index 0 is out of reach, yet it has to be filled, because without
 * it each later script would slide back to the weekday before its own.
 */
const unused: DayScript = { tasks: [], paint: [], meals: [] }

/** Three weeks, Monday first. The planner takes the last fourteen days up to today's weekday in the third week. */
// oxfmt-ignore
export const SAMPLE_DAYS: readonly DayScript[] = [
  // First week: a venue is looked for.
  unused,
  {
    tasks: [
      ['행사장 후보 다섯 곳 추리기', 'Shortlist five venues', 'plan', 'done'],
      ['회의 자료 만들기', 'Slides for the meeting', 'focus', 'done'],
      ['케이터링 업체에 견적 요청', 'Ask caterers for quotes', 'mail', 'done'],
      ['팀 주간 회의', 'Weekly team meeting', 'meet', 'done'],
      ['영어 단어 30개', '30 English words', 'study', 'done', 'late'],
      ['저녁 산책 30분', 'Evening walk, 30 min', 'me', 'done', 'late'],
    ],
    paint: [
      ['08:10', '08:50', 'rest'], ['09:00', '10:20', 'focus'], ['10:30', '11:30', 'meet'], ['11:30', '12:00', 'mail'],
      ['13:10', '15:00', 'plan'], ['15:30', '17:40', 'focus'], ['20:00', '20:30', 'me'], ['21:00', '22:00', 'study'],
    ],
    meals: [['12:00', '13:00'], ['19:00', '19:40']],
    notes: [['15:00', '커피', 'Coffee']],
    comment: ['새 플래너, 새 마음. 일단 3일만!', 'New planner, new me. Three days at least!'],
    memos: [
      [['장보기:', 'Shop:'], ['우유, 달걀, 대파', 'Milk, eggs, leeks']],
      [['행사장:', 'Venue:'], ['주차되는 곳부터', 'Parking comes first']],
    ],
    theme: 1,
  },
  {
    tasks: [
      ['행사장 두 곳 답사', 'Visit two venues', 'plan', 'done'],
      ['견적 비교표 만들기', 'Compare the quotes', 'focus', 'partial'],
      ['인쇄소에 전화하기', 'Call the print shop', 'mail', 'done'],
      ['세탁소에서 셔츠 찾기', 'Pick up my shirts', 'me', 'done'],
      ['듣기 모의고사 1회', 'Listening test 1', 'study', 'done', 'late'],
    ],
    paint: [
      ['08:10', '08:40', 'rest'], ['09:00', '09:40', 'mail'], ['09:50', '11:50', 'plan'], ['13:20', '15:30', 'plan'],
      ['15:40', '17:30', 'focus'], ['18:10', '18:40', 'me'], ['20:40', '21:50', 'study'],
    ],
    meals: [['12:00', '13:10'], ['19:10', '19:50']],
    comment: ['답사는 결국 다리로 하는 일', 'Site visits are mostly leg day'],
    memos: [[['답사:', 'Visit:'], ['2층 화장실이 멀다', 'Toilets: very far']]],
    ddays: ['exam'],
  },
  {
    tasks: [
      ['행사 콘셉트 초안 쓰기', 'Draft the event concept', 'plan', 'done'],
      ['디자인팀과 포스터 회의', 'Poster talk with design', 'meet', 'done'],
      ['밀린 메일 모두 답하기', 'Answer all old emails', 'mail', 'done'],
      ['영어 단어 30개', '30 English words', 'study', 'done', 'late'],
      ['화분에 물 주기', 'Water the plants', 'me', 'done', 'late'],
    ],
    paint: [
      ['08:10', '08:50', 'rest'], ['09:00', '11:00', 'plan'], ['11:10', '12:00', 'mail'], ['13:00', '14:20', 'meet'],
      ['14:30', '16:10', 'mail'], ['16:40', '18:00', 'plan'], ['20:10', '20:30', 'me'], ['20:40', '21:40', 'study'],
    ],
    meals: [['12:00', '12:50'], ['19:00', '19:50']],
    notes: [['16:10', '졸림', 'Sleepy']],
    comment: ['안 읽은 메일 0통. 사진 찍어 둘걸.', 'Inbox zero. Should have taken a photo.'],
    memos: [
      [['포스터:', 'Poster:'], ['파란색만 다섯 가지', 'Five kinds of blue']],
      [['도서관:', 'Library:'], ['책 반납 토요일까지', 'Book due Saturday']],
    ],
    theme: 5,
    ddays: ['exam'],
  },
  {
    tasks: [
      ['주간 보고서 보내기', 'Send the weekly report', 'focus', 'done'],
      ['예산 1차안 짜기', 'First budget draft', 'plan', 'done'],
      ['다음 주 회의실 예약', 'Book next week’s room', 'mail', 'done'],
      ['민지랑 저녁 먹기', 'Dinner with Minji', 'me', 'done', 'late'],
      ['이번 주 가계부 적기', 'Log this week’s spending', 'me', 'done', 'late'],
    ],
    paint: [
      ['08:10', '08:50', 'rest'], ['09:00', '10:40', 'focus'], ['10:50', '11:20', 'mail'], ['13:10', '15:40', 'plan'],
      ['15:50', '17:50', 'focus'], ['18:10', '18:50', 'rest'], ['21:30', '22:00', 'me'],
    ],
    meals: [['12:00', '13:00'], ['19:00', '20:50']],
    comment: ['불금은 보고서를 보낸 다음부터', 'The weekend starts at “Send”'],
    memos: [
      [['민지:', 'Minji:'], ['생일 선물 미리 고르기', 'Pick a birthday gift']],
      [['맛집:', 'Eat:'], ['시장 골목 칼국수', 'Market lane noodles']],
    ],
    theme: 2,
  },
  {
    tasks: [
      ['도서관에 책 반납', 'Return the library book', 'me', 'done'],
      ['기출 문제 30번까지', 'Past paper, up to no. 30', 'study', 'partial'],
      ['욕실 청소', 'Clean the bathroom', 'me', 'done'],
      ['영화 한 편 보기', 'Watch a movie', 'rest', 'done', 'late'],
    ],
    paint: [['10:40', '11:30', 'me'], ['13:30', '15:00', 'study'], ['16:40', '17:30', 'me'], ['20:30', '22:30', 'rest']],
    meals: [['12:00', '12:50']],
    notes: [['09:20', '늦잠', 'Slept in'], ['15:10', '빵집', 'Bakery']],
    comment: ['17번 문제에서 빵을 사러 갔다', 'Got to no. 17, then went out for bread'],
    memos: [[['영화:', 'Movie:'], ['졸다가 결말 놓침', 'Slept through the end']]],
    theme: 4,
  },
  {
    tasks: [
      ['이불 빨래', 'Wash the bedding', 'me', 'done'],
      ['엄마께 전화드리기', 'Call Mom', 'me', 'done'],
      ['듣기 모의고사 2회', 'Listening test 2', 'study', 'done', 'late'],
      ['다음 주 계획 세우기', 'Plan next week', 'plan', 'done', 'late'],
    ],
    paint: [['10:20', '11:40', 'me'], ['19:40', '20:50', 'study'], ['21:10', '21:40', 'plan']],
    meals: [['12:30', '13:20'], ['18:30', '19:20']],
    comment: ['이불에서 햇볕 냄새가 난다', 'The blankets smell of sunshine'],
    memos: [[['택배:', 'Parcel:'], ['엄마 김치 화요일 도착', 'Mom’s kimchi, Tuesday']]],
    theme: 6,
    ddays: ['exam'],
  },
  // Second week: the budget, the invitations, and kimchi.
  {
    tasks: [
      ['예산 숫자 다시 맞추기', 'Recheck the budget', 'focus', 'done'],
      ['팀 주간 회의', 'Weekly team meeting', 'meet', 'done'],
      ['계약서 검토 부탁하기', 'Send the contract to legal', 'mail', 'done'],
      ['시식 날짜 잡기', 'Set a date for the tasting', 'plan', 'done'],
      ['영어 단어 30개', '30 English words', 'study', 'done', 'late'],
      ['헬스장 가기', 'Go to the gym', 'me', 'missed', 'late'],
    ],
    paint: [
      ['08:10', '08:40', 'rest'], ['09:00', '10:20', 'focus'], ['10:30', '11:40', 'meet'], ['13:00', '13:40', 'mail'],
      ['13:50', '15:20', 'focus'], ['15:30', '16:30', 'plan'], ['16:40', '17:50', 'focus'], ['18:10', '18:50', 'rest'],
      ['21:00', '21:50', 'study'],
    ],
    meals: [['12:00', '12:50'], ['19:10', '20:00']],
    comment: ['헬스장은 오늘도 무사하다', 'The gym is safe for another day'],
    memos: [
      [['계약:', 'Contract:'], ['취소 규정 확인하기', 'Check cancellation']],
      [['냉장고:', 'Fridge:'], ['김치 자리 비우기', 'Make room for kimchi']],
    ],
    ddays: ['exam'],
    blankBefore: 4,
  },
  {
    tasks: [
      ['케이터링 시식', 'Catering tasting', 'meet', 'done'],
      ['시식 후기 공유하기', 'Share the tasting notes', 'mail', 'done'],
      ['행사 진행표 만들기', 'Write the running order', 'plan', 'partial'],
      ['치과 예약하기', 'Book the dentist', 'me', 'moved'],
      ['독해 지문 두 개', 'Two reading passages', 'study', 'done', 'late'],
      ['김치 통에 옮기기', 'Put the kimchi away', 'me', 'done', 'late'],
    ],
    paint: [
      ['08:10', '08:50', 'rest'], ['09:00', '09:50', 'mail'], ['10:00', '11:00', 'plan'], ['11:10', '12:00', 'meet'],
      ['13:30', '14:20', 'mail'], ['14:30', '16:20', 'plan'], ['16:30', '17:50', 'focus'], ['18:10', '18:50', 'rest'],
      ['20:20', '20:40', 'me'], ['20:50', '22:00', 'study'],
    ],
    meals: [['12:00', '12:50'], ['19:20', '20:00']],
    notes: [['13:00', '배부름', 'So full']],
    comment: ['시식도 일이다. 열심히 일했다.', 'Tasting is work. I worked very hard.'],
    memos: [[['시식:', 'Tasting:'], ['3번 샌드위치, 만장일치', 'No. 3 wins, no debate']]],
    theme: 3,
    ddays: ['exam'],
  },
  {
    tasks: [
      ['행사 진행표 마무리', 'Finish the running order', 'plan', 'done'],
      ['현수막 문구 정하기', 'Settle the banner text', 'focus', 'done'],
      ['협력사와 화상 회의', 'Video call with partners', 'meet', 'done'],
      ['사진작가 일정 확인', 'Check the photographer', 'mail', 'done'],
      ['문법 오답 정리', 'Review grammar mistakes', 'study', 'done', 'late'],
    ],
    paint: [
      ['08:10', '08:40', 'rest'], ['09:00', '10:30', 'plan'], ['10:40', '11:50', 'focus'], ['13:00', '13:30', 'mail'],
      ['13:40', '14:50', 'meet'], ['15:00', '16:10', 'plan'], ['16:20', '17:40', 'focus'], ['18:00', '18:40', 'rest'],
      ['20:30', '21:40', 'study'],
    ],
    meals: [['12:00', '12:50'], ['19:00', '19:40']],
    comment: ['음소거인 채로 3분을 발표했다', 'Presented for three minutes on mute'],
    theme: 4,
  },
  {
    tasks: [
      ['초대 명단 정리', 'Sort the guest list', 'focus', 'done'],
      ['초대장 문구 다듬기', 'Polish the invitation', 'plan', 'partial'],
      ['포스터 시안 고르기', 'Choose the poster', 'meet', 'done'],
      ['인쇄소에 회신하기', 'Reply to the print shop', 'mail', 'done'],
      ['듣기 모의고사 3회', 'Listening test 3', 'study', 'done', 'late'],
      ['코트 세탁소에 맡기기', 'Coat to the cleaners', 'me', 'moved', 'late'],
      ['화분에 물 주기', 'Water the plants', 'me', 'done', 'late'],
    ],
    paint: [
      ['08:10', '08:50', 'rest'], ['09:00', '10:50', 'focus'], ['11:00', '12:00', 'meet'], ['13:00', '13:30', 'mail'],
      ['13:40', '15:20', 'plan'], ['16:00', '17:50', 'focus'], ['18:10', '19:00', 'rest'], ['20:10', '20:30', 'me'],
      ['20:50', '21:50', 'study'],
    ],
    meals: [['12:00', '12:50'], ['19:20', '20:00']],
    notes: [['15:20', '소나기', 'Rain!']],
    comment: ['투표 결과, 포스터는 또 파란색', 'By popular vote, the poster is blue again'],
    memos: [
      [['명단:', 'Guests:'], ['직함은 두 번씩 확인', 'Double-check job titles']],
      [['우산:', 'Umbrella:'], ['회사에 셋, 집에 없음', 'Three at work, none here']],
    ],
    ddays: ['exam'],
  },
  {
    tasks: [
      ['주간 보고서 보내기', 'Send the weekly report', 'focus', 'done'],
      ['초대장 보낼 준비', 'Get the invitations ready', 'plan', 'partial'],
      ['신입 환영 점심', 'Lunch with the new hire', 'meet', 'done'],
      ['회의록 공유하기', 'Share the minutes', 'mail', 'done'],
      ['영어 단어 시험', 'Quiz myself on words', 'study', 'done', 'late'],
      ['헬스장 가기', 'Go to the gym', 'me', 'missed', 'late'],
    ],
    paint: [
      ['08:10', '08:40', 'rest'], ['09:00', '11:00', 'focus'], ['11:10', '11:50', 'mail'], ['13:10', '13:40', 'meet'],
      ['13:50', '17:20', 'plan'], ['18:00', '18:40', 'rest'], ['21:00', '21:40', 'study'],
    ],
    meals: [['12:00', '13:00'], ['19:00', '20:20']],
    notes: [['17:20', '칼퇴!', 'Home!']],
    comment: ['헬스장 0 : 치킨 1', 'Gym 0, fried chicken 1'],
    memos: [
      [['신입:', 'New hire:'], ['지훈 씨! 지운 씨 아님', 'Jihoon, not Jiwoon!']],
      [['여행:', 'Trip:'], ['주말에 숙소 찾기', 'Find a room this weekend']],
    ],
    theme: 7,
    ddays: ['exam'],
  },
  {
    tasks: [
      ['여행 숙소 예약하기', 'Book a room for the trip', 'me', 'done'],
      ['독해 지문 세 개', 'Three reading passages', 'study', 'partial'],
      ['자전거 바람 넣기', 'Pump up the bike tires', 'me', 'done'],
      ['강변에서 자전거 타기', 'Ride along the river', 'rest', 'done'],
    ],
    paint: [['10:00', '10:50', 'me'], ['11:00', '12:00', 'study'], ['13:40', '14:00', 'me'], ['14:10', '16:40', 'rest']],
    meals: [['12:20', '13:10']],
    notes: [['17:00', '빙수', 'Ice cream']],
    comment: ['바퀴보다 내가 먼저 바람이 빠졌다', 'I ran out of air before the tires did'],
    memos: [[['숙소:', 'Room:'], ['바다 보임, 취소 무료', 'Sea view, free to cancel']]],
    theme: 2,
    ddays: ['trip'],
  },
  {
    tasks: [
      ['아무것도 안 하기', 'Do nothing', 'rest', 'done'],
      ['낮잠 자기', 'Take a nap', 'me', 'done'],
    ],
    paint: [['14:00', '16:00', 'rest']],
    meals: [['11:30', '12:20'], ['18:30', '19:20']],
    notes: [['16:10', '또 졸림', 'Nap no. 2']],
    comment: ['계획대로 아무것도 안 했다. 완벽.', 'Did nothing, exactly as planned.'],
    theme: 6,
    dayOff: true,
  },
  // Third week: the proposal. Today is one of these days.
  {
    tasks: [
      ['제안서 목차 잡기', 'Outline the proposal', 'plan', 'done'],
      ['팀 주간 회의', 'Weekly team meeting', 'meet', 'done'],
      ['작년 행사 자료 찾기', 'Dig out last year’s files', 'focus', 'done'],
      ['협력사에 자료 요청', 'Ask partners for numbers', 'mail', 'done'],
      ['영어 단어 30개', '30 English words', 'study', 'done', 'late'],
      ['저녁 산책 30분', 'Evening walk, 30 min', 'me', 'done', 'late'],
    ],
    paint: [
      ['08:10', '08:50', 'rest'], ['09:00', '10:20', 'plan'], ['10:30', '11:40', 'meet'], ['13:00', '13:30', 'mail'],
      ['13:40', '15:20', 'focus'], ['16:00', '17:00', 'plan'], ['17:10', '17:50', 'focus'], ['18:10', '18:50', 'rest'],
      ['20:10', '20:40', 'me'], ['21:00', '21:50', 'study'],
    ],
    meals: [['12:00', '12:50'], ['19:10', '20:00']],
    notes: [['15:20', '종이 걸림', 'Jammed']],
    comment: ['작년 파일 이름이 ‘최종_진짜최종’이다', 'Last year’s file is called “final_FINAL”'],
    memos: [[['프린터:', 'Printer:'], ['살살 달래면 나온다', 'Works if asked nicely']]],
    theme: 5,
    ddays: ['deadline', 'exam'],
  },
  {
    tasks: [
      ['제안서 1장 쓰기', 'Proposal, part 1', 'focus', 'done'],
      ['팀장님과 예산 확인', 'Budget check with my boss', 'meet', 'done'],
      ['사진작가 계약 메일', 'Email the photographer', 'mail', 'done'],
      ['여행자 보험 알아보기', 'Look up travel insurance', 'me', 'moved'],
      ['듣기 모의고사 4회', 'Listening test 4', 'study', 'done', 'late'],
      ['헬스장 가기', 'Go to the gym', 'me', 'missed', 'late'],
    ],
    paint: [
      ['08:10', '08:40', 'rest'], ['09:00', '10:20', 'focus'], ['10:50', '12:00', 'focus'], ['13:00', '13:40', 'mail'],
      ['13:50', '14:50', 'meet'], ['15:00', '17:50', 'focus'], ['18:10', '18:50', 'rest'], ['20:40', '21:50', 'study'],
    ],
    meals: [['12:00', '12:50'], ['19:00', '19:50']],
    notes: [['10:20', '커피', 'Coffee']],
    comment: ['헬스장 회원권은 비싼 열쇠고리다', 'My gym card is a very expensive key ring'],
    memos: [
      [['예산:', 'Budget:'], ['반올림하지 말 것', 'No rounding']],
      [['간식:', 'Snacks:'], ['서랍 비었음. 비상!', 'Drawer empty. Alert!']],
    ],
    ddays: ['deadline', 'exam'],
  },
  {
    tasks: [
      ['제안서 2장 쓰기', 'Proposal, part 2', 'focus', 'done'],
      ['행사장 동선 그리기', 'Sketch the floor plan', 'plan', 'partial'],
      ['제안서 표지 회의', 'Meeting about the cover', 'meet', 'done'],
      ['최종 견적서 받기', 'Get the final quotes', 'mail', 'done'],
      ['쓰기 연습 한 장', 'Write one page of English', 'study', 'done', 'late'],
      ['빨래 개기', 'Fold the laundry', 'me', 'done', 'late'],
    ],
    paint: [
      ['08:10', '08:50', 'rest'], ['09:00', '11:10', 'focus'], ['11:20', '12:00', 'mail'], ['13:00', '14:00', 'meet'],
      ['14:10', '15:50', 'plan'], ['16:40', '17:50', 'focus'], ['18:00', '18:40', 'rest'], ['20:00', '20:20', 'me'],
      ['20:40', '21:50', 'study'],
    ],
    meals: [['12:00', '12:50'], ['19:00', '19:40']],
    notes: [['16:00', '초콜릿', 'Chocolate']],
    comment: ['빨래는 개는 순간 다시 생긴다', 'Laundry: the one project that never ends'],
    memos: [[['동선:', 'Floor plan:'], ['커피 줄 설 자리!', 'Room for the coffee line']]],
    theme: 1,
    ddays: ['deadline'],
  },
  {
    tasks: [
      ['제안서 3장 쓰기', 'Proposal, part 3', 'focus', 'partial'],
      ['발표 연습 한 번', 'Rehearse the pitch', 'plan', 'done'],
      ['협력사와 화상 회의', 'Video call with partners', 'meet', 'done'],
      ['참석 회신 세어 보기', 'Count the replies', 'mail', 'done'],
      ['말하기 연습 20분', 'Speaking practice, 20 min', 'study', 'done', 'late'],
      ['화분에 물 주기', 'Water the plants', 'me', 'done', 'late'],
    ],
    paint: [
      ['08:10', '08:40', 'rest'], ['09:00', '10:50', 'focus'], ['11:30', '12:10', 'meet'], ['13:00', '13:40', 'mail'],
      ['13:50', '15:00', 'plan'], ['15:10', '17:50', 'focus'], ['20:00', '20:20', 'me'], ['20:40', '21:30', 'study'],
    ],
    meals: [['12:10', '13:00'], ['19:00', '19:50']],
    notes: [['11:00', '마이크!', 'Unmute!']],
    comment: ['오늘은 음소거를 풀고 말했다', 'Remembered to unmute. Growth!'],
    memos: [
      [['발표:', 'Pitch:'], ['첫 문장은 짧게', 'Short first line']],
      [['화분:', 'Plant:'], ['새잎! 이름 지어 주기', 'New leaf! Needs a name']],
    ],
    theme: 3,
    ddays: ['deadline', 'exam'],
  },
  {
    tasks: [
      ['제안서 맞춤법 보기', 'Proofread the proposal', 'focus', 'done'],
      ['주간 보고서 보내기', 'Send the weekly report', 'focus', 'done'],
      ['행사 물품 목록 쓰기', 'List the event supplies', 'plan', 'partial'],
      ['한 주 돌아보기 회의', 'Team retrospective', 'meet', 'done'],
      ['메일함 정리', 'Tidy the inbox', 'mail', 'missed'],
      ['여행 짐 목록 쓰기', 'Write a packing list', 'me', 'done', 'late'],
      ['만화책 읽기', 'Read comics', 'rest', 'done', 'late'],
    ],
    paint: [
      ['08:10', '08:50', 'rest'], ['09:00', '11:50', 'focus'], ['13:00', '14:10', 'meet'], ['14:20', '16:20', 'plan'],
      ['16:30', '17:50', 'focus'], ['18:10', '18:50', 'rest'], ['20:20', '20:50', 'me'], ['21:00', '22:40', 'rest'],
    ],
    meals: [['12:00', '12:50'], ['19:10', '20:00']],
    comment: ['오타 열네 개를 잡았다. 아마 전부.', 'Caught fourteen typos. Probably all of them.'],
    memos: [[['짐:', 'Pack:'], ['모자, 충전기, 멀미약', 'Hat, charger, good mood']]],
    theme: 4,
    ddays: ['deadline', 'trip'],
  },
  {
    tasks: [
      ['실전 모의고사 한 회', 'One full practice test', 'study', 'done'],
      ['운동화 빨기', 'Wash my sneakers', 'me', 'partial'],
      ['헬스장 가기', 'Go to the gym', 'me', 'done', 'late'],
      ['이번 주 가계부 적기', 'Log this week’s spending', 'me', 'done', 'late'],
    ],
    paint: [['10:00', '12:10', 'study'], ['14:00', '14:40', 'me'], ['19:40', '20:50', 'me'], ['21:20', '21:40', 'me']],
    meals: [['12:30', '13:20'], ['18:10', '18:50']],
    comment: ['헬스장이 나를 기억하고 있었다', 'The gym still remembered my name'],
    memos: [[['운동화:', 'Sneakers:'], ['한 짝만 말랐다', 'Only one is dry']]],
    theme: 2,
    ddays: ['exam', 'trip'],
  },
  {
    tasks: [
      ['엄마께 전화드리기', 'Call Mom', 'me', 'done'],
      ['일주일 치 장보기', 'Groceries for the week', 'me', 'done'],
      ['틀린 문제 다시 풀기', 'Redo the wrong answers', 'study', 'done'],
      ['다음 주 계획 세우기', 'Plan next week', 'plan', 'done', 'late'],
      ['일찍 자기', 'Early night', 'rest', 'done', 'late'],
    ],
    paint: [['10:30', '11:20', 'me'], ['14:00', '15:40', 'study'], ['16:00', '17:00', 'me'], ['20:30', '21:00', 'plan']],
    meals: [['12:30', '13:20']],
    comment: ['배고플 때 장을 봤다. 과자가 많다.', 'Shopped while hungry. So many snacks.'],
    memos: [[['장보기:', 'Shop:'], ['과자는 하나만', 'One snack only']]],
    theme: 8,
    ddays: ['exam', 'trip'],
  },
]
