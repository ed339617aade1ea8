// A D-day that stands on the day of the sheet.
import { useEffect, useId } from 'react'
import { dayOfStamp } from '../../core/calendar/local-dates.ts'
import { ddayLabel, ddayName, ddayRepeatRule, isStampedDDay, savedDDayOf } from '../../core/ddays/ddays.ts'
import { ddayText } from '../../core/ddays/texts.ts'
import type { DayKey, DDay, PlannerData } from '../../core/records/types.ts'
import { ddayEditKey } from '../../store/edit-keys.ts'
import { plannerStore, usePlannerStore } from '../../store/planner-store.ts'
import { KitCheck } from '../../ui/adaptive.tsx'
import { KitIcon } from '../../ui/icons/icon.tsx'
import { isTouchForm } from '../../ui/state/device.ts'
import { beginEdit, editStore, endEditIf } from '../../ui/state/editing.ts'
import { fieldLook } from '../repeats/look.ts'
import { detachDDay } from './ahead.ts'
import { LibraryRepeatEditor } from './library-repeat-editor.tsx'
import { CountChip, DDayDate, DDayRuleSummary } from './parts.tsx'

/**
 * Whether the repeat editor is open is decided by whoever shows the row: it reads editsRepeat and
 * asks for a change through editRepeat.
 */
interface AttachedDDayRowProps {
  readonly dday: DDay
  readonly day: DayKey
  readonly editsRepeat: boolean
  readonly editRepeat: (on: boolean) => void
}

/**
 * What stands on the day is a copy, and the saved D-day behind it, if there is one, shapes the
 * row. Name, date and workday counting are changed on the copy, by dday.id and day. A new repeat
 * goes to the saved one, by saved.id.
 */
export function AttachedDDayRow({ dday, day, editsRepeat, editRepeat }: AttachedDDayRowProps) {
  // Null for a copy with no saved D-day behind it. The row then has a date field and no repeat
  // line.
  const saved = usePlannerStore((planner) => savedDDayOf(planner.data, dday))
  // Its date is the saved one's: one set here would be written over.
  const follows = saved !== null && isStampedDDay(saved)
  // Null both without a saved D-day and for a saved one that doesn't repeat. The summary and the
  // editor depend on it, so where they are shown, saved is not null.
  const rule = saved && ddayRepeatRule(saved)
  // Turns the stored stamp into a calendar day for the date field; dday.date itself goes into the
  // count.
  const date = dayOfStamp(dday.date)
  // Stays the same while the row is mounted, so the date changes made in it reach inRun under one
  // name.
  const run = useId()
  // Reads the planner data that asSeen hands over and not the dday of this render. A day or a copy
  // that is gone gives undefined, which is not true, so the press then asks for workdays to be
  // counted.
  const countsWorkdays = ({ days }: PlannerData) => days[day]?.ddays.find(({ id }) => id === dday.id)?.wd === true
  const redate = (next: DayKey) => plannerStore.inRun(run, () => plannerStore.editDDay(dday.id, day, { date: next }))
  return (
    <div className="dd-attached" data-dday-row="">
      <div className="dd-line">
        <CountChip label={ddayLabel(dday.date, day, dday.wd === true)} />
        <NameField dday={dday} day={day} help={ddayText(follows ? 'renamesAll' : 'renamesThis')} />
        <button
          type="button"
          className="qm-ui dd-detach"
          title={ddayText(follows ? 'detachHelp' : 'detachPlainHelp')}
          aria-label={ddayText('detachLabel', { name: ddayName(dday) })}
          onClick={() => detachDDay(day, dday)}
        >
          <KitIcon name="minus" size={12} />
        </button>
      </div>
      <div className="dd-line dd-under" data-dday-workdays="">
        <KitCheck
          on={dday.wd === true}
          label={ddayText('workdays')}
          title={ddayText('workdaysHelp')}
          onChange={() => plannerStore.setDDayWorkdays(dday.id, day, !plannerStore.asSeen(countsWorkdays))}
        />
        {!follows && <DDayDate date={date} from={day} label={ddayText('date')} onChange={redate} />}
      </div>
      {rule && (
        <div className="dd-line">
          <DDayRuleSummary rule={rule} from={day} wraps />
          <button
            type="button"
            className="qm-ui dd-link"
            title={ddayText('editHelp')}
            aria-expanded={editsRepeat}
            data-repeat-edit=""
            onClick={() => editRepeat(!editsRepeat)}
          >
            {ddayText(editsRepeat ? 'close' : 'edit')}
          </button>
        </div>
      )}
      {rule && editsRepeat && (
        <LibraryRepeatEditor
          inline
          dday={saved}
          onSave={(rep) => plannerStore.editLibraryDDay(saved.id, { rep })}
          onDone={() => editRepeat(false)}
        />
      )}
    </div>
  )
}

/** The typing of one visit is one undo step. */
function NameField({ dday, day, help }: { dday: DDay; day: DayKey; help: string }) {
  // Made of day and D-day, so the same D-day on another day is another place of typing.
  const key = ddayEditKey(day, dday.id)
  // A field that is taken away while it has the focus may get no blur, so unmounting leaves it
  // too. When the key changes, the cleanup runs with the old one.
  useEffect(() => () => leave(key), [key])
  return (
    <input
      className={fieldLook()}
      value={dday.title}
      title={help}
      placeholder={ddayText('namePlaceholder')}
      aria-label={ddayText('name')}
      spellCheck={false}
      autoComplete="off"
      data-own-undo=""
      // An edit key would bring up the touch forms' bar for writing on paper.
      onFocus={() => (isTouchForm() ? plannerStore.setTypingScope(key) : beginEdit(key))}
      onBlur={() => leave(key)}
      onChange={(event) => plannerStore.editDDay(dday.id, day, { title: event.target.value })}
    />
  )
}

/**
 * Can run twice for one visit, on blur and again on unmounting. On touch forms the typing scope
 * goes back to whatever edit the edit store holds, and the key is not used; elsewhere the key says
 * which edit is to end.
 */
function leave(key: string): void {
  if (isTouchForm()) plannerStore.setTypingScope(editStore.getState().key)
  else endEditIf(key)
}
