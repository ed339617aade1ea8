// The panel of the cover's background. Choosing a kind shows its controls and changes nothing yet.
import { memo, useMemo, useState } from 'react'
import { gradientCss } from '../../../../core/cover/backgrounds.ts'
import { ANGLE_STEP, angleFromPointer } from '../../../../core/cover/boxes.ts'
import type { Gradient, PaintedBackground } from '../../../../core/cover/layer-records.ts'
import { type CoverTextureId, coverTextures } from '../../../../core/cover/materials.ts'
import { backgroundImageId, type CoverModel } from '../../../../core/cover/model.ts'
import { BACKGROUND_KINDS, coverColours, coverGradients, coverPatterns } from '../../../../core/cover/tables.ts'
import { coverText } from '../../../../core/cover/texts.ts'
import { CATEGORY_PALETTE } from '../../../../core/page/colours.ts'
import { endCoverEditing, startBackgroundPlacing } from '../../../../store/cover-editor/pending.ts'
import { applyCoverOp } from '../../../../store/cover-editor/steps.ts'
import { KitButton } from '../../../../ui/controls/buttons.tsx'
import { ARROW_DELTAS } from '../../../../ui/input/key-code.ts'
import { PaintedPlane } from '../../face/background.tsx'
import { pickCoverFiles } from '../add-files.ts'
import type { CoverContext } from '../context.ts'
import { PanelCheck, PanelSection, PanelSegmented, PanelTiles, PanelRadios } from './blocks.tsx'
import { dragging } from './colour-picker.tsx'
import { useCoverPending } from './controls.tsx'
import { Chip, ColourPair, CoverColourSwatches } from './swatches.tsx'

/**
 * Offers the kinds of background and the controls for each. Every choice of a colour, gradient,
 * texture or pattern ends up in this function, which closes any open editing before it applies the
 * operation under one shared undo label. The result comes back through the model in the props. The
 * tab remembers only which kind is being looked at, so a panel may show while the cover has
 * another kind; it then narrows the background to null and marks nothing as chosen. Pictures take
 * another way, through the file picker and the placing mode.
 */
function change(operation: { setBg: PaintedBackground } | { classic: number }): void {
  endCoverEditing()
  applyCoverOp(coverText('undo.background'), operation)
}

const setBg = (bg: PaintedBackground) => change({ setBg: bg })

/**
 * Keys are the values of the kind switch. Each panel receives the whole model as props and takes
 * from it what it needs.
 */
const kindPanels = { classic: Classic, solid: Solid, grad: Gradients, tex: Textures, pattern: Patterns, image: Picture }

export function CoverBackgroundTab({ cover: { model } }: { cover: CoverContext }) {
  // Read once, when the tab mounts; afterwards only the switch changes it. The image id is asked
  // first, so a background that has one opens on the picture panel whatever its own kind says.
  const [kind, setKind] = useState(backgroundImageId(model.background) === null ? model.background.kind : 'image')
  const Controls = kindPanels[kind]
  return (
    <>
      <PanelSection wide hint={model.fallback && coverText(`fallback.${model.fallback}`)}>
        <div className="ce-kinds">
          <PanelSegmented
            label={coverText('bgKind')}
            values={BACKGROUND_KINDS}
            value={kind}
            name={(one) => coverText(`bg.${one}`)}
            onPick={setKind}
          />
        </div>
      </PanelSection>
      <Controls {...model} />
    </>
  )
}

function Classic({ background, concept }: CoverModel) {
  // Null for any other kind, which also keeps the concept from being marked below: the model has a
  // concept even when the background does not come from it. The ids start at 0, hence the `n: id +
  // 1` in the names.
  const look = background.kind === 'classic' ? background.look.kind : null
  return (
    <PanelSection
      wide
      label={coverText('bg.classic')}
      hint={coverText('classicHint') + (look === 'pattern' ? coverText('classicPatternHint') : '')}
    >
      <PanelRadios
        className="ce-swatches"
        label={coverText('classicColor')}
        values={CATEGORY_PALETTE.map(({ id }) => id)}
        value={look && concept}
        name={(id) => coverText('concept', { n: id + 1 })}
        draw={(id) => <Chip colour={coverColours(id).accent} />}
        onPick={(classic) => change({ classic })}
      />
    </PanelSection>
  )
}

