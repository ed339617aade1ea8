// The panel beside the stage: that of the selected layer, or else that of the tab.
import type { MouseEvent, ReactNode } from 'react'
import type { CoverLayer } from '../../../../core/cover/model.ts'
import { coverText } from '../../../../core/cover/texts.ts'
import { chooseCoverItem } from '../../../../store/cover-editor/pending.ts'
import { coverEditor, useCoverEditor } from '../../../../store/cover-editor/state.ts'
import { Boundary } from '../../../../ui/boundary.tsx'
import { type CoverContext, selectionLabel } from '../context.ts'
import { coverTabs } from '../head.tsx'
import { CoverBackgroundTab } from './background.tsx'
import { IconButton } from './blocks.tsx'
import { CoverLayoutTab } from './layout.tsx'
import { CoverPhotoPanel, CoverPhotoTab } from './photos.tsx'
import { CoverItemPanel, CoverStickerTab } from './stickers.tsx'
import { CoverTextPanel, CoverTextTab } from './texts.tsx'
import { CoverTitlePanel } from './title.tsx'

const tabPanels = {
  photo: CoverPhotoTab,
  bg: CoverBackgroundTab,
  title: CoverTitlePanel,
  text: CoverTextTab,
  sticker: CoverStickerTab,
  layout: CoverLayoutTab,
}

export interface PanelProps {
  readonly cover: CoverContext
  readonly selected: CoverLayer | null
  readonly askReset: () => void
}

/**
 * A new text that loses the keys is selected, and its own panel would come in place of the button that is being pressed. What that does ends
 * the writing, or belongs to it.
 */
function keepNewText(press: MouseEvent): void {
  const { writing, sel } = coverEditor()
  if (writing && !sel && (press.target as Element).closest('button')) press.preventDefault()
}

/** With `onClose` it is a phone's sheet, and `children` is its grip. */
export function CoverPanel({
  cover,
  selected,
  askReset,
  onClose,
  children,
}: PanelProps & { onClose?: () => void; children?: ReactNode }) {
  const tab = useCoverEditor((editor) => editor.tab)
  const heading = selected ? selectionLabel(selected, cover.model) : coverText(coverTabs[tab].text)
  const Tab = tabPanels[tab]
  return (
    <div
      className={selected || onClose ? 'ce-panel' : 'ce-panel of-tab'}
      role={onClose ? 'dialog' : 'region'}
      aria-label={heading}
    >
      {children}
      <header>
        <h2>{heading}</h2>
        {onClose ? (
          <IconButton icon="xmark" label={coverText('sheetClose')} onClick={onClose} />
        ) : (
          selected && (
            <IconButton
              icon="xmark"
              label={coverText('deselect')}
              title={`${coverText('deselect')} (Esc)`}
              onClick={() => chooseCoverItem(null)}
            />
          )
        )}
      </header>
      {/* A field of one layer never becomes that of the next. */}
      <div key={selected?.id ?? tab} className="ce-panel-body" onMouseDown={keepNewText}>
        <Boundary name="panel of the cover editor">
          {selected ? (
            <CoverSelectionPanel cover={cover} layer={selected} />
          ) : (
            <Tab cover={cover} askReset={askReset} />
          )}
        </Boundary>
      </div>
    </div>
  )
}

function CoverSelectionPanel({ cover, layer }: { cover: CoverContext; layer: CoverLayer }) {
  if (layer.kind === 'photo') return <CoverPhotoPanel cover={cover} layer={layer} />
  if (layer.kind === 'title') return <CoverTitlePanel cover={cover} />
  return layer.kind === 'text' ? <CoverTextPanel layer={layer} /> : <CoverItemPanel layer={layer} />
}
