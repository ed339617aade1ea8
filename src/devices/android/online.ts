// What the app asks of its publisher and tells them: news, the plans of partners, the daily ping and usage reports.
import type { AppService } from '../../bridge/members/device.ts'
import type { NewsBridge, NewsTurn } from '../../bridge/members/news.ts'
import type { PartnerService } from '../../bridge/members/partner.ts'
import type { UsageMembers } from '../../bridge/members/usage.ts'
import { wholeText } from '../../bridge/records.ts'
import { bytesOfBase64 } from '../../core/base/base64.ts'
import { isProductLink } from '../../core/news/feed.ts'
import { addresses } from '../../core/program/addresses.ts'
import { currentLanguage } from '../../core/texts/translate.ts'
import type { AppSettings } from '../../services/data/app-settings.ts'
import type { FileApi } from '../../services/data/files.ts'
import { AWAY_MS, NewsService } from '../../services/news/service.ts'
import { PARTNER_TICK_MS, partnerProxy } from '../../services/partner/proxy.ts'
import type { RequestFunction } from '../../bridge/web/request.ts'
import { DailyPing } from '../../services/usage/daily-ping.ts'
import { usageReports } from '../../services/usage/reports.ts'
import { announcer, answerOf, pageClock as clock, send } from './calls.ts'
import type { NativeInfo } from './native.ts'
import { QuillmoorNative, QuillmoorWidgets } from './plugins.ts'
import { nativeRequests, wholeAnswer } from './requests.ts'
import { appInfoOf } from './shell.ts'

interface OnlineParts {
  readonly info: NativeInfo
  readonly app: AppService
  readonly settings: AppSettings
  readonly files: FileApi
}

/**
 * The partner proxy, the ping and the reports go out through the shell's HTTP client and share the
 * page's clock. News uses the clock too, but has a request function of its own.
 */
const line = { request: nativeRequests, clock }

export const phonePartner = (qa: boolean): PartnerService => ({
  ...partnerProxy(line, qa),
  // This comes after the spread, so it wins over an onTick that the proxy itself might bring.
  onTick: (listener) => clock.every(PARTNER_TICK_MS, listener),
})

export function phoneUsage({ info, app, settings }: OnlineParts): UsageMembers {
  // All four conditions must hold. A build that doesn't state telemetryBuild counts as no release,
  // and then the ping gets null for an address.
  const release = !info.debug && !info.testLab && !info.emulator && info.telemetryBuild === true
  const address = release ? addresses.ping : null
  const ping = new DailyPing({ ...line, settings, address, facts: () => appInfoOf(info) })
  const run = { release, qa: info.usageQa === true, trialAddress: info.usageUrl, region: info.country || null }
  const reports = usageReports({ ...line, ...run, ping })
  // Gives a new install its id.
  ping.record()
  ping.start()
  // Coming back to the foreground doesn't run this function again, so each return asks anew
  // whether a ping is due.
  app.onResume(() => void ping.pingIfDue())
  return {
    telemetry: async () => ping.record(),
    setTelemetryEnabled: (on) => ping.setEnabled(on),
    telemetryPreview: async () => ping.text(),
    usage: async () => reports.info,
    usagePost: reports.post,
    async usageEvents({ watch }) {
      // The words anr, oom, anr give a crash list of all three, a hang of 2 and an oom of 1: the
      // counts are taken from the list and remove nothing from it.
      const crash = wordsIn((await answerOf(QuillmoorNative.usageExits({ watch }))).exits)
      // Without watch the widgets aren't asked at all and taps is an empty list.
      const taps = watch ? wordsIn((await answerOf(QuillmoorWidgets.usageTaps())).taps) : []
      const count = (reason: string) => crash.filter((exit) => exit === reason).length
      return { crash, hang: count('anr'), oom: count('oom'), taps }
    },
    usageFacts: () => answerOf(QuillmoorWidgets.usageFacts()),
  }
}

/**
 * The shell's answer has no checked type. Something that is no list counts as empty, and entries
 * that are no strings are dropped.
 */
const wordsIn = (list: unknown): string[] =>
  Array.isArray(list) ? list.filter((word) => typeof word === 'string') : []