function Solid({ background }: CoverModel) {
  return (
    <PanelSection wide label={coverText('bg.solid')}>
      <CoverColourSwatches
        label={coverText('bg.solid')}
        value={background.kind === 'solid' ? background.c : null}
        onPick={(c) => setBg({ kind: 'solid', c })}
      />
    </PanelSection>
  )
}

function Gradients({ background }: CoverModel) {
  const now = background.kind === 'grad' ? background : null
  // The id is taken off so that the rest can be spread into a background without carrying a
  // foreign field along.
  const presets = new Map(coverGradients.map(({ id, ...colours }) => [id, colours]))
  // A preset counts as chosen when both of its colours match. Turning the gradient therefore keeps
  // the mark, and changing one colour drops it. Picking a preset keeps the present shape, so a
  // radial gradient stays radial, although the tiles are always drawn linear.
  return (
    <>
      <PanelSection wide label={coverText('bg.grad')}>
        <PanelTiles
          cell={52}
          label={coverText('bg.grad')}
          values={[...presets.keys()]}
          value={coverGradients.find(({ a, b }) => a === now?.a && b === now.b)?.id}
          name={(id) => coverText(`grad.${id}`)}
          picture={(id) => (
            <span className="ce-swatch" style={{ background: gradientCss({ ...presets.get(id)!, sh: 'lin' }) }} />
          )}
          onPick={(id) => setBg({ kind: 'grad', ...presets.get(id)!, sh: now?.sh ?? 'lin' })}
        />
      </PanelSection>
      {now && <GradientControls now={now} />}
    </>
  )
}

function GradientControls({ now }: { now: Gradient }) {
  // Each control copies the present gradient and replaces only its own part. The angle thus
  // survives a switch to radial, where the dial is disabled, and is back in force once the
  // gradient is linear again. Swapping exchanges the colours and leaves the angle as it is.
  return (
    <>
      <ColourPair
        label={coverText('twoColors')}
        colours={[
          { label: coverText('startColor'), value: now.a, onPick: (a) => setBg({ ...now, a }) },
          { label: coverText('endColor'), value: now.b, onPick: (b) => setBg({ ...now, b }) },
        ]}
        onSwap={() => setBg({ ...now, a: now.b, b: now.a })}
      />
      <PanelSection label={coverText('gradAngle')}>
        <GradientAngleDial value={now.ang} disabled={now.sh === 'rad'} onCommit={(ang) => setBg({ ...now, ang })} />
        <PanelCheck
          label={coverText('gradRadial')}
          on={now.sh === 'rad'}
          onChange={(on) => setBg({ ...now, sh: on ? 'rad' : 'lin' })}
        />
      </PanelSection>
    </>
  )
}

function GradientAngleDial({
  value,
  disabled,
  onCommit,
}: {
  value: number
  disabled: boolean
  onCommit: (angle: number) => void
}) {
  // During a drag only the pending value turns. It is committed when the pointer capture is lost,
  // which covers a cancelled pointer as well as a normal release.
  const { shown, change: turn, commit } = useCoverPending(value, onCommit)
  // `inert` keeps both pointer and focus away from the dial; the opacity merely shows it. The
  // pointer's angle is measured around the middle of the dial, 0.5 by 0.5, and brought into the
  // range from 0 to below 360: -90 becomes 270, and 360 becomes 0.
  return (
    <div className="ce-row" inert={disabled} style={{ opacity: disabled ? 0.45 : 1 }}>
      <div
        className="qm-ui ce-dial"
        role="slider"
        tabIndex={0}
        aria-label={coverText('gradAngle')}
        aria-valuemin={0}
        aria-valuemax={360 - ANGLE_STEP}
        aria-valuenow={shown}
        {...dragging((x, y) => turn((angleFromPointer({ x: 0.5, y: 0.5 }, { x, y }, true) + 360) % 360))}
        onLostPointerCapture={commit}
        onKeyDown={(event) => {
          const way = ARROW_DELTAS[event.key]
          // Other keys keep their usual effect, so Tab can still leave the dial.
          if (!way) return
          event.preventDefault()
          // Subtracting the vertical part makes a delta of [0, -1] count like [1, 0], so both
          // raise the angle. Adding 360 first avoids a negative remainder: one step down from 0
          // gives 360 - ANGLE_STEP. Each press commits at once, starting from the stored value and
          // not from the one being dragged.
          onCommit((value + 360 + (way[0] - way[1]) * ANGLE_STEP) % 360)
        }}
      >
        <i style={{ transform: `rotate(${shown}deg) translateY(-26px)` }} />
      </div>
      <output>{shown}°</output>
    </div>
  )
}

