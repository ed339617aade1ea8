// Makes dist/phone, which the phone app's shell serves: the views as they are built, with pages that need no server.
import { cpSync, readFileSync, rmSync, statSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { buildWhenChanged, ownViews } from './build.mjs'
import { writePhoneNotices } from './notices.mjs'
import { projectFolder } from './prepare.mjs'

/**
 * Brings the views up to date, copies what a phone needs of them into the shell's web folder, and
 * adapts the start page there. The folder's name and that of its error page come from
 * capacitor.config.json. The error page is written last and doubles as the time stamp that lets
 * the next call stop early.
 */
const inProject = (...parts) => join(projectFolder, ...parts)
/**
 * A missing file counts as time 0, so a missing error page fails the strict comparison and forces
 * a build.
 */
const changed = (path) => statSync(inProject(path), { throwIfNoEntry: false })?.mtimeMs ?? 0

export async function buildPhone() {
  await buildWhenChanged()
  const { webDir, server } = JSON.parse(readFileSync(inProject('capacitor.config.json'), 'utf8'))
  // Written last, so it tells of a whole build.
  const lastFile = join(webDir, server.errorPath)
  // `site.ts` needs no entry: a change under `src` already rebuilds the views, which renews their
  // index.html.
  const sources = ['dist/views/index.html', 'capacitor.config.json', 'scripts/build-phone.mjs', 'scripts/notices.mjs']
  if (sources.every((source) => changed(source) < changed(lastFile))) return

  const { runnerImport } = await import('vite')
  const { module: site } = await runnerImport(inProject('src/devices/android/site.ts'), { logLevel: 'warn' })
  rmSync(inProject(webDir), { recursive: true, force: true })
  const ofWindows = [ownViews, 'pages.json'].map((path) => inProject('dist/views', path))
  // Refusing the folder of `ownViews` leaves out everything in it, since `cpSync` does not enter a
  // refused folder.
  const isNeeded = (file) => !file.endsWith('.map') && !ofWindows.includes(file)
  cpSync(inProject('dist/views'), inProject(webDir), { recursive: true, filter: isNeeded })
  writePhoneNotices(inProject(webDir), inProject('dist/views'))
  const page = inProject(webDir, 'index.html')
  writeFileSync(page, site.appPage(readFileSync(page, 'utf8')))
  writeFileSync(inProject(lastFile), site.updatePage(readFileSync(inProject('src/views/start/icon.svg'), 'utf8')))
}
