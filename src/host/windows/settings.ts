// The settings window: one, beside the planner.
import { translate } from '../../core/texts/translate.ts'
import type { DesktopWindow } from '../desktop/contract.ts'
import { isAppLocked } from '../lock/gate.ts'
import type { Bus } from '../services/bus.ts'
import type { Host } from '../services/host.ts'
import { belowTitleBar, centred, screenOf, showWhenLoaded } from './place.ts'
import { logViewEvents, viewAddress } from './view-loader.ts'

const size = { width: 760, height: 560 }
const least = { width: 680, height: 460 }

/**
 * Both flags live in this closure, not on a window, so they outlast the one they were set for.
 */
export function serveSettingsWindow({ bridge, desktop, windows }: Host, bus: Bus): void {
  /** While the page loads it hears nothing: the pane asked for last waits. */
  let loading: { pane?: string } | null = null
  /** A recovery code is shown that nobody has written down yet. */
  let guarded = false

  async function open(pane?: string): Promise<void> {
    // No second window is opened meanwhile. A call without a pane keeps the one asked for earlier:
    // 'a', then 'b', then none leaves 'b'.
    if (loading) return void (loading.pane = pane ?? loading.pane)
    const there = windows.of('settings')
    if (there) {
      if (pane) bus.tell(there, 'settings.pane', pane)
      return windows.bringUp('settings')
    }
    // Set before the await, so that a call during the opening finds it. The first pane travels in
    // the view address, so `asked` holds only later ones.
    const asked: { pane?: string } = (loading = {})
    const planner = windows.of('main')
    // A work area of 1920 by 1040 at 0, 0 becomes 1000 high from y 40; without a planner the
    // window then lies at x 580, y 260.
    const area = belowTitleBar(screenOf(desktop, planner).workArea)
    try {
      const window = await desktop.windows.open({
        view: viewAddress('settings', pane ? { pane } : {}),
        title: translate('Quillmoor 설정'),
        parent: planner ?? undefined,
        bounds: centred(size, planner?.bounds() ?? area, area),
        limits: { least },
        look: { background: '#F6F4EF' },
      })
      // A guard left on by an earlier window would otherwise make this one ask before closing.
      guarded = false
      logViewEvents(window, 'settings')
      guardCode(window)
      showWhenLoaded(window)
      const loaded = () => void (loading = null)
      window.on('loaded', () => {
        loaded()
        if (asked.pane) bus.tell(window, 'settings.pane', asked.pane)
        // Cleared so that a later load of the same window does not jump back to this pane.
        asked.pane = undefined
      })
      window.on('loadFailed', loaded)
      window.on('closed', () => {
        loaded()
        bus.tell(windows.of('main'), 'settings.closed')
      })
    } catch (error) {
      // Otherwise each later call would only leave its pane here and return.
      loading = null
      throw error
    }
  }

  function guardCode(window: DesktopWindow): void {
    let asking = false
    window.on('closeAsked', async ({ hold }) => {
      if (!guarded) return
      hold()
      // The close is already held, so further tries neither close the window nor open a second
      // question.
      if (asking || isAppLocked()) return
      asking = true
      const answer = await window.ask({
        kind: 'warning',
        title: 'Quillmoor',
        text: translate('복구 코드를 적지 않고 닫을까요?'),
        detail: translate(
          '이 코드는 다시 볼 수 없어요. 복구 코드가 없으면 기기를 모두 잃었을 때 되살릴 수 없어요. 나중에 설정 → 동기화에서 새로 만들어 적어 둘 수 있어요.',
        ),
        buttons: [translate('돌아가기'), translate('닫기')],
        main: 0,
        cancel: 0,
      })
      asking = false
      if (answer !== 1) return
      // Cleared before closing, so that a `closeAsked` raised by this close returns at once.
      guarded = false
      window.close()
    })
  }

  bridge.serve({
    'shell.openSettings': (_, pane) => open(pane),
    'shell.closeSettings': () => windows.of('settings')?.close(),
    'shell.guardSettingsClose': (_, on) => void (guarded = on),
  })
}
