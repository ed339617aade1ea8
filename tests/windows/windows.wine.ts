// What the program asks of Windows itself, and its installer, under wine.
import { execFile } from 'node:child_process'
import { createHash } from 'node:crypto'
import {
  appendFileSync,
  cpSync,
  existsSync,
  mkdirSync,
  readdirSync,
  readFileSync,
  rmSync,
  writeFileSync,
} from 'node:fs'
import { join } from 'node:path'
import { promisify } from 'node:util'
import { afterAll, beforeAll, expect, onTestFinished, test } from 'vitest'
import { buildForNode } from '../../scripts/build.mjs'
import { koffiForWindows, nodeForWindows } from '../../scripts/windows/packages.mjs'
import { version, windowsAppId } from '../../src/core/program/version.ts'
import { parseFeed } from '../../src/host/updates/feed.ts'
import { onOwnDisplay, stopOwnDisplay } from '../bench/display.ts'
import { onDriveZ, startWine, type Wine } from './wine.ts'

/**
 * Builds the probes and a signed installer once, inside a Wine that all tests share, then checks
 * both from the outside. The first tests start a probe in Windows' Node and compare the JSON that
 * it prints last; the later ones take the installer's files and run it. Because folder, registry
 * and display are shared, a test that changes something others need has to put it back. The paths
 * made by own exist only after beforeAll has set wine.
 */
const exec = promisify(execFile)
const koffi = koffiForWindows()
const node = join(nodeForWindows(), 'node.exe')
const signer = 'Quillmoor 시험'
let wine: Wine
const own = (...parts: string[]) => join(wine.folder, ...parts)
const installer = () => own('release', `Quillmoor-${version}-installer.exe`)

beforeAll(async () => {
  wine = await onOwnDisplay(startWine)
  await buildForNode(own('probes'), { koffi: koffi.seal }, { probes: 'tests/windows/probes.ts' })
  cpSync('node_modules/koffi', own('probes/node_modules/koffi'), { recursive: true })
  cpSync(koffi.folder, own('probes/node_modules', koffi.name), { recursive: true })

  const certificate = ['-x509', '-newkey', 'rsa:2048', '-nodes', '-utf8', '-subj', `/CN=${signer}`]
  const forPrograms = [
    '-addext',
    'extendedKeyUsage=codeSigning',
    '-keyout',
    own('key.pem'),
    '-out',
    own('certificate.pem'),
  ]
  await exec('openssl', ['req', ...certificate, ...forPrograms])
  // The script changes to its own folder to find the key and the certificate, so the path that it
  // is given must be absolute. It signs into a second file and replaces the first only if signing
  // succeeded.
  writeFileSync(
    own('sign.sh'),
    'cd "$(dirname "$0")" && osslsigncode sign -certs certificate.pem -key key.pem -in "$1" -out "$1.signed" && mv "$1.signed" "$1"',
  )
  await exec(process.execPath, ['scripts/package.mjs', '--runtime', nodeForWindows(), '--out', own('release')], {
    env: { ...process.env, QUILLMOOR_SIGN: `sh '${own('sign.sh')}'` },
  })
})
afterAll(async () => {
  // wine is still undefined if its start failed, and the display has to be stopped even then.
  await wine?.end()
  stopOwnDisplay()
})

const startProbe = (args: string[], env = {}) =>
  wine.start('wine', [node, onDriveZ(own('probes/probes.mjs')), ...args], env)
async function resultOf({ ended }: ReturnType<typeof startProbe>) {
  const { code, said } = await ended
  if (code !== 0) throw new Error(`The probe ended with ${code}:\n${said}`)
  // Lines before the last are signs such as "ready" and "moving", not the result.
  return JSON.parse(said.trim().split('\n').at(-1)!)
}
const probe = (...args: string[]) => resultOf(startProbe(args))

