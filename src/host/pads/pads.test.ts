// The column, the memo board, its key and the tray on the recorded desktop. The test plays the windows.
import { readFile } from 'node:fs/promises'
import { join } from 'node:path'
import { afterEach, describe, expect, test } from 'vitest'
import type { Point } from '../../core/base/rect.ts'
import { inkText } from '../../core/ink/texts.ts'
import type { BoardPush, DeskPadEntry, SideModel } from '../../core/pads/desk/records.ts'
import { deskLoc } from '../../core/pads/desk/squares.ts'
import { closePlanner, heard, settled, startTestHost, type TestHost, type TestHostOptions } from '../start/test-host.ts'

/**
 * Plays the windows and the desktop against a real host: the tests send what the planner, the
 * column and the board would send, move the clock by hand, and read back what the host asked of
 * the planner, pushed to the windows or wanted from the desktop. The `host` variable is shared by
 * the helpers, so a test calls `start` before it uses any of them, and `afterEach` ends the host
 * again. What is asked of the planner comes over the bus with a request id, and `answer` sends the
 * planner's reply to it.
 */
let host: TestHost
afterEach(() => host.end())

const today = '2026-03-01'
/**
 * The id doubles as the text unless another is given. A pinned pad gets 20 as its last place
 * argument and a day pad 520, so the two do not start on the same spot.
 */
const pad = (id: string, at: string, text = id): DeskPadEntry => ({
  id,
  ns: 'pad-2026-03',
  item: { loc: deskLoc(at, 'l', 30, at === 'pin' ? 20 : 520), sz: 'm', look: 'base/sky', text },
})
const pads = [pad('pinned', 'pin'), pad('day', `d:${today}`)]
/**
 * The board has a push of its own beside the one for the pads, so its lists may stay empty while
 * the column shows two pads. Tests spread this and replace single fields.
 */
const board = { book: 'ready', bookId: 'B', planner: '플래너', today, todayHead: '', pinned: [], day: [] }

/**
 * The `!` only quiets the type. A view without a window gives undefined, and the checks with
 * `toBeUndefined` and the polls for `toBeDefined` rely on that.
 */
const find = (view: string) => host.desktop.windows.all().find((window) => window.view() === view)!
/**
 * The last push is the state that the column shows now; earlier ones stay in the list.
 */
const model = () => heard(find('deskside'), 'deskpads.onSide').at(-1) as SideModel
const act = (what: object) => find('deskside').send('deskpads.act', what)
/**
 * Sets what the desktop will say about the pointer. No event goes out, so an act has to follow for
 * the host to look.
 */
const pointAt = (point: Point) => host.desktop.answer('pointer', point)
/**
 * The change is spread last and wins over the defaults. With no argument it brings back the plain
 * state: planner B, ready, not hidden, today's page and both pads.
 */
const publish = (change: object = {}) => {
  const page = { kind: 'daily', day: today }
  host.planner.send('deskpads.publish', { bookId: 'B', ready: true, hidden: false, today, page, pads, ...change })
}

/** What the planner window was asked under that name. */
const asked = (name: string) =>
  (heard(host.planner, 'bus.on') as { type: string; payload: { rid: string } }[]).flatMap(({ type, payload }) =>
    type === `deskpads.${name}` ? payload : [],
  )
/**
 * Replies to the newest request of that name. The first wait lets a request that stands behind a
 * promise go out, the second lets the host act on the reply. If nothing of that name was asked,
 * this throws.
 */
async function answer(name: string, ok = true): Promise<void> {
  await settled()
  host.planner.send('deskpads.answer', asked(name).at(-1)!.rid, ok)
  await settled()
}

/**
 * Only `settings` is merged, so that a test with settings of its own keeps `onboardingDone`; the
 * other options pass through as they are.
 */
async function start({ settings, ...options }: TestHostOptions = {}): Promise<void> {
  host = await startTestHost({ settings: { onboardingDone: true, ...(settings as object) }, ...options })
  // The button counts as held until a test changes this answer. Otherwise a carry could be taken
  // for one that has already been let go.
  host.desktop.answer('mouseButtonDown', true)
  host.planner.listen('bus.on')
  // Each look first passes 60 ms on the test clock, since the host's timers do not run by
  // themselves while the column is awaited.
  await expect.poll(() => (host.clock.pass(60), find('deskside'))).toBeDefined()
  await settled()
  act({ t: 'ready' })
  publish()
  host.planner.send('deskpads.publishBoard', board)
}

