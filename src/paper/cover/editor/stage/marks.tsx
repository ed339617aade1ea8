// What the stage draws over the cover: outlines, handles and guides, and for screen readers a button for each layer.
import { useStore } from 'zustand'
import type { Point } from '../../../../core/base/rect.ts'
import {
  boxBounds,
  type Corner,
  type Edge,
  handlePoint,
  type LayerBox,
  resizeCursor,
} from '../../../../core/cover/boxes.ts'
import { firstLines } from '../../../../core/cover/layer-records.ts'
import type { CoverLayer } from '../../../../core/cover/model.ts'
import { coverPadText } from '../../../../core/cover/pad-texts.ts'
import { COVER_SIZE } from '../../../../core/cover/tables.ts'
import { coverText } from '../../../../core/cover/texts.ts'
import { chooseCoverItem } from '../../../../store/cover-editor/pending.ts'
import { useCoverEditor } from '../../../../store/cover-editor/state.ts'
import { isTouchForm } from '../../../../ui/state/device.ts'
import { useFontsVersion } from '../../../text/canvas-measurers.ts'
import { useHandFontId } from '../../../text/use-hand-font.ts'
import { boxPlacement } from '../../face/layer-parts.tsx'
import { type CoverContext, selectionLabel } from '../context.ts'
import type { StageGestures } from './gestures.ts'
import { itemBox } from './layer-boxes.ts'

/**
 * Shared by the marks and the proxies, so that an outline and the button for the same layer are
 * placed from the same two values.
 */
interface Mapping {
  /** The cover's top left corner on the stage. */
  readonly origin: Point
  /**
   * Stage pixels for each unit of the cover.
   */
  readonly scale: number
}

/**
 * Brings a box from cover units to stage pixels. Its x and y are the centre, and its angle stays
 * as it is because both axes have one scale. With the origin at (100, 50) and a scale of 0.5, a
 * box at (200, 300) of 80 by 40 comes to (200, 200) and 40 by 20.
 */
const onStage = ({ x, y, w, h, r }: LayerBox, { origin, scale }: Mapping): LayerBox => ({
  x: origin.x + x * scale,
  y: origin.y + y * scale,
  w: w * scale,
  h: h * scale,
  r,
})

/**
 * Expects layers in cover units and draws in stage pixels, so lines and handles keep their
 * thickness at any zoom. What is hovered, snapped to or turning comes from the gestures' own
 * store, the selection from the editor's.
 */
export function StageMarks({
  layers,
  gestures,
  ...mapping
}: Mapping & { layers: readonly CoverLayer[]; gestures: StageGestures }) {
  // Called only for the new render it causes: a text's box is measured from its letters, so its
  // outline has to be worked out again when a font has come.
  useFontsVersion()
  const hand = useHandFontId()
  const { hover, gx, gy, turning } = useStore(gestures.marks)
  const { sel, view, mode, writing } = useCoverEditor((editor) => editor)
  // The layer in hand goes before the stored one with the selected id, so that the outline follows
  // a drag before it is stored. While something is being written there is no selection outline.
  const selected = writing ? undefined : (view.layer ?? layers.find(({ id }) => id === sel?.id))
  // The selected layer is left out, or it would get two outlines.
  const hovered = layers.find(({ id }) => id === hover && id !== sel?.id)
  const box = selected && onStage(itemBox(selected, hand), mapping)
  const { origin, scale } = mapping
  return (
    <>
      {hovered && !writing && (
        <div className="ce-outline hover" style={boxPlacement(onStage(itemBox(hovered, hand), mapping))} />
      )}
      {box && (
        <div className="ce-outline" style={boxPlacement(box)}>
          {mode === 'select' && selected.kind !== 'pad' && <Handles layer={selected} box={box} />}
        </div>
      )}
      {box && turning && (
        <div className="ce-angle" style={{ left: box.x, top: boxBounds(box).y0 - 34 }}>
          {box.r}°
        </div>
      )}
      {gx !== null && <div className="ce-guide" style={{ left: origin.x + gx * scale, height: '100%' }} />}
      {gy !== null && <div className="ce-guide" style={{ top: origin.y + gy * scale, width: '100%' }} />}
    </>
  )
}

const corners: readonly Corner[] = ['tl', 'tr', 'br', 'bl']

