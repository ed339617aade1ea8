/*
 * Claims a temporary data folder over the real socket. A second claim passes its arguments to the
 * listener of the first and gets null, and of eight claims that meet the socket of a killed
 * process exactly one wins. The table at the end checks the form of a link with linkFromArgs and
 * handedOverArgs alone.
 */
import { spawnSync } from 'node:child_process'
import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { DataFolder } from '../data/folder.ts'
import { claimInstance } from './instance.ts'
import { handedOverArgs, linkFromArgs } from './switches.ts'

const link = `quillmoor://plan/${'a'.repeat(22)}`
let folder: DataFolder

beforeEach(async () => {
  folder = new DataFolder(await mkdtemp(join(tmpdir(), 'instance-')))
  folder.ensure()
})
afterEach(() => rm(folder.root, { recursive: true, force: true }))

test('a second start hands its link to the first and ends', async () => {
  const first = await claimInstance(folder, [])
  const heard = vi.fn(() => true)
  first!.onOpened(heard)
  // The debugging switch is dropped before anything is sent. The listener returns true, so the
  // claim ends with null instead of asking again.
  expect(await claimInstance(folder, ['--tour', '--remote-debugging-port=1', link])).toBe(null)
  expect(heard.mock.calls).toEqual([[['--tour', link]]])
  await first!.release()
  const next = await claimInstance(folder, [])
  expect(next).not.toBe(null)
  await next!.release()
})

test('after a killed host one of the next starts takes its place', async () => {
  const socket = join(folder.session, 'host.sock')
  spawnSync(process.execPath, [
    '-e',
    `require('node:net').createServer().listen(${JSON.stringify(socket)}, () => process.kill(process.pid, 'SIGKILL'))`,
  ])
  const start = async () => {
    const instance = await claimInstance(folder, [])
    // The winner needs a listener that says true: without one the other seven would hear "not now"
    // and ask again without end.
    instance?.onOpened(() => true)
    return instance
  }
  const starts = await Promise.all(Array.from({ length: 8 }, start))
  const running = starts.filter((instance) => instance !== null)
  expect(running).toHaveLength(1)
  await running[0]!.release()
})

test.each([
  [`  ${link}/return  `, true],
  ['quillmoor://plan/p/school-1/?s=1&x=%20', true],
  [`${link}x`, false],
  ['quillmoor://plan/p/Upper', false],
  [`${link}?q=<script>`, false],
  [`https://plan/${'a'.repeat(22)}`, false],
])('"%s" is the link of a plan: %s', (text, isLink) => {
  expect(linkFromArgs([text])).toBe(isLink ? text.trim() : null)
  // The switch --snap is never handed over, so the length counts the link alone.
  expect(handedOverArgs([text, '--snap'])).toHaveLength(isLink ? 1 : 0)
})
