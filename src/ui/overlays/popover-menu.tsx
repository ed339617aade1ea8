// Menus and popovers that the tool bars open beside what was pressed.
import { type CSSProperties, type ReactNode, useEffect } from 'react'
import type { Rect } from '../../core/base/rect.ts'
import { Icon, type IconName } from '../icons/icon.tsx'
import { isComposing } from '../input/composition.ts'
import { LAYERS } from '../look/layers.ts'
import {
  Catcher,
  isWriting,
  safeInsets,
  useClosedByResize,
  useEscape,
  useFocusReturn,
  usePlacement,
  windowRoom,
} from './floating.tsx'
import { placeBeside, type Placement } from './place.ts'
import { cornersBeside, originTowards, TAIL, tailOf } from './tail.ts'
import './menus.css'
import './popover-menu.css'

interface PopoverMenuProps {
  anchor: Rect
  placement: Placement
  align?: 'start' | 'center' | 'end'
  kind?: 'menu' | 'popover'
  /** Some rows show a check mark: the others keep the room for it. */
  checks?: boolean
  label: string
  onClose: () => void
  onEscape?: () => void
  /** Asked first at Escape; true when the panel went one step back and stays open. */
  backStep?: () => boolean
  width?: number
  /** A small point towards the anchor. */
  tail?: boolean
  /** Between the anchor and the panel, or its tail. */
  gap?: number
  dim?: boolean
  children: ReactNode
}

type PlacedMenu = ReturnType<typeof placeBeside> & { readonly tail: ReturnType<typeof tailOf> | null }

/** Pixels that stay free beside a panel at the edge of the screen. */
const EDGE_MARGIN = 12

export function PopoverMenu(props: PopoverMenuProps) {
  const {
    anchor,
    placement,
    align = 'center',
    kind = 'menu',
    checks,
    label,
    onClose,
    onEscape,
    width,
    tail,
    gap = 10,
    dim,
  } = props
  const { ref, at, style } = usePlacement<PlacedMenu>((size, before) => {
    const wanted = {
      placement: before?.placement ?? placement,
      align,
      gap: gap + (tail ? TAIL.length : 0),
      margin: EDGE_MARGIN,
    }
    const placed = placeBeside(anchor, size, wanted, windowRoom(), safeInsets())
    return { ...placed, tail: tail ? tailOf(anchor, placed, size) : null }
  })
  useEscape(() => {
    if (props.backStep?.()) return
    onEscape?.()
    onClose()
  })
  useFocusReturn(ref, () => {
    const first = (selector: string) => ref.current?.querySelector<HTMLElement>(selector)
    return isWriting() ? null : (first('[role="radio"][aria-checked="true"]') ?? first('button:not(:disabled)'))
  })
  // A tail points at what lies elsewhere once the device was turned.
  useClosedByResize(onClose, kind === 'menu' || tail ? undefined : ref)
  useEffect(() => {
    const panel = ref.current
    const onKey = (event: KeyboardEvent) => {
      if (isComposing(event)) return
      const step = { ArrowDown: 1, ArrowRight: 1, ArrowUp: -1, ArrowLeft: -1 }[event.key]
      if (!step || isWriting() || !panel) return
      const buttons = [...panel.querySelectorAll<HTMLElement>('button:not(:disabled)')]
      const next = buttons.indexOf(document.activeElement as HTMLElement) + step
      buttons.at(next % buttons.length)?.focus()
      event.preventDefault()
      event.stopImmediatePropagation()
    }
    addEventListener('keydown', onKey, true)
    return () => removeEventListener('keydown', onKey, true)
  }, [ref])
  // A notice must not come to lie over the row that somebody is about to press.
  const layer = kind === 'menu' ? LAYERS.menu : LAYERS.modal
  return (
    <Catcher onAway={onClose} dim={dim} className="tb-catch" layer={layer}>
      <div
        ref={ref}
        className={`qm-float touch ${kind === 'menu' ? 'tb-menu' : 'tb-popover'} ${checks ? 'checks' : ''}`}
        role={kind === 'menu' ? 'menu' : 'dialog'}
        aria-label={label}
        data-keep-focus={kind === 'menu' ? undefined : ''}
        style={{
          ...style,
          ...(at && { transformOrigin: originTowards(anchor, at, align) }),
          ...(at?.tail && cornersBeside(at, at.tail)),
          width,
          zIndex: layer + 1,
        }}
      >
        <div className="tb-scroll">{props.children}</div>
        {at?.tail && (
          <i
            className={`qm-tail ${at.placement}`}
            style={{ '--along': `${at.tail.along}px` } as CSSProperties}
            aria-hidden
          />
        )}
      </div>
    </Catcher>
  )
}

interface PopoverMenuItemProps {
  label: string
  /** A second, smaller line. */
  sub?: string | undefined
  checked?: boolean | undefined
  /** The row switches something on and off; otherwise `checked` marks one choice of several. */
  toggle?: boolean | undefined
  glyph?: IconName | undefined
  /** A picture in place of the glyph. */
  art?: ReactNode
  swatch?: string
  hint?: string
  disabled?: boolean | undefined
  destructive?: boolean
  onSelect: () => void
}

export function PopoverMenuItem(props: PopoverMenuItemProps) {
  const { label, sub, checked, toggle, glyph, art, swatch, hint, disabled, destructive, onSelect } = props
  const role = toggle ? 'menuitemcheckbox' : checked === undefined ? 'menuitem' : 'menuitemradio'
  return (
    <button
      type="button"
      role={role}
      className={`qm-ui tb-item ${destructive ? 'danger' : ''}`}
      aria-checked={role === 'menuitem' ? undefined : checked === true}
      disabled={disabled}
      onClick={onSelect}
    >
      <span className="tb-item-lead">
        {checked ? (
          <Icon name="checkmark" font={16} weight="bold" />
        ) : swatch ? (
          <i style={{ background: swatch }} />
        ) : glyph ? (
          <Icon name={glyph} font={17} />
        ) : (
          art
        )}
      </span>
      <span className="qm-menu-label">
        {label}
        {sub && <small>{sub}</small>}
      </span>
      {hint && <span className="qm-menu-hint">{hint}</span>}
    </button>
  )
}

/** A titled group of rows in a tool-bar menu. */
export function MenuSection({ title, children }: { title?: string; children: ReactNode }) {
  return (
    <div role="group" aria-label={title} className="tb-menu-section">
      {title && (
        <div className="tb-menu-title" aria-hidden>
          {title}
        </div>
      )}
      {children}
    </div>
  )
}
