// One pad in the list of all pads: where it lies, its words, and the ways to it.
import { CutWords } from '../../ui/controls/cut-words.tsx'
import { type CSSProperties, memo, useEffect, useRef, useState } from 'react'
import { closePicker } from '../../book/shelf/planner-picker.ts'
import { padLookColors, padLookName } from '../../core/art/look-facts.ts'
import { trimLineEnd } from '../../core/lettering/ruled-text.ts'
import { padListText } from '../../core/pads/desk/list-texts.ts'
import { deskZoneLabel, type PadEntry } from '../../core/pads/desk/lists.ts'
import { paperPadText } from '../../core/pads/paper-texts.ts'
import { PAD_LIMITS } from '../../core/pads/records.ts'
import { sideText } from '../../core/pads/side-texts.ts'
import { padText } from '../../core/pads/texts.ts'
import { moveToZone, placeDeskPads, revealPad } from '../../paper/pads/desk/requests.ts'
import type { PaperItemRef } from '../../paper/pads/selection.ts'
import { beginPadSession, endPadWriting, savePadDraft } from '../../paper/pads/writing.ts'
import { useEscape, useLatest } from '../../ui/overlays/floating.tsx'
import { endEdit } from '../../ui/state/editing.ts'
import { TextArea } from '../../ui/controls/text-area.tsx'

interface PadRowProps {
  readonly entry: PadEntry
  readonly bookId: string
  /** There are windows beside the planner that show pads. */
  readonly hasDesk: boolean
  /**
   * Offers the way to put the pad back, though only together with `hasDesk`.
   */
  readonly putBack: boolean
  readonly onClose: () => void
}

/**
 * Shows the pad's words as a button until they are pressed, then as a field in the same place.
 * Pads of kind 'paper' get no move between zones and pinned ones no way to go to them. `memo`
 * compares props shallowly, so a render is spared only while `entry` and `onClose` keep their
 * identity.
 */
export const PadRow = memo(function PadRow({ entry, bookId, hasDesk, putBack, onClose }: PadRowProps) {
  const { id, ns, kind, look, text, first } = entry
  // The pad being written on in this row; null means that the button stands there.
  const [written, setWritten] = useState<PaperItemRef | null>(null)
  const words = useRef<HTMLButtonElement>(null)
  const where = deskZoneLabel(entry)
  const { bg, glue } = padLookColors(look)

  function write(): void {
    const pad = { kind: 'pad', bookId, ns, id } as const
    // Ends an edit that is open elsewhere before the pad's session begins. If the session is
    // refused, `written` stays null and the row remains a button.
    endEdit()
    if (beginPadSession(pad)) setWritten(pad)
  }

  function goTo(): void {
    onClose()
    closePicker()
    revealPad(entry)
  }

  return (
    <li style={{ '--pad-paper': bg, '--pad-glue': glue } as CSSProperties}>
      <div className="all-pads-place">
        <span>{where}</span>
        {entry.lost && <b>{padText('list.lost')}</b>}
        <span className="all-pads-ways">
          {hasDesk && kind !== 'paper' && (
            <Way onClick={() => void moveToZone(id, kind === 'pinned' ? 'bottom' : 'top')}>
              {padListText(kind === 'pinned' ? 'toBottom' : 'toTop')}
            </Way>
          )}
          {kind !== 'pinned' && <Way onClick={goTo}>{padText('list.goTo')}</Way>}
          {hasDesk && putBack && <Way onClick={() => void placeDeskPads(id)}>{sideText('list.putBack')}</Way>}
        </span>
      </div>
      {written ? (
        <RowField
          pad={written}
          text={text}
          onEnd={(byKey) => {
            // Taking the field away is what ends the session, through the cleanup in `RowField`.
            // The button exists again only after the next render, so its focus waits for a frame.
            // After a blur the focus is left where the person put it.
            setWritten(null)
            if (byKey) requestAnimationFrame(() => words.current?.focus())
          }}
        />
      ) : (
        <button
          ref={words}
          type="button"
          className="qm-ui all-pads-words"
          aria-label={padText('a11y.pad', {
            color: padLookName(look),
            where,
            lines: text ? text.split('\n').length : 0,
          })}
          aria-description={text || undefined}
          onClick={write}
        >
          {first ? <CutWords text={first} /> : '…'}
        </button>
      )}
    </li>
  )
})

function Way(props: { onClick: () => void; children: string }) {
  return <button type="button" className="qm-ui" {...props} />
}

/** Every change is stored at once; all of them are one undo step. */
function RowField({ pad, text, onEnd }: { pad: PaperItemRef; text: string; onEnd: (byKey: boolean) => void }) {
  // The text as it was when the field opened; `text` may change with each stored draft, this does
  // not.
  const [before] = useState(text)
  const [value, setValue] = useState(text)
  // Words typed back to exactly what they were count as unchanged, even if `trimLineEnd` would
  // alter them.
  const wordsOf = (raw: string) => (raw === before ? before : trimLineEnd(raw))
  // Lets the cleanup read the last words without running the effect again at each key.
  const typed = useLatest(wordsOf(value))
  const field = useRef<HTMLTextAreaElement>(null)
  useEffect(() => {
    const area = field.current!
    area.focus()
    area.setSelectionRange(area.value.length, area.value.length)
    // Also when the row goes with its pad: the words then become a new one.
    const finish = () => area.isConnected || endPadWriting(pad, typed.current)
    // A microtask later it is clear whether the field has really left the document. A cleanup that
    // runs while it stays, as in React's repeated effects during development, must not end the
    // writing.
    return () => queueMicrotask(finish)
  }, [pad, typed])
  useEscape(() => onEnd(true))
  return (
    <TextArea
      ref={field}
      className="all-pads-words"
      aria-label={paperPadText('field')}
      value={value}
      data-limit={PAD_LIMITS.textScalars}
      spellCheck={false}
      onChange={({ target: { value: next } }) => {
        // The field keeps the raw text, while the draft gets the trimmed one. Otherwise a space at
        // the end would vanish under the person's hands.
        setValue(next)
        savePadDraft(pad, wordsOf(next))
      }}
      onBlur={() => onEnd(false)}
    />
  )
}