/** Inside the outline, which is turned already. */
function Handles({ layer, box }: { layer: CoverLayer; box: LayerBox }) {
  // In pixels. The box given here is already scaled to the stage, so handles stay the same size to
  // the hand however far the cover is zoomed.
  const [size, stem] = isTouchForm() ? [48, 40] : [26, 30]
  // On a small box the handles would leave nothing to take it by.
  const small = Math.min(box.w, box.h) < 2.6 * size
  // Pushes the corner handles outward on a small box. At a size of 26 each side moves by 13 /
  // 1.414 + 2, about 11.2 pixels, so a handle's centre lies about 15.8 from the corner and a
  // circle of radius 13 just clears it. The box counts as small below 67.6 pixels.
  const out = small ? 2 * (size / 2 / Math.SQRT2 + 2) : 0
  // Measured from the outline's top left corner. The angle is 0 because the outline around it is
  // turned; the real angle is needed only for the cursor.
  const around = { x: box.w / 2, y: box.h / 2, w: box.w + out, h: box.h + out, r: 0 }
  // A photo can be pulled at all four sides. A text that runs in lines has only its left and
  // right, since its height follows from its words. The other kinds, and texts in columns, have
  // corners only.
  const edges: readonly Edge[] = small
    ? []
    : layer.kind === 'photo'
      ? ['t', 'r', 'b', 'l']
      : layer.kind === 'text' && !layer.vt
        ? ['r', 'l']
        : []
  const place = ({ x, y }: Point) => ({ left: x - size / 2, top: y - size / 2, width: size, height: size })
  return (
    <>
      <i className="ce-stem" style={{ top: -stem, height: stem }} />
      {[...edges, ...corners].map((handle) => (
        <div
          key={handle}
          className="ce-handle"
          role="img"
          aria-label={coverText('a11y.handleScale')}
          data-handle={handle}
          style={{ ...place(handlePoint(around, handle)), cursor: resizeCursor(handle, box.r) }}
        />
      ))}
      <div
        className="ce-handle"
        role="img"
        aria-label={coverText('a11y.handleRotate')}
        data-handle="rotate"
        style={place({ x: box.w / 2, y: -stem })}
      />
    </>
  )
}

/**
 * Buttons that carry a name and a rough place for each layer, listed from the last layer to the
 * first. The list is turned round in a copy, so the shared array keeps its order.
 */
export function CoverLayerProxies({ cover: { layers, model }, ...mapping }: Mapping & { cover: CoverContext }) {
  const hand = useHandFontId()
  const selectedId = useCoverEditor(({ sel }) => sel?.id)
  function nameOf(layer: CoverLayer): string {
    if (layer.kind === 'photo') return selectionLabel(layer, model)
    if (layer.kind === 'title') return coverText('a11y.title', { name: model.name })
    return layer.kind === 'text'
      ? coverText('a11y.text', { text: firstLines(layer.text, 1) })
      : coverPadText(layer.kind)
  }
  return (
    <div className="ce-proxies" role="group" aria-label={coverText('onCover')}>
      {layers.toReversed().map((layer) => {
        // Kept in cover units for the words about its place, which must not change with zoom or
        // pan; only the button's position is brought to the stage.
        const box = itemBox(layer, hand)
        const { left, top } = boxPlacement(onStage(box, mapping))
        // Runs on focus and again on click, so a layer that is already selected is not chosen
        // twice. The click is still needed when a button has kept the focus while the selection
        // went elsewhere.
        const select = () => layer.id === selectedId || chooseCoverItem(layer)
        return (
          <button
            key={layer.id}
            type="button"
            className="qm-ui qm-hidden-text"
            data-layer-proxy={layer.id}
            aria-label={`${nameOf(layer)}, ${positionWords(box)}`}
            aria-pressed={layer.id === selectedId}
            style={{ left, top }}
            onFocus={select}
            onClick={select}
          />
        )
      })}
    </div>
  )
}

/**
 * Names the place by thirds of the cover, across first and then down. On a side of 900, 299 gives
 * the first word, 300 to 600 gives none and 601 the last. Points beyond the edge count to the
 * nearer outer third, and a centre with no word either way is called the middle.
 */
function positionWords({ x, y }: Point): string {
  const third = (at: number, side: number, first: string, last: string) =>
    at < side / 3 ? [first] : at > (2 * side) / 3 ? [last] : []
  const across = third(x, COVER_SIZE.width, coverText('align.l'), coverText('align.r'))
  return (
    [...across, ...third(y, COVER_SIZE.height, coverText('pos.top'), coverText('pos.bottom'))].join(' ') ||
    coverText('align.c')
  )
}
