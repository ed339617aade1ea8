// npm run sync-server [port]: a sync server on this machine, for development. It keeps everything in memory and forgets it at its end.
import { join } from 'node:path'
import { prepare, projectFolder } from './prepare.mjs'

prepare()
const { runnerImport } = await import('vite')
const { module } = await runnerImport(join(projectFolder, 'tests/sync-server/listen.ts'), { logLevel: 'warn' })
const { url } = await module.startSyncServer(Number(process.argv[2] ?? 0))
console.log(`The sync server listens. Start the program with\nQUILLMOOR_SYNC_URL=${url}`)
