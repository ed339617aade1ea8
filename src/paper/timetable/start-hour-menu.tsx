// The menu behind a timetable's heading: at which hour this device begins its timetables, and how sleep is counted.

import { useState } from 'react'
import { hexWithAlpha, PAPER_INK } from '../../core/page/colours.ts'
import {
  TIME_OF_DAY_LABEL_SPAN,
  TIMETABLE_LABEL_SPAN,
  timetableMenuArrowPath,
  timetableMenuHoverRect,
  timetableMenuTouchRect,
} from '../../core/timetable/head.ts'
import { translate } from '../../core/texts/translate.ts'
import { TimetableClock } from '../../core/timetable/clock.ts'
import { sleepNightOn, sleepNightText } from '../../core/timetable/day-options.ts'
import { type PlannerStore, usePlanner } from '../../store/planner-store.ts'
import { PopoverOrSheet, PopupMenu } from '../../ui/overlays/late.ts'
import type { MenuItem } from '../../ui/overlays/menus.tsx'
import { isTouchForm } from '../../ui/state/device.ts'
import { endEdit } from '../../ui/state/editing.ts'
import { setTimetableStartHour, useTimetableClock } from '../../ui/state/timetable-clock.ts'
import { PageDrawing, rectStyle } from '../frame/page-drawing.tsx'
import './start-hour-menu.css'

const header = () => translate('타임테이블 시작 시각')
const GRID_WIDTH = 292
const hours = Array.from({ length: 24 }, (_, hour) => hour)

function pickTimetableStart(hour: number, current: number): void {
  if (hour === current) return
  endEdit()
  setTimetableStartHour(hour)
}

/** `openOther` opens the grid of all hours on the desktop. */
export function timetableMenuItems(planner: PlannerStore, current: number, openOther: () => void): MenuItem[] {
  const choice = (hour: number, label: string): MenuItem => ({
    label,
    checked: hour === current,
    onSelect: () => pickTimetableStart(hour, current),
  })
  const other = translate('다른 시각')
  const isPreset = TimetableClock.presets.includes(current)
  const label = isPreset ? other : translate('{other} (지금 {start}시)', { other, start: current })
  const sleepNight = sleepNightOn(planner.getState().data)
  return [
    { kind: 'header', label: header() },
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

export interface TimetableMenuProps {
  readonly accent: string
  readonly interactive: boolean
  /** Behind the heading of a time log's strip. */
  readonly strip?: boolean
}

export function TimetableMenu({ accent, interactive, strip = false }: TimetableMenuProps) {
  const planner = usePlanner()
  const clock = useTimetableClock()
  const [hovered, setHovered] = useState(false)
  const [menu, setMenu] = useState<{ x: number; y: number } | null>(null)
  const [grid, setGrid] = useState<{ x: number; y: number } | null>(null)
  const span = strip ? TIME_OF_DAY_LABEL_SPAN : TIMETABLE_LABEL_SPAN
  const startText = strip ? null : clock.startText
  const area = timetableMenuHoverRect(startText, span)
  const lit = interactive && (hovered || menu !== null || grid !== null)
  const { startHour } = clock
  const title = TimetableClock.title(startHour)
  return (
    <>
      <PageDrawing>
        <g>
          {lit && <rect {...area} rx={6} fill={hexWithAlpha(PAPER_INK.pen, 0.08)} />}
          <path d={timetableMenuArrowPath(span)} fill={lit ? accent : PAPER_INK.print} />
        </g>
      </PageDrawing>
      {interactive && (
        <div
          role="button"
          aria-haspopup={isTouchForm() ? undefined : 'menu'}
          aria-expanded={menu !== null}
          aria-label={`${header()}: ${title}`}
          title={translate(
            'TIMETABLE — 지금 {title} 시작. 눌러서 시작 시각을 바꿀 수 있어요 (이 기기에서 보이는 줄만 바뀌어요)',
            { title },
          )}
          style={{ ...rectStyle(isTouchForm() ? timetableMenuTouchRect(startText, span) : area), cursor: 'pointer' }}
          onPointerEnter={(event) => setHovered(event.pointerType !== 'touch')}
          onPointerLeave={() => setHovered(false)}
          onClick={(event) => {
            endEdit()
            const button = event.currentTarget.getBoundingClientRect()
            setMenu({ x: button.left, y: button.bottom + 4 })
          }}
        />
      )}
      {menu && (
        <PopupMenu
          {...menu}
          minWidth={180}
          items={timetableMenuItems(planner, startHour, () => setGrid({ x: menu.x, y: menu.y - 4 }))}
          onClose={() => setMenu(null)}
        />
      )}
      {grid && (
        <PopoverOrSheet
          anchor={{ ...grid, width: GRID_WIDTH, height: 0 }}
          width={GRID_WIDTH}
          label={header()}
          onClose={() => setGrid(null)}
        >
          <HourGrid
            start={startHour}
            accent={accent}
            onPick={(hour) => {
              pickTimetableStart(hour, startHour)
              setGrid(null)
            }}
          />
        </PopoverOrSheet>
      )}
    </>
  )
}

interface HourGridProps {
  readonly start: number
  readonly accent: string
  readonly onPick: (hour: number) => void
}

export function HourGrid({ start, accent, onPick }: HourGridProps) {
  const caption = `${header()} · ${translate('다른 시각')}`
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
