/*
 * Drives the updater against a local publisher, from the check of the feed to the launch of the
 * installer. Each test changes one thing the publisher sends or the system reports, then compares
 * the updater's state, the files left in its folder and what was launched. The clock is set by
 * hand, so a silent minute takes no real one.
 */
import { randomBytes } from 'node:crypto'
import { writeFile } from 'node:fs/promises'
import { expect, onTestFinished, test, vi } from 'vitest'
import { publish, type Publishing } from './testing.ts'

async function published(how?: Publishing) {
  // Warnings are kept out of the output of the tests, and the spy is removed even when closing the
  // publisher fails.
  const warned = vi.spyOn(console, 'warn').mockImplementation(() => {})
  const publisher = await publish(randomBytes(300_000), how)
  onTestFinished(() => publisher.end().finally(() => warned.mockRestore()))
  return { ...publisher, updater: publisher.start() }
}

test('an update is fetched once, installed silently at the end, and the program comes back only when that was asked', async () => {
  const { updater, start, seen, files } = await published()
  expect(updater.install()).toBe(false)
  // Two checks at once share one run: the requests below show a single feed and a single installer
  // for both.
  expect(await Promise.all([updater.check(), updater.check()])).toEqual(
    Array(2).fill({ state: 'ready', version: '1.10.0' }),
  )
  expect(seen.states).toEqual(['checking', 'available', 'downloading', 'ready'])
  await updater.installAtEnd()

  // A second updater on the same folder stands for the next run. It asks for the feed again, but
  // takes the installer that already lies there.
  const nextRun = start()
  await nextRun.check()
  // Asking to install ends the program and adds /RUN to the launch. The first updater was never
  // asked, so its launch has /S alone.
  expect(nextRun.install()).toBe(true)
  await nextRun.installAtEnd()
  const [file] = await files()
  expect(seen).toMatchObject({
    requests: ['/win/update.json', '/win/new.exe', '/win/update.json'],
    quits: 1,
    launched: [
      [file, '/S'],
      [file, '/S', '/RUN'],
    ],
  })
})

// The last case has a higher middle part, 20 against 9, but the lower first part decides before
// it.
test.each(['1.9.3', '1.9.2', '0.20.0'])('version %s is no update', async (version) => {
  const { updater, seen } = await published({ feed: { version } })
  expect([await updater.check(), seen.requests]).toEqual([{ state: 'none' }, ['/win/update.json']])
})

// The notes of 70,000 characters are over mostFeedBytes, which is 65,536, and 300,000 bytes
// outgrow a size of 1000. The installer without its first byte fails by what it is, not by a
// broken connection.
test.each<[string, Publishing, RegExp]>([
  ['a feed that is no JSON', { feed: '<html>' }, /JSON/],
  ['a feed that is too long', { feed: { notes: 'x'.repeat(70_000) } }, /more than/],
  ['a feed that names a path', { feed: { file: '../new.exe' } }, /no release/],
  ['a feed that names another server', { feed: { file: '//localhost/new.exe' } }, /no release/],
  ['a version that is a path', { feed: { version: '2.0.0/../..' } }, /no release/],
  ['an installer that is missing', { feed: { file: 'other.exe' } }, /404/],
  ['an installer that outgrows its size', { feed: { size: 1000 } }, /more than/],
  ['an installer that ends early', { send: (to, bytes) => to.end(bytes.subarray(1)) }, /not the one/],
  ['other bytes', { send: (to, bytes) => to.end(Buffer.alloc(bytes.length)) }, /not the one/],
  ['a connection that breaks', { send: (to, bytes) => to.write(bytes.subarray(9), () => to.destroy()) }, /./],
  [
    'no signature',
    { signatureOf: async () => ({ refused: 0x800b0100 }) },
    /^ERR_UPDATER_INVALID_SIGNATURE: 0x800B0100/,
  ],
  ['another signer', { signatureOf: async () => ({ signer: 'The Makers 2' }) }, /^ERR_UPDATER_INVALID_SIGNATURE/],
  ['a check that cannot run', { signatureOf: () => Promise.reject(new Error('no')) }, /^Get-AuthenticodeSignature/],
])('%s is an error, and leaves nothing to install', async (_, how, message) => {
  const { updater, seen, files } = await published(how)
  expect(await updater.check()).toEqual({ state: 'error', message: expect.stringMatching(message) })
  await updater.installAtEnd()
  expect([updater.install(), await files(), seen.launched]).toEqual([false, [], []])
})

test('a server that falls silent is given up', async () => {
  // One byte is sent and the answer never ended, so the next read waits until the clock gives it
  // up.
  const { updater, clock, seen, files } = await published({ send: (to) => to.write('x') })
  void updater.check()
  await expect.poll(() => seen.states).toContain('downloading')
  // Time passes anew with every look, because the wait for the next piece may begin only after the
  // first look.
  await expect.poll(() => (clock.pass(60_000), updater.status().state)).toBe('error')
  expect(await files()).toEqual([])
})

test('an installer that was changed while it waited is not started, and the old program comes back', async () => {
  const { updater, seen, files } = await published()
  await updater.check()
  // The new bytes have the same length, so the size cannot give the change away.
  await writeFile((await files())[0]!, randomBytes(300_000))
  updater.install()
  await updater.installAtEnd()
  // The restart is counted because install was called: the user expects the program back, though
  // no installer brings it.
  expect([seen.launched, await files(), seen.restarts]).toEqual([[], [], 1])
})
