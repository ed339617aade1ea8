import { beforeEach, expect, test } from 'vitest'
import { setSingleWindow } from '../../../bridge/single-window.ts'
import { selectedPad } from '../selection.ts'
import { found, itemElement, onScreen, openPaper, padAt, pressAt, stored, undoAll, withPaper } from '../testing.tsx'

beforeEach(() => {
  setSingleWindow(true)
  return () => setSingleWindow(false)
})

withPaper()

const touch = () => pressAt(onScreen(400, 700), itemElement('a'), 'touch')

test('a swipe over a pad is left to the page; after a hold the same swipe moves the pad', async () => {
  await openPaper({ pads: { a: padAt(100, 400) } })
  touch().move(onScreen(700, 700)).up()
  expect([stored('a'), selectedPad()]).toEqual([padAt(100, 400), null])

  const finger = touch()
  await found('[data-fx-lifted]')
  finger.move(onScreen(700, 700)).up()
  expect([stored('a'), undoAll()]).toMatchObject([{ loc: { x: 400 } }, 1])
})

test('a long press opens the menu, which closes when the finger goes on', async () => {
  await openPaper({ pads: { a: padAt(100, 400) } })
  const finger = touch()
  expect((await found('[role="menu"]')).textContent).toContain('왼쪽으로 떼기')
  finger.move(onScreen(400, 900)).up()
  expect([document.querySelector('[role="menu"]'), stored('a')]).toMatchObject([null, { loc: { y: 600 } }])
})
