import { afterEach, expect, onTestFinished, test, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import { DailyPageGeometry as P } from '../../core/daily/layout.ts'
import { searchWrittenText } from '../../core/gallery/search.ts'
import { find, openPlanned, openPlanner, showPage, withPlannerPage } from '../../paper/inserts/testing.tsx'
import { sampleDay } from '../../paper/sample-planner.ts'
import { currentPos, navStore } from '../../store/nav/nav-store.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { sharedStore } from '../../store/shared/view-state.ts'
import { bookId } from '../../store/testing.ts'
import { fakeBackButton } from '../../ui/input/testing.ts'
import { closeGalleryList, closeGalleryWithPlanner, openGalleryList } from '../../ui/state/gallery.ts'
import { nextIdle } from '../desk/idle.ts'
import { GalleryContents, positionOfTarget } from './contents.ts'
import { PageGalleryHost } from './gallery.tsx'
import { entryOfHit, searchHitRect } from './hit-place.ts'

withPlannerPage()
afterEach(closeGalleryList)

const patience = { timeout: 20_000 }
const position = { kind: 'daily', day: sampleDay, week: sampleDay, front: null } as const
const contentsAt = (at = currentPos()) =>
  new GalleryContents(plannerStore.getState().data, plannerStore.getState().activeBook()!, at)

test('a hit is placed by the layout of the page that shows it', () => {
  const text = `처음 ${'\n'.repeat(30)}마지막`
  openPlanner({
    'ins-2026-03': { DIARY: { k: 'diary', at: `d:${sampleDay}`, pos: 'after', t: '1', pp: 2, text } },
    'tlog-2026-03': { [sampleDay]: { memo: '숨은메모' } },
  })
  const contents = contentsAt(position)
  const placeOf = (query: string) => {
    const [hit] = searchWrittenText(contents.index, query).hits
    const entry = entryOfHit(contents, hit!)
    return [entry.k, searchHitRect(plannerStore.getState(), hit!, positionOfTarget(contents.targetOf(entry)!))]
  }
  expect(['처음', '마지막', '숨은메모', '전시장 조명'].map(placeOf)).toEqual([
    [1, null],
    [2, null],
    [0, null],
    [0, { ...P.taskRowRect(3, P.taskCount), height: 2 * P.taskPitch(P.taskCount) }],
  ])
})

test('the index is whole wherever the pauses have left it', async () => {
  openPlanner({})
  const { index } = contentsAt(position)
  expect(index.length).toBeGreaterThan(0)
  for (const pauses of [0, 1, 3]) {
    const contents = contentsAt(position)
    onTestFinished(contents.prepareIndex())
    for (let pause = 0; pause < pauses; pause++) await nextIdle()
    expect(contents.index).toEqual(index)
    // The job that was overtaken ends without a trace.
    await nextIdle()
    expect(contents.index).toEqual(index)
  }
})

test('every page leads to a position at which it is the current one', () => {
  const sheets = (pos: string) => ({ k: 'note', at: 'b:1', pos, t: '1' })
  const first = { k: 'quote', at: 'm:2026-03', pos: 'before', t: '1' }
  openPlanned({ w: 'both' }, { 'ins-2026-03': { A: sheets('before'), B: sheets('after'), C: sheets('after'), first } })
  const { data } = plannerStore.getState()
  plannerStore.useMemoryBook({ ...plannerStore.getState().activeBook()!, start: '2026-03-09', end: '2026-03-12' }, data)
  const contents = contentsAt(position)
  const ids = contents.entries.map(({ id }) => id)
  expect(ids).toEqual(expect.arrayContaining(['f:0', 'b:1', 'd:2026-03-09:-1', 'w:2026-03-09:1']))
  expect(contents.entries.map((entry) => contentsAt(positionOfTarget(contents.targetOf(entry)!)).current.id)).toEqual(
    ids,
  )
})

test('the gallery keeps the keys to itself, and goes with its planner and with the folded window', async () => {
  sharedStore.setState({ kind: 'daily', folded: false })
  navStore.setState({ day: sampleDay, front: null, slot: 0 })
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
  const width = () => find('.pg-cell').offsetWidth
  const before = width()
  await userEvent.keyboard('{ArrowRight}-')
  expect([find('.pg-cell.selected').dataset.entry, width() < before]).toEqual(['d:2026-03-12:0', true])
  await userEvent.keyboard('zz 0')
  expect([find('.pg-nothing').textContent, (find('.pg-search input') as HTMLInputElement).value]).toEqual([
    '찾는 글이 없어요',
    'zz 0',
  ])
  await userEvent.keyboard('{Escape}')
  expect([find('.pg-cell.selected').dataset.entry, heard.mock.calls]).toEqual(['d:2026-03-12:0', []])

  for (const change of [() => openPlanner({}, bookId(7)), () => sharedStore.setState({ folded: true })]) {
    openGalleryList()
    await expect.poll(() => find('.pg-gallery'), patience).not.toBeNull()
    change()
    await expect.poll(() => find('.pg-gallery'), patience).toBeNull()
  }
})

test('the back button of a phone leaves the search field, then the gallery, and never the app', async () => {
  const back = fakeBackButton()
  sharedStore.setState({ folded: false })
  openGalleryList()
  await showPage({}, '.pg-cell', <PageGalleryHost />)
  expect([back(), find('.pg-gallery.leaving'), back()]).toEqual([true, null, true])
  await expect.poll(() => find('.pg-gallery'), patience).toBeNull()
  expect(back()).toBe(false)
})
