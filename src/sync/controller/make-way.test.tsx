import { expect, onTestFinished, test, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import { findInsertPage } from '../../core/inserts/pages.ts'
import { extKey } from '../../core/sync/keys.ts'
import {
  bookId,
  editedKey,
  find,
  openPlanner,
  plannerData,
  showPage,
  withPlannerPage,
} from '../../paper/inserts/testing.tsx'
import { followTab } from '../../paper/fields/reading-order.ts'
import { sampleDay } from '../../paper/sample-planner.ts'
import { compose } from '../../ui/input/testing.ts'
import { plannerStore } from '../../store/planner-store.ts'
import type { SyncEngine } from '../engine/engine.ts'
import type { LeavingLines } from '../engine/leaving-lines.ts'
import { makeWay } from './make-way.ts'

withPlannerPage()

test('who makes way for another in a row goes on in the next free one, and from there to the next', async () => {
  onTestFinished(followTab())
  const ns = `ins-${sampleDay.slice(0, 7)}`
  openPlanner({ [ns]: { A: { k: 'ledger', at: `d:${sampleDay}`, pos: 'after', t: '1', la1: '700' } } })
  await showPage({ slot: 1 }, '[data-ledger-band]')
  const stored = () => findInsertPage(plannerData(), 'A')!.item
  await userEvent.click(find('[data-ruled-field$="|li0"]'))
  await userEvent.keyboard('bus{Tab}{Tab}33')
  const line = { list: 'ledger', page: 'A', at: 0 } as const
  // The cell `lc0` was passed over with Tab and is empty, hence the null for `lc2`.
  const cells = Object.entries({ li2: 'bus', lc2: null, la2: '33' }).map(([field, value]) => ({
    item: 'A',
    field,
    value,
  }))
  const standAside = vi.fn()
  const engine: Partial<SyncEngine> = { whereNow: () => [{ from: line, line: { ...line, at: 2 }, cells }], standAside }
  const from: LeavingLines = { key: extKey(bookId(), ns), ns, lines: [line], written: line }
  makeWay(engine as SyncEngine, plannerStore, from, editedKey)
  await expect.poll(() => document.activeElement).toHaveProperty('value', '33')
  await userEvent.keyboard('00{Enter}tram{Escape}')
  expect(stored()).toMatchObject({ t: '1', la1: '700', li2: 'bus', la2: '3300', li3: 'tram' })
  expect(standAside).toHaveBeenCalledOnce()
})

/**
 * `caret` is the line in which the syllable is open: 0 is the line that leaves, 5 is another.
 * `rests` lets the waiting time run out in the middle of the syllable.
 */
const syllables: [name: string, caret: number, stored: object, rests?: true][] = [
  ['who makes way in the middle of a syllable has it once', 0, { li2: '외식' }],
  ['who rests in the middle of a syllable makes way, too, and writes on behind it', 0, { li2: '욋식' }, true],
  ['a row makes way at once while a syllable is open in another text', 5, { li2: 'bus', li5: '외식' }],
]
for (const [name, caret, stored, rests] of syllables)
  test(name, async () => {
    const ns = `ins-${sampleDay.slice(0, 7)}`
    const li0 = caret ? 'bus' : ''
    openPlanner({ [ns]: { A: { k: 'ledger', at: `d:${sampleDay}`, pos: 'after', t: '1', la1: '700', li0 } } })
    await showPage({ slot: 1 }, '[data-ledger-band]')
    const sheet = () => findInsertPage(plannerData(), 'A')!.item
    await userEvent.click(find(`[data-ruled-field$="|li${caret}"]`))
    await compose('ㅇ 오 외 욋')
    const line = { list: 'ledger', page: 'A', at: 0 } as const
    // `li0` is read when `makeWay` asks, so the value is what the field holds once the syllable is
    // done.
    const whereNow = () => [
      { from: line, line: { ...line, at: 2 }, cells: [{ item: 'A', field: 'li2', value: sheet().li0 }] },
    ]
    const standAside = vi.fn()
    const engine: Partial<SyncEngine> = { whereNow, standAside }
    const from: LeavingLines = { key: extKey(bookId(), ns), ns, lines: [line], written: caret ? null : line }
    // Must come before `makeWay`, which sets its timer at once; only then can
    // `advanceTimersByTime` reach it.
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
    makeWay(engine as SyncEngine, plannerStore, from, editedKey)
    // With the caret in another line `written` is null and the move is immediate; otherwise it
    // waits for the syllable.
    expect(standAside).toHaveBeenCalledTimes(caret ? 1 : 0)
    if (rests) vi.advanceTimersByTime(5000)
    vi.useRealTimers()
    // In an open 욋 the final ㅅ moves on to the next syllable when a vowel follows, which gives 외식.
    // After the rest 욋 is finished and keeps its ㅅ, so a new one begins and the text is 욋식.
    await compose(rests ? 'ㅅ 시 식 - 식' : '- 외 시 식 - 식')
    expect(sheet()).toMatchObject(stored)
  })
