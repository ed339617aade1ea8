// Keeps the widgets of the home screen current for as long as the app runs. They are the shell's; the app only feeds them.
import type { AppService } from '../../bridge/members/device.ts'
import type { StorageService } from '../../bridge/members/storage.ts'
import { serialRunner } from '../../core/base/serial-runner.ts'
import { currentHandFontId, onHandFontChange } from '../../core/lettering/current-font.ts'
import { usageError } from '../../core/usage/usage.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { whenAppReady } from '../../store/shared/app-ready.ts'
import { isMissing, logAs } from '../android/calls.ts'
import type { QuillmoorWidgets } from '../android/native.ts'

/**
 * A new request replaces the waiting one, delay and all: saves at 0 and 1000 ms give one pass,
 * asked for at 3500 ms.
 */
const AFTER_SAVE_MS = 2500
const AFTER_OPENING_MS = 1500
const AFTER_HAND_MS = 600

interface WidgetParts {
  readonly storage: StorageService
  readonly app: AppService
  readonly plugin: QuillmoorWidgets
}

export function refreshWidgets({ storage, app, plugin }: WidgetParts): void {
  let reloads = true
  const reload = serialRunner(
    async () => reloads && plugin.refresh(),
    (error) => {
      // A call that is missing stays missing, so later runs do nothing. After another failure the
      // next notify tries again.
      if (isMissing(error)) reloads = false
      else usageError('widget_reload')
      logAs('[widgets] refresh failed')(error)
    },
  )
  const request = installWidgetPages(plugin, app, reload.notify)
  // The refresh is asked for at once, while the pictures wait until saving has been quiet for a
  // while.
  notifyAfterWrites(storage, () => {
    reload.notify()
    request(AFTER_SAVE_MS)
  })
  followHandFontForWidgets(plugin)
}

/** Answers the function that asks for a pass; a forced one pictures unchanged pages too. */
function installWidgetPages(plugin: QuillmoorWidgets, app: AppService, reload: () => void) {
  let timer: ReturnType<typeof setTimeout> | undefined
  // Stays set until a pass takes it, so a plain request that replaces a forced one cannot weaken
  // it.
  let forced = false
  let paused = false
  let hasWidgets = true
  // Kept as a promise so that `widgetPasses` is set up once: its memory of what was already given
  // must last from pass to pass.
  let updater: Promise<(force: boolean) => Promise<void>> | undefined

  const passes = serialRunner(
    async () => {
      await whenAppReady()
      updater ??= import('./pass.ts').then(({ widgetPasses }) => widgetPasses(plugin, passes.isAsked, reload))
      // Taken and cleared with no await in between: a force asked for while this pass runs is left
      // for the next.
      const force = forced
      forced = false
      const pass = await updater
      await pass(force)
    },
    (error) => {
      if (isMissing(error)) hasWidgets = false
      logAs('[widgets] bake failed')(error)
    },
  )

  function request(delayMs: number, force = false): void {
    forced ||= force
    clearTimeout(timer)
    timer = undefined
    if (!hasWidgets) return
    // Whoever leaves the app looks at the widgets next, and the system may stop the page at any moment.
    if (paused) passes.notify()
    else timer = setTimeout(() => ((timer = undefined), passes.notify()), delayMs)
  }

  void whenAppReady().then(() => request(AFTER_OPENING_MS, true))
  plannerStore.subscribe((now, before) => now.dataOf !== before.dataOf && request(AFTER_OPENING_MS))
  // `paused` has to be set before the request, which then notifies at once instead of starting a
  // timer. With no timer waiting, leaving the app starts no pass.
  app.onPause(() => {
    paused = true
    if (timer !== undefined) request(0)
  })
  app.onResume(() => {
    paused = false
    request(AFTER_OPENING_MS, true)
  })
  return request
}

/**
 * Puts wrappers on the shared `storage` object, so callers that look the method up there are
 * noticed too. The originals are taken out first, else each wrapper would call itself. They run
 * without their object, so they must not need `this`. A failed write skips `after` and still
 * rejects to its caller.
 */
function notifyAfterWrites(storage: StorageService, after: () => void): void {
  const { writeLibrary, writeBook, deleteBook } = storage
  storage.writeLibrary = (text) => writeLibrary(text).then(after)
  storage.writeBook = (id, text) => writeBook(id, text).then(after)
  storage.deleteBook = (id) => deleteBook(id).then(after)
}

/** Widgets write their own lists in the planner's hand. */
function followHandFontForWidgets(plugin: QuillmoorWidgets): void {
  let timer: ReturnType<typeof setTimeout> | undefined
  let passed: string | null = null
  function pass(): void {
    const font = currentHandFontId()
    if (font === passed) return
    // Noted before the answer comes, so the same font is not sent twice meanwhile. A failure
    // clears it, and the next font change sends again.
    passed = font
    plugin.setHandFont({ font }).catch((error: unknown) => {
      passed = null
      logAs('[widgets] hand font not passed')(error)
    })
  }
  // Only the font that stands after 600 quiet ms counts: a change from A to B and back within that
  // time sends nothing.
  function passSoon(): void {
    clearTimeout(timer)
    timer = setTimeout(pass, AFTER_HAND_MS)
  }
  onHandFontChange(passSoon)
  passSoon()
}
