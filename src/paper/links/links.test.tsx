/*
 * Drives the links box of a rendered day page with clicks, keys and hand-made events, then
 * compares what the planner store holds, and in places what the cards show. Each test starts from
 * a new sample planner in memory and a bridge with stubbed previews, pictures and opening. The
 * module state of link-previews outlives a test, so those that check the calls of the preview stub
 * use an address no other test types. Reading the store right after a key works where saving is
 * synchronous; what waits for a preview is polled.
 */
import { flushSync } from 'react-dom'
import { createRoot, type Root } from 'react-dom/client'
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import { createBrowserBridge } from '../../bridge/browser.ts'
import { useBridge } from '../../bridge/current.ts'
import { storedDayLinks } from '../../core/links/day-links.ts'
import { applyPosition } from '../../store/nav/nav-store.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { endTypedAhead } from '../../ui/input/type-ahead.ts'
import { editStore, endEdit } from '../../ui/state/editing.ts'
import { followTab } from '../fields/reading-order.ts'
import { PageFace } from '../page-face.tsx'
import { sampleDay, sampleEmptyDay, samplePlanner } from '../sample-planner.ts'

let root: Root
const opened: string[] = []
const preview = vi.fn<(address: string) => Promise<{ title: string; image: string } | null>>()
/**
 * The position is applied before the render, and flushSync has the new page in the document when
 * this returns.
 */
function show(day: string): void {
  const page = { kind: 'daily', day, week: day, front: null } as const
  applyPosition(page)
  flushSync(() => root.render(<PageFace {...page} />))
}
/**
 * Reads the stored texts in their order, not the cards, so a draft that has not been handed over
 * is missing here. A day with nothing stored gives an empty list.
 */
const links = (day = sampleDay) => storedDayLinks(plannerStore.getState().data, day)?.map(({ u }) => u) ?? []
/**
 * Looked up anew at each call, since a render may replace the element. The result can be null
 * despite its type, and the last test relies on that.
 */
const card = (slot: number) => document.querySelector<HTMLElement>(`[data-link-card="${slot}"]`)!
/**
 * Leaves the field open unless the keys themselves end the edit, so callers can go on typing or
 * save in mid-word.
 */
const write = async (slot: number, keys: string) => {
  await userEvent.click(card(slot))
  await userEvent.keyboard(keys)
}

beforeEach(() => {
  opened.length = 0
  // Null stands for a page that told nothing; a test that needs a title sets its own answer.
  preview.mockReset().mockResolvedValue(null)
  const image = async () => 'data:image/gif;base64,R0lGODlhAQABAAAAACw='
  useBridge({ ...createBrowserBridge(), links: { preview, image, open: (address) => void opened.push(address) } })
  const { entry, data } = samplePlanner('ko')
  plannerStore.useMemoryBook(entry, data)
  root = createRoot(document.body.appendChild(document.createElement('div')))
  show(sampleDay)
})
afterEach(() => {
  endEdit()
  root.unmount()
  useBridge(null)
})

// First, while the code of the editor is not there yet.
test('an address that is typed right after a start is kept when its person goes on before the editor is there', () => {
  // Nothing is awaited up to the last check, so the editor's module cannot arrive in between.
  card(0).click()
  document.execCommand('insertText', false, 'one.example')
  expect(document.querySelector('.ln-editing')).toBeNull()
  // As the next press does.
  endTypedAhead()
  expect(links()).toEqual(['one.example'])
})

test('a typed address becomes a card with title and picture, and opens', async () => {
  preview.mockResolvedValue({ title: '사워도우', image: 'b'.repeat(32) })
  await write(0, 'bread.example{Enter}')
  await expect.poll(() => card(0).textContent).toContain('사워도우')
  await expect.poll(() => card(0).querySelector('.ln-picture img')).not.toBeNull()
  await userEvent.click(card(0))
  // The card keeps the text as typed; the full address is formed when it is opened.
  expect(opened).toEqual(['https://bread.example/'])
  // Its preview is no step of its own.
  flushSync(() => plannerStore.undo())
  expect(links()).toEqual([])
})

test('no site is asked about half an address, though that is stored while it is typed', async () => {
  await write(0, 'rye.example.co')
  plannerStore.writeDrafts()
  expect(links()).toEqual(['rye.example.co'])
  await userEvent.keyboard('m{Enter}')
  // The whole list of calls is compared, so a question about rye.example.co, stored a moment
  // before, would fail here.
  await expect.poll(() => preview.mock.calls).toEqual([['https://rye.example.com/']])
})

test('an address that is kept on a second day gets its title there too, without being asked for again', async () => {
  preview.mockResolvedValue({ title: '통밀빵', image: 'c'.repeat(32) })
  for (const day of [sampleDay, sampleEmptyDay]) {
    show(day)
    await write(0, 'wheat.example{Enter}')
    await expect.poll(() => storedDayLinks(plannerStore.getState().data, day)?.[0]?.t).toBe('통밀빵')
  }
  // The second day's title comes from the answer remembered for the address.
  expect(preview).toHaveBeenCalledTimes(1)
})

test('a page that cannot be read stays a card with its address, and is not asked again', async () => {
  await write(0, 'a.example/b%20c{Enter}')
  await expect.poll(() => card(0).textContent).toContain('a.example/b c')
  show(sampleEmptyDay)
  show(sampleDay)
  // Coming back runs the check again, but an empty answer holds for 600,000 ms.
  expect(preview).toHaveBeenCalledTimes(1)
})

