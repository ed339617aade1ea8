// What people type and read: codes, addresses, and the state of sync.
import { randomBytes } from 'node:crypto'
import { expect, test } from 'vitest'
import { fromBase64Url, toBase64Url } from './base64url.ts'
import * as codes from './codes.ts'
import { cleanDeviceName, suggestDeviceName } from './device-names.ts'
import { backupFailureText, syncErrorText } from './error-texts.ts'
import { chooseSyncServer, normalizeServerUrl } from './server-choice.ts'
import { relativeSyncTime, syncShellStatus, syncStatusText } from './status-texts.ts'
import { INITIAL_SYNC_VIEW, type SyncView } from './view.ts'
import { syncWarningText, tooLargeWarning, vanishedWarning } from './warning-texts.ts'

// Checks the texts of sync from the encoding of bytes up to the names of devices. Many tests run a
// list of inputs through a function and compare the whole list of results, so an input and its
// answer are tied by position alone. The time is handed in as `now`, which keeps the told times
// independent of the day the tests run.
test('bytes have one text, and no other is read', () => {
  // Lengths 0 to 3 meet each remainder by three, on which the end of a base64 text depends.
  for (const length of [0, 1, 2, 3, 32, 20_000]) {
    const bytes = randomBytes(length)
    expect(toBase64Url(bytes)).toBe(bytes.toString('base64url'))
    expect(bytes.equals(fromBase64Url(bytes.toString('base64url')))).toBe(true)
  }
  // 'QQ' is the one text for its byte: 'QR' differs only in leftover bits that must be zero. 'Q'
  // is too short for a byte, 'QQ==' is padded, and the last has a symbol outside the alphabet.
  for (const text of ['QR', 'Q', 'QQ==', 'Q가']) expect(() => fromBase64Url(text)).toThrow()
})

test('a recovery code is the same however it is typed, and every slip of one symbol shows', () => {
  // In place of chance, the bytes count up from 224, a multiple of 32, so the symbols run in order
  // from 0 to P before the closing YS.
  const code = codes.newRecoveryCode((count) => Uint8Array.from({ length: count }, (_, at) => 224 + at))
  expect(code).toBe('01234-56789-ABCDE-FGHJK-MNPYS')
  const canonical = code.replaceAll('-', '')
  expect(
    codes.canonicalRecoveryCode(code.toLowerCase().replace('0', 'o').replace('1', 'l').replaceAll('-', ' – ')),
  ).toBe(canonical)
  // The code holds no Z, so each of the 25 replacements is a real change, also in the closing
  // symbols.
  for (let at = 0; at < 25; at++)
    expect(codes.checkRecoveryCode(`${canonical.slice(0, at)}Z${canonical.slice(at + 1)}`)).toBe('checksum')
  // In turn: no symbol at all, one too many, a U, which no code may hold, and two swapped
  // neighbours.
  const typed = ['-', `${code}0`, code.replace('A', 'U'), code.replace('AB', 'BA')]
  expect(typed.map(codes.checkRecoveryCode)).toEqual(['short', 'long', 'invalid-char', 'checksum'])
})

test('pairing codes and links are found in what was typed or pasted', () => {
  expect(['abcd efgh', 'abcd\u2011efgh', 'ABCD-EFG', 'ABCD.EFGH'].map(codes.canonicalPairingCode)).toEqual([
    'ABCDEFGH',
    'ABCDEFGH',
    null,
    null,
  ])
  // Formatting works on half-typed input: a U is dropped, and what goes beyond eight symbols is
  // cut off.
  expect(['abcd', 'abcde', 'UUUU1234ab', 'abcd-efgh-ij'].map(codes.formatJoinCode)).toEqual([
    'ABCD',
    'ABCD-E',
    '1234-AB',
    'ABCD-EFGH',
  ])
  // Exactly 43 symbols follow the prefix. The full stop after the link is left out, a 44th symbol
  // spoils it, and so does a prefix in lower case.
  const link = codes.QR_PREFIX + 'a'.repeat(43)
  expect([`see ${link}.`, `${link}a`, link.toLowerCase()].map(codes.findPairingLink)).toEqual([link, null, null])
})

test('only an origin is a server, and only the one that the window may reach is chosen', () => {
  const wrong = [
    'http://sync.example',
    'https://a.example/v1',
    'https://u:p@a.example',
    'https://a.example?x',
    'ftp://a.example',
    'https://*',
    'https://a;b',
    '',
  ]
  // `filter` keeps what normalizes to a non-empty text, so an empty list means that each address
  // was refused.
  expect(wrong.filter(normalizeServerUrl)).toEqual([])
  // Plain http passes for the loopback address, though it was refused for a named host above.
  // Spaces, capitals, the default port and the closing slash go.
  expect([' https://A.example:443/ ', 'http://[::1]:8'].map(normalizeServerUrl)).toEqual([
    'https://a.example',
    'http://[::1]:8',
  ])
  // The unusable override is passed over. The environment's address wins over the equal one of the
  // build, and the group's differing address is reported as ignored.
  const choice = chooseSyncServer({
    groupUrl: 'https://other.example',
    override: 'nonsense',
    envUrl: 'http://localhost:8/',
    buildUrl: 'http://localhost:8',
  })
  expect(choice).toEqual({
    url: 'http://localhost:8',
    source: 'env',
    ignored: { url: 'https://other.example', reason: expect.stringContaining('QUILLMOOR_SYNC_URL') },
  })
})

