/*
 * Drives photos on a diary page through real browser events: dropping, pasting, cropping, framing,
 * dragging, resizing, deleting and undoing. Each test lays out a planner from raw records, acts
 * with mouse, keys, pen or finger, and then compares what is stored with what is shown. The editor
 * and the photo service are mounted anew for each test, while the planner store is shared, so a
 * test opens its own planner before it acts. Undo steps are counted by taking them back, which is
 * why that count stands at the end of a test.
 */
import { createRoot } from 'react-dom/client'
import { afterEach, beforeEach, expect, onTestFinished, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import { setSingleWindow } from '../../bridge/single-window.ts'
import { pageHasInk } from '../../core/inserts/attachments.ts'
import { listInkGroups, shownGroupsOf } from '../../core/ink/groups.ts'
import { findInsertPage } from '../../core/inserts/pages.ts'
import { photosOnInsertPage } from '../../core/inserts/photos.ts'
import { extNames } from '../../core/records/ext-bag.ts'
import type { ExtBag, ExtRecord } from '../../core/records/types.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { lockStateStore } from '../../store/shared/lock.ts'
import { followWriting } from '../../ui/input/still-writing.ts'
import { partsLoaded } from '../../ui/first-need.tsx'
import { samplePicture } from '../../ui/images/sample-photos.ts'
import { paintedFile } from '../../ui/images/testing.ts'
import { fakeBackButton } from '../../ui/input/testing.ts'
import { closeFloating } from '../../ui/overlays/floating.tsx'
import { currentPhotoTarget } from '../../ui/state/photo-targets.ts'
import { closeDiaryAsk } from '../diary/asking.ts'
import { penStyle, throughCorners, writeSampleInk } from '../ink/sample-ink.ts'
import { onScreen, pointAt, trace } from '../ink/testing.ts'
import {
  bookId,
  choose,
  find,
  labelled,
  openPlanner,
  plannerData,
  pressButton,
  showInsert,
  showPage,
  withPlannerPage,
} from '../inserts/testing.tsx'
import { sampleDay } from '../sample-planner.ts'
import { addPhotosToPage } from './adding.ts'
import { PhotoJobLayer } from './editor/editor.tsx'
import { endPhotoErrands, photoJobOpen } from './job.ts'
import { lastPhotoFrame } from './last-frame.ts'
import { clearPhotoSelection } from './selection.ts'
import { servePhotos } from './service.ts'

withPlannerPage()
// The function returned here is run by vitest after the test. Errands end first, while service and
// editor still stand, so no waiting job outlives its test. The frame is set back because it is
// remembered from one photo to the next.
beforeEach(() => {
  const editor = createRoot(document.body.appendChild(document.createElement('div')))
  const stop = servePhotos()
  editor.render(<PhotoJobLayer />)
  lastPhotoFrame.set('print')
  return () => {
    endPhotoErrands()
    stop()
    editor.unmount()
  }
})
afterEach(closeDiaryAsk)

/**
 * The id is split off because a stored picture does not carry it; it is part of the record's name,
 * `dimg-` and the id.
 */
const { id: img, ...picture } = samplePicture('sea', 400, 300)
const loc = { at: 'i:P', pg: 'i', x: 600, y: 900 }
/**
 * Covers x 400 to 800 and y 737.5 to 1062.5. `later` stands for fields that this program does not
 * know: a change to the photo must leave them in place, at both levels.
 */
const photo = { loc: { ...loc, later: 1 }, w: 400, h: 325, img, fr: 'print', ft: 'black', later: 2 }
const rows = (count: number) => '줄\n'.repeat(count).trimEnd()
const mouse = { pointerType: 'mouse', pointerId: 1 }

/**
 * Puts one diary page, P, and its photos into a planner and waits until it is drawn. `ext` is
 * spread last, so a test can replace the picture by a damaged one.
 */
async function openDiary(fields: ExtRecord = {}, photos: Record<string, ExtRecord> = { A: photo }, ext: ExtBag = {}) {
  const P = { k: 'diary', at: `d:${sampleDay}`, pos: 'after', ...fields }
  openPlanner({ 'ins-2026-03': { P }, 'dpic-2026-03': photos, [`dimg-${img}`]: { i: picture }, ...ext })
  await showInsert(1)
  await partsLoaded()
}

/**
 * The raw record, for checking that something was left untouched; `toBe` on it even proves that
 * nothing was written.
 */
const stored = (id = 'A') => plannerData().ext['dpic-2026-03']![id]
/**
 * The photos as the program reads them. A record that it cannot read is missing here but still
 * found by `stored`.
 */
const placed = () => photosOnInsertPage(plannerData(), 'P').map(({ read }) => read)
const notices = () => plannerStore.getState().notices.map(({ message }) => message)
/**
 * Waits for a step of the editor, 'crop' or 'frame'; undefined waits until it is closed.
 */
const editorAt = (step: string | undefined) =>
  expect.poll(() => document.querySelector<HTMLElement>('[data-photo-editor]')?.dataset.photoEditor).toBe(step)
const valueOf = (label: string) => Number(labelled(label).ariaValueNow)
const pick = () => userEvent.click(find('[data-paper-photo]'))

/**
 * Takes back everything that can be undone and counts it. Afterwards the planner is as it was
 * opened, so in an array `placed()` has to stand before this call and a check of the restored
 * record after it.
 */
function stepsTaken(): number {
  let steps = 0
  while (plannerStore.undo()) steps++
  return steps
}

function transferOf(files: readonly File[]): DataTransfer {
  const transfer = new DataTransfer()
  for (const file of files) transfer.items.add(file)
  return transfer
}

/** False when the browser is kept from opening the files. */
function drop(...files: File[]): boolean {
  // Aims at the diary page if one is shown, else at a fixed point of the window. The event goes to
  // whatever lies on top there, as a real drop would.
  const at = document.querySelector('[data-insert-page]') ? onScreen([500, 700]) : { clientX: 100, clientY: 200 }
  const event = new DragEvent('drop', { dataTransfer: transferOf(files), bubbles: true, cancelable: true, ...at })
  return document.elementFromPoint(at.clientX, at.clientY)!.dispatchEvent(event)
}

/**
 * The first Enter leads from the crop to the frame, the second finishes the photo.
 */
async function stick(): Promise<void> {
  await editorAt('crop')
  await userEvent.keyboard('{Enter}{Enter}')
}

test('of dropped pictures as many as fit are edited in turn; a cancel ends the batch', async () => {
  // The photo with width 0 cannot be read and takes up no place: one readable photo of at most
  // four leaves room for three of the four files.
  await openDiary({}, { A: photo, unreadable: { ...photo, w: 0 } })
  const file = await paintedFile(400, 300)
  drop(file, file, file, file)
  await editorAt('crop')
  expect([find('h2').textContent, notices()]).toEqual(['사진 자르기1 / 3', ['한 쪽에 사진은 4장까지예요.']])
  // One press of r is stored as q 3, two of ] as a 2.
  await userEvent.keyboard('r]]{Enter}')
  await userEvent.click(labelled('즉석 사진'))
  await userEvent.click(labelled('검정'))
  await userEvent.fill(labelled('사진 아래 글'), '봄'.repeat(30))
  await userEvent.keyboard('{Enter}')
  // The second photo is accepted as offered. It has the frame chosen for the first, but neither
  // its tone nor its caption.
  await stick()
  await editorAt('crop')
  // In the frame Escape only goes back to the crop; from there it cancels, and the third photo is
  // not stuck on.
  await userEvent.keyboard('{Enter}{Escape}')
  await editorAt('crop')
  await userEvent.keyboard('{Escape}')
  await editorAt(undefined)
  // Skips photo A, which lay there before. The same file gives the same picture id, the second
  // photo is shifted by 30, and 30 letters of caption are cut to 24.
  const [, first, second, ...more] = placed()
  expect([first, second, more]).toMatchObject([
    { fr: 'instant', tone: 'black', cap: '봄'.repeat(24), cr: { q: 3, a: 2 } },
    { x: first!.x + 30, fr: 'instant', tone: 'white', cap: '', w: 545, img: first!.img },
    [],
  ])
  expect(Object.keys(plannerData().ext[`dimg-${first!.img}`]!.i!).sort()).toEqual(['b64', 'h', 'mime', 't', 'w'])
  // One undo step per photo. The unreadable record comes through all of it unchanged.
  expect([stepsTaken(), stored('unreadable')]).toEqual([2, { ...photo, w: 0 }])
})

test('the words under an instant photo are written at once, and the next photo does not hide it', async () => {
  await openDiary({}, {})
  const file = await paintedFile(400, 300)
  for (const caption of ['봄 음악회', '앙코르']) {
    drop(file)
    await editorAt('crop')
    await userEvent.keyboard('{Enter}')
    // Picked already for the second.
    await userEvent.click(labelled('즉석 사진'))
    // Typed without a click into the field: choosing the instant frame must have put the cursor
    // there, even when that frame was set already.
    await userEvent.keyboard(`${caption}{Enter}`)
    await editorAt(undefined)
  }
  const [first, second] = placed()
  expect([first, second]).toMatchObject([{ cap: '봄 음악회' }, { cap: '앙코르', x: first!.x + 30 }])
})

test('a file that is refused says why and writes nothing, and the next one works', async () => {
  await openDiary({}, {})
  // Neither file holds a picture. The name decides which reason is given, and HEIC has one of its
  // own.
  for (const name of ['notes.txt', 'holiday.HEIC'])
    await addPhotosToPage([new File(['words'], name)], currentPhotoTarget()!)
  expect([notices(), photoJobOpen(), stepsTaken()]).toEqual([
    ['이 사진 형식은 열 수 없어요.', expect.stringContaining('HEIC')],
    false,
    0,
  ])
  // Pasted with no field in use, so the picture goes to the page. It also shows that the refusals
  // before left nothing blocked.
  document.body.dispatchEvent(
    new ClipboardEvent('paste', { clipboardData: transferOf([await paintedFile(40, 30)]), bubbles: true }),
  )
  await stick()
  await expect.poll(placed).toMatchObject([{ x: 641, y: 1036 }])
})

test('a picture that is pasted while one writes is stuck on the page; what was copied together with its words stays text', async () => {
  await openDiary({}, {})
  await userEvent.click(document.querySelector('[data-insert-page] [data-writing-place$="|text"]')!)
  const field = document.activeElement!
  // Answers true if the paste is left to the browser and false if the program took it.
  const paste = async (words?: string) => {
    const clipboardData = transferOf([await paintedFile(40, 30)])
    if (words) clipboardData.setData('text/plain', words)
    return field.dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true }))
  }
  // The order counts: with words the paste stays text and no editor opens; after that the picture
  // alone is taken.
  expect([await paste('42 €'), photoJobOpen(), await paste()]).toEqual([true, false, false])
  await stick()
  // Typed without another click, so the cursor must have returned to the text once the editor
  // closed.
  await userEvent.keyboard('at the sea')
  await expect.poll(placed).toHaveLength(1)
  expect(findInsertPage(plannerData(), 'P')!.item.text).toMatch(/^\n+at the sea$/)
})

