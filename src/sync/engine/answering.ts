// How a worker of sync answers the window, which takes the answers in the order in which it asked.

export function answerInTurn<Message>(answerTo: (message: Message) => Promise<unknown>): void {
  let answered: Promise<unknown> = Promise.resolve()
  onmessage = ({ data }: MessageEvent<Message>) => {
    // A rejected promise would never reach the window, which would wait for good.
    answered = Promise.all([answerTo(data), answered])
      .then(([own]) => postMessage(own))
      .catch(reportError)
  }
}
