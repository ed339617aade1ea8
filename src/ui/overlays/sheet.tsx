// The modal sheet of the touch forms: it comes up from below on a phone and stands in the middle elsewhere.
import {
  createContext,
  type KeyboardEvent,
  type ReactNode,
  useContext,
  useEffect,
  useMemo,
  useRef,
  useState,
} from 'react'
import { createPortal } from 'react-dom'
import { Button } from '../controls/buttons.tsx'
import { cycleTab, focusables } from '../input/focus.ts'
import { afterCloseAnimation } from '../input/motion.ts'
import { LAYERS } from '../look/layers.ts'
import { useDeviceKind } from '../state/device.ts'
import { overlayPlace, useEscape, useFocusReturn, useLatest } from './floating.tsx'
import { pullDismisses, useBarDrag, useSheetPull } from './pull.ts'
import './sheet.css'

export type SheetForm = 'sheet' | 'dialog' | 'alert'

interface SheetHold {
  /** Closes the sheet with its animation, which ends in its `onClose`. */
  readonly close: () => void
  readonly form: SheetForm
}

const SheetContext = createContext<SheetHold>({ close() {}, form: 'dialog' })

/** For what stands in a sheet: how to close it, and the form it has. */
export const useSheetContext = () => useContext(SheetContext)

interface SheetProps {
  /** Its name for a screen reader. */
  label: string
  /** Without it the sheet can't be dismissed. */
  onClose?: () => void
  /** A form takes what it holds before it is closed by a press beside it, a pull or the way back. False keeps it open. */
  onLeave?: () => boolean
  /** Asked in place of closing when the sheet is pulled down or Escape or back is pressed. */
  confirmClose?: () => void
  /** Asked first on Escape and back; true keeps the sheet open, such as after going back a page in it. */
  backStep?: () => boolean
  width?: number
  sheetHeight?: 'auto' | 'medium' | 'tall'
  zIndex?: number
  /** Lies over another sheet, which stays visible behind it. */
  stacked?: boolean
  tone?: 'paper'
  form?: 'alert'
  /**
   * For an owner that decides itself when the sheet leaves: `onClose` is then called at once. A function here starts the closing
   * animation and is called at its end.
   */
  onLeft?: (() => void) | null
  className?: string | undefined
  /** Stays in view below what scrolls. */
  footer?: ReactNode
  children: ReactNode
}

