// What the program says about itself.
import type { AppInfo } from '../../bridge/records.ts'
import { version } from '../../core/program/version.ts'
import { catalogSource } from '../../core/stickers/source.ts'
import type { Host } from './host.ts'

/**
 * Answers two calls: the source of the stickers, which is null for snapshots, and a record of
 * facts about the program. A packaged program hands on an empty `env`, so environment variables
 * have no say there.
 */
export function serveAppInfo(host: Host): void {
  const { bridge, desktop, env, snapshots } = host
  bridge.serve({
    'shell.stickerSource': () => (snapshots ? null : catalogSource(desktop.program.facts.packaged ? {} : env)),
    'shell.appInfo': () => appInfoOf(host),
  })
}

/**
 * Any processor other than 'arm64' is reported as 'x86_64'.
 */
export function appInfoOf({ desktop, language }: Host): AppInfo {
  const { build, engine, packaged, platform, runtime, systemRelease } = desktop.program.facts
  return {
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
  }
}
