// Ending a link with an academy. Only the academy's own word counts: until it has let go, the link stays in the settings.
import { isRecord } from '../../core/base/json.ts'
import { toIsoSeconds } from '../../core/calendar/local-dates.ts'
import { partnerBookId } from '../../core/partner/ids.ts'
import { isPlanCode, type PartnerPlanLink } from '../../core/partner/link.ts'
import { partnerLinkText } from '../../core/settings/partner-texts.ts'
import { defaultPartnerName } from '../../core/tasks/partner-locks.ts'
import { partnerSay } from '../../paper/tasks/partner-tasks.ts'
import { findBook } from '../../store/kernel.ts'
import { hasPlanEnded, noteEnded, readDevice } from '../../store/partner/device.ts'
import { linkKey, notePlanLinks, type PlanLinkNote, planLinks } from '../../store/partner/plan-links.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { loadSharedSettings } from '../../store/shared/settings.ts'
import { type PartnerBookEntry, partnerBooks } from './planners.ts'
import { askPartner, idsOfLink, learnPartnerHost, type PartnerAnswer } from './server.ts'

const now = () => toIsoSeconds(new Date())

/** Then a request has left nothing behind at the academy. */
export const wasRefused = (status: number): boolean => status >= 400 && status < 500 && status !== 429

/** Notes what became of a claim, and answers the plan's code. Without one, the academy may have linked the plan or not. */
export async function noteClaim(note: PlanLinkNote, { status, body }: PartnerAnswer): Promise<string | null> {
  const code = status === 200 && isRecord(body) && isPlanCode(body.code) ? body.code : null
  if (code !== null) await notePlanLinks({ ...note, end: now() }, { ...note, c: code, unsure: undefined })
  else if (wasRefused(status)) await notePlanLinks({ ...note, end: now() })
  return code
}

/** Links that an earlier version made: only the device that made one knows the id. */
export async function noteOlderLinks(books: readonly PartnerBookEntry[]): Promise<void> {
  await loadSharedSettings()
  const older = Object.entries(readDevice().pid).filter(([c]) => !planLinks().has(c) && !hasPlanEnded(c))
  const notes = older.map(([c, pid]) => {
    const { p, n, pi, sb, id } = { p: '', n: '', pi: '', sb: false, id: '', ...books.find((book) => book.c === c) }
    return { c, p, n, pi, sb, pid, title: findBook(plannerStore.getState(), id)?.name ?? '' }
  })
  if (notes.length) await notePlanLinks(...notes)
}

/** `key` is that of the link's note; a planner that came without one has its plan's code. False when the academy has not let go. */
export async function endPlanLink(key: string): Promise<boolean> {
  await loadSharedSettings()
  const link = planLinks().get(key) ?? (await partnerBooks()).find(({ c }) => c === key)
  return !link || endLink(link)
}

/** Asked before a planner is deleted, as its file may be all that tells of its link. The answer ends that link. */
export async function linkOfPlanner(id: string): Promise<(() => Promise<void>) | null> {
  await loadSharedSettings()
  const noted = [...planLinks().values()].find(({ c }) => c && partnerBookId(c) === id.toUpperCase())
  const link = noted ?? (await partnerBooks()).find((book) => book.id === id)
  if (!link || hasPlanEnded(link.c)) return null
  return async () => {
    if (!(await endLink(link))) partnerSay(partnerLinkText('notEnded', { partner: nameOf(link) }))
  }
}

const nameOf = ({ n }: PartnerPlanLink) => n || defaultPartnerName()

async function endLink(link: PartnerPlanLink): Promise<boolean> {
  await learnPartnerHost()
  const ended = await letsGo(link)
  if (ended) partnerSay(partnerLinkText('ended', { partner: nameOf(link) }))
  return ended
}

async function letsGo({ p, c, pi, sb }: PartnerPlanLink): Promise<boolean> {
  const unclaimed = c ? undefined : planLinks().get(linkKey({ c, p }))
  if (unclaimed) {
    // Asking once more is the only way to learn the code of what may have been linked.
    const answer = await askPartner(sb, `/programs/${p}/claim`, { pid: unclaimed.pid })
    c = (await noteClaim(unclaimed, answer)) ?? ''
    if (!c) return wasRefused(answer.status)
  }
  const ended = await hasLetGo(sb, `/plans/${c}`, idsOfLink({ c, pi }))
  if (ended) await noteEnded(c)
  return ended
}

async function hasLetGo(sandbox: boolean, plan: string, ids: readonly string[]): Promise<boolean> {
  for (const pid of ids) {
    const { status, body } = await askPartner(sandbox, `${plan}/unlink`, { pid })
    if (status === 0) return false
    if (status === 200 && isRecord(body)) return true
  }
  // It may have let go before, and the answer was lost. A page of a proxy in its place says nothing.
  const { status, body } = await askPartner(sandbox, plan)
  return status === 404 || status === 410 || (status === 200 && isRecord(body) && body.status === 'new')
}
