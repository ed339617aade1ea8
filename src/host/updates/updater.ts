// Finds, fetches and checks a newer installer, and starts it when the program ends.
import { createHash } from 'node:crypto'
import { createReadStream } from 'node:fs'
import { mkdir, readdir, rm } from 'node:fs/promises'
import { basename, join } from 'node:path'
import { messageOf } from '../../core/base/errors.ts'
import type { Clock } from '../../services/clock.ts'
import { explainFailure } from '../../services/data/failures.ts'
import { atomicWriteNow } from '../data/write.ts'
import type { Updater, UpdateStatus } from '../desktop/contract.ts'
import { codeText } from '../desktop/win32/library.ts'
import type { Signature } from '../desktop/win32/signature.ts'
import { download, type Fetch } from './download.ts'
import { isHigher, mostFeedBytes, parseFeed, type Release } from './feed.ts'

export interface InstallingUpdater extends Updater {
  /** Starts the installer of an update that is ready; it waits for the program's end by itself. Never rejects. */
  installAtEnd(): Promise<void>
}

export interface UpdaterSurroundings {
  /** The address of the feed. */
  readonly feed: string
  /** The name that must have signed an installer. */
  readonly publisher: string
  /** Of the program that runs. */
  readonly version: string
  /** Holds nothing but what was fetched. */
  readonly folder: string
  readonly clock: Clock
  readonly fetch: Fetch
  readonly signatureOf: (path: string) => Promise<Signature>
  /** Starts a program that outlives this one. */
  readonly launch: (path: string, args: string[]) => Promise<void>
  readonly quit: () => void
  /** No installer will bring back the program of somebody who expects it. */
  readonly startAgain: () => void
  readonly changed: (status: UpdateStatus) => void
}

export function createUpdater(around: UpdaterSurroundings): InstallingUpdater {
  const { folder, feed, publisher } = around
  let status: UpdateStatus = { state: 'idle' }
  let checking: Promise<UpdateStatus> | null = null
  let ready: Release | null = null
  let comesBack = false
  const pathOf = ({ version }: Release) => join(folder, `Quillmoor-${version}-installer.exe`)

  function tell(next: UpdateStatus): UpdateStatus {
    status = next
    around.changed(next)
    return next
  }

  async function readFeed(): Promise<Release> {
    const pieces: Uint8Array[] = []
    for await (const piece of download(around, feed, mostFeedBytes)) pieces.push(piece)
    return parseFeed(Buffer.concat(pieces).toString())
  }

  async function* installerPieces({ version, file, size }: Release) {
    let [come, told] = [0, -1]
    for await (const piece of download(around, new URL(file, feed).href, size)) {
      come += piece.length
      const percent = Math.floor((100 * come) / size)
      if (percent > told) tell({ state: 'downloading', version, percent: (told = percent) })
      yield piece
    }
  }

  /** Throws unless the file is what the feed has named, and the publisher's. The settings know a signature's two messages. */
  async function verify(release: Release): Promise<void> {
    if (!(await isWhole(pathOf(release), release))) throw new Error('the installer is not the one that the feed names')
    const signature = await around.signatureOf(pathOf(release)).catch((error: unknown) => {
      throw new Error(`Get-AuthenticodeSignature: ${messageOf(error)}`)
    })
    if ('refused' in signature) throw new Error(`ERR_UPDATER_INVALID_SIGNATURE: ${codeText(signature.refused)}`)
    if (signature.signer !== publisher) throw new Error(`ERR_UPDATER_INVALID_SIGNATURE: signed by ${signature.signer}`)
  }

  /** An installer that still runs cannot be removed; a later check does it. */
  async function clearFolder(except?: string): Promise<void> {
    for (const name of await readdir(folder).catch(() => []))
      if (name !== except) await rm(join(folder, name), { force: true, recursive: true }).catch(() => {})
  }

  async function look(): Promise<UpdateStatus> {
    tell({ state: 'checking' })
    const release = await readFeed()
    const { version } = release
    if (!isHigher(version, around.version)) return clearFolder().then(() => ({ state: 'none' }))
    tell({ state: 'available', version })
    const path = pathOf(release)
    try {
      await mkdir(folder, { recursive: true })
      await clearFolder(basename(path))
      // It may lie here from a run that ended with a log-off.
      if (!(await isWhole(path, release))) await atomicWriteNow(path, installerPieces(release))
      await verify(release)
    } catch (error) {
      await clearFolder()
      throw error
    }
    ready = release
    return { state: 'ready', version }
  }

  function failed(error: unknown): UpdateStatus {
    const { message } = explainFailure(error)
    console.warn(`[update] ${message}`)
    return { state: 'error', message }
  }

  return {
    status: () => status,
    check: async () =>
      ready
        ? status
        : (checking ??= look()
            .catch(failed)
            .then(tell)
            .finally(() => (checking = null))),
    install() {
      if (!ready) return false
      comesBack = true
      around.quit()
      return true
    },
    async installAtEnd() {
      if (!ready) return
      try {
        // The file has lain there for hours, where any program may write.
        await verify(ready)
        await around.launch(pathOf(ready), comesBack ? ['/S', '/RUN'] : ['/S'])
      } catch (error) {
        failed(error)
        if (comesBack) around.startAgain()
        await clearFolder()
      }
    },
  }
}

/** In pieces: the host's loop also moves the windows. */
async function isWhole(path: string, { size, sha512 }: Release): Promise<boolean> {
  const digest = createHash('sha512')
  let read = 0
  try {
    for await (const piece of createReadStream(path, { highWaterMark: 256 * 1024 })) {
      digest.update(piece)
      read += piece.length
    }
  } catch {
    return false
  }
  return read === size && digest.digest('base64') === sha512
}
