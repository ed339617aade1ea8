// What each published version brought, newest first. Only the note of the running version is ever shown.
import { isRecord } from '../base/json.ts'
import type { DayKey } from '../records/types.ts'
import { isNewsDate, NEWS_LIMITS, readTextPair, type TextPair } from './feed.ts'
import { parseVersion } from './versions.ts'

export interface ReleaseNote {
  readonly app: string
  readonly date: DayKey
  readonly body: TextPair
}

/** Three to five points, the same in both languages. */
const points = (...lines: string[]) => lines.map((line) => `- ${line}`).join('\n')

export const RELEASE_NOTES = {
  version: 1,
  notes: [
    {
      app: '0.1.0',
      date: '2026-12-26',
      body: {
        ko: points(
          '첫 버전이에요: 일간 · 주간 · 월간을 종이 플래너처럼 넘기며 쓰고, 적는 즉시 저장돼요.',
          '할 일과 타임테이블: 형광펜으로 시간을 칠하고, 반복하는 일과 D-day 를 챙겨요.',
          '꾸미기: 메모지 · 스티커 · 사진을 붙이고 표지도 직접 만들어요.',
          '속지: 일기 · 가계부 · 노트를 끼워 나에게 맞는 한 권으로 구성해요.',
          '꺼내 보기: PDF 로 뽑고, 설정 › 데이터에서 백업해요.',
        ),
        en: points(
          'The first version: turn daily, weekly and monthly pages like paper. Every word is saved as you write.',
          'Tasks and timetable: paint your hours with highlighters, and keep track of repeats and D-days.',
          'Decorating: stick on memo pads, stickers and photos, and design your own cover.',
          'Inserts: add diary, ledger and note pages to make the planner yours.',
          'Taking it along: print to PDF, and back up in Settings › Data.',
        ),
      },
    },
  ],
}

/** A note that breaks the rules of the feed is skipped. */
export function parseReleaseNotes(table: unknown): ReleaseNote[] {
  if (!isRecord(table) || table.version !== 1 || !Array.isArray(table.notes)) return []
  return table.notes.filter(isRecord).flatMap(({ app, date, body: pair }) => {
    const body = readTextPair(pair, NEWS_LIMITS.bodyMax, true)
    return parseVersion(app) && isNewsDate(date) && body ? [{ app: app as string, date, body }] : []
  })
}
