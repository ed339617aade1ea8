// What the ledger's dialogs are built from.
import { type ComponentProps, type CSSProperties, type ReactNode, useRef, useState } from 'react'
import { formatCents, type WhyUnread, whyUnread } from '../../../core/ledger/money.ts'
import { ledgerText } from '../../../core/ledger/texts.ts'
import type { DayKey } from '../../../core/records/types.ts'
import { usePlanner } from '../../../store/planner-store.ts'
import { FlatDateChip } from '../../../ui/controls/dates.tsx'
import { useUnreadTold } from '../../../ui/controls/unread.ts'
import { KitIcon } from '../../../ui/icons/icon.tsx'
import { HOLDS_VALUE } from '../../../ui/input/values.ts'
import { usePending } from '../../fields/pending.ts'
import { useLedgerMoney } from '../use-ledger.ts'

export interface DialogProps {
  /** The planner that it writes into. */
  readonly book: string
  readonly onClose: () => void
}

export function DialogHead(props: { kicker: ReactNode; title: string; onClose: () => void; children?: ReactNode }) {
  return (
    <header className="ld-head">
      <div>
        <small>{props.kicker}</small>
        <h2>{props.title}</h2>
        {props.children}
      </div>
      <button type="button" className="qm-ui ld-close" aria-label={ledgerText('close')} onClick={props.onClose}>
        <KitIcon name="xmark" size={13} />
      </button>
    </header>
  )
}

export function LedgerFormRow({ label, children }: { label: string; children: ReactNode }) {
  return (
    <div className="ld-row" role="group" aria-label={label}>
      <span>{label}</span>
      <div>{children}</div>
    </div>
  )
}

export const Alert = ({ text }: { text: string }) => (
  <p className="ld-alert" role="alert">
    <KitIcon name="exclamationCircleFill" size={15} />
    {text}
  </p>
)

/** What a field of a row has refused, on the line below that row: nothing has to make way for it. */
export const RowFault = ({ text }: { text: string }) => (
  <p className="ld-fault" role="alert">
    {text}
  </p>
)

interface ChipProps {
  /** By which it is found. */
  readonly name: string
  readonly children: ReactNode
  readonly onPress: () => void
  /** Absent on a chip that unfolds a picker. */
  readonly chosen?: boolean
  readonly unfolded?: boolean
  readonly ink?: string
  readonly dot?: string
}

export function LedgerChip({ name, children, onPress, chosen, unfolded, ink, dot }: ChipProps) {
  return (
    <button
      type="button"
      className="qm-ui ld-chip"
      role={chosen === undefined ? undefined : 'radio'}
      aria-checked={chosen}
      aria-expanded={unfolded}
      data-ledger-sub-chip={name}
      style={{ '--chip': ink } as CSSProperties}
      onClick={onPress}
    >
      {dot && <i style={{ background: dot }} />}
      {children}
      {unfolded !== undefined && <KitIcon name="chevronDown" size={10} />}
    </button>
  )
}

/** Empty for no day. */
export function DateField(props: {
  label: string
  value: DayKey
  from?: DayKey
  placeholder: string
  onChange: (day: DayKey) => void
  onEnter?: () => void
}) {
  const { label, onChange, ...shown } = props
  return <FlatDateChip {...shown} ariaLabel={label} onChange={onChange} onClear={() => onChange('')} />
}

interface SettingFieldProps extends ComponentProps<'input'> {
  readonly stored: string
  /** Only when the person has changed the text. Afterwards the field shows what is stored. */
  readonly onCommit: (text: string) => void
  readonly onLeft?: () => void
}

export function SettingField({ stored, onCommit, onLeft, ...passed }: SettingFieldProps) {
  const write = (text: string) => text.trim() !== stored && onCommit(text.trim())
  const { shown, change, commit } = usePending(stored, write, usePlanner())
  return (
    <input
      className="qm-ui kit-field"
      spellCheck={false}
      value={shown}
      onChange={({ target }) => change(target.value)}
      onBlur={() => {
        commit()
        onLeft?.()
      }}
      {...passed}
    />
  )
}

interface AmountFieldProps extends ComponentProps<'input'> {
  readonly amount: number | null
  /** Null for what is no amount. */
  readonly read: (text: string) => number | null
  readonly onAmount: (amount: number) => void
  readonly onUnread: () => void
}

/** The planner may be saved between two digits. What cannot be read in the end leaves the amount that stood there, and no part of itself. */
export function AmountField({ amount, read, onAmount, onUnread, ...passed }: AmountFieldProps) {
  const stored = amount ?? 0
  const typing = useRef<{ readonly before: number; given: number } | null>(null)
  const { currency } = useLedgerMoney()
  const [unread, setUnread] = useState<WhyUnread | null>(null)
  const [isLeft, setLeft] = useState(false)
  const field = useRef<HTMLInputElement>(null)
  useUnreadTold(field, unread && !isLeft ? ledgerText(unread) : undefined)
  const write = (text: string) => {
    const own = (typing.current ??= { before: stored, given: stored })
    // Somebody else may have set it meanwhile.
    const next = read(text) ?? (stored === own.given ? own.before : stored)
    own.given = next
    if (next !== stored) onAmount(next)
  }
  return (
    <>
      <SettingField
        ref={field}
        inputMode="decimal"
        {...HOLDS_VALUE}
        stored={stored ? formatCents(stored) : ''}
        onCommit={write}
        onInput={({ currentTarget: { value } }) => {
          setUnread(read(value) === null ? whyUnread(value, currency) : null)
          setLeft(false)
        }}
        onLeft={() => {
          typing.current = null
          setLeft(true)
          if (unread && !isLeft) onUnread()
        }}
        {...passed}
      />
      {unread && isLeft && <RowFault text={ledgerText(unread)} />}
    </>
  )
}
