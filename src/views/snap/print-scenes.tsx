// Printing and sharing: the form in its window, a sheet, the share sheet and the pictures that it makes.
import { useEffect, useState } from 'react'
import { getBridge, useBridge as installBridge } from '../../bridge/current.ts'
import { setSingleWindow } from '../../bridge/single-window.ts'
import { addDaysToKey, mondayOfKey } from '../../core/calendar/day-key.ts'
import type { ShareRatio } from '../../core/share/layout.ts'
import { shareCaptionWords } from '../../core/share/words.ts'
import type { SnapScene } from '../../core/snap/scenes.ts'
import { makeSharePicture } from '../../print/share/picture.ts'
import { ShareSheet } from '../../print/share/open.ts'
import { PRIVATE_PART_NAMES } from '../../print/share/private-parts.ts'
import { PrintDocument } from '../../print/sheets/document.tsx'
import { sampleBook } from '../../print/sheets/sample-book.ts'
import { todayKey } from '../../store/nav/moves.ts'
import { applyPosition } from '../../store/nav/nav-store.ts'
import type { PagePosition } from '../../store/nav/position.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { publishMirror } from '../../store/shared/publish-mirror.ts'
import { sharedStore } from '../../store/shared/view-state.ts'
import { setCommandRunner } from '../../ui/commands.ts'
import { deviceKindFor, pretendDevice } from '../../ui/state/device.ts'
import { runCommand } from '../commands/run.ts'
import { PdfWindowFrame } from '../pdf/pdf-window.tsx'
import { useSnapReady } from './ready.ts'
import { drawnBy, inBothLanguages } from './scenes.ts'
import { scriptedPrint } from './scripted-print.ts'

const form = { width: 580, height: 800 }
const KINDS = ['daily', 'weekly', 'monthly'] as const
/**
 * Heights for a width of 1080: 1080 × 16 / 9 = 1920 and 1080 × 4 / 3 = 1440. `SharePictureScene`
 * tells the ratio from the height, so 1920 here and there must stay equal.
 */
const FORMATS = [
  ['9x16', 1920],
  ['3x4', 1440],
] as const

/**
 * Three kinds in two formats make six share pictures, and the hidden one is the seventh. It names
 * no kind, so `openSample` falls back to 'daily'. The variants of the form scenes go on to
 * `scriptedPrint`.
 */
export const scenes = [
  ...drawnBy(
    FormScene,
    inBothLanguages([
      ...KINDS.map((kind) => ({ name: `pdf_${kind}`, ...form, kind })),
      ...['running', 'failed', 'done'].map((variant) => ({ name: `pdf_${variant}`, ...form, variant })),
    ]),
  ),
  ...drawnBy(SheetScene, [{ name: 'print_half_sheet', width: 1123, height: 794 }]),
  ...drawnBy(
    ShareSheetScene,
    inBothLanguages([
      { name: 'share_sheet', width: 390, height: 844 },
      { name: 'share_dialog', width: 1180, height: 820, kind: 'weekly' },
    ]),
  ),
  ...drawnBy(SharePictureScene, [
    ...KINDS.flatMap((kind) =>
      FORMATS.map(([format, height]) => ({ name: `share_${kind}_${format}`, width: 1080, height, kind })),
    ),
    { name: 'share_daily_hidden', width: 1080, height: 1920, variant: 'hidden' },
  ]),
]

/** Opens the sample planner on the Tuesday of this week. */
function openSample({ kind = 'daily' }: SnapScene): PagePosition {
  const { book, data } = sampleBook(todayKey())
  const week = mondayOfKey(todayKey())
  // The week starts on Monday, so adding one day gives Tuesday. With today on Thursday the 14th,
  // `week` is the 11th and `day` the 12th, and both come from the same `todayKey`.
  const position = { kind, day: addDaysToKey(week, 1), week, front: null }
  plannerStore.useMemoryBook(book, data)
  sharedStore.setState({ kind })
  applyPosition(position)
  return position
}

/** True once the element is there and nothing moves any more. */
function useShown(selector: string, first?: () => void): boolean {
  const [shown, setShown] = useState(false)
  // `first` runs after the first commit, when the elements it looks for can exist. It is a
  // dependency, so it must keep its identity: a function written inline would restart the effect
  // on each render and run again. `pressMake` is a module constant for that reason.
  useEffect(() => {
    first?.()
    const timer = setInterval(() => {
      // Only running animations hold the scene back; finished and paused ones don't count. An
      // animation without an end would keep it waiting. Once set, `shown` doesn't go back to
      // false, even if something moves later.
      const moving = document.getAnimations().some(({ playState }) => playState === 'running')
      if (document.querySelector(selector) && !moving) setShown(true)
    }, 200)
    return () => clearInterval(timer)
  }, [selector, first])
  return shown
}

/**
 * Does nothing when the button isn't there.
 */
const pressMake = () => document.querySelector<HTMLElement>('.pf-actions .primary')?.click()

function FormScene({ scene }: { scene: SnapScene }) {
  // The order matters: the sample is opened before `publishMirror`, so that what is published
  // comes from the sample. All of it happens before `PdfWindowFrame` renders for the first time.
  useState(() => {
    openSample(scene)
    // Copies the current bridge and swaps only `print`, so the form's other calls still reach the
    // bridge that was there.
    installBridge({ ...getBridge(), print: scriptedPrint(scene.variant) })
    setCommandRunner(runCommand)
    publishMirror()
  })
  // Scenes with a variant press the button to get beyond the untouched form; those with only a
  // kind show the form as it opens.
  useSnapReady(useShown('.pf-form', scene.variant ? pressMake : undefined))
  return <PdfWindowFrame />
}

function SheetScene({ scene }: { scene: SnapScene }) {
  // The sheet pairs Monday (`week`) with Tuesday (`day`), and Tuesday also counts as today.
  const [{ day, week }] = useState(() => openSample(scene))
  // Stays false when the rendering reports an error, so a broken sheet isn't announced as ready.
  const [drawn, setDrawn] = useState(false)
  useSnapReady(drawn)
  return (
    <PrintDocument
      token={1}
      layout="dailyHalf"
      sheets={[[{ day: week }, { day }]]}
      cutGuides
      today={day}
      css=""
      onRendered={(_, error) => setDrawn(!error)}
    />
  )
}

function ShareSheetScene({ scene }: { scene: SnapScene }) {
  useState(() => {
    setSingleWindow(true)
    // The device is derived from the scene's own size, 390 by 844 or 1180 by 820, and has to be
    // set before `ShareSheet` renders.
    pretendDevice(deviceKindFor(true, scene))
    openSample(scene)
  })
  useSnapReady(useShown('.share-preview img'))
  return <ShareSheet onClose={() => {}} />
}

function SharePictureScene({ scene }: { scene: SnapScene }) {
  const [url, setUrl] = useState<string>()
  useEffect(() => {
    const pos = openSample(scene)
    const ratio: ShareRatio = scene.height === 1920 ? '9:16' : '3:4'
    const target = { pos, words: shareCaptionWords(pos, null, 'monday') }
    // With a variant, all the private parts are passed on; without one, the list is empty. The
    // picture arrives later as a URL, and until then the component renders nothing.
    void makeSharePicture(target, scene.variant ? PRIVATE_PART_NAMES : [], ratio).then((made) => setUrl(made.url))
  }, [scene])
  // Matches only an image directly under the root, which is the one returned below once the URL is
  // known.
  useSnapReady(useShown('#root > img'))
  return url && <img src={url} alt="" style={{ display: 'block' }} />
}
