// The pane about which marked tasks are written again on the next day.
import { taskSettingText } from '../../../core/tasks/settings-texts.ts'
import { useMirror } from '../../../store/shared/mirror.ts'
import { KitRow, KitRowText } from '../../../ui/adaptive.tsx'
import { sendCommand } from '../../../ui/commands.ts'
import { SettingsSection, SwitchRow } from '../../../ui/lists/setting-rows.tsx'

/**
 * The first row is plain text without a switch, as that rule can't be changed here.
 */
export function CarryPane() {
  const partial = useMirror((mirror) => mirror.carryPartial)
  const missed = useMirror((mirror) => mirror.carryMissed)
  // Gives each switch its handler: turning the second one on sends { kind: 'missed', on: true }.
  // Nothing is stored here, so a switch moves once the mirror carries the new value.
  const set = (kind: 'partial' | 'missed') => (on: boolean) => sendCommand('prefs.carry.set', { kind, on })
  return (
    <SettingsSection footer={taskSettingText('carryNote')}>
      <KitRow>
        <KitRowText title={taskSettingText('movedAlways')} />
      </KitRow>
      <SwitchRow title={taskSettingText('carryPartial')} on={partial} onChange={set('partial')} />
      <SwitchRow title={taskSettingText('carryMissed')} on={missed} onChange={set('missed')} />
    </SettingsSection>
  )
}
