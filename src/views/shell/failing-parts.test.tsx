/*
 * Breaks single parts of the planner window and checks that the rest goes on. Each test adds
 * faulty rows to the real tables of overlays or page layers, draws a page beside the shell, and
 * reads the failures from what was logged to the console. The rows are taken out again afterwards,
 * as the tables are shared.
 */
import type { ComponentType } from 'react'
import { createRoot } from 'react-dom/client'
import { expect, onTestFinished, test, vi } from 'vitest'
import { create } from 'zustand'
import { PageFace } from '../../paper/page-face.tsx'
import { type PageLayerRow, pageLayers } from '../../paper/page-layers.ts'
import { sampleDay, samplePlanner } from '../../paper/sample-planner.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { loadedStore, plannerWith } from '../../store/testing.ts'
import { onFirstNeed, partsLoaded } from '../../ui/first-need.tsx'
import { AppShell } from './app-shell.tsx'
import { overlays } from './overlays.ts'

/**
 * Mutes console.error and hands back its first arguments as one text, which is where the name of a
 * failed part is looked for.
 */
function showPlanner() {
  const logged = vi.spyOn(console, 'error').mockImplementation(() => {})
  const root = createRoot(document.body.appendChild(document.createElement('div')))
  root.render(
    <>
      <PageFace kind="daily" day={sampleDay} week={sampleDay} front={null} />
      <AppShell />
    </>,
  )
  onTestFinished(() => {
    root.unmount()
    logged.mockRestore()
    // Puts a planner in memory back, so that no later test writes into the folder of this one.
    const { entry, data } = samplePlanner('en')
    plannerStore.useMemoryBook(entry, data)
  })
  return { failures: () => logged.mock.calls.map(([first]) => String(first)).join('\n') }
}

const page = () => document.querySelector('[data-daily-day]')

test('when an overlay throws, the page stays and its words are still saved as the window goes', async () => {
  const { folder } = await loadedStore([plannerWith('')])
  await plannerStore.load(folder)
  // A store as a switch: the overlay first mounts well and throws only when this turns true.
  const useBroken = create(() => false)
  // The table is changed before the shell is drawn, because AllOverlays copies it as it renders.
  const rows = overlays as Record<string, ComponentType>
  rows.Broken = function Broken() {
    if (useBroken()) throw new Error('a mistake')
    return null
  }
  onTestFinished(() => void delete rows.Broken)
  const { failures } = showPlanner()
  await expect.poll(page).not.toBeNull()

  useBroken.setState(true)
  await expect.poll(failures).toContain('Broken could not be drawn')
  const sent = vi.spyOn(folder, 'writeBook')
  plannerStore.setComment(sampleDay, 'last words')
  dispatchEvent(new Event('pagehide'))
  // Not awaited: the write has to start while the event is being handled, as a window that goes
  // may give no later turn.
  expect(sent).toHaveBeenCalled()
  await expect.poll(() => folder.planner(1)?.days[sampleDay]?.comment).toBe('last words')
  expect(page()).not.toBeNull()
})

test('layers load when a page needs them, and one that cannot be loaded leaves the others', async () => {
  const { entry, data } = samplePlanner('en')
  plannerStore.useMemoryBook(entry, data)
  const useNeeded = create(() => false)
  const load = vi.fn(async () => () => <i id="late" />)
  const rows = pageLayers as PageLayerRow[]
  // Put in front, so that the splice below removes exactly these two.
  rows.unshift(
    { name: 'lost', over: ['daily'], Layer: onFirstNeed(() => Promise.reject(new Error('no such file'))) },
    { name: 'late', over: ['daily'], Layer: onFirstNeed(load, () => useNeeded()) },
  )
  onTestFinished(() => void rows.splice(0, 2))
  const { failures } = showPlanner()
  await expect.poll(failures).toContain('lost could not be drawn')
  // The lost layer has already failed by now, so the layers were drawn, and the late one was
  // passed over because nothing needed it.
  expect(load).not.toHaveBeenCalled()

  useNeeded.setState(true)
  // Lets React draw the change first, so that the load has begun before its end is awaited.
  await Promise.resolve()
  await partsLoaded()
  expect([document.querySelector('#late') !== null, page() !== null]).toEqual([true, true])
})
