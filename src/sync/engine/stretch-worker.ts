// Stretches one code into a secret.
import { cryptoReady, stretchNow } from './sealing.ts'

onmessage = ({ data: [code, label] }: MessageEvent<[string, string]>) => {
  // A rejected promise would never reach the window, which would wait for good.
  cryptoReady()
    .then(() => postMessage(stretchNow(code, label)))
    .catch(reportError)
}
