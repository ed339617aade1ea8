// The planners on the shelf that belong to a plan: finding, making and joining them.
import { isoToDay, toIsoSeconds } from '../../core/calendar/local-dates.ts'
import { partnerBookId } from '../../core/partner/ids.ts'
import { partnerLinkOf, type PartnerPlanLink } from '../../core/partner/link.ts'
import type { PartnerPlan } from '../../core/partner/plan.ts'
import type { DayKey, PlannerDraft } from '../../core/records/types.ts'
import { PARTNER_ITEMS } from '../../core/tasks/partner-locks.ts'
import { findBook } from '../../store/kernel.ts'
import { todayKey } from '../../store/nav/moves.ts'
import { currentPos } from '../../store/nav/nav-store.ts'
import { showFront } from '../../store/nav/open.ts'
import { noteEnded, readDevice, writeDevice } from '../../store/partner/device.ts'
import { notePlanLinks, planLinks } from '../../store/partner/plan-links.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { markOnboardingDone } from '../../store/tours/tutorial-flags.ts'
import { mayBePartners } from './service.ts'

export interface PartnerBookEntry extends PartnerPlanLink {
  readonly id: string
}

const MOST_MERGES = 4

/** A planner's link never changes, so its file is read for it once. */
const known = new Map<string, PartnerBookEntry>()

/** A copy of such a planner under another id is none. */
export async function partnerBooks(): Promise<PartnerBookEntry[]> {
  const books = plannerStore.getState().library.books.filter(mayBePartners)
  for (const { id } of books.filter((book) => !known.has(book.id))) {
    const data = await plannerStore.peekBook(id, { needle: `"${PARTNER_ITEMS}"` }).catch(() => null)
    const link = data && partnerLinkOf(data)
    if (link && partnerBookId(link.c) === id.toUpperCase()) known.set(id, { ...link, id })
  }
  return books.flatMap(({ id }) => known.get(id) ?? [])
}

export const bookOfPlan = (code: string): string | undefined =>
  findBook(plannerStore.getState(), partnerBookId(code))?.id

const isOpen = (id: string) => plannerStore.getState().library.activeID === id

const noteSeen = (code: string) => writeDevice(({ seen }) => seen.includes(code) || seen.push(code))

export async function openPlanBook(id: string, code: string): Promise<void> {
  noteSeen(code)
  if (!isOpen(id)) await plannerStore.activate(id)
  await markOnboardingDone()
}

/** Fails when it cannot be written. */
export async function makePlanBook(
  code: string,
  sandbox: boolean,
  plan: PartnerPlan,
  start: DayKey | null,
): Promise<void> {
  const { buildPartnerPlanner } = await import('../../core/partner/build.ts')
  const order = { code, sandbox, start, created: toIsoSeconds(new Date()), today: todayKey() }
  const { book, prepare, out } = buildPartnerPlanner(plan, order)
  // A planner that is made again has none of the events that were fetched for the one before.
  writeDevice(({ cur }) => delete cur[code])
  const period = { start: isoToDay(book.start)!, end: isoToDay(book.end)! }
  const id = await plannerStore.createBook({ ...book, ...period, prepare, onlyIfWritten: true })
  noteSeen(code)
  const link = planLinks().get(code)
  if (link && out > 0) await notePlanLinks({ ...link, out })
  await openAtCover(id)
  await markOnboardingDone(true)
}

/** Its picture and all that draws it are fetched first: the flow's card waits, in place of a blank sheet. */
async function openAtCover(id: string): Promise<void> {
  const { withStillPage } = await import('../../paper/picture/still-page.tsx')
  await withStillPage({ ...currentPos(), kind: 'daily', front: 'cover' }, 1, async (page) => {
    await Promise.all(Array.from(page.querySelectorAll('img'), (image) => image.decode()))
  }).catch((error: unknown) => console.error('[partner] cover', error))
  if (isOpen(id)) showFront('cover', undefined, false)
}

/** Without an undo step. True only once it is on the disk: what follows from it cannot be taken back. */
export async function editAndSave(id: string, edit: (data: PlannerDraft) => void): Promise<boolean> {
  return (await plannerStore.editBook(id, edit)) !== null && plannerStore.saveNow()
}

/** The planner of a plan that went into another joins that one's, and is deleted. */
export async function mergeDuplicateBooks(): Promise<void> {
  const books = await partnerBooks()
  const { into } = readDevice()
  for (const dropped of books) {
    let target = dropped.c
    for (let hops = 0; hops < MOST_MERGES; hops++) target = into[target] ?? target
    const kept = books.find(
      ({ c, p, sb, pi }) => c === target && p === dropped.p && sb === dropped.sb && pi === dropped.pi,
    )
    if (kept && kept !== dropped && bookOfPlan(kept.c)) await fold(dropped, kept)
  }
}

async function fold(dropped: PartnerBookEntry, kept: PartnerBookEntry): Promise<void> {
  const { mergePartnerDuplicate } = await import('../../core/partner/merge.ts')
  if (!(await plannerStore.peekBook(kept.id))) return
  // First: nobody may go on writing in a planner that has been read for the last time.
  if (isOpen(dropped.id)) await plannerStore.activate(kept.id)
  const data = isOpen(dropped.id) ? null : await plannerStore.peekBook(dropped.id)
  if (!data || !partnerLinkOf(data)) return
  const books = { keepBook: partnerBookId(kept.c), dropBook: partnerBookId(dropped.c) }
  if (!(await editAndSave(kept.id, (draft) => mergePartnerDuplicate(draft, data, books))) || isOpen(dropped.id)) return
  await plannerStore.deleteBook(dropped.id)
  writeDevice(({ cur }) => delete cur[dropped.c])
  await noteEnded(dropped.c)
}
