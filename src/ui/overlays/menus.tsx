// Popup menus: a compact list on the desktop, a list of finger-high rows on the touch forms.
import { useEffect, useId, useLayoutEffect, useRef, useState } from 'react'
import { foldText } from '../../core/gallery/words.ts'
import { isComposing } from '../input/composition.ts'
import { isLetterKey, keyCodeOf } from '../input/key-code.ts'
import { nowMs } from '../input/motion.ts'
import { refuseToWrite } from '../input/still-writing.ts'
import { isReadyField } from '../input/type-ahead.ts'
import { Icon, KitIcon, type IconName } from '../icons/icon.tsx'
import { LAYERS } from '../look/layers.ts'
import { isTouchForm } from '../state/device.ts'
import {
  Catcher,
  isWriting,
  safeInsets,
  useClosedByBlur,
  useClosedByResize,
  useEscape,
  useFocusReturn,
  useLatest,
  usePlacement,
  windowRoom,
} from './floating.tsx'
import { MoreRows, useMenuFit } from './menu-fit.tsx'
import { placeAtPoint, placeBeside } from './place.ts'
import './menus.css'

export interface MenuAction {
  readonly kind?: 'item'
  readonly label: string
  /** Small text at the end of the row, such as the keys that do the same. */
  readonly hint?: string
  /** Colour of a dot in front of the label. */
  readonly swatch?: string
  readonly icon?: IconName
  readonly checked?: boolean
  readonly disabled?: boolean
  readonly danger?: boolean
  readonly onSelect: () => void
}

export interface Submenu {
  readonly kind: 'submenu'
  readonly label: string
  readonly items: readonly MenuItem[]
  /** Asks for a menu of its own, which on the touch forms takes the place of the first. Else its rows stand under a header. */
  readonly nest?: boolean
}

export type MenuItem =
  | MenuAction
  | { readonly kind: 'separator' }
  | { readonly kind: 'header'; readonly label: string }
  | Submenu

export interface PopupMenuProps {
  /** Where the menu opens, in window pixels. */
  x: number
  y: number
  items: readonly MenuItem[]
  /** After a choice, a press outside, Escape, or when the window loses the focus. */
  onClose: () => void
  /** Darkens the page behind a touch menu. */
  dim?: boolean
  /** Leaves the focus where it is; a field that is being written always keeps it. */
  keepFocus?: boolean
  /** The element whose long press opened the menu: what the browser still sends for that press does not close it. */
  echoFrom?: Element | null
  minWidth?: number
  /** What the menu is of; otherwise it has the name of the button that opened it. */
  label?: string
}

export function PopupMenu(props: PopupMenuProps) {
  return isTouchForm() ? <MenuSheet {...props} /> : <DesktopMenu {...props} />
}

export const DesktopMenu = (props: PopupMenuProps) => <PointMenu {...props} dim={false} touch={false} />
export const MenuSheet = (props: PopupMenuProps) => <PointMenu {...props} touch />

/** Submenus become headers with their rows where they do not nest; separators never stand at an end or in pairs. */
function flattenMenu(items: readonly MenuItem[]): MenuItem[] {
  const rows = items.flatMap((item): MenuItem[] =>
    item.kind === 'submenu' && !item.nest
      ? [
          { kind: 'separator' },
          { kind: 'header', label: item.label },
          ...flattenMenu(item.items),
          { kind: 'separator' },
        ]
      : [item],
  )
  return rows.filter(
    (row, index) =>
      row.kind !== 'separator' || (index > 0 && index < rows.length - 1 && rows[index + 1]?.kind !== 'separator'),
  )
}

/** The places of the rows: a header begins a group, which a separator ends. */
function groupsOf(items: readonly MenuItem[]): number[][] {
  const groups: number[][] = [[]]
  for (const [index, { kind }] of items.entries()) {
    if (kind === 'header' || kind === 'separator') groups.push([])
    groups.at(-1)!.push(index)
  }
  return groups
}

const folded = (item: MenuItem): MenuItem => (item.kind === 'submenu' ? { ...item, nest: true } : item)

const NAMING_PAUSE_MS = 1000

type PointMenuProps = PopupMenuProps & { touch: boolean }

