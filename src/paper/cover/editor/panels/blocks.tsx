// The plain pieces that the panels of the cover editor are laid out with.
import type { CSSProperties, HTMLAttributes, MouseEventHandler, ReactNode } from 'react'
import { type IconName, KitIcon } from '../../../../ui/icons/icon.tsx'
import { Radios } from '../../../../ui/controls/radios.tsx'
import './panels.css'

interface SectionProps {
  readonly label?: string
  /** At the right of the label. */
  readonly aside?: ReactNode
  readonly hint?: ReactNode
  /** Takes the whole width where sections stand side by side. */
  readonly wide?: boolean
  readonly children?: ReactNode
}

export function PanelSection({ label, aside, hint, wide, children }: SectionProps) {
  return (
    <section className={wide ? 'ce-section wide' : 'ce-section'}>
      {label && (
        <div className="ce-label">
          <h3>{label}</h3>
          {aside}
        </div>
      )}
      {children}
      {hint && <p className="ce-hint">{hint}</p>}
    </section>
  )
}

interface IconButtonProps {
  readonly icon: IconName
  readonly label: string
  readonly title?: string | undefined
  readonly disabled?: boolean
  readonly mirrored?: boolean
  readonly onClick: MouseEventHandler<HTMLButtonElement>
}

export function IconButton({ icon, label, title = label, mirrored, ...rest }: IconButtonProps) {
  return (
    <button type="button" className="qm-ui ce-icon" aria-label={label} title={title} {...rest}>
      <KitIcon name={icon} size={17} style={mirrored ? { scale: '-1 1' } : undefined} />
    </button>
  )
}

interface ChoiceProps<Value> {
  readonly label: string
  readonly values: readonly Value[]
  /** None is chosen when it is not among them. */
  readonly value: unknown
  readonly name: (value: Value) => string
  /** Also for the one that is chosen already. */
  readonly onPick: (value: Value) => void
}

interface PanelRadiosProps<Value> extends ChoiceProps<Value> {
  readonly className: string
  readonly style?: CSSProperties
  readonly draw?: (value: Value) => ReactNode
  /** Follows the last one. */
  readonly children?: ReactNode
}

export const PanelRadios = <Value,>({ values, name, draw = name, ...rest }: PanelRadiosProps<Value>) => (
  <Radios
    options={values}
    buttonOf={(value) => ({ 'aria-label': name(value), title: name(value) })}
    draw={draw}
    {...rest}
  />
)

export const PanelSegmented = <Value,>(props: Omit<PanelRadiosProps<Value>, 'className'>) => (
  <PanelRadios {...props} className="ce-seg" />
)

const cellsOf = (cell: number) => ({ '--ce-cell': `${cell}px` }) as CSSProperties

/** A choice among pictures with their names below, in columns of at least `cell` pixels. */
export function PanelTiles<Value>({
  cell,
  picture,
  ...choice
}: ChoiceProps<Value> & { cell: number; picture: (value: Value) => ReactNode }) {
  return (
    <PanelRadios
      {...choice}
      className="ce-grid ce-tiles"
      style={cellsOf(cell)}
      draw={(value) => (
        <>
          <span className="ce-pic">{picture(value)}</span>
          {choice.name(value)}
        </>
      )}
    />
  )
}

export const PanelGrid = ({ cell, children }: { cell: number; children: ReactNode }) => (
  <div className="ce-grid" style={cellsOf(cell)}>
    {children}
  </div>
)

/** A square picture that does something when it is pressed. */
export const PictureButton = (props: HTMLAttributes<HTMLButtonElement>) => (
  <button type="button" className="qm-ui ce-square" data-once="" {...props} />
)

export function PanelCheck({ label, on, onChange }: { label: string; on: boolean; onChange: (on: boolean) => void }) {
  return (
    <label className="ce-check">
      <input type="checkbox" checked={on} onChange={({ target }) => onChange(target.checked)} />
      {label}
    </label>
  )
}
