// Staying on without a window: the tray icon, starting with the system, and the questions that offer both.
import { messageOf } from '../../core/base/errors.ts'
import { quickMemoText } from '../../core/pads/shortcut/texts.ts'
import { padText } from '../../core/pads/texts.ts'
import type { DesktopWindow } from '../desktop/contract.ts'
import { askUnlocked } from '../lock/gate.ts'
import type { Host } from '../services/host.ts'
import type { ReadyThings } from '../windows/ready.ts'
import type { Requests } from './requests.ts'
import type { QuickMemoStore } from './settings.ts'

export interface Tray {
  start(): void
  /** Takes a planner that has saved to close. False when no icon stands that could bring it back. */
  takePlanner(planner: DesktopWindow): boolean
  balloon(text: string): void
  askFirstClose(): Promise<void>
  askLoginOnFirstChange(window: DesktopWindow): Promise<void>
}

interface Neighbours {
  readonly settings: QuickMemoStore
  readonly requests: Requests
  readonly ready: ReadyThings
  readonly newPad: () => void
}

export function serveTray(host: Host, { settings, requests, ready, newPad }: Neighbours): Tray {
  const { desktop, windows } = host
  const { can, program } = desktop
  const showPlanner = () => windows.bringUp('main')
  const rows = { openPlanner: showPlanner, newPad, quit: () => program.quit() }
  // Holds whether the icon is really there, not whether it was wished for. Closing and balloons go
  // by this, so a tray that could not be set counts as none.
  let stands = false

  function applyKeepAlive(): void {
    const { keepAlive } = settings.get()
    // A refused icon leaves `stands` false while the setting is true, so the next call gets past
    // this check and tries again.
    if (!can.tray || keepAlive === stands) return
    const row = (id: keyof typeof rows) => ({ id, label: quickMemoText(id) })
    const menu = [row('openPlanner'), row('newPad'), { kind: 'separator' } as const, row('quit')]
    // Null takes the icon away. The `&& keepAlive` then makes `stands` false whatever `set`
    // returns for the removal.
    stands = desktop.tray.set(keepAlive ? { tip: 'Quillmoor', menu } : null) && keepAlive
    // Without an icon nothing in the tray could bring back a planner that was put away, so it is
    // shown at once.
    if (!stands && windows.isPutAway('main')) showPlanner()
  }

  function applyLogin(): void {
    const { openAtLogin } = settings.get()
    if (!can.loginItem || !program.facts.packaged) return
    try {
      // The system's entry is read first and written only where it differs from the setting.
      if (program.loginItem.get() !== openAtLogin) program.loginItem.set(openAtLogin)
    } catch (error) {
      console.warn(`[quickmemo] login item: ${messageOf(error)}`)
    }
  }

  function balloon(text: string): void {
    if (stands && program.facts.platform === 'win32') desktop.tray.balloon('Quillmoor', text)
    else requests.post('notice', { message: text })
  }

  async function askLogin(window: DesktopWindow, detail?: string): Promise<void> {
    // The window may have been destroyed while an earlier question was awaited, and a destroyed
    // one cannot ask.
    if (!can.loginItem || settings.get().openAtLogin || window.destroyed()) return
    const buttons = [padText('yes'), padText('no')]
    const question = { kind: 'question' as const, text: padText('loginAsk'), detail, buttons, main: 0, cancel: 1 }
    // Answers are places in `buttons`: 0 is yes, 1 is no. A yes only changes the setting; the
    // change listener below then brings the login item in line.
    if ((await askUnlocked(() => window.ask(question), 1)) === 0) settings.set({ openAtLogin: true })
  }

  desktop.on('trayClicked', showPlanner)
  // Only the own keys of `rows` count, so an id such as `toString` does not reach an inherited
  // method.
  desktop.on('trayChosen', ({ id }) => void (Object.hasOwn(rows, id) && rows[id as keyof typeof rows]()))
  settings.onChange((change) => {
    // The key's presence is tested, not its value, so switching off is applied as well.
    if ('keepAlive' in change) applyKeepAlive()
    if ('openAtLogin' in change) applyLogin()
  })

  return {
    start() {
      applyKeepAlive()
      applyLogin()
    },
    takePlanner(planner) {
      // Refusing comes before putting away: the caller still has its window and must close it in
      // its own way.
      if (!stands) return false
      windows.putAway(planner)
      if (!settings.get().toldTray) {
        settings.set({ toldTray: true })
        balloon(padText('trayFirst'))
      }
      return true
    },
    balloon,
    async askFirstClose() {
      const planner = windows.of('main')
      const { askedKeepAlive, keepAlive } = settings.get()
      if (!planner || !can.tray || !can.shortcuts || askedKeepAlive || keepAlive) return
      // Noted before the question is awaited, so that a second close in the meantime does not ask
      // again, and a no is final too.
      settings.set({ askedKeepAlive: true })
      // Whoever has left a note in passing is busy with something else again.
      const text = `${quickMemoText('board')} · ${padText('keepAliveAsk')}`
      if (!(await ready.tell({ text, button: padText('keepAliveYes') }))) return
      settings.set({ keepAlive: true })
      await askLogin(planner)
    },
    async askLoginOnFirstChange(window) {
      const { askedLoginOnChange, openAtLogin } = settings.get()
      if (!can.loginItem || askedLoginOnChange || openAtLogin) return
      settings.set({ askedLoginOnChange: true })
      await askLogin(window, padText('loginNeeded'))
    },
  }
}
