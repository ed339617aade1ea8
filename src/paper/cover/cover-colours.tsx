// The nine cover colours to choose from, each as a small book.
import { CATEGORY_PALETTE, paletteColourName } from '../../core/page/colours.ts'
import { translate } from '../../core/texts/translate.ts'
import { radioKeys, radioTabIndex } from '../../ui/input/radio-keys.ts'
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

function Picker({ value, onChange, look, width }: CoverColourProps & { look: string; width: number }) {
  const chosen = CATEGORY_PALETTE.findIndex(({ id }) => id === value)
  return (
    <div
      className={look}
      role="radiogroup"
      aria-label={translate('표지 색')}
      onKeyDown={(event) => radioKeys(event, chosen, (index) => onChange(CATEGORY_PALETTE[index]!.id))}
    >
      {CATEGORY_PALETTE.map(({ id, accent }, index) => {
        const name = paletteColourName(id)
        return (
          <button
            key={id}
            type="button"
            className="qm-ui"
            role="radio"
            aria-checked={id === value}
            tabIndex={radioTabIndex(index, chosen)}
            aria-label={translate('표지 색 {name}', { name })}
            title={name}
            style={{ borderColor: id === value ? accent : 'transparent' }}
            onClick={() => onChange(id)}
          >
            <BookMiniature cover={id} width={width} />
          </button>
        )
      })}
    </div>
  )
}
