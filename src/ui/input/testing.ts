import { onTestFinished } from 'vitest'
import { createBrowserBridge } from '../../bridge/browser.ts'
import { useBridge as installBridge } from '../../bridge/current.ts'
import { nextFrame, pause } from '../state/waiting.ts'

/** Gives the test a back button. A press answers whether anything took it. */
export function fakeBackButton(): () => boolean {
  const handlers = new Set<() => boolean>()
  const never = () => () => {}
  function onBack(handler: () => boolean) {
    handlers.add(handler)
    return () => void handlers.delete(handler)
  }
  installBridge({ ...createBrowserBridge(), app: { onBack, onPause: never, onResume: never } })
  onTestFinished(() => installBridge(null))
  return () => [...handlers].reverse().some((handler) => handler())
}

/** What has come by itself takes no press before a person can have read it. */
export async function readWhatCame(): Promise<void> {
  await nextFrame()
  await nextFrame()
  await pause(700)
}
