// The window that Ctrl+P opens: the print form alone.
import { useEffect } from 'react'
import { getBridge } from '../../bridge/current.ts'
import { printText } from '../../core/print/texts.ts'
import { PdfPane } from '../../print/form/pdf-pane.tsx'
import { usePrintProgress } from '../../print/form/use-print-form.ts'
import { subscribeMirror } from '../../store/shared/mirror.ts'
import { Boundary } from '../../ui/boundary.tsx'
import { isOverlayOpen } from '../../ui/input/focus.ts'
import { combinationOf } from '../keys/key-rules.ts'
import { settingsPaneOf } from '../settings/pane-choice.ts'
import { PaneHeader } from '../settings/settings-window.tsx'
import { HostQuestions, startHostDrawings } from '../shell/host-questions.tsx'

export function PdfWindowFrame() {
  const running = usePrintProgress() !== null
  // The void keeps the effect from returning the title, since React takes a returned value for a
  // cleanup function.
  useEffect(() => void (document.title = printText('window')), [])
  useEffect(subscribeMirror, [])
  useEffect(startHostDrawings, [])
  useEffect(() => {
    const onKey = (event: KeyboardEvent) => {
      // Leaves the key alone if something else has handled it or an overlay is open, so Escape
      // does not close the window along with the overlay.
      if (event.defaultPrevented || isOverlayOpen() || !['Escape', 'Ctrl+KeyW'].includes(combinationOf(event))) return
      // The key is taken even while a print runs; only the closing is held back until the progress
      // is null again.
      event.preventDefault()
      if (!running) getBridge().window.close?.()
    }
    addEventListener('keydown', onKey)
    // The listener is replaced whenever running changes, because the old one would go on seeing
    // the old value.
    return () => removeEventListener('keydown', onKey)
  }, [running])
  return (
    <div className="st-window">
      <main className="st-area alone">
        <PaneHeader entry={settingsPaneOf('pdf')!} />
        <Boundary name="print form">
          <PdfPane />
        </Boundary>
      </main>
      <HostQuestions />
    </div>
  )
}
