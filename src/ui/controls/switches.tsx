// Switches, check boxes and segmented controls.
import { type CSSProperties, type ReactNode, useLayoutEffect, useRef, useState } from 'react'
import { Icon, type IconName, KitIcon } from '../icons/icon.tsx'
import { Radios } from './radios.tsx'
import './switches.css'

interface SwitchProps {
  on: boolean
  onChange: (on: boolean) => void
  /** Its name for a screen reader, where no visible label belongs to it. */
  label?: string
  disabled?: boolean
}

export const Switch = (props: SwitchProps) => <Toggle {...props} look="qm-switch" />
export const FlatSwitch = (props: SwitchProps) => <Toggle {...props} look="kit-switch" />

/**
 * Keeps no state of its own: a click only reports the opposite of `on`, and the knob's side
 * changes once the owner passes the new value back.
 */
function Toggle({ on, onChange, label, disabled, look }: SwitchProps & { look: string }) {
  return (
    <button
      type="button"
      role="switch"
      className={`qm-ui ${look}`}
      aria-checked={on}
      aria-label={label}
      disabled={disabled}
      onClick={() => onChange(!on)}
    >
      <span className="qm-switch-knob" />
    </button>
  )
}

interface CheckProps {
  on: boolean
  onChange: (on: boolean) => void
  label: ReactNode
  /** Tooltip. */
  title?: string
  disabled?: boolean
}

/** A label with its switch, in the touch forms. */
export function LabeledSwitch({ on, onChange, label, title, disabled }: CheckProps) {
  // A button can be labelled by the `label` around it, so a click on the text also switches, and
  // the text names the switch. That is why no `label` is passed on to it.
  return (
    <label className="qm-labeled" title={title}>
      <span>{label}</span>
      <Switch on={on} onChange={onChange} disabled={disabled ?? false} />
    </label>
  )
}

/** A check box with its label, in the desktop windows. */
export function FlatCheck({ on, onChange, label, title, disabled }: CheckProps) {
  // The real input keeps the keyboard and screen reader behaviour; the box beside it is only a
  // picture of `on`, hence hidden from screen readers.
  return (
    <label className={`kit-check ${on ? 'on' : ''}`} title={title}>
      <input type="checkbox" checked={on} disabled={disabled} onChange={(event) => onChange(event.target.checked)} />
      <span className="kit-check-box" aria-hidden>
        {on && <KitIcon name="checkmark" size={11} />}
      </span>
      <span>{label}</span>
    </label>
  )
}

export interface SegmentOption<Id extends string | number> {
  readonly id: Id
  readonly title: string
  /**
   * Becomes the tooltip of the option's button.
   */
  readonly help?: string
  readonly icon?: IconName
  readonly disabled?: boolean
}

interface SegmentedProps<Id extends string | number> {
  options: readonly SegmentOption<Id>[]
  /** A value that is none of the options chooses none. */
  value: Id | null
  onChange: (id: Id) => void
  label: string
  /**
   * Disables every button, whatever the single options say.
   */
  disabled?: boolean
  style?: CSSProperties
}

export const Segmented = <Id extends string | number>(props: SegmentedProps<Id>) => (
  <Segments {...props} look="qm-seg" />
)
export const FlatSegmented = <Id extends string | number>(props: SegmentedProps<Id>) => (
  <Segments {...props} look="kit-seg" />
)

interface TouchSegmentedProps<Key extends string> {
  items: readonly ({ key: Key; label: string } & Pick<SegmentOption<Key>, 'icon' | 'disabled'>)[]
  value: Key | null
  label: string
  /** The low form in the bars. */
  mode?: boolean
  onPick: (key: Key) => void
}

/** The segmented control of the phone's bars and sheets. */
export function TouchSegmented<Key extends string>({ items, value, label, mode, onPick }: TouchSegmentedProps<Key>) {
  // Only `key` and `label` change their names here; `icon` and `disabled` pass through as they
  // are.
  const options = items.map(({ key, label: title, ...others }) => ({ id: key, title, ...others }))
  const look = `qm-seg ph-seg ${mode ? 'mode' : ''}`
  return <Segments options={options} value={value} label={label} onChange={onPick} look={look} />
}

function Segments<Id extends string | number>(props: SegmentedProps<Id> & { look: string }) {
  const { options, value, onChange, label, disabled, look, style } = props
  // The assertion holds because `Radios` calls back only with ids taken from these same options.
  // With two equal ids the first one's title would be used for both.
  const optionOf = (id: Id) => options.find((option) => option.id === id)!
  const group = useRef<HTMLDivElement>(null)
  // Null as long as nothing is measured or no option is chosen; then no thumb is drawn.
  const [thumb, setThumb] = useState<CSSProperties | null>(null)

  // The thumb takes the place of the chosen button, whatever the texts measure. It glides to another button, not with its own.
  useLayoutEffect(() => {
    const box = group.current
    if (!box) return
    // Measures the checked button in the DOM, which already carries the new `aria-checked` when a
    // layout effect runs. A button 60 wide that begins at 120 gives a width of 60 and
    // `translateX(120px)`.
    const settle = (glide?: 'glide') => {
      const button = box.querySelector<HTMLElement>('[aria-checked="true"]')
      const place = button && { width: button.offsetWidth, transform: `translateX(${button.offsetLeft}px)` }
      // An observer also calls back once right after `observe`. With the place unchanged the old
      // object has to stay: a new one with `transition: 'none'` would cut off the glide that has
      // just begun. Two missing places count as equal too.
      const stays = (before: CSSProperties | null) =>
        before?.width === place?.width && before?.transform === place?.transform
      // Without a checked button `place` is null, and the thumb goes away.
      setThumb((before) => (stays(before) ? before : place && (glide ? place : { ...place, transition: 'none' })))
    }
    // A new value or another number of options glides; a change of the group's size, which the
    // observer reports, moves the thumb at once.
    settle('glide')
    const watcher = new ResizeObserver(() => settle())
    watcher.observe(box)
    return () => watcher.disconnect()
  }, [value, options.length])

  // `Radios` also reports a press on the button that is chosen already, so `onPick` drops that one
  // and `onChange` hears of real changes only. The thumb is passed as `under`, which puts it
  // before the buttons in the group.
  return (
    <Radios
      ref={group}
      className={look}
      label={label}
      aria-disabled={disabled || undefined}
      style={style}
      options={options.map(({ id }) => id)}
      value={value}
      onPick={(id) => id !== value && onChange(id)}
      buttonOf={(id) => ({ title: optionOf(id).help, disabled: disabled || optionOf(id).disabled })}
      draw={(id) => {
        const { icon, title } = optionOf(id)
        return (
          <>
            {icon && <Icon name={icon} font={14} weight="semibold" />}
            <span data-text={title}>{title}</span>
          </>
        )
      }}
      under={thumb && <span className="qm-seg-thumb" style={thumb} aria-hidden />}
    />
  )
}
