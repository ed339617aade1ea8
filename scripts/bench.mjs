// npm run bench: measures how long things take in planners of 1, 3 and 10 full years. `npm run bench -- store window` runs
// only these subjects. A missed goal is printed, and fails nothing.
import { join } from 'node:path'
import { pathToFileURL } from 'node:url'
import { giveUp, prepare, projectFolder } from './prepare.mjs'

prepare()
process.chdir(projectFolder)
const { buildPhone } = await import('./build-phone.mjs')
await buildPhone()
const { build } = await import('vite')
const outDir = join(projectFolder, 'dist', 'bench')
await build({
  configFile: false,
  logLevel: 'warn',
  root: projectFolder,
  publicDir: false,
  build: {
    ssr: join(projectFolder, 'tests/bench/run.ts'),
    outDir,
    emptyOutDir: true,
    target: 'node20',
    rolldownOptions: { output: { entryFileNames: 'bench.mjs' } },
  },
})
const { runBenches } = await import(pathToFileURL(join(outDir, 'bench.mjs')).href)
await runBenches(process.argv.slice(2)).catch((error) => giveUp(error.message))
