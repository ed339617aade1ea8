// The stickers and pads that can go on the cover, and the panel of one that lies there.
import { useState } from 'react'
import { basePadList, baseStickerList } from '../../../../core/art/base-pack.ts'
import { packItemName, packRefOf } from '../../../../core/art/lookup.ts'
import type { CoverDecoration } from '../../../../core/cover/design.ts'
import { coverColours, coverLimits } from '../../../../core/cover/tables.ts'
import { coverText } from '../../../../core/cover/texts.ts'
import { PAD_SIZES, type PadSize } from '../../../../core/pads/geometry.ts'
import { addCoverPad, addCoverSticker, placeCoverLayer } from '../../../../store/cover-editor/items.ts'
import { beginCoverWriting } from '../../../../store/cover-editor/pending.ts'
import { KitButton } from '../../../../ui/controls/buttons.tsx'
import { PadArt } from '../../../pads/art/pad-art.tsx'
import { StickerArt } from '../../../pads/art/sticker-art.tsx'
import type { CoverContext } from '../context.ts'
import { PanelCheck, PanelGrid, PanelSection, PanelSegmented, PictureButton } from './blocks.tsx'
import { AngleSection, CommitSlider, NudgeSection, OrderSection } from './controls.tsx'

/**
 * Lets the user put stickers and pads on the cover, and edits one of them once it lies there. The
 * tab hands a pack reference to the store, by a click or, for stickers, also as drag data under
 * this type. The item panel holds no copy of the layer: a control builds a changed layer from the
 * one in its props and stores it through placeCoverLayer under an undo label. Whatever takes a
 * dropped sticker must read the same type string as the drag writes.
 */
export const STICKER_DRAG = 'application/x-quillmoor-sticker'

/**
 * Spread into both size pickers, so that the tab and the item panel name the sizes alike.
 */
const padSizes = { name: (size: PadSize) => coverText(`size.${size}`) }

/**
 * The tab offers the first three pad sizes, whereas the panel of a pad that already lies on the
 * cover offers the whole list.
 */
export function CoverStickerTab({ cover: { items, book } }: { cover: CoverContext }) {
  // Applies to pads added from now on; changing it leaves those on the cover as they are.
  const [size, setSize] = useState<PadSize>('s')
  // Pads are items too, so they are filtered out before the count is set against the sticker
  // limit.
  const count = items.filter(({ kind }) => kind === 'deco').length
  return (
    <>
      <PanelSection
        wide
        label={coverText('undo.sticker')}
        aside={<b>{`${count} / ${coverLimits.stickers}`}</b>}
        hint={coverText('stickerHint')}
      >
        <PanelGrid cell={52}>
          {baseStickerList.map((item) => {
            // The reference serves as React key, drag data and argument of the click. The
            // preview's scale is 48 divided by the art's width, capped at 0.24: a width of 400
            // gives 0.12, while a width of 100 would give 0.48 and is held at 0.24. Art without a
            // size counts as 1 wide and so gets the cap.
            const [k, name] = [packRefOf(item), packItemName(item)]
            return (
              <PictureButton
                key={k}
                aria-label={coverText('stickSticker', { name })}
                title={name}
                draggable
                onDragStart={({ dataTransfer }) => {
                  // The private type keeps a sticker apart from dragged text or files; the data is
                  // the bare pack reference.
                  dataTransfer.setData(STICKER_DRAG, k)
                  dataTransfer.effectAllowed = 'copy'
                }}
                onClick={() => addCoverSticker(k)}
              >
                <StickerArt
                  k={k}
                  scale={Math.min(0.24, 48 / (item.size?.[0] ?? 1))}
                  accent={coverColours(book.cover).accent}
                />
              </PictureButton>
            )
          })}
        </PanelGrid>
      </PanelSection>
      <PanelSection
        wide
        label={coverText('pad')}
        aside={
          <PanelSegmented
            {...padSizes}
            label={coverText('padSize')}
            values={PAD_SIZES.slice(0, 3)}
            value={size}
            onPick={setSize}
          />
        }
      >
        <PanelGrid cell={56}>
          {basePadList.map((item) => {
            // The preview is drawn at size "s" whatever size is picked above; the picked size
            // matters in the click, which passes it on with the look.
            const [look, name] = [packRefOf(item), packItemName(item)]
            return (
              <PictureButton
                key={look}
                aria-label={coverText('stickPad', { name })}
                title={name}
                onClick={() => addCoverPad(look, size)}
              >
                <span style={{ position: 'relative', width: 36, height: 36 }}>
                  <PadArt look={look} sz="s" k={0.09} />
                </span>
              </PictureButton>
            )
          })}
        </PanelGrid>
      </PanelSection>
    </>
  )
}

/**
 * A sticker ("deco") has a free scale and an angle, whereas a pad has fixed sizes, a fold and
 * writing. The kind check also narrows the type, so fields such as s and sz may be read only
 * inside their own branch.
 */
export function CoverItemPanel({ layer }: { layer: CoverDecoration }) {
  // The change is laid over the whole layer, because the store is given a complete layer and not a
  // patch. The fold goes the same way but under another undo label.
  const resize = (change: Partial<CoverDecoration>) =>
    placeCoverLayer(coverText('undo.resize'), { ...layer, ...change })
  return (
    <>
      {layer.kind === 'deco' ? (
        <>
          <PanelSection label={coverText('titleSize')}>
            <CommitSlider
              label={coverText('titleSize')}
              value={layer.s}
              range={coverLimits.stickerScale}
              step={5}
              unit=" %"
              onCommit={(s) => resize({ s })}
            />
          </PanelSection>
          <AngleSection layer={layer} />
        </>
      ) : (
        <>
          <PanelSection>
            <KitButton icon="pencil" onClick={() => beginCoverWriting(layer)}>
              {coverText('writePad')}
            </KitButton>
          </PanelSection>
          <PanelSection label={coverText('titleSize')}>
            <PanelSegmented
              {...padSizes}
              label={coverText('padSize')}
              values={PAD_SIZES}
              value={layer.sz}
              onPick={(sz) => resize({ sz })}
            />
            <PanelCheck
              label={coverText('fold')}
              on={layer.fold}
              onChange={(fold) => placeCoverLayer(coverText('undo.sticker'), { ...layer, fold })}
            />
          </PanelSection>
        </>
      )}
      <NudgeSection layer={layer} />
      <OrderSection layer={layer} />
    </>
  )
}
