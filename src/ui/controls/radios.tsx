// One of several, as buttons beside each other. Tab reaches them once, at what is chosen; the arrow keys choose, as in the system's own
// radio buttons, and go round at the ends.
import type { ComponentProps, KeyboardEvent, ReactNode } from 'react'

interface RadiosProps<Id> extends Pick<ComponentProps<'div'>, 'ref' | 'className' | 'style' | 'aria-disabled'> {
  readonly label: string
  readonly options: readonly Id[]
  /** None is chosen when it is not among them. */
  readonly value: unknown
  /** Also for the one that is chosen already. */
  readonly onPick: (id: Id, how: 'press' | 'arrow') => void
  readonly draw: (id: Id) => ReactNode
  /** What else a button has, such as a name for screen readers. */
  readonly buttonOf?: (id: Id) => ComponentProps<'button'>
  /** Lies under the buttons. */
  readonly under?: ReactNode
  /** Follows the last one. */
  readonly children?: ReactNode
}

const steps: Readonly<Record<string, number>> = { ArrowRight: 1, ArrowDown: 1, ArrowLeft: -1, ArrowUp: -1 }

export function Radios<Id>(props: RadiosProps<Id>) {
  const { label, options, value, onPick, draw, buttonOf, under, children, ...group } = props
  const chosen = options.findIndex((id) => id === value)

  function onKeyDown(event: KeyboardEvent<HTMLElement>): void {
    const step = steps[event.key]
    const buttons = [...event.currentTarget.querySelectorAll<HTMLElement>('[role="radio"]:not(:disabled)')]
    // The choice may still be on its way through another window: the keys go on from the focus.
    const focused = buttons.indexOf(event.target as HTMLElement)
    if (!step || focused < 0 || event.altKey || event.ctrlKey || event.metaKey) return
    event.preventDefault()
    event.stopPropagation()
    const next = (focused + step + buttons.length) % buttons.length
    onPick(options[next]!, 'arrow')
    buttons[next]!.focus()
  }

  return (
    <div role="radiogroup" aria-label={label} onKeyDown={onKeyDown} {...group}>
      {under}
      {options.map((id, index) => (
        <button
          key={String(id)}
          type="button"
          role="radio"
          className="qm-ui"
          aria-checked={index === chosen}
          tabIndex={index === Math.max(chosen, 0) ? 0 : -1}
          onClick={() => onPick(id, 'press')}
          {...buttonOf?.(id)}
        >
          {draw(id)}
        </button>
      ))}
      {children}
    </div>
  )
}
