// What the program says about itself.
import { version } from '../../core/program/version.ts'
import type { Host } from './host.ts'

export function serveAppInfo({ bridge, desktop, language }: Host): void {
  const { build, engine, packaged, platform, runtime, systemRelease } = desktop.program.facts
  bridge.serve({
    'shell.appInfo': () => ({
      version,
      build,
      packaged,
      platform,
      osRelease: systemRelease,
      arch: process.arch === 'arm64' ? 'arm64' : 'x86_64',
      lang: language,
      runtime,
      engine,
    }),
  })
}
