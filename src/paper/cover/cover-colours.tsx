// The nine cover colours to choose from, each as a small book.
import { CATEGORY_PALETTE, paletteColourName } from '../../core/page/ink.ts'
import { translate } from '../../core/texts/translate.ts'
import { BookMiniature } from './book-miniature.tsx'
import './cover-colours.css'

interface CoverColourProps {
  readonly value: number
  readonly onChange: (cover: number) => void
}

export function FlatCoverColorPicker({ value, onChange }: CoverColourProps) {
  return (
    <div className="cc-row" role="radiogroup" aria-label={translate('표지 색')}>
      {CATEGORY_PALETTE.map(({ id, accent }) => {
        const name = paletteColourName(id)
        return (
          <button
            key={id}
            type="button"
            className="qm-ui"
            role="radio"
            aria-checked={id === value}
            aria-label={translate('표지 색 {name}', { name })}
            title={name}
            style={{ borderColor: id === value ? accent : 'transparent' }}
            onClick={() => onChange(id)}
          >
            <BookMiniature cover={id} width={17} />
          </button>
        )
      })}
    </div>
  )
}
