/*
 * Mounts the preview over a store that holds one book and follows it in a real browser, through
 * its DOM and through the PreviewRun behind it. The run is private to the component, so a spy on
 * `show` catches the instance by its `this`. Rendering and context loss come about over later
 * frames, so the checks poll instead of asking once.
 */
import { createRoot } from 'react-dom/client'
import { expect, onTestFinished, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { PREVIEW_POSES } from '../../core/book3d/poses.ts'
import { paletteColour } from '../../core/page/colours.ts'
import { emptyPlannerData } from '../../core/records/planner.ts'
import { PlannerStoreContext } from '../../store/planner-store.ts'
import { bookEntry, bookId, loadedStore } from '../../store/testing.ts'
import { pretendDevice } from '../../ui/state/device.ts'
import { CoverPreview3d } from './cover-preview.tsx'
import { PreviewRun } from './preview-run.ts'
import { force3d, nextFrames } from './testing.ts'

async function open(device: 'phone' | 'desktop') {
  force3d()
  pretendDevice(device)
  const show = vi.spyOn(PreviewRun.prototype, 'show')
  onTestFinished(() => show.mockRestore())
  const { store } = await loadedStore([emptyPlannerData()], [bookEntry(1)])
  const host = document.body.appendChild(document.createElement('div'))
  createRoot(host).render(
    <PlannerStoreContext value={store}>
      <CoverPreview3d bookId={bookId(1)} />
    </PlannerStoreContext>,
  )
  await nextFrames()
  // Asked anew at each call, since `show` may not have run yet; that is why the first poll writes
  // `run()?.`.
  return { store, host, run: () => show.mock.contexts[0] as PreviewRun }
}

test('the desktop has no preview', async () => {
  expect((await open('desktop')).host.innerHTML).toBe('')
})

test('the book wears the last of many changes, turns to its spine, folds away, and goes with its context', async () => {
  const { store, host, run } = await open('phone')
  await expect.poll(() => run()?.renderer).toBeTruthy()
  // Three changes in one go, with no wait between them: only cover 3 may end up on the book.
  for (const cover of [1, 2, 3]) store.updateBook(bookId(1), (book) => void (book.cover = cover))
  await expect.poll(() => run().cover?.edge).toBe(paletteColour(3).accent.toUpperCase())
  await page.getByRole('button', { name: '등' }).click()
  await expect.poll(() => [run().pose, run().frames.pending]).toEqual([PREVIEW_POSES.spine, false])

  const context = run().renderer!.stage.gl.getContext()
  await page.getByRole('button', { name: '3D 미리 보기 닫기' }).click()
  expect([host.textContent, context.isContextLost()]).toEqual(['3D', true])
  await page.getByRole('button', { name: '3D 미리 보기 열기' }).click()
  // Closing kept the component mounted, so the first caught run is also the one that opens again.
  await expect.poll(() => run().renderer).toBeTruthy()
  run().renderer!.stage.gl.forceContextLoss()
  await expect.poll(() => host.innerHTML).toBe('')
})
