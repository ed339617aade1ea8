// A pad beside the paper that was asked for in this window is written in this window: the keys would otherwise change windows in the
// middle of a syllable. Nobody sees the field. The column shows its words, with the caret.
import { useCallback, useEffect, useMemo, useRef } from 'react'
import { createStore } from 'zustand/vanilla'
import { getBridge } from '../../../bridge/current.ts'
import type { PlainRecord } from '../../../core/base/json.ts'
import type { WrittenFromPaper } from '../../../core/pads/desk/records.ts'
import { DESK_PAD_SIDE, PAD_SIDE } from '../../../core/pads/geometry.ts'
import { normalizePad } from '../../../core/pads/records.ts'
import { sideText } from '../../../core/pads/side-texts.ts'
import { extRecord } from '../../../core/records/ext-bag.ts'
import { padEditKey, parsePadEditKey } from '../../../store/edit-keys.ts'
import { usePlannerStore } from '../../../store/planner-store.ts'
import { SPILL } from '../../../ui/input/limits.ts'
import { endEditIf, useEditKey } from '../../../ui/state/editing.ts'
import { clearPadSelection, type PaperItemRef, samePad, selectedPad } from '../selection.ts'
import { PadTextEditor } from '../text-editor.tsx'

export const writtenHere = createStore<{ readonly now: WrittenFromPaper | null }>(() => ({ now: null }))

export function DeskPadWriting() {
  const named = parsePadEditKey(useEditKey())
  const bookId = usePlannerStore(({ dataOf }) => dataOf)
  const record = usePlannerStore(({ data }) => named && extRecord(data, named.ns, named.id))
  const isBeside = record && getBridge().deskpads && normalizePad(record).where === 'desk'
  return isBeside && bookId ? <Writing key={named!.id} {...named!} {...{ bookId, record }} /> : null
}

function Writing({ bookId, ns, id, record }: Omit<PaperItemRef, 'kind'> & { record: PlainRecord }) {
  const pad = useMemo((): PaperItemRef => ({ kind: 'pad', bookId, ns, id }), [bookId, ns, id])
  const read = useMemo(() => normalizePad(record), [record])
  const frame = useRef<HTMLDivElement>(null)
  const key = padEditKey(ns, id)
  const refused = useRef(0)
  const tell = useCallback(() => {
    const field = frame.current?.querySelector('textarea')
    // The pad that is written next may have taken it over already.
    if (!field) return
    const { value: text, selectionStart: from, selectionEnd: to } = field
    if (text.length < (writtenHere.getState().now?.text.length ?? 0)) refused.current = 0
    writtenHere.setState({ now: { id, text, from, to, refused: refused.current } })
  }, [id])
  // What is taken back comes without an event of the field.
  useEffect(tell, [tell, read.text])
  useEffect(() => {
    const listening = new AbortController()
    for (const change of ['input', 'selectionchange'])
      document.addEventListener(change, tell, { signal: listening.signal })
    const refuse = (event: Event) => {
      // The column tells it, where the words are.
      event.preventDefault()
      refused.current++
      tell()
    }
    frame.current!.addEventListener(SPILL, refuse, { signal: listening.signal })
    return () => {
      listening.abort()
      writtenHere.setState({ now: null })
      if (samePad(selectedPad(), pad)) clearPadSelection()
    }
  }, [pad, tell])
  return (
    <div
      ref={frame}
      data-unseen=""
      style={{ position: 'fixed', top: 0, left: 0, width: 1, height: 1, clipPath: 'inset(50%)' }}
      onKeyDownCapture={(event) => {
        if (event.key !== 'Tab') return
        event.preventDefault()
        endEditIf(key)
      }}
    >
      <PadTextEditor
        pad={pad}
        read={read}
        k={DESK_PAD_SIDE[read.sz] / PAD_SIDE[read.sz]}
        label={sideText('side.pad')}
      />
    </div>
  )
}
