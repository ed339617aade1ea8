// The app's life in the system: foreground and background, the back button, the keyboard, the bars and the network.
import { Style } from '@capacitor/status-bar'
import type {
  AppService,
  KeyboardChange,
  KeyboardService,
  NetworkChange,
  NetworkService,
  SystemAppearance,
  SystemService,
} from '../../bridge/members/device.ts'
import type { Edges } from '../../ui/state/device.ts'
import { announcer, send } from './calls.ts'
import { App, Keyboard, Network, QuillmoorChrome, SplashScreen, StatusBar } from './plugins.ts'

/** From this version on the system previews where going back leads, unless the app takes the press. */
const BACK_PREVIEW_SDK = 33

export const minimizeApp = (): void => send(App.minimizeApp())

/**
 * Handlers form a stack: a press asks the latest one first and stops at the first that answers
 * true. If none does, the app is minimised. The reversed copy lets a handler remove itself while
 * the press is being handled.
 */
export function phoneApp(sdk: number): AppService {
  const handlers: (() => boolean)[] = []
  const [pause, resume] = [announcer(), announcer()]
  send(App.addListener('backButton', () => handlers.toReversed().some((handler) => handler()) || minimizeApp()))
  send(App.addListener('pause', () => pause.tell()))
  send(App.addListener('resume', () => resume.tell()))
  return {
    onBack(handler) {
      // A wrapper of its own for each registration, so that the same function registered twice has
      // two entries, and ending one leaves the other.
      const own = () => handler()
      handlers.push(own)
      // The check for membership makes a second call harmless: indexOf would give -1 then, and
      // splice would take away the last handler, which is someone else's.
      return () => void (handlers.includes(own) && handlers.splice(handlers.indexOf(own), 1))
    },
    onPause: pause.on,
    onResume: resume.on,
    ...(sdk >= BACK_PREVIEW_SDK && { setBackEnabled: (enabled) => send(App.toggleBackButtonHandler({ enabled })) }),
  }
}

export function phoneKeyboard(): KeyboardService {
  const { on, tell } = announcer<[KeyboardChange]>()
  // Brings reports from either source into one form. Only a true `visible` counts as shown, a
  // negative height becomes 0, and a missing one, which Math.max turns into NaN, becomes 0 as
  // well.
  const hear = (change: KeyboardChange) =>
    tell({ ...change, visible: change.visible === true, height: Math.max(0, change.height) || 0 })
  send(QuillmoorChrome.addListener('ime', (change) => change && hear(change)))
  // When the shell cannot follow the keyboard, the Keyboard plugin's four events take over. They
  // carry no `visible` or phase, so each listener supplies its own, and hiding reports the height
  // 0.
  QuillmoorChrome.followKeyboard().catch(() => {
    const shown = (phase: string) => (keys: { keyboardHeight: number }) =>
      hear({ visible: true, height: keys.keyboardHeight, phase })
    const hidden = (phase: string) => () => hear({ visible: false, height: 0, phase })
    send(Keyboard.addListener('keyboardWillShow', shown('will')))
    send(Keyboard.addListener('keyboardDidShow', shown('did')))
    send(Keyboard.addListener('keyboardWillHide', hidden('will')))
    send(Keyboard.addListener('keyboardDidHide', hidden('did')))
  })
  return { onChange: on, show: () => send(Keyboard.show()), hide: () => send(Keyboard.hide()) }
}

/**
 * Shared by every caller of hideSplash, so the plugin is asked once however many parts of the app
 * report that they are ready.
 */
let splashShows = true

export function hideSplash(): void {
  if (splashShows) send(SplashScreen.hide())
  splashShows = false
}

export function phoneSystem(): SystemService {
  const { on, tell } = announcer<[SystemAppearance]>()
  send(QuillmoorChrome.addListener('appearanceChange', (appearance) => appearance && tell(appearance)))
  return {
    ready: hideSplash,
    appearance: () => QuillmoorChrome.appearance(),
    onAppearanceChange: on,
    setAppearance: (mode) => send(QuillmoorChrome.setAppearance({ mode })),
    setBarStyle(icons) {
      // The styles are named after the ground that they are meant for.
      const style = icons === 'dark' ? Style.Light : Style.Dark
      // The repaint waits for the new style; asked for at the same time, it could come before the
      // style is set.
      send(StatusBar.setStyle({ style }).then(() => QuillmoorChrome.repaint()))
    },
    statusBar: (shown) => send(QuillmoorChrome.statusBar({ shown })),
    gestureExclusion: (rects) => send(QuillmoorChrome.gestureExclusion({ rects })),
  }
}

export function phoneNetwork(): NetworkService {
  const { on, tell } = announcer<[NetworkChange]>()
  send(
    Network.addListener('networkStatusChange', (now) => tell({ connected: now.connected, type: now.connectionType })),
  )
  return { onChange: on }
}

/** A web view's own `env()` knows nothing of the system's bars. */
export function mirrorSafeArea(): void {
  // Takes whatever sides are given. A side without a finite number keeps its last value, a
  // negative one becomes 0px, and null changes no side but still sends the resize.
  function take(insets: Partial<Edges> | null): void {
    for (const side of ['top', 'right', 'bottom', 'left'] as const)
      if (Number.isFinite(insets?.[side]))
        document.documentElement.style.setProperty(`--safe-area-inset-${side}`, `${Math.max(0, insets![side]!)}px`)
    // The room for the forms has changed, though the window has not.
    dispatchEvent(new Event('resize'))
  }
  // Listening begins before the first question, so a change that comes while the answer is under
  // way is heard.
  send(QuillmoorChrome.addListener('safeArea', take))
  send(QuillmoorChrome.safeArea().then(take))
}
