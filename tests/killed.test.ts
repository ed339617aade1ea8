// Whatever moment the program is killed at, each file of the data folder holds its old or its new text, whole.
import { type ChildProcess, spawn } from 'node:child_process'
import { readdirSync, readFileSync, statSync } from 'node:fs'
import { join } from 'node:path'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { build } from 'vite'
import { ids, libraryText, plannerText } from './killed-host.ts'
import { newDataFolder } from './program.ts'

const kills = Number(process.env.KILLS ?? 240)
const atOnce = 6
const built = newDataFolder()
const folders = Array.from({ length: atOnce }, newDataFolder)

beforeAll(() =>
  build({
    configFile: false,
    logLevel: 'error',
    publicDir: false,
    build: { ssr: 'tests/killed-host.ts', outDir: built.path, emptyOutDir: true, target: 'node20' },
  }),
)
afterAll(() => Promise.all([built, ...folders].map((folder) => folder.remove())))

async function writeAndDie(folder: string, first: number): Promise<void> {
  const host = spawn(process.execPath, [join(built.path, 'killed-host.js'), 'write', folder, `${first}`])
  const said = collect(host)
  await new Promise((done) => host.stdout.once('data', done).once('end', done))
  await new Promise((done) => setTimeout(done, Math.random() * 60))
  const ended = new Promise((done) => host.once('exit', (_, signal) => done(signal)))
  host.kill('SIGKILL')
  // It must not have ended by itself before.
  expect([await ended, said()]).toEqual(['SIGKILL', 'writing\n'])
}

function collect(host: ChildProcess): () => string {
  let text = ''
  for (const stream of [host.stdout!, host.stderr!]) stream.on('data', (more) => (text += more))
  return () => text
}

/** The number of the text in a file, which has to be one that was sent. */
function checkFile(path: string): number {
  const text = readFileSync(path, 'utf8')
  const content = JSON.parse(text)
  const number: number = content.ext?.test.note.number ?? Number(content.books?.[0].name)
  const sent = content.ext ? plannerText(number) : libraryText(number)
  expect(text === sent, `${path} holds a text that was never sent`).toBe(true)
  return number
}

test(`after ${kills} kills every file is whole`, async () => {
  await Promise.all(
    folders.map(async ({ path }) => {
      let last = 0
      for (let count = 0; count < kills / atOnce; count++) {
        await writeAndDie(path, last + 1)
        const numbers = [join(path, 'library.json'), ...ids.map((id) => join(path, 'books', `${id}.json`))].map(
          checkFile,
        )
        // What was answered as written before the kill is there.
        expect(Math.min(...numbers)).toBeGreaterThan(last)
        last = Math.max(...numbers)
      }
      for (const name of readdirSync(join(path, 'backups'), { recursive: true }).map(String)) {
        const file = join(path, 'backups', name)
        if (!name.includes('.partial') && statSync(file).isFile()) checkFile(file)
      }
      expect(readdirSync(path).filter((name) => name.includes('unreadable'))).toEqual([])
    }),
  )
})
