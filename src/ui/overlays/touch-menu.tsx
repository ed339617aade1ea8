// The menu of the phone form: rows in a list, of which one is picked by its id.
import type { ReactNode } from 'react'
import type { Rect } from '../../core/base/rect.ts'
import type { IconName } from '../icons/icon.tsx'
import { PopoverMenu, PopoverMenuItem } from './popover-menu.tsx'

/**
 * The `kind` field tells the two shapes apart. A band has no id, so the list keys it by its index
 * and it can never be picked.
 */
export type TouchMenuRow<Id extends string> =
  | {
      readonly kind: 'item'
      readonly id: Id
      readonly label: string
      /** A second, smaller line. */
      readonly sub?: string
      readonly icon?: IconName
      /** A picture in place of the icon. */
      readonly art?: ReactNode
      /**
       * Undefined is not the same as false here: a single item with either true or false makes
       * `checks` true for the whole menu, and with undefined on all items it stays false.
       */
      readonly checked?: boolean
      readonly toggle?: boolean
      readonly disabled?: boolean
    }
  /** A gap between groups of rows. */
  | { readonly kind: 'band' }

interface TouchMenuProps<Id extends string> {
  /**
   * Without `align` the menu is centred on the anchor, and without `above` it opens below it.
   */
  anchor: Rect & { align?: 'start' | 'end'; above?: boolean }
  label: string
  rows: readonly TouchMenuRow<Id>[]
  width?: number
  /**
   * Without a height, or with 0, the list sets no overflow of its own and so does not scroll.
   */
  maxHeight?: number
  dim?: boolean
  onPick: (id: Id) => void
  onClose: () => void
}

export function TouchMenu<Id extends string>(props: TouchMenuProps<Id>) {
  const { anchor, label, rows, width = 250, maxHeight, dim, onPick, onClose } = props
  return (
    <PopoverMenu
      anchor={anchor}
      placement={anchor.above ? 'above' : 'below'}
      align={anchor.align ?? 'center'}
      label={label}
      width={width}
      dim={dim ?? false}
      checks={rows.some((row) => row.kind === 'item' && row.checked !== undefined)}
      onClose={onClose}
    >
      <div className="ph-menu" style={{ maxHeight, overflowY: maxHeight ? 'auto' : undefined }}>
        {rows.map((row, index) =>
          row.kind === 'band' ? (
            <hr key={index} />
          ) : (
            <PopoverMenuItem
              key={row.id}
              label={row.label}
              sub={row.sub}
              glyph={row.icon}
              art={row.art}
              checked={row.checked}
              toggle={row.toggle}
              disabled={row.disabled}
              onSelect={() => {
                // Closing comes first, so that a pick which opens something through the same state
                // is not undone by `onClose`.
                onClose()
                onPick(row.id)
              }}
            />
          ),
        )}
      </div>
    </PopoverMenu>
  )
}
