// Files, links and facts of the app. Menus, the settings sheet and opening a file are those of any single window.
import { createBrowserShell } from '../../bridge/browser.ts'
import type { ShellService } from '../../bridge/members/shell.ts'
import type { AppInfo, SavedFile } from '../../bridge/records.ts'
import { messageOf } from '../../core/base/errors.ts'
import { translate } from '../../core/texts/translate.ts'
import type { PlannerFiles } from '../../services/data/planners.ts'
import { describeLink, isAllowedAppLink } from '../../services/links/app-links.ts'
import { answerOf, send } from './calls.ts'
import type { NativeInfo } from './native.ts'
import { QuillmoorNative, QuillmoorSync } from './plugins.ts'
import { offerFile } from './sharing.ts'

const CANCELED = { ok: false, canceled: true } as const

/**
 * The web view's language goes first and the shell's locale counts only when that is empty: ko-KR
 * gives ko, anything not starting with ko gives en. Without a Chrome version in the user agent,
 * engine is empty.
 */
export const appInfoOf = (info: NativeInfo): AppInfo => ({
  version: info.versionName || '1.0.0',
  build: String(info.versionCode),
  packaged: !info.debug,
  platform: 'android',
  osRelease: info.release,
  arch: /^x86/i.test(info.abi) ? 'x86_64' : 'arm64',
  lang: /^ko/i.test(navigator.language || info.locale) ? 'ko' : 'en',
  runtime: '',
  engine: /Chrome\/([\d.]+)/.exec(navigator.userAgent)?.[1] ?? '',
})

export function phoneShell(facts: AppInfo, planners: PlannerFiles): ShellService {
  // How many parts of the app want the screen protected right now.
  let protectors = 0
  return {
    ...createBrowserShell(facts.version),
    // A plain text goes to a place the person picks, anything else to the share sheet. Failures
    // come back as an answer with ok false and are not thrown.
    async saveTextFile(name, text, { kind, title = translate('백업 내보내기') } = {}) {
      try {
        // The await is needed: without it a failed save would slip past the catch below.
        if (kind === 'text') return await saveDocument(name, text)
        return (await offerFile({ name, text }, title)) ? { ok: true, path: name, name } : CANCELED
      } catch (error) {
        return { ok: false, error: messageOf(error) }
      }
    },
    protectScreen(on) {
      const before = protectors
      // On, on, off, off counts 1, 2, 1, 0, and the shell is told only at the first and the last.
      // An off too many stays at 0, so it can't swallow the next on.
      protectors = Math.max(0, before + (on ? 1 : -1))
      if (before > 0 !== protectors > 0) send(QuillmoorSync.secureScreen({ on }))
    },
    focusMain() {},
    bookFileInfo: (id) => planners.bookInfo(id),
    listBackups: () => planners.backups.list(),
    readBackupBook: (day, id) => planners.backups.readBook(day, id),
    appInfo: async () => facts,
    openExternal,
    // The copied text is to be cleared after one minute unless the caller says otherwise.
    copySecret: async (text, clearAfterMs = 60_000) =>
      (await answerOf(QuillmoorSync.copySecret({ text, clearAfterMs }))).copied === true,
  }
}

/**
 * Each way out of the app made here passes this check. A refused address is logged only as
 * describeLink puts it.
 */
function openExternal(url: string): void {
  if (isAllowedAppLink(url)) send(QuillmoorNative.openExternal({ url }))
  else console.warn(`[shell] blocked external url ${describeLink(url)}`)
}

/** The app has one page: an address that would get a window of its own leaves the app, if it may. */
export function openWindowsOutside(): void {
  // Taken before the replacement, or the call below would run into itself; bound, because the
  // browser's open needs its window.
  const own = window.open.bind(window)
  window.open = (address, ...rest) => {
    // Only https and mailto addresses are led outside. Others, also a missing one, go to the
    // browser's own open.
    if (!/^(https|mailto):/i.test(String(address))) return own(address, ...rest)
    openExternal(String(address))
    // There is no window to hand back, so callers must be ready for null.
    return null
  }
}

async function saveDocument(name: string, text: string): Promise<SavedFile> {
  const picked = await QuillmoorSync.pickSaveLocation({ name, mime: 'text/plain' })
  // No token means that there is no place to write to, which counts as cancelled.
  if (picked.canceled || !picked.token) return CANCELED
  // The name after writing goes first, as it may differ from the one asked for; then the picked
  // one, then the asked one.
  const written = (await QuillmoorSync.writeDocument({ token: picked.token, text }))?.name || picked.name || name
  return { ok: true, path: written, name: written }
}
