// What opens over the touch forms: the settings, the menu of a page's date, and the phone's planner menu and calendar.
import { useState } from 'react'
import type { SnapScene } from '../../core/snap/scenes.ts'
import { currentLanguage } from '../../core/texts/translate.ts'
import { PhoneSheets } from '../../devices/phone/sheets/phone-sheets.tsx'
import { TouchPageToolHosts } from '../../devices/touch/day-menu.tsx'
import { sampleDay, samplePlanner } from '../../paper/sample-planner.ts'
import { navStore } from '../../store/nav/nav-store.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { publishMirror } from '../../store/shared/publish-mirror.ts'
import { syncViewStore } from '../../store/shared/sync-view.ts'
import { setCommandRunner } from '../../ui/commands.ts'
import { overlayStore } from '../../ui/state/overlay-requests.ts'
import { openSheet } from '../../ui/state/phone-ui.ts'
import { FixedToday } from '../../ui/state/today.ts'
import { runCommand } from '../commands/run.ts'
import { SettingsSheetHost } from '../touch/settings/settings-sheet.tsx'
import { drawnBy, inBothLanguages } from './scenes.ts'
import { press, useSceneSteps } from './steps.ts'
import { showAsDevice } from './touch-device.ts'

/**
 * Each entry of one table pairs a window size with the steps that open something over an empty
 * desk. The scene list is made from that table, in both languages and once more in dark. When a
 * scene is drawn, its name settles the device and the look, the stores are filled with the sample
 * planner, and the steps found under its variant are run.
 */
const phone = { width: 390, height: 844 }
const tablet = { width: 820, height: 1180 }

/**
 * Calling this gives back a step and opens nothing yet. The store is read when the step runs, not
 * while the table below is being built.
 */
const settings = (pane?: string) => () => overlayStore.getState().openSettings(pane)
const anchor = { x: 120, y: 90, width: 260, height: 50 }
const dateMenu = () => overlayStore.getState().openPage(sampleDay, { where: 'page', anchor })

/**
 * A value after the spread wins, so phone_settings keeps the phone's width of 390 but is 2000 high
 * instead of 844.
 */
const shown: Readonly<Record<string, { width: number; height: number; steps: readonly (() => void)[] }>> = {
  phone_settings: { ...phone, height: 2000, steps: [settings()] },
  phone_settings_bars: { ...phone, steps: [settings('bars')] },
  phone_settings_pens: { ...phone, steps: [settings(), press('[data-settings-row="pens"]')] },
  phone_date_menu: { ...phone, steps: [dateMenu] },
  phone_date_question: { ...phone, steps: [dateMenu, press('[data-step="skip"]')] },
  phone_book_menu: { ...phone, steps: [() => openSheet('book')] },
  phone_calendar: { ...phone, steps: [() => openSheet('date')] },
  phone_calendar_wide: { width: 844, height: 390, steps: [() => openSheet('date')] },
  tablet_settings: { ...tablet, steps: [settings()] },
  tablet_date_menu: { ...tablet, steps: [dateMenu] },
}

/**
 * The variant keeps the key of the table, so a copy with a changed name still finds its steps:
 * phone_calendar_dark looks up phone_calendar.
 */
const all = Object.entries(shown).map(([name, { width, height }]): SnapScene => ({
  name,
  variant: name,
  width,
  height,
}))

export const scenes = drawnBy(TouchSheet, [
  ...inBothLanguages(all),
  ...all.map((scene): SnapScene => ({ ...scene, name: `${scene.name}_dark`, optIn: true })),
])

/**
 * The name carries two settings: phone_date_menu_dark gives a dark phone, and a name that does not
 * begin with "phone" gives a tablet.
 */
function openSample({ name }: SnapScene): void {
  showAsDevice({ device: name.startsWith('phone') ? 'phone' : 'tablet', dark: name.endsWith('_dark') })
  const { entry, data } = samplePlanner(currentLanguage())
  plannerStore.useMemoryBook(entry, data)
  navStore.getState().set({ day: sampleDay })
  syncViewStore.setState({ ready: true, state: 'off' })
  setCommandRunner(runCommand)
  publishMirror()
}

function TouchSheet({ scene }: { scene: SnapScene }) {
  // The initializer runs during the first render, before the children below render, so they
  // already find the sample planner. In an effect it would come after their first reading of the
  // stores.
  useState(() => openSample(scene))
  // The variant must be a key of the table, or reading its steps throws.
  useSceneSteps(() => [...shown[scene.variant!]!.steps, () => {}])
  return (
    <FixedToday value={sampleDay}>
      <div style={{ height: '100%', background: 'var(--qm-desk)' }} />
      <SettingsSheetHost />
      <TouchPageToolHosts />
      <PhoneSheets />
    </FixedToday>
  )
}
