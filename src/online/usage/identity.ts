// The numbers under which the reports go, and being rid of them.
import { getBridge } from '../../bridge/current.ts'
import { randomUuid } from '../../core/base/ids.ts'
import { isDayKey } from '../../core/calendar/day-key.ts'
import { formatDayKey, parseIso } from '../../core/calendar/local-dates.ts'
import type { DayKey } from '../../core/records/types.ts'
import { currentLanguage } from '../../core/texts/translate.ts'
import { isAmount } from '../../core/usage/names.ts'
import { reportedPlatform } from '../../core/usage/ping.ts'
import { deletionRequest, type ReportContext } from '../../core/usage/reports.ts'
import { USAGE_KEYS } from '../../core/usage/usage.ts'
import { storedText, storeText } from '../../store/device/device-choice.ts'
import { todayKey } from '../../store/nav/moves.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { syncViewStore } from '../../store/shared/sync-view.ts'
import { wipeUsageState } from './consent.ts'

/** The id that a person's devices share in one epoch; null outside of a sync group. */
type StatsUserIdProvider = (epoch: number) => string | null

/**
 * Until a provider is set, reports go without a shared id.
 */
let provider: StatsUserIdProvider = () => null
export const setStatsUserIdProvider = (next: StatsUserIdProvider): void => void (provider = next)

export const newReportId = (): string => randomUuid().toLowerCase()

/**
 * With nothing usable in the store the epoch is 0, so the first step leads to 1.
 */
function epoch(): number {
  const stored = Number(storedText(USAGE_KEYS.epoch))
  return isAmount(stored) ? stored : 0
}

const nextEpoch = () => storeText(USAGE_KEYS.epoch, String(epoch() + 1))

/** A device that leaves its group is not known again in the next one. */
function currentStatsUserId(): string | null {
  const id = provider(epoch())
  const { known, inGroup } = syncViewStore.getState()
  // The mark remembers that a shared id was once in use. When the id is gone and the device is
  // known to be in no group, the epoch moves on by one, say from 0 to 1, and the mark goes.
  // Without that removal each further call would move it again.
  if (id !== null) storeText(USAGE_KEYS.hadUid, '1')
  else if (known && !inGroup && storedText(USAGE_KEYS.hadUid) === '1') {
    nextEpoch()
    storeText(USAGE_KEYS.hadUid, null)
  }
  return id
}

async function usageInstallId(): Promise<string | undefined> {
  // A number stored by newStatsNumber goes before the one of the shell, or a reset would have no
  // effect.
  const id =
    storedText(USAGE_KEYS.iid) ??
    (
      await getBridge()
        .shell.telemetry?.()
        .catch(() => null)
    )?.installId
  return id?.toLowerCase()
}

export function statisticsFirstDay(): DayKey {
  const stored = storedText(USAGE_KEYS.firstDay)
  return isDayKey(stored) ? stored : todayKey()
}

/**
 * Compared with the shorter side, so turning the device changes nothing: 820 by 1180 is a tablet,
 * 390 by 844 a phone.
 */
const TABLET_PX = 600

export async function reportContext(): Promise<ReportContext | null> {
  const info = await getBridge()
    .shell.appInfo()
    .catch(() => null)
  const iid = await usageInstallId()
  // Without a version or an install id there is no report at all.
  if (!info || !iid) return null
  const made = plannerStore.getState().library.books.map(({ created }) => created)
  // Sorted as text, which puts the oldest first as long as the dates share one ISO form. The list
  // is a fresh one from map, so the shelf keeps its order. If no date comes of it, the stored
  // first day stands in.
  const oldest = parseIso(made.sort()[0])
  const p = reportedPlatform(info.platform)
  return {
    rid: newReportId(),
    iid,
    uid: currentStatsUserId(),
    firstDay: oldest ? formatDayKey(oldest) : statisticsFirstDay(),
    day: todayKey(),
    p,
    v: info.version.split('-')[0]!,
    lang: currentLanguage(),
    dc: p === 'win' ? 'desktop' : Math.min(screen.width, screen.height) >= TABLET_PX ? 'tablet' : 'phone',
  }
}

/**
 * Both ids change: the install gets a new number, and the new epoch makes the provider answer for
 * another one. The wipe tells the listeners too, so that nothing counted under the old number is
 * written back.
 */
export function newStatsNumber(): void {
  wipeUsageState()
  storeText(USAGE_KEYS.iid, newReportId())
  nextEpoch()
}

/** The receiver's status; 0 when nothing arrived. */
export const postUsage = async (batch: string): Promise<number> =>
  (await getBridge()
    .shell.usagePost?.(batch)
    .catch(() => 0)) ?? 0

export const wasAccepted = (status: number): boolean => status >= 200 && status < 300

export async function postDeletion(): Promise<boolean> {
  // The ids are read before newStatsNumber replaces them. After a failure they stay, so a second
  // attempt names the same ones.
  const request = deletionRequest((await usageInstallId()) ?? '', currentStatsUserId())
  const deleted = request !== null && wasAccepted(await postUsage(request))
  if (deleted) newStatsNumber()
  return deleted
}
