// One saved D-day in the settings. Every change is asked of the planner window.
import { useEffect, useState } from 'react'
import type { CommandResult } from '../../../../bridge/commands/command.ts'
import { dayIndexOf } from '../../../../core/calendar/day-key.ts'
import { dayOfStamp } from '../../../../core/calendar/local-dates.ts'
import {
  ddayName,
  ddayRepeatRule,
  ddayShowsOnDays,
  ddayTargetIso,
  hasUnreadableRule,
  isStampedDDay,
} from '../../../../core/ddays/ddays.ts'
import { ddayDaysLeft } from '../../../../core/ddays/sheet.ts'
import { ddayText, longDateText } from '../../../../core/ddays/texts.ts'
import type { DayKey, DDay, RepeatRule } from '../../../../core/records/types.ts'
import { LIST_SEP, repeatLine, repeatLineText } from '../../../../core/repeats/rule-texts.ts'
import { taskSettingText } from '../../../../core/tasks/settings-texts.ts'
import { LibraryRepeatEditor } from '../../../../paper/ddays/library-repeat-editor.tsx'
import { CountChip, RepeatingMark, UNKNOWN } from '../../../../paper/ddays/parts.tsx'
import { inAccent } from '../../../../paper/repeats/look.ts'
import { KitDateChip, KitRow, KitSwitch, KitTextField } from '../../../../ui/adaptive.tsx'
import { requestCommand, sendCommand } from '../../../../ui/commands.ts'
import { KitButton } from '../../../../ui/controls/buttons.tsx'
import { useIsNamedNow } from '../../../../ui/controls/named-row.ts'
import { KitIcon } from '../../../../ui/icons/icon.tsx'
import { SwipeRow } from '../../../../ui/lists/swipe-row.tsx'
import { inform } from '../../../../ui/overlays/inform.ts'
import { Sheet, useSheetContext } from '../../../../ui/overlays/sheet.tsx'
import { isTouchForm } from '../../../../ui/state/device.ts'

/** The days on which it is to stand from now on may be full. */
async function change(id: string, what: { date: DayKey } | { att: boolean } | { rep: RepeatRule | null }) {
  // Waits for the reply, because the message about full days comes with it. Each call carries one
  // kind of change: the date, the switch or the repeat. A new name does not pass through here but
  // goes out from NameField.
  tellFullDay(await requestCommand('dday.lib.edit', { id, ...what }))
}

/**
 * A change can succeed and still have something to tell, so the message is shown for a result that
 * is ok. A result without a message stays silent.
 */
const tellFullDay = ({ ok, message }: CommandResult) => void (ok && message && inform(message))

interface SavedDDayEditorProps {
  readonly dday: DDay
  readonly accent: string
  readonly today: DayKey
  /** On how many days it stands. */
  readonly usedDays: number
  /**
   * Called with the name as it is shown, right after the remove command has gone out and without
   * waiting for its reply.
   */
  readonly onRemoved: (name: string) => void
}

/**
 * Builds one row for both forms. On a desktop the date, the trash button and the repeat editor are
 * all in the row. On touch the date moves down to the detail line, removing is a swipe, and the
 * repeat editor opens in a sheet. The only state here is whether that editor is open; all else
 * comes from `dday`, so a change shows once the new record arrives.
 */
export function SavedDDayEditor({ dday, accent, today, usedDays, onRemoved }: SavedDDayEditorProps) {
  const { id } = dday
  const [editsRepeat, editRepeat] = useState(false)
  const touch = isTouchForm()
  const rule = ddayRepeatRule(dday)
  // Null when no day can be made out, which the date and the detail line both have to allow for.
  const target = dayOfStamp(ddayTargetIso(dday, today))
  // Asks no question first. The pane keeps the name and offers the undo key on a desktop.
  const remove = () => {
    sendCommand('dday.lib.remove', { id })
    onRemoved(ddayName(dday))
  }
  // Null stands for no repeat and is sent like any other rule.
  const saveRepeat = (rep: RepeatRule | null) => void change(id, { rep })
  // Copies that wrote themselves go with it from today on, so no promise is made for those.
  const removeHelp = usedDays && !isStampedDDay(dday) ? ddayText('removeKeeps', { n: usedDays }) : ddayText('remove')

  // With a rule the date follows from it, so it is only shown, and on touch not even that, as the
  // detail line tells the repeat. Without a rule the date can be picked. An unknown one gives the
  // chip an empty value and the UNKNOWN words.
  const date = rule ? (
    !touch && target && <NextDate day={target} />
  ) : (
    <KitDateChip
      value={target ?? ''}
      {...(!target && { words: UNKNOWN })}
      ariaLabel={ddayText('date')}
      onChange={(day) => void change(id, { date: day })}
    />
  )
  // The auto-attach switch near the end needs both of its tests, so that a rule that cannot be
  // read does not pass for no rule at all.
  const row = (
    <KitRow>
      <div className="dp-row">
        <CountChip label={ddayDaysLeft(dday, today)} />
        <NameField dday={dday} />
        <div className="dp-tools">
          {/* It stands behind the repeat: Tab leads from the name to it first. */}
          {!touch && date}
          <button
            type="button"
            className={`qm-ui dp-repeat ${rule ? 'rp-lit' : ''}`}
            title={ddayText(rule ? 'edit' : 'makeHelp')}
            aria-label={ddayText(rule ? 'edit' : 'make')}
            aria-expanded={editsRepeat}
            data-dday-repeat=""
            onClick={() => editRepeat(!editsRepeat)}
          >
            <KitIcon name="refresh" size={touch ? 19 : 14} />
          </button>
          {!touch && <KitButton small kind="icon" icon="trash" title={removeHelp} onClick={remove} />}
        </div>
        <div className="dp-detail">
          {ddayShowsOnDays(dday) && <span data-dday-daily-tag="">{taskSettingText('ddayAutoTag')}</span>}
          <small>
            {rule && <RepeatingMark />}
            {detailOf(dday, target, today, usedDays)}
          </small>
          {touch && date}
        </div>
        {!rule && !hasUnreadableRule(dday) && <AutoAttachRow dday={dday} />}
        {editsRepeat && !touch && (
          <LibraryRepeatEditor dday={dday} onSave={saveRepeat} onDone={() => editRepeat(false)} />
        )}
      </div>
    </KitRow>
  )
  // Touch only from here on. The sheet stands beside the swipe row and not within it, so swiping
  // does not move it.
  if (!touch) return row
  const name = ddayName(dday)
  return (
    <>
      <SwipeRow actions={[{ label: ddayText('delete'), spoken: ddayText('removeNamed', { name }), onAction: remove }]}>
        {row}
      </SwipeRow>
      {editsRepeat && (
        <Sheet
          stacked
          tone="paper"
          width={440}
          label={`${ddayText('repeat')} · ${name}`}
          onClose={() => editRepeat(false)}
        >
          <RepeatInSheet dday={dday} accent={accent} onSave={saveRepeat} />
        </Sheet>
      )}
    </>
  )
}

