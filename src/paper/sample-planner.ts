// A written planner for scenes and tests: one full day, an empty one, and nothing else. It is the same in every run.

import type { BookEntry, Category, DayKey, Day, Mark, PlannerData, Task } from '../core/records/types.ts'

export const sampleDay: DayKey = '2026-03-11'
/**
 * Has no entry in `days` at all, so a reader of the planner meets a missing day here, not a blank
 * one.
 */
export const sampleEmptyDay: DayKey = '2026-03-12'

export interface SamplePlanner {
  readonly entry: BookEntry
  readonly data: PlannerData
}

/**
 * Each call builds new objects, except that `slots` is the one `painted` array of this module:
 * changing it in one planner changes it in all of them.
 */
export function samplePlanner(language: 'ko' | 'en'): SamplePlanner {
  const words = texts[language]
  const day: Day = {
    tasks: words.tasks.map(([text, mark, pen, more], index): Task => {
      // The long task takes two lines.
      const row = index > longTask ? index + 1 : index
      // Tasks behind the long one move down by one, so index 3 is on row 3 and index 4 on row 5.
      // `more` is spread last and would win over the fields before it.
      return { id: sampleId(index), text, mark, cat: pen, row, ...more }
    }),
    slots: painted,
    comment: words.comment,
    memoTags: ['', '', ''],
    memos: ['', '', ''],
    notes: [
      { id: sampleId(50), kind: 'meal', start: 36, end: 41, text: '' },
      { id: sampleId(51), kind: 'text', start: 60, end: 65, text: words.note },
    ],
    ddays: [
      { id: sampleId(60), title: words.ddays[0], date: localMidnight(2026, 3, 20) },
      { id: sampleId(61), title: words.ddays[1], date: localMidnight(2026, 5, 3) },
    ],
    dayOff: false,
    theme: 4,
  }
  return {
    entry: {
      id: sampleId(90),
      name: words.name,
      start: localMidnight(2026, 1, 1),
      end: localMidnight(2026, 12, 31),
      created: localMidnight(2026, 1, 1),
      cover: 4,
    },
    data: {
      days: { [sampleDay]: day },
      weeks: {},
      prefs: { categories: pens(words.pens), lastKind: 'daily', ddays: [], defaultTheme: 4, ddaysPerDay: true },
      ext: {},
    },
  }
}

/**
 * An index into the tasks of both languages. Putting a task before it in either list means moving
 * this too.
 */
const longTask = 3

type TaskRow = [text: string, mark: Mark, pen?: number, more?: Partial<Task>]

/**
 * Pens are named by their place in `pens`, here and in `periods`, so both languages must keep the
 * same order.
 */
const texts = {
  ko: {
    name: '2026 하루 기록',
    comment: '서두르지 말고,\n하나씩 끝까지',
    note: '산책',
    ddays: ['봄 전시 오픈', '제주 여행'],
    pens: ['집중 업무', '미팅', '소통·메일', '기획', '학습', '개인', '휴식·이동'],
    tasks: [
      ['전시 안내문 초안 마무리', 1, 0],
      ['디자인 팀과 포스터 시안 확인', 1, 1],
      ['메일 답장 — 인쇄소 견적', 1, 2],
      ['전시장 조명 배치 다시 그려 보고 사진으로 남기기', 2, 3, { pr: 60 }],
      ['점심 뒤 20분 걷기', 1, 5],
      ['영어 단어 30개', 3, 4],
      ['세탁소에서 코트 찾기', 4, 5],
      ['관리비 자동이체 확인', 1, 5],
      ['지난달 회의록 정리', 0, 2, { cx: true }],
      ['내일 발표 자료 인쇄', 0, 0],
      ['엄마께 전화드리기', 0, 5],
    ],
  },
  en: {
    name: 'My 2026',
    comment: 'No hurry,\none thing at a time',
    note: 'Walk',
    ddays: ['Spring show', 'Trip to Jeju'],
    pens: ['Deep work', 'Meetings', 'Mail', 'Planning', 'Study', 'Personal', 'Rest/Travel'],
    tasks: [
      ['Finish the gallery leaflet', 1, 0],
      ['Check poster drafts with Mina', 1, 1],
      ['Answer the printer about the quote', 1, 2],
      ['Redraw the lighting plan and take pictures of every wall', 2, 3, { pr: 60 }],
      ['Walk for 20 minutes after lunch', 1, 5],
      ['Thirty new words', 3, 4],
      ['Pick up the coat', 4, 5],
      ['Check the rent transfer', 1, 5],
      ['Tidy up last month’s minutes', 0, 2, { cx: true }],
      ['Print tomorrow’s slides', 0, 0],
      ['Call Mum', 0, 5],
    ],
  },
} satisfies Record<'ko' | 'en', Record<string, unknown> & { tasks: TaskRow[]; ddays: [string, string] }>

/**
 * One for each pen name. A name beyond the last colour would get an undefined `hex`, which the `!`
 * hides from the type check.
 */
const colours = ['8EDCD2', 'F8B38A', 'A9CFF3', 'F3DB78', 'CDB6EF', 'F6AEC5', 'CFCFD4']

/**
 * The id is the place in the list. Pens 0 to 4 count towards the total, 5 and 6 do not.
 */
function pens(names: readonly string[]): Category[] {
  return names.map((name, id) => ({ id, name, hex: colours[id]!, counts: id < 5 }))
}

const periods: [from: string, to: string, pen: number][] = [
  ['7:20', '8:00', 5],
  ['8:10', '8:50', 6],
  ['9:00', '11:20', 0],
  ['11:30', '12:00', 2],
  ['13:00', '13:20', 5],
  ['13:30', '15:00', 1],
  ['15:10', '16:40', 3],
  ['16:50', '18:10', 0],
  ['18:20', '19:00', 6],
  ['20:30', '21:40', 4],
  ['21:50', '22:30', 5],
]

/**
 * One entry for every ten minutes from 6:00, with -1 where nothing is painted. An end is not
 * included: 7:20 to 8:00 fills slots 8 to 11, and slot 12 stays empty until 8:10. It is worked out
 * as the module loads, so `periods` must stand above it.
 */
const painted = Array.from({ length: 144 }, (_, slot) => {
  const period = periods.find(([from, to]) => slotOf(from) <= slot && slot < slotOf(to))
  return period ? period[2] : -1
})

/**
 * '12:00' becomes 36, where the meal note starts. Hours before 6 come out negative, and minutes
 * must be whole tens.
 */
function slotOf(time: string): number {
  const [hour = 0, minute = 0] = time.split(':').map(Number)
  return (hour - 6) * 6 + minute / 10
}

/**
 * Ids differ only by this number. Tasks count up from 0 and the notes begin at 50, which leaves
 * room for 50 tasks.
 */
function sampleId(number: number): string {
  return `5A3B1E00-0000-4000-8000-${String(number).padStart(12, '0')}`
}

/**
 * Midnight where the code runs, written in UTC without milliseconds. Nine hours ahead of UTC, 20
 * March becomes 2026-03-19T15:00:00Z, so the text differs between time zones.
 */
function localMidnight(year: number, month: number, day: number): string {
  return new Date(year, month - 1, day).toISOString().replace(/\.\d+Z$/, 'Z')
}
