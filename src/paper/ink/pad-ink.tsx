// The ink of a memo pad, as children of the pad's own element: the marker goes before its words, the rest after them.
import { type SyntheticEvent, useEffect, useRef, useState } from 'react'
import { isEditableTarget } from '../../ui/input/focus.ts'
import { type MenuItem, PopupMenu } from '../../ui/overlays/menus.tsx'
import { isTouchForm } from '../../ui/state/device.ts'
import { InkCanvas } from './ink-canvas.tsx'
import { InkLayer } from './ink-layer.tsx'
import { inkMenuItems } from './picking.ts'
import { inkPlaceAround } from './routing.ts'

export interface PadInkProps {
  readonly padId: string
  /** The size of the pad as it is shown; a folded one shows the top of its ink. */
  readonly w: number
  readonly h: number
}

/** Ink counts in thousandths of the pad's width, and so grows with the pad. */
const roomOf = ({ padId, w, h }: PadInkProps) => ({ at: `p:${padId}`, w, h, unit: w / 1000 })

export const PadMarkerInk = (props: PadInkProps) => <InkCanvas {...roomOf(props)} layer="marker" />

export function PadPenInk({ live, ...props }: PadInkProps & { readonly live: boolean }) {
  const { padId } = props
  return (
    <>
      <InkCanvas {...roomOf(props)} layer="pen" />
      {live && <InkLayer {...roomOf(props)} place={() => ({ kind: 'pad', padId })} />}
      {live && <PadInkMenu at={roomOf(props).at} />}
    </>
  )
}

/** The menu lies elsewhere in the document, but its events would pass by the pad and lift it. */
const keepFromPad = (event: SyntheticEvent) => event.stopPropagation()

/** A menu that is asked for on a stroke is the stroke's, and not the pad's. */
function PadInkMenu({ at }: { readonly at: string }) {
  const element = useRef<HTMLDivElement>(null)
  const [menu, setMenu] = useState<{ x: number; y: number; items: readonly MenuItem[] } | null>(null)
  useEffect(() => {
    const pad = inkPlaceAround(element.current!)
    const claim = (event: MouseEvent) => {
      const items = !isEditableTarget(event.target) && inkMenuItems(at, event)
      if (!items) return
      event.preventDefault()
      event.stopPropagation()
      setMenu({ x: event.clientX, y: event.clientY, items })
    }
    pad?.addEventListener('contextmenu', claim, true)
    return () => pad?.removeEventListener('contextmenu', claim, true)
  }, [at])
  return (
    <div ref={element} onPointerDown={keepFromPad} onContextMenu={keepFromPad}>
      {menu && <PopupMenu {...menu} dim={isTouchForm()} onClose={() => setMenu(null)} />}
    </div>
  )
}
