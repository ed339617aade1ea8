// What a window shows that could not start.
import { StartFailure } from '../start/failure.tsx'
import { useSnapReady } from './ready.ts'
import { drawnBy } from './scenes.ts'

/**
 * The same window in the default language and in English.
 */
export const scenes = drawnBy(FailureScene, [
  { name: 'start_failure', width: 639, height: 400 },
  { name: 'start_failure_en', width: 639, height: 400, lang: 'en' },
])

function FailureScene() {
  // The failure page needs no data and is complete at once.
  useSnapReady(true)
  return <StartFailure error={new Error('The program behind this window has ended.')} />
}
