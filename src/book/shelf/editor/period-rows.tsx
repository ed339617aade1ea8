// The first and the last day of a planner, and what a change of them does to its pages.
import { useRef } from 'react'
import { PERIOD_CHOICES, periodChoiceTitle, periodEndFor } from '../../../core/calendar/period-choices.ts'
import { daysOutsidePeriod, movedStart, type PlannerForm } from '../../../core/shelf/planner-form.ts'
import { plannerPeriodShort } from '../../../core/texts/planner-period.ts'
import { translate } from '../../../core/texts/translate.ts'
import { KitDateChip, KitRow, KitRowText } from '../../../ui/adaptive.tsx'
import { KitIcon } from '../../../ui/icons/icon.tsx'
import { OptionsRow, SwitchRow } from '../../../ui/lists/setting-rows.tsx'
import type { PlannerEditing } from './use-editing.ts'

/**
 * The ids keep the order of PERIOD_CHOICES, so where two choices give the same end day, the search
 * in PeriodRows marks the earlier one.
 */
const choices = PERIOD_CHOICES.map(({ id }) => id)

/**
 * Edits go out as patches through change, which merges them into the form, so nothing is saved
 * here. Switching the end off sends only endOn: the day in end stays in the form and is there
 * again when the switch goes back on.
 */
export function PeriodRows({ editing: { form, change, endBeforeStart } }: { editing: PlannerEditing }) {
  const { start, end, endOn } = form
  // Holds the form as it was when the start chip got the focus. Every change up to the blur is
  // worked out from that form, not from the result of the change before, so passing values do not
  // add up. It is a ref because setting it needs no new render. A change that comes without focus
  // falls back to the current form.
  const atFocus = useRef<PlannerForm | null>(null)
  const endNote = endBeforeStart
    ? ({ detail: translate('시작일과 같거나 그 뒤여야 해요'), tone: 'error' } as const)
    : { detail: translate('마지막 장이 되는 날') }
  // The marked quick choice is not stored: it is the first one whose end, counted from the present
  // start, equals end. An end day that fits none gives null.
  return (
    <>
      <KitRow>
        <KitRowText title={translate('시작일')} detail={translate('첫 장이 되는 날 · 꼭 정해요')} />
        <span className="pe-day" onFocus={() => (atFocus.current = form)} onBlur={() => (atFocus.current = null)}>
          <KitDateChip
            ariaLabel={translate('시작일')}
            value={start}
            onChange={(day) => change(movedStart(atFocus.current ?? form, day))}
          />
        </span>
      </KitRow>
      <SwitchRow
        title={translate('종료일 정하기')}
        detail={translate('정하지 않으면 끝없이 이어져요')}
        on={endOn}
        onChange={(on) => change({ endOn: on })}
      />
      {endOn && (
        <>
          <KitRow>
            <KitRowText title={translate('종료일')} {...endNote} />
            <KitDateChip
              ariaLabel={translate('종료일')}
              value={end}
              min={start}
              onChange={(day) => change({ end: day })}
            />
          </KitRow>
          <OptionsRow
            title={translate('빠르게 정하기')}
            options={choices}
            nameOf={periodChoiceTitle}
            helpOf={(choice) => translate('종료일: {target}', { target: periodEndFor(start, choice) })}
            value={choices.find((choice) => periodEndFor(start, choice) === end) ?? null}
            onChange={(choice) => change({ end: periodEndFor(start, choice) })}
          />
        </>
      )}
    </>
  )
}

export function PeriodNotes({ editing: { values, written, endBeforeStart } }: { editing: PlannerEditing }) {
  // Null means the written pages are not at hand, and an end before the start leaves no period to
  // count against. Both give 0, which hides the warning.
  const outside = written && !endBeforeStart ? daysOutsidePeriod(written.days, values.start, values.end) : 0
  return (
    <>
      {plannerPeriodShort(values.start, values.end)}
      {outside > 0 && (
        <span className="pe-fault warning" role="status">
          <KitIcon name="warningFill" />
          {translate(
            '기록이 있는 날 {outside}일이 새 기간 밖에 있어요. 기록은 지워지지 않지만, 기간을 다시 넓히기 전까지는 그 장을 펼칠 수 없어요.',
            { outside },
          )}
        </span>
      )}
    </>
  )
}
