// Dialogs of the desktop windows, and the questions that every form asks in its own way.
import { type CSSProperties, type ReactNode, useEffect, useId, useRef } from 'react'
import { createPortal } from 'react-dom'
import { translate } from '../../core/texts/translate.ts'
import { KitButton } from '../controls/buttons.tsx'
import { LAYERS } from '../look/layers.ts'
import { safePadding } from '../look/safe-area.ts'
import { isTouchForm } from '../state/device.ts'
import { answerPanelKey, overlayPlace, pressAway, useEscape, useFocusReturn } from './floating.tsx'
import { AlertDialog, firstField, Sheet } from './sheet.tsx'

interface DeskModalProps {
  children: ReactNode
  onClose: () => void
  /** A form takes what it holds before it is closed by a press beside it or the way back. False keeps it open. */
  onLeave?: () => boolean
  width?: number
  label?: string
  labelledBy?: string
  role?: 'dialog' | 'alertdialog'
  zIndex?: number
  style?: CSSProperties
}

/** The open dialogs, newest last: only the newest keeps the Tab key inside itself. */
export const openDeskModals: HTMLElement[] = []

/**
 * What comes and goes in a dialog that is in use moves nothing that lies above it; nor the buttons below, where what stands between them
 * scrolls and takes the height that is `--held`.
 */
function holdPlace({ currentTarget: panel }: { readonly currentTarget: HTMLElement }): void {
  const backdrop = panel.parentElement!
  const above = panel.offsetTop - parseFloat(getComputedStyle(backdrop).paddingTop)
  backdrop.style.setProperty('--above', `0 1 ${above}px`)
  panel.style.setProperty('--held', `${panel.offsetHeight}px`)
}

export function DeskModal(props: DeskModalProps) {
  const { children, onClose, width = 520, label, labelledBy, role = 'dialog', zIndex = LAYERS.modal, style } = props
  const panel = useRef<HTMLDivElement>(null)
  useFocusReturn(panel, () => firstField(panel.current) ?? panel.current)
  const leave = () => void ((props.onLeave?.() ?? true) && onClose())
  useEscape(onClose, true, leave)
  useEffect(() => {
    const own = panel.current
    if (!own) return
    openDeskModals.push(own)
    const onKey = (event: KeyboardEvent) => {
      if (openDeskModals.at(-1) === own) answerPanelKey(event, own)
    }
    addEventListener('keydown', onKey)
    return () => {
      removeEventListener('keydown', onKey)
      openDeskModals.splice(openDeskModals.indexOf(own), 1)
    }
  }, [])
  return createPortal(
    <div
      className="kit-backdrop"
      style={{ zIndex, padding: safePadding(16) }}
      onPointerDown={(event) => event.target === event.currentTarget && event.button === 0 && pressAway(event, leave)}
    >
      <div
        ref={panel}
        className={isTouchForm() ? 'kit-modal touch' : 'kit-modal'}
        role={role}
        aria-modal="true"
        aria-label={label}
        aria-labelledby={labelledBy}
        tabIndex={-1}
        style={{ width, ...style }}
        onPointerDownCapture={holdPlace}
        onKeyDownCapture={holdPlace}
      >
        {children}
      </div>
    </div>,
    overlayPlace(),
  )
}

export interface ConfirmDialogProps {
  title: string
  message?: ReactNode
  confirmLabel: string
  cancelLabel?: string
  /** The answer destroys something. */
  danger?: boolean
  /** Enter cancels. */
  cancelIsDefault?: boolean
  onConfirm: () => void
  onCancel: () => void
  zIndex?: number
}

export function DeskConfirmDialog(props: ConfirmDialogProps) {
  const { title, message, confirmLabel, cancelLabel = translate('취소'), danger, cancelIsDefault } = props
  const heading = useId()
  const buttons = [
    <KitButton key="cancel" autoFocus={cancelIsDefault ?? false} onClick={props.onCancel}>
      {cancelLabel}
    </KitButton>,
    <KitButton
      key="confirm"
      kind={danger ? 'danger' : 'primary'}
      autoFocus={!cancelIsDefault}
      onClick={props.onConfirm}
    >
      {confirmLabel}
    </KitButton>,
  ]
  return (
    <DeskModal
      role="alertdialog"
      width={400}
      labelledBy={heading}
      zIndex={props.zIndex ?? LAYERS.modal + 20}
      onClose={props.onCancel}
    >
      <div className="kit-confirm">
        <h2 id={heading}>{title}</h2>
        {message && <p>{message}</p>}
        <div className="kit-confirm-actions">{buttons}</div>
      </div>
    </DeskModal>
  )
}

/** A question with two answers. Escape and a press beside it cancel. */
export function ConfirmDialog(props: ConfirmDialogProps) {
  if (!isTouchForm()) return <DeskConfirmDialog {...props} />
  const { title, message, confirmLabel, cancelLabel = translate('취소'), danger, onConfirm, onCancel, zIndex } = props
  return (
    <AlertDialog
      title={title}
      message={message}
      onCancel={onCancel}
      {...(zIndex === undefined ? {} : { zIndex })}
      actions={[
        { label: cancelLabel, kind: 'cancel', onClick: onCancel },
        { label: confirmLabel, kind: danger ? 'danger' : 'primary', onClick: onConfirm },
      ]}
    />
  )
}

interface KitSheetProps {
  label: string
  onClose: () => void
  onLeave?: () => boolean
  width?: number
  children: ReactNode
}

/** A dialog on the desktop, a tall sheet on the touch forms. */
export function KitSheet({ width = 520, children, ...rest }: KitSheetProps) {
  if (isTouchForm())
    return (
      <Sheet {...rest} className="kit-sheet" width={Math.max(width, 480)} sheetHeight="tall">
        {children}
      </Sheet>
    )
  return (
    <DeskModal {...rest} width={width}>
      {children}
    </DeskModal>
  )
}
