// What the buttons of the flow do. This install's id leaves only after the person has agreed to give it to that partner.
import { isRecord } from '../../core/base/json.ts'
import { clampDay, startDateRange } from '../../core/partner/pack.ts'
import { type PartnerPlan, readClaimAnswer, readPlanInfo, readSetupPlan } from '../../core/partner/plan.ts'
import { PARTNER_TEXTS } from '../../core/partner/texts.ts'
import { partnerLinkText } from '../../core/settings/partner-texts.ts'
import type { DayKey } from '../../core/records/types.ts'
import { partnerSay } from '../../paper/tasks/partner-tasks.ts'
import { todayKey } from '../../store/nav/moves.ts'
import { noteEnded, readDevice } from '../../store/partner/device.ts'
import { linkKey, notePlanLinks, type PlanLinkNote, planLinks } from '../../store/partner/plan-links.ts'
import { noteClaim, wasRefused } from './ending.ts'
import { flowStore, type PartnerFlow } from './flow-store.ts'
import { bookOfPlan, makePlanBook, openPlanBook } from './planners.ts'
import { pollCode } from './polling.ts'
import { askPartner, failureTextOf, newLinkId, type PartnerAnswer } from './server.ts'

/** The flow while it takes a press. */
function idleFlow(): PartnerFlow | null {
  const { flow } = flowStore.getState()
  return flow?.busy === false ? flow : null
}

const change = (fields: Partial<PartnerFlow>) =>
  flowStore.setState(({ flow }) => ({ flow: flow && { ...flow, ...fields } }))
const close = () => flowStore.setState({ flow: null })

/** In the card while it is open: a notice would lie in the dark below it. */
function say(text: string): void {
  if (flowStore.getState().flow) change({ said: text })
  else partnerSay(text)
}

/** A link that was made already goes on without a planner, and nobody would know. */
function tellOfLink({ code, info: { program, partner } }: PartnerFlow): void {
  const link = planLinks().get(linkKey({ c: code, p: program }))
  if (link && !link.end && !bookOfPlan(code))
    partnerSay(partnerLinkText(code ? 'leftLinked' : 'leftUnsure', { partner: partner.name }))
}

export function flowClose(): void {
  const flow = idleFlow()
  if (!flow) return
  close()
  tellOfLink(flow)
}

export function flowBack(): void {
  if (idleFlow()?.step === 'consent') change({ step: 'intro', said: null })
  else flowClose()
}

export async function flowStart(): Promise<void> {
  const flow = idleFlow()
  if (!flow) return
  if (flow.closed) return say(PARTNER_TEXTS.closed)
  // That a plan is linked is only the server's word; the consent must have been given here.
  const link = planLinks().get(flow.code)
  if (flow.info.status !== 'new' && link && !link.end) await flowConnect()
  else change({ step: 'consent', said: null })
}

export function flowPickStart(day: DayKey): void {
  const range = idleFlow()?.range
  if (range) change({ start: clampDay(day, range.min, range.max) })
}

/** One press with all its requests. */
interface Run {
  readonly flow: PartnerFlow
  /** Another link has taken the flow's place: what is answered now is noted on the device, and leads nowhere. */
  replaced(): boolean
}

async function whileBusy(work: (run: Run) => Promise<void>): Promise<void> {
  const flow = idleFlow()
  if (!flow) return
  const { serial } = flowStore.getState()
  const replaced = () => flowStore.getState().serial !== serial
  change({ busy: true, said: null })
  try {
    await work({ flow, replaced })
  } catch {
    if (!replaced()) close()
    partnerSay(PARTNER_TEXTS.failed)
  }
  if (!replaced()) change({ busy: false })
}

export const flowConnect = (): Promise<void> =>
  whileBusy(async (run) => {
    if (run.flow.closed) return say(PARTNER_TEXTS.closed)
    const { code, sandbox: sb, info } = run.flow
    const { program: p, partner, title } = info
    const before = planLinks().get(linkKey({ c: code, p }))
    let note = before
    if (!note || note.end) {
      note = { c: code, p, n: partner.name, pi: partner.id, sb, title, pid: await newLinkId(partner.id), unsure: true }
      // Whatever is answered, it can be ended from now on.
      if (!run.replaced() && !(await notePlanLinks(note))) return say(PARTNER_TEXTS.failed)
    }
    if (!run.replaced()) await (code ? link(run, note, before?.pid) : claim(run, note))
  })

