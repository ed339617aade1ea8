// Serves the views to the windows of either driver.
import { join } from 'node:path'
import { catalogReach, catalogSource } from '../../core/stickers/source.ts'
import { reachableServer, serverOrigins } from '../../core/sync/server-choice.ts'
import { serveSources } from '../bridge/develop.ts'
import type { Listening } from '../bridge/listen.ts'
import { type PageServer, startPageServer } from '../bridge/server.ts'

interface WindowPages {
  readonly listening?: Listening
  /** The views come from their sources. */
  readonly watching?: boolean
  readonly packaged?: boolean
}

/** `built` is the folder of the build. */
export function startWindowPages(
  built: string,
  env: Readonly<Record<string, string | undefined>>,
  { listening, watching = false, packaged = false }: WindowPages,
): Promise<PageServer> {
  return startPageServer({
    folder: join(built, 'views'),
    reach: [
      ...serverOrigins(reachableServer(env.QUILLMOOR_SYNC_URL)),
      ...catalogReach(catalogSource(packaged ? {} : env)),
    ],
    ...(listening && { listening }),
    ...(watching && { develop: serveSources(join(built, '..')) }),
  })
}
