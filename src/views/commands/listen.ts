// The planner window hears the commands of the other windows and answers them.
import { getBridge } from '../../bridge/current.ts'
import { whenStarted } from '../../ui/after-start.ts'
import { inOrder } from '../../ui/input/gate.ts'
import { tellWhoTypesOn } from '../../ui/input/still-writing.ts'
import { RESULT_MESSAGE, setCommandRunner } from '../../ui/commands.ts'

/** Returns a function that stops it. */
export function listenCommands(): () => void {
  const { bus } = getBridge()
  // What is asked during the start waits for the handlers, in its order.
  let loaded: typeof import('./run.ts') | undefined
  const handlers = whenStarted().then(async () => (loaded = await import('./run.ts')))
  setCommandRunner(async (name, payload) => (loaded ?? (await handlers)).runCommand(name, payload))
  const stop = bus.on(async ({ type, payload, rid, at = Date.now() }) => {
    const { isCommand, runCommand } = loaded ?? (await handlers)
    if (rid === undefined && !isCommand(type)) return
    // A press there opens a page here, or makes something.
    if (rid === undefined) tellWhoTypesOn()
    const result = await inOrder(at, () =>
      runCommand(type, payload && typeof payload === 'object' ? { ...payload } : {}),
    )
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
