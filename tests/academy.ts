// An academy's server that keeps its links as a real one does: it knows each plan by one id, and lets go for that id alone.
import { SAMPLE_PLAN_CODE } from '../src/core/partner/sample-plan.ts'
import type { PartnerPlan } from '../src/core/partner/plan.ts'
import { startPeer } from './peer.ts'

export async function startAcademy(plan: PartnerPlan, code = SAMPLE_PLAN_CODE) {
  const { days, ...header } = plan
  const academy = {
    /** By a plan's code, the id that it was linked with. */
    links: new Map<string, string>(),
    events: [] as object[],
    /** What it answers instead, for as long as it is set. */
    trouble: null as number | null,
  }
  const peer = await startPeer(({ path, body }) => {
    if (academy.trouble !== null) return academy.trouble
    const { pid, prevPid } = JSON.parse(body || '{}')
    const status = academy.links.has(code) ? 'linked' : 'new'
    if (path.endsWith('/claim')) {
      academy.links.set(code, pid)
      return { ...header, code, status: 'linked' }
    }
    const own = academy.links.get(code)
    if (path.endsWith('/link')) return own === prevPid ? (academy.links.set(code, pid), { status }) : 403
    if (path.endsWith('/unlink')) return own === pid ? (academy.links.delete(code), {}) : 403
    if (path.endsWith('/setup')) return own === pid ? { status: 'ready', plan: { days } } : 403
    if (path.includes('/events')) return own ? { events: academy.events, cursor: `(${academy.events.length})` } : 410
    return { ...header, status }
  })
  return Object.assign(academy, { peer, offer: `quillmoor://plan/p/${plan.program}`, code })
}

export type Academy = Awaited<ReturnType<typeof startAcademy>>
