// One cell of the drawer: a click places its item, a drag carries it, a right click offers the same in words.
import { type CSSProperties, type MouseEvent, type ReactNode, useState } from 'react'
import { useStore } from 'zustand'
import { type MenuItem, PopupMenu } from '../../../ui/overlays/menus.tsx'
import { drawerItemMenu } from './item-specs.ts'
import { type DrawerItemSpec, padCarrier, padCarryStore } from './press-machine.ts'

interface DrawerItemProps {
  readonly src: string
  /** Asked at the press, with the size and colour of that moment. */
  readonly spec: () => DrawerItemSpec
  readonly label: string
  readonly title?: string
  readonly disabled: boolean
  readonly className?: string
  readonly style?: CSSProperties
  readonly children: ReactNode
}

export function DrawerItem({
  src,
  spec,
  label,
  title,
  disabled,
  className = 'pad-bar-item',
  style,
  children,
}: DrawerItemProps) {
  const isOut = useStore(padCarryStore, ({ ghost }) => ghost?.src === src && !ghost.leaving)
  const [menu, setMenu] = useState<{ x: number; y: number; items: MenuItem[] } | null>(null)
  const askMenu = (event: MouseEvent) => {
    event.preventDefault()
    if (disabled || !padCarrier.idle) return
    // A menu that is asked for by key has no pointer.
    const { x, y } = event.clientX || event.clientY ? event.nativeEvent : event.currentTarget.getBoundingClientRect()
    setMenu({ x, y, items: drawerItemMenu(spec()) })
  }
  return (
    <>
      <button
        type="button"
        className={`qm-ui ${className}`}
        style={style}
        data-drawer-item={src}
        // Whoever presses everything twice wants one.
        data-once=""
        data-drawer-out={isOut ? '' : undefined}
        aria-label={label}
        title={title}
        disabled={disabled}
        onPointerDown={(event) => {
          if (disabled || event.button !== 0) return
          event.preventDefault()
          padCarrier.down(event.nativeEvent, spec())
        }}
        onClick={({ detail }) => detail === 0 && spec().press()}
        onContextMenu={askMenu}
      >
        {children}
      </button>
      {menu && <PopupMenu {...menu} onClose={() => setMenu(null)} />}
    </>
  )
}