/**
 * Pads are placed from the corner of the column's window, the pointer and the planner from that of
 * the screen. A pad at x 30 in a window at x 100 is at 130 here.
 */
function onScreen(id: string): Point {
  const [{ x, y }, window] = [model().pads.find((one) => one.id === id)!, find('deskside').bounds()]
  return { x: window.x + x, y: window.y + y }
}

describe('the column', () => {
  test('stands left of the paper, and goes while pads are hidden or the planner is minimised', async () => {
    await start()
    const isShown = () => find('deskside').state().visible
    expect(model().pads.map(({ zone }) => zone)).toEqual(['top', 'bottom'])
    expect([isShown(), onScreen('day').x + 240 < host.planner.bounds().x]).toEqual([true, true])
    const seen = []
    // The steps run without arguments, so the bare `publish` undoes the hiding before it through
    // its default `hidden: false`.
    for (const step of [() => publish({ hidden: true }), publish, host.planner.minimize, host.planner.restore]) {
      step()
      await settled()
      seen.push(isShown())
    }
    expect(seen).toEqual([false, true, false, true])
  })

  test('stays on the screen where the window system keeps it there, with the pads in their places', async () => {
    await start({ cannot: ['transparent'] })
    const [side, before] = [find('deskside'), onScreen('day')]
    const { workArea } = host.desktop.screens()[0]!
    // Plays a window that has ended up 500 further right. It has to return to the corner of the
    // work area, and the pad must be at the same screen point as before.
    side.emit('moved', { bounds: { ...side.bounds(), x: side.bounds().x + 500 }, ended: true })
    expect([side.bounds().x, side.bounds().y]).toEqual([workArea.x, workArea.y])
    expect(onScreen('day')).toEqual(before)
  })

  test('shows a move at once, and takes it back when the planner does not follow', async () => {
    await start()
    const before = onScreen('day')
    act({ t: 'nudge', id: 'day', dx: -500, dy: 0 })
    // 500 is asked for, but the pad goes only about 20. A precision of -0.5 accepts a difference
    // below 10^0.5 / 2, about 1.58, so a shift from roughly 18.42 to 21.58 passes.
    expect([before.x - onScreen('day').x, asked('move').length]).toEqual([expect.closeTo(20, -0.5), 1])
    // No publish with the pad's new place follows, so the shown move has lapsed after these five
    // seconds.
    host.clock.pass(5000)
    expect(onScreen('day')).toEqual(before)
  })

  test('asks nothing of the planner until a carried pad is let go', async () => {
    await start()
    // The acts carry no pointer position, so the pointer must be on the pad before `dragStart` and
    // on the target before `dragMove`. A grab of 0, 0 holds the pad by its corner.
    const carry = (id: string, to: Point) => {
      pointAt(onScreen(id))
      act({ t: 'dragStart', id, grab: { x: 0, y: 0 } })
      pointAt(to)
      act({ t: 'dragMove', id })
    }
    const paper = host.planner.bounds()
    // 300 beyond the right edge of the planner is neither the column nor the paper, so the pad
    // goes back and a toast says where pads can go.
    carry('day', { x: paper.x + paper.width + 300, y: paper.y + 300 })
    act({ t: 'dragEnd', id: 'day', cancel: false })
    expect(model()).toMatchObject({
      settle: { how: 'back' },
      toast: { text: '메모지는 플래너 왼쪽이나 종이 위에 붙여요' },
    })

    carry('day', { x: 60, y: paper.y + 60 })
    // While the pad still hangs over the top zone there is only the guide; the list of moves stays
    // empty until `dragEnd`.
    expect([model().guide?.emphasis, asked('move')]).toEqual(['top', []])
    act({ t: 'dragEnd', id: 'day', cancel: false })
    // Letting a day's pad go in the top zone pins it: its `at` turns from the day into 'pin'.
    expect(asked('move')).toMatchObject([{ id: 'day', at: 'pin' }])

    // No window sees this release.
    carry('pinned', { x: paper.x + 200, y: paper.y + 300 })
    host.desktop.answer('mouseButtonDown', false)
    // No `dragEnd` comes, so the host has to notice by itself that the button is up. Five steps of
    // 40 ms give it 200 ms for that.
    for (let step = 0; step < 5; step++) host.clock.pass(40)
    expect(asked('toPaper')).toMatchObject([{ id: 'pinned' }])
  })

  test('takes a new pad from the drawer, though it be folded, hidden or narrow; one on the paper stays there without room', async () => {
    await start({ settings: { padSideCollapsed: true } })
    // Lets go 20 left of the planner without a move in between. Only a pad from the paper has an
    // `at` already; for the drawer the spread of `false` adds nothing.
    const letGo = async (source: 'drawer' | 'paper') => {
      const grab = { fx: 0.5, fy: 0.1 }
      const look = { sz: 'm', look: 'base/sky', ...(source === 'paper' && { at: `d:${today}` }) }
      pointAt({ x: host.planner.bounds().x - 20, y: 200 })
      await host.planner.call('deskpads.carry', { t: 'start', source, id: source, grab, ...look })
      return host.planner.call('deskpads.carry', { t: 'end' })
    }
    // Counted before the first carry, while the folded column shows no pads. Once a pad has stuck
    // there both are shown, so the pair reads 0, 2.
    const shown = [model().pads.length]
    expect(await letGo('drawer')).toMatchObject({ end: 'stick', loc: { at: 'pin' } })
    expect([...shown, model().pads.length]).toEqual([0, 2])
    publish({ hidden: true })
    expect(await letGo('drawer')).toMatchObject({ end: 'stick', loc: { at: 'pin' } })
    publish()
    // With the planner at x 60 the pointer is at 40 and the column has no room. A new pad still
    // sticks, but gets no `loc`, while one from the paper is sent back with a refusal.
    host.planner.setBounds({ ...host.planner.bounds(), x: 60 })
    expect(await letGo('drawer')).toEqual({ outside: true, end: 'stick' })
    expect(await letGo('paper')).toMatchObject({ end: 'back', refusal: '여기에는 붙일 수 없어요' })
  })

  test('beside two pages has the pinned pads only, and the memo page those of its day', async () => {
    await start()
    host.planner.send('shared.set', { spreadOn: true })
    // Turning the spread on is followed only as time passes, and the count then falls from two to
    // the pinned pad alone.
    await expect.poll(() => (host.clock.pass(100), model().pads.length)).toBe(1)
    const { width, height } = host.planner.bounds()
    // Two halves side by side, counted from the planner's corner: a width of 1200 gives 0 to 600
    // for `verso` and 600 to 1200 for `recto`.
    const half = (x: number) => ({ x, y: 0, width: width / 2, height })
    publish({ memo: { page: { kind: 'daily', day: today }, verso: half(0), recto: half(width / 2) } })
    expect(onScreen('day').x).toBeGreaterThan(host.planner.bounds().x)
    act({ t: 'nudge', id: 'day', dx: -10, dy: 0 })
    expect(asked('move')).toMatchObject([{ id: 'day', onMemo: true }])
  })

  test('has the keyboard again when another program goes, but not once the planner was pressed, however late', async () => {
    await start()
    const side = find('deskside')
    for (const window of [side, host.planner]) window.startValues()
    side.focus()
    act({ t: 'editing', id: 'day' })
    host.planner.focus()
    const seen = []
    // The first `false` gives the keyboard back to the column. `true` asks it to end the writing
    // and focuses the planner. The last `false` changes nothing, because that end is still
    // awaited.
    for (const pressed of [false, true, false]) {
      host.planner.send('deskpads.cameBack', pressed)
      await settled()
      seen.push([side.state().focused, heard(side, 'deskpads.onEndWriting').length])
    }
    expect(seen).toEqual([
      [true, 0],
      [false, 1],
      [false, 1],
    ])
  })

  test('hears only its own window, and only well-formed acts', async () => {
    await start()
    // Three acts that must come to nothing: a good one from the wrong window, a nudge with a word
    // for a number, and an id that no published pad has. A delete would show up under 'menu', a
    // nudge under 'move'.
    host.planner.send('deskpads.act', { t: 'delete', id: 'day' })
    act({ t: 'nudge', id: 'day', dx: 'far', dy: 0 })
    act({ t: 'delete', id: 'unknown' })
    expect([asked('menu'), asked('move')]).toEqual([[], []])
  })
})

