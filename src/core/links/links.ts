// Web addresses that a person writes down, and what a preview shows of the page behind one.
import { segmentCharacters } from '../base/characters.ts'
import { sha256Hex } from '../base/digest.ts'
import type { Size } from '../base/rect.ts'

interface WebAddress {
  readonly href: string
  readonly protocol: string
  readonly hostname: string
  readonly username: string
  readonly password: string
}
/** Every place that runs the program has it; only the types of the shared part leave it out. */
declare const URL: new (address: string, base?: string) => WebAddress

const fullForm = /^https?:\/\/[^\s/$.?#]\S*$/i
const bareForm = /^(?:[a-z0-9](?:[a-z0-9-]{0,61}[a-z0-9])?\.)+[a-z]{2,24}(?::\d{1,5})?(?:[/?#]\S*)?$/i

/** The address to open for what somebody typed; null when it is none. A bare host gets "https://". */
export function normaliseDayLink(text: string): string | null {
  const typed = text.trim()
  const address = fullForm.test(typed) ? typed : bareForm.test(typed) ? `https://${typed}` : null
  const parsed = address === null ? null : parseWebAddress(address)
  if (!parsed || parsed.username || parsed.password) return null
  return parsed.hostname.includes('.') || parsed.hostname === 'localhost' ? parsed.href : null
}

function parseWebAddress(address: string, base?: string): WebAddress | null {
  try {
    const parsed = new URL(address, base)
    return parsed.protocol === 'https:' || parsed.protocol === 'http:' ? parsed : null
  } catch {
    return null
  }
}

/** Titles and names of a page; its pictures still as addresses. */
export interface LinkMeta {
  title?: string
  site?: string
  image?: string
  icon?: string
}

export const LINK_PREVIEW_LIMITS = {
  timeoutMs: 5000,
  pageBytes: 1_048_576,
  imageBytes: 4_194_304,
  imageWidth: 600,
  jpegQuality: 0.82,
} as const

/** No wider than that, and no tower beside it. Stands on its own: its source runs in pages too. */
export function previewSize({ width, height }: Size, widest: number): { w: number; h: number } {
  const scale = Math.min(1, widest / width, (4 * widest) / height)
  return { w: Math.max(1, Math.round(width * scale)), h: Math.max(1, Math.round(height * scale)) }
}

/** Many sites describe themselves only to browsers. */
export const PREVIEW_USER_AGENT =
  'Mozilla/5.0 (Windows NT 10.0; Win64; x64) AppleWebKit/537.36 (KHTML, like Gecko) Chrome/130.0 Safari/537.36 Quillmoor'

const titleKeys = ['og:title', 'twitter:title']
const imageKeys = ['og:image:secure_url', 'og:image', 'og:image:url', 'twitter:image', 'twitter:image:src', 'image']

export function parseLinkMeta(page: string, base: string): LinkMeta {
  const text = page.slice(0, LINK_PREVIEW_LIMITS.pageBytes)
  const meta = new Map<string, string>()
  for (const { tag } of tagsNamed(text, 'meta')) {
    const attributes = tagAttributes(tag)
    const key = (attributes.property ?? attributes.name ?? attributes.itemprop)?.toLowerCase()
    if (key && attributes.content !== undefined && !meta.has(key)) meta.set(key, attributes.content)
  }
  const titleStart = tagsNamed(text, 'title').next().value?.end
  const titleElement = titleStart === undefined ? '' : text.slice(titleStart).split('<', 1)[0]
  const first = (texts: readonly (string | undefined)[], clean: (text: string) => string) =>
    texts.map((found) => clean(found ?? '')).find((found) => found !== '')
  const address = (found: string | undefined) => (found ? parseWebAddress(found, base)?.href : undefined)
  const plain = (found: string) => decodeEntities(found).trim()

  const found: LinkMeta = {
    title: first([...titleKeys.map((key) => meta.get(key)), titleElement, meta.get('title')], cleanMetaText),
    site: first([meta.get('og:site_name'), meta.get('application-name')], cleanMetaText),
    image: address(
      first(
        imageKeys.map((key) => meta.get(key)),
        plain,
      ),
    ),
    icon: address(iconOf(text) ?? '/favicon.ico'),
  }
  return Object.fromEntries(Object.entries(found).filter(([, value]) => value !== undefined))
}

function iconOf(page: string): string | undefined {
  const icons: { href: string; touch: boolean }[] = []
  for (const { tag } of tagsNamed(page, 'link')) {
    const { rel = '', href = '' } = tagAttributes(tag)
    const words = rel.toLowerCase().split(/\s+/)
    const address = decodeEntities(href).trim()
    if (!address || words.includes('mask-icon')) continue
    const touch = words.includes('apple-touch-icon')
    if (touch || words.includes('icon')) icons.push({ href: address, touch })
  }
  return (icons.find(({ touch }) => touch) ?? icons.find(({ href }) => !/\.svg(\?|$)/i.test(href)))?.href
}

/** Steps from tag to tag, so that no page, however it is built, takes longer than its length allows. */
function* tagsNamed(page: string, name: string): Generator<{ tag: string; end: number }, undefined> {
  const start = new RegExp(`<${name}(?![\\w-])`, 'gi')
  let lookAheads = mostVainLookAheads
  for (let found = start.exec(page); found; found = start.exec(page)) {
    restOfTag.lastIndex = start.lastIndex
    const isWhole = lookAheads > 0 && restOfTag.test(page)
    if (!isWhole) lookAheads--
    const end = isWhole ? restOfTag.lastIndex : page.indexOf('>', start.lastIndex) + 1
    if (end === 0) return
    yield { tag: page.slice(found.index, end), end }
    start.lastIndex = end
  }
}

/** A ">" inside quotes does not end a tag; quotes that are never closed do not count. */
const restOfTag = /(?:"[^"]{0,4000}"|'[^']{0,4000}'|[^'">]){0,4000}>/y
/** Finding that a tag has no such end may read the whole page. After so many, every tag ends at its first ">". */
const mostVainLookAheads = 8

/** Names in lower case; a later pair of the same name wins. Values are left as written. */
export function tagAttributes(tag: string): Partial<Record<string, string>> {
  const attributes: Partial<Record<string, string>> = {}
  for (const [, name, double, single, bare] of tag.matchAll(
    /(?<![\w:.-])([a-z_:][\w:.-]*)\s*=\s*(?:"([^"]*)"|'([^']*)'|([^\s"'=<>`]+))/gi,
  ))
    attributes[name!.toLowerCase()] = double ?? single ?? bare
  return attributes
}

