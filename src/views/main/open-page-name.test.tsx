/*
 * Drives the stores that followOpenPage subscribes to and checks what comes out: the document
 * title and the text in the status element. Every test begins with the Korean sample planner,
 * renamed 'Mine', already in the store and the following switched on. The stores notify
 * synchronously, so a title can be read right after a change, while the spoken text is polled for.
 * The stores outlive a single test, so what one sets stays for the next unless it is put back.
 */
import { afterEach, beforeEach, expect, test } from 'vitest'
import type { PageKind } from '../../core/records/types.ts'
import { type Language, setLanguage } from '../../core/texts/translate.ts'
import { samplePlanner } from '../../paper/sample-planner.ts'
import { navStore } from '../../store/nav/nav-store.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { lockStateStore } from '../../store/shared/lock.ts'
import { sharedStore } from '../../store/shared/view-state.ts'
import { followOpenPage } from './open-page-name.ts'

let stop: ReturnType<typeof followOpenPage>

beforeEach(() => {
  const { entry, data } = samplePlanner('ko')
  plannerStore.useMemoryBook({ ...entry, name: 'Mine' }, data)
  stop = followOpenPage()
})
afterEach(() => {
  stop?.()
  setLanguage('ko')
})

/**
 * For a week the day is the first one shown, Monday or Sunday, since the title counts six days on
 * from it: 2025-03-31 ends on Apr 6.
 */
const cases: [name: string, language: Language, kind: PageKind, day: string, title: string][] = [
  ['a day', 'en', 'daily', '2025-03-05', 'Wed, March 5, 2025'],
  ['a day in Korean', 'ko', 'daily', '2025-03-06', '2025년 3월 6일 목'],
  ['a week', 'en', 'weekly', '2025-03-03', 'Mar 3 – 9, 2025 · Week 10'],
  ['a week from Sunday', 'ko', 'weekly', '2025-03-02', '2025년 3월 2일 – 8일 · 10주차'],
  ['a week in two months', 'en', 'weekly', '2025-03-31', 'Mar 31 – Apr 6, 2025 · Week 14'],
  ['the week of New Year', 'en', 'weekly', '2025-12-29', 'Dec 29, 2025 – Jan 4, 2026 · Week 1'],
  ['it in Korean', 'ko', 'weekly', '2025-12-28', '2025년 12월 28일 – 2026년 1월 3일 · 1주차'],
  ['the month', 'en', 'monthly', '2025-03-05', 'Monthly, March 2025'],
]
for (const [name, language, kind, day, title] of cases)
  test(`the title names ${name}`, () => {
    // Comes before the store changes, because the title is put together when a store tells of one.
    setLanguage(language)
    sharedStore.setState({ kind })
    navStore.getState().set({ day, week: day })
    expect(document.title).toBe(`Mine — ${title}`)
  })

test('the title gives nothing away behind the lock', () => {
  lockStateStore.setState({ locked: true })
  expect(document.title).toBe('Quillmoor')
  lockStateStore.setState({ locked: false })
  expect(document.title).toContain('Mine')
})

test('a page that is turned to is said, with the kind of an inserted one', async () => {
  const diary = { k: 'diary', at: 'd:2026-03-05', pos: 'after', t: '1' }
  const { entry, data } = samplePlanner('ko')
  plannerStore.useMemoryBook({ ...entry, name: 'Mine' }, { ...data, ext: { 'ins-2026-03': { DIARY: diary } } })
  const said = () => document.querySelector('#qm-overlays [role="status"]')?.textContent
  sharedStore.setState({ kind: 'daily' })
  // The page noted when following began is never said, so slot 0 already counts as a turn. Slot 1
  // stays on the same day and differs only by the inserted page's name.
  for (const [slot, page] of [
    [0, '2026년 3월 5일 목'],
    [1, '일기장 · 2026년 3월 5일 목'],
  ] as const) {
    navStore.getState().set({ day: '2026-03-05', slot })
    await expect.poll(said).toBe(page)
    expect(document.title).toBe(`Mine — ${page}`)
  }
})
