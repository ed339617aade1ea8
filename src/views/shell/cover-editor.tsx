// The cover editor in the planner window, with the window's buttons where it hides the page's.
import { coverText } from '../../core/cover/texts.ts'
import { translate } from '../../core/texts/translate.ts'
import { CoverEditorHost } from '../../paper/cover/editor/host.tsx'
import { closeCoverEditor } from '../../store/cover-editor/run.ts'
import { isTouchForm } from '../../ui/state/device.ts'
import { CaptionButton } from '../main/chrome/caption.tsx'
import { windowActions, windowIsPaper } from '../main/chrome/window-chrome.tsx'

/**
 * One size for all three buttons, in pixels, with a smaller glyph inside.
 */
const layout = { button: 28, height: 28, glyph: 10 }

/**
 * Only a window that draws its own frame as paper needs these buttons, and a touch form gets none.
 * Otherwise the caption is false and the editor draws nothing there.
 */
export const WindowCoverEditor = () => (
  <CoverEditorHost caption={windowIsPaper() && !isTouchForm() && <CoverWindowCaption />} />
)

function CoverWindowCaption() {
  const actions = windowActions()
  function close() {
    // The editor is closed before the window is asked to close, so that it is not still open when
    // the window goes.
    closeCoverEditor({ quiet: true })
    actions.close()
  }
  return (
    <div className="ce-caption" role="group" aria-label={translate('창')}>
      <CaptionButton label={translate('최소화')} icon="minimise" layout={layout} onPress={() => actions.minimise()} />
      <CaptionButton
        label={coverText('fitWindow')}
        icon="maximise"
        layout={layout}
        onPress={() => actions.maximise()}
      />
      <CaptionButton label={coverText('closeWindow')} icon="close" layout={layout} onPress={close} />
    </div>
  )
}
