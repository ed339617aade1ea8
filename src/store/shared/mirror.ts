// What the other windows know of the planner window: a flat copy of what they show. After every change they are sent what is new in it.
import { createStore } from 'zustand/vanilla'
import { useStore } from 'zustand'
import { MIRROR_MSG, MIRROR_REQUEST } from '../../bridge/mirror-messages.ts'
import type { DateStyle } from '../../core/calendar/date-texts.ts'
import type { PenLibrary } from '../../core/pens/pen-sets.ts'
import type { BookEntry, Category, DDay, DayKey, PageKind } from '../../core/records/types.ts'
import type { RepeatingTask } from '../../core/repeats/repeating-tasks.ts'
import type { StatsHeadline } from '../../core/timetable/day-options.ts'
import type { MarkerItems } from '../../core/timetable/marker-catalog.ts'
import type { CompositionView } from '../summaries/composition-view.ts'
import type { BookStats } from '../summaries/stats.ts'
import { askUntil, busListen } from './bus.ts'
import { setMarkerItems } from './markers.ts'

export interface PartnerLinkView {
  readonly key: string
  /** The plan's code, where it is known, its title and its partner's name. */
  readonly c: string
  readonly title: string
  readonly n: string
  /** Whether records come in; "unheard": only on other devices. */
  readonly state: 'live' | 'unsure' | 'ended' | 'unheard'
  /** Items of the plan that its planner has no place for. */
  readonly out: number
}

export interface ShellMirror {
  /** False until the planner window has loaded its planners. */
  readonly ready: boolean
  readonly blocked: boolean
  readonly books: readonly BookEntry[]
  /** Those of the planners whose files cannot be read, by id. */
  readonly unreadableBooks: Readonly<Record<string, unknown>>
  readonly activeId: string | null
  readonly categories: readonly Category[]
  readonly penLibrary: PenLibrary
  /** The timetable markers of the device. */
  readonly markers: MarkerItems | null
  readonly sleepNight: boolean
  readonly statsHeadline: StatsHeadline
  readonly defaultTheme: number
  readonly ddayLibrary: readonly DDay[]
  readonly carryPartial: boolean
  readonly carryMissed: boolean
  readonly groupPens: boolean
  readonly weeklyShown: boolean
  /** The pages of each week and of each month. */
  readonly weekPages: number
  readonly monthPages: number
  readonly nav: {
    readonly kind: PageKind
    readonly day: DayKey
    readonly week: DayKey
    readonly front: string | null
    readonly canPrev: boolean
    readonly canNext: boolean
  }
  /** The own colour of the day that is shown, and of today. */
  readonly dayTheme: number | null
  readonly todayTheme: number | null
  readonly dayDDays: readonly DDay[]
  readonly todayDDays: readonly DDay[]
  readonly repeatRules: readonly RepeatingTask[]
  readonly dateStyle: DateStyle
  /** The partners' study plans that are linked, or were. */
  readonly partnerLinks: readonly PartnerLinkView[]
  /** Follows the edits with a short delay. */
  readonly stats: BookStats
  /** How the open planner is arranged; follows like the numbers. */
  readonly composition: CompositionView | null
  /** The folder of the planner files. */
  readonly dataDir: string
}

export const emptyMirror: ShellMirror = {
  ready: false,
  blocked: false,
  books: [],
  unreadableBooks: {},
  activeId: null,
  categories: [],
  penLibrary: { sets: [], active: null, resting: [] },
  markers: null,
  sleepNight: false,
  statsHeadline: 'time',
  defaultTheme: 0,
  ddayLibrary: [],
  carryPartial: false,
  carryMissed: false,
  groupPens: true,
  weeklyShown: true,
  weekPages: 1,
  monthPages: 1,
  nav: { kind: 'daily', day: '', week: '', front: null, canPrev: false, canNext: false },
  dayTheme: null,
  todayTheme: null,
  dayDDays: [],
  todayDDays: [],
  repeatRules: [],
  dateStyle: 'compact',
  partnerLinks: [],
  stats: {
    tasks: 0,
    paintedMinutes: 0,
    customThemeDays: 0,
    penUsage: {},
    ddayUsage: {},
    recordKeys: [],
    hiddenKeys: [],
  },
  composition: null,
  dataDir: '',
}

export const mirrorStore = createStore<ShellMirror>(() => emptyMirror)
export const useMirror = <T>(selector: (mirror: ShellMirror) => T): T => useStore(mirrorStore, selector)

/** Ends once the planner window has told of its planner. */
export const mirrorArrives = (): Promise<void> =>
  new Promise((done) => {
    if (mirrorStore.getState().ready) return done()
    const stop = mirrorStore.subscribe(({ ready }) => {
      if (!ready) return
      stop()
      done()
    })
  })

/** For every window but the planner's own. Returns a function that stops it. */
export function subscribeMirror(): () => void {
  const stop = busListen(({ type, payload }) => {
    if (type !== MIRROR_MSG) return
    mirrorStore.setState(payload as Partial<ShellMirror>)
    setMarkerItems(mirrorStore.getState().markers)
  })
  const stopAsking = askUntil(() => mirrorStore.getState().ready, MIRROR_REQUEST)
  return () => {
    stopAsking()
    stop()
  }
}
