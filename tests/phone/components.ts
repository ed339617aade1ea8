// What the stand-in answers in place of the phone: the app's own components and the standard services. What leaves the app lands
// in the device's folder.
import { existsSync, mkdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { basename, dirname, join } from 'node:path'
import type { LocalNotificationSchema } from '@capacitor/local-notifications'
import type { LockStatus } from '../../src/bridge/records.ts'
import { version } from '../../src/core/program/version.ts'
import type { WidgetConfig } from '../../src/core/widgets/configs.ts'
import type { WidgetInboxItem } from '../../src/core/widgets/inbox.ts'
import type { NativeInfo } from '../../src/devices/android/native.ts'
import type * as plugins from '../../src/devices/android/plugins.ts'
import { shellFiles } from './files.ts'
import { fetchHere, type Hosts, httpRequest } from './http.ts'

type Plugins = typeof plugins
export type PluginName = keyof Plugins
/**
 * Joins each component with its own methods only, such as `Share.share`, so a wrong pairing does
 * not compile.
 */
export type CallName = { [Name in PluginName]: `${Name}.${keyof Plugins[Name] & string}` }[PluginName]

/** Of the app's own components every call is answered; of the standard services those that it uses. */
type Components = {
  [Name in PluginName]: Name extends `Quillmoor${string}` ? Omit<Plugins[Name], 'addListener'> : Partial<Plugins[Name]>
}

/** What the phone holds and shows. It outlasts the app's page; tests and the terminal read and set it. */
export function deviceState(folder: string) {
  // A new object for each phone, so phones share nothing. The casts widen values such as
  // `undefined` and `[]`, whose own types would be too narrow to set later.
  return {
    info: {
      debug: false,
      appId: 'example.quillmoor.planner',
      filesDir: folder,
      versionName: version,
      versionCode: 1,
      sdkInt: 34,
      release: '14',
      abi: 'arm64-v8a',
      locale: 'ko-KR',
      model: 'Stand-in',
      manufacturer: 'Nobody',
      emulator: true,
    } as NativeInfo,
    hosts: {} as Hosts,
    appearance: { dark: false, fontScale: 1 },
    insets: { top: 24, right: 0, bottom: 16, left: 0 },
    lock: {
      form: 'mobile',
      enabled: false,
      locked: false,
      authenticating: false,
      generation: 0,
      minutes: null,
      widgets: true,
      method: 'device',
      availability: 'available',
      remote: false,
      notice: null,
      coverNote: null,
    } as LockStatus,
    launchUrl: undefined as string | undefined,
    clipboard: '',
    scanning: false,
    torch: false,
    exactAlarms: true,
    notifications: [] as LocalNotificationSchema[],
    widgets: [] as Partial<WidgetConfig>[],
    inbox: [] as WidgetInboxItem[],
    quickPadBook: undefined as string | undefined,
  }
}

export type DeviceState = ReturnType<typeof deviceState>

/**
 * What an answer cannot do through the state alone. The lock goes this way because the page must
 * also hear of the change; writing to `state.lock` directly would send no event.
 */
export interface DeviceActs {
  setLock(change: Partial<LockStatus>): void
  minimize(): void
  /** The app's page as the system would print it. */
  pdf(landscape: boolean): Promise<Uint8Array>
}

export function components(state: DeviceState, deviceFolder: string, acts: DeviceActs): Components {
  // For calls whose only result is that they ended.
  const done = async () => {}
  // Only the last part of a name counts: `a/b.json` lands as `b.json` in its shelf, and a later
  // file of the same name replaces it.
  const pathOf = (shelf: string, name: string) => join(deviceFolder, shelf, basename(name))
  const read = (path: string) => (existsSync(path) ? readFileSync(path, 'utf8') : undefined)
  // Makes the folder on first use and replaces an existing file. Being async, it turns a failed
  // write into a rejection, which reaches the page as a failed call.
  async function keep(path: string, content: string | Uint8Array): Promise<void> {
    mkdirSync(dirname(path), { recursive: true })
    writeFileSync(path, content)
  }
  async function keepPicture({ key, png, meta }: { key: string; png: string; meta: object }): Promise<void> {
    await keep(pathOf('widgets', `${key}.png`), Buffer.from(png, 'base64'))
    await keep(pathOf('widgets', `${key}.json`), JSON.stringify(meta))
  }
  // Goes by id alone, and ids that are not pending are ignored. The list is replaced, not changed
  // in place.
  function cancel(gone: readonly { id: number }[]): void {
    state.notifications = state.notifications.filter(({ id }) => !gone.some((other) => other.id === id))
  }
  const [credentials, newsCache] = [pathOf('protected', 'credentials'), pathOf('cache', 'news')]

  return {
    QuillmoorNative: {
      ...shellFiles(state.info.filesDir),
      info: async () => state.info,
      openExternal: done,
      openNewsLink: done,
      openNotificationSettings: done,
      clipboardRead: async () => ({ ok: true, text: state.clipboard }),
      // Sets the clipboard first and then gives the answer after the comma.
      clipboardWrite: async ({ text }) => ((state.clipboard = text), { ok: true }),
      clipboardHasText: async () => ({ has: state.clipboard !== '' }),
      async writeShareFile({ name, text, base64 }) {
        // An empty text is still a text; only a missing one leads to `base64`.
        await keep(pathOf('shared', name), text ?? Buffer.from(base64 ?? '', 'base64'))
        return { name, uri: `file://${pathOf('shared', name)}` }
      },
      async fetchNews({ url, etag }) {
        const headers = etag ? { 'If-None-Match': etag } : undefined
        // With the cached tag the server may answer 304 without a body. A redirect is not
        // followed, so its own status goes back to the page.
        const response = await fetchHere(state.hosts, url, { headers, redirect: 'manual' })
        // The answer crosses to the page as JSON, so the bytes travel as base64.
        const body = Buffer.from(await response.arrayBuffer()).toString('base64')
        return { status: response.status, body, etag: response.headers.get('etag') ?? undefined }
      },
      readNewsCache: async () => ({ text: read(newsCache) }),
      writeNewsCache: ({ text }) => keep(newsCache, text),
      setLanguage: done,
      accessibility: async () => ({ screenReader: false }),
      usageExits: async () => ({ exits: [] }),
      powerSave: async () => ({ on: false }),
    },
    QuillmoorChrome: {
      safeArea: async () => state.insets,
      appearance: async () => state.appearance,
      setAppearance: done,
      followKeyboard: done,
      orientation: done,
      repaint: done,
      relayout: done,
      gestureExclusion: done,
      statusBar: done,
    },
    QuillmoorHaptics: { perform: done },
    // A phone without calendars.
    QuillmoorCalendar: {
      status: async () => ({ access: 'granted' }),
      request: async () => ({ access: 'granted' }),
      openSettings: done,
      calendars: async () => ({ calendars: [] }),
      // The list of calendars is empty, so no id can be a right one.
      events: () => Promise.reject(new Error('no such calendar')),
      apply: () => Promise.reject(new Error('no such calendar')),
      watch: done,
    },
    QuillmoorLock: {
      status: async () => state.lock,
      // The change event is on its way before this answer, so the page may hear of the new lock by
      // either path first.
      enable: async () => (acts.setLock({ enabled: true }), { value: 'on' }),
      disable: async () => (acts.setLock({ enabled: false }), { value: 'off' }),
      confirmSensitive: async () => ({ value: true }),
      unlock: async () => acts.setLock({ locked: false }),
      setWidgets: async ({ show }) => acts.setLock({ widgets: show }),
      openDeviceSettings: done,
      ackNotice: async () => acts.setLock({ notice: null }),
      setCoverColor: done,
    },
    QuillmoorSync: {
      // The file itself is the record: without it the status is `none` and the text is undefined.
      readCredentials: async () => ({ status: existsSync(credentials) ? 'ok' : 'none', text: read(credentials) }),
      writeCredentials: ({ text }) => keep(credentials, text),
      // `force` makes clearing succeed when nothing was kept.
      clearCredentials: async () => rmSync(credentials, { force: true }),
      deviceName: async () => ({}),
      // Uses the same clipboard as `clipboardRead`, so a test can read the secret back there.
      copySecret: async ({ text }) => ((state.clipboard = text), { copied: true }),
      secureScreen: done,
      shareText: async () => ({ shared: true }),
      printHtml: ({ html, jobName }) =>
        keep(pathOf('printed', `${jobName}.html`), html).then(() => ({ printed: true })),
      // The name doubles as the token, so `writeDocument` can find the place without any record of
      // open choices.
      pickSaveLocation: async ({ name }) => ({ token: name, name }),
      writeDocument: ({ token, text }) => keep(pathOf('documents', token), text).then(() => ({ name: token })),
    },
    QuillmoorPrint: {
      async print({ jobName, landscape }) {
        // Needs an open page, since the PDF is made from what it shows.
        await keep(pathOf('printed', `${jobName}.pdf`), await acts.pdf(landscape))
        return { state: 'completed' }
      },
    },
    QuillmoorWidgets: {
      configs: async () => ({ configs: state.widgets }),
      async takeInbox({ book }) {
        // Taking empties the inbox for this book only: of items for A, B and A, a call for A gives
        // two and leaves B, and a second call gives none.
        const items = state.inbox.filter((item) => item.book === book)
        state.inbox = state.inbox.filter((item) => !items.includes(item))
        return { items }
      },
      putBook: ({ book, index }) => keep(pathOf('widgets', `${book}.json`), JSON.stringify(index)),
      putPage: keepPicture,
      putPad: keepPicture,
      refresh: done,
      setHandFont: done,
      takeQuickPad: async () => ({ book: state.quickPadBook }),
      usageTaps: async () => ({ taps: [] }),
      usageFacts: async () => ({}),
    },
    App: {
      // Still answers the same link after a reload, so it is up to the page to know that it was
      // used.
      getLaunchUrl: async () => (state.launchUrl ? { url: state.launchUrl } : undefined),
      minimizeApp: async () => acts.minimize(),
      toggleBackButtonHandler: done,
    },
    BarcodeScanner: {
      isSupported: async () => ({ supported: true }),
      checkPermissions: async () => ({ camera: 'granted' }),
      requestPermissions: async () => ({ camera: 'granted' }),
      openSettings: done,
      // Only notes that scanning is on; a found code has to be sent as an event.
      startScan: async () => void (state.scanning = true),
      stopScan: async () => void (state.scanning = false),
      isTorchAvailable: async () => ({ available: true }),
      toggleTorch: async () => void (state.torch = !state.torch),
      isTorchEnabled: async () => ({ enabled: state.torch }),
    },
    CapacitorHttp: { request: (options) => httpRequest(state.hosts, options) },
    Haptics: { impact: done, notification: done, selectionStart: done, selectionChanged: done },
    Keyboard: { show: done, hide: done },
    LocalNotifications: {
      checkPermissions: async () => ({ display: 'granted' }),
      requestPermissions: async () => ({ display: 'granted' }),
      checkExactNotificationSetting: async () => ({ exact_alarm: state.exactAlarms ? 'granted' : 'denied' }),
      // Asking counts as the user's consent, so exact alarms are allowed from here on.
      changeExactNotificationSetting: async () => ((state.exactAlarms = true), { exact_alarm: 'granted' }),
      createChannel: done,
      // No clock runs here: a notification stays pending past its time until it is cancelled or
      // replaced.
      getPending: async () => ({ notifications: state.notifications }),
      cancel: async ({ notifications }) => cancel(notifications),
      async schedule({ notifications }) {
        // A notification that leaves the mark out counts as exact. One such entry refuses the
        // whole batch, before anything is changed.
        if (!state.exactAlarms && notifications.some(({ isExactNotification }) => isExactNotification !== false))
          throw new Error('the settings for exact alarms were opened')
        // An id that is already pending is replaced and not doubled: with 1 and 2 pending,
        // scheduling 2 and 3 leaves 1, the new 2, and 3.
        cancel(notifications)
        state.notifications.push(...notifications)
        return { notifications }
      },
    },
    Network: {},
    Share: { share: async () => ({}) },
    SplashScreen: { hide: done },
    StatusBar: { setStyle: done },
  }
}
