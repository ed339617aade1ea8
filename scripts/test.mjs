// npm test: every check and every test, counted in one last line. `npm test -- src/core/texts` runs only the tests there.
import { spawn } from 'node:child_process'
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { prepare, projectFolder } from './prepare.mjs'

prepare()
const wanted = process.argv.slice(2)

const checks = [
  ['types', 'typescript', 'tsc', '--noEmit'],
  ['types of what host and views share', 'typescript', 'tsc', '-p', 'tsconfig.core.json'],
  ['types of the services, without Node and document', 'typescript', 'tsc', '-p', 'tsconfig.services.json'],
  ['lint and import directions', 'oxlint', 'oxlint'],
  ['format', 'oxfmt', 'oxfmt', '--check', 'src', 'scripts', 'tests'],
]

/**
 * The checks start here as child processes and run on while the tests run in this process. Naming
 * tests on the command line leaves the checks out.
 */
const results = wanted.length > 0 ? [] : checks.map(runCheck)
const count = await runTests()
// Awaited in the order of `checks`, so the report keeps that order whichever ends first.
for (const result of await Promise.all(results)) {
  count[result.passed ? 'passed' : 'failed']++
  console.log(`${result.passed ? ' ✓' : ' ✗'} ${result.name}`)
  if (!result.passed) console.log(result.output)
}
console.log(`${count.passed} passed, ${count.failed} failed${count.skipped > 0 ? `, ${count.skipped} skipped` : ''}`)
// A run in which nothing passed fails too: a filter that matches no test gives 0 passed, 0 failed
// and exit code 1.
process.exit(count.failed > 0 || count.passed === 0 ? 1 : 0)

function runCheck([name, pkg, program, ...words]) {
  const folder = join(projectFolder, 'node_modules', pkg)
  // `bin` is either one path or a map from program names to paths. Starting that file with the
  // running Node needs no shell.
  const { bin } = JSON.parse(readFileSync(join(folder, 'package.json'), 'utf8'))
  const file = join(folder, typeof bin === 'string' ? bin : bin[program])
  const child = spawn(process.execPath, [file, ...words], { cwd: projectFolder })
  let output = ''
  for (const stream of [child.stdout, child.stderr]) stream.on('data', (text) => (output += text))
  // `close` comes after both streams have ended, so `output` is complete. A check ended by a
  // signal has the code null and counts as failed.
  return new Promise((done) => child.on('close', (code) => done({ name, passed: code === 0, output })))
}

async function runTests() {
  const { startVitest } = await import('vitest/node')
  process.chdir(projectFolder)
  const vitest = await startVitest('test', wanted, { watch: false, run: true, passWithNoTests: true })
  // The keys are the states a test result can have; errors outside of any test count as failures
  // from the start.
  const count = { passed: 0, failed: vitest.state.getUnhandledErrors().length, skipped: 0, pending: 0 }
  for (const module of vitest.state.getTestModules()) {
    const before = count.failed
    for (const test of module.children.allTests()) count[test.result().state]++
    // A file that could not be loaded has no tests, yet it failed.
    if (module.state() === 'failed' && count.failed === before) count.failed++
  }
  await vitest.close()
  return count
}
