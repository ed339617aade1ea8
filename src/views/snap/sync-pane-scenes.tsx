// The screens of the sync pane: in the settings window, in its smallest size, and in the touch look.
import { useEffect, useState } from 'react'
import { getBridge, useBridge as installBridge } from '../../bridge/current.ts'
import type { QrService } from '../../bridge/members/qr.ts'
import { setSingleWindow } from '../../bridge/single-window.ts'
import type { SnapScene } from '../../core/snap/scenes.ts'
import { syncErrorText } from '../../core/sync/error-texts.ts'
import type { SyncView } from '../../core/sync/view.ts'
import { publishMirror } from '../../store/shared/publish-mirror.ts'
import { watchViewport } from '../../ui/state/device.ts'
import { settingsPaneOf } from '../settings/pane-choice.ts'
import { loadSettingsPane, SettingsPaneSwitch } from '../settings/pane-switch.tsx'
import { SettingsWindow } from '../settings/settings-window.tsx'
import { IN_GROUP, SAMPLE_CODE, SAMPLE_LINK, sampleDevices, scriptSync } from '../settings/sync/testing.ts'
import { drawnBy, inBothLanguages } from './scenes.ts'
import { fillShelf } from './shelf-scenes.tsx'
import { press, useSceneSteps } from './steps.ts'

/**
 * Draws the sync pane in a chosen state, fed by a scripted sync view. A variant such as
 * "code:touch" is split into the key of a Screen and the ways to show it. The set-up then puts the
 * bridge, the mirror, the scripted view and the pane's code in place, and the chosen Screen goes
 * into state after that, so the pane and its steps mount on finished ground. The view is what the
 * script starts from; the steps reach what needs a press or typed text.
 */
interface Screen {
  readonly view?: Partial<SyncView>
  readonly steps?: readonly (() => void)[]
}

/**
 * 597,000 ms is 9 minutes 57 seconds, counted from when this module is evaluated and not from when
 * a scene is drawn. The screens with a time limit share this one value.
 */
const deadline = Date.now() + 597_000
const localBooks = ['2026', 'Study']
const inFlow = (flow: SyncView['flow']): Screen => ({ view: { ...IN_GROUP, flow } })
const code = inFlow({ kind: 'recovery', stage: 'show', reason: 'create' })
/**
 * The three selectors go in as one list with one index for it: create takes 0, join 1 and restore
 * 2. A new choice in the pane can shift these numbers.
 */
const choose = (at: number) => press('.sy-choice, .sy-link, .sy .qm-row.pressable', at)
/**
 * Returns a function, so the text is inserted when the step runs. The insertion goes to whatever
 * has the focus and raises the input events a controlled field listens for; that is why a press
 * comes before it in both lists that use it.
 */
const type = (text: string) => () => document.execCommand('insertText', false, text)

/**
 * With its media set to "all" the card's own style applies on screen too, whatever it was limited
 * to. The card must be in the page by then, or the assignment throws, so this can only run as a
 * step.
 */
function showCard(): void {
  document.querySelector<HTMLStyleElement>('.recovery-card > style')!.media = 'all'
}

/**
 * A key here becomes part of the scene names and the first part of the variant, so it must hold no
 * colon. "code", for example, yields sync_code, sync_code_small and sync_code_touch.
 */
const screens: Record<string, Screen> = {
  create: { steps: [choose(0)] },
  code,
  check: { ...code, steps: [press('.sy-actions .primary, .sy-bar .filled'), type('abcde')] },
  status: {
    view: {
      ...IN_GROUP,
      recoveryPending: true,
      warnings: (['update-required', 'clock-skew'] as const).map((id) => ({ id, code: id, at: 0 })),
    },
  },
  qr: inFlow({ kind: 'pair', stage: 'waiting', mode: 'qr', qrText: SAMPLE_LINK, deadline }),
  pair_code: inFlow({ kind: 'pair', stage: 'waiting', mode: 'code', code: '7K2M-9QXD', deadline }),
  request: inFlow({
    kind: 'pair',
    stage: 'request',
    mode: 'qr',
    request: { platform: 'Android', deadline, triesLeft: 2, wrong: true },
  }),
  join: { steps: [choose(1)] },
  digits: inFlow({ kind: 'join', stage: 'waiting', digits: '4071', deadline, localBooks }),
  merge: inFlow({ kind: 'join', stage: 'approved', deadline, localBooks, groupDevices: sampleDevices(5) }),
  restore: { steps: [choose(2), type(SAMPLE_CODE)] },
  restoring: { view: { merging: true } },
  restore_failed: inFlow({
    kind: 'restore',
    stage: 'failed',
    error: syncErrorText('recovery-not-found', '', 'restore'),
  }),
  restored: inFlow({ kind: 'restore', stage: 'done', evicted: true, backupDir: 'backups' }),
  history: { view: IN_GROUP, steps: [press('.sy > section:nth-of-type(3) button'), press('.sy-version', 1)] },
  gone: { view: { ...IN_GROUP, state: 'removed' } },
}

