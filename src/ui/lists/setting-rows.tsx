// What most settings are made of, in both looks: a section of rows, and a row for a switch, a choice or a value.
import type { ReactNode, Ref } from 'react'
import { translate } from '../../core/texts/translate.ts'
import { KitFooter, KitOption, KitRow, KitRowText, KitSection, KitSectionHead, KitSwitch } from '../adaptive.tsx'
import { Icon } from '../icons/icon.tsx'
import { Row, RowText, type RowTextProps, type SectionHeadProps } from './grouped.tsx'
import './setting-rows.css'

interface SettingsSectionProps extends Partial<SectionHeadProps> {
  readonly footer?: ReactNode
  /** What it holds are cards of their own, not rows of one. */
  readonly bare?: boolean
  readonly children: ReactNode
}

export function SettingsSection({ title, trailing, action, footer, bare, children }: SettingsSectionProps) {
  return (
    <section>
      {title !== undefined && <KitSectionHead title={title} trailing={trailing} action={action} />}
      {bare ? children : <KitSection>{children}</KitSection>}
      {footer && <KitFooter>{footer}</KitFooter>}
    </section>
  )
}

/** A row of several controls. */
export const SettingsRowLine = ({ wrap = false, children }: { wrap?: boolean; children: ReactNode }) => (
  <KitRow>
    <div className={`sr-line ${wrap ? 'wrap' : ''}`}>{children}</div>
  </KitRow>
)

interface SwitchRowProps extends RowTextProps {
  readonly title: string
  readonly on: boolean
  readonly onChange: (on: boolean) => void
  readonly disabled?: boolean
}

export const SwitchRow = ({ on, onChange, disabled = false, ...words }: SwitchRowProps) => (
  <KitRow>
    <KitRowText {...words} />
    <KitSwitch on={on} label={words.title} disabled={disabled} onChange={onChange} />
  </KitRow>
)

interface OptionsRowProps<Id extends string | number> extends RowTextProps {
  readonly title: string
  /** The name of the choice for a screen reader, where it is not the title. */
  readonly label?: string
  readonly options: readonly Id[]
  readonly nameOf: (id: Id) => string
  /** Tooltip. */
  readonly helpOf?: (id: Id) => string
  readonly value: Id | null
  readonly onChange: (id: Id) => void
  readonly disabled?: boolean
}

/** A choice between a few pills; they move below the words where the row is too narrow for both. */
export function OptionsRow<Id extends string | number>(props: OptionsRowProps<Id>) {
  const { label, options, nameOf, helpOf, value, onChange, disabled = false, ...words } = props
  return (
    <SettingsRowLine wrap>
      <KitRowText {...words} />
      <div className="sr-options" role="group" aria-label={label ?? words.title}>
        {options.map((id) => (
          <KitOption
            key={id}
            title={nameOf(id)}
            help={helpOf?.(id)}
            on={id === value}
            disabled={disabled}
            onClick={() => onChange(id)}
          />
        ))}
      </div>
    </SettingsRowLine>
  )
}

export const ValueRow = ({ children, ...words }: RowTextProps & { children: ReactNode }) => (
  <KitRow>
    <KitRowText {...words} />
    <span className="sr-value">{children}</span>
  </KitRow>
)

interface CheckedRowProps extends RowTextProps {
  /** What a screen reader says of it. */
  readonly label: string
  readonly on: boolean
  readonly onClick: () => void
  /** Stands before the words. */
  readonly children?: ReactNode
}

/** One of several rows of the touch forms, of which the chosen one is ticked. */
export const CheckedRow = ({ label, on, onClick, children, ...words }: CheckedRowProps) => (
  <Row label={on ? label + translate(', 선택됨') : label} onClick={onClick}>
    {children}
    <RowText {...words} />
    {on && <Icon name="checkmark" font={16} weight="semibold" style={{ color: 'var(--qm-accent)' }} />}
  </Row>
)

/** What went wrong, below the section that it belongs to; nothing while all is well. */
export const ErrorLine = ({ children, ref }: { children: ReactNode; ref?: Ref<HTMLParagraphElement> }) =>
  children ? (
    <p ref={ref} className="sr-error" role="alert">
      {children}
    </p>
  ) : null
