// The calendar link of the open planner. It reads the planner itself, so it is listed only where both share a window.
import { useEffect, useState } from 'react'
import { getBridge } from '../../../bridge/current.ts'
import type { CalendarService, DeviceCalendar } from '../../../bridge/members/calendar.ts'
import { isCalendarOn } from '../../../core/calendar-link/links.ts'
import { untouchedImportCount } from '../../../core/calendar-link/records.ts'
import { calendarText } from '../../../core/calendar-link/texts.ts'
import { paneText } from '../../../core/settings/pane-texts.ts'
import {
  confirmCalendarPreview,
  saveCalendarSettings,
  turnOffDeviceCalendar,
} from '../../../paper/calendar-link/actions.ts'
import { CalendarAlert } from '../../../paper/calendar-link/asks.tsx'
import { calendarChoice } from '../../../paper/calendar-link/device.ts'
import { turnOnDeviceCalendar } from '../../../paper/calendar-link/service.ts'
import { useDeviceCalendar } from '../../../paper/calendar-link/state.ts'
import { usePlannerStore } from '../../../store/planner-store.ts'
import { featureOn } from '../../../store/shared/features.ts'
import { useSyncView } from '../../../store/shared/sync-view.ts'
import { KitRow, KitRowText } from '../../../ui/adaptive.tsx'
import { Button } from '../../../ui/controls/buttons.tsx'
import { CheckedRow, SettingsSection, SwitchRow } from '../../../ui/lists/setting-rows.tsx'

/**
 * The switch follows the planner's data while the parts under it depend on this device. With the
 * link on, a bridge that has a calendar service and access 'denied' gives the row leading to the
 * system settings, and 'granted' gives the lists of calendars. Any other access value leaves the
 * switch alone on the pane.
 */
export function CalendarPane() {
  // The value doubles as the planner's id: the calendar choices and the import preview are looked
  // up by it.
  const book = usePlannerStore((planner) => planner.dataOf)
  const on = usePlannerStore((planner) => isCalendarOn(planner.data))
  const access = useDeviceCalendar((state) => state.access)
  const inGroup = useSyncView((view) => view.inGroup)
  // Switching on acts at once, but switching off just sets this flag. The switch is drawn from the
  // planner's data, so it stays on while the question is open and after a cancel.
  const [asksOff, askOff] = useState(false)
  // This return has to stay below the hooks, as React needs the same hooks in the same order on
  // every render.
  if (book === null || !featureOn('deviceCalendar')) return null
  // A bridge may have no calendar service. The switch is still shown then, its detail depends on
  // whether the device is in a sync group, and the footer gets a second sentence.
  const service = getBridge().calendar
  const notes = service ? calendarText('syncNote') : `${calendarText('syncNote')} ${calendarText('elsewhere')}`
  return (
    <>
      <SettingsSection footer={on && notes}>
        <SwitchRow
          title={calendarText('on')}
          detail={service ? paneText('calendar.subtitle') : calendarText(inGroup ? 'waiting' : 'noSync')}
          on={on}
          onChange={(next) => (next ? void turnOnDeviceCalendar() : askOff(true))}
        />
      </SettingsSection>
      {on && service && access === 'denied' && (
        <SettingsSection>
          <KitRow>
            <KitRowText title={calendarText('denied')} detail={calendarText('deniedDetail')} />
            <Button small variant="tonal" onClick={() => service.openSettings()}>
              {calendarText('openSettings')}
            </Button>
          </KitRow>
        </SettingsSection>
      )}
      {on && service && access === 'granted' && <Calendars book={book} service={service} />}
      {asksOff && <OffQuestion onClose={() => askOff(false)} />}
    </>
  )
}

/**
 * Each change is saved for `book` straight away. The rows keep no state of their own and show what
 * calendarChoice reports back.
 */
function Calendars({ book, service }: { book: string; service: CalendarService }) {
  const [calendars, setCalendars] = useState<readonly DeviceCalendar[]>([])
  // A failed request leaves the list empty and logs a warning, so the reading section has no
  // switches and the writing section just its "none" row.
  useEffect(() => {
    service.calendars().then(setCalendars, (error: unknown) => console.warn('[calendar] no list of calendars', error))
  }, [service])
  const { read, write } = calendarChoice(book).use()
  // The preview in the device state may belong to another planner. Its count is then taken as 0,
  // which hides the import row and keeps this planner from confirming it.
  const count = useDeviceCalendar(({ preview }) => (preview?.book === book ? preview.count : 0))
  // The row with id null stands first and means that no calendar is written to, so it is the
  // marked one while `write` is null. Calendars that can't be written to are left out here but can
  // still be read above.
  const writable = [{ id: null, title: calendarText('none') }, ...calendars.filter((calendar) => calendar.writable)]
  return (
    <>
      <SettingsSection title={calendarText('read')}>
        {calendars.map(({ id, title, account }) => (
          <SwitchRow
            key={id}
            title={account ? `${title} · ${account}` : title}
            on={read.includes(id)}
            onChange={(on) =>
              saveCalendarSettings(book, { read: on ? [...read, id] : read.filter((other) => other !== id) })
            }
          />
        ))}
        {count > 0 && (
          <KitRow>
            <KitRowText title={<b>{calendarText('preview', { n: count })}</b>} />
            <Button small variant="filled" onClick={() => confirmCalendarPreview(book)}>
              {calendarText('import')}
            </Button>
          </KitRow>
        )}
      </SettingsSection>
      <SettingsSection title={calendarText('write')}>
        {writable.map(({ id, title }) => (
          <CheckedRow
            key={id ?? ''}
            title={title}
            label={title}
            on={id === write}
            onClick={() => saveCalendarSettings(book, { write: id })}
          />
        ))}
      </SettingsSection>
    </>
  )
}

/**
 * Nothing is turned off until one of the two answers after cancel is chosen. Both end the link and
 * differ in what becomes of the imported entries.
 */
function OffQuestion({ onClose }: { onClose: () => void }) {
  const n = untouchedImportCount(usePlannerStore((planner) => planner.data))
  // The outer call picks the answer and returns the click handler, so turnOff('keep') in the list
  // below runs nothing while rendering.
  const turnOff = (imports: 'keep' | 'remove') => () => {
    turnOffDeviceCalendar(imports)
    onClose()
  }
  return (
    <CalendarAlert
      title={calendarText('offTitle')}
      detail={calendarText('offDetail', { n })}
      answers={[
        { label: calendarText('cancel'), kind: 'cancel', onClick: onClose },
        { label: calendarText('offKeep'), kind: 'tinted', onClick: turnOff('keep') },
        { label: calendarText('offRemove'), kind: 'danger', onClick: turnOff('remove') },
      ]}
    />
  )
}
