// The linter's own rules are proved with files that break them.
import { execFile } from 'node:child_process'
import { cpSync, mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { dirname, join } from 'node:path'
import { expect, test } from 'vitest'

/**
 * Each row is a path below src, the text written there and a part of the message expected. With
 * null the file must draw no complaint at all, which proves that a rule does not reach too far. A
 * new rule needs both kinds of row: 'services/host.ts' is refused for importing the host, while
 * 'services/allowed.test.ts' may do the same.
 */
const files: [file: string, text: string, complaint: string | null][] = [
  ['core/dates/allowed.ts', "import '../ids/ids.ts'", null],
  ['core/dates/node.ts', "import 'node:fs'", 'core runs in views too'],
  ['paper/node.ts', "import 'node:fs'", 'paper runs in views too'],
  ['ui/node.ts', "import 'path'", 'ui runs in views too'],
  ['host/node.ts', "import 'node:fs'", null],
  ['core/dates/react.ts', "import 'react'", 'core runs in the host too'],
  ['host/document.ts', 'export const title = () => document.title', "use of 'document'"],
  ['host/own-window.ts', 'export const title = (window: { title: string }) => window.title', null],
  [
    'store/unawaited.ts',
    'const save = async () => true\nexport function close() { save() }',
    'Promises must be awaited',
  ],
  [
    'store/always.ts',
    'const save = async () => true\nexport const close = () => (save() ? 1 : 0)',
    'non-Promise value',
  ],
  [
    'ui/hook.ts',
    'declare function useDay(): string\nexport const useIf = (on: boolean) => on && useDay()',
    'called conditionally',
  ],
  ['core/dates/up.ts', "import '../../bridge/contract.ts'", 'core may not import from bridge'],
  ['bridge/up.ts', "export * from '../store/store.ts'", 'bridge may not import from store'],
  ['services/node.ts', "import 'node:fs'", 'may not use Node'],
  ['services/host.ts', "import '../host/main.ts'", 'services may not import from host'],
  ['services/allowed.test.ts', "import '../host/main.ts'", null],
  ['store/services.ts', "import '../services/clock.ts'", 'store may not import from services'],
  ['views/services.ts', "import '../services/clock.ts'", 'views may not import from services'],
  ['devices/allowed.ts', "import '../services/clock.ts'", null],
  ['host/views.ts', "import '../ui/icon.tsx'", 'host may not import from ui'],
  ['host/data/allowed.ts', "import '../../core/ids.ts'", null],
  ['store/host.ts', "import '../host/main.ts'", 'store may not import from host'],
  ['ui/up.ts', "import '../paper/page.tsx'", 'ui may not import from paper'],
  ['paper/up.ts', "export { turn } from '../book/turn.ts'", 'paper may not import from book'],
  ['book/beside.ts', "import '../sync/engine.ts'", 'book may not import from sync'],
  ['print/up.ts', "export const open = () => import('../devices/phone.tsx')", 'print may not import from devices'],
  ['devices/up.ts', "import '../views/main.tsx'", 'devices may not import from views'],
  ['views/host.ts', "import '../host/main.ts'", 'views may not import from host'],
  ['views/allowed.ts', "import '../devices/phone.tsx'", null],
  ['core/ring/a.ts', "import { b } from './b.ts'\nexport const a = () => b", 'Dependency cycle'],
  ['core/ring/b.ts', "import { a } from './a.ts'\nexport const b = () => a", 'Dependency cycle'],
]

// All cases are written into one temporary project and linted in a single run, and the complaints
// are then sorted back to their files. Paths to the settings and to the linter are relative, so
// the test has to run from the root of the project.
test('what breaks a rule of the project is refused, and nothing else', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'quillmoor-lint-'))
  try {
    // Rules for single folders count from where the settings lie.
    for (const name of ['.oxlintrc.json', 'scripts/lint']) cpSync(name, join(folder, name), { recursive: true })
    // Every file has to be there before the linter starts, because the two in core/ring import
    // each other and form a cycle only together. The other rows import modules that are not
    // written here, so their rules must judge by the path alone.
    for (const [file, text] of files) {
      const path = join(folder, 'src', file)
      mkdirSync(dirname(path), { recursive: true })
      writeFileSync(path, `${text}\n`)
    }
    // The linter exits with an error code when it finds something to refuse, which is the normal
    // case here. The error is therefore ignored and only the printed text counts; if that is not
    // JSON, parsing it fails the test.
    const output = await new Promise<string>((done) =>
      execFile(
        process.execPath,
        ['node_modules/oxlint/bin/oxlint', '-c', join(folder, '.oxlintrc.json'), '--format=json', folder],
        (_, text) => done(text),
      ),
    )
    const complaints: { filename: string; message: string }[] = JSON.parse(output).diagnostics
    // Each case becomes a pair of its path and whether it went as expected, so a failure shows the
    // paths concerned and not just a bare false.
    const found = files.map(([file, , expected]) => {
      // Comparing the end of the name leaves out the temporary folder, whose name differs from run
      // to run.
      const messages = complaints.filter((each) => each.filename.endsWith(`src/${file}`)).map((each) => each.message)
      // A refused file needs one message that contains the expected part, and further messages do
      // not matter. An allowed file fails with any message, whichever rule it comes from.
      return [file, expected === null ? messages.length === 0 : messages.some((each) => each.includes(expected))]
    })
    expect(found).toEqual(files.map(([file]) => [file, true]))
  } finally {
    // Runs after a failed expectation as well, so no run leaves its folder behind.
    rmSync(folder, { recursive: true })
  }
})