/**
 * A component of its own, because useSheetContext must be called below the Sheet whose `close` it
 * is to get, and SavedDDayEditor stands above that Sheet.
 */
function RepeatInSheet({
  accent,
  ...editor
}: {
  dday: DDay
  accent: string
  onSave: (rule: RepeatRule | null) => void
}) {
  const { close } = useSheetContext()
  return (
    <div {...inAccent(accent, 'dp-sheet')}>
      <LibraryRepeatEditor {...editor} onDone={close} />
    </div>
  )
}

/** These are calendar days, also where the chip counts working days. */
function detailOf(dday: DDay, target: DayKey | null, today: DayKey, usedDays: number): string {
  // Stays empty for a D-day with neither rule, target nor use, and the joined text is then empty
  // too.
  const parts: string[] = []
  // A repeating D-day tells its rule in place of a distance in days.
  if (ddayRepeatRule(dday)) parts.push(repeatLine(dday.rep, today, today))
  else if (target) {
    // Day numbers subtract to whole days. With today 2031-03-12, a target of 2031-03-15 gives 3
    // and reads as days left. A target of 2031-03-10 gives -2 and reads as 2 days past, and 0 has
    // words of its own.
    const n = dayIndexOf(target)! - dayIndexOf(today)!
    parts.push(n === 0 ? ddayText('isToday') : ddayText(n > 0 ? 'daysLeft' : 'daysPast', { n: Math.abs(n) }))
  }
  if (hasUnreadableRule(dday)) parts.push(repeatLineText('unreadable'))
  if (usedDays) parts.push(ddayText('usedOn', { n: usedDays }))
  return parts.join(LIST_SEP)
}

/** While it has the focus the planner window is told so, and does not spread a half-typed name over the days. */
function NameField({ dday: { id, title } }: { dday: DDay }) {
  const isNamed = useIsNamedNow(id)
  // Starts the effect below. For a new D-day it is set while rendering, which React allows because
  // the condition is false on the next pass.
  const [focused, setFocused] = useState(false)
  // A new one gets a field that has the focus already.
  if (isNamed && !focused) setFocused(true)
  // The two commands are a pair: one goes out when the focus comes, the other when it leaves, when
  // the id changes or when the row goes. Without the second the planner would go on taking the
  // name for half-typed.
  useEffect(() => {
    if (!focused) return
    sendCommand('dday.lib.editing', { id })
    // The reply matters here, unlike above: the finished name goes to the days only now, so this
    // is when full days can be told of.
    return () => void requestCommand('dday.lib.editing', { done: id }).then(tellFullDay)
  }, [focused, id])
  // Focus and blur bubble in React, so the wrapper hears those of the text field inside it.
  return (
    <div className="dp-name" onFocus={() => setFocused(true)} onBlur={() => setFocused(false)}>
      <KitTextField
        autoFocus={isNamed}
        value={title}
        label={ddayText('name')}
        placeholder={ddayText('savedPlaceholder')}
        maxLength={isTouchForm() ? 24 : 40}
        onCommit={(text) => sendCommand('dday.lib.edit', { id, title: text })}
      />
    </div>
  )
}

/**
 * The img role lets the label, which says what the date is, be read in place of the bare date.
 */
function NextDate({ day }: { day: DayKey }) {
  const date = longDateText(day)
  return (
    <span className="dp-next" role="img" title={ddayText('nextHelp')} aria-label={ddayText('nextLabel', { date })}>
      {date}
    </span>
  )
}

/**
 * A record without `att` counts as off. Turning it on may meet full days, so it goes through
 * `change`.
 */
function AutoAttachRow({ dday }: { dday: DDay }) {
  return (
    <div className="dp-auto" title={taskSettingText('ddayAutoOnceHint')}>
      {ddayText('auto')}
      <KitSwitch
        on={dday.att === true}
        label={`${ddayName(dday)}: ${ddayText('auto')}`}
        onChange={(att) => void change(dday.id, { att })}
      />
    </div>
  )
}
