// Whether usage statistics are offered, asked for, counted and sent.
import type { DayKey } from '../records/types.ts'

export type UsageConsent = 'yes' | 'no' | 'unasked'

export interface UsageGate {
  readonly ui: boolean
  readonly prompt: boolean
  readonly collect: boolean
  readonly send: boolean
  /** Here only a yes is a yes. */
  readonly optIn: boolean
}

export const CLOSED_GATE: UsageGate = { ui: false, prompt: false, collect: false, send: false, optIn: true }

/** The European Economic Area and the United Kingdom, in two letters and in three. */
const OPT_IN = `at be bg hr cy cz dk ee fi fr de gr hu ie it lv lt lu mt nl pl pt ro sk si es se is li no gb
  aut bel bgr hrv cyp cze dnk est fin fra deu grc hun irl ita lva ltu lux mlt nld pol prt rou svk svn esp swe isl lie nor gbr`

/** An unknown region asks too. */
export function isOptInRegion(region: string | null): boolean {
  const code = region?.trim().toLowerCase() ?? ''
  return !/^[a-z]{2,3}$/.test(code) || OPT_IN.split(/\s+/).includes(code)
}

interface GateFacts {
  readonly flag: boolean
  readonly qa: boolean
  readonly region: string | null
  readonly ping: boolean
  readonly consent: UsageConsent
  readonly tourDone: boolean
  readonly firstDay: DayKey
  readonly today: DayKey
}

export function usageGate({ flag, qa, region, ping, consent, tourDone, firstDay, today }: GateFacts): UsageGate {
  const ui = flag || qa
  const optIn = isOptInRegion(region)
  const itIsTime = qa || (tourDone && (firstDay < today || !optIn))
  const collect = ui && ping && consent === 'yes'
  return { ui, prompt: ui && ping && consent === 'unasked' && itIsTime, collect, send: collect && flag, optIn }
}

/** What closing the question without an answer means. */
export const defaultConsentFor = ({ optIn }: UsageGate): 'yes' | 'no' => (optIn ? 'no' : 'yes')
