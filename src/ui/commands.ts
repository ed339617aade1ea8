// Commands that one window gives another. The planner window runs them, since it alone holds the planners.
import { getBridge } from '../bridge/current.ts'
import { translate } from '../core/texts/translate.ts'

export interface CommandResult {
  readonly ok: boolean
  readonly value?: string
  readonly data?: unknown
  /** For the person who asked. */
  readonly message?: string
  readonly code?: string
  /** Only the settings window may see the answer. */
  readonly private?: true
}

export type CommandPayload = Readonly<Record<string, unknown>>
export type CommandRunner = (name: string, payload: CommandPayload) => Promise<CommandResult>

export const RESULT_MESSAGE = 'shell.result'
const ANSWER_WITHIN_MS = 120_000

let runner: CommandRunner | null = null

/** Installed where the planners are: commands then run in place. */
export function setCommandRunner(next: CommandRunner | null): void {
  runner = next
}

/** Gives a command and waits for what came of it. It never fails. */
export async function requestCommand(
  name: string,
  payload: CommandPayload = {},
  timeoutMs = ANSWER_WITHIN_MS,
): Promise<CommandResult> {
  if (runner) return runner(name, payload)
  const { bus } = getBridge()
  const rid = crypto.randomUUID()
  return new Promise((resolve) => {
    const finish = (result: CommandResult) => {
      clearTimeout(timer)
      stop()
      resolve(result)
    }
    const stop = bus.on(({ type, payload: answer }) => {
      const { rid: to, result } = (answer ?? {}) as { rid?: unknown; result?: CommandResult }
      if (type === RESULT_MESSAGE && to === rid) finish(result ?? { ok: true })
    })
    const timer = setTimeout(
      () => finish({ ok: false, message: translate('플래너 창이 답하지 않아요. 잠시 뒤 다시 해 보세요.') }),
      timeoutMs,
    )
    bus.post({ type: name, payload, rid })
  })
}

/** Gives a command without waiting. */
export function sendCommand(name: string, payload: CommandPayload = {}): void {
  if (runner) void runner(name, payload)
  else getBridge().bus.post({ type: name, payload })
}