export function Sheet(props: SheetProps) {
  const { label, onClose, confirmClose, backStep, width = 580, sheetHeight = 'auto', zIndex = LAYERS.modal } = props
  const phone = useDeviceKind() === 'phone'
  const form: SheetForm = props.form ?? (phone ? 'sheet' : 'dialog')
  const panel = useRef<HTMLDivElement>(null)
  const body = useRef<HTMLDivElement>(null)
  const [dismissed, setDismissed] = useState(false)
  const leaving = dismissed || Boolean(props.onLeft)
  const [pull, setPull] = useState<number | null>(null)
  const done = useLatest(props.onLeft ?? onClose)
  const close = useLatest(() => (props.onLeft === undefined ? setDismissed(true) : onClose?.()))

  useFocusReturn(panel, () => panel.current?.querySelector<HTMLElement>('[autofocus]') ?? panel.current)
  useEffect(() => (leaving ? afterCloseAnimation(panel.current, () => done.current?.()) : undefined), [leaving, done])

  const dismissable = onClose !== undefined || confirmClose !== undefined
  const dismiss = () => {
    if (confirmClose) confirmClose()
    else if (onClose) close.current()
  }
  const leave = () => {
    const closes = props.onLeave?.() ?? true
    if (closes) dismiss()
    return closes
  }
  const stepOr = (end: () => unknown) => () => void (backStep?.() || leaving || end())
  useEscape(stepOr(dismiss), true, stepOr(leave))
  const settlePull = (distance: number, speed: number) => {
    const closes = pullDismisses(distance, panel.current?.offsetHeight ?? 400, speed)
    if (!closes || !leave() || confirmClose) setPull(null)
  }
  const pullable = form === 'sheet' && dismissable && !leaving
  useSheetPull(body, pullable, setPull, settlePull)
  useBarDrag(panel, pullable, setPull, settlePull)

  const hold = useMemo(() => ({ close: () => close.current(), form }), [close, form])
  return createPortal(
    <SheetContext value={hold}>
      <div
        className={`qm-scrim ${form} ${leaving ? 'closing' : ''} ${props.stacked ? 'stacked' : ''}`}
        style={{ zIndex }}
        onPointerDown={(event) => {
          if (event.target === event.currentTarget && event.button === 0 && !leaving) leave()
        }}
      >
        <div
          ref={panel}
          className={`qm-sheet ${form} ${sheetHeight} ${props.tone ?? ''} ${props.className ?? ''} ${leaving ? 'closing' : ''}`}
          role={form === 'alert' ? 'alertdialog' : 'dialog'}
          aria-modal="true"
          aria-label={label}
          tabIndex={-1}
          style={{
            ...(form === 'sheet' ? {} : { width }),
            ...(pull === null ? {} : { transform: `translateY(${pull}px)`, transition: 'none' }),
          }}
          onKeyDown={(event: KeyboardEvent<HTMLDivElement>) => cycleTab(event.nativeEvent, event.currentTarget)}
        >
          {form === 'sheet' && <span className="qm-grab" aria-hidden />}
          <div ref={body} className="qm-sheet-body">
            {props.children}
          </div>
          {props.footer && <div className="qm-sheet-foot">{props.footer}</div>}
        </div>
      </div>
    </SheetContext>,
    overlayPlace(),
  )
}

/** The bar at the top of a sheet. */
export function NavBar({ title, leading, trailing }: { title?: ReactNode; leading?: ReactNode; trailing?: ReactNode }) {
  return (
    <div className="qm-bar">
      <span className="qm-bar-side">{leading}</span>
      {title && <h2>{title}</h2>}
      <span className="qm-bar-side end">{trailing}</span>
    </div>
  )
}

export interface AlertAction {
  readonly label: string
  readonly kind: 'cancel' | 'primary' | 'danger' | 'tinted'
  readonly onClick: () => void
  readonly disabled?: boolean
}

interface AlertDialogProps {
  title: string
  message?: ReactNode
  /** Lines the texts up at the start in place of the middle. */
  leading?: boolean
  actions: readonly AlertAction[]
  /** Escape and a press beside the alert. */
  onCancel: () => void
  zIndex?: number
  /** Stands between the message and the actions. */
  children?: ReactNode
}

const variants = { cancel: 'quiet', tinted: 'tonal', primary: 'filled', danger: 'dangerText' } as const

/** A question of the touch forms. */
export function AlertDialog(props: AlertDialogProps) {
  const { title, message, leading, actions, onCancel, zIndex = LAYERS.modal + 20, children } = props
  const row = actions.length === 2 && actions.every((action) => action.label.length <= 12)
  return (
    <Sheet label={title} form="alert" width={340} zIndex={zIndex} onClose={onCancel}>
      <div className={`qm-alert ${leading ? 'leading' : ''}`}>
        <h2>{title}</h2>
        {message && <p>{message}</p>}
        {children}
        <div className={`qm-alert-actions ${row ? 'row' : ''}`}>
          {actions.map(({ label, kind, onClick, disabled }) => (
            <Button key={label} variant={variants[kind]} disabled={disabled ?? false} onClick={onClick}>
              {label}
            </Button>
          ))}
        </div>
      </div>
    </Sheet>
  )
}

/** The element that a dialog gives the focus to first. */
export const firstField = (panel: HTMLElement | null) =>
  panel?.querySelector<HTMLElement>('[autofocus], [data-autofocus]') ?? (panel && focusables(panel)[0])
