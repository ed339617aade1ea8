// Start-up of a view: turns the window that loaded the program into the view that its address names.
import { StrictMode, useEffect } from 'react'
import { flushSync } from 'react-dom'
import { createRoot } from 'react-dom/client'
import { isPhoneApp, loadBridge } from '../../bridge/current.ts'
import { viewLanguage } from '../../bridge/language.ts'
import type { ViewName } from '../../bridge/records.ts'
import { showsPlanner, viewOfWindow } from '../../bridge/view-names.ts'
import { currentLanguage, setLanguage, translate } from '../../core/texts/translate.ts'
import { contentStands } from '../../ui/content-stands.ts'
import { StartFailure } from './failure.tsx'
import { readPlannerAhead } from './read-ahead.ts'
import { loadRoot } from './roots.tsx'
import { startSteps } from './steps.ts'
import './start.css'

/** These views reach nothing but the program itself. */
const closedViews: readonly string[] = [
  'palette',
  'settings',
  'pdf',
  'print',
  'onboarding',
  'rings',
  'deskpads',
  'deskside',
  'deskboard',
  'traymenu',
  'compose',
] satisfies (ViewName | 'deskpads')[]

/** The host shows these as soon as they have started: nobody may see them half drawn. */
const shownOnceStarted: readonly string[] = ['settings', 'compose'] satisfies ViewName[]

/** Ends when the view is mounted, or has failed. */
export async function startRenderer(): Promise<void> {
  performance.mark('its script runs')
  const view = viewOfWindow()
  setLanguage(viewLanguage())
  document.documentElement.lang = currentLanguage()
  if (closedViews.includes(view)) tightenContentPolicy()
  // Served from their sources, modules lack the English that the build gives them.
  if (import.meta.env.DEV) await import('../../core/texts/english.ts')

  const place = document.getElementById('root')!
  const fail = (error: unknown) => {
    console.error('[quillmoor] could not start', error)
    // A root that failed while drawing is gone: the failure page gets one of its own.
    const page = document.createElement('div')
    place.replaceChildren(page)
    createRoot(page).render(<StartFailure error={error} />)
    // There may be no bridge to tell.
    if (isPhoneApp()) void import('../../devices/android/system.ts').then(({ hideSplash }) => hideSplash())
  }
  // The program kept ending: this page runs none of it.
  if (new URLSearchParams(location.search).has('failed')) return fail(translate('플래너가 여러 번 멈췄어요.'))
  try {
    const bridge = await loadBridge(async () => (await import('../../devices/android/bridge.ts')).createPhoneBridge())
    if (showsPlanner(view) && bridge.kind === 'desktop') readPlannerAhead(bridge)
    const Root = loadRoot(view)
    for (const step of startSteps) await step({ view, bridge })
    const Loaded = await Root
    performance.mark('its view is loaded')
    await new Promise<void>((done) => {
      const onUncaughtError = (error: unknown) => {
        fail(error)
        done()
      }
      const root = createRoot(place, { onUncaughtError })
      const draw = () =>
        root.render(
          <StrictMode>
            <Loaded />
            <Mounted tell={done} />
          </StrictMode>,
        )
      // A small window has all that it shows; the planner's file arrives while its window is drawn.
      if (showsPlanner(view)) draw()
      else flushSync(draw)
    })
    if (shownOnceStarted.includes(view)) await contentStands()
  } catch (error) {
    fail(error)
  }
}

function Mounted({ tell }: { tell: () => void }) {
  useEffect(() => tell(), [tell])
  return null
}

function tightenContentPolicy(): void {
  const policy = document.createElement('meta')
  policy.httpEquiv = 'Content-Security-Policy'
  policy.content = "script-src 'self'; connect-src 'self'; object-src 'none'; base-uri 'none'"
  document.head.prepend(policy)
}