const namedCharacters = new Map(
  Object.entries({
    amp: '&',
    lt: '<',
    gt: '>',
    quot: '"',
    apos: "'",
    nbsp: ' ',
    middot: '·',
    hellip: '…',
    ndash: '–',
    mdash: '—',
    laquo: '«',
    raquo: '»',
  }),
)

export function decodeEntities(text: string): string {
  return text.replace(
    /&(?:#x([0-9a-f]+)|#(\d+)|([a-z]+));/gi,
    (whole, hex?: string, decimal?: string, name?: string) => {
      if (name !== undefined) return namedCharacters.get(name.toLowerCase()) ?? whole
      const code = hex === undefined ? Number(decimal) : Number.parseInt(hex, 16)
      const isHalf = code >= 0xd800 && code < 0xe000
      return code > 0 && code < 0x110000 && !isHalf ? String.fromCodePoint(code) : whole
    },
  )
}

const titleLength = 300

/** One line, never cut inside what a person sees as one character. */
export function cleanMetaText(text: string): string {
  const line = decodeEntities(text).replace(/\s+/g, ' ').trim()
  if (line.length <= titleLength) return line
  let end = 0
  for (const { index, segment } of segmentCharacters(line.slice(0, titleLength * 2))) {
    if (index + segment.length > titleLength) break
    end = index + segment.length
  }
  return line.slice(0, end)
}

/** The charset that a page names for itself near its start. */
export function sniffCharset(page: string): string | null {
  const found = /<meta\b[^>]*charset\s*=\s*["']?([\w-]+)/i.exec(page.slice(0, 4096))
  return found?.[1]?.toLowerCase() ?? null
}

/** Under which id a preview's picture is kept. */
export const imageKeyOf = (address: string) => sha256Hex(address).slice(0, 32)
/** All pages of one site share its icon. */
export const iconKeyOf = (host: string) => imageKeyOf(`icon:${host.toLowerCase().replace(/^www\./, '')}`)

/** The site's name; a text that is no address stays as it is. */
export function hostOf(url: string): string {
  try {
    return new URL(url).hostname.replace(/^www\./i, '')
  } catch {
    return url
  }
}

export const SITE_BADGE_COLOURS = [
  '#E8846B',
  '#E3A44F',
  '#7FB069',
  '#4FA3A5',
  '#5E8FD6',
  '#8C7AD8',
  '#C8749E',
  '#8A8F98',
] as const

/** A letter on a colour that always belongs to the same site. */
export function siteBadge(host: string): { letter: string; color: string } {
  const name = host.replace(/^(?:m|mobile|blog|news)\./i, '')
  const letter = /[\p{L}\p{N}]/u.exec(name)?.[0].toUpperCase() ?? '·'
  let hash = 0
  for (const character of name) hash = (Math.imul(hash, 31) + character.codePointAt(0)!) >>> 0
  return { letter, color: SITE_BADGE_COLOURS[hash % SITE_BADGE_COLOURS.length]! }
}
