// Does what would hold the window up.
import { answerInTurn } from './answering.ts'
import { cryptoReady } from './sealing.ts'
import { type Tasks, workerTasks } from './tasks.ts'

answerInTurn(async ([name, ...given]: [name: keyof Tasks, ...given: never[]]): Promise<unknown> => {
  await cryptoReady()
  return Reflect.apply(workerTasks[name], workerTasks, given)
})
