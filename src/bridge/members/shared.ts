// The view state that all windows share.
import { recordUpTo } from '../checks.ts'
import type { SharedViewState } from '../records.ts'
import { all, call, event, mayBeAbsent, send, type Listen, type RulesOf } from '../rule.ts'

export interface SharedService {
  /** As it was when the view started, where a host gives that along with the page. */
  initial?(): SharedViewState
  get(): Promise<SharedViewState>
  set(patch: Partial<SharedViewState>): void
  onChange: Listen<[state: SharedViewState]>
}

export const sharedRules: RulesOf<SharedService> = {
  initial: mayBeAbsent({ way: 'initial', callers: all, args: [], neutral: undefined }),
  get: call(all, [], null),
  set: send(['main', 'palette', 'settings', 'compose'], [recordUpTo(1024 * 1024)]),
  onChange: event(...all),
}
