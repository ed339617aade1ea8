// The tasks of a day that found no line on its page: a pill above the others that opens their list.
import { useState } from 'react'
import { calendarText } from '../../core/calendar-link/texts.ts'
import { DailyPageGeometry as P } from '../../core/daily/layout.ts'
import { FONT_STACKS } from '../../core/lettering/fonts.ts'
import { PAPER_INK } from '../../core/page/colours.ts'
import type { Task } from '../../core/records/types.ts'
import { taskText } from '../../core/tasks/menu-texts.ts'
import { LAYERS } from '../../ui/look/layers.ts'
import { AlertDialog } from '../../ui/overlays/sheet.tsx'
import './calendar-link.css'

export interface CalendarOverflowListProps {
  readonly tasks: readonly Task[]
  readonly interactive: boolean
  /** Where the column of tasks ends. */
  readonly right: number
  /** For tasks that nobody could reach on the page. */
  readonly onDelete?: (() => void) | undefined
}

/** The list has as many, and tells nobody more. */
const MOST_LISTED = 100

export function CalendarOverflowList({ tasks, interactive, right, onDelete }: CalendarOverflowListProps) {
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
          actions={[
            ...(onDelete
              ? [{ label: taskText('deleteAll'), kind: 'danger', onClick: () => (close(), onDelete()) } as const]
              : []),
            { label: calendarText('close'), kind: 'cancel', onClick: close },
          ]}
          onCancel={close}
          zIndex={LAYERS.question}
        >
          <ul className="cl-list" data-calendar-more-list="">
            {tasks.slice(0, MOST_LISTED).map(({ id, cl, text }) => (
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
