// What comes from outside: the card of news, the question of the statistics, both panes with a receiver, the way to a partner's plan
// and its planner.
import { type ReactNode, useEffect, useState } from 'react'
import { getBridge, useBridge as installBridge } from '../../bridge/current.ts'
import { produce } from '../../core/base/produce.ts'
import { addDaysToKey, mondayOfKey } from '../../core/calendar/day-key.ts'
import { validateNewsItem } from '../../core/news/feed.ts'
import { parseReleaseNotes, RELEASE_NOTES } from '../../core/news/release-notes.ts'
import { pickLaunchCard } from '../../core/news/rules.ts'
import { demoNewsFeed } from '../../core/news/sample-feed.ts'
import { applyPartnerEvents } from '../../core/partner/apply-events.ts'
import { buildPartnerPlanner } from '../../core/partner/build.ts'
import { startDateRange } from '../../core/partner/pack.ts'
import { readPlanInfo } from '../../core/partner/plan.ts'
import { SAMPLE_PLAN_CODE, samplePlan } from '../../core/partner/sample-plan.ts'
import { version } from '../../core/program/version.ts'
import { newPlannerData } from '../../core/records/planner.ts'
import type { SnapScene } from '../../core/snap/scenes.ts'
import { currentLanguage } from '../../core/texts/translate.ts'
import { pingText } from '../../core/usage/ping.ts'
import { NewsCardDialog, NewsCardSheet } from '../../online/news/card.tsx'
import { PartnerFlowHost } from '../../online/partner/flow-card.tsx'
import { flowStore, type PartnerFlow } from '../../online/partner/flow-store.ts'
import { refreshUsageGate, usageConsentStore } from '../../online/usage/consent.ts'
import { UsageOptInPrompt } from '../../online/usage/prompt.tsx'
import { PageFrameContext, PaperViewContext, plainPaper } from '../../paper/frame/page-context.ts'
import { PageFace } from '../../paper/page-face.tsx'
import { loadHandFontOnce } from '../../paper/text/hand-font-loader.ts'
import { todayKey } from '../../store/nav/moves.ts'
import { linkStateStore } from '../../store/partner/device.ts'
import { sharedSettingsStore } from '../../store/shared/settings.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { publishMirror } from '../../store/shared/publish-mirror.ts'
import { setCommandRunner } from '../../ui/commands.ts'
import { isTouchForm } from '../../ui/state/device.ts'
import { runCommand } from '../commands/run.ts'
import { settingsPaneOf } from '../settings/pane-choice.ts'
import { loadSettingsPane, SettingsPaneSwitch } from '../settings/pane-switch.tsx'
import { SettingsWindow } from '../settings/settings-window.tsx'
import { useSnapReady } from './ready.ts'
import { drawnBy, inBothLanguages } from './scenes.ts'
import { showAsDevice } from './touch-device.ts'

const PAGE = { width: 639, height: 1000 }
const PHONE = { width: 400, height: 860 }
/**
 * Read once when the module loads. The plan, the pages and the events are counted from this same
 * day, so they fit together even if midnight passes meanwhile.
 */
const TODAY = todayKey()
const PLAN = samplePlan(TODAY)

/**
 * Draws the day that lies the given number of days after today. As a cover the page is not
 * interactive.
 */
const Page = ({ after, front = null }: { after: number; front?: 'cover' | null }) => {
  const day = addDaysToKey(TODAY, after)
  return (
    <PaperViewContext value={plainPaper}>
      <PageFrameContext value={{ x: 0, y: 0, ...PAGE }}>
        <PageFace kind="daily" day={day} week={mondayOfKey(day)} front={front} interactive={!front} />
      </PageFrameContext>
    </PaperViewContext>
  )
}

/** With a first lecture heard and a quiz half solved. */
function openPartnerPlanner(start: string | null): void {
  // A null start gives a planner without a chosen first day, and it is the case that gets the
  // events below.
  const order = { code: SAMPLE_PLAN_CODE, sandbox: false, start, created: `${TODAY}T00:00:00Z`, today: '9999-12-31' }
  const { book, prepare } = buildPartnerPlanner(PLAN, order)
  // Turns a clock time into a full time of today in UTC: '09:20' becomes today's date followed by
  // T09:20:00Z.
  const at = (time: string) => `${TODAY}T${time}:00Z`
  const events = [
    {
      key: 'a',
      itemId: 'l0',
      kind: 'lecture',
      status: 'completed',
      at: at('10:00'),
      startedAt: at('09:20'),
      endedAt: at('10:00'),
    },
    {
      key: 'b',
      itemId: 'q0',
      kind: 'quiz',
      status: 'progress',
      at: at('14:30'),
      startedAt: at('14:00'),
      endedAt: at('14:30'),
      solved: 12,
    },
  ]
  const built = produce(newPlannerData(), prepare)
  // The events are applied just when start is null; with a date, the ?? stops before them and the
  // planner opens with nothing done yet.
  plannerStore.useMemoryBook(
    book,
    produce(built, (data) => start ?? applyPartnerEvents(data, events, 0)),
  )
  linkStateStore.setState({ reachable: true })
}