test('a picture dropped on another page is swallowed with a word', async () => {
  await showPage({}, '[data-page-kind]')
  // False means that the browser's own handling was prevented. Otherwise it would open the file in
  // place of the planner, even though the photo is not accepted.
  expect([drop(await paintedFile(40, 30)), notices()]).toEqual([false, ['사진은 일기장에만 붙일 수 있어요.']])
})

/**
 * The number tells how many of three pictures lie on the page after this ending.
 */
const endings: [name: string, end: () => unknown, stuckOn: number][] = [
  ['Escape gives up the photo that is cropped, and the rest', () => userEvent.keyboard('{Escape}'), 0],
  ['“Cancel” gives them up', () => pressButton('취소'), 0],
  ['another page keeps them all', () => closeFloating('page'), 3],
  [
    'the lock keeps it and ends the rest',
    () => [true, false].forEach((locked) => lockStateStore.setState({ locked })),
    1,
  ],
  ['another planner gets none', () => openPlanner({}, '5A3B1E00-0000-4000-8000-00000000BBBB'), 0],
]
test.each(endings)('while pictures are cropped, %s', async (_, end, stuckOn) => {
  await openDiary({}, {})
  // Three different heights make three different pictures, so none can pass for another.
  const files = await Promise.all([300, 301, 302].map((height) => paintedFile(400, height)))
  const batch = addPhotosToPage(files, currentPhotoTarget()!)
  await editorAt('crop')
  await end()
  // The batch has to settle whichever way it ends; a job that never answered would hang here.
  await batch
  await expect.poll(() => placed().length).toBe(stuckOn)
  // As many steps as photos: each one that was kept can be taken back by itself.
  expect([photoJobOpen(), stepsTaken()]).toEqual([false, stuckOn])
})

