// Which desk shows now, and how far it is evening on it.
import {
  deskEveningWeight,
  eveningWeightNow,
  localDateParts,
  nextLightChangeMs,
  tokenTime,
} from '../../core/desk/sun-clock.ts'
import type { DeskThemeId } from '../../core/desk/theme-ids.ts'
import { DEFAULT_DESK_THEME, type DeskTheme, deskThemeById, type DeskTime } from '../../core/desk/themes.ts'
import { readDeskTheme } from '../../store/device/desk.ts'

/**
 * Works out the weight of the evening `w` for a desk from the dark mode, the device's setting and
 * the sun at the local time zone, and derives `time` from that same weight so that the two agree.
 * Nothing is kept here: each call reads the document, the settings and the clock anew. A caller
 * therefore has to ask again when `watchDarkMode` reports a change or when the time from
 * `msUntilLightChanges` has run out.
 */
export interface DeskLight {
  readonly id: DeskThemeId
  readonly theme: DeskTheme
  readonly w: number
  readonly time: DeskTime
}

const DARK_SCHEME = '(prefers-color-scheme: dark)'

/**
 * A `data-theme` of `dark` or `light` on the root wins; with any other value, or none, the
 * system's scheme decides.
 */
export function deskDarkMode(): boolean {
  const { theme } = document.documentElement.dataset
  return theme === 'dark' || (theme !== 'light' && matchMedia(DARK_SCHEME).matches)
}

/**
 * Tells of a possible change, not of a new result: the listener also runs when the system's scheme
 * changes under a fixed `data-theme`. Both sources stay watched until the returned function is
 * called.
 */
export function watchDarkMode(listener: () => void): () => void {
  const scheme = matchMedia(DARK_SCHEME)
  const marks = new MutationObserver(listener)
  scheme.addEventListener('change', listener)
  marks.observe(document.documentElement, { attributeFilter: ['data-theme'] })
  return () => {
    scheme.removeEventListener('change', listener)
    marks.disconnect()
  }
}

/** Of the desk in use, or of one that might be chosen. */
export function deskLightNow(id: DeskThemeId = readDeskTheme().theme): DeskLight {
  const w = deskEveningWeight({
    dark: deskDarkMode(),
    theme: id,
    setting: readDeskTheme().eveningLight,
    // Passed as a function, so the clock and the time zone are read only if the weight needs them.
    evening: () => eveningWeightNow(localDateParts(new Date()), localTimeZone()),
  })
  return { id, theme: deskThemeById(id), w, time: tokenTime(w) }
}

/** Null while the light does not follow the sun. */
export function msUntilLightChanges(): number | null {
  const { theme, eveningLight } = readDeskTheme()
  if (theme === DEFAULT_DESK_THEME || !eveningLight || deskDarkMode()) return null
  return nextLightChangeMs(localDateParts(new Date()), localTimeZone())
}

const localTimeZone = (): string | null => new Intl.DateTimeFormat().resolvedOptions().timeZone || null
