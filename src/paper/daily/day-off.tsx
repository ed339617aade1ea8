// A day off: the switch beside the printed COMMENT, and the stamp that stands in place of the comment.

import { memo, useState } from 'react'
import { COMMENT_MENU_GEOMETRY, DailyPageGeometry as P } from '../../core/daily/layout.ts'
import { FONT_STACKS } from '../../core/lettering/fonts.ts'
import { hexWithAlpha, PAPER_INK } from '../../core/page/colours.ts'
import { arrowDownPath } from '../../core/timetable/head.ts'
import type { DayKey } from '../../core/records/types.ts'
import { translate } from '../../core/texts/translate.ts'
import { usePlanner } from '../../store/planner-store.ts'
import { endEdit } from '../../ui/state/editing.ts'
import { isTouchForm } from '../../ui/state/device.ts'
import { PopupMenu } from '../../ui/overlays/late.ts'
import { PageDrawing, rectStyle } from '../frame/page-drawing.tsx'
import { measureText } from '../text/role-text.ts'

/**
 * Draws the arrow that marks the choice between writing and a day off, and the large stamp for
 * such a day. When interactive, an empty button lies over the arrow and opens a popup of two
 * choices, which write straight to the planner. The component keeps no copy of the day's state:
 * the check mark and labels follow the `dayOff` prop. The stamp shares nothing with the switch
 * except this module and fits its text to the comment box.
 */
const { area, arrow } = COMMENT_MENU_GEOMETRY
const arrowPath = arrowDownPath(arrow.cx, arrow.cy, arrow.width, arrow.height)

export interface CommentDayOffToggleProps {
  readonly day: DayKey
  readonly dayOff: boolean
  readonly accent: string
  readonly interactive: boolean
}

export const CommentDayOffToggle = memo(function CommentDayOffToggle(props: CommentDayOffToggleProps) {
  const { day, dayOff, accent, interactive } = props
  const planner = usePlanner()
  const [hovered, setHovered] = useState(false)
  const [menu, setMenu] = useState<{ x: number; y: number } | null>(null)
  // An open menu keeps the arrow lit even after the pointer has left the button for the menu.
  const lit = interactive && (hovered || menu !== null)

  const arrowSign = (
    <PageDrawing>
      {lit && <rect {...area} rx={6} fill={hexWithAlpha(PAPER_INK.pen, 0.08)} />}
      <path d={arrowPath} fill={lit ? accent : PAPER_INK.print} />
    </PageDrawing>
  )
  // This return has to stay below the hooks, so that their order is the same when `interactive`
  // changes.
  if (!interactive) return arrowSign

  const choice = (label: string, off: boolean) => ({
    label,
    checked: dayOff === off,
    // Sets the chosen state rather than flipping it, so picking the entry that is already checked
    // asks for no change.
    onSelect: () => planner.setDayOff(day, off),
  })
  return (
    <>
      {arrowSign}
      <div
        role="button"
        aria-haspopup={isTouchForm() ? undefined : 'menu'}
        aria-expanded={menu !== null}
        aria-label={`COMMENT: ${dayOff ? translate('DAY OFF (쉬는 날)') : translate('작성하기')}`}
        title={
          dayOff
            ? translate('쉬는 날 (DAY OFF) — 눌러서 작성하기로 돌아가요. 적어 둔 COMMENT 는 그대로 있어요')
            : translate('COMMENT — 눌러서 DAY OFF(쉬는 날)로 바꿀 수 있어요')
        }
        style={{ ...rectStyle(area), cursor: 'pointer' }}
        onPointerEnter={() => setHovered(true)}
        onPointerLeave={() => setHovered(false)}
        onClick={(event) => {
          endEdit()
          const button = event.currentTarget.getBoundingClientRect()
          // These are window pixels from the button's rectangle on screen, not page units. The
          // menu starts 4 pixels below the button's lower edge.
          setMenu({ x: button.left, y: button.bottom + 4 })
        }}
      />
      {menu && (
        <PopupMenu
          {...menu}
          minWidth={140}
          items={[choice(translate('작성하기'), false), choice('DAY OFF', true)]}
          onClose={() => setMenu(null)}
        />
      )}
    </>
  )
})

export const DayOffStamp = memo(function DayOffStamp({ accent }: { accent: string }) {
  const box = P.commentBox
  const text = 'DAY OFF'
  // The text is measured at size 96 and only ever shrunk. In a box 600 wide, a text of 690 gives
  // 552 / 690 = 0.8, so size 76.8. The spacing of the letters is scaled too, or the measured width
  // would no longer hold.
  const scale = Math.max(0.4, Math.min(1, (box.width - 48) / measureText(text, 'stamp', 96, 900, -0.7)))
  const size = 96 * scale
  return (
    <PageDrawing>
      <text
        x={box.x + box.width / 2}
        y={box.y + (box.height - size * 1.1777) / 2 + size * 0.9668 - 2.5}
        textAnchor="middle"
        fontFamily={FONT_STACKS.stamp}
        fontWeight={900}
        fontSize={size}
        letterSpacing={-0.7 * scale}
        fill={accent}
      >
        {text}
      </text>
    </PageDrawing>
  )
})
