// The planner's saved D-days, and what today's page shows of them.
import { useEffect, useState } from 'react'
import { addDaysToKey } from '../../../../core/calendar/day-key.ts'
import { ddayLabel, ddayName, MAX_DDAYS } from '../../../../core/ddays/ddays.ts'
import { NEW_DDAY_DAYS } from '../../../../core/ddays/sheet.ts'
import { ddayText } from '../../../../core/ddays/texts.ts'
import { FONT_STACKS } from '../../../../core/lettering/fonts.ts'
import { PAPER_INK, paletteColour } from '../../../../core/page/colours.ts'
import type { DayKey } from '../../../../core/records/types.ts'
import { taskText } from '../../../../core/tasks/menu-texts.ts'
import { taskSettingText } from '../../../../core/tasks/settings-texts.ts'
import { handStyleOf } from '../../../../paper/frame/page-drawing.tsx'
import { inAccent } from '../../../../paper/repeats/look.ts'
import { useHand } from '../../../../paper/text/use-hand-font.ts'
import { useMirror } from '../../../../store/shared/mirror.ts'
import { KitRow, KitRowText } from '../../../../ui/adaptive.tsx'
import { requestCommand, sendCommand } from '../../../../ui/commands.ts'
import { KitButton } from '../../../../ui/controls/buttons.tsx'
import { addAndName } from '../../../../ui/controls/named-row.ts'
import { isEditableTarget } from '../../../../ui/input/focus.ts'
import { hapticFeedback } from '../../../../ui/input/haptics.ts'
import { undoKeyOf } from '../../../../ui/input/key-code.ts'
import { ActionRow } from '../../../../ui/lists/grouped.tsx'
import { SettingsSection } from '../../../../ui/lists/setting-rows.tsx'
import { isTouchForm } from '../../../../ui/state/device.ts'
import { useToday } from '../../../../ui/state/today.ts'
import { PerPlannerNote } from '../../per-planner-note.tsx'
import { SavedDDayEditor } from './saved-dday.tsx'
import './dday-pane.css'

/**
 * Changes nothing in the planner by itself: adding, renaming and restoring go out as commands, and
 * the list follows when the mirror does. The two forms differ in where things stand: a desktop has
 * the add button in the section's head and a status line after a removal, touch has an add row
 * below the list.
 */
export function DdayPane() {
  const saved = useMirror((mirror) => mirror.ddayLibrary)
  const usage = useMirror((mirror) => mirror.stats.ddayUsage)
  const { accent } = paletteColour(useMirror((mirror) => mirror.defaultTheme))
  const today = useToday()
  const add = () => {
    hapticFeedback.tap()
    // A new D-day has a real date from the start, NEW_DDAY_DAYS after today, and an empty title
    // until the name has been typed.
    const wanted = { title: '', date: addDaysToKey(today, NEW_DDAY_DAYS) }
    // Creating and naming are two commands. The function resolves to the new id with a way to
    // rename it, so the name can be typed before the id is known and sent afterwards. It resolves
    // to null when the planner refuses or gives no id, and then there is nothing to rename.
    void addAndName(async () => {
      const { ok, value: id } = await requestCommand('dday.lib.add', wanted)
      return ok && id ? { id, rename: (title) => sendCommand('dday.lib.edit', { id, title }) } : null
    })
  }
  const touch = isTouchForm()
  // Name of the D-day removed last, or null. It switches on the undo key below and, on a desktop,
  // the status line that tells of it. Both compare with null, so an empty name would still count
  // as a removal.
  const [removed, setRemoved] = useState<string | null>(null)
  useEffect(() => {
    // Without a removal the undo key is left to whatever else listens for it.
    if (removed === null) return
    const takeBack = (event: KeyboardEvent) => {
      // Inside a text field the undo key belongs to the typed text, so it must not bring a D-day
      // back.
      if (undoKeyOf(event) !== 'undo' || isEditableTarget(event.target)) return
      event.preventDefault()
      // No id goes along, so the planner's side settles which D-day returns. Clearing the name
      // then takes the listener away, and another press of the undo key sends no second restore.
      sendCommand('dday.lib.restore', {})
      setRemoved(null)
    }
    addEventListener('keydown', takeBack)
    // Runs when the name changes and when the pane goes, so no listener outlives the pane.
    return () => removeEventListener('keydown', takeBack)
  }, [removed])
  const footer = taskSettingText(touch ? 'ddayPaneFooter' : 'ddayPaneFooterPalette', { n: MAX_DDAYS })
  // Used on a desktop only; the touch form calls the same `add` from its row.
  const addButton = (
    <KitButton small icon="plus" title={taskSettingText('ddaySaveHelp')} onClick={add}>
      {ddayText('add')}
    </KitButton>
  )
  return (
    <>
      <div {...inAccent(accent, 'dp-list')}>
        <SettingsSection
          title={ddayText('saved')}
          trailing={saved.length && !touch ? ddayText('count', { n: saved.length }) : null}
          action={touch ? <PerPlannerNote /> : addButton}
          footer={`${footer} ${taskSettingText('ddayFootnote')}`}
        >
          {saved.length === 0 && (
            <KitRow>
              <KitRowText title={ddayText('empty')} detail={ddayText('emptyDetail')} />
            </KitRow>
          )}
          {saved.map((dday) => (
            <SavedDDayEditor
              key={dday.id}
              dday={dday}
              accent={accent}
              today={today}
              usedDays={usage[dday.id] ?? 0}
              onRemoved={setRemoved}
            />
          ))}
          {touch && <ActionRow icon="plusCircleFill" label={ddayText('add')} onClick={add} />}
        </SettingsSection>
      </div>
      {removed !== null && !touch && (
        <p className="dp-removed" role="status">
          {taskText('undoByKey', { said: ddayText('removed', { name: removed }) })}
        </p>
      )}
      <SettingsSection
        bare
        title={ddayText('preview')}
        footer={ddayText(touch ? 'previewFooterTouch' : 'previewFooter')}
      >
        <TodayDDayPreview today={today} />
      </SettingsSection>
    </>
  )
}

/**
 * Draws from todayDDays, a list of its own beside the saved ones, so a saved D-day that is not on
 * today's page does not appear here. With none, a faint line stands in the place of the list.
 */
function TodayDDayPreview({ today }: { today: DayKey }) {
  const ddays = useMirror((mirror) => mirror.todayDDays)
  // A theme of today's own page goes before the planner's default one.
  const { accent } = paletteColour(useMirror((mirror) => mirror.todayTheme ?? mirror.defaultTheme))
  const hand = useHand()
  // The hand's own scale is worked in here, so callers give plain sizes: with a scale of 1.2, a
  // size of 30 is written at 36.
  const written = (size: number, colour?: string) => handStyleOf(hand, size * hand.scale, colour)
  // Name and count of a single D-day are written at 30 and 40. From two on they shrink to 24 and
  // 29 to leave room for the further lines.
  const [titleSize, countSize] = ddays.length > 1 ? [24, 29] : [30, 40]
  return (
    <div className="dp-preview" style={{ background: PAPER_INK.paper, color: PAPER_INK.print }}>
      <header style={{ fontFamily: FONT_STACKS.print }}>D-DAY</header>
      <div>
        {ddays.length === 0 && <p style={written(28, PAPER_INK.faint)}>+ D-day</p>}
        {ddays.map((dday) => (
          <p key={dday.id}>
            <span style={written(titleSize)}>{ddayName(dday)}</span>
            <span style={written(countSize, accent)}>{ddayLabel(dday.date, today, dday.wd === true)}</span>
          </p>
        ))}
      </div>
    </div>
  )
}
