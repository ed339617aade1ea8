// A page written out as one SVG that needs nothing from outside.

import { finishInkPainting } from '../ink/unfinished.ts'
import { clearPadMarks } from '../pads/selection.ts'
import { blobToDataUrl } from './fonts/files.ts'

export const escapeXmlAttr = (text: string): string =>
  text.replaceAll('&', '&amp;').replaceAll('"', '&quot;').replaceAll('<', '&lt;')

/** Characters that XML does not allow, such as those that office programs put between lines, and halves of emoji. */
const unwritable =
  // eslint-disable-next-line no-control-regex
  /[\u0000-\u0008\u000B\u000C\u000E-\u001F\uFFFE\uFFFF]|[\uD800-\uDBFF](?![\uDC00-\uDFFF])|(?<![\uD800-\uDBFF])[\uDC00-\uDFFF]/g

const writableText = (text: string): string => text.replace(unwritable, '')

export interface PageMarkup {
  /** The page as XHTML, and its size in its own units. */
  readonly xhtml: string
  readonly w0: number
  readonly h0: number
  /** The picture's size in pixels. */
  readonly pw: number
  readonly ph: number
  /** Percent-encoded rules of its fonts. */
  readonly fontsEncoded: string
  readonly css: string
  /** The style of what stands around the page. */
  readonly root: string
  /** SVG drawn over the page, in its units. */
  readonly extra?: string
  /** Device pixels for each pixel of the window. */
  readonly zoom?: number
}

/** The picture as a data address. */
export function pagePictureSvg(page: PageMarkup): string {
  const { xhtml, w0, h0, pw, ph, fontsEncoded, css, root, extra = '', zoom = 1 } = page
  const z = zoom > 0 ? zoom : 1
  const [sx, sy] = [pw / w0, ph / h0]
  const place =
    `;position:relative;width:${w0}px;height:${h0}px;${z === 1 ? '' : `zoom:${z};`}` +
    `transform:scale(${sx / z},${sy / z});transform-origin:0 0;overflow:hidden`
  const head = `<svg xmlns="http://www.w3.org/2000/svg" width="${pw}" height="${ph}" viewBox="0 0 ${pw} ${ph}"><defs><style>`
  const rest =
    `${css.replaceAll('&', '&amp;').replaceAll('<', '&lt;')}</style></defs>` +
    `<foreignObject x="0" y="0" width="${pw}" height="${ph}">` +
    `<div xmlns="http://www.w3.org/1999/xhtml" style="${escapeXmlAttr(root + place)}">` +
    `<style>*{box-sizing:border-box}</style>${xhtml}</div></foreignObject>` +
    `${extra && `<g transform="scale(${sx} ${sy})">${extra}</g>`}</svg>`
  return `data:image/svg+xml;charset=utf-8,${encodeURIComponent(head)}${fontsEncoded}${encodeURIComponent(writableText(rest))}`
}

/** A copy of the page as it looks now, with everything in it that it shows. */
export async function cleanPageCopy(page: HTMLElement): Promise<HTMLElement> {
  finishInkPainting()
  const copy = page.cloneNode(true) as HTMLElement
  Object.assign(copy.style, { transform: 'none', left: '0', top: '0' })
  copy.removeAttribute('aria-hidden')
  clearPadMarks(copy)
  clearPickMarks(copy)
  const canvases = copy.querySelectorAll('canvas')
  for (const [index, canvas] of page.querySelectorAll('canvas').entries()) {
    if (canvas.closest(LIVE_INK)) continue
    const picture = document.createElement('img')
    picture.setAttribute('style', canvases[index]!.getAttribute('style') ?? '')
    picture.className = canvas.className
    picture.width = canvas.offsetWidth
    picture.height = canvas.offsetHeight
    if (canvas.width > 0 && canvas.height > 0) picture.src = canvas.toDataURL()
    canvases[index]!.replaceWith(picture)
  }
  for (const live of copy.querySelectorAll(LIVE_INK)) live.remove()
  await Promise.all([...copy.querySelectorAll('*')].map(takeLocalFilesAlong))
  return copy
}

/** A picture outlasts what is picked on its page. */
function clearPickMarks(copy: HTMLElement): void {
  const marks = '[data-note-hint], [data-ink-picked], [data-select-veil], [data-text-box-handle]'
  for (const mark of copy.querySelectorAll(marks)) mark.remove()
  for (const box of copy.querySelectorAll('[data-text-box]')) box.classList.remove('framed', 'picked')
  for (const note of copy.querySelectorAll<HTMLElement>('[data-note-picked]'))
    Object.assign(note.style, { borderColor: 'transparent', background: 'none', boxShadow: 'none' })
}

/** A stroke that is still being drawn is no part of the page. */
const LIVE_INK = '[data-ink-live]'

const localFile = /blob:[^"')\s]+/g

/** Files that only this window can reach travel inside the picture. */
async function takeLocalFilesAlong(element: Element): Promise<void> {
  for (const { name, value } of element.attributes)
    for (const address of value.match(localFile) ?? []) {
      const data = await readLocalFile(address)
      element.setAttribute(name, (element.getAttribute(name) ?? '').replace(address, data))
    }
}

const KEPT_FILES = 25
const localFiles = new Map<string, string>()

async function readLocalFile(address: string): Promise<string> {
  const known = localFiles.get(address)
  if (known !== undefined) return known
  const data = await fetch(address)
    .then((answer) => answer.blob())
    .then(blobToDataUrl)
    .catch(() => null)
  if (data === null) return ''
  if (localFiles.size >= KEPT_FILES) localFiles.delete(localFiles.keys().next().value!)
  localFiles.set(address, data)
  return data
}
