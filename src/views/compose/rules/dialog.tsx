// Every rule of the open planner, also those that no card of the wizard can show.
import { useEffect, useState } from 'react'
import { useStore } from 'zustand'
import { compositionText } from '../../../core/page-plan/rule-texts.ts'
import { wizardText } from '../../../core/page-plan/wizard-texts.ts'
import { useMirror } from '../../../store/shared/mirror.ts'
import { SmallButton } from '../../../ui/controls/small-button.tsx'
import { isEditableTarget } from '../../../ui/input/focus.ts'
import { DeskModal } from '../../../ui/overlays/dialogs.tsx'
import { isTouchForm } from '../../../ui/state/device.ts'
import { undoWayOf } from '../../keys/key-rules.ts'
import { CloseButton } from '../wizard/frame.tsx'
import { CompositionEditor } from './editor.ts'
import { RulesList } from './list.tsx'
import './rules.css'

/**
 * Shows the rules of one planner in a modal and lets each edit be taken back by key or by button.
 * The rules are read live from the mirror, while a single editor carries the steps and messages:
 * the list writes to it and the status line reads from it. The steps last as long as the dialog
 * stays mounted.
 */
const MESSAGE_MS = 4000

interface RulesDialogProps {
  readonly bookId: string
  readonly phone: boolean
  readonly onClose: () => void
}

export function AdvancedRulesDialog({ bookId, phone, onClose }: RulesDialogProps) {
  // Null while another planner is active, so its rules cannot appear here; a note stands in for
  // the list.
  const view = useMirror(({ composition, activeId }) => (activeId === bookId ? composition : null))
  // Made on the first render only, so that later ones keep the steps already taken.
  const [editor] = useState(() => new CompositionEditor(bookId))
  useUndoKey(editor)
  const title = wizardText('advanced')
  return (
    <DeskModal label={title} width={760} style={phone ? FILLING : FLOATING} onClose={onClose}>
      <div className={`wz-rules ${isTouchForm() ? 'wz-touch' : ''} ${phone ? 'phone' : ''}`}>
        <header>
          <h2>{title}</h2>
          <CloseButton onClick={onClose} />
        </header>
        <div className="wz-rules-body">
          {view ? <RulesList view={view} editor={editor} /> : <p className="wz-note">{compositionText('noPlanner')}</p>}
        </div>
        <StatusLine editor={editor} />
      </div>
    </DeskModal>
  )
}

/**
 * The smaller of the two heights wins: a window 600px high gives 552px, one of 900px gives 720px.
 */
const FLOATING = { height: 'min(720px, 100vh - 48px)', overflow: 'hidden' } as const
const FILLING = {
  position: 'fixed',
  inset: 0,
  width: 'auto',
  maxWidth: 'none',
  maxHeight: 'none',
  borderRadius: 0,
} as const

/** Heard before anything else: the planner behind must not take a step of its own back. */
function useUndoKey(editor: CompositionEditor): void {
  useEffect(() => {
    const onKey = (event: KeyboardEvent) => {
      // In a field the key stays with the field, which has an undo of its own.
      if (undoWayOf(event) !== 'undo' || isEditableTarget(event.target)) return
      event.preventDefault()
      // Stopped before the check below: with a question or menu open the key is still swallowed,
      // and nothing is undone.
      event.stopImmediatePropagation()
      if (!document.querySelector('[role="alertdialog"], [role="menu"]')) void editor.undo()
    }
    addEventListener('keydown', onKey, true)
    // Must name the capture phase again, or the listener would not be removed.
    return () => removeEventListener('keydown', onKey, true)
  }, [editor])
}

function StatusLine({ editor }: { editor: CompositionEditor }) {
  const { steps, message } = useStore(editor.state)
  useEffect(() => {
    if (!message) return
    // The same words said again are a new record, so the four seconds start over. The cleanup
    // drops the old timer, which would cut the newer message short.
    const timer = setTimeout(() => editor.say(null), MESSAGE_MS)
    return () => clearTimeout(timer)
  }, [editor, message])
  // A message covers the label of the last step, and the undo button with it, until it is gone.
  const text = message?.text ?? steps.at(-1)?.label
  return (
    <footer role="status" className={message ? 'warning' : ''}>
      {text}
      {text && !message && (
        <SmallButton data-twice="" onClick={() => void editor.undo()}>
          {compositionText('undo')}
        </SmallButton>
      )}
    </footer>
  )
}
