// The colour picker's state and commands, for the palette and for the bars of the touch forms.
import { dayColorState, type DayColorState } from '../../core/page/day-colour.ts'
import type { DayKey } from '../../core/records/types.ts'
import { useMirror } from '../../store/shared/mirror.ts'
import { useShared } from '../../store/shared/view-state.ts'
import { sendCommand } from '../../ui/commands.ts'

/** From the mirror, which the planner window keeps too, so that it holds in every window. */
export function useDayColor(): DayColorState {
  return dayColorState({
    kind: useShared((shared) => shared.kind),
    front: useMirror(({ nav }) => nav.front),
    day: useMirror(({ nav }) => nav.day),
    def: useMirror((mirror) => mirror.defaultTheme),
    dayTheme: useMirror((mirror) => mirror.dayTheme),
  })
}

export const setDefaultColor = (id: number): void => sendCommand('theme.default', { id })
export const clearDayColor = (day: DayKey): void => sendCommand('theme.day', { day, theme: null })

export function setDayColor(state: DayColorState, theme: number, day = state.day): void {
  if (!state.daily) setDefaultColor(theme)
  // A day in the default colour follows it when it changes.
  else if (theme === state.def) clearDayColor(day)
  else sendCommand('theme.day', { day, theme })
}
