// Previews of the owner's links, and opening them.
import { pictureId, textUpTo } from '../checks.ts'
import type { LinkPreview } from '../records.ts'
import { call, send, type RulesOf } from '../rule.ts'

export interface LinksService {
  preview(address: string): Promise<LinkPreview | null>
  /** A cached picture as a data address. */
  image(id: string): Promise<string | null>
  open(address: string): void
}

export const linksRules: RulesOf<LinksService> = {
  preview: call(['main'], [textUpTo(4096)], null),
  image: call(['main', 'compose', 'pdf', 'print', 'snap'], [pictureId], null),
  open: send(['main'], [textUpTo(4096)]),
}
