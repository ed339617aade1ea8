// The window in which a planner is made or arranged. It closes with its wizard.
import { useEffect, useState } from 'react'
import { getBridge } from '../../bridge/current.ts'
import { composeEntryText } from '../../core/page-plan/entry-texts.ts'
import { wizardText } from '../../core/page-plan/wizard-texts.ts'
import { subscribeMirror } from '../../store/shared/mirror.ts'
import { useEscape } from '../../ui/overlays/floating.tsx'
import { QuestionDialogHost } from '../../ui/overlays/question.tsx'
import { composerSheetStore, openComposerSheet } from '../../ui/state/composer.ts'
import { HostQuestions, startHostDrawings } from '../shell/host-questions.tsx'
import { Notices } from '../shell/notices.tsx'
import { InComposeWindow, parseComposeQuery, seedComposeStore } from './own-window.ts'
import { CloseButton } from './wizard/frame.tsx'
import { WizardHolder } from './wizard/wizard.tsx'

/**
 * Fills the window's stores by the request in its own query, then shows the wizard, or a waiting
 * screen until that is done and after a fault. The composer sheet store joins the two: a seed
 * without fault opens the sheet, and a change that leaves `open` null closes the window. Where the
 * bridge has no `compose`, closing does nothing.
 */
const closeWindow = () => getBridge().compose?.close()

export function ComposeView() {
  const [seeded, setSeeded] = useState<{ readonly fault: string | null } | null>(null)
  useEffect(subscribeMirror, [])
  useEffect(startHostDrawings, [])
  useEffect(() => {
    document.title = composeEntryText('name')
    const request = parseComposeQuery(location.search)
    // Cleared on unmount, so that a seed which answers later neither opens the sheet nor sets
    // state.
    let current = true
    void seedComposeStore(request).then((fault) => {
      if (!current) return
      // Opened before the state that mounts the holder, so the sheet is there on its first render.
      if (fault === null) openComposerSheet(request)
      setSeeded({ fault })
    })
    const stop = composerSheetStore.subscribe(({ open }) => open === null && closeWindow())
    return () => {
      current = false
      stop()
    }
  }, [])
  return (
    <InComposeWindow value>
      {seeded && seeded.fault === null ? <WizardHolder /> : <Waiting fault={seeded?.fault ?? null} />}
      <Notices />
      <QuestionDialogHost />
      <HostQuestions />
    </InComposeWindow>
  )
}

function Waiting({ fault }: { fault: string | null }) {
  useEscape(closeWindow)
  // What `onCloseRequest` returns becomes the cleanup of the effect; without `compose` there is
  // none.
  useEffect(() => getBridge().compose?.onCloseRequest(closeWindow), [])
  return (
    <div className="wz-root wz-own wz-waiting">
      <header className="wz-top">
        <CloseButton onClick={closeWindow} />
      </header>
      <p role={fault ? 'alert' : 'status'}>{fault ?? wizardText('loading')}</p>
    </div>
  )
}
