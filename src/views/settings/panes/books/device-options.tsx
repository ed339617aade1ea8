// What holds for every planner on this device, and is written into none.
import { bridgeTipCopy } from '../../../../core/calendar/leave-tips.ts'
import { WEEK_STARTS, type WeekStart } from '../../../../core/calendar/weeks.ts'
import { translate } from '../../../../core/texts/translate.ts'
import {
  setAskBeforeRedate,
  setAskBeforeWeekend,
  setBridgeHolidays,
  useAskBeforeRedate,
  useAskBeforeWeekend,
  useBridgeHolidays,
} from '../../../../store/device/options.ts'
import { chooseWeekStart, useWeekStart } from '../../../../store/device/week-start.ts'
import { hapticFeedback } from '../../../../ui/input/haptics.ts'
import { CheckedRow, OptionsRow, SettingsSection, SwitchRow } from '../../../../ui/lists/setting-rows.tsx'
import { isTouchForm } from '../../../../ui/state/device.ts'

/**
 * Everything but monday is called Sunday, which holds for two starts; a third in WEEK_STARTS would
 * need its own name here.
 */
const nameOf = (start: WeekStart) => (start === 'monday' ? translate('월요일') : translate('일요일'))

export function WeekStartSection() {
  const chosen = useWeekStart()
  const title = translate('한 주의 시작')
  // The touch forms get one checked row for each start, the desktop a single row with all options.
  // Both read and write the same device setting; the footers differ only in saying device or PC.
  if (isTouchForm())
    return (
      <SettingsSection
        title={title}
        footer={translate(
          '이 기기의 모든 플래너에 똑같이 적용돼요. 주간 목표와 별점은 그대로 따라와요. 다른 기기에서는 그 기기의 설정대로 보여요.',
        )}
      >
        {WEEK_STARTS.map((start) => (
          <CheckedRow
            key={start}
            title={nameOf(start)}
            label={nameOf(start)}
            on={start === chosen}
            onClick={() => {
              // Felt on every tap, also on the row that is already checked.
              hapticFeedback.tick()
              chooseWeekStart(start)
            }}
          />
        ))}
      </SettingsSection>
    )
  return (
    <SettingsSection
      title={title}
      footer={translate(
        '이 PC 의 모든 플래너에 똑같이 적용돼요. 주간 목표와 별점은 그대로 따라와요. 다른 기기에서는 그 기기의 설정대로 보여요.',
      )}
    >
      <OptionsRow
        title={translate('한 주를 시작하는 요일')}
        detail={translate('주간 장 · 주 넘기기 · 월간 · 달력이 이 요일부터 시작해요.')}
        label={title}
        options={WEEK_STARTS}
        nameOf={nameOf}
        value={chosen}
        onChange={chooseWeekStart}
      />
    </SettingsSection>
  )
}

/**
 * Title, note and row all come from bridgeTipCopy, so the wording is kept in one place with the
 * tips themselves. The switch writes straight to the device's options, without a command.
 */
export function BridgeHolidaysSection() {
  const on = useBridgeHolidays()
  return (
    <SettingsSection title={bridgeTipCopy('title')} footer={bridgeTipCopy('note')}>
      <SwitchRow title={bridgeTipCopy('row')} on={on} onChange={setBridgeHolidays} />
    </SettingsSection>
  )
}

/**
 * Two independent switches, each with its own stored option; turning one off leaves the other
 * asking.
 */
export function AskBeforeSection() {
  const redate = useAskBeforeRedate()
  const weekend = useAskBeforeWeekend()
  const touch = isTouchForm()
  // Said once, at a place that depends on the form: under the section in the touch forms, in the
  // first row on the desktop. The other place gets false and stays empty.
  const onlyHere = translate('이 기기에서만 바뀌어요.')
  return (
    <SettingsSection title={touch ? translate('일간') : translate('이 PC 에서')} footer={touch && onlyHere}>
      <SwitchRow
        title={translate('장을 옮기기 전에 묻기')}
        detail={!touch && onlyHere}
        on={redate}
        onChange={setAskBeforeRedate}
      />

      <SwitchRow title={translate('요일을 끄기 전에 묻기')} on={weekend} onChange={setAskBeforeWeekend} />
    </SettingsSection>
  )
}
