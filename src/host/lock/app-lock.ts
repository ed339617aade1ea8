// The app lock: covers the planner until the system's sign-in says that its owner is back.
import type { LockMinutes, LockStatus } from '../../bridge/contract.ts'
import { translate } from '../../core/texts/translate.ts'
import type { DesktopWindow, SignInState } from '../desktop/contract.ts'
import type { Host } from '../services/host.ts'
import { announceLockEngaged, announceLockReleased, installLockGate, runDeferredWork } from './gate.ts'

const lookMs = 15_000
const idleChoices: readonly unknown[] = [5, 10, 30, 60] satisfies LockMinutes[]
const usualMinutes = 10
/** After so many cancelled sign-ins the cover says what to do about a forgotten PIN. */
const forgotAfter = 3
const usualCover = '#E5577E'

const availabilities: Record<SignInState, LockStatus['availability']> = {
  available: 'available',
  notSetUp: 'noDeviceLock',
  unavailableNow: 'unavailableNow',
  unsupported: 'unsupported',
  moduleBroken: 'moduleBroken',
}

export interface AppLock {
  /** Locks at the start of the program when the user has chosen so. */
  start(): void
  /** Shows the planner window, while locked only once its page has drawn the cover. */
  showPlanner(window: DesktopWindow, drawn: Promise<void>): void
  /** Unlocks if needed and then runs the work; without a successful unlock it does not run. */
  unlockThen(work: () => void): Promise<void>
}

