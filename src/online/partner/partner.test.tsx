import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { createBrowserBridge } from '../../bridge/browser.ts'
import { useBridge as installBridge } from '../../bridge/current.ts'
import { partnerBookId } from '../../core/partner/ids.ts'
import { samplePlan } from '../../core/partner/sample-plan.ts'
import { libraryToText } from '../../core/records/library.ts'
import { bookToText, parseBookText } from '../../core/records/planner.ts'
import { todayKey } from '../../store/nav/moves.ts'
import { readDevice, writeDevice } from '../../store/partner/device.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { bookEntry, bookId, Folder, plannerWith } from '../../store/testing.ts'
import { flowStore } from './flow-store.ts'
import { flowConnect, flowStart } from './flow.ts'
import { makePlanBook } from './planners.ts'
import { pollAll, pollCode, unlinkActiveBook } from './polling.ts'
import { receivePlanLink } from './receive.ts'

const today = todayKey()
const plan = samplePlan(today)
const finished = { key: 'k', itemId: 'l0', kind: 'lecture', status: 'completed', at: '2026-03-02T00:00:00Z' }

let folder: Folder
let asked: string[]
/** A status, or the body of a 200. */
let answer: (path: string) => unknown
let codes = 0
const newCode = () => String(++codes).padStart(22, 'C')

beforeEach(async () => {
  localStorage.clear()
  localStorage.setItem('quillmoor:partnerApi', 'https://plans.example')
  asked = []
  async function ask(address: string) {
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
  for (const n of [1, 2]) folder.files.set(bookId(n), bookToText(plannerWith('')))
  folder.files.set(
    'library',
    libraryToText({ books: [bookEntry(1), bookEntry(2)], activeID: bookId(1), sampleSeeded: true }),
  )
  await plannerStore.load(folder)
  flowStore.setState({ flow: null })
  vi.spyOn(console, 'error').mockImplementation(() => {})
})
afterEach(() => vi.restoreAllMocks())

const markOnDisk = (code: string) => parseBookText(folder.files.get(partnerBookId(code))!).days[today]!.tasks[0]!.mark

function held() {
  let release: (answer: unknown) => void = () => {}
  return { promise: new Promise((resolve) => (release = resolve)), release }
}

test('without a plan’s planner a round of polling reads no file and asks nobody', async () => {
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
  expect(readDevice().cur).toEqual({})
  folder.broken.clear()
  await pollCode(code)
  expect([readDevice().cur[code], markOnDisk(code)]).toEqual(['one', 1])

  await plannerStore.deleteBook(partnerBookId(code))
  await makePlanBook(code, false, plan, null)
  await pollCode(code)
  expect([asked.at(-1), markOnDisk(code)]).toEqual([`/plans/${code}/events`, 1])
})

test('a poll that returns after disconnecting changes nothing and sends nothing more', async () => {
  const code = newCode()
  await makePlanBook(code, false, plan, null)
  const late = held()
  answer = (path) => (path.endsWith('unlink') ? 403 : late.promise)
  const polled = pollCode(code)
  await expect.poll(() => asked).toHaveLength(1)
  expect(await unlinkActiveBook()).toBe('ok')
  late.release({ events: [finished], cursor: 'one' })
  await polled
  await pollAll('force')
  expect([asked.length, markOnDisk(code), readDevice()]).toMatchObject([2, 0, { end: { [code]: true } }])
  expect([readDevice().pid, readDevice().cur]).toEqual([{}, {}])
})

test('the planner of a plan that went into another is deleted only after the other was saved', async () => {
  const [gone, kept] = [newCode(), newCode()]
  await makePlanBook(gone, false, plan, null)
  await plannerStore.editBook(partnerBookId(gone), ({ days }) => void (days[today]!.comment = '남길 말'))
  await makePlanBook(kept, false, plan, null)
  answer = (path) => ({ events: [], ...(path.includes(gone) && { mergedInto: kept }) })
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
  answer = (path) => (path.endsWith('claim') ? claim.promise : { ...plan, program: path.split('/')[2] })
  await receivePlanLink('quillmoor://plan/p/first')
  await flowStart()
  const connecting = flowConnect()
  await expect.poll(() => asked.at(-1)).toBe('/programs/first/claim')
  await receivePlanLink('quillmoor://plan/p/second')
  claim.release({ ...plan, code, status: 'linked' })
  await connecting
  expect(flowStore.getState().flow).toMatchObject({ code: '', step: 'intro', busy: false, info: { program: 'second' } })
  expect([asked.length, Object.keys(readDevice().pid)]).toEqual([3, [code]])
})

test.each([
  [500, { step: 'consent', busy: false, said: expect.any(String) }],
  [409, null],
  ['no plan', null],
])('after a claim that is answered %s the flow is %j', async (failure, flow) => {
  answer = (path) => (path.endsWith('claim') ? failure : plan)
  await receivePlanLink(`quillmoor://plan/p/${plan.program}`)
  await flowStart()
  await flowConnect()
  expect(flowStore.getState().flow).toEqual(flow && expect.objectContaining(flow))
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
  localStorage.setItem('quillmoor:partnerPlan.device', '{"end": 7')
  writeDevice(() => {})
  await receivePlanLink('quillmoor://plan/p/first')
  await pollAll('force')
  expect([asked, plannerStore.getState().notices.at(-1)?.message]).toEqual([[], '열 수 없는 링크예요'])
})
