// Devices of every later version must derive what today's do, so each derivation is pinned by one value.
import { gzipSync } from 'fflate'
import { beforeAll, expect, test } from 'vitest'
import { hex } from '../../core/base/digest.ts'
import { fromBase64Url, toBase64Url } from '../../core/sync/base64url.ts'
import { confirmDigits, pairingKeysOf, parsePairingInput, recoveryKeysOf } from './code-keys.ts'
import { CryptoError, RecordVersionError } from './errors.ts'
import { GroupKeys } from './group-keys.ts'
import { bytesOf, cryptoReady, deriveSubkey, digest, labels, seal } from './sealing.ts'
import { workerTasks } from './tasks.ts'

/**
 * Fixed bytes, 0 to 31. Together with a fixed nonce they leave nothing to chance, so that a sealed
 * text can be compared with a pinned one.
 */
const KEY = Uint8Array.from({ length: 32 }, (_, at) => at)
const NONCE = new Uint8Array(24)
const BOOK = 'AAAAAAAA-0000-4000-8000-000000000001'
const DAY = `d/${BOOK}/2026-03-02`
const origin = { gid: 'g', from: 'd', q: 'q' }
const STAMP = '1'.padStart(32, '0')
/**
 * The Korean letter takes three bytes in UTF-8. The first of them, 0xEB, is the one that the 'no
 * UTF-8' case looks for and spoils.
 */
const bodyUnder = (stamp: string) => ({ v: 1, k: DAY, s: { c: {}, f: { comment: ['비', stamp] } } })
const body = bodyUnder(STAMP)

let keys: GroupKeys
beforeAll(async () => {
  await cryptoReady()
  keys = new GroupKeys(KEY)
})

test('keys and sealed texts are derived as they always were', async () => {
  // The first 16 hex digits of a SHA-256 stand for the whole sealed text: a change anywhere in it
  // shows.
  const short = (text: string | null) => hex(digest(bytesOf(text!))).slice(0, 16)
  const [byLink, byCode] = await Promise.all([
    pairingKeysOf({ kind: 'qr', secret: KEY }),
    pairingKeysOf(parsePairingInput('abcd-efgh')!),
  ])
  const recovery = await recoveryKeysOf('0123456789ABCDEFGHJKMNPYN')
  expect({
    rid: keys.rid('l'),
    record: short(keys.encryptRecord('rid', bodyUnder('1'), NONCE)),
    draft: short(keys.sealDraft(bodyUnder('1'), origin, NONCE)),
    name: short(keys.encryptName('책상', 'd', NONCE)),
    stats: keys.statsUserId(0),
    link: byLink.codeHash,
    code: byCode.codeHash,
    digits: confirmDigits(byLink, { gid: 'g', pairingId: 'p', deviceId: 'd', nonce: 'n' }),
    forPairing: short(keys.wrap(byLink.wrapKey, labels.pair, 'g', NONCE)),
    recovery: [recovery.recoveryId, recovery.authHash],
    forRecovery: short(keys.wrap(recovery.wrapKey, labels.recovery, 'g', NONCE)),
  }).toEqual({
    code: 'QiNtcFUXWdIDdVeqFJaPvh1LjckgoirWEKTPcroIyek',
    digits: '0943',
    draft: '92298ce792f06555',
    forPairing: 'd1e713caf00baf12',
    forRecovery: 'fcaf43593ee22e6c',
    link: 'tz4wSiyj0B047ZX_ApXsaehuL6MYZfkk5f8SggOOesk',
    name: '79d0934e065cbbed',
    record: 'c1b7c2d5576e12e4',
    recovery: ['vqoVLKCu5tsXxYQbGQ-7q8Z7eRc5mEgTXAmQJ62w9Iw', '3xgZMhKtEUtnQOSnPrGrg6fSTJbx4N6pXHft6cso1Ec'],
    rid: 'cMfbLsPUO2Od6MXot6lo6oQD2LQdJrU8kHUMXVWmw20',
    stats: '2bd12dd13e9963263a9e7bd16954dbb8',
  })
})