/** Null where the system has no sign-in: the bridge has no lock then, and a stored choice is kept for later. */
export async function serveAppLock(host: Host): Promise<AppLock | null> {
  const { bridge, clock, desktop, settings, snapshots, windows } = host
  const { signIn } = desktop
  const first = desktop.can.signIn && !snapshots ? await signIn.state() : 'unsupported'
  if (first === 'unsupported') return null

  const storedMinutes = settings.get('screenLockMinutes')
  let status: LockStatus = {
    form: 'pc',
    enabled: settings.get('screenLock') === true,
    locked: false,
    authenticating: false,
    generation: 0,
    minutes: idleChoices.includes(storedMinutes) ? (storedMinutes as LockMinutes) : usualMinutes,
    widgets: null,
    method: 'hello',
    availability: availabilities[first],
    remote: signIn.remote?.() ?? false,
    notice: null,
    coverNote: null,
  }
  let cancelled = 0
  let coverColor = usualCover
  /** Windows that the lock has hidden, and the planner windows that wait for their cover. */
  let hidden: DesktopWindow[] = []
  const waiting = new Set<DesktopWindow>()

  installLockGate({ locked: () => status.locked, generation: () => status.generation })

  function change(patch: Partial<LockStatus>): void {
    status = { ...status, ...patch }
    bridge.broadcast('lock.onChange', [status])
  }

  async function look(): Promise<SignInState> {
    const state = await signIn.state()
    const next = { availability: availabilities[state], remote: signIn.remote?.() ?? false }
    if (next.availability !== status.availability || next.remote !== status.remote) change(next)
    return state
  }

  function engage(): void {
    if (!status.enabled || status.locked) return
    cancelled = 0
    // The generation rises before anything closes, so that no answer given meanwhile counts.
    status = { ...status, locked: true, generation: status.generation + 1, coverNote: null, notice: null }
    signIn.close()
    for (const window of windows.all()) {
      const view = window.view()
      if (view === 'main') protect(window, true)
      else if (view !== 'rings' && window.state().visible) {
        window.hide()
        hidden.push(window)
      }
    }
    change({})
    announceLockEngaged()
  }

  function protect(window: DesktopWindow, on: boolean): void {
    window.hideFromCapture(on)
    signIn.coverThumbnail(window, on ? { color: coverColor } : null)
  }

  function release(notice: LockStatus['notice'] = null): void {
    change({ locked: false, authenticating: false, coverNote: null, notice })
    const planner = windows.of('main')
    if (planner) protect(planner, false)
    for (const window of hidden) if (!window.destroyed()) window.show({ focus: false })
    hidden = []
    for (const window of waiting) window.show()
    waiting.clear()
    announceLockReleased()
    clock.after(0, runDeferredWork)
  }

  async function unlock(): Promise<void> {
    if (!status.locked || status.authenticating) return
    const { generation } = status
    change({ authenticating: true, coverNote: null })
    try {
      // Only the module itself may say that there is nothing to ask.
      const state = await look()
      if (state === 'notSetUp') {
        release('turnedOff')
        change({ enabled: false })
        return void settings.set({ screenLock: undefined })
      }
      if (state === 'unavailableNow') return release('unavailableNow')
      if (state !== 'available') return change({ authenticating: false, coverNote: 'reinstall' })

      const answer = await signIn.ask(windows.of('main'), translate('Quillmoor 잠금 풀기'))
      if (generation !== status.generation) return change({ authenticating: false })
      if (answer === 'verified') return release()
      if (answer === 'unavailableNow') return release('unavailableNow')
      if (answer === 'cancelled') cancelled++
      const coverNote = answer === 'busy' ? 'helloBusy' : cancelled >= forgotAfter ? 'helloForgot' : null
      change({ authenticating: false, coverNote })
    } catch (error) {
      console.error(`[lock] sign-in failed: ${String(error)}`)
      change({ authenticating: false })
    }
  }

  /** Whether the owner has proved to be there, or cannot be asked. */
  async function confirm(reason: string): Promise<boolean> {
    const { generation } = status
    const state = await look()
    if (state === 'moduleBroken') return false
    const answer = state === 'available' ? await signIn.ask(windows.of('main'), reason) : 'verified'
    return (answer === 'verified' || answer === 'unavailableNow') && generation === status.generation && !status.locked
  }

  clock.every(lookMs, () => {
    if (desktop.power.idleSeconds() >= (status.minutes ?? usualMinutes) * 60) engage()
  })
  desktop.on('suspend', engage)
  desktop.on('screenLocked', engage)

  bridge.serve({
    'lock.initial': () => status,
    // The first state was taken when the window began to load: the lock may have engaged or opened since.
    'lock.onChange': ({ window }) => bridge.push(window, 'lock.onChange', status),
    async 'lock.enable'() {
      if (status.enabled) return 'on'
      const state = await look()
      if (state === 'unsupported' || state === 'moduleBroken' || !settings.canWrite) return 'error'
      if (state !== 'available') return 'needDeviceLock'
      const answer = await signIn.ask(windows.of('main'), translate('화면 잠금 켜기'))
      if (answer === 'unavailableNow') return 'needDeviceLock'
      if (answer !== 'verified') return 'canceled'
      if (!(await settings.set({ screenLock: true }))) {
        // At the next start it would be open.
        void settings.set({ screenLock: undefined })
        return 'error'
      }
      change({ enabled: true })
      return 'on'
    },
    async 'lock.disable'() {
      if (!status.enabled) return 'off'
      if (status.locked || !(await confirm(translate('화면 잠금 끄기')))) return 'canceled'
      await settings.set({ screenLock: undefined })
      change({ enabled: false })
      return 'off'
    },
    async 'lock.setMinutes'(_, minutes) {
      await settings.set({ screenLockMinutes: minutes })
      change({ minutes: minutes as LockMinutes })
    },
    // Widgets on a home screen exist on phones only.
    'lock.setWidgets': () => {},
    'lock.lockNow': engage,
    'lock.openDeviceSettings': async () => void (await desktop.outside.openSystemSettings('signIn')),
    'lock.unlock': unlock,
    'lock.confirmSensitive'(_, what) {
      if (status.locked) return false
      const reason = translate(what === 'link' ? 'Quillmoor 다른 기기 연결' : 'Quillmoor 복구 코드 보기')
      return !status.enabled || confirm(reason)
    },
    'lock.ackNotice': () => change({ notice: null }),
    'lock.setCoverColor'(_, color) {
      coverColor = color
      const planner = windows.of('main')
      if (status.locked && planner) signIn.coverThumbnail(planner, { color })
    },
    'lock.covered'({ window }, generation) {
      if (generation === status.generation && waiting.delete(window)) window.show()
    },
  })

  return {
    start: engage,
    showPlanner(window, drawn) {
      window.on('closed', () => waiting.delete(window))
      void drawn.then(() => {
        if (status.locked || window.destroyed()) return
        waiting.delete(window)
        window.show()
      })
      if (!status.locked) return
      protect(window, true)
      waiting.add(window)
    },
    async unlockThen(work) {
      await unlock()
      if (!status.locked) work()
    },
  }
}
