// Text boxes: handwritten text anywhere on an inserted page.
import { cutCharacters } from '../base/text.ts'
import { extList, extSet, type ExtEntry, type HasExt, KEEP_ID, namespaceFits } from '../records/ext-bag.ts'
import type { IsoTime, PlannerDraft } from '../records/types.ts'
import { ensureKeepRecord, pageGroupOfPart, TEXT_BOX_NS_PATTERN, type TextBoxPlace } from './attachments.ts'
import { isOnPart, stackOrder } from './stacking.ts'

export const TEXT_BOX_LIMITS = { perPage: 40, maxChars: 500 } as const

export interface NewTextBox extends TextBoxPlace {
  readonly pageId: string
  readonly part?: 1 | 2
  readonly text: string
  readonly al?: string
  readonly z: number
  readonly t: IsoTime
}

export type TextBoxRefusal = 'badName' | 'empty' | 'exists' | 'boxFull' | 'boxMonthFull'
export type TextBoxResult =
  | { readonly ok: true; readonly ns: string; readonly id: string }
  | { readonly ok: false; readonly refused: TextBoxRefusal }

/** The boxes of a page part, the lowest first. */
export function listTextBoxes(data: HasExt, pageId: string, part: 1 | 2 | 'all' = 1): readonly ExtEntry[] {
  const isThere = ({ item }: ExtEntry) =>
    part === 'all' ? isOnPart(item, pageId, 1) || isOnPart(item, pageId, 2) : isOnPart(item, pageId, part)
  const time = ({ item }: ExtEntry) => String(item.t ?? '')
  const compare = (a: string, b: string) => (a < b ? -1 : a > b ? 1 : 0)
  return extList(data, TEXT_BOX_NS_PATTERN)
    .filter(isThere)
    .sort((a, b) => stackOrder(a.item) - stackOrder(b.item) || compare(time(a), time(b)) || compare(a.id, b.id))
}

export function createTextBox(data: PlannerDraft, ns: string, id: string, box: NewTextBox): TextBoxResult {
  const refused = refusalOf(data, ns, id, box)
  if (refused) return { ok: false, refused }
  const { pageId, part, x, y, w, ln, fs, text, al, z, t } = box
  ensureKeepRecord(data, ns)
  extSet(data, ns, id, {
    loc: { at: `i:${pageId}`, pg: pageGroupOfPart(part), x: Math.round(x), y: Math.round(y) },
    w: Math.round(w),
    text: cutCharacters(text, TEXT_BOX_LIMITS.maxChars),
    z,
    t,
    ...(Number.isInteger(ln) ? { ln } : Number.isInteger(fs) ? { fs } : {}),
    ...((al === 'c' || al === 'r') && { al }),
  })
  return { ok: true, ns, id }
}

function refusalOf(data: PlannerDraft, ns: string, id: string, box: NewTextBox): TextBoxRefusal | null {
  if (!TEXT_BOX_NS_PATTERN.test(ns) || id === KEEP_ID || id === '__proto__') return 'badName'
  if (!box.text) return 'empty'
  if (Object.hasOwn(data.ext, ns) && Object.hasOwn(data.ext[ns]!, id)) return 'exists'
  if (listTextBoxes(data, box.pageId, box.part).length >= TEXT_BOX_LIMITS.perPage) return 'boxFull'
  return namespaceFits(data, ns) ? null : 'boxMonthFull'
}
