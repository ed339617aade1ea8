// Whom a run of the desktop program may speak to. One from the sources reaches only what its environment names.
import { addresses } from '../../core/program/addresses.ts'
import { localReceiver, webAddress } from '../../services/publisher.ts'
import type { Host } from '../services/host.ts'

const isSet = (value: string | undefined) => Boolean(value?.trim())

export function peersOf({ desktop, env, snapshots }: Host) {
  const { packaged } = desktop.program.facts
  const silenced = isSet(env.CI) || isSet(env.QUILLMOOR_NO_TELEMETRY)
  const release = packaged && !silenced && !snapshots
  const named = packaged || snapshots ? {} : env
  return {
    release,
    /** No card comes, and nothing of the news is fetched or kept. */
    newsQuiet: snapshots || isSet(env.QUILLMOOR_NO_NEWS) || (packaged && silenced),
    feed: packaged ? addresses.newsFeed : (webAddress(named.QUILLMOOR_NEWS_URL)?.href ?? null),
    ping: release ? addresses.ping : localReceiver(named.QUILLMOOR_PING_URL),
    trialUsage: snapshots ? undefined : env.QUILLMOOR_USAGE_URL,
  }
}
