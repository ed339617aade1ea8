// The planner window's side of the mirror: it keeps its own copy for what is drawn inside of it, and sends it to the others.
import { getBridge } from '../../bridge/current.ts'
import { MIRROR_MSG, MIRROR_REQUEST } from '../../bridge/mirror-messages.ts'
import { sameJson } from '../../core/base/same.ts'
import { dateStyleOf } from '../../core/calendar/date-style.ts'
import { monthPageCount, weeklyHasPage, weekPageCount } from '../../core/page-plan/looks.ts'
import { partnerLinkOf, type PartnerPlanLink } from '../../core/partner/link.ts'
import { penLibraryOf } from '../../core/pens/pen-sets.ts'
import { listRepeatingTasks } from '../../core/repeats/repeating-tasks.ts'
import { defaultPartnerName } from '../../core/tasks/partner-locks.ts'
import { sleepNightOn, statsHeadlineOf } from '../../core/timetable/day-options.ts'
import { canFlip } from '../nav/flip.ts'
import { todayKey } from '../nav/moves.ts'
import { navStore } from '../nav/nav-store.ts'
import { hasPlanEnded, linkStateStore } from '../partner/device.ts'
import { linkKey, planLinks } from '../partner/plan-links.ts'
import { plannerStore } from '../planner-store.ts'
import type { PlannerState } from '../types.ts'
import { busListen, busPost } from './bus.ts'
import { markerCatalogStore } from './markers.ts'
import { mirrorStore, type ShellMirror } from './mirror.ts'
import { sharedSettingsStore } from './settings.ts'
import { sharedStore } from './view-state.ts'

const SEND_AFTER_MS = 60

/** What is not counted anew with every edit. */
type Counted = Pick<ShellMirror, 'stats' | 'composition' | 'dataDir'>

export function buildMirror(
  planner: PlannerState,
  { stats, composition, dataDir }: Counted = mirrorStore.getState(),
): ShellMirror {
  const { status, blocked, library, unreadableBooks, data } = planner
  const { day, week, front } = navStore.getState()
  const { prefs } = data
  return {
    ready: status === 'ready',
    blocked: blocked !== null,
    books: library.books,
    unreadableBooks,
    activeId: library.activeID ?? null,
    categories: prefs.categories,
    penLibrary: penLibraryOf(data),
    markers: markerCatalogStore.getState().items,
    sleepNight: sleepNightOn(data),
    statsHeadline: statsHeadlineOf(data),
    defaultTheme: prefs.defaultTheme,
    ddayLibrary: prefs.ddays,
    carryPartial: prefs.carryPartial === true,
    carryMissed: prefs.carryMissed === true,
    groupPens: prefs.groupPens !== false,
    weeklyShown: weeklyHasPage(data.ext),
    weekPages: weekPageCount(data.ext),
    monthPages: monthPageCount(data.ext),
    nav: { kind: sharedStore.getState().kind, day, week, front, canPrev: canFlip(-1), canNext: canFlip(1) },
    dayTheme: planner.day(day).theme ?? null,
    todayTheme: planner.day(todayKey()).theme ?? null,
    dayDDays: planner.day(day).ddays,
    todayDDays: planner.day(todayKey()).ddays,
    repeatRules: listRepeatingTasks(data),
    dateStyle: dateStyleOf(data),
    partnerLinks: partnerLinksBeside(blocked === null ? partnerLinkOf(data) : null),
    stats,
    composition,
    dataDir,
  }
}

