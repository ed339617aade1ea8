// The panel of the cover's text boxes, and that of one of them.
import { useStore } from 'zustand'
import { firstLines, type TextLayer, type TextStyle } from '../../../../core/cover/layer-records.ts'
import { coverLimits, textCards } from '../../../../core/cover/tables.ts'
import { coverText } from '../../../../core/cover/texts.ts'
import {
  beginNewCoverText,
  chooseCoverItem,
  coverTextDefaults,
  shapeNewCoverText,
} from '../../../../store/cover-editor/pending.ts'
import { applyCoverOp } from '../../../../store/cover-editor/steps.ts'
import { KitButton } from '../../../../ui/controls/buttons.tsx'
import type { CoverContext } from '../context.ts'
import { PanelSection, PanelSegmented } from './blocks.tsx'
import { AngleSection, CommitSlider, NudgeSection, OrderSection, useCoverPending } from './controls.tsx'
import { FontSection, InkSections } from './lettering.tsx'
import { TextArea } from '../../../../ui/controls/text-area.tsx'

/**
 * Lists the cover's text boxes, starts new ones and edits the wording and style of a chosen one.
 * Two sources feed the same style editor: the tab gives it the defaults for new texts and sends
 * changes to shapeNewCoverText, while the panel gives it an existing layer and sends changes to
 * applyCoverOp as undoable edits. In both cases a change carries just the fields that were
 * touched. The tab stops offering a new text once the limit is reached, but the list and the
 * defaults stay usable.
 */
export function CoverTextTab({ cover: { model } }: { cover: CoverContext }) {
  const { texts } = model
  // Uses >= and not ===, so that a cover holding more texts than the limit also counts as full. It
  // switches both the hint and the button.
  const full = texts.length >= coverLimits.texts
  return (
    <>
      <PanelSection hint={coverText(full ? 'textsFull' : 'addTextHint')}>
        <KitButton kind="primary" icon="textAdd" disabled={full} onClick={() => beginNewCoverText()}>
          {coverText('addText')}
        </KitButton>
      </PanelSection>
      {texts.length > 0 && (
        <PanelSection label={coverText('textCount', { n: texts.length, most: coverLimits.texts })}>
          {texts.map((layer) => (
            <KitButton
              key={layer.id}
              icon="textFormat"
              style={{ justifyContent: 'start' }}
              onClick={() => chooseCoverItem(layer)}
            >
              <span className="ce-cut">{firstLines(layer.text, 1)}</span>
            </KitButton>
          ))}
        </PanelSection>
      )}
      <h3 className="ce-group">{coverText('newTextShape')}</h3>
      <CoverTextStyleEditor value={useStore(coverTextDefaults)} onChange={shapeNewCoverText} />
    </>
  )
}

/**
 * Wording and style take different ways to the store: the text area goes through a pending value,
 * whereas the style controls call edit directly.
 */
export function CoverTextPanel({ layer }: { layer: TextLayer }) {
  // Builds an edit from the layer's id and the changed fields alone, so a new size does not write
  // back an older text. For example, { fs: 40 } becomes { id, fs: 40 }. The result of the
  // operation is dropped on purpose with void.
  const edit = (change: Partial<TextStyle> | { text: string }) =>
    void applyCoverOp(coverText('undo.text'), { editText: { id: layer.id, ...change } })
  // The area shows the pending text and not layer.text, so that typing need not make an undo step
  // for each key. Leaving the field calls commit; the callback here turns what comes out into an
  // edit of the text alone.
  const { shown, change, commit } = useCoverPending(layer.text, (text) => edit({ text }))
  return (
    <>
      <PanelSection wide label={coverText('tabText')} hint={coverText('textHint')}>
        <TextArea
          className="ce-field"
          rows={3}
          aria-label={coverText('textField')}
          data-limit={coverLimits.text}
          data-lines={coverLimits.textLines}
          spellCheck={false}
          value={shown}
          onChange={({ target }) => change(target.value)}
          onBlur={commit}
        />
      </PanelSection>
      <h3 className="ce-group">{coverText('shape')}</h3>
      <CoverTextStyleEditor value={layer} onChange={edit} />
      <AngleSection layer={layer} />
      <NudgeSection layer={layer} />
      <OrderSection layer={layer} />
    </>
  )
}

/**
 * Keeps no state of its own: what it shows comes from value, so a caller that ignores onChange
 * would see its controls fall back.
 */
function CoverTextStyleEditor({
  value,
  onChange,
}: {
  /**
   * A whole TextLayer fits here as well, since it carries the style fields beside its own.
   */
  value: TextStyle
  /**
   * Gets a patch, not a full style; the caller must merge it with what it already has.
   */
  onChange: (change: Partial<TextStyle>) => void
}) {
  return (
    <>
      <FontSection value={value} onChange={onChange} />
      <PanelSection label={coverText('titleSize')}>
        <CommitSlider
          label={coverText('titleSize')}
          value={value.fs}
          range={coverLimits.fs}
          step={2}
          onCommit={(fs) => onChange({ fs })}
        />
      </PanelSection>
      <InkSections value={value} onChange={onChange} />
      <PanelSection label={coverText('textCard')}>
        <PanelSegmented
          label={coverText('textCard')}
          values={textCards}
          value={value.card}
          name={(card) => coverText(`card.${card}`)}
          onPick={(card) => onChange({ card })}
        />
      </PanelSection>
    </>
  )
}
