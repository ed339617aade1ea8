// Does what would hold the window up.
import { cryptoReady } from './sealing.ts'
import { type Tasks, tasks } from './tasks.ts'

onmessage = ({ data: [name, ...given] }: MessageEvent<[name: keyof Tasks, ...given: never[]]>) => {
  // A rejected promise would never reach the window, which would wait for good.
  cryptoReady()
    .then(() => postMessage(Reflect.apply(tasks[name], tasks, given)))
    .catch(reportError)
}