test('a new crop is kept by whoever goes to another page', async () => {
  await openDiary()
  await userEvent.dblClick(find('[data-paper-photo]'))
  await editorAt('crop')
  await userEvent.keyboard('f')
  // Nobody confirmed the crop. Going to another page counts as accepting it, while Escape would
  // have given it up.
  closeFloating('page')
  await expect.poll(stored).toMatchObject({ cr: { f: 1 } })
  expect(stepsTaken()).toBe(1)
})

test('the back button leads from the frame to the crop, then out of the editor', async () => {
  const back = fakeBackButton()
  await openDiary({}, {})
  drop(await paintedFile(400, 300))
  await editorAt('crop')
  await userEvent.keyboard('{Enter}')
  await editorAt('frame')
  // True as long as the editor used the press. After the second one it is closed and the last
  // press finds nothing to do.
  expect(back()).toBe(true)
  await editorAt('crop')
  back()
  await editorAt(undefined)
  expect([placed(), back()]).toEqual([[], false])
})

test('the editor has an undo of its own, and reads its letters under Korean input', async () => {
  await openDiary()
  await userEvent.dblClick(find('[data-paper-photo]'))
  await editorAt('crop')
  // Two changes, of which the undo below takes back only the second: the zoom falls from 115 to
  // 100.
  await userEvent.keyboard('{ArrowLeft}+')
  expect(valueOf('확대')).toBe(115)
  await userEvent.keyboard('{Control>}z{/Control}')
  expect([valueOf('확대'), find('.crop-buttons').children.length]).toEqual([100, 2])
  const ruler = labelled('수평 맞추기')
  await userEvent.dragAndDrop(ruler, ruler, { sourcePosition: { x: 100, y: 30 }, targetPosition: { x: 145, y: 30 } })
  // An input method reports the key as 'Process', so only `code` tells that it was the F key.
  document.activeElement!.dispatchEvent(new KeyboardEvent('keydown', { key: 'Process', code: 'KeyF', bubbles: true }))
  await userEvent.click(labelled('정사각형'))
  await userEvent.keyboard('{Enter}')
  // A square crop keeps the width of 400 and makes the photo higher, 416 in place of 325. The
  // black tone, which the crop does not concern, stays.
  await expect.poll(stored).toMatchObject({ cr: { a: 50, f: 1, ar: '1:1' }, w: 400, h: 416, ft: 'black' })
  // All the changes in the editor reach the planner as a single step.
  expect(stepsTaken()).toBe(1)
})

