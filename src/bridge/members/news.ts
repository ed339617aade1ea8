// The publisher's news and the note of this version.
import type { NewsCard, NewsRow } from '../../core/news/rules.ts'
import type { DayKey } from '../../core/records/types.ts'
import { flag, list, maybe, record, text, textUpTo } from '../checks.ts'
import { call, event, type Listen, mayBeAbsent, type RulesOf, send, snapshots } from '../rule.ts'

/** The moment for a card may have come. */
export interface NewsTurn {
  /** Only false keeps the card back. */
  readonly paperFront?: boolean
  /** Without it the touch forms work it out. */
  readonly firstRun?: boolean
}

export interface NewsList {
  readonly rows: readonly NewsRow[]
  readonly dot: boolean
  readonly fetchEnabled: boolean
  readonly today: DayKey
  /** Where the feed comes from; null in a run without one. */
  readonly feedHost: string | null
}

export interface NewsBridge {
  /** The turn of the start waits for the first listener. */
  onTurn?: Listen<[turn: NewsTurn]>
  open?(asker: { syncOn: boolean; firstRun: boolean }): Promise<NewsCard | null>
  list(asker: { syncOn: boolean }): Promise<NewsList | null>
  markListSeen(asker: { syncOn: boolean; ids?: readonly string[] }): Promise<void>
  setFetchEnabled(on: boolean): Promise<void>
  onChange: Listen<[]>
  openLink(link: string): void
}

const readers = ['main', 'settings'] as const

export const newsRules: RulesOf<NewsBridge> = {
  onTurn: mayBeAbsent(event('main')),
  open: mayBeAbsent(call(['main'], [record()], null)),
  list: call(readers, [record()], null, snapshots),
  markListSeen: call(readers, [record({ ids: maybe(list(text, 256)) })], undefined, snapshots),
  setFetchEnabled: call(readers, [flag], undefined, snapshots),
  onChange: { ...event(...readers), ...snapshots },
  openLink: send(readers, [textUpTo(4096)], snapshots),
}
