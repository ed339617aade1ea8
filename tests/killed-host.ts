// A host that writes without a pause until somebody kills it. The windows are recorded ones, all else is the real program.
import { createRecordedDesktop } from '../src/host/desktop/recorded.ts'
import { runHost } from '../src/host/main.ts'
import { systemClock } from '../src/host/start/clock.ts'

export const ids = ['0B1C2D3E-0000-4000-8000-00000000000A', '0B1C2D3E-0000-4000-8000-00000000000B']

/** Every text that is ever sent, by its number: short ones and long ones. */
export function plannerText(number: number): string {
  const note = `${number} `.repeat((number * 7919) % 60_000)
  return JSON.stringify({ days: {}, weeks: {}, prefs: {}, ext: { test: { note: { number, note } } } })
}

export function libraryText(number: number): string {
  const book = {
    id: ids[0],
    name: `${number}`,
    start: '2026-01-01T00:00:00Z',
    created: '2026-01-01T00:00:00Z',
    cover: 0,
  }
  return JSON.stringify({ books: [book], sampleSeeded: true })
}

export async function writeForever(dataFolder: string, first: number): Promise<void> {
  const desktop = createRecordedDesktop()
  await runHost({ dataFolder, args: [], env: {}, clock: systemClock, startDesktop: async () => desktop })
  const window = desktop.windows.all()[0]!
  for (let number = first; ; number++) {
    await Promise.all([
      ...ids.map((id) => window.call('storage.writeBook', id, plannerText(number))),
      window.call('storage.writeLibrary', libraryText(number)),
    ])
    if (number === first) process.stdout.write('writing\n')
  }
}

if (process.argv[2] === 'write') {
  // A test that is given up must not leave it writing.
  process.stdin.on('close', () => process.exit(1)).resume()
  await writeForever(process.argv[3]!, Number(process.argv[4]))
}
