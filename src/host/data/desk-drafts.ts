// What was typed into a pad on the desktop and the planner has not saved yet: desk-drafts.json.
import { readFileSync } from 'node:fs'
import { rm } from 'node:fs/promises'
import { isRecord } from '../../core/base/json.ts'
import { isWhole } from '../../core/records/reading.ts'
import type { Clock } from '../../services/clock.ts'
import { messageOf } from '../../core/base/errors.ts'
import { type PendingWork, Queues } from '../../services/data/pending.ts'
import { atomicWriteNow } from './write.ts'

export interface DeskDraft {
  readonly text: string
  /** What the planner had saved when this was typed, and the number of its last letter. Older files have neither. */
  readonly was?: string
  readonly seq?: number
  /** The month namespace that the pad lies in. */
  readonly ns: string | null
  /** What the pad was when this was typed, so that it can be made again. */
  readonly last: Readonly<Record<string, unknown>> | null
  readonly at: string
}

type Drafts = Readonly<Record<string, DeskDraft>>
export interface DeskDraftsFile {
  readonly v: 1
  /** By planner, then by pad. */
  readonly books: Readonly<Record<string, Drafts>>
}

const saveMs = 250

/** Keeps every entry that can be read, whatever the rest is like. */
export function readDeskDrafts(text: string | null): DeskDraftsFile {
  let file: unknown
  try {
    file = JSON.parse(text ?? 'null')
  } catch {
    file = null
  }
  const stored = isRecord(file) && isRecord(file.books) ? file.books : {}
  const books: Record<string, Drafts> = {}
  for (const [book, pads] of Object.entries(stored))
    if (isRecord(pads)) books[book] = Object.fromEntries(Object.entries(pads).flatMap(readDraft))
  return { v: 1, books }
}

function readDraft([pad, draft]: [string, unknown]): [string, DeskDraft][] {
  if (!isRecord(draft) || typeof draft.text !== 'string') return []
  const { text, was, seq, ns, last, at } = draft
  const read = {
    text,
    ...(typeof was === 'string' && { was }),
    ...(isWhole(seq) && { seq }),
    ns: typeof ns === 'string' ? ns : null,
    last: isRecord(last) ? last : null,
    at: typeof at === 'string' ? at : '',
  }
  return [[pad, read]]
}

export interface DeskDraftsOptions {
  path: string
  clock: Clock
  pending: PendingWork
  /** Never touches the disk. */
  memoryOnly?: boolean
}

export class DeskDrafts {
  readonly #options: DeskDraftsOptions
  readonly #queues = new Queues()
  #data: DeskDraftsFile
  #waits: (() => void) | null = null

  constructor(options: DeskDraftsOptions) {
    this.#options = options
    this.#data = readDeskDrafts(options.memoryOnly ? null : readText(options.path))
  }

  of(book: string): Drafts {
    return { ...this.#data.books[book] }
  }

  set(book: string, pad: string, draft: Omit<DeskDraft, 'at'>): void {
    this.#change(book, { ...this.of(book), [pad]: { ...draft, at: this.#options.clock.now().toISOString() } })
  }

  /** The planner has saved this text. What was typed since goes on from there. */
  saved(book: string, pad: string, text: string): void {
    const { [pad]: draft, ...rest } = this.of(book)
    if (draft) this.#change(book, draft.text === text ? rest : { ...rest, [pad]: { ...draft, was: text } })
  }

  /** Ends when the file is written, also when that failed: the next save tries again. */
  async saveNow(): Promise<void> {
    const { path, pending, memoryOnly } = this.#options
    this.#waits?.()
    this.#waits = null
    if (memoryOnly) return
    await pending.track(
      this.#queues.run(path, async () => {
        try {
          if (Object.keys(this.#data.books).length === 0) await rm(path, { force: true })
          else await atomicWriteNow(path, JSON.stringify(this.#data), { flush: true })
        } catch (error) {
          console.warn(`[deskpads] ${path} not written: ${messageOf(error)}`)
        }
      }),
    )
  }

  #change(book: string, drafts: Drafts): void {
    const { [book]: _, ...others } = this.#data.books
    this.#data = { v: 1, books: Object.keys(drafts).length > 0 ? { ...others, [book]: drafts } : others }
    // Further changes do not put it off: who writes without a pause would have no draft at all.
    this.#waits ??= this.#options.clock.after(saveMs, () => void this.saveNow())
  }
}

function readText(path: string): string | null {
  try {
    return readFileSync(path, 'utf8')
  } catch {
    return null
  }
}
