import { expect, onTestFinished, test } from 'vitest'
import { addDaysToKey } from '../../core/calendar/day-key.ts'
import { requestInsertPage } from '../../core/inserts/pages.ts'
import { INSERT_ROWS } from '../../core/inserts/table.ts'
import { pagePositions } from '../../core/page-plan/sequence.ts'
import { currentPos, navStore } from '../../store/nav/nav-store.ts'
import { positionOfInsert } from '../../store/nav/open.ts'
import { type PagePosition, positionKey } from '../../store/nav/position.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { bookId, plannerData, showPage, withPlannerPage } from '../inserts/testing.tsx'
import { sampleDay, samplePlanner } from '../sample-planner.ts'
import { showWhatIsRestored } from './show-restored.ts'

withPlannerPage()

/** Each kind of page that a rule can promise, at its first place, and one of them at every place. */
const promised = INSERT_ROWS.filter(({ retired }) => !retired).flatMap(({ id, k, look, slots }) =>
  slots
    .filter((slot) => slot.includes('.'))
    .slice(0, id === 'quote' ? undefined : 1)
    .map((slot) => ({ name: `${id} ${slot}`, k, look, slot })),
)
const ruleAt = (at: number) => `5A3B1E00-0000-4000-8000-0000000000${at + 10}`

test('undo stays on the inserted page that it empties, and goes there from another', async () => {
  const { entry, data } = samplePlanner('ko')
  const end = addDaysToKey(sampleDay, 20)
  const rules = promised.map(({ k, look, slot }, at) => {
    const [every, pos] = slot.split('.')
    return [ruleAt(at), { k, place: { every, at: pos }, n: 1, o: at, t: '', ...(look && { look }) }]
  })
  const book = { ...entry, start: sampleDay, end }
  plannerStore.useMemoryBook(book, { ...data, ext: { layout: Object.fromEntries(rules) } })
  onTestFinished(showWhatIsRestored())

  const open = async (to: PagePosition) => {
    navStore.getState().set({ day: to.day, front: null, slot: to.slot ?? 0 })
    await showPage(to, `[data-page-pos="${positionKey(to)}"]`)
  }
  const shownAfter = async (step: 'undo' | 'redo') => {
    const shown = new Promise<void>((done) => onTestFinished(plannerStore.onRestored(() => done())))
    plannerStore[step]()
    await shown
    return positionKey(currentPos())
  }
  const { front, positions, back } = pagePositions(plannerData(), book, { from: sampleDay, to: end, weekStart: 1 })
  const pages = new Map([...front, ...positions, ...back].toReversed().map((page) => [page.rule, page]))
  const seen: [string, ...boolean[]][] = []
  for (const [at, { name }] of promised.entries()) {
    const { kind, at: anchor, pos, ...page } = pages.get(ruleAt(at))!
    const entry = { ...page, kind: kind!, at: anchor!, pos: pos! }
    const place = positionOfInsert(entry)!
    await open(place)
    plannerStore.inserts.writeField(bookId(), requestInsertPage(plannerData(), entry), 'text', 'x')
    const shown = [await shownAfter('undo')]
    for (const step of ['redo', 'undo'] as const) {
      await open({ ...place, day: addDaysToKey(sampleDay, 10), slot: 0 })
      shown.push(await shownAfter(step))
    }
    seen.push([name, ...shown.map((key) => key === positionKey(place))])
  }
  expect(seen).toEqual(promised.map(({ name }) => [name, true, true, true]))
})
