/*
 * Drives the link flow, the making and merging of planners and the polling through their real
 * modules, with only the bridge and the folder swapped for fakes. A request that the code makes
 * goes to `ask`, which notes its path in `asked` and replies with what the test's `answer` returns
 * for it. Assertions then compare the paths asked, the notes on the device, the flow's state and
 * the files in `folder`. The stores and the modules' maps outlive a single test, so `beforeEach`
 * resets what it can and the tests take fresh plan codes for the rest.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { createBrowserBridge } from '../../bridge/browser.ts'
import { useBridge as installBridge } from '../../bridge/current.ts'
import { partnerBookId, partnerIdFor } from '../../core/partner/ids.ts'
import { samplePlan } from '../../core/partner/sample-plan.ts'
import { libraryToText } from '../../core/records/library.ts'
import { bookToText, parseBookText } from '../../core/records/planner.ts'
import { todayKey } from '../../store/nav/moves.ts'
import { policyOfTask, readDevice, writeDevice } from '../../store/partner/device.ts'
import { notePlanLinks, planLinks } from '../../store/partner/plan-links.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { changeSharedSettings } from '../../store/shared/settings.ts'
import { syncViewStore } from '../../store/shared/sync-view.ts'
import { bookEntry, bookId, Folder, plannerWith } from '../../store/testing.ts'
import { endPlanLink, linkOfPlanner } from './ending.ts'
import { flowStore } from './flow-store.ts'
import { flowClose, flowConnect, flowStart } from './flow.ts'
import { makePlanBook } from './planners.ts'
import { pollAll, pollCode } from './polling.ts'
import { receivePlanLink } from './receive.ts'

const today = todayKey()
const plan = samplePlan(today)
/**
 * Stands for the first task of `today` in the sample plan: `markOnDisk` gives 0 before this event
 * is applied and saved, and 1 afterwards.
 */
const finished = { key: 'k', itemId: 'l0', kind: 'lecture', status: 'completed', at: '2026-03-02T00:00:00Z' }

let folder: Folder
let asked: string[]
/**
 * Body of the latest request only, so a test that reads it has to end on the request it means.
 */
let sent: string | undefined
/** A status, or the body of a 200. */
let answer: (path: string) => unknown
/**
 * Not reset between tests: `known` and `schedules` keep entries by code, and a reused code would
 * meet those of an earlier test. The first code is 21 times "C" and then "1".
 */
let codes = 0
const newCode = () => String(++codes).padStart(22, 'C')

beforeEach(async () => {
  localStorage.clear()
  localStorage.setItem('quillmoor:partnerApi', 'https://plans.example')
  asked = []
  // The path is noted before the answer is awaited, so a test can see a request that is still
  // under way. A number becomes a bare status without a body; anything else is sent as the JSON of
  // a 200, even a plain string.
  async function ask(address: string, body?: string) {
    sent = body
    const path = address.replace('https://plans.example', '')
    asked.push(path)
    const said = await answer(path)
    return typeof said === 'number' ? { status: said } : { status: 200, text: JSON.stringify(said) }
  }
  installBridge({
    ...createBrowserBridge(),
    partner: { get: ask, post: ask, qa: async () => true, onTick: () => () => {} },
  })
  folder = new Folder()
  // Two ordinary planners, the first one open. Planners of a plan are added beside them by the
  // tests.
  for (const n of [1, 2]) folder.files.set(bookId(n), bookToText(plannerWith('')))
  folder.files.set(
    'library',
    libraryToText({ books: [bookEntry(1), bookEntry(2)], activeID: bookId(1), sampleSeeded: true }),
  )
  await plannerStore.load(folder)
  // Empties the shared settings, so that a `partner.root` written by one test does not decide the
  // id in another.
  await changeSharedSettings(() => ({}))
  // Merges into the state, so `serial` keeps counting across tests. That does no harm, as
  // `replaced` only compares it with the value from the start of the same press.
  flowStore.setState({ flow: null })
  // `openAtCover` catches a cover that could not be drawn and logs it here; the planner is made
  // all the same.
  vi.spyOn(console, 'error').mockImplementation(() => {})
})
afterEach(() => vi.restoreAllMocks())