export const flowStartMake = (): Promise<void> =>
  whileBusy(async (run) => {
    const { code, plan, start } = run.flow
    if (plan) await finish(run, code, plan, start ?? null)
  })

/** After these there is no use in pressing again. */
const FINAL = [200, 404, 409, 410]

function sayFailure({ flow }: Run, answer: PartnerAnswer): void {
  say(answer.status === 200 ? PARTNER_TEXTS.failed : failureTextOf(answer, flow.info.partner.name))
}

function refuse(run: Run, answer: PartnerAnswer): void {
  const isFinal = FINAL.includes(answer.status)
  if (isFinal) close()
  sayFailure(run, answer)
  if (isFinal) tellOfLink(run.flow)
}

async function claim(run: Run, note: PlanLinkNote): Promise<void> {
  const { sandbox, info } = run.flow
  const answer = await askPartner(sandbox, `/programs/${info.program}/claim`, { pid: note.pid })
  const noted = await noteClaim(note, answer)
  const claimed = answer.status === 200 ? readClaimAnswer(answer.body) : null
  if (run.replaced()) return
  if (!claimed) return refuse({ ...run, flow: { ...run.flow, code: noted ?? '' } }, answer)
  const { code } = claimed
  const own = bookOfPlan(code)
  if (own) {
    await reopen(run, own, code)
    return partnerSay(partnerLinkText('again', { partner: info.partner.name }))
  }
  if (claimed.info.plan) return finish(run, code, claimed.info.plan)
  // The partner stays the one that the person agreed to.
  const taken = { code, info: { ...claimed.info, partner: info.partner } }
  change(taken)
  await setUp({ ...run, flow: { ...run.flow, ...taken } }, note.pid)
}

async function link(run: Run, note: PlanLinkNote, earlier: string | undefined): Promise<void> {
  const { code, sandbox } = run.flow
  const { pid } = note
  if (!note.unsure) return setUp(run, pid)
  const prevPid = earlier ?? readDevice().pid[code]
  const sent = { pid, ...(prevPid && prevPid !== pid && { prevPid }) }
  const answer = await askPartner(sandbox, `/plans/${code}/link`, sent)
  if (answer.status === 200) await notePlanLinks({ ...note, unsure: undefined })
  else if (wasRefused(answer.status)) await noteEnded(code)
  if (run.replaced()) return
  if (answer.status !== 200) return refuse(run, answer)
  const plan = isReady(answer.body) ? readPlanInfo((await askPartner(sandbox, `/plans/${code}`)).body)?.plan : null
  if (!run.replaced()) await (plan ? finish(run, code, plan) : setUp(run, pid))
}

const isReady = (body: unknown): body is { plan?: unknown } => isRecord(body) && body.status === 'ready'

async function setUp(run: Run, pid: string): Promise<void> {
  const { code, sandbox, info } = run.flow
  change({ step: 'consent' })
  const answer = await askPartner(sandbox, `/plans/${code}/setup`, { pid, setup: {} })
  if (run.replaced()) return
  const plan = answer.status === 200 && isReady(answer.body) ? readSetupPlan(answer.body.plan, info) : null
  if (plan) await finish(run, code, plan)
  else sayFailure(run, answer)
}

/** Without a `start` the person is asked for one, if there is a day before the exam at all. */
async function finish(run: Run, code: string, plan: PartnerPlan, start?: DayKey | null): Promise<void> {
  const own = bookOfPlan(code)
  if (own) return reopen(run, own, code)
  if (start === undefined && plan.startDate < plan.examDate) {
    const range = startDateRange(plan, todayKey())
    return change({ code, step: 'start', plan, range, start: range?.def ?? null })
  }
  await makePlanBook(code, run.flow.sandbox, plan, start ?? null)
  end(run, code)
}

async function reopen(run: Run, id: string, code: string): Promise<void> {
  await openPlanBook(id, code)
  end(run, code)
}

function end({ replaced }: Run, code: string): void {
  if (!replaced()) close()
  void pollCode(code)
}
