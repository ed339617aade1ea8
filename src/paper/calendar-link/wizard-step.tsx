// The calendar's step in making a planner. Whoever makes it with the switch on calls `queueCalendarTurnOn`.
import { calendarText } from '../../core/calendar-link/texts.ts'
import { paneText } from '../../core/settings/pane-texts.ts'
import { SettingsSection, SwitchRow } from '../../ui/lists/setting-rows.tsx'

export function CalendarWizardStep({ on, onChange }: { on: boolean; onChange: (on: boolean) => void }) {
  return (
    <SettingsSection footer={`${calendarText('syncNote')} ${calendarText('wizardNext')}`}>
      <SwitchRow title={calendarText('on')} detail={paneText('calendar.subtitle')} on={on} onChange={onChange} />
    </SettingsSection>
  )
}