test('a double press on the strip beneath an instant picture opens its caption, where each letter turned the picture', async () => {
  // Turned by 12, so that a test by screen height alone would not find the strip.
  await openDiary({}, { A: { ...photo, r: 12, fr: 'instant', ft: 'white', h: 472 } })
  const pressTwice = async (y: number) => {
    const picture = find('[data-paper-photo] svg') as unknown as SVGSVGElement
    // Goes from the units of the drawing to the screen, the opposite way to the photo's own check.
    // Of a height of 472, y 440 is on the strip and y 200 in the picture.
    const { x: clientX, y: clientY } = new DOMPoint(200, y).matrixTransform(picture.getScreenCTM()!)
    document
      .elementFromPoint(clientX, clientY)!
      .dispatchEvent(new MouseEvent('dblclick', { clientX, clientY, bubbles: true }))
  }
  await pressTwice(440)
  await editorAt('frame')
  await userEvent.keyboard('first{Enter}')
  await expect.poll(stored).toMatchObject({ cap: 'first' })
  await pressTwice(200)
  await editorAt('crop')
})

test('the words flow round a photo in the hand; a drag and a held key are one step each', async () => {
  await openDiary({ text: '가나다라 '.repeat(50) })
  const lineStart = () => find('[data-diary-text] > div').style.left
  const before = lineStart()
  // The null at the end keeps the button down, so the photo is still in the hand for the next
  // checks.
  trace(
    [
      [600, 900],
      [100, 400],
    ],
    mouse,
    null,
  )
  await expect.poll(lineStart).not.toBe(before)
  // The same object as before: the words have moved already, yet nothing is written until the
  // drop.
  expect(stored()).toBe(photo)
  pointAt('up', [100, 400], mouse)
  // Released at 100, 400 but stored at 232, 519, since a photo is kept within the page. The
  // unknown fields are still there.
  expect(stored()).toEqual({ ...photo, loc: { ...photo.loc, x: 232, y: 519 } })
  // Three repeats of the right arrow add 30, from 232 to 262. The arrow up and these repeats
  // together are one step, the drag is the other.
  await userEvent.keyboard('{ArrowUp}{ArrowRight>3/}')
  expect([placed()[0]!.x, stepsTaken()]).toEqual([262, 2])
})

