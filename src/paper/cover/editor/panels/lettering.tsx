// The choices that the title and the text boxes have in common.
import type { Lettering } from '../../../../core/cover/layer-records.ts'
import { alignments, layerFonts, TITLE_PALETTE } from '../../../../core/cover/tables.ts'
import { coverText } from '../../../../core/cover/texts.ts'
import { KitIcon } from '../../../../ui/icons/icon.tsx'
import { useHandFontId } from '../../../text/use-hand-font.ts'
import { fontStyle } from '../../face/lettering.ts'
import { PanelCheck, PanelSection, PanelSegmented, PanelTiles } from './blocks.tsx'
import { CoverColourSwatches } from './swatches.tsx'

interface LetteringProps {
  readonly value: Lettering
  /**
   * Gets only the field that was changed, such as { al: 'c' }. The owner has to merge it with the
   * rest and must not take it for a whole Lettering.
   */
  readonly onChange: (change: Partial<Lettering>) => void
}

/**
 * The null in front of the layer fonts is a choice of its own: it is named by `font.device` and
 * handed on as null, not as a font id. Only its sample needs a real font, so it is drawn in the
 * one from useHandFontId. If that font changes, the sample follows while the stored value stays
 * null.
 */
export function FontSection({ value, onChange }: LetteringProps) {
  const hand = useHandFontId()
  return (
    <PanelSection label={coverText('titleFont')}>
      <PanelTiles
        cell={84}
        label={coverText('titleFont')}
        values={[null, ...layerFonts]}
        value={value.font}
        name={(font) => coverText(`font.${font ?? 'device'}`)}
        picture={(font) => (
          <span className="ce-sample" style={fontStyle(font ?? hand, 21)}>
            {coverText('fontSample')}
          </span>
        )}
        onPick={(font) => onChange({ font })}
      />
    </PanelSection>
  )
}

/**
 * The keys are the stored alignments, so a new alignment needs its icon here. `as const` keeps the
 * names literal, as the icon type demands.
 */
const alignIcons = { l: 'alignL', c: 'alignC', r: 'alignR' } as const

/**
 * Colour, alignment and direction are reported one at a time, each as its own change. The
 * alignment buttons show icons only, so `name` supplies their labels while `draw` supplies the
 * picture.
 */
export function InkSections({ value, onChange }: LetteringProps) {
  return (
    <>
      <PanelSection label={coverText('titleColor')}>
        <CoverColourSwatches
          label={coverText('titleColor')}
          palette={TITLE_PALETTE}
          value={value.col}
          onPick={(col) => onChange({ col })}
        />
      </PanelSection>
      <PanelSection label={coverText('align')}>
        <div className="ce-row">
          <PanelSegmented
            label={coverText('align')}
            values={alignments}
            value={value.al}
            name={(al) => coverText(`align.${al}`)}
            draw={(al) => <KitIcon name={alignIcons[al]} size={16} />}
            onPick={(al) => onChange({ al })}
          />
          <PanelCheck label={coverText('vertical')} on={value.vt} onChange={(vt) => onChange({ vt })} />
        </div>
      </PanelSection>
    </>
  )
}
