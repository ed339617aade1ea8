// The border round a part of a window: a page's face, one of its layers, an overlay, a pane.
import { Component, type ContextType, createContext, type ReactNode, Suspense } from 'react'

/** Hears of every part below it that fails. */
export const FailureListener = createContext<((error: unknown) => void) | null>(null)

interface BoundaryProps {
  /** Names the part in the log. */
  readonly name: string
  /** Stands in the place of a part that failed; by default nothing does. */
  readonly fallback?: ReactNode
  /** When this changes, a part that failed is tried again: the next page may well be sound. */
  readonly retryOn?: unknown
  readonly children: ReactNode
}

interface BoundaryState {
  readonly failed: boolean
  readonly retryOn: unknown
}

/**
 * A mistake inside, or code that does not load, is logged and stops this part alone. Without a border React would take down the
 * whole window, and with it the services that save what was written.
 */
export class Boundary extends Component<BoundaryProps, BoundaryState> {
  static override contextType = FailureListener
  declare context: ContextType<typeof FailureListener>
  override state = { failed: false, retryOn: this.props.retryOn }

  static getDerivedStateFromError() {
    return { failed: true }
  }

  static getDerivedStateFromProps({ retryOn }: BoundaryProps, state: BoundaryState) {
    return Object.is(retryOn, state.retryOn) ? null : { failed: false, retryOn }
  }

  override componentDidCatch(error: unknown) {
    console.error(`[view] ${this.props.name} could not be drawn`, error)
    this.context?.(error)
  }

  override render() {
    return this.state.failed ? this.props.fallback : <Suspense>{this.props.children}</Suspense>
  }
}