test('a photo goes back from a text box', async () => {
  await openDiary(
    {},
    { A: photo },
    { 'wbox-2026-03': { B: { loc: { ...loc, y: 1354 }, w: 300, ln: 1, text: '상자' } } },
  )
  // Dropped over the text box at y 1354. The photo returns to its old record and the reason is
  // shown.
  trace(
    [
      [600, 900],
      [700, 1400],
    ],
    mouse,
  )
  expect([stored(), notices()]).toEqual([photo, ['글 상자를 가리지 않게 옮겨 주세요.']])
})

test('a photo that pushes words off asks for a second page, and takes back only its own step', async () => {
  await openDiary({ text: rows(3) })
  // Written through the store after opening, so the text is a change that can be undone. Taking
  // the photo back must not touch it.
  plannerStore.inserts.writeField(bookId(), currentPhotoTarget()!.where().ref, 'text', '가나다라 '.repeat(85))
  await pick()
  await userEvent.keyboard('{ArrowDown}[[')
  // Made smaller, the photo still leaves room for the words, so no question is asked yet.
  expect(document.querySelector('[data-diary-ask]')).toBeNull()
  const small = stored()
  await userEvent.keyboard('{]>9/}')
  await pressButton('사진 되돌리기')
  // Only the growth is taken back. The step before it, which made the photo smaller, is still the
  // next one to undo.
  expect([stored(), plannerStore.getState().undoLabel]).toEqual([small, '사진 크기'])
})

test('several presses that push words off are taken back together', async () => {
  await openDiary({ text: rows(3) })
  plannerStore.inserts.writeField(bookId(), currentPhotoTarget()!.where().ref, 'text', '가나다라 '.repeat(85))
  await pick()
  await userEvent.keyboard('[[')
  const small = stored()
  // Separate presses, unlike the held key in the test before. They belong to one question, so its
  // button leads back to the size before the first of them, and the arrow pressed last goes too.
  for (let press = 0; press < 9; press++) await userEvent.keyboard(']')
  await userEvent.keyboard('{ArrowDown}')
  await pressButton('사진 되돌리기')
  expect([stored(), document.querySelector('[data-diary-ask]')]).toEqual([small, null])
})

test('on two full pages it is refused, and nothing else is undone', async () => {
  await openDiary({ pp: 2, text: rows(39) })
  await pick()
  // The arrow fits and stays, from y 900 to 910. The growth does not, so the width is 400 again
  // and one step remains.
  await userEvent.keyboard('{ArrowDown}{]>12/}')
  expect([placed()[0], notices(), stepsTaken()]).toMatchObject([
    { y: 910, w: 400 },
    [expect.stringContaining('자리가 모자라요')],
    1,
  ])
})

test('a photo for two full pages is refused before it is cropped', async () => {
  await openDiary({ pp: 2, text: '가나다라 '.repeat(1500) }, {})
  // Returns without an editor having been opened: the room is checked first, so nobody crops a
  // photo that cannot be stuck on.
  await addPhotosToPage([await paintedFile(400, 300)], currentPhotoTarget()!)
  expect([notices(), photoJobOpen(), placed()]).toEqual([[expect.stringContaining('자리가 모자라요')], false, []])
})

