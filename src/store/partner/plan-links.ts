// The links that academies hold, for all devices of a person: any of them may end a link that another made, and with the id that it was
// made with. A link is noted before that id leaves, and stays here as ended.
import { isRecord } from '../../core/base/json.ts'
import { remembered } from '../../core/base/produce.ts'
import { isPlanCode, type PartnerPlanLink } from '../../core/partner/link.ts'
import { isText } from '../../core/records/reading.ts'
import type { IsoTime } from '../../core/records/types.ts'
import { changeSharedSettings, type SharedSettings, sharedSettingsStore } from '../shared/settings.ts'

/** A setting for each link: devices that write different ones do not touch each other's. */
const PREFIX = 'partner.link.'

export interface PlanLinkNote extends PartnerPlanLink {
  /** Empty until the academy has told it. */
  readonly c: string
  readonly title: string
  readonly pid: string
  /** The academy was asked to make the link, and has not answered yet. */
  readonly unsure?: true | undefined
  readonly end?: IsoTime
  /** Items of the plan that its planner has no place for. */
  readonly out?: number
}

/** Of a link without a code yet there is one for each program. */
export const linkKey = ({ c, p }: Pick<PlanLinkNote, 'c' | 'p'>): string => c || `p/${p}`

const notesIn = remembered((settings: SharedSettings): ReadonlyMap<string, PlanLinkNote> => {
  const notes = new Map<string, PlanLinkNote>()
  for (const [name, value] of Object.entries(settings)) {
    if (!name.startsWith(PREFIX) || !isRecord(value)) continue
    const { c, p, n, pi, sb, title, pid, unsure, end, out } = value
    if (![p, n, pi, title].every(isText) || !isPlanCode(pid) || (c !== '' && !isPlanCode(c))) continue
    const told = {
      ...(unsure === true && { unsure }),
      ...(isText(end) && { end }),
      ...(typeof out === 'number' && { out }),
    }
    notes.set(name.slice(PREFIX.length), { c, p, n, pi, sb: sb === true, title, pid, ...told } as PlanLinkNote)
  }
  return notes
})

export const planLinks = (settings = sharedSettingsStore.getState().settings): ReadonlyMap<string, PlanLinkNote> =>
  notesIn(settings)

/** False when they could not be written. */
export async function notePlanLinks(...notes: readonly PlanLinkNote[]): Promise<boolean> {
  const written = Object.fromEntries(notes.map((note) => [PREFIX + linkKey(note), note]))
  return (await changeSharedSettings((settings) => ({ ...settings, ...written }))) === null
}
