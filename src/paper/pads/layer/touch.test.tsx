/*
 * Plays finger presses on a pad of a real page and compares the stored place, the selection and
 * the open menus afterwards. A press that moves at once is a swipe, while one that first waits for
 * the lifted pad or the menu becomes a drag, so the awaits between press and move decide what is
 * tested. The pad starts at 100, 400 in the tests, and positions are given in units of the page.
 */
import { beforeEach, expect, onTestFinished, test } from 'vitest'
import { setSingleWindow } from '../../../bridge/single-window.ts'
import { PAD_SIDE } from '../../../core/pads/geometry.ts'
import { plannerStore } from '../../../store/planner-store.ts'
import { menuLabels } from '../../inserts/testing.tsx'
import { acquirePageLongPress } from '../../gestures/long-press.ts'
import { penStyle, throughCorners, writeSampleInk } from '../../ink/sample-ink.ts'
import { selectedPad } from '../selection.ts'
import { found, itemElement, onScreen, openPaper, padAt, pressAt, stored, undoAll, withPaper } from '../testing.tsx'

// The function that is returned runs after each test and takes the setting back.
beforeEach(() => {
  setSingleWindow(true)
  return () => setSingleWindow(false)
})

withPaper()

/**
 * The finger comes down 300 right of and 300 below the corner of a pad at 100, 400.
 */
const touch = () => pressAt(onScreen(400, 700), itemElement('a'), 'touch')

test('a swipe over a pad is left to the page; after a hold the same swipe moves the pad', async () => {
  await openPaper({ pads: { a: padAt(100, 400) } })
  touch().move(onScreen(700, 700)).up()
  expect([stored('a'), selectedPad()]).toEqual([padAt(100, 400), null])

  const finger = touch()
  await found('[data-fx-lifted]')
  finger.move(onScreen(700, 700)).up()
  // The finger went 300 to the right, so the pad goes from 100 to 400, and the whole drag is one
  // undo step.
  expect([stored('a'), undoAll()]).toMatchObject([{ loc: { x: 400 } }, 1])
})

test('a pad lands where the finger lets go of it on the paper as it is then', async () => {
  await openPaper({ pads: { a: padAt(100, 400) } })
  const finger = touch()
  await found('[data-fx-lifted]')
  finger.move(onScreen(700, 900))
  // Both points are taken before the page is shifted, and their difference moves it down by 100
  // units. The finger stays where it is on the screen and so is over 700, 800 of the page: 100
  // below its start, which puts the pad at 500 and not at 600.
  const [to, { x, y }] = [onScreen(700, 900), onScreen(700, 1000)]
  // As when the keyboard goes for which it had made way.
  document.querySelector<HTMLElement>('[data-page-kind]')!.style.translate = `${x - to.x}px ${y - to.y}px`
  finger.up()
  expect(stored('a')).toMatchObject({ loc: { x: 400, y: 500 } })
})

test('a long press opens the menu, which closes when the finger goes on', async () => {
  await openPaper({ pads: { a: padAt(100, 400) } })
  const finger = touch()
  expect((await found('[role="menu"]')).textContent).toContain('왼쪽으로 떼기')
  // From 700 to 900 is 200 down, so the pad ends at 600.
  finger.move(onScreen(400, 900)).up()
  expect([document.querySelector('[role="menu"]'), stored('a')]).toMatchObject([null, { loc: { y: 600 } }])
})

test('a long press on what is drawn on a pad opens one menu, and none stays when the finger carries the pad', async () => {
  onTestFinished(acquirePageLongPress())
  await openPaper({ pads: { a: padAt(100, 400) } })
  // Ink on a pad is placed in thousandths of its side, so this is the height of the finger, and
  // the line drawn across the pad passes under it.
  const y = (300 / PAD_SIDE.m) * 1000
  writeSampleInk(plannerStore, { padId: 'a' }, penStyle(), throughCorners([100, y], [900, y]))
  const finger = touch()
  await found('[role="menu"]')
  // Both clocks have run.
  await new Promise((done) => setTimeout(done, 100))
  // The ink's entry comes first, so the one menu that is open is the one for the drawing.
  expect([document.querySelectorAll('[role="menu"]').length, menuLabels()[0]]).toEqual([1, '필기 지우기'])
  finger.move(onScreen(400, 900)).up()
  expect([document.querySelector('[role="menu"]'), stored('a')]).toMatchObject([null, { loc: { y: 600 } }])
})