test('the native module is used only as it was packed, and the switch for the glue leaves the lock alone', async () => {
  // Wine has no Hello, and says so.
  expect(await probe('loading')).toEqual({ glue: true, hello: 'unsupported' })
  expect(await resultOf(startProbe(['loading'], { QUILLMOOR_NO_WIN_GLUE: '1' }))).toEqual({
    glue: false,
    hello: 'unsupported',
  })
  const module = own('probes/node_modules', koffi.name, 'win32_x64/koffi.node')
  // The later tests load the same copy of the module, so the whole one is put back even if an
  // expectation fails.
  onTestFinished(() => cpSync(join(koffi.folder, 'win32_x64/koffi.node'), module))
  appendFileSync(module, '\0')
  expect(await probe('loading')).toEqual({ glue: false, hello: 'moduleBroken' })
})

test('windows go along with one that is dragged, and keep their sizes', async () => {
  const dragged = startProbe(['drag'])
  const mouse = (...words: (string | number)[]) => wine.start('xdotool', words.map(String)).ended
  await expect.poll(dragged.said).toContain('ready')
  // The point 500, 400 is the middle of the probe's main window, which lies at 400, 300 with a
  // side of 200.
  await mouse('mousemove', 500, 400, 'sleep', 0.3, 'mousedown', 1)
  // Until the window has heard the press, a step is no part of a drag.
  let step = 0
  // Each call moves the pointer to another place, since one that stays put would send no step. The
  // remainder keeps it within 797, 499: step 99 gives 500 + 297 and 400 + 99, and step 100 starts
  // over.
  const goOn = () => mouse('mousemove', 500 + 3 * (++step % 100), 400 + (step % 100))
  await expect.poll(() => goOn().then(dragged.said)).toContain('moving')
  for (let more = 0; more < 20; more++) await goOn()
  // The probe ends only once the drag has, so the button must be released before its result is
  // awaited.
  await mouse('mouseup', 1)
  const beside = [-110, 210].map((x) => ({ x, y: 0, width: 100, height: 100 }))
  expect(await resultOf(dragged)).toMatchObject({
    moved: true,
    went: true,
    beside,
    buttonDown: true,
    buttonAfter: false,
  })
})

test('a window that is gone is left out of a batch', async () => {
  // The page is what the border leaves free: one pixel on each side takes the 70 down to 68. For
  // the destroyed window both questions give null, yet the batch as a whole reports success.
  expect(await probe('batch')).toEqual({
    moved: true,
    left: { x: 50, y: 60, width: 70, height: 70 },
    page: { x: 1, y: 1, width: 68, height: 68 },
    gone: [null, null],
  })
})

test('a window ends with the last of many outlines', async () => {
  expect(await probe('region')).toEqual([2, 3, 70, 70])
})

test('the lock closes the dialogs over its own windows, and no others', async () => {
  expect(await probe('covers')).toEqual(['file dialog', 'question'])
})

test('a file that another program holds is named as that, and stays whole', async () => {
  expect(await probe('held')).toEqual([expect.stringContaining('다른 프로그램이 파일을 쓰고 있어요'), 'old'])
})

test('the feed names the installer as it is signed, and Windows tells that from a changed and an unsigned one', async () => {
  const bytes = readFileSync(installer())
  expect(parseFeed(readFileSync(own('release/update.json'), 'utf8'))).toEqual({
    version,
    file: `Quillmoor-${version}-installer.exe`,
    size: bytes.length,
    sha512: createHash('sha512').update(bytes).digest('base64'),
  })
  // One flipped bit in the middle leaves the size as it was, so only the content differs from what
  // was signed. The digest above was taken before this change.
  bytes[bytes.length >> 1]! ^= 1
  writeFileSync(own('바뀐.exe'), bytes)
  const files = [installer(), own('바뀐.exe'), join(koffi.folder, 'win32_x64/koffi.node')]
  // The answers keep the order of the files: the signed installer, the changed copy, and the
  // native module, which has no signature. The two refusals must carry different codes.
  expect(await probe('signatures', ...files.map(onDriveZ))).toEqual([
    { signer },
    { refused: 0x80096010 },
    { refused: 0x800b0100 },
  ])
})

