// npm run package: makes the installer for Windows and its update feed in release/. `--runtime FOLDER` takes another program than
// Electron's, `--out FOLDER` another place. A command in QUILLMOOR_SIGN is run with each file that is to be signed.
import { execFileSync, execSync, spawnSync } from 'node:child_process'
import { createHash } from 'node:crypto'
import {
  cpSync,
  existsSync,
  mkdirSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  renameSync,
  rmSync,
  writeFileSync,
} from 'node:fs'
import { tmpdir } from 'node:os'
import { dirname, join, resolve, sep } from 'node:path'
import { parseArgs } from 'node:util'
import { fetchElectron } from './electron.mjs'
import { giveUp, hasProgram, installDebianPackages, prepare, projectFolder } from './prepare.mjs'
import { koffiForWindows } from './windows/packages.mjs'

const inProject = (...parts) => join(projectFolder, ...parts)
const { values: given } = parseArgs({ options: { runtime: { type: 'string' }, out: { type: 'string' } } })
const { version, description, windowsAppId } = JSON.parse(readFileSync(inProject('package.json'), 'utf8'))
const icon = inProject('assets', 'icon', 'icon.ico')

prepare()
/**
 * Looked for before anything is copied or built, since the last step cannot do without it.
 */
const makensis = findMakensis()
/**
 * Loaded here and not at the top, because a static import would be evaluated before prepare() has
 * run.
 */
const { buildForElectron, buildWhenChanged } = await import('./build.mjs')
const work = mkdtempSync(join(tmpdir(), 'quillmoor-package-'))
// An exit handler cannot wait for a promise, hence the synchronous removal. It also runs after a
// failure, so the copied runtime does not stay behind.
process.once('exit', () => rmSync(work, { recursive: true, force: true }))
await makeRelease(resolve(given.out ?? inProject('release'))).catch((error) =>
  giveUp(`No installer was made: ${error.message}`),
)

/**
 * The order is fixed: the app goes into a copy of the runtime, the program is renamed and signed,
 * and only then is the folder packed. All this happens in the work folder; `out` is touched only
 * once the installer is finished and signed.
 */
async function makeRelease(out) {
  const forWindows = { ELECTRON_INSTALL_PLATFORM: 'win32', ELECTRON_INSTALL_ARCH: 'x64' }
  const program = join(work, 'program')
  // With `--runtime`, fetchElectron is not called at all. The copy keeps the later renaming and
  // rewriting away from the source folder.
  cpSync(given.runtime ?? dirname(fetchElectron({ env: forWindows })), program, { recursive: true })
  await addApp(program)
  // nameProgram rewrites the file, which would break a signature made earlier.
  sign(await nameProgram(program))

  const file = `Quillmoor-${version}-installer.exe`
  const installer = join(work, file)
  const values = { VERSION: version, APP_ID: windowsAppId, FILES: `${program}${sep}*`, ICON: icon, OUT: installer }
  const defined = Object.entries(values).map(([name, value]) => `-D${name}=${value}`)
  // Started without a shell, so a path with spaces stays one argument. `-WX` turns a warning of
  // NSIS into a failure.
  execFileSync(
    makensis,
    ['-V2', '-WX', '-INPUTCHARSET', 'UTF8', ...defined, inProject('scripts/windows/installer.nsi')],
    {
      stdio: 'inherit',
    },
  )
  // Signing changes the file: its digest is taken afterwards.
  sign(installer)
  // Read once: the same bytes are written, counted and hashed, so the size and digest in the feed
  // fit the file beside it.
  const bytes = readFileSync(installer)
  mkdirSync(out, { recursive: true })
  writeFileSync(join(out, file), bytes)
  const sha512 = createHash('sha512').update(bytes).digest('base64')
  // Written after the installer, so that the feed does not name a file that is not there yet.
  writeFileSync(join(out, 'update.json'), `${JSON.stringify({ version, file, size: bytes.length, sha512 }, null, 2)}\n`)
  console.log(`${join(out, file)}${process.env.QUILLMOOR_SIGN ? '' : ' (not signed)'}`)
}

