// The settings: every pane of the registry in the window, in its smallest size, at full length and in the touch look, and what
// opens over them.
import { HOUR_MS } from '../../core/base/waits.ts'
import { type ReactNode, useEffect, useState } from 'react'
import { PlannerEditor } from '../../book/shelf/editor/planner-editor.tsx'
import type { Bridge } from '../../bridge/contract.ts'
import { getBridge, useBridge as installBridge } from '../../bridge/current.ts'
import { setSingleWindow } from '../../bridge/single-window.ts'
import { addDays, toIsoSeconds } from '../../core/calendar/local-dates.ts'
import { HAND_FONT_IDS } from '../../core/lettering/fonts.ts'
import { QUICK_MEMO_DEFAULTS } from '../../core/pads/shortcut/settings.ts'
import { padText } from '../../core/pads/texts.ts'
import type { BookEntry } from '../../core/records/types.ts'
import type { SnapScene } from '../../core/snap/scenes.ts'
import { translate } from '../../core/texts/translate.ts'
import { loadHandFontOnce } from '../../paper/text/hand-font-loader.ts'
import { lockStateStore } from '../../store/shared/lock.ts'
import { setMarkerItems } from '../../store/shared/markers.ts'
import { mirrorStore } from '../../store/shared/mirror.ts'
import { publishMirror } from '../../store/shared/publish-mirror.ts'
import { syncViewStore } from '../../store/shared/sync-view.ts'
import { setCommandRunner } from '../../ui/commands.ts'
import { watchViewport } from '../../ui/state/device.ts'
import { runCommand } from '../commands/run.ts'
import { settingsPaneOf } from '../settings/pane-choice.ts'
import { loadSettingsPane, SettingsPaneSwitch } from '../settings/pane-switch.tsx'
import { SettingsPaneRegistry } from '../settings/registry.ts'
import { SettingsWindow } from '../settings/settings-window.tsx'
import { UpdateOffer } from '../shell/update-toast.tsx'
import { scriptedPrint } from './scripted-print.ts'
import { useSnapReady } from './ready.ts'
import { drawnBy, inBothLanguages } from './scenes.ts'
import { fillShelf } from './shelf-scenes.tsx'

const usual = { width: 760, height: 560 }
/**
 * Spread in front of a height of its own, this one gives way, as the later property wins: a
 * `_long` scene is 680 wide and 1700 high.
 */
const least = { width: 680, height: 460 }
const phone = { width: 400, height: 860 }

/** The calendar's pane needs a calendar, and has scenes of its own. */
const shownPanes = SettingsPaneRegistry.filter(({ id }) => id !== 'calendar')

/** A variant is a pane's id, and behind a colon how it is shown. */
const paneScenes = shownPanes.flatMap(({ id }): SnapScene[] => [
  { name: `settings_${id}`, ...usual, variant: id },
  { name: `settings_${id}_small`, ...least, variant: id, optIn: true },
  { name: `settings_${id}_long`, ...least, height: 1700, variant: id, optIn: true },
  { name: `settings_${id}_touch`, ...phone, height: 1700, variant: `${id}:touch`, optIn: true },
])

/**
 * With n shown panes this makes 2 × (4n + 7) scenes, so 38 for three panes. `SettingsScene` can be
 * named here, above its own code, because a function declaration is hoisted; as a `const` it would
 * fail while the module loads.
 */
export const scenes = drawnBy(
  SettingsScene,
  inBothLanguages([
    { name: 'settings', ...usual, variant: 'books' },
    ...paneScenes,
    { name: 'settings_delete', ...usual, variant: 'books:delete' },
    { name: 'settings_pads_recording', ...usual, variant: 'pads:recording' },
    { name: 'planner_editor', ...usual, height: 900, variant: 'books:editor' },
    { name: 'planner_editor_small', ...least, variant: 'books:editor' },
    { name: 'planner_editor_touch', ...phone, height: 1300, variant: 'books:touch:editor' },
    { name: 'update_toast', width: 639, height: 140, variant: 'about:toast' },
  ]),
)

const scriptedDeskPads = {
  can: { shortcut: true, tray: true, login: true },
  settingsGet: async () => QUICK_MEMO_DEFAULTS,
  onSettings: () => () => {},
  shortcutPause() {},
} as Partial<Bridge['deskpads']> as Bridge['deskpads']

