// npm run phone -- <folder>: builds the phone app's web side and opens it over the stand-in for its shell.
import { join } from 'node:path'
import { giveUp, prepare, projectFolder } from './prepare.mjs'

const [folder] = process.argv.slice(2)
if (!folder) giveUp("Name a folder for the phone's files: npm run phone -- <folder>")
prepare()
process.chdir(projectFolder)
const { buildPhone } = await import('./build-phone.mjs')
await buildPhone().catch((error) => giveUp(`The program could not be built: ${error.message}`))
const { runnerImport } = await import('vite')
const { module } = await runnerImport(join(projectFolder, 'tests/phone/terminal.ts'), { logLevel: 'warn' })
await module.playPhone(folder).catch((error) => giveUp(error.message))
process.exit(0)
