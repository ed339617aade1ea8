// Opens the page of a plan's item in the browser.
import { getBridge } from '../../bridge/current.ts'
import { fillPartnerUrl, type PartnerPage, PID_PLACE } from '../../core/partner/links.ts'
import { partnerSay } from '../../paper/tasks/partner-tasks.ts'
import { storedText } from '../../store/device/device-choice.ts'
import { partnerStudying } from './polling.ts'
import { learnPartnerHost, pidFor } from './server.ts'

/** In a run that is being tried out, "1" shows the address instead. */
const DRY_KEY = 'quillmoor:partnerDryOpen'

export async function openPartnerPage({ url, partnerId }: PartnerPage): Promise<void> {
  const address = fillPartnerUrl(url, url.includes(PID_PLACE) ? await pidFor(partnerId) : null, partnerId)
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
