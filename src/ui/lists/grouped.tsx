// Lists of the touch forms: cells in groups on a tinted ground.
import type { CSSProperties, ReactNode } from 'react'
import { Icon, type IconName, Spinner } from '../icons/icon.tsx'
import './lists.css'

export type RowTone = 'error' | 'warning'

export interface SectionHeadProps {
  title: ReactNode
  /** Small text behind the title, such as a count. */
  trailing?: ReactNode
  /** A button at the end. */
  action?: ReactNode
}

export const SectionHead = (props: SectionHeadProps) => <Head {...props} look="qm-head" />
export const FlatSectionHead = (props: SectionHeadProps) => <Head {...props} look="kit-head" />

const Head = ({ title, trailing, action, look }: SectionHeadProps & { look: string }) => (
  <div className={look}>
    <h3>{title}</h3>
    {trailing !== undefined && trailing !== null && <span className="qm-head-trailing">{trailing}</span>}
    {action && <span className="qm-head-action">{action}</span>}
  </div>
)

interface BoxProps {
  children: ReactNode
  style?: CSSProperties
}

export const Group = ({ children, style }: BoxProps) => (
  <div className="qm-group" style={style}>
    {children}
  </div>
)

/** A white card for the rows of a desktop window. */
export const FlatCard = ({ children, style }: BoxProps) => (
  <div className="kit-card" style={style}>
    {children}
  </div>
)

export const Footer = ({ children, style }: BoxProps) => (
  <p className="qm-footer" style={style}>
    {children}
  </p>
)
export const FlatFooter = ({ children, style }: BoxProps) => (
  <p className="kit-footer" style={style}>
    {children}
  </p>
)

interface SectionProps extends Partial<SectionHeadProps> {
  footer?: ReactNode
  children: ReactNode
}

export function Section({ title, trailing, action, footer, children }: SectionProps) {
  return (
    <section className="qm-section">
      {title !== undefined && <SectionHead title={title} trailing={trailing} action={action} />}
      <Group>{children}</Group>
      {footer && <Footer>{footer}</Footer>}
    </section>
  )
}

export interface RowProps {
  children: ReactNode
  /** Makes the whole row a button. */
  onClick?: () => void
  /** Its name for a screen reader. */
  label?: string
  /** The row leads on to another page. */
  chevron?: boolean
  /** The row opens and closes what follows it. */
  expanded?: boolean
  /** No line below; the last row of a card never has one. */
  last?: boolean
  disabled?: boolean
  style?: CSSProperties
}

export const Row = (props: RowProps) => <Cell {...props} look="qm-row" />
export const FlatRow = (props: RowProps) => <Cell {...props} look="kit-row" />

function Cell({
  children,
  onClick,
  label,
  chevron,
  expanded,
  last,
  disabled,
  style,
  look,
}: RowProps & { look: string }) {
  const className = `${look} ${last ? 'last' : ''}`
  const content = (
    <>
      {children}
      {(chevron || expanded !== undefined) && (
        <span className={`qm-row-chevron ${expanded ? 'open' : ''}`}>
          <Icon name="chevronRight" font={12} weight="semibold" />
        </span>
      )}
    </>
  )
  if (!onClick)
    return (
      <div className={className} style={style} aria-label={label} role={label ? 'group' : undefined}>
        {content}
      </div>
    )
  return (
    <button
      type="button"
      className={`qm-ui ${className} pressable`}
      style={style}
      aria-label={label}
      aria-expanded={expanded}
      disabled={disabled}
      onClick={onClick}
    >
      {content}
    </button>
  )
}

export interface RowTextProps {
  title: ReactNode
  detail?: ReactNode
  tone?: RowTone
}

export const RowText = (props: RowTextProps) => <RowWords {...props} look="qm-row-text" />
export const FlatRowText = (props: RowTextProps) => <RowWords {...props} look="kit-row-text" />

const RowWords = ({ title, detail, tone, look }: RowTextProps & { look: string }) => (
  <span className={look}>
    <span>{title}</span>
    {detail && <small className={tone}>{detail}</small>}
  </span>
)

export const RowValue = ({ children }: { children: ReactNode }) => <span className="qm-row-value">{children}</span>

interface ActionRowProps {
  icon?: IconName
  label: ReactNode
  /** What a screen reader says in place of the label. */
  spoken?: string
  onClick: () => void
  disabled?: boolean
  busy?: boolean
  danger?: boolean
}

/** A row that does something, in the colour of a button. */
export function ActionRow({ icon, label, spoken, onClick, disabled, busy, danger }: ActionRowProps) {
  return (
    <button
      type="button"
      className={`qm-ui qm-row pressable qm-action ${danger ? 'danger' : ''}`}
      disabled={disabled || busy}
      aria-label={spoken}
      aria-busy={busy || undefined}
      onClick={onClick}
    >
      {busy ? <Spinner size={18} /> : icon && <Icon name={icon} font={16} weight="medium" />}
      <span className="qm-row-text">{label}</span>
    </button>
  )
}
