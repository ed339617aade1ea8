// What each driver's start begins with: where the planners lie, and what the engine must be told.
import { mkdtempSync, rmSync } from 'node:fs'
import { homedir, tmpdir } from 'node:os'
import { join, resolve } from 'node:path'
import { pageHost } from '../bridge/address.ts'
import { pdfTestFolder, snapFolder } from '../start/switches.ts'

type Environment = Readonly<Record<string, string | undefined>>

/** The start script begins anew when the host ends with this code. */
export const startAgainCode = 75

/** Pictures of the views and trial PDFs need nobody's planners and no display. */
export const isTrialRun = (args: readonly string[]) => snapFolder(args) !== null || pdfTestFolder(args) !== null

/** A trial run has a passing one, which `leave` removes. */
export function dataFolderOfRun(args: readonly string[], env: Environment): { path: string; leave(): void } {
  if (!isTrialRun(args)) return { path: usualDataFolder(env), leave() {} }
  const path = mkdtempSync(join(tmpdir(), 'quillmoor-snap-'))
  return { path, leave: () => rmSync(path, { recursive: true, force: true }) }
}

export function usualDataFolder(env: Environment): string {
  if (env.QUILLMOOR_DATA_DIR) return resolve(env.QUILLMOOR_DATA_DIR)
  const places: Partial<Record<string, string>> = {
    win32: env.APPDATA ?? join(homedir(), 'AppData', 'Roaming'),
    darwin: join(homedir(), 'Library', 'Application Support'),
  }
  return join(places[process.platform] ?? env.XDG_DATA_HOME ?? join(homedir(), '.local', 'share'), 'Quillmoor')
}

/** What a planner's window must not do. */
const unwantedFeatures = ['Translate', 'GlobalMediaControls', 'OverscrollHistoryNavigation']
/** Left to read scripts in the background, the engine compiles every one anew, though it keeps them compiled. */
const keptScripts = 'BackgroundResourceFetch:background-script-response-processor/false'

/** With `noCurl` live pages cannot be pictured, and turn flat. */
export const engineSwitches = (port: number, noCurl = false): Record<string, string> => ({
  'host-resolver-rules': `MAP ${pageHost}:80 127.0.0.1:${port}`,
  'disable-features': unwantedFeatures.join(),
  'enable-features': [keptScripts, ...(noCurl ? [] : ['CanvasDrawElement'])].join(),
  // On a slow computer a page is blank for many seconds, in which the engine would throw all keys away, or do its own with them.
  'allow-pre-commit-input': '',
})
