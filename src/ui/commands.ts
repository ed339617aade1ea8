// Commands that one window gives another. The planner window runs them, since it alone holds the planners.
import type { CommandResult, PayloadOf, ResultOf } from '../bridge/commands/command.ts'
import type { CommandName, Commands } from '../bridge/commands/table.ts'
import { getBridge } from '../bridge/current.ts'
import type { PlainRecord } from '../core/base/json.ts'
import { translate } from '../core/texts/translate.ts'
import { clockTimeOf } from './input/motion.ts'

export type { CommandName, CommandResult }
export type CommandPayload<Name extends CommandName> = PayloadOf<Commands[Name]>
export type CommandRunner = (name: string, payload: PlainRecord) => Promise<CommandResult>

/** A payload of which nothing is required may be left out. */
type Given<Name extends CommandName, Rest extends unknown[] = []> =
  Record<string, never> extends CommandPayload<Name>
    ? [payload?: CommandPayload<Name>, ...Rest]
    : [payload: CommandPayload<Name>, ...Rest]

export const RESULT_MESSAGE = 'shell.result'
const ANSWER_WITHIN_MS = 120_000

let runner: CommandRunner | null = null

/** Installed where the planners are: commands then run in place. */
export function setCommandRunner(next: CommandRunner | null): void {
  runner = next
}

/** Gives a command and waits for what came of it. It never fails. */
export function requestCommand<Name extends CommandName>(
  name: Name,
  ...[payload, timeoutMs]: Given<Name, [timeoutMs?: number]>
): Promise<ResultOf<Commands[Name]>> {
  return ask(name, payload ?? {}, timeoutMs ?? ANSWER_WITHIN_MS) as Promise<ResultOf<Commands[Name]>>
}

/** Gives a command without waiting. */
export function sendCommand<Name extends CommandName>(name: Name, ...[payload]: Given<Name>): void {
  if (runner) void runner(name, payload ?? {})
  else getBridge().bus.post({ type: name, payload: payload ?? {}, at: clockTimeOf(window.event) })
}

async function ask(name: string, payload: PlainRecord, timeoutMs: number): Promise<CommandResult> {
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
