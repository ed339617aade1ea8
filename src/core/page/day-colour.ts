// Whose colour a colour picker changes: on a daily page that day's, anywhere else the one that all days follow.
import type { DayKey, PageKind } from '../records/types.ts'
import { dayWithWeekday } from '../texts/dates.ts'
import { translate } from '../texts/translate.ts'

export interface ShownColours {
  readonly kind: PageKind
  readonly front: string | null
  readonly day: DayKey
  /** The planner's default, and the day's own. */
  readonly def: number
  readonly dayTheme: number | null
}

export type DayColorState = ReturnType<typeof dayColorState>

export function dayColorState({ kind, front, day, def, dayTheme }: ShownColours) {
  const daily = kind === 'daily'
  const title = daily ? translate('오늘의 컬러') : translate('기본 컬러')
  return {
    daily,
    day,
    def,
    dayTheme,
    current: daily ? (dayTheme ?? def) : def,
    disabled: daily && front !== null,
    title,
  }
}

export function dayColorHint(daily: boolean, day?: DayKey): string {
  if (!daily) return translate('새 날의 기본 컬러예요')
  return translate('{0}이 날만 바뀌어요', { 0: day ? `${dayWithWeekday(day)} · ` : '' })
}
