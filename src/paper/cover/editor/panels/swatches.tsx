// Every choice of a colour on the cover: a palette, the way to any other colour, and those that were picked last on this device.
import { useState } from 'react'
import { hex6 } from '../../../../core/cover/colours.ts'
import { coverSwatches } from '../../../../core/cover/tables.ts'
import { coverText } from '../../../../core/cover/texts.ts'
import { deviceChoice } from '../../../../store/device/device-choice.ts'
import { KitButton } from '../../../../ui/controls/buttons.tsx'
import { PanelSection, PanelRadios } from './blocks.tsx'
import { CustomColourPicker } from './colour-picker.tsx'

/**
 * Offers colours as swatches and remembers the latest picks on this device. A pick from the
 * palette, the recent row or the custom picker runs through one function, which first updates the
 * stored list and then tells the caller. ColourPair builds on this for several colours, opening
 * one set of swatches at a time. Colours travel as hex digits without the leading "#", which is
 * added where they are drawn or named. This constant caps the recent list both on reading and on
 * writing.
 */
const MOST_RECENT = 8
/**
 * With compact set, the palette is cut to its first 12 colours; the recent row is not shortened
 * further.
 */
const COMPACT = 12

const recentColours = deviceChoice<readonly string[]>('qm.coverEditor.recentColors', {
  // Stored text may be absent, broken or of another shape, so nothing in it is taken on faith:
  // entries that hex6 turns down vanish through the empty array in flatMap. Duplicates go before
  // the cut, so that they don't use up places among the eight.
  read(text) {
    try {
      const list: unknown = JSON.parse(text ?? '[]')
      return Array.isArray(list) ? [...new Set(list.flatMap((colour) => hex6(colour) ?? []))].slice(0, MOST_RECENT) : []
    } catch {
      // Text that isn't JSON counts as an empty list, so the panel still opens.
      return []
    }
  },
  write: (list) => JSON.stringify(list),
})

export const Chip = ({ colour }: { colour: string }) => <i className="ce-chip" style={{ background: `#${colour}` }} />

interface SwatchesProps {
  readonly label: string
  readonly value: string | null
  readonly palette?: readonly string[]
  readonly compact?: boolean
  readonly onPick: (colour: string) => void
}

export function CoverColourSwatches({ label, value, palette = coverSwatches, compact, onPick }: SwatchesProps) {
  const recent = recentColours.use()
  // Doubles as the open flag of the custom picker: null is closed, a rectangle is open beside the
  // wheel button. It is measured at the click and does not follow later scrolling.
  const [anchor, setAnchor] = useState<DOMRect | null>(null)
  function pick(colour: string) {
    // Moves the colour to the front without repeating it. With eight stored, picking the fifth
    // again keeps eight in a new order, while a new colour pushes out the last.
    recentColours.set([colour, ...recent.filter((other) => other !== colour)].slice(0, MOST_RECENT))
    onPick(colour)
  }
  // Shared by the palette row and the recent row, so a colour counts as picked in both if it
  // stands in both.
  const row = {
    value,
    onPick: pick,
    className: 'ce-swatches',
    name: (colour: string) => `#${colour}`,
    draw: (colour: string) => <Chip colour={colour} />,
  }
  return (
    <>
      <PanelRadios {...row} label={label} values={compact ? palette.slice(0, COMPACT) : palette}>
        <button
          type="button"
          className="qm-ui"
          aria-label={coverText('customColor')}
          title={coverText('customColor')}
          onClick={({ currentTarget }) => setAnchor(currentTarget.getBoundingClientRect())}
        >
          <i className="ce-chip wheel" />
        </button>
      </PanelRadios>
      {recent.length > 0 && (
        <>
          <p className="ce-hint">{coverText('recentColors')}</p>
          <PanelRadios {...row} label={`${label} — ${coverText('recentColors')}`} values={recent} />
        </>
      )}
      {anchor && (
        <CustomColourPicker anchor={anchor} start={value ?? 'E7728F'} onPick={pick} onClose={() => setAnchor(null)} />
      )}
    </>
  )
}

interface ColourPairProps {
  readonly label: string
  readonly colours: readonly {
    readonly label: string
    readonly value: string
    readonly onPick: (colour: string) => void
  }[]
  readonly onSwap?: () => void
}

/** The two colours of a gradient or a pattern; the swatches of one are open at a time. */
export function ColourPair({ label, colours, onSwap }: ColourPairProps) {
  // The index of the open colour, or -1 for none; colours[-1] is undefined, which hides the
  // swatches. Pressing the open button again sets it back to -1.
  const [open, setOpen] = useState(-1)
  // Read afresh from the props at each render, so the swatches show the current value after a pick
  // or a swap.
  const shown = colours[open]
  return (
    <PanelSection label={label}>
      <div className="ce-pairs">
        {colours.map((colour, at) => (
          <KitButton key={at} pressed={at === open} onClick={() => setOpen(at === open ? -1 : at)}>
            <Chip colour={colour.value} />
            {colour.label}
          </KitButton>
        ))}
        {onSwap && (
          <KitButton icon="repeat" onClick={onSwap}>
            {coverText('swapColors')}
          </KitButton>
        )}
      </div>
      {shown && <CoverColourSwatches {...shown} compact />}
    </PanelSection>
  )
}
