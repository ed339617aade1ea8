import { Component, type ReactNode } from 'react'

/** One layer of a page. A mistake in it is logged once and leaves the rest of the page usable. */
export class PaperLayer extends Component<{ name: string; children: ReactNode }, { failed: boolean }> {
  override state = { failed: false }

  static getDerivedStateFromError() {
    return { failed: true }
  }

  override componentDidCatch(error: unknown) {
    console.error(`[paper] ${this.props.name} could not be drawn`, error)
  }

  override render() {
    return this.state.failed ? null : this.props.children
  }
}
