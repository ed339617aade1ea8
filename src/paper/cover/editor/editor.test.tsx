import { createRoot } from 'react-dom/client'
import { expect, onTestFinished, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import type { Point } from '../../../core/base/rect.ts'
import type { CoverOperation } from '../../../core/cover/edit.ts'
import { readCoverModel } from '../../../core/cover/model.ts'
import { emptyPlannerData } from '../../../core/records/planner.ts'
import { closeCoverEditor, startCoverEditing } from '../../../store/cover-editor/run.ts'
import { coverEditor, openCoverContext } from '../../../store/cover-editor/state.ts'
import { createPlannerStore } from '../../../store/planner-store.ts'
import { lockStateStore } from '../../../store/shared/lock.ts'
import { bookEntry, bookId } from '../../../store/testing.ts'
import { paintedFile } from '../../../ui/images/testing.ts'
import { fakeBackButton } from '../../../ui/input/testing.ts'
import { designedCover, sampleImage } from '../sample-covers.ts'
import { addCoverFiles } from './add-files.ts'
import { CoverEditorHost } from './host.tsx'

/** L0 is 520 × 390 at (400, 400). */
const onePhoto: CoverOperation[] = [{ addPhoto: { image: sampleImage(0), at: { x: 400, y: 400 } } }]
const model = () => readCoverModel(openCoverContext()!)
const steps = () => coverEditor().undo.map(({ label }) => label)
const one = (selector: string) => document.querySelector<HTMLElement>(selector)!

/** On a store of its own, as the editor must never reach for the window's. */
async function openEditor(operations: readonly CoverOperation[] = onePhoto) {
  await page.viewport(1200, 800)
  const store = createPlannerStore()
  store.useMemoryBook(bookEntry(1), { ...emptyPlannerData(), ext: designedCover(operations).ext })
  startCoverEditing(bookId(1), { store })
  const root = createRoot(document.body.appendChild(document.createElement('div')))
  root.render(<CoverEditorHost />)
  onTestFinished(() => {
    closeCoverEditor({ quiet: true })
    root.unmount()
  })
  await expect
    .poll(() => document.activeElement?.matches('.ce-root') && one('.ce-cover [data-cover-face]'))
    .toBeTruthy()
  return store
}

function onScreen(x: number, y: number): Point {
  const { left, top, width } = one('.ce-cover').getBoundingClientRect()
  return { x: left + (x * width) / 1277, y: top + (y * width) / 1277 }
}

function pointer(type: string, { x, y }: Point, init: PointerEventInit = {}): void {
  const target = type === 'down' ? document.elementFromPoint(x, y)! : one('.ce-surface')
  target.dispatchEvent(
    new PointerEvent(`pointer${type}`, {
      bubbles: true,
      pointerType: 'mouse',
      isPrimary: true,
      clientX: x,
      clientY: y,
      ...init,
    }),
  )
}

async function drag(from: Point, to: Point, end = 'up'): Promise<void> {
  pointer('down', from)
  pointer('move', to)
  pointer(end, to)
  await new Promise(requestAnimationFrame)
}

const clickAt = (at: Point, way: 'click' | 'dblClick' = 'click') => {
  const { left, top } = one('.ce-surface').getBoundingClientRect()
  return userEvent[way](one('.ce-surface'), { position: { x: at.x - left, y: at.y - top } })
}

test('a drag snaps and writes only when it is let go; handles resize and turn; a cancelled drag leaves nothing', async () => {
  const store = await openEditor()
  const { version } = store.getState()
  pointer('down', onScreen(400, 400))
  pointer('move', onScreen(630, 600))
  await expect.poll(() => one('.ce-guide')).toBeTruthy()
  expect([one('[data-layer-id="L0"]').style.left, store.getState().version]).toEqual(['379px', version])
  pointer('up', onScreen(630, 600))
  await drag(onScreen(639, 600), onScreen(100, 100), 'cancel')
  await drag(onScreen(899, 795), onScreen(1159, 800))
  const { x, y, width, height } = one('[data-handle="rotate"]').getBoundingClientRect()
  await drag({ x: x + width / 2, y: y + height / 2 }, onScreen(1270, 705))
  expect([model().photos[0]!.box, steps()]).toEqual([
    { x: 769, y: 698, w: 780, h: 585, r: 90 },
    ['옮기기', '크기', '돌리기'],
  ])
})

test('a press on the words of a text means it, also where the empty end of another lies over them', async () => {
  await openEditor([
    { addText: { text: '봄', at: { x: 450, y: 900 } } },
    { addText: { text: '여름', at: { x: 700, y: 900 } } },
  ])
  const pressed = ([450, 700, 950] as const).map((x) => {
    pointer('down', onScreen(x, 900))
    pointer('up', onScreen(x, 900))
    return model().texts.find(({ id }) => id === coverEditor().sel?.id)?.text
  })
  expect(pressed).toEqual(['봄', '여름', '여름'])
})

test('two fingers on a photo resize and turn it in one step', async () => {
  await openEditor()
  const [first, second] = [
    { pointerType: 'touch', pointerId: 7 },
    { pointerType: 'touch', pointerId: 8, isPrimary: false },
  ]
  pointer('down', onScreen(300, 400), first)
  pointer('down', onScreen(500, 400), second)
  pointer('move', onScreen(400, 200), first)
  pointer('move', onScreen(400, 600), second)
  pointer('up', onScreen(400, 200), first)
  pointer('up', onScreen(400, 600), second)
  expect([model().photos[0]!.box, steps()]).toEqual([{ x: 400, y: 400, w: 1040, h: 780, r: 90 }, ['크기']])
})

test('what is written after Up or Down in a text of the cover stands apart from its words', async () => {
  await openEditor()
  const written = async (tab: string, begin: () => Promise<void>) => {
    await page.getByRole('tab', { name: tab, exact: true }).click()
    await begin()
    await userEvent.keyboard('one{ArrowUp}two{ArrowDown}tri')
    return (document.activeElement as HTMLTextAreaElement).value
  }
  expect(await written('제목', () => page.getByRole('textbox', { name: '부제' }).click())).toBe('one two tri')
  expect(await written('글', () => page.getByRole('button', { name: '글 상자 더하기' }).click())).toBe('one\ntwo\ntri')
})

test('keys select, nudge, crop and close, and none reaches the window', async () => {
  await openEditor()
  const behind = vi.fn()
  addEventListener('keydown', behind)
  onTestFinished(() => removeEventListener('keydown', behind))
  await userEvent.keyboard('{Tab}{Tab}{ArrowRight>3}{ArrowDown}{/ArrowRight}{Enter}')
  one('.ce-surface').dispatchEvent(new WheelEvent('wheel', { deltaY: -400 }))
  await userEvent.keyboard('{Escape}')
  expect([model().photos[0], steps()]).toMatchObject([
    { box: { x: 406, y: 402 }, crop: { z: 2718 } },
    ['옮기기', '자르기'],
  ])
  await userEvent.keyboard('{Delete}{Control>}z{/Control}')
  await page.getByRole('button', { name: '책장에서' }).click()
  await userEvent.keyboard('{Escape}')
  expect([one('[data-ce-pop]'), model().photos.length]).toEqual([null, 1])
  await userEvent.keyboard('{Escape}{Escape}')
  await expect.element(page.getByText('표지를 바꿨어요')).toBeVisible()
  expect(behind).not.toHaveBeenCalled()
})

test('a press on the button for another text box while one is being written ends that and begins the next', async () => {
  await openEditor()
  await page.getByRole('tab', { name: '글', exact: true }).click()
  const add = page.getByRole('button', { name: '글 상자 더하기' })
  await add.click()
  await userEvent.keyboard('하나')
  await add.click()
  await userEvent.keyboard('둘{Escape}')
  expect(
    model()
      .texts.map(({ text }) => text)
      .toSorted(),
  ).toEqual(['둘', '하나'])
})

test('the back button ends one thing at a time, and keeps what was being written', async () => {
  const back = fakeBackButton()
  const store = await openEditor([{ addText: { text: '하루' } }])
  await clickAt(onScreen(641, 1500), 'dblClick')
  await userEvent.keyboard(' 한 장')
  expect(back()).toBe(true)
  expect([store.getState().data.ext.cover!.L0, coverEditor().sel?.id]).toMatchObject([{ text: '하루 한 장' }, 'L0'])
  await page.getByRole('button', { name: '책장에서' }).click()
  back()
  await expect.poll(() => one('[data-ce-pop]')).toBeNull()
  expect(coverEditor().sel).not.toBeNull()
  back()
  expect([coverEditor().sel, coverEditor().open?.bookId]).toEqual([null, bookId(1)])
  back()
  await expect.element(page.getByText('표지를 바꿨어요')).toBeVisible()
  expect(back()).toBe(false)
})

test('a caption goes to the photo it was typed for, and the lock keeps a text that is being written', async () => {
  const store = await openEditor([
    ...onePhoto,
    { frame: { id: 'L0', fr: 'instant' } },
    { duplicate: 'L0' },
    { addText: { text: '하루' } },
  ])
  await clickAt(onScreen(150, 400))
  await page.getByRole('textbox', { name: '사진 아래 글' }).fill('바다')
  await clickAt(onScreen(680, 400))
  expect(model().photos.map(({ cap }) => cap)).toEqual(['바다', null])
  await clickAt(onScreen(641, 1500), 'dblClick')
  await userEvent.keyboard(' 한 장')
  lockStateStore.setState({ locked: true })
  onTestFinished(() => lockStateStore.setState({ locked: false }))
  await expect.poll(() => coverEditor().open).toBeNull()
  expect(store.getState().data.ext.cover!.L2).toMatchObject({ text: '하루 한 장' })
})

test('the number of a title keeps to two digits, and stays where another text cannot be read', async () => {
  await openEditor([{ title: { tag: 'no', no: 7 } }])
  await userEvent.click(page.getByRole('tab', { name: '제목' }))
  const field = page.getByRole('textbox', { name: '번호' })
  for (const [typed, no] of [
    ['127', 12],
    ['0', 12],
    ['1a', 12],
    ['34', 34],
  ] as const) {
    await userEvent.click(field)
    await userEvent.keyboard(`{Control>}a{/Control}${typed}{Enter}`)
    expect(model().title.no).toBe(no)
  }
})

test('a batch fills the empty slots first, and a file that is no picture stops no other', async () => {
  await openEditor([{ template: 'two-v' }])
  const [text, ...pictures] = [
    new File(['words'], 'a.jpg'),
    ...(await Promise.all([40, 50, 60].map((side) => paintedFile(side, 30)))),
  ]
  await addCoverFiles([pictures[0]!, text!, ...pictures.slice(1)])
  expect([model().photos.map(({ img, box }) => img && box.w), coverEditor().line?.error]).toEqual([
    [1080, 1080, 520],
    true,
  ])
})

test('a picture that is still on its way does not land in the next run', async () => {
  const store = await openEditor([])
  const adding = addCoverFiles([await paintedFile(40, 30)])
  startCoverEditing(bookId(1), { store })
  await adding
  expect([model().photos, coverEditor().busy]).toEqual([[], 0])
})

test('a dropped photo can become the background instead', async () => {
  await openEditor([])
  const [dataTransfer, { x, y }] = [new DataTransfer(), onScreen(300, 400)]
  dataTransfer.items.add(await paintedFile(40, 30))
  one('.ce-surface').dispatchEvent(
    new DragEvent('drop', { bubbles: true, cancelable: true, dataTransfer, clientX: x, clientY: y }),
  )
  await page.getByRole('button', { name: '바탕으로' }).click()
  await expect.poll(() => model().background.kind).toBe('image')
  expect([model().photos, steps()]).toEqual([[], ['바탕']])
})
