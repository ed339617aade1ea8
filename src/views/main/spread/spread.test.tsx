// Two pages in the planner window, as a person writes on them and turns them.
import { createRoot, type Root } from 'react-dom/client'
import { afterEach, beforeEach, describe, expect, onTestFinished, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { SpreadLeaf } from '../../../book/curl/spread-leaf.ts'
import { atRest, bookElement, closely, director, openSample, showSampleDay } from '../../../book/open/testing.ts'
import type { SpreadSide } from '../../../bridge/records.ts'
import { rectXYWH } from '../../../core/base/rect.ts'
import type { SpreadShape } from '../../../core/window/spread-region.ts'
import { INSERT_KINDS } from '../../../core/inserts/kinds.ts'
import { kindsIn } from '../../../core/inserts/table.ts'
import { setSkippedIn } from '../../../core/page-plan/hidden-days.ts'
import { followTab } from '../../../paper/fields/reading-order.ts'
import { type DeskLink, setDeskLink } from '../../../paper/pads/desk-link.ts'
import {
  deskSpreadMemoOpen,
  spreadMemoFrameStore,
  toggleDeskSpreadMemo,
} from '../../../paper/pads/desk/spread-state.ts'
import { sampleDay } from '../../../paper/sample-planner.ts'
import { showWhatIsRestored } from '../../../paper/tools/show-restored.ts'
import { commentEditKey } from '../../../store/edit-keys.ts'
import { undoLabel } from '../../../store/history/labels.ts'
import { flip } from '../../../store/nav/flip.ts'
import { currentPos } from '../../../store/nav/nav-store.ts'
import { openDay, openInsert, showFront } from '../../../store/nav/open.ts'
import { startNavSync } from '../../../store/nav/sync.ts'
import { plannerStore } from '../../../store/planner-store.ts'
import { sharedStore } from '../../../store/shared/view-state.ts'
import { followPresses } from '../../../ui/input/gate.ts'
import { holdTimer, standAtOrigin } from '../../../ui/input/testing.ts'
import { HAND_MS } from '../../../ui/input/unasked-page.ts'
import { overlayPlace } from '../../../ui/overlays/floating.tsx'
import { beginEdit, editStore, endEdit } from '../../../ui/state/editing.ts'
import { pause } from '../../../ui/state/waiting.ts'
import { currentPhotoTarget } from '../../../ui/state/photo-targets.ts'
import { OpenPage } from '../open-page.tsx'
import { reportSpreadShape, spreadShapeOf } from './shape-report.ts'
import { spreadSoloControl } from './solo-control.ts'

// Set up once for the whole file, before a test presses anything.
followPresses()

describe('two pages', () => {
  let root: Root
  let stopSync: () => void
  // Read while the tests are collected, before the first of them makes the window small, so that
  // afterEach can give back the real size.
  const size = [innerWidth, innerHeight] as const

  // The planner, the day and the wish for two pages are set before the render, so the book comes
  // up with the right pages at once. A test then begins with a book at rest on March 10 and 11.
  beforeEach(async () => {
    await page.viewport(600, 400)
    openSample()
    stopSync = startNavSync()
    showSampleDay()
    sharedStore.setState({ spread: true })
    root = createRoot(document.body.appendChild(document.createElement('div')))
    root.render(<OpenPage />)
    await atRest()
  })
  afterEach(async () => {
    // The edit ends while its field is still on the page, before the root goes.
    endEdit()
    root.unmount()
    stopSync()
    sharedStore.setState({ spread: false })
    await page.viewport(...size)
  })

  // Tests that count pictures or want the curl wait for this first. Otherwise pictures still being
  // made would fall into their counts.
  const warm = () => vi.waitUntil(() => director().curl!.isWarm, closely)
  const inTheAir = () => vi.waitUntil(() => director().curl!.controller.currentPhase === 'gliding', closely)
  const comment = (side: SpreadSide) =>
    bookElement()!.querySelector(`.live[data-qm-slot="${side}"] [data-share-comment] > div`)!
  // Read from the store and not from the page, so it tells what was really kept.
  const written = (day: string) => plannerStore.getState().day(day).comment

  test('a submenu is whole over the gutter, although its menu keeps clear of it', async () => {
    await userEvent.click(bookElement()!.querySelector('.live[data-qm-slot="verso"] [data-page-date]')!, {
      button: 'right',
    })
    await page.getByRole('menuitem', { name: '이 장의 속지 바꾸기' }).hover()
    await expect.poll(() => document.querySelectorAll('.qm-menu').length).toBe(2)
    // A menu grows into its place, and a box taken on the way would be smaller than the one that
    // is reported.
    await Promise.all(
      [...document.querySelectorAll('.qm-menu')]
        .flatMap((menu) => menu.getAnimations())
        .map(({ finished }) => finished),
    )
    const { x, width, top, bottom } = document.querySelectorAll('.qm-menu')[1]!.getBoundingClientRect()
    // As behind a dialog, which darkens the pages and not what is seen between them.
    const glass = document.body.appendChild(document.createElement('div'))
    onTestFinished(() => glass.remove())
    // One pixel beyond the window on each side, so it counts as covering all of it. Its alpha of
    // 0.14 then makes it see-through for the report, which leaves its box out.
    glass.style.cssText = 'position: fixed; inset: -1px; background: rgba(30, 28, 36, 0.14)'
    // The gutter of this window runs down the middle of the submenu.
    const shapes: SpreadShape[] = []
    // Twice the left edge plus the width puts the middle of the window in the middle of the
    // submenu. With x 200 and width 180 the window is 580 wide, and 290 is 200 plus half of 180.
    const size = { width: 2 * x + width, height: 2000 }
    // The first shape is sent before this call returns, so it can be read without waiting. The
    // host here accepts whatever it is sent, as push answers with the new length.
    const report = reportSpreadShape(
      size,
      spreadSoloControl(),
      async (shape) => shapes.push(shape) > 0,
      () => {},
    )
    onTestFinished(report.stop)
    expect(shapes[0]!.spans).toContainEqual([Math.ceil(top), Math.floor(bottom), x, x + width])
    // This would be the box of the glass, had it been taken for something that lies over the
    // gutter.
    expect(shapes[0]!.spans).not.toContainEqual([-1, innerHeight + 1, -1, innerWidth + 1])
  })

  // Both days lie on the same two pages, so opening the second turns no leaf, and just the day
  // that was asked for tells where Tab has to go. The typed text is the date itself, which would
  // show up on the wrong page.
  test('the page that was asked for is meant, until another one is written on', async () => {
    onTestFinished(followTab())
    for (const day of ['2026-03-10', '2026-03-11']) {
      openDay(day)
      await userEvent.keyboard('{Tab}')
      await userEvent.keyboard(day)
      expect(written(day)).toContain(day)
      endEdit()
    }
    // The 11th was opened last, so the answer can be the 10th only because an edit has begun
    // there.
    beginEdit(commentEditKey('2026-03-10'), 'key')
    expect(currentPos().day).toBe('2026-03-10')
  })

  test('of two diaries, the one that is asked for or written in takes the next photo', async () => {
    // Two pages of one kind after the same day come to face each other once the leaf is turned.
    for (let count = 0; count < 2; count++)
      plannerStore.inserts.addOne(plannerStore.getState().dataOf!, sampleDay, 'diary', {})
    flip(1)
    await atRest()
    const diary = (side: SpreadSide) =>
      bookElement()!.querySelector<HTMLElement>(`.live[data-qm-slot="${side}"] [data-insert-page]`)
    await vi.waitUntil(() => diary('verso') && diary('recto'), closely)
    const pages = (['verso', 'recto'] as const).map((side) => diary(side)!.dataset.insertPage!)
    // The target is read right after each page is opened, with no wait between, so it has to
    // follow the request and not the drawing.
    const asked = pages.map((id) => openInsert(id) && currentPhotoTarget()?.pageKey)
    expect(asked).toEqual(pages)
    for (const side of ['verso', 'recto'] as const) {
      await userEvent.click(diary(side)!)
      await userEvent.keyboard('snow')
      endEdit()
      await atRest()
      expect(currentPhotoTarget()?.pageKey).toBe(diary(side)!.dataset.insertPage)
    }
  })

  // Takes the kinds from the table, so a new kind that may follow a day is tested without a change
  // here.
  test.each(INSERT_KINDS.filter((kind) => kindsIn('day.after').includes(kind)))(
    'whoever writes in a text and presses the same one on the other page writes on there (%s)',
    async (kind) => {
      for (let count = 0; count < 2; count++)
        plannerStore.inserts.addOne(plannerStore.getState().dataOf!, sampleDay, kind, {})
      flip(1)
      await atRest()
      const book = bookElement()!
      const { x, y } = book.getBoundingClientRect()
      // Lists the places for writing on one side, each with its key and its middle. A key that
      // ends in a number other than zero is left out, which drops the further lines of a list.
      const placesOn = (side: SpreadSide) =>
        Array.from(
          book.querySelectorAll<HTMLElement>(`.live[data-qm-slot="${side}"] [data-writing-place^="ins|"]`),
          (place) => {
            const { left, top, width, height } = place.getBoundingClientRect()
            // A click position counts from the corner of the book and not of the window. With the
            // book at 20 and a place at 60 that is 40 wide, x is 60 - 20 + 20 = 60.
            const position = { x: left - x + width / 2, y: top - y + height / 2 }
            return { key: place.dataset.writingPlace!, position }
          },
          // Of a list its first line.
        ).filter(({ key }) => !/[1-9]\d*$/.test(key))
      await vi.waitUntil(() => placesOn('verso').length && placesOn('recto').length, closely)
      const [left, right] = [placesOn('verso'), placesOn('recto')]
      // Each place is pressed on the left, then its partner on the right, then the left one again,
      // so the writing crosses the gutter both ways. The pairs go by index, which needs the same
      // places in the same order on both pages.
      const presses = left.flatMap((place, at) => [place, right[at]!, place])
      const taken: unknown[] = []
      for (const { position } of presses) {
        // The press goes to a point of the book and not to an element, so it meets whatever lies
        // on top there, as a finger would.
        await userEvent.click(book, { position })
        // Whatever the text that was left still does.
        await pause(50)
        await userEvent.keyboard('5')
        // Gives the key of the edit if the field with the focus has received the digit. If not,
        // the entry is no key and the comparison below fails.
        taken.push((document.activeElement as HTMLTextAreaElement).value?.includes('5') && editStore.getState().key)
      }
      expect(taken).toEqual(presses.map(({ key }) => key))
    },
  )

  test('words go on while an earlier day is hidden, and outlast a click on the other page and a turn', async () => {
    await userEvent.click(comment('verso'))
    expect(currentPos().day).toBe('2026-03-10')
    await userEvent.keyboard('le')
    // One day fewer before it moves March 10 from the left page to the right. The last two letters
    // are typed without another click, so the field has to keep the focus on its way across.
    plannerStore.skipDay('2026-02-02')
    expect(await atRest()).toBe('3월 9일 – 3월 10일')
    await userEvent.keyboard('ft')
    // The left page is now March 9, hence the second text belongs to that day.
    await userEvent.click(comment('verso'))
    await userEvent.keyboard('other')
    flip(1)
    expect([await atRest(), written('2026-03-10'), written('2026-03-09')]).toEqual([
      '3월 11일 – 3월 12일',
      'left',
      'other',
    ])
  })

  test('a corner turns one leaf by its pictures at hand, and takes two new ones', async () => {
    await warm()
    const { snapshots } = director().curl!
    const before = snapshots.captures
    await userEvent.click(document.querySelector('[data-turn="next"]')!)
    expect([await atRest(), currentPos().day]).toEqual(['3월 12일 – 3월 13일', '2026-03-12'])
    // The new pictures are made after the leaf has landed, so the count is complete only when the
    // book is warm again.
    await warm()
    expect(snapshots.captures - before).toBe(2)
  })

  // Four turns of two days each lead from March 10 to March 18. Of the six that follow, five go
  // back and one forward, which makes four back and ends where it began. A turn that got lost or
  // counted twice would end on other days.
  test.each([0, 100])('each of several quick turns counts, %s ms apart, by the curl and flat', async (apart) => {
    await warm()
    const shown = await atRest()
    for (const isFlat of [false, true]) {
      // The curl is not given back within this test, so the flat round has to come last.
      if (isFlat) director().takeCurl(null)
      for (const [steps, there] of [
        [[1, 1, 1, 1], '3월 18일 – 3월 19일'],
        [[-1, -1, 1, -1, -1, -1], shown],
      ] as const) {
        for (const step of steps) {
          flip(step)
          await pause(apart)
        }
        expect(await atRest()).toBe(there)
      }
    }
  })

  // A leaf turned backward starts on the left page with its front and lands on the right page with
  // its back. At both ends the drawing has to match the picture, or the page would jump when one
  // takes the place of the other.
  test('a leaf at rest and a leaf that has landed are their pictures, pixel for pixel', async () => {
    await warm()
    const { curl, stage } = director()
    const { renderer } = curl!
    const pictures = (await curl!.picturesOf(director().pagesOf(-1)!))!
    const { spread: geometry } = stage!.overlay
    const canvas = renderer.gl.canvas
    for (const [progress, picture, rect] of [
      [0, pictures.front, geometry.versoRect] as const,
      [1, pictures.back, geometry.rectoRect] as const,
    ]) {
      const wanted = (await renderer.probeRects(picture, [rectXYWH(0, 0, rect.width, rect.height)]))!
      renderer.drawSpread(
        SpreadLeaf.turn({ geometry, direction: 'backward', holdTop: false }, progress),
        pictures,
        canvas,
      )
      const drawn = renderer.readPixels(canvas.width, canvas.height)
      // Finds the byte of the whole canvas that belongs to a byte of the page picture. With a page
      // 100 wide at x 300, y 10 on a canvas 700 wide, byte 405 is byte 5 of row 1, so it lies at
      // ((10 + 1) * 700 + 300) * 4 + 5 = 32005.
      const drawnAt = (at: number) =>
        drawn[((rect.y + Math.floor(at / 4 / rect.width)) * canvas.width + rect.x) * 4 + (at % (4 * rect.width))]!
      // A colour value may be off by 2 of 255, which leaves room for rounding on the GPU.
      expect(wanted.filter((value, at) => Math.abs(value - drawnAt(at)) > 2).length).toBe(0)
    }
  })

  test('a closed book opens its cover before it turns to a day', async () => {
    await warm()
    showFront('cover')
    expect(await atRest()).toBe('표지')
    // Taken once the cover lies still, so that the difference counts just the turns openDay
    // starts: one for the cover and one to the day.
    const { started } = director()
    openDay('2026-08-15')
    expect([await atRest(), currentPos().day, director().started - started]).toEqual([
      '8월 15일 – 8월 16일',
      '2026-08-15',
      2,
    ])
  })

  // The first two upsets leave the goal of the turn as it was, so the book has to arrive there.
  // Another planner has a goal of its own and shows its own first days.
  const upsets: [name: string, upset: () => unknown, shown: string][] = [
    [
      'the GPU is lost',
      () => director().curl!.renderer.gl.getExtension('WEBGL_lose_context')!.loseContext(),
      '3월 12일 – 3월 13일',
    ],
    ['the window is resized', () => page.viewport(560, 380), '3월 12일 – 3월 13일'],
    [
      'another planner opens',
      () =>
        openSample({
          id: '0F8FAD5B-D9CB-469F-A165-70867728950E',
          start: '2020-05-01T00:00:00Z',
          end: '2020-05-02T00:00:00Z',
        }),
      '5월 1일 – 5월 2일',
    ],
  ]
  test.each(upsets)('nothing stays hidden when %s in mid-turn', async (_, upset, shown) => {
    await warm()
    flip(1)
    // The upset has to strike while the leaf glides. Before or after that there would be nothing
    // lifted that could stay hidden.
    await inTheAir()
    await upset()
    expect(await atRest()).toBe(shown)
    // A page still marked as lifted or a coil still clipped would be left over from the broken
    // turn.
    expect(bookElement()!.querySelector('[data-lifted], .tb-coil[style*="clip"]')).toBeNull()
  })

  test('a planner of one day turns to its back cover and back, also with that day hidden', async () => {
    director().takeCurl(null)
    openSample({ start: '2028-05-01T00:00:00Z', end: '2028-05-01T00:00:00Z' })
    // Notes what is shown before the first step and after each one, so three steps give four
    // entries.
    const walk = async (...steps: number[]) => {
      const seen = [await atRest()]
      for (const step of steps) seen.push((flip(step), await atRest()))
      return seen
    }
    // The second step forward finds no leaf behind the back cover, so the same name stands there
    // twice.
    expect(await walk(1, 1, -1)).toEqual(['5월 1일 – 뒤 속표지', '뒤표지', '뒤표지', '5월 1일 – 뒤 속표지'])
    expect(bookElement()!.querySelector('.live [data-book-end]')!.textContent).toContain('이 플래너는 여기까지예요')
    plannerStore.stepEdit(undoLabel('skipDay'), (data) => setSkippedIn(data, '2028-05-01', true))
    // With its one day hidden the planner still has leaves to turn. The way back has to pass the
    // same pages as the way there.
    expect(await walk(1, 1, -1, -1)).toEqual([
      '속표지 – 첫 장',
      '빈 쪽 – 뒤 속표지',
      '뒤표지',
      '빈 쪽 – 뒤 속표지',
      '속표지 – 첫 장',
    ])
  })

  test('the window with the pads of the memo page makes way while a dialog lies over them', async () => {
    // An empty object is enough, as this test needs just the fact that there is a link.
    setDeskLink({} as DeskLink)
    onTestFinished(() => setDeskLink(null))
    toggleDeskSpreadMemo()
    await atRest()
    const dialog = document.createElement('div')
    dialog.role = 'dialog'
    // Both halves have to agree: the frame tells the other window to make way, and the page shows
    // a picture of its pads meanwhile. The mark is undefined and not false while nothing lies over
    // the page, because it is added only when covered.
    const away = () => [
      spreadMemoFrameStore.getState().shown?.turning,
      document.querySelector('[data-memo-picture][data-shown]') !== null,
    ]
    expect(away()).toEqual([undefined, false])
    // In a window 600 wide the dialog stands at 480, over the right page, and then at 60, over the
    // memo page on the left. Just the second may change anything.
    for (const [left, over] of [
      ['80%', false],
      ['10%', true],
    ] as const) {
      Object.assign(dialog.style, { position: 'fixed', left, top: '40%', width: '9px', height: '9px' })
      overlayPlace().append(dialog)
      await expect.poll(away).toEqual([over || undefined, over])
    }
    dialog.remove()
    await expect.poll(away).toEqual([undefined, false])
  })

  test('undo and redo open the memo page on whose pad words have changed', async () => {
    onTestFinished(showWhatIsRestored())
    const loc = { at: `d:${sampleDay}`, on: 'desk', side: 'l', dx: 40, dy: 500 } as const
    plannerStore.pads.create(plannerStore.getState().dataOf!, { loc, text: 'x' })
    const shown = () => spreadMemoFrameStore.getState().shown?.page
    for (const step of ['undo', 'redo'] as const) {
      plannerStore[step]()
      await expect.poll(shown).toEqual({ kind: 'daily', day: sampleDay })
      // Closes the memo page and then leaves its day, so that redo has to find the way back from
      // elsewhere, as undo did from a closed page.
      toggleDeskSpreadMemo()
      await expect.poll(shown).toBeUndefined()
      openDay('2026-04-20')
      await atRest()
    }
  })

  test('a press right after Ctrl+Z has opened the memo page writes on the page that was there', async () => {
    onTestFinished(showWhatIsRestored())
    const loc = { at: `d:${sampleDay}`, on: 'desk', side: 'l', dx: 40, dy: 500 } as const
    plannerStore.pads.create(plannerStore.getState().dataOf!, { loc, text: 'x' })
    const rows = [...document.querySelectorAll('[data-page-pos] [data-free-row]')]
    // The row furthest to the left lies on the page whose place the memo page will take.
    const [row] = rows.sort((a, b) => a.getBoundingClientRect().x - b.getBoundingClientRect().x)
    // The place and the day are noted before the undo, since the row is covered afterwards and
    // could no longer be asked.
    const { x, y } = row!.getBoundingClientRect()
    const day = row!.closest<HTMLElement>('[data-page-pos]')!.dataset.pagePos!.split(':')[1]!
    const at = Number((row as HTMLElement).dataset.freeRow)
    standAtOrigin()
    const seePage = holdTimer(HAND_MS)
    plannerStore.undo()
    await expect.poll(deskSpreadMemoOpen).toBe(true)
    // The press lands where the row was, although the memo page is open by now.
    await userEvent.click(document.body, { position: { x: x + 9, y: y + 3 } })
    await userEvent.keyboard('tea')
    seePage()
    // Looks for the row by its number, so the word has to be on the very line that was pressed and
    // not just on that day.
    await expect
      .poll(
        () =>
          plannerStore
            .getState()
            .day(day)
            .tasks.find(({ row }) => row === at)?.text,
      )
      .toBe('tea')
    expect(deskSpreadMemoOpen()).toBe(false)
  })

  test('the memo page faces the right day until the next turn', async () => {
    toggleDeskSpreadMemo()
    expect([await atRest(), spreadMemoFrameStore.getState().shown?.page]).toEqual([
      '3월 11일 메모 쪽 – 3월 11일',
      { kind: 'daily', day: sampleDay },
    ])
    // A turn closes the memo page and counts from the two days that belong together, March 10 and
    // 11, so it arrives at March 8 and 9.
    flip(-1)
    expect([await atRest(), deskSpreadMemoOpen(), spreadMemoFrameStore.getState().shown]).toEqual([
      '3월 8일 – 3월 9일',
      false,
      null,
    ])
  })
})

describe('the outline of the window', () => {
  afterEach(() => void vi.useRealTimers())

  test('a turn of the closed book waits for the host, but not for ever, and swallows those behind it', async () => {
    vi.useFakeTimers()
    const asked: (SpreadSide | null)[] = []
    // The promise is not settled by anyone: this host hears the question and stays silent.
    const control = spreadSoloControl((side) => new Promise(() => asked.push(side)))
    const turn = vi.fn()
    control.rest(false, true)
    // The first call asks for the whole window and keeps its turn. The second finds the gate
    // waiting, so it is told to wait too, but its turn is dropped.
    expect([control.gate(turn), control.gate(turn)]).toEqual([true, true])
    await vi.advanceTimersByTimeAsync(1000)
    control.rest(true, true)
    // After a second the one kept turn has run without an answer. With both pages back and no half
    // asked for, the gate lets the next turn through at once.
    expect([asked, turn.mock.calls.length, control.sides.getState().left, control.gate(turn)]).toEqual([
      ['recto', null],
      1,
      true,
      false,
    ])
  })

  test('a side goes once the leaf stands in for it, and is back when the next turn opens the book', () => {
    const control = spreadSoloControl()
    control.emptying('verso')
    // The page goes with the third outline, as three have to be held before they are handed on.
    // Were it gone sooner, there would be a hole in the window with nothing in its place.
    const left = [1, 2, 3].map(() => (control.leaf([]), control.sides.getState().left))
    // The first rest marks the turn as one that opens the book, and the second, with both sides
    // there, settles it before the leaf itself has come to rest.
    control.rest(false, true)
    control.rest(true, true)
    expect([...left, control.sides.getState().left]).toEqual([true, true, false, true])
    // Settling has left a timer that ends the closing after 80 ms, and stop clears it.
    control.stop()
  })

  test('a menu is whole over the gutter and over a missing page', () => {
    const sides = { left: true, right: true, closing: false, outlines: [] }
    const menus = [rectXYWH(450, 300, 200, 40), rectXYWH(20, 20, 100, 50)]
    // With both pages there, what counts is the gutter, and the menu at 20 to 120 lies wholly over
    // the left page. Without that page the open part begins at 0, so both menus need a span of
    // their own.
    const shapeOf = (left: boolean) => spreadShapeOf({ width: 1000, height: 775 }, { ...sides, left }, menus)
    expect([shapeOf(true).spans, shapeOf(false).spans]).toEqual([
      [[300, 340, 450, 650]],
      [
        [300, 340, 450, 650],
        [20, 70, 20, 120],
      ],
    ])
  })
})
