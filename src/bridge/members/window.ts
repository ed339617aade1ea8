// A view's own window.
import { between, finite, flag, nullOr, oneOf, record, uuid } from '../checks.ts'
import type { SharedViewState, SpreadShape, SpreadSide } from '../records.ts'
import { all, call, event, interactive, mayBeAbsent, send, type Listen, type RulesOf } from '../rule.ts'

/** Something that was asked for is ready to open. It waits, as somebody writes. */
export interface ReadyToOpen {
  readonly id: string
  readonly text: string
  /** The words of what opens it. Without one there is only something to read. */
  readonly button?: string
}

export interface WindowService {
  minimize(): void
  close?(): void
  /** The planner could not save: its window stays open although it was asked to close. */
  stay?(): void
  /** The planner is still being saved: its window is given more time to close. */
  saving?(): void
  isMaximized(): Promise<boolean>
  onMaximizedChange: Listen<[fitted: boolean]>
  toggleMaximize(): void
  /** Ends when the window has the shape of that page. */
  setKind(kind: SharedViewState['kind']): Promise<void>
  /** The veil lies over the page: the window may take its next shape. */
  covered?(): void
  reportViewport?(width: number, height: number): void
  togglePin?(): void
  toggleFold?(): void
  setFoldHeight?(height: number): void
  setSpreadShape?(shape: SpreadShape | null): Promise<boolean>
  setSpreadSolo?(side: SpreadSide | null): Promise<boolean>
  /** The host asks whether something was written here within that time, before it opens what would take the keyboard. */
  onAskWriting?: Listen<[withinMs: number]>
  answerWriting?(writes: boolean): void
  /** All that waits, each time it changes. */
  onReady?: Listen<[ready: readonly ReadyToOpen[]]>
  /** The person opens it, or has only read of it. */
  takeReady?(id: string, open: boolean): void
}

export const windowRules: RulesOf<WindowService> = {
  minimize: send(all),
  close: mayBeAbsent(send(all)),
  stay: mayBeAbsent(send(['main'])),
  saving: mayBeAbsent(send(['main'])),
  isMaximized: call(all, [], false),
  onMaximizedChange: event(...all),
  toggleMaximize: send(['main']),
  setKind: call(['main'], [oneOf('daily', 'weekly', 'monthly')], undefined),
  covered: mayBeAbsent(send(['main'])),
  reportViewport: mayBeAbsent(send(['main'], [between(1, 100_000), between(1, 100_000)])),
  togglePin: mayBeAbsent(send(['main'])),
  toggleFold: mayBeAbsent(send(['main'])),
  setFoldHeight: mayBeAbsent(send(['main'], [finite])),
  setSpreadShape: mayBeAbsent(call(['main'], [nullOr(record({ width: finite, height: finite }))], false)),
  setSpreadSolo: mayBeAbsent(call(['main'], [oneOf(null, 'verso', 'recto')], false)),
  onAskWriting: mayBeAbsent(event(...interactive)),
  answerWriting: mayBeAbsent(send(interactive, [flag])),
  onReady: mayBeAbsent(event('main')),
  takeReady: mayBeAbsent(send(['main'], [uuid, flag])),
}
