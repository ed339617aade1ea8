// The two pages of dist/phone. No server stands before them, so their content policies are written into them.
import { catalogReach, catalogSource } from '../../core/stickers/source.ts'
import { DEFAULT_SYNC_URL, serverOrigins } from '../../core/sync/server-choice.ts'
import { contentPolicy } from '../../services/content-policy.ts'

export { updatePage } from './update-page/page.ts'

/** `page` is the one that the desktop's windows load. */
export function appPage(page: string): string {
  const policy = contentPolicy([...serverOrigins(DEFAULT_SYNC_URL), ...catalogReach(catalogSource())], { wasm: true })
  // A page cannot say who may frame it.
  const own = policy.replace(/; frame-ancestors [^;]*/, '')
  return page.replace(/<meta charset[^>]*>/, `$&\n    <meta http-equiv="Content-Security-Policy" content="${own}" />`)
}
