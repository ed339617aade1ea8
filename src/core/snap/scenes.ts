// The scenes that `npm start -- --snap FOLDER` draws, a picture each. Add a row for a page or a state worth looking at,
// and where its `view` is new, a drawing in `views/snap/drawings.tsx`.
import type { PageKind } from '../records/types.ts'
import type { Language } from '../texts/translate.ts'

export interface SnapScene {
  /** Also the name of the picture's file. */
  readonly name: string
  readonly width: number
  readonly height: number
  /** What draws it. */
  readonly view:
    | 'shelf'
    | 'firstRun'
    | 'startFailure'
    | 'page'
    | 'turn'
    | 'controls'
    | 'lock'
    | 'notices'
    | 'strip'
    | 'palette'
    | 'pens'
    | 'picture'
    | 'tasks'
  readonly kind?: PageKind
  /** Six weeks of sample tasks, or an empty planner. */
  readonly data?: 'sample' | 'blank'
  /** A page before the dated ones. */
  readonly front?: 'cover' | 'motto'
  /** Selects a state of what is drawn. */
  readonly variant?: string
  /** The program's own language when absent. */
  readonly lang?: Language
  /** Only drawn when asked for by name. */
  readonly optIn?: true
}

/** The palette at each side of both kinds of pages, and its handle with each kind of tool. */
const paletteScenes: readonly SnapScene[] = (['right', 'left', 'top', 'bottom'] as const).flatMap((edge) => {
  const upright = edge === 'right' || edge === 'left'
  const kinds = upright ? (['daily', 'weekly'] as const) : (['weekly', 'daily'] as const)
  const sizes = upright
    ? { daily: { width: 737, height: 933 }, weekly: { width: 1430, height: 922 } }
    : { daily: { width: 882, height: 1037 }, weekly: { width: 1326, height: 996 } }
  const scene = (kind: 'daily' | 'weekly', state: string): SnapScene => ({
    name: `palette_${edge}_${kind}_${state}`,
    ...sizes[kind],
    view: 'palette',
    kind,
    data: 'sample',
    variant: `${edge}:${state}`,
    optIn: true,
  })
  const closed = ['pen', 'eraser', 'text', 'meal'].map((tool) => scene(kinds[0], `closed-${tool}`))
  return [...kinds.map((kind) => scene(kind, 'open')), ...closed]
})

/** What opens over a day to work with its tasks. */
const taskScenes: readonly SnapScene[] = ['menu', 'picked', 'move', 'details', 'reminder'].flatMap((variant) => {
  const scene = { name: `tasks_${variant}`, width: 639, height: 1000, view: 'tasks', variant } as const
  return [scene, { ...scene, name: `${scene.name}_en`, lang: 'en' }]
})

