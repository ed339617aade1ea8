// A Windows of its own in a passing folder, on the display that `DISPLAY` names.
import { spawn } from 'node:child_process'
import { closeSync, mkdtempSync, openSync, readFileSync } from 'node:fs'
import { rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'

export type Wine = Awaited<ReturnType<typeof startWine>>

export const onDriveZ = (path: string) => `Z:${path.replaceAll('/', '\\')}`

export async function startWine(display: string) {
  const folder = mkdtempSync(join(tmpdir(), 'quillmoor-wine-'))
  const prefix = join(folder, 'prefix')
  const env = {
    ...process.env,
    DISPLAY: display,
    // Else it would link the user's own folders into its drive.
    HOME: folder,
    LC_ALL: 'C.UTF-8',
    WINEPREFIX: prefix,
    WINEDEBUG: '-all',
    WINEDLLOVERRIDES: 'mscoree,mshtml=;winemenubuilder.exe=d',
  }
  let count = 0

  /** What it says goes to a file: Node under wine cannot write to a pipe. */
  function start(program: string, args: string[], more: Record<string, string> = {}) {
    const log = join(folder, `said-${++count}.txt`)
    const file = openSync(log, 'w')
    const child = spawn(program, args, {
      cwd: folder,
      env: { ...env, ...more },
      stdio: ['ignore', file, file],
      timeout: 300_000,
    })
    closeSync(file)
    const said = () => readFileSync(log, 'utf8')
    const ended = new Promise<{ code: number | null; said: string }>((done, fail) =>
      child.on('error', fail).on('exit', (code) => done({ code, said: said() })),
    )
    return { said, ended }
  }
  const run = (...args: string[]) => start('wine', args).ended
  /** Only its own: a server belongs to one prefix. */
  const server = (how: '-w' | '-k') => start('wineserver', [how]).ended

  await run('wineboot', '-i')
  await run('winecfg', '-v', 'win10')
  // Left to a window manager, a drag sends no WM_MOVING.
  await run('reg', 'add', 'HKCU\\Software\\Wine\\X11 Driver', '/v', 'Managed', '/d', 'N', '/f')
  // The desktop reads both settings when it starts.
  await server('-w')

  return {
    folder,
    start,
    run,
    /** The path here of a folder such as "APPDATA". */
    async place(name: string): Promise<string> {
      const { said } = await run('cmd', '/c', `echo %${name}%`)
      return join(prefix, 'drive_c', /^C:\\(.*?)\s*$/m.exec(said)![1]!.replaceAll('\\', '/'))
    },
    async end() {
      await server('-k')
      await server('-w')
      await rm(folder, { recursive: true, force: true, maxRetries: 20 })
    },
  }
}