test('it installs for one user, replaces a program only whole and after its end, and leaves the planners when it goes', async () => {
  const [local, roaming] = [await wine.place('LOCALAPPDATA'), await wine.place('APPDATA')]
  const home = (...parts: string[]) => join(local, 'Programs/Quillmoor', ...parts)
  const entry = join(roaming, 'Microsoft/Windows/Start Menu/Programs/Quillmoor.lnk')
  expect((await wine.run(installer(), '/S')).code).toBe(0)
  expect([existsSync(entry), readdirSync(home()).sort()]).toEqual([
    true,
    ['Quillmoor.exe', 'Uninstall.exe', 'resources'],
  ])

  // The installed host finds all that it imports, and comes as far as the first thing that it asks of Electron.
  const electron = home('resources/app/node_modules/electron')
  mkdirSync(electron)
  writeFileSync(
    join(electron, 'index.js'),
    'exports.app = { isPackaged: true, setPath: (_, path) => (console.log(path), process.exit()) }',
  )
  const main = home('resources/app/dist/electron/main.mjs')
  expect((await wine.run(home('Quillmoor.exe'), onDriveZ(main))).said).toMatch(/Roaming\\Quillmoor\\session\\electron/)
  const hostFiles = readdirSync(join(main, '..')).map((name) => readFileSync(join(main, '..', name), 'utf8'))
  expect(hostFiles.some((text) => text.includes(koffi.seal))).toBe(true)

  // Nothing can be unpacked where a file lies in the way.
  writeFileSync(`${home()}.new`, '')
  expect((await wine.run(installer(), '/S')).code).not.toBe(0)
  expect([existsSync(electron), existsSync(main)]).toEqual([true, true])
  rmSync(`${home()}.new`)

  const stop = own('stop')
  rmSync(stop, { force: true })
  // With -e the first argument after the script is process.argv[1], here the path of the stop
  // file. The program runs until that file appears.
  const waits = `console.log('runs'); setInterval(() => fs.existsSync(process.argv[1]) && process.exit(), 50)`
  const running = wine.start('wine', [home('Quillmoor.exe'), '-e', waits, onDriveZ(stop)])
  // If an expectation below fails, this still lets the running program end.
  onTestFinished(() => writeFileSync(stop, ''))
  await expect.poll(running.said).toContain('runs')
  const update = wine.run(installer(), '/S')
  await new Promise((done) => setTimeout(done, 5000))
  // After five seconds beside the running program the installer has neither touched the old folder
  // nor begun to unpack a new one.
  expect([existsSync(electron), existsSync(`${home()}.new`)]).toEqual([true, false])
  writeFileSync(stop, '')
  expect((await update).code).toBe(0)
  // The mark is gone, so the folder was replaced and not merely written over. Nothing else lies
  // beside it, neither the new folder's passing name nor a remainder of the old one.
  expect([existsSync(electron), existsSync(main), readdirSync(join(local, 'Programs'))]).toEqual([
    false,
    true,
    ['Quillmoor'],
  ])

  const planners = join(roaming, 'Quillmoor/library.json')
  writeFileSync(planners, 'mine')
  const windows = 'HKCU\\Software\\Microsoft\\Windows\\CurrentVersion'
  const registered = [
    ['HKCU\\Software\\Classes\\quillmoor'],
    [`${windows}\\Run`, '/v', windowsAppId],
    [`${windows}\\Uninstall\\Quillmoor`],
  ]
  // Only the first two entries are added by hand. The third must already stem from the installer,
  // or the check that follows fails.
  for (const key of registered.slice(0, 2)) await wine.run('reg', 'add', ...key, '/f')
  const areThere = () => Promise.all(registered.map(async (key) => (await wine.run('reg', 'query', ...key)).code === 0))
  expect(await areThere()).toEqual([true, true, true])
  await wine.run(home('Uninstall.exe'), '/S')
  // Polled, because entries may still be there when the started uninstaller has returned.
  await expect.poll(areThere).toEqual([false, false, false])
  expect([existsSync(home()), existsSync(entry), readFileSync(planners, 'utf8')]).toEqual([false, false, 'mine'])
})