export function phoneNews({ info, app, settings, files }: OnlineParts): NewsBridge {
  const trial = info.debug ? trialFeed(info.qa ?? '') : null
  // A release build is live although its trial is null. A debug build is live only with a trial
  // address; without one it gets neither settings nor a feed, and nothing is refreshed at launch
  // or on resume.
  const live = !info.debug || trial !== null
  const address = info.debug ? trial : addresses.newsFeed
  // The news cache is spread over the app's file calls, so reading, atomic writing and making
  // folders go to the shell, while the other calls stay as they are.
  const service = new NewsService({
    request: newsRequests,
    clock,
    platform: 'android',
    lang: currentLanguage,
    settings: live ? settings : null,
    feed: address === null ? null : { address, files: { ...files, ...newsCache } },
  })
  const turns = announcer<[NewsTurn]>()
  // Kept as a promise, because the refresh may end before a page listens for its turn.
  let launch = live ? service.refresh('open') : null
  // Infinity stands for "not away": now minus Infinity is never as large as AWAY_MS, so a resume
  // without a pause before it refreshes nothing.
  let awaySince = Infinity
  service.refreshDaily()
  app.onPause(() => (awaySince = Date.now()))
  app.onResume(() => {
    if (live && Date.now() - awaySince >= AWAY_MS) void service.refresh('open').then(() => turns.tell({}))
    // Put back after each resume, or a second resume without a pause would count the same absence
    // again.
    awaySince = Infinity
  })
  return {
    onTurn(listener) {
      // The first listener takes the launch's turn and later ones find null. A then callback runs
      // only after the current code, so the listener is registered before even a long finished
      // refresh is told.
      void launch?.then(() => turns.tell({}))
      launch = null
      return turns.on(listener)
    },
    open: (asker) => service.open(asker),
    list: (asker) => service.list(asker),
    markListSeen: (asker) => service.markListSeen(asker),
    setFetchEnabled: (on) => service.setFetchEnabled(on),
    onChange: (listener) => service.subscribe(listener),
    openLink(url) {
      // Any other address is dropped without an answer to the caller.
      if (isProductLink(url)) send(QuillmoorNative.openNewsLink({ url }))
    },
  }
}

/** A debug build has news only from its developer's computer, and none in a run that tries the tour. */
function trialFeed(qa: string): string | null {
  const query = new URLSearchParams(qa)
  const address = query.get('newsUrl') ?? ''
  // A missing tour counts as off. So tour=on rules the news out, and so does tourNews=1 even with
  // tour=off.
  const tours = (query.get('tour') ?? 'off') !== 'off' || query.get('tourNews') === '1'
  if (tours || query.has('tourKilled') || query.has('firstRunStep') || address.length > 200) return null
  // The pattern is anchored at both ends: localhost with port 8080 and a plain path passes, while
  // localhost.example or an address with a query doesn't. A missing newsUrl is an empty text here
  // and gives null as well.
  return /^https?:\/\/(localhost|127\.0\.0\.1)(:\d{1,5})?(\/[\w.~/-]*)?$/.test(address) ? address : null
}

const newsRequests: RequestFunction = async ({ address, headers }) => {
  // Headers finds a name in any case of letters. What it lacks is null, which becomes undefined
  // below, so the shell gets no validator.
  const known = new Headers(headers)
  const { status, body, etag, lastModified } = await QuillmoorNative.fetchNews({
    url: address,
    etag: known.get('if-none-match') ?? undefined,
    lastModified: known.get('if-modified-since') ?? undefined,
  })
  // The names must be in small letters, since wholeAnswer looks them up exactly as asked. An
  // answer without a body yields no bytes, as when nothing has changed.
  return wholeAnswer(status, { etag, 'last-modified': lastModified }, body ? bytesOfBase64(body) : null)
}

/** The shell keeps the one file of the news outside the app's folder. */
const newsCache: Pick<FileApi, 'readText' | 'writeAtomic' | 'mkdirs'> = {
  // The path that the caller passes is ignored, for there is just one file. An empty text still
  // counts as a file; only an answer without text is missing.
  async readText() {
    const { text } = await answerOf(QuillmoorNative.readNewsCache())
    return typeof text === 'string' ? { status: 'ok', text } : { status: 'missing' }
  },
  writeAtomic: (_, text) => QuillmoorNative.writeNewsCache({ text: wholeText(text) }),
  mkdirs: async () => {},
}
