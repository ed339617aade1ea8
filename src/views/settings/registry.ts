// The panes of the settings, in the order in which they are listed. A pane is one file and one row.
import type { ComponentType } from 'react'
import type { LockStatus } from '../../bridge/records.ts'
import { settingsText } from '../../core/settings/texts.ts'
import type { IconName } from '../../ui/icons/icon.tsx'

export interface SettingsPaneProps {
  /** Shows another pane. */
  readonly go: (id: string) => void
}

export type SettingsPane = ComponentType<SettingsPaneProps>

export interface SettingsPaneEntry {
  /** Also what `shell.openSettings` is given. */
  readonly id: string
  readonly title: () => string
  readonly subtitle: () => string
  readonly icon: IconName
  readonly tint: string
  /**
   * It edits the open planner, and starts afresh with every other one. A pane that does so only `partly` is shown without a
   * planner as well.
   */
  readonly perBook?: true | 'partly'
  /** What a visit is counted as. */
  readonly section: string
  /** It works while the open planner cannot be read. */
  readonly whileBlocked?: true
  /** Always, when absent. */
  readonly listed?: (lock: LockStatus) => boolean
  /** Stands at the end of its row in the list; draws nothing while there is nothing to see. */
  readonly Dot?: ComponentType
  /** Its row in the touch forms, which has the same title unless it names another. */
  readonly touch: { readonly icon: IconName; readonly tint: string; readonly title?: () => string }
  readonly load: () => Promise<SettingsPane>
}

export const SettingsPaneRegistry: readonly SettingsPaneEntry[] = [
  {
    id: 'pens',
    title: () => settingsText('pens.title'),
    subtitle: () => settingsText('pens.subtitle'),
    icon: 'highlighter',
    tint: '#F2A93B',
    perBook: true,
    section: 'planner',
    touch: { icon: 'highlighter', tint: '#F2A93B' },
    load: async () => (await import('./panes/pens/pens-pane.tsx')).PensPane,
  },
]
