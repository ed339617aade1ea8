/*
 * Runs the real program against a local peer that plays the servers for partner plans, news and
 * usage statistics, and checks both what the person sees and what goes over the wire. Before each
 * test a new data folder and a peer are made; the test sets the peer's answer where the default
 * will not do, and starts the program itself. The requests noted by the peer are then compared
 * with the windows, the stored files and the local storage. Several tests end and restart the
 * program on the same folder, because what they check must outlast a run.
 */
import { spawnSync } from 'node:child_process'
import { readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import type { Page } from 'playwright'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { addDaysToKey } from '../src/core/calendar/day-key.ts'
import { formatDayKey, toIsoSeconds } from '../src/core/calendar/local-dates.ts'
import { partnerBookId } from '../src/core/partner/ids.ts'
import { SAMPLE_PLAN_CODE as CODE, samplePlan } from '../src/core/partner/sample-plan.ts'
import { parseBookText } from '../src/core/records/planner.ts'
import { type Peer, startPeer } from './peer.ts'
import { makeFirstPlanner, newDataFolder, type RunningProgram, startProgram } from './program.ts'

let folder: ReturnType<typeof newDataFolder>
/**
 * Each start puts the newest run here, so `openSettings` and the clean-up reach that one. A test
 * has to end a run itself before it starts the next.
 */
let program: RunningProgram
let peer: Peer
beforeEach(async () => {
  folder = newDataFolder()
  // Answers 204 with no body until a test replaces `peer.answer`, which the peer looks up anew for
  // each request.
  peer = await startPeer(() => 204)
})
afterEach(async () => {
  // The program ends first, while its peer still answers and its folder still exists.
  await program.end()
  peer.close()
  await folder.remove()
})

const today = formatDayKey(new Date())
const KOREAN = { QUILLMOOR_LANG: 'ko' }
/** By key: a hand as quick as a test's would press one place twice, and the second press reaches nothing new. */
const press = (window: Page, name: string) => window.getByRole('button', { name, exact: true }).first().press('Enter')

async function openSettings(planner: Page, pane: string | RegExp): Promise<Page> {
  await planner.keyboard.press('Control+,')
  const settings = await program.window('settings')
  // `exact` matters for a string only; a regular expression, as the news test passes, is matched
  // as it is.
  await settings.getByRole('button', { name: pane, exact: true }).first().click()
  return settings
}

test('a link at the first start leads to a planner that follows the study, until it is disconnected', async () => {
  // The plan begins two days ago, so today lies inside it and has a lecture to show.
  const { days, ...header } = samplePlan(addDaysToKey(today, -2))
  const link = `quillmoor://plan/p/${header.program}`
  let events: object[] = []
  peer.answer = ({ path }) => {
    if (path.endsWith('/claim')) return { ...header, code: CODE, status: 'linked' }
    if (path.endsWith('/setup')) return { status: 'ready', plan: { days } }
    // The cursor grows with the list: `(0)` before the first event, `(1)` after it. The full list
    // is sent each time, whatever cursor the program names.
    return path.includes('/events') ? { events, cursor: `(${events.length})` } : { ...header, status: 'linked' }
  }
  // The tour that begins by itself after the first planner would take the keys.
  writeFileSync(join(folder.path, 'app-settings.json'), JSON.stringify({ plannerTourDone: true }))
  // This run serves only to put the peer's address into the local storage. It ends before the
  // start with the link, which then finds the address there.
  program = await startProgram(folder.path, KOREAN, { newOwner: true })
  await (
    await program.window('onboarding')
  ).evaluate((address) => {
    localStorage.setItem('quillmoor:partnerApi', address)
    localStorage.setItem('quillmoor:partnerDryOpen', '1')
  }, peer.address)
  await program.end()

  program = await startProgram(folder.path, KOREAN, { newOwner: true, args: [link] })
  const planner = await program.window('main')
  await press(planner, '시작하기')
  await planner.getByText('토브렐과 연결할까요?').waitFor()
  // Until the person agrees, the program has only looked the plan up; nothing has been claimed.
  expect(peer.requests.map(({ method, path }) => `${method} ${path}`)).toEqual([`GET /programs/${header.program}`])
  await press(planner, '연결하기')
  await planner.getByText('남은 날에 나눠 담았어요').waitFor()
  await press(planner, '플래너 만들기')
  // The card stays until the new planner lies there with its cover.
  await planner.getByText('남은 날에 나눠 담았어요').waitFor({ state: 'hidden' })
  await planner.getByText('Quillmoor × 토브렐', { exact: true }).first().waitFor()
  const lecture = planner.locator(`[data-task-line^="t|${today}|"]`).first()
  // Its cover is seen a moment before the new planner takes its keys.
  const lectureOfToday = async () => (await planner.keyboard.press('t'), lecture.isVisible())
  await expect.poll(lectureOfToday, { timeout: 30_000, interval: 300 }).toBe(true)
  await lecture.dblclick()
  await planner.getByText('강의를 다 듣고 나면').waitFor()
  await lecture.click()
  await planner.getByText('https://partner.example/1').waitFor()

  /** A second start with the link, as when the person comes back from the partner. */
  function study(status: string, hour: number) {
    const at = (hours: number) => toIsoSeconds(new Date(new Date().setHours(hours, 0, 0, 0)))
    // The key and the item stay the same from call to call, while `status` and `at` change. The
    // lecture lasts from 9 to 10, one hour, which is six slots of ten minutes.
    events = [
      ...events,
      { key: 'k', itemId: 'l0', kind: 'lecture', status, at: at(hour), startedAt: at(9), endedAt: at(10) },
    ]
    const env = { ...process.env, QUILLMOOR_DATA_DIR: folder.path, QUILLMOOR_HEADLESS: '1' }
    // Waits until the second process has ended. It uses the same data folder as the program that
    // is running.
    spawnSync(process.execPath, ['dist/host/host.mjs', `quillmoor://plan/${CODE}/return`], { env })
  }
  // Reads the book from disk and not from the screen: the mark of today's first task and the
  // number of slots that have a pen. A finished lecture gives `[1, 6]`, a reverted one `[0, 0]`.
  function saved() {
    const day = parseBookText(readFileSync(join(folder.path, 'books', `${partnerBookId(CODE)}.json`), 'utf8')).days[
      today
    ]!
    return [day.tasks[0]!.mark, day.slots.filter((pen) => pen >= 0).length]
  }
  const shimmering = () => planner.locator('[data-partner-shimmer]').count()
  study('completed', 10)
  await expect.poll(saved).toEqual([1, 6])
  // The undo leaves the entry shimmering on the paper. The same is expected further down, when the
  // lecture is completed again after it was reverted.
  await planner.keyboard.press('Control+z')
  await expect.poll(shimmering).toBe(1)
  await lecture.dblclick()
  // A word that is easy to find again: the end of the test looks for it in the requests.
  await planner.keyboard.type('zzsecret')
  await planner.keyboard.press('Escape')
  await planner.getByText('zzsecret').first().waitFor()
  study('reverted', 11)
  await expect.poll(saved).toEqual([0, 0])
  study('completed', 12)
  await expect.poll(shimmering).toBe(1)

  const settings = await openSettings(planner, '플래너')
  await press(settings, '연결 끊기')
  await settings.getByRole('alertdialog').getByRole('button', { name: '연결 끊기' }).click()
  await settings.getByText('연결이 끊겼어요').waitFor()
  await expect.poll(shimmering).toBe(0)
  // The first request was the lookup without a body, so the second is the earliest that carries
  // the `pid`. The lookups and event queries drop out of the list below for the same reason.
  const { pid } = JSON.parse(peer.requests[1]!.body)
  expect(peer.requests.filter(({ body }) => body).map(({ body }) => JSON.parse(body))).toEqual([
    { pid },
    { pid, setup: {} },
    { pid },
  ])
  // Path, headers and bodies are searched together: neither the person's own words nor the id of
  // the local book may have gone out.
  expect(JSON.stringify(peer.requests)).not.toMatch(new RegExp(`zzsecret|${partnerBookId(CODE)}`, 'i'))
  expect(program.output()).not.toMatch(new RegExp(`${CODE}|${pid}`))
})

test('a notice shows once at the start, and the dot of the list goes out for good', async () => {
  // The markup in the body has to appear on the card as plain characters, which is why the test
  // looks for the tags in the visible text.
  const item = { date: today, kind: 'notice', body: { ko: '<b>글</b>' } }
  const items = [
    { ...item, id: 'a', importance: 'important', title: { ko: '점검' } },
    { ...item, id: 'b', importance: 'normal', title: { ko: '보통' } },
  ]
  peer.answer = () => ({ version: 1, items })
  const start = async () => {
    program = await startProgram(folder.path, { ...KOREAN, QUILLMOOR_NO_NEWS: '', QUILLMOOR_NEWS_URL: peer.address })
    return program.window('main')
  }
  await makeFirstPlanner(await start())
  await program.end()
  const planner = await start()
  const card = planner.locator('[data-news-card="notice"]')
  expect(await card.innerText()).toContain('<b>글</b>')
  // Whoever has not looked up yet closes nothing that is shown only once.
  await planner.keyboard.type('water\n')
  await planner.getByText('쓰고 싶은 곳을 먼저 눌러 주세요.').waitFor()
  expect(await card.count()).toBe(1)
  await planner.waitForTimeout(2500)
  await planner.keyboard.press('Enter')
  await card.waitFor({ state: 'detached' })
  // The Enter that closed the card did not also open a week on the page behind it.
  expect(await planner.locator('[data-page-kind="weekly"]').count()).toBe(0)

  const settings = await openSettings(planner, /^소식/)
  const fresh = settings.locator('[data-news-row="b"] [data-news-dot]')
  await fresh.waitFor()
  // Item `a` was read as a card and has no dot, so the one that is left belongs to `b`.
  await expect.poll(() => settings.locator('[data-news-dot]').count()).toBe(1)
  expect(await fresh.count()).toBe(1)
  const seen = () => JSON.parse(readFileSync(join(folder.path, 'app-settings.json'), 'utf8'))['news.seen']
  await expect.poll(seen).toEqual([expect.stringMatching(/^app-/), 'a', 'b'])
  // Two starts and an open settings window have together asked the peer once.
  expect(peer.requests).toHaveLength(1)
})

test('statistics are asked for until they are answered, and what the settings window does holds in the planner window', async () => {
  const start = async () => {
    const peers = { QUILLMOOR_USAGE_URL: `${peer.address}/usage`, LANGUAGE: 'ko_KR' }
    program = await startProgram(folder.path, { ...KOREAN, ...peers })
    const window = await program.window('main')
    await window.locator('[data-usage-prompt]').waitFor()
    return window
  }
  let planner = await start()
  const kept = () => planner.evaluate(() => localStorage.getItem('quillmoor:usage.state'))
  // Escape closes the question without answering it, so the next start has to ask again; `start`
  // waits for that prompt.
  await planner.keyboard.press('Escape')
  await planner.locator('[data-usage-prompt]').waitFor({ state: 'detached' })
  await program.end()

  planner = await start()
  await press(planner, '보내는 내용 보기')
  const { week } = JSON.parse(await planner.locator('[data-usage-json]').innerText())
  // Looking at the preview neither sends nor stores anything.
  expect([peer.requests, await kept()]).toEqual([[], null])
  await press(planner, '좋아요')
  const arrived = () => peer.requests.flatMap(({ body }) => JSON.parse(body))
  // What arrives is the week that the preview showed, with only a `rid` added.
  await expect.poll(arrived).toEqual([{ ...week, rid: expect.any(String) }])

  const settings = await openSettings(planner, '익명 사용 통계')
  async function preview() {
    await press(settings, '보내는 내용 보기')
    const text = await settings.locator('[data-usage-json]').innerText()
    await press(settings, '보내는 내용 닫기')
    return JSON.parse(text)
  }
  // Polled, because the count comes from another window's action: opening this pane is itself
  // counted, once.
  await expect.poll(async () => (await preview()).today?.c['settings.open/privacy']).toBe(1)
  await press(settings, '내 사용 기록 지우기')
  await settings.getByText('회사 서버의 내 기록을 지웠어요').waitFor()
  // The deletion names the old `iid`. The preview after it shows a different one, so new counts
  // cannot be joined to the deleted ones.
  expect(arrived()[1]).toEqual({ s: 2, k: 'delete', iid: week.iid })
  expect(await preview()).toMatchObject({ today: null, week: { iid: expect.not.stringMatching(week.iid) } })

  await settings.getByRole('switch', { name: '익명 사용 통계 보내기' }).click()
  await settings.getByText('익명 사용 통계를 끄면 이것도 꺼져요.').waitFor()
  // An action that follows the switch, in the other window, must leave no count and no stored
  // state.
  await planner.keyboard.press('w')
  expect([(await preview()).today, await kept()]).toEqual([null, null])
})
