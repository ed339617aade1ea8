// The menu of a page's date with its screens and questions, and bookmarks on pages and in their panels.

import { setSingleWindow } from '../../bridge/single-window.ts'
import { addDaysToKey } from '../../core/calendar/day-key.ts'
import type { SnapScene } from '../../core/snap/scenes.ts'
import { textTable } from '../../core/texts/text-table.ts'
import { currentLanguage } from '../../core/texts/translate.ts'
import { BookmarkOverlay } from '../../paper/bookmarks/overlay.tsx'
import { openBookmarkList, openBookmarkRename } from '../../paper/bookmarks/state.ts'
import { PageFace } from '../../paper/page-face.tsx'
import { sampleDay, samplePlanner } from '../../paper/sample-planner.ts'
import { DayColourPicker } from '../../paper/tools/day-colour-picker.tsx'
import { PageToolHosts } from '../../paper/tools/hosts.tsx'
import { runRecentEntry, skipDayWithJournal, swapPageWithJournal } from '../../paper/tools/page-work.ts'
import { currentJournal } from '../../store/journal/keeper.ts'
import { navStore } from '../../store/nav/nav-store.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { mirrorStore } from '../../store/shared/mirror.ts'
import { deviceStore } from '../../ui/state/device.ts'
import { drawnBy, inBothLanguages, inBothLooks } from './scenes.ts'
import { press, useSceneSteps } from './steps.ts'

/**
 * Opens the sample planner in the shared stores and then works the real controls to reach the
 * state to be drawn. Each scene hands `useSceneSteps` a function that first prepares the stores
 * and then returns the steps to take on the rendered page. Menu scenes look up their steps by
 * variant, bookmark scenes write their bookmarks while preparing, and the colour picker needs only
 * the mirror store.
 */
const later = (days: number) => addDaysToKey(sampleDay, days)
/**
 * Gives back a step and presses nothing yet. The row has to be on the page by the time the step
 * runs, not when the list is made.
 */
const row = (name: string) => press(`[data-step="${name}"]`)
const openMenu = press('[data-page-date]')

/**
 * Fills the journal with three skipped days and one swapped page, then takes back its first entry,
 * so that the recent work includes something undone.
 */
function doSomeWork(): void {
  for (const days of [9, 12, 13]) skipDayWithJournal(later(days))
  swapPageWithJournal(later(10), 'note/grid')
  // Has to follow the work above: both the journal and its first entry are taken to exist.
  runRecentEntry(currentJournal()!.entries[0]!.id, 'undo')
}

/** What is done once the menu is open. It closes over work that is taken back. */
const menus: Readonly<Record<string, readonly (() => void)[]>> = {
  rows: [],
  recent: [doSomeWork, openMenu],
  calendar: [doSomeWork, openMenu, row('calendar')],
  move: [row('move')],
  move_question: [row('move'), press('.pt-cell.target', 3), press('.pt-button.primary')],
  skip_question: [row('skip')],
  swap: [row('swap')],
  swap_question: [row('swap'), press('[role="radio"]', 3)],
  add: [row('addOne')],
  style: [row('dateStyle')],
}

const page = { width: 639, height: 1000 }
const small = { width: 358, height: 560 }
/**
 * Without `as const` the kind would widen to a plain string and no longer fit the type of a scene.
 */
const week = { width: 1400, height: 894, kind: 'weekly' } as const

/**
 * Each key of `menus` gives a scene of its own, so `move` becomes `date_menu_move`, and a new key
 * needs no further entry here. The small scene borrows the steps of `calendar`.
 */
