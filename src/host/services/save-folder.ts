// Where the form for saving a PDF or a backup begins: in the folder that was chosen last.
import { stat } from 'node:fs/promises'
import { dirname } from 'node:path'
import { setTimeout as after } from 'node:timers/promises'
import type { Host } from './host.ts'

type Asking = Pick<Host, 'settings' | 'desktop'>

const SETTING = 'saveFolder'
/** A drive in the network may be gone, which some systems notice late. */
const LOOK_MS = 1000

export async function saveFolder({ settings, desktop }: Asking): Promise<string> {
  const last = settings.get(SETTING)
  const isThere =
    typeof last === 'string' &&
    (await Promise.race([
      stat(last).then(
        (found) => found.isDirectory(),
        () => false,
      ),
      after(LOOK_MS, false, { ref: false }),
    ]))
  return isThere ? last : desktop.files.folder('documents')
}

export function noteSaveFolder({ settings }: Asking, path: string): void {
  const folder = dirname(path)
  if (settings.get(SETTING) !== folder) void settings.set({ [SETTING]: folder })
}
