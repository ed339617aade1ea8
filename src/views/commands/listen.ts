// The planner window hears the commands of the other windows and answers them.
import { getBridge } from '../../bridge/current.ts'
import { RESULT_MESSAGE, setCommandRunner } from '../../ui/commands.ts'
import { isCommand, runCommand } from './run.ts'

/** Returns a function that stops it. */
export function listenCommands(): () => void {
  const { bus } = getBridge()
  setCommandRunner(runCommand)
  const stop = bus.on(async ({ type, payload, rid }) => {
    if (rid === undefined && !isCommand(type)) return
    const result = await runCommand(type, payload && typeof payload === 'object' ? { ...payload } : {})
    if (rid === undefined) return
    const answer = { type: RESULT_MESSAGE, payload: { rid, result } }
    if (result.private && bus.postPrivate) bus.postPrivate(answer)
    else bus.post(answer)
  })
  return () => {
    stop()
    setCommandRunner(null)
  }
}