export const snapScenes: readonly SnapScene[] = [
  { name: 'daily', width: 1277, height: 2000, view: 'page', kind: 'daily', data: 'sample' },
  { name: 'daily_en', width: 1277, height: 2000, view: 'page', kind: 'daily', data: 'sample', lang: 'en' },
  { name: 'daily_blank', width: 1277, height: 2000, view: 'page', kind: 'daily', data: 'blank' },
  { name: 'daily_window', width: 639, height: 1000, view: 'page', kind: 'daily', data: 'sample' },
  { name: 'daily_window_en', width: 639, height: 1000, view: 'page', kind: 'daily', data: 'sample', lang: 'en' },
  { name: 'daily_small', width: 358, height: 560, view: 'page', kind: 'daily', data: 'sample' },
  { name: 'daily_small_en', width: 358, height: 560, view: 'page', kind: 'daily', data: 'sample', lang: 'en' },
  { name: 'page_picture', width: 1278, height: 1000, view: 'picture', kind: 'daily', data: 'sample' },
  { name: 'turn', width: 1400, height: 1100, view: 'turn', kind: 'daily' },
  { name: 'turn_blank', width: 1400, height: 1100, view: 'turn', kind: 'daily', data: 'blank' },
  { name: 'turn_back', width: 1400, height: 1100, view: 'turn', kind: 'daily', variant: 'backward' },
  { name: 'turn_pull', width: 1400, height: 1100, view: 'turn', kind: 'daily', variant: 'pull' },
  { name: 'turn_weekly', width: 1400, height: 1830, view: 'turn', kind: 'weekly' },
  { name: 'turn_weekly_back', width: 1400, height: 1830, view: 'turn', kind: 'weekly', variant: 'backward' },
  { name: 'turn_weekly_pull', width: 1400, height: 1830, view: 'turn', kind: 'weekly', variant: 'pull' },
  { name: 'weekly', width: 2000, height: 1277, view: 'page', kind: 'weekly', data: 'sample' },
  { name: 'weekly_blank', width: 2000, height: 1277, view: 'page', kind: 'weekly', data: 'blank', lang: 'en' },
  { name: 'weekly_window', width: 1400, height: 894, view: 'page', kind: 'weekly', data: 'sample' },
  { name: 'weekly_window_en', width: 1400, height: 894, view: 'page', kind: 'weekly', data: 'sample', lang: 'en' },
  { name: 'weekly_small', width: 877, height: 560, view: 'page', kind: 'weekly', data: 'sample' },
  { name: 'weekly_small_en', width: 877, height: 560, view: 'page', kind: 'weekly', data: 'sample', lang: 'en' },
  { name: 'cover', width: 1277, height: 2000, view: 'page', kind: 'daily', front: 'cover', data: 'sample' },
  { name: 'cover_window_en', width: 639, height: 1000, view: 'page', kind: 'daily', front: 'cover', lang: 'en' },
  { name: 'cover_small', width: 358, height: 560, view: 'page', kind: 'daily', front: 'cover', data: 'sample' },
  { name: 'cover_weekly', width: 1400, height: 894, view: 'page', kind: 'weekly', front: 'cover', data: 'sample' },
  { name: 'motto', width: 1277, height: 2000, view: 'page', kind: 'daily', front: 'motto', data: 'sample' },
  { name: 'motto_blank', width: 639, height: 1000, view: 'page', kind: 'daily', front: 'motto', data: 'blank' },
  {
    name: 'motto_blank_en',
    width: 639,
    height: 1000,
    view: 'page',
    kind: 'daily',
    front: 'motto',
    data: 'blank',
    lang: 'en',
  },
  { name: 'motto_weekly', width: 1400, height: 894, view: 'page', kind: 'weekly', front: 'motto', data: 'sample' },
  { name: 'day_links', width: 1277, height: 2000, view: 'page', variant: 'links' },
  { name: 'day_links_en', width: 639, height: 1000, view: 'page', variant: 'links', lang: 'en' },
  { name: 'timetable', width: 1277, height: 2000, view: 'page', variant: 'markers' },
  { name: 'timetable_en', width: 639, height: 1000, view: 'page', variant: 'markers', lang: 'en' },
  { name: 'time_log', width: 1277, height: 2000, view: 'page', variant: 'times' },
  { name: 'time_log_en', width: 639, height: 1000, view: 'page', variant: 'times', lang: 'en' },
  { name: 'start_failure', width: 639, height: 400, view: 'startFailure' },
  { name: 'start_failure_en', width: 639, height: 400, view: 'startFailure', lang: 'en' },
  { name: 'controls', width: 1180, height: 1330, view: 'controls' },
  { name: 'controls_touch', width: 1180, height: 1400, view: 'controls', variant: 'touch' },
  { name: 'lock', width: 639, height: 1000, view: 'lock' },
  { name: 'lock_en', width: 1277, height: 860, view: 'lock', lang: 'en' },
  { name: 'notices', width: 639, height: 460, view: 'notices' },
  { name: 'strip', width: 300, height: 40, view: 'strip' },
  { name: 'strip_tasks', width: 300, height: 262, view: 'strip', variant: 'tasks' },
  { name: 'strip_tasks_en', width: 300, height: 262, view: 'strip', variant: 'tasks', lang: 'en' },
  { name: 'strip_empty', width: 300, height: 82, view: 'strip', variant: 'tasks', data: 'blank' },
  { name: 'palette', width: 737, height: 933, view: 'palette', variant: 'right:open' },
  { name: 'palette_en', width: 737, height: 933, view: 'palette', variant: 'right:open', lang: 'en' },
  ...paletteScenes,
  { name: 'pens', width: 720, height: 1080, view: 'pens' },
  { name: 'pens_en', width: 720, height: 1110, view: 'pens', lang: 'en' },
  { name: 'pens_touch', width: 430, height: 1500, view: 'pens', variant: 'touch' },
  { name: 'pen_editor', width: 300, height: 330, view: 'pens', variant: 'editor' },
  { name: 'pen_editor_en', width: 300, height: 330, view: 'pens', variant: 'editor', lang: 'en' },
  ...taskScenes,
  { name: 'shelf', width: 639, height: 1000, view: 'shelf', kind: 'daily' },
  { name: 'shelf_en', width: 1100, height: 702, view: 'shelf', kind: 'weekly', variant: '8', lang: 'en' },
  { name: 'shelf_small', width: 358, height: 560, view: 'shelf', kind: 'daily', variant: '11' },
  { name: 'first_run', width: 639, height: 1000, view: 'firstRun' },
  { name: 'first_run_en', width: 639, height: 1000, view: 'firstRun', lang: 'en' },
  { name: 'first_run_small', width: 358, height: 560, view: 'firstRun' },
  { name: 'new_planner', width: 639, height: 1000, view: 'firstRun', variant: 'more' },
]

export function findSnapScene(name: string): SnapScene | undefined {
  return snapScenes.find((scene) => scene.name === name)
}
