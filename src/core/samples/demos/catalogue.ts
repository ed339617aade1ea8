// The five demo planners as the list of planners offers them. Their content loads only when one is built.
import type { DateStyle } from '../../calendar/date-texts.ts'
import { textTable } from '../../texts/text-table.ts'

/**
 * The source of the `DemoPlannerKind` type. A new name here must also get its facts below, a
 * builder in `build.ts` and a `demo.` name among the texts, since each is looked up by kind.
 */
export const DEMO_KINDS = ['diary', 'worklog', 'notes', 'study', 'deco'] as const
export type DemoPlannerKind = (typeof DEMO_KINDS)[number]

/**
 * Narrows text of unknown origin by exact comparison; other spellings and values that are not
 * strings give false.
 */
export const isDemoKind = (text: unknown): text is DemoPlannerKind => DEMO_KINDS.some((kind) => kind === text)

interface DemoFacts {
  readonly cover: number
  /** Its days, of which the last is the day it is built. */
  readonly span: number
  readonly dateStyle: DateStyle
  readonly placesPhotos: boolean
}

/**
 * `satisfies` demands an entry for each kind, while `as const` keeps the exact values in the type.
 * A span counts both ends: 42 starts the diary 41 days before the day it is built.
 */
export const DEMO_FACTS = {
  diary: { cover: 7, span: 42, dateStyle: 'long', placesPhotos: true },
  worklog: { cover: 5, span: 42, dateStyle: 'dash', placesPhotos: false },
  notes: { cover: 6, span: 42, dateStyle: 'dayMonth', placesPhotos: true },
  study: { cover: 4, span: 28, dateStyle: 'dots', placesPhotos: false },
  deco: { cover: 1, span: 28, dateStyle: 'monthDay', placesPhotos: true },
} as const satisfies Record<DemoPlannerKind, DemoFacts>

/**
 * `buildDemoPlanner` forms the key `demo.` plus the kind to name the book, so these keys must keep
 * that pattern.
 */
export const demoText = textTable({
  'demo.diary': ['데모 다이어리', 'Demo Diary'],
  'demo.worklog': ['데모 업무일지', 'Demo Work Log'],
  'demo.notes': ['데모 나만의 노트', 'Demo My Notes'],
  'demo.study': ['데모 공부 플래너', 'Demo Study Planner'],
  'demo.deco': ['데모 다꾸 다이어리', 'Demo Deco Diary'],
  'demo.hint.diary': [
    '일기 — 사진 틀 · 모듈 · 형광펜 칠하기 · 두 쪽 일기 · 사진 표지',
    'Diary — photo frames, modules, highlighter, two-page days and a photo cover',
  ],
  'demo.hint.worklog': [
    '업무 — 체크리스트 · 반복 할 일 · 링크 · 주간 계획 · 월간 계획표 · 회의록',
    'Work — checklist, repeating tasks, links, week plans, the monthly planner and meeting notes',
  ],
  'demo.hint.notes': [
    '모든 속지를 한 권에 — 월간 · 주간 · 일간 · 일기장 · 노트 · 명언',
    'Every insert in one book — monthly, weekly, daily, diary, notes and quotes',
  ],
  'demo.hint.study': [
    '공부 — 과목 형광펜 · 시험 D-day · 주간 계획 · 습관 · 공식 노트',
    'Study — subject highlighters, exam D-day, week plans, habits and formula notes',
  ],
  'demo.hint.deco': [
    '꾸미기 — 메모지 · 스티커 겹치기 · 사진 틀 · 형광펜 · 표지 꾸미기',
    'Decorating — memo pads, layered stickers, photo frames, highlighter and a decorated cover',
  ],
  'demo.start': ['시작하기', 'Start here'],
})
