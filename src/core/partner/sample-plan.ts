// An invented plan of three weeks, for tests and pictures.
import { addDaysToKey } from '../calendar/day-key.ts'
import type { DayKey } from '../records/types.ts'
import type { PartnerPlan, PartnerPlanDay } from './plan.ts'
import { PARTNER_STUDY_ROWS } from './study-words.ts'

export const SAMPLE_PLAN_CODE = 'SamplePlan0123456789-_'

/** The items of its day n are "l", "m", "q" and "r" with that number. */
export function samplePlan(startDate: DayKey): PartnerPlan {
  // The 13 study rows, three mixed reviews, three mock exams and two closing days make 21 themes,
  // one for each day. A further study row would move the exam a day later.
  const themes = [
    ...PARTNER_STUDY_ROWS.map(([theme]) => theme),
    ...Array(3).fill('섞어서 복습'),
    ...Array(3).fill('실전'),
    '마무리',
    '마무리',
  ]
  const days = themes.map((theme: string, n): PartnerPlanDay => {
    const lectures = ['l', 'm'].map((letter, at) => {
      // Counts on across the days from 1: day 0 has lectures 1 and 2, day 12 has 25 and 26.
      const number = 2 * n + at + 1
      return {
        id: letter + n,
        type: 'lecture',
        title: `${number}강 · ${theme}`,
        minutes: 40,
        url: `https://partner.example/${number}`,
      }
    })
    const own = [
      { id: `q${n}`, type: 'quiz', title: '기출 20문항', count: 20 },
      { id: `r${n}`, type: 'review', title: '오답 노트 쓰기', minutes: 20 },
    ]
    // From day 13 on no study row is left, so only the quiz and the review remain.
    return {
      date: addDaysToKey(startDate, n),
      theme,
      items: n < PARTNER_STUDY_ROWS.length ? [...lectures, ...own] : own,
    }
  })
  // The day after the last theme, since n counts from 0.
  const examDate = addDaysToKey(startDate, days.length)
  return {
    v: 1,
    program: 'history-3w',
    partner: { id: 'tovrelle', name: '토브렐' },
    title: '한능검 심화 3주 플랜',
    ddayTitle: '한능검',
    startDate,
    examDate,
    days: [...days, { date: examDate, items: [{ id: 'x', type: 'other', title: '수험표 · 신분증 챙기기' }] }],
  }
}
