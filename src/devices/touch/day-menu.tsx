// The menu of a page's date on the touch forms: a panel under the date on a tablet, else a sheet. It asks in alerts.
import { useRef, useState } from 'react'
import type { Rect } from '../../core/base/rect.ts'
import { paletteColour } from '../../core/page/colours.ts'
import { redateText } from '../../core/page-work/redate-texts.ts'
import { dayLabelWithWeekday } from '../../core/page-work/date-texts.ts'
import { datePageText } from '../../core/page-work/texts.ts'
import type { DayKey } from '../../core/records/types.ts'
import { PageDateMenu, type PageDateMenuProps } from '../../paper/tools/date-menu.tsx'
import { type DateMenuFrameProps, PageToolHosts } from '../../paper/tools/hosts.tsx'
import { rectOf } from '../../paper/tools/open-date-menu.ts'
import { type PageQuestion, runAskedWork, useQuestionTexts } from '../../paper/tools/questions.tsx'
import { setAskBeforeRedate } from '../../store/device/options.ts'
import { usePlannerStore } from '../../store/planner-store.ts'
import { GlassButton } from '../../ui/controls/buttons.tsx'
import { LAYERS } from '../../ui/look/layers.ts'
import { PopoverMenu } from '../../ui/overlays/popover-menu.tsx'
import { AlertDialog, NavBar, Sheet, useSheetContext } from '../../ui/overlays/sheet.tsx'
import { formFactor } from '../../ui/state/device.ts'
import './day-menu.css'

export const TouchPageToolHosts = () => <PageToolHosts Menu={TouchDayMenu} />

/** The date of that day's page, if it can be seen. */
function dateAnchorOf(day: DayKey): Rect | null {
  // More than one element may carry the same day, so all are gathered and the choice is made
  // below.
  const dates = [...document.querySelectorAll(`[data-page-date="${day}"]`)]
  // Any overlap with the window is enough. In a window 1000 wide, a date at x = -30 with width 50
  // still shows 20 and counts; one at x = -50 with width 50 does not.
  const isSeen = ({ x, y, width, height }: Rect) =>
    width > 0 && x < innerWidth && y < innerHeight && x + width > 0 && y + height > 0
  // Dates in inert or hidden parts are passed over before anything is measured. Of the rest the
  // first in document order that is in sight wins, and null sends the menu into a sheet.
  return (
    dates
      .filter((date) => !date.closest('[inert], [aria-hidden="true"]'))
      .map(rectOf)
      .find(isSeen) ?? null
  )
}

function TouchDayMenu({ target, onClose }: DateMenuFrameProps) {
  // Found once, as the menu opens. If it were looked up on each render, a page that moves could
  // shift the panel or turn it into a sheet halfway, and what was begun in the menu would be lost
  // with the remount.
  const [anchor] = useState(() => (formFactor() === 'tablet' ? (target.anchor ?? dateAnchorOf(target.day)) : null))
  const [question, setQuestion] = useState<PageQuestion | null>(null)
  // The same ref goes to the menu as its backStep and is asked by the frame on a back step. While
  // it is empty the answer is false, so the menu has no inner step to undo.
  const step = useRef<() => boolean>(null)
  const frame = { label: datePageText('menuTitle'), backStep: () => step.current?.() ?? false, onClose }
  const menu = { target, backStep: step, onAsk: setQuestion, onClose }
  return (
    <>
      {anchor ? (
        <PopoverMenu anchor={anchor} placement="below" kind="popover" width={392} {...frame}>
          <div className="tdm-panel">
            <PageDateMenu {...menu} />
          </div>
        </PopoverMenu>
      ) : (
        <Sheet width={440} tone="paper" className="tdm-sheet" {...frame}>
          <DayMenuSheetFrame {...menu} />
        </Sheet>
      )}
      {question && <TouchQuestion question={question} onCancel={() => setQuestion(null)} onClose={onClose} />}
    </>
  )
}

/**
 * A component of its own, because useSheetContext has to be called below the Sheet. Cancel thus
 * goes through the sheet's own close and not straight to onClose.
 */
function DayMenuSheetFrame(menu: PageDateMenuProps) {
  const { day } = menu.target
  const { close } = useSheetContext()
  // A day without a theme of its own takes the default one, so the accent under the title is there
  // for a day that has nothing yet.
  const theme = usePlannerStore((planner) => planner.day(day).theme ?? planner.data.prefs.defaultTheme)
  return (
    <>
      <NavBar
        title={
          <>
            {datePageText('menuTitle')}
            <small style={{ color: paletteColour(theme).accent }}>{dayLabelWithWeekday(day)}</small>
          </>
        }
        leading={<GlassButton onClick={close}>{datePageText('cancel')}</GlassButton>}
      />
      <PageDateMenu {...menu} inSheet />
    </>
  )
}

interface TouchQuestionProps {
  readonly question: PageQuestion
  readonly onCancel: () => void
  /** Closes the menu before the work is done. */
  readonly onClose: () => void
}

/**
 * Cancelling removes the question alone and leaves the menu open beneath it; confirming closes
 * both, since the question is kept in the menu's own state.
 */
function TouchQuestion({ question, onCancel, onClose }: TouchQuestionProps) {
  const { title, lines, ok } = useQuestionTexts(question)
  const [dontAsk, setDontAsk] = useState(false)
  // The tick is stored here and not when it is set, so a question that is cancelled changes no
  // option. It is offered for 'move' alone; for other questions dontAsk stays false and the option
  // is left as it was.
  const confirm = () => {
    if (dontAsk) setAskBeforeRedate(false)
    onClose()
    runAskedWork(question)
  }
  return (
    <AlertDialog
      title={title}
      leading
      zIndex={LAYERS.question}
      message={lines.map((line, at) => (
        <span key={at} className={at ? 'tdm-note' : 'tdm-matter'}>
          {line}
        </span>
      ))}
      actions={[
        { label: datePageText('cancel'), kind: 'tinted', onClick: onCancel },
        { label: ok, kind: question.about === 'skip' ? 'danger' : 'primary', onClick: confirm },
      ]}
      onCancel={onCancel}
    >
      {question.about === 'move' && (
        <label className="tdm-again">
          <input type="checkbox" checked={dontAsk} onChange={({ target }) => setDontAsk(target.checked)} />
          {redateText('dontAsk')}
        </label>
      )}
    </AlertDialog>
  )
}
