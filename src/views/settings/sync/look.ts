// The steps of the sync pane are written once, out of these blocks. The desktop and the touch forms each draw them their own way.
import type { ComponentType, ReactNode } from 'react'
import type { PaneText } from '../../../core/sync/pane/texts.ts'
import type { PairFlow } from '../../../core/sync/view.ts'
import type { IconName } from '../../../ui/icons/icon.tsx'
import type { CodeInputProps } from './code-input.tsx'

export type Tone = 'info' | 'ok' | 'warn' | 'error'

export interface StepAction {
  readonly label: string
  readonly onClick: () => void
  /** `back` stands apart from the others. `close` is left out where a sheet has a close control of its own. */
  readonly role?: 'primary' | 'danger' | 'back' | 'close'
  readonly icon?: IconName
  readonly disabled?: boolean
  readonly busy?: boolean
  readonly focused?: boolean
}

export interface FieldProps extends CodeInputProps {
  readonly label: string
  /** Stands below it. */
  readonly note?: ReactNode
  /** In pixels, where it is not to fill its line. */
  readonly width?: number
}

export interface NoticeProps {
  readonly tone: Tone
  readonly icon?: IconName | undefined
  readonly title: string
  readonly actions?: ReactNode
  readonly children?: ReactNode
}

export interface PairOfferProps {
  readonly flow: PairFlow
  /** The QR code or the eight symbols. */
  readonly offer: ReactNode
  readonly countdown: ReactNode
  readonly steps: ReactNode
  readonly onMode: (mode: PairFlow['mode']) => void
}

export interface SyncLook {
  readonly touch: boolean
  readonly text: PaneText
  /** A text of the controller, in this form's words. */
  readonly said: (text: string) => string
  /** This very device, for the form that starts a group on it. */
  readonly device: () => { readonly icon: IconName; readonly start: string; readonly startHow: string }
  readonly Field: ComponentType<FieldProps>
  readonly Actions: ComponentType<{ readonly actions: readonly StepAction[] }>
  readonly PairOffer: ComponentType<PairOfferProps>
}
