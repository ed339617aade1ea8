// One of several, as the editor offers its aspects, frames and tones.
import type { ReactNode } from 'react'
import { radioKeys, radioTabIndex } from '../../../ui/input/radio-keys.ts'

interface ChoicesProps<Value> {
  readonly label: string
  readonly className: string
  readonly values: readonly Value[]
  /**
   * Null when none of the values applies; no choice is then checked.
   */
  readonly chosen: Value | null
  readonly nameOf: (value: Value) => string
  readonly onChoose: (value: Value) => void
  /** The face of a choice; its name without it. */
  readonly children?: (value: Value) => ReactNode
}

/**
 * `Value` extends string because each value is also the React key of its button, so `values` must
 * hold no duplicates. The name is set as `aria-label` even when `children` draws the face, so a
 * choice shown as a picture can still be read out.
 */
export function Choices<Value extends string>({
  label,
  className,
  values,
  chosen,
  nameOf,
  onChoose,
  children = nameOf,
}: ChoicesProps<Value>) {
  // This is -1 when nothing is chosen. The key handler and the tab index get it as it is.
  const at = values.findIndex((value) => value === chosen)
  return (
    <div
      role="radiogroup"
      aria-label={label}
      className={className}
      onKeyDown={(event) => radioKeys(event, at, (index) => onChoose(values[index]!))}
    >
      {values.map((value, index) => (
        <button
          key={value}
          type="button"
          role="radio"
          className="qm-ui"
          aria-label={nameOf(value)}
          aria-checked={index === at}
          tabIndex={radioTabIndex(index, at)}
          onClick={() => onChoose(value)}
        >
          {children(value)}
        </button>
      ))}
    </div>
  )
}
