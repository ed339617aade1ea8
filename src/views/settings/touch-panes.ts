// What the settings sheet of the touch forms takes from the registry, and the rows that only it has.
import { getBridge } from '../../bridge/current.ts'
import { translate } from '../../core/texts/translate.ts'
import { SettingsPaneRegistry, type TouchRow } from './registry.ts'

export const TOUCH_PANE_ICONS: Readonly<Record<string, TouchRow>> = {
  ...Object.fromEntries(SettingsPaneRegistry.map(({ id, touch }) => [id, touch])),
  desk: { icon: 'tableFill', tint: '#A9774C', title: () => translate('배경') },
  bars: { icon: 'phone', tint: '#5B7FD0', title: () => translate('도구 막대 자리') },
}

/** In the group about help these go before the icons of the panes. */
export const TOUCH_EXTRA_ICONS: typeof TOUCH_PANE_ICONS = { tutorials: { icon: 'noteText', tint: '#C98A2E' } }

export const paneTitleOf = (id: string, fallback: string): string => TOUCH_PANE_ICONS[id]?.title?.() ?? fallback

export const perPlannerFooter = (withRepeats: boolean): string =>
  withRepeats
    ? translate('형광펜 · 기본 컬러 · D-day · 반복 할 일 · 할 일 넘기기는 플래너마다 따로 있어요.')
    : translate('형광펜 · 기본 컬러 · D-day · 할 일 넘기기는 플래너마다 따로 있어요.')

export type SettingsAvailability = Readonly<Record<'sync' | 'repeats' | 'print' | 'lock', boolean>>

/** What this device can offer. A plain yes or no overrides `sync` alone. */
export function settingsAvailability(override: boolean | Partial<SettingsAvailability> = {}): SettingsAvailability {
  const bridge = getBridge()
  return {
    sync: !bridge.sync?.unavailable,
    repeats: true,
    print: 'print' in bridge,
    lock: bridge.lock !== undefined,
    ...(typeof override === 'boolean' ? { sync: override } : override),
  }
}
