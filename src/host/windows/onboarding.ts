// The first run: the onboarding window, and when it gives way to the planner.
import { existsSync } from 'node:fs'
import type { TutorialFlags } from '../../bridge/contract.ts'
import { isUuid } from '../../core/base/ids.ts'
import { parseLibraryText } from '../../core/records/library.ts'
import { translate } from '../../core/texts/translate.ts'
import type { DesktopWindow } from '../desktop/contract.ts'
import type { Rect } from '../../core/base/rect.ts'
import { runWhenUnlocked } from '../lock/gate.ts'
import type { Host } from '../services/host.ts'
import { centred, screenOf } from './place.ts'
import type { PlannerWindow } from './planner.ts'
import { logViewEvents, viewAddress } from './view-loader.ts'

const size = { width: 812, height: 620 }
const wizardSize = { width: 1240, height: 820 }
const edge = 8
const showMs = 3000
const answerMs = 4000

/** How large the window is drawn, so that it fits on a small screen. */
export function onboardingZoom(workArea: Pick<Rect, 'width' | 'height'>): number {
  const fit = Math.min(1, (workArea.width - edge) / size.width, (workArea.height - edge) / size.height)
  return Math.max(0.5, Math.floor(fit * 1000) / 1000)
}

/** Whether the program has no planner of the user's own yet. A library that cannot be read may hold some. */
export async function needsOnboarding({ planners, settings }: Host, asked: boolean): Promise<boolean> {
  if (asked) return true
  const library = await planners.readLibrary()
  // Where the list is lost, perhaps with the settings, the planner window puts it together again.
  if (library.status === 'missing') return (await planners.listBooks()).length === 0
  // Settings that cannot be written would bring it back at every start.
  if (settings.canWrite && settings.get('onboardingDone') !== true) return true
  return library.status === 'ok' && parseLibraryText(library.text).books.every((book) => book.isSample)
}

export interface Onboarding {
  /** Opens the window; at a first start it stands in for the planner. */
  open(firstStart?: boolean): Promise<void>
  /** A link of a partner's plan has arrived: the page ends the first run. */
  partnerLinkArrived(): void
}