async function addApp(program) {
  const app = join(program, 'resources', 'app')
  const koffi = koffiForWindows()
  // spawnSync does not throw when git is missing; its output is then null, and `commit?.trim()`
  // passes undefined on as the build.
  const commit = spawnSync('git', ['rev-parse', '--short', 'HEAD'], { cwd: projectFolder, encoding: 'utf8' }).stdout
  // Electron's own start page, which it falls back to when it finds no app.
  rmSync(join(program, 'resources', 'default_app.asar'), { force: true })
  await buildWhenChanged()
  await buildForElectron(join(app, 'dist', 'electron'), { koffi: koffi.seal, build: commit?.trim() })
  const copies = [
    [inProject('dist', 'views'), 'dist/views'],
    [icon, 'dist/icon.ico'],
    [inProject('dist', 'views', 'notices.txt'), 'notices.txt'],
    [inProject('node_modules', 'ws'), 'node_modules/ws'],
    [inProject('node_modules', 'koffi'), 'node_modules/koffi'],
    [koffi.folder, `node_modules/${koffi.name}`],
  ]
  // Looks only at the end of a path, and leaves out what is needed for building or reading but not
  // for running: maps, C sources, import libraries, type declarations. It is asked about folders
  // too, and one that it refuses is skipped with all its contents.
  const isNeeded = (path) => !/\.(map|cc|hh|h|inc|S|asm|lib|md|ts)$/.test(path)
  for (const [from, to] of copies) cpSync(from, join(app, to), { recursive: true, filter: isNeeded })
  // `main` must name a file in the folder that buildForElectron was given above, relative to the
  // app.
  const facts = { name: 'quillmoor', productName: 'Quillmoor', version, type: 'module', main: 'dist/electron/main.mjs' }
  writeFileSync(join(app, 'package.json'), JSON.stringify(facts, null, 2))
}

/** Gives the runtime's program our name and icon, and answers its path. */
async function nameProgram(folder) {
  const { Data, NtExecutable, NtExecutableResource, Resource } = await import('resedit')
  const found = readdirSync(folder).filter((name) => name.endsWith('.exe'))
  // The program is found by its ending alone, so a second one would leave open which to rename.
  if (found.length !== 1) throw new Error('the runtime must hold exactly one program')
  const path = join(folder, 'Quillmoor.exe')
  renameSync(join(folder, found[0]), path)
  // Its makers' signature would not hold for the changed file.
  const program = NtExecutable.from(readFileSync(path), { ignoreCert: true })
  const resources = NtExecutableResource.from(program)
  // The new pictures take over the id and language of the first icon group, so they replace it
  // instead of standing beside it.
  const [{ id, lang }] = Resource.IconGroupEntry.fromEntries(resources.entries)
  const pictures = Data.IconFile.from(readFileSync(icon)).icons.map(({ data }) => data)
  Resource.IconGroupEntry.replaceIconsForResource(resources.entries, id, lang, pictures)
  const [facts] = Resource.VersionInfo.fromEntries(resources.entries)
  for (const language of facts.getAllLanguagesForStringValues()) {
    facts.setFileVersion(version, language.lang)
    facts.setProductVersion(version, language.lang)
    facts.setStringValues(language, {
      // The task manager shows this one as the program's name.
      FileDescription: 'Quillmoor',
      ProductName: 'Quillmoor',
      InternalName: 'Quillmoor',
      OriginalFilename: 'Quillmoor.exe',
      Comments: description,
    })
    // These come with the runtime and nothing here sets new ones, so they are taken out.
    for (const name of ['CompanyName', 'LegalCopyright']) facts.removeStringValue(language, name)
  }
  // Each layer must be handed to the next: the version facts to the resources, the resources to
  // the program, the program to bytes. Leave out one and the file keeps its old facts.
  facts.outputToResourceEntries(resources.entries)
  resources.outputResource(program)
  writeFileSync(path, Buffer.from(program.generate()))
  return path
}

/**
 * Does nothing when no command is set, so an unsigned release is possible. The file's name is
 * appended, so the command must accept it as its last argument. The call blocks, and the file is
 * ready when it returns.
 */
function sign(path) {
  const command = process.env.QUILLMOOR_SIGN
  if (!command) return
  // Through a variable, the shell takes no sign in the path for its own.
  const file = process.platform === 'win32' ? '"%QUILLMOOR_FILE%"' : '"$QUILLMOOR_FILE"'
  try {
    execSync(`${command} ${file}`, { stdio: 'inherit', env: { ...process.env, QUILLMOOR_FILE: path } })
  } catch {
    // The error would repeat the command, which may hold a password.
    throw new Error('the command in QUILLMOOR_SIGN has failed')
  }
}

function findMakensis() {
  // The variable exists only on Windows; without the empty fallback, join would throw elsewhere.
  const usual = join(process.env['ProgramFiles(x86)'] ?? '', 'NSIS', 'makensis.exe')
  if (process.platform === 'win32' && existsSync(usual)) return usual
  if (!hasProgram('makensis')) installDebianPackages('nsis')
  // Asked again, because the installation just above may have supplied it.
  return hasProgram('makensis') ? 'makensis' : giveUp('The installer is made with NSIS 3. Please install it.')
}