/**
 * Parses the file in the folder and not the store's data, so an edit that was never saved does not
 * count.
 */
const markOnDisk = (code: string) => parseBookText(folder.files.get(partnerBookId(code))!).days[today]!.tasks[0]!.mark

/**
 * Has neither `end` nor `unsure`: it counts as an open link that the server has confirmed.
 */
const noteOf = (c: string) => ({ c, p: '', n: '', pi: '', sb: false, title: '', pid: 'A'.repeat(22) })

/**
 * An unclaimed link has the code '' and is still listed, as ''; only a link with an `end` drops
 * out.
 */
const openLinks = () => [...planLinks().values()].flatMap(({ c, end }) => (end ? [] : c))

function held() {
  let release: (answer: unknown) => void = () => {}
  // The order of the two properties matters: the promise's executor runs at once and sets
  // `release`, which is read after it. The other way round, the empty function would be handed
  // out.
  return { promise: new Promise((resolve) => (release = resolve)), release }
}

test('without a plan’s planner a round of polling reads no file and asks nobody', async () => {
  // Loading in `beforeEach` may have been logged already; only the round itself is to be counted.
  folder.log.length = 0
  await pollAll('force')
  expect([folder.log, asked]).toEqual([[], []])
})

test('the cursor moves on only once the events are on the disk, and a planner that is made again starts without it', async () => {
  const code = newCode()
  await makePlanBook(code, false, plan, null)
  answer = () => ({ events: [finished], cursor: 'one' })
  folder.broken.add(partnerBookId(code))
  await pollCode(code)
  // The save failed, so `editAndSave` gave false and `pollPlan` returned before it wrote the
  // cursor.
  expect(readDevice().cur).toEqual({})
  folder.broken.clear()
  await pollCode(code)
  expect([readDevice().cur[code], markOnDisk(code)]).toEqual(['one', 1])

  await plannerStore.deleteBook(partnerBookId(code))
  await makePlanBook(code, false, plan, null)
  await pollCode(code)
  // The path ends without a cursor because `makePlanBook` deleted "one". With it kept, a server
  // would send only later events, and the new planner would lack the mark.
  expect([asked.at(-1), markOnDisk(code)]).toEqual([`/plans/${code}/events`, 1])
})

test('a poll that returns after disconnecting changes nothing and sends nothing more', async () => {
  const code = newCode()
  await makePlanBook(code, false, plan, null)
  await notePlanLinks(noteOf(code))
  const late = held()
  answer = (path) => (path.endsWith('unlink') ? {} : late.promise)
  const polled = pollCode(code)
  // The request has to be out first. Unlinked any earlier, `pollPlan` would stop at its first
  // `live` check and the late answer would never be tried.
  await expect.poll(() => asked).toHaveLength(1)
  const mayEdit = () =>
    policyOfTask(plannerStore.getState().data, plannerStore.getState().data.days[today]!.tasks[0]!).edit
  // The entries run from left to right: the task is locked, the link is ended, the task may be
  // edited.
  expect([mayEdit(), await endPlanLink(code), mayEdit()]).toEqual([false, true, true])
  late.release({ events: [finished], cursor: 'one' })
  await polled
  await pollAll('force')
  // The two requests are the events and the unlinking; the forced round adds none, since the plan
  // is no longer live.
  expect([asked.length, markOnDisk(code), readDevice().cur]).toEqual([2, 0, {}])
})

