/*
 * Runs a small shell script in the browser's place, with the environment and leading command that
 * `withFileNames` returns, and compares the LC_ALL it receives.
 */
import { execFileSync } from 'node:child_process'
import { expect, test } from 'vitest'
import { withFileNames } from './browser.ts'

const cases: [name: string, locale: Record<string, string>, changed: boolean][] = [
  ['no locale', {}, true],
  ['the plain one', { LANG: 'ko_KR.UTF-8', LC_ALL: 'C' }, true],
  ['one that is not installed', { LANG: 'xx_XX.UTF-8' }, true],
  ['one of which only a part is installed', { LANG: 'xx_XX.UTF-8', LC_CTYPE: 'C.UTF-8' }, true],
  ['one that is installed', { LANG: 'C.UTF-8' }, false],
  ['one that is installed under another name', { LANG: 'C.utf8' }, false],
]
for (const [name, locale, changed] of cases)
  test.runIf(process.platform === 'linux')(
    `with ${name} the browser ${changed ? 'gets one that can name every file' : 'keeps it'}`,
    () => {
      // Nothing but PATH comes from the real environment, so the computer's own locale cannot sway
      // a case. The shell needs PATH to find `locale`.
      const { env, way } = withFileNames({ PATH: process.env.PATH, ...locale })
      const [program, ...words] = [...way, '/bin/sh', '-c', 'printf "$LC_ALL"']
      const seen = execFileSync(program!, words, { env, encoding: 'utf8' })
      expect(seen).toBe(changed ? 'C.UTF-8' : (locale.LC_ALL ?? ''))
    },
  )