/** A host with a lock, and with backups of the shelf. */
function scriptHost(books: readonly BookEntry[]): void {
  const bridge = getBridge()
  // Two backups share the fourth of March, one with a time behind its day, so the list has both
  // forms to show. `listBackups` gives each of them the whole shelf.
  const days = ['2026-03-05', '2026-03-04_093000', '2026-03-04']
  const listBackups = async () =>
    days.map((day) => ({ day, path: day, books: books.map(({ id, name }) => ({ id, name, size: 48_000 })) }))
  // Counted back from the moment of the call, so the file is an hour old on whatever day the
  // picture is drawn.
  const bookFileInfo = async () => ({ size: 48_000, mtime: Date.now() - HOUR_MS })
  // The spread keeps whatever else the present host can do. `shell` is spread once more inside,
  // because the new object replaces the old one whole and its other functions would be gone.
  installBridge({
    ...bridge,
    print: scriptedPrint(),
    deskpads: scriptedDeskPads,
    lock: {} as NonNullable<Bridge['lock']>,
    shell: { ...bridge.shell, listBackups, bookFileInfo },
  })
  lockStateStore.setState({ enabled: true, availability: 'available', minutes: 10 })
}

/**
 * The order matters. `fillShelf` has to finish before `publishMirror`, for the books are read from
 * the mirror straight afterwards for the backups, and later for the editor. The pane and the hand
 * fonts are awaited too, so the scene draws nothing until they are loaded.
 */
async function prepare(pane: string, touch: boolean): Promise<void> {
  setSingleWindow(touch)
  watchViewport()
  await fillShelf(2)
  setCommandRunner(runCommand)
  publishMirror()
  syncViewStore.setState({ ready: true, state: 'off' })
  setMarkerItems({ 'c-00000001': { n: translate('산책'), i: 'paw' }, move: { h: 1 } })
  scriptHost(mirrorStore.getState().books)
  await Promise.all([loadSettingsPane(settingsPaneOf(pane)!), ...HAND_FONT_IDS.map((id) => loadHandFontOnce(id))])
}

/** Panes ask the host for what they show. */
const ANSWERS_MS = 400

/**
 * Goes through three stages. `empty` draws nothing while `prepare` runs, `drawn` puts up the pane
 * and gives the host time to answer, and `answered`, after the press and the animations, lets the
 * picture be taken.
 */
function SettingsScene({ scene }: { scene: SnapScene }) {
  const { variant = '' } = scene
  // `books:touch:editor` becomes the pane `books` and the ways `touch` and `editor`. The array is
  // a new one at each render, so the effect depends on the `variant` string instead and does not
  // start over when the stage changes.
  const [pane = '', ...ways] = variant.split(':')
  const [stage, setStage] = useState<'empty' | 'drawn' | 'answered'>('empty')
  useEffect(() => {
    void prepare(pane, variant.includes('touch')).then(async () => {
      setStage('drawn')
      await new Promise((answered) => setTimeout(answered, ANSWERS_MS))
      // A press has to be the last way in the variant, as `endsWith` looks only there. Where no
      // such button is found, nothing is pressed and the picture is taken all the same.
      if (variant.endsWith('delete')) document.querySelector<HTMLElement>('.bk-buttons > :last-child')?.click()
      if (variant.endsWith('recording'))
        [...document.querySelectorAll('button')].find((one) => one.textContent === padText('settings.change'))?.click()
      // The press may have set something moving. The picture waits for each animation running now,
      // so an endless one in a pane would hold it back for good.
      await Promise.all(document.getAnimations().map((animation) => animation.finished))
      setStage('answered')
    })
  }, [pane, variant])
  // Stands before the early returns, since React needs the same hooks in the same order at every
  // render.
  useSnapReady(stage === 'answered')
  if (stage === 'empty') return null
  if (ways.includes('toast')) return <UpdateOffer version="1.4.8" onLater={() => {}} />
  return (
    <>
      {ways.includes('touch') ? (
        <TouchGround>
          <SettingsPaneSwitch id={pane} go={() => {}} />
        </TouchGround>
      ) : (
        <SettingsWindow pane={pane} />
      )}
      {ways.includes('editor') && (
        <PlannerEditor
          book={shortened(mirrorStore.getState().books[0]!)}
          onSave={async () => ({ ok: true })}
          onClose={() => {}}
        />
      )}
    </>
  )
}

/** Its first written days then lie before its start. */
const shortened = (book: BookEntry): BookEntry => ({
  ...book,
  start: toIsoSeconds(addDays(new Date(), -5)),
  end: toIsoSeconds(addDays(new Date(), 90)),
})

const TouchGround = ({ children }: { children: ReactNode }) => (
  <div style={{ minHeight: '100vh', padding: 16, background: 'var(--qm-grouped-bg)' }}>{children}</div>
)
