// A menu of a bar, whose rows close it before they act.
import { type ComponentProps, createContext, useContext } from 'react'
import { PopoverMenu, PopoverMenuItem } from '../../ui/overlays/popover-menu.tsx'
import './look.css'

/**
 * The default does nothing, so a row outside a `ToolMenu` can still be selected.
 */
const CloseMenu = createContext(() => {})

export function ToolMenu({ children, ...props }: ComponentProps<typeof PopoverMenu>) {
  return (
    <PopoverMenu {...props}>
      <CloseMenu value={props.onClose}>{children}</CloseMenu>
    </PopoverMenu>
  )
}

export function MenuRow({ onSelect, ...row }: ComponentProps<typeof PopoverMenuItem>) {
  const close = useContext(CloseMenu)
  return (
    <PopoverMenuItem
      {...row}
      onSelect={() => {
        // Closing comes first: if `onSelect` opened something through the same state, a later
        // close would shut it again.
        close()
        onSelect()
      }}
    />
  )
}
