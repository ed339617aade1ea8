// Speaking to the server of the plans, and the id by which a partner knows this install.
import { getBridge } from '../../bridge/current.ts'
import { isRecord, jsonOrNull } from '../../core/base/json.ts'
import { toIsoSeconds } from '../../core/calendar/local-dates.ts'
import {
  NO_ANSWER,
  partnerApiBase,
  partnerRequest,
  type PartnerResponse,
  partnerResponse,
} from '../../core/partner/api.ts'
import type { PartnerPlanLink } from '../../core/partner/link.ts'
import { isPartnerRoot, partnerIdFor, partnerRootOf } from '../../core/partner/ids.ts'
import { partnerFailureText } from '../../core/partner/texts.ts'
import { storedText } from '../../store/device/device-choice.ts'
import { linkStateStore, readDevice } from '../../store/partner/device.ts'
import { planLinks } from '../../store/partner/plan-links.ts'
import { checkCaughtUp } from '../../store/shared/catch-up-gate.ts'
import {
  changeSharedSettings,
  loadSharedSettings,
  type SharedSettings,
  sharedSettingsStore,
} from '../../store/shared/settings.ts'
import { syncViewStore } from '../../store/shared/sync-view.ts'
import { askFromWindow } from '../../store/shared/web-request.ts'
import { waitUntil } from '../../ui/state/waiting.ts'

const OVERRIDE_KEY = 'quillmoor:partnerApi'
const ROOT_KEY = 'partner.root'
const GROUP_WITHIN_MS = 10_000

let qa = false
const baseOf = (sandbox: boolean) => partnerApiBase({ qa, sandbox, override: storedText(OVERRIDE_KEY) })

/** Comes before everything else. */
export async function learnPartnerHost(): Promise<{ qa: boolean; reachable: boolean }> {
  qa =
    (await getBridge()
      .partner?.qa()
      .catch(() => false)) ?? false
  const reachable = baseOf(false) !== null
  if (reachable !== linkStateStore.getState().reachable) linkStateStore.setState({ reachable })
  return { qa, reachable }
}

export interface PartnerAnswer extends Omit<PartnerResponse, 'text'> {
  /** Null when there is none, or it is no JSON. */
  readonly body: unknown
}

/** With something to send it is a POST. Never rejects. */
export async function askPartner(sandbox: boolean, path: string, sent?: object): Promise<PartnerAnswer> {
  const base = baseOf(sandbox)
  const answer =
    base === null ? NO_ANSWER : await request(base + path, sent && JSON.stringify(sent)).catch(() => NO_ANSWER)
  const { text, ...rest } = answer
  return { ...rest, body: jsonOrNull(text) }
}

async function request(address: string, sent: string | undefined): Promise<PartnerResponse> {
  const { partner } = getBridge()
  if (partner) return sent === undefined ? partner.get(address) : partner.post(address, sent)
  const { status, bytes, header } = await askFromWindow(address, partnerRequest(sent))
  return partnerResponse(status, bytes && new TextDecoder().decode(bytes), header('retry-after'))
}

export function failureTextOf({ status, body }: PartnerAnswer, partner?: string): string {
  return partnerFailureText(status, isRecord(body) && isRecord(body.error) ? body.error.code : null, partner)
}

function rootIn(settings: SharedSettings): string | null {
  const stored = settings[ROOT_KEY]
  return isRecord(stored) && isPartnerRoot(stored.r) ? stored.r : null
}
const rootNow = () => rootIn(sharedSettingsStore.getState().settings)

/** False until the first exchange with the group, which may bring the secret that another device has made. */
function isOneWithGroup(): boolean {
  const { inGroup, merging, lastSyncAt } = syncViewStore.getState()
  return checkCaughtUp() && !merging && !(inGroup && lastSyncAt === null)
}

/** The id for a new link. Where the group stays out of reach it is one for this link alone, and the group's secret stays what it is. */
export async function newLinkId(partnerId: string): Promise<string> {
  await loadSharedSettings()
  await waitUntil(() => rootNow() !== null || isOneWithGroup(), GROUP_WITHIN_MS)
  const made = { r: partnerRootOf(crypto.getRandomValues(new Uint8Array(32))), t: toIsoSeconds(new Date()) }
  if (rootNow() === null && isOneWithGroup())
    await changeSharedSettings((now) => (rootIn(now) ? now : { ...now, [ROOT_KEY]: made }))
  return partnerIdFor(rootNow() ?? made.r, partnerId)
}

/** The ids by which the partner may know a link, the likeliest first: earlier versions noted none for the other devices. */
export function idsOfLink({ c, pi }: Pick<PartnerPlanLink, 'c' | 'pi'>): string[] {
  const root = rootNow()
  const ids = [planLinks().get(c)?.pid, readDevice().pid[c], root !== null && pi ? partnerIdFor(root, pi) : undefined]
  return [...new Set(ids.filter((id) => id !== undefined))]
}
