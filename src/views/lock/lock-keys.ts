// Keys while the planner is locked: nothing typed may reach the pages behind the cover.
import { isInputMethods } from '../../ui/input/composition.ts'
import { type Key, keyCodeOf } from '../../ui/input/key-code.ts'

/**
 * Read anew from the status call at each event, so a lock that engages between two key presses
 * holds for the second one.
 */
interface LockFacts {
  readonly enabled: boolean
  readonly locked: boolean
}

export type LockKeyAction = 'pass' | 'focus' | 'os' | 'unlock' | 'lockNow' | 'swallow'

type KeyPress = Key & Pick<KeyboardEvent, 'type' | 'repeat'>

/**
 * The $ belongs to the Alt branch alone: the others match by their beginning, so Media also takes
 * MediaPlayPause, while AltGraph is not taken for Alt.
 */
const systemKeys = /^(Meta|OS|Audio|Media|Brightness|PrintScreen|Power|Hangul|Lang|Alt$)/

/** What a key does: `os` leaves it to the system, `focus` keeps Tab on the cover. */
export function lockKeyAction(event: KeyPress, { enabled, locked }: LockFacts): LockKeyAction {
  const { key, code } = event
  if (!locked) {
    // Ctrl must be the sole modifier, so Ctrl+Shift+L passes. The held repeats and the keyup of
    // Ctrl+L pass as well, and one press locks once.
    const lockKey = keyCodeOf(event) === 'KeyL' && event.ctrlKey && !event.altKey && !event.shiftKey && !event.metaKey
    return enabled && lockKey && event.type === 'keydown' && !event.repeat ? 'lockNow' : 'pass'
  }
  // Has to be settled before the line that swallows everything with Ctrl or Alt. Alt+F4 leaves
  // here as 'os'; Alt+F5 goes on and is swallowed.
  const systemCombination = event.metaKey || (event.altKey && (key === 'F4' || key === 'Tab' || code === 'Space'))
  if (systemCombination || systemKeys.test(key)) return 'os'
  if (event.ctrlKey || event.altKey) return 'swallow'
  if (key === 'Tab') return 'focus'
  // A held Enter or its keyup falls through to 'swallow', so one press asks for one unlock.
  if ((key === 'Enter' || key === ' ') && event.type === 'keydown' && !event.repeat) return 'unlock'
  return 'swallow'
}

interface LockKeyCalls {
  readonly status: () => LockFacts & { readonly form: 'pc' | 'mobile' }
  readonly unlock: () => void
  readonly lockNow: () => void
}

/** Goes before every other listener of the window. Returns a function that removes it. */
export function installLockKeyGuard(view: Window, calls: LockKeyCalls): () => void {
  const onKey = (event: KeyboardEvent) => {
    const status = calls.status()
    // Only an open planner leaves these keys to the input method. Under lock they go through
    // lockKeyAction like the rest.
    if (!status.locked && isInputMethods(event)) return
    const action = lockKeyAction(event, status)
    if (action === 'pass' || action === 'os') return
    event.preventDefault()
    event.stopImmediatePropagation()
    if (action === 'unlock') calls.unlock()
    else if (action === 'lockNow') calls.lockNow()
    else if (action === 'focus') view.document.querySelector<HTMLElement>('[data-lock-cover] button')?.focus()
  }
  const onWheel = (event: WheelEvent) => {
    const { form, locked } = calls.status()
    if (form !== 'pc' || !locked) return
    event.preventDefault()
    event.stopImmediatePropagation()
  }
  const keys = ['keydown', 'keyup', 'keypress'] as const
  for (const type of keys) view.addEventListener(type, onKey, true)
  // Browsers may treat a wheel listener on the window as passive and ignore preventDefault, hence
  // the explicit false.
  view.addEventListener('wheel', onWheel, { capture: true, passive: false })
  return () => {
    for (const type of keys) view.removeEventListener(type, onKey, true)
    view.removeEventListener('wheel', onWheel, true)
  }
}
