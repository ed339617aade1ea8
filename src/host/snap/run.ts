// The snapshot mode: draws scenes in a window that nobody sees and writes a picture of each.
import { mkdir, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { messageOf } from '../../core/base/errors.ts'
import type { ListedScene } from '../../core/snap/scenes.ts'
import { currentLanguage } from '../../core/texts/translate.ts'
import type { HostBridge } from '../bridge/calls.ts'
import type { Desktop } from '../desktop/contract.ts'

/** A busy machine takes long to load the code of all scenes. */
const listLimitMs = 120_000
const readyLimitMs = 60_000
const settleMs = 150

type Environment = Readonly<Record<string, string | undefined>>

/** Scenes that are drawn only when asked for, and that a variable asks for together. */
const groups = { SNAP_PALETTE: /^palette_/, SNAP_CURL: /^(curl_|cover_editor|weekboth)/ }

/** The named scenes of `SNAP_ONLY`; without it the usual ones and the groups that are asked for. */
function chooseScenes(all: readonly ListedScene[], env: Environment): { scenes: ListedScene[]; unknown: string[] } {
  const inAskedGroup = (name: string) =>
    Object.entries(groups).some(([variable, group]) => env[variable] && group.test(name))
  const names = (env.SNAP_ONLY ?? '')
    .split(',')
    .map((name) => name.trim())
    .filter(Boolean)
  const scenes = all.filter((scene) =>
    names.length > 0 ? names.includes(scene.name) : !scene.optIn || inAskedGroup(scene.name),
  )
  return { scenes, unknown: names.filter((name) => !all.some((scene) => scene.name === name)) }
}

/** How many scenes could not be drawn. */
export async function takeSnapshots(
  folder: string,
  { desktop, bridge, env }: { desktop: Desktop; bridge: HostBridge; env: Environment },
): Promise<number> {
  await mkdir(folder, { recursive: true })
  // Only the view knows the scenes: they lie with what draws them.
  const listed = new Promise<readonly ListedScene[] | null>((done) => {
    bridge.serve({ 'snap.list': (_, scenes) => done(scenes) })
    setTimeout(() => done(null), listLimitMs).unref()
  })
  const window = await desktop.windows.open({ view: { view: 'snap', query: {} }, bounds: { width: 640, height: 480 } })
  window.on('pageMessage', ({ level, text }) => level !== 'info' && console.error(`[renderer] ${text}`))
  const all = await listed
  if (!all) {
    console.error('[snap] failed: the scenes could not be listed')
    window.destroy()
    return 1
  }
  const { scenes, unknown } = chooseScenes(all, env)
  for (const name of unknown) console.error(`[snap] ${name} failed: there is no such scene`)
  let failed = unknown.length
  let ready = (_scene: string) => {}
  bridge.serve({ 'snap.ready': (_, scene) => ready(scene) })

  for (const scene of scenes) {
    if (window.destroyed()) return failed + 1
    const address = {
      view: 'snap',
      query: {
        shot: scene.name,
        file: scene.file,
        lang: scene.lang ?? currentLanguage(),
        weekStart: scene.weekStart ?? (env.SNAP_WEEK_START === 'sunday' ? 'sunday' : 'monday'),
      },
    }
    const drawn = new Promise<void>((done, fail) => {
      ready = (name) => name === scene.name && done()
      setTimeout(() => fail(new Error('timeout waiting for snap:ready')), readyLimitMs).unref()
    })
    // The wait may also end while the window is still being loaded.
    drawn.catch(() => {})
    try {
      await window.setPageSize(scene)
      await window.load(address)
      await drawn
      await new Promise((done) => setTimeout(done, settleMs))
      const picture = await window.picture()
      if (!picture) throw new Error('the window gave no picture')
      await writeFile(join(folder, `${scene.name}.png`), picture)
      console.log(`[snap] ${scene.name}.png ${scene.width}×${scene.height}`)
    } catch (error) {
      failed++
      console.error(`[snap] ${scene.name} failed: ${messageOf(error)}`)
    }
  }
  window.destroy()
  console.log(failed > 0 ? `[snap] ${failed} failed` : `[snap] done → ${folder}`)
  return failed
}