function PointMenu(props: PointMenuProps) {
  const { onClose, dim, echoFrom } = props
  const openedAt = useRef(0)
  useEffect(() => void (openedAt.current = nowMs()), [])
  useClosedByBlur(onClose)
  useClosedByResize(onClose)
  const [cameFrom] = useState(() => document.activeElement)
  /** Beside a finger there is no room for a second list, nor in a narrow window. */
  const [inner, setInner] = useState<readonly Submenu[]>([])
  const [leftSubmenu, setLeftSubmenu] = useState<string>()
  const goBack = () => {
    setLeftSubmenu(inner.at(-1)?.label)
    setInner(inner.slice(0, -1))
  }
  return (
    <Catcher
      dim={dim}
      onAway={() => {
        if (!echoFrom || nowMs() - openedAt.current > 400) onClose()
      }}
      onLock={onClose}
    >
      <PlacedMenu
        key={inner.map(({ label }) => label).join('\n')}
        {...props}
        cameFrom={cameFrom}
        inner={inner.at(-1)}
        leftSubmenu={leftSubmenu}
        onInner={(submenu) => {
          setLeftSubmenu(undefined)
          setInner([...inner, submenu])
        }}
        onBack={inner.length > 0 ? goBack : onClose}
      />
    </Catcher>
  )
}

type PlacedMenuProps = PointMenuProps &
  Pick<PanelProps, 'onBack' | 'onInner' | 'cameFrom' | 'leftSubmenu'> & { inner: Submenu | undefined }

function PlacedMenu({
  touch,
  x,
  y,
  items,
  inner,
  onClose,
  keepFocus = false,
  minWidth,
  label,
  ...ways
}: PlacedMenuProps) {
  const { ref, style } = usePlacement((size) => placeAtPoint({ x, y }, size, windowRoom(), safeInsets()))
  const fit = useMenuFit(ref, touch)
  return (
    <MenuPanel
      panelRef={ref}
      style={{ ...style, minWidth }}
      touch={touch}
      label={inner?.label ?? label}
      items={flattenMenu(inner?.items ?? (fit === 'folded' ? items.map(folded) : items))}
      tight={fit !== 'roomy'}
      keepFocus={keepFocus}
      onDone={onClose}
      {...ways}
      within={inner?.label}
    />
  )
}

interface PanelProps {
  panelRef: React.RefObject<HTMLDivElement | null>
  style: React.CSSProperties
  touch: boolean
  label?: string | undefined
  items: readonly MenuItem[]
  keepFocus: boolean
  /** A row was chosen. */
  onDone: () => void
  /** Escape, or the left arrow in a nested menu. */
  onBack: () => void
  nested?: boolean
  /** The name of the submenu that has taken the menu's place. */
  within?: string | undefined
  /** The name of the submenu that somebody has just left: its row is the active one again. */
  leftSubmenu?: string | undefined
  onInner: (submenu: Submenu) => void
  /** What had the focus before the menu, whose list may have changed since. */
  cameFrom?: Element | null
  /** Lower rows, so that more of them show. */
  tight?: boolean
}

/**
 * It goes along to what is chosen by the mouse, where one may write at once: an input method drops what it composes when the focus comes to
 * another field.
 */
const hasUnseenField = () => isReadyField(document.activeElement)

const canChoose = (item: MenuItem | undefined) =>
  item !== undefined && item.kind !== 'separator' && item.kind !== 'header' && !('disabled' in item && item.disabled)

