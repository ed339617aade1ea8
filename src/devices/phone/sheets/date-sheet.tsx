// A calendar from which the phone goes to any day of the planner.
import { dayFieldText } from '../../../core/calendar/typed-day.ts'
import type { DayKey } from '../../../core/records/types.ts'
import { translate } from '../../../core/texts/translate.ts'
import { activePlanner, useNav } from '../../../store/nav/nav-store.ts'
import { goToday, openDay } from '../../../store/nav/open.ts'
import { bookRange, clampDayToBook } from '../../../store/nav/position.ts'
import { GlassButton } from '../../../ui/controls/buttons.tsx'
import { MonthCalendarPicker } from '../../../ui/controls/month-calendar.tsx'
import { hapticFeedback } from '../../../ui/input/haptics.ts'
import { BottomSheet } from '../../../ui/overlays/bottom-sheet.tsx'
import { useDevice } from '../../../ui/state/device.ts'
import './sheets.css'

export function PhoneDateSheet({ onClose }: { onClose: () => void }) {
  const current = useNav((nav) => nav.day)
  // Goes by the stable size and picks just the class, so turning the phone lays the open calendar
  // out anew without closing it.
  const lying = useDevice(({ stable }) => stable.width > stable.height)
  const period = bookRange(activePlanner())
  // Closing only asks for it: PhoneSheets keeps the sheet mounted until it has slid out, and the
  // page changes underneath meanwhile.
  const toToday = () => {
    onClose()
    goToday()
  }
  // The tick belongs to picking a day; the button for today goes without one.
  const toDay = (day: DayKey) => {
    hapticFeedback.tick()
    onClose()
    openDay(day)
  }
  // A day is off when clamping it to the planner's range moves it. In a planner that starts on 10
  // March, the 9th is moved and so gets the text for days outside, while the 20th comes back
  // unchanged and off is false.
  return (
    <BottomSheet
      title={translate('날짜로 가기')}
      className={lying ? 'ph-cal lying' : 'ph-cal'}
      leading={
        <GlassButton label={translate('오늘로 가기')} onClick={toToday}>
          {translate('오늘')}
        </GlassButton>
      }
      trailing={<GlassButton onClick={onClose}>{translate('닫기')}</GlassButton>}
      onClose={onClose}
    >
      <MonthCalendarPicker
        value={current}
        accent="var(--qm-accent)"
        dayOf={(day) => ({ off: clampDayToBook(day, period) !== day && dayFieldText('outside') })}
        onChange={toDay}
      />
    </BottomSheet>
  )
}
