import { expect, onTestFinished, test } from 'vitest'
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
import { plannerStore } from '../../store/planner-store.ts'
import type { SyncEngine } from '../engine/engine.ts'
import type { OwnLine } from '../engine/own-lines.ts'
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
  const texts = new Map([
    ['A/li0', 'bus'],
    ['A/la0', '33'],
  ])
  const stood: boolean[] = []
  const engine: Partial<SyncEngine> = {
    textsOf: () => texts,
    readCell: () => undefined,
    standAside: (_, stays) => void stood.push(stays),
  }
  const own = { key: extKey(bookId(), ns), ns, line: { list: 'ledger', page: 'A', at: 0 } } as OwnLine
  makeWay(engine as SyncEngine, plannerStore, own, editedKey)
  await expect.poll(() => document.activeElement).toHaveProperty('value', '33')
  await userEvent.keyboard('00{Enter}tram{Escape}')
  expect(stored()).toMatchObject({ t: '1', la1: '700', li2: 'bus', la2: '3300', li3: 'tram' })
  expect(stood).toEqual([false])
})