/**
 * Puts a bridge in place that answers as if a receiver existed. It is laid over the current
 * bridge, so whatever is not named here still goes to the one beneath. It must be installed before
 * the code that asks it, which is why prompt and pane call it first.
 */
function scriptReceivers(region: string | null): void {
  const bridge = getBridge()
  const installId = '3f2b8c1e-7a54-4d09-9c66-52e1b0a7d843'
  // The list itself comes from the bridge beneath; only the host's name is replaced.
  const list = async (asker: { syncOn: boolean }) => ({
    ...(await bridge.news!.list(asker))!,
    feedHost: 'quillmoor.example',
  })
  const shell = {
    ...bridge.shell,
    telemetry: async () => ({ enabled: true, installId, lastPingDay: TODAY, hasReceiver: true }),
    // Uses the same installation id as the telemetry answer, so the preview and the settings
    // agree. If pingText yields nothing, the preview is an empty text.
    telemetryPreview: async () =>
      pingText(installId, { ...(await bridge.shell.appInfo()), osRelease: '10.0.22631' }) ?? '',
    // The region is what tells the two prompt scenes apart: one passes 'KR', the other null.
    usage: async () => ({ flag: true, qa: false, target: 'production' as const, region }),
  }
  installBridge({
    ...bridge,
    shell,
    news: { ...bridge.news!, list, markListSeen: async () => {}, onChange: () => () => {} },
  })
}

function newsCard(withFeed: boolean): ReactNode {
  // A rejected item comes back from validateNewsItem as a string and is dropped, so a faulty one
  // does not stop the rest. Without the feed the list is empty, and the card has to come from the
  // release notes.
  const items = demoNewsFeed(TODAY)
    .items.map(validateNewsItem)
    .flatMap((read) => (withFeed && typeof read !== 'string' ? read.item : []))
  const env = {
    platform: 'win',
    appVersion: version,
    today: TODAY,
    lang: currentLanguage(),
    syncOn: false,
    firstRun: false,
  }
  // Nothing has been seen yet, neither a version nor a card. A card is expected for certain here:
  // if the rules picked none, the dialog would be handed an empty value.
  const card = pickLaunchCard(
    env,
    { lastSeenAppVersion: null, since: null, seen: [] },
    { items, notes: parseReleaseNotes(RELEASE_NOTES) },
  ).card!
  return isTouchForm() ? <NewsCardSheet card={card} /> : <NewsCardDialog card={card} still />
}

/**
 * Puts the flow straight at one of its steps, with the plan already at hand, so nothing is fetched
 * on the way. The store is set before the host is returned, which reads the flow from there. The
 * chosen start lies four days ahead: on 2026-03-11 it would be 2026-03-15.
 */
function flowAt(step: PartnerFlow['step']): ReactNode {
  const info = readPlanInfo({ ...PLAN, status: 'new' })!
  const range = startDateRange(PLAN, TODAY)
  const flow = {
    code: SAMPLE_PLAN_CODE,
    sandbox: false,
    info,
    step,
    busy: false,
    plan: PLAN,
    range,
    start: addDaysToKey(TODAY, 4),
  }
  flowStore.setState({ flow })
  return <PartnerFlowHost />
}

/**
 * The receivers come first, because the gate is refreshed against them. Then prompt alone is set
 * to true, and the refreshed rest of the state is kept.
 */
async function prompt(region: string | null): Promise<ReactNode> {
  scriptReceivers(region)
  await refreshUsageGate()
  usageConsentStore.setState(({ state }) => ({ state: { ...state, prompt: true } }))
  return <UsageOptInPrompt />
}

/**
 * Waits for the pane's code before returning it, so the pane is there at the first drawing. On a
 * touch form it stands alone on a plain ground; elsewhere it sits in the settings window.
 */
async function pane(id: string): Promise<ReactNode> {
  scriptReceivers('KR')
  publishMirror()
  await loadSettingsPane(settingsPaneOf(id)!)
  if (!isTouchForm()) return <SettingsWindow pane={id} />
  return (
    <div style={{ minHeight: '100vh', padding: 16, background: 'var(--qm-grouped-bg)' }}>
      <SettingsPaneSwitch id={id} go={() => {}} />
    </div>
  )
}

/** Of the open planner, of one that is gone, and of a request without an answer. */
function notePlanLinks(): void {
  const note = { c: SAMPLE_PLAN_CODE, p: 'a', n: '토브렐', pi: 'a', title: PLAN.title, pid: 'A'.repeat(22), out: 3 }
  const notes = [note, { ...note, c: 'B'.repeat(22) }, { ...note, c: '', unsure: true }]
  // A link is filed under its code. One without a code takes its place in the list instead, so it
  // still has a key of its own.
  const settings = Object.fromEntries(notes.map((link, at) => [`partner.link.${link.c || at}`, link]))
  sharedSettingsStore.setState({ settings, loaded: true })
}

