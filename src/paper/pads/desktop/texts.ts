// Words that were typed in a desk window are written into the planner.
import type { DeskRequest } from '../../../bridge/desk-requests.ts'
import { randomUuid } from '../../../core/base/ids.ts'
import { mergeTexts } from '../../../core/joint-text/merge-texts.ts'
import { padNamespaceAt, padNamespaceOf } from '../../../core/pads/records.ts'
import { padText } from '../../../core/pads/texts.ts'
import { padEditKey } from '../../../store/edit-keys.ts'
import { todayKey } from '../../../store/nav/moves.ts'
import { plannerStore } from '../../../store/planner-store.ts'
import { showInfo } from '../../../ui/overlays/toast.ts'
import { deskPadRecordFor, deskPadText } from '../desk/requests.ts'
import { deskTextSeqs, nextTextSeq, writtenBeside } from '../desk/text-order.ts'
import { readyBookId } from '../page-in-front.ts'

/** The pads that were made for the words of deleted ones: further texts go there, and make no more. */
const successors = new Map<string, string>()
/** Pads of the memo board that a full month has refused. Nobody has deleted these. */
export const refusedPads = new Set<string>()

type TextRequest = DeskRequest<'restore'> & Partial<DeskRequest<'text'>>

/** True when the planner holds the words afterwards. Without `since` it is a draft that comes back. */
export function applyTextRequest(request: TextRequest): boolean {
  const isThere = write(request)
  if (request.done) writtenBeside.setState({ key: null })
  return isThere
}

function write(request: TextRequest): boolean {
  const { bookId, was, seq = nextTextSeq() } = request
  if (bookId !== readyBookId()) return false
  const { data } = plannerStore.getState()
  const id = padNamespaceOf(data, request.id) === null ? (successors.get(request.id) ?? request.id) : request.id
  const ns = padNamespaceOf(data, id)
  const known = deskTextSeqs.get(request.id) ?? -1
  const isNewest = seq > known
  if (isNewest) deskTextSeqs.set(request.id, seq)
  if (ns !== null && request.done === false) writtenBeside.setState({ key: padEditKey(ns, id) })
  const stored = deskPadText(id)
  if (!isNewest) return stored === null ? !request.text.trim() : seq === known || request.text === stored
  // It may have been written in another window meanwhile.
  const text = was === undefined || stored === null ? request.text : mergeTexts(stored, was, request.text)
  if (stored === null && !text.trim()) return true

  const newId = randomUuid()
  const scope = request.since === undefined ? {} : { scope: `desk:${id}#${request.since}` }
  const last = request.last ?? { ...deskPadRecordFor(todayKey()) }
  const end = plannerStore.pads.endWriting(
    bookId,
    { ns: ns ?? padNamespaceAt(new Date()), id, last, text },
    { newId, ...scope },
  )
  if (end === 'kept') successors.set(request.id, newId)
  if (end === 'kept' && !refusedPads.has(id)) showInfo(padText('keptDraft'))
  if (end === 'patched' && request.since === undefined) showInfo(padText('restoredDraft'))
  return end !== 'discarded'
}
