// Opens the page of a plan's item in the browser.
import { getBridge } from '../../bridge/current.ts'
import { partnerLinkOf } from '../../core/partner/link.ts'
import { fillPartnerUrl, type PartnerPage } from '../../core/partner/links.ts'
import { partnerSay } from '../../paper/tasks/partner-tasks.ts'
import { storedText } from '../../store/device/device-choice.ts'
import { isPlanLive } from '../../store/partner/device.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { loadSharedSettings } from '../../store/shared/settings.ts'
import { partnerStudying } from './polling.ts'
import { idsOfLink, learnPartnerHost } from './server.ts'

/** In a run that is being tried out, "1" shows the address instead. */
const DRY_KEY = 'quillmoor:partnerDryOpen'

export async function openPartnerPage({ url, partnerId }: PartnerPage): Promise<void> {
  await loadSharedSettings()
  const link = partnerLinkOf(plannerStore.getState().data)
  const pid = link && isPlanLive(link.c) ? idsOfLink(link)[0] : undefined
  const address = fillPartnerUrl(url, pid ?? null, partnerId)
  if (address === null) return
  partnerStudying()
  const { links } = getBridge()
  if (storedText(DRY_KEY) === '1' && (await learnPartnerHost()).qa) {
    // As the plan gave it: no log holds the id.
    console.log(`[partner] open ${url}`)
    partnerSay(address)
  } else if (links) links.open(address)
  else open(address, '_blank', 'noopener,noreferrer')
}
