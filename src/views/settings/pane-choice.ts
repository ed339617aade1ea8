// Which panes are listed, and on which one the settings open.
import { deviceChoice } from '../../store/device/device-choice.ts'
import { lockStateStore } from '../../store/shared/lock.ts'
import { type SettingsPaneEntry, SettingsPaneRegistry } from './registry.ts'

export const settingsPaneOf = (id: unknown): SettingsPaneEntry | undefined =>
  SettingsPaneRegistry.find((entry) => entry.id === id)

export const visibleSettingsPanes = (lock = lockStateStore.getState()): readonly SettingsPaneEntry[] =>
  SettingsPaneRegistry.filter((entry) => entry.listed?.(lock) ?? true)

export const isSettingsPane = (id: unknown): id is string => visibleSettingsPanes().some((entry) => entry.id === id)

export const lastSettingsPane = deviceChoice<string | null>('quillmoor:settingsPane', {
  read: (id) => id,
  write: (id) => id,
})

/** The pane that the address asks for, else the last one shown, else the first. */
export function readSettingsPane(query = location.search): string {
  const wishes = [new URLSearchParams(query).get('pane'), lastSettingsPane.get()]
  return wishes.find(isSettingsPane) ?? SettingsPaneRegistry[0]!.id
}
