// The events of a day that found no line on its page: a pill above the tasks that opens their list.
import { useState } from 'react'
import { calendarText } from '../../core/calendar-link/texts.ts'
import { DailyPageGeometry as P } from '../../core/daily/layout.ts'
import { FONT_STACKS } from '../../core/lettering/fonts.ts'
import { PAPER_INK } from '../../core/page/colours.ts'
import type { Task } from '../../core/records/types.ts'
import { LAYERS } from '../../ui/look/layers.ts'
import { AlertDialog } from '../../ui/overlays/sheet.tsx'
import './calendar-link.css'

export interface CalendarOverflowListProps {
  readonly tasks: readonly Task[]
  readonly interactive: boolean
  /** Where the column of tasks ends. */
  readonly right: number
}

export function CalendarOverflowList({ tasks, interactive, right }: CalendarOverflowListProps) {
  const [open, setOpen] = useState(false)
  if (!tasks.length) return null
  const more = calendarText('more', { n: tasks.length })
  const close = () => setOpen(false)
  return (
    <>
      <button
        type="button"
        className="cl-more"
        data-calendar-more=""
        inert={!interactive}
        style={{ left: right - 90, top: P.gridTop - 30, color: PAPER_INK.plum, fontFamily: FONT_STACKS.print }}
        onClick={() => setOpen(true)}
      >
        {more}
      </button>
      {open && (
        <AlertDialog
          leading
          title={more}
          actions={[{ label: calendarText('close'), kind: 'cancel', onClick: close }]}
          onCancel={close}
          zIndex={LAYERS.question}
        >
          <ul className="cl-list" data-calendar-more-list="">
            {tasks.map(({ id, cl, text }) => (
              <li key={id}>
                {cl && <small>{cl}</small>}
                {text}
              </li>
            ))}
          </ul>
        </AlertDialog>
      )}
    </>
  )
}