function MenuPanel(props: PanelProps) {
  const { panelRef, style, touch, label, items, keepFocus, onDone, onBack, nested = false, tight = false } = props
  const { within, leftSubmenu, onInner, cameFrom } = props
  const id = useId()
  const [active, setActive] = useState(() => {
    if (touch) return -1
    if (leftSubmenu) return items.findIndex((item) => item.kind === 'submenu' && item.label === leftSubmenu)
    return nested || within ? items.findIndex(canChoose) : -1
  })
  const [open, setOpen] = useState<{ index: number; row: HTMLElement; hovered: boolean } | null>(null)
  const openNested = (index: number, hovered = false) => {
    const [row, item] = [rows.current[index], items[index]]
    if (touch && item?.kind === 'submenu') return onInner(item)
    if (row) setOpen({ index, row, hovered })
  }
  const rows = useRef<(HTMLElement | null)[]>([])
  const [leaveFocus] = useState(() => keepFocus || isWriting())
  useFocusReturn(panelRef, () => (leaveFocus || hasUnseenField() ? null : panelRef.current), cameFrom)
  useLayoutEffect(() => {
    if (!label && cameFrom?.matches('button, [role="button"]')) panelRef.current!.ariaLabelledByElements = [cameFrom]
  }, [panelRef, label, cameFrom])

  useEffect(() => {
    const row = rows.current[active]
    row?.scrollIntoView({ block: 'nearest' })
    if (!leaveFocus && !hasUnseenField()) row?.focus({ preventScroll: true })
  }, [active, leaveFocus])

  const choose = (index: number) => {
    const item = items[index]
    if (!item || !canChoose(item)) return
    if (item.kind === 'submenu') return openNested(index)
    if (item.kind === 'separator' || item.kind === 'header') return
    onDone()
    // Some windows of the desktop have menus, but no planner, and load nothing of it.
    if (touch && item.danger) void import('./toast.ts').then(({ deleteWithUndo }) => deleteWithUndo(item.onSelect))
    else item.onSelect()
  }
  const move = (from: number, step: number) => {
    for (let count = 1; count <= items.length; count++) {
      const next = (((from + step * count) % items.length) + items.length) % items.length
      if (canChoose(items[next])) return setActive(next)
    }
  }
  /** The letters that name a row, until a pause. One that is pressed again goes on to the next row. */
  const typed = useRef({ letters: '', at: -Infinity })
  const isNaming = () => nowMs() - typed.current.at < NAMING_PAUSE_MS
  const byLetter = (letter: string) => {
    const { letters: before } = typed.current
    const letters = isNaming() && before !== letter ? before + letter : letter
    typed.current = { letters, at: nowMs() }
    const from = letters.length > 1 ? Math.max(0, active) : active + 1
    const order = items.map((_, count) => (from + count) % items.length)
    const named = order.find((next) => {
      const item = items[next]
      return item && 'label' in item && canChoose(item) && foldText(item.label).startsWith(letters)
    })
    setActive(named ?? -1)
    // It is a word, which was meant for the page.
    if (named === undefined) refuseToWrite()
  }
  useEscape(onBack)
  const onKey = useLatest((event: KeyboardEvent) => {
    const isUnseen = hasUnseenField()
    if (open || (isComposing(event) && !isUnseen)) return
    // Whoever goes on by key hears of the rows. Enter and Space choose.
    if (isUnseen && !/^(Enter| )$/.test(event.key)) panelRef.current!.focus({ preventScroll: true })
    const letter = isComposing(event) && isLetterKey(event) ? keyCodeOf(event).at(-1)! : event.key
    const keys: Record<string, () => void> = {
      ArrowDown: () => move(active, 1),
      ArrowUp: () => move(active < 0 ? 0 : active, -1),
      Home: () => move(-1, 1),
      End: () => move(0, -1),
      Enter: () => choose(active),
      Tab: () => move(active, event.shiftKey ? -1 : 1),
      ArrowRight: () => void (items[active]?.kind === 'submenu' && openNested(active)),
      ArrowLeft: () => void ((nested || within) && onBack()),
    }
    const plain = !event.ctrlKey && !event.metaKey && !event.altKey
    const run = plain
      ? (keys[event.key] ?? (event.key === ' ' && !isWriting() && !isNaming() ? keys.Enter : undefined))
      : undefined
    // No row is chosen: it ends the line.
    if (event.key === 'Enter' && active < 0 && isWriting()) return onDone()
    if (run) {
      event.preventDefault()
      run()
    } else if (isWriting()) return
    else if (plain && letter.length === 1) byLetter(foldText(letter))
    event.stopImmediatePropagation()
  })
  useEffect(() => {
    const listen = (event: KeyboardEvent) => onKey.current(event)
    addEventListener('keydown', listen, true)
    return () => removeEventListener('keydown', listen, true)
  }, [onKey])

  const lead = items.some(
    (item) => ('checked' in item && item.checked !== undefined) || ('swatch' in item && item.swatch) || 'icon' in item,
  )
  const opened = open && items[open.index]
  const inner = opened?.kind === 'submenu' ? opened : null
  const draw = (item: MenuItem, index: number) =>
    item.kind === 'separator' ? (
      <hr key={index} />
    ) : item.kind === 'header' ? (
      <div key={index} className="qm-menu-head" id={`${id}-${index}`}>
        {item.label}
      </div>
    ) : (
      <div
        key={index}
        ref={(element) => void (rows.current[index] = element)}
        className={rowClass(item, index === active || index === open?.index)}
        role={item.kind === 'submenu' ? 'menuitem' : item.checked === undefined ? 'menuitem' : 'menuitemcheckbox'}
        aria-checked={item.kind === 'submenu' ? undefined : item.checked}
        aria-disabled={item.kind === 'submenu' ? undefined : item.disabled}
        aria-haspopup={item.kind === 'submenu' ? 'menu' : undefined}
        aria-expanded={item.kind === 'submenu' ? index === open?.index : undefined}
        tabIndex={-1}
        onPointerMove={(event) => {
          if (event.pointerType === 'touch' || index === active) return
          if (canChoose(item)) setActive(index)
          if (item.kind === 'submenu' && !touch) openNested(index, true)
          else setOpen(null)
        }}
        onClick={() => choose(index)}
      >
        <span className="qm-menu-lead">
          {item.kind !== 'submenu' && item.checked ? (
            touch ? (
              <Icon name="checkmark" font={15} weight="bold" />
            ) : (
              <KitIcon name="checkmark" size={13} />
            )
          ) : item.kind !== 'submenu' && item.swatch ? (
            <i style={{ background: item.swatch }} />
          ) : item.kind !== 'submenu' && item.icon ? (
            <KitIcon name={item.icon} size={touch ? 18 : 15} />
          ) : null}
        </span>
        <span className="qm-menu-label">{item.label}</span>
        {item.kind !== 'submenu' && item.checked && item.swatch && <i style={{ background: item.swatch }} />}
        {item.kind !== 'submenu' && item.hint && <span className="qm-menu-hint">{item.hint}</span>}
        {item.kind === 'submenu' && touch && <Chosen from={item.items} />}
        {item.kind === 'submenu' && <KitIcon name="chevronRight" size={11} style={{ opacity: 0.55 }} />}
      </div>
    )
  return (
    <div
      ref={panelRef}
      className={`qm-float qm-menu ${touch ? 'touch' : ''} ${lead ? 'lead' : ''} ${tight ? 'tight' : ''}`}
      role="menu"
      aria-label={label}
      tabIndex={-1}
      style={{ ...style, zIndex: LAYERS.menu + 1 }}
      onMouseDown={(event) => event.preventDefault()}
      onContextMenu={(event) => event.preventDefault()}
    >
      <MoreRows side="above" />
      {within && (
        <div
          className="qm-menu-row qm-menu-back"
          role="menuitem"
          tabIndex={-1}
          onPointerMove={() => setActive(-1)}
          onClick={onBack}
        >
          <KitIcon name="chevronLeft" size={13} />
          {within}
        </div>
      )}
      {groupsOf(items).map((rows) => {
        const [head] = rows
        const drawn = rows.map((index) => draw(items[index]!, index))
        if (items[head!]?.kind !== 'header') return drawn
        return (
          <div key={head} role="group" aria-labelledby={`${id}-${head}`} className="qm-menu-group">
            {drawn}
          </div>
        )
      })}
      <MoreRows side="below" />
      {inner && (
        <NestedMenu
          key={open?.index}
          beside={open?.row ?? null}
          label={inner.label}
          items={inner.items}
          keepFocus={leaveFocus}
          onDone={onDone}
          onBack={() => setOpen(null)}
          onInner={onInner}
          onNoRoom={() => {
            setOpen(null)
            if (!open?.hovered) onInner(inner)
          }}
        />
      )}
    </div>
  )
}