test('a record opens only whole, under its own id, and in a version that is known', async () => {
  const rid = keys.rid(DAY)
  const sealed = keys.encryptRecord(rid, body)
  expect(keys.decryptRecord(rid, sealed)).toEqual(body)
  // Without a given nonce each call draws a new one, so the same body never has to give the same
  // text.
  expect(keys.encryptRecord(rid, body)).not.toBe(sealed)

  const packed = (bytes: Uint8Array, size = bytes.length) => {
    const zipped = gzipSync(bytes)
    // A gzip text ends with the length of what it unpacks to, in four bytes, lowest first. They
    // are overwritten before sealing, so the seal holds and only the declared size is wrong.
    new DataView(zipped.buffer).setUint32(zipped.length - 4, size, true)
    return toBase64Url(seal(deriveSubkey(KEY, 1, 'QuSync01'), zipped, rid))
  }
  const text = bytesOf(JSON.stringify(body))
  const bytes = fromBase64Url(sealed)
  // `changed` flips a bit of byte 30, the sixth of the ciphertext, which starts at 1 + 24 = 25.
  // `cut` leaves 40 bytes where version, nonce and tag alone need 41. `moved` is bound to another
  // id. The others are sealed correctly under this id, so they must be refused for what is inside.
  const refused = {
    changed: toBase64Url(bytes.with(30, bytes[30]! ^ 1)),
    cut: toBase64Url(bytes.subarray(0, 40)),
    moved: keys.encryptRecord(keys.rid('l'), body),
    'another key inside': keys.encryptRecord(rid, { ...body, k: 'l' }),
    'declared huge': packed(text, 32 * 2 ** 20 + 1),
    'declared longer': packed(text, text.length + 1),
    'declared shorter': packed(text, text.length - 1),
    'no UTF-8': packed(text.with(text.indexOf(0xeb), 0xff)),
  }
  // With the true size the same packing opens, so the refusals below come from what each case
  // changes and not from `packed` itself.
  expect(keys.decryptRecord(rid, packed(text))).toEqual(body)
  for (const [name, ct] of Object.entries(refused)) {
    expect(() => keys.decryptRecord(rid, ct), name).toThrow(CryptoError)
    // The batch does not reject: the error stands in the place of its record, so one bad record
    // cannot cost the others.
    const [open] = await keys.decryptRecords([[rid, ct]])
    expect(open, name).toThrow(CryptoError)
  }
  // A worker packs by other means.
  const [beside] = await workerTasks.seal({ bodies: deriveSubkey(KEY, 1, 'QuSync01'), ids: KEY }, [
    [rid, JSON.stringify(body)],
  ])
  // Both ways of packing must stay readable to the same `decryptRecord`, though their bytes may
  // differ.
  expect(keys.decryptRecord(rid, beside!)).toEqual(body)
  const later = keys.encryptRecord(rid, { ...body, v: 2 })
  // The seal holds here and only the version is unknown, which has an error class of its own:
  // thrown for one record, returned in its place by the batch.
  expect(() => keys.decryptRecord(rid, later)).toThrow(RecordVersionError)
  expect((await keys.decryptRecords([[rid, later]]))[0]).toThrow(RecordVersionError)
})

test('a draft opens only for its sender and stamp, and can neither delete nor touch the shelf', () => {
  const sealed = keys.sealDraft(body, origin)!
  // 396 base64url characters are 297 bytes. Less 41 for version, nonce and tag, that is 256 bytes
  // of content, while the body's JSON has 135.
  expect([sealed.length, keys.openDraft(sealed, origin)]).toEqual([396, body])
  // One part of the origin is replaced at a time, which shows that each of the three is bound by
  // itself.
  for (const other of [{ from: 'e' }, { q: 'r' }, { gid: 'h' }])
    expect(() => keys.openDraft(sealed, { ...origin, ...other })).toThrow(CryptoError)
  // `sealDraft` seals these without complaint, so the refusal has to come from `openDraft` on the
  // receiving side.
  for (const wrong of [{ s: { x: STAMP } }, { k: `b/${BOOK}` }, { k: `p/${BOOK}` }, { v: 2 }])
    expect(() => keys.openDraft(keys.sealDraft({ ...body, ...wrong }, origin)!, origin)).toThrow(CryptoError)
  // The longest text that fits, and one letter more. Too long a draft gives null and no error, so
  // callers must check for it.
  expect([23_550, 23_551].map((length) => keys.sealDraft('a'.repeat(length), origin) !== null)).toEqual([true, false])
})

test("a device's name is cut between characters, and opens only as that device's", () => {
  // The leading space goes and 40 characters stay, 1 + 39 × 3 = 118 bytes in UTF-8. Under another
  // device's id the name is null instead of an error.
  const sealed = keys.encryptName(` a${'가'.repeat(50)}`, 'd')
  expect([keys.decryptName(sealed, 'd'), keys.decryptName(sealed, 'e')]).toEqual([`a${'가'.repeat(39)}`, null])
})
