// The way into the libraries of Windows. Nothing here knows Electron, so all of this folder also runs in a plain Node.
import { createHash } from 'node:crypto'
import { readFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import type koffi from 'koffi'

export type Koffi = typeof koffi
/** Of a window, a region or any other thing that the system keeps. */
export type Handle = number | bigint

/** Size and SHA-256 of the native module, written here by packaging. A run from the sources has none. */
const seal: string = import.meta.env.KOFFI_SEAL ?? ''
const nativeModule = '@koromix/koffi-win32-x64/win32_x64/koffi.node'

let loaded: Koffi | undefined

/** Throws when the module is missing or another than the one that was packed: the lock believes what it answers. */
export function loadKoffi(): Koffi {
  if (loaded) return loaded
  const require = createRequire(import.meta.url)
  if (seal) {
    const bytes = readFileSync(require.resolve(nativeModule))
    if (`${bytes.length}:${createHash('sha256').update(bytes).digest('hex')}` !== seal)
      throw new Error('the native module is not the one that was installed')
  }
  return (loaded = require('koffi') as Koffi)
}

/** Binds on the first call, and keeps what it got. */
export function onFirstCall<T>(bind: () => T): () => T {
  let bound: T | undefined
  return () => (bound ??= bind())
}

/** The bytes of an id such as "00000036-0000-0000-c000-000000000046": its first three groups are numbers, lowest byte first. */
export function guid(text: string): Buffer {
  const groups = text.split('-').map((group) => Buffer.from(group, 'hex'))
  return Buffer.concat(groups.map((bytes, index) => (index < 3 ? bytes.reverse() : bytes)))
}

/** A window's handle or a message's parameter, as Electron hands them over. */
export const handleIn = (bytes: Buffer): bigint =>
  bytes.length >= 8 ? bytes.readBigUInt64LE() : BigInt(bytes.readUInt32LE())

export const codeText = (code: number) => `0x${(code >>> 0).toString(16).toUpperCase().padStart(8, '0')}`