test('what is left in a field is kept; Escape in an emptied one brings the old text back', async () => {
  await write(0, '장보기 목록')
  // No key ends this edit. The draft is handed over as its page goes, and must land on the day it
  // was written for.
  show(sampleEmptyDay)
  expect([links(), links(sampleEmptyDay)]).toEqual([['장보기 목록'], []])
  await expect.poll(() => editStore.getState().key).toBeNull()
  show(sampleDay)
  // Escape in a blank field settles on the text from the start and marks the blank one as handed
  // over, so leaving the field does not store it.
  await write(0, '{Control>}a{/Control}{Delete}{Escape}')
  expect(links()).toEqual(['장보기 목록'])
  await write(0, '{Control>}a{/Control}{Delete}{Enter}')
  expect(links()).toEqual([])
})

test('Tab from a card that was written goes on in the next one, and past the last one it ends the writing', async () => {
  await write(0, 'one.example{Tab}장보기{Tab}three.example{Tab}')
  expect(links()).toEqual(['one.example', '장보기', 'three.example'])
  expect(editStore.getState().key).toBeNull()
  await write(1, '{Shift>}{Tab}{/Shift}')
  await expect.poll(() => document.activeElement).toBe(card(0))
})

test('Tab leads to the next card also after Enter and words that found no place', async () => {
  onTestFinished(followTab())
  // Each b is typed while no field is open and is lost, as is the last word, because no card
  // follows the third.
  await write(0, 'one.example{Enter}b{Tab}장보기{Enter}b{Tab}셋{Enter}{Tab}넷')
  expect(links()).toEqual(['one.example', '장보기', '셋'])
})

test('a press on an empty place goes on in the next free card, also before the words of the one before are stored', async () => {
  await write(0, '하나')
  await write(1, '둘')
  await write(2, '셋{Enter}')
  expect(links()).toEqual(['하나', '둘', '셋'])
  show(sampleEmptyDay)
  await userEvent.click(card(0))
  await write(2, '넷{Enter}')
  // Pressed in the third place, yet stored first: the list has no gaps.
  expect(links(sampleEmptyDay)).toEqual(['넷'])
})

test('dropped and pasted links are kept as long as there is room', async () => {
  // The events must bubble to reach React's listeners at the root, and be cancelable for
  // preventDefault to work.
  const give = (slot: number, type: 'drop' | 'paste', text: string) => {
    const data = new DataTransfer()
    data.setData(type === 'drop' ? 'text/uri-list' : 'text/plain', text)
    const event =
      type === 'drop'
        ? new DragEvent('drop', { dataTransfer: data, bubbles: true, cancelable: true })
        : new ClipboardEvent('paste', { clipboardData: data, bubbles: true, cancelable: true })
    flushSync(() => void card(slot).dispatchEvent(event))
  }
  // The line starting with # is a comment in a uri-list and is skipped.
  give(0, 'drop', '# from a browser\r\nhttps://one.example/')
  give(1, 'paste', ' two.example ')
  give(2, 'drop', 'https://three.example/')
  give(0, 'drop', 'https://other.example/')
  expect(links()).toEqual(['https://other.example/', 'two.example', 'https://three.example/'])
  card(1).focus()
  await userEvent.keyboard('{Delete}')
  expect(links()).toEqual(['https://other.example/', 'https://three.example/'])
})

test('an address that is being typed stays with its planner when another one opens on the same day', async () => {
  await write(0, '장보기')
  await plannerStore.saveNow()
  expect(links()).toEqual(['장보기'])

  await userEvent.keyboard(' 목록')
  const { entry, data } = samplePlanner('ko')
  // Both planners have the same day, so only the id tells them apart.
  flushSync(() => plannerStore.useMemoryBook({ ...entry, id: 'B0000000-0000-4000-8000-000000000002' }, data))
  flushSync(endEdit)
  expect(links()).toEqual([])
})

test('a card is one step, however often it was saved on the way', async () => {
  await write(0, '하나{Enter}')
  await write(1, '둘')
  plannerStore.writeDrafts()
  await userEvent.keyboard(' 셋')
  plannerStore.writeDrafts()
  await userEvent.keyboard(' 넷{Enter}')
  expect(links()).toEqual(['하나', '둘 셋 넷'])
  // All three saves of the second card share one run, so a single undo takes them back together.
  flushSync(() => plannerStore.undo())
  expect(links()).toEqual(['하나'])
})

test('a save does not remove a card that is rubbed out to be written anew', async () => {
  await write(0, '하나{Enter}')
  await write(1, '둘{Enter}')
  await write(0, '{Control>}a{/Control}{Delete}')
  // A blank draft is held back here. Were it stored, the second card would move into the first
  // place and be overwritten by the new word.
  await plannerStore.saveNow()
  await userEvent.keyboard('셋{Enter}')
  expect(links()).toEqual(['셋', '둘'])
})

test('a day shows all its links, also those beyond what its page takes', async () => {
  // Writes to the store without a field. The last argument is what the writer believed stood
  // there: with '' where 'three' stands, 'four' is added as a fourth link instead of replacing it.
  const keep = (slot: number, text: string, was?: string) =>
    flushSync(() => plannerStore.setDayLink(plannerStore.getState().dataOf!, sampleDay, 'daily', slot, text, was))
  for (const [slot, text] of ['one', 'two', 'three'].entries()) keep(slot, text)
  // Another device has taken the last place meanwhile.
  keep(2, 'four', '')
  expect(card(3).textContent).toContain('four')
  await write(3, '{End}!{Enter}')
  expect(links()).toEqual(['one', 'two', 'three', 'four!'])
  // Storing an empty text removes the link, and the later ones move up by one.
  keep(0, '')
  expect([card(2).textContent, card(3)]).toEqual([expect.stringContaining('four!'), null])
})
