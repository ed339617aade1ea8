// What opens behind a timetable's heading: at which hour this device begins its timetables, and how sleep is counted.
import { translate } from '../../core/texts/translate.ts'
import { TimetableClock } from '../../core/timetable/clock.ts'
import { sleepNightOn, sleepNightText } from '../../core/timetable/day-options.ts'
import { type PlannerStore, usePlanner } from '../../store/planner-store.ts'
import { PopoverOrSheet, PopupMenu } from '../../ui/overlays/late.ts'
import type { MenuItem } from '../../ui/overlays/menus.tsx'
import { isTouchForm } from '../../ui/state/device.ts'
import { endEdit } from '../../ui/state/editing.ts'
import { setTimetableStartHour, useTimetableClock } from '../../ui/state/timetable-clock.ts'
import './start-hour-choices.css'

/**
 * Given to both the anchor and the panel, so the two are equally wide.
 */
const GRID_WIDTH = 292
/**
 * The hours 0 to 23, shared by the touch submenu and the desktop grid.
 */
const hours = Array.from({ length: 24 }, (_, hour) => hour)

/** The hour is no part of the planner, but it was chosen on its paper: Ctrl+Z takes it back before what was written earlier. */
function pickTimetableStart(title: string, planner: PlannerStore, hour: number, current: number): void {
  // Picking the hour that already holds leaves no step to undo and does not end an open edit.
  if (hour === current) return
  endEdit()
  // Returns a function instead of setting the hour at once, so the same builder serves the change,
  // its undo and its redo. Going from 6 to 9, undo sets 6 and redo sets 9 again.
  const begin = (at: number) => () => setTimetableStartHour(at)
  planner.stepWithCross({ text: title }, begin(hour), { undo: begin(current), redo: begin(hour) })
}

/** `openOther` opens the grid of all hours on the desktop. */
function menuItems(title: string, planner: PlannerStore, current: number, openOther: () => void): MenuItem[] {
  // Builds one checkable row, used for the presets and for the 24 hours of the touch submenu
  // alike, so both go through the same undoable change.
  const choice = (hour: number, label: string): MenuItem => ({
    label,
    checked: hour === current,
    onSelect: () => pickTimetableStart(title, planner, hour, current),
  })
  const other = translate('다른 시각')
  // A start outside the presets ticks none of the preset rows, so the row for other hours names it
  // instead: if 9 is no preset, its label carries 9 in brackets.
  const isPreset = TimetableClock.presets.includes(current)
  const label = isPreset ? other : translate('{other} (지금 {start}시)', { other, start: current })
  // Read once while the items are built; the tick shows this value and selecting the row writes
  // its opposite.
  const sleepNight = sleepNightOn(planner.getState().data)
  return [
    { kind: 'header', label: title },
    ...TimetableClock.presets.map((hour) => choice(hour, TimetableClock.title(hour))),
    ...(isTouchForm()
      ? [{ kind: 'submenu', label, items: hours.map((hour) => choice(hour, hourName(hour))) } as const]
      : [{ kind: 'separator' } as const, { label: `${label}…`, onSelect: openOther }]),
    { kind: 'separator' },
    {
      label: sleepNightText('choice'),
      checked: sleepNight,
      onSelect: () => void planner.setSleepNight(!sleepNight),
    },
  ]
}

const hourName = (h: number) => translate('{h}시', { h })

/**
 * A point to open at, or null while closed.
 */
type Place = { readonly x: number; readonly y: number } | null

/**
 * Both places belong to the caller: this component only asks for changes through the setters, and
 * a place that stays set keeps its overlay open.
 */
export interface StartHourChoicesProps {
  readonly title: string
  readonly accent: string
  /** Where the menu is open, and where the grid of all hours. */
  readonly menu: Place
  readonly grid: Place
  readonly setMenu: (place: Place) => void
  readonly setGrid: (place: Place) => void
}

/**
 * Shows the menu and the hour grid independently of each other. On the desktop the menu's row for
 * other hours opens the grid from the menu's own place, less 4 in height. That takes back the gap
 * the heading button adds: with the button's bottom at 100, the menu opens at 104 and the grid is
 * anchored at 100.
 */
export function StartHourChoices({ title, accent, menu, grid, setMenu, setGrid }: StartHourChoicesProps) {
  const planner = usePlanner()
  const { startHour } = useTimetableClock()
  return (
    <>
      {menu && (
        <PopupMenu
          {...menu}
          minWidth={180}
          items={menuItems(title, planner, startHour, () => setGrid({ x: menu.x, y: menu.y - 4 }))}
          onClose={() => setMenu(null)}
        />
      )}
      {grid && (
        <PopoverOrSheet
          anchor={{ ...grid, width: GRID_WIDTH, height: 0 }}
          width={GRID_WIDTH}
          label={title}
          onClose={() => setGrid(null)}
        >
          <HourGrid
            title={title}
            start={startHour}
            accent={accent}
            onPick={(hour) => {
              // startHour is the hour of this render and becomes the undo value; the grid closes
              // even when the same hour was picked.
              pickTimetableStart(title, planner, hour, startHour)
              setGrid(null)
            }}
          />
        </PopoverOrSheet>
      )}
    </>
  )
}

interface HourGridProps {
  readonly title: string
  readonly start: number
  readonly accent: string
  readonly onPick: (hour: number) => void
}

/**
 * A radio-style set of 24 buttons. The current hour is checked, filled with the accent and focused
 * on opening, so the keyboard starts from it.
 */
function HourGrid({ title, start, accent, onPick }: HourGridProps) {
  // Serves as the accessible name and as the visible line, which is hidden from assistive
  // technology so that it is not read twice.
  const caption = `${title} · ${translate('다른 시각')}`
  return (
    <div className="tt-hours" role="menu" aria-label={caption}>
      <p aria-hidden>{caption}</p>
      <div>
        {hours.map((hour) => (
          <button
            key={hour}
            type="button"
            role="menuitemradio"
            className="qm-ui"
            aria-checked={hour === start}
            autoFocus={hour === start}
            style={hour === start ? { background: accent } : undefined}
            onClick={() => onPick(hour)}
          >
            {hourName(hour)}
          </button>
        ))}
      </div>
    </div>
  )
}