test('the menu changes frame and caption, and a deleted photo takes its picture along until undone', async () => {
  await openDiary()
  const fromMenu = async (...labels: string[]) => {
    await userEvent.click(find('[data-paper-photo]'), { button: 'right' })
    await choose(...labels)
  }
  await fromMenu('틀', '인화 사진')
  // Choosing the frame that is set already writes nothing, and the black tone is kept.
  expect(stored()).toBe(photo)
  await fromMenu('틀', '즉석 사진')
  await fromMenu('사진 아래 글')
  await editorAt('frame')
  await expect.poll(() => document.activeElement).toBe(labelled('사진 아래 글'))
  await userEvent.keyboard('{Control>}a{/Control}바다')
  // Escape leads from the caption back to the crop with the new words kept; f mirrors there, and
  // two Enters finish both as one change.
  await userEvent.keyboard('{Escape}f{Enter}{Enter}')
  await expect.poll(placed).toMatchObject([{ fr: 'instant', tone: 'white', cap: '바다', cr: { f: 1 }, h: 384 }])
  await fromMenu('사진 아래 글')
  await editorAt('frame')
  await userEvent.keyboard(' 앞')
  // The window closes under whoever writes.
  closeFloating()
  await expect.poll(placed).toMatchObject([{ cap: '바다 앞', cr: { f: 1 } }])
  // A frame that shows no words keeps them for the next one that does.
  await fromMenu('사진 아래 글')
  await editorAt('frame')
  await userEvent.click(labelled('인화 사진'))
  await userEvent.keyboard('{Enter}')
  await expect.poll(placed).toMatchObject([{ fr: 'print' }])
  // The caption is no longer drawn but still stored, and the next lines bring it back with the
  // instant frame.
  expect(find('[data-paper-photo]').textContent).not.toContain('바다')
  await fromMenu('틀', '즉석 사진')
  expect(find('[data-paper-photo]').textContent).toContain('바다 앞')
  await fromMenu('사진 지우기')
  // No other photo uses the picture, so its record goes with the photo.
  expect(extNames(plannerData(), /^dimg-/)).toEqual([])
  // Six steps: instant frame, caption with mirroring, longer caption, print frame, instant frame,
  // deletion. Choosing the same frame at the start is not among them.
  expect([stepsTaken(), stored()]).toEqual([6, photo])
})

test.each([
  ['does not decode', { ...picture, b64: '"><b>' }],
  ['has no width', { ...picture, w: 0 }],
])(
  'a picture that %s shows the grey window, and is mended in a full planner by the same picture',
  async (_, damaged) => {
    // Base64 has 4 characters for 3 bytes, so this picture fills what the first one leaves of
    // 10,000,000 bytes. The planner is then full to within a few bytes.
    const large = { ...picture, b64: 'A'.repeat(4 * Math.floor((10_000_000 - picture.b64.length * 0.75) / 3)) }
    const other = { ...photo, loc: { ...loc, at: 'i:Q' }, img: 'b'.repeat(27) }
    await openDiary({}, { A: photo, other }, { [`dimg-${img}`]: { i: damaged }, [`dimg-${other.img}`]: { i: large } })
    await expect.poll(() => find('[data-paper-photo]').textContent).toBe('사진을 아직 받지 못했어요')
    await userEvent.dblClick(find('[data-paper-photo]'))
    // There is nothing to crop without a readable picture, so a notice takes the place of the
    // editor.
    expect([photoJobOpen(), notices()]).toEqual([false, ['사진을 아직 받지 못했어요']])
    // The same id, so the sound picture replaces the damaged one, and the empty patch changes
    // nothing about the photo. It has to work although there is no room for one more picture.
    plannerStore.diary.patchPhoto(bookId(), 'dpic-2026-03', 'A', {}, 'photoAdd', { picture: { id: img, ...picture } })
    await expect.poll(() => document.querySelector('[data-paper-photo] image')).not.toBeNull()
  },
)

