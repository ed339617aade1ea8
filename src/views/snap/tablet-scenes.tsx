// The tablet form: upright and lying, with its rail unfolded, folded and on the left, narrow, zoomed, and with what opens over it.
import { useState } from 'react'
import type { PageKind } from '../../core/records/types.ts'
import type { SnapScene } from '../../core/snap/scenes.ts'
import { currentLanguage } from '../../core/texts/translate.ts'
import { TabletForm } from '../../devices/tablet/tablet-form.tsx'
import { zoomController } from '../../devices/tablet/zoom.ts'
import { PaperViewContext, plainPaper } from '../../paper/frame/page-context.ts'
import { sampleDay, samplePlanner } from '../../paper/sample-planner.ts'
import { navStore } from '../../store/nav/nav-store.ts'
import { weekOf } from '../../store/nav/position.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { publishMirror } from '../../store/shared/publish-mirror.ts'
import { sharedStore } from '../../store/shared/view-state.ts'
import { notePointerDown, notePenUp } from '../../ui/input/pen-mode.ts'
import { toggleInk } from '../../ui/state/paper-tools.ts'
import { FixedToday } from '../../ui/state/today.ts'
import { drawnBy, inBothLanguages } from './scenes.ts'
import { press, useSceneSteps } from './steps.ts'
import { showAsDevice } from './touch-device.ts'

/**
 * Draws the tablet form over the sample planner in the sizes and states of one table. A scene
 * carries little more than its size and a variant, the key under which the component finds the
 * rest of its entry again. The stores are filled during the first render, so the form mounts on a
 * finished state, and the entry's steps then open what lies over it. Whether the picture is dark
 * is told by the end of the scene's name alone.
 */
interface Shown {
  readonly width: number
  readonly height: number
  readonly kind?: PageKind
  readonly shared?: Partial<ReturnType<typeof sharedStore.getState>>
  readonly pens?: number
  readonly steps?: readonly (() => void)[]
}

const upright = { width: 820, height: 1180 }
const lying = { width: 1180, height: 820 }
const narrow = { width: 400, height: 860 }

/**
 * A context menu event takes the place of a long press. It has to bubble, because React listens at
 * the root and not on the element. Without the button in the page nothing happens.
 */
const holdPlanner = () =>
  document.querySelector('[data-tour="chrome.book"]')?.dispatchEvent(new MouseEvent('contextmenu', { bubbles: true }))

/**
 * A whole touch of the pen is noted, down and up, before ink is switched on, so the pen does not
 * count as still pressed in the picture.
 */
function touchWithStylus(): void {
  notePointerDown('pen')
  notePenUp('pen')
  toggleInk(true)
}

/**
 * Whatever follows a spread size adds to it. Leaving out kind means the daily page, and leaving
 * out pens keeps the sample's own categories.
 */
const shown: Readonly<Record<string, Shown>> = {
  day: upright,
  book: lying,
  week: { ...upright, kind: 'weekly' },
  week_wide: { ...lying, kind: 'weekly' },
  month: { ...lying, kind: 'monthly' },
  folded: { ...lying, shared: { paletteCollapsed: true, paletteEdge: 'left' } },
  narrow: { ...narrow, steps: [press('[data-tour="tools.case"]')] },
  narrow_more: { width: 320, height: 700, kind: 'weekly', steps: [press('[data-tour="chrome.settings"]')] },
  narrow_month: { ...narrow, kind: 'monthly' },
  low: { width: 960, height: 600, pens: 12, shared: { paletteEdge: 'left' } },
  menu: { ...upright, steps: [holdPlanner] },
  colour: { ...lying, steps: [press('[data-tour="tools.case"] button')] },
  desk: { ...lying, steps: [() => zoomController.zoomTo(0.6, undefined, false)] },
  stylus: { ...upright, steps: [touchWithStylus] },
}

const all = Object.entries(shown).map(([variant, { width, height }]): SnapScene => ({
  name: `tablet_${variant}`,
  variant,
  width,
  height,
}))

/**
 * The dark copies are made from the plain list, so they don't pass through inBothLanguages.
 */
export const scenes = drawnBy(Tablet, [
  ...inBothLanguages(all),
  ...all.filter(({ variant }) => variant === 'book' || variant === 'narrow').map(dark),
])

/**
 * The variant stays as it was: tablet_book_dark still looks up "book". The suffix must remain at
 * the very end, where the component tests for it.
 */
function dark(scene: SnapScene): SnapScene {
  return { ...scene, name: `${scene.name}_dark` }
}

function openSample({ kind = 'daily', shared, pens }: Shown, isDark: boolean): void {
  showAsDevice({ device: 'tablet', insets: { top: 24, bottom: 20 }, dark: isDark })
  const { entry, data } = samplePlanner(currentLanguage())
  const own = data.prefs.categories
  // Fills up to the wanted number by going round the sample's own categories. With five of them
  // and 12 pens, places 5 to 11 repeat the first ones under the ids 105 to 111, so that copies
  // don't share an id with their model.
  const categories = Array.from(
    { length: pens ?? own.length },
    (_, at) => own[at] ?? { ...own[at % own.length]!, id: 100 + at },
  )
  plannerStore.useMemoryBook(entry, { ...data, prefs: { ...data.prefs, categories } })
  // The entry's shared values come last and can override the kind and category before them. The
  // sample needs at least two categories, as the second one is chosen.
  sharedStore.setState({ kind, category: own[1]!.id, ...shared })
  navStore.getState().set({ day: sampleDay, week: weekOf(sampleDay) })
  publishMirror()
}

function Tablet({ scene }: { scene: SnapScene }) {
  const state = shown[scene.variant!]!
  // The initialiser runs once per mount and ahead of TabletForm's first render; a later scene in
  // the same mount would not open its sample again.
  useState(() => openSample(state, scene.name.endsWith('_dark')))
  useSceneSteps(() => state.steps ?? [])
  return (
    <FixedToday value={sampleDay}>
      <PaperViewContext value={plainPaper}>
        <TabletForm />
      </PaperViewContext>
    </FixedToday>
  )
}
