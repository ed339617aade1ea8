// The real host for tests: on a folder of its own, with the recorded desktop and a clock set by hand.
import { mkdtemp, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { setLanguage } from '../../core/texts/translate.ts'
import { createRecordedDesktop, type RecordedOptions, type RecordedWindow } from '../desktop/recorded.ts'
import { installLockGate } from '../lock/gate.ts'
import { runHost } from '../main.ts'
import { createHandClock } from './clock.ts'

export interface TestHostOptions extends RecordedOptions {
  args?: string[]
  env?: Record<string, string>
  /** The content of app-settings.json. */
  settings?: unknown
}

export async function startTestHost({ args = [], env = {}, settings, ...options }: TestHostOptions = {}) {
  const root = await mkdtemp(join(tmpdir(), 'host-'))
  if (settings) await writeFile(join(root, 'app-settings.json'), JSON.stringify(settings))
  const clock = createHandClock('2026-03-01T09:00:00')
  const desktop = createRecordedDesktop(options)
  await runHost({ dataFolder: root, args, env, clock, startDesktop: async () => desktop })
  const planner = desktop.windows.all()[0]!
  await settled()
  return {
    root,
    clock,
    desktop,
    planner,
    open: async (view: string) => desktop.windows.open({ view: { view } }),
    /** What a window has heard under one name. */
    heard: (window: RecordedWindow, name: string) =>
      window.pushed.filter(([pushed]) => pushed === name).map(([, args]) => (args as unknown[])[0]),
    async end() {
      desktop.program.quit()
      planner.send('window.close')
      while (!desktop.notes.some(({ asked }) => asked === 'program.end')) await settled()
      installLockGate(null)
      setLanguage('ko')
      await rm(root, { recursive: true, force: true })
    },
  }
}

export type TestHost = Awaited<ReturnType<typeof startTestHost>>

/** Lets everything run that waits for nothing but its turn. */
export const settled = () => new Promise((done) => setTimeout(done, 10))