/**
 * Kept apart from the screens above so that these don't get the three usual sizes; their scenes
 * are listed by hand.
 */
const special: Record<string, Screen> = {
  card: { ...code, steps: [showCard] },
  scanner: { steps: [choose(1), press('.sy-camera button')] },
}

const usual = { width: 760, height: 560 }
const phone = { width: 400, height: 860 }

/**
 * In the entries written by hand the single width or height comes after the spread, as it has to
 * win over the one in the shared size.
 */
export const scenes = drawnBy(
  SyncPaneScene,
  inBothLanguages([
    ...Object.keys(screens).flatMap((id): SnapScene[] => [
      { name: `sync_${id}`, ...usual, variant: id },
      { name: `sync_${id}_small`, width: 680, height: 460, variant: id, optIn: true },
      { name: `sync_${id}_touch`, ...phone, variant: `${id}:touch`, optIn: true },
    ]),
    { name: 'sync_status_long', ...usual, height: 1750, variant: 'status', optIn: true },
    { name: 'sync_status_touch_long', ...phone, height: 2400, variant: 'status:touch', optIn: true },
    { name: 'sync_code_narrow', ...phone, width: 320, variant: 'code:touch', optIn: true },
    { name: 'sync_qr_dark', ...phone, variant: 'qr:touch:dark' },
    { name: 'sync_card', width: 794, height: 400, variant: 'card' },
    { name: 'sync_scanner', ...phone, variant: 'scanner:touch' },
  ]),
)

/**
 * Permission is granted at once, and start takes no callback, so no scanned code is ever reported
 * and the scanner stays open for the picture.
 */
const camera: QrService = {
  available: async () => true,
  permission: async () => 'granted',
  requestPermission: async () => 'granted',
  openAppSettings: async () => {},
  start: async () => ({ stop() {}, torch: async () => true }),
}

async function prepare({ view = {} }: Screen, ways: readonly string[]): Promise<void> {
  setSingleWindow(ways.includes('touch'))
  if (ways.includes('dark')) document.documentElement.dataset.theme = 'dark'
  watchViewport()
  await fillShelf(2)
  publishMirror()
  // A copy of the current bridge with just the camera service exchanged; the other members stay as
  // they were.
  installBridge({ ...getBridge(), qr: camera })
  // Ten devices against a maximum of ten: the group is drawn full.
  scriptSync(view, { 'sync.devices': () => ({ ok: true, data: { maxDevices: 10, devices: sampleDevices(10) } }) })
  await loadSettingsPane(settingsPaneOf('sync')!)
}

function SyncPaneScene({ scene: { variant = '' } }: { scene: SnapScene }) {
  const [screen, setScreen] = useState<Screen | null>(null)
  useEffect(() => {
    // "qr:touch:dark" gives the id "qr" and the ways "touch" and "dark"; a bare "qr" gives no ways
    // and so the settings window.
    const [id = '', ...ways] = variant.split(':')
    const chosen = screens[id] ?? special[id]!
    void prepare(chosen, ways).then(() => setScreen(chosen))
  }, [variant])
  return screen && <Shown screen={screen} touch={variant.includes('touch')} />
}

function Shown({ screen, touch }: { screen: Screen; touch: boolean }) {
  // The empty step at the end keeps the list from being empty for screens without steps, and puts
  // one more step after the last press.
  useSceneSteps(() => [...(screen.steps ?? []), () => {}])
  if (!touch) return <SettingsWindow pane="sync" />
  return (
    <div style={{ minHeight: '100vh', padding: 16, background: 'var(--qm-grouped-bg)' }}>
      <SettingsPaneSwitch id="sync" go={() => {}} />
    </div>
  )
}
