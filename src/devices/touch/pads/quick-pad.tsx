// A sheet for a thought that cannot wait: the first letter makes a pad beside today's page.
import { useEffect, useRef, useState } from 'react'
import { useStore } from 'zustand'
import { useShallow } from 'zustand/react/shallow'
import { compareText } from '../../../core/base/text.ts'
import { readPads } from '../../../core/pads/desk/order.ts'
import { deskPadsAt } from '../../../core/pads/on-page.ts'
import { PAD_DEFAULTS } from '../../../core/pads/records.ts'
import { sideText } from '../../../core/pads/side-texts.ts'
import { padText } from '../../../core/pads/texts.ts'
import type { DayKey } from '../../../core/records/types.ts'
import { monthDaySlash } from '../../../core/texts/dates.ts'
import type { PaperItemRef } from '../../../paper/pads/selection.ts'
import { beginPadSession, recordOf } from '../../../paper/pads/writing.ts'
import { isEditable } from '../../../store/kernel.ts'
import { todayKey } from '../../../store/nav/moves.ts'
import { usePlannerStore } from '../../../store/planner-store.ts'
import { lockStateStore } from '../../../store/shared/lock.ts'
import { Row, RowText, Section } from '../../../ui/lists/grouped.tsx'
import { useClosedByLock } from '../../../ui/overlays/floating.tsx'
import { NavBar, Sheet } from '../../../ui/overlays/sheet.tsx'
import { deskPadSpot, makeDeskPad } from './new-pads.ts'
import { PadField } from './pad-field.tsx'
import { PadSwatch, SheetEndButton } from './sheet-parts.tsx'
import { closeQuickPad, useQuickPadOpen } from './sheet-state.ts'
import './sheets.css'

/** The sheet has come up far enough for the keyboard to follow it. */
const FOCUS_MS = 120

/**
 * Mounting the writer here, behind the three conditions, gives it a fresh start whenever it comes
 * back: no pad, no refusal and a newly read day. A lock or a planner that stops being editable
 * takes it away even while the store still says open.
 */
export function QuickPadHost() {
  const open = useQuickPadOpen()
  const ready = usePlannerStore(isEditable)
  const locked = useStore(lockStateStore, (lock) => lock.locked)
  // A link may come before the planner is read, or while it is locked.
  return open && ready && !locked && <QuickPadWriter />
}

function QuickPadWriter() {
  // Read once at mount, so the title, the place of the new pad and the list below keep to one day
  // even if midnight passes while the sheet is up.
  const [today] = useState(todayKey)
  const [pad, setPad] = useState<PaperItemRef | null>(null)
  const refused = useRef(false)
  const field = useRef<HTMLTextAreaElement>(null)
  const stored = useStoredText(pad)
  useClosedByLock(closeQuickPad)
  // The cleanup stops the timer if the sheet goes within those 120 ms.
  useEffect(() => {
    const timer = setTimeout(() => field.current?.focus(), FOCUS_MS)
    return () => clearTimeout(timer)
  }, [])

  function makePad(text: string): void {
    // Empty text makes no pad. After one refusal the later letters do not ask again for as long as
    // this sheet stays mounted.
    if (!text || refused.current) return
    const made = makeDeskPad(deskPadSpot(today), { text })
    refused.current = made === null
    // The writing session begins before the new state hands the pad to the field. After a refusal
    // there is no session and the pad stays null.
    if (made) beginPadSession(made)
    setPad(made)
  }
  const title = `${sideText('side.pad')} · ${monthDaySlash(today)}`
  return (
    <Sheet label={title} sheetHeight="tall" className="tp-sheet" onClose={closeQuickPad}>
      <NavBar title={title} trailing={<SheetEndButton label={padText('keyboardBar.done')} />} />
      <PadField
        ref={field}
        {...{ pad, stored }}
        look={PAD_DEFAULTS.look}
        rows={5}
        size={18}
        onFirst={makePad}
        onKept={closeQuickPad}
      />
      <OtherPads today={today} own={pad?.id} />
    </Sheet>
  )
}

/** What it last said, once the pad is gone. */
function useStoredText(pad: PaperItemRef | null): string {
  // Gives null before there is a pad, undefined once its record is gone, and otherwise the text.
  const now = usePlannerStore(() => pad && recordOf(pad)?.text)
  const [last, setLast] = useState('')
  // Set while drawing, which makes React draw again at once; the comparison ends that loop. If a
  // pad says "ab" and is then deleted, now is undefined and the result is still "ab".
  if (typeof now === 'string' && now !== last) setLast(now)
  return typeof now === 'string' ? now : last
}

function OtherPads({ today, own }: { today: DayKey; own: string | undefined }) {
  // flatMap builds a new array at each call, so the shallow comparison is what keeps unrelated
  // edits from redrawing the list.
  const records = usePlannerStore(useShallow(({ data }) => ['pin', `d:${today}`].flatMap((at) => deskPadsAt(data, at))))
  // Leaves out the pad being written in this sheet. Pinned pads go first: with b pinned and a not,
  // 1 - 0 is positive and puts b ahead. Within each group the text order of t decides.
  const others = readPads(records.filter(({ id }) => id !== own)).sort(
    (a, b) => Number(b.view.at === 'pin') - Number(a.view.at === 'pin') || compareText(a.view.t, b.view.t),
  )
  return (
    others.length > 0 && (
      <Section title={padText('list.day')}>
        {others.map(({ id, view: { text, at, look } }) => (
          <Row key={id}>
            <PadSwatch look={look} />
            <RowText
              title={text.trim().split('\n', 1)[0] || '…'}
              detail={padText(at === 'pin' ? 'list.pinned' : 'list.day')}
            />
          </Row>
        ))}
      </Section>
    )
  )
}
