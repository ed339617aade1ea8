/*
 * Carries pads, stickers and the memo box out of the drawer in a real browser and checks what the
 * planner holds afterwards. Most tests go the same way: open a paper, let `take` press an item,
 * move the pointer to a point of the page and let go. Where the desk outside the paper matters, a
 * bridge with `deskpads` is installed and `setDeskLink` plays the host, whose answers the test
 * decides. Such a test puts the former bridge back when it finishes, as the bridge is shared by
 * the tests that follow.
 */
import { expect, onTestFinished, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import { getBridge, useBridge as installBridge } from '../../../bridge/current.ts'
import type { DeskPadsService } from '../../../bridge/members/deskpads.ts'
import { memoBoxSpot } from '../../../core/pads/memo-box.ts'
import { sharedStore } from '../../../store/shared/view-state.ts'
import { setBookQuery } from '../../../store/stickers/book.ts'
import { endTypedAhead } from '../../../ui/input/type-ahead.ts'
import { sampleDay, sampleEmptyDay } from '../../sample-planner.ts'
import { padCarry } from '../carry/session.ts'
import { type CarryAnswer, type NewDeskPad, setDeskLink } from '../desk-link.ts'
import {
  allPads,
  allStickers,
  found,
  noticeTexts,
  onScreen,
  openPaper,
  padAt,
  pressAt,
  showPaper,
  stored,
  withPaper,
} from '../testing.tsx'
import { type DrawerTab, openPadDrawer, padDrawerStore, togglePadDrawer } from './drawer-store.ts'

withPaper()

/**
 * Presses an item and leaves the pointer down, so the caller decides how the carry goes on. The
 * search is set to the name first, so that a sticker's cell is among those shown. The press starts
 * at a fixed point of the bar, 100 across and 40 down, whichever cell it is given to; `start` is
 * therefore a place over the drawer to come back to.
 */
async function take(tab: DrawerTab, name: string) {
  setBookQuery(name)
  openPadDrawer(tab)
  const cell = await found(`[data-drawer-item="${tab}:base/${name}"]`)
  const { x, y } = (await found('[data-pad-bar]')).getBoundingClientRect()
  const start = { x: x + 100, y: y + 40 }
  return { start, pointer: pressAt(start, cell) }
}

const ghost = () => document.querySelector('[data-carry-ghost]')
/**
 * Polls, because a ghost that is sent back stays on the screen while it leaves.
 */
const ghostGone = () => expect.poll(ghost).toBeNull()

// On a weekly page the day comes from the place under the pointer, so both the label and the
// stored `loc` have to name it.
test('a carried pad shows its day, and lands there ready for writing', async () => {
  await openPaper({}, { kind: 'weekly' })
  const { pointer } = await take('pad', 'cat')
  pointer.move(onScreen(720, 300))
  expect((await found('[data-paper-landing-label]')).textContent).toBe('3/11 (수) 종이에')
  pointer.up()
  await found('[data-paper-pad-text]:focus')
  expect(allPads()).toMatchObject([
    { item: { look: 'base/cat', sz: 'm', pr: 75, loc: { at: `d:${sampleDay}`, pg: 'w' } } },
  ])
  expect(ghost()).toBeNull()
})

// Three pixels are too few for a drag. The same click twice has to give two different places, so
// the set of both `loc` values holds two.
test('a wobble is a click, and a second pad does not hide the first', async () => {
  await openPaper()
  for (const _ of [1, 2]) {
    const { start, pointer } = await take('pad', 'sky')
    pointer.move({ x: start.x + 3, y: start.y }).up()
  }
  expect(new Set(allPads().map(({ item }) => JSON.stringify(item.loc))).size).toBe(2)
})

/**
 * Ways to end a carry without a landing. Each runs while the pad hangs over the paper at 600, 600
 * with the button still down.
 */
const calledOff: [string, (taken: Awaited<ReturnType<typeof take>>) => unknown][] = [
  ['Escape', () => userEvent.keyboard('{Escape}')],
  ['letting go over the drawer', ({ pointer, start }) => pointer.move(start)],
  ['a turn of the page', () => showPaper({ day: sampleEmptyDay })],
]
for (const [name, callOff] of calledOff)
  test(`${name} sends the pad back into the drawer, which stays out`, async () => {
    await openPaper()
    const taken = await take('pad', 'cat')
    taken.pointer.move(onScreen(600, 600))
    expect(ghost()).not.toBeNull()
    await callOff(taken)
    // For the drawer this is the letting go itself. After Escape or a turned page the carry is
    // over already, and the late release must not stick a pad after all.
    taken.pointer.up()
    await ghostGone()
    expect([allPads(), padDrawerStore.getState().open]).toEqual([[], 'pad'])
  })

test('the memo box lands on its place wherever it is let go, and the drawer no longer covers it', async () => {
  await openPaper()
  openPadDrawer('pad')
  const cell = await found('[data-drawer-item="memobox"]')
  const { x, y } = (await found('[data-pad-bar]')).getBoundingClientRect()
  pressAt({ x: x + 100, y: y + 40 }, cell)
    .move(onScreen(600, 600))
    .up()
  // The pointer let go at 600, 600, but the stored place is the box's own spot for a daily page,
  // rounded to whole numbers.
  const spot = memoBoxSpot('daily')
  expect(allPads()).toMatchObject([
    { item: { look: 'base/memobox', loc: { x: Math.round(spot.x), y: Math.round(spot.y) } } },
  ])
  expect(padDrawerStore.getState().open).toBeNull()
})

test('a sticker sticks to the paper and nowhere else', async () => {
  await openPaper()
  ;(await take('deco', 'star')).pointer.move(onScreen(-50, 600)).up()
  // Left of the paper's edge nothing is stored, and the notice tells why.
  expect([allStickers(), noticeTexts()]).toEqual([[], ['스티커는 종이 위에만 붙어요']])
  ;(await take('deco', 'star')).pointer.move(onScreen(600, 600)).up()
  expect(allStickers()).toMatchObject([{ item: { k: 'base/star', loc: { x: 600, y: 600 } } }])
})

test('what is typed before the host has said where a pad was let go comes into it', async () => {
  const before = getBridge()
  installBridge({ ...before, deskpads: {} as DeskPadsService })
  onTestFinished(() => installBridge(before))
  await openPaper()
  // Filled when the carry sends its `end`, whose promise then stays open until the test calls it.
  // Other messages are answered at once.
  let say!: (verdict: null) => void
  setDeskLink({
    carry: ({ t }) => new Promise((said) => (t === 'end' ? (say = said) : said({}))),
    placeFor: async () => null,
    newPad() {},
    setHidden() {},
    unfold() {},
  })
  ;(await take('pad', 'cat')).pointer.move(onScreen(600, 600)).up()
  await userEvent.keyboard('ear')
  // The host has not answered yet, so there is no pad, and the three letters have to be kept
  // somewhere until there is one.
  expect(allPads()).toEqual([])
  // With `null` for an answer the pad lands on the paper. The letters kept and those typed into
  // the field afterwards must join in order: "ear" and "ly" give "early".
  say(null)
  await found('[data-paper-pad-text]:focus')
  await userEvent.keyboard('ly')
  expect(allPads()).toMatchObject([{ item: { text: 'early' } }])
})

const loc = { at: 'pin', on: 'desk' } as const
/**
 * `made` lists the place of each pad the desk is asked for. `[undefined]` means one pad without a
 * place, and an empty list means none.
 */
const besidePaper: [where: string, answer: CarryAnswer, made: (typeof loc | undefined)[]][] = [
  ['over the desk becomes its pad', { end: 'stick', loc }, [loc]],
  ['where the desk has no room is made all the same', { end: 'stick' }, [undefined]],
  ['where nothing can lie is not made', { end: 'back', refusal: '여기에는 붙일 수 없어요' }, []],
]
for (const [where, answer, made] of besidePaper)
  test(`a pad that is let go ${where}, and the words that follow leave alone what was written before`, async () => {
    const before = getBridge()
    installBridge({ ...before, deskpads: {} as DeskPadsService })
    // Typing collected ahead is ended here as well, so that it cannot run on into the next test.
    onTestFinished(() => (endTypedAhead(), installBridge(before)))
    await openPaper({ pads: { a: padAt(100, 400, { text: 'one' }) } })
    const asked: NewDeskPad[] = []
    setDeskLink({
      carry: async ({ t }) => (t === 'end' ? answer : { outside: true }),
      placeFor: async () => null,
      newPad: (pad) => void asked.push(pad),
      setHidden() {},
      unfold() {},
    })
    // Puts the caret into the pad that says "one". The words typed after the carry must not end up
    // there.
    pressAt(onScreen(300, 600)).up()
    await found('[data-paper-pad-text]:focus')
    ;(await take('pad', 'cat')).pointer.move(onScreen(600, 600))
    await expect.poll(ghost).not.toBeNull()
    padCarry.ended({ x: -200, y: 100 })
    // The end is told twice on purpose: `asked` must still hold no more than one pad.
    padCarry.ended({ x: -200, y: 100 })
    await userEvent.keyboard('map')
    await ghostGone()
    expect(asked).toMatchObject(made.map((at) => ({ look: 'base/cat', sz: 'm', carried: { loc: at } })))
    // A pad that was made hands over "map" through `ahead`; where none was made there is nothing
    // to take. The old pad keeps its "one" in every case.
    expect([asked.map(({ ahead }) => ahead?.takeWords()), stored('a')?.text]).toEqual([made.map(() => 'map'), 'one'])
    if (answer.refusal) expect(noticeTexts()).toContain(answer.refusal)
  })

// A press without a movement places the sticker and leaves it selected, so the first Escape is
// spent on the selection and the shared state still says "deco". Only the second closes the
// drawer. Opening it by the plain toggle then shows that the last tab was remembered.
test('Escape lets go of the item first and then closes the drawer, which opens again on its last tab', async () => {
  await openPaper()
  ;(await take('deco', 'star')).pointer.up()
  await found('[data-pad-handle]')
  await userEvent.keyboard('{Escape}')
  expect(sharedStore.getState().ext.padBar).toBe('deco')
  await userEvent.keyboard('{Escape}')
  expect(sharedStore.getState().ext.padBar).toBeNull()
  togglePadDrawer()
  expect(padDrawerStore.getState().open).toBe('deco')
})
