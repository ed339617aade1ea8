// Whether the touch forms look light or dark: as the system does, or as chosen on this device.
import { usageSettingChanged } from '../../core/usage/usage.ts'
import { deviceChoice } from '../../store/device/device-choice.ts'
import { clampFontScale } from './fonts.ts'

export const APPEARANCE_MODES = ['system', 'light', 'dark'] as const
export type AppearanceMode = (typeof APPEARANCE_MODES)[number]
export type Appearance = 'light' | 'dark'

export const normaliseAppearance = (value: unknown): AppearanceMode =>
  value === 'light' || value === 'dark' ? value : 'system'

export const appearanceStore = deviceChoice<AppearanceMode>('quillmoor:appearance', {
  read: normaliseAppearance,
  write: (mode) => (mode === 'system' ? null : mode),
})
export const useAppearance = appearanceStore.use

export function setAppearance(mode: unknown): void {
  usageSettingChanged('appearance')
  appearanceStore.set(normaliseAppearance(mode))
}

/** Null while the system has not said what it is: the document then keeps its look. */
export function resolveAppearance(mode: AppearanceMode, systemDark: boolean | null): Appearance | null {
  if (mode !== 'system') return mode
  return systemDark === null ? null : systemDark ? 'dark' : 'light'
}

/** The tone of what is written in the system's bars. */
export const barStyleFor = (dark: boolean): Appearance => (dark ? 'light' : 'dark')

export function hostAppearanceOf({ dark, fontScale }: { dark: boolean; fontScale?: number }) {
  return { theme: (dark ? 'dark' : 'light') as Appearance, fontScale: String(clampFontScale(fontScale)) }
}
