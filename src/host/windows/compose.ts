// The window in which a planner is composed: one, over the planner.
import type { ComposeRequest } from '../../bridge/contract.ts'
import type { Host } from '../services/host.ts'
import { type CloseGuard, guardClosing } from './close-guard.ts'
import { centred, screenOf, showWhenLoaded } from './place.ts'
import { logViewEvents, viewAddress } from './view-loader.ts'

const size = { width: 1240, height: 820 }
const least = { width: 900, height: 640 }
const answerMs = 4000

export function serveComposeWindow({ bridge, clock, desktop, windows }: Host): void {
  // Both are set before anything is awaited, so that a second request sees the first one while it
  // still runs.
  let shown = ''
  let loading = false
  let guard: CloseGuard | null = null

  async function open(request: ComposeRequest): Promise<void> {
    if (request.mode === 'edit' && !request.bookId) return
    // Leaves out what is not given and keeps a step of 0 as text: edit, book b1 and step 0 give
    // mode "edit", bookId "b1" and step "0".
    const query = Object.fromEntries(
      Object.entries({ mode: request.mode, bookId: request.bookId, step: request.step?.toString() }).filter(
        (entry): entry is [string, string] => entry[1] !== undefined && entry[1] !== null,
      ),
    )
    const view = viewAddress('compose', query)
    const there = windows.of('compose')
    if (there) {
      // What the user has begun there is not thrown away for another request.
      if (JSON.stringify(query) !== shown && !guard?.on && !loading) {
        shown = JSON.stringify(query)
        loading = true
        await there.load(view)
      }
      return windows.bringUp('compose')
    }
    const planner = windows.of('main')
    // While the first window opens, it may not be found by its name yet; without this check a
    // second request could open another.
    if (loading || !planner) return
    loading = true
    shown = JSON.stringify(query)
    const area = screenOf(desktop, planner).workArea
    try {
      const window = await desktop.windows.open({
        view,
        parent: planner,
        modal: true,
        bounds: centred(size, area),
        limits: { least },
        look: { frame: false, background: '#F4F2ED' },
      })
      logViewEvents(window, 'compose')
      guard = guardClosing(window, {
        clock,
        waitMs: answerMs,
        askPage: () => bridge.push(window, 'compose.onCloseRequest'),
        // The page does not answer: the next press closes the window.
        late: () => void (guard && (guard.on = false)),
      })
      // Until the page turns the guard on, a press on the close button closes the window without a
      // question, and another request may load over it.
      guard.on = false
      window.on('loaded', () => void (loading = false))
      window.on('loadFailed', () => void (loading = false))
      window.on('closed', () => {
        guard = null
        loading = false
      })
      showWhenLoaded(window)
    } catch (error) {
      // Otherwise a failed opening would leave this set, and each later request would end at the
      // check above without a window.
      loading = false
      throw error
    }
  }

  bridge.serve({
    'compose.open': (_, request) => open(request),
    'compose.guard'(_, on) {
      if (!guard) return
      guard.on = on
      // Any answer also ends a question that is pending. If the page answers 1000 ms after the
      // press, the timer of 4000 ms stops and cannot turn the guard off; without a pending
      // question this does nothing.
      guard.stay()
    },
    'compose.close': ({ window }) => window.destroy(),
    'compose.onCloseRequest': () => {},
  })
}
