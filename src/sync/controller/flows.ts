// The one flow that runs at a time, and how it ends. Every start and end begins a new turn; a step that comes back from a wait and
// finds another turn changes nothing.
import type { CommandResult } from '../../bridge/commands/command.ts'
import { messageOf } from '../../core/base/errors.ts'
import { type SyncErrorContext, syncErrorText } from '../../core/sync/error-texts.ts'
import { isStandInServer } from '../../core/sync/server-choice.ts'
import { isFlowBusy, type SyncFlow } from '../../core/sync/view.ts'
import { translate } from '../../core/texts/translate.ts'
import type { SyncEngine } from '../engine/engine.ts'
import { SyncEngineError } from '../engine/errors.ts'
import type { JoinHandle } from '../engine/joining.ts'
import type { PairingOffer } from '../engine/pairing.ts'
import type { Session } from './session.ts'

export type Answer = CommandResult<never>

export class Flows {
  readonly session: Session
  readonly ensureEngine: () => Promise<SyncEngine>
  offer: PairingOffer | null = null
  join: JoinHandle | null = null
  /** Held while it is shown, and never put into the view. */
  recoveryCode: string | null = null
  #starting: 'create' | 'join' | 'restore' | null = null
  #turn = 0

  constructor(session: Session, ensureEngine: () => Promise<SyncEngine>) {
    this.session = session
    this.ensureEngine = ensureEngine
  }

  get flow(): SyncFlow | null {
    return this.session.view.flow
  }

  show(flow: SyncFlow | null): void {
    this.session.patch({ flow })
  }

  /** Answers a test of whether the present turn still lasts. */
  thisTurn(): () => boolean {
    const turn = this.#turn
    return () => turn === this.#turn
  }

  nextTurn(): () => boolean {
    this.#turn++
    return this.thisTurn()
  }

  /** Making, joining and restoring a group overlap neither each other nor a flow. */
  async exclusively(what: 'create' | 'join' | 'restore', step: () => Promise<Answer>): Promise<Answer> {
    if (this.#starting || isFlowBusy(this.flow))
      return { ok: false, message: translate('지금 하던 일을 먼저 끝내 주세요.') }
    if (isStandInServer(this.session.server().url))
      return {
        ok: false,
        message: translate('동기화 서버가 아직 없어요. 정하는 방법은 docs/sync.md 에 있어요.'),
      }
    this.#starting = what
    try {
      return await step()
    } finally {
      this.#starting = null
    }
  }

  end(): void {
    const { offer, join } = this
    this.nextTurn()
    this.offer = this.join = this.recoveryCode = null
    this.show(null)
    if (offer) this.withdraw(offer)
    void join?.reject()
  }

  withdraw(offer: PairingOffer): void {
    offer.cancel().catch((error: unknown) => this.session.log('warn', 'an offer was not withdrawn', error))
  }

  /** Nobody looks at the flow any more. What cannot be broken off runs to its end. */
  settingsClosed(): void {
    const { flow } = this
    // Else every later settings window would open that history again.
    this.session.patch({ historyRequest: null })
    if (this.#starting === 'join') this.nextTurn()
    if (flow && flow.stage !== 'accepting' && flow.stage !== 'working') this.end()
  }
}

export function failureOf(error: unknown, context: SyncErrorContext): { ok: false; code?: string; message: string } {
  if (!(error instanceof SyncEngineError)) return { ok: false, message: syncErrorText(undefined, messageOf(error)) }
  return { ok: false, code: error.code, message: syncErrorText(error.code, error.message, context, error.retryAfter) }
}