/**
 * How one scene comes about. draw may be asynchronous, and it also prepares the stores its drawing
 * needs. Without a size the scene is as large as a page.
 */
interface Row {
  readonly draw: () => ReactNode | Promise<ReactNode>
  /** What lies beneath, and what is pressed once it is there. */
  readonly overPage?: true
  readonly press?: string
  readonly size?: { readonly width: number; readonly height: number }
}

/**
 * These scenes are drawn in both languages, and on a phone as well. The partner's flow below is
 * passed on without the doubling by language, and the pages have no phone scene.
 */
const spoken: Readonly<Record<string, Row>> = {
  news: { draw: () => newsCard(true), overPage: true },
  whatsnew: { draw: () => newsCard(false), overPage: true },
  usage_prompt: { draw: () => prompt('KR'), overPage: true, press: '.usage-link' },
  usage_prompt_optin: { draw: () => prompt(null), overPage: true, press: '.usage-link' },
  settings_news_feed: {
    draw: () => pane('news'),
    press: '[data-news-row="demo-sync-check"] button',
    size: { width: 760, height: 640 },
  },
  settings_plan_links: {
    draw() {
      notePlanLinks()
      return pane('books')
    },
    size: { width: 760, height: 1500 },
  },
  settings_privacy_receiver: {
    draw: () => pane('privacy'),
    press: '[data-usage-settings] :is(.kit-btn, .qm-action)',
    size: { width: 760, height: 980 },
  },
}

const korean: Readonly<Record<string, Row>> = {
  partner_intro: { draw: () => flowAt('intro'), overPage: true },
  partner_consent: { draw: () => flowAt('consent'), overPage: true },
  partner_start: { draw: () => flowAt('start'), overPage: true },
}

const pages: Readonly<Record<string, Row>> = {
  partner_cover: { draw: () => <Page after={0} front="cover" /> },
  partner_lecture_day: { draw: () => <Page after={0} /> },
  partner_exam_day: { draw: () => <Page after={PLAN.days.length - 1} /> },
  partner_joined_day: {
    // OnlineScene has already opened a planner without a start by the time this runs. This one
    // replaces it, with a start six days ahead, and the page shows that very day.
    draw() {
      openPartnerPlanner(addDaysToKey(TODAY, 6))
      return <Page after={6} />
    },
  },
}

/**
 * The three tables are merged into one by name, so a name used twice would hide the earlier row.
 */
const rows = { ...spoken, ...korean, ...pages }
const scenesOf = (those: typeof rows) =>
  Object.entries(those).map(([name, { size = PAGE }]) => ({ name, ...size, variant: name }))
/**
 * The variant remains the name of the row, so the same drawing is found, while the name gets the
 * ending by which OnlineScene knows to act as a phone. PHONE is spread later and replaces the
 * row's own size.
 */
const onPhone = scenesOf({ ...spoken, ...korean }).map((scene): SnapScene => ({
  ...scene,
  ...PHONE,
  name: `${scene.name}_touch`,
  optIn: true,
}))

export const scenes = drawnBy(OnlineScene, [
  ...inBothLanguages(scenesOf(spoken)),
  ...scenesOf({ ...korean, ...pages }),
  ...onPhone,
])

/**
 * A plain pause for answers that arrive after the drawing. OnlineScene waits twice, before and
 * after the press, so a scene takes at least a second to be ready.
 */
const ANSWERS_MS = 500
const answered = () => new Promise((done) => setTimeout(done, ANSWERS_MS))

function OnlineScene({ scene: { name, variant = '' } }: { scene: SnapScene }) {
  const { draw, overPage, press } = rows[variant]!
  const [drawn, setDrawn] = useState<ReactNode>(null)
  const [ready, setReady] = useState(false)
  useEffect(() => {
    void (async () => {
      // This must come before draw, since newsCard and pane ask isTouchForm to choose between
      // their two forms.
      if (name.endsWith('_touch')) showAsDevice({ device: 'phone' })
      setCommandRunner(runCommand)
      // The planner is opened before the drawing, both for the page beneath and for the scenes
      // that read it. A row that needs another one opens it in its own draw.
      openPartnerPlanner(null)
      await loadHandFontOnce('cute')
      setDrawn(await draw())
      await answered()
      // A selector that finds nothing is passed over in silence, and the scene still becomes
      // ready, without the press.
      if (press) document.querySelector<HTMLElement>(press)?.click()
      await answered()
      setReady(true)
    })()
  }, [name, draw, press])
  // Ready is reported after the press and the second pause. If draw fails, it stays false.
  useSnapReady(ready)
  return (
    <>
      {drawn && overPage && <Page after={0} />}
      {drawn}
    </>
  )
}
