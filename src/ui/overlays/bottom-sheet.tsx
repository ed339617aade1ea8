// The sheets of the phone: a bar with a title, a body that scrolls, and maybe a footer.
import { createContext, type ReactNode, useContext } from 'react'
import { NavBar, Sheet } from './sheet.tsx'

/**
 * Given by whoever keeps a closed sheet on screen while it leaves: null as long as the sheet is shown, then what the sheet calls
 * when its animation has ended.
 */
export const SheetClosingContext = createContext<(() => void) | null>(null)

interface BottomSheetProps {
  size?: 'medium' | 'large'
  title?: string
  /** Its name for a screen reader, where that is not the title. */
  label?: string
  leading?: ReactNode
  trailing?: ReactNode
  footer?: ReactNode
  /** Called at once on every way of closing. */
  onClose: () => void
  className?: string
  children: ReactNode
}

export function BottomSheet(props: BottomSheetProps) {
  const { size = 'medium', title, label = title ?? '', leading, trailing, footer, onClose, className = '' } = props
  return (
    <Sheet
      label={label}
      sheetHeight={size === 'large' ? 'tall' : 'auto'}
      className={`qm-bottom-sheet ${className}`}
      footer={footer}
      onClose={onClose}
      onLeft={useContext(SheetClosingContext)}
    >
      <NavBar title={title} leading={leading} trailing={trailing} />
      {props.children}
    </Sheet>
  )
}
