// Does what would hold the window up.
import { cryptoReady } from './sealing.ts'
import { type Tasks, tasks } from './tasks.ts'

/** The window takes the answers in the order in which it asked. */
let answered: Promise<unknown> = Promise.resolve()

onmessage = ({ data: [name, ...given] }: MessageEvent<[name: keyof Tasks, ...given: never[]]>) => {
  const answer = cryptoReady().then((): unknown => Reflect.apply(tasks[name], tasks, given))
  // A rejected promise would never reach the window, which would wait for good.
  answered = Promise.all([answer, answered]).then(([own]) => postMessage(own), reportError)
}
