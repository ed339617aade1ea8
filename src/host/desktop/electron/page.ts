// The page of a window: it shows the view that the host has loaded and goes nowhere else.
import { isDrawMessage } from '../../../bridge/drawn.ts'
import { portFollows, portName, startedName } from '../../../bridge/port.ts'
import { messageOf } from '../../../core/base/errors.ts'
import { keyCodeOf } from '../../../core/base/key-code.ts'
import { roundedRect } from '../../../core/window/rects.ts'
import { isViewUrl, urlOfView } from '../../bridge/address.ts'
import { createRoad } from '../../bridge/road.ts'
import type { PageServer } from '../../bridge/server.ts'
import type { DesktopWindow, PrintOutcome, ViewAddress, ViewService, WindowEvents } from '../contract.ts'
import type { Emitter } from '../events.ts'
import { selectAllInPage } from '../select-all.ts'
import type { BrowserWindow } from './api.ts'

/**
 * Drives the web contents of one window and turns what happens there into window events. A load
 * asks the page server's address for the current view, waits for the page's own start signal and
 * then reports success or failure, unless a newer load has overtaken it. Navigation and new
 * windows are refused: view addresses lead to a reload, others go out through `linkAsked`. The
 * address, the load counter and the key list are shared by the handlers and the returned methods.
 */
type Contents = BrowserWindow['webContents']

export interface Page extends Pick<
  DesktopWindow,
  'view' | 'load' | 'push' | 'setKeys' | 'edit' | 'picture' | 'pdf' | 'printDialog'
> {
  startScript(): string
  run(script: string): Promise<unknown>
}

export interface PageSurroundings {
  readonly server: PageServer
  readonly tools?: boolean
  readonly service: () => ViewService
  readonly linkAsked: (address: string) => void
}

/**
 * Reasons missing here are reported as `unknown`.
 */
const endings: Partial<Record<string, WindowEvents['gone']['reason']>> = {
  crashed: 'crashed',
  killed: 'killed',
  oom: 'memory',
  'memory-eviction': 'memory',
}
const mmPerInch = 25.4

export function createPage(
  contents: Contents,
  first: ViewAddress,
  around: PageSurroundings & { readonly events: Emitter<WindowEvents>; readonly window: () => DesktopWindow },
): Page {
  const { events, linkAsked } = around
  // Menus and questions are the system's here: nothing is ever asked of a view that offers to draw them.
  const road = createRoad({ ...around, takenByDriver: isDrawMessage })
  // Asked again before each use, also after a wait, because the window may be destroyed in between
  // and its contents must not be touched then.
  const alive = () => (contents.isDestroyed() ? null : contents)
  let address = first
  let loads = 0
  let keys: string[] = []

  async function load(next: ViewAddress): Promise<void> {
    address = next
    // Numbers the loads so that a late one can tell it is stale: if a second starts while the
    // first is pending, `loads` is 2, the first still holds 1 and emits nothing.
    const turn = ++loads
    // The address of the page that is there would only scroll it.
    const query = turn > 1 ? { ...next.query, load: String(turn) } : next.query
    // Becomes null on success and the error's text when loading fails. A failing start script is
    // swallowed and still counts as loaded.
    const failure = await alive()
      ?.loadURL(`${urlOfView({ ...next, query })}${portFollows}`)
      .then(() =>
        alive()
          ?.executeJavaScript(`globalThis.${startedName}`)
          .catch(() => {}),
      )
      .then(() => null, messageOf)
    if (turn !== loads || !alive()) return
    if (failure) events.emit('loadFailed', { reason: failure })
    else events.emit('loaded', null)
  }

  contents.setWindowOpenHandler(({ url }) => {
    linkAsked(url)
    return { action: 'deny' }
  })
  contents.on('will-navigate', (event) => {
    event.preventDefault()
    // Loads the view last asked for, not the address in the event, and only after this cancelled
    // navigation has been dealt with.
    if (isViewUrl(event.url)) setImmediate(() => void load(address))
    else linkAsked(event.url)
  })
  // Whether a window may close is the host's to say.
  contents.on('will-prevent-unload', (event) => event.preventDefault())
  contents.on('render-process-gone', (_, { reason }) => {
    if (reason !== 'clean-exit') events.emit('gone', { reason: endings[reason] ?? 'unknown' })
  })
  contents.on('unresponsive', () => events.emit('hung', null))
  contents.on('console-message', ({ level, message }) =>
    events.emit('pageMessage', { level: level === 'debug' ? 'info' : level, text: message }),
  )
  contents.on('context-menu', (_, { x, y, isEditable, selectionText }) =>
    events.emit('menuAsked', { at: { x, y }, editable: isEditable, selection: selectionText }),
  )
  contents.on('before-input-event', (event, { type, key, code, control, alt, shift, meta, isAutoRepeat }) => {
    if (type !== 'keyDown') return
    const pressed = keyCodeOf({ key, code, keyCode: 0 })
    const held = [control && 'Ctrl', alt && 'Alt', shift && 'Shift', meta && 'Meta']
    // Ctrl and Shift held with a code of `KeyS` give `Ctrl+Shift+S`. Entries passed to `setKeys`
    // must name the modifiers in this same order to match.
    const combination = [...held.filter(Boolean), pressed.replace(/^(Key|Digit)/, '')].join('+')
    if (around.tools && combination === 'F12') contents.openDevTools({ mode: 'detach' })
    if (around.tools && combination === 'F5') void load(address)
    if (!keys.includes(combination)) return
    event.preventDefault()
    // Repeats of a held key are kept from the page as well, but only the first press is reported.
    if (!isAutoRepeat) events.emit('keyPressed', { keys: combination })
  })

  return {
    view: () => address.view,
    load,
    push: road.push,
    // Nobody promises that it runs before the page's first script.
    startScript: () => road.startScript(`dispatchEvent(new Event(${JSON.stringify(portName)}))`),
    // The `true` runs the script as if a user had acted, which some browser functions demand.
    run: async (script) => alive()?.executeJavaScript(script, true),
    setKeys: (next) => void (keys = next),
    // Apart from `selectAll`, a command is itself the name of a method of the contents.
    edit: (command) =>
      command === 'selectAll'
        ? void alive()
            ?.executeJavaScript(selectAllInPage)
            .catch(() => {})
        : alive()?.[command](),
    async picture(part) {
      const image = await alive()?.capturePage(part && roundedRect(part), { stayHidden: true })
      // An empty capture is answered like a destroyed window, with null.
      return image && !image.isEmpty() ? image.toPNG() : null
    },
    // Electron wants inches here: a width of 210 mm becomes about 8.27.
    pdf: async ({ widthMm, heightMm, landscape = false }) =>
      (await alive()?.printToPDF({
        pageSize: { width: widthMm / mmPerInch, height: heightMm / mmPerInch },
        margins: { top: 0, right: 0, bottom: 0, left: 0 },
        landscape,
        printBackground: true,
        generateTaggedPDF: false,
      })) ?? null,
    printDialog: ({ widthMm, heightMm, landscape = false }) =>
      new Promise<PrintOutcome>((done) => {
        if (!alive()) return done('failed')
        // In thousandths of a millimetre.
        const pageSize = { width: Math.round(widthMm * 1000), height: Math.round(heightMm * 1000) }
        // Electron reports a cancelled dialog as a failure with a reason, so only the wording
        // tells the two apart.
        contents.print(
          { pageSize, margins: { marginType: 'none' }, landscape, printBackground: true },
          (printed, why) => done(printed ? 'done' : /cancel/i.test(why) ? 'cancelled' : 'failed'),
        )
      }),
  }
}
