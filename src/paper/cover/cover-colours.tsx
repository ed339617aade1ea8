// The nine cover colours to choose from, each as a small book.
import { CATEGORY_PALETTE, paletteColour, paletteColourName } from '../../core/page/colours.ts'
import { translate } from '../../core/texts/translate.ts'
import { Radios } from '../../ui/controls/radios.tsx'
import { BookMiniature } from './book-miniature.tsx'
import './cover-colours.css'

interface CoverColourProps {
  readonly value: number
  readonly onChange: (cover: number) => void
}

export const FlatCoverColorPicker = (props: CoverColourProps) => <Picker {...props} look="cc-row" width={17} />

/** All nine in a row where there is room for fingers, else in two. */
export const GroupedCoverColorPicker = (props: CoverColourProps) => (
  <div className="cc-room">
    <Picker {...props} look="cc-row cc-grid" width={24} />
  </div>
)

const covers = CATEGORY_PALETTE.map(({ id }) => id)

const Picker = ({ value, onChange, look, width }: CoverColourProps & { look: string; width: number }) => (
  <Radios
    className={look}
    label={translate('표지 색')}
    options={covers}
    value={value}
    onPick={onChange}
    buttonOf={(id) => {
      const name = paletteColourName(id)
      const borderColor = id === value ? paletteColour(id).accent : 'transparent'
      return { 'aria-label': translate('표지 색 {name}', { name }), title: name, style: { borderColor } }
    }}
    draw={(id) => <BookMiniature cover={id} width={width} />}
  />
)