test('the planner of a plan that went into another is deleted only after the other was saved', async () => {
  const [gone, kept] = [newCode(), newCode()]
  await makePlanBook(gone, false, plan, null)
  await plannerStore.editBook(partnerBookId(gone), ({ days }) => void (days[today]!.comment = '남길 말'))
  await makePlanBook(kept, false, plan, null)
  answer = (path) => ({ events: [], ...(path.includes(gone) && { mergedInto: kept }) })
  // Puts everything so far on the disk, so that the save which fails below is the one of the
  // merge.
  await plannerStore.saveNow()
  folder.broken.add(partnerBookId(kept))
  await pollAll('force')
  expect(folder.files.has(partnerBookId(gone))).toBe(true)
  folder.broken.clear()
  await pollAll('force')
  expect([folder.files.has(partnerBookId(gone)), folder.files.get(partnerBookId(kept))]).toEqual([
    false,
    expect.stringContaining('남길 말'),
  ])
})

test('the answer for a flow that another link replaced is noted, and does not go on in the new flow', async () => {
  const [code, claim] = [newCode(), held()]
  // The program is taken from the path: "/programs/first" splits into '', "programs" and "first",
  // so each link gets a program of its own.
  answer = (path) => (path.endsWith('claim') ? claim.promise : { ...plan, program: path.split('/')[2] })
  await receivePlanLink('quillmoor://plan/p/first')
  await flowStart()
  const connecting = flowConnect()
  await expect.poll(() => asked.at(-1)).toBe('/programs/first/claim')
  await receivePlanLink('quillmoor://plan/p/second')
  claim.release({ ...plan, code, status: 'linked' })
  await connecting
  expect(flowStore.getState().flow).toMatchObject({ code: '', step: 'intro', busy: false, info: { program: 'second' } })
  // Three requests are the two lookups and one claim. A setup for the first plan would be a
  // fourth; its code is noted all the same, so that it can be ended.
  expect([asked.length, openLinks()]).toEqual([3, [code]])
})

// A 500 may be tried again, so the card stays at the consent. A 409 is final and leaves no open
// link. "no plan" arrives as a 200 that cannot be read: also final, but the link may exist, so the
// person is told.
test.each([
  [500, { step: 'consent', busy: false, said: expect.any(String) }, false],
  [409, null, false],
  ['no plan', null, true],
])(
  'after a claim that is answered %s the flow is %j, and %s that the link may hold is told',
  async (failure, flow, told) => {
    answer = (path) => (path.endsWith('claim') ? failure : plan)
    await receivePlanLink(`quillmoor://plan/p/${plan.program}`)
    await flowStart()
    await flowConnect()
    expect(flowStore.getState().flow).toEqual(flow && expect.objectContaining(flow))
    expect(plannerStore.getState().notices.some(({ message }) => message.includes('답을 받지 못했어요'))).toBe(told)
  },
)

test('a link that was closed before its planner was made can be ended, and only the academy says that it has', async () => {
  const code = newCode()
  answer = (path) => {
    if (path.endsWith('claim')) return { ...plan, code, status: 'linked' }
    // A setup that is ready at once leads `finish` to ask for the first day, so the flow stops
    // with a link and no planner.
    return path.endsWith('setup') ? { status: 'ready', plan } : plan
  }
  await receivePlanLink(`quillmoor://plan/p/${plan.program}`)
  await flowStart()
  await flowConnect()
  expect(flowStore.getState().flow?.step).toBe('start')
  flowClose()
  const said = () => plannerStore.getState().notices.map(({ message }) => message)
  expect([openLinks(), said()]).toEqual([
    [code],
    expect.arrayContaining([expect.stringContaining('연결은 그대로예요')]),
  ])

  // None of these proves an end while the plan's own page still says "linked". 'a page' is a 200
  // whose body is a mere string.
  for (const refusal of [403, 500, 0, 'a page']) {
    answer = (path) => (path.endsWith('unlink') ? refusal : { ...plan, status: 'linked' })
    expect([await endPlanLink(code), openLinks()]).toEqual([false, [code]])
  }
  // It had let go, and the answer was lost.
  answer = (path) => (path.endsWith('unlink') ? 403 : { ...plan, status: 'new' })
  expect([await endPlanLink(code), openLinks(), said()]).toEqual([
    true,
    [],
    expect.arrayContaining(['토브렐 연결을 끊었어요']),
  ])
})

