// What the program says about itself.
import { version } from '../../core/program/version.ts'
import { catalogSource } from '../../core/stickers/source.ts'
import type { Host } from './host.ts'

export function serveAppInfo({ bridge, desktop, language, env, snapshots }: Host): void {
  const { build, engine, packaged, platform, runtime, systemRelease } = desktop.program.facts
  bridge.serve({
    'shell.stickerSource': () => (snapshots ? null : catalogSource(packaged ? {} : env)),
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
      secretClipboard: desktop.can.secretClipboard,
    }),
  })
}
