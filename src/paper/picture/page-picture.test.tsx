/*
 * Mounts real planner pages in the browser and checks that the pictures made from them hold what
 * the page shows. Before each test a fresh sample planner goes into the shared plannerStore, which
 * the mounted pages read, so changes to the store have to come before a page is placed. The
 * picture tests then run a page through renderPagePicture and read pixels back from the canvas.
 * The last test draws no picture: it compares ids and style rules of the mounted page with what
 * pagePictureCss collects.
 */
import { flushSync } from 'react-dom'
import { createRoot } from 'react-dom/client'
import { beforeEach, expect, test } from 'vitest'
import { plannerStore } from '../../store/planner-store.ts'
import { partsLoaded } from '../../ui/first-need.tsx'
import { PageFace, type PageFaceProps } from '../page-face.tsx'
import { sampleDay, samplePlanner } from '../sample-planner.ts'
import { buildPageFontCss } from './fonts/font-css.ts'
import { pagePictureCss } from './page-css.ts'
import { renderPagePicture } from './page-picture.ts'
import { blankProbeRects, pixelProbe } from './probe.ts'
import '../text/fonts.css'

/**
 * The pixel counts set the canvas size. Width and height only step in where a page has no layout
 * size of its own.
 */
const size = { width: 639, height: 1000, pixelWidth: 639, pixelHeight: 1000 }

beforeEach(() => {
  const { entry, data } = samplePlanner('ko')
  plannerStore.useMemoryBook(entry, data)
})

function place(face: Partial<PageFaceProps>): HTMLElement {
  // The holder stays in the body, because offset sizes and computed styles exist only for attached
  // elements; flushSync makes the page present when this returns.
  const element = document.body.appendChild(document.createElement('div'))
  flushSync(() =>
    createRoot(element).render(
      <PageFace kind="daily" day={sampleDay} week={sampleDay} front={null} interactive={false} {...face} />,
    ),
  )
  return element
}

const pageIn = (element: HTMLElement) => element.querySelector<HTMLElement>('[data-page-kind]')!
const draw = () => pageIn(place({}))

async function picture(page: HTMLElement) {
  const result = await renderPagePicture(page, size)
  if (!result.ok) throw new Error(result.error)
  return result.canvas.getContext('2d')!
}

test('whatever was pasted onto a page, it can be pictured', async () => {
  // A vertical tab, a control character and half a surrogate pair are not allowed in XML, and the
  // last three characters are markup. One of them left as it is would keep the SVG from decoding,
  // and picture() would throw.
  plannerStore.setComment(sampleDay, 'a\u000Bb\u0001c\uD83D < & "')
  const surface = await picture(draw())
  const [holes] = blankProbeRects('daily', size.pixelWidth, size.pixelHeight)
  const { x, y, width, height } = holes!
  expect(pixelProbe(surface.getImageData(x, y, width, height).data)).toBe('page')
})

test('the signs of a plan travel with a picture in a hand that is not cut', async () => {
  const line = document.body.appendChild(document.createElement('p'))
  line.style.fontFamily = "'Quillmoor Pen', 'Quillmoor Signs'"
  line.textContent = '✎ 문풀'
  // The font CSS comes back percent-encoded, so the name has to be looked up in the same form.
  expect((await buildPageFontCss(line)).encoded.includes(encodeURIComponent('Quillmoor Signs'))).toBe(true)
})

test('pictures that only the window can reach, and canvases, are on the picture too', async () => {
  const page = draw()
  const red = document.createElement('canvas')
  red.width = red.height = 10
  const paint = red.getContext('2d')!
  paint.fillStyle = '#f00'
  paint.fillRect(0, 0, 10, 10)
  // An SVG loaded as an image may not fetch anything from outside, so this blob address has to be
  // replaced by its content in the copy.
  const file = URL.createObjectURL(await new Promise<Blob>((done) => red.toBlob((blob) => done(blob!))))
  const stuck = document.createElement('div')
  stuck.setAttribute('style', `position:absolute;left:0;top:0;width:200px;height:200px;background:url("${file}")`)
  red.setAttribute('style', 'position:absolute;left:1000px;top:0;width:200px;height:200px')
  page.append(stuck, red)
  const surface = await picture(page)
  // The canvas at 1000 to 1200 is expected at 550 in a picture 639 wide, which fits a page laid
  // out at about twice that size: the red squares land at 0 to 100 and 500 to 600.
  for (const x of [50, 550]) expect([...surface.getImageData(x, 50, 1, 1).data]).toEqual([255, 0, 0, 255])
})

test.each<[name: string, face: Partial<PageFaceProps>]>([
  ['daily', {}],
  ['weekly', { kind: 'weekly' }],
  ['monthly', { kind: 'monthly', interactive: true }],
  ['diary', { slot: 1, interactive: true }],
])('%s pages keep what their pictures rely on', async (_, face) => {
  const { entry, data } = samplePlanner('ko')
  const diary = { k: 'diary', at: `d:${sampleDay}`, pos: 'after', text: '봄이 온다' }
  plannerStore.useMemoryBook(entry, { ...data, ext: { ...data.ext, 'ins-2026-03': { P: diary } } })
  // Two copies of the same page stand in one document, so an id that is fixed instead of made for
  // each copy shows up twice below.
  const places = [place(face), place(face)]
  await partsLoaded()
  const pages = places.map(pageIn)
  const ids = pages.flatMap((page) => [...page.querySelectorAll('[id]')].map(({ id }) => id))
  expect(new Set(ids).size).toBe(ids.length)

  const known = pagePictureCss(pages[0]!)
  // Collects the top-level style rules that match something inside the page but are missing from
  // the picture's CSS. Comparing selectors with an empty list makes a failure name the rules that
  // got lost.
  const lost = [...document.styleSheets]
    .flatMap((sheet) => [...sheet.cssRules])
    .filter((rule) => rule instanceof CSSStyleRule)
    // The markup of a picture sizes its boxes by itself.
    .filter(({ style }) => style.cssText !== 'box-sizing: border-box;')
    .filter(({ selectorText, cssText }) => pages[0]!.querySelector(selectorText) && !known.includes(cssText))
  expect(lost.map(({ selectorText }) => selectorText)).toEqual([])
})