/** A corner of the background, near enough to tell its marks. */
const CoverBackgroundPreview = memo(function CoverBackgroundPreview({
  bg,
  side,
}: {
  /**
   * Compared by identity in memo, so callers should pass the same object again for as long as
   * nothing about it has changed.
   */
  bg: PaintedBackground
  side: number
}) {
  return (
    <span className="ce-swatch">
      <PaintedPlane bg={bg} size={{ width: side, height: side }} grain={false} />
    </span>
  )
})

/**
 * Made once for the module, which gives the memoised previews the same objects at each render. A
 * `c` of null stands for the texture's own colour.
 */
const papers = new Map(
  (Object.keys(coverTextures) as CoverTextureId[]).map((tx) => [tx, { kind: 'tex', tx, c: null } as const]),
)

function Textures({ background }: CoverModel) {
  const now = background.kind === 'tex' ? background : null
  // The colour that a texture has by default. Where it has none, the colour section is left out.
  // As long as `c` is null this default shows as the chosen swatch, but it is not stored until
  // somebody picks it. A picked dye is carried along when another texture is chosen.
  const dye = now && coverTextures[now.tx].def
  return (
    <>
      <PanelSection wide label={coverText('bg.tex')}>
        <PanelTiles
          cell={62}
          label={coverText('bg.tex')}
          values={[...papers.keys()]}
          value={now?.tx}
          name={(tx) => coverText(`tex.${tx}`)}
          picture={(tx) => <CoverBackgroundPreview bg={papers.get(tx)!} side={tx === 'watercolor' ? 512 : 130} />}
          onPick={(tx) => setBg({ kind: 'tex', tx, c: now?.c ?? null })}
        />
      </PanelSection>
      {now && dye && (
        <PanelSection wide label={coverText(now.tx === 'felt' ? 'feltColor' : 'dyeColor')}>
          <CoverColourSwatches
            compact
            label={coverText('textureColor')}
            value={now.c ?? dye}
            onPick={(c) => setBg({ ...now, c })}
          />
        </PanelSection>
      )}
    </>
  )
}

function Patterns({ background, concept }: CoverModel) {
  const now = background.kind === 'pattern' ? background : null
  // The colours of the present pattern, or those of the cover's concept while the background is of
  // another kind.
  const [c, ink] = [now?.c ?? coverColours(concept).tint, now?.ink ?? coverColours(concept).accent]
  // Tiles and picks share these records, so a tile shows just what a click applies, and changing
  // the pattern keeps both colours. New records are made only when a colour changes; without that
  // the memoised previews would be painted again at each render.
  const patterns = useMemo(
    () => new Map(coverPatterns.map((pt) => [pt, { kind: 'pattern', pt, c, ink } as const])),
    [c, ink],
  )
  return (
    <>
      <PanelSection wide label={coverText('bg.pattern')}>
        <PanelTiles
          cell={56}
          label={coverText('bg.pattern')}
          values={coverPatterns}
          value={now?.pt}
          name={(pt) => coverText(`pt.${pt}`)}
          picture={(pt) => <CoverBackgroundPreview bg={patterns.get(pt)!} side={300} />}
          onPick={(pt) => setBg(patterns.get(pt)!)}
        />
      </PanelSection>
      {now && (
        <ColourPair
          label={coverText('bg.solid')}
          colours={[
            { label: coverText('groundColor'), value: c, onPick: (colour) => setBg({ ...now, c: colour }) },
            { label: coverText('patternInk'), value: ink, onPick: (colour) => setBg({ ...now, ink: colour }) },
          ]}
        />
      )}
    </>
  )
}

function Picture({ background }: CoverModel) {
  // Adjusting is offered only while the background has an image id, as there would be nothing to
  // place otherwise. Neither button calls change(): one starts the picking of files without
  // waiting for it, the other starts the placing.
  return (
    <PanelSection wide label={coverText('bg.image')} hint={coverText('bgImageHint')}>
      <div className="ce-pairs">
        <KitButton kind="primary" icon="photo" onClick={() => void pickCoverFiles({ bg: true })}>
          {coverText('bgImagePick')}
        </KitButton>
        {backgroundImageId(background) !== null && (
          <KitButton icon="crop" onClick={startBackgroundPlacing}>
            {coverText('bgImageAdjust')}
          </KitButton>
        )}
      </div>
    </PanelSection>
  )
}