test('a drag moves the photo, not the handwriting that it hides', async () => {
  await openDiary()
  const target = { page: { k: 'diary', at: `d:${sampleDay}`, pos: 'after', page: 'P' } } as const
  // The stroke runs from 550, 850 to 650, 950 and so lies wholly under the photo, just where the
  // drag begins.
  writeSampleInk(plannerStore, target, penStyle(), throughCorners([550, 850], [650, 950]))
  trace(
    [
      [600, 900],
      [620, 940],
      [640, 980],
    ],
    mouse,
  )
  await expect.poll(() => placed()[0]).toMatchObject({ x: 640, y: 980 })
})

test('a pen leaves nothing on a photo or a sticker, is told so, and its stroke is taken back whole', async () => {
  const sticker = { loc: { ...loc, x: 1000 }, k: 'base/star', s: 100 }
  await openDiary({}, { A: photo }, { 'deco-2026-03': { S: sticker } })
  await expect.poll(() => document.querySelector('[data-paper-pad]')).not.toBeNull()
  // One stroke from the middle of the photo, across the sticker at x 1000, to 1200.
  trace(throughCorners([600, 900], [1200, 900]))
  plannerStore.writeDrafts()
  // Turns the first and last point of each piece into page units; points are stored in quarters of
  // a unit from the group's `x`.
  const lines = shownGroupsOf(listInkGroups(plannerData(), 'i:P')).flatMap(({ strokes, x }) =>
    strokes.map(({ points }) => [points[0]!, points.at(-1)!].map(([at]) => Math.round(x + at / 4))),
  )
  // Two pieces are left: from the right edge of the photo, near 800, to the sticker, and from
  // behind it to the end.
  expect([notices(), lines]).toEqual([
    ['사진과 스티커는 필기 위에 놓여요. 그 옆에 써 주세요.'],
    [
      [798, 915],
      [1068, 1200],
    ],
  ])
  // A single undo removes both pieces, as they were drawn in one stroke.
  plannerStore.undo()
  expect(pageHasInk(plannerData(), 'i:P')).toBe(false)
})

test('a finger picks a photo by a tap, moves it after a hold and opens its menu by a longer one', async () => {
  setSingleWindow(true)
  // The setting outlives the test, so it is put back even if an expectation fails.
  onTestFinished(() => setSingleWindow(false))
  await openDiary()
  const finger = { pointerType: 'touch', pointerId: 3 }
  const picked = () => document.querySelector('.photo.picked') !== null
  // A finger that moves at once neither picks the photo nor moves it.
  trace(
    [
      [600, 900],
      [700, 900],
    ],
    finger,
  )
  expect([picked(), placed()[0]]).toMatchObject([false, { x: 600 }])
  trace([[600, 900]], finger)
  await expect.poll(picked).toBe(true)
  clearPhotoSelection()
  await expect.poll(picked).toBe(false)

  // The finger rests until the photo is picked, and only then do its moves carry it.
  pointAt('down', [600, 900], finger)
  await expect.poll(picked).toBe(true)
  for (const point of [
    [620, 940],
    [640, 980],
  ] as const)
    pointAt('move', point, finger)
  pointAt('up', [640, 980], finger)
  await expect.poll(() => placed()[0]).toMatchObject({ x: 640, y: 980 })
  // Resting without a move leads on to the menu. Picking and the menu write nothing, so the one
  // step at the end is the drag.
  pointAt('down', [640, 980], finger)
  await expect.poll(() => document.querySelector('[role="menu"]')).not.toBeNull()
  pointAt('up', [640, 980], finger)
  expect(stepsTaken()).toBe(1)
})

test('whoever types on over a photo that is being cropped neither turns nor mirrors it; a letter that stays alone does', async () => {
  followWriting()
  await openDiary()
  await userEvent.dblClick(find('[data-paper-photo]'))
  await editorAt('crop')
  // Holds both r and f, the letters that turn and mirror. Typed in a row they count as writing,
  // and a notice tells where to press first.
  await userEvent.keyboard('for us {Enter}')
  await expect.poll(notices).toEqual(['쓰고 싶은 곳을 먼저 눌러 주세요.'])
  await userEvent.click(find('[data-photo-editor] h2'))
  await userEvent.keyboard('r{Enter}')
  // The lone r turned the photo, while f 0 shows that nothing of the typed words was left in the
  // crop.
  await expect.poll(stored).toMatchObject({ cr: { q: 3, f: 0 } })
})