export function serveOnboarding(host: Host, planner: PlannerWindow): Onboarding {
  const { bridge, clock, desktop, folder, settings, windows } = host
  /** No planner window stands behind it: when it closes, the planner has to open. */
  let owner = false
  let finishing = false
  /** It is giving way to the link of a plan. */
  let partnerLink = false
  let query: Record<string, string> = {}
  let boundsBefore: Rect | null = null
  let stopWaiting: (() => void) | null = null
  let heldPlanner: DesktopWindow | null = null

  let flagsStored: Promise<unknown> | undefined

  const current = () => windows.of('onboarding')

  /** The planner window may ask for it while it is on its way. */
  let opening: Promise<void> | null = null

  async function open(firstStart = false): Promise<void> {
    if (current()) return windows.bringUp('onboarding')
    await (opening ??= openWindow(firstStart).finally(() => (opening = null)))
  }

  async function openWindow(firstStart: boolean): Promise<void> {
    const inGroup = existsSync(folder.file('credentials'))
    if (firstStart && inGroup) heldPlanner = await planner.open({ held: true })
    const behind = windows.of('main')
    owner = behind === null
    finishing = false
    const area = screenOf(desktop, behind).workArea
    const zoom = onboardingZoom(area)
    query = {
      owner: owner ? '1' : '0',
      ...(firstStart && !owner ? { first: '1' } : {}),
      inGroup: !owner && inGroup ? '1' : '0',
      ...(zoom < 1 ? { zoom: zoom.toFixed(3) } : {}),
    }
    const window = await desktop.windows.open({
      view: viewAddress('onboarding', query),
      title: translate('Quillmoor 시작하기'),
      bounds: centred({ width: size.width * zoom, height: size.height * zoom }, area),
      look: { frame: false, transparent: true },
      limits: { resizable: false, maximizable: false, minimizable: true },
    })
    logViewEvents(window, 'onboarding')
    const show = () => {
      stopShowing()
      stopLoaded()
      if (!window.destroyed()) window.show()
    }
    const stopShowing = clock.after(showMs, show)
    const stopLoaded = window.on('loaded', show)
    window.on('closeAsked', ({ hold }) => {
      if (finishing) return
      hold()
      askPage()
    })
    window.on('closed', () => {
      stopWaiting?.()
      stopWaiting = null
      boundsBefore = null
    })
    window.on('gone', () => void finish(true))
    closeWith(behind, window)
  }

  function closeWith(behind: DesktopWindow | null, window: DesktopWindow): void {
    behind?.on('closed', () => {
      if (finishing) return
      finishing = true
      window.destroy()
    })
  }

  /** The page ends by itself; one that does not answer is ended. */
  function askPage(why?: { partner: true }): void {
    const window = current()
    if (!window) return
    partnerLink ||= why !== undefined
    if (why) bridge.push(window, 'tutorial.onCloseRequest', why)
    else bridge.push(window, 'tutorial.onCloseRequest')
    stopWaiting ??= clock.after(answerMs, () => void finish(true))
  }

  async function finish(openPlanner: boolean): Promise<void> {
    const window = current()
    if (finishing || !window) return
    finishing = true
    if (openPlanner) {
      await settings.set({ onboardingDone: true })
      const behind = windows.of('main')
      if (behind) windows.bringUp('main')
      else if (owner) await planner.open({ partnerLink })
    } else if (heldPlanner && !heldPlanner.state().visible) heldPlanner.destroy()
    heldPlanner = null
    window.destroy()
  }

  bridge.serve({
    async 'tutorial.flags'(): Promise<TutorialFlags> {
      // A tour asks in order to know that its way back is on the disk.
      await flagsStored
      const returnBook = settings.get('tourReturnBook')
      return {
        onboardingDone: settings.get('onboardingDone') === true,
        tourDone: settings.get('plannerTourDone') === true || !settings.canWrite,
        returnBook: typeof returnBook === 'string' ? returnBook : null,
        onboardingOpen: current() !== null || opening !== null,
      }
    },
    'tutorial.setFlags'(_, flags) {
      const patch: Record<string, unknown> = {}
      if (typeof flags.onboardingDone === 'boolean') patch.onboardingDone = flags.onboardingDone
      if (typeof flags.tourDone === 'boolean') patch.plannerTourDone = flags.tourDone
      if ('returnBook' in flags) patch.tourReturnBook = isUuid(flags.returnBook) ? flags.returnBook : undefined
      flagsStored = settings.set(patch)
    },
    'tutorial.openOnboarding': () => open(),
    async 'tutorial.finishOnboarding'(_, how) {
      await finish(how?.open !== false)
      return true
    },
    async 'tutorial.handOver'({ window }) {
      if (finishing) return false
      if (!owner) return true
      try {
        heldPlanner = await planner.open({ held: true })
      } catch (error) {
        console.error(`[onboarding] hand-over: could not open the paper window: ${String(error)}`)
        return false
      }
      owner = false
      closeWith(heldPlanner, window)
      query = { ...query, owner: '0', step: 'join', first: '1' }
      void window.load(viewAddress('onboarding', query))
      return true
    },
    'tutorial.wizardSize'({ window }, on) {
      if (on === (boundsBefore !== null)) return
      const { workArea } = screenOf(desktop, window)
      const room = { width: workArea.width - edge, height: workArea.height - edge }
      const wanted = { width: Math.min(wizardSize.width, room.width), height: Math.min(wizardSize.height, room.height) }
      const bounds = boundsBefore ?? centred(wanted, window.bounds(), workArea)
      boundsBefore = on ? window.bounds() : null
      window.setLimits({ resizable: true })
      window.setBounds(bounds)
      window.setLimits({ resizable: false })
    },
    'tutorial.onCloseRequest': () => {},
  })
  return {
    open,
    partnerLinkArrived: () => runWhenUnlocked(() => owner && askPage({ partner: true })),
  }
}