/**
 * Built from local parts, as are the calendar days below, so the test holds in any time zone.
 * Month 2 is March.
 */
const now = new Date(2026, 2, 10, 12).getTime()
/**
 * A time slightly ahead still counts as just now, and 3580 seconds read as 60 minutes. Beyond that
 * the calendar day decides, and the year shows only when it is another one.
 */
const ago: [time: number, text: string][] = [
  [now + 30_000, '방금'],
  [now - 45_000, '1분 전'],
  [now - 3_580_000, '60분 전'],
  [new Date(2026, 2, 10, 0, 5).getTime(), '오늘 오전 12:05'],
  [new Date(2026, 2, 9, 15, 5).getTime(), '어제 오후 3:05'],
  [new Date(2026, 0, 2, 12).getTime(), '1월 2일 오후 12:00'],
  [new Date(2025, 2, 10).getTime(), '2025년 3월 10일'],
]
test('a past time is told as a person would', () =>
  expect(ago.map(([time]) => relativeSyncTime(time, now))).toEqual(ago.map(([, text]) => text)))

const signs: [Partial<SyncView>, [tone: string, attention: boolean, spoken: string] | null][] = [
  [{ inGroup: false }, null],
  [{ inGroup: false, credsProblem: 'unreadable' }, ['warn', true, '동기화: 이 컴퓨터의 동기화 열쇠를 열 수 없어요']],
  [{ recoveryPending: true, lastSyncAt: now }, ['warn', true, '동기화: 동기화됨 · 방금 · 복구 코드를 확인해 주세요']],
  [{ state: 'offline', pending: 3 }, ['offline', false, '동기화: 오프라인 · 기다리는 기록 3개']],
]
test('the sign beside the settings asks for attention only where there is something to do', () => {
  // Each row overrides a ready, idle view in a group, so it names only what differs.
  const shown = signs.map(([view]) =>
    syncShellStatus({ ...INITIAL_SYNC_VIEW, ready: true, inGroup: true, state: 'idle', ...view }, now),
  )
  // Compares by the order of the properties, so reordering or adding one in the status breaks this
  // test.
  expect(shown.map((status) => status && Object.values(status))).toEqual(signs.map(([, sign]) => sign))
})

test('nobody is told to wait for a server that this start may not speak to', () => {
  const server = { url: 'http://localhost:8', override: '' }
  const ignored = { url: 'http://localhost:7', reason: 'another address' }
  const stuck = { ...INITIAL_SYNC_VIEW, inGroup: true, state: 'error', error: 'another server', pending: 0 } as const
  // Only with an ignored address is the promise to try again left out.
  const details = [
    { ...server, source: 'env', ignored } as const,
    { ...server, source: 'group', ignored: null } as const,
  ].map((chosen) => syncStatusText({ ...stuck, server: chosen }, now).detail)
  expect(details).toEqual(['another server', 'another server 저절로 다시 해 볼게요.'])
})

test('failures and warnings are told in words that fit the place', () => {
  // 61 seconds are told as two minutes: rounding down would send the person back too early.
  expect(syncErrorText('rate-limited', 'from the server', 'join', 61)).toContain('2분 동안')
  // 'constructor' is a name every plain object inherits; it must not pass for a known code.
  expect([syncErrorText('constructor', 'as given'), syncErrorText(undefined)]).toEqual([
    'as given',
    '잘 되지 않았어요. 잠시 뒤 다시 해 주세요.',
  ])
  expect(
    [{ code: 'EDQUOT' }, new Error('EACCES')].map((error) => backupFailureText(error).includes('저장 공간')),
  ).toEqual([true, false])
  // Stickers take the title of pads. The empty namespace and a vanished photo have no row, so both
  // get the general title of their code.
  const warnings = [
    tooLargeWarning('deco-2026-03'),
    tooLargeWarning(''),
    vanishedWarning('pad-2026-03', 20),
    vanishedWarning('photo', 20),
  ]
  expect(warnings.map((warning) => syncWarningText(warning).title)).toEqual([
    '메모지 · 스티커 기록이 너무 커요',
    '하루 기록 하나가 너무 커요',
    '메모지를 되살렸어요',
    '반복 할 일 기록을 되살렸어요',
  ])
})

test('a device is named after its owner, else its host, else its kind', () => {
  const infos = [
    { username: 'mina' },
    { username: 'Admin', hostname: 'studio.local' },
    { username: 'user', hostname: 'DESKTOP-4F7K2QX' },
  ]
  // 'Admin' and 'user' are passed over as owners, and so is the 'DESKTOP-' host; 'studio.local'
  // loses its ending.
  expect(infos.map((info) => suggestDeviceName(info, 'Windows'))).toEqual(['mina의 PC', 'studio', 'Windows PC'])
  expect(suggestDeviceName({ username: 'user' }, 'Linux')).toBe('Linux PC')
  // The limit is 40 whole characters: 'a', one space and 38 emoji, though each emoji takes two
  // UTF-16 units.
  expect(cleanDeviceName(` a\t\n${'😀'.repeat(50)}`)).toBe(`a ${'😀'.repeat(38)}`)
})
