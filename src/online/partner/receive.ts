// A plan's link has arrived: it opens the planner that this device has of it, or offers the plan. No id is sent here.
import { parsePlanLink, parseProgramLink } from '../../core/partner/links.ts'
import { type PartnerProgram, readPlanInfo, readProgramInfo } from '../../core/partner/plan.ts'
import { PARTNER_TEXTS } from '../../core/partner/texts.ts'
import { partnerSay } from '../../paper/tasks/partner-tasks.ts'
import { isPlanLive } from '../../store/partner/device.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { waitUntil } from '../../ui/state/waiting.ts'
import { flowStore, type PartnerFlow } from './flow-store.ts'
import { bookOfPlan, openPlanBook, partnerBooks } from './planners.ts'
import { pollCode } from './polling.ts'
import { askPartner, failureTextOf, learnPartnerHost, type PartnerAnswer } from './server.ts'

const SHELF_WITHIN_MS = 60_000

/**
 * The first reading that fits wins: a program's link, then a plan whose planner is on this shelf,
 * then, in trials, a plan to be offered. Anything else ends in the text for a bad link.
 */
export async function receivePlanLink(link: string): Promise<void> {
  // A link that started the program is here before the shelf is.
  await waitUntil(() => plannerStore.getState().status === 'ready', SHELF_WITHIN_MS)
  // Has to come before any request, as askPartner builds its address from the `qa` that this call
  // sets.
  const { qa, reachable } = await learnPartnerHost()
  const [offer, plan] = [parseProgramLink(link), parsePlanLink(link)]
  if (offer && reachable) return receiveProgram(offer.program, qa && offer.sandbox)
  const id = plan && bookOfPlan(plan.code)
  if (plan && id) {
    // A link with `ret` leaves the window where it is and only has the plan polled.
    if (!plan.ret) await openPlanBook(id, plan.code)
    return void pollCode(plan.code)
  }
  // Outside of trials, new plans come by their program's link alone.
  if (!plan || !qa || !reachable) return partnerSay(PARTNER_TEXTS.bad)
  const answer = await askPartner(plan.sandbox, `/plans/${plan.code}`)
  offerPlan(answer, readPlanInfo(answer.body), { code: plan.code, sandbox: plan.sandbox })
}

async function receiveProgram(program: string, sandbox: boolean): Promise<void> {
  // Both must match: the same program inside and outside the sandbox counts as two.
  const own = (await partnerBooks()).find(({ p, sb }) => p === program && sb === sandbox)
  if (own) {
    await openPlanBook(own.id, own.c)
    // A plan that is not live costs no request. An answer that cannot be read has no status, so it
    // is not 'new' and the plan is still polled.
    const linked =
      isPlanLive(own.c) && readPlanInfo((await askPartner(sandbox, `/plans/${own.c}`)).body)?.status !== 'new'
    if (linked) return void pollCode(own.c)
  }
  const answer = await askPartner(sandbox, `/programs/${program}`)
  const info = readProgramInfo(answer.body)
  // An answer about another program counts as none. Whoever has a planner of the program is not
  // told that it is closed.
  offerPlan(answer, info?.program === program ? info : null, { code: '', sandbox, closed: info?.closed && !own })
}

function offerPlan(
  answer: PartnerAnswer,
  info: PartnerProgram | null,
  of: Pick<PartnerFlow, 'code' | 'sandbox' | 'closed'>,
): void {
  // The status is looked at first, so a server that failed gets its own text and not the one for a
  // bad link.
  if (answer.status !== 200) partnerSay(failureTextOf(answer))
  else if (!info) partnerSay(PARTNER_TEXTS.bad)
  else flowStore.setState(({ serial }) => ({ flow: { ...of, info, step: 'intro', busy: false }, serial: serial + 1 }))
}
