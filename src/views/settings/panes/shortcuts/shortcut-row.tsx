// What a key does, with its caps at the end of the row.
import type { ReactNode } from 'react'
import { translate } from '../../../../core/texts/translate.ts'
import { KitKeyCap, KitRow, KitRowText } from '../../../../ui/adaptive.tsx'
import './shortcuts.css'

export interface ShortcutRowProps {
  /** The caps, with blanks between them; "–" and "·" stand between caps, and a hard blank keeps two signs on one. */
  readonly keys: string
  readonly title: string
  readonly detail?: string | undefined
  /** Further keys that do the same, as they are shown. */
  readonly also?: string | undefined
  /** Stands below all of it. */
  readonly children?: ReactNode
}

export const ShortcutRow = ({ keys, title, detail, also, children }: ShortcutRowProps) => (
  <KitRow>
    <div className="sk-row">
      <KitRowText title={title} detail={detail} />
      <div className="sk-keys">
        <span className="sk-caps">
          {keys
            .split(' ')
            .map((key, index) =>
              key === '–' || key === '·' ? <span key={index}>{key}</span> : <KitKeyCap key={index} label={key} />,
            )}
        </span>
        {also && <small title={translate('같은 일을 하는 다른 단축키')}>{also}</small>}
      </div>
      {children}
    </div>
  </KitRow>
)