test('a device that has just joined a group waits for the id that the group has', async () => {
  const root = 'r'.repeat(43)
  // A final refusal ends the flow right after the claim, so `sent` still holds the claim's body at
  // the end.
  answer = (path) => (path.endsWith('claim') ? 409 : plan)
  syncViewStore.setState({ inGroup: true, lastSyncAt: null })
  await receivePlanLink(`quillmoor://plan/p/${plan.program}`)
  await flowStart()
  const connecting = flowConnect()
  // Time for a claim that did not wait to show itself; the one request so far is the lookup of the
  // program.
  await new Promise((later) => setTimeout(later, 300))
  expect(asked).toHaveLength(1)
  await changeSharedSettings((settings) => ({ ...settings, 'partner.root': { r: root, t: '' } }))
  await connecting
  // `beforeEach` does not reset this store, and later tests would wait for a group's id too.
  syncViewStore.setState({ inGroup: false })
  expect(JSON.parse(sent!)).toEqual({ pid: partnerIdFor(root, plan.partner.id!) })
})

test('a link that an earlier version made is listed, and ended with the id that it was made with', async () => {
  const [code, pid] = [newCode(), 'P'.repeat(22)]
  // Only an id by code, with no link note and no planner; the round of polling has to make the
  // note from it.
  localStorage.setItem('quillmoor:partnerPlan.device', JSON.stringify({ pid: { [code]: pid } }))
  await pollAll('force')
  expect(openLinks()).toEqual([code])
  answer = () => ({})
  await endPlanLink(code)
  expect([JSON.parse(sent!), openLinks()]).toEqual([{ pid }, []])
})

test('a planner that is deleted takes its link along', async () => {
  const code = newCode()
  await notePlanLinks(noteOf(code))
  await makePlanBook(code, false, plan, null)
  answer = () => ({})
  // Fetched while the planner is still there, and called only once it is gone.
  const endLink = await linkOfPlanner(partnerBookId(code))
  await plannerStore.deleteBook(partnerBookId(code))
  asked.length = 0
  await endLink!()
  expect([asked, openLinks()]).toEqual([[`/plans/${code}/unlink`], []])
})

test('a claim whose answer was lost can be ended too', async () => {
  const code = newCode()
  answer = (path) => (path.endsWith('claim') ? 500 : plan)
  await receivePlanLink(`quillmoor://plan/p/${plan.program}`)
  await flowStart()
  await flowConnect()
  flowClose()
  // The claim was noted as unsure before it was sent, so it is listed without a code.
  expect(openLinks()).toEqual([''])
  answer = (path) => (path.endsWith('claim') ? { ...plan, code, status: 'linked' } : {})
  asked.length = 0
  // Without a code the link goes by its program. Ending it claims once more to learn the code, and
  // then unlinks that.
  expect(await endPlanLink(`p/${plan.program}`)).toBe(true)
  expect([asked, openLinks()]).toEqual([[`/programs/${plan.program}/claim`, `/plans/${code}/unlink`], []])
})

test('a plan that the server calls linked still asks for the consent here', async () => {
  const code = newCode()
  answer = () => ({ ...plan, status: 'linked' })
  await receivePlanLink(`quillmoor://plan/${code}`)
  await flowStart()
  expect([flowStore.getState().flow?.step, asked]).toEqual(['consent', [`/plans/${code}`]])
})

test('without a server a link cannot be opened and no planner is polled', async () => {
  const code = newCode()
  await makePlanBook(code, false, plan, null)
  localStorage.clear()
  // JSON that breaks off: neither the empty write nor the round after it may fail on it.
  localStorage.setItem('quillmoor:partnerPlan.device', '{"end": 7')
  writeDevice(() => {})
  await receivePlanLink('quillmoor://plan/p/first')
  await pollAll('force')
  expect([asked, plannerStore.getState().notices.at(-1)?.message]).toEqual([[], '열 수 없는 링크예요'])
})
