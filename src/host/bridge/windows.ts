// Which window shows which view.
import type { ViewName } from '../../bridge/records.ts'
import type { Desktop, DesktopWindow } from '../desktop/contract.ts'
import { isAppLocked } from '../lock/gate.ts'

export class ViewWindows {
  readonly #desktop: Desktop
  readonly #putAway = new WeakSet<DesktopWindow>()

  constructor(desktop: Desktop) {
    this.#desktop = desktop
  }

  all(): DesktopWindow[] {
    return this.#desktop.windows.all()
  }

  /** The window of a view; null while there is none. */
  of(view: ViewName): DesktopWindow | null {
    return this.all().find((window) => window.view() === view) ?? null
  }

  /** Hides a window, also from the task bar, until it is brought up. */
  putAway(window: DesktopWindow): void {
    this.#putAway.add(window)
    window.setLayer({ offTaskbar: true })
    window.hide()
    const stop = window.on('shown', () => {
      stop()
      this.#putAway.delete(window)
      window.setLayer({ offTaskbar: false })
    })
  }

  isPutAway(view: ViewName): boolean {
    const window = this.of(view)
    return window !== null && this.#putAway.has(window)
  }

  /**
   * Brings the window of a view up, from the task bar too, and gives it the focus. One that the lock keeps hidden stays so.
   */
  bringUp(view: ViewName): void {
    const window = this.of(view)
    if (!window || (isAppLocked() && !window.state().visible && !this.#putAway.has(window))) return
    if (window.state().minimized) window.restore()
    window.show()
    window.focus()
  }
}
