// The print form wherever it is shown: in its own window, and as a pane of the settings.
import { printText } from '../../core/print/texts.ts'
import { settingsText } from '../../core/settings/texts.ts'
import { useMirror } from '../../store/shared/mirror.ts'
import { isTouchForm } from '../../ui/state/device.ts'
import { PdfExportPane } from './desktop-form.tsx'
import { TouchPdfExportPane } from './touch-form.tsx'
import './form.css'

export function PdfPane() {
  const ready = useMirror((mirror) => mirror.ready)
  const blocked = useMirror((mirror) => mirror.blocked)
  if (!ready) return <p className="pf-about">{settingsText('connecting')}</p>
  if (blocked)
    return (
      <p className="pf-error" role="alert">
        {printText(isTouchForm() ? 'touch.blocked' : 'blocked')}
      </p>
    )
  return isTouchForm() ? <TouchPdfExportPane /> : <PdfExportPane />
}
