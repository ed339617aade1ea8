// What is typed in a desk window is a draft on the disk until the planner window has saved it.
import type { TextAct } from '../../core/pads/desk/records.ts'
import { deskLoc } from '../../core/pads/desk/squares.ts'
import { PAD_DEFAULTS, type PadView } from '../../core/pads/records.ts'
import { MEMO_SPACING } from '../../core/pads/spacing.ts'
import { DeskDrafts } from '../data/desk-drafts.ts'
import type { Host } from '../services/host.ts'
import type { Requests } from './requests.ts'

export interface KnownPad extends Pick<PadView, 'at' | 'sz' | 'look' | 'text' | 'side' | 'dx' | 'dy'> {
  readonly ns: string
}

export interface TypedTexts {
  /** `pad` is absent once it has been deleted. */
  take(bookId: string, act: TextAct, pad: KnownPad | undefined): void
  keep(bookId: string, id: string, text: string, pad: KnownPad): void
  draftOf(bookId: string, id: string): string | undefined
  /** Hands the planner what it has not saved, but for the pad that is still being written. */
  restore(bookId: string, except?: string): void
  saveNow(): Promise<void>
}

export function createTypedTexts({ clock, env, folder, pending }: Host, requests: Requests): TypedTexts {
  // Any text that is not empty switches this on, even `0`.
  const memoryOnly = !!env.QUILLMOOR_DESK_MEMORY
  const drafts = new DeskDrafts({ path: folder.file('deskDrafts'), clock, pending, memoryOnly })
  // Binds the text that was sent. By the time the planner answers, the draft may already hold
  // newer typing, and the store has to be told which text the answer is about.
  const noteSaved = (bookId: string, id: string, text: string) => (ok: boolean) => {
    if (ok) drafts.saved(bookId, id, text)
  }
  return {
    take(bookId, typed, pad) {
      const { id, text, seq } = typed
      const draft = drafts.of(bookId)[id]
      // A deleted pad can no longer say where it stood, so the values noted in its last draft
      // serve instead, and null if there is none.
      const { ns = null, last = null } = pad ? { ns: pad.ns, last: lastOf(pad) } : (draft ?? {})
      // The draft is set before the planner is asked, so the typing is kept even if no answer
      // comes. The first `was` stays while the draft lives: acts with `was` "a" and then "ab"
      // leave "a" in it.
      drafts.set(bookId, id, { text, was: draft?.was ?? typed.was, seq, ns, last })
      requests.ask('text', { ...typed, bookId, ns, last }, noteSaved(bookId, id, text))
    },
    // Keeps the text without asking the planner for anything; a later `restore` can hand it over.
    keep: (bookId, id, text, pad) => drafts.set(bookId, id, { text, ns: pad.ns, last: lastOf(pad) }),
    draftOf: (bookId, id) => drafts.of(bookId)[id]?.text,
    restore(bookId, except) {
      // `at` belongs to the draft store and is left out of what the planner gets.
      for (const [id, { at: _, ...draft }] of Object.entries(drafts.of(bookId)))
        if (id !== except) requests.ask('restore', { bookId, id, ...draft }, noteSaved(bookId, id, draft.text))
    },
    saveNow: () => drafts.saveNow(),
  }
}

/**
 * Fills in what a pad leaves open. Without a `dy`, a pad at `pin` gets 0 and any other gets the
 * split spacing; a `dy` of 0 is kept as it is.
 */
function lastOf({ at, sz, look, text, side = 'l', dx = MEMO_SPACING.defaultDx, dy }: KnownPad) {
  const loc = deskLoc(at, side, dx, dy ?? (at === 'pin' ? 0 : MEMO_SPACING.split))
  return { loc, sz, look: look ?? PAD_DEFAULTS.look, text }
}
