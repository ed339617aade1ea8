// The panel that arranges the cover as a whole, and the question before it is reset.
import { memo, useState } from 'react'
import { applyCoverEdit } from '../../../../core/cover/edit.ts'
import { type CoverLayoutId, coverLayoutIds } from '../../../../core/cover/tables.ts'
import { coverText } from '../../../../core/cover/texts.ts'
import { chooseCoverItem } from '../../../../store/cover-editor/pending.ts'
import { applyCoverOp } from '../../../../store/cover-editor/steps.ts'
import { KitButton } from '../../../../ui/controls/buttons.tsx'
import { ConfirmDialog } from '../../../../ui/overlays/dialogs.tsx'
import { CoverMiniature } from '../../face/still-cover.tsx'
import type { CoverContext } from '../context.ts'
import { PanelCheck, PanelSection, PanelTiles } from './blocks.tsx'

/**
 * Put in place of the book's own `ext` for the miniature under "inOlderApps", which so draws the
 * book without anything kept there.
 */
const NO_DESIGN = {}
/**
 * Width of a preview in pixels. The grid cells are made 4 wider, 80 in all.
 */
const TILE = 76

export function CoverLayoutTab({ cover, askReset }: { cover: CoverContext; askReset: () => void }) {
  const { book, years, model } = cover
  // Shared by the template tiles and both checks, so their steps all carry the same name.
  const label = coverText('undo.template')
  return (
    <>
      <PanelSection wide label={coverText('templates')} hint={coverText('templateHint')}>
        <PanelTiles
          cell={TILE + 4}
          label={coverText('templates')}
          values={coverLayoutIds}
          value={model.lay.tpl}
          name={(id) => coverText(`tpl.${id}`)}
          picture={(id) => <LayoutPreview cover={cover} template={id} />}
          onPick={(template) => applyCoverOp(label, { template })}
        />
      </PanelSection>
      <PanelSection label={coverText('coverPrint')}>
        <PanelCheck
          label={coverText('headRule')}
          on={model.lay.head}
          onChange={(head) => applyCoverOp(label, { lay: { head } })}
        />
        <PanelCheck
          label={coverText('wordmark')}
          on={model.lay.mark}
          onChange={(mark) => applyCoverOp(label, { lay: { mark } })}
        />
      </PanelSection>
      <PanelSection label={coverText('inOlderApps')}>
        <div className="ce-row ce-older">
          <CoverMiniature book={{ ...book, ext: NO_DESIGN }} years={years} width={54} />
          <p className="ce-hint">{coverText('oldAppNote')}</p>
        </div>
      </PanelSection>
      <PanelSection>
        <KitButton kind="danger" icon="history" onClick={askReset}>
          {coverText('reset')}
        </KitButton>
      </PanelSection>
    </>
  )
}

/**
 * Each preview runs a whole edit on the book, so memo skips it while `cover` and `template` are
 * the same. A new `cover` object makes all the previews run again.
 */
const LayoutPreview = memo(function LayoutPreview({
  cover,
  template,
}: {
  cover: CoverContext
  template: CoverLayoutId
}) {
  // Made afresh for each run because shift() uses the list up. One edit may ask for nine ids at
  // most; a template that needs more has to raise the length.
  const ids = Array.from({ length: 9 }, (_, at) => `PREVIEW-${at}`)
  // Applies the template to get a book for the miniature alone; the store hears of it only through
  // applyCoverOp when a tile is picked. Fixed ids and a fixed time make the result depend on
  // nothing but the cover and the template.
  const { book } = applyCoverEdit(cover.book, { template }, { newId: () => ids.shift()!, now: '2026-01-01T00:00:00Z' })
  return <CoverMiniature book={book} years={cover.years} width={TILE} showEmpty />
})

export function CoverResetDialog({ onClose }: { onClose: () => void }) {
  // Off at first, and kept in the dialog itself, so the choice is gone once the dialog is taken
  // away.
  const [stickers, setStickers] = useState(false)
  return (
    <ConfirmDialog
      title={coverText('reset')}
      message={
        <span className="ce-reset">
          {coverText('resetAsk')}
          <PanelCheck label={coverText('resetStickers')} on={stickers} onChange={setStickers} />
        </span>
      }
      confirmLabel={coverText('resetOK')}
      onCancel={onClose}
      onConfirm={() => {
        // The selection goes first, so that no panel stays open for a layer that the reset may
        // take away.
        chooseCoverItem(null)
        // The answer about the stickers travels with the reset in one operation, so both make a
        // single call.
        applyCoverOp(coverText('undo.reset'), { reset: { stickers } })
        onClose()
      }}
    />
  )
}