export const scenes = [
  ...drawnBy(
    MenuScene,
    inBothLooks([
      ...Object.keys(menus).map((variant) => ({ name: `date_menu_${variant}`, ...page, variant })),
      { name: 'date_menu_small', ...small, variant: 'calendar' },
    ]),
  ),
  ...drawnBy(BookmarkScene, [
    ...inBothLanguages([
      { name: 'bookmarks_day', ...page, variant: 'few' },
      { name: 'bookmarks_day_many', ...page },
      { name: 'bookmarks_week', ...week, variant: 'few' },
      { name: 'bookmarks_week_many', ...week },
    ]),
    ...inBothLooks([
      { name: 'bookmarks_list', ...page, variant: 'list' },
      { name: 'bookmarks_list_small', ...small, variant: 'list' },
      { name: 'bookmarks_rename', ...page, variant: 'rename' },
    ]),
  ]),
  ...drawnBy(ColourScene, inBothLanguages([{ name: 'day_colour_picker', width: 340, height: 420 }])),
]

export function openSamplePlanner({ name }: SnapScene): string {
  // The look is read from the end of the name, so a scene renamed without `_touch` would be drawn
  // as on the desktop. The rest of the layout is kept.
  if (name.endsWith('_touch')) {
    setSingleWindow(true)
    deviceStore.setState(({ layout }) => ({ layout: { ...layout, device: 'tablet' } }))
  }
  const { entry, data } = samplePlanner(currentLanguage())
  plannerStore.useMemoryBook(entry, data)
  navStore.setState({ day: sampleDay })
  return entry.id
}

function MenuScene({ scene }: { scene: SnapScene }) {
  useSceneSteps(() => {
    openSamplePlanner(scene)
    // The menu opens first because the rows that later steps press are inside it. The variant must
    // be a key of `menus`.
    return [openMenu, ...menus[scene.variant!]!]
  })
  return (
    <>
      <PageFace kind="daily" day={sampleDay} week={sampleDay} front={null} />
      <PageToolHosts />
    </>
  )
}

/** By the bookmark's place; the second keeps its own name. */
const names = textTable({
  mark0: ['중간고사', 'Midterms'],
  mark2: ['✈️ 제주 여행', '✈️ Trip'],
  mark3: ['Q1 계획', 'Q1 plan'],
  mark4: ['3/20 회의', 'Call 10:30'],
  mark5: ['아주아주긴이름의책갈피야', 'WWW MMM WWWW'],
})

function BookmarkScene({ scene }: { scene: SnapScene }) {
  const { variant, kind = 'daily' } = scene
  useSceneSteps(() => {
    const book = openSamplePlanner(scene)
    // The first six bookmarks go on these pages. Later ones fall back to days counted from their
    // place: number 6 lands 16 days after the sample day and number 13, the last, 23 days after.
    const pages = [`d:${sampleDay}`, `w:${sampleDay}`, `d:${later(9)}`, 'cover', 'home', 'motto']
    for (let at = 0; at < (variant === 'few' ? 3 : 14); at++) {
      const id = `mark${at}`
      // The id is given by hand, so that the name table and the rename step can find the bookmark
      // again.
      plannerStore.bookmarks.toggle(book, pages[at] ?? `d:${later(10 + at)}`, id)
      if (names.has(id)) plannerStore.bookmarks.rename(book, id, names(id))
    }
    // This day carries the third bookmark, so the fuller scenes also show one on a skipped day.
    if (variant !== 'few') plannerStore.skipDay(later(9))
    // For the variants other than `list` and `rename` this step does nothing.
    return [() => (variant === 'list' ? openBookmarkList() : variant === 'rename' && openBookmarkRename('mark0'))]
  })
  return (
    <>
      <PageFace kind={kind} day={sampleDay} week={sampleDay} front={null} />
      <BookmarkOverlay />
    </>
  )
}

function ColourScene() {
  useSceneSteps(() => {
    // Spreading the old nav keeps its other fields, as only the day is meant to change.
    mirrorStore.setState(({ nav }) => ({ nav: { ...nav, day: sampleDay }, dayTheme: 4 }))
    return []
  })
  return <DayColourPicker days={[sampleDay, later(1)]} />
}