/** What a submenu has chosen, where its row has room for it. */
function Chosen({ from }: { from: readonly MenuItem[] }) {
  const chosen = from.find((item) => 'checked' in item && item.checked)
  if (!chosen || !('label' in chosen)) return null
  return (
    <span className="qm-menu-chosen" aria-hidden>
      <span>{chosen.label}</span>
    </span>
  )
}

function rowClass(item: MenuItem, active: boolean): string {
  const danger = 'danger' in item && item.danger
  return `qm-menu-row ${active ? 'active' : ''} ${danger ? 'danger' : ''}`
}

interface NestedProps extends Pick<PanelProps, 'items' | 'label' | 'keepFocus' | 'onDone' | 'onBack' | 'onInner'> {
  beside: HTMLElement | null
  /** It would cover the row that leads to it, and take the press that is meant for that row. */
  onNoRoom: () => void
}

function NestedMenu({ beside, items, onNoRoom, ...rest }: NestedProps) {
  const { ref, at, style } = usePlacement((size) => {
    const row = beside?.getBoundingClientRect() ?? new DOMRect()
    const anchor = { x: row.x, y: row.y - 5, width: row.width, height: row.height }
    const place = placeBeside(anchor, size, { placement: 'right', align: 'start', gap: 2 }, windowRoom(), safeInsets())
    return { ...place, covers: place.x < row.right && place.x + size.width > row.x }
  })
  const leave = useLatest(onNoRoom)
  const covers = at?.covers === true
  useLayoutEffect(() => {
    if (covers) leave.current()
  }, [covers, leave])
  return <MenuPanel panelRef={ref} style={style} touch={false} nested items={flattenMenu(items)} {...rest} />
}