describe('a draft', () => {
  // `was` is the published text of the pad, which equals its id here.
  const type = (text: string, done = false) => act({ t: 'text', id: 'day', text, was: 'day', seq: 1, since: 0, done })
  // Passes time so that a delayed write can happen. A missing file reads as '', so the check for
  // '' holds whether the file is gone or empty.
  const drafts = () => {
    host.clock.pass(250)
    return readFile(join(host.root, 'desk-drafts.json'), 'utf8').catch(() => '')
  }

  test('stays through a failed save and another planner, and goes with a yes however late', async () => {
    await start()
    act({ t: 'editing', id: 'day' })
    // Another planner opens in the middle of the writing. The text typed after this still belongs
    // to B, where the writing began.
    publish({ bookId: 'other', pads: [] })
    type('milk', true)
    act({ t: 'editing', id: null })
    await answer('text', false)
    await expect.poll(drafts).toContain('milk')
    // Published twice, but `restore` is asked once, since the drafts are offered only when the
    // open planner changes.
    publish()
    publish()
    expect(asked('restore')).toMatchObject([{ bookId: 'B', id: 'day', text: 'milk', last: { look: 'base/sky' } }])
    // `saveNow` gives up after two seconds, but a restore has no such limit, so a yes after ten
    // still removes the draft.
    host.clock.pass(10_000)
    await answer('restore')
    await expect.poll(drafts).toBe('')
  })

  test('is handed to the planner when the column crashes, and the column comes back', async () => {
    await start()
    act({ t: 'editing', id: 'day' })
    type('half a wor')
    // The text was not marked as done, and the column can send no more. What the host has heard so
    // far is handed over at once, without any wait.
    find('deskside').emit('gone', { reason: 'crashed' })
    expect(asked('restore')).toMatchObject([{ text: 'half a wor' }])
    host.clock.pass(5000)
    await settled()
    // The page starts anew after a crash and has to say again that it is ready.
    act({ t: 'ready' })
    expect(model().pads).toHaveLength(2)
  })
})

