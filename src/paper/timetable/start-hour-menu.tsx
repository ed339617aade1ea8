// The heading of a timetable as the button that opens its menu.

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
import { beforeFirstNeed } from '../../ui/after-start.ts'
import { isTouchForm } from '../../ui/state/device.ts'
import { endEdit } from '../../ui/state/editing.ts'
import { useTimetableClock } from '../../ui/state/timetable-clock.ts'
import { PageDrawing, rectStyle } from '../frame/page-drawing.tsx'
import type { StartHourChoicesProps } from './start-hour-choices.tsx'

/**
 * The choices are imported dynamically, and the second function tells when they are needed: as
 * soon as the menu or the grid has a place. Only their props type is imported statically, which
 * leaves nothing at run time.
 */
const StartHourChoices = beforeFirstNeed<StartHourChoicesProps>(
  async () => (await import('./start-hour-choices.tsx')).StartHourChoices,
  ({ menu, grid }) => menu !== null || grid !== null,
)

export interface TimetableMenuProps {
  readonly accent: string
  /**
   * When false the arrow is still drawn, but there is no button and no highlight.
   */
  readonly interactive: boolean
  /** Behind the heading of a time log's strip. */
  readonly strip?: boolean
}

/**
 * Holds the open places of both the menu and the grid, so the heading can stay lit for either and
 * the choices can move from one to the other.
 */
export function TimetableMenu({ accent, interactive, strip = false }: TimetableMenuProps) {
  const clock = useTimetableClock()
  const [hovered, setHovered] = useState(false)
  const [menu, setMenu] = useState<{ x: number; y: number } | null>(null)
  const [grid, setGrid] = useState<{ x: number; y: number } | null>(null)
  const span = strip ? TIME_OF_DAY_LABEL_SPAN : TIMETABLE_LABEL_SPAN
  // A strip passes no start text, so its areas are measured from the label span alone.
  const startText = strip ? null : clock.startText
  // Used for the highlight and, away from touch, for the button too, so what lights up is what can
  // be pressed. Touch has its own rectangle.
  const area = timetableMenuHoverRect(startText, span)
  // Stays lit while the menu or grid is open, even after the pointer has left the heading.
  const lit = interactive && (hovered || menu !== null || grid !== null)
  const heading = translate('타임테이블 시작 시각')
  const title = TimetableClock.title(clock.startHour)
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
          aria-label={`${heading}: ${title}`}
          title={translate(
            'TIMETABLE — 지금 {title} 시작. 눌러서 시작 시각을 바꿀 수 있어요 (이 기기에서 보이는 줄만 바뀌어요)',
            { title },
          )}
          style={{ ...rectStyle(isTouchForm() ? timetableMenuTouchRect(startText, span) : area), cursor: 'pointer' }}
          onPointerEnter={(event) => setHovered(event.pointerType !== 'touch')}
          onPointerLeave={() => setHovered(false)}
          // Not `onClick`: see the timetable, whose first hours lie beside it.
          onClickCapture={(event) => {
            // An open edit ends before the menu appears.
            endEdit()
            // Measured at the moment of the click, in window coordinates, so the menu lands under
            // the button wherever the page has been scrolled or scaled to.
            const button = event.currentTarget.getBoundingClientRect()
            setMenu({ x: button.left, y: button.bottom + 4 })
          }}
        />
      )}
      <StartHourChoices title={heading} {...{ accent, menu, grid, setMenu, setGrid }} />
    </>
  )
}
