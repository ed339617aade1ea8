// What a web page says about itself: title, site, picture and icon for the card of a link.
import { webAddress } from './links.ts'

export const LINK_PREVIEW_LIMITS = {
  timeoutMs: 5000,
  pageBytes: 1_048_576,
  imageBytes: 4_194_304,
  imageWidth: 600,
  jpegQuality: 0.82,
} as const

/** Many sites describe themselves only to browsers. */
export const PREVIEW_USER_AGENT =
  'Mozilla/5.0 (Windows NT 10.0; Win64; x64) AppleWebKit/537.36 (KHTML, like Gecko) Chrome/130.0 Safari/537.36 Quillmoor'

export interface LinkMeta {
  readonly title?: string
  readonly site?: string
  /** Addresses of the pictures. */
  readonly image?: string
  readonly icon?: string
}

const TITLE_LENGTH = 300

/** Reads the beginning of a page that stands at `base`. */
export function parseLinkMeta(text: string, base: string): LinkMeta {
  const page = text.slice(0, LINK_PREVIEW_LIMITS.pageBytes)
  const said = metaContents(page)
  const firstOf = (names: readonly string[], clean: (content: string) => string) =>
    names.map((name) => clean(said.get(name) ?? '')).find(Boolean)
  const address = (path: string | undefined) => (path ? webAddress(path, base)?.href : undefined)

  const title = firstOf(['og:title', 'twitter:title'], cleanMetaText) || cleanMetaText(titleElement(page))
  const found = {
    title: title || firstOf(['title'], cleanMetaText),
    image: address(firstOf(IMAGE_NAMES, cleanAddress)),
    site: firstOf(['og:site_name', 'application-name'], cleanMetaText),
    icon: address(iconPath(page) ?? '/favicon.ico'),
  }
  return Object.fromEntries(Object.entries(found).filter(([, value]) => value))
}

const IMAGE_NAMES = ['og:image:secure_url', 'og:image', 'og:image:url', 'twitter:image', 'twitter:image:src', 'image']

/** A tag with its attributes; a ">" inside quotes does not end it. The lengths bound what a hostile page can cost. */
const TAGS = /<(meta|link)\b((?:"[^"]{0,4000}"|'[^']{0,4000}'|[^'"<>]){0,1000})>/gi

function tagsOf(page: string, name: string): ReadonlyMap<string, string>[] {
  return [...page.matchAll(TAGS)]
    .filter(([, tag]) => tag!.toLowerCase() === name)
    .map(([, , attributes]) => parseTagAttributes(attributes!))
}

/** By name; the first tag of a name counts. */
function metaContents(page: string): ReadonlyMap<string, string> {
  const contents = new Map<string, string>()
  for (const tag of tagsOf(page, 'meta')) {
    const name = (tag.get('property') || tag.get('name') || tag.get('itemprop') || '').toLowerCase()
    const content = tag.get('content')
    if (name && content !== undefined && !contents.has(name)) contents.set(name, content)
  }
  return contents
}

function titleElement(page: string): string {
  const open = /<title\b[^<>]{0,1000}>/i.exec(page)
  if (!open) return ''
  const text = page.slice(open.index + open[0].length)
  const end = text.search(/<\/title/i)
  return end < 0 ? '' : text.slice(0, end)
}

/** The large icon, else the first that is no drawing: those cannot be kept as small pictures. */
function iconPath(page: string): string | undefined {
  const icons = tagsOf(page, 'link').flatMap((tag) => {
    const words = (tag.get('rel') ?? '').toLowerCase().split(/\s+/)
    const path = cleanAddress(tag.get('href') ?? '')
    return path && !words.includes('mask-icon') ? [{ words, path }] : []
  })
  const large = icons.find(({ words }) => words.includes('apple-touch-icon'))
  return (large ?? icons.find(({ words, path }) => words.includes('icon') && !/\.svg(?:\?|$)/i.test(path)))?.path
}

/** Names in lower case; a later attribute of the same name wins. */
export function parseTagAttributes(tag: string): ReadonlyMap<string, string> {
  const attributes = new Map<string, string>()
  for (const [, name, double, single, bare] of tag.matchAll(
    /([a-z_:][\w:.-]*)\s*=\s*(?:"([^"]*)"|'([^']*)'|([^\s"'>]+))/gi,
  ))
    attributes.set(name!.toLowerCase(), double ?? single ?? bare ?? '')
  return attributes
}

function cleanAddress(text: string): string {
  return decodeEntities(text).trim()
}

/** One line, cut between characters as a person sees them. */
export function cleanMetaText(text: string): string {
  const line = decodeEntities(text).replace(/\s+/g, ' ').trim()
  if (line.length <= TITLE_LENGTH) return line
  let end = 0
  for (const { index, segment } of new Intl.Segmenter().segment(line.slice(0, TITLE_LENGTH * 2))) {
    if (index + segment.length > TITLE_LENGTH) break
    end = index + segment.length
  }
  return line.slice(0, end)
}

export const HTML_ENTITIES: ReadonlyMap<string, string> = new Map([
  ['amp', '&'],
  ['lt', '<'],
  ['gt', '>'],
  ['quot', '"'],
  ['apos', "'"],
  ['nbsp', ' '],
  ['middot', '·'],
  ['hellip', '…'],
  ['ndash', '–'],
  ['mdash', '—'],
  ['laquo', '«'],
  ['raquo', '»'],
])

/** References that name no character stay as written. */
export function decodeEntities(text: string): string {
  return text.replace(
    /&(?:#x([0-9a-f]+)|#([0-9]+)|([a-z]+));/gi,
    (whole, hex?: string, decimal?: string, name?: string) => {
      if (name) return HTML_ENTITIES.get(name.toLowerCase()) ?? whole
      const code = hex ? parseInt(hex, 16) : Number(decimal)
      const isHalf = code >= 0xd800 && code <= 0xdfff
      return code > 0 && code <= 0x10ffff && !isHalf ? String.fromCodePoint(code) : whole
    },
  )
}
