// What the tests of inserted and monthly pages share: a planner in memory, and one of its pages on show.

import type { ReactNode } from 'react'
import { flushSync } from 'react-dom'
import { createRoot, type Root } from 'react-dom/client'
import { afterEach, beforeEach, expect } from 'vitest'
import { userEvent } from 'vitest/browser'
import { layoutFromPlan, type PagePlan } from '../../core/page-plan/page-plan.ts'
import { planFromLayout } from '../../core/page-plan/read-plan.ts'
import type { ExtBag } from '../../core/records/types.ts'
import { saveComposition } from '../../store/composition/save.ts'
import { applyPosition } from '../../store/nav/nav-store.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { sharedStore } from '../../store/shared/view-state.ts'
import { closeQuestion, QuestionDialogHost } from '../../ui/overlays/question.tsx'
import { editStore, endEdit, onEditKeyChange } from '../../ui/state/editing.ts'
import { PageFace, type PageFaceProps } from '../page-face.tsx'
import { sampleDay, samplePlanner } from '../sample-planner.ts'

/**
 * Made anew before each test and shared with `showPage`, which therefore works only inside a test
 * of a file that has called `withPlannerPage`.
 */
let root: Root

/** Call once at the top of a test file. */
export function withPlannerPage(): void {
  // Does nothing until the set-up has replaced it, so the clean-up can call it even if the set-up
  // broke off early.
  let stopScoping = () => {}
  beforeEach(() => {
    openPlanner()
    root = createRoot(document.body.appendChild(document.createElement('div')))
    stopScoping = onEditKeyChange((_, key) => plannerStore.setTypingScope(key), { first: true })
  })
  afterEach(() => {
    // The edit and the question live in stores that outlast the root, so they are closed by hand
    // or the next test would begin with them. The edit ends while the scoping still listens, so
    // the store hears of that too.
    endEdit()
    closeQuestion()
    stopScoping()
    root.unmount()
  })
}

export function openPlanner(ext: ExtBag = {}, id?: string): void {
  const { entry, data } = samplePlanner('ko')
  // The store is one for all tests of a file, and notices of the test before would still be up.
  for (const notice of plannerStore.getState().notices) plannerStore.dismissNotice(notice.id)
  // `ext` takes the place of the sample's whole bag; it is not merged into it. Another `id` gives
  // a second planner with the same contents.
  plannerStore.useMemoryBook({ ...entry, id: id ?? entry.id }, { ...data, ext })
}

/** A planner as it is made from a plan. */
export function openPlanned(plan: Partial<PagePlan>, ext: ExtBag = {}): void {
  // Parts that `plan` leaves out get these defaults: seven daily pages, nothing off and no
  // inserts.
  const whole: PagePlan = { base: Array(7).fill('daily'), off: [], inserts: [], w: 'todo', m: 'todo', ...plan }
  // Ids follow the order of the inserts, the first ending in A0 and the second in A1, so a test
  // can name a page beforehand. Up to ten inserts keep the usual length of a UUID.
  const ids = whole.inserts.map((_, at) => `5A3B1E00-0000-4000-8000-0000000000A${at}`)
  // Keys of `ext` replace the layout's keys of the same name as a whole.
  openPlanner({ ...layoutFromPlan(whole, { ids, now: '2026-01-01T00:00:00Z' }).ext, ...ext })
}

/** As "Arrange Planner" saves it. */
export function rearrange(change: Partial<PagePlan>) {
  const { data, dataOf } = plannerStore.getState()
  // The plan is read back from the data as it is now, so `change` needs to name only what differs.
  // A planner must be open.
  const { plan: from } = planFromLayout(data, sampleDay)
  return saveComposition(plannerStore, { bookId: dataOf!, from, plan: { ...from, ...change }, today: sampleDay })
}

/** Opens the window at a page, and waits until its face has loaded. */
export async function showPage(position: Partial<PageFaceProps>, selector: string, beside?: ReactNode): Promise<void> {
  const page = { kind: 'daily', day: sampleDay, week: sampleDay, front: null, ...position } as const
  // The stores are set before rendering, so that the face finds the right page in its first
  // render.
  sharedStore.setState({ kind: page.kind })
  applyPosition(page)
  flushSync(() =>
    root.render(
      <>
        <PageFace {...page} />
        <QuestionDialogHost />
        {beside}
      </>,
    ),
  )
  await expect.poll(() => document.querySelector(selector)).not.toBeNull()
}

export const showInsert = (slot: number, day = sampleDay) => showPage({ slot, day }, '[data-insert-page]')
export const plannerData = () => plannerStore.getState().data
export const bookId = () => plannerStore.getState().dataOf!
export const editedKey = () => editStore.getState().key
export const find = (selector: string) => document.querySelector<HTMLElement>(selector)!
export const labelled = (label: string) => find(`[aria-label="${label}"]`)

/**
 * Matching the beginning of the role also finds rows with a tick or a choice, `menuitemcheckbox`
 * and `menuitemradio`.
 */
const menuRows = () => [...document.querySelectorAll<HTMLElement>('[role^="menuitem"]')]
export const menuLabels = () => menuRows().map((row) => row.textContent)

/** Presses rows of the open menu one after the other, each named by its beginning. */
export async function choose(...labels: string[]): Promise<void> {
  for (const label of labels) {
    // Looked up again at each poll, because the rows of a submenu appear only after the click
    // before. The first match wins, so a label must be long enough to tell its row from those
    // above it.
    const row = () => menuRows().find((each) => each.textContent.startsWith(label))
    await expect.poll(row).toBeDefined()
    await userEvent.click(row()!)
  }
}

/**
 * Needs the button's whole text, unlike `choose`, and does not wait for it to appear.
 */
export const pressButton = (text: string) =>
  userEvent.click([...document.querySelectorAll('button')].find((button) => button.textContent === text)!)
