/*
 * Checks the gallery in a real browser, from the placing of single hits up to keys, focus and the
 * back button. The first tests work without the window: they fill the planner store, build
 * contents from it and run the search over the written pages. The later ones mount the hosts and
 * drive them with real key presses, polling wherever the gallery answers late. Stores, the week
 * start and listeners are shared by the tests, so each sets the state it needs, and the gallery is
 * closed after each one.
 */
import { afterEach, expect, onTestFinished, test, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import { rectXYWH } from '../../core/base/rect.ts'
import { addDaysToKey } from '../../core/calendar/day-key.ts'
import { DailyPageGeometry as P, TIME_LOG_LAYOUT } from '../../core/daily/layout.ts'
import { runAtOnce } from '../../core/desk/steps.ts'
import { searchWrittenText } from '../../core/gallery/search.ts'
import { LEDGER_LAYOUT, ledgerRowY } from '../../core/ledger/layout.ts'
import { DDayOverlayHost } from '../../paper/ddays/host.tsx'
import { find, openPlanned, openPlanner, showPage, withPlannerPage } from '../../paper/inserts/testing.tsx'
import { PenPopoverHost } from '../../paper/pens/pen-quick-editor.tsx'
import { sampleDay } from '../../paper/sample-planner.ts'
import { chooseWeekStart } from '../../store/device/week-start.ts'
import { currentPos, navStore } from '../../store/nav/nav-store.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { sharedStore } from '../../store/shared/view-state.ts'
import { bookId } from '../../store/testing.ts'
import { followWriting, runUnlessWord } from '../../ui/input/still-writing.ts'
import { fakeBackButton } from '../../ui/input/testing.ts'
import { endEditForForm } from '../../ui/state/editing.ts'
import { closeGalleryList, closeGalleryWithPlanner, openGalleryList } from '../../ui/state/gallery.ts'
import { overlayStore } from '../../ui/state/overlay-requests.ts'
import { nextIdle } from '../desk/idle.ts'
import { GalleryContents, positionOfTarget } from './contents.ts'
import { PageGalleryHost } from './gallery.tsx'
import { entryOfHit, searchHitRect } from './hit-place.ts'
import { type ShownSearch, WrittenSearch } from './written-search.ts'

withPlannerPage()
afterEach(closeGalleryList)

const position = { kind: 'daily', day: sampleDay, week: sampleDay, front: null } as const
/**
 * Reads the store at the moment of the call, as does the default position, so it has to be called
 * after the planner has been opened and again after any change.
 */
const contentsAt = (at = currentPos()) =>
  new GalleryContents(plannerStore.getState().data, plannerStore.getState().activeBook()!, at)

test('a hit is placed by the layout of the page that shows it', () => {
  // Thirty line breaks push the last word off the first sheet, so the two words of one diary must
  // be found on different sheets.
  const text = `처음 ${'\n'.repeat(30)}마지막`
  openPlanner({
    'ins-2026-03': {
      DIARY: { k: 'diary', at: `d:${sampleDay}`, pos: 'after', t: '1', pp: 2, text },
      SPENT: { k: 'ledger', at: `d:${sampleDay}`, pos: 'after', t: '2', li3: '레슨', la3: '38' },
    },
    'tlog-2026-03': { [sampleDay]: { memo: '토너' } },
  })
  const contents = contentsAt(position)
  // Follows a hit as the gallery does: the first hit for the words, the entry that shows it, then
  // its rectangle at the position that entry leads to.
  const placeOf = (query: string) => {
    const [hit] = runAtOnce(searchWrittenText(contents.writtenPages(), query)).hits
    const entry = entryOfHit(contents, hit!)
    return [
      entry.type,
      entry.k,
      searchHitRect(plannerStore.getState(), hit!, positionOfTarget(contents.targetOf(entry)!)),
    ]
  }
  // With a time log on the day the tasks end at `leftEnd`, so memo and tasks are expected to be
  // narrower than on a plain page.
  const width = TIME_LOG_LAYOUT.tasks.leftEnd - P.left
  const strip = TIME_LOG_LAYOUT.strip.hours.x0
  const { left, right, day } = LEDGER_LAYOUT
  // The diary gives its sheets 1 and 2 and no rectangle, and the ledger comes after them as 3.
  // `li3` lies in ledger row 3, and the last task starts at row 3 and is two rows high.
  expect(['처음', '마지막', '레슨', '토너', '산책', '전시장 조명'].map(placeOf)).toEqual([
    ['insert', 1, null],
    ['insert', 2, null],
    ['insert', 3, rectXYWH(left, ledgerRowY(3), right - left, day.table.pitch)],
    ['daily', 0, rectXYWH(P.left, P.memoTop + 18, width, P.memoHeight - 34)],
    ['daily', 0, rectXYWH(strip, P.hourY(10), P.timeRight - strip, P.hourPitch)],
    ['daily', 0, { ...P.taskRowRect(3, P.taskCount), width, height: 2 * P.taskPitch(P.taskCount) }],
  ])
})

// 8 March 2026 is a Sunday. It ends the week from 2 March when weeks start on Monday, and begins a
// week of its own when they start on Sunday.
test('a Sunday’s plan, and what is written on that day, is found on the page that shows it', () => {
  // The week start outlives the test, so it is put back even when an expectation fails.
  onTestFinished(() => chooseWeekStart('monday'))
  const rule = { k: 'wplan', place: { every: 'week', at: 'before' }, on: true }
  const plan = { k: 'wplan', at: 'w:2026-03-02', pos: 'before', t: '1', r: 'R', d7: '등산', d0: '낮잠' }
  const at = { x: 300, y: 1450 }
  const box = { loc: { at: 'i:PLAN', pg: 'i', ...at, spot: { ...at, dx: 0, dy: 0, day: '2026-03-08' } }, w: 200 }
  openPlanner({
    layout: { R: rule },
    'ins-2026-03': { PLAN: plan },
    'wbox-2026-03': { BOX: { ...box, text: '도시락', z: 1, t: '1' } },
  })
  // The same stored plan is read under both week starts. The contents are built anew after each
  // choice, since the weeks they list depend on it.
  const daysFound = (['monday', 'sunday'] as const).map((start) => {
    chooseWeekStart(start)
    const contents = contentsAt(position)
    return ['등산', '낮잠', '도시락'].map(
      (words) => entryOfHit(contents, runAtOnce(searchWrittenText(contents.writtenPages(), words)).hits[0]!).day,
    )
  })
  // `d7` is Sunday 8 March and moves from the week of 2 March to that of 8 March. `d0` is Sunday 1
  // March and moves from the week of 23 February to that of 1 March. The box written on 8 March
  // has to go along with `d7`.
  expect(daysFound).toEqual([
    ['2026-03-02', '2026-02-23', '2026-03-02'],
    ['2026-03-08', '2026-03-01', '2026-03-08'],
  ])
})

test('the writing is whole wherever the pauses have left it', async () => {
  openPlanner({})
  // The pages come with nulls among them, which carry no writing and are dropped before comparing.
  const writingOf = (contents: GalleryContents) => [...contents.writtenPages()].filter((page) => page !== null)
  const whole = writingOf(contentsAt(position))
  // Guards the comparisons below, which two empty lists would pass as well.
  expect(whole.length).toBeGreaterThan(0)
  // With 0 the reading ahead is overtaken before it has had a pause, with 1 and 3 after it has had
  // some.
  for (const pauses of [0, 1, 3]) {
    const contents = contentsAt(position)
    // `readAhead` starts the job and returns what stops it, which is handed on for the end of the
    // test.
    onTestFinished(contents.readAhead())
    for (let pause = 0; pause < pauses; pause++) await nextIdle()
    expect(writingOf(contents)).toEqual(whole)
    // The job that was overtaken ends without a trace.
    await nextIdle()
    expect(writingOf(contents)).toEqual(whole)
  }
})

test('the first hits of a search are shown at once, and all others only come beneath them', async () => {
  // Two neighbours share a day, as 4 >> 1 and 5 >> 1 are both 2. All 310 notes hold "water" and
  // the even ones also "wine", which makes 155.
  const note = (n: number) => ({
    k: 'note',
    at: `d:${addDaysToKey(sampleDay, n >> 1)}`,
    pos: 'after',
    t: '1',
    text: n % 2 ? 'water' : 'water and wine',
  })
  openPlanner({ 'ins-2026-03': Object.fromEntries(Array.from({ length: 310 }, (_, n) => [`N${n}`, note(n)])) })
  const shown: (ShownSearch | null)[] = []
  // Each result the search reports is kept in order, so the test can judge the stages in between
  // and not just the last.
  const search = new WrittenSearch(contentsAt(position), (one) => void shown.push(one))
  search.find('water', 'all')
  // A key may come before the hit that it means.
  const early = search.hitAt(299)
  await expect.poll(() => shown.at(-1)?.total).toBe(310)
  const { hits } = shown.at(-1)!
  // The total counts all 310 hits, while the list that is shown stops at 300.
  expect([hits.length, early]).toEqual([300, hits[299]])
  // Compares by identity: each earlier list must be the beginning of the last one, so no row that
  // was already shown is replaced or moved.
  expect(shown.flatMap((one) => one!.hits.filter((hit, at) => hit !== hits[at]))).toEqual([])

  // Half a syllable takes nothing away, nor does the field that an input method empties between two.
  shown.length = 0
  // The third argument says that an input method is still composing. The empty query is followed
  // by the next one without a pause, as it would be between two syllables.
  for (const query of ['wㅇ', '', 'w', 'wine']) {
    search.find(query, 'all', true)
    // The next syllable follows at once.
    if (query) await nextIdle()
  }
  await expect.poll(() => shown.at(-1)?.total).toBe(155)
  // Neither null nor an empty list may have been reported on the way, since either would make the
  // rows flicker.
  expect(shown.filter((one) => !one?.hits.length)).toEqual([])
  // When the half syllable is the last thing typed, its empty result does come in the end.
  search.find('wㅇ', 'all', true)
  await expect.poll(() => shown.at(-1)).toEqual({ hits: [], total: 0 })

  // The count of none is not that of the hits that come next.
  search.find('water', 'all')
  // Right after the new query the last report may still be an old or an unfinished one, but it
  // must not claim that there are none.
  expect(shown.at(-1)?.total).not.toBe(0)
  // Emptied outside composition, the search is over at once, so null is expected without polling.
  search.find('', 'all')
  expect(shown.at(-1)).toBe(null)
})

// Goes once round for each entry: entry to target, target to position, position to new contents,
// whose current entry must be the one it began with.
test('every page leads to a position at which it is the current one', () => {
  const sheets = (pos: string) => ({ k: 'note', at: 'b:1', pos, t: '1' })
  const first = { k: 'quote', at: 'm:2026-03', pos: 'before', t: '1' }
  openPlanned({ w: 'both' }, { 'ins-2026-03': { A: sheets('before'), B: sheets('after'), C: sheets('after'), first } })
  const { data } = plannerStore.getState()
  // Keeps the data but shortens the planner to four days, 9 to 12 March, so its edges fall inside
  // a week and a month.
  plannerStore.useMemoryBook({ ...plannerStore.getState().activeBook()!, start: '2026-03-09', end: '2026-03-12' }, data)
  const contents = contentsAt(position)
  const ids = contents.entries.map(({ id }) => id)
  // Makes sure that the unusual kinds of page are among the entries; otherwise the comparison
  // below could pass without them.
  expect(ids).toEqual(expect.arrayContaining(['f:0', 'b:1', 'd:2026-03-09:-1', 'w:2026-03-09:1']))
  expect(contents.entries.map((entry) => contentsAt(positionOfTarget(contents.targetOf(entry)!)).current.id)).toEqual(
    ids,
  )
})

// One long run on a single mounted gallery. Each part has to leave it as the next expects: the
// query empty, or the gallery closed.
test('the gallery keeps the keys to itself, and goes with its planner and with the folded window', async () => {
  sharedStore.setState({ kind: 'daily', folded: false })
  navStore.setState({ day: sampleDay, front: null, slot: 0 })
  // A plain listener on the window stands for the page's own shortcuts. It must hear none of the
  // keys that the gallery takes.
  const heard = vi.fn()
  addEventListener('keydown', heard)
  const stop = closeGalleryWithPlanner()
  onTestFinished(() => {
    removeEventListener('keydown', heard)
    stop()
    sharedStore.setState({ folded: false })
  })
  openGalleryList()
  await showPage({}, '.pg-cell[aria-current] .pg-thumb', <PageGalleryHost />)
  // The element that the search field names as active for a screen reader, or null when it names
  // none, as no element has an empty id.
  const active = () =>
    document.getElementById(find('.pg-search [type=search]').getAttribute('aria-activedescendant') ?? '')
  const width = () => find('.pg-cell').offsetWidth
  const before = width()
  // The arrow moves the selection one page on, and the minus makes the cells smaller instead of
  // being typed.
  await userEvent.keyboard('{ArrowRight}-')
  expect([find('.pg-cell.selected').dataset.entry, width() < before]).toEqual(['d:2026-03-12:0', true])
  expect(active()).toBe(find('.pg-cell.selected'))
  // Between the pages too: an input method would lose the first letter that is typed next.
  await userEvent.click(find('.pg-area'), { position: { x: 2, y: 2 } })
  expect(document.activeElement).toBe(find('.pg-search [type=search]'))
  // Once letters stand in the field, a space and a zero are text like any other and no longer move
  // or zoom the grid.
  await userEvent.keyboard('zz 0')
  await expect.poll(() => find('.pg-nothing')?.textContent).toBe('찾는 글이 없어요')
  expect([(find('.pg-search [type=search]') as HTMLInputElement).value, active()]).toEqual(['zz 0', null])
  await userEvent.keyboard('{Escape}')
  // Escape has emptied the query and brought back the grid with the selection it had before the
  // search.
  expect([find('.pg-cell.selected').dataset.entry, heard.mock.calls]).toEqual(['d:2026-03-12:0', []])

  // Enter opens the first hit, also before one is picked.
  await userEvent.keyboard('기')
  await expect.poll(() => document.querySelectorAll('.pg-row').length).toBeGreaterThan(1)
  const rows = [...document.querySelectorAll('.pg-row')]
  // Before an arrow is pressed the first row is already named as active. The first arrow then
  // picks that same row and the second moves on, hence rows 0, 0 and 1.
  const heardRows = [active()]
  for (const key of ['{ArrowDown}', '{ArrowDown}']) {
    await userEvent.keyboard(key)
    heardRows.push(active())
  }
  expect(heardRows).toEqual([rows[0], rows[0], rows[1]])
  // The first Escape empties the query and the second leaves the gallery.
  await userEvent.keyboard('{Escape}{Escape}')
  await expect.poll(() => find('.pg-gallery')).toBeNull()

  // A number may begin with keys that zoom.
  const time = vi.spyOn(Event.prototype, 'timeStamp', 'get').mockReturnValue(1e9)
  openGalleryList()
  await expect.poll(() => find('.pg-gallery')).not.toBeNull()
  for (const number of ['0417', '+49', '-6', '=12', '0012']) {
    const size = width()
    // A press of Shift stands between the characters, as on keyboards where some of them need it,
    // and must not end the number.
    await userEvent.keyboard([...number].join('{Shift}'))
    expect(find('.pg-search [type=search]')).toHaveProperty('value', number)
    await userEvent.keyboard('{Escape}')
    // The zoom that the first key caused has to be taken back once that key turns out to belong to
    // a number.
    await expect.poll(() => find('.pg-cell')?.offsetWidth).toBe(size)
  }
  await userEvent.keyboard('-')
  // Two seconds later the minus counts as a finished zoom, so the digit begins a query of its own.
  time.mockReturnValue(1e9 + 2000)
  await userEvent.keyboard('1')
  expect(find('.pg-search [type=search]')).toHaveProperty('value', '1')
  time.mockRestore()
  await userEvent.keyboard('{Escape}{Escape}')
  await expect.poll(() => find('.pg-gallery')).toBeNull()

  // Opened for searching, the field takes even the first zero as text; there is no time in which
  // it would zoom.
  openGalleryList({ toSearch: true })
  await expect.poll(() => find('.pg-gallery')).not.toBeNull()
  await userEvent.keyboard('0')
  expect(find('.pg-search [type=search]')).toHaveProperty('value', '0')
  await userEvent.keyboard('{Escape}{Escape}')
  await expect.poll(() => find('.pg-gallery')).toBeNull()

  for (const change of [() => openPlanner({}, bookId(7)), () => sharedStore.setState({ folded: true })]) {
    openGalleryList()
    await expect.poll(() => find('.pg-gallery')).not.toBeNull()
    change()
    await expect.poll(() => find('.pg-gallery')).toBeNull()
  }
})

// Letters typed just before a panel has come belong to that panel. Both panels are opened in turn
// over the same gallery, which shows that the focus comes back each time.
test('what is opened over the gallery has the keys until it goes, and then the search has them again', async () => {
  sharedStore.setState({ kind: 'daily', folded: false })
  navStore.setState({ day: sampleDay, front: null, slot: 0 })
  openGalleryList()
  const hosts = [PageGalleryHost, DDayOverlayHost, PenPopoverHost].map((Host) => <Host key={Host.name} />)
  await showPage({}, '.pg-cell', hosts)
  const search = find('.pg-search [type=search]') as HTMLInputElement
  const { openDDay, openPen } = overlayStore.getState()
  for (const open of [() => openDDay(null, 100), () => openPen(0, 100)]) {
    endEditForForm()
    // The first two letters are typed before the panel is even asked for and the last three when
    // it has the focus; together they must read "otter" there, with the search left empty.
    await userEvent.keyboard('ot')
    open()
    // The gallery is a dialog too, so it is left out of the selector.
    await expect.poll(() => document.activeElement?.closest('[role="dialog"]:not(.pg-gallery)')).toBeTruthy()
    await userEvent.keyboard('ter')
    expect([(document.activeElement as HTMLInputElement).value, search.value]).toEqual(['otter', ''])
    await userEvent.keyboard('{Escape}')
    await expect.poll(() => document.activeElement).toBe(search)
  }
  await userEvent.keyboard('ab')
  expect(search.value).toBe('ab')
})

test('whoever opens a hit may begin to write at once', async () => {
  sharedStore.setState({ kind: 'daily', folded: false })
  openGalleryList()
  await showPage({}, '.pg-cell[aria-current] .pg-thumb', <PageGalleryHost />)
  await userEvent.keyboard('전시장')
  await expect.poll(() => find('.pg-row')).not.toBeNull()
  // Starts the watch for writing that `runUnlessWord` consults below.
  followWriting()
  await userEvent.click(find('.pg-row'))
  await expect.poll(() => find('.pg-gallery')).toBeNull()
  const command = vi.fn(() => true)
  // Straight after the jump a T must pass as the start of a word and not as a shortcut, so the
  // command may not run.
  runUnlessWord(new KeyboardEvent('keydown', { key: 't', code: 'KeyT' }), command)
  expect(command).not.toHaveBeenCalled()
})

test('the back button of a phone leaves the search field, then the gallery, and never the app', async () => {
  const back = fakeBackButton()
  sharedStore.setState({ folded: false })
  openGalleryList()
  await showPage({}, '.pg-cell', <PageGalleryHost />)
  // The parts of the array are worked out in order, so the look for `.leaving` falls between the
  // two presses: null shows that the first one did not begin to close the gallery.
  expect([back(), find('.pg-gallery.leaving'), back()]).toEqual([true, null, true])
  await expect.poll(() => find('.pg-gallery')).toBeNull()
  // With the gallery gone nothing takes the press any more, and false leaves it to the system.
  expect(back()).toBe(false)
})