/** The same list for as long as it says the same. `open` is that of the open planner, which may have come without a note. */
function partnerLinksBeside(open: PartnerPlanLink | null): ShellMirror['partnerLinks'] {
  const notes = planLinks()
  const unnoted = open && !notes.has(open.c) ? [{ ...open, title: '', unsure: undefined, out: 0 }] : []
  const links = [...unnoted, ...notes.values()].flatMap(({ c, p, n, title, unsure, out = 0 }) => {
    const ended = c ? hasPlanEnded(c) : notes.get(linkKey({ c, p }))?.end !== undefined
    // What was asked for and came to nothing, or has its code by now, is no link.
    if (!c && ended) return []
    const state = ended ? 'ended' : !linkStateStore.getState().reachable ? 'unheard' : unsure ? 'unsure' : 'live'
    return [{ key: linkKey({ c, p }), c, title, n: n || defaultPartnerName(), state, out } as const]
  })
  const before = mirrorStore.getState().partnerLinks
  return sameJson(links, before) ? before : links
}

/** After ten years the whole is some hundred kilobytes, too much to pass on with every key and every page. */
function changesSince(sent: ShellMirror | null, mirror: ShellMirror): Partial<ShellMirror> {
  const names = Object.keys(mirror) as (keyof ShellMirror)[]
  return Object.fromEntries(names.filter((name) => mirror[name] !== sent?.[name]).map((name) => [name, mirror[name]]))
}

type Count = (planner: PlannerState) => Pick<ShellMirror, 'stats' | 'composition'>

/** While `counting` is only promised, the mirror goes without its numbers. Returns a function that stops it. */
export function sendMirror(counting: Count | Promise<Count>): () => void {
  let count = typeof counting === 'function' ? counting : undefined
  let stopped = false
  let timer: ReturnType<typeof setTimeout> | undefined
  let sent: ShellMirror | null = null
  const send = () => {
    clearTimeout(timer)
    timer = undefined
    // Until then there are only the pens and pages of a planner that nobody has.
    if (!mirrorStore.getState().ready) return
    const counted = count?.(plannerStore.getState())
    const { stats, composition } = mirrorStore.getState()
    if (counted && !sameJson(counted.stats, stats)) mirrorStore.setState({ stats: counted.stats })
    if (counted && !sameJson(counted.composition, composition))
      mirrorStore.setState({ composition: counted.composition })
    const mirror = mirrorStore.getState()
    const changes = changesSince(sent, mirror)
    if (Object.keys(changes).length > 0) busPost(MIRROR_MSG, changes)
    sent = mirror
  }
  const follow = () => {
    const before = mirrorStore.getState()
    const next = buildMirror(plannerStore.getState(), before)
    const names = Object.keys(next) as (keyof ShellMirror)[]
    // Most edits change nothing that other windows show but the numbers, and those are counted once for many edits.
    if (!names.every((name) => next[name] === before[name] || (name === 'nav' && sameJson(next.nav, before.nav))))
      mirrorStore.setState(next, true)
    // At a start the palette waits for its pens, and this window is about to draw its page.
    if (next.ready && !before.ready) send()
    else timer ??= setTimeout(send, SEND_AFTER_MS)
  }
  follow()
  send()
  if (counting instanceof Promise)
    counting
      .then((came) => {
        count = came
        if (!stopped) send()
      })
      .catch((error: unknown) => console.error('[mirror] nothing is counted', error))
  getBridge()
    .storage.dataDir()
    .then((dataDir) => {
      mirrorStore.setState({ dataDir })
      send()
    })
    .catch(() => {
      // Without the name of the folder the windows only cannot show it.
    })
  const stops = [
    plannerStore.subscribe((now, before) => {
      const names = ['version', 'status', 'blocked', 'unreadableBooks'] as const
      if (names.some((name) => now[name] !== before[name])) follow()
    }),
    navStore.subscribe(follow),
    linkStateStore.subscribe(follow),
    sharedSettingsStore.subscribe(follow),
    markerCatalogStore.subscribe(follow),
    sharedStore.subscribe((now, before) => {
      if (now.kind !== before.kind) follow()
    }),
    busListen(({ type }) => {
      if (type !== MIRROR_REQUEST) return
      sent = null
      send()
    }),
  ]
  return () => {
    stopped = true
    clearTimeout(timer)
    for (const stop of stops) stop()
  }
}
