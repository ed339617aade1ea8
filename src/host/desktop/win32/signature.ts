// Who has signed a program file, as Windows judges it.
import { guid, type Koffi } from './library.ts'

/** The name in a certificate that this computer trusts, or the system's code for why there is none. */
export type Signature = { readonly signer: string } | { readonly refused: number }

const checkOfPrograms = '00aac56b-cd44-11d0-8cc2-00c04fc295ee'
const noWindow = -1
const choices = { noDialogs: 2, aFile: 1, verify: 1, close: 2, plainName: 4 }
/**
 * Counted in characters of two bytes, the ending zero included, so the buffer takes 512 bytes.
 */
const longestName = 256

export function bindSignatures(koffi: Koffi): (path: string) => Promise<Signature> {
  const trust = koffi.load('wintrust.dll')
  const verify = trust.func('int32_t __stdcall WinVerifyTrust(intptr_t, void *, void *)')
  const findings = trust.func('void * __stdcall WTHelperProvDataFromStateData(intptr_t)')
  const signerIn = trust.func('void * __stdcall WTHelperGetProvSignerFromChain(void *, uint32_t, int, uint32_t)')
  const certificateOf = trust.func('void * __stdcall WTHelperGetProvCertFromChain(void *, uint32_t)')
  const nameIn = koffi
    .load('crypt32.dll')
    .func('uint32_t __stdcall CertGetNameStringW(void *, uint32_t, uint32_t, void *, void *, uint32_t)')
  const FileInfo = koffi.struct({ size: 'uint32_t', path: 'void *', file: 'intptr_t', subject: 'void *' })
  const TrustData = koffi.struct({
    size: 'uint32_t',
    policy: 'void *',
    client: 'void *',
    dialogs: 'uint32_t',
    revocation: 'uint32_t',
    kind: 'uint32_t',
    file: 'void *',
    action: 'uint32_t',
    state: 'intptr_t',
    reference: 'void *',
    flags: 'uint32_t',
    context: 'uint32_t',
    settings: 'void *',
  })

  // Walks from the state of a finished check to its first signer and that one's first certificate.
  // The state has to be open still, so this runs before the closing call.
  function signerName(state: number): string {
    const found = findings(state)
    const signer = found && signerIn(found, 0, 0, 0)
    const link = signer && certificateOf(signer, 0)
    if (!link) throw new Error('the signer could not be read')
    const name = Buffer.alloc(2 * longestName)
    // The certificate follows the size of the record.
    const length = nameIn(koffi.decode(link, 8, 'void *'), choices.plainName, 0, null, name, longestName)
    // The length includes the ending zero: for a name of four letters it is 5, and 8 bytes are
    // read.
    return name.toString('utf16le', 0, 2 * (length - 1))
  }

  return async (path) => {
    // The check runs on another thread: all that it reads lies in memory of its own, which begins as zeros.
    const kept: unknown[] = []
    // `push` answers the new length, so one less is the index of the place just added. Everything
    // allocated through here is freed at the end.
    const keep = (type: Parameters<Koffi['alloc']>[0], count = 1) => kept[kept.push(koffi.alloc(type, count)) - 1]
    const copy = (bytes: Buffer) => {
      const place = keep('uint8_t', bytes.length)
      koffi.encode(place, 'uint8_t', bytes, bytes.length)
      return place
    }
    const [action, file, data] = [copy(guid(checkOfPrograms)), keep(FileInfo), keep(TrustData)]
    // Fields that are not named keep what they hold. The closing call depends on this: it must
    // pass back the `state` that the check wrote.
    const set = (place: unknown, type: typeof FileInfo, values: object) =>
      koffi.encode(place, type, { ...koffi.decode(place, type), size: type.size, ...values })
    try {
      set(file, FileInfo, { path: copy(Buffer.from(`${path}\0`, 'utf16le')) })
      set(data, TrustData, { dialogs: choices.noDialogs, kind: choices.aFile, file, action: choices.verify })
      const code = await new Promise<number>((done, fail) =>
        verify.async(noWindow, action, data, (error: Error | null, answer: number) =>
          error ? fail(error) : done(answer),
        ),
      )
      try {
        return code === 0 ? { signer: signerName(koffi.decode(data, TrustData).state) } : { refused: code >>> 0 }
      } finally {
        // A second call with this action releases the state that the check left open, also when it
        // refused the file or the signer could not be read. It comes before the memory is freed,
        // since it reads the same records.
        set(data, TrustData, { action: choices.close })
        verify(noWindow, action, data)
      }
    } finally {
      for (const place of kept) koffi.free(place)
    }
  }
}