describe('the key and the tray', () => {
  // These are the keys in force while the settings name no others. The host compares them with
  // those it has registered, and ignores a press of different ones.
  const press = () => host.desktop.emit('shortcutPressed', { keys: 'Super+Alt+N' })

  test('at the planner the key makes a pad, elsewhere it opens and closes the board, which asks once', async () => {
    await start()
    host.planner.focus()
    press()
    expect(asked('newPad')).toEqual([{ shortcut: true }])

    const elsewhere = await host.open('stats')
    for (let round = 0; round < 2; round++) {
      elsewhere.focus()
      press()
      await settled()
      const board = find('deskboard')
      // The window of the board outlives its closing, so its page reports ready in the first round
      // only.
      if (round === 0) board.send('deskpads.boardAct', { t: 'ready' })
      board.send('deskpads.boardAct', { t: 'opened' })
      expect((heard(board, 'deskpads.onBoard').at(-1) as BoardPush).opening).toBeDefined()
      board.send('deskpads.boardAct', { t: 'newText', id: `new ${round}`, text: 'j' })
      press()
      // Its view never says that it has closed.
      host.clock.pass(1500)
      await answer('saveNow')
      expect(board.state().visible).toBe(false)
    }
    // The offer to stay on waits in the planner, and brings that to nobody.
    expect([host.desktop.asked('ask'), host.planner.state().focused]).toEqual([[], false])
    host.planner.listen('window.onReady')
    expect(heard(host.planner, 'window.onReady').at(-1)).toMatchObject([
      { text: '메모지 판 · 창을 닫아도 단축키를 쓸까요?' },
    ])
    elsewhere.destroy()
    // The match covers the whole list: one request for each round and no second one, though the
    // board was opened again in between.
    expect(asked('create')).toMatchObject([0, 1].map((round) => ({ id: `new ${round}`, at: `d:${today}`, text: 'j' })))
  })

  test('a press that comes before it is known which planner is open brings the board once it is', async () => {
    await start()
    const tell = (book: string) => host.planner.send('deskpads.publishBoard', { ...board, book })
    host.planner.minimize()
    tell('none')
    // Neither press may open anything while the book is 'none'; they wait until the planner has
    // told more.
    press()
    press()
    await settled()
    expect(find('deskboard')).toBeUndefined()
    tell('ready')
    await expect.poll(() => find('deskboard')).toBeDefined()
  })

  test('a new pad without room beside the planner is written there, shown on the board, and goes when it stays empty', async () => {
    await start()
    host.planner.focus()
    host.planner.send('deskpads.openBoard', 'new', true)
    await settled()
    const board = find('deskboard')
    board.send('deskpads.boardAct', { t: 'ready' })
    expect(heard(board, 'deskpads.onBoard').at(-1)).toMatchObject({ opening: { pad: 'new' } })
    // The board stays unseen until its page says `opened`. Then it comes without the keyboard,
    // because the pad is being written at the planner.
    expect(board.state().visible).toBe(false)
    board.send('deskpads.boardAct', { t: 'opened' })
    expect(board.state()).toMatchObject({ visible: true, focused: false })
    // Null means that no pad is written in the planner any more, which for the board ends the pad
    // it was opened for.
    host.planner.send('deskpads.written', null)
    board.send('deskpads.boardAct', { t: 'closed' })
    await answer('saveNow')
    expect(asked('menu')).toMatchObject([{ id: 'new', act: { a: 'delete' }, quiet: true }])
    expect(board.state().visible).toBe(false)
  })

  test('what is typed behind a press on the tab is no part of the pad that was written on the board before', async () => {
    await start()
    host.planner.focus()
    host.planner.send('deskpads.openBoard', 'new', true)
    await settled()
    const board = find('deskboard')
    for (const t of ['ready', 'opened']) board.send('deskpads.boardAct', { t })
    // The tab ends the writing in the planner and opens the board afresh, so `opening.pad` goes
    // from 'new' to null and the board may have the keyboard.
    act({ t: 'tab' })
    await settled()
    expect(asked('endWriting')).toHaveLength(1)
    expect(heard(board, 'deskpads.onBoard').at(-1)).toMatchObject({ opening: { pad: null } })
    board.send('deskpads.boardAct', { t: 'opened' })
    expect(board.state().focused).toBe(true)
  })

  test('the board warns of lost handwriting also for a pad that the column does not show', async () => {
    await start()
    // This pad is on the board's list but not among the published `pads`, so the column cannot
    // tell that it has ink.
    const day = [{ id: 'inked', ns: 'pad-2026-05', at: `d:${today}`, sz: 'm', text: 'milk', hasInk: true }]
    host.planner.send('deskpads.publishBoard', { ...board, day })
    host.planner.send('deskpads.openBoard')
    await settled()
    find('deskboard').send('deskpads.boardAct', { t: 'ready' })
    find('deskboard').send('deskpads.boardAct', { t: 'toTasks', id: 'inked' })
    await expect.poll(() => JSON.stringify(host.desktop.asked('ask'))).toContain(inkText('padToTaskInk'))
  })

  test('keys that another program holds leave the old ones in place', async () => {
    await start()
    // The desktop refuses this one combination and takes the others.
    host.desktop.answer('shortcuts.register', (keys: string) => keys !== 'Ctrl+Shift+K')
    const pane = await host.open('settings')
    pane.send('deskpads.shortcutPause', true)
    expect(await pane.call('deskpads.shortcutTry', 'Ctrl+Shift+K')).toEqual({ ok: false, why: 'taken' })
    expect(await pane.call('deskpads.settingsGet')).toMatchObject({ shortcut: 'Super+Alt+N', shortcutBusy: false })
    // The old keys are given up before new ones are tried, so after the refusal they have to be
    // registered once more.
    expect(host.desktop.asked('shortcuts.register').at(-1)).toEqual(['Super+Alt+N'])
    pane.destroy()
  })

  test('new keys hold, though the recorder has ended its pause before the desktop answers', async () => {
    await start()
    const pane = await host.open('settings')
    pane.send('deskpads.shortcutPause', true)
    // Left running on purpose: the pause ends while the desktop has yet to answer, and that must
    // not register the stored old keys over the new ones.
    const tried = pane.call('deskpads.shortcutTry', 'Ctrl+Shift+Y')
    pane.send('deskpads.shortcutPause', false)
    expect(await tried).toEqual({ ok: true })
    await settled()
    expect(host.desktop.asked('shortcuts.register').at(-1)).toEqual(['Ctrl+Shift+Y'])
    pane.destroy()
  })

  test('a closed planner waits in the tray, and comes back from there', async () => {
    await start({ settings: { quickMemoKeepAlive: true } })
    for (let round = 0; round < 2; round++) {
      closePlanner(host.planner)
      await settled()
      expect([host.planner.destroyed(), host.planner.state().visible]).toEqual([false, false])
      host.desktop.emit('trayClicked', null)
      expect(host.planner.state().visible).toBe(true)
    }
    // Closed twice, but told only once that it waits in the tray.
    expect(host.desktop.asked('tray.balloon')).toHaveLength(1)
  })

  test('without an icon that could bring it back, it closes', async () => {
    await start({ settings: { quickMemoKeepAlive: true }, cannot: ['tray'] })
    // The wish to stay is set here too, so it is the lacking tray alone that lets the window go.
    closePlanner(host.planner)
    await expect.poll(() => host.planner.destroyed()).toBe(true)
  })
})
