import { expect, test } from 'vitest'
import { withFileNames } from './browser.ts'

const cases: [name: string, locale: Record<string, string>, changed: boolean][] = [
  ['no locale', {}, true],
  ['the plain one', { LANG: 'ko_KR.UTF-8', LC_ALL: 'C' }, true],
  ['one that is not installed', { LANG: 'xx_XX.UTF-8' }, true],
  ['one of which only a part is installed', { LANG: 'xx_XX.UTF-8', LC_CTYPE: 'C.UTF-8' }, true],
  ['one that is installed', { LANG: 'C.UTF-8' }, false],
]
for (const [name, locale, changed] of cases)
  test.runIf(process.platform === 'linux')(
    `with ${name} the browser ${changed ? 'gets one that can name every file' : 'keeps it'}`,
    async () => {
      const env = { PATH: process.env.PATH, ...locale }
      expect(await withFileNames(env)).toEqual(changed ? { ...env, LC_ALL: 'C.UTF-8' } : env)
    },
  )
